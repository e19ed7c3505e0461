#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Versions, and the record of the files on the device.
class VersionMgr : public VxSingleton<VersionMgr> {
public:
};

}
