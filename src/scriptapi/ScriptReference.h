#pragma once
#include <string>

namespace Orvane {

// What script authors read: all classes with their members, written from what was registered.
class ScriptReference {
public:
    static std::string Write();    // as Markdown
};

}
