#include "core/VxEvent.h"

#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane {

void VxEvent::OnRepeated(int eventId) { LogHelper::Warning(Format("reapeat reg event:{0}", eventId)); }

}
