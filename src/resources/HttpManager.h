#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Plain HTTP requests of the client and its scripts.
class HttpManager : public VxSingleton<HttpManager> {
public:
};

}
