#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// What somebody can pick up. It is always shown, it slides and flies but never walks, and stands in nobody's way.
class ItemEntity : public BaseEntity {
public:
    bool SetPosition(const Vector3& pos) override;
    void UpdateVisible(bool visible, bool isForce) override;
    void SetChildModelActive(bool active);    // shows or hides all that its model consists of

protected:
    void OnGameObjectChanged(ValueList args) override;
};

}
