#pragma once
#include "engine/widgets/Shadow.h"

namespace Orvane {

// A shadow on all four sides.
class Outline final : public Shadow {
public:
    void ModifyMesh(VertexHelper& mesh) override;
};

}
