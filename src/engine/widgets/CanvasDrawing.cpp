#include <algorithm>

#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/TriangleClipper.h"

namespace Orvane {

namespace {
    bool Overlap(const Rect& a, const Rect& b) {
        return a.x < b.xMax() && b.x < a.xMax() && a.y < b.yMax() && b.y < a.yMax();
    }
    bool Covers(const Rect& outer, const Rect& inner) {
        return inner.x >= outer.x && inner.y >= outer.y && inner.xMax() <= outer.xMax() && inner.yMax() <= outer.yMax();
    }
}

// What a canvas has drawn, kept while nothing changes: one mesh, with a sub-mesh for each batch.
struct Canvas::Drawing {
    static constexpr size_t NONE = size_t(-1);    // the batch of what isn't seen
    struct Part {                                 // what one widget has in it
        Item item;
        uint64_t version;
        uint32_t place;
        uint32_t first = 0, count = 0;    // vertices; none: it isn't seen, or a mask has cut it
        size_t batch = NONE, firstIndex = 0;
        Rect area{};
    };
    std::vector<Part> parts;
    std::vector<Scope> scopes;
    Vector2 size;                  // of the canvas, from whose corner texts lie on whole pixels
    std::vector<Batch> batches;    // the first `count` count; the others keep their memory
    size_t count = 0;
    std::shared_ptr<Mesh> mesh = Make<Mesh>();
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Color32> colors;
    std::vector<Vector2> uvs[4];
    bool needsAll = false;    // a widget has a material of its own, which may read every channel
    bool hasMoved = true, hasNewColors = true, hasNewUvs = true;    // since they were shown last

    void Resize(size_t vertices);
    Rect Write(size_t first, Color tint, std::span<const UIVertex> vertices, const Matrix4& place);
    void ShowVertices();
    bool KeepsOrder(size_t index, const Rect& area) const;
};

void Canvas::Drawing::Resize(size_t vertices) {
    hasMoved = hasNewColors = hasNewUvs = true;
    positions.resize(vertices);
    colors.resize(vertices);
    uvs[0].resize(vertices);
    size_t others = needsAll ? vertices : 0;
    for (int i = 1; i < 4; ++i) uvs[i].resize(others);
    normals.resize(others);
    tangents.resize(others);
}

// Returns the area that they cover.
Rect Canvas::Drawing::Write(size_t first, Color tint, std::span<const UIVertex> vertices, const Matrix4& place) {
    Vector2 low(INFINITY), high(-INFINITY);
    bool isTinted = tint != Color();
    auto put = [](auto& old, const auto& now, bool& isNew) {
        isNew |= old != now;
        old = now;
    };
    for (size_t i = 0; i < vertices.size(); ++i) {
        const UIVertex& vertex = vertices[i];
        Vector3 position = TransformPoint(place, vertex.position);
        put(positions[first + i], position, hasMoved);
        low = glm::min(low, Vector2(position));
        high = glm::max(high, Vector2(position));
        put(uvs[0][first + i], vertex.uv0, hasNewUvs);
        Color32 color = vertex.color;
        if (isTinted) {
            Color own = color;
            color = Color{own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a};
        }
        put(colors[first + i], color, hasNewColors);
    }
    for (size_t i = 0; needsAll && i < vertices.size(); ++i) {
        uvs[1][first + i] = vertices[i].uv1;
        uvs[2][first + i] = vertices[i].uv2;
        uvs[3][first + i] = vertices[i].uv3;
        normals[first + i] = vertices[i].normal;
        tangents[first + i] = vertices[i].tangent;
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Canvas::Drawing::ShowVertices() {
    if (std::exchange(hasMoved, false)) mesh->set_vertices(positions);
    if (std::exchange(hasNewColors, false)) mesh->set_colors32(colors);
    if (std::exchange(hasNewUvs, false)) mesh->set_uv(uvs[0]);
    if (!needsAll && mesh->normals().empty()) return;
    for (int i = 1; i < 4; ++i) mesh->set_uv(uvs[i], i);
    mesh->set_normals(normals);
    mesh->set_tangents(tangents);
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

    if (mItems.size() != mDrawing->parts.size() || mScopes != mDrawing->scopes || mSize != mDrawing->size ||
        !HasSameMaterials())
        return Build();
    bool hasChanged = false;
    for (size_t i = 0; i < mItems.size(); ++i) {
        const Drawing::Part& part = mDrawing->parts[i];
        if (part.item != mItems[i]) return Build();
        if (part.version == mItems[i].renderer->version() && part.place == mItems[i].rect->transform().version())
            continue;
        if (!Replace(i)) return Build();
        hasChanged = true;
    }
    if (hasChanged) mDrawing->ShowVertices();
}

bool Canvas::HasSameMaterials() const {
    const Drawing& drawing = *mDrawing;
    for (size_t i = 0; i < drawing.count; ++i)    // materials may have been changed from outside
        if (const Batch& batch = drawing.batches[i]; batch.base && batch.base->version() != batch.baseVersion)
            return false;
    return true;
}

Color Canvas::TintOf(const Item& item) const {
    Color tint = item.renderer->color();
    tint.a *= ScopeOf(item).alpha;
    return tint;
}

Matrix4 Canvas::PlaceOf(const Item& item, const Matrix4& toCanvas) const {
    Matrix4 place = toCanvas * item.rect->transform().localToWorld();
    if (!item.renderer->isPixelAligned() || item.renderer->vertices().empty() ||
        rootCanvas().renderMode == RenderMode::World)
        return place;
    const RectTransform* own = RectTransform::Of(&transform());
    if (!own) return place;
    Rect whole = own->rect();
    float scale = pixelsPerUnit();
    Vector3 first = TransformPoint(place, item.renderer->vertices()[0].position);
    Vector2 pixel = (Vector2(first) - Vector2(whole.x, whole.y)) * scale;
    place[3] += Vector4((glm::round(pixel) - pixel) / scale, 0, 0);
    return place;
}

// Draws one widget anew in its old place in the mesh. False when it needs another: then everything is built.
bool Canvas::Replace(size_t index) {
    Drawing& drawing = *mDrawing;
    Drawing::Part& part = drawing.parts[index];
    const Item& item = mItems[index];
    auto& vertices = item.renderer->vertices();
    if (vertices.size() != part.count) return false;
    if (part.count > 0) {
        const Batch& batch = drawing.batches[part.batch];
        auto& indices = item.renderer->indices();
        if (batch.base != item.renderer->material() || batch.texture != item.renderer->texture() ||
            part.firstIndex + indices.size() > batch.indices.size())
            return false;
        for (size_t i = 0; i < indices.size(); ++i)
            if (batch.indices[part.firstIndex + i] != part.first + indices[i]) return false;
        Matrix4 place = PlaceOf(item, transform().worldToLocal());
        if (!IsFinite(Vector3(place[3]))) return false;
        Rect area = drawing.Write(part.first, TintOf(item), vertices, place);
        if (!Covers(ScopeOf(item).area, area)) return false;
        if (!Covers(part.area, area)) {
            if (!drawing.KeepsOrder(index, area)) return false;
            part.area = area;
        }
    }
    part.version = item.renderer->version();
    part.place = item.rect->transform().version();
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

// Whether a part may cover `area` without a change of the batches: it still lies over those before it, and below the
// others.
bool Canvas::Drawing::KeepsOrder(size_t index, const Rect& area) const {
    const size_t batch = parts[index].batch;
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i].batch != NONE && parts[i].batch != batch && (i < index) != (parts[i].batch < batch) &&
            Overlap(parts[i].area, area))
            return false;
    return true;
}

// The widget joins the last batch of its kind, unless it lies on something that was drawn after that.
Canvas::Batch& Canvas::FindBatch(const Item& item, const Rect& area) {
    auto& batches = mDrawing->batches;
    size_t& count = mDrawing->count;
    const CanvasRenderer& renderer = *item.renderer;
    for (size_t i = count; i-- > 0 && item.masking.role == Masking::DRAW;) {
        if (batches[i].base == renderer.material() && batches[i].texture == renderer.texture() &&
            batches[i].masking == item.masking && batches[i].mask == ScopeOf(item).mask) {
            batches[i].areas.push_back(area);
            return batches[i];
        }
        if (std::any_of(batches[i].areas.begin(), batches[i].areas.end(),
                        [&](const Rect& other) { return Overlap(other, area); }))
            break;
    }
    auto isFit = [&](const Batch& batch) {    // a batch of an earlier frame that has the right material already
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
    batch.mask = ScopeOf(item).mask;
    batch.indices.clear();
    batch.areas.assign(1, area);
    return batch;
}

void Canvas::Build() {
    Drawing& drawing = *mDrawing;
    drawing.count = 0;
    drawing.parts.clear();
    drawing.scopes = mScopes;
    drawing.size = mSize;
    drawing.needsAll =
        std::any_of(mItems.begin(), mItems.end(), [](const Item& item) { return bool(item.renderer->material()); });
    drawing.Resize(0);
    Matrix4 toCanvas = transform().worldToLocal();

    for (const Item& item : mItems) {
        Drawing::Part& part =
            drawing.parts.emplace_back(Drawing::Part{item, item.renderer->version(), item.rect->transform().version()});
        std::span<const UIVertex> vertices = item.renderer->vertices();
        std::span<const uint32_t> indices = item.renderer->indices();
        Matrix4 place = PlaceOf(item, toCanvas);
        if (vertices.empty() || !IsFinite(Vector3(place[3]))) continue;
        size_t first = drawing.positions.size();
        drawing.Resize(first + vertices.size());
        const Color tint = TintOf(item);
        const Rect& allowed = ScopeOf(item).area;
        Rect area = drawing.Write(first, tint, vertices, place);
        bool isWhole = Covers(allowed, area);
        if (!isWhole) {
            static TriangleClipper& clipper = *new TriangleClipper;
            if (Overlap(allowed, area)) clipper.Run(vertices, indices, place, allowed);
            else clipper.Clear();
            vertices = clipper.vertices();
            indices = clipper.indices();
            drawing.Resize(first + vertices.size());
            if (vertices.empty()) continue;
            area = drawing.Write(first, tint, vertices, Matrix4(1));
        }
        Batch& batch = FindBatch(item, area);
        part.batch = size_t(&batch - drawing.batches.data());
        part.area = area;
        if (isWhole) {
            part.first = uint32_t(first);
            part.count = uint32_t(vertices.size());
            part.firstIndex = batch.indices.size();
        }
        for (uint32_t index : indices) batch.indices.push_back(uint32_t(first) + index);
    }

    drawing.mesh->MarkDynamic();
    drawing.ShowVertices();
    drawing.mesh->set_subMeshCount(drawing.count);
    for (size_t i = 0; i < drawing.count; ++i) drawing.mesh->set_indices(drawing.batches[i].indices, i);
    auto isShown = [](const Asset<Material>& shown, const Batch& batch) { return shown == batch.material; };
    auto end = drawing.batches.begin() + std::ptrdiff_t(drawing.count);
    if (std::equal(sharedMaterials().begin(), sharedMaterials().end(), drawing.batches.begin(), end, isShown)) return;
    std::vector<Asset<Material>> materials;
    for (auto batch = drawing.batches.begin(); batch != end; ++batch) materials.push_back(batch->material);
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

// Around the middle of the root, by whose distance cameras sort: what lies in one plane is equally far.
Bounds Canvas::bounds() const {
    const Transform& root = rootCanvas().transform();
    const RectTransform* rect = RectTransform::Of(&root);
    Vector3 middle = rect ? root.TransformPoint({rect->rect().center(), 0}) : root.position();
    if (!mDrawing) return {middle, {}};
    Bounds drawn = mDrawing->mesh->bounds().Transformed(transform().localToWorld());
    return {middle, glm::abs(drawn.center - middle) + drawn.extents};
}

void Canvas::DrawOverlay() {
    Refresh();
    for (size_t i = 0; i < mDrawing->count; ++i)
        Graphics::DrawMesh(*mDrawing->mesh, transform().localToWorld(), *mDrawing->batches[i].material, int(i));
}

}
