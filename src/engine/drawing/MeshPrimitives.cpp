#include <cmath>

#include "base/Make.h"
#include "engine/drawing/Mesh.h"

namespace Orvane {

namespace {
    struct Shape {
        std::vector<Vector3> vertices, normals;
        std::vector<Vector2> uvs;
        std::vector<uint32_t> indices;

        // A square around `center`, seen against `normal`; u runs along `right`.
        void AddSquare(const Vector3& center, const Vector3& normal, const Vector3& right, const Vector3& up) {
            auto first = uint32_t(vertices.size());
            for (int i = 0; i < 4; ++i) {
                float u = i == 1 || i == 2 ? 1 : 0, v = i < 2 ? 0 : 1;
                vertices.push_back(center + right * (u - 0.5f) + up * (v - 0.5f));
                normals.push_back(normal);
                uvs.push_back({u, v});
            }
            for (uint32_t i : {0u, 3u, 2u, 0u, 2u, 1u}) indices.push_back(first + i);
        }

        Asset<Mesh>& Finish(const char* name) const {
            auto mesh = Make<Mesh>();
            mesh->name = name;
            mesh->set_vertices(vertices);
            mesh->set_normals(normals);
            mesh->set_uv(uvs);
            mesh->set_indices(indices);
            return *new Asset<Mesh>(mesh);
        }
    };
}

Asset<Mesh> Mesh::Quad() {
    static auto& mesh = []() -> Asset<Mesh>& {
        Shape shape;
        shape.AddSquare({}, -FORWARD, RIGHT, UP);
        return shape.Finish("Quad");
    }();
    return mesh;
}

Asset<Mesh> Mesh::Plane() {
    static auto& mesh = []() -> Asset<Mesh>& {
        Shape shape;
        shape.AddSquare({}, UP, RIGHT * 10.0f, FORWARD * 10.0f);
        return shape.Finish("Plane");
    }();
    return mesh;
}

Asset<Mesh> Mesh::Cube() {
    static auto& mesh = []() -> Asset<Mesh>& {
        Shape shape;
        for (const Vector3& normal : {-FORWARD, FORWARD, -RIGHT, RIGHT, UP, -UP}) {
            Vector3 up = normal.y == 0 ? UP : FORWARD * normal.y;
            shape.AddSquare(normal * 0.5f, normal, glm::cross(up, -normal), up);
        }
        return shape.Finish("Cube");
    }();
    return mesh;
}

Asset<Mesh> Mesh::Sphere() {
    static auto& mesh = []() -> Asset<Mesh>& {
        constexpr uint32_t ROWS = 16, COLUMNS = 24;
        Shape shape;
        for (uint32_t row = 0; row <= ROWS; ++row) {
            for (uint32_t column = 0; column <= COLUMNS; ++column) {
                float u = float(column) / COLUMNS, v = float(row) / ROWS;
                float around = u * 360 / DEGREES, height = (v - 0.5f) * 180 / DEGREES;
                Vector3 normal(std::cos(height) * std::cos(around), std::sin(height),
                               std::cos(height) * std::sin(around));
                shape.vertices.push_back(normal * 0.5f);
                shape.normals.push_back(normal);
                shape.uvs.push_back({u, v});
                if (row == ROWS || column == COLUMNS) continue;
                uint32_t a = row * (COLUMNS + 1) + column, b = a + COLUMNS + 1;
                for (uint32_t i : {a, b, b + 1, a, b + 1, a + 1}) shape.indices.push_back(i);
            }
        }
        return shape.Finish("Sphere");
    }();
    return mesh;
}

}
