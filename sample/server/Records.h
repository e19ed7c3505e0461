#pragma once
#include "base/Value.h"
#include "net/SpObject.h"

namespace Orvane {

// Records of the protocol as plain values, which any thread may hold, and back. Whole numbers take the smallest form that
// they fit, so nobody has to write which it is.
Value FromRecord(const SpObject& record);
SpObject ToRecord(const Value& value);

}
