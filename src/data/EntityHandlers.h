#pragma once
#include <memory>
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

class AoiSkillData;
class BaseCoreData;

// A command to an entity: the caller fills the fields and marks the node dirty; the entity's view listens and carries
// it out inside that call.
class CommandNode : public VxData {
protected:
    explicit CommandNode(const char* name) : VxData(name, true, false) {}

    template <class T> void Tell(T& field, T value) {    // tells listeners even if the value is the same
        field = std::move(value);
        DirtyData();
    }
};

class SkillHandler : public CommandNode {
public:
    SkillHandler() : CommandNode(DataDefine::SkillHandler) {}
    void UseSkill() { Tell(stopAttack, false); }
    void StopAttack() { Tell(stopAttack, true); }

    bool stopAttack = false;                    // true: the running attack stops
    std::shared_ptr<AoiSkillData> skillData;    // the skill to cast; for a bullet the skill that shot it
};

enum class MoveType : int32_t { POINT = 1, DIR, Tween };

class MoveHandler : public CommandNode {
public:
    MoveHandler() : CommandNode(DataDefine::MoveHandler) {}
    // A speed of 0 keeps the last; the same target again is no command.
    void SetTaget(const Vector3& target, float speed);
    void StopMove();

    MoveType moveType{};
    Vector3 moveDir;    // zero: the entity stops
    Vector3 targetPos;
    float moveSpeed = 0;
    bool isFaceOn = true;    // the entity turns to where it walks
};

class RollHandler : public CommandNode {
public:
    RollHandler() : CommandNode(DataDefine::RollHandler) {}
    int32_t type = 0;    // 1: roll to `pos`; the hero's other values are phases of a sprint
    Vector3 forward, pos;
};

class FlyHandler : public CommandNode {    // knocks the entity away to `pos`, in `duration` seconds
public:
    FlyHandler() : CommandNode(DataDefine::FlyHandler) {}
    float duration = 0;
    Vector3 pos;
};

class FadeHandler : public CommandNode {
public:
    FadeHandler() : CommandNode(DataDefine::FadeHandler) {}
    bool faded() const { return mFaded; }
    void set_faded(bool faded) { Tell(mFaded, faded); }

    bool mFaded = false;
};

class DieHandler : public CommandNode {
public:
    DieHandler() : CommandNode(DataDefine::DieHandler) {}
    int64_t killerID() const { return mKillerID; }
    void set_killerID(int64_t id) {
        if (id != 0 && mKillerID <= 0) Tell(mKillerID, id);
    }    // only the first killer counts, until ClearKiller
    void ClearKiller() { mKillerID = 0; }

    int64_t mKillerID = 0;
};

class RotateHandler : public CommandNode {
public:
    RotateHandler() : CommandNode(DataDefine::RotateHandler) {}
    Quaternion rotation;
};

class CreateHandler : public CommandNode {
public:
    CreateHandler() : CommandNode(DataDefine::CreateHandler) {}
    void AddCreateData(std::shared_ptr<BaseCoreData> data);
    void AddFollow(int64_t id) { mFollowList.push_back(id); }
    std::vector<std::shared_ptr<BaseCoreData>>& GetCreateList() { return mCreateList; }
    std::vector<int64_t>& GetFollowList() { return mFollowList; }
    void ClearCreateList() { mCreateList.clear(); }
    void ClearFollowList() { mFollowList.clear(); }

    // Entities to create; NotifyMgr does it and empties the list.
    std::vector<std::shared_ptr<BaseCoreData>> mCreateList;
    std::vector<int64_t> mFollowList;    // ids of the followers that exist
};

class DelHandler : public CommandNode {
public:
    DelHandler() : CommandNode(DataDefine::DelHandler) {}
    void AddDelData(int64_t id) { AddDelData(std::vector{id}); }
    void AddDelData(const std::vector<int64_t>& ids);
    std::vector<int64_t>& GetDelList() { return mDelList; }
    void ClearList() { mDelList.clear(); }

    std::vector<int64_t> mDelList;    // ids of the entities to remove; NotifyMgr does it and empties the list
};

enum class LootState : int32_t { Alive, Overdue, Picking };

class LootStateHandler : public CommandNode {
public:
    LootStateHandler() : CommandNode(DataDefine::LootStateHandler) {}
    LootState State() const { return mState; }
    void set_State(LootState state) { Tell(mState, state); }

    LootState mState = LootState::Alive;
};

class StickData : public CommandNode {    // direction of the joystick; zero: released
public:
    StickData() : CommandNode(DataDefine::Stick) {}
    bool IsHaveDir() const { return value != Vector3(); }

    Vector3 value;
};

class JumpPartData : public CommandNode {    // the part that is reached of a jump with several parts
public:
    JumpPartData() : CommandNode(DataDefine::Jump) {}
    int32_t part() const { return mPart; }
    void set_part(int32_t part) { Tell(mPart, part); }

    int32_t mPart = 0;
};

class ClickData : public CommandNode {
public:
    ClickData() : CommandNode(DataDefine::Click) {}
    void VisibleTag() { Tell(type, 1); }

    int32_t type = 0;    // 0: the hero walks along `path` to `targetPos`; 1: hide the mark on the ground
    Vector3 targetPos;
    std::vector<Vector3> path;
};

}
