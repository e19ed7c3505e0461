#include "server/LoginServer.h"

#include <openssl/evp.h>

#include "base/Text.h"
#include "net/SkynetCrypt.h"

namespace Orvane {

namespace {
    std::string Decrypt(const std::string& key, const std::string& data) {
        std::string threeKeys = key + key + key, text(data.size(), 0);
        std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
        auto bytes = [](auto& text) { return reinterpret_cast<uint8_t*>(const_cast<char*>(text.data())); };
        int length = 0;
        EVP_DecryptInit_ex(context.get(), EVP_des_ede3_ecb(), nullptr, bytes(threeKeys), nullptr);
        EVP_CIPHER_CTX_set_padding(context.get(), 0);
        EVP_DecryptUpdate(context.get(), bytes(text), &length, bytes(data), int(data.size()));
        return text.substr(0, text.rfind('\x80'));
    }
    std::string Decode(std::string_view text) { return FromBase64(text).value(); }
}

int32_t Accounts::Add(Account account) {
    std::lock_guard guard(mLock);
    int32_t subid = int32_t(mAccounts.size()) + 1;
    mAccounts[subid] = std::move(account);
    return subid;
}

std::optional<Accounts::Account> Accounts::Find(int32_t subid) const {
    std::lock_guard guard(mLock);
    auto found = mAccounts.find(subid);
    return found == mAccounts.end() ? std::nullopt : std::optional(found->second);
}

struct LoginServer::Visitor : Client {
    Accounts& accounts;
    std::string challenge = SkynetCrypt::randomkey(), secret;
    int lines = 0;

    explicit Visitor(Accounts& accounts) : accounts(accounts) {}
    void OnStart() override { Say("challenge", ToBase64(challenge) + "\n"); }

    void OnData(std::string& received) override {
        for (size_t end; (end = received.find('\n')) != received.npos; received.erase(0, end + 1))
            OnLine(Decode(received.substr(0, end)));
    }

    void OnLine(const std::string& line) {
        if (++lines == 1) {
            std::string key = SkynetCrypt::randomkey();
            secret = SkynetCrypt::dhsecret(line, key);
            Say("key", ToBase64(SkynetCrypt::dhexchange(key)) + "\n");
        } else if (lines == 2) {
            if (line == SkynetCrypt::hmac64(challenge, secret)) return;
            Say("result", "400 Bad Request\n");
            lines = 3;    // further lines are ignored
        } else if (lines == 3) {
            // user@door:timestamp#sign&channelId$channelKey;extra
            std::string token = Decrypt(secret, line);
            size_t at = token.find('@'), colon = token.find(':');
            std::string user = Decode(token.substr(0, at)), door = Decode(token.substr(at + 1, colon - at - 1));
            bool isKnown = !user.empty() && door.starts_with("server");
            Say("result", Result(isKnown ? accounts.Add({user, door, secret, token}) : -454));
        }
    }
};

LoginServer::LoginServer(std::shared_ptr<Accounts> accounts, uint16_t port)
    : GameServer(port), mAccounts(std::move(accounts)) {
    Start();
}
std::unique_ptr<GameServer::Client> LoginServer::Meet() { return std::make_unique<Visitor>(*mAccounts); }
std::string LoginServer::Result(int32_t subid) { return "200 " + ToBase64(std::to_string(subid)) + "\n"; }

}
