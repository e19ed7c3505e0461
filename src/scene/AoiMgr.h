#pragma once
#include <string>
#include <vector>

#include "base/Value.h"
#include "context/BaseMgr.h"
#include "net/SpObject.h"

namespace Orvane {

class BaseEntity;
class EntityData;
class VxProto;

// Handles the server's messages about the entities around the hero: who comes and goes, moves, fights and dies. A
// message waits until the view of its entity exists; the one that adds an entity waits until no view with its id is
// left. Later messages may be handled meanwhile. The handlers are in AoiMgrHandlers.cpp.
class AoiMgr : public BaseMgr {
public:
    // Most messages that a frame handles, not counting those that have waited.
    static constexpr int32_t MAX_FRAME_PACK = 250;
    static constexpr int32_t PACK_TIME_OUT = 1000;    // frames for which a message may wait; then it is dropped
    static constexpr float STANDARD_SPEED = 5;        // at this speed ...
    // ... an entity may be this far from its position on the server before it is moved there.
    static constexpr float MAX_ALLOW_POSI_DIVIATION = 4;

    explicit AoiMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "AoiMgr") {}

    void OnInit() override;
    void OnUninit() override { Clear(); }
    void OnLoop() override { DispatchMsg(); }
    void OnBefore() override { Clear(); }

    void AoiEvent(VxProto& protoData);
    bool isNeedClearMsg() const { return mIsNeedClearMsg; }
    // False: the messages outlive the next change of scene.
    void set_isNeedClearMsg(bool isNeeded) { mIsNeedClearMsg = isNeeded; }
    int32_t GetCacheCount() const { return int32_t(mMsgCaches.size()); }

private:
    struct AoiMsgStruct {
        int32_t type = 0;
        std::string msg;          // the record, in base64
        SpObject data = {};       // the decoded record; empty until the message is handled for the first time
        int64_t id = 0;           // of its entity, once it is decoded
        int32_t waitCount = 0;    // frames that it has waited
    };
    using Handler = void (AoiMgr::*)(const SpObject& data, EntityData& entityData);
    struct Kind {
        int32_t type;
        const char* name;    // name of the record's type in the protocol
        Handler handler;     // null for EntityAdd: the entity has no data yet
    };
    static const Kind* KindOf(int32_t type);    // null: there is no such message

    void DispatchMsg();
    bool Handle(AoiMsgStruct& message);    // false: it has to wait
    void DropOlder(int32_t type, int64_t id);
    bool MustLetFly(int32_t type, int64_t id) const;
    bool IsReplaced(int64_t id) const;
    void ParseMsg(const Kind& kind, const SpObject& data, int64_t entityId, EntityData* entityData);
    void Clear();

    BaseEntity* EntityOf(const EntityData& entityData) const;
    void CallOffWay(const EntityData& entityData) const;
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

    std::vector<AoiMsgStruct> mMsgCaches;    // waiting messages, in the order in which they came
    std::vector<AoiMsgStruct> mPass;         // the messages that are handled in this frame
    std::vector<int64_t> mThrown;            // ids of entities that were sent flying in this frame
    bool mIsNeedClearMsg = true;
};

}
