#include "script/LuaManager.h"

#include "net/ByteBuf.h"

namespace Orvane {

void LuaManager::Init() { FrameSingleton::Init(); }
void LuaManager::Uninit() {}
void LuaManager::Loop() {}
void LuaManager::LateLoop() {}
void LuaManager::DoClean() {}
void LuaManager::DoLogin() {}
void LuaManager::DoLogout() {}
void LuaManager::DoDaily() {}
void LuaManager::DoChangeBefore() {}
void LuaManager::DoChangeAfter() {}
void LuaManager::DoPauseLoop(bool bFlag) { FrameSingleton::DoPauseLoop(bFlag); }
void LuaManager::DoGame() {}
void LuaManager::DoQuit() {}
void LuaManager::DoLowMemory() {}
void LuaManager::LuaHotUpdate(const std::string&) {}
void LuaManager::DoProto(int32_t, const std::shared_ptr<ByteBuf>& sData) { ByteBuf::Release(sData); }
void LuaManager::DoPush(int32_t, const Bytes&) {}
void LuaManager::DoEvent(int32_t, std::initializer_list<Value>) {}
void LuaManager::DoData(int32_t, const VxKeyValues&) {}
void LuaManager::SendData(int32_t, const std::shared_ptr<VxKeyValue>&) {}
std::shared_ptr<ScriptTable> LuaManager::CreateTable() { return {}; }
void LuaManager::RemoveLuaCache(const std::string&) {}

}
