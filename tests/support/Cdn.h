#pragma once
#include <string>
#include <thread>

#include "base/Value.h"
#include "engine/objects/Frame.h"

namespace Orvane {

// Writes the files of a content server with version 3 of the resources, and the manifest that lists them.
class Cdn {
public:
    const std::string folder;    // to be served as "/" by a WebServer
    Value manifest = Value::Map();

    Cdn();
    static std::string PathOf(const std::string& name) { return "/Resources/Windows/Res/3/" + name; }
    // Adds a bundle.
    void Add(const std::string& name, const std::string& text, int32_t type = 0, const std::string& order = {});
    void AddPatch(const std::string& name, const std::string& text);
    void Install() const;    // makes the client use this manifest

private:
    Value Record(const std::string& name, const std::string& text) const;
};

// Starts the services that an update needs. They download from this server, as on a phone.
void StartUpdateServices(const std::string& url);

template <class F> void RunUntil(F isTrue) {
    while (!isTrue()) {
        Frame::Run(0.01);
        std::this_thread::yield();
    }
}

}
