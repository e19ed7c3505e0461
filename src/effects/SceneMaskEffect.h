#pragma once
#include "engine/Renderer.h"

namespace Orvane::inline Effect {

// Closes a circle over the view of the main camera, and then fades away. While it plays, shaders read 1 as
// "_SceneMaskMode". It follows game time.
class SceneMaskEffect : public Living {
public:
    static constexpr const char* maskShaderPath = "Shader/Orvane/Scene/Fx/CircleMask.shader";

    void Init();                                                          // a scene has come
    void Play(float fadeInTime, float persistTime, float fadeOutTime);    // seconds
    void Stop();
    void Loop();
    void Clear();    // the scene goes
    void Uninit() { Clear(); }
    bool isPlaying() const { return mIsPlaying; }

private:
    void CheckMaskQuadGO();

    Ref<SceneObject> mQuadGO;    // before the main camera
    Ref<Renderer> mQuadMR;
    float mFadeInTime = 0, mPersistTime = 0, mFadeOutTime = 0;
    double mStartTime = 0;
    bool mIsPlaying = false;
};

}
