#include "engine/drawing/MeshRenderer.h"

#include "engine/objects/SceneObject.h"

namespace Orvane {

SceneObject* CreatePrimitive(Primitive kind) {
    static auto& white = *new Asset<Material>(Make<Material>(Shader::Find("Orvane/Lit")));
    Asset<Mesh> mesh = kind == Primitive::Cube     ? Mesh::Cube()
                       : kind == Primitive::Quad   ? Mesh::Quad()
                       : kind == Primitive::Sphere ? Mesh::Sphere()
                                                   : Mesh::Plane();
    SceneObject* object = SceneObject::Create(mesh->name);
    auto* renderer = object->AddComponent<MeshRenderer>();
    renderer->set_mesh(mesh);
    renderer->set_sharedMaterial(white);
    return object;
}

}
