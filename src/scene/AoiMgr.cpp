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
    constexpr int32_t ENTITY_ADD = 1, ENTITY_DEL = 2, ENTITY_MOVE = 3, ENTITY_ROLL = 5, ENTITY_SKILL = 10,
                      TRANSMIT_POSITION = 15, ENTITY_FLY = 16;

    bool TellsPlace(int32_t type) {
        return type == ENTITY_ROLL || type == ENTITY_SKILL || type == TRANSMIT_POSITION || type == ENTITY_FLY;
    }
}

const AoiMgr::Kind* AoiMgr::KindOf(int32_t type) {
    static const Kind KINDS[] = {
        {ENTITY_ADD, "EntityAdd", nullptr},
        {ENTITY_DEL, "EntityDel", &AoiMgr::RemoveEntity},
        {ENTITY_MOVE, "EntityMove", &AoiMgr::MoveEntity},
        {ENTITY_ROLL, "EntityRoll", &AoiMgr::Roll},
        {6, "EntityDie", &AoiMgr::DeadEntity},
        {7, "EntityRevive", &AoiMgr::OnEntityRevive},
        {8, "EntityAttrChanged", &AoiMgr::OnEntityAttrChanged},
        {9, "EntityInterest", &AoiMgr::OnEntityInterest},
        {ENTITY_SKILL, "EntitySkillNew", &AoiMgr::NewReleaseSkill},
        {11, "BuffAdd", &AoiMgr::AddBuff},
        {12, "BuffRemove", &AoiMgr::RemoveBuff},
        {13, "BuffUpdate", &AoiMgr::UpdateBuff},
        {14, "EntityInfoChanged", &AoiMgr::OnEntityInfoChanged},
        {TRANSMIT_POSITION, "TransmitPosition", &AoiMgr::TransmitPosition},
        {ENTITY_FLY, "EntityFly", &AoiMgr::EntityFly},
        {17, "EntityHp", &AoiMgr::OnEntityHpChange},
        {18, "TestAoiData", &AoiMgr::OnTestAoiData},
        {19, "ChangeEffectList", &AoiMgr::OnEffectListChange},
    };
    auto found = std::ranges::find(KINDS, type, &Kind::type);
    return found == std::end(KINDS) ? nullptr : found;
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
    mThrown.clear();
    mPass.swap(mMsgCaches);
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
    const Kind* kind = KindOf(message.type);
    if (!message.data && kind && !message.msg.empty()) message.data = ProtoHelper::DecodeMsg(message.msg, kind->name);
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
    bool isAdd = message.type == ENTITY_ADD, isDel = message.type == ENTITY_DEL, isMove = message.type == ENTITY_MOVE;
    EntityData* entityData = sceneMgr.GetEntityData(id);
    bool isShown = sceneMgr.IsEntityExist(id);
    if (isAdd || isDel || (isMove && entityData && !isShown)) DropOlder(message.type, id);
    // A removal of an unknown entity would otherwise wait for the next one with this id, and remove that.
    if (!entityData && (isMove || isDel)) return true;
    if (!isMove && isShown == isAdd) return false;
    if (!isDel && IsReplaced(id)) return false;    // it is about the new one
    if (!isDel && MustLetFly(message.type, id)) return false;
    if (message.type == ENTITY_FLY) mThrown.push_back(id);
    ParseMsg(*kind, message.data, id, entityData);
    return true;
}

// A flight begins after the messages of this frame. A later place would end it before anybody sees it, so that message
// waits for the next frame, and with it all that is told of the entity afterwards.
bool AoiMgr::MustLetFly(int32_t type, int64_t id) const {
    if (std::ranges::count(mThrown, id) == 0) return false;
    bool isPlace = type == ENTITY_MOVE || (type != ENTITY_FLY && TellsPlace(type));
    return isPlace || std::ranges::count(mMsgCaches, id, &AoiMsgStruct::id) > 0;
}

// The entity is leaving, and another one with its id waits to be added.
bool AoiMgr::IsReplaced(int64_t id) const {
    return sceneMgr.mEntityMgr->IsLeaving(id) && std::ranges::any_of(mMsgCaches, [id](const AoiMsgStruct& waiting) {
               return waiting.id == id && waiting.type == ENTITY_ADD;
           });
}

// Drops what a new message makes void among those that wait for the same entity: of the messages that it comes or goes
// the last one counts, and what was told of it before it went is over. A walk that is told before the view exists says
// where it begins, in place of older messages.
void AoiMgr::DropOlder(int32_t type, int64_t id) {
    std::erase_if(mMsgCaches, [=](const AoiMsgStruct& older) {
        if (older.id != id) return false;
        if (type == ENTITY_DEL) return true;
        if (type == ENTITY_MOVE) return TellsPlace(older.type);
        return older.type == ENTITY_ADD || older.type == ENTITY_DEL;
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
