#pragma once
#include <string>

#include "server/LogicServer.h"
#include "server/LoginServer.h"
#include "server/Valley.h"
#include "server/WebServer.h"

namespace Orvane {

// All that the sample game talks to, on free ports of 127.0.0.1, and what its own web server says about it. The package is
// told where to find that one.
class SampleServers {
public:
    SampleServers(const std::string& sources, const std::string& package);

    std::shared_ptr<Accounts> accounts = std::make_shared<Accounts>();
    WebServer web;
    LoginServer login{accounts};
    Valley valley;
    LogicServer logic;
};

}
