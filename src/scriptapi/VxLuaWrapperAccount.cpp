// VxLuaWrapper: the account and its roles.
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "net/LoginManager.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

// Valid indexes for GetPlayerBrief run from 0 to this count less 1.
int32_t VxLuaWrapper::GetPlayerBriefsCount() { return int32_t(GlobalContext::loginManager->playerList().size()); }
PlayerBrief VxLuaWrapper::GetPlayerBrief(int32_t index) {
    auto& roles = GlobalContext::loginManager->playerList();
    // Both bounds are tested, so a script may pass any index: with 2 roles, 0 and 1 give a role,
    // while -1 and 2 give a default record.
    return index >= 0 && size_t(index) < roles.size() ? roles[size_t(index)] : PlayerBrief();
}
int64_t VxLuaWrapper::GetPlayerId() { return PlayerInfo::player().playerId; }
int32_t VxLuaWrapper::GetPlayerLevel() { return PlayerInfo::player().level; }
void VxLuaWrapper::SetPlayerProfData(int32_t prof) { PlayerInfo::player().prof = prof; }
void VxLuaWrapper::SetAllowQuitting(bool isAllow) { GlobalContext::isAllowQuitting = isAllow; }

}
