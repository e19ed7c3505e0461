/*
 * Loads message texts through a fake resource loader and looks them up by number. The loader hands
 * out JSON files a frame after it is asked, the manager merges them and then raises an event that
 * Ear counts. A missing or broken file must neither stop the others nor hold back that event.
 */
#include "core/LangManager.h"

#include <gtest/gtest.h>

#include "core/EventDispatcher.h"
#include "core/GlobalContext.h"
#include "core/ResourceDefine.h"
#include "engine/Frame.h"
#include "engine/Waits.h"
#include "resources/ResourceHelper.h"

using namespace Orvane;

namespace {
    struct Loader : ResLoaderInterface {
        OrderedMap<std::string, std::string> files;
        Task<std::vector<Asset<TextAsset>>> LoadTextAssetsAsync(std::string labelValue) override {
            // Makes loading end in a later frame, so DoLoad returns while the lookup below still
            // finds nothing.
            co_await NextFrame();
            if (labelValue != "config_msg_cn") throw std::runtime_error("no such label");
            std::vector<Asset<TextAsset>> texts;
            for (auto& [name, text] : files) {
                auto asset = Make<TextAsset>(text);
                asset->name = name;
                texts.push_back(asset);
            }
            co_return texts;
        }
    };
    struct Ear : Living {
        int heard = 0;
        void On(int64_t) { ++heard; }
    };
}

TEST(LangManager, LoadsTheTextsOfItsFiles) {
    auto loader = std::make_unique<Loader>();
    loader->files = {{"late", R"({"12": "too late", "14": "late {0}"})"},
                     {"main", R"({"--": "comment", "0": "zero", "12": "twelve", "012": "again", "13": 5, "x1": "x", "9999999999": "big"})"},
                     {"bad", "{"}};
    ResourceHelper::resLoader = std::move(loader);
    // This order decides, not the loader's: "main" comes before "late", so 12 stays "twelve".
    ResourceDefine::hintDefines = {"missing", "bad", "main", "late"};
    Ear ear;
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::eventDispatcher->Register(VxEventType::OnMsgConfigLoadComplete, Bind<&Ear::On>(&ear));

    LangManager& texts = *LangManager::Instance();
    texts.DoLoad();
    EXPECT_EQ(texts.GetText(12), "unknown message code: #12");
    Frame::Run(0.1, 2);
    EXPECT_EQ(ear.heard, 1);
    // Code 0 has a text but is still unknown, and 13 holds a number instead of a text.
    struct { int code; const char* text; } cases[] = {
        {12, "twelve"}, {14, "late 7"}, {0, "unknown message code: #0"}, {13, "unknown message code: #13"}};
    for (auto& c : cases) EXPECT_EQ(texts.GetTextFormat(c.code, {7}), c.text);
    EXPECT_TRUE(texts.IsSucc(1) && !texts.IsSucc(0));
    // Drops the old texts at once; new ones would need further frames.
    texts.ReLoad();
    EXPECT_EQ(texts.GetText(12), "unknown message code: #12");
    Frame::Quit();
}
