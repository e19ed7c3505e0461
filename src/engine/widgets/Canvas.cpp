#include "engine/widgets/Canvas.h"

#include <algorithm>

#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/CanvasScaler.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/GraphicRaycaster.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    std::vector<Canvas*>& canvases = *new std::vector<Canvas*>;

    Rect Around(const Vector2& low, const Vector2& high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }
    Rect Common(const Rect& a, const Rect& b) {
        Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
        return Around(low, glm::max(low, Vector2(std::min(a.xMax(), b.xMax()), std::min(a.yMax(), b.yMax()))));
    }
    Rect AreaOf(const RectTransform& rect, const Matrix4& placement) {
        Rect own = rect.rect();
        Vector2 a(TransformPoint(placement, {own.x, own.y, 0})),
            b(TransformPoint(placement, {own.xMax(), own.yMax(), 0}));
        return Around(glm::min(a, b), glm::max(a, b));
    }

    constexpr int MAX_MASKS = 8;    // within one another: the bits of the stencil buffer
}

void Canvas::OnActiveChanged() {
    Renderer::OnActiveChanged();
    RectTransform::Note(*this, &RectTransform::Widget::canvas);
    std::erase(canvases, this);
    if (!isActive()) return PointerTarget::Leave();

    // It is drawn over the others from now on, but below the canvases within it, which may have been active all along.
    std::vector<Canvas*> newest{this};
    for (Canvas* other : canvases)
        if (other->transform().IsChildOf(transform())) newest.push_back(other);
    for (Canvas* canvas : newest) {
        std::erase(canvases, canvas);
        canvases.push_back(canvas);
        canvas->BecomeNewest();
    }
    PointerTarget::Join();
    Input::Attach();    // it tells the size of the screen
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

bool Canvas::isDrawnAlone() const { return mOverridesSorting || &rootCanvas() == this; }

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

void Canvas::set_overrideSorting(bool overrides) {
    mOverridesSorting = overrides;
    RectTransform::WidgetsChanged();
}

void Canvas::Collect() {
    RectTransform::PlaceMoved();
    RectTransform* rect = RectTransform::Of(&transform());
    Vector2 size = rect ? rect->size() : Vector2();    // after a change of parents it's another, and so are the places
    if (std::exchange(mSize, size) != size || !HasSameWidgets()) {
        mWidgetVersion = RectTransform::widgetVersion();
        mTreeVersion = transform().treeVersion();
        mItems.clear();
        mSiblings.clear();
        mScopes.assign(1, {});
        if (rect) Add(*rect, 0);
        else Gather(transform(), nullptr, 0);
    }
    UpdateScopes();
}

bool Canvas::HasSameWidgets() const {
    return mWidgetVersion == RectTransform::widgetVersion() && mTreeVersion == transform().treeVersion() &&
           std::ranges::all_of(mSiblings, [](auto& known) { return known.parent->children() == known.children; });
}

void Canvas::Gather(const Transform& parent, const RectTransform* around, uint32_t outer) {
    if (parent.childCount() > 1) mSiblings.push_back({&parent, parent.children()});
    for (Transform* child : parent.children()) {
        if (!child->object().activeSelf()) continue;
        RectTransform* rect = RectTransform::Of(child);
        if (!rect) {
            Gather(*child, nullptr, outer);
            continue;
        }
        rect->Place(around);
        if (!rect->widget.canvas || !rect->widget.canvas->overrideSorting()) Add(*rect, outer);
    }
}

void Canvas::Add(RectTransform& rect, uint32_t outer) {
    auto add = [this](uint32_t outer) -> Scope& {
        Scope scope = mScopes[outer];
        scope.outer = outer;
        scope.group = nullptr;
        scope.cut = nullptr;
        return mScopes.emplace_back(scope);
    };
    auto last = [this] { return uint32_t(mScopes.size() - 1); };
    const auto& widget = rect.widget;
    uint32_t own = outer;
    if (widget.group) {
        add(outer).group = widget.group;
        own = last();
    }
    uint8_t depth = mScopes[own].depth;
    Item item{widget.graphic, widget.renderer, &rect, own, {Masking::DRAW, depth, false}};
    bool isMasked = widget.mask && widget.graphic && widget.renderer && depth < MAX_MASKS;
    if (isMasked) item.masking = {Masking::BEGIN, depth, !widget.mask->showMaskGraphic()};
    if (widget.renderer) mItems.push_back(item);
    if (isMasked || widget.rectMask) {
        Scope& scope = add(own);
        if (isMasked) scope.mask = widget.mask, ++scope.depth;
        if (widget.rectMask) scope.cut = &rect;
        own = last();
    }
    if (!rect.transform().children().empty()) Gather(rect.transform(), &rect, own);
    if (!isMasked) return;
    item.masking = {Masking::END, depth, true};
    mItems.push_back(item);
}

// Groups fade and masks move without a word, so what comes from them is calculated each time.
void Canvas::UpdateScopes() {
    Scope& all = mScopes[0];
    all.alpha = 1;
    all.blocks = true;
    for (const Transform* at = transform().parent(); at; at = at->parent()) {
        const RectTransform* above = RectTransform::Of(at);
        if (!above || !above->widget.group) continue;
        all.alpha *= above->widget.group->alpha;
        all.blocks &= above->widget.group->blocksRaycasts;
        if (above->widget.group->ignoreParentGroups()) break;
    }
    for (size_t i = 1; i < mScopes.size(); ++i) {
        Scope& scope = mScopes[i];
        const Scope& outer = mScopes[scope.outer];
        const CanvasGroup* group = scope.group;
        bool isFree = group && group->ignoreParentGroups();
        scope.alpha = (group ? group->alpha : 1) * (isFree ? 1 : outer.alpha);
        scope.blocks = (!group || group->blocksRaycasts) && (isFree || outer.blocks);
        scope.area = outer.area;
        if (const RectTransform* cut = scope.cut)
            scope.area = Common(outer.area, AreaOf(*cut, transform().worldToLocal() * cut->transform().localToWorld()));
    }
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
    for (Canvas* canvas : overlays) canvas->DrawOverlay();
}

void Canvas::FindHits(const Vector2& position, std::vector<PointerHit>& hits) {
    if (!isDrawnAlone()) return;
    if (auto* caster = object().GetComponent<GraphicRaycaster>(); caster && !caster->isActive()) return;
    Camera* camera = eventCamera();
    if (!camera && rootCanvas().renderMode != RenderMode::Overlay) return;
    Ray ray = camera ? camera->PointerToRay(position) : Ray{{position, 0}, FORWARD};
    Collect();
    // Of two canvases with the same order the nearer one is drawn over the other, or else the later one.
    float away = 0;
    if (camera) {
        const Transform& eye = camera->transform();
        Vector3 way = bounds().center - eye.position();
        away = camera->orthographic ? glm::dot(way, eye.forward()) : glm::length(way);
    }
    int first = int(std::find(canvases.begin(), canvases.end(), this) - canvases.begin()) << 20;
    Matrix4 toCanvas = transform().worldToLocal();
    for (size_t i = 0; i < mItems.size(); ++i) {
        const Item& item = mItems[i];
        bool isMask = item.masking.role == Masking::BEGIN;
        if (item.masking.role == Masking::END || !item.graphic) continue;
        const Scope& scope = ScopeOf(item);
        if (!isMask && (!item.graphic->raycastTarget || !scope.blocks)) continue;
        Vector2 local;
        float distance;
        if (!item.rect->Meet(ray, local, distance) || !item.rect->rect().Contains(local) || (camera && distance < 0)) {
            if (isMask)    // outside of a mask the pointer misses all that it masks, too
                while (mItems[i].renderer != item.renderer || mItems[i].masking.role != Masking::END) ++i;
            continue;
        }
        Matrix4 place = toCanvas * item.rect->transform().localToWorld();
        if (!scope.area.Contains(Vector2(TransformPoint(place, {local, 0})))) continue;
        if (!item.graphic->raycastTarget || !scope.blocks) continue;
        hits.push_back({&item.rect->object(), camera, camera ? camera->depth : 0, sortingLayer * 65536 + sortingOrder,
                        first + int(i), away});
    }
}

}
