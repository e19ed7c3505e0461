#include "resources/VxConfig.h"

#include "core/LogHelper.h"
#include "resources/ConfigClass.h"

namespace Orvane {

void VxConfig::StreamOnLoad(bool isArray, const Value& data) {
    if (data.IsNone()) return LogHelper::Error("VxConfig load error");
    if (!isArray) ConfigClass::Of(*this).fill(*this, data);
}

}
