#include "flow/TestVideo.h"

#include "engine/objects/SceneObject.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/widgets/RawImage.h"

namespace Orvane {

void TestVideo::OnStart() {
    videoPlayer = object().GetComponent<VideoPlayer>();
    rawImage = object().GetComponent<RawImage>();
    if (videoPlayer->canSetDirectAudioVolume()) videoPlayer->SetDirectAudioVolume(0, 0.1f);
}

void TestVideo::Loop() {
    if (auto texture = videoPlayer->texture()) rawImage->set_texture(texture);
}

}
