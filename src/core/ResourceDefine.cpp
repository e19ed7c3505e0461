#include "core/ResourceDefine.h"

namespace Orvane {

void ResourceDefine::Init() {
    configDefines = {
        {LoadingMsg, "LoadingMsgConfig"},
        {MaterialCfg, "MaterialConfig"},
        {SoundCfg, "SoundConfig"},
        {LoadingPicture, "LoadingPictureConfig"},
        {PackInitCfg, "PackInitConfig"},
        {BehitEffectCfg, "BehitEffectConfig"},
        {BuffCfg, "BuffConfig"},
        {BuffEffectCfg, "BuffEffectConfig"},
        {EffectCfg, "EffectConfig"},
        {FeatureCfg, "FeatureListConfig"},
        {FeatureJudgeCfg, "FeatureJudgeConfig"},
        {FeatureEffectCfg, "FeatureEffectConfig"},
        {MotionCompatibleCfg, "MotionCompatibleConfig"},
        {BulletCfg, "BulletConfig"},
        {ActionCfg, "ActionListConfig"},
        {PropsType, "PropsTypeConfig"},
        {ExpreCfg, "ExpreSkillConfig"},
        {InitiativeSkillLvlCfg, "InitiativeSkillLevelConfig"},
        {InitiativeSkillCfg, "InitiativeSkillConfig"},
        {StateMotionMapCfg, "StateMotionMapConfig"},
        {JumpPathCfg, "JumpPathConfig"},
        {DoodadCfg, "DoodadConfig"},
        {ModelCfg, "ModelConfig"},
        {MonsterCfg, "MonsterConfig"},
        {NpcCfg, "NpcConfig"},
        {PlayerCfg, "PlayerConfig"},
        {PlayerLvCfg, "PlayerLvConfig"},
        {PlantCfg, "PlantConfig"},
        {PetAttrCfg, "PetConfig"},
        {DeputyCfg, "DeputyConfig"},
        {LootCfg, "LootConfig"},
        {GoodsCfg, "DropConfig"},
        {WorldCfg, "WorldConfig"},
        {LevelCfg, "LevelConfig"},
        {SceneCfg, "SceneConfig"},
        {MonsterFixCfg, "MonsterFixListConfig"},
        {MagicCfg, "MagicalConfig"},
    };
    firstConfigDefines = {{LoadingMsg, "LoadingMsgConfig"}, {PackInitCfg, "PackInitConfig"}};
    loadAllList = {{PackInitCfg, true}};
    protoDefines = {DefMsgProto, AoiMsgProto, PushMsgProto, CommonProto, PlayerProto, PushProto, SceneProto};
    luaProtoDefines = {AoiMsgProto, PushMsgProto, PushProto, DefMsgProto, CommonProto, PlayerProto, SceneProto};
    hintDefines = {MainHint};
}

}
