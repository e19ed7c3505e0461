#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// A plant of the scene, a row of "plant". It plays its idle motion.
class PlantEntity : public BaseEntity {
public:
    void Init() override;

protected:
    void GenEntityConfig() override;
};

}
