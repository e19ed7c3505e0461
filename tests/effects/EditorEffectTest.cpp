#include <gtest/gtest.h>

#include "effects/tools/EditorEffect.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/motion/Animation.h"
#include "engine/motion/AnimationClip.h"
#include "engine/objects/SceneObject.h"

using namespace Orvane;

// A motion of 2 seconds, and a particle system of 3 below it.
TEST(EditorEffect, ShowsAnyMoment) {
    Value source = Value::Map({{"length", 2.0}});
    source.Set("poses", Value::List({Value::List({0.0, Value::Map({{"arm", Value::List({0, 0, 0})}})}),
                                     Value::List({2.0, Value::Map({{"arm", Value::List({0, 80, 0})}})})}));
    Asset<AnimationClip> clip = AnimationClip::Read(source)();
    auto* effect = SceneObject::Create("effect")->AddComponent<EditorEffect>();
    SceneObject* body = SceneObject::Create("body", &effect->transform());
    SceneObject* arm = SceneObject::Create("arm", &body->transform);
    body->AddComponent<Animation>()->AddClip(clip, "swing");
    auto* sparks = arm->AddComponent<ParticleSystem>();
    sparks->duration = 3;
    sparks->startLifetime = 10;
    EXPECT_EQ(effect->GetDuration(), 3);
    effect->Sample(1, false, true);
    EXPECT_NEAR(ToEuler(arm->transform.localRotation()).y, 40, 0.5f);
    EXPECT_NEAR(float(sparks->particleCount()), 10, 1);
    EXPECT_FALSE(sparks->isPlaying());
    effect->Sample(2, true, true);
    EXPECT_NEAR(ToEuler(arm->transform.localRotation()).y, 80, 0.5f);
    EXPECT_NEAR(float(sparks->particleCount()), 10, 1);
    effect->Scale(2);
    EXPECT_EQ(effect->transform().localScale(), Vector3(2, 2, 2));
}
