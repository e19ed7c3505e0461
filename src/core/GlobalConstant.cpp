/*
 * Looks up the stored scene id through GlobalContext's performManager, passing NEWBIE_SCENE_ID
 * along.
 */
#include "core/GlobalConstant.h"

#include "context/GlobalContext.h"
#include "platform/PerformManager.h"

namespace Orvane {

int32_t GlobalConstant::SINGLE_SCENE_ID() {
    return GlobalContext::performManager->GetSetting(Setting::SCENE_ID, NEWBIE_SCENE_ID);
}

}
