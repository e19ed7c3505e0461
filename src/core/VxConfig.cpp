#include "core/VxConfig.h"

#include "core/LogHelper.h"

namespace Orvane {

void VxConfig::StreamOnLoad(bool isArray, const Value& data) {
    if (data.IsNone()) return LogHelper::Error("VxConfig load error");
    if (!isArray && fillFields) fillFields(*this, data);
}

}
