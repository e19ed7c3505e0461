/*
 * Loads message texts from several labelled files, some of them missing or broken, and looks them
 * up by code. Loading takes frames, and one event tells when it is over, however many files
 * failed. The files count in the order of hintDefines, and the first text for a code wins.
 */
#include "resources/LangManager.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/ResourceDefine.h"
#include "engine/objects/Frame.h"
#include "resources/Notices.h"
#include "support/LogWatch.h"
#include "support/TextLoader.h"

using namespace Orvane;

namespace {
struct Ear : Living {
    int heard = 0;
    void On(int64_t) { ++heard; }
};
}

TEST(LangManager, LoadsTheTextsOfItsFiles) {
    // Code 12 appears in "late" and three times in "main", once as "012". "main" comes before
    // "late" in hintDefines, so its first entry, "twelve", must win.
    TextLoader::Use().labels["config_msg_cn"] = {
        {"late", R"({"12": "too late", "14": "late {0}"})"},
        {"main",
         R"({"--": "comment", "0": "zero", "12": "twelve", "012": "again", "13": 5, "12": "twice", "x1": "x", "9999999999": "big"})"},
        {"bad", "{"},
        {"nothing", "null"}};
    ResourceDefine::hintDefines = {"missing", "bad", "nothing", "main", "late"};
    GlobalConstant::IS_SHOW_LOG = true;
    LogWatch log;
    Ear ear;
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::eventDispatcher->Register(VxEventType::OnMsgConfigLoadComplete, Bind<&Ear::On>(&ear));

    LangManager& texts = *LangManager::Instance();
    texts.DoLoad();
    // DoLoad only starts the work, so even a code that exists is unknown until frames have run.
    EXPECT_EQ(texts.GetText(12), "unknown message code: #12");
    Frame::Run(0.1, 2);
    EXPECT_EQ(ear.heard, 1);
    EXPECT_TRUE(Contains(log.text, "load hint file error: nothing\n"));
    struct {
        int code;
        const char* text;
    } cases[] = {{12, "twelve"}, {14, "late 7"}, {0, "unknown message code: #0"}, {13, "unknown message code: #13"}};
    // The 7 fills the {0} of code 14 and is ignored by texts without a place for it. Code 0 stays
    // unknown although "main" has a text for it, and so does 13, whose value is a number.
    for (auto& c : cases) EXPECT_EQ(texts.GetTextFormat(c.code, {7}), c.text);
    EXPECT_TRUE(texts.IsSucc(1) && !texts.IsSucc(0));
    GlobalContext::langManager = &texts;
    EXPECT_EQ(Notices::Get(12, "no network"), "twelve");
    EXPECT_EQ(Notices::Get(134, "no network"), "no network") << "neither the language nor the package has it";
    texts.ReLoad();
    // ReLoad empties the texts at once, before the new ones have arrived.
    EXPECT_EQ(texts.GetText(12), "unknown message code: #12");
    Frame::Quit();
}
