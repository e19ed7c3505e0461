#pragma once
#include "engine/drawing/GraphicsDevice.h"

namespace Orvane {

// Where and how things are drawn at the moment. Only the drawing side itself uses it.
struct DrawState {
    RenderTarget target;
    RenderTarget home;    // what "no target" means: the screen, or what the current camera draws into
    Rect homeViewport;    // empty: all of it
    ViewState view;

    void SetTarget(const RenderTarget& target);
    void SetMatrices(const Matrix4& worldToCamera, const Matrix4& projection);
    void Apply() const;      // sends all of it to the device, after somebody else has drawn there
    Vector2 size() const;    // of the target, in pixels
};
inline DrawState& drawState = *new DrawState;

// One sub-mesh with all passes of its material, or one.
struct Drawing {
    const Mesh* mesh = nullptr;
    size_t subMesh = 0;
    std::span<const StreamVertex> quads;    // instead of a mesh
    const Material* material = nullptr;
    int pass = -1;
    std::span<const Instance> instances;
    const PropertyBlock* properties = nullptr;
    const Shader* shader = nullptr;    // instead of the material's
    int lightmapIndex = -1;
    bool isSkinned = false;
    bool ignoresDepth = false;

    void Draw() const;
};

}
