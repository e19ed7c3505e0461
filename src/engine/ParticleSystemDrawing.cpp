#include <algorithm>
#include <cmath>

#include "engine/Camera.h"
#include "engine/ParticleSystem.h"
#include "engine/Transform.h"

namespace Orvane {

Bounds ParticleSystem::bounds() const {
    float size = mRun.largest * mRun.tables.largest * std::max(stretch, 1.0f);
    if (look == Solid && mesh) size *= glm::length(mesh->bounds().center) + glm::length(mesh->bounds().extents);
    Bounds bounds{{}, Vector3(mRun.farthest + size)};
    return isWorld ? Bounds{transform().position(), bounds.extents} : bounds.Transformed(transform().localToWorld());
}

size_t ParticleSystem::QuadCount() const {
    return mRun.particles.size() * (look != Solid ? 1 : mesh ? mesh->indices().size() / 3 : 0);
}

void ParticleSystem::WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const {
    static auto& parts = *new std::vector<Rect>;    // of the texture
    parts.clear();
    for (auto& sprite : sprites) parts.push_back(sprite ? sprite->uv() : Rect{});
    if (parts.empty()) parts.push_back({0, 0, 1, 1});

    // Copies, since what is written below could be any of it as far as the compiler knows.
    const Matrix4 view = camera.worldToCamera(), toWorld = isWorld ? Matrix4(1) : transform().localToWorld();
    const float scale = glm::length(Vector3(toWorld[0])), ratio = stretch;
    const std::span<const Particle> particles = mRun.particles;
    const float* const sizes = mRun.tables.sizes.data();
    const Color32* const tints = mRun.tables.tints.data();
    const Rect* const part0 = parts.data();
    const auto lastPart = uint32_t(parts.size() - 1);

    StreamVertex *corner = corners.data(), *const end = corner + corners.size();
    auto writeAll = [&](size_t each, auto&& write) {    // a loop of its own for each look
        for (const Particle& particle : particles) {
            if (each > size_t(end - corner)) break;    // its look was changed since the quads were counted
            float share = particle.age / particle.lifetime * STEPS;
            int step = std::min(int(share), int(STEPS) - 1);
            float size = particle.size * scale * Lerp(sizes[step], sizes[step + 1], share - float(step));
            write(particle, TransformPoint(toWorld, particle.position), size, tints[step],
                  part0[std::min(particle.sprite, lastPart)]);
            corner += each;
        }
    };
    // Half the sides of the quad lead from its middle.
    auto writeQuad = [&](const Vector3& middle, const Vector3& x, const Vector3& y, Color32 color, const Rect& part) {
        const Vector3 low = middle - y, high = middle + y;
        const float right = part.xMax(), top = part.yMax();
        corner[0] = {low - x, color, {part.x, part.y}};
        corner[1] = {high - x, color, {part.x, top}};
        corner[2] = {high + x, color, {right, top}};
        corner[3] = {low + x, color, {right, part.y}};
    };

    if (look == Solid) {
        if (mesh)
            writeAll(mesh->indices().size() / 3 * 4,
                     [&](const Particle& particle, const Vector3& place, float size, Color32 color, const Rect& part) {
                         WriteMesh(corner, particle, place, size, color, part);
                     });
    } else if (look == Streak) {
        const Vector3 eye(glm::inverse(view)[3]);
        writeAll(4, [&](const Particle& particle, const Vector3& place, float size, Color32 color, const Rect& part) {
            Vector3 way = Normalized(TransformVector(toWorld, particle.velocity));
            Vector3 side = Normalized(glm::cross(eye - place, way));
            writeQuad(place, way * (size * ratio / 2), side * (size / 2), color, part);
        });
    } else {
        const Vector3 right = Vector3(view[0][0], view[1][0], view[2][0]) * 0.5f;
        const Vector3 up = (look == Upright ? UP : Vector3(view[0][1], view[1][1], view[2][1])) * 0.5f;
        writeAll(4, [&](const Particle& particle, const Vector3& place, float size, Color32 color, const Rect& part) {
            if (particle.rotation == 0) return writeQuad(place, right * size, up * (size * ratio), color, part);
            float c = std::cos(particle.rotation) * size, s = std::sin(particle.rotation) * size;
            writeQuad(place, right * c - up * s, (up * c + right * s) * ratio, color, part);
        });
    }
    std::fill(corner, end, StreamVertex());
}

// Each triangle as a quad with two equal corners.
void ParticleSystem::WriteMesh(StreamVertex* corner, const Particle& particle, const Vector3& place, float size,
                               Color32 color, const Rect& part) const {
    Quaternion turn = transform().rotation() * AngleAxis(particle.rotation * DEGREES, UP);
    auto& vertices = mesh->vertices();
    auto& uvs = mesh->uv();
    auto indices = mesh->indices();
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
        for (size_t k : {i, i + 1, i + 2, i + 2}) {
            uint32_t index = indices[k];
            Vector3 vertex = index < vertices.size() ? vertices[index] : Vector3();
            Vector2 uv = index < uvs.size() ? uvs[index] : Vector2();
            *corner++ = {
                place + turn * (vertex * size), color, {part.x + part.width * uv.x, part.y + part.height * uv.y}};
        }
}

}
