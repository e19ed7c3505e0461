/*
 * Runs titles over entities through whole frames and checks where they stand, in which order they
 * are drawn and what becomes of their quads. Changes are mostly made first and looked at after a
 * Tick, which places the titles, updates their meshes and records the draws. Titles and quads are
 * used again after their release, so several tests look for remains of their former use. Others
 * let Lua scripts change titles, quads and meshes, also in the middle of an update.
 */
#include <gtest/gtest.h>

#include "flow/FlowManager.h"
#include "hud/HudStage.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"

using namespace Orvane;

namespace {
// Sprites and characters in drawing order, as "1:a 1:b 2:c", with the titles' ids; only those in meshes.
std::string Order(HudStage& stage, std::initializer_list<int64_t> ids) {
    // The map sorts by the place in the mesh. This gives the drawing order as long as the titles
    // share one mesh, as they do when they hold nothing but characters.
    std::map<int32_t, std::string> order;
    for (int64_t id : ids)
        for (HUDVertex* quad : stage.titles.GetTitle(id)->m_aSprite)
            if (quad->hudMesh) order[quad->m_hudVertexIndex] += std::to_string(id) + char(quad->ch);
    std::string text;
    for (auto& [index, quad] : order) text += quad + " ";
    return text;
}
// Scripts know the object by this name from now on.
template <class T> void Give(ScriptState& scripts, const char* name, T* object) {
    ScriptValue<T*>::Push(scripts.lua, object);
    // Takes the object off the Lua stack again, which is then as it was before the push.
    lua_setglobal(scripts.lua, name);
}
// A title on show that scripts know as "title".
struct ScriptedTitle {
    // The order of these members matters: the title needs the stage, and the script state, which
    // knows the title, is destroyed before the stage is.
    HudStage stage;
    HUDTitleInfo* title = stage.AddTitle(1, "ab");
    std::shared_ptr<ScriptState> state;
    ScriptedTitle() {
        // The classes are registered before the state is made that hands out their objects.
        RegisterClassesForScripts();
        stage.Tick();
        state = Make<ScriptState>();
        Give(*state, "title", title);
    }
};
// So many characters that the font needs a larger texture.
const std::string MANY = [] {
    std::string text;
    // '[' and '\' would start a tag or an escape instead of standing for themselves.
    for (char32_t c = '!'; c < 0x180; ++c)
        if (c != '[' && c != '\\') AppendChar(text, c);
    return text;
}();
}

TEST(HUDTitle, FollowsItsEntityInView) {
    HudStage stage;
    HUDTitleInfo* title = stage.AddTitle(1, "Boar", {0, 0, 0});
    float top = 10 * std::tan(30 / DEGREES);    // half the height of the main camera's picture at the entity's distance
    // The main camera stands at z = -10, so an entity at z = 0 is 10 away, and the title takes
    // this distance as its depth. A point at the upper edge of the main picture lands at the upper
    // edge of the UI picture, 5 above 1000. At a distance of 510 the depth is held at 99, still in
    // view; at 2010 it becomes 101, which is out of view.
    struct {
        Vector3 position, place;
    } cases[] = {{{0, 0, 0}, {0, 1000, 10}},
                 {{0, top, 0}, {0, 1005, 10}},
                 {{0, 0, 500}, {0, 1000, 99}},
                 {{0, 0, -11}, {0, 1000, 101}},    // behind the main camera: beyond the far plane of the UI camera
                 {{0, 0, 2000}, {0, 1000, 101}}};
    for (auto& c : cases) {
        stage.datas().GetEntityData(1)->GetPosData()->SetPos(c.position);
        stage.Tick();
        EXPECT_LT(glm::distance(title->m_aSprite[0]->WorldPos, c.place), 0.01f)
            << title->m_vPos.y << " " << title->m_vPos.z;
    }
    EXPECT_EQ(stage.Shown(*title), 4);
    // Hiding takes effect with the next Tick, which takes the four quads out of their meshes.
    title->ShowTitle(false);
    stage.Tick();
    EXPECT_EQ(stage.Shown(*title), 0);
    EXPECT_EQ(stage.Draws(), 0u);
    title->ShowTitle(true);
    stage.Tick();
    EXPECT_EQ(stage.Shown(*title), 4);

    stage.titles.OnOpenUI();
    // The draws are gone at once, without a Tick, and the Tick below must not bring them back
    // while the UI is open.
    EXPECT_EQ(stage.Draws(), 0u);
    stage.Tick();
    EXPECT_EQ(stage.Draws(), 0u);
    stage.titles.OnCloseUI();
    stage.Tick();
    EXPECT_EQ(stage.Draws(), 1u);

    DestroyNow(&stage.ui->object());    // another scene has another camera
    // Nothing but the global camera is changed; the titles have to find the new one in their next
    // Tick.
    GlobalContext::mUiCamera = stage.AddCamera("", {});
    stage.Tick();
    EXPECT_EQ(stage.Draws(), 1u);
}

TEST(HUDTitle, FartherOnesAreCoveredByNearerOnes) {
    HudStage stage;
    float distances[] = {1, 3, 2};
    for (int64_t id : {1, 2, 3}) stage.AddTitle(id, "ab")->m_fDistToCamera = distances[id - 1];
    stage.Tick();
    // Title 2 is the farthest with 3, then comes title 3 with 2, then title 1 with 1. What is
    // drawn later covers what came before.
    EXPECT_EQ(Order(stage, {1, 2, 3}), "2a 2b 3a 3b 1a 1b ");
    stage.Write(stage.titles.GetTitle(2), "c");    // new quads come last until the next sorting
    stage.Tick();
    EXPECT_EQ(Order(stage, {1, 2, 3}), "2a 2b 3a 3b 1a 1b 2c ");

    // The distances now ask for the order 3, 2, 1, but the titles are hidden when the sorting
    // comes and have no quads in a mesh.
    for (int64_t id : {1, 2, 3}) {
        stage.titles.GetTitle(id)->m_fDistToCamera = float(id);
        stage.titles.GetTitle(id)->ShowTitle(false);
    }
    stage.AddTitle(4, "");    // a new title: all are sorted at once
    stage.Tick();
    EXPECT_EQ(stage.Draws(), 0u);
    for (int64_t id : {1, 2, 3}) stage.titles.GetTitle(id)->ShowTitle(true);

    stage.Tick(3);    // the camera stands still: titles that don't move get other meshes and stay visible
    // Title 2 has three quads since "c" was added to its "ab".
    for (int64_t id : {1, 2, 3}) EXPECT_EQ(stage.Shown(*stage.titles.GetTitle(id)), id == 2 ? 3 : 2);
}

TEST(HUDTitle, ThoseThatMoveAreSortedAgainInTheEleventhFrame) {
    HudStage stage;
    for (int64_t id : {1, 2}) stage.AddTitle(id, "a")->m_fDistToCamera = 1;
    stage.Tick();
    // Title 2 is farther away now, but it doesn't move, and the new distance alone sorts nothing.
    // Title 1 moves by 0.1 in each frame; ten frames keep the old order and the eleventh changes
    // it.
    stage.titles.GetTitle(2)->m_fDistToCamera = 5;
    for (int frame = 1; frame <= 11; ++frame) {
        EXPECT_EQ(Order(stage, {1, 2}), "1a 2a ") << frame;
        stage.datas().GetEntityData(1)->GetPosData()->SetPos({float(frame) / 10, 0, 0});
        stage.Tick();
    }
    EXPECT_EQ(Order(stage, {1, 2}), "2a 1a ");
}

TEST(HUDTitle, ReleasedOnesServeOthersAsNew) {
    HudStage stage;
    Ref<HUDTitleInfo> first = stage.AddTitle(1, "Boar");
    // An entity that has a title gets the same one back.
    EXPECT_EQ(stage.titles.RegisterTitle(1, 5, true, nullptr), first.get());
    EXPECT_EQ(stage.titles.RegisterTitle(9, 0, false, nullptr), nullptr);    // no such entity
    first->m_fScale = 3;
    // Clear must find the title in spite of the changed id, so that GetTitle(1) gives nothing
    // afterwards.
    first->m_nTitleID = 77;    // as a script may
    // A plain pointer, kept for comparing addresses, because the Ref becomes empty when the title
    // is released.
    HUDTitleInfo* object = first.get();
    stage.titles.Clear();
    EXPECT_FALSE(first);
    EXPECT_EQ(stage.titles.GetTitle(1), nullptr);

    // Quads of numbers are used again for characters.
    stage.setting.NumberAttibute.resize(2);
    stage.numbers.InitNumberSetting(1, nullptr);
    stage.numbers.AddHudNumber({}, DamageType::HURT, 12345, false, false, false);
    stage.Tick();
    stage.numbers.Clear();
    HUDTitleInfo* second = stage.AddTitle(2, "Elder boar");
    EXPECT_EQ(second, object);
    // The scale of 3 must not survive into the next use.
    EXPECT_EQ(second->m_fScale, 1);
    stage.Tick();
    // "Elder boar" has ten characters, and the blank has a quad as well.
    EXPECT_EQ(stage.Shown(*second), 10);
}

TEST(HUDTitle, LaysOutALine) {
    HudStage stage;
    auto state = Make<ScriptState>();
    auto line = ScriptTable::Create(*state), table = ScriptTable::Create(*state);
    HudTitleAttribute& style = stage.setting.TitleSets[0];
    style.Style = HudTitleAttribute::Outline;
    style.OffsetX = 1, style.OffsetY = 2;
    style.CharGap = 2;
    style.Height = 16, style.FontOffsetY = 3;
    style.SpriteReduceHeight = 4;
    style.AlignType = HUDAlignType::align_center;
    style.LockMaxHeight = 40;
    style.clrShadow = Color32(1, 2, 3);
    int32_t icon = stage.Sprite("icon_20x32");
    stage.font->set_dynamicFontSize(30);
    stage.font->mSpacingY = 1;

    HUDTitleInfo* title = stage.AddTitle(1, "");
    std::string text = Format("a [ff0000]b[-][4#{0}]", icon);
    title->PushTitleCore(text, 0, stage.font, 20, table, line, 0, 10, 0);
    // Three characters with five quads each and one icon make 16. The character itself comes after
    // its four shadows, so "b" is quad 14 and the icon is quad 15.
    ASSERT_EQ(title->m_aSprite.size, 16);    // four shadows below each character
    EXPECT_EQ(title->m_aSprite[2]->Move, Vector2(-1, 2));
    EXPECT_EQ(title->m_aSprite[0]->clrLD, Color32(1, 2, 3));
    EXPECT_EQ(title->m_aSprite[14]->clrLD, Color32(255, 0, 0));

    CharacterInfo a, b, blank;
    stage.font->GetCharacterInfo('a', a, 20), stage.font->GetCharacterInfo('b', b, 20);
    stage.font->GetCharacterInfo(' ', blank, 20);
    EXPECT_GT(blank.advance, 0);
    // The line starts at 10. Before "b" come the width of "a" and the advance of the blank, each
    // followed by the gap of 2.
    float x = float(10 + HUDVertex::GetCharWidth(a) + 2 + blank.advance + 2);
    EXPECT_EQ(title->m_aSprite[14]->Offset, Vector2(x, 3 + (b.height - 16) / 2));
    // Behind "b" come one more gap and the 20 of the icon; no gap follows the last part. The start
    // of 10 counts in the width.
    x += float(HUDVertex::GetCharWidth(b) + 2 + 20);
    EXPECT_EQ(line->Get<double>("Width"), x);
    // The icon's 32 less the SpriteReduceHeight of 4.
    EXPECT_EQ(line->Get<int32_t>("Height"), 28);
    EXPECT_EQ(line->Get<int32_t>("End"), 16);
    EXPECT_EQ(line->Get<std::string>("ValidText"), "a b");
    EXPECT_EQ(table->Get<double>("CurLineWidth"), x);
    // LockMaxHeight takes the place of the measured 28.
    EXPECT_EQ(table->Get<int32_t>("CurLineHeight"), 40);
    // The text was laid out with size 20, and the font must have its own size back afterwards.
    EXPECT_EQ(stage.font->dynamicFontSize(), 30);    // as it was
}

TEST(HUDTitle, TextsWaitForTheirSpritesAndDelayNoOther) {
    HudStage stage;
    stage.AddEmote(1, {"e0_8x8", "slow_8x8"});
    stage.sheets->frames = 2;
    HUDTitleInfo* title = stage.AddTitle(1, "a[5#sun_9x9]b");
    HUDTitleInfo* cleared = stage.AddTitle(2, "[5#moon_9x9]");
    HUDTitleInfo* emote = stage.AddTitle(3, "[6#1]");
    stage.Tick();
    // Not even the "a" in front of the sprite is shown before the sprite is there.
    EXPECT_EQ(title->m_aSprite.size, 0);
    // Clearing also gives up the text that is still waiting, so nothing may appear in this title
    // later.
    cleared->ClearAll();
    for (int i = 0; i < 4; ++i) stage.Tick();
    EXPECT_EQ(title->m_aSprite.size, 3);    // also the text after the sprite
    EXPECT_EQ(cleared->m_aSprite.size, 0);
    ASSERT_EQ(emote->m_aSprite.size, 1);

    HUDVertex* quad = emote->m_aSprite[0];
    int32_t first = quad->SpriteID;
    stage.datas().GetEntityData(1)->GetPosData()->SetPos({0, 3, 0});
    stage.Tick();    // the emote's next picture is loading: it shows the old one, and others go on
    EXPECT_EQ(quad->SpriteID, first);
    // The entity moved up by 3, where half the picture is about 5.77 high and becomes 5 in the UI.
    // So the title should be about 2.6 above 1000.
    EXPECT_GT(title->m_aSprite[0]->WorldPos.y, 1001);
    emote->ShowTitle(false);
    // A hidden emote goes on changing its picture, but this must not put its quad into a mesh.
    for (int i = 0; i < 7 && quad->SpriteID == first; ++i) stage.Tick();
    EXPECT_NE(quad->SpriteID, first);
    EXPECT_EQ(quad->hudMesh, nullptr);    // hidden
    emote->ShowTitle(true);
    stage.Tick();
    EXPECT_EQ(stage.Shown(*emote), 1);
}

TEST(HUDTitle, GlyphsKeepTheirSizeWhenTheFontIsRenewed) {
    HudStage stage;
    HUDTitleInfo* title = stage.AddTitle(1, "W");
    // Asking for so many large glyphs rebuilds the font's texture, and glyphs that are in use get
    // new places in it.
    stage.font->PrepareQueryText(MANY, 60);
    CharacterInfo glyph;
    ASSERT_TRUE(stage.font->GetCharacterInfo('W', glyph, 20));
    // The new place must be that of the "W" of size 20, not of the one of size 60 that was just
    // added.
    EXPECT_EQ(title->m_aSprite[0]->uvRD, glyph.uvTopRight);
}

TEST(HUDTitle, ScriptsMayClearThemWhenTheFontIsRenewed) {
    RegisterClassesForScripts();
    HudStage stage;
    HUDTitleInfo *first = stage.AddTitle(1, "first"), *second = stage.AddTitle(2, "second");
    auto state = Make<ScriptState>();
    Give(*state, "first", first);
    Give(*state, "second", second);
    // SyncData runs while the text of the second title is being laid out. It clears that title and
    // releases the first one, whose own callback is running, so neither may be relied on to be
    // unchanged after the call.
    state->Run("first:BindSelf{SyncData = function() second:ClearAll() first:OnRelease() end}", "test");
    second->PushTitleCore(MANY, 0, stage.font, 60, nullptr, nullptr, 0, 0, 0);
    EXPECT_EQ(first->m_aSprite.size, 0);
    EXPECT_EQ(second->m_aSprite.size, 0);    // nor does the text appear after the title was cleared
}

TEST(HUDTitle, ScriptsMayGiveItQuadsOfTheirOwn) {
    ScriptedTitle scripted;
    auto& [stage, title, state] = scripted;
    lua_pushinteger(state->lua, stage.Sprite("icon_20x10"));
    lua_setglobal(state->lua, "icon");
    // The script makes a quad, adds it to the title's list and assigns the list to the title,
    // which then draws it with its own "a" and "b".
    state->Run(R"(
        quad = Orvane.HUDVertex.QueryVertex()
        quad.SpriteID = icon
        quad:InitSprite(0, 0)
        local quads = title.m_aSprite
        quads[#quads + 1] = quad
        title.m_aSprite = quads)",
               "test");
    stage.Tick();
    EXPECT_EQ(stage.Shown(*title), 3);
    // The title places the added quad at its own point, like the others.
    EXPECT_EQ(title->m_aSprite[2]->WorldPos, title->m_aSprite[0]->WorldPos);
    // Quads that are missing from the assigned list leave their meshes. The script releases the
    // quad that it made itself.
    state->Run(R"(
        local quads = title.m_aSprite
        title.m_aSprite = {quads[1]}
        quad:ReleaseVertex())",
               "test");
    stage.Tick();
    EXPECT_EQ(stage.Shown(*title), 1);
    EXPECT_EQ(stage.Draws(), 1u);
    Give(*state, "titles", &stage.titles);
    Give(*state, "talks", &stage.talks);
    state->Run(R"(    -- what they don't use may be nil
        Orvane.HUDVertex.ReleaseVertex(nil)
        assert(titles:RegisterTitle(1, 0, false, nil) == title)
        talks:ShowTalk(1, "hello", 0, 1, 0, nil, 0))",
               "test");
    EXPECT_FALSE(stage.talks.IsEmpty());
    // The title still lists the quad that the script has released, so ClearAll comes upon it a
    // second time.
    state->Run("title.m_aSprite[1]:ReleaseVertex() title:ClearAll()", "test");    // no quad is released twice
    // Had one quad been given back twice, both queries could return the same one.
    HUDVertex *one = HUDVertex::QueryVertex(), *other = HUDVertex::QueryVertex();
    EXPECT_NE(one, other);
    for (HUDVertex* vertex : {one, other}) HUDVertex::ReleaseVertex(vertex);
}

TEST(HUDTitle, OneThatScriptsRemoveBeforeAChangeOfTheSceneIsGoneAtOnce) {
    HudStage stage;
    // Lets the change of the scene reach these titles.
    GlobalContext::hudTitleRender = &stage.titles;
    stage.AddTitle(1, "Boar");
    stage.Tick();
    EXPECT_GT(stage.Draws(), 0u);
    stage.titles.ReleaseTitle(1);
    // No Tick follows the release, so this call has to remove the old draws itself.
    FlowManager::Instance()->BeforeChangeScene();    // after it the scene's loop rests
    EXPECT_EQ(stage.Draws(), 0u);
}

TEST(HUDTitle, ScriptsMoveQuadsAndTitlesToOtherMeshes) {
    ScriptedTitle scripted;
    auto& [stage, title, state] = scripted;
    auto shownAfter = [&](const char* code) {
        state->Run(code, "test");
        stage.Tick();
        return stage.Shown(*title);
    };
    // Without a mesh the quad isn't drawn, and the other one stays.
    EXPECT_EQ(shownAfter("quad = title.m_aSprite[1] mesh = quad.hudMesh quad.hudMesh = nil"), 1);
    // Assigning the same mesh twice must add the quad once.
    EXPECT_EQ(shownAfter("quad.hudMesh = mesh quad.hudMesh = mesh"), 2);
    // A title without its batcher loses both quads from the meshes, and gets them back with the
    // batcher.
    EXPECT_EQ(shownAfter("batcher = title.m_pBatcher title.m_pBatcher = nil"), 0);
    EXPECT_EQ(shownAfter("title.m_pBatcher = batcher"), 2);
    // Released while it is without a batcher, the title must come back with one and with the first
    // index in it.
    state->Run("title.m_pBatcher = nil", "test");
    stage.titles.ReleaseTitle(1);
    EXPECT_EQ(stage.AddTitle(1, "abc"), title);    // it is used again, and is in one list only
    stage.Tick();
    EXPECT_EQ(title->m_nBatcherIndex, 0);
}

TEST(HUDTitle, AChangeLooksAsIfAllWereBuiltAnew) {
    RegisterClassesForScripts();
    HudStage stage;
    HUDTitleInfo *still = stage.AddTitle(1, "ab", {1, 0, 0}), *title = stage.AddTitle(2, "cd", {2, 0, 0});
    auto state = Make<ScriptState>();
    Give(*state, "title", title);
    Give(*state, "titles", &stage.titles);
    auto look = [&] {    // places, offsets and colours of all quads
        std::vector<float> all;
        for (HUDTitleInfo* of : {still, title})
            for (HUDVertex* quad : of->m_aSprite) {
                // Hidden quads add nothing, so hiding a title makes the result shorter and
                // therefore different.
                if (!quad->hudMesh) continue;
                const Mesh& mesh = *quad->hudMesh->mesh();
                // A quad has four vertices, starting at four times its index.
                for (auto i = size_t(4 * quad->m_hudVertexIndex); i < size_t(4 * quad->m_hudVertexIndex + 4); ++i) {
                    Vector3 at = mesh.vertices()[i];
                    Vector2 offset = mesh.uv(1)[i], uv = mesh.uv(0)[i];
                    all.insert(all.end(), {at.x, at.y, at.z, offset.x, offset.y, uv.x, uv.y});
                    all.push_back(float(mesh.colors32()[i].r));
                }
            }
        return all;
    };
    stage.Tick();
    auto before = look();
    // These build on each other, as each result is what the next one is compared with. The title
    // is hidden last, and the first script below shows it again.
    struct {
        const char* name;
        std::function<void()> apply;
    } moves[] = {
        {"the entity",
         [&] {
             stage.datas().GetEntityData(2)->GetPosData()->SetPos({3, 1, 0});
         }},
        {"the camera",
         [&] {
             stage.main->transform().set_position({0, 1, -12});
         }},
        {"the picture's size", [&] { stage.ui->orthographicSize *= 2; }},
        {"hidden", [&] { title->ShowTitle(false); }},
    };
    // A Tick after a change may update just a part of the meshes. Marking the quads as changed
    // makes the next Tick write them anew, and both must look alike. The comparison with the
    // result before makes sure that the change had an effect at all.
    auto check = [&](const char* name) {
        stage.Tick();
        auto now = look();
        EXPECT_NE(now, before) << name << " changes nothing";
        for (HUDTitleInfo* of : {still, title})
            for (HUDVertex* quad : of->m_aSprite) quad->Changed();
        stage.Tick();
        EXPECT_EQ(now, look()) << name;
        before = now;
    };
    for (auto& move : moves) {
        move.apply();
        check(move.name);
    }
    for (const char* change :
         {"title.m_aSprite[1].Scale = 7 title:ShowTitle(true)", "title.m_fScale = 2", "titles.ScreenScale = 3",
          "title.m_aSprite[1].Offset = Orvane.Vector2(5, 6)", "title.m_aSprite[2].clrLU = Orvane.Color(0, 0, 0, 1)",
          "title.m_aSprite[2].uvLU = Orvane.Vector2(0.5, 0.5)"}) {
        state->Run(change, "test");
        check(change);
    }
    // Scale and WorldPos of a quad are set by its title, so the next Tick replaces what the script
    // wrote and the picture stays the same.
    state->Run("title.m_aSprite[1].Scale = 9 title.m_aSprite[2].WorldPos = Orvane.Vector3(1, 2, 3)", "test");
    stage.Tick();
    EXPECT_EQ(look(), before) << "the title places its quads";
    stage.titles.ScreenScale = 1;
}

TEST(HUDTitle, ShowsItsTextAlsoWhenTheFontCameAfterItsBar) {
    HudStage stage;
    stage.setting.HudFonts.clear();
    HUDTitleInfo* title = stage.AddTitle(1, "");
    // Quads with sprite 0 go into the mesh of the characters, which is therefore made while there
    // is no font.
    title->PushSliceSprite(0, 40, 6, 0, 0, 1);
    stage.Tick();
    stage.setting.HudFonts = {stage.font};
    stage.Write(title, "ab");
    stage.Tick();
    // One draw for the bar and the text: the mesh from before has taken up the font that came
    // later.
    EXPECT_EQ(stage.Draws(), 1u);
}

TEST(HUDTitle, HasAsManyLinesAsItWasMadeFor) {
    HudStage stage;
    HUDTitleInfo* title = stage.AddTitle(1, "");
    // Room for one line: 0 is valid, and the indexes on both sides of it give null.
    title->Rebuild(1);
    EXPECT_NE(title->GetLine(0), nullptr);
    EXPECT_EQ(title->GetLine(-1), nullptr);
    EXPECT_EQ(title->GetLine(1), nullptr);
}
