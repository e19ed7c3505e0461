#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "core/ScriptBehaviour.h"

namespace Orvane {

// Stands in a scene for development. While L is held it tells the scripts which of their files have changed.
class LuaHotUpdateHelper : public ScriptBehaviour {
public:
    void OnStart() override;
    void Loop() override;

private:
    std::map<std::string, int64_t> luaFileDic;    // when each was written last, in seconds since 1970
};

}
