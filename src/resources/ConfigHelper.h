#pragma once
#include <string>
#include <string_view>

#include "resources/FlxValue.h"
#include "resources/StreamCfgTool.h"

namespace Orvane {

// Rows of the config tables. What is missing is empty, and reads as 0, false or "".
//     FlxMap row = ConfigHelper::GetFlxConfig("buff", id);
//     if (row.length() == 0) return;
//     float duration = row["duration"].AsFloat();
class ConfigHelper {
public:
    static FlxMap GetFlxConfig(std::string_view fileName, int64_t key);
    static FlxMap GetFlxConfig(std::string_view fileName, std::string_view key);
    static FlxValue GetFlxConfigValue(std::string_view fileName);    // the whole table
    static FlxVector GetFlxConfigVector(std::string_view fileName, int32_t key);
    static FlxVector GetFlxConfigVectorStrKey(std::string_view fileName, std::string_view key);

    static FlxMap GetMapConfig(int32_t mapId);    // its row in "world", or else in "level"
    static int32_t GetProfSex(int32_t prof);
    static std::string GetModelPath(const FlxMap& modelConfig);    // "" when a part of it is missing
    static std::string GetModelMotionPath(const FlxMap& modelConfig);

    // A record from JSON: an object fills its fields, an array is left to its ProcessOnLoad.
    template <class T> static T ParseConfig(const Value& data) {
        if (data.IsNone()) throw std::runtime_error("no data for a config record");
        T record;
        StreamCfgTool::ParseConfig(record, data);
        record.ProcessOnLoad(data);
        return record;
    }
    template <class T> static T ParseStream(const Value& data) { return StreamCfgTool::ParseStream<T>(data); }
};

}
