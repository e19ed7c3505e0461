#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Marks an object of the server's console; it does nothing by itself.
class ServerConsole : public Component {};

}
