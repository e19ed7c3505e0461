/*
 * Forwards the life cycle of a scene object to the scripts. Each callback hands its own event
 * number and the component's object to Tell, which calls the Lua manager.
 */
#include "scriptapi/VxLuaView.h"

#include "context/GlobalContext.h"
#include "core/VxEventType.h"
#include "engine/objects/SceneObject.h"
#include "script/LuaManager.h"

namespace Orvane {

namespace {
    void Tell(int32_t event, SceneObject& object) {
        // Without a Lua manager the event is dropped, not kept for later.
        if (GlobalContext::luaManager) GlobalContext::luaManager->DoEvent(event, {&object});
    }
}

void VxLuaView::OnAwake() { Tell(VxEventType::OnViewAwake, object()); }
void VxLuaView::OnEnable() { Tell(VxEventType::OnViewEnable, object()); }
void VxLuaView::OnDisable() { Tell(VxEventType::OnViewDisable, object()); }
void VxLuaView::OnDestroy() { Tell(VxEventType::OnViewDestroy, object()); }

}
