#pragma once
#include <memory>
#include <string>
#include <vector>

#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "core/VxSingleton.h"
#include "net/PlayerProto.h"

namespace Orvane::inline Game {

class LoginController;

// Error codes of the login server; it sends them in place of the sub id.
struct LoginCode {
    enum : int32_t {
        LOGIN_INVALID_VALUE = 0,
        LOGIN_ERROR = -451,
        LOGIN_FAIL = -452,
        FORBID_USER = -453,
        SERVER_INVALID = -454,
        IPADDR_INVALID = -455,
        VERSION_RES_INVALID = -456,    // the client's resources are too old
        VERSION_CODE_INVALID = -457    // the application is too old
    };
};

// The login. The client and the login server exchange keys for a shared secret; the server checks the account and sends
// a sub id. The logic server accepts both, and then a role enters the game.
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
    void ResetParam(bool flag);    // before another attempt; `flag` also clears the secret and the sub id
    bool IsLogined() const { return !GlobalConstant::IS_NETWORK || mSubid > 0; }

    const std::string& secret() const { return mSecret; }
    const std::string& cryptKey() const { return mCryptKey; }    // 8 bytes, for the beginning of every request
    int32_t subid() const { return mSubid; }                     // sent by the login server; below 0 it is a LoginCode
    void set_subid(int32_t subid) { mSubid = subid; }

    // The roles.
    void EnterGame();    // with the role of the connection's parameters, old or new
    bool HasRole() const;
    int32_t GetCreatePlayerProf() const;    // the profession that is suggested for a new role
    void TryEnterLogic();
    void Reset();
    void Stop();    // also forgets the link to the logic server
    bool isRunning() const { return mIsRunning; }
    PlayerInfo* playerInfo() { return &PlayerInfo::player(); }    // for scripts
    const std::vector<PlayerBrief>& playerList() const { return mPlayerList; }

    // State of the login. All true while there is no network.
    bool isLogicConnected() const { return !GlobalConstant::IS_NETWORK || mIsLogicConnected; }
    bool isRolesFetched() const { return !GlobalConstant::IS_NETWORK || mIsRolesFetched; }
    bool isLogicLogined() const { return !GlobalConstant::IS_NETWORK || mIsLogicLogined; }
    void set_isLogicConnected(bool is) { mIsLogicConnected = is; }
    void set_isRolesFetched(bool is) { mIsRolesFetched = is; }
    void set_isLogicLogined(bool is) { mIsLogicLogined = is; }

    std::vector<PlayerBrief> mPlayerList;    // of the account, as they came

private:
    void OnChallenge(const std::string& line);
    void OnServerKey(const std::string& line);
    void OnResult(const std::string& line);
    std::string LoginToken() const;
    void SendData(const std::string& line);
    void StartTimer();

    int32_t mStep = 0;    // number of the login server's next line
    std::string mChallenge, mClientKey, mSecret;
    std::string mCryptKey;
    int32_t mSubid = 0;
    bool mIsRunning = false;    // the controller runs
    uint32_t mTimerId = 0;      // calls the controller; 0: no timer
    bool mIsLogicLogined = false, mIsLogicConnected = false, mIsRolesFetched = false;
    std::shared_ptr<LoginController> mLoginController;
};

}
