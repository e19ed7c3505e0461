#include "scene/AoiMgr.h"

#include <algorithm>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "net/ProtoHelper.h"
#include "net/SpCache.h"
#include "scene/EntityMgr.h"
#include "scene/SceneManager.h"
#include "scene/ServerMessages.h"

namespace Orvane {

namespace {
    enum AOIType : int32_t { EntityAdd = 1, EntityDel = 2, EntityMove = 3, TransmitPosition = 15, EntityFly = 16 };
}

const AoiMgr::Kind& AoiMgr::KindOf(int32_t type) {
    static const Kind KINDS[] = {
        {},
        {"EntityAdd"},
        {"EntityDel", &AoiMgr::RemoveEntity},
        {"EntityMove", &AoiMgr::MoveEntity},
        {},
        {"EntityRoll", &AoiMgr::Roll},
        {"EntityDie", &AoiMgr::DeadEntity},
        {"EntityRevive", &AoiMgr::OnEntityRevive},
        {"EntityAttrChanged", &AoiMgr::OnEntityAttrChanged},
        {"EntityInterest", &AoiMgr::OnEntityInterest},
        {"EntitySkillNew", &AoiMgr::NewReleaseSkill},
        {"BuffAdd", &AoiMgr::AddBuff},
        {"BuffRemove", &AoiMgr::RemoveBuff},
        {"BuffUpdate", &AoiMgr::UpdateBuff},
        {"EntityInfoChanged", &AoiMgr::OnEntityInfoChanged},
        {"TransmitPosition", &AoiMgr::TransmitPosition},
        {"EntityFly", &AoiMgr::EntityFly},
        {"EntityHp", &AoiMgr::OnEntityHpChange},
        {"TestAoiData", &AoiMgr::OnTestAoiData},
        {"ChangeEffectList", &AoiMgr::OnEffectListChange},
    };
    return KINDS[type > 0 && size_t(type) < std::size(KINDS) ? type : 0];
}

void AoiMgr::OnInit() {
    ProtoHelper::RegProto("aoiEvent", Bind<&AoiMgr::AoiEvent>(this), std::make_shared<ServerMessagesParser>("aoi"));
}

void AoiMgr::AoiEvent(VxProto& protoData) {
    auto* told = protoData.IsSuccess() ? dynamic_cast<ServerMessages*>(&protoData) : nullptr;
    if (!told) return;
    for (auto& message : told->messages) {
        if (message.msg) mMsgCaches.push_back({message.type, std::move(*message.msg)});
        else LogHelper::Info("add aoi msg error. ");
    }
}

void AoiMgr::Clear() {
    if (mIsNeedClearMsg) {
        mMsgCaches.clear();
        mPass.clear();
    }
    mIsNeedClearMsg = true;
    SpCache::Instance()->DoClean();
}

// A handler may end the scene, and this manager with it: a message is moved out of the list before it is handled.
void AoiMgr::DispatchMsg() {
    if (mMsgCaches.empty()) return;
    Life life = this->life();
    mPass.swap(mMsgCaches);
    mFlown.clear();
    int32_t count = 0;
    for (size_t i = 0; i < mPass.size(); ++i) {
        AoiMsgStruct message = std::move(mPass[i]);
        bool isTaken = message.waitCount > 0 || ++count <= MAX_FRAME_PACK;
        bool isDone = isTaken && Handle(message);
        if (life.IsOver()) return;
        if (isTaken && !isDone && ++message.waitCount > PACK_TIME_OUT) continue;
        if (!isDone) mMsgCaches.push_back(std::move(message));
    }
    mPass.clear();
}

bool AoiMgr::Handle(AoiMsgStruct& message) {
    const Kind& kind = KindOf(message.type);
    if (!message.data && kind.name && !message.msg.empty())
        message.data = ProtoHelper::DecodeMsg(message.msg, kind.name);
    if (!message.data || !message.data["eid"]) {
        LogHelper::Warning(Format("aoi msg error: type ={0}", message.type));
        return true;
    }
    int64_t id = message.data["eid"].AsLong();
    if (id <= 0) {
        LogHelper::Warning(Format("aoi entity id error: type ={0}", message.type));
        return true;
    }
    message.id = id;
    if (message.type == EntityAdd || message.type == EntityDel) DropOlder(message.type, id);
    EntityData* entityData = sceneMgr.GetEntityData(id);
    // A removal of an unknown entity would otherwise wait for the next one with this id, and remove that.
    if (!entityData && (message.type == EntityMove || message.type == EntityDel)) return true;
    if (message.type != EntityMove && sceneMgr.IsEntityExist(id) == (message.type == EntityAdd)) return false;
    if (message.type != EntityDel && IsReplaced(id)) return false;    // it is about the new one
    // A flight begins in the next frame and leads away from what is told now.
    bool isPlace = message.type == EntityMove || message.type == AOIType::TransmitPosition;
    if (isPlace && std::ranges::count(mFlown, id)) return false;
    if (message.type == AOIType::EntityFly) mFlown.push_back(id);
    ParseMsg(kind, message.data, id, entityData);
    return true;
}

// The entity is leaving, and another one with its id waits to be added.
bool AoiMgr::IsReplaced(int64_t id) const {
    return sceneMgr.mEntityMgr->IsLeaving(id) && std::ranges::any_of(mMsgCaches, [id](const AoiMsgStruct& waiting) {
               return waiting.id == id && waiting.type == EntityAdd;
           });
}

// Of the messages that an entity comes or goes the last one counts. What was told of it before it went is over, too.
void AoiMgr::DropOlder(int32_t type, int64_t id) {
    std::erase_if(mMsgCaches, [=](const AoiMsgStruct& older) {
        return older.id == id && (type == EntityDel || older.type == EntityAdd || older.type == EntityDel);
    });
}

void AoiMgr::ParseMsg(const Kind& kind, const SpObject& data, int64_t entityId, EntityData* entityData) {
    try {
        if (!kind.handler) AddEntity(data, entityId);
        else if (entityData) (this->*kind.handler)(data, *entityData);
    } catch (...) {
        LogHelper::Exception(std::current_exception());
        LogHelper::Error(Format("AoiMgr: parse type error {0}", kind.name));
    }
}

}
