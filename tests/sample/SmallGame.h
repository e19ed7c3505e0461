#pragma once
#include <string>

namespace Orvane {

// Writes the sources of a game that starts, logs in and changes scenes like the sample, whose tables, loading windows and
// login it takes, but has nearly nothing to show: it is packed and entered in a moment. Gives their folder.
std::string WriteSmallGame();

}
