// A check box that finds 29 enemies among 200, and the hit box that hits them. Plain: only comparing the same boxes.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "context/GlobalContext.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/EntityHandlers.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "entities/MonsterEntity.h"
#include "scene/DataMgr.h"
#include "scene/SceneManager.h"

using namespace Orvane;

namespace {
// Enemies with an index below HIT stand inside the check box, the other 171 outside.
constexpr int COUNT = 200, HIT = 29;

// Gives a config row in the serialized form, as a map that the entity's config fields accept.
FlxMap Row(const Value& row) { return FlxValue::Parse(FlxValue::Write(row)).AsMap(); }

// Gives a monster one skill with one motion, and triggers that motion's key frames directly,
// without waiting for an animation.
struct Striker : MonsterEntity {
    // Dereferences mFightData, so it must be set before; TheStriker() calls this after InitData()
    // and Init().
    void Prepare() {
        Value size = Value::List({10, 2, 10}), center = Value::List({0, 0, 0});
        Value check = Value::Map({{"hurtRate", 1}, {"hitBoxSize", size}, {"hitBoxCenter", center}});
        Value hit = Value::Map({{"hurtRate", 0.01}, {"targetMotion", "hit"}});
        mMotionConfig =
            Row(Value::Map({{"name", "cut"}, {"checkBox", Value::List({check})}, {"hitBox", Value::List({hit})}}));
        mModelConfig = Row(Value::Map({{"modelId", 1}}));
        mSkillConfig = Row(Value::Map({{"id", 1}, {"selectType", 2}, {"triggerDistance", Value::List({0, 50, 360})}}));
        mFightData->aoiSkillData->skillLvl = 1;
    }
    // The check box comes first, because the hit box strikes those whom the check has found.
    void Strike() {
        OnMotionKey(int64_t(KeyFrameType::CHECK_BOX), 0);
        OnMotionKey(int64_t(KeyFrameType::HIT_BOX), 0);
    }
    // Means something only after Strike(), which leaves the targets it found in this list.
    size_t Found() const { return mFightData->coreData->attackBox->damageList.size(); }
};

// Registers the data of a monster without making a view. The caller needs the result only for the
// attacker; for the enemies it is dropped.
std::shared_ptr<EntityData> AddMonster(int64_t id, const Vector3& place) {
    auto core = Make<MonsterCoreData>();
    core->etype = EntityType::MONSTER;
    core->configID = 1;
    core->set_id(id);
    core->set_position(place);
    // The box is placed by hand around the same point as the entity, since this is what the check
    // box is compared with.
    core->behitBox->SetBound({place, {0.1f, 1, 0.1f}});
    DataMgr& datas = *GlobalContext::sceneManager->mDataMgr;
    auto* fighter = datas.CreateEntityData(core)->AsFight();
    fighter->SetMode(EntityMode::SINGLE);
    fighter->set_camp(Camp::Monster);
    // hp is set to the same value as hpMax, so everyone starts at full health.
    fighter->coreProp->SetProp("hpMax", int64_t(1000000));
    fighter->coreProp->SetProp("hp", int64_t(1000000));
    auto data = *datas.mRegDatas.Find(id);
    datas.RegEntityData(id);
    return data;
}

// The enemies have no views, so only the attacker is measured. The first 29 stand in the box.
Striker& TheStriker() {
    static auto& striker = []() -> Striker& {
        AddTable("expression_skill", Value::Map({{"1", Value::Map({{"id", 1}})}}));
        // The keys fit what Prepare() sets: skill 1 at level 1, whose exprId 1 is the row added to
        // "expression_skill" above.
        AddTable("initiative_skill_level", Value::Map({{"1", Value::Map({{"id", 1}, {"level", 1}, {"exprId", 1}})}}));
        StartSceneWithModels();
        auto own = AddMonster(1, {});
        // Ids start at 2, since the attacker has 1. With i = 28 the enemy gets id 30 and stands at
        // x 0, z 0.28; with i = 29 it gets id 31 and stands at x 20, far outside a box that is 10
        // wide.
        for (int i = 0; i < COUNT; ++i) AddMonster(i + 2, {i < HIT ? 0 : 20, 0, 0.01f * float(i)});
        auto entity = Make<Striker>();
        entity->set_id(1);
        entity->InitData(own);
        entity->Init();
        entity->Prepare();
        // AddMonster() has put everyone in the monsters' camp; without the change the attacker
        // would have no enemies.
        entity->data()->set_camp(Camp::Player);
        // Holds a reference for the rest of the program. Otherwise the entity could go with the
        // local pointer and the returned reference would dangle.
        static auto kept = entity;
        return *entity;
    }();
    return striker;
}

void Strikes(benchmark::State& state) {
    Striker& striker = TheStriker();
    // One strike before the count leaves first-time allocations out and fills the list for the
    // test below.
    striker.Strike();
    if (striker.Found() != HIT) throw std::runtime_error("the box finds " + std::to_string(striker.Found()));
    int64_t before = allocations;
    for (auto _ : state) striker.Strike();
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(Strikes)->Unit(benchmark::kMicrosecond);

// Compares one box with 200 others at the enemies' places and of their size, with no entities
// involved.
void PlainIntersections(benchmark::State& state) {
    std::vector<Bounds> boxes;
    for (int i = 0; i < COUNT; ++i) boxes.push_back({{i < HIT ? 0 : 20, 0, 0.01f * float(i)}, {0.1f, 1, 0.1f}});
    Bounds box{{}, {5, 11, 5}};
    for (auto _ : state) {
        int hits = 0;
        for (auto& other : boxes) hits += box.Intersects(other);
        // Keeps the sum alive; otherwise the whole loop could be removed.
        benchmark::DoNotOptimize(hits);
    }
}
BENCHMARK(PlainIntersections)->Unit(benchmark::kMicrosecond);
}
