#pragma once
#include <string>

#include "base/Value.h"

namespace Orvane {

// What a JSON file says. Throws a runtime_error that names the file, and the place in it.
Value ReadJsonFile(const std::string& path);

}
