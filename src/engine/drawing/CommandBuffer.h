#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/objects/Instance.h"

namespace Orvane {

// A list of drawings to be done later, as often as wanted: by a camera at one of its moments, or by
// Graphics::Execute. It refers to meshes and materials: later changes of theirs show.
class CommandBuffer : public Living {
public:
    std::string name;

    void DrawMesh(const Asset<Mesh>& mesh, const Matrix4& placement, const Asset<Material>& material, int subMesh = 0,
                  int pass = -1, const PropertyBlock* properties = nullptr);
    // More than MAX_INSTANCES matrices are an error.
    void DrawMeshInstanced(const Asset<Mesh>& mesh, int subMesh, const Asset<Material>& material, int pass,
                           std::span<const Matrix4> placements, const PropertyBlock* properties = nullptr);
    static constexpr size_t MAX_INSTANCES = 1023;

    void SetGlobalFloat(PropertyId id, float value);
    void SetGlobalVector(PropertyId id, const Vector4& value);
    void SetGlobalColor(PropertyId id, const Color& value) { SetGlobalVector(id, value.ToVector()); }
    void SetGlobalTexture(PropertyId id, const Asset<Texture>& texture);
    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);

    // Without a target: the screen, or what the camera draws into.
    void Blit(const Asset<Texture>& source, const Asset<RenderTexture>& target, const Asset<Material>& material = {},
              int pass = -1);
    void SetTarget(const Asset<RenderTexture>& target, const Asset<RenderTexture>& depth = {});
    void ClearTarget(bool depth, bool color, const Color& background);

    void Clear();    // the memory stays for the next filling
    bool empty() const { return mCount == 0; }
    size_t size() const { return mCount; }

private:
    friend class Graphics;
    enum Kind : uint8_t { DRAW, GLOBAL, KEYWORD_ON, KEYWORD_OFF, BLIT, TARGET, CLEAR };
    struct Command {
        Kind kind = DRAW;
        Asset<Mesh> mesh;
        Asset<Material> material;
        Asset<Texture> texture;
        Asset<RenderTexture> target, depth;
        std::vector<Instance> instances;
        PropertyBlock properties;
        std::string keyword;
        Color color;
        int subMesh = 0, pass = -1;
        bool clearsDepth = false, clearsColor = false, hasTarget = false;
    };
    Command& Add(Kind kind);
    std::vector<Command> mCommands;    // the first mCount count; the others keep their memory
    size_t mCount = 0;
};

}
