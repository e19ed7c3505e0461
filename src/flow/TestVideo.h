#pragma once
#include "core/ScriptBehaviour.h"

namespace Orvane {

class RawImage;
class VideoPlayer;

// Shows the video of its object in the raw image beside it.
class TestVideo : public ScriptBehaviour {
public:
    Ref<VideoPlayer> videoPlayer;
    Ref<RawImage> rawImage;

    void OnStart() override;
    void Loop() override;
};

}
