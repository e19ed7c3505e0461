/*
 * Supplies a Renderer with its shape from a mesh asset, which is listed as a field after those of
 * the base class.
 */
#pragma once
#include "engine/Renderer.h"

namespace Orvane {

class MeshRenderer : public Renderer {
public:
    Asset<Mesh> mesh;
    const Mesh* Shape() const override { return mesh.get(); }

    template <class F> static void Fields(F& field) {
        Renderer::Fields(field);
        field("mesh", &MeshRenderer::mesh);
    }
};

enum class Primitive { Cube, Quad, Sphere, Plane };
SceneObject* CreatePrimitive(Primitive kind);    // named after its kind, white

}
