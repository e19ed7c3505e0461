#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawQueue.h"
#include "engine/drawing/DrawState.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/RendererList.h"
#include "engine/drawing/ShadowMap.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Quality.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    // Kept from frame to frame, so that nothing is allocated. A camera that draws while another does takes the next.
    struct Lists {
        DrawQueue queue;
        std::vector<Instance> instances;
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
        bool isBetweenFrames = !rendererList.isPrepared();
        if (isBetweenFrames) rendererList.Prepare();
        Tell(Behaviour::PRE_RENDER, [](Behaviour& behaviour) { behaviour.OnPreRender(); });

        Asset<RenderTexture> texture = mCamera.targetTexture;
        RenderTarget target = texture ? RenderTarget{texture.get(), {}} : before.target;
        size_t effects = 0;
        Tell(Behaviour::RENDER_IMAGE, [&](Behaviour&) { ++effects; });
        Asset<RenderTexture> picture;
        if (effects)    // with as many samples as without effects
            picture = RenderTexture::GetTemporary(mCamera.pixelWidth(), mCamera.pixelHeight(), 24, PixelFormat::Rgba8,
                                                  texture ? texture->samples() : Quality::antiAliasing);
        Begin(effects ? RenderTarget{picture.get(), {}} : target, effects == 0);
        rendererList.Refresh();
        mLists->queue.Fill(mCamera, drawState.view.view, mShader, mTag);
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
        if (isBetweenFrames) rendererList.Finish();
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
        // A float counts days in steps that can be seen, so the shaders' time begins anew after 7100 seconds. That is 1130
        // whole turns, so that most waves go on without a jump.
        const double time = std::fmod(Time::now(), 7100);
        view.frameTime = {float(time), float(std::sin(time)), float(std::cos(time)), Time::delta()};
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
        view.shadowLight = -1;
        for (int i = 0; i < count; ++i) {
            const Light& light = *chosen[i].second;
            bool isDirectional = light.type == Light::Directional;
            view.lightPositions[i] = isDirectional
                                         ? Vector4(-light.transform().forward(), 0)
                                         : Vector4(light.transform().position(), std::max(light.range, 1e-4f));
            view.lightColors[i] = light.color.ToVector() * light.intensity;
            view.lightMasks[i] = light.cullingMask;
            ShadowMap::Fill(view, light, i);
        }
    }

    void DrawAll() {
        RunBuffers(CameraEvent::BeforeOpaque);
        DrawItems(mLists->queue.opaque());
        if (mLists->queue.isOfCasters()) return;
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
        DrawItems(mLists->queue.transparent());
        RunBuffers(CameraEvent::AfterTransparent);
        Frame::TellDrawn(mCamera);
        Graphics::DrawDebugLines();
        if (!depth) return;
        Shader::globals.Remove(depthName);
        RenderTexture::ReleaseTemporary(depth);
    }

    void DrawItems(const std::vector<DrawQueue::Item>& items) {
        for (size_t i = 0, end; i < items.size(); i = end) {
            for (end = i + 1; end < items.size() && items[end].group == items[i].group;) ++end;
            const DrawQueue::Group& group = mLists->queue.GroupOf(items[i]);
            Drawing drawing;
            drawing.mesh = group.mesh;
            drawing.subMesh = group.subMesh;
            drawing.material = group.material;
            drawing.shader = mShader;
            if (group.alone) drawing.properties = &group.alone->properties;
            drawing.lightmapIndex = group.lightmap;
            drawing.isSkinned = group.isSkinned;
            std::span some(&items[i], end - i);
            group.mesh ? FillInstances(some) : FillQuads(some, group.layer, drawing);
            drawing.instances = mLists->instances;
            drawing.Draw();
        }
    }

    void FillInstances(std::span<const DrawQueue::Item> items) {
        auto& instances = mLists->instances;
        instances.resize(items.size());
        for (size_t i = 0; i < items.size(); ++i) {
            const RendererList::Drawn& drawn = rendererList.drawn()[items[i].index];
            const Renderer& renderer = *rendererList.all()[items[i].index];
            instances[i] = {drawn.placement, renderer.lightmapScaleOffset,
                            drawn.layer + (renderer.receivesShadows ? 0 : 32), std::max(drawn.firstBone, 0)};
        }
    }

    void FillQuads(std::span<const DrawQueue::Item> items, int layer, Drawing& drawing) {
        size_t count = 0, at = 0;
        for (auto& item : items) count += rendererList.drawn()[item.index].quads;
        std::span<StreamVertex> corners = Graphics::device().Stream(count);
        for (auto& item : items) {
            size_t own = rendererList.drawn()[item.index].quads * 4;
            rendererList.all()[item.index]->WriteQuads(corners.subspan(at, own), mCamera);
            at += own;
        }
        drawing.quads = corners;
        mLists->instances.assign(1, {});
        mLists->instances[0].layer = layer;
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
        drawState = before;    // the buffers may have changed the target
        drawState.Apply();
    }

    // Each effect draws the picture of the one before into a new one, the last effect into the target.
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
