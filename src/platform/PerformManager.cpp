#include "platform/PerformManager.h"

namespace Orvane {

void PerformManager::DoLoad() {}

}
