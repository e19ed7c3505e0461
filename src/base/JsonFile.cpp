#include "base/JsonFile.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"

namespace Orvane {

Value ReadJsonFile(const std::string& path) {
    auto text = ReadFile(path);
    if (!text) throw std::runtime_error(path + " can't be read.");
    try {
        return Json::Parse(*text);
    } catch (const std::exception& error) { throw std::runtime_error(path + ": " + error.what()); }
}

}
