#include "engine/drawing/CommandBuffer.h"

#include "engine/system/Log.h"

namespace Orvane {

CommandBuffer::Command& CommandBuffer::Add(Kind kind) {
    if (mCount == mCommands.size()) mCommands.emplace_back();
    Command& command = mCommands[mCount++];
    command.kind = kind;
    return command;
}

void CommandBuffer::Clear() {
    for (size_t i = 0; i < mCount; ++i) {    // lets go of everything, but keeps the lists' memory
        Command& c = mCommands[i];
        c.mesh = {};
        c.material = {};
        c.texture = {};
        c.target = c.depth = {};
        c.instances.clear();
        c.properties.Clear();
        c.hasTarget = c.clearsDepth = c.clearsColor = false;
    }
    mCount = 0;
}

void CommandBuffer::DrawMesh(const Asset<Mesh>& mesh, const Matrix4& placement, const Asset<Material>& material,
                             int subMesh, int pass, const PropertyBlock* properties) {
    DrawMeshInstanced(mesh, subMesh, material, pass, {&placement, 1}, properties);
}

void CommandBuffer::DrawMeshInstanced(const Asset<Mesh>& mesh, int subMesh, const Asset<Material>& material, int pass,
                                      std::span<const Matrix4> placements, const PropertyBlock* properties) {
    if (placements.size() > MAX_INSTANCES)
        return Log::Error("The command buffer " + name + " can't draw " + std::to_string(placements.size()) +
                          " instances at once.");
    if (placements.empty()) return;
    Command& command = Add(DRAW);
    command.mesh = mesh;
    command.material = material;
    command.subMesh = subMesh;
    command.pass = pass;
    for (const Matrix4& placement : placements) command.instances.push_back({placement});
    if (properties) command.properties = *properties;
}

void CommandBuffer::SetGlobalFloat(PropertyId id, float value) { Add(GLOBAL).properties.SetFloat(id, value); }
void CommandBuffer::SetGlobalVector(PropertyId id, const Vector4& value) {
    Add(GLOBAL).properties.SetVector(id, value);
}
void CommandBuffer::SetGlobalTexture(PropertyId id, const Asset<Texture>& texture) {
    Add(GLOBAL).properties.SetTexture(id, texture);
}
void CommandBuffer::EnableKeyword(std::string_view keyword) { Add(KEYWORD_ON).keyword = keyword; }
void CommandBuffer::DisableKeyword(std::string_view keyword) { Add(KEYWORD_OFF).keyword = keyword; }

void CommandBuffer::Blit(const Asset<Texture>& source, const Asset<RenderTexture>& target,
                         const Asset<Material>& material, int pass) {
    Command& command = Add(BLIT);
    command.texture = source;
    command.target = target;
    command.hasTarget = bool(target);
    command.material = material;
    command.pass = pass;
}

void CommandBuffer::SetTarget(const Asset<RenderTexture>& target, const Asset<RenderTexture>& depth) {
    Command& command = Add(TARGET);
    command.target = target;
    command.hasTarget = bool(target);
    command.depth = depth;
}

void CommandBuffer::ClearTarget(bool depth, bool color, const Color& background) {
    Command& command = Add(CLEAR);
    command.clearsDepth = depth;
    command.clearsColor = color;
    command.color = background;
}

}
