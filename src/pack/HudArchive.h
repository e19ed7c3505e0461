#pragma once
#include <string>

namespace Orvane {

// The archive of the HUD's atlases: one for each picture of the folder, with the sprites that the options beside it
// name. Throws when a picture can't be read.
std::string MakeHudArchive(const std::string& folder);

}
