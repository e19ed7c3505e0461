#include "script/ScriptClasses.h"

#include "components/SkinScript.h"
#include "context/CoreScript.h"
#include "data/DataScript.h"
#include "entities/EntityScript.h"
#include "flow/FlowScript.h"
#include "hud/AtlasScript.h"
#include "hud/HudScript.h"
#include "hud/RichTextScript.h"
#include "net/NetScript.h"
#include "platform/PlatformScript.h"
#include "resources/ResourcesScript.h"
#include "scene/SceneScript.h"
#include "scriptapi/EngineScript.h"
#include "scriptapi/ScriptApi.h"

namespace Orvane {

void RegisterClassesForScripts() {
    static bool isDone = false;
    if (isDone) return;
    isDone = true;
    RegisterEngineForScripts();
    RegisterCoreForScripts();
    RegisterTweensForScripts();
    RegisterPlatformForScripts();
    RegisterResourcesForScripts();
    RegisterNetForScripts();
    RegisterDataForScripts();
    RegisterSkinForScripts();
    RegisterEntitiesForScripts();
    RegisterSceneForScripts();
    RegisterFlowForScripts();
    RegisterAtlasForScripts();
    RegisterRichTextForScripts();
    RegisterHudForScripts();
    RegisterApiForScripts();
    RegisterScriptHostForScripts();
}

}
