#pragma once
#include "base/Json.h"
#include "resources/ParamConfigHelper.h"
#include "resources/StreamManager.h"

namespace Orvane {

// A config table for a test: SetTable("buff", R"({"7":{"id":7,"duration":2.5}})");
inline void SetTable(std::string_view name, std::string_view json) {
    StreamManager::Instance()->AddTable(name, FlxValue::Write(Json::Parse(json)));
    if (name == "config") ParamConfigHelper::InitParamConfig();
}

}
