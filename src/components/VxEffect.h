#pragma once
#include <memory>
#include <vector>

#include "components/VxComponent.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BaseEffect;

// When an effect is removed. Also says which effects an operation is for.
enum class EffectType : int32_t {
    DEFAULT,
    UI,
    NULL_TYPE,    // for operations: all effects
    MOTION_BREAK_REMOVE,
    MOTION_END_REMOVE,
    MOVE_PLAY    // plays only while the entity moves
};

// The effects that an entity shows. The scene has one of its own, for effects without an entity.
class VxEffect : public VxComponent {
public:
    static constexpr int32_t BEHIT_TAG = 999999;    // tag of the effects that hits show

    VxEffect() : VxComponent("effect") {}

    virtual void MoveStateChange(bool isMove);
    virtual bool CheckBehitEffect();    // stops the effect of the last hit; false if none was playing
    // `config` is a row of "effect". Null while the entity is being removed.
    virtual BaseEffect* AddEffect(const std::string& assetPath, const FlxMap& config, bool useCache, bool isLoadWait,
                                  bool isHeroEffect);
    virtual void RemoveByTagID(int32_t tagID);
    virtual void RemoveAll();
    virtual void Remove(int64_t id);    // removes the first effect with this id
    virtual void AdjustPosRot();

    int64_t GenUniqueId() { return ++mUniqueId; }
    void RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId);
    void RemoveById(int64_t id);    // removes all effects with this id
    void Remove(EffectType tag);
    void Pause(bool isPause, EffectType tag);    // isPause false: continues them
    // The first effect with this row and tag, or null.
    BaseEffect* CreateEffectByPath(int32_t effectId, EffectType tag) const;

    void OnVisible(int64_t value);    // 1: the entity's model is shown, 0: it is hidden
    bool OnMotionBreak(std::string motionName);
    bool OnMotionPlayOver(std::string motionName);
    void OnPlayEffectMotion(int64_t effectId, std::string motionName);

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    void OnInHideChange() override { OnVisible(!inHide()); }
    void OnReleaseObject() override;    // ends the effects that hang on the model

    std::vector<std::shared_ptr<BaseEffect>> mEffectList;    // in the order of creation
    // Ended effects; removed from mEffectList at the end of the Loop.
    std::vector<std::shared_ptr<BaseEffect>> mDestoryList;
    int64_t mUniqueId = INT32_MAX;    // the last id that was given; objects of the server have smaller ids
    bool mIsVisible = true;
    bool mIsOver = false;    // true between UnInit and the next Init: no effects are added

private:
    BaseEffect* GenEffect(const std::string& assetPath, const FlxMap& config, bool useCache, EffectType tag,
                          bool isLoadWait, bool isHeroEffect);
    void RemoveDestoryed();
    template <class F> void ForEach(F&& call);
    template <class F> void StopIf(F&& isMeant);
};

}
