#include "engine/system/AnalyticsSdk.h"

namespace Orvane {

AnalyticsSdk AnalyticsSdk::sNone;
AnalyticsSdk* AnalyticsSdk::sCurrent = &sNone;

}
