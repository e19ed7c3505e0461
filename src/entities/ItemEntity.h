#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// Base of things that can be picked up. They are always shown, slide and fly but don't walk, and are no obstacles.
class ItemEntity : public BaseEntity {
public:
    bool SetPosition(const Vector3& pos) override;
    void UpdateVisible(bool visible, bool isForce) override;
    void SetChildModelActive(bool active);    // shows or hides all objects below its model

protected:
    void OnGameObjectChanged(ValueList args) override;
};

}
