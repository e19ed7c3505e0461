#pragma once
#include <string>
#include <vector>

#include "engine/drawing/GraphicsDevice.h"

namespace Orvane {

// Draws nothing and knows what would have been drawn. A test that wants it calls Graphics::Start(Output::Recording)
// first.
class RecordingDevice : public GraphicsDevice {
public:
    // What happened in the last whole frame, or since, one line each: "target screen", "clear color depth",
    // "draw Cube Orvane/Unlit/Color" (mesh, or its number when it has no name, or "3 quads"; shader; " x3" for
    // instances)...
    std::vector<std::string> Lines() const;
    struct Drawn {
        std::string mesh, material, shader, target;
        Matrix4 placement;
        size_t instances;
        size_t pass;
        std::vector<StreamVertex> quads;    // instead of a mesh
    };
    std::vector<Drawn> Draws() const;
    void Forget() {
        mRecords.clear();
        mCorners.clear();
    }

    std::string name() const override { return "recording"; }
    void SetTarget(const RenderTarget& target) override;
    void SetViewport(const Rect&) override {}
    void SetScissor(const std::optional<Rect>& pixels) override;
    void Clear(bool color, bool depth, const Color& background) override;
    void SetView(const ViewState&) override {}
    void SetBones(std::span<const BoneMatrix>) override {}
    void Draw(const DrawCall& call) override;
    std::span<StreamVertex> Stream(size_t quads) override;
    void CopyDepth(RenderTexture& target) override;
    void CopyTexture(const Texture& source, const Rect& from, RenderTexture& target, int x, int y) override;
    Picture Read(const RenderTexture* source) override;
    void Present() override;
    void Upload(const Texture&) override {}
    void Upload(const Mesh&) override {}
    bool Compile(const Shader&, const Shader::Pass&, uint64_t) override { return true; }

private:
    enum Kind : uint8_t { TARGET, CLEAR, DRAW, COPY, SCISSOR };
    struct Record {
        Kind kind;
        Ref<const Resource> mesh, material, shader, target;
        Matrix4 placement{1};
        size_t instances = 0, pass = 0;
        size_t firstCorner = 0, corners = 0;    // in mCorners
        bool color = false, depth = false, isScreen = false;
        Rect rect;
    };
    Record& Add(Kind kind);
    static std::string ShapeOf(const Record& record);
    static std::string NameOf(const Ref<const Resource>& resource);
    std::vector<Record> mRecords;    // keeps its memory, so that an idle frame allocates nothing
    std::vector<StreamVertex> mCorners, mStream;
    Ref<const Resource> mTarget;
    bool mIsScreen = true;
    std::optional<Rect> mScissor;
    bool mIsComplete = false;    // the next record begins a new frame
};

}
