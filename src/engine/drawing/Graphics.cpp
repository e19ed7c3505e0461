#include "engine/drawing/Graphics.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/CullingGroup.h"
#include "engine/drawing/DrawState.h"
#include "engine/drawing/OpenGLDevice.h"
#include "engine/drawing/RecordingDevice.h"
#include "engine/drawing/RendererList.h"
#include "engine/drawing/ShadowMap.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"
#include "engine/widgets/Layout.h"

namespace Orvane {

namespace {
    GraphicsDevice* current = nullptr;    // lives until the process ends, as do its textures
    struct Overlay {
        std::function<void()> draw;
        int order;
    };
    std::vector<Overlay>& overlays = *new std::vector<Overlay>;
    std::vector<std::function<void()>>& firsts = *new std::vector<std::function<void()>>;

    struct DebugLine {
        Vector3 from, to;
        Color color;
        double until;
    };
    std::vector<DebugLine>& debugLines = *new std::vector<DebugLine>;
}

void Graphics::Start(Output output, const std::string& title) {
    JoinFrame();
    Input::Attach();    // so that the window answers from its first frame on
    if (current && !dynamic_cast<RecordingDevice*>(current)) return;
    GraphicsDevice* made = nullptr;
    if (output == Output::Window) {
        try {
            made = OpenGLDevice::OpenWindow(title).release();
        } catch (const std::exception& error) {
            Log::Warning(std::string("No window: ") + error.what() + ". Drawing goes to a picture in memory.");
        }
    }
    if (!made && output != Output::Recording) {
        try {
            made = OpenGLDevice::OpenHeadless().release();
        } catch (const std::exception& error) {
            Log::Warning(std::string("No drawing: ") + error.what() + ". It is only noted down.");
        }
    }
    if (made || !current) current = made ? made : new RecordingDevice;
    Device::graphicsName = current->name();
}

GraphicsDevice& Graphics::device() {
    if (!current) Start(Output::Recording);
    return *current;
}

void Graphics::JoinFrame() {
    static bool hasJoined = false;
    if (!std::exchange(hasJoined, true)) Frame::Add(Frame::DRAW, DrawFrame);
}

void Graphics::DrawFirst(std::function<void()> draw) {
    JoinFrame();
    firsts.push_back(std::move(draw));
}

void Graphics::AddOverlay(std::function<void()> draw, int order) {
    JoinFrame();
    auto next = std::find_if(overlays.begin(), overlays.end(), [&](Overlay& overlay) { return overlay.order > order; });
    overlays.insert(next, {std::move(draw), order});
}

void Graphics::DrawFrame() {
    static auto& cameras = *new std::vector<Ref<Camera>>;
    CullingGroup::UpdateAll();
    Layout::LayOutAll();
    rendererList.Prepare();
    Guard(ShadowMap::Draw);
    for (size_t i = 0; i < firsts.size(); ++i) Guard(firsts[i]);
    firsts.clear();
    cameras.clear();
    for (Camera* camera : Camera::all()) {    // sorted by depth, equal ones in their order
        size_t place = cameras.size();
        cameras.push_back(camera);
        for (; place > 0 && cameras[place - 1]->depth > camera->depth; --place)
            std::swap(cameras[place], cameras[place - 1]);
    }
    drawState.SetTarget({});    // whatever was drawn to between the frames
    auto clears = [](auto& camera) { return !camera->targetTexture && camera->clearFlags == ClearFlags::Color; };
    // Otherwise widgets would be drawn over those of the last frame.
    if (std::ranges::none_of(cameras, clears)) Clear(true, true, {0, 0, 0, 1});
    for (size_t i = 0; i < cameras.size(); ++i)
        if (cameras[i] && cameras[i]->isActive()) Guard([&] { cameras[i]->Render(); });
    rendererList.Finish();
    if (!overlays.empty()) {
        drawState.SetTarget({});
        SetPixelMatrices();
        for (size_t i = 0; i < overlays.size(); ++i) Guard(overlays[i].draw);
    }
    std::erase_if(debugLines, [](auto& line) { return line.until <= Time::now(); });
    RenderTexture::FreeUnused();
    device().Present();
}

Picture Graphics::Capture() { return device().Read(nullptr); }

void Graphics::SetTarget(const Asset<RenderTexture>& target, const Asset<RenderTexture>& depth) {
    drawState.SetTarget(target || depth ? RenderTarget{target.get(), depth.get()} : drawState.home);
}

void Graphics::Clear(bool depth, bool color, const Color& background) { device().Clear(color, depth, background); }

void Graphics::SetPixelMatrices() {
    Vector2 size = drawState.size();
    drawState.SetMatrices(glm::scale(Matrix4(1), {1, 1, -1}),
                          glm::orthoRH_NO(0.0f, size.x, 0.0f, size.y, -1000.0f, 1000.0f));
}

void Graphics::DrawMesh(const Mesh& mesh, const Matrix4& placement, const Material& material, int subMesh, int pass,
                        const PropertyBlock* properties) {
    Drawing drawing;
    drawing.mesh = &mesh;
    drawing.subMesh = size_t(std::max(subMesh, 0));
    drawing.material = &material;
    drawing.pass = pass;
    Instance instance{placement};
    drawing.instances = {&instance, 1};
    drawing.properties = properties;
    drawing.Draw();
}

void Graphics::DrawLines(std::span<const Vector3> points, const Material& material, const Color& color) {
    static auto& lines = *new std::shared_ptr<Mesh>(Make<Mesh>());
    static auto& colors = *new std::vector<Color>;
    static auto& indices = *new std::vector<uint32_t>;
    for (auto i = uint32_t(indices.size()); i < points.size(); ++i) indices.push_back(i);
    colors.assign(points.size(), color);
    lines->name = "lines";
    lines->MarkDynamic();
    lines->set_vertices(points);
    lines->set_colors(colors);
    lines->set_indices({indices.data(), points.size() / 2 * 2}, 0, Mesh::LINES);
    DrawMesh(*lines, Matrix4(1), material);
}

void Graphics::DrawDebugLine(const Vector3& from, const Vector3& to, const Color& color, double seconds) {
    debugLines.push_back({from, to, color, Time::now() + seconds});
}

void Graphics::DrawDebugLines() {
    if (debugLines.empty()) return;
    static auto& material = *new std::shared_ptr<Material>(Make<Material>(Shader::Find("Orvane/Common/Color")));
    for (auto& line : debugLines) {
        Vector3 ends[] = {line.from, line.to};
        DrawLines(ends, *material, line.color);
    }
}

namespace {
    void FillTarget(const Asset<Texture>& source, const Material& material, int pass, bool ignoresDepth) {
        static auto& properties = *new PropertyBlock;
        if (source) properties.SetTexture(Material::MAIN_TEXTURE, source);
        ViewState before = drawState.view;
        drawState.SetMatrices(Matrix4(1), glm::scale(Matrix4(1), {2, 2, 1}));    // the quad's side is 1, the target's 2
        Instance instance;
        Drawing drawing;
        drawing.mesh = Mesh::Quad().get();
        drawing.material = &material;
        drawing.pass = pass;
        drawing.instances = {&instance, 1};
        drawing.properties = &properties;
        drawing.ignoresDepth = ignoresDepth;
        drawing.Draw();
        properties.Clear();
        drawState.SetMatrices(before.view, before.projection);
    }
}

void Graphics::Blit(const Asset<Texture>& source, const Asset<RenderTexture>& target, const Asset<Material>& material,
                    int pass) {
    static auto& plain = *new std::shared_ptr<Material>(Make<Material>(Shader::Find("Orvane/Blit")));
    SetTarget(target);
    FillTarget(source, material ? *material : *plain, pass, true);
}

void Graphics::BlitHere(const Asset<Texture>& source, const Asset<Material>& material, int pass) {
    FillTarget(source, *material, pass, false);
}

void Graphics::CopyTexture(const Asset<Texture>& source, const Asset<Texture>& target) {
    CopyTexture(source, {0, 0, float(source->width()), float(source->height())}, target, 0, 0);
}

void Graphics::CopyTexture(const Asset<Texture>& source, const Rect& from, const Asset<Texture>& target, int x, int y) {
    int x0 = int(from.x), y0 = int(from.y), width = int(from.width), height = int(from.height);
    if (x0 < 0 || y0 < 0 || width < 0 || height < 0 || x0 + width > source->width() || y0 + height > source->height() ||
        x < 0 || y < 0 || x + width > target->width() || y + height > target->height())
        return Log::Error("The texture " + source->name + " has no such part, or it doesn't fit into " + target->name +
                          ".");
    if (auto drawn = target.As<RenderTexture>()) return device().CopyTexture(*source, from, *drawn, x, y);
    auto to = target.As<Texture2D>();
    if (auto read = source.As<Texture2D>()) to->SetPixels(x, y, width, height, read->GetPixels(x0, y0, width, height));
    else
        to->SetPixels(x, y, width, height,
                      Texture2D(source.As<RenderTexture>()->Read()).GetPixels(x0, y0, width, height));
    to->Apply();
}

void Graphics::Execute(const CommandBuffer& buffer) {
    using Kind = CommandBuffer::Kind;
    for (size_t i = 0; i < buffer.mCount; ++i) {
        const CommandBuffer::Command& c = buffer.mCommands[i];
        if (c.hasTarget && !c.target) continue;    // its target is gone
        switch (c.kind) {
            case Kind::DRAW: {
                Drawing drawing;
                drawing.mesh = c.mesh.get();
                drawing.subMesh = size_t(std::max(c.subMesh, 0));
                drawing.material = c.material.get();
                drawing.pass = c.pass;
                drawing.instances = c.instances;
                if (!c.properties.empty()) drawing.properties = &c.properties;
                drawing.Draw();
                break;
            }
            case Kind::GLOBAL: Shader::globals.SetAll(c.properties); break;
            case Kind::KEYWORD_ON: Shader::EnableKeyword(c.keyword); break;
            case Kind::KEYWORD_OFF: Shader::DisableKeyword(c.keyword); break;
            case Kind::BLIT: Blit(c.texture, c.target, c.material, c.pass); break;
            case Kind::TARGET: SetTarget(c.target, c.depth); break;
            case Kind::CLEAR: Clear(c.clearsDepth, c.clearsColor, c.color); break;
        }
    }
}

}
