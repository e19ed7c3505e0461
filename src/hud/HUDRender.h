#pragma once
#include "core/BetterList.h"
#include "hud/HUDMesh.h"

namespace Orvane {

class CommandBuffer;

// The meshes for the quads of one owner: one for each atlas, and one for characters, which is drawn above the others.
class HUDRender {
public:
    HUDMesh* QueryMesh(int32_t nAtlasID);    // 0: characters
    HUDMesh* FontMesh();
    void Push(HUDVertex* vertex);    // adds the quad to the mesh of its atlas
    void OnChangeFont(UIFont* uiFont);
    void FillMesh();                         // builds the meshes that have changed
    void RenderTo(CommandBuffer& buffer);    // records all meshes; needed again whenever m_bMeshDirty is set
    void FastClearVertex();                  // removes all quads; the caller adds the same ones again in another order
    void Release();

    bool m_bMeshDirty = false;    // a mesh has been added or removed since the last recording

private:
    BetterList<std::shared_ptr<HUDMesh>> m_MeshList;    // all meshes, also unused ones
    BetterList<HUDMesh*> m_ValidList;                   // meshes in use
    HUDMesh* m_MeshFont = nullptr;
    HUDMesh* m_curFontMesh = nullptr;    // m_MeshFont while it is in use, else null
    bool mIsRefilled = false;            // FastClearVertex was called since the last FillMesh
};

}
