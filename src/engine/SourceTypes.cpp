#include "engine/SourceTypes.h"

#include <map>

#include "engine/Animation.h"
#include "engine/AudioListener.h"
#include "engine/AudioSource.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/CanvasScaler.h"
#include "engine/Collider.h"
#include "engine/ContentSizeFitter.h"
#include "engine/GraphicRaycaster.h"
#include "engine/GridLayoutGroup.h"
#include "engine/Image.h"
#include "engine/InputField.h"
#include "engine/Light.h"
#include "engine/Log.h"
#include "engine/Mask.h"
#include "engine/MeshRenderer.h"
#include "engine/MotionPlayer.h"
#include "engine/NavAgent.h"
#include "engine/NavObstacle.h"
#include "engine/Outline.h"
#include "engine/PhysicsRaycaster.h"
#include "engine/ParticleSystem.h"
#include "engine/RawImage.h"
#include "engine/RectMask2D.h"
#include "engine/RectTransform.h"
#include "engine/ScrollRect.h"
#include "engine/Scrollbar.h"
#include "engine/SkinnedMeshRenderer.h"
#include "engine/Slider.h"
#include "engine/SortingGroup.h"
#include "engine/Text.h"
#include "engine/Toggle.h"
#include "engine/TrailRenderer.h"
#include "engine/VideoPlayer.h"

namespace Orvane {

namespace {
    auto& types = *new std::map<std::string, SourceTypes::Type, std::less<>>;
}

void SourceTypes::Add(std::string name, Type type) { types[std::move(name)] = type; }

const SourceTypes::Type* SourceTypes::Find(std::string_view name) {
    static const bool hasEngineTypes = (AddEngineTypes(), true);
    (void)hasEngineTypes;
    auto found = types.find(name);
    return found == types.end() ? nullptr : &found->second;
}

void SourceLinks::Complain(const std::string& what) const { Log::Warning(mFile + ": " + what); }

SceneObject* SourceLinks::Find(std::string_view path) const {
    if (!mIsScene) {
        if (mRoots.empty() || path == ".") return mRoots.empty() ? nullptr : mRoots[0];
        Transform* found = mRoots[0]->transform.Find(path);
        return found ? &found->object() : nullptr;
    }
    size_t slash = path.find('/');
    for (SceneObject* root : mRoots) {
        if (root->name != path.substr(0, slash)) continue;
        if (slash == path.npos) return root;
        if (Transform* found = root->transform.Find(path.substr(slash + 1))) return &found->object();
    }
    return nullptr;
}

void AddEngineTypes() {
    SourceTypes::Add<Camera>("Camera");
    SourceTypes::Add<Light>("Light");
    SourceTypes::Add<MeshRenderer>("MeshRenderer");
    SourceTypes::Add<SkinnedMeshRenderer>("SkinnedMeshRenderer");
    SourceTypes::Add<TrailRenderer>("TrailRenderer");
    SourceTypes::Add<SortingGroup>("SortingGroup");
    SourceTypes::Add<ParticleSystem>("ParticleSystem");
    SourceTypes::Add<VideoPlayer>("VideoPlayer");
    SourceTypes::Add<AudioSource>("AudioSource");
    SourceTypes::Add<AudioListener>("AudioListener");
    SourceTypes::Add<Animation>("Animation");
    SourceTypes::Add<Animator>("Animator");
    SourceTypes::Add<MotionPlayer>("MotionPlayer");
    SourceTypes::Add<BoxCollider>("BoxCollider");
    SourceTypes::Add<CapsuleCollider>("CapsuleCollider");
    SourceTypes::Add<MeshCollider>("MeshCollider");
    SourceTypes::Add<PhysicsRaycaster>("PhysicsRaycaster");
    SourceTypes::Add<NavAgent>("NavAgent");
    SourceTypes::Add<NavObstacle>("NavObstacle");

    SourceTypes::Add<RectTransform>("RectTransform");
    SourceTypes::Add<Canvas>("Canvas");
    SourceTypes::Add<CanvasGroup>("CanvasGroup");
    SourceTypes::Add<GraphicRaycaster>("GraphicRaycaster");
    SourceTypes::Add<EventSystem>("EventSystem");
    SourceTypes::Add<Image>("Image");
    SourceTypes::Add<RawImage>("RawImage");
    SourceTypes::Add<Text>("Text");
    SourceTypes::Add<Button>("Button");
    SourceTypes::Add<Toggle>("Toggle");
    SourceTypes::Add<Slider>("Slider");
    SourceTypes::Add<InputField>("InputField");
    SourceTypes::Add<Mask>("Mask");
    SourceTypes::Add<RectMask2D>("RectMask2D");
    SourceTypes::Add<ScrollRect>("ScrollRect");
    SourceTypes::Add<Scrollbar>("Scrollbar");
    SourceTypes::Add<GridLayoutGroup>("GridLayoutGroup");
    SourceTypes::Add<ContentSizeFitter>("ContentSizeFitter");
    SourceTypes::Add<CanvasScaler>("CanvasScaler");
    SourceTypes::Add<Shadow>("Shadow");
    SourceTypes::Add<Outline>("Outline");
}

}
