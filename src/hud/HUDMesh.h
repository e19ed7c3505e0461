#pragma once
#include "core/BetterList.h"
#include "engine/Material.h"
#include "engine/Mesh.h"

namespace Orvane {

class CommandBuffer;
class HUDVertex;
class UIFont;

// The quads of one owner that share a texture, as one mesh: the sprites of an atlas, or the glyphs of the HUD's font.
class HUDMesh : public Living {
public:
    void SetAtlasID(int32_t nAtlasID);
    void SetFont(UIFont* font);
    void QueryTexture();    // holds the atlas from now on
    void ReleaseTexture();
    void OnLoadHudAtlas();    // shows the texture, if it is there

    void PushHUDVertex(HUDVertex* v);    // the caller sets its `hudMesh`
    void EraseHUDVertex(HUDVertex* v);
    void CleanAllVertex();
    void FastClearVertex();    // the atlas stays held: its quads come back at once
    void Release();
    void UpdateLogic();    // builds it, if anything has changed

    int32_t AtlasID() const { return mAtlasID; }    // 0: the glyphs
    int32_t SpriteNumb() const { return m_SpriteVertex.size; }
    int32_t OldSpriteNumb() const { return m_nOldSpriteNumb; }
    bool IsDirty() const { return mDirty; }
    void VertexDirty() { mDirty = true; }
    bool IsVisible() const { return mIsVisible; }    // as it was built last; not before its texture is there
    const Asset<Mesh>& mesh() const { return m_Mesh; }
    void RenderTo(CommandBuffer& buffer) const;

private:
    void UpdateMesh();
    void FillVertex();
    void PrepareWrite(int32_t nVertexNumb);
    void AdjustIndexs(int32_t nVertexCount);
    bool MakeMaterial(const char* shader, const char* complaint);    // false when the shader isn't registered

    Asset<Mesh> m_Mesh;
    Asset<Material> m_mat;
    bool mHasComplained = false;    // of the missing shader
    Ref<UIFont> mFont;
    BetterList<Vector3> mVerts;
    BetterList<Vector2> mOffset;    // of the corners, in units of the UI camera
    BetterList<Vector2> mUvs;
    BetterList<Color32> mCols;
    BetterList<uint32_t> mIndices;
    int32_t m_nOldSpriteNumb = 0;             // when it was built last
    BetterList<HUDVertex*> m_SpriteVertex;    // in drawing order; null where one was erased since
    bool m_bQueryTexture = false;             // it holds its atlas
    int32_t mAtlasID = 0;
    bool mDirty = false;
    bool mIsVisible = false;
    bool mHaveNullVertex = false;
};

}
