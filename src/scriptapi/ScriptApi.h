#pragma once

namespace Orvane {

void RegisterApiForScripts();
void RegisterHelperForScripts();         // VxLuaHelper
void RegisterPlatformApiForScripts();    // VxLuaPlatform, VxLuaResource, VxLuaVoice, VxLuaSetting, VxLuaView

}
