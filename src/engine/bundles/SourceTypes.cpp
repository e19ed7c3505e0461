#include "engine/bundles/SourceTypes.h"

#include <map>

#include "engine/drawing/Light.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/motion/Animation.h"
#include "engine/motion/MotionPlayer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/NavAgent.h"
#include "engine/physics/NavObstacle.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/system/Log.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasScaler.h"
#include "engine/widgets/ContentSizeFitter.h"
#include "engine/widgets/GraphicRaycaster.h"
#include "engine/widgets/GridLayoutGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/Outline.h"
#include "engine/widgets/PhysicsRaycaster.h"
#include "engine/widgets/RawImage.h"
#include "engine/widgets/RectMask2D.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/ScrollRect.h"
#include "engine/widgets/Scrollbar.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"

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

std::string SourceLinks::NameOf(std::string_view place, std::string_view name) {
    return place.empty() ? std::string(name) : std::string(place).append(".").append(name);
}

bool SourceLinks::Refuse(const std::string& name, const Value& from) const {
    Complain(name + " can't be " + Json::Write(from));
    return false;
}

void SourceLinks::CheckNames(const Value& from, std::string_view place, const Names& known) const {
    const std::string subject(place.empty() ? "it" : place);
    if (!from.IsMap()) Complain(subject + " can't be " + Json::Write(from));
    for (auto& [name, value] : from.map())
        if (std::ranges::find(known, std::string_view(name)) == known.end())
            Complain(subject + " has no field " + name);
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
    SourceTypes::Add<Selectable>("Selectable");
    SourceTypes::Add<Button>("Button");
    SourceTypes::Add<Toggle>("Toggle");
    SourceTypes::Add<ToggleGroup>("ToggleGroup");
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
