#include "flow/ChangeController.h"

#include "base/Text.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "context/ServerClock.h"
#include "context/Whereabouts.h"
#include "core/LogHelper.h"
#include "data/HeroData.h"
#include "flow/FlowManager.h"
#include "net/ProtoHelper.h"
#include "net/ProtoManager.h"
#include "platform/PlatformManager.h"

namespace Orvane {

namespace {
    // The player is in the scene, whatever the reply says. Scripts may have sent the request, too.
    void OnEnterComplete(VxProto&) {
        LogHelper::Info("recv proto name:enterComplete");
        auto& flow = GlobalContext::flowManager;
        if (flow->changeSucc()) flow->ChangeComplete();    // not while the next change is under way
        GlobalContext::eventDispatcher->Execute(VxEventType::AfterEnterComplete, ValueList{});
    }
    PlayerInfo& Player() { return PlayerInfo::player(); }
}

void ChangeController::DoProto() {
    ProtoHelper::RegProto("tryScene", Bind<&ChangeController::OnTryScene>(this));
    ProtoHelper::RegProto("getPlayerInfo", Bind<&ChangeController::OnGetPlayerInfo>(this));
    ProtoHelper::RegProto("enterComplete", OnEnterComplete);
}

void ChangeController::DoReset() {
    FlowController::DoReset();
    mIsSceneEntered = mWaitingForComplete = false;
    errorCode = mType = 0;
}

void ChangeController::WaitForComplete() { mIsSceneEntered = mWaitingForComplete = isPaused = true; }

void ChangeController::DoLoop() {
    if (isPaused) return;
    if (mSending) {
        // Over a lost link no answer comes; the scripts ask the player whether to reconnect.
        if (Whereabouts::player().link() == Whereabouts::Link::Lost) return mNotice.End();
        return mNotice.Await("awaitScene");
    }
    switch (mStep) {
        case TRY_SCENE: {
            int32_t wanted = preSceneId > 0 ? preSceneId : Whereabouts::player().granted;
            if (wanted <= 0) {
                mNotice.TellNow("sceneUnknown");
                return LogHelper::Info("map id error.");
            }
            mSending = true;
            return ProtoHelper::SendTryScene(wanted, mType, scenePos, dungeonId);
        }
        case PLAYER_INFO:
            if (GlobalContext::flowManager->isFirstChangeScene()) {
                mSending = true;
                return ProtoHelper::GetPlayerInfo();
            }
            if (Whereabouts::player().isChangingScene) WaitForComplete();
            return GoToNext();
        case ENTER_COMPLETE: mCompleted = mSending = true; return ProtoHelper::EnterCompelte();
        case REFUSED:
            mCompleted = true;
            if (!mProtoData) return;
            errorCode = mProtoData->GetCode();
            return LogHelper::Warning(Format("change scene error:{0}", errorCode));
        case DAMAGED: mCompleted = true; return LogHelper::Error("enter scene error, parse data error");
    }
}

// Reads a reply that has succeeded; a damaged one ends the change.
template <class F> void ChangeController::Read(VxProto& proto, F read) {
    if (!proto.IsSuccess()) return;
    try {
        read(proto.originObj);
        GoToNext();
    } catch (const std::exception& error) {
        LogHelper::Error(error.what());
        GoToStep(DAMAGED);
    }
}

void ChangeController::OnTryScene(VxProto& proto) {
    Hold(proto, "tryScene");
    Read(proto, [this](const SpObject& granted) {
        PlayerInfo& player = Player();
        player.mapId = granted["sceneId"].AsInt();
        player.dungeonId = granted["dungeonId"].AsLong();
        player.entityId = granted["eid"].AsLong();
        player.mapX = ProtoHelper::ToFloat(granted["mapx"]);
        player.mapY = ProtoHelper::ToFloat(granted["mapy"]);
        player.mapZ = ProtoHelper::ToFloat(granted["mapz"]);
        UpdateProps(granted["extraAttr"]);
        auto& where = Whereabouts::player();
        if (player.mapId != where.granted) where.isChangingScene = true;
        mIsSceneEntered = true;
        where.granted = ConnectParams::current().sceneId = player.mapId;
        preSceneId = 0;
        dungeonId = player.dungeonId;
    });
    if (mStep >= REFUSED) {    // the player stays in his scene, and a reconnect asks for this one
        preSceneId = 0;
        dungeonId = Player().dungeonId;
    }
    GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeSceneEnd, int64_t(Whereabouts::player().granted),
                                            mStep == PLAYER_INFO);
    GlobalContext::platformManager->PostLogin();
}

void ChangeController::OnGetPlayerInfo(VxProto& proto) {
    Hold(proto, "getPlayerInfo");
    if (proto.IsSuccess() && Whereabouts::player().isChangingScene) WaitForComplete();
    Read(proto, [this](const SpObject& player) { ReadPlayer(player); });
}

void ChangeController::ReadPlayer(const SpObject& player) {
    Player().features = ProtoHelper::ToIntArray(player["features"]);
    Player().magicalList = ProtoHelper::ToIntArray(player["magicalList"]);
    UpdateProps(player["extraAttr"]);
    UpdateProps(player["fightAttr"]);
    if (const SpObject& timestamp = player["timestamp"]) {
        Player().timestamp = timestamp.AsLong();
        ServerClock::Set(Player().timestamp);
    }
    if (HeroData* hero = SceneHelper::GetHeroData()) hero->UpdatePropData();
}

void ChangeController::UpdateProps(const SpObject& props) {
    if (!props.IsTable()) return;
    ProtoHelper::Convert2PropDic(props, mExtraDic);
    Player().UpdateProps(mExtraDic);
}

}
