#pragma once
#include <string>

namespace Orvane {

// Writes the sources of a game that starts, logs in and changes scenes like the sample, with the sample's tables,
// loading windows and login, but with nearly no content, so that it is packed and entered quickly. Returns their
// folder.
std::string WriteSmallGame();

}
