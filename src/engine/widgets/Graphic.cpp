#include "engine/widgets/Graphic.h"

#include "engine/drawing/Texture2D.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    std::vector<Ref<Graphic>>& changed = *new std::vector<Ref<Graphic>>;
}

RectTransform& Graphic::rectTransform() const { return *object().GetOrAddComponent<RectTransform>(); }
CanvasRenderer& Graphic::canvasRenderer() const { return *object().GetOrAddComponent<CanvasRenderer>(); }
Canvas* Graphic::canvas() const { return object().GetComponentInParent<Canvas>(); }

float Graphic::pixelsPerUnit() const {
    const Canvas* canvas = this->canvas();
    return canvas ? canvas->pixelsPerUnit() : 1;
}

Asset<Texture> Graphic::mainTexture() const { return Texture2D::White(); }

void Graphic::set_color(const Color& color) {
    if (mColor == color) return;
    mColor = color;
    SetVerticesDirty();
}

void Graphic::set_material(Asset<Material> material) {
    mMaterial = std::move(material);
    SetVerticesDirty();
}

void Graphic::OnAwake() {
    rectTransform();
    canvasRenderer();
    auto all = object().GetComponents<Graphic>();
    if (std::ranges::any_of(all, [](Graphic* other) { return other->isActive(); }))
        Log::Warning("Of the texts and pictures on one object only one is shown: " + object().name);
}

void Graphic::OnEnable() {
    RectTransform::Note(*this, &RectTransform::Widget::graphic);
    SetVerticesDirty();
}

void Graphic::OnDisable() {
    if (auto* rect = RectTransform::Of(&transform()); rect && rect->widget.graphic != this) return;    // replaced
    RectTransform::Note(*this, &RectTransform::Widget::graphic);
    if (auto* renderer = object().GetComponent<CanvasRenderer>()) renderer->Clear();
    for (Graphic* other : object().GetComponents<Graphic>())    // one that it had replaced
        if (other->isActive()) return other->Graphic::OnEnable();
}

void Graphic::SetVerticesDirty() {
    mChange.number = ++sChanges;
    if (mChange.isPending || !isActive()) return;
    mChange.isPending = true;
    changed.push_back(this);
}

void Graphic::RebuildAll() {
    // Building a text may renew the font's texture, and then other texts have to be built again. Four rounds at most;
    // the rest follows in the next frame.
    for (int round = 0; round < 4 && !changed.empty(); ++round) {
        size_t count = changed.size();
        for (size_t i = 0; i < count; ++i)
            if (Graphic* graphic = changed[i].get(); graphic && graphic->mChange.isPending) graphic->Rebuild();
        changed.erase(changed.begin(), changed.begin() + std::ptrdiff_t(count));
    }
}

void Graphic::Rebuild() {
    static VertexHelper& mesh = *new VertexHelper;
    mChange.isPending = false;
    if (!isActive()) return;
    mBuiltFor = rectTransform().rect();
    mBuiltAt = pixelsPerUnit();
    mesh.Clear();
    try {
        OnPopulateMesh(mesh);
        for (size_t i = 0; i < object().components().size(); ++i)
            if (auto* modifier = dynamic_cast<MeshModifier*>(object().components()[i]);
                modifier && modifier->isActive())
                modifier->ModifyMesh(mesh);
    } catch (...) { Log::Exception(std::current_exception()); }
    canvasRenderer().SetVertices(mesh);
    canvasRenderer().SetMaterial(mMaterial, mainTexture());
}

void Graphic::OnPopulateMesh(VertexHelper& mesh) { mesh.AddQuad(rectTransform().rect(), {0, 0, 1, 1}, mColor); }

void MeshModifier::SetVerticesDirty() const {
    for (Graphic* graphic : object().GetComponents<Graphic>()) graphic->SetVerticesDirty();
}

}
