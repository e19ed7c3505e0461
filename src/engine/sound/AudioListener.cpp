#include "engine/sound/AudioListener.h"

#include "engine/drawing/Camera.h"

namespace Orvane {

std::vector<AudioListener*>& AudioListener::sAll = *new std::vector<AudioListener*>;

void AudioListener::OnActiveChanged() {
    if (isActive()) sAll.push_back(this);
    else std::erase(sAll, this);
}

Transform* AudioListener::Ears() {
    if (!sAll.empty()) return &sAll[0]->transform();
    static Ref<Camera> camera;    // the last main camera: behind a window that covers the screen it may be off
    if (Camera* main = Camera::main()) camera = main;
    return camera ? &camera->transform() : nullptr;
}

}
