#include <algorithm>
#include <bit>

#include "engine/Camera.h"
#include "engine/DrawState.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Light.h"
#include "engine/Log.h"
#include "engine/Renderer.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"

namespace Orvane {

namespace {
    template <class F> void Guard(F&& call) {
        try {
            call();
        } catch (...) { Log::Exception(std::current_exception()); }
    }

    constexpr int FIRST_TRANSPARENT = 2501;
    constexpr size_t MAX_BATCH = 1023;

    struct Item {
        uint64_t order;    // sorting layer, order in it, queue
        float distance;
        uint64_t number;
        const Renderer* renderer;
        const Mesh* mesh;
        const Material* material;
        size_t subMesh;
        size_t quads;    // instead of a mesh

        // Opaque ones: equal materials and meshes together, then near ones first.
        bool operator<(const Item& other) const {
            auto key = [](const Item& i) {
                return std::tuple(i.order, i.material->id(), i.mesh ? i.mesh->id() : 0, i.subMesh, i.distance,
                                  i.number);
            };
            return key(*this) < key(other);
        }
        static bool IsFarther(const Item& a, const Item& b) {
            return std::tuple(a.order, -a.distance, a.number, a.subMesh) <
                   std::tuple(b.order, -b.distance, b.number, b.subMesh);
        }
        bool Batches(const Item& next) const {
            if (quads)
                return next.quads && material == next.material && renderer->properties.empty() &&
                       next.renderer->properties.empty() &&
                       renderer->object().layer() == next.renderer->object().layer();
            return mesh == next.mesh && subMesh == next.subMesh && material == next.material &&
                   material->enableInstancing && renderer->lightmapIndex < 0 && next.renderer->lightmapIndex < 0 &&
                   renderer->properties.empty() && next.renderer->properties.empty() &&
                   renderer->object().layer() == next.renderer->object().layer();
        }
    };

    // Kept from frame to frame, so that nothing is allocated. A camera that draws while another does takes the next.
    struct Lists {
        std::vector<Item> opaque, transparent;
        std::vector<Matrix4> placements;
    };
    std::vector<std::unique_ptr<Lists>>& lists = *new std::vector<std::unique_ptr<Lists>>;
    size_t nesting = 0;
}

// One camera drawing once.
class CameraDrawing {
public:
    CameraDrawing(Camera& camera, const Shader* shader, std::string_view tag)
        : mCamera(camera), mShader(shader), mTag(tag) {}

    void Run() {
        if (nesting == lists.size()) lists.push_back(std::make_unique<Lists>());
        mLists = lists[nesting++].get();
        DrawState before = drawState;
        Tell(Behaviour::PRE_RENDER, [](Behaviour& behaviour) { behaviour.OnPreRender(); });

        Asset<RenderTexture> texture = mCamera.targetTexture;
        RenderTarget target = texture ? RenderTarget{texture.get(), {}} : before.target;
        size_t effects = 0;
        Tell(Behaviour::RENDER_IMAGE, [&](Behaviour&) { ++effects; });
        Asset<RenderTexture> picture;
        if (effects) picture = RenderTexture::GetTemporary(mCamera.pixelWidth(), mCamera.pixelHeight(), 24);
        Begin(effects ? RenderTarget{picture.get(), {}} : target, effects == 0);
        Collect();
        DrawAll();
        if (effects) {
            SetHome(target, true);
            ApplyEffects(picture, texture, effects);
        }
        RunBuffers(CameraEvent::AfterEverything);
        drawState.home = before.home;    // from here on "no target" is the screen again
        drawState.homeViewport = before.homeViewport;
        Tell(Behaviour::POST_RENDER, [](Behaviour& behaviour) { behaviour.OnPostRender(); });

        drawState = before;
        drawState.Apply();
        --nesting;
    }

private:
    template <class F> void Tell(Behaviour::Callback callback, F&& call) {
        const auto& components = mCamera.object().components();
        for (size_t i = 0; i < components.size(); ++i) {
            auto* behaviour = dynamic_cast<Behaviour*>(components[i]);
            if (behaviour && behaviour->Has(callback) && behaviour->isActive()) Guard([&] { call(*behaviour); });
        }
    }

    void SetHome(const RenderTarget& target, bool isOwnTarget) {
        drawState.home = drawState.target = target;
        Vector2 size = drawState.size();
        const Rect& part = mCamera.rect;
        drawState.homeViewport =
            isOwnTarget ? Rect{part.x * size.x, part.y * size.y, part.width * size.x, part.height * size.y} : Rect{};
        drawState.SetTarget(target);
    }

    void Begin(const RenderTarget& target, bool isOwnTarget) {
        ViewState& view = drawState.view;
        mPosition = Vector3(glm::inverse(mCamera.worldToCamera())[3]);
        view.cameraPosition = Vector4(mPosition, mCamera.orthographic ? 1 : 0);
        view.clipRange = {mCamera.near, mCamera.far, 0, 0};
        view.frameTime = {float(Time::now()), float(std::sin(Time::now())), float(std::cos(Time::now())),
                          Time::delta()};
        view.ambientLight = Graphics::ambientLight.ToVector();
        view.fogColor = Graphics::fog.color.ToVector();
        view.fogRange = {Graphics::fog.start, Graphics::fog.end, 0, 0};
        ChooseLights(view);
        SetHome(target, isOwnTarget);
        drawState.SetMatrices(mCamera.worldToCamera(), mCamera.projection());

        if (mCamera.clearFlags == ClearFlags::Nothing) return;
        GraphicsDevice& device = Graphics::device();
        bool isPart = isOwnTarget && mCamera.rect != Rect{0, 0, 1, 1};
        if (isPart) device.SetScissor(drawState.homeViewport);
        device.Clear(mCamera.clearFlags == ClearFlags::Color, true, mCamera.backgroundColor);
        if (isPart) device.SetScissor({});
    }

    // Directional ones first, then those whose reach comes nearest.
    void ChooseLights(ViewState& view) const {
        std::pair<float, const Light*> chosen[ViewState::MAX_LIGHTS + 1];
        int count = 0;
        for (const Light* light : Light::all()) {
            bool isDirectional = light->type == Light::Directional;
            float distance =
                isDirectional ? -1 : std::max(Distance(light->transform().position(), mPosition) - light->range, 0.0f);
            int place = count;
            for (; place > 0 && chosen[place - 1].first > distance; --place) chosen[place] = chosen[place - 1];
            chosen[place] = {distance, light};
            count = std::min(count + 1, ViewState::MAX_LIGHTS);
        }
        view.lightCount = count;
        for (int i = 0; i < count; ++i) {
            const Light& light = *chosen[i].second;
            bool isDirectional = light.type == Light::Directional;
            view.lightPositions[i] = isDirectional
                                         ? Vector4(-light.transform().forward(), 0)
                                         : Vector4(light.transform().position(), std::max(light.range, 1e-4f));
            view.lightColors[i] = light.color.ToVector() * light.intensity;
            view.lightMasks[i] = light.cullingMask;
        }
    }

    void Collect() {
        auto planes = FrustumPlanes(mCamera);
        mLists->opaque.clear();
        mLists->transparent.clear();
        for (size_t i = 0; i < Renderer::all().size(); ++i) {
            const Renderer& renderer = *Renderer::all()[i];
            if (!(mCamera.cullingMask >> renderer.object().layer() & 1)) continue;
            Bounds bounds = renderer.bounds();
            if (!IsInside(planes, bounds)) continue;
            const Mesh* mesh = renderer.Shape();
            if (mesh && mesh->life().IsOver()) mesh = nullptr;
            size_t quads = mesh ? 0 : renderer.QuadCount();
            if (mesh || quads) AddItems(renderer, mesh, quads, bounds.center);
        }
        std::sort(mLists->opaque.begin(), mLists->opaque.end());
        std::sort(mLists->transparent.begin(), mLists->transparent.end(), Item::IsFarther);
    }

    void AddItems(const Renderer& renderer, const Mesh* mesh, size_t quads, const Vector3& center) {
        float distance =
            mCamera.orthographic ? -TransformPoint(drawState.view.view, center).z : Distance(center, mPosition);
        const auto& materials = renderer.sharedMaterials();
        for (size_t i = 0; i < materials.size(); ++i) {
            const Material* material = materials[i].get();
            if (!material || !material->shader()) continue;
            if (mShader && !mTag.empty() && material->shader()->Tag(mTag) != mShader->Tag(mTag)) continue;
            int queue = material->renderQueue();
            auto upper = [](int value) { return uint64_t(std::clamp(value, -32768, 32767) + 32768); };
            uint64_t within =
                uint64_t(uint32_t(renderer.sortingOrder)) ^ 0x80000000u;    // so that negative ones come first
            uint64_t order = upper(renderer.sortingLayer) << 48 | within << 16 | uint64_t(queue);
            auto& list = queue < FIRST_TRANSPARENT ? mLists->opaque : mLists->transparent;
            list.push_back({order, distance, renderer.mNumber, &renderer, mesh, material,
                            mesh ? std::min(i, mesh->subMeshCount() - 1) : 0, quads});
        }
    }

    void DrawAll() {
        RunBuffers(CameraEvent::BeforeOpaque);
        DrawItems(mLists->opaque);
        RunBuffers(CameraEvent::AfterOpaque);

        static const PropertyId depthName("_CameraDepthTexture");
        Asset<RenderTexture> depth;
        if (mCamera.depthTexture) {
            Vector2 size = drawState.size();
            depth = RenderTexture::GetTemporary(int(size.x), int(size.y), 24, PixelFormat::Depth);
            Graphics::device().CopyDepth(*depth);
            Shader::globals.SetTexture(depthName, depth);
        }
        RunBuffers(CameraEvent::BeforeTransparent);
        DrawItems(mLists->transparent);
        RunBuffers(CameraEvent::AfterTransparent);
        Frame::TellDrawn(mCamera);
        Graphics::DrawDebugLines();
        if (!depth) return;
        Shader::globals.Remove(depthName);
        RenderTexture::ReleaseTemporary(depth);
    }

    void DrawItems(const std::vector<Item>& items) {
        auto& placements = mLists->placements;
        for (size_t i = 0; i < items.size();) {
            const Item& item = items[i];
            if (item.quads) {
                i = DrawQuads(items, i);
                continue;
            }
            placements.assign(1, item.renderer->Placement());
            for (++i; i < items.size() && placements.size() < MAX_BATCH && item.Batches(items[i]); ++i)
                placements.push_back(items[i].renderer->Placement());
            Drawing drawing;
            drawing.mesh = item.mesh;
            drawing.subMesh = item.subMesh;
            drawing.material = item.material;
            drawing.shader = mShader;
            drawing.placements = placements;
            if (!item.renderer->properties.empty()) drawing.properties = &item.renderer->properties;
            drawing.lightmapIndex = item.renderer->lightmapIndex;
            drawing.lightmapScaleOffset = item.renderer->lightmapScaleOffset;
            drawing.layer = item.renderer->object().layer();
            drawing.Draw();
        }
    }

    size_t DrawQuads(const std::vector<Item>& items, size_t first) {    // returns the next item
        const Item& item = items[first];
        size_t end = first, count = 0;
        for (; end < items.size() && (end == first || item.Batches(items[end])); ++end) count += items[end].quads;
        std::span<StreamVertex> corners = Graphics::device().Stream(count);
        for (size_t i = first, at = 0; i < end; at += items[i++].quads * 4)
            items[i].renderer->WriteQuads(corners.subspan(at, items[i].quads * 4), mCamera);
        static const Matrix4 world(1);
        Drawing drawing;
        drawing.quads = corners;
        drawing.material = item.material;
        drawing.shader = mShader;
        drawing.placements = {&world, 1};
        if (!item.renderer->properties.empty()) drawing.properties = &item.renderer->properties;
        drawing.layer = item.renderer->object().layer();
        drawing.Draw();
        return end;
    }

    void RunBuffers(CameraEvent when) {
        bool hasRun = false;
        DrawState before = drawState;
        for (size_t i = 0; i < mCamera.mBuffers.size(); ++i) {
            if (mCamera.mBuffers[i].when != when) continue;
            auto buffer = mCamera.mBuffers[i].buffer;
            Graphics::Execute(*buffer);
            hasRun = true;
        }
        if (!hasRun) return;
        drawState = before;    // whatever targets they chose
        drawState.Apply();
    }

    // Each effect brings the picture on to the next one, the last to the target.
    void ApplyEffects(Asset<RenderTexture> picture, const Asset<RenderTexture>& target, size_t count) {
        size_t i = 0;
        Tell(Behaviour::RENDER_IMAGE, [&](Behaviour& behaviour) {
            if (i >= count) return;    // switched on by another effect: from the next frame on
            bool isLast = ++i == count;
            auto next = isLast ? target : RenderTexture::GetTemporary(picture->width(), picture->height(), 24);
            Guard([&] { behaviour.OnRenderImage(picture, next); });
            RenderTexture::ReleaseTemporary(picture);
            picture = isLast ? Asset<RenderTexture>() : next;
        });
        if (picture) {    // the last one was switched off meanwhile
            Graphics::Blit(picture, target);
            RenderTexture::ReleaseTemporary(picture);
        }
        drawState.SetTarget(drawState.home);
    }

    Camera& mCamera;
    const Shader* mShader;
    std::string_view mTag;
    Lists* mLists = nullptr;
    Vector3 mPosition;
};

void Camera::Render() { CameraDrawing(*this, nullptr, {}).Run(); }
void Camera::RenderWithShader(const Asset<Shader>& shader, std::string_view tag) {
    CameraDrawing(*this, shader.get(), tag).Run();
}
}
