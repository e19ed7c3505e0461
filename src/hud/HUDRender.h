#pragma once
#include "core/BetterList.h"
#include "hud/HUDMesh.h"

namespace Orvane {

class CommandBuffer;

// The meshes of one owner's quads: one for each atlas, and one for the glyphs, which covers the others.
class HUDRender {
public:
    HUDMesh* QueryMesh(int32_t nAtlasID);    // 0: the glyphs
    HUDMesh* FontMesh();
    void Push(HUDVertex* vertex);    // into the mesh where it belongs
    void OnChangeFont(UIFont* uiFont);
    void FillMesh();                         // builds what has changed
    void RenderTo(CommandBuffer& buffer);    // has to be done again whenever m_bMeshDirty is set
    void FastClearVertex();                  // the same quads will come back in another order
    void Release();

    bool m_bMeshDirty = false;    // a mesh came into use or went out of it since it was recorded

private:
    BetterList<std::shared_ptr<HUDMesh>> m_MeshList;    // all that it has made
    BetterList<HUDMesh*> m_ValidList;                   // those in use
    HUDMesh* m_MeshFont = nullptr;
    HUDMesh* m_curFontMesh = nullptr;    // the same while it is in use
    bool mIsRefilled = false;            // its quads were cleared to come back
};

}
