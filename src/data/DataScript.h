#pragma once

namespace Orvane {

// Registers the classes of this folder that scripts can use; called once, before the first interpreter is made.
void RegisterDataForScripts();

}
