/*
 * Checks how quads become meshes and draw calls. A quad is taken with QueryVertex, gets its sprite
 * and size, and is pushed to a HUDRender, which puts it into the mesh of its atlas or into that of
 * the characters. FillMesh then writes the vertex buffers and RenderTo records the draws, in this
 * order. Quads go back with ReleaseVertex, which also takes them out of their mesh. The last tests
 * go through whole titles, for a late texture and for bars in nine parts.
 */
#include <gtest/gtest.h>

#include "hud/HudStage.h"

using namespace Orvane;

TEST(HUDRender, SpreadsQuadsAroundTheirPoint) {
    HudStage stage;
    HUDRender render;
    HUDVertex* quad = HUDVertex::QueryVertex();
    quad->SpriteID = stage.Sprite("bar_20x10");
    // The height 0 stands for the sprite's own height, 10.
    quad->InitSprite(30, 0);
    quad->WorldPos = {1, 2, 3};
    quad->Offset = {15, 0};
    quad->Move = {-75, 0};
    quad->scale = 2;
    render.Push(quad);
    HUDVertex* unknown = HUDVertex::QueryVertex();
    unknown->SpriteID = 999;
    unknown->InitSprite(30, 30);
    render.Push(unknown);
    render.FillMesh();

    const Mesh& mesh = *quad->hudMesh->mesh();
    EXPECT_EQ(mesh.vertices(), std::vector<Vector3>(4, {1, 2, 3}));
    // The scale applies to the offset and the size but not to Move: -75 / 75 = -1, then from 15 *
    // 2 / 75 = 0.4 to (15 + 30) * 2 / 75 = 1.2.
    Vector2 low(-1 + 0.4f, 0), high(-1 + 1.2f, 20 / 75.0f);    // 75 pixels are one unit
    EXPECT_LT(glm::distance(mesh.uv(1)[1], low), 1e-5f);
    EXPECT_LT(glm::distance(mesh.uv(1)[3], high), 1e-5f);
    // Stretching the quad to 30 leaves its part of the atlas at 20 by 10 pixels: 4 to 24 and 16 to
    // 26.
    EXPECT_EQ(mesh.uv(0)[1], Vector2(4 / 64.0f, 16 / 32.0f));
    EXPECT_EQ(mesh.uv(0)[3], Vector2(24 / 64.0f, 26 / 32.0f));

    ASSERT_NE(unknown->hudMesh, quad->hudMesh);    // in the mesh of the characters, with size 0
    auto& corners = unknown->hudMesh->mesh()->uv(1);
    // Corners 0 and 2 lie opposite each other, so the quad covers nothing when they are equal.
    EXPECT_EQ(corners[0], corners[2]);
    HUDMesh* sprites = quad->hudMesh;
    HUDVertex::ReleaseVertex(quad);
    HUDVertex::ReleaseVertex(unknown);
    render.FillMesh();
    EXPECT_EQ(sprites->SpriteNumb(), 0);    // released quads are removed from their meshes
}

TEST(HUDRender, MeshesComeAndGoWithTheirQuads) {
    HudStage stage;
    HUDRender render;
    CommandBuffer buffer;
    int32_t sprite = stage.Sprite("bar_20x10");
    auto atlas = CAtlasMng::Instance()->GetAtlasByID(CAtlasMng::Instance()->GetAtlasIDBySpriteID(sprite));
    std::vector<HUDVertex*> all;
    auto push = [&](int32_t spriteId) {
        HUDVertex* quad = all.emplace_back(HUDVertex::QueryVertex());
        quad->SpriteID = spriteId;
        quad->InitSprite(0, 0);
        render.Push(quad);
        return quad;
    };
    std::vector<HUDVertex*> quads;
    for (int i = 0; i < 10; ++i) quads.push_back(push(sprite));
    HUDMesh* mesh = quads[0]->hudMesh;
    HUDVertex* glyph = push(0);
    glyph->ch = 'a';
    auto record = [&] {
        render.FillMesh();
        // Read right after FillMesh. It tells whether the set of meshes to draw has changed, not
        // whether quads inside a mesh have.
        bool isDirty = render.m_bMeshDirty;
        buffer.Clear();
        render.RenderTo(buffer);
        return isDirty;
    };
    EXPECT_TRUE(record());
    EXPECT_EQ(buffer.size(), 2u);
    // Ten quads share one mesh, and that holds a single reference to the atlas.
    EXPECT_EQ(atlas->m_nRef, 1);

    quads[3]->m_hudVertexIndex = 7;    // only a hint
    mesh->EraseHUDVertex(quads[3]);
    mesh->EraseHUDVertex(quads[8]);
    EXPECT_FALSE(record());
    EXPECT_EQ(mesh->SpriteNumb(), 8);
    EXPECT_EQ(mesh->mesh()->vertexCount(), 40u);    // the buffers stay; the unused rest repeats the last corner
    EXPECT_EQ(mesh->mesh()->uv(1)[39], mesh->mesh()->uv(1)[31]);
    for (int i = 0; i < 4; ++i) push(sprite);
    EXPECT_FALSE(record());
    // Eight quads and four new ones are twelve, more than the first ten: the same mesh grows to 12
    // * 6 indices.
    EXPECT_EQ(mesh->mesh()->indices().size(), 72u);

    // Quads 3 and 8 are out already, and erasing them again must change nothing. The four pushed
    // last keep the mesh in use.
    for (HUDVertex* quad : quads) mesh->EraseHUDVertex(quad);
    EXPECT_FALSE(record());
    render.FastClearVertex();
    glyph->hudMesh = nullptr;
    render.Push(glyph);
    EXPECT_TRUE(record());
    EXPECT_EQ(buffer.size(), 1u);
    EXPECT_EQ(atlas->m_nRef, 0);
    EXPECT_EQ(push(sprite)->hudMesh, mesh);    // the same mesh is used again
    EXPECT_TRUE(record());
    for (HUDVertex* quad : all) HUDVertex::ReleaseVertex(quad);
}

TEST(HUDRender, ShowsSpritesOnceTheirPictureIsThere) {
    HudStage stage;
    int32_t sprite = stage.Sprite("bar_20x10");
    auto atlas = CAtlasMng::Instance()->GetAtlasByID(CAtlasMng::Instance()->GetAtlasIDBySpriteID(sprite));
    // Taking the texture away and setting m_bLoading makes the atlas look as if its picture were
    // still on its way.
    auto picture = std::exchange(atlas->mainTexture, {});
    atlas->m_bLoading = true;
    HUDTitleInfo* title = stage.AddTitle(1, Format("[4#{0}]", sprite));
    stage.Tick();
    EXPECT_EQ(stage.Draws(), 0u);    // nothing is drawn without the texture
    atlas->mainTexture = picture;
    CAtlasMng::Instance()->OnQueryAtlasTex(picture, atlas, false);
    stage.Tick();
    EXPECT_EQ(stage.Draws(), 1u);
    EXPECT_EQ(stage.Shown(*title), 1);
}

TEST(HUDTitle, BarsKeepTheirBordersWhileTheyCan) {
    HudStage stage;
    int32_t sprite = stage.Sprite("bar_40x20");    // borders: 8 on the sides, 6 above and below
    // The filled width is shared out among the columns: half of 100 is 8 + 34 + 8. A tenth is 10,
    // less than both borders need, so the right one keeps its 8 and the left one gets 2. A fill of
    // 7 counts as 1; -1 and NaN fill nothing but leave the rows as they are.
    struct {
        int32_t width, height;
        float filled;
        std::array<float, 3> columns, rows;
    } cases[] = {
        {100, 30, 0.5f, {8, 34, 8}, {6, 18, 6}}, {100, 30, 0.1f, {2, 0, 8}, {6, 18, 6}},
        {100, 10, 7, {8, 84, 8}, {7, 0, 3}},     {100, 30, -1, {0, 0, 0}, {6, 18, 6}},
        {100, 30, NAN, {0, 0, 0}, {6, 18, 6}},
    };
    HUDTitleInfo* title = stage.AddTitle(1, "");
    for (auto& c : cases) {
        title->ClearAll();
        title->PushSliceSprite(sprite, c.width, c.height, 0, 0, c.filled);
        for (int i = 0; i < 3; ++i) {
            // The nine quads lie row by row, so quads 0 to 2 give the columns and quads 0, 3 and 6
            // the rows.
            const HUDVertex &column = *title->m_aSprite[i], &row = *title->m_aSprite[3 * i];
            EXPECT_EQ(column.vecRU.x - column.vecLU.x, c.columns[size_t(i)]) << c.filled << " column " << i;
            EXPECT_EQ(row.vecLD.y - row.vecLU.y, c.rows[size_t(i)]) << c.height << " row " << i;
        }
    }
    title->SlicedFill(sprite, 10, 10, 1, 1);    // there are only eight quads from index 1 on
    title->SlicedFill(sprite, 10, 10, -1, 1);
}
