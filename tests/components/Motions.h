#pragma once
#include <gtest/gtest.h>

#include "base/Json.h"
#include "components/VxListener.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/objects/Frame.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

// A motion that turns the bone "arm" by `angle` degrees, from its beginning on.
inline Asset<AnimationClip> Motion(const std::string& name, float length, const char* wrap, float angle = 0) {
    Value pose = Value::List({0, Value::Map({{"arm", Value::List({angle, 0, 0})}})});
    auto clip = AnimationClip::Read(Value::Map({{"length", length}, {"wrap", wrap}, {"poses", Value::List({pose})}}))();
    clip->name = name;
    return clip;
}

// A template with these motions, for Animation and for MotionPlayer.
inline Asset<Template> MotionFile(const std::vector<Asset<AnimationClip>>& clips) {
    auto* root = SceneObject::Create("motion", &SceneObject::Shelf().transform);
    auto controller = Make<AnimatorController>();
    controller->clips = clips;
    root->AddComponent<Animator>()->set_controller(controller);
    auto* animation = root->AddComponent<Animation>();
    for (auto& clip : clips) animation->AddClip(clip, clip->name);
    return Make<Template>(*root);
}

// Loads motion files one frame after they were asked for, those whose path begins with "slow" after four.
struct MotionFiles : AssetBundleResLoader {
    OrderedMap<std::string, Asset<Template>> files;
    OrderedMap<std::string, int> held;    // loaded files that aren't released yet

    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
        for (int i = path.starts_with("slow") ? 4 : 1; i > 0; --i) co_await NextFrame();
        if (!files.Has(path)) co_return Asset<Resource>();
        ++held[path];
        co_return files[path];
    }
    bool Release(const std::string& path) override { return --held[path] >= 0; }
    int Held() const {
        int all = 0;
        for (auto& [path, count] : held) all += std::abs(count);
        return all;
    }
};

// Models in front of a camera, since motions stop where no camera sees them.
struct MotionStage {
    MotionStage() {
        Time::maxDelta = 1000;    // a frame of any length counts in full
        SceneObject::Create("eye")->AddComponent<Camera>()->transform().set_position({0, 0, -9});
        auto loader = std::make_unique<MotionFiles>();
        files = loader.get();
        ResourceHelper::resLoader = std::move(loader);
    }
    // A model whose child is animated: by an Animator, or by an Animation of the model.
    static SceneObject* Figure(bool hasAnimation = false) {
        auto* model = SceneObject::Create("model");
        auto* figure = SceneObject::Create("figure", &model->transform);
        figure->tag = "Player";
        SceneObject::Create("arm", &figure->transform);
        figure->AddComponent<MeshRenderer>()->set_mesh(Mesh::Quad());
        if (hasAnimation) model->AddComponent<Animation>();
        else figure->AddComponent<Animator>();
        return model;
    }
    static float Angle(SceneObject* model) {
        return std::round(model->transform.Find("figure/arm")->localEulerAngles().x);
    }

    MotionFiles* files;
    VxListener bus;
};

}
