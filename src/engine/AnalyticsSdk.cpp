/*
 * Makes the instance that does nothing current until Use installs another.
 */
#include "engine/AnalyticsSdk.h"

namespace Orvane {

AnalyticsSdk AnalyticsSdk::sNone;
AnalyticsSdk* AnalyticsSdk::sCurrent = &sNone;

}
