#pragma once
#include "engine/drawing/Renderer.h"

namespace Orvane::inline Effect {

// Covers the main camera's picture with a circle that closes, and then fades out. While it plays, the shader property
// "_SceneMaskMode" is 1. It runs in game time.
class SceneMaskEffect : public Living {
public:
    static constexpr const char* maskShaderPath = "Shader/Orvane/Scene/Fx/CircleMask.shader";

    void Init();                                                          // called after a scene was loaded
    void Play(float fadeInTime, float persistTime, float fadeOutTime);    // in seconds
    void Stop();
    void Loop();
    void Clear();    // called before the scene ends
    void Uninit() { Clear(); }
    bool isPlaying() const { return mIsPlaying; }

private:
    void CheckMaskQuadGO();

    Ref<SceneObject> mQuadGO;    // the surface in front of the main camera
    Ref<Renderer> mQuadMR;
    float mFadeInTime = 0, mPersistTime = 0, mFadeOutTime = 0;
    double mStartTime = 0;    // game time in seconds
    bool mIsPlaying = false;
};

}
