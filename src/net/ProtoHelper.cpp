#include "net/ProtoHelper.h"

#include "base/Text.h"
#include "core/GlobalContext.h"
#include "core/LogHelper.h"
#include "net/ProtoManager.h"
#include "net/SpCache.h"
#include "scene/SceneHelper.h"

namespace Orvane {

int32_t ProtoHelper::SendProto(std::string_view proto, const SpObject& args) {
    return GlobalContext::protoManager ? GlobalContext::protoManager->SendProto(proto, args) : 0;
}

void ProtoHelper::QueryPlayerData(int64_t id) {
    if (GlobalContext::sceneManager && !SceneHelper::IsOldAysnMode()) return;
    SpObject args = SpCache::Instance()->GetCacheSpObj(SpObject::SEND), ids = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
    ids.Append(id);
    args.Insert("eids", ids);
    SendProto("queryEntityAttr", args);
}

SpObject ProtoHelper::DecodeMsg(std::string_view msg, std::string_view name) {
    SpObject decoded = GlobalContext::protoManager->Decode(msg, name);
    if (!decoded) LogHelper::Warning(Format("decode msg error:{0},{1}", name, CountChars(msg)));
    return decoded;
}

std::vector<Vector3> ProtoHelper::ToVector3Array(const SpObject& obj) {
    std::vector<Vector3> array;
    for (auto& entry : obj.AsTable()) array.push_back(ToVector3(entry.value));
    return array;
}

std::vector<int32_t> ProtoHelper::ToIntArray(const SpObject& rowData) {
    std::vector<int32_t> array;
    for (auto& entry : rowData.AsTable()) array.push_back(entry.value.AsInt());
    return array;
}

void ProtoHelper::Convert2PropDic(const SpObject& objs, ValueMap& lists) {
    if (!objs) return;
    lists.clear();
    for (auto& [key, value] : objs.AsTable()) {
        if (value.IsInt()) lists.Set(key, value.AsInt());
        else if (value.IsLong()) lists.Set(key, value.AsLong());
        else if (value.IsBoolean()) lists.Set(key, value.AsBoolean());
        else if (value.IsString()) lists.Set(key, value.AsString());
        else if (value.IsDouble()) lists.Set(key, value.AsDouble());
        else LogHelper::Warning(Format("ToKeyList unmatch key:{0}", key.text()));
    }
}

}
