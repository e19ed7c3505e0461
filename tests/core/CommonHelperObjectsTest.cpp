#include <gtest/gtest.h>

#include "core/ClassRegistry.h"
#include "core/CommonHelper.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/physics/Collider.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace Orvane::Sample {
struct RainCase : Living {};
struct BoltSkill : Living {
    explicit BoltSkill(const ValueList& parameters) : power(parameters.at(1).ToInt()) {}
    int power;
};
}

namespace {
// root (tag "a") > arm > hand (tag "a"), and the inactive leg > hand
SceneObject& Body() {
    auto* root = SceneObject::Create("root");
    auto* hand = SceneObject::Create("hand", &SceneObject::Create("arm", &root->transform)->transform);
    auto* leg = SceneObject::Create("leg", &root->transform);
    SceneObject::Create("hand", &leg->transform);
    leg->SetActive(false);
    root->tag = hand->tag = "a";
    return *root;
}
}

TEST(CommonHelperObjects, FindsThingsInATree) {
    SceneObject& root = Body();
    SceneObject* hand = &root.transform.Find("arm/hand")->object();
    std::string names;
    CommonHelper::ForEachChildren(
        &root, [&](SceneObject* each) { names += each->name + " "; }, true);
    EXPECT_EQ(names, "root arm hand leg hand ");

    struct {
        const char* path;
        SceneObject* found;
    } cases[] = {
        {"root", &root}, {"root/arm/hand", hand}, {"root/none", nullptr}, {"arm/hand", nullptr}, {"", nullptr}};
    for (auto& c : cases) EXPECT_EQ(CommonHelper::TransformFind(&root, c.path), c.found) << c.path;

    std::vector<SceneObject*> tagged{nullptr};
    CommonHelper::FindObjectsWithTag(&root, tagged, "a");
    EXPECT_EQ(tagged, (std::vector{&root, hand}));
    EXPECT_EQ(CommonHelper::FindChild(&root.transform, "hand"), &hand->transform);
    EXPECT_EQ(CommonHelper::FindChildList(&root.transform, "hand"), std::vector{&hand->transform});
    EXPECT_FALSE(CommonHelper::FindChild(nullptr, "hand") || CommonHelper::FindChild(&root.transform, "foot"));
}

TEST(CommonHelperObjects, PutsObjectsBelowOthers) {
    auto& parent = SceneObject::Create("parent")->transform;
    parent.set_position({10, 0, 0});
    parent.set_localScale({2, 2, 2});
    struct {
        SetParentStyle style;
        Vector3 position, localScale;
    } cases[] = {
        {SetParentStyle::KeepWorldTransform, {1, 0, 0}, {1.5f, 1.5f, 1.5f}},
        {SetParentStyle::KeepLocalTransform, {12, 0, 0}, {3, 3, 3}},
        {SetParentStyle::ResetLocal, {10, 0, 0}, {1, 1, 1}},
    };
    for (auto& c : cases) {
        auto& child = SceneObject::Create("child")->transform;
        child.set_position({1, 0, 0});
        child.set_localScale({3, 3, 3});
        CommonHelper::SetParent(&child, &parent, c.style);
        EXPECT_EQ(child.parent(), &parent);
        EXPECT_LT(Distance(child.position(), c.position), 0.001f) << int(c.style);
        EXPECT_LT(Distance(child.localScale(), c.localScale), 0.001f) << int(c.style);
    }
    CommonHelper::DestroyChildren(&parent, true);
    EXPECT_EQ(parent.childCount(), 0u);
}

TEST(CommonHelperObjects, SetsLayersExceptBelowThoseThatHaveIt) {
    SceneObject& root = Body();
    root.transform.Find("arm")->object().set_layer(5);
    CommonHelper::SetGOLayer(&root.transform, 5);
    EXPECT_EQ(root.layer(), 5);
    EXPECT_EQ(root.transform.Find("leg/hand")->object().layer(), 5);
    EXPECT_EQ(root.transform.Find("arm/hand")->object().layer(), 0);
}

TEST(CommonHelperObjects, MakesObjectsByTheNamesOfTheirClasses) {
    ClassRegistry::Add<Sample::RainCase>();
    ClassRegistry::Add<Sample::BoltSkill>();
    ValueList parameters{"bolt", 7}, tooFew;
    EXPECT_TRUE(CommonHelper::CreateInstance("RainCase", nullptr, "Orvane.Sample").As<Sample::RainCase>());
    EXPECT_EQ(CommonHelper::CreateInstance("BoltSkill", &parameters, "Orvane.Sample").As<Sample::BoltSkill>()->power,
              7);
    LogWatch log;
    EXPECT_TRUE(CommonHelper::CreateInstance("BoltSkill", &tooFew, "Orvane.Sample").IsNone());
    EXPECT_NE(log.text.find("Orvane.Sample.BoltSkill: "), log.text.npos) << log.text;
    EXPECT_TRUE(CommonHelper::CreateInstance("BoltSkill", nullptr, "Orvane.Sample").IsNone());
    EXPECT_TRUE(CommonHelper::CreateInstance("SnowCase", nullptr, "Orvane.Sample").IsNone());
}

// One capsule of radius 0.5 walks from 0 along x; another of radius 1 stands in its way.
TEST(CommonHelperObjects, StopsAtOtherCapsules) {
    auto add = [](const char* name, const Vector3& place) {
        auto* object = SceneObject::Create(name);
        object->transform.set_position(place);
        return object;
    };
    auto* walker = add("walker", {0, 0, 0})->AddComponent<CapsuleCollider>();
    auto* other = add("other", {})->AddComponent<CapsuleCollider>();
    other->set_radius(1);
    auto* wall = add("wall", {1, 0, 0})->AddComponent<BoxCollider>();
    wall->set_size({0.1f, 9, 9});

    struct {
        Vector3 other;
        float distance;
        bool isSlide, isMet;
        Vector3 fixed;
    } cases[] = {
        {{4, 0, 0}, 1, false, false, {}},             // too far; walls don't count
        {{4, 0, 0}, 3, false, true, {2.5f, 0, 0}},    // they touch
        {{4, 0, 0}, 3, true, true, {2.5f, 0, 0}},  {{4, 0, 1}, 4, true, true, {4, 0, -0.5f}},    // aside
        {{4, 0, 0}, 4, true, true, {4, 0, 0}},                                                   // no way is aside
        {{1, 0, 0}, 3, false, true, {0, 0, 0}},    // they overlap already: it stays
    };
    for (auto& c : cases) {
        other->transform().set_position(c.other);
        Vector3 fixed(9);
        EXPECT_EQ(CommonHelper::IsRaycastOtherCollider(*walker, {2, 0, 0}, c.distance, fixed, c.isSlide), c.isMet)
            << c.other.x << " " << c.distance;
        EXPECT_LT(Distance(fixed, c.isMet ? c.fixed : Vector3(9)), 0.02f)
            << fixed.x << " " << fixed.y << " " << fixed.z;
    }
    Vector3 fixed;
    EXPECT_TRUE(CommonHelper::IsRaycastOtherCollider(*walker, {}, 3, fixed, false));    // the last case, without a way
    other->set_enabled(false);
    EXPECT_FALSE(CommonHelper::IsRaycastOtherCollider(*walker, {1, 0, 0}, 3, fixed, false));
}

TEST(CommonHelperObjects, TemporaryTexturesAreAtMost2560Wide) {
    struct {
        int width, height, expectedWidth, expectedHeight;
    } cases[] = {{5120, 1440, 2560, 720}, {2560, 1440, 2560, 1440}, {3000, 1001, 2560, 855}, {100, 9000, 100, 9000}};
    for (auto& c : cases) {
        auto texture = CommonHelper::GetTemporaryRenderTexture(c.width, c.height, 0, PixelFormat::Rgba8);
        EXPECT_EQ(texture->width(), c.expectedWidth);
        EXPECT_EQ(texture->height(), c.expectedHeight);
    }
}
