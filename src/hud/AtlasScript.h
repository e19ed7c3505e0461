#pragma once

namespace Orvane {

// Registers atlases, sprites and emotes for scripts; called once, before the first interpreter is made.
void RegisterAtlasForScripts();

}
