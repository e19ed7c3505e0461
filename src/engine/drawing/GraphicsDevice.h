#pragma once
#include <array>
#include <optional>
#include <span>
#include <string>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/StreamVertex.h"
#include "engine/objects/Instance.h"

namespace Orvane {

// Where to draw: into these textures, or on the screen when there is none, or none any more.
struct RenderTarget {
    Ref<RenderTexture> color;
    Ref<RenderTexture> depth;    // the texture with the depth buffer; none: the colour texture has it
    bool operator==(const RenderTarget&) const = default;
};

// What holds for all drawings of a camera. The order is that of the block at the top of BuiltinShaders.cpp.
struct ViewState {
    static constexpr int MAX_LIGHTS = 8;
    Matrix4 view{1}, projection{1}, viewProjection{1};
    Vector4 cameraPosition;    // w: 1 when orthographic
    Vector4 screenSize;        // width, height, 1 / width, 1 / height
    Vector4 clipRange;         // near, far
    Vector4 frameTime;         // game time modulo 7100, its sine and cosine, the frame's length in seconds
    Vector4 ambientLight;
    Vector4 fogColor;
    Vector4 fogRange;                      // start, end
    Vector4 lightPositions[MAX_LIGHTS];    // w = 0: the direction to the light; else the range of a point light
    Vector4 lightColors[MAX_LIGHTS];
    uint32_t lightMasks[MAX_LIGHTS] = {};    // the layers that each of them lights, as bits
    int lightCount = 0;
    int shadowLight = -1;    // which of them throws shadows; -1: none
    int softShadows = 0;     // 1: with soft edges
    int unused = 0;
    Matrix4 worldToShadowMap{1};
};

// One sub-mesh, drawn with one pass of a material at one or many places.
struct DrawCall {
    const Mesh* mesh = nullptr;
    size_t subMesh = 0;
    std::span<const StreamVertex> quads;    // without a mesh: what GraphicsDevice::Stream gave last
    const Material* material = nullptr;
    const Shader* shader = nullptr;    // the material's, or what replaces it
    size_t pass = 0;
    uint64_t keywords = 0;                               // bits of the shader
    std::array<const PropertyBlock*, 5> properties{};    // of several values for one property the first one counts
    std::span<const Instance> instances;
    bool isMirrored = false;      // front faces run counter-clockwise
    bool ignoresDepth = false;    // neither tests nor writes it, whatever the shader says

    const PropertyBlock::Value* Find(int property) const {
        for (const PropertyBlock* block : properties)
            if (block)
                if (auto* value = block->Find(property)) return value;
        return nullptr;
    }
};

// What draws: OpenGL, or its recording twin. Textures, meshes and shaders reach it when they are first used, and after
// each change.
class GraphicsDevice {
public:
    virtual ~GraphicsDevice() = default;
    virtual std::string name() const = 0;

    virtual void SetTarget(const RenderTarget& target) = 0;
    virtual void SetViewport(const Rect& pixels) = 0;
    virtual void SetScissor(const std::optional<Rect>& pixels) = 0;
    virtual void Clear(bool color, bool depth, const Color& background) = 0;
    virtual void SetView(const ViewState& view) = 0;
    virtual void SetBones(std::span<const BoneMatrix> bones) = 0;    // of all figures, once a frame
    virtual void Draw(const DrawCall& call) = 0;
    virtual std::span<StreamVertex> Stream(size_t quads) = 0;    // memory for the corners, valid until the next drawing
    virtual void CopyDepth(RenderTexture& target) = 0;           // of the current target
    virtual void CopyTexture(const Texture& source, const Rect& from, RenderTexture& target, int x, int y) = 0;
    virtual Picture Read(const RenderTexture* source) = 0;    // null: the screen
    virtual void Present() = 0;                               // the frame is complete

    virtual void Upload(const Texture& texture) = 0;    // now instead of at first use
    virtual void Upload(const Mesh& mesh) = 0;
    virtual bool Compile(const Shader& shader, const Shader::Pass& pass, uint64_t keywords) = 0;
};

}
