#pragma once

namespace Orvane {

// Registers atlases, sprites, emotes and HudMgr's meshes for scripts; called once, before the first interpreter is
// made.
void RegisterAtlasForScripts();

}
