#pragma once

namespace Orvane {

// Registers widgets, their pictures and input for scripts; called by RegisterEngineForScripts.
void RegisterWidgetsForScripts();

}
