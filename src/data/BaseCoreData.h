#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "data/HitBoxData.h"
#include "data/VectorData.h"
#include "resources/FlxValue.h"

namespace Orvane {

class AoiSkillData;
class SpObject;

// Where the level's configuration has placed an entity, and where it leads to.
struct DistData {
    int32_t distId = 0;       // the row
    int32_t distIndex = 0;    // within the row
    Vector3 bornPos;
    int32_t groupId = 0, pathId = 0;
    int32_t sceneId = 0;    // where a teleporter leads
    bool isToSpawnPos = false;
    Vector3 toPos;
    int32_t storyId = 0;
    int32_t jumpId = 0;    // of a jump block
};

struct Buff {    // as the server tells it; times are milliseconds
    int32_t buffId = 0, layer = 0;
    int32_t passTime = 0, duration = 0;
    int64_t creator = 0;
};

// What is said of an entity when it comes into being: by the server, a script or the client itself. Each kind of entity
// has a record of its own. A record that lacks a field doesn't parse: that throws.
class BaseCoreData : public VxData {
public:
    BaseCoreData();
    void OnCreate() override;

    virtual void Parse(const SpObject& record, int64_t entityId);
    virtual void Copy(BaseCoreData* target) const;    // nothing if the target is of the wrong kind

    const Vector3& position() const { return posData->GetPos(); }
    void set_position(const Vector3& pos) { posData->SetPos(pos); }
    const Vector3& forward() const { return forwardData->GetPos(); }
    void set_forward(const Vector3& direction) { forwardData->SetPos(direction); }
    bool IsSingleMode() const;

    EntityMode mode = EntityMode::MULT;
    std::vector<int32_t> magicalList;    // what it wears, of the table "magical_list"
    int32_t etype = 0;                   // an EntityType
    int64_t configID = 0;
    std::string nickName;
    int32_t prof = 0, level = 0;
    Quaternion rotation;
    DistData distData;
    FlxMap config;              // the record that placed it, if one did
    bool isInitBuff = false;    // the buffs below are applied
    std::vector<Buff> buffList;
    std::shared_ptr<ForwardData> forwardData;
    std::shared_ptr<PosData> posData;
    std::shared_ptr<HitBoxData> attackBox;
    std::shared_ptr<BeHitBoxData> behitBox;
    int32_t itemId = 0;    // what lies there
    int64_t itemNum = 0;

protected:
    void SetIds(int64_t id);
    void Face(const Vector3& direction);
    virtual void CopyCommon(BaseCoreData& target) const;            // what all copies of the kind have
    template <class T> T* CopyInto(BaseCoreData* target) const {    // null when the target is no T
        T* copy = dynamic_cast<T*>(target);
        if (copy) CopyCommon(*copy);
        return copy;
    }
};

class PlayerCoreData : public BaseCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;

    int32_t mapId = 0;
    ValueMap propExtras;
    bool isRobot = false;
    std::string aiName;
};

class DistributeCoreData : public BaseCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;

protected:
    void CopyCommon(BaseCoreData& target) const override;
};

// Of those who appear with a motion.
class SpawnCoreData : public DistributeCoreData {
public:
    int32_t initState = EntityState::Appear;
    ValueMap propList;

protected:
    SpObject ParseExtra(const SpObject& record, int64_t entityId);
};

class MonsterCoreData : public SpawnCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
};

class OutlookFightCoreData : public SpawnCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;    // into that of a monster
};

class NpcCoreData : public DistributeCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;

    Vector3 bornPos;
    int32_t pathId = 0;
};

class DoodadCoreData : public DistributeCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;

    int32_t ownerType = 0;
    int64_t owner = 0;
    int32_t doodadType = 0;    // a DoodadType
};

// Of those who fight for a player.
class HelperCoreData : public BaseCoreData {
public:
    ValueMap propExtras;
    std::optional<ValueMap> fightAttrs;    // a full set of fight properties
    std::vector<int32_t> features;
};

class PetCoreData : public HelperCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;
    // One that the client makes, from tables of the scripts.
    void ParseLus(const Value& propTable, const Value& fightTable, int64_t entityId, int64_t ownerId,
                  const Vector3& pos);

    int64_t belongID = 0;    // the owner
};

class DeputyCoreData : public HelperCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;
    void ParsePush(const SpObject& record, int64_t entityId);    // the record of its creation
};

class PlantCoreData : public BaseCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;

    ValueMap propList;
};

class DropCoreData : public BaseCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;

    int64_t ownerId = 0;
    ValueMap propList;
    Vector3 beginPos;    // from where it falls
};

class LootCoreData : public BaseCoreData {
public:
    void Copy(BaseCoreData* target) const override;

    std::string param;
    int64_t traceEid = 0;    // to whom it flies
    Vector3 targetPos;
};

class FollowCoreData : public BaseCoreData {
public:
    void Copy(BaseCoreData* target) const override;

    int64_t belongID = 0;    // the owner
};

class BulletCoreData : public BaseCoreData {
public:
    void Copy(BaseCoreData* target) const override;

    int64_t belongID = 0;    // who shot it
    int32_t skillID = 0, skillLvl = 0;
    std::shared_ptr<AoiSkillData> skillData;    // the cast that fired it
};

}
