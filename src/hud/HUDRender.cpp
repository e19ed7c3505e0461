/*
 * Sorts the quads of one owner into meshes by atlas. Push finds or creates the mesh, FillMesh
 * builds the meshes in use and takes the empty ones out of m_ValidList, and RenderTo records the
 * visible ones. Meshes taken out stay in m_MeshList, which owns them, to be used again.
 */
#include "hud/HUDRender.h"

#include "hud/HUDVertex.h"
#include "hud/HudSetting.h"
#include "hud/UIFont.h"

namespace Orvane {

HUDMesh* HUDRender::QueryMesh(int32_t nAtlasID) {
    if (nAtlasID == 0) return FontMesh();
    for (int32_t i = m_ValidList.size; i-- > 0;)
        if (m_ValidList[i]->AtlasID() == nAtlasID) return m_ValidList[i];

    HUDMesh* mesh = nullptr;
    // Takes up a mesh that has left m_ValidList but still has this atlas.
    for (int32_t i = m_MeshList.size; !mesh && i-- > 0;)
        if (m_MeshList[i]->AtlasID() == nAtlasID) mesh = m_MeshList[i].get();
    if (!mesh) {
        m_MeshList.Add(Make<HUDMesh>());
        mesh = m_MeshList[m_MeshList.size - 1].get();
    }
    m_ValidList.Add(mesh);
    m_bMeshDirty = true;
    mesh->SetAtlasID(nAtlasID);
    return mesh;
}

HUDMesh* HUDRender::FontMesh() {
    if (m_curFontMesh) return m_curFontMesh;
    if (!m_MeshFont) {
        m_MeshList.Add(Make<HUDMesh>());
        m_MeshFont = m_MeshList[m_MeshList.size - 1].get();
    }
    m_curFontMesh = m_MeshFont;
    m_ValidList.Add(m_MeshFont);
    m_bMeshDirty = true;
    m_MeshFont->SetFont(HudSetting::Instance()->font());
    return m_MeshFont;
}

void HUDRender::Push(HUDVertex* vertex) {
    vertex->hudMesh = QueryMesh(vertex->AtlasID);
    vertex->hudMesh->PushHUDVertex(vertex);
}

void HUDRender::OnChangeFont(UIFont* uiFont) {
    if (m_MeshFont) m_MeshFont->SetFont(uiFont);
}

void HUDRender::FillMesh() {
    // Runs backwards so that RemoveAt doesn't make the loop skip a mesh.
    for (int32_t i = m_ValidList.size; i-- > 0;) {
        HUDMesh* mesh = m_ValidList[i];
        bool wasVisible = mesh->IsVisible();
        mesh->UpdateLogic();
        if (mesh->IsVisible() != wasVisible) m_bMeshDirty = true;
        if (mesh->SpriteNumb() > 0) continue;
        m_ValidList.RemoveAt(i);
        // With this reset, the next character makes FontMesh add the mesh to m_ValidList again.
        if (mesh == m_curFontMesh) m_curFontMesh = nullptr;
        else mesh->CleanAllVertex();
    }
    if (!std::exchange(mIsRefilled, false)) return;
    for (auto& mesh : m_MeshList)    // meshes to which no quads were added again
        if (mesh->SpriteNumb() == 0) mesh->ReleaseTexture();
}

void HUDRender::RenderTo(CommandBuffer& buffer) {
    m_bMeshDirty = false;
    // Two passes, since m_ValidList is in order of first use and the font's mesh can stand
    // anywhere in it.
    for (bool isFont : {false, true})
        for (HUDMesh* mesh : m_ValidList)
            if ((mesh->AtlasID() == 0) == isFont && mesh->IsVisible()) mesh->RenderTo(buffer);
}

void HUDRender::FastClearVertex() {
    m_curFontMesh = nullptr;
    for (int32_t i = m_ValidList.size; i-- > 0;) m_ValidList[i]->FastClearVertex();
    m_ValidList.Clear();
    m_bMeshDirty = mIsRefilled = true;
}

void HUDRender::Release() {
    for (auto& mesh : m_MeshList) mesh->Release();
    // The other members are plain pointers to these meshes, so they are cleared along with the
    // list.
    m_MeshList.Release();
    m_ValidList.Clear();
    m_MeshFont = m_curFontMesh = nullptr;
}

}
