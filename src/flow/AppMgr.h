#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Paths, pause, relogin, reconnect and quitting.
class AppMgr : public VxSingleton<AppMgr> {
public:
};

}
