#pragma once
#include <string>
#include <string_view>

#include "resources/FlxValue.h"

namespace Orvane {

// The global parameters: the table "config". Before it is loaded each has its default.
class ParamConfigHelper {
public:
    static void InitParamConfig();

    static int32_t GetInt(std::string_view key, int32_t defaultValue);
    static int64_t GetLong(std::string_view key) { return mParamConfigFlxMap[key].AsLong(); }
    static std::string GetString(std::string_view key) { return mParamConfigFlxMap[key].AsString(); }
    static bool GetBool(std::string_view key) { return mParamConfigFlxMap[key].AsBool(); }
    static float GetFloat(std::string_view key) { return mParamConfigFlxMap[key].AsFloat(); }
    static double GetDouble(std::string_view key) { return mParamConfigFlxMap[key].AsDouble(); }
    static FlxVector GetFlxConfigVector(std::string_view key) { return mParamConfigFlxMap[key].AsVector(); }

private:
    static inline FlxMap& mParamConfigFlxMap = *new FlxMap;
};

}
