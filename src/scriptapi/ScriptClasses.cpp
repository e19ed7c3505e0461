#include "scriptapi/ScriptClasses.h"

#include "components/SkinScript.h"
#include "data/DataScript.h"
#include "entities/EntityScript.h"
#include "flow/FlowScript.h"
#include "hud/AtlasScript.h"
#include "hud/HudScript.h"
#include "hud/RichTextScript.h"
#include "scene/SceneScript.h"
#include "script/HostScript.h"
#include "scriptapi/CoreScript.h"
#include "scriptapi/EngineScript.h"
#include "scriptapi/NetScript.h"
#include "scriptapi/PlatformScript.h"
#include "scriptapi/ResourcesScript.h"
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
