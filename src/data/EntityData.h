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

// The root of an entity's data tree. Views and scripts listen to its nodes; whoever changes a node marks it dirty, and
// the listeners are called. It is constructed with the core record; OnCreate adds the nodes; Init follows once `config`
// is set.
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
    virtual bool isForbid() const;    // nobody can take it as a target
    virtual void UpdatePropData();    // copies the properties of the core record into coreProp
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
    void Hide(bool isHidden);    // hidden, it is only visible, half transparent, for its friends
    bool IsSoulState();
    bool IsHideState();
    bool IsVisibleFlag();
    PosData* GetPosData() const;
    PropData* propertyData() const { return mCurProp.get(); }
    void ReplaceCoreData(std::shared_ptr<BaseCoreData> core);    // does nothing if it is the same record

    // Replaces the motion that is played in a state.
    void ChangeMotion(int32_t state, std::string motion, std::string path);
    const std::string& GetMotion(int32_t state) const;    // "": the state's own motion is played
    const std::string& GetMotionPath(int32_t state) const;
    void RevertMotion(int32_t state);

    // Positions of the entities around, in the order in which they came into the scene. Radius 0: the scene's own
    // radius.
    std::vector<PosData*> GetAllAround(float radius);
    // Those of them that are enemies and can be attacked.
    std::vector<PosData*> GetAttackList(float radius, bool checkHide);
    // Appends them to `found`; with a box only those that the box can hit.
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
    std::shared_ptr<PropData> coreProp;    // the entity's own properties
    // The properties that count now: coreProp, or the monster's while it is transformed.
    std::shared_ptr<PropData> mCurProp;
    std::unordered_map<int32_t, std::string> mMotionDic, mMotionPathDic;
    Camp mCamp = Camp::None;    // only for entities that don't fight: FightData has the property "campId"
    bool isDead = false;
    FlxMap config;    // its config row, set by its view (BaseEntity)
    bool isInView = false;
    bool mIsInHide = true;

protected:
    template <class T> T& Record() const {
        return dynamic_cast<T&>(*coreData);
    }                                                    // the core record as T; throws if it is another
    void ChangeShowEffect(bool& field, bool isShown);    // for subclasses that have such a field

    // Of coreProp, kept since they are asked for in each frame.
    Ref<PropBaseData> mSoulProp, mHadeProp, mVisibleProp, mFightProp;

    // `field` is set before the node is added, since AddData calls its OnCreate.
    template <class T> void AddNode(std::shared_ptr<T>& field) { AddData(field = Make<T>()); }
};

// The data as that of a fighter or a player; null for null and for other entities.
inline FightData* FighterOf(EntityData* data) { return data ? data->AsFight() : nullptr; }
inline PlayerData* PlayerOf(EntityData* data) { return data ? data->AsPlayer() : nullptr; }

}
