#include "resources/ConfigClass.h"

#include <typeindex>

#include "core/VxSingleton.h"
#include "data/ActionConfig.h"
#include "data/BuffConfig.h"
#include "data/EntityConfig.h"
#include "data/FeatureConfig.h"
#include "data/SkillConfig.h"
#include "resources/ResourceConfig.h"
#include "resources/StreamCfgTool.h"
#include "scene/SceneConfig.h"

namespace Orvane {

namespace {
    using Classes = std::unordered_map<std::type_index, ConfigClass>;

    template <class T> void Add(Classes& all) {
        std::string name = FullNameOf(typeid(T));
        ConfigClass known{
            name.substr(name.rfind('.') + 1),
            {},
            [] { return std::shared_ptr<VxConfig>(std::make_shared<T>()); },
            [](VxConfig& record, const Value& row) { StreamCfgTool::ParseConfig(static_cast<T&>(record), row); }};
        T empty;
        ForFields(empty, [&](std::string_view field, auto&) { return known.fields.emplace_back(field), false; });
        all.emplace(typeid(T), std::move(known));
    }
    template <class... Records> Classes AllOf() {
        Classes all;
        (Add<Records>(all), ...);
        return all;
    }

    // Every class of config records has to be named here.
    const Classes& All() {
        static const Classes& all = *new Classes(
            AllOf<LoadingMsgConfig, LoadingPictureConfig, MaterialConfig, SoundConfig, PackInitConfig, FuncAssetsConfig,
                  CustomAbListConfig, PreloadStruct, ResourceConfig, RobotConfig, CheckBoxStruct, HitBoxStruct,
                  EffectStruct, ShakeStruct, FlickWhiteStruct, BlurStruct, WeaponHideStruct, BulletStruct, AudioStruct,
                  OffsetStruct, VxSlowSpeedStruct, ActionConfig, ActionListConfig, BulletConfig, BuffConfig,
                  BuffEffectConfig, EffectConfig, BehitEffectConfig, FeatureListConfig, FeatureJudgeConfig,
                  FeatureEffectConfig, ExpreSkillConfig, InitiativeSkillConfig, InitiativeSkillLevelConfig,
                  StateMotionMapConfig, MotionCompatibleConfig, StoryMotionConfig, JumpPathConfig, PropsTypeConfig,
                  EntityConfig, PlayerConfig, MonsterConfig, NpcConfig, PetConfig, DeputyConfig, DoodadConfig,
                  PlantConfig, DropConfig, LootConfig, PlayerLvConfig, ModelConfig, MagicalConfig, MonsterFixListConfig,
                  MonsterFixConfig, ArtifactConfig, BossBaseConfig, MapConfig, WorldConfig, LevelConfig,
                  SceneConfig>());
        return all;
    }
}

const ConfigClass* ConfigClass::Find(std::string_view name) {
    for (auto& [type, known] : All())
        if (known.name == name) return &known;
    return nullptr;
}

const ConfigClass& ConfigClass::Of(const VxConfig& record) {
    auto known = All().find(typeid(record));
    if (known == All().end())
        throw std::runtime_error(FullNameOf(typeid(record)) + " is no known class of config records");
    return known->second;
}

}
