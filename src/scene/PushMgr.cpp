#include "scene/PushMgr.h"

#include <algorithm>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/Whereabouts.h"
#include "core/LogHelper.h"
#include "net/ProtoHelper.h"
#include "scene/SceneManager.h"
#include "scene/ServerMessages.h"
#include "script/LuaManager.h"

namespace Orvane {

namespace {
    constexpr int32_t CHANGE_SCENE = 105, POSITION_REVISE = 119;

    // A change of the scene is under way until the server knows that the player has entered the new one.
    bool IsSceneChanging() {
        auto& player = Whereabouts::player();
        return player.isChangingScene || player.change() != Whereabouts::Change::None;
    }
}

const PushMgr::Kind* PushMgr::KindOf(int32_t type) {
    static const Kind KINDS[] = {
        {101, "EntityDrawBox", nullptr},
        {102, "EntityDrawLine", nullptr},
        {103, "PropsSync", &PushMgr::OnHeroExtraProp},
        {104, "EntityAttr", &PushMgr::OnFightProp},
        {CHANGE_SCENE, "PushChangeScene", &PushMgr::OnChangeScene},
        {107, "KickOut", &PushMgr::OnKickOut},
        {POSITION_REVISE, "PositionRevise", &PushMgr::OnHeroPositionRevise},
        {122, "EntityDamage", &PushMgr::OnEntityDamage},
        {136, "PushDeputyInfo", &PushMgr::OnPushDeputyEntity},
        {141, "AddFightBack", &PushMgr::OnHeroAddFightBack},
        {142, "DecFightBack", &PushMgr::OnHeroRemoveFightBack},
        {143, "FeatureUpdate", &PushMgr::OnFeatureUpdate},
        {144, "SendAttackDamage", &PushMgr::OnTestLogAttackInfo},
        {145, "AddBeFightBack", &PushMgr::OnHeroAddBeFightBack},
        {146, "DecBeFightBack", &PushMgr::OnHeroRemoveBeFightBack},
        {147, "TestPushData", &PushMgr::OnTestPushData},
    };
    auto found = std::ranges::find(KINDS, type, &Kind::type);
    return found == std::end(KINDS) ? nullptr : found;
}

void PushMgr::OnInit() {
    ProtoHelper::RegProto("pushEvent", Bind<&PushMgr::PushEvent>(this), std::make_shared<ServerMessagesParser>("push"));
}

void PushMgr::PushEvent(VxProto& protoData) {
    auto* told = protoData.IsSuccess() ? dynamic_cast<ServerMessages*>(&protoData) : nullptr;
    if (!told) return;
    for (auto& message : told->messages) {
        if (!message.msg || Trim(*message.msg).empty()) LogHelper::Info("add push msg error. ");
        else mMsgCaches.push_back({message.type, std::move(*message.msg)});
    }
}

void PushMgr::Clear(bool allClear) {
    mDamageList.clear();
    auto isOver = [&](const PushMsgStruct& message) { return allClear || message.type == POSITION_REVISE; };
    std::erase_if(mMsgCaches, isOver);
    for (auto& message : mTurn)
        if (isOver(message)) message.msg.clear();
}

void PushMgr::OnLoop() {
    Life life = this->life();
    DispatchMsg();
    if (!life.IsOver()) HandlerDamagePack();
}

// A handler may end the scene, and this manager with it: the messages of a frame are moved out of the list before they
// are handled.
void PushMgr::DispatchMsg() {
    if (mMsgCaches.empty()) return;
    Life life = this->life();
    size_t count = 0;
    std::erase_if(mMsgCaches, [&](PushMsgStruct& message) {
        if (++count > MAX_FRAME_PACK || std::ranges::count(mTurn, message.type, &PushMsgStruct::type)) return false;
        if (message.type == CHANGE_SCENE && IsSceneChanging()) return false;
        mTurn.push_back(std::move(message));
        return true;
    });
    for (size_t i = 0; i < mTurn.size(); ++i) {
        PushMsgStruct message = std::move(mTurn[i]);
        try {
            if (!message.msg.empty()) Handle(message);
        } catch (...) {
            LogHelper::Exception(std::current_exception());
            const Kind* kind = KindOf(message.type);
            LogHelper::Error(Format("PushMgr: parse type error {0}", kind ? kind->name : std::to_string(message.type)));
        }
        if (life.IsOver()) return;
    }
    mTurn.clear();
}

void PushMgr::Handle(const PushMsgStruct& message) {
    if (const Kind* kind = KindOf(message.type)) {
        SpObject data = ProtoHelper::DecodeMsg(message.msg, kind->name);
        if (data && kind->handler) (this->*kind->handler)(data);
        return;
    }
    auto bytes = FromBase64(message.msg);
    if (!bytes) throw std::runtime_error("the message is damaged");
    if (GlobalContext::luaManager) GlobalContext::luaManager->DoPush(message.type, *bytes);
}

}
