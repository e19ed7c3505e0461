#include "script/VxLuaCore.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "net/ProtoManager.h"
#include "script/LuaManager.h"

namespace Orvane {

int32_t VxLuaCore::SendProto(int32_t sid, const std::optional<std::string>& sData) {
    if (!sData || !GlobalContext::protoManager) return 0;
    auto data = FromBase64(*sData);
    if (!data) throw std::runtime_error("the data are no base64");
    return SendSproto(sid, ToBytes(*data));
}

int32_t VxLuaCore::SendSproto(int32_t sid, const std::optional<Bytes>& sData) {
    if (!sData || !GlobalContext::protoManager) return 0;
    LogHelper::Info(Format("send proto id:{0}", sid));
    return GlobalContext::protoManager->SendProto(sid, *sData);
}

void VxLuaCore::SendData(int32_t dataId, const std::shared_ptr<VxKeyValue>& keyValue) {
    GlobalContext::luaManager->SendData(dataId, keyValue);
}

}
