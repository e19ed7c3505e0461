#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "base/Numbers.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/Transform.h"

namespace Orvane {

namespace {
    constexpr int TURNS = 1024;    // steps of a whole turn
    constexpr float TURN = 2 * std::numbers::pi_v<float> / TURNS;
    const std::array<Vector2, TURNS> DIRECTIONS = [] {
        std::array<Vector2, TURNS> directions;
        for (int i = 0; i < TURNS; ++i) directions[size_t(i)] = {std::cos(TURN * float(i)), std::sin(TURN * float(i))};
        return directions;
    }();

    // Cosine and sine of an angle in radians; the library's would take longer than all else that a particle needs.
    Vector2 DirectionOf(float angle) {
        const int step = Truncate<int>(angle * (1 / TURN));
        const Vector2& near = DIRECTIONS[size_t(step & (TURNS - 1))];
        return near + Vector2(-near.y, near.x) * (angle - float(step) * TURN);
    }

    // Zero for a way without length.
    Vector3 WithLength(const Vector3& way, float length) {
        return way * (length / std::sqrt(std::max(glm::dot(way, way), 1e-10f)));
    }
}

Bounds ParticleSystem::bounds() const {
    float size = mRun.largest * mRun.table.largest * std::max(stretch, 1.0f);
    if (look == Solid && mesh) size *= glm::length(mesh->bounds().center) + glm::length(mesh->bounds().extents);
    Bounds bounds{{}, mRun.reach + size};
    return isWorld ? Bounds{transform().position(), bounds.extents} : bounds.Transformed(transform().localToWorld());
}

size_t ParticleSystem::QuadCount() const {
    return particleCount() * (look != Solid ? 1 : mesh ? mesh->indices().size() / 3 : 0);
}

void ParticleSystem::WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const {
    static auto& parts = *new std::vector<Part>;
    parts.clear();
    auto addPart = [](const Rect& uv) {
        parts.push_back({{{uv.x, uv.y}, {uv.x, uv.yMax()}, {uv.xMax(), uv.yMax()}, {uv.xMax(), uv.y}}});
    };
    for (auto& sprite : sprites) addPart(sprite ? sprite->uv() : Rect{});
    if (parts.empty()) addPart({0, 0, 1, 1});

    // Local copies: otherwise the compiler reads all of it again after each write to the quads.
    const Matrix4 view = camera.worldToCamera(), toWorld = isWorld ? Matrix4(1) : transform().localToWorld();
    const float scale = glm::length(Vector3(toWorld[0])), ratio = stretch;
    const std::span<const Particle> particles = mRun.particles;
    const Table::Step* const steps = mRun.table.steps.data();
    const Part* const part0 = parts.data();
    const auto lastPart = uint32_t(parts.size() - 1);

    StreamVertex *corner = corners.data(), *const end = corner + corners.size();
    auto writeAll = [&](size_t each, auto&& write) {    // a loop of its own for each look
        for (const Particle& particle : particles) {
            if (particle.IsDead()) continue;
            if (each > size_t(end - corner)) break;    // its look was changed since the quads were counted
            const Table::Step& step = steps[int(particle.age * STEPS)];
            const float size = particle.size * scale * (step.size + step.growth * particle.age);
            write(particle, TransformPoint(toWorld, particle.position), size, step.tint,
                  part0[std::min(particle.sprite, lastPart)]);
            corner += each;
        }
    };
    // `right` and `left` lead from its middle to its upper corners.
    auto writeQuad = [&](const Vector3& middle, const Vector3& right, const Vector3& left, Color32 color,
                         const Part& part) {
        corner[0] = {middle - right, color, part[0]};
        corner[1] = {middle + left, color, part[1]};
        corner[2] = {middle + right, color, part[2]};
        corner[3] = {middle - left, color, part[3]};
    };

    if (look == Solid) {
        if (mesh)
            writeAll(mesh->indices().size() / 3 * 4,
                     [&](const Particle& particle, const Vector3& place, float size, Color32 color, const Part& part) {
                         WriteMesh(corner, particle, place, size, color, part);
                     });
    } else if (look == Streak) {
        const Vector3 eye(glm::inverse(view)[3]);
        writeAll(4, [&](const Particle& particle, const Vector3& place, float size, Color32 color, const Part& part) {
            const Vector3 way = TransformVector(toWorld, particle.velocity);
            const Vector3 along = WithLength(way, size * ratio / 2);
            const Vector3 across = WithLength(glm::cross(eye - place, way), size / 2);
            writeQuad(place, across + along, across - along, color, part);
        });
    } else {
        const Vector3 x = Vector3(view[0][0], view[1][0], view[2][0]) * 0.5f;
        const Vector3 y = (look == Upright ? UP : Vector3(view[0][1], view[1][1], view[2][1])) * 0.5f;
        const Vector3 right = y * ratio + x, left = y * ratio - x;
        writeAll(4, [&](const Particle& particle, const Vector3& place, float size, Color32 color, const Part& part) {
            if (particle.rotation == 0) return writeQuad(place, right * size, left * size, color, part);
            const Vector2 turn = DirectionOf(particle.rotation) * size, stretched = turn * ratio;
            writeQuad(place, x * (stretched.y + turn.x) + y * (stretched.x - turn.y),
                      x * (stretched.y - turn.x) + y * (stretched.x + turn.y), color, part);
        });
    }
    std::fill(corner, end, StreamVertex());
}

// Each triangle as a quad with two equal corners.
void ParticleSystem::WriteMesh(StreamVertex* corner, const Particle& particle, const Vector3& place, float size,
                               Color32 color, const Part& part) const {
    Quaternion turn = transform().rotation() * AngleAxis(particle.rotation * DEGREES, UP);
    auto& vertices = mesh->vertices();
    auto& uvs = mesh->uv();
    auto indices = mesh->indices();
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
        for (size_t k : {i, i + 1, i + 2, i + 2}) {
            uint32_t index = indices[k];
            Vector3 vertex = index < vertices.size() ? vertices[index] : Vector3();
            Vector2 uv = index < uvs.size() ? uvs[index] : Vector2();
            *corner++ = {place + turn * (vertex * size), color, part[0] + (part[2] - part[0]) * uv};
        }
}

}
