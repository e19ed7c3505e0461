#pragma once
#include <string>
#include <thread>

#include "base/Value.h"
#include "engine/Frame.h"

namespace Orvane {

// A content server's files of version 3, and the manifest that lists them.
class Cdn {
public:
    const std::string folder;    // for a WebServer to serve as "/"
    Value manifest = Value::Map();

    Cdn();
    static std::string PathOf(const std::string& name) { return "/Resources/Windows/Res/3/" + name; }
    void Add(const std::string& name, const std::string& text, int32_t type = 0,
             const std::string& order = {});    // a bundle
    void AddPatch(const std::string& name, const std::string& text);
    void Install() const;    // its manifest is the one in use

private:
    Value Record(const std::string& name, const std::string& text) const;
};

// The services that an update needs. All comes from that server, as on a phone.
void StartUpdateServices(const std::string& url);

template <class F> void RunUntil(F isTrue) {
    while (!isTrue()) {
        Frame::Run(0.01);
        std::this_thread::yield();
    }
}

}
