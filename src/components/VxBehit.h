#pragma once
#include "base/Vector.h"
#include "components/VxComponent.h"

namespace Orvane {

class CapsuleCollider;
inline namespace Config {
    struct HitBoxStruct;
}

// The capsule in which an entity can be hit, and the effects that a hit shows.
class VxBehit : public VxComponent {
public:
    VxBehit();

    virtual bool enabled() const;
    virtual Bounds bound() const;    // the capsule's box in world space; empty without a capsule
    // Posts the effects that a hit by `hitId` shows; null: none.
    virtual void HandleEffects(int64_t hitId, const HitBoxStruct* hitBoxData);
    virtual void SetBehitColor(const Color& color) { mBehitColor = color; }    // colour of the flash

    void UnInit() override { mBehitCollider = {}; }

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override { mBehitCollider = {}; }

private:
    Color mBehitColor{1, 0, 0, 1};
    Ref<CapsuleCollider> mBehitCollider;
};

}
