#pragma once

namespace Orvane {

void RegisterSceneForScripts();    // registers SceneManager and what it returns; called once, before the first interpreter

}
