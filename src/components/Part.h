#pragma once
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Transform.h"

namespace Orvane {

// One part of a player's model (head, body, weapon), prepared to be drawn with the others as one mesh.
struct Part {
    static constexpr const char *HEAD = "head", *BODY = "body", *R_WEAPON = "weaponRight", *L_WEAPON = "weaponLeft",
                                *MOUNT = "mount";

    std::vector<Mesh::Part> combines;          // its sub-meshes
    std::vector<Asset<Material>> materials;    // one for each of them
    // Bones of the model in the order of the mesh's bind poses; null: the model has no such bone.
    std::vector<Ref<Transform>> bones;
};

}
