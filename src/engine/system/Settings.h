#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Orvane {

// Small values that outlast the program, in one file of the persistent folder. Reads come from memory. What is set is
// on disk after Save(), and when the program ends; a write that fails or is cut short leaves the old file as it was.
class Settings {
public:
    static int64_t GetInt(std::string_view key, int64_t otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static void SetInt(std::string_view key, int64_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static bool Save();    // false, and logged, when it can't be written
    static void Load();    // reads the file again; the first use does so by itself
};

}
