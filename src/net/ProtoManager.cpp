#include "net/ProtoManager.h"

#include "base/Text.h"
#include "core/LogHelper.h"
#include "net/SpRpc.h"

namespace Orvane::inline Game {

void ProtoManager::Attach(std::string_view schema) {
    if (!mRpc) mRpc = SpRpc::Create(".package {\n\t\t        type 0 : integer\n\t\t        session 1 : integer }", "package");
    mRpc->Attach(schema);
}

int32_t ProtoManager::SendProto(std::string_view proto, const SpObject&) {
    LogHelper::Error(Format("request proto failure: {0}", proto));
    return 0;
}

SpObject ProtoManager::Decode(std::string_view sData, std::string_view name) {
    try {
        if (mRpc) return mRpc->Decode(sData, name);
    } catch (...) {
        LogHelper::Exception(std::current_exception());
        LogHelper::Error(Format("decode data error:{0},{1} ", name, CountChars(sData)));
    }
    return {};
}

}
