#include "scriptapi/ClientTypes.h"

#include "components/SkinComponent.h"
#include "core/ServerConsole.h"
#include "data/DataConfigs.h"
#include "effects/BloomEffect.h"
#include "effects/CameraPreview.h"
#include "effects/CatlikeBloomEffect.h"
#include "effects/EnableCameraDepth.h"
#include "effects/HeroPointLight.h"
#include "effects/NavMeshHolder.h"
#include "effects/RadialBlurEffect.h"
#include "effects/RapidBlurEffect.h"
#include "effects/ReflectionTexDrawer.h"
#include "effects/SceneRoamingController.h"
#include "effects/SfxDelay.h"
#include "effects/SfxDestroy.h"
#include "effects/SfxFaceCamera.h"
#include "effects/SfxTrail.h"
#include "effects/UIBloomEffect.h"
#include "effects/VxPostEffect.h"
#include "effects/WaterWaveEffect.h"
#include "effects/tools/BoxColliderDrawer.h"
#include "effects/tools/CameraFogSetting.h"
#include "effects/tools/DebugUILine.h"
#include "effects/tools/EditorEffect.h"
#include "effects/tools/EditorWidgets.h"
#include "effects/tools/PolyLineDrawer.h"
#include "effects/tools/PostEffect.h"
#include "effects/tools/SceneBezierDrawer.h"
#include "effects/tools/SceneGridDrawer.h"
#include "effects/tools/SceneLineDrawer.h"
#include "engine/bundles/SourceTypes.h"
#include "flow/LoadingScript.h"
#include "flow/LoginScript.h"
#include "flow/RoleScript.h"
#include "flow/TestVideo.h"
#include "hud/HudSettings.h"
#include "hud/MyUISpritePreView.h"
#include "hud/ShaderOutline.h"
#include "hud/UIFont.h"
#include "hud/VxLinkText.h"
#include "hud/VxText.h"
#include "resources/ResourceConfigs.h"
#include "resources/ResourceDownloadTrigger.h"
#include "scene/SceneConfigs.h"
#include "script/LuaHotUpdateHelper.h"
#include "scriptapi/ScriptClasses.h"
#include "scriptapi/UIEventTrigger.h"
#include "scriptapi/VxLuaView.h"

namespace Orvane {

void AddClientTypes() {
    AddResourceConfigs();
    AddDataConfigs();
    AddSceneConfigs();
    RegisterClassesForScripts();

    SourceTypes::Add<LoadingScript>("LoadingScript");
    SourceTypes::Add<LoginScript>("LoginScript");
    SourceTypes::Add<RoleScript>("RoleScript");
    SourceTypes::Add<TestVideo>("TestVideo");
    SourceTypes::Add<NavMeshHolder>("NavMeshHolder");
    SourceTypes::Add<SfxDelay>("SfxDelay");
    SourceTypes::Add<SfxDestroy>("SfxDestroy");
    SourceTypes::Add<SfxFaceCamera>("SfxFaceCamera");
    SourceTypes::Add<SfxTrail>("SfxTrail");
    SourceTypes::Add<HeroPointLight>("HeroPointLight");
    SourceTypes::Add<EnableCameraDepth>("EnableCameraDepth");
    SourceTypes::Add<CameraPreview>("CameraPreview");
    SourceTypes::Add<SceneRoamingController>("SceneRoamingController");
    SourceTypes::Add<BloomEffect>("BloomEffect");
    SourceTypes::Add<WaterWaveEffect>("WaterWaveEffect");
    SourceTypes::Add<CatlikeBloomEffect>("CatlikeBloomEffect");
    SourceTypes::Add<RadialBlurEffect>("RadialBlurEffect");
    SourceTypes::Add<RapidBlurEffect>("RapidBlurEffect");
    SourceTypes::Add<UIBloomEffect>("UIBloomEffect");
    SourceTypes::Add<VxPostEffect>("VxPostEffect");
    SourceTypes::Add<VxPostEffectShare>("VxPostEffectShare");
    SourceTypes::Add<ReflectionTexDrawer>("ReflectionTexDrawer");
    SourceTypes::Add<PolyLineDrawer>("PolyLineDrawer");
    SourceTypes::Add<SceneLineDrawer>("SceneLineDrawer");
    SourceTypes::Add<SceneBezierDrawer>("SceneBezierDrawer");
    SourceTypes::Add<SceneGridDrawer>("SceneGridDrawer");
    SourceTypes::Add<BoxColliderDrawer>("BoxColliderDrawer");
    SourceTypes::Add<CameraFogSetting>("CameraFogSetting");
    SourceTypes::Add<DebugUILine>("DebugUILine");
    SourceTypes::Add<EditorEffect>("EditorEffect");
    SourceTypes::Add<VxWidget>("VxWidget");
    SourceTypes::Add<VxButton>("VxButton");
    SourceTypes::Add<VxListView>("VxListView");
    SourceTypes::Add<VxMenu>("VxMenu");
    SourceTypes::Add<VxRichText>("VxRichText");
    SourceTypes::Add<VxScrollView>("VxScrollView");
    SourceTypes::Add<Editor::PostEffect>("Editor.PostEffect");
    SourceTypes::Add<LuaHotUpdateHelper>("LuaHotUpdateHelper");
    SourceTypes::Add<ResourceDownloadTrigger>("ResourceDownloadTrigger");
    SourceTypes::Add<ServerConsole>("ServerConsole");
    SourceTypes::Add<SkinComponent>("SkinComponent");
    SourceTypes::Add<GPUSkinningAnimation>("GPUSkinningAnimation");
    SourceTypes::Add<UIEventTrigger>("UIEventTrigger");
    SourceTypes::Add<VxLuaView>("VxLuaView");

    SourceTypes::Add<VxLinkText>("VxLinkText");
    SourceTypes::Add<VxSpriteGraphic>("VxSpriteGraphic");
    SourceTypes::Add<ShaderOutline>("ShaderOutline");
    SourceTypes::Add<VxText>("VxText");
    SourceTypes::Add<Editor::VxText>("Editor.VxText");
    SourceTypes::Add<MyUISpritePreView>("MyUISpritePreView");
    SourceTypes::Add<HudSettings>("HudSettings");
    SourceTypes::Add<HudSsettingShare>("HudSsettingShare");
    SourceTypes::Add<UIFont>("UIFont");
    SourceTypes::Add<UIFontShare>("UIFontShare");
}

}
