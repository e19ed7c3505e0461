#pragma once
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/EventSystem.h"

namespace Orvane {

class CanvasGroup;
class CanvasRenderer;
class Graphic;
class Mask;
class RectTransform;

enum class RenderMode { Overlay, Camera, World };

// Draws the widgets below it, each over the one before, and lets pointers meet them.
// Overlay: straight on the screen, in pixels. Camera: it fills the view of worldCamera, at planeDistance in front of
// it; if that camera is an object below the canvas, the canvas stays, and an orthographic camera is set to see all of
// it. World: it stays where it is put. On the screen it is at least as large as designSize, and larger on the axis on
// which the screen has more room.
class Canvas : public Renderer, public PointerTarget {
public:
    RenderMode renderMode = RenderMode::Overlay;
    Ref<Camera> worldCamera;    // in World mode: the main camera unless set
    float planeDistance = 100;
    Vector2 designSize{1334, 750};
    bool overrideSorting() const { return mOverridesSorting; }
    void set_overrideSorting(bool overrides);    // on: within another canvas it is drawn on its own, by its own order

    float scaleFactor() const { return mScale; }    // screen pixels in one unit
    float pixelsPerUnit() const;
    Canvas& rootCanvas() const;
    Camera* eventCamera() const;    // the camera that shows its widgets; null: they lie right on the screen
    void Fit();                     // takes the size of the screen; done before each frame

    bool OnBeforeDrawing() override;    // builds what cameras draw
    const Mesh* Shape() const override;
    Bounds bounds() const override;
    void FindHits(const Vector2& position, std::vector<PointerHit>& hits) override;

    static constexpr std::string_view SHADER = "Orvane/UI";    // of widgets that have no material

    template <class F> static void Fields(F& field) {
        field("renderMode", &Canvas::renderMode);
        field("worldCamera", &Canvas::worldCamera);
        field("planeDistance", &Canvas::planeDistance);
        field("designSize", &Canvas::designSize);
        field("overrideSorting", &Canvas::overrideSorting, &Canvas::set_overrideSorting);
        field("sortingLayer", &Canvas::sortingLayer);
        field("sortingOrder", &Canvas::sortingOrder);
    }

protected:
    void OnActiveChanged() override;

private:
    // How a drawing uses the stencil buffer: each mask has one bit there while the widgets below it are drawn.
    struct Masking {
        enum Role : uint8_t { DRAW, BEGIN, END } role = DRAW;    // BEGIN and END draw the mask's own graphic
        uint8_t depth = 0;                                       // how many masks are around it
        bool isHidden = false;
        bool operator==(const Masking&) const = default;
    };
    // What widgets inherit from those above them.
    struct Scope {
        float alpha = 1;
        bool blocks = true;
        Rect area{-1e9f, -1e9f, 2e9f, 2e9f};    // on the canvas; what lies outside is cut off
        const Mask* mask = nullptr;             // the innermost mask around them
        uint8_t depth = 0;                      // how many masks are around them
        // The scope around this one, in mScopes, and what this one adds: a group, or a rectangle that cuts.
        uint32_t outer = 0;
        const CanvasGroup* group = nullptr;
        const RectTransform* cut = nullptr;
        bool operator==(const Scope&) const = default;
    };
    struct Item {
        Graphic* graphic;
        CanvasRenderer* renderer;
        RectTransform* rect;
        uint32_t scope;    // in mScopes
        Masking masking;
        bool operator==(const Item&) const = default;
    };
    struct Batch {
        Asset<Material> base;    // null: the default one
        Asset<Texture> texture;
        Masking masking;
        const Mask* mask = nullptr;
        uint64_t baseVersion = 0;
        Asset<Material> material;    // the base with the texture
        std::vector<uint32_t> indices;
        std::vector<Rect> areas;    // the places of its widgets: a later widget on one of them must be drawn after it
    };
    struct Drawing;    // what it has drawn, kept while nothing changes

    bool isDrawnAlone() const;    // with draw calls of its own, not by the canvas above
    bool isSeenByCameras() const;
    void Collect();    // brings mItems and mScopes up to date
    bool HasSameWidgets() const;
    void Gather(const Transform& parent, const RectTransform* around, uint32_t outer);
    void Add(RectTransform& rect, uint32_t outer);    // it and all below it
    void UpdateScopes();
    const Scope& ScopeOf(const Item& item) const { return mScopes[item.scope]; }
    bool HasSameMaterials() const;    // as when the drawing was built
    Color TintOf(const Item& item) const;
    Matrix4 PlaceOf(const Item& item, const Matrix4& toCanvas) const;
    bool Replace(size_t index);
    void Build();
    Batch& FindBatch(const Item& item, const Rect& area);
    static void MakeMaterial(Batch& batch);
    void Refresh();
    void DrawOverlay();
    static void DrawOverlays();

    float mScale = 1;
    bool mOverridesSorting = false;
    Uncopied<std::vector<Item>> mItems;
    Uncopied<std::vector<Scope>> mScopes;

    // What held when mItems were gathered: the order of all children, the versions of the widgets and of the tree, and
    // the canvas's size. If any of it is another now, they are gathered again.
    struct Siblings {
        const Transform* parent;
        std::vector<Transform*> children;
    };
    Uncopied<std::vector<Siblings>> mSiblings;
    uint32_t mWidgetVersion = 0, mTreeVersion = 0;
    Vector2 mSize;
    Uncopied<std::shared_ptr<Drawing>> mDrawing;
};

}
