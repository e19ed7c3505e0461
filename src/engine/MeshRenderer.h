#pragma once
#include "engine/Renderer.h"

namespace Orvane {

class MeshRenderer : public Renderer {
public:
    Asset<Mesh> mesh;
    const Mesh* Shape() const override { return mesh.get(); }
};

enum class Primitive { Cube, Quad, Sphere, Plane };
SceneObject* CreatePrimitive(Primitive kind);            // named after its kind, white

}
