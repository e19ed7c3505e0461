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

// Where the level's configuration has placed an entity and, for a teleporter or jump block, where it leads.
struct DistData {
    int32_t distId = 0;       // row of the level's configuration
    int32_t distIndex = 0;    // place in the row's list
    Vector3 bornPos;
    int32_t groupId = 0, pathId = 0;
    int32_t sceneId = 0;    // where a teleporter leads
    bool isToSpawnPos = false;
    Vector3 toPos;
    int32_t storyId = 0;
    int32_t jumpId = 0;    // of a jump block
};

struct Buff {    // a buff as the server sends it; times are milliseconds
    int32_t buffId = 0, layer = 0;
    int32_t passTime = 0, duration = 0;
    int64_t creator = 0;
};

// The data that an entity is created from, made by the server's message, a script or the client itself. Each kind of
// entity has a class of its own. Parse throws if the record lacks a field.
class BaseCoreData : public VxData {
public:
    BaseCoreData();
    void OnCreate() override;

    virtual void Parse(const SpObject& record, int64_t entityId);
    virtual void Copy(BaseCoreData* target) const;    // does nothing if the target is of another kind

    const Vector3& position() const { return posData->GetPos(); }
    void set_position(const Vector3& pos) { posData->SetPos(pos); }
    const Vector3& forward() const { return forwardData->GetPos(); }
    void set_forward(const Vector3& direction) { forwardData->SetPos(direction); }
    bool IsSingleMode() const;

    EntityMode mode = EntityMode::MULT;
    std::vector<int32_t> magicalList;    // what it wears: ids of the table "magical_list"
    int32_t etype = 0;                   // an EntityType
    int64_t configID = 0;
    std::string nickName;
    int32_t prof = 0, level = 0;
    Quaternion rotation;
    DistData distData;
    FlxMap config;              // the row of the level's configuration that placed it; empty if none did
    bool isInitBuff = false;    // buffList has been applied
    std::vector<Buff> buffList;
    std::shared_ptr<ForwardData> forwardData;
    std::shared_ptr<PosData> posData;
    std::shared_ptr<HitBoxData> attackBox;
    std::shared_ptr<BeHitBoxData> behitBox;
    int32_t itemId = 0;    // for drops: the item and how many
    int64_t itemNum = 0;

protected:
    void SetIds(int64_t id);
    void Face(const Vector3& direction);
    virtual void CopyCommon(BaseCoreData& target) const;            // the fields that every subclass copies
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

// For entities that may play a motion when they appear.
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
    void Copy(BaseCoreData* target) const override;    // the target is a MonsterCoreData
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

// For pets and deputies, which fight for a player.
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
    // For a pet that the client itself creates; both tables come from a script.
    void ParseLus(const Value& propTable, const Value& fightTable, int64_t entityId, int64_t ownerId,
                  const Vector3& pos);

    int64_t belongID = 0;    // the owner
};

class DeputyCoreData : public HelperCoreData {
public:
    void Parse(const SpObject& record, int64_t entityId) override;
    void Copy(BaseCoreData* target) const override;
    // Reads the message that creates a deputy, where Parse reads the one that shows it.
    void ParsePush(const SpObject& record, int64_t entityId);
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
    Vector3 beginPos;    // where the fall begins
};

class LootCoreData : public BaseCoreData {
public:
    void Copy(BaseCoreData* target) const override;

    std::string param;
    int64_t traceEid = 0;    // entity that it flies to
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

    int64_t belongID = 0;    // entity that shot it
    int32_t skillID = 0, skillLvl = 0;
    std::shared_ptr<AoiSkillData> skillData;    // the cast that fired it
};

}
