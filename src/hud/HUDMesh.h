#pragma once
#include "core/BetterList.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace Orvane {

class CommandBuffer;
class HUDVertex;
class UIFont;

// The quads of one HUDRender that share a texture, as one mesh: the sprites of an atlas, or the characters of the HUD's
// font.
class HUDMesh : public Living {
public:
    void SetAtlasID(int32_t nAtlasID);
    void SetFont(UIFont* font);
    void QueryTexture();    // counts as a user of the atlas from now on
    void ReleaseTexture();
    void OnLoadHudAtlas();    // shows the texture if it is loaded

    void PushHUDVertex(HUDVertex* v);    // the caller sets its `hudMesh`
    void EraseHUDVertex(HUDVertex* v);
    void MoveHUDVertex(HUDVertex* v);    // called when only the quad's WorldPos has changed
    void CleanAllVertex();
    void FastClearVertex();    // removes all quads, but keeps the atlas: the caller adds the quads again
    void Release();
    void UpdateLogic();    // builds what has changed, and takes the texture if it is loaded

    int32_t AtlasID() const { return mAtlasID; }    // 0: characters of the font
    int32_t SpriteNumb() const { return m_SpriteVertex.size; }
    int32_t OldSpriteNumb() const { return m_nOldSpriteNumb; }
    void VertexDirty() { mDirty = true; }
    bool IsVisible() const { return mIsVisible; }    // whether the mesh has quads and its texture is loaded
    const Asset<Mesh>& mesh() const { return m_Mesh; }
    void RenderTo(CommandBuffer& buffer) const;

private:
    void UpdateMesh();
    void FillVertex();
    void PrepareWrite(int32_t nVertexNumb);
    void AdjustIndexs(int32_t nVertexCount);
    // False if the shader isn't registered in HudSetting.
    bool MakeMaterial(const char* shader, const char* complaint);

    Asset<Mesh> m_Mesh;
    Asset<Material> m_mat;
    bool mHasComplained = false;    // the missing shader has been logged
    Ref<UIFont> mFont;
    BetterList<Vector3> mVerts;
    BetterList<Vector2> mOffset;    // offsets of the corners, in units of the UI camera
    BetterList<Vector2> mUvs;
    BetterList<Color32> mCols;
    BetterList<uint32_t> mIndices;
    int32_t m_nOldSpriteNumb = 0;             // number of quads when the mesh was built last
    BetterList<HUDVertex*> m_SpriteVertex;    // in drawing order; null: erased since the mesh was built
    bool m_bQueryTexture = false;             // this mesh counts as a user of its atlas
    int32_t mAtlasID = 0;
    bool mDirty = false;
    bool mHasMoved = false;    // quads have moved since the mesh was built
    float mUnit = 0;           // size of a pixel in units of the UI camera when the mesh was built
    bool mIsVisible = false;
    bool mHaveNullVertex = false;
};

}
