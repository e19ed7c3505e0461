#include "flow/TestGraphicCase.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Gui.h"
#include "entities/BaseEntity.h"
#include "flow/FlowManager.h"
#include "platform/PerformManager.h"
#include "resources/ConfigHelper.h"

namespace Orvane::inline Test {

namespace {
    int32_t NumberOf(const std::string& option) { return Value(option.substr(0, option.find(':'))).ToInt(); }

    std::vector<std::string> ShortNames(const std::vector<std::string>& shaderPaths) {
        std::vector<std::string> names;
        for (const std::string& path : shaderPaths) {
            auto parts = Split(path.substr(0, path.rfind(".shader")), "/");
            size_t last = parts.size() - 1;
            names.push_back(last > 0 ? parts[last - 1] + "/" + parts[last] : parts[last]);
        }
        return names;
    }
}

void TestGraphicCase::Enter(std::vector<std::string>) { Init(); }

// Shows everything again as it was before.
void TestGraphicCase::Exit() {
    ShowUI(true);
    ShowRoles(true, false);
    if (!mShowRole) ShowRole(true);
    if (!mShowT4MScene) Show(mT4MRenderers, true);
    if (!mShowLightmapScene) Show(mLightmapRenderers, true);
    if (!mShowScene) Show(mSceneRenderers, true);
    if (mGUI) Destroy(&mGUI->object());
}

void TestGraphicCase::Init() {
    SceneObject* camera = SceneObject::Find("UICamera");
    mUICamera = camera ? camera->GetComponent<Camera>() : nullptr;
    if (!mGUI) {
        mGUI = SceneObject::Create("Graphic Test GUI")->AddComponent<TestGraphicGUI>();
        mGUI->testCase = this;
        KeepAcrossScenes(&mGUI->object());
    }
    ShowUI(false);
    FillOptions();
    HeroData* hero = SceneHelper::GetHeroData();
    mHero = hero ? SceneHelper::GetObjectById<BaseEntity>(hero->id()) : nullptr;
    Transform* body = mHero ? mHero->transform() : nullptr;
    if (body && !(body->parent() && body->parent()->object().name == "Hero")) {
        SceneObject* holder = SceneObject::Create("Hero");
        KeepAcrossScenes(holder);    // kept like the hero's model
        body->SetParent(&holder->transform);
    }
    UpdateHeroRenderers();
    HideModelRoles();
    UpdateSceneRenderers(true);
}

void TestGraphicCase::FillOptions() {
    roleShaders = {"Texture", "VxCharacter", "VxPlayer", "VxPlayerXray", "VxPlayerUI", "VxPlayerUltimate"};
    const std::string folder = "Shader/Orvane/Scene/";
    if (t4mShaders.empty())
        t4mShaders = {folder + "LightmapT4M.shader", folder + "LightmapT4MBump.shader",
                      folder + "LightmapT4MRain.shader"};
    if (lightmapShaders.empty())
        lightmapShaders = {folder + "Lightmap.shader", folder + "LightmapBump.shader", folder + "LightmapRain.shader"};
    t4mShaderOptions = ShortNames(t4mShaders);
    lightmapShaderOptions = ShortNames(lightmapShaders);
    auto list = [](std::vector<std::string>& options, const char* table, const char* label) {
        if (!options.empty()) return;
        FlxMap rows = ConfigHelper::GetFlxConfigValue(table).AsMap();
        for (int32_t i = 0; i < rows.length(); ++i)
            options.push_back(std::string(rows.KeyAt(i)) + ":" +
                              std::string(rows.ValueAt(i).AsMap()[label].AsString()));
    };
    list(maps, "world", "mapName");
    list(heroModels, "model", "modelPrefabName");
}

// The panel.

void TestGraphicCase::TestGraphicGUI::OnGui() {
    auto width = float(Screen::width()), height = float(Screen::height());
    Gui::BeginArea({10, 10, width - 20, height - 20});
    if (testCase) testCase->DrawTestGUI();
    Gui::EndArea();
    Gui::BeginArea({width - 130, 10, 120, 20});
    int32_t fps = GlobalContext::performManager ? GlobalContext::performManager->GetFPS() : 0;
    Gui::Label(Format("fps:{0}", fps));
    Gui::EndArea();
}

void TestGraphicCase::DrawTestGUI() {
    Gui::BeginRow(280);
    Gui::Toggle(mShowGUI, "显示调试UI");
    if (mShowGUI) Gui::Toolbar(mActiveToolbar, toolbarTypes);
    Gui::EndRow();
    if (!mShowGUI) return;
    switch (ToolbarType(mActiveToolbar)) {
        case ToolbarType::Scene: return DrawSceneGUI();
        case ToolbarType::Role: return DrawRoleGUI();
        case ToolbarType::Effect: return;
        case ToolbarType::UI: return DrawUIGUI();
    }
}

bool TestGraphicCase::Dropdown(const char* label, Choice& choice, const std::vector<std::string>& options,
                               float totalWidth, float buttonWidth) {
    bool isNew = false;
    Gui::BeginRow(totalWidth);
    Gui::Label(label);
    Gui::BeginColumn(buttonWidth);
    bool isChosen = choice.index >= 0 && size_t(choice.index) < options.size();
    if (Gui::Button(isChosen ? options[size_t(choice.index)] : "", 15)) choice.isOpen = !choice.isOpen;
    else if (choice.isOpen)
        for (size_t i = 0; i < options.size(); ++i)
            if (Gui::Button(options[i], 15)) {
                choice.isOpen = false;
                isNew = std::exchange(choice.index, int32_t(i)) != int32_t(i);
            }
    Gui::EndColumn();
    Gui::EndRow();
    return isNew;
}

void TestGraphicCase::DrawSceneGUI() {
    if (Gui::Toggle(mShowT4MScene, "显示T4M场景")) Show(mT4MRenderers, mShowT4MScene);
    if (Gui::Toggle(mShowLightmapScene, "显示Lightmap场景")) Show(mLightmapRenderers, mShowLightmapScene);
    if (Gui::Toggle(mShowScene, "显示其它场景")) Show(mSceneRenderers, mShowScene);
    if (Dropdown("场景", mMap, maps, 360, 200))
        GlobalContext::flowManager->ChangeScene(NumberOf(maps[size_t(mMap.index)]), {}, 0, 0);
    if (Dropdown("场景shader(T4M)", mT4MShader, t4mShaderOptions, 360, 200))
        ChangeSceneT4MShader(t4mShaders[size_t(mT4MShader.index)]);
    if (Dropdown("场景shader(Lightmap)", mLightmapShader, lightmapShaderOptions, 360, 200))
        ChangeSceneLightmapShader(lightmapShaders[size_t(mLightmapShader.index)]);
}

void TestGraphicCase::DrawRoleGUI() {
    if (Gui::Toggle(mShowRole, "显示角色")) ShowRole(mShowRole);
    if (Gui::Toggle(mZoomCamera, "拉近镜头")) ZoomCamera(mZoomCamera);
    if (Dropdown("角色模型", mRoleModel, heroModels, 280, 160))
        ChangeRoleModel(NumberOf(heroModels[size_t(mRoleModel.index)]));
    if (Dropdown("角色shader", mRoleShader, roleShaders, 280, 160)) ChangeRoleShader(RoleShaderType(mRoleShader.index));
    Gui::BeginRow(280);
    HeroData* hero = SceneHelper::GetHeroData();
    if (Gui::Button("创建测试角色") && hero) AddRoles(hero->outlook->curModel(), mTestRoleCount);
    if (Gui::TextField(mRoleCountText)) mTestRoleCount = Value(mRoleCountText).ToInt(mTestRoleCount);
    Gui::EndRow();
}

void TestGraphicCase::DrawUIGUI() {
    Gui::Toggle(mShowUI, "显示UI");
    ShowUI(mShowUI);
}

void TestGraphicCase::ShowUI(bool show) {
    mShowUI = show;
    if (mUICamera) mUICamera->set_enabled(show);
}

void TestGraphicCase::Show(const Renderers& renderers, bool show) {
    for (auto& renderer : renderers)
        if (renderer) renderer->set_enabled(show);
}

}
