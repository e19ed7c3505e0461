/*
 * Checks how CaseManager runs one case at a time and what the graphic case does to a scene. A case
 * is created by the name of its class, gets its parameters in Enter and is updated with the frames
 * until CanQuit lets it exit; a change of scene may end it too. The second test builds renderers
 * by hand and runs TestGraphicCase through the same manager, so that Stop has to restore what the
 * case has hidden.
 */
#include <gtest/gtest.h>

#include "core/ClassRegistry.h"
#include "core/GlobalConstant.h"
#include "engine/widgets/Gui.h"
#include "flow/CaseManager.h"
#include "flow/TestGraphicCase.h"
#include "support/EffectStage.h"
#include "support/Tables.h"

using namespace Orvane;

namespace Orvane::inline Test {
// Keeps the order of the calls in a static text, which can still be read when the case itself is
// gone. Enter begins the text anew and the other calls append to it.
struct RecordedCase : BaseCase {
    static inline std::string told;
    static inline bool isDone = false;
    void Enter(std::vector<std::string> parm) override {
        told = "enter";
        for (auto& text : parm) told += " [" + text + "]";
    }
    void Exit() override { told += " exit"; }
    void Update() override { told += " update"; }
    bool CanQuit() const override { return isDone; }
    void AfterChangeScene() override { told += " scene"; }
};
}

TEST(CaseManager, RunsOneCaseUntilItCanQuit) {
    ClassRegistry::Add<RecordedCase>();
    auto* cases = CaseManager::Instance();
    std::string& told = RecordedCase::told;
    // The text is split at each bar and empty parts are kept: "a||b" gives "a", "" and "b".
    cases->Run("RecordedCase", "a||b");
    // CanQuit says no, so this request changes nothing. The case also lives through the change of
    // scene and hears of its end, since destoryChangeScene isn't set.
    cases->Stop(false);
    cases->DoChangeBefore();
    cases->DoChangeAfter();
    EXPECT_EQ(told, "enter [a] [] [b] scene");
    // An empty text still gives one part, which is empty.
    cases->Run("RecordedCase", "");
    EXPECT_EQ(told, "enter []");
    RecordedCase::isDone = true;
    // Two frames bring only one update: the case exits as soon as CanQuit allows it and is not
    // called again.
    Frame::Run(0.02, 2);
    EXPECT_EQ(told, "enter [] update exit");

    RecordedCase::isDone = false;
    cases->Run("RecordedCase", "");
    // With this flag the case doesn't outlive the scene: DoChangeBefore ends it, even though
    // CanQuit says no.
    cases->curCase()->destoryChangeScene = true;
    cases->DoChangeBefore();
    EXPECT_EQ(told, "enter [] exit");
    cases->Run("RecordedCase", "");
    LogWatch log;
    // The running case is ended although there is none to follow it. Afterwards no case is
    // current, and the unknown name is told in the log.
    cases->Run("NoCase", "");
    EXPECT_EQ(told, "enter [] exit");
    EXPECT_FALSE(cases->curCase());
    EXPECT_NE(log.text.find("CaseManager: NoCase class can't find !"), std::string::npos);
}

TEST(TestGraphicCase, ChangesShadersAndShowsWhatItHasHidden) {
    EffectStage stage;
    // Each renderer gets a material and a shader of its own, so a change to one can't show up in
    // another. Renderers with the same parent name share one root.
    auto add = [&](const char* parent, const char* shader) {
        SceneObject* root = SceneObject::Find(parent);
        if (!root) root = SceneObject::Create(parent);
        auto* renderer = SceneObject::Create("part", &root->transform)->AddComponent<MeshRenderer>();
        renderer->set_sharedMaterial(Make<Material>(
            Make<Shader>(std::string("shader ") + shader +
                         "\ntexture _MainTex white\nfloat _SpecPower 1\npass\nvertex\nend\nfragment\nend\n")));
        return renderer;
    };
    auto* wall = add("map", "Orvane/Scene/Lightmap");
    auto* leaves = add("map", "Orvane/Scene/LightmapCutoff");
    auto* monster = add("Models", "Orvane/Role/VxCharacter");
    auto* hidden = add("Models", "Orvane/Role/VxCharacter");
    // Switched off before the case begins, so it must stay off when the case shows again what it
    // has hidden itself.
    hidden->set_enabled(false);
    // Differs from the default of 1 in both shaders, which shows whether the value is carried over
    // to the new one.
    wall->sharedMaterial()->SetFloat("_SpecPower", 7);
    auto* interface = SceneObject::Create("UICamera")->AddComponent<Camera>();
    const std::string rain = "Shader/Orvane/Scene/LightmapRain.shader";
    stage.loader->shaders[rain] = Make<Shader>(
        "shader Rain\nfloat _SpecPower 1\nfloat _EnableRain 0\nkeywords RAIN\npass\nvertex\nend\nfragment\nend\n");

    SetTable("world", R"({"1001":{"mapName":"Valley"}})");    // by its ids scenes are changed
    auto* cases = CaseManager::Instance();
    cases->Run("TestGraphicCase", "");
    auto* panel = dynamic_cast<TestGraphicCase*>(cases->curCase());
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->maps, std::vector<std::string>{"1001:Valley"});
    EXPECT_FALSE(monster->enabled());
    panel->ShowRoles(true, false);
    EXPECT_TRUE(monster->enabled());
    EXPECT_FALSE(hidden->enabled());

    // Only the material with the plain Lightmap shader is changed. The leaves hang below the same
    // root but keep their cutoff shader.
    panel->ChangeSceneLightmapShader(rain);
    EXPECT_EQ(wall->sharedMaterial()->shader()->name, "Rain");
    EXPECT_EQ(wall->sharedMaterial()->GetFloat("_SpecPower"), 7);
    EXPECT_TRUE(wall->sharedMaterial()->IsKeywordEnabled("RAIN"));
    EXPECT_EQ(leaves->sharedMaterial()->shader()->name, "Orvane/Scene/LightmapCutoff");

    LogWatch log;
    Frame::Run(0.02, 2);    // so that the panel is drawn
    EXPECT_TRUE(SceneObject::Find("Graphic Test GUI"));
    panel->ShowRoles(false, false);
    EXPECT_FALSE(interface->enabled());
    cases->Stop(true);
    EXPECT_TRUE(interface->enabled());    // everything is visible again
    EXPECT_TRUE(monster->enabled());
    Frame::Run(0.02);
    EXPECT_FALSE(SceneObject::Find("Graphic Test GUI"));
    EXPECT_EQ(log.text, "");
}
