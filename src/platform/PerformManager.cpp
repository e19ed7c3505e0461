#include "platform/PerformManager.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/MgrEvent.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/VxKeyValue.h"
#include "engine/system/Quality.h"
#include "engine/system/Time.h"
#include "resources/ParamConfigHelper.h"
#include "resources/VersionMgr.h"

namespace Orvane {

using EngineQuality = Orvane::Quality;

namespace {
    constexpr int64_t LOW_STATE = -99;    // in place of a message code

    void Show(const Ref<SceneObject>& group, bool isShown) {
        if (group && group->activeSelf() != isShown) group->SetActive(isShown);
    }
}

void PerformManager::DoLoad() {
    SetQuality(GetQualityInSetting());
    UpdateShaderLOD(mQuality);    // SetQuality leaves it alone if the setting is the default
    SetSyncCount(GetSetting(Setting::IS_OPEN_VASYN, 0));
    mIsShowEffect = IsOn(Setting::IS_SHOW_EFFECT);
    mIsShowPet = IsOn(Setting::IS_SHOW_PET);
    mIsShowTittle = IsOn(Setting::IS_SHOW_TITTLE);
    mIsCameraShake = IsOn(Setting::IS_CAMERA_SHAKE);
    mIsShowMonster = IsOn(Setting::IS_SHOW_MONSTER);
    SetMsaa();
    mIsShowFps = ParamConfigHelper::GetInt("isShowFps", 0) == 1 || GetSetting(Setting::IS_SHOW_FPS, 0) == 1;
    GlobalConstant::IS_DEBUG_FIGHT =
        ParamConfigHelper::GetInt("isDebugFight", 0) == 1 || GetSetting(Setting::IS_DEBUG_FIGHT, 0) == 1;
}

void PerformManager::DoChangeAfter() {
    highScene = SceneObject::Find("map/high");
    midScene = SceneObject::Find("map/mid");
    UpdateScene();
    if (MAX_EFFECT == 0) {    // not read yet: effects stay hidden, also when it is slow
        MAX_EFFECT = ParamConfigHelper::GetInt("maxShowEffect", 0);
        LOW_FPS = ParamConfigHelper::GetInt("lowFps", 0);
    }
    const bool isSlow = GetAvtFps() <= AVG_LOW_FPS, isFirst = mMaxPlayer < 0;
    // Too slow to restore what was reduced. The scene has begun with the number of players in the settings.
    if (isSlow && !isFirst) return SceneHelper::SendEvent(MgrEvent::OnMaxPlayerChange, mMaxPlayer);
    GlobalConstant::MAX_PLAYER = ParamConfigHelper::GetInt("maxPlayer", 0);
    mMaxPlayer = std::min(GetSetting(Setting::PLAYER_COUNTS, 15), GlobalConstant::MAX_PLAYER);
    if (isSlow) return;    // the first scene needs this limit all the same
    lowFpsCount = 0;
    mMaxLowFpsCount = 60;
    mIsShowTittle = IsOn(Setting::IS_SHOW_TITTLE);
    mIsShowPet = IsOn(Setting::IS_SHOW_PET);
    mIsShowEffect = IsOn(Setting::IS_SHOW_EFFECT);
    // In the low state DoEnterGame hasn't applied it.
    if (std::exchange(mLowState, false)) return SetQuality(GetQualityInSetting());
    mQuality = GetQualityInSetting();
    UpdateScene();
}

// In the low state no step would reduce the quality again: there DoChangeAfter restores it, if the frames are fast.
void PerformManager::DoEnterGame() {
    if (!mLowState) SetQuality(GetQualityInSetting());
}

void PerformManager::Loop() {
    curFps = std::min(Truncate<int32_t>(Time::scale / Time::delta()), STAND_FPS);
    if (Time::scale > 0) UpdateLowState();    // a game that stands still isn't slow
    if (mIsShowFps) UpdateFps();
}

int32_t PerformManager::GetAvtFps() const { return mFpsCount == 0 ? 0 : mFpsSum / mFpsCount; }

void PerformManager::UpdateLowState() {
    mFpsSamples[mFpsNext] = curFps;
    mFpsNext = (mFpsNext + 1) % SAMPLES;
    mFpsSum += curFps;
    ++mFpsCount;
    int32_t average = GetAvtFps();
    if (mFpsCount == SAMPLES) {    // makes room for the next one
        mFpsSum -= mFpsSamples[mFpsNext];
        --mFpsCount;
    }
    if (mLowState) return;
    if (average >= LOW_FPS) lowFpsCount = std::max(0, lowFpsCount - 1);
    else if (++lowFpsCount > mMaxLowFpsCount) TakeStep();
}

// The steps that hide effects and pets leave the counter as it is, so that the next step follows in the next frame.
void PerformManager::TakeStep() {
    if (mMaxPlayer > 0 || mQuality > 0) {
        lowFpsCount = 0;
        SetQuality(std::max(0, mQuality - 1));
        if (mMaxPlayer <= 0) return;
        mMaxPlayer = mMaxPlayer < 6 ? 0 : mMaxPlayer - 5;
        SceneHelper::SendEvent(MgrEvent::OnMaxPlayerChange, mMaxPlayer);
    } else if (mIsShowEffect) {
        mIsShowEffect = false;
        SceneHelper::SendEvent(MgrEvent::OnEffectChange, 0);
        GlobalContext::eventDispatcher->Execute(VxEventType::OnErrorCode, LOW_STATE);
    } else if (mIsShowPet) {
        mIsShowPet = false;
        SceneHelper::SendEvent(MgrEvent::OnShowPetChange, 0);
    } else if (mIsShowTittle) {
        lowFpsCount = 0;
        mIsShowTittle = false;
        if (GetSetting(Setting::PLAYER_COUNTS, 8) > 8) SetSetting(Setting::PLAYER_COUNTS, 8);
        GlobalContext::eventDispatcher->Execute(VxEventType::OnTitleHideStateChange, int64_t(0));
    } else {
        SetMsaa();
        mLowState = true;
        GlobalContext::eventDispatcher->Execute(VxEventType::OnErrorCode, LOW_STATE);
    }
}

void PerformManager::SetQuality(int32_t quality) {
    if (quality < LOW || quality > HIGH) quality = LOW;
    if (quality == mQuality) return;
    EngineQuality::SetLevel(quality);
    UpdateShaderLOD(quality);
    mQuality = quality;
    UpdateScene();
    GlobalContext::eventDispatcher->Execute(VxEventType::OnQualityyChange, int64_t(quality));
}

void PerformManager::UpdateShaderLOD(int32_t quality) {
    EngineQuality::shaderMaxLod = quality >= HIGH ? 500 : quality == MID ? 300 : 100;
}
void PerformManager::SetSyncCount(int32_t value) { EngineQuality::vSyncCount = value == 1; }

void PerformManager::SetMsaa() {
    EngineQuality::anisotropic = EngineQuality::Anisotropic::Off;
    EngineQuality::antiAliasing = 0;
}

void PerformManager::UpdateScene() {
    Show(midScene, mQuality >= MID);
    Show(highScene, mQuality >= HIGH);
}

void PerformManager::UpdateSetting(int32_t type, int32_t value) {
    bool isOn = value == 1;
    switch (type) {
        case IsNetwork: GlobalConstant::IS_NETWORK = isOn; break;
        case IsShowFps: mIsShowFps = isOn; break;
        case IsOpenVoice: return SceneHelper::SendEvent(MgrEvent::OnMusicChange, value);
        case IsOpenSound: return SceneHelper::SendEvent(MgrEvent::OnAudioChange, value);
        case Quality: return SetQuality(value);
        case PlayerCount:
            mMaxPlayer = std::min(value, GlobalConstant::MAX_PLAYER);
            return SceneHelper::SendEvent(MgrEvent::OnMaxPlayerChange, value);
        case IsDebugFight:
            GlobalConstant::IS_DEBUG_FIGHT = isOn;
            if (!isOn) GlobalConstant::IS_CHECK_FIGHT = false;
            break;
        case IsShowLog: GlobalConstant::IS_SHOW_LOG = isOn; break;
        case IsOpenVAsyn: return SetSyncCount(value);
        case IsShowEffect: mIsShowEffect = isOn; return SceneHelper::SendEvent(MgrEvent::OnEffectChange, value);
        case IsSkillLosck: return SceneHelper::SendEvent(MgrEvent::OnSkillLock, value);
        case IsShowPet: mIsShowPet = isOn; return SceneHelper::SendEvent(MgrEvent::OnShowPetChange, value);
        case IsShowTittle: mIsShowTittle = isOn; break;
        case IsCameraShake: mIsCameraShake = isOn; break;
        case IsShowMonster: mIsShowMonster = isOn; return SceneHelper::SendEvent(MgrEvent::OnIsShowMonster, value);
    }
}

void PerformManager::UpdateFps() {
    if (++fpsRefreshCount <= 10) return;
    fpsRefreshCount = 0;
    std::string text = Format("fps:{0} effect:{1} value:{2}/{3}\n", curFps, mEffectCount, VxKeyValuePool::ValueCount,
                              VxKeyValuePool::ListCount);
    text += SceneHelper::GetCounts();
    std::string date = GlobalContext::verMgr ? GlobalContext::verMgr->GetPublishDate() : "";
    if (date.size() > 5) text += "pack at " + date.substr(5, 11);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFpsUpdate, text, int64_t(0));
}

}
