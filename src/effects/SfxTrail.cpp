#include "effects/SfxTrail.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    // Number of last segments between which the curve is calculated again with each new one.
    constexpr size_t FITTED = 4;

    // Interpolates between evenly spaced values; `age` is from 0 to 1.
    template <class T, class Mix> T At(const std::vector<T>& values, float age, Mix&& mix) {
        float place = age * float(values.size() - 1);
        float lower = std::floor(place);
        float upper = std::max(std::min(std::ceil(place), float(values.size() - 1)), 1.0f);
        float part = lower == upper ? 0 : std::clamp((place - lower) / (upper - lower), 0.0f, 1.0f);
        auto pick = [&](float index) { return values[size_t(std::clamp(index, 0.0f, float(values.size() - 1)))]; };
        return mix(pick(lower), pick(upper), part);
    }

    Color Mix(const Color& a, const Color& b, float t) {
        return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
    }
}

void SfxTrail::OnEnable() {
    mLastPos = transform().position();
    mTrailGO = SceneObject::Create("Trail");
    mTrialMesh = Make<Mesh>();
    mTrialMesh->name = object().name + "TrailMesh";
    mTrialMesh->MarkDynamic();
    auto* renderer = mTrailGO->AddComponent<MeshRenderer>();
    renderer->set_mesh(mTrialMesh);
    renderer->set_sharedMaterial(material);
    if (mWholeTime == 0) return;
    if (emitTime < 0) emit = true;
    emitTime = std::exchange(mWholeTime, 0.0f);
}

void SfxTrail::OnStart() { mLastPos = transform().position(); }

void SfxTrail::OnDisable() {
    Destroy(mTrailGO.get());
    mTrailGO = nullptr;
    mPoints.clear();
    mSmoothPoints.clear();
}

void SfxTrail::OnUpdate() {
    if (emit && emitTime != 0) {
        if (mWholeTime == 0) mWholeTime = emitTime;
        emitTime -= Time::delta();
        if (emitTime == 0) emitTime = -1;
        if (emitTime < 0) emit = false;
    }
    if (!emit && mPoints.empty() && autoDestruct) {
        Destroy(mTrailGO.get());
        Destroy(&object());
    }
    if (!Camera::main()) return;
    auto* shape = object().GetComponent<Renderer>();
    bool isHidden = shape && !shape->enabled();    // the renderer is switched off while the owner is hidden
    if (emit && !isHidden && lifeTime > 0 && baseGO && tipGO) Follow();
    RemoveOldPoints(mPoints);
    RemoveOldPoints(mSmoothPoints);
    const auto& shown = subdivisions >= 1 ? mSmoothPoints : mPoints;
    if (mPoints.empty() || shown.empty()) {
        if (mTrialMesh->vertexCount() > 0) mTrialMesh->Clear();
    } else if (shown.size() >= 2) BuildMesh(shown);
}

void SfxTrail::Follow() {
    float way = SqrLength(mLastPos - transform().position());
    bool hasMoved = way > minVertexDistance * minVertexDistance;
    if (hasMoved && (mPoints.size() < 3 || IsBent() || way > maxVertexDistance * maxVertexDistance)) Record();
    else Drag();
}

bool SfxTrail::IsBent() const {
    const Point* last = &mPoints.back();
    Vector3 before = last[-1].tipPosition - last[-2].tipPosition, now = last->tipPosition - last[-1].tipPosition;
    float lengths = std::sqrt(SqrLength(before) * SqrLength(now));
    if (lengths < 1e-15f) return false;
    return std::acos(std::clamp(glm::dot(before, now) / lengths, -1.0f, 1.0f)) * DEGREES > maxAngle;
}

void SfxTrail::Record() {
    Point point{Time::now(), baseGO->position(), tipGO->position(), ++mRecorded};
    mPoints.push_back(point);
    mLastPos = transform().position();
    if (subdivisions < 1) return;
    mSmoothPoints.insert(mSmoothPoints.end(), mPoints.size() == 1 ? 1 : size_t(subdivisions) + 1, point);
    if (mPoints.size() >= FITTED) Smooth();
}

// Calculates the curve between the last recorded segments again, since its shape depends on the new one.
void SfxTrail::Smooth() {
    const Point* recorded = &mPoints[mPoints.size() - FITTED];
    std::array<Vector3, FITTED> bases, tips;
    for (size_t i = 0; i < FITTED; ++i) {
        bases[i] = recorded[i].basePosition;
        tips[i] = recorded[i].tipPosition;
    }
    size_t count = 1 + (FITTED - 1) * (size_t(subdivisions) + 1);
    auto fit = [&](const std::array<Vector3, FITTED>& nodes, Vector3 Point::*position) {
        size_t k = 0;
        NewCatmullRom(nodes, subdivisions, false, [&](const Vector3& place) {
            if (mSmoothPoints.size() + k >= count) mSmoothPoints[mSmoothPoints.size() + k - count].*position = place;
            ++k;
            return true;
        });
    };
    fit(bases, &Point::basePosition);
    fit(tips, &Point::tipPosition);
    double first = recorded[0].timeCreated, last = recorded[FITTED - 1].timeCreated;
    for (size_t k = mSmoothPoints.size() < count ? count - mSmoothPoints.size() : 0; k < count; ++k) {
        Point& point = mSmoothPoints[mSmoothPoints.size() + k - count];
        point.timeCreated = first + (last - first) * double(k) / double(count);
        point.number = 0;
    }
}

// The newest segment moves with the weapon until the next one is recorded, and so do its copies.
void SfxTrail::Drag() {
    auto move = [this](Point& point) {
        point.basePosition = baseGO->position();
        point.tipPosition = tipGO->position();
    };
    if (!mPoints.empty()) move(mPoints.back());
    if (subdivisions < 1 || mSmoothPoints.empty()) return;
    move(mSmoothPoints.back());
    for (size_t i = mSmoothPoints.size() - 1; i-- > 0 && mSmoothPoints[i].number == mRecorded;) move(mSmoothPoints[i]);
}

void SfxTrail::RemoveOldPoints(std::vector<Point>& pointList) const {
    std::erase_if(pointList, [this](const Point& point) { return Time::now() - point.timeCreated > lifeTime; });
}

Vector3 SfxTrail::CatmullRom(const Vector3& previous, const Vector3& start, const Vector3& end, const Vector3& next,
                             float elapsedTime, float duration) {
    float u = elapsedTime / duration, u2 = u * u, u3 = u2 * u;
    return previous * (-0.5f * u3 + u2 - 0.5f * u) + start * (1.5f * u3 - 2.5f * u2 + 1) +
           end * (-1.5f * u3 + 2 * u2 + 0.5f * u) + next * (0.5f * u3 - 0.5f * u2);
}

void SfxTrail::BuildMesh(const std::vector<Point>& points) {
    size_t count = points.size();
    mVertices.resize(count * 2);
    mColors.resize(count * 2);
    mUvs.resize(count * 2);
    for (size_t i = 0; i < count; ++i) {
        const Point& point = points[i];
        float age = float((Time::now() - point.timeCreated) / lifeTime);
        float fading = age < 0 ? 1 : 1 - std::min(age, 1.0f);
        Color color = colors.empty() ? Color{fading, fading, fading, fading} : At(colors, age, Mix);
        float half = sizes.empty() ? 0 : At(sizes, age, [](float a, float b, float t) { return Lerp(a, b, t); }) / 2;
        Vector3 beyond = (point.tipPosition - point.basePosition) * half;
        mVertices[2 * i] = point.basePosition - beyond;
        mVertices[2 * i + 1] = point.tipPosition + beyond;
        mColors[2 * i] = mColors[2 * i + 1] = color;
        float u = float(i) / float(count);
        mUvs[2 * i] = {u, 0};
        mUvs[2 * i + 1] = {u, 1};
    }
    size_t indices = 6 * (count - 1);
    for (size_t i = mIndices.size() / 6 + 1; i < count; ++i) {
        uint32_t corner = uint32_t(2 * i);
        mIndices.insert(mIndices.end(), {corner - 2, corner - 1, corner, corner + 1, corner, corner - 1});
    }
    mTrialMesh->set_vertices(mVertices);
    mTrialMesh->set_colors(mColors);
    mTrialMesh->set_uv(mUvs);
    if (mTrialMesh->indices().size() != indices) mTrialMesh->set_indices(std::span(mIndices).first(indices));
}

}
