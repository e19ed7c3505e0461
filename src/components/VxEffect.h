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

// The effects that an entity shows. The scene has one without an entity.
class VxEffect : public VxComponent {
public:
    static constexpr int32_t BEHIT_TAG = 999999;    // the tag of the effect of a hit

    VxEffect() : VxComponent("effect") {}

    virtual void MoveStateChange(bool isMove);
    virtual bool CheckBehitEffect();    // ends a playing effect of a hit; whether there was one
    // `config` is a row of "effect". Null: the entity is going, and takes no more.
    virtual BaseEffect* AddEffect(const std::string& assetPath, const FlxMap& config, bool useCache, bool isLoadWait,
                                  bool isHeroEffect);
    virtual void RemoveByTagID(int32_t tagID);
    virtual void RemoveAll();
    virtual void Remove(int64_t id);    // the first of that id
    virtual void AdjustPosRot();

    int64_t GenUniqueId() { return ++mUniqueId; }
    void RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId);
    void RemoveById(int64_t id);    // all of that id
    void Remove(EffectType tag);
    void Pause(bool isPause, EffectType tag);                                  // or lets them go on
    BaseEffect* CreateEffectByPath(int32_t effectId, EffectType tag) const;    // the first listed one, or null

    void OnVisible(int64_t value);    // 1: the entity's model is shown
    bool OnMotionBreak(std::string motionName);
    bool OnMotionPlayOver(std::string motionName);
    void OnPlayEffectMotion(int64_t effectId, std::string motionName);

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    void OnInHideChange() override { OnVisible(!inHide()); }
    void OnReleaseObject() override;    // what hangs on the model ends with it

    std::vector<std::shared_ptr<BaseEffect>> mEffectList;     // in the order of creation
    std::vector<std::shared_ptr<BaseEffect>> mDestoryList;    // leave it at the end of this pass
    int64_t mUniqueId = INT32_MAX;                            // the last one given; ids of server objects are below
    bool mIsVisible = true;
    bool mIsOver = false;    // from UnInit to the next Init

private:
    BaseEffect* GenEffect(const std::string& assetPath, const FlxMap& config, bool useCache, EffectType tag,
                          bool isLoadWait, bool isHeroEffect);
    void RemoveDestoryed();
    template <class F> void ForEach(F&& call);
    template <class F> void StopIf(F&& isMeant);
};

}
