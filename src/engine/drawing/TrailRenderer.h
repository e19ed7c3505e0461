#pragma once
#include "engine/drawing/Renderer.h"

namespace Orvane {

// A band behind a moving object, turned to the camera; u runs from its newest end to its oldest.
class TrailRenderer : public Renderer {
public:
    float time = 5;    // seconds until a piece of it is gone
    float minVertexDistance = 0.1f;
    float startWidth = 1, endWidth = 1;
    Color startColor, endColor;

    // Off: the band fades. On again: a new one begins where the object is then.
    bool emitting() const { return mIsEmitting; }
    void set_emitting(bool emitting) {
        mIsEmitting = emitting;
        mHasPaused |= !emitting;
    }

    void Clear() {
        mPoints.clear();
        Changed();
    }
    bool OnBeforeDrawing() override;
    const Mesh* Shape() const override { return nullptr; }
    Bounds bounds() const override;
    size_t QuadCount() const override { return mPoints.empty() ? 0 : mPoints.size() - 1; }
    void WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const override;

    template <class F> static void Fields(F& field) {
        Renderer::Fields(field);
        field("time", &TrailRenderer::time);
        field("minVertexDistance", &TrailRenderer::minVertexDistance);
        field("startWidth", &TrailRenderer::startWidth);
        field("endWidth", &TrailRenderer::endWidth);
        field("startColor", &TrailRenderer::startColor);
        field("endColor", &TrailRenderer::endColor);
        field("emitting", &TrailRenderer::emitting, &TrailRenderer::set_emitting);
    }

protected:
    void OnActiveChanged() override;    // begins anew each time: it may come back somewhere else

private:
    struct Point {
        Vector3 place;
        double since;
        bool isFirst;    // after a pause: nothing leads to it
    };
    bool mIsEmitting = true;
    bool mHasPaused = false;                 // the trail was switched off since the newest point
    Uncopied<std::vector<Point>> mPoints;    // the oldest first
};

}
