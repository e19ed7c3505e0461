#pragma once
#include <cstdlib>

#include "base/Text.h"

namespace Orvane {

// A number that whoever starts a test may set in the environment.
template <class T> T FromEnvironment(const char* name, T otherwise) {
    const char* text = getenv(name);
    return text ? ParseNumber<T>(text).value_or(otherwise) : otherwise;
}

}
