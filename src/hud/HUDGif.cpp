/*
 * Steps an emote through its shared pictures and fetches the sprite of the current one. Step
 * counts the time and drops mSprite when the picture changes; Load then fills it again, while
 * mIsLoading makes Step return no value. InitGif must come first, or there is no picture and the
 * sprite is 0.
 */
#include "hud/HUDGif.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/system/App.h"
#include "hud/UISpriteGifManager.h"

namespace Orvane {

std::shared_ptr<UISpriteGif> HUDGif::InitGif(int32_t nGifID) {
    auto gif = UISpriteGifManager::Instance()->GetSpriteGif(nGifID);
    if (!gif) throw std::runtime_error(Format("there is no emote {0}", nGifID));
    m_FrameInfo = gif->m_FrameInfo;
    m_frameTIme = gif->frameTime;
    m_nCurFrame = 0;
    m_fPassTime = 0;
    return gif;
}

bool HUDGif::Update(float) {
    if (!m_FrameInfo || m_FrameInfo->size() < 2) return false;
    m_fPassTime += App::frameWeight();
    float stay = float(std::max(m_frameTIme, 1));
    if (m_fPassTime < stay) return false;
    // Keeps the rest: with a stay of 3 and 3.5 steps passed, 0.5 counts for the next picture.
    m_fPassTime -= stay;
    m_nCurFrame = (m_nCurFrame + 1) % int32_t(m_FrameInfo->size());
    return true;
}

UISpriteGifFrame* HUDGif::Frame() const {
    return m_FrameInfo && size_t(m_nCurFrame) < m_FrameInfo->size() ? &(*m_FrameInfo)[size_t(m_nCurFrame)] : nullptr;
}

Task<int32_t> HUDGif::GetSpriteID() {
    UISpriteGifFrame* frame = Frame();
    co_return frame ? co_await frame->GetSpriteId() : 0;
}

std::optional<int32_t> HUDGif::Step(float deltaTime) {
    if (mIsLoading) return {};
    // After a wait, the flag skips one Update, so the picture is shown before its time runs.
    if (!std::exchange(mHasJustCome, false) && Update(deltaTime)) mSprite = {};
    if (mSprite) return mSprite;
    UISpriteGifFrame* frame = Frame();
    if (int32_t known = frame ? frame->KnownSpriteId() : 0; known || !frame) return mSprite = known;
    mIsLoading = true;
    Load();
    mHasJustCome = false;    // the picture was there without waiting
    return mSprite;
}

Task<> HUDGif::Load() {
    mSprite = co_await GetSpriteID();
    mIsLoading = false;
    mHasJustCome = true;
}

}
