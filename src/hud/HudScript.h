#pragma once

namespace Orvane {

// Registers HudMgr with its meshes, titles, bubbles, numbers and their fonts for scripts; called once, before the first
// interpreter is made.
void RegisterHudForScripts();

}
