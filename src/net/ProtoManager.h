#pragma once
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

// Sends requests, matches replies, hands server events on.
class ProtoManager : public VxSingleton<ProtoManager> {
public:
};

}
