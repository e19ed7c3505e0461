#include "data/DataConfigs.h"

#include "data/ActionConfig.h"
#include "data/BuffConfig.h"
#include "data/EntityConfig.h"
#include "data/FeatureConfig.h"
#include "data/SkillConfig.h"
#include "resources/ConfigClass.h"

namespace Orvane {

void AddDataConfigs() {
    ConfigClass::Add<CheckBoxStruct, HitBoxStruct, EffectStruct, ShakeStruct, FlickWhiteStruct, BlurStruct,
                     WeaponHideStruct, BulletStruct, AudioStruct, OffsetStruct, VxSlowSpeedStruct, ActionConfig,
                     ActionListConfig, BulletConfig>();
    ConfigClass::Add<BuffConfig, BuffEffectConfig, EffectConfig, BehitEffectConfig>();
    ConfigClass::Add<FeatureListConfig, FeatureJudgeConfig, FeatureEffectConfig>();
    ConfigClass::Add<ExpreSkillConfig, InitiativeSkillConfig, InitiativeSkillLevelConfig, StateMotionMapConfig,
                     MotionCompatibleConfig, StoryMotionConfig, JumpPathConfig, PropsTypeConfig>();
    ConfigClass::Add<EntityConfig, PlayerConfig, MonsterConfig, NpcConfig, PetConfig, DeputyConfig, DoodadConfig,
                     PlantConfig, DropConfig, LootConfig, PlayerLvConfig, ModelConfig, MagicalConfig,
                     MonsterFixListConfig, MonsterFixConfig, ArtifactConfig, BossBaseConfig>();
}

}
