#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/GlobalConstant.h"
#include "core/VxSingleton.h"
#include "net/PlayerInfo.h"
#include "net/PlayerProto.h"

namespace Orvane::inline Game {

class LoginController;

// What the login server answers in place of a session number.
struct LoginCode {
    enum : int32_t {
        LOGIN_INVALID_VALUE = 0,
        LOGIN_ERROR = -451,
        LOGIN_FAIL = -452,
        FORBID_USER = -453,
        SERVER_INVALID = -454,
        IPADDR_INVALID = -455,
        VERSION_RES_INVALID = -456,    // new resources are there
        VERSION_CODE_INVALID = -457    // a new application is there
    };
};

// Logs in. The login server and we agree on a secret, by which it believes us who we are and gives us a number. With both
// the logic server lets us in; then a role enters the game.
class LoginManager : public VxSingleton<LoginManager> {
public:
    LoginManager();
    ~LoginManager();
    void Init() override;
    void DoClean() override;

    // The messages of the servers: a line of the login server, and what the logic server says to our handshake.
    void OnRecvLogin(const std::string& buffData);
    void OnRecvLogic(const std::string& buffData);
    bool CheckError(const std::string& data, std::string& code) const;
    void ResetParam(bool flag);    // for another try; with `flag` the secret and the number go, too
    bool IsLogined() const { return !GlobalConstant::IS_NETWORK || mSubid > 0; }

    const std::string& secret() const { return mSecret; }
    const std::string& cryptKey() const { return mCryptKey; }    // 8 bytes, for the beginning of every request
    int32_t subid() const { return mSubid; }                     // above 0 our number, below 0 a LoginCode
    void set_subid(int32_t subid) { mSubid = subid; }

    // The roles.
    void EnterGame();    // with the role of the connection's parameters, old or new
    bool HasRole() const;
    void TryEnterLogic();
    void Reset();
    void Stop();    // also forgets the link to the logic server
    bool isRunning() const { return mIsRunning; }
    PlayerInfo* playerInfo() { return &mPlayerInfo; }
    const std::vector<PlayerBrief>& playerList() const { return mPlayerList; }

    // How far we are. Without a network we are there.
    bool isLogicConnected() const { return !GlobalConstant::IS_NETWORK || mIsLogicConnected; }
    bool isRolesFetched() const { return !GlobalConstant::IS_NETWORK || mIsRolesFetched; }
    bool isLogicLogined() const { return !GlobalConstant::IS_NETWORK || mIsLogicLogined; }
    void set_isLogicConnected(bool is) { mIsLogicConnected = is; }
    void set_isRolesFetched(bool is) { mIsRolesFetched = is; }
    void set_isLogicLogined(bool is) { mIsLogicLogined = is; }

    PlayerInfo mPlayerInfo;
    std::vector<PlayerBrief> mPlayerList;    // of the account, as they came

private:
    void OnChallenge(const std::string& line);
    void OnServerKey(const std::string& line);
    void OnResult(const std::string& line);
    std::string LoginToken() const;
    void SendData(const std::string& line);
    void StartTimer();

    int32_t mStep = 0;    // which line the login server says next
    std::string mChallenge, mClientKey, mSecret;
    std::string mCryptKey;
    int32_t mSubid = 0;
    bool mIsRunning = false;    // a role enters the game
    uint32_t mTimerId = 0;      // drives the controller; 0: there is none
    bool mIsLogicLogined = false, mIsLogicConnected = false, mIsRolesFetched = false;
    std::shared_ptr<LoginController> mLoginController;
};

}
