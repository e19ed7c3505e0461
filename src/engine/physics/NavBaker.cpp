#include "engine/physics/NavBaker.h"

#include <cmath>

#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"

namespace Orvane {

namespace {
    void Add(NavTriangles& to, const std::vector<Vector3>& vertices, std::span<const uint32_t> indices,
             const Matrix4& place) {
        auto first = uint32_t(to.vertices.size());
        bool isMirrored = glm::determinant(glm::mat3(place)) < 0;
        for (auto& vertex : vertices) to.vertices.push_back(TransformPoint(place, vertex));
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
            for (size_t corner : {size_t(0), size_t(isMirrored ? 2 : 1), size_t(isMirrored ? 1 : 2)})
                to.indices.push_back(first + indices[i + corner]);
    }

    void Add(NavTriangles& to, const Mesh* mesh, const Matrix4& place) {
        if (!mesh) return;
        for (size_t i = 0; i < mesh->subMeshCount(); ++i)
            if (mesh->topology(i) == Mesh::TRIANGLES) Add(to, mesh->vertices(), mesh->indices(i), place);
    }

    // An upright column with eight sides.
    void AddColumn(NavTriangles& to, float radius, float height, const Matrix4& place) {
        constexpr uint32_t SIDES = 8;
        std::vector<Vector3> vertices{{0, -height / 2, 0}, {0, height / 2, 0}};
        std::vector<uint32_t> indices;
        for (uint32_t i = 0; i < SIDES; ++i) {
            float angle = 6.2831853f * float(i) / SIDES, x = radius * std::cos(angle), z = radius * std::sin(angle);
            vertices.insert(vertices.end(), {{x, -height / 2, z}, {x, height / 2, z}});
            uint32_t low = 2 + 2 * i, next = 2 + 2 * ((i + 1) % SIDES);
            indices.insert(indices.end(),
                           {0, low, next, 1, next + 1, low + 1, low, low + 1, next, next, low + 1, next + 1});
        }
        Add(to, vertices, indices, place);
    }

    void AddShapes(NavTriangles& to, const SceneObject& object) {
        for (auto* collider : object.GetComponents<Collider>()) {
            if (collider->isTrigger || !collider->enabled()) continue;
            Matrix4 place = object.transform.localToWorld() * Trs(collider->center(), {}, Vector3(1));
            if (auto* box = dynamic_cast<BoxCollider*>(collider))
                Add(to, Mesh::Cube().get(), place * Trs({}, {}, box->size()));
            else if (auto* capsule = dynamic_cast<CapsuleCollider*>(collider))
                AddColumn(to, capsule->radius(), capsule->height(), place);
            else if (auto* shape = dynamic_cast<MeshCollider*>(collider)) Add(to, shape->mesh().get(), place);
        }
    }

    void Collect(NavScenery& scenery, const SceneObject& object) {
        if (!object.activeSelf()) return;
        auto* renderer = object.GetComponent<MeshRenderer>();
        if (object.layer() != Layer("Ground")) {
            if (object.layer() != Layer("Entity") && object.layer() != Layer("Ignore Raycast"))
                AddShapes(scenery.solids, object);
        } else if (renderer && renderer->mesh()) {
            Add(scenery.ground, renderer->mesh().get(), object.transform.localToWorld());
        } else AddShapes(scenery.ground, object);
        for (Transform* child : object.transform.children()) Collect(scenery, child->object());
    }
}

NavScenery SceneryOf(const SceneObject& root) {
    NavScenery scenery;
    Collect(scenery, root);
    return scenery;
}

}
