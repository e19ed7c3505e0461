#pragma once
#include "components/GPUSkinningAnimation.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Component.h"

namespace Orvane {

// Marks a model whose instances are drawn together by SkinManager, with baked motions. The model has no renderers of
// its own.
class SkinComponent : public Component {
public:
    Asset<GPUSkinningAnimation> anim;
    Asset<Mesh> mesh;
    Asset<Material> material;

    template <class F> static void Fields(F& field) {
        field("anim", &SkinComponent::anim);
        field("mesh", &SkinComponent::mesh);
        field("material", &SkinComponent::material);
    }
};

}
