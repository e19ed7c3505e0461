#pragma once
#include "base/Value.h"
#include "net/SpObject.h"

namespace Orvane {

// Converts records of the protocol to plain values, which any thread may use, and back. Whole numbers get the smallest
// type that they fit in.
Value FromRecord(const SpObject& record);
SpObject ToRecord(const Value& value);

}
