#pragma once
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/StreamVertex.h"
#include "engine/objects/Component.h"
#include "engine/objects/TransformWatch.h"

namespace Orvane {

class Camera;

// A component that cameras draw: a mesh, with one material for each of its sub-meshes. Further materials draw the last
// sub-mesh again. The results of the virtual functions below are kept, and asked for again only when OnBeforeDrawing
// returns true, the transform has moved, the content of the mesh has changed, or Changed() was called.
class Renderer : public Component, protected TransformWatch {
public:
    // Called once a frame before the cameras draw, until it returns false; then again after it has become active anew.
    virtual bool OnBeforeDrawing() { return false; }
    virtual const Mesh* Shape() const = 0;              // what to draw now; null: nothing, or quads
    virtual const Matrix4& Placement() const;           // from the mesh to the world
    virtual Bounds bounds() const;                      // in the world
    virtual int32_t FirstBone() const { return -1; }    // as RendererList::AddBones gave it in this frame; -1: no bones

    // Instead of a mesh: quads that are new each time. They are written straight into the device's memory, for each
    // camera that sees them; those that follow each other with one material are drawn at once.
    virtual size_t QuadCount() const { return 0; }
    virtual void WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const {    // four for each
        (void)corners, (void)camera;
    }

    const std::vector<Asset<Material>>& sharedMaterials() const { return mMaterials; }
    void set_sharedMaterials(std::vector<Asset<Material>> materials) {
        mMaterials = std::move(materials);
        mMaterials.own.clear();
        Changed();
    }
    Asset<Material> sharedMaterial() const { return mMaterials.empty() ? Asset<Material>() : mMaterials[0]; }
    void set_sharedMaterial(Asset<Material> material);
    // Own copies, made when first asked for: changing them changes this renderer alone.
    const std::vector<Asset<Material>>& materials();
    Asset<Material> material() { return materials().empty() ? Asset<Material>() : mMaterials[0]; }
    void set_materials(std::vector<Asset<Material>> materials) { set_sharedMaterials(std::move(materials)); }
    void set_material(Asset<Material> material) { set_sharedMaterial(std::move(material)); }

    PropertyBlock properties;    // values that hold over those of the materials

    int lightmapIndex = -1;    // its place in Graphics::lightmaps
    Vector4 lightmapScaleOffset{1, 1, 0, 0};
    int sortingLayer = 0;                          // higher ones are drawn later, whatever the distance
    int sortingOrder = 0;                          // the same within a layer
    void OnSortingGroupChanged() { Changed(); }    // called when a SortingGroup above it comes or goes

    bool castsShadows = true, receivesShadows = true;            // of lights with shadows
    bool usesLightProbes = true, usesReflectionProbes = true;    // kept for scripts: there are no probes yet

    template <class F> static void Fields(F& field) {
        field("materials", &Renderer::sharedMaterials, &Renderer::set_sharedMaterials);
        field("lightmapIndex", &Renderer::lightmapIndex);
        field("lightmapScaleOffset", &Renderer::lightmapScaleOffset);
        field("sortingLayer", &Renderer::sortingLayer);
        field("sortingOrder", &Renderer::sortingOrder);
        field("castsShadows", &Renderer::castsShadows);
        field("receivesShadows", &Renderer::receivesShadows);
        field("usesLightProbes", &Renderer::usesLightProbes);
        field("usesReflectionProbes", &Renderer::usesReflectionProbes);
    }

protected:
    Renderer();
    void OnActiveChanged() override;
    void BecomeNewest() { mTurn.number = ++sNumbers; }    // from now on it is drawn over renderers that sort like it

private:
    friend class DrawQueue;
    friend class RendererList;
    struct Materials : std::vector<Asset<Material>> {
        std::vector<int> own;    // the ids of those that are its renderer's own copies
        Materials() = default;
        Materials(const Materials& other);    // copies these once more
        using vector::operator=;
    };
    struct Turn {
        uint64_t number = ++sNumbers;    // of two that sort alike the one with the lower number is drawn first
        uint32_t asked = 0;              // number of the RendererList::Prepare that called OnBeforeDrawing last
    };
    Materials mMaterials;
    Uncopied<Turn> mTurn;
    size_t mIndex = 0;    // its place in rendererList
    static inline uint64_t sNumbers = 0;
};

}
