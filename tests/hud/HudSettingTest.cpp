/*
 * Checks how the one shared HudSetting object is filled, first from an asset read from JSON and
 * then from a script table. Since it is a singleton, what one call sets is still there for the
 * next, and the first test relies on this by calling InitSettings three times.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "engine/bundles/SourceTypes.h"
#include "engine/bundles/Template.h"
#include "hud/HudSettings.h"
#include "hud/HudStage.h"
#include "script/ScriptState.h"
#include "scriptapi/ClientTypes.h"

using namespace Orvane;

TEST(HudSetting, TakesItsAssetOnce) {
    AddClientTypes();
    auto read = [](std::string_view json) {
        Asset<Resource> asset =
            SourceTypes::Find("HudSsettingShare")->make(Json::Parse(json), SourceLinks("hud.asset"));
        return asset.As<HudSettings>();
    };
    auto& setting = *HudSetting::Instance();
    Asset<HudSettings> settings = read(R"({"HudAnims": [{"MoveCurve": [[0, 0], [1, 70]], "AlignType": "align_center"}],
        "HudTitles": [{"Style": "Shadow", "clrShadow": "#12132EBF"}], "HudTalks": [{"CharGap": 1}]})");
    setting.InitSettings(settings);
    ASSERT_EQ(setting.NumberAttibute.size(), 1u);
    EXPECT_FLOAT_EQ(setting.NumberAttibute[0].MoveCurve.Evaluate(1), 70);
    EXPECT_EQ(setting.NumberAttibute[0].AlignType, HUDAlignType::align_center);
    EXPECT_EQ(setting.TitleSets[0].Style, HudTitleAttribute::Shadow);
    EXPECT_EQ(Color32(setting.TitleSets[0].clrShadow), Color32(0x12, 0x13, 0x2E, 0xBF));

    auto* object = SceneObject::Create("font");
    auto* source = object->AddComponent<UIFont>();
    source->set_dynamicFont(Font::Default());
    source->set_dynamicFontSize(200);
    source->mSpacingY = 2;
    settings->HudFonts = {Make<Template>(*object)};
    // The first call brought animations and titles but no fonts, so the fonts are still open and
    // are taken now.
    setting.InitSettings(settings);    // the first asset with fonts counts
    ASSERT_TRUE(setting.font());
    // The size of 200 asked for is limited to 128, and the spacing of 2 is added to it.
    EXPECT_EQ(setting.font()->GetFontHeight(), 128 + 2);
    EXPECT_EQ(setting.font()->material()->mainTexture().get(), Font::Default()->texture().get());
    EXPECT_EQ(setting.font(-1), nullptr);

    // Emptying the asset's list shows that it isn't read again: the one animation from the first
    // call has to remain.
    settings->HudAnims.clear();
    // Stands for a font that was destroyed; the next call has to put the asset's font back in its
    // place.
    setting.font()->set_dynamicFont({});
    setting.InitSettings(settings);    // later ones only replace fonts that were destroyed
    EXPECT_EQ(setting.NumberAttibute.size(), 1u);
    EXPECT_EQ(setting.font()->dynamicFont(), Font::Default());
}

TEST(HudSetting, ReadsTheScriptsTable) {
    auto state = Make<ScriptState>();
    auto table = ScriptTable::Create(*state);
    table->Set("TalkWidth", 320);
    table->Set("TalkOffsetY", 0.5);
    HudSetting::Instance()->Init(table);
    EXPECT_EQ(HudSetting::Instance()->TalkWidth, 320);
    EXPECT_EQ(HudSetting::Instance()->TalkOffsetY, 0.5f);
    // The table has no such key, so the value from before Init must remain.
    EXPECT_EQ(HudSetting::Instance()->TalkBorderWidth, 15);    // missing fields aren't changed
}
