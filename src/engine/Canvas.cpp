#include "engine/Canvas.h"

#include <algorithm>

#include "engine/CanvasGroup.h"
#include "engine/CanvasRenderer.h"
#include "engine/CanvasScaler.h"
#include "engine/Frame.h"
#include "engine/Graphic.h"
#include "engine/GraphicRaycaster.h"
#include "engine/Graphics.h"
#include "engine/Input.h"
#include "engine/Mask.h"
#include "engine/RectTransform.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/TriangleClipper.h"

namespace Orvane {

namespace {
    std::vector<Canvas*>& canvases = *new std::vector<Canvas*>;

    bool IsFinite(const Vector3& v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
    bool Overlap(const Rect& a, const Rect& b) {
        return a.x < b.xMax() && b.x < a.xMax() && a.y < b.yMax() && b.y < a.yMax();
    }
    Rect Around(const Vector2& low, const Vector2& high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
    Rect Common(const Rect& a, const Rect& b) {
        Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
        return Around(low, glm::max(low, Vector2(std::min(a.xMax(), b.xMax()), std::min(a.yMax(), b.yMax()))));
    }
    bool Covers(const Rect& outer, const Rect& inner) {
        return inner.x >= outer.x && inner.y >= outer.y && inner.xMax() <= outer.xMax() && inner.yMax() <= outer.yMax();
    }
    Rect AreaOf(const RectTransform& rect, const Matrix4& placement) {
        Rect own = rect.rect();
        Vector2 a(TransformPoint(placement, {own.x, own.y, 0})),
            b(TransformPoint(placement, {own.xMax(), own.yMax(), 0}));
        return Around(glm::min(a, b), glm::max(a, b));
    }

    constexpr int MAX_MASKS = 8;    // within one another: the bits of the stencil buffer
}

struct Canvas::Drawing {
    struct Seen {
        Item item;
        uint64_t version;
        uint32_t place;
        bool operator==(const Seen&) const = default;
    };
    std::vector<Seen> seen;
    std::vector<Batch> batches;    // the first `count` count; the others keep their memory
    size_t count = 0;
    std::shared_ptr<Mesh> mesh = Make<Mesh>();
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Color32> colors;
    std::vector<Vector2> uvs[4];
    bool needsAll = false;    // some material of one's own may read every channel

    Rect Add(const Item& item, std::span<const UIVertex> vertices, const Matrix4& place);    // where they lie
    void Shorten(size_t vertices);
};

Rect Canvas::Drawing::Add(const Item& item, std::span<const UIVertex> vertices, const Matrix4& place) {
    Vector2 low(INFINITY), high(-INFINITY);
    Color tint = item.renderer->color();
    tint.a *= item.scope.alpha;
    bool isTinted = tint != Color();
    size_t first = positions.size(), end = first + vertices.size();
    positions.resize(end);
    colors.resize(end);
    uvs[0].resize(end);
    for (size_t i = 0; i < vertices.size(); ++i) {
        const UIVertex& vertex = vertices[i];
        Vector3 position = TransformPoint(place, vertex.position);
        positions[first + i] = position;
        low = glm::min(low, Vector2(position));
        high = glm::max(high, Vector2(position));
        uvs[0][first + i] = vertex.uv0;
        colors[first + i] = vertex.color;
        if (!isTinted) continue;
        Color color = vertex.color;
        colors[first + i] = Color{color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
    }
    if (!needsAll) return Around(low, high);
    for (const UIVertex& vertex : vertices) {
        uvs[1].push_back(vertex.uv1);
        uvs[2].push_back(vertex.uv2);
        uvs[3].push_back(vertex.uv3);
        normals.push_back(vertex.normal);
        tangents.push_back(vertex.tangent);
    }
    return Around(low, high);
}

void Canvas::Drawing::Shorten(size_t count) {
    auto cut = [&](auto& list) { list.resize(std::min(list.size(), count)); };
    cut(positions);
    cut(normals);
    cut(tangents);
    cut(colors);
    for (auto& list : uvs) cut(list);
}

Canvas::Canvas(const Canvas& other)
    : Renderer(other),
      renderMode(other.renderMode),
      worldCamera(other.worldCamera),
      planeDistance(other.planeDistance),
      designSize(other.designSize),
      overrideSorting(other.overrideSorting),
      mScale(other.mScale) {}

void Canvas::OnActiveChanged() {
    Renderer::OnActiveChanged();
    if (auto* widget = RectTransform::WidgetOf(*this)) widget->canvas = isActive() ? this : nullptr;
    std::erase(canvases, this);
    if (!isActive()) return PointerTarget::Leave();

    canvases.push_back(this);
    PointerTarget::Join();
    Input::Attach();    // a new size of the screen comes with the input
    static bool isAttached = [] {
        Frame::Add(Frame::INPUT, [] {
            for (size_t i = 0; i < canvases.size(); ++i) canvases[i]->Fit();
        });
        Graphics::AddOverlay(DrawOverlays);
        return true;
    }();
    (void)isAttached;
    Fit();
}

Canvas& Canvas::rootCanvas() const {
    const Canvas* root = this;
    for (const Transform* at = transform().parent(); at; at = at->parent())
        if (Canvas* above = at->object().GetComponent<Canvas>()) root = above;
    return const_cast<Canvas&>(*root);
}

bool Canvas::isDrawnAlone() const { return overrideSorting || &rootCanvas() == this; }

float Canvas::pixelsPerUnit() const {
    const Canvas& root = rootCanvas();
    return root.renderMode == RenderMode::World ? 1 : root.mScale;
}

Camera* Canvas::eventCamera() const {
    const Canvas& root = rootCanvas();
    if (root.renderMode == RenderMode::Overlay) return nullptr;
    if (root.worldCamera) return root.worldCamera.get();
    return root.renderMode == RenderMode::World ? Camera::main() : nullptr;
}

void Canvas::Fit() {
    if (renderMode == RenderMode::World || &rootCanvas() != this) return;
    Camera* camera = renderMode == RenderMode::Camera ? worldCamera.get() : nullptr;
    Vector2 pixels(Screen::width(), Screen::height());
    if (camera) pixels = {camera->pixelWidth(), camera->pixelHeight()};
    auto* scaler = object().GetComponent<CanvasScaler>();
    if (scaler && scaler->isActive()) mScale = scaler->GetScale(pixels);
    else mScale = designSize.x > 0 && designSize.y > 0 ? std::min(pixels.x / designSize.x, pixels.y / designSize.y) : 1;

    RectTransform& rect = *object().GetOrAddComponent<RectTransform>();
    Transform& place = transform();
    rect.set_sizeDelta(pixels / mScale);
    auto put = [&](const Vector3& position, const Quaternion& rotation, float scale) {
        if (place.position() != position) place.set_position(position);
        if (place.rotation() != rotation) place.set_rotation(rotation);
        if (place.localScale() != Vector3(scale)) place.set_localScale(Vector3(scale));
    };
    if (!camera) return put({pixels * rect.pivot(), 0}, {}, mScale);

    float height = pixels.y / mScale;
    if (camera->transform().IsChildOf(place)) {
        if (camera->orthographic) camera->orthographicSize = height / 2 * place.lossyScale().y;
        return;
    }
    float seen = camera->orthographic ? camera->orthographicSize * 2
                                      : 2 * planeDistance * std::tan(camera->fieldOfView / DEGREES / 2);
    float scale = seen / height;
    Transform& eye = camera->transform();
    Vector3 way((rect.pivot() - Vector2(0.5f)) * pixels / mScale * scale, planeDistance);
    put(eye.position() + eye.rotation() * way, eye.rotation(), scale);
}

void Canvas::Collect() {
    mItems.clear();
    Scope scope;
    RectTransform* rect = RectTransform::Of(&transform());
    if (rect && rect->widget.renderer) mItems.push_back({rect->widget.graphic, rect->widget.renderer, rect, scope, {}});
    for (const Transform* at = &transform(); at; at = at->parent()) {
        const RectTransform* above = RectTransform::Of(at);
        if (!above || !above->widget.group) continue;
        scope.alpha *= above->widget.group->alpha;
        scope.blocks &= above->widget.group->blocksRaycasts;
        if (above->widget.group->ignoreParentGroups) break;
    }
    Collect(transform(), scope, transform().worldToLocal());
}

void Canvas::Collect(const Transform& parent, const Scope& outer, const Matrix4& toCanvas) {
    for (Transform* child : parent.children()) {
        if (!child->object().activeSelf()) continue;
        RectTransform* rect = RectTransform::Of(child);
        if (!rect) {
            Collect(*child, outer, toCanvas);
            continue;
        }
        rect->Place();
        const auto& widget = rect->widget;
        if (widget.canvas && widget.canvas->overrideSorting) continue;
        Scope scope = outer;
        if (const CanvasGroup* group = widget.group) {
            scope.alpha = group->alpha * (group->ignoreParentGroups ? 1 : scope.alpha);
            scope.blocks = group->blocksRaycasts && (group->ignoreParentGroups || scope.blocks);
        }
        Item item{widget.graphic, widget.renderer, rect, scope, {Masking::DRAW, scope.depth, false}};
        bool isMasked = widget.mask && widget.graphic && widget.renderer && scope.depth < MAX_MASKS;
        if (isMasked) {
            item.masking = {Masking::BEGIN, scope.depth, !widget.mask->showMaskGraphic};
            scope.mask = widget.mask;
            ++scope.depth;
        }
        if (widget.renderer) mItems.push_back(item);
        if (widget.rectMask) scope.area = Common(scope.area, AreaOf(*rect, toCanvas * child->localToWorld()));
        Collect(*child, scope, toCanvas);
        if (!isMasked) continue;
        item.masking = {Masking::END, item.scope.depth, true};
        mItems.push_back(item);
    }
}

void Canvas::Refresh() {
    if (!mDrawing) mDrawing = std::make_shared<Drawing>();
    Graphic::RebuildAll();
    Collect();
    float resolution = pixelsPerUnit();
    for (const Item& item : mItems)
        if (item.graphic && (item.graphic->mBuiltFor != item.rect->rect() || item.graphic->mBuiltAt != resolution))
            item.graphic->SetVerticesDirty();
    Graphic::RebuildAll();
    if (HasChanged()) Build();
}

bool Canvas::HasChanged() {
    auto& seen = mDrawing->seen;
    auto now = [](const Item& item) {
        return Drawing::Seen{item, item.renderer->version(), item.rect->transform().version()};
    };
    bool isSame =
        seen.size() == mItems.size() && std::equal(seen.begin(), seen.end(), mItems.begin(),
                                                   [&](auto& before, auto& item) { return before == now(item); });
    for (size_t i = 0; isSame && i < mDrawing->count; ++i)    // materials may have been changed from outside
        isSame = !mDrawing->batches[i].base || mDrawing->batches[i].base->version() == mDrawing->batches[i].baseVersion;
    if (isSame) return false;
    seen.clear();
    for (const Item& item : mItems) seen.push_back(now(item));
    return true;
}

// A material of its own for the batch: the base with the texture, and with the stencil test of its masks.
void Canvas::MakeMaterial(Batch& batch) {
    batch.material = batch.base ? Make<Material>(*batch.base) : Make<Material>(Shader::Find(SHADER));
    if (batch.texture) batch.material->set_mainTexture(batch.texture);
    const Masking& masking = batch.masking;
    if (masking.role == Masking::DRAW && masking.depth == 0) return;
    static const PropertyId reference("_Stencil"), compare("_StencilComp"), operation("_StencilOp"),
        read("_StencilReadMask"), write("_StencilWriteMask"), colors("_ColorMask");
    int own = 1 << masking.depth, outer = own - 1;
    batch.material->SetInt(reference, masking.role == Masking::BEGIN ? outer | own : outer);
    batch.material->SetInt(compare, masking.depth ? Shader::EQUAL : Shader::ALWAYS);
    batch.material->SetInt(read, outer);
    if (masking.role == Masking::DRAW) return;
    batch.material->SetInt(operation, Shader::REPLACE);
    batch.material->SetInt(write, own);
    if (masking.isHidden) batch.material->SetInt(colors, 0);
    batch.material->SetKeyword("ALPHACLIP", masking.role == Masking::BEGIN);
}

// The widget joins the last batch of its kind, unless it lies on something that was drawn after that.
Canvas::Batch& Canvas::FindBatch(const Item& item, const Rect& area) {
    auto& batches = mDrawing->batches;
    size_t& count = mDrawing->count;
    const CanvasRenderer& renderer = *item.renderer;
    for (size_t i = count; i-- > 0 && item.masking.role == Masking::DRAW;) {
        if (batches[i].base == renderer.material() && batches[i].texture == renderer.texture() &&
            batches[i].masking == item.masking && batches[i].mask == item.scope.mask) {
            batches[i].areas.push_back(area);
            return batches[i];
        }
        if (std::any_of(batches[i].areas.begin(), batches[i].areas.end(),
                        [&](const Rect& other) { return Overlap(other, area); }))
            break;
    }
    auto isFit = [&](const Batch& batch) {    // one left from before spares making a material
        return batch.material && batch.base == renderer.material() && batch.texture == renderer.texture() &&
               batch.masking == item.masking && (!batch.base || batch.baseVersion == batch.base->version());
    };
    if (count == batches.size()) batches.emplace_back();
    if (auto known = std::find_if(batches.begin() + std::ptrdiff_t(count), batches.end(), isFit);
        known != batches.end())
        std::swap(batches[count], *known);
    Batch& batch = batches[count++];
    if (!isFit(batch)) {
        batch.base = renderer.material();
        batch.texture = renderer.texture();
        batch.masking = item.masking;
        batch.baseVersion = batch.base ? batch.base->version() : 0;
        MakeMaterial(batch);
    }
    batch.mask = item.scope.mask;
    batch.indices.clear();
    batch.areas.assign(1, area);
    return batch;
}

void Canvas::Build() {
    Drawing& drawing = *mDrawing;
    drawing.count = 0;
    for (auto* list : {&drawing.positions, &drawing.normals}) list->clear();
    for (auto& uvs : drawing.uvs) uvs.clear();
    drawing.tangents.clear();
    drawing.colors.clear();
    drawing.needsAll =
        std::any_of(mItems.begin(), mItems.end(), [](const Item& item) { return bool(item.renderer->material()); });
    Matrix4 toCanvas = transform().worldToLocal();
    float scale = pixelsPerUnit();
    Rect whole = RectTransform::Of(&transform())->rect();
    bool aligns = rootCanvas().renderMode != RenderMode::World;

    for (const Item& item : mItems) {
        const auto& vertices = item.renderer->vertices();
        Matrix4 place = toCanvas * item.rect->transform().localToWorld();
        if (vertices.empty() || !IsFinite(Vector3(place[3]))) continue;
        if (item.renderer->isPixelAligned() && aligns) {
            Vector3 first = TransformPoint(place, vertices[0].position);
            Vector2 pixel = (Vector2(first) - Vector2(whole.x, whole.y)) * scale;
            place[3] += Vector4((glm::round(pixel) - pixel) / scale, 0, 0);
        }
        size_t before = drawing.positions.size();
        Rect area = drawing.Add(item, vertices, place);
        std::span<const uint32_t> indices = item.renderer->indices();
        if (!Covers(item.scope.area, area)) {
            drawing.Shorten(before);
            if (!Overlap(item.scope.area, area)) continue;
            static TriangleClipper& clipper = *new TriangleClipper;
            clipper.Run(vertices, indices, place, item.scope.area);
            if (clipper.vertices().empty()) continue;
            area = drawing.Add(item, clipper.vertices(), Matrix4(1));
            indices = clipper.indices();
        }
        Batch& batch = FindBatch(item, area);
        for (uint32_t index : indices) batch.indices.push_back(uint32_t(before) + index);
    }

    Mesh& mesh = *drawing.mesh;
    mesh.MarkDynamic();
    mesh.set_vertices(drawing.positions);
    mesh.set_colors32(drawing.colors);
    for (int i = 0; i < 4; ++i) mesh.set_uv(drawing.uvs[i], i);
    mesh.set_normals(drawing.normals);
    mesh.set_tangents(drawing.tangents);
    mesh.set_subMeshCount(drawing.count);
    std::vector<Asset<Material>> materials;
    for (size_t i = 0; i < drawing.count; ++i) {
        mesh.set_indices(drawing.batches[i].indices, i);
        materials.push_back(drawing.batches[i].material);
    }
    set_sharedMaterials(std::move(materials));
}

bool Canvas::isSeenByCameras() const { return isDrawnAlone() && rootCanvas().renderMode != RenderMode::Overlay; }

bool Canvas::OnBeforeDrawing() {
    if (!isSeenByCameras()) return true;
    Fit();    // its camera may have moved since
    Refresh();
    return true;
}

const Mesh* Canvas::Shape() const {
    return isSeenByCameras() && mDrawing && mDrawing->count ? mDrawing->mesh.get() : nullptr;
}

Bounds Canvas::bounds() const {
    return mDrawing ? mDrawing->mesh->bounds().Transformed(transform().localToWorld())
                    : Bounds{transform().position(), {}};
}

void Canvas::DrawOverlays() {
    static std::vector<Canvas*>& overlays = *new std::vector<Canvas*>;
    overlays.clear();
    for (Canvas* canvas : canvases)
        if (canvas->rootCanvas().renderMode == RenderMode::Overlay && canvas->isDrawnAlone())
            overlays.push_back(canvas);
    if (overlays.empty()) return;
    auto isBelow = [](Canvas* a, Canvas* b) {
        return std::pair(a->sortingLayer, a->sortingOrder) < std::pair(b->sortingLayer, b->sortingOrder);
    };
    for (size_t i = 1; i < overlays.size(); ++i)    // few, and in order as a rule; a stable sort would allocate
        for (size_t k = i; k > 0 && isBelow(overlays[k], overlays[k - 1]); --k) std::swap(overlays[k], overlays[k - 1]);

    Graphics::SetPixelMatrices();
    for (Canvas* canvas : overlays) {
        canvas->Refresh();
        const Drawing& drawing = *canvas->mDrawing;
        for (size_t i = 0; i < drawing.count; ++i)
            Graphics::DrawMesh(*drawing.mesh, canvas->transform().localToWorld(), *drawing.batches[i].material, int(i));
    }
}

void Canvas::FindHits(const Vector2& position, std::vector<PointerHit>& hits) {
    if (!isDrawnAlone()) return;
    if (auto* caster = object().GetComponent<GraphicRaycaster>(); caster && !caster->isActive()) return;
    Camera* camera = eventCamera();
    if (!camera && rootCanvas().renderMode != RenderMode::Overlay) return;
    Ray ray = camera ? camera->ScreenPointToRay({position, 0}) : Ray{{position, 0}, FORWARD};
    Collect();
    // Of two canvases with the same order the later one is drawn over the other.
    int first = int(std::find(canvases.begin(), canvases.end(), this) - canvases.begin()) << 20;
    Matrix4 toCanvas = transform().worldToLocal();
    for (size_t i = 0; i < mItems.size(); ++i) {
        const Item& item = mItems[i];
        bool isMask = item.masking.role == Masking::BEGIN;
        if (item.masking.role == Masking::END || !item.graphic) continue;
        if (!isMask && (!item.graphic->raycastTarget || !item.scope.blocks)) continue;
        Vector2 local;
        float distance;
        if (!item.rect->Meet(ray, local, distance) || !item.rect->rect().Contains(local) || (camera && distance < 0)) {
            if (isMask)    // nor does the pointer meet what it masks
                while (mItems[i].renderer != item.renderer || mItems[i].masking.role != Masking::END) ++i;
            continue;
        }
        Matrix4 place = toCanvas * item.rect->transform().localToWorld();
        if (!item.scope.area.Contains(Vector2(TransformPoint(place, {local, 0})))) continue;
        if (!item.graphic->raycastTarget || !item.scope.blocks) continue;
        hits.push_back({&item.rect->object(), camera, camera ? camera->depth : 0, sortingLayer * 65536 + sortingOrder,
                        first + int(i), distance});
    }
}

void CanvasGroup::OnActiveChanged() {
    if (auto* widget = RectTransform::WidgetOf(*this)) widget->group = isActive() ? this : nullptr;
}

}
