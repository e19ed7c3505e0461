#pragma once
#include <string>

#include "server/LogicServer.h"
#include "server/LoginServer.h"
#include "server/Valley.h"
#include "server/WebServer.h"

namespace Orvane {

// All servers of the sample game, on free ports of 127.0.0.1, with its web server. The address of the web server is
// written into the package.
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
