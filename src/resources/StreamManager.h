#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Config records from the binary stream format.
class StreamManager : public VxSingleton<StreamManager> {
};

}
