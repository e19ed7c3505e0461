#pragma once

namespace Orvane {

void RegisterSceneForScripts();

}
