#pragma once
#include <memory>
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

class AoiSkillData;
class BaseCoreData;

// Commands to an entity: the writer fills a node and marks it dirty, and whoever acts on it does so inside that call.
class CommandNode : public VxData {
protected:
    explicit CommandNode(const char* name) : VxData(name, true, false) {}

    template <class T> void Tell(T& field, T value) {    // also when it is the same again
        field = std::move(value);
        DirtyData();
    }
};

class SkillHandler : public CommandNode {
public:
    SkillHandler() : CommandNode(DataDefine::SkillHandler) {}
    void UseSkill() { Tell(stopAttack, false); }
    void StopAttack() { Tell(stopAttack, true); }

    bool stopAttack = false;                    // the running attack ends
    std::shared_ptr<AoiSkillData> skillData;    // what is cast; for bullets what fired them
};

enum class MoveType : int32_t { POINT = 1, DIR, Tween };

class MoveHandler : public CommandNode {
public:
    MoveHandler() : CommandNode(DataDefine::MoveHandler) {}
    void SetTaget(const Vector3& target,
                  float speed);    // a speed of 0 keeps the last; the same target again is no command
    void StopMove();

    MoveType moveType{};
    Vector3 moveDir;    // zero: stop
    Vector3 targetPos;
    float moveSpeed = 0;
    bool isFaceOn = true;    // turns to where it goes
};

class RollHandler : public CommandNode {
public:
    RollHandler() : CommandNode(DataDefine::RollHandler) {}
    int32_t type = 0;    // 1: to `pos`; others are states of sliding
    Vector3 forward, pos;
};

class FlyHandler : public CommandNode {    // knocked away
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
    }    // the first killer stays until ClearKiller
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

    std::vector<std::shared_ptr<BaseCoreData>> mCreateList;    // to be spawned; whoever does it empties the list
    std::vector<int64_t> mFollowList;                          // followers that are there
};

class DelHandler : public CommandNode {
public:
    DelHandler() : CommandNode(DataDefine::DelHandler) {}
    void AddDelData(int64_t id) { AddDelData(std::vector{id}); }
    void AddDelData(const std::vector<int64_t>& ids);
    std::vector<int64_t>& GetDelList() { return mDelList; }
    void ClearList() { mDelList.clear(); }

    std::vector<int64_t> mDelList;    // to be removed; whoever does it empties the list
};

enum class LootState : int32_t { Alive, Overdue, Picking };

class LootStateHandler : public CommandNode {
public:
    LootStateHandler() : CommandNode(DataDefine::LootStateHandler) {}
    LootState State() const { return mState; }
    void set_State(LootState state) { Tell(mState, state); }

    LootState mState = LootState::Alive;
};

class StickData : public CommandNode {    // the joystick
public:
    StickData() : CommandNode(DataDefine::Stick) {}
    bool IsHaveDir() const { return value != Vector3(); }

    Vector3 value;
};

class JumpPartData : public CommandNode {    // the part of a jump that has several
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

    int32_t type = 0;    // 0: walks along `path` to `targetPos`; 1: the mark on the ground goes
    Vector3 targetPos;
    std::vector<Vector3> path;
};

}
