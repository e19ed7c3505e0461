#include "platform/LogManager.h"

namespace Orvane {

void LogManager::Destroy() {}

}
