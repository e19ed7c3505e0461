/*
 * Leads a login from the first line of the login server to the player's entry into the game. There
 * it agrees on a secret, sends the encrypted token and gets mSubid, while mStep tells which line
 * is expected next. Once the logic server has accepted the handshake, a timer ticks the
 * LoginController, first to fetch the roles and, after EnterGame, to create or log in the chosen
 * one. The secret and mSubid stay valid after the login connection is closed, until
 * ResetParam(true).
 */
#include "net/LoginManager.h"

#include <algorithm>

#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/CryptHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/RandomHelper.h"
#include "core/TimerManager.h"
#include "engine/system/Settings.h"
#include "net/ConnectHelper.h"
#include "net/LoginController.h"
#include "net/NetworkManager.h"
#include "net/SkynetCrypt.h"
#include "platform/PlatformManager.h"
#include "resources/LangManager.h"
#include "resources/ParamConfigHelper.h"
#include "resources/VersionMgr.h"

namespace Orvane::inline Game {

namespace {
    const std::string DEFAULT_KEY(8, '\0');    // until there is a secret, packets are masked with zeros: not at all
}

LoginManager::LoginManager() : mCryptKey(DEFAULT_KEY) {}
LoginManager::~LoginManager() = default;
void LoginManager::Init() { mLoginController = Make<LoginController>(); }

void LoginManager::DoClean() {
    // Stops the timer first, so the controller can't tick while its data is being cleared.
    Stop();
    ResetParam(true);
    PlayerInfo::player().Clear();
    mPlayerList.clear();
}

void LoginManager::ResetParam(bool flag) {
    mStep = 0;
    mChallenge.clear();
    mClientKey.clear();
    // With false, only the values of an unfinished key exchange go; the secret, the packet key and
    // mSubid are kept.
    if (!flag) return;
    mSecret.clear();
    mCryptKey = DEFAULT_KEY;
    mSubid = 0;
}

bool LoginManager::CheckError(const std::string& data, std::string& code) const {
    code = "200";
    // "403 denied" gives the code 403 and false, "200 MTIz" passes. The challenge and the server's
    // key are base64 without a space, so they pass as well.
    if (!Contains(data, " ") || data.starts_with(code)) return true;
    code = data.substr(0, 3);
    LogHelper::Warning("login failure: " + data);
    return false;
}

void LoginManager::SendData(const std::string& line) {
    std::string text = line + "\n";
    GlobalContext::networkManager->Send({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void LoginManager::OnRecvLogin(const std::string& buffData) {
    std::string code;
    if (!CheckError(buffData, code)) return ConnectHelper::ShowNetworkError();
    // Cuts off the newline that LoginLines leaves on each line.
    std::string line = buffData.substr(0, buffData.size() - 1);
    switch (mStep) {
        case 0: return OnChallenge(line);
        case 1: return OnServerKey(line);
        case 2: return OnResult(line);
    }
}

void LoginManager::OnChallenge(const std::string& line) {
    // A new challenge starts a new login, so the roles and the id of the previous one no longer
    // count.
    mIsRolesFetched = false;
    mSubid = 0;
    mChallenge = SkynetCrypt::base64decode(line);
    // Kept until the server's key arrives, since OnServerKey needs it for the secret; only the
    // value derived from it is sent.
    mClientKey = SkynetCrypt::randomkey();
    SendData(SkynetCrypt::base64encode(SkynetCrypt::dhexchange(mClientKey)));
    mStep = 1;
}

void LoginManager::OnServerKey(const std::string& line) {
    std::string secret = SkynetCrypt::dhsecret(SkynetCrypt::base64decode(line), mClientKey);
    // Checked before the members are set, so a damaged key doesn't replace them. ConnectHelper
    // catches and logs the exception.
    if (secret.empty()) throw std::runtime_error("the login server's key is damaged");
    mSecret = mCryptKey = secret;
    // The first line proves knowledge of the secret by hashing the challenge with it; the second
    // is the token encrypted with it.
    SendData(SkynetCrypt::base64encode(SkynetCrypt::hmac64(mChallenge, mSecret)));
    SendData(SkynetCrypt::base64encode(SkynetCrypt::desencode(mSecret, LoginToken())));
    mStep = 2;
}

std::string LoginManager::LoginToken() const {
    U8LoginResult login = GlobalContext::platformManager->GetLoginResult();
    // One of the two is enough to go on; only when both are missing is the channel unknown.
    if (login.timestamp.empty() && login.channelKey.empty()) throw std::runtime_error("the channel is not known yet");
    GlobalContext::platformManager->CheckUserId();    // may change the user
    auto& params = ConnectParams::current();
    std::string version =
        Format("{0}_{1}", GlobalContext::verMgr->GetUseResVersion(), GlobalContext::verMgr->GetCodeVersion());
    std::string openId = login.openId.empty() ? "publish" : login.openId;
    std::string subChannelKey = login.subChannelKey.empty() ? "Null" : login.subChannelKey;
    std::string extra =
        Join({std::to_string(login.platformId), openId, login.deviceId, version, subChannelKey, "1"}, "#");
    // Each part is encoded by itself. Base64 has only letters, digits, "+", "/" and "=", so the
    // separators between the parts can't occur inside them.
    auto encode = CryptHelper::Base64Encode;
    return Format("{0}@{1}:{2}#{3}&{4}${5};{6}", encode(params.user), encode(params.GetDoor()), encode(login.timestamp),
                  encode(login.serverSign), encode(std::to_string(login.channelId)), encode(login.channelKey),
                  encode(extra));
}

void LoginManager::OnResult(const std::string& line) {
    if (line.starts_with("200")) {
        // Skips "200 " and decodes the rest: "200 MTIz" gives 123. The minimum keeps substr from
        // throwing on a bare "200", which ends up as 0 and so as a failure.
        mSubid =
            ParseNumber<int32_t>(CryptHelper::Base64Decode(line.substr(std::min<size_t>(line.size(), 4)))).value_or(0);
        if (mSubid > 0) {
            LogHelper::Info("connect login success");
            GlobalContext::eventDispatcher->Execute(VxEventType::OnLoginServerSuccess, int64_t(mSubid));
        } else {
            // A number that isn't positive is an error code here, not an id.
            LogHelper::Warning(Format("connect login failure: {0}", mSubid));
            if (mSubid == LoginCode::VERSION_CODE_INVALID) GlobalContext::appMgr->OpenAppUpdatedUrl();
            if (mSubid == LoginCode::VERSION_RES_INVALID)
                CommonHelper::ShowMsgPanel(
                    GlobalContext::langManager->GetText(MessageCode::UPDATE_NEW_RESOURCES_CONFIRM),
                    Bind<&AppMgr::Restart>(GlobalContext::appMgr.get()));
            ResetParam(false);
        }
    } else {
        ResetParam(true);
    }
    // Reached after success and failure alike, since the result is the last line expected from the
    // login server.
    GlobalContext::networkManager->Disconnect();
}

void LoginManager::OnRecvLogic(const std::string& buffData) {
    // Once the handshake is accepted, further data belongs to the protocol manager.
    if (isLogicConnected()) return;
    if (!buffData.starts_with("200")) {
        LogHelper::Warning("connect logic failure:" + buffData);
        return GlobalContext::appMgr->GiveUpEntry(false);
    }
    // The roles are fetched anew on each logic connection: DoReset puts the controller back to
    // GET_ROLES, and the timer then runs it.
    mIsRolesFetched = mIsLogicLogined = false;
    mIsLogicConnected = true;
    mLoginController->DoReset();
    StartTimer();
}

void LoginManager::StartTimer() {
    // One timer at a time; a second would overwrite the id of the first, which could then no
    // longer be removed.
    if (mTimerId == 0)
        mTimerId = GlobalContext::timerManager->AddTimer(0, 10, Bind<&LoginManager::TryEnterLogic>(this));
}

void LoginManager::TryEnterLogic() {
    mLoginController->DoLoop();
    // Runs inside the timer's own callback and removes that timer. The reset also clears
    // IsCompleted, so the controller can be used again.
    if (mLoginController->IsCompleted()) Reset();
}

void LoginManager::EnterGame() {
    if (GlobalConstant::IS_NETWORK) mIsRunning = true;
    else PlayerInfo::player().level = std::max(1, ParamConfigHelper::GetInt("level", 0));
    // The reset has to come first: it ends the pause after the fetching of the roles, but also
    // sets the step to 0. The timer may still be running from then, and StartTimer leaves it
    // alone.
    mLoginController->DoReset();
    mLoginController->GoToStep(HasRole() ? LoginController::LOGIN_PLAYER : LoginController::CREATE_PLAYER);
    if (mIsRunning) StartTimer();
}

bool LoginManager::HasRole() const {
    return std::ranges::find(mPlayerList, ConnectParams::current().rolename, &PlayerBrief::name) != mPlayerList.end();
}

int32_t LoginManager::GetCreatePlayerProf() const {
    int32_t stored = Settings::GetInt("prof"), count = ParamConfigHelper::GetInt("profCount", 0);
    // With a count of 4, a stored 3 is returned, while a stored 5 is replaced by a new choice.
    if (stored != 0 && count >= stored) return stored;
    auto index = size_t(RandomHelper::RandomInt(count, 0));
    // The random number picks one of the existing roles and takes its prof. An index past the list
    // gives 1: with two roles, an index of 3 does. The result is stored, so later calls return the
    // same while it is within the count.
    int32_t prof = index < mPlayerList.size() ? mPlayerList[index].prof : 1;
    Settings::SetInt("prof", prof);
    return prof;
}

void LoginManager::Reset() {
    if (mTimerId != 0) GlobalContext::timerManager->RemoveTimer(mTimerId);
    mTimerId = 0;
    mLoginController->DoReset();
    mIsRunning = false;
}

void LoginManager::Stop() {
    Reset();
    // Reset alone leaves this set, because it also runs after a completed login, when the
    // connection goes on.
    mIsLogicConnected = false;
}

}
