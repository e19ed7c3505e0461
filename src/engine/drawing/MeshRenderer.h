#pragma once
#include "engine/drawing/Renderer.h"

namespace Orvane {

class MeshRenderer : public Renderer {
public:
    const Asset<Mesh>& mesh() const { return mMesh; }
    void set_mesh(const Asset<Mesh>& mesh) {
        mMesh = mesh;
        Changed();
    }
    const Mesh* Shape() const override { return mMesh.get(); }

    template <class F> static void Fields(F& field) {
        Renderer::Fields(field);
        field("mesh", &MeshRenderer::mesh, &MeshRenderer::set_mesh);
    }

private:
    Asset<Mesh> mMesh;
};

enum class Primitive { Cube, Quad, Sphere, Plane };
SceneObject* CreatePrimitive(Primitive kind);    // named after its kind, white

}
