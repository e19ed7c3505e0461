#pragma once
#include "engine/drawing/Material.h"
#include "engine/objects/Behaviour.h"
#include "engine/widgets/VertexHelper.h"

namespace Orvane {

class Canvas;
class CanvasRenderer;
class RectTransform;

// A widget that shows something. What it shows is built anew before the next drawing after a change.
class Graphic : public Behaviour {
public:
    const Color& color() const { return mColor; }
    void set_color(const Color& color);
    bool raycastTarget = true;    // pointers meet it
    const Asset<Material>& material() const { return mMaterial; }
    void set_material(Asset<Material> material);    // none: the one of all widgets
    virtual Asset<Texture> mainTexture() const;     // white unless a kind of widget has its own

    RectTransform& rectTransform() const;
    CanvasRenderer& canvasRenderer() const;
    Canvas* canvas() const;         // the canvas that draws it, or null
    float pixelsPerUnit() const;    // screen pixels in a unit of its canvas

    // Called after every change of the content, the font or the size.
    virtual void SetVerticesDirty();
    virtual void OnPopulateMesh(VertexHelper& mesh);    // makes its vertices, in the space of its rectangle
    virtual float preferredWidth() const { return 0; }
    virtual float preferredHeight() const { return 0; }
    virtual void SetNativeSize() {}
    uint32_t changes() const { return mChange.number; }    // new after each change, and never another graphic's

    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;

    template <class F> static void Fields(F& field) {
        field("color", &Graphic::color, &Graphic::set_color);
        field("material", &Graphic::material, &Graphic::set_material);
        field("raycastTarget", &Graphic::raycastTarget);
    }

protected:
    Graphic() = default;    // a widget is of some kind

private:
    friend class Canvas;
    static void RebuildAll();    // those that have changed
    void Rebuild();

    Color mColor;
    Asset<Material> mMaterial;
    struct Change {
        uint32_t number = ++sChanges;
        bool isPending = false;    // it has yet to be built
    };
    Uncopied<Change> mChange;    // the last one
    static inline uint32_t sChanges = 0;
    Rect mBuiltFor;    // the rectangle and resolution of the last building
    float mBuiltAt = 0;
};

using MaskableGraphic = Graphic;

// Changes what the graphics of its object have built.
class MeshModifier : public Component {
public:
    virtual void ModifyMesh(VertexHelper& mesh) = 0;
    void SetVerticesDirty() const;    // to be called when a setting of the modifier has changed

protected:
    void OnActiveChanged() override { SetVerticesDirty(); }
};

}
