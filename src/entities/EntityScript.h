#pragma once

namespace Orvane {

// Registers entities and their effects for scripts; called once, before the first interpreter is made.
void RegisterEntitiesForScripts();

}
