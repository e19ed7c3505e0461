#pragma once
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

// Logs in to the login server and the logic server.
class LoginManager : public VxSingleton<LoginManager> {
public:
};

}
