/*
 * Gathers quads in m_SpriteVertex and turns them into one mesh with one material, whose texture
 * comes from an atlas or, if mAtlasID is 0, from a font. Changes to the quads set flags, and
 * UpdateLogic does the work later: mDirty makes it rebuild the vertex buffers, mHasMoved alone
 * just sends the positions again. It must run before RenderTo, because it makes the mesh. Quad i
 * owns elements 4 * i to 4 * i + 3 of the vertex buffers, an order that FillVertex, MoveHUDVertex
 * and AdjustIndexs share.
 */
#include "hud/HUDMesh.h"

#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Screen.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDVertex.h"
#include "hud/HudSetting.h"
#include "hud/UIFont.h"

namespace Orvane {

namespace {
    constexpr const char* SPRITE_SHADER = "Orvane/Unlit/HUDSprite";
    constexpr const char* FONT_SHADER = "Orvane/Unlit/HUDFont";

    void CopyTexture(const Material& from, Material& to) {
        to.set_mainTexture(from.mainTexture());
        to.set_mainTextureOffset(from.mainTextureOffset());
        to.set_mainTextureScale(from.mainTextureScale());
    }
}

bool HUDMesh::MakeMaterial(const char* shader, const char* complaint) {
    if (m_mat) return true;
    // The shader may not be known yet, so later calls try again; the error is logged only once per
    // mesh.
    if (auto known = HudSetting::Instance()->GetHudShader(shader)) m_mat = Make<Material>(known);
    else if (!std::exchange(mHasComplained, true)) LogHelper::Error(std::string(complaint) + shader);
    return bool(m_mat);
}

void HUDMesh::SetAtlasID(int32_t nAtlasID) {
    // Must come before the new number is stored, because ReleaseTexture gives back the atlas in
    // mAtlasID.
    if (mAtlasID != 0 && mAtlasID != nAtlasID) ReleaseTexture();
    mAtlasID = nAtlasID;
    MakeMaterial(SPRITE_SHADER, "Can not find ");
    if (nAtlasID != 0) QueryTexture();
}

void HUDMesh::SetFont(UIFont* font) {
    mFont = font;
    if (!MakeMaterial(FONT_SHADER, "shader can not find ") || !font) return;
    if (auto material = font->material()) CopyTexture(*material, *m_mat);
}

void HUDMesh::QueryTexture() {
    if (m_bQueryTexture || mAtlasID == 0) return;
    // The flag pairs one request with one release, although each new quad calls this.
    m_bQueryTexture = true;
    CAtlasMng::Instance()->QueryAtlasByID(mAtlasID, Bind<&HUDMesh::OnLoadHudAtlas>(this));
    OnLoadHudAtlas();
}

void HUDMesh::ReleaseTexture() {
    if (std::exchange(m_bQueryTexture, false)) CAtlasMng::Instance()->ReleaseAtlasByID(mAtlasID);
}

void HUDMesh::OnLoadHudAtlas() {
    if (mAtlasID != 0) {
        auto atlas = CAtlasMng::Instance()->GetAtlasByID(mAtlasID);
        if (atlas && MakeMaterial(SPRITE_SHADER, "Can not find ")) m_mat->set_mainTexture(atlas->mainTexture);
        mDirty = true;    // it can be shown from now on
        return;
    }
    if (!mFont) mFont = HudSetting::Instance()->font();    // the font may be loaded later than the mesh is made
    auto material = mFont ? mFont->material() : Asset<Material>();
    if (material && MakeMaterial(FONT_SHADER, "shader can not find:")) CopyTexture(*material, *m_mat);
}

void HUDMesh::PushHUDVertex(HUDVertex* v) {
    v->m_hudVertexIndex = m_SpriteVertex.size;
    m_SpriteVertex.Add(v);
    mDirty = true;
    QueryTexture();
}

void HUDMesh::EraseHUDVertex(HUDVertex* v) {
    int32_t i = v->m_hudVertexIndex;
    // The stored index is only a hint. If another quad lies there, the search runs backwards
    // through the whole list.
    if (i < 0 || i >= m_SpriteVertex.size || m_SpriteVertex[i] != v) i = m_SpriteVertex.size - 1;
    while (i >= 0 && m_SpriteVertex[i] != v) --i;
    if (i < 0) return;
    // The slot stays, so the other indices remain right. FillVertex dereferences every slot, so
    // UpdateLogic must close the gap before the rebuild.
    m_SpriteVertex[i] = nullptr;
    mDirty = mHaveNullVertex = true;
}

void HUDMesh::MoveHUDVertex(HUDVertex* v) {
    int32_t i = v->m_hudVertexIndex;
    if (mDirty || i < 0 || i >= m_SpriteVertex.size || m_SpriteVertex[i] != v) return VertexDirty();
    // The four corners share this position and are set apart by mOffset, so a move of quad 3
    // rewrites elements 12 to 15.
    std::fill_n(&mVerts[4 * i], 4, v->WorldPos);
    mHasMoved = true;
}

void HUDMesh::CleanAllVertex() {
    FastClearVertex();
    ReleaseTexture();
}

void HUDMesh::FastClearVertex() {
    for (HUDVertex* vertex : m_SpriteVertex)
        if (vertex && vertex->hudMesh == this) vertex->hudMesh = nullptr;
    m_SpriteVertex.Clear();
    mHaveNullVertex = false;
    mDirty = true;
}

void HUDMesh::Release() {
    CleanAllVertex();
    Destroy(m_Mesh);
    Destroy(m_mat);
    m_Mesh = {};
    m_mat = {};
    mIsVisible = false;
}

void HUDMesh::RenderTo(CommandBuffer& buffer) const { buffer.DrawMesh(m_Mesh, Matrix4(1), m_mat); }

void HUDMesh::UpdateLogic() {
    Camera* ui = GlobalContext::mUiCamera.get();
    if (!ui) return;
    // World units per pixel: the size is half the height of the view, so 5 on a screen of 1000
    // pixels gives 0.01.
    float unit = 2 * ui->orthographicSize / float(Screen::height());
    if (mDirty || mUnit != unit) {
        if (std::exchange(mHaveNullVertex, false)) m_SpriteVertex.ClearNullItem();
        mUnit = unit;
        UpdateMesh();
    } else if (mHasMoved) m_Mesh->set_vertices(mVerts.buffer);
    mHasMoved = false;
    OnLoadHudAtlas();
    m_nOldSpriteNumb = m_SpriteVertex.size;
    mIsVisible = m_nOldSpriteNumb > 0 && m_mat && m_mat->mainTexture();
    // Comes last because OnLoadHudAtlas sets mDirty again; otherwise an atlas mesh would be
    // rebuilt on each call.
    mDirty = false;
}

void HUDMesh::UpdateMesh() {
    // The last run set the size to the capacity, so this is the old capacity, or 0 at first.
    int32_t before = mVerts.size;
    FillVertex();

    // The mesh gets the whole buffers: the unused rest repeats the last vertex and is invisible.
    int32_t used = mVerts.size, capacity = int32_t(mVerts.buffer.size());
    // With 8 of 16 elements used, 8 to 15 repeat element 7, so triangles among them have no area.
    auto fill = [&](auto& list) {
        if (used > 0) std::fill(list.buffer.begin() + used, list.buffer.end(), list[used - 1]);
        list.size = capacity;
    };
    fill(mVerts), fill(mOffset), fill(mUvs), fill(mCols);
    bool hasGrown = capacity != before;
    if (hasGrown) AdjustIndexs(used);

    if (!m_Mesh) {
        auto mesh = Make<Mesh>();
        mesh->name = "hud_mesh";
        mesh->MarkDynamic();
        m_Mesh = mesh;
        hasGrown = true;
    } else if (hasGrown) m_Mesh->Clear();
    m_Mesh->set_vertices(mVerts.buffer);
    m_Mesh->set_uv(mUvs.buffer, 0);
    m_Mesh->set_uv(mOffset.buffer, 1);
    m_Mesh->set_colors32(mCols.buffer);
    if (hasGrown) m_Mesh->set_indices(mIndices.buffer);
}

void HUDMesh::PrepareWrite(int32_t nVertexNumb) {
    mVerts.CleanPreWrite(nVertexNumb);
    mOffset.CleanPreWrite(nVertexNumb);
    mUvs.CleanPreWrite(nVertexNumb);
    mCols.CleanPreWrite(nVertexNumb);
}

void HUDMesh::FillVertex() {
    int32_t count = m_SpriteVertex.size;
    PrepareWrite(4 * count);
    Vector3* vert = mVerts.buffer.data();
    Vector2* offset = mOffset.buffer.data();
    Vector2* uv = mUvs.buffer.data();
    Color32* col = mCols.buffer.data();
    for (int32_t i = 0; i < count; ++i) {
        HUDVertex& v = *m_SpriteVertex[i];
        v.m_hudVertexIndex = i;
        *vert++ = v.WorldPos, *vert++ = v.WorldPos, *vert++ = v.WorldPos, *vert++ = v.WorldPos;
        // An unknown sprite has no texture: with scale 0 it is invisible.
        float scale = mAtlasID == 0 && !v.IsChar() ? 0 : v.scale * mUnit;
        // Move ignores the scale of the quad, Offset grows with it: with mUnit 0.01, scale 2,
        // Move.x 10 and Offset.x 5, x is 0.1 + 0.1 = 0.2.
        Vector2 origin = v.Move * mUnit + v.Offset * scale;
        *offset++ = origin + v.vecLD * scale;
        *offset++ = origin + v.vecLU * scale;
        *offset++ = origin + v.vecRU * scale;
        *offset++ = origin + v.vecRD * scale;
        *uv++ = v.uvLD, *uv++ = v.uvLU, *uv++ = v.uvRU, *uv++ = v.uvRD;
        *col++ = v.clrLD, *col++ = v.clrLU, *col++ = v.clrRU, *col++ = v.clrRD;
    }
    // The pointers bypass the list's own count, which UpdateMesh reads as the used part.
    mVerts.size = 4 * count;
}

void HUDMesh::AdjustIndexs(int32_t nVertexCount) {
    mIndices.CleanPreWrite(nVertexCount / 4 * 6);
    // Corners run LD, LU, RU, RD, so quad 1 gets the triangles 4, 5, 6 and 6, 7, 4.
    for (auto first = uint32_t(0); first < uint32_t(nVertexCount); first += 4)
        for (uint32_t corner : {0, 1, 2, 2, 3, 0}) mIndices[mIndices.size++] = first + corner;
}

}
