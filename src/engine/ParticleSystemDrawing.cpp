#include <algorithm>
#include <cmath>

#include "engine/Camera.h"
#include "engine/ParticleSystem.h"
#include "engine/Transform.h"

namespace Orvane {

Bounds ParticleSystem::bounds() const {
    if (mRun.particles.empty()) return {transform().position(), {}};
    float reach = mRun.largest * mRun.tables.largest * std::max(stretch, 1.0f);
    if (look == Solid && mesh) reach *= glm::length(mesh->bounds().center) + glm::length(mesh->bounds().extents);
    Bounds bounds{mRun.bounds.center, mRun.bounds.extents + reach};
    return isWorld ? bounds : bounds.Transformed(transform().localToWorld());
}

size_t ParticleSystem::QuadCount() const {
    return mRun.particles.size() * (look != Solid ? 1 : mesh ? mesh->indices().size() / 3 : 0);
}

void ParticleSystem::WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const {
    static auto& parts = *new std::vector<Rect>;    // of the texture
    parts.clear();
    for (auto& sprite : sprites) parts.push_back(sprite ? sprite->uv() : Rect{});
    if (parts.empty()) parts.push_back({0, 0, 1, 1});

    Matrix4 view = camera.worldToCamera(), toWorld = isWorld ? Matrix4(1) : transform().localToWorld();
    float scale = glm::length(Vector3(toWorld[0]));
    Vector3 right(view[0][0], view[1][0], view[2][0]), up(view[0][1], view[1][1], view[2][1]);
    Vector3 eye(glm::inverse(view)[3]);
    if (look == Upright) up = UP;

    StreamVertex* corner = corners.data();
    for (const Particle& particle : mRun.particles) {
        float share = particle.age / particle.lifetime * STEPS;
        auto step = std::min(size_t(share), STEPS - 1);
        float size =
            particle.size * scale * Lerp(mRun.tables.sizes[step], mRun.tables.sizes[step + 1], share - float(step));
        Color32 color = mRun.tables.tints[step];
        Vector3 place = isWorld ? particle.position : TransformPoint(toWorld, particle.position);
        const Rect& part = parts[std::min(size_t(particle.sprite), parts.size() - 1)];
        if (look == Solid) {
            WriteMesh(corner, particle, place, size, color, part);
            continue;
        }
        Vector3 x = right, y = up;
        if (look == Streak) {
            x = Normalized(isWorld ? particle.velocity : TransformVector(toWorld, particle.velocity));
            y = Normalized(glm::cross(eye - place, x));
        } else if (particle.rotation != 0) {
            float c = std::cos(particle.rotation), s = std::sin(particle.rotation);
            x = right * c - up * s;
            y = up * c + right * s;
        }
        x *= size / 2 * (look == Streak ? stretch : 1);
        y *= size / 2 * (look == Streak ? 1 : stretch);
        *corner++ = {place - x - y, color, {part.x, part.y}};
        *corner++ = {place - x + y, color, {part.x, part.yMax()}};
        *corner++ = {place + x + y, color, {part.xMax(), part.yMax()}};
        *corner++ = {place + x - y, color, {part.xMax(), part.y}};
    }
}

// Each triangle as a quad with two equal corners.
void ParticleSystem::WriteMesh(StreamVertex*& corner, const Particle& particle, const Vector3& place, float size,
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
