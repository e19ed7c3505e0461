#pragma once
#include "data/EntityData.h"

namespace Orvane {

class AoiSkillData;
class BuffData;
class ClickData;
class DamageData;
class FeatureData;
class GestSkillData;
class SkillCDData;
class SkillHandler;
class SpecialSkillData;

// The transformation into a monster.
class CosPlayData : public VxData {
public:
    CosPlayData() : VxData(DataDefine::CosPlay, true, false) {}
    int32_t afterID() const { return mAfterModelID; }
    void set_afterID(int32_t id) { mAfterModelID = id; }
    int32_t beforeID() const { return mBeforeModelID; }
    void set_beforeID(int32_t id) {
        if (mBeforeModelID == id) return;
        mBeforeModelID = id;
        DirtyData();
    }
    int32_t monsterID() const { return mMonsterID; }
    void set_monsterID(int32_t id) { mMonsterID = id; }

    int32_t mAfterModelID = 0, mBeforeModelID = 0, mMonsterID = 0;
    bool aysnHp = false;                       // the next hit is in the hp already
    bool isChangeProp = false;                 // it has the monster's properties, too
    int32_t turns = 0;                         // how often it has changed
    int64_t ownHpMax = 0, monsterHpMax = 0;    // its own "hpMax", and what stands there meanwhile; 0: nothing else does
};

// An entity that fights.
class FightData : public EntityData {
public:
    explicit FightData(std::shared_ptr<BaseCoreData> core);

    void OnCreate() override;
    void Loop() override;
    void Destroy() override;
    Camp camp() override;    // of the property "campId"
    void set_camp(Camp camp) override;
    void ParseProp(const ValueMap& values) override;
    void SetMode(EntityMode mode) override;
    FightData* AsFight() override { return this; }
    virtual void OnUpdateReversion();    // hp come back from time to time

    void SwichPropData(bool isCore);    // which properties count
    bool IsFightState();
    void SetFightState(int32_t value);
    void CreateSpecialSkill(int32_t skillId);
    void ClearSpecialSkill();

    // Those around who fight: 0 all, 1 friends, 2 enemies.
    std::vector<FightData*> GetArounds(float radius, int32_t type, bool checkHide);
    std::vector<FightData*> GetAroundFriend(float radius) { return GetArounds(radius, 1, false); }
    std::vector<FightData*> GetAroundEnemy(float radius, bool checkHide) { return GetArounds(radius, 2, checkHide); }

    std::shared_ptr<AoiSkillData> aoiSkillData;    // the cast in progress
    int32_t checkBoxStep = 0;                      // of that cast
    std::shared_ptr<SkillHandler> skillHandler;
    std::shared_ptr<SkillCDData> skillCDData;
    std::shared_ptr<SpecialSkillData> specialSkillData;    // null without one
    std::shared_ptr<GestSkillData> gestData;
    std::shared_ptr<FeatureData> featureData;
    std::shared_ptr<BuffData> buffData;
    std::shared_ptr<DamageData> damage;
    std::shared_ptr<PropData> changeProp;    // the properties of the monster it has become
    std::shared_ptr<CosPlayData> cosPlayData;
    std::shared_ptr<ClickData> clickData;
    float RECOVER_INTERVAL;    // seconds
    double mReversionTime = 0;

protected:
    float Recover();    // the hp that came back; 0 until RECOVER_INTERVAL has passed
};

}
