#pragma once

namespace Orvane {

// Registers SceneManager and the classes that it returns for scripts. Called once, before the first interpreter is
// made.
void RegisterSceneForScripts();

}
