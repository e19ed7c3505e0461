#pragma once
#include "data/EntityData.h"

namespace Orvane {

class AoiSkillData;
class BuffData;
class ClickData;
class CosplayBuffEffect;
class DamageData;
class FeatureData;
class GestSkillData;
class SkillCDData;
class SkillHandler;
class SpecialSkillData;

// An entity's transformation into a monster, made by CosplayBuffEffect.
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
    bool aysnHp = false;          // the next hit isn't taken off the hp: the server's hp include it already
    bool isChangeProp = false;    // it has the monster's properties, too, not only its look
    int32_t turns = 0;            // counts the transformations and their ends
    // Its own "hpMax", and the value that replaces it in coreProp; monsterHpMax 0: not replaced.
    int64_t ownHpMax = 0, monsterHpMax = 0;
    std::vector<Ref<CosplayBuffEffect>> running;    // the transformations that last, the newest at the end
};

// An entity that fights.
class FightData : public EntityData {
public:
    explicit FightData(std::shared_ptr<BaseCoreData> core);

    void OnCreate() override;
    void Loop() override;
    void Destroy() override;
    Camp camp() override;    // reads the property "campId"
    void set_camp(Camp camp) override;
    void ParseProp(const ValueMap& values) override;
    void SetMode(EntityMode mode) override;
    FightData* AsFight() override { return this; }
    virtual void OnUpdateReversion();    // recovers hp; called in each Loop

    // Sets mCurProp: the entity's own properties, or those of the monster that it has become.
    void SwichPropData(bool isCore);
    bool IsFightState();
    void SetFightState(int32_t value);
    void CreateSpecialSkill(int32_t skillId);
    void ClearSpecialSkill();

    // Fighting entities around. type: 0 all, 1 friends, 2 enemies.
    std::vector<FightData*> GetArounds(float radius, int32_t type, bool checkHide);
    std::vector<FightData*> GetAroundFriend(float radius) { return GetArounds(radius, 1, false); }
    std::vector<FightData*> GetAroundEnemy(float radius, bool checkHide) { return GetArounds(radius, 2, checkHide); }

    std::shared_ptr<AoiSkillData> aoiSkillData;    // the cast in progress
    int32_t checkBoxStep = 0;                      // number of the check box that the skill has reached
    std::shared_ptr<SkillHandler> skillHandler;
    std::shared_ptr<SkillCDData> skillCDData;
    std::shared_ptr<SpecialSkillData> specialSkillData;    // null unless the current skill has one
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
    float Recover();    // the hp that were recovered; 0 until RECOVER_INTERVAL has passed
};

}
