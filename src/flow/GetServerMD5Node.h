#pragma once
#include <optional>

#include "base/Fields.h"
#include "flow/VxNode.h"

namespace Orvane::inline Node {

// The record of the central web server for this channel.
struct MD5Info {
    std::string server, notice;    // digests of the current server list and login notice
    int32_t version = 0, resource_version = 0;
    std::string cdn;       // the root of the content servers
    std::string custom;    // the application's own web server
    FIELDS(MD5Info, server, notice, version, resource_version, cdn, custom)
};

// Fetches that record and puts it into effect. In the digest audit the package has a copy.
class GetServerMD5Node : public PNode {
public:
    static const char* const NETWORK_ERROR;

    GetServerMD5Node() : PNode("GetServerMD5") {}
    void Enter() override;
    void Excute() override;

private:
    Task<> GetServerMD5();
    Task<std::string> Fetch();
    void ReadSwitches(const Value& other) const;
    bool Apply(const std::string& text);    // false: it is unusable
    std::string ReadPackaged() const;       // "" when it can't be deciphered

    std::optional<MD5Info> mMd5Info;
    std::string mChannelKey, mCenterUrl;
    Ref<Routine> mFetch;
};

}
