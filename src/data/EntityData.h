#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Value.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BaseCoreData;
class CreateHandler;
class DelHandler;
class DieHandler;
class EffectData;
class FadeHandler;
class FightData;
class FlyHandler;
class HitBoxData;
class ModelData;
class MoveHandler;
class OutLookData;
class PlayerData;
class PosData;
class PropBaseData;
class PropData;
class RollHandler;
class RotateHandler;
class StateData;

// The root of all that is known of one entity. Whoever shows it binds to the nodes; whoever tells it something fills a
// node and marks it dirty. Made from the core record, then created (the nodes are there), then, with its config row, initialised.
class EntityData : public VxData {
public:
    explicit EntityData(std::shared_ptr<BaseCoreData> core);

    void OnCreate() override;
    void Loop() override;

    virtual void set_magicalList(std::vector<int32_t> list);
    virtual bool isShowEffect() const { return true; }
    virtual void set_isShowEffect(bool) {}
    virtual Camp camp() { return mCamp; }
    virtual void set_camp(Camp camp) { mCamp = camp; }
    virtual bool isForbid() const;    // can't be anybody's target
    virtual void UpdatePropData();    // takes the properties of the record
    virtual void ParseProp(const ValueMap& values);
    virtual void SetMode(EntityMode mode);
    virtual void Init();
    virtual bool IsEnemy(EntityData*) { return false; }
    virtual FightData* AsFight() { return nullptr; }
    virtual PlayerData* AsPlayer() { return nullptr; }

    EntityMode GetMode() const;
    bool IsSingleMode() const;
    bool isInHide() const { return mIsInHide; }
    void set_isInHide(bool isHidden);
    bool IsSoulState();
    bool IsHideState();
    bool IsVisibleFlag();
    PosData* GetPosData() const;
    PropData* propertyData() const { return mCurProp.get(); }
    void ReplaceCoreData(std::shared_ptr<BaseCoreData> core);    // the same one: nothing happens to its listeners

    void ChangeMotion(int32_t state, std::string motion, std::string path);    // what is played in a state
    const std::string& GetMotion(int32_t state) const;                         // "": the usual
    const std::string& GetMotionPath(int32_t state) const;
    void RevertMotion(int32_t state);

    // The positions of others, in the order in which they came into the scene. Radius 0 is the scene's.
    std::vector<PosData*> GetAllAround(float radius);
    std::vector<PosData*> GetAttackList(float radius, bool checkHide);    // enemies that can be attacked
    // Appends them; with a box only those who can be hit in it.
    void GetAttackList(float radius, bool checkHide, std::vector<PosData*>& found, const HitBoxData* box = nullptr);

    std::shared_ptr<BaseCoreData> coreData;
    std::shared_ptr<CreateHandler> createHandler;
    std::shared_ptr<DelHandler> delHandler;
    std::shared_ptr<MoveHandler> moveHandler;
    std::shared_ptr<FadeHandler> fadeHandler;
    std::shared_ptr<DieHandler> dieHandler;
    std::shared_ptr<RollHandler> rollHandler;
    std::shared_ptr<RotateHandler> rotateHandler;
    std::shared_ptr<FlyHandler> flyHandler;
    std::shared_ptr<OutLookData> outlook;
    std::shared_ptr<EffectData> effect;
    std::shared_ptr<StateData> stateData;
    std::shared_ptr<ModelData> modelData;
    Ref<PropBaseData> storyData;           // "isStory": 1 while it plays in a story
    std::shared_ptr<PropData> coreProp;    // its own properties
    std::shared_ptr<PropData> mCurProp;    // those that count now: others while it is transformed
    std::unordered_map<int32_t, std::string> mMotionDic, mMotionPathDic;
    Camp mCamp = Camp::None;    // of those who don't fight
    bool isDead = false;
    FlxMap config;    // its row, set by its view
    bool isInView = false;
    bool mIsInHide = true;

protected:
    template <class T> T& Record() const {
        return dynamic_cast<T&>(*coreData);
    }                                                    // as that of its kind; throws if it isn't
    void ChangeShowEffect(bool& field, bool isShown);    // for those who have such a field
    // The field is set first: what is added runs its OnCreate at once.
    template <class T> void AddNode(std::shared_ptr<T>& field) { AddData(field = Make<T>()); }
};

}
