#pragma once

namespace Orvane {

void RegisterAtlasForScripts();    // sprites, atlases, emotes and the meshes above things

}
