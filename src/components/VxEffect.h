#pragma once
#include <memory>
#include <vector>

#include "components/VxComponent.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BaseEffect;

// When an effect goes, and which effects are meant.
enum class EffectType : int32_t {
    DEFAULT,
    UI,
    NULL_TYPE,    // any
    MOTION_BREAK_REMOVE,
    MOTION_END_REMOVE,
    MOVE_PLAY    // it runs only while the entity moves
};

// The effects that an entity shows.
class VxEffect : public VxComponent {
public:
    static constexpr int32_t BEHIT_TAG = 999999;    // the tag of the effect of a hit

    VxEffect() : VxComponent("effect") {}

    virtual void MoveStateChange(bool isMove);
    virtual bool CheckBehitEffect();    // ends a playing effect of a hit; whether there was one
    virtual BaseEffect* AddEffect(std::string assetPath, const FlxMap& config, bool useCache, bool isLoadWait,
                                  bool isHeroEffect);    // `config` is a row of "effect"
    virtual void RemoveByTagID(int32_t tagID);
    virtual void RemoveAll();
    virtual void Remove(int64_t id);    // the first of that id
    virtual void AdjustPosRot();

    int64_t GenUniqueId() { return ++mUniqueId; }
    void RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId);
    void RemoveById(int64_t id);    // all of that id
    void Remove(EffectType tag);
    void Pause(bool isPause, EffectType tag);

protected:
    std::vector<std::shared_ptr<BaseEffect>> mEffectList;
    int64_t mUniqueId = INT32_MAX;    // the last one given; ids of server objects are below
};

}
