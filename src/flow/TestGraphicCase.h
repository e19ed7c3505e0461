#pragma once
#include <cstdint>

#include "engine/drawing/Material.h"
#include "engine/objects/Behaviour.h"
#include "flow/BaseCase.h"

namespace Orvane {

class BaseEntity;
class Camera;
class Renderer;
class SceneObject;

inline namespace Test {

    // A panel for tests: compares shaders and models, adds players and shows the frame rate. It runs until it is
    // stopped.
    class TestGraphicCase : public BaseCase {
    public:
        enum class ToolbarType : int32_t { Scene, Role, Effect, UI };
        enum class RoleShaderType : int32_t {
            Texture,
            VxCharacter,
            VxPlayer,
            VxPlayerXray,
            VxPlayerUI,
            VxPlayerUltimate,
            Count
        };
        struct TestGraphicGUI : Behaviour {
            Ref<TestGraphicCase> testCase;
            void OnGui() override;
        };

        void Enter(std::vector<std::string> parm) override;
        void Exit() override;
        void Update() override {}
        bool CanQuit() const override { return false; }
        void AfterChangeScene() override { UpdateSceneRenderers(true); }

        // The functions of the panel.
        void ChangeSceneT4MShader(const std::string& shaderPath);
        void ChangeSceneLightmapShader(const std::string& shaderPath);
        void ChangeRoleShader(RoleShaderType type);
        void ChangeRoleModel(int32_t modelId);
        void AddRoles(int32_t modelId, int32_t count);    // around the hero; removes those that were added before
        void ShowRole(bool show);                         // the hero and the added ones
        // `isTestRoles`: the added ones, otherwise all other models. It only shows again what it has hidden.
        void ShowRoles(bool show, bool isTestRoles);
        void ShowUI(bool show);

        // Entries of the lists: a number, a colon and a label, or the path of a shader.
        std::vector<std::string> toolbarTypes{"场景", "角色", "特效", "UI"};
        std::vector<std::string> roleShaders, heroModels, maps;
        std::vector<std::string> t4mShaders, t4mShaderOptions, lightmapShaders, lightmapShaderOptions;
        Asset<Texture> mFlowCubemap;    // cube map that the shader VxPlayerUltimate mirrors

    private:
        using Renderers = std::vector<Ref<Renderer>>;
        struct Choice {
            int32_t index = -1;
            bool isOpen = false;
        };

        void Init();
        void FillOptions();
        void DrawTestGUI();
        void DrawSceneGUI();
        void DrawRoleGUI();
        void DrawUIGUI();
        static bool Dropdown(const char* label, Choice& choice, const std::vector<std::string>& options,
                             float totalWidth,
                             float buttonWidth);    // true if another entry was chosen

        void UpdateSceneRenderers(bool saveInitialMaterials);
        void UpdateHeroRenderers();
        void HideModelRoles() {
            ShowRoles(true, false);    // or the next call would forget those hidden before
            ShowRoles(false, false);
        }
        void ZoomCamera(bool isNear);
        void AddRole(int32_t modelId, const Vector3& position);
        static void Show(const Renderers& renderers, bool show);

        Ref<TestGraphicGUI> mGUI;
        Ref<Camera> mUICamera;
        Ref<BaseEntity> mHero;

        Renderers mSceneRenderers, mT4MRenderers, mLightmapRenderers;
        std::vector<Asset<Material>> mInitialT4MMaterials,
            mInitialLightmapMaterials;    // in the order of their renderers
        Renderers mHeroRenderers;
        Renderers mModelRoleRenderers, mTestRolesRenderers;    // renderers that it has hidden
        std::vector<int64_t> mTestRoles;

        bool mShowGUI = true, mShowScene = true, mShowT4MScene = true, mShowLightmapScene = true;
        bool mShowRole = true, mZoomCamera = false, mShowUI = false;
        Choice mMap, mT4MShader, mLightmapShader, mRoleShader, mRoleModel;
        int mActiveToolbar = 0;    // a ToolbarType
        int32_t mTestRoleCount = 10;
        std::string mRoleCountText = "10";
    };

}

}
