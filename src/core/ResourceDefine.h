#pragma once
#include <string>
#include <vector>

#include "base/OrderedMap.h"

namespace Orvane {

// Names of tables, schemas and assets.
class ResourceDefine {
public:
    static void Init();    // fills the lists below, however often it is called

    static inline OrderedMap<std::string, std::string> configDefines;         // table: class of its records
    static inline OrderedMap<std::string, std::string> firstConfigDefines;    // the ones that are loaded first
    static inline OrderedMap<std::string, bool> loadAllList;
    static inline std::vector<std::string> hintDefines;        // files of message texts
    static inline std::vector<std::string> protoDefines;       // schemas, in the order in which the client reads them
    static inline std::vector<std::string> luaProtoDefines;    // the same for the scripts
    static inline OrderedMap<std::string, std::string> shaderNameDefines;    // asset path: name, of all loaded shaders

    // Config tables.
    static constexpr const char* LoadingMsg = "loadingmsg";
    static constexpr const char* MaterialCfg = "material";
    static constexpr const char* SoundCfg = "sound";
    static constexpr const char* LoadingPicture = "loadingpicture";
    static constexpr const char* PackInitCfg = "packInitList";
    static constexpr const char* BehitEffectCfg = "behit_effect";
    static constexpr const char* BuffCfg = "buff";
    static constexpr const char* BuffEffectCfg = "buff_effect";
    static constexpr const char* EffectCfg = "effect";
    static constexpr const char* FeatureCfg = "feature";
    static constexpr const char* FeatureJudgeCfg = "feature_judge";
    static constexpr const char* FeatureEffectCfg = "feature_effect";
    static constexpr const char* MotionCompatibleCfg = "motion_compatible";
    static constexpr const char* BulletCfg = "frame_bullet";
    static constexpr const char* ActionCfg = "frame_action";
    static constexpr const char* PropsType = "prop_type";
    static constexpr const char* ExpreCfg = "expression_skill";
    static constexpr const char* InitiativeSkillLvlCfg = "initiative_skill_level";
    static constexpr const char* InitiativeSkillCfg = "initiative_skill";
    static constexpr const char* StateMotionMapCfg = "state_motion_map";
    static constexpr const char* JumpPathCfg = "jump_path";
    static constexpr const char* DoodadCfg = "doodad";
    static constexpr const char* ModelCfg = "model";
    static constexpr const char* MonsterCfg = "monster";
    static constexpr const char* NpcCfg = "npc";
    static constexpr const char* PlayerCfg = "player";
    static constexpr const char* PlayerLvCfg = "level_attribute";
    static constexpr const char* PlantCfg = "plant";
    static constexpr const char* PetAttrCfg = "pet_base";
    static constexpr const char* DeputyCfg = "deputy";
    static constexpr const char* LootCfg = "loot_type";
    static constexpr const char* GoodsCfg = "goods_type";
    static constexpr const char* WorldCfg = "world";
    static constexpr const char* LevelCfg = "level";
    static constexpr const char* SceneCfg = "scene";
    static constexpr const char* MonsterFixCfg = "monster_fix";
    static constexpr const char* MagicCfg = "magical_list";

    static constexpr const char* ConfigCfg = "config";
    static constexpr const char* TestCfg = "test";
    static constexpr const char* PlatformCfg = "platform";
    static constexpr const char* ResourceCfg = "initial_package";
    static constexpr const char* AbListCfg = "ablist";
    static constexpr const char* FuncAssetsCfg = "functionablist";

    // Message texts, then protocol schemas.
    static constexpr const char* MainHint = "main";
    static constexpr const char* AoiMsgProto = "aoimsg";
    static constexpr const char* CommonProto = "common";
    static constexpr const char* DefMsgProto = "defmsg";
    static constexpr const char* SceneProto = "scene";
    static constexpr const char* PlayerProto = "player";
    static constexpr const char* PushProto = "push";
    static constexpr const char* PushMsgProto = "pushmsg";

    // Assets that the client itself asks for.
    static constexpr const char* characterSetPath = "CharacterSet/characters.txt";
    static constexpr const char* mainFontPath = "Font/WRYH.ttf";
    static constexpr const char* imageEffectCameraPath = "Prefab/EffectNeed/General/image_effect_camera.prefab";
    static constexpr const char* reswindowPath = "Loading/reswindow.prefab";
    static constexpr const char* reswindowNewPath = "Loading/reswindow_new.prefab";
    static constexpr const char* loadingWindowPath = "Loading/loading.prefab";
    static constexpr const char* loadingWindowNewPath = "Loading/loading_new.prefab";
    static constexpr const char* loadingCanvasPath = "Loading/Canvas.prefab";
    static constexpr const char* msgPanelPath = "Msg/msgPanel";
    static constexpr const char* noticesPath = "Msg/notices";
    static constexpr const char* heroPointLightPath = "Prefab/RoleNeed/Common/hero_point_light.prefab";
    static constexpr const char* decalSystemAtlas = "Texture/SpecialEffect/decal_atlas.png";
    static constexpr const char* loadingDefaultPath = "Loading/loadingDefault.jpg";
    static constexpr const char* shaderVariantCollection = "Shader/shaderVariants.shadervariants";

    static constexpr const char* imageEffectNoneShader = "Shader/Orvane/ImageEffect/ScreenTexture.shader";
    static constexpr const char* imageEffectGrayScaleShader = "Shader/Orvane/ImageEffect/ScreenTextureGrayScale.shader";
    static constexpr const char* imageEffectBCSShader = "Shader/Orvane/ImageEffect/ScreenTextureBCS.shader";
    static constexpr const char* imageEffectRadialBlurShader =
        "Shader/Orvane/ImageEffect/ScreenTextureRadialBlur.shader";
    static constexpr const char* imageEffectHDRShader = "Shader/Orvane/ImageEffect/ScreenTextureHDR.shader";
    static constexpr const char* postEffectRapidBlurShader = "Shader/Orvane/PostEffect/RapidBlurEffect.shader";
    static constexpr const char* postEffectBloomShader = "Shader/Orvane/PostEffect/BloomEffect.shader";
    static constexpr const char* postEffectCatlikeBloomShader = "Shader/Orvane/PostEffect/CatlikeBloom.shader";
    static constexpr const char* postEffectWaterWaveShader = "Shader/Orvane/PostEffect/WaterWaveEffect.shader";
    static constexpr const char* postEffectRadialBlurShader = "Shader/Orvane/ImageEffect/RadialBlur.shader";
    static constexpr const char* postEffectUIBloomShader = "Shader/Orvane/PostEffect/Bloom.shader";
    static constexpr const char* colorShader = "Shader/Orvane/Common/Color.shader";
    static constexpr const char* textureShader = "Shader/Orvane/Common/Texture.shader";
    static constexpr const char* textureForceTransparentShader = "Shader/Orvane/Common/TextureForceTransparent.shader";
    static constexpr const char* dummyShader = "Shader/Orvane/Common/Dummy.shader";
    static constexpr const char* rimShader = "Shader/Orvane/Role/VxCharacter.shader";
    static constexpr const char* vxCharacterShader = "Shader/Orvane/Role/VxCharacter.shader";
    static constexpr const char* xrayShader = "Shader/Orvane/Role/VxPlayerXray.shader";
    static constexpr const char* transparentXrayShader = "Shader/Orvane/Role/VxCharacterTransparentXray.shader";
    static constexpr const char* uiPlayerShader = "Shader/Orvane/Role/VxPlayerUI.shader";
    static constexpr const char* vxPlayerShader = "Shader/Orvane/Role/VxPlayer.shader";
    static constexpr const char* vxPlayerUltimateShader = "Shader/Orvane/Role/VxPlayerUltimate.shader";
    static constexpr const char* vxCharacterTransparentShader = "Shader/Orvane/Role/VxCharacterTransparent.shader";
    static constexpr const char* vxCharacterCubemapShader = "Shader/Orvane/Role/VxCharacterCubemap.shader";
    static constexpr const char* cubemapXrayShader = "Shader/Orvane/Role/VxCharacterCubemapXray.shader";
};

}
