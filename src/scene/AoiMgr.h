#pragma once
#include <string>
#include <vector>

#include "base/Value.h"
#include "net/SpObject.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class BaseEntity;
class EntityData;
class VxProto;

// What the server tells of the entities around the hero: who comes and goes, moves, strikes, dies. A message waits until
// the view of its entity is there (of a newcomer: until one of the same id has gone); others overtake it meanwhile.
// What a message does stands in AoiMgrHandlers.cpp.
class AoiMgr : public BaseMgr {
public:
    static constexpr int32_t MAX_FRAME_PACK = 250;          // messages of a frame, without those that have waited
    static constexpr int32_t PACK_TIME_OUT = 1000;          // frames that one may wait
    static constexpr float STANDARD_SPEED = 5;              // at this speed ...
    static constexpr float MAX_ALLOW_POSI_DIVIATION = 4;    // ... an entity may be so far from where the server has it

    explicit AoiMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "AoiMgr") {}

    void OnInit() override;
    void OnUninit() override { Clear(); }
    void OnLoop() override { DispatchMsg(); }
    void OnBefore() override { Clear(); }

    void AoiEvent(VxProto& protoData);
    bool isNeedClearMsg() const { return mIsNeedClearMsg; }
    void set_isNeedClearMsg(bool isNeeded) { mIsNeedClearMsg = isNeeded; }    // off: the next clearing leaves them
    int32_t GetCacheCount() const { return int32_t(mMsgCaches.size()); }

private:
    struct AoiMsgStruct {
        int32_t type = 0;
        std::string msg;          // in base64
        SpObject data = {};       // the same decoded; none before its first turn
        int32_t waitCount = 0;    // frames
    };
    using Handler = void (AoiMgr::*)(const SpObject& data, EntityData& entityData);
    struct Kind {
        const char* name = nullptr;    // of the record's type in the protocol; null: there is no such message
        Handler handler = nullptr;     // null for a newcomer, who has no data yet
    };
    static const Kind& KindOf(int32_t type);

    void DispatchMsg();
    bool Handle(AoiMsgStruct& message);    // false: it has to wait
    void ParseMsg(const Kind& kind, const SpObject& data, int64_t entityId, EntityData* entityData);
    void Clear();

    BaseEntity* EntityOf(const EntityData& entityData) const;
    void AddEntity(const SpObject& data, int64_t entityId);
    void RemoveEntity(const SpObject& data, EntityData& entityData);
    void MoveEntity(const SpObject& data, EntityData& entityData);
    void Roll(const SpObject& data, EntityData& entityData);
    void DeadEntity(const SpObject& data, EntityData& entityData);
    void OnEntityRevive(const SpObject& data, EntityData& entityData);
    void OnEntityAttrChanged(const SpObject& data, EntityData& entityData);
    void OnEntityInterest(const SpObject& data, EntityData& entityData);
    void NewReleaseSkill(const SpObject& data, EntityData& entityData);
    void AddBuff(const SpObject& data, EntityData& entityData);
    void RemoveBuff(const SpObject& data, EntityData& entityData);
    void UpdateBuff(const SpObject& data, EntityData& entityData);
    void OnEntityInfoChanged(const SpObject& data, EntityData& entityData);
    void TransmitPosition(const SpObject& data, EntityData& entityData);
    void EntityFly(const SpObject& data, EntityData& entityData);
    void OnEntityHpChange(const SpObject& data, EntityData& entityData);
    void OnTestAoiData(const SpObject& data, EntityData& entityData);
    void OnEffectListChange(const SpObject& data, EntityData& entityData);

    std::vector<AoiMsgStruct> mMsgCaches;    // as they came
    std::vector<AoiMsgStruct> mPass;         // those that this frame looks at
    bool mIsNeedClearMsg = true;
};

}
