#include "script/LuaManager.h"

namespace Orvane {

void LuaManager::DoEvent(int32_t, const ValueList&) {}
void LuaManager::DoGame() {}

}
