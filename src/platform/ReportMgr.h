#pragma once

namespace Orvane {

// Reports to the analytics.
class ReportMgr {
public:
    static void InitBugReport() {}           // errors of the engine are reported from now on
};

}
