#pragma once
#include <string>
#include <vector>

#include "entities/DamageInfo.h"
#include "net/SpObject.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class VxProto;

// What the server tells of the hero, the scene and the fight as a whole. One message of each type is handled in a frame;
// types that aren't known here are the scripts'. What a message does stands in PushMgrHandlers.cpp, damage in
// PushMgrDamage.cpp.
class PushMgr : public BaseMgr {
public:
    static constexpr size_t MAX_FRAME_PACK = 200;    // messages that a frame looks at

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
        std::string msg;    // in base64; empty: it has been called off
    };
    struct Kind {
        int32_t type;
        const char* name;                                  // of the record's type in the protocol
        void (PushMgr::*handler)(const SpObject& data);    // null: the message means nothing here
    };
    static const Kind* KindOf(int32_t type);    // null: it is the scripts'

    void DispatchMsg();
    void Handle(const PushMsgStruct& message);
    void Clear(bool allClear);    // else only what belongs to the scene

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

    // Damage waits for the moment of the motion that it belongs to.
    void OnEntityDamage(const SpObject& data);
    void HandlerDamagePack();
    bool HandlerOneDamagePack(DamageInfo& info);    // false: its moment hasn't come
    void ShowDamage(const DamageInfo& info);

    std::vector<PushMsgStruct> mMsgCaches;    // as they came
    std::vector<PushMsgStruct> mTurn;         // those of this frame
    std::vector<DamageInfo> mDamageList;
};

}
