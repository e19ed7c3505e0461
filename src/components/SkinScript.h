#pragma once

namespace Orvane {

// Registers SkinManager and its classes for scripts; called once, before the first interpreter is made.
void RegisterSkinForScripts();

}
