#pragma once

namespace Orvane {

// Registers titles, bubbles, numbers and their fonts for scripts; called once, before the first interpreter is made.
void RegisterHudForScripts();

}
