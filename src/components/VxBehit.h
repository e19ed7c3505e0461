#pragma once
#include "base/Vector.h"
#include "components/VxComponent.h"

namespace Orvane {

class CapsuleCollider;
inline namespace Config {
    struct HitBoxStruct;
}

// The capsule in which an entity can be hit, and what is seen of a hit.
class VxBehit : public VxComponent {
public:
    VxBehit();

    virtual bool enabled() const;
    virtual Bounds bound() const;    // of the capsule, in the world; empty without one
    // Asks the entity for the effects of a hit by `hitId`; null: there are none.
    virtual void HandleEffects(int64_t hitId, const HitBoxStruct* hitBoxData);
    virtual void SetBehitColor(const Color& color) { mBehitColor = color; }    // of the flash

    void UnInit() override { mBehitCollider = {}; }

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override { mBehitCollider = {}; }

private:
    Color mBehitColor{1, 0, 0, 1};
    Ref<CapsuleCollider> mBehitCollider;
};

}
