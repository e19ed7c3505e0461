#pragma once
#include <string>
#include <vector>

#include "context/BaseMgr.h"
#include "entities/DamageInfo.h"
#include "net/SpObject.h"

namespace Orvane {

class VxProto;

// Handles the server's messages about the hero, the scene and the fight. In each frame one message of each type is
// handled; an order to change the scene waits for the end of the change that is under way. Types that aren't known here
// are for the scripts. The handlers are in PushMgrHandlers.cpp, those for damage in PushMgrDamage.cpp.
class PushMgr : public BaseMgr {
public:
    static constexpr size_t MAX_FRAME_PACK = 200;    // most messages that a frame looks at

    explicit PushMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "PushMgr") {}

    void OnInit() override;
    void OnUninit() override { Clear(true); }
    void OnLoop() override;
    void OnBefore() override { Clear(false); }

    void PushEvent(VxProto& protoData);
    int32_t GetCacheCount() const { return int32_t(mMsgCaches.size()); }

private:
    struct PushMsgStruct {
        int32_t type = 0;
        std::string msg;    // the record, in base64; empty: Clear has dropped the message
    };
    struct Kind {
        int32_t type;
        const char* name;                                  // name of the record's type in the protocol
        void (PushMgr::*handler)(const SpObject& data);    // null: the message is ignored
    };
    static const Kind* KindOf(int32_t type);    // null: the message is for the scripts

    void DispatchMsg();
    void Handle(const PushMsgStruct& message);
    void Clear(bool allClear);    // false: only messages that belong to the scene

    void OnHeroExtraProp(const SpObject& data);
    void OnFightProp(const SpObject& data);
    void OnChangeScene(const SpObject& data);
    void OnKickOut(const SpObject& data);
    void OnHeroPositionRevise(const SpObject& data);
    void OnPushDeputyEntity(const SpObject& data);
    void OnHeroAddFightBack(const SpObject& data);
    void OnHeroRemoveFightBack(const SpObject& data);
    void OnHeroAddBeFightBack(const SpObject& data);
    void OnHeroRemoveBeFightBack(const SpObject& data);
    void OnFeatureUpdate(const SpObject& data);
    void OnTestLogAttackInfo(const SpObject& data);
    void OnTestPushData(const SpObject& data);

    // Damage waits until the attacker's motion has reached the hit box that it belongs to.
    void OnEntityDamage(const SpObject& data);
    void HandlerDamagePack();
    bool HandlerOneDamagePack(DamageInfo& info);    // false: it still has to wait
    void ShowDamage(const DamageInfo& info);

    std::vector<PushMsgStruct> mMsgCaches;    // waiting messages, in the order in which they came
    std::vector<PushMsgStruct> mTurn;         // the messages of this frame
    std::vector<DamageInfo> mDamageList;
};

}
