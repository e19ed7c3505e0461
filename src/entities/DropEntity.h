#pragma once
#include "entities/ItemEntity.h"

namespace Orvane {

// Goods on the ground, a row of "goods_type". They slide to their place and always face the camera.
class DropEntity : public ItemEntity {
public:
    void Init() override;

protected:
    void GenEntityConfig() override;
    void OnGameObjectChanged(ValueList args) override;
};

}
