/*
 * Brings a role into the game as a sequence of steps that DoLoop advances. A tick either waits for
 * a reply or runs the current step; a step that sends a request sets mSending, and the reply's
 * callback clears it through Hold and chooses what follows. The roles are kept in the login
 * manager and the chosen name in the connection parameters, and FindRole combines them into the
 * player's info. Success, refusal and a missing role all end in mCompleted.
 */
#include "net/LoginController.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/Whereabouts.h"
#include "core/LogHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoHelper.h"
#include "platform/PlatformManager.h"
#include "platform/ReportMgr.h"
#include "resources/ConfigHelper.h"

namespace Orvane::inline Game {

void LoginController::DoInit() {
    FlowController::DoInit();
    // 0 means that no role is known yet; FindRole searches by id only above 0.
    mPlayerId = 0;
}

void LoginController::DoProto() {
    // The callbacks cast the reply to the type that the parser registered here produces, so the
    // two must be changed together.
    ProtoHelper::RegProto("getRoles", Bind<&LoginController::OnGetRoles>(this),
                          std::make_shared<PlayerlistProtoParser>());
    ProtoHelper::RegProto("createPlayer", Bind<&LoginController::OnCreatePlayer>(this),
                          std::make_shared<PlayerProtoParser>());
    ProtoHelper::RegProto("loginPlayer", Bind<&LoginController::OnLoginPlayer>(this));
}

void LoginController::DoLoop() {
    // Comes before the timeout check, so the time a player spends choosing a role never counts as
    // a missing reply.
    if (isPaused) return;
    if (mSending) {
        if (!CheckTimeout(OVER_TIME)) {
            if (GlobalContext::networkManager->IsConnected()) mNotice.Await("awaitRole");
            else mNotice.TellNow("linkLost");
            return;
        }
        mNotice.End();
        // With mSending cleared and the sequence paused, later ticks neither ask for another
        // relogin nor repeat the request.
        mSending = false;
        isPaused = true;
        return GlobalContext::appMgr->Relogin(false);
    }
    if (mCompleted) return;
    // Renewed by each tick that gets this far, so the timeout runs from the tick that sent the
    // request.
    mLastTime = Clock::Stopwatch();
    auto& params = ConnectParams::current();
    int32_t serverId = ParseNumber<int32_t>(params.serverId).value_or(0);
    auto raise = [](int32_t event, int64_t code) { GlobalContext::eventDispatcher->Execute(event, code); };
    switch (mStep) {
        // mSending is set before the request goes out; set afterwards, it could overwrite what a
        // reply handled during the call has cleared.
        case GET_ROLES: mSending = true; return ProtoHelper::GetRoles(serverId);
        case CREATE_PLAYER: mSending = true; return ProtoHelper::CreatePlayer(params.rolename, params.prof, serverId);
        case PLAYER_CREATED:
            if (!mProtoData) return;
            // The id is kept because the role may have another name than the one asked for, and
            // FindRole then needs it.
            mPlayerId = static_cast<PlayerProto&>(*mProtoData).player.playerId;
            return GoToStep(LOGIN_PLAYER);
        case LOGIN_PLAYER:
            FindRole();
            if (mPlayerId <= 0) return GoToStep(NO_ROLE);
            mSending = true;
            return ProtoHelper::LoginPlayer(mPlayerId);
        case LOGGED_IN:
            mCompleted = true;
            Whereabouts::player().LogIn();    // a loss of the connection is reported again from here on
            return GlobalContext::loginManager->set_isLogicLogined(true);
        // Listeners of OnEnterGameError are told in either case, with code 0 if there is no reply;
        // OnConnectInfo is raised only with one.
        case REFUSED: {
            int32_t code = mProtoData ? mProtoData->GetCode() : 0;
            mCompleted = true;
            if (mProtoData) {
                raise(VxEventType::OnConnectInfo, code);
                LogHelper::Warning(Format("login error, code: {0}", code));
            }
            return raise(VxEventType::OnEnterGameError, code);
        }
        case NO_ROLE:
            mCompleted = true;
            LogHelper::Warning("login error, parse data error");
            return raise(VxEventType::OnEnterGameError, 0);
    }
}

// The role by its name; a new one whose name the server has changed, by its id.
void LoginController::FindRole() {
    auto& login = *GlobalContext::loginManager;
    auto& roles = login.mPlayerList;
    PlayerInfo& info = PlayerInfo::player();
    // Cleared before the search, so the info of an earlier role doesn't remain when none is found.
    info.Clear();
    auto role = std::ranges::find(roles, ConnectParams::current().rolename, &PlayerBrief::name);
    // If "A" was asked for and the server made it "A1" with id 7, the name isn't found, but the 7
    // from the reply finds the role.
    if (role == roles.end() && mPlayerId > 0) role = std::ranges::find(roles, mPlayerId, &PlayerBrief::playerId);
    if (role == roles.end()) return;
    info.name = role->name;
    info.playerId = mPlayerId = role->playerId;
    info.prof = role->prof;
    info.level = role->level;
    info.registTime = role->registTime;
    info.mapId = role->sceneId;
}

void LoginController::OnGetRoles(VxProto& proto) {
    // After a refusal Hold has already set the step to REFUSED, so nothing else may change it
    // here.
    if (!Hold(proto, "getRoles")) return;
    auto& players = static_cast<PlayerlistProto&>(proto).players;
    auto& roles = GlobalContext::loginManager->mPlayerList;
    roles.insert(roles.end(), players.begin(), players.end());
    GlobalContext::loginManager->set_isRolesFetched(true);
    // LoginManager::EnterGame ends the pause: it resets this controller and then sets the step for
    // the chosen role.
    isPaused = true;    // until the player has chosen
}

void LoginController::OnCreatePlayer(VxProto& proto) {
    if (!Hold(proto, "createPlayer")) return;
    auto& role = static_cast<PlayerProto&>(proto).player;
    // FindRole searches this list in the step after next, so the new role has to be in it.
    GlobalContext::loginManager->mPlayerList.push_back(role);
    GoToStep(PLAYER_CREATED);    // before what may throw, so that the role isn't created again
    int32_t sex = ConfigHelper::GetProfSex(role.prof);
    GlobalContext::platformManager->SubmitGameData(U8ExtraGameData::TYPE_CREATE_ROLE, role.playerId, role.prof,
                                                   role.name, role.level, role.registTime, sex, "无", 0, 0, {});
}

void LoginController::OnLoginPlayer(VxProto& proto) {
    if (!Hold(proto, "loginPlayer")) return;
    // Set before the report: Hold has cleared mSending, so if the report threw with the old step
    // in place, the next tick would send the login again.
    GoToStep(LOGGED_IN);
    ReportMgr::OnLogin();
}

}
