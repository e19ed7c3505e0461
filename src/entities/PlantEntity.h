#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// A row of "plant", which plays its idle motion.
class PlantEntity : public BaseEntity {
public:
    void Init() override;

protected:
    void GenEntityConfig() override;
};

}
