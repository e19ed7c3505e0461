#pragma once

namespace Orvane {

// Registers pointer events of widgets for scripts; called by RegisterEngineForScripts.
void RegisterUIEventsForScripts();

}
