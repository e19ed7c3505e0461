#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// A thing of the scene, a row of "doodad": a crate, a gate, a wall that nobody walks through.
class DoodadEntity : public BaseEntity {
public:
    void Init() override;
    void UpdateShadow() override {}    // it has no shadow

protected:
    void GenEntityConfig() override;
    void OnGameObjectChanged(ValueList args) override;
};

}
