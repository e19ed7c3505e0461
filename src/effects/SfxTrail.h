#pragma once
#include <span>
#include <vector>

#include "base/Fields.h"
#include "engine/Behaviour.h"
#include "engine/Material.h"
#include "engine/Mesh.h"

namespace Orvane {

// The ribbon that a weapon leaves behind: it spans from `baseGO` to `tipGO` and stays where it was drawn.
class SfxTrail : public Behaviour {
public:
    bool emit = true;
    float emitTime = 0;    // seconds that it still emits; 0: without limit
    Asset<Material> material;
    float lifeTime = 1;                // seconds until a segment is gone; 0: there is no trail
    std::vector<Color> colors;         // from birth to death, evenly spaced; none: white that fades
    std::vector<float> sizes;          // the same way; 0 spans from base to tip, 1 half as far beyond each
    float minVertexDistance = 0.1f;    // a shorter way records nothing
    float maxVertexDistance = 10;      // a longer way always does
    float maxAngle = 3;                // degrees; so does a stronger bend
    bool autoDestruct = false;         // the object goes once it has ended and faded
    int32_t subdivisions = 4;          // smooth steps between two segments; 0: none
    Ref<Transform> baseGO, tipGO;

    struct Point {
        double timeCreated = 0;    // of the game
        Vector3 basePosition, tipPosition;
        uint32_t number = 0;    // of the recorded segment that it repeats; 0: none
    };

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

    void RemoveOldPoints(std::vector<Point>& pointList) const;

    // A smooth way through all nodes, with so many points between two of them: calls take(point) for each until it returns
    // false. In a loop it goes round for ever.
    template <class F> static void NewCatmullRom(std::span<const Vector3> nodes, int32_t slices, bool loop, F&& take) {
        if (nodes.size() < 2 || !take(nodes[0])) return;
        size_t last = nodes.size() - 1;
        for (size_t current = 0; loop || current < last; ++current) {
            if (current > last) current = 0;
            size_t previous = current == 0 ? (loop ? last : 0) : current - 1;
            size_t end = current == last ? (loop ? 0 : last) : current + 1;
            size_t next = end == last ? (loop ? 0 : last) : end + 1;
            for (int32_t step = 1; step <= slices + 1; ++step)
                if (!take(CatmullRom(nodes[previous], nodes[current], nodes[end], nodes[next], float(step),
                                     float(slices + 1))))
                    return;
        }
    }
    static Vector3 CatmullRom(const Vector3& previous, const Vector3& start, const Vector3& end, const Vector3& next,
                              float elapsedTime, float duration);

    const std::vector<Point>& points() const { return mPoints; }    // the oldest first
    const std::vector<Point>& smoothPoints() const { return mSmoothPoints; }
    const Asset<Mesh>& mesh() const { return mTrialMesh; }

    template <class F> static void Fields(F& field){FIELDS_OF(SfxTrail, emit, emitTime, material, lifeTime, colors,
                                                              sizes, minVertexDistance, maxVertexDistance, maxAngle,
                                                              autoDestruct, subdivisions, baseGO, tipGO)}

    SfxTrail() = default;
    SfxTrail(const SfxTrail& other);

private:
    void Follow();
    void Record();
    void Smooth();
    void Drag();
    bool IsBent() const;
    void BuildMesh(const std::vector<Point>& points);

    std::vector<Point> mPoints, mSmoothPoints;
    uint32_t mRecorded = 0;    // segments in all
    Ref<SceneObject> mTrailGO;
    Asset<Mesh> mTrialMesh;
    Vector3 mLastPos;    // of this object when the last segment was recorded

    // Kept, so that no frame takes memory.
    std::vector<Vector3> mVertices;
    std::vector<Color> mColors;
    std::vector<Vector2> mUvs;
    std::vector<uint32_t> mIndices;
};

}
