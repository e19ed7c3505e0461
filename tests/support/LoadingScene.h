#pragma once
#include "engine/SceneObject.h"

namespace Orvane {

void OpenLoadingScene();                // the client's first scene, with what the sample's package has built in
void ConfirmPanel();                    // presses the first button of the message that is shown
void Tap(const SceneObject& widget);    // presses it, wherever it stands on the screen

}
