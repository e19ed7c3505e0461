#pragma once
#include <string>

#include "engine/system/Log.h"

namespace Orvane {

// Collects what is logged, one line each, and keeps it off the console.
struct LogWatch : Living {
    std::string text;
    LogWatch() {
        Log::isOnConsole = false;
        Log::Subscribe(Bind<&LogWatch::OnLine>(this));
    }
    void OnLine(std::string line, std::string, LogKind) { text += line + "\n"; }
};

}
