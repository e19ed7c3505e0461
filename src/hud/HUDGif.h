#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "base/Task.h"

namespace Orvane {

struct UISpriteGif;
struct UISpriteGifFrame;

// Steps through the pictures of an emote that a quad shows.
class HUDGif : public Living {
public:
    std::shared_ptr<UISpriteGif> InitGif(
        int32_t nGifID);             // from the first one on; throws when nobody knows the emote
    bool Update(float deltaTime);    // a step; true when it goes on to another picture
    // A step as well, but none while a picture loads. Gives the sprite to be shown; nothing while that loads.
    std::optional<int32_t> Step(float deltaTime);
    Task<int32_t> GetSpriteID();    // of the current picture; 0 without one

private:
    UISpriteGifFrame* Frame() const;    // null without pictures
    Task<> Load();

    std::shared_ptr<std::vector<UISpriteGifFrame>> m_FrameInfo;    // shared by all who play it
    int32_t m_fPassTime = 0;                                       // steps since the last change
    int32_t m_frameTIme = 0;                                       // steps for each picture
    int32_t m_nCurFrame = 0;
    std::optional<int32_t> mSprite;    // of the current picture, once it is known
    bool mIsLoading = false;
    bool mHasJustCome = false;    // after a wait: it is shown before the next step
};

}
