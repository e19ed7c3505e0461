#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// The log files and crash reports.
class LogManager : public VxSingleton<LogManager> {
public:
    void Destroy();                          // writes what waits and closes the files
};

}
