#pragma once
#include "engine/objects/SceneObject.h"

namespace Orvane {

void OpenLoadingScene();                // opens the client's first scene with the built-in assets of the sample
void ConfirmPanel();                    // presses the first button of the message panel
void Tap(const SceneObject& widget);    // sends a press and a release at the widget's place

}
