#include "components/VxBehit.h"

#include "components/VxListener.h"
#include "data/ActionConfig.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "support/World.h"

using namespace Orvane;

TEST(VxBehit, PostsTheEffectsOfAHit) {
    SetTable("config", R"({"behitColorPlayer": "no colour", "behitColorTime": 0.25})");
    VxListener bus;
    std::string heard;
    bus.AddEvent(ComEvent::EFFECT_CREATE_EVENT,
                 Delegate<void(int32_t, int64_t, int32_t)>([&](int32_t effect, int64_t hitter, int32_t type) {
                     heard += Json::Write(ValueList{effect, hitter, type});
                 }));
    bus.AddEvent(ComEvent::SPECIAL_EFFECT_CREATE_EVENT, Delegate<void(ValueList)>([&](ValueList args) {
                     for (auto& arg : args)
                         if (auto* color = arg.As<Color>()) arg = color->r + color->g + color->b;
                     heard += Json::Write(args);
                 }));
    int boxes = 0;
    bus.AddEvent(ComEvent::BEHIT_BOX_UPDATE_EVENT, Delegate<void(int64_t)>([&](int64_t) { ++boxes; }));
    auto behit = Make<VxBehit>();
    behit->AddEventListener(&bus);
    behit->Create();
    SceneObject* model = SceneObject::Create("model");
    behit->UpdateComponent(model);
    EXPECT_FALSE(behit->enabled());
    model->AddComponent<CapsuleCollider>();
    behit->UpdateComponent(model);
    EXPECT_TRUE(behit->enabled());
    EXPECT_EQ(boxes, 2);

    HitBoxStruct box;
    box.hitEffectId = 30;
    behit->HandleEffects(7, &box);    // not in view
    behit->set_inView(true);
    behit->HandleEffects(7, nullptr);
    EXPECT_EQ(heard, "");
    behit->HandleEffects(7, &box);
    EXPECT_EQ(std::exchange(heard, ""), "[30,7,1][1,7,1.0,0.25]");
    behit->SetBehitColor({1, 1, 1, 1});
    box.shakeParams = ShakeParams{5};
    box.flickParams = FlickWhiteParams{0.5f};
    box.blurParams = BlurParams{1, 2, 3};
    behit->HandleEffects(7, &box);
    EXPECT_EQ(heard, "[30,7,1][1,7,3.0,0.25][7,7,5,false][4,7,0.5][5,7,1.0,2.0,3.0]");
}
