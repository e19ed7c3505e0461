#include "engine/drawing/DrawState.h"

#include "engine/drawing/Graphics.h"
#include "engine/system/Screen.h"

namespace Orvane {

Vector2 DrawState::size() const {
    const RenderTexture* texture = target.color ? target.color.get() : target.depth.get();
    return texture ? Vector2(texture->width(), texture->height()) : Vector2(Screen::width(), Screen::height());
}

void DrawState::SetTarget(const RenderTarget& to) {
    target = to;
    GraphicsDevice& device = Graphics::device();
    device.SetTarget(target);
    Vector2 whole = size();
    device.SetViewport(target == home && homeViewport.width > 0 ? homeViewport : Rect{0, 0, whole.x, whole.y});
    view.screenSize = {whole.x, whole.y, 1 / whole.x, 1 / whole.y};
    device.SetView(view);
}

void DrawState::SetMatrices(const Matrix4& worldToCamera, const Matrix4& projection) {
    view.view = worldToCamera;
    view.projection = projection;
    view.viewProjection = projection * worldToCamera;
    Graphics::device().SetView(view);
}

void DrawState::Apply() const { DrawState(*this).SetTarget(target); }

namespace {
    const PropertyBlock* LightmapProperties(int index) {
        static auto& blocks = *new std::vector<PropertyBlock>;
        static const PropertyId color("lightmapColor"), direction("lightmapDirection"),
            shadowMask("lightmapShadowMask");
        if (index < 0 || size_t(index) >= Graphics::lightmaps.size()) return nullptr;
        if (blocks.size() <= size_t(index)) blocks.resize(size_t(index) + 1);
        PropertyBlock& block = blocks[size_t(index)];
        const Lightmap& lightmap = Graphics::lightmaps[size_t(index)];
        block.SetTexture(color, lightmap.color);
        block.SetTexture(direction, lightmap.direction);
        block.SetTexture(shadowMask, lightmap.shadowMask);
        return &block;
    }
}

void Drawing::Draw() const {
    const Shader* used = shader ? shader : material ? material->shader().get() : nullptr;
    if ((!mesh && quads.empty()) || !used || instances.empty()) return;
    const PropertyBlock* lightmap = used->lightmapBit() ? LightmapProperties(lightmapIndex) : nullptr;
    DrawCall call;
    call.mesh = mesh;
    call.subMesh = subMesh;
    call.quads = quads;
    call.material = material;
    call.shader = used;
    call.keywords = used->GlobalKeywords();
    if (!shader) call.keywords |= material->keywordBits();
    else
        for (auto& keyword : material->keywords()) call.keywords |= used->KeywordBit(keyword);
    if (Graphics::fog.isOn) call.keywords |= used->fogBit();
    if (lightmap) call.keywords |= used->lightmapBit();
    call.properties = {properties, lightmap, material, &used->defaults(), &Shader::globals};
    if (isSkinned) call.keywords |= Shader::SKINNED;
    if (drawState.view.shadowLight >= 0 && used->isLit()) call.keywords |= Shader::SHADOWS;
    call.instances = instances;
    call.ignoresDepth = ignoresDepth;
    call.isMirrored = (glm::determinant(glm::mat3(instances[0].placement)) < 0) != Graphics::invertCulling;
    size_t count = used->passes().size();
    for (size_t i = 0; i < count; ++i) {
        if (pass >= 0 && size_t(pass) != i) continue;
        call.pass = i;
        Graphics::device().Draw(call);
    }
}

}
