#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "base/Task.h"

namespace Orvane {

struct UISpriteGif;
struct UISpriteGifFrame;

// Plays an emote (an animated sprite) on a quad: moves from picture to picture.
class HUDGif : public Living {
public:
    // Starts with the first picture; throws if there is no such emote.
    std::shared_ptr<UISpriteGif> InitGif(int32_t nGifID);
    bool Update(float deltaTime);    // moves on by one step; true if the picture has changed
    // Also moves on by one step, but waits while a picture loads. Returns the sprite to show; no value while it loads.
    std::optional<int32_t> Step(float deltaTime);
    Task<int32_t> GetSpriteID();    // sprite of the current picture; 0 if there is none

private:
    UISpriteGifFrame* Frame() const;    // null if the emote has no pictures
    Task<> Load();

    std::shared_ptr<std::vector<UISpriteGifFrame>> m_FrameInfo;    // shared by all that play the emote
    float m_fPassTime = 0;                                         // steps since the picture has changed
    int32_t m_frameTIme = 0;                                       // steps for which a picture is shown
    int32_t m_nCurFrame = 0;
    std::optional<int32_t> mSprite;    // sprite of the current picture, once it is loaded
    bool mIsLoading = false;
    bool mHasJustCome = false;    // the picture was loaded just now: it is shown before the next step
};

}
