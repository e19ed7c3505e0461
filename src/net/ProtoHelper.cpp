#include "net/ProtoHelper.h"

#include <algorithm>
#include <functional>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MathHelper.h"
#include "net/ProtoManager.h"
#include "net/SpCache.h"

namespace Orvane {

namespace {
    // Requests that are sent too often to be logged.
    constexpr std::string_view FILTER_NAME[] = {"move", "skill", "motionMove", "adjustClock", "testReq"};

    SpObject MakeTable(std::initializer_list<ProtoHelper::Field> fields) {
        SpObject table = ProtoHelper::GetObj();
        for (auto& field : fields) table.Insert(field.key, field.value);
        return table;
    }

    template <class T, class Read> std::vector<T> ToList(const SpObject& obj, Read read) {
        std::vector<T> list;
        for (auto& entry : obj.AsTable()) list.push_back(std::invoke(read, entry.value));
        return list;
    }

    // None, and logged, when it is no plain value.
    Value ToValue(std::string_view key, const SpObject& value, const char* warning) {
        switch (value.type()) {
            case SpObject::Int: return value.AsInt();
            case SpObject::Long: return value.AsLong();
            case SpObject::Boolean: return value.AsBoolean();
            case SpObject::String: return value.AsString();
            case SpObject::None: return LogHelper::Error(Format("key = {0} is null", key)), Value();
            default: return LogHelper::Warning(Format(warning, key)), Value();
        }
    }
    using Pairs = std::vector<std::pair<std::string, Value>>;
    void AddPair(Pairs& pairs, std::string_view key, Value value) {
        if (!value.IsNone()) pairs.emplace_back(key, std::move(value));
    }
}

SpObject ProtoHelper::GetObj() { return SpCache::Instance()->GetCacheSpObj(SpObject::SEND); }

int32_t ProtoHelper::SendProto(std::string_view proto, const SpObject& args) {
    if (GlobalConstant::IS_SHOW_LOG && std::ranges::find(FILTER_NAME, proto) == std::end(FILTER_NAME))
        LogHelper::Info(Format("send proto name:{0}", proto));
    return GlobalContext::protoManager->SendProto(proto, args);
}

void ProtoHelper::Send(std::string_view proto, std::initializer_list<Field> fields) {
    SendProto(proto, MakeTable(fields));
}

void ProtoHelper::RegProto(const std::string& name, CallbackFunc func, std::shared_ptr<VxProtoParser> parser) {
    GlobalContext::protoManager->RegProtoByName(name, std::move(func), std::move(parser));
}

SpObject ProtoHelper::DecodeMsg(std::string_view msg, std::string_view name) {
    SpObject decoded = GlobalContext::protoManager->Decode(msg, name);
    if (!decoded) LogHelper::Warning(Format("decode msg error:{0},{1}", name, CountChars(msg)));
    return decoded;
}

void ProtoHelper::ChangeFightAsynMode(bool mode) { Send("setVeteranMode", {{"mode", mode}}); }

void ProtoHelper::SendTryScene(int32_t sceneId, int32_t type, const Vector3& scenePos, int64_t dungeonId) {
    Send("tryScene", {{"sceneId", sceneId},
                      {"type", type},
                      {"mapx", ToSpObjFloat(scenePos.x)},
                      {"mapy", ToSpObjFloat(scenePos.y)},
                      {"mapz", ToSpObjFloat(scenePos.z)},
                      {"dungeonId", dungeonId}});
}

void ProtoHelper::GetRoles(int32_t serverId) { Send("getRoles", {{"serverId", serverId}}); }

void ProtoHelper::CreatePlayer(std::string_view nickName, int32_t prof, int32_t serverId) {
    Send("createPlayer", {{"name", nickName}, {"prof", prof}, {"serverId", serverId}});
}

void ProtoHelper::LoginPlayer(int64_t mPlayerId) { Send("loginPlayer", {{"playerId", mPlayerId}}); }

void ProtoHelper::SendTestProto(int32_t index, int64_t timestamp, std::string_view guid) {
    Send("testReq", {{"index", index}, {"timestamp", timestamp}, {"guid", guid}});
}

void ProtoHelper::QueryPlayerData(int64_t id) {
    if (GlobalContext::sceneManager && !SceneHelper::IsOldAysnMode()) return;
    SpObject ids = GetObj();
    ids.Append(id);
    Send("queryEntityAttr", {{"eids", ids}});
}

void ProtoHelper::SendMotionMoveData(const Vector3& endPos) { Send("motionMove", {{"pos", Vector3ToSpObj(endPos)}}); }
void ProtoHelper::SendJumpData(int32_t jumpID) { Send("jump", {{"jumpId", jumpID}}); }

void ProtoHelper::SendTransmitData(int32_t type, const Vector3& scenePos) {
    Send("transmit", {{"type", type},
                      {"mapx", ToSpObjFloat(scenePos.x)},
                      {"mapy", ToSpObjFloat(scenePos.y)},
                      {"mapz", ToSpObjFloat(scenePos.z)}});
}

void ProtoHelper::SendSprintData(const Vector3& forward, const Vector3& pos) {
    Send("sprint", {{"forward", Vector3ToSpObj(forward)}, {"pos", Vector3ToSpObj(pos)}});
}

void ProtoHelper::SendMoveData(const Vector3& pos, const Vector3& tpos, float speed, int32_t skilling,
                               bool isUpFlying) {
    Send("move", {{"curpos", Vector3ToSpObj(pos)},
                  {"tarpos", Vector3ToSpObj(tpos)},
                  {"speed", ToSpObjFloat(speed)},
                  {"skilling", skilling},
                  {"isFlying", isUpFlying}});
}

SpObject ProtoHelper::Vector3ToSpObj(const Vector3& vec) {
    return MakeTable({{"x", ToSpObjFloat(vec.x)}, {"y", ToSpObjFloat(vec.y)}, {"z", ToSpObjFloat(vec.z)}});
}

float ProtoHelper::ToFloat(const SpObject& obj) {
    if (obj && !obj.IsLong() && !obj.IsInt()) throw std::runtime_error("the value is no integer");
    return float(obj.AsLong()) * 0.01f;
}

std::vector<Vector3> ProtoHelper::ToVector3Array(const SpObject& obj) { return ToList<Vector3>(obj, ToVector3); }
std::vector<int32_t> ProtoHelper::ToIntArray(const SpObject& rowData) {
    return ToList<int32_t>(rowData, &SpObject::AsInt);
}
std::vector<int64_t> ProtoHelper::ToLongArray(const SpObject& rowData) {
    return ToList<int64_t>(rowData, &SpObject::AsLong);
}
std::vector<std::string> ProtoHelper::ToStringArray(const SpObject& rowData) {
    return ToList<std::string>(rowData, &SpObject::AsString);
}

std::vector<std::pair<std::string, int32_t>> ProtoHelper::ToKeyValuePairList(const SpObject& obj) {
    using Pair = std::pair<std::string, int32_t>;
    return ToList<Pair>(obj, [](auto& pair) { return Pair(pair["key"].AsString(), pair["value"].AsInt()); });
}

Pairs ProtoHelper::ToKeyValuePairListEx(const SpObject& obj) {
    Pairs pairs;
    for (auto& [position, pair] : obj.AsTable()) {
        std::string_view key = pair["key"].AsString();
        AddPair(pairs, key, ToValue(key, pair["value"], "ToKeyValuePairObjList unmatch key:{0}"));
    }
    return pairs;
}

Pairs ProtoHelper::ToKeyList(const SpObject& obj) {
    Pairs pairs;
    for (auto& [key, value] : obj.AsTable()) AddPair(pairs, key, ToValue(key, value, "ToKeyList unmatch key:{0}"));
    return pairs;
}

void ProtoHelper::Convert2PropDic(const SpObject& objs, ValueMap& lists) {
    if (!objs) return;
    lists.clear();
    for (auto& [key, value] : objs.AsTable()) {
        Value plain = value.IsDouble() ? MathHelper::NarrowNumber(value.AsDouble())
                                       : ToValue(key, value, "ToKeyList unmatch key:{0}");
        if (!plain.IsNone()) lists.Set(key, std::move(plain));
    }
}

}
