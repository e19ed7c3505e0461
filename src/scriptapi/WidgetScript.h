#pragma once

namespace Orvane {

void RegisterWidgetsForScripts();    // widgets, their pictures, and what the player presses

}
