#pragma once
#include "entities/ItemEntity.h"

namespace Orvane {

// Goods on the ground, a row of "goods_type": they slide to where they lie, and look at the camera.
class DropEntity : public ItemEntity {
public:
    void Init() override;

protected:
    void GenEntityConfig() override;
    void OnGameObjectChanged(ValueList args) override;
};

}
