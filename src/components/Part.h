#pragma once
#include <vector>

#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Transform.h"

namespace Orvane {

// One piece of an avatar, ready to be drawn with the others as one mesh.
struct Part {
    static constexpr const char *HEAD = "head", *BODY = "body", *R_WEAPON = "weaponRight", *L_WEAPON = "weaponLeft",
                                *MOUNT = "mount";

    std::vector<Mesh::Part> combines;          // its sub-meshes
    std::vector<Asset<Material>> materials;    // one for each of them
    std::vector<Ref<Transform>> bones;         // those of the avatar, in the order of the bind poses; null: it has none
};

}
