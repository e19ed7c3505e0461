#pragma once
#include "engine/Asset.h"

namespace Orvane {

// What a .nav file holds: a mesh to walk on, and the triangles of the ground below it. The packer makes it for each scene
// that names one which isn't among the sources.
class NavMeshData : public Resource {};

}
