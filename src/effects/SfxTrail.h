#pragma once
#include <span>
#include <vector>

#include "base/Fields.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// The trail of a weapon: a strip between `baseGO` and `tipGO` that stays where it was drawn and fades.
class SfxTrail : public Behaviour {
public:
    bool emit = true;
    float emitTime = 0;    // seconds until it stops; 0: no limit
    Asset<Material> material;
    float lifeTime = 1;           // seconds until a segment has disappeared; 0: no trail
    std::vector<Color> colors;    // colours during a segment's life, evenly spaced; empty: white that fades
    // Widths during a segment's life, evenly spaced: 0 reaches from base to tip, 1 half that distance further on each
    // side.
    std::vector<float> sizes;
    float minVertexDistance = 0.1f;    // after a shorter movement no segment is recorded
    float maxVertexDistance = 10;      // after a longer movement one is always recorded
    float maxAngle = 3;                // degrees; after a stronger change of direction one is recorded, too
    bool autoDestruct = false;         // the object is destroyed once the trail has disappeared
    int32_t subdivisions = 4;          // steps between two segments of the smoothed trail; 0: it isn't smoothed
    Ref<Transform> baseGO, tipGO;

    struct Point {
        double timeCreated = 0;    // game time in seconds
        Vector3 basePosition, tipPosition;
        uint32_t number = 0;    // number of the recorded segment that it is a copy of; 0: none
    };

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

    void RemoveOldPoints(std::vector<Point>& pointList) const;

    // A smooth curve through all nodes, with `slices` points between two of them. Calls take(point) for each point
    // until it returns false. With `loop` the curve is closed and never ends.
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

    template <class F> static void Fields(F& field) {
        FIELDS_OF(SfxTrail, emit, emitTime, material, lifeTime, colors, sizes, minVertexDistance, maxVertexDistance,
                  maxAngle, autoDestruct, subdivisions, baseGO, tipGO)
    }

private:
    void Follow();
    void Record();
    void Smooth();
    void Drag();
    bool IsBent() const;
    void BuildMesh(const std::vector<Point>& points);

    Uncopied<std::vector<Point>> mPoints, mSmoothPoints;
    uint32_t mRecorded = 0;    // number of recorded segments so far
    Uncopied<Ref<SceneObject>> mTrailGO;
    Uncopied<Asset<Mesh>> mTrialMesh;
    Vector3 mLastPos;    // position of this object when the last segment was recorded
    // What emitTime was before it began to count down, for the next use of the object; 0: it hasn't begun.
    float mWholeTime = 0;

    // Used by BuildMesh; kept for their memory.
    std::vector<Vector3> mVertices;
    std::vector<Color> mColors;
    std::vector<Vector2> mUvs;
    std::vector<uint32_t> mIndices;
};

}
