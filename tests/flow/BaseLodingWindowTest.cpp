/*
 * Checks what the loading window tells the player: the progress text, a tip for the level of the
 * role, a background picture and the date of the package. The progress comes from the shared
 * GlobalContext::progressInfo, tips and pictures from tables together with the role that SetRole
 * makes current, and the date from files in the bundle folder. The loader of LoadingScreen counts
 * the pictures in use, which shows what was drawn and whether it was given back.
 */
#include "flow/BaseLodingWindow.h"

#include <gtest/gtest.h>

#include <set>

#include "LoadingScreen.h"
#include "context/ConnectParams.h"
#include "core/CommonHelper.h"
#include "core/ProgressInfo.h"
#include "flow/ChainNodeManager.h"
#include "net/LoginManager.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
// The same prof goes into the connect parameters and into the only entry of the player list, so
// that the two agree. The list is replaced, and no role of an earlier case is left in it.
void SetRole(int32_t prof, int32_t level) {
    GlobalContext::loginManager = LoginManager::Instance();
    PlayerBrief role;
    role.prof = ConnectParams::current().prof = prof;
    role.level = level;
    GlobalContext::loginManager->mPlayerList = {role};
}
}

TEST(BaseLodingWindow, TellsHowFarItIs) {
    BaseLodingWindow window;
    auto& info = GlobalContext::progressInfo();
    info.tips = "main";
    info.SetExtraTips({"one", "two"});
    // The main tip comes first and returns after the last extra one: four steps over three tips
    // end at "one".
    std::string seen = window.GetProgressTips(false);
    for (int i = 0; i < 4; ++i) {
        window.ShowNextTip();
        seen += " " + window.GetProgressTips(false);
    }
    EXPECT_EQ(seen, "main one two main one");
    // The sizes are in bytes: 5 << 20 of 20 << 20 is 5M of 20M, a progress of 5 / 20 = 0.25, and
    // 512 << 10 is 512K.
    info.SetDownloadedInfo(5 << 20, 20 << 20, 512 << 10);
    EXPECT_EQ(window.GetProgressTips(true), "one\n(5.00M/20.00M) 512.00K/s");
    window.UpdateDownloadProgress();
    EXPECT_EQ(info.progress, 0.25f);
    info.SetError("no network");
    window.ShowNextTip();    // the tip stays while there is an error
    EXPECT_EQ(window.GetProgressTips(false), "one\nError: no network");
}

TEST(BaseLodingWindow, GivesTipsOnceThereIsARole) {
    LoadingScreen screen;
    BaseLodingWindow window;
    EXPECT_EQ(window.GetTips(), "");
    SetTable("loadingmsg", R"({"1":{"id":1,"msg":"walk","level":[1,9]},"2":{"id":2,"msg":"fly","level":[10,20]}})");
    GlobalContext::streamcfgManager();
    // The table is there, but without a role there is no level to choose by.
    EXPECT_EQ(window.GetTips(), "");
    // Both ends of a range belong to it: 9 still gives "walk", 10 and 20 give "fly", and 21 lies
    // beyond both.
    struct {
        int32_t level;
        const char* tip;
    } cases[] = {{9, "walk"}, {10, "fly"}, {20, "fly"}, {21, ""}};
    for (auto& c : cases) {
        SetRole(3, c.level);
        EXPECT_EQ(window.GetTips(), c.tip) << c.level;
    }
}

TEST(BaseLodingWindow, ChoosesAPictureForLevelAndScene) {
    LoadingScreen screen;
    // A picture has to fit by type and level and needs a weight above 0. Type 1 is drawn for
    // Dologin and type 2 for the other two schemes. At level 20 the weights 1 and 3 share the
    // draw.
    SetTable("loadingpicture", R"({"1":{"type":2,"weight":1,"level":[1,20],"texture":"rare.png"},
        "2":{"type":2,"weight":3,"level":[1,20],"texture":"often.png"}, "3":{"type":2,"weight":0,"level":[1,20],"texture":"never.png"},
        "4":{"type":1,"weight":1,"level":[1,20],"texture":"first.png"}, "5":{"type":2,"weight":5,"level":[21,30],"texture":"high.png"}})");
    // Level 0 lies in no range. EnterGame nevertheless gets the pictures for the levels from 1,
    // while ChangeScene gets none.
    struct {
        int32_t level;
        ChainScheme chain;
        std::set<std::string> pictures;
    } cases[] = {{20, ChainScheme::ChangeScene, {"rare.png", "often.png"}},
                 {1, ChainScheme::Dologin, {"first.png"}},
                 {21, ChainScheme::ChangeScene, {"high.png"}},
                 {31, ChainScheme::ChangeScene, {}},
                 {0, ChainScheme::EnterGame, {"rare.png", "often.png"}},
                 {0, ChainScheme::ChangeScene, {}}};
    for (auto& c : cases) {
        SetRole(1, c.level);
        GlobalContext::chainNodeMgr->curChainScheme = c.chain;
        BaseLodingWindow window;
        std::map<std::string, int> seen;
        // With 400 draws even the picture with one chance in four is practically certain to turn
        // up. Each load is finished before the loader is looked at.
        for (int i = 0; i < 400; ++i) {
            for (auto load = window.GetBgSprite(); !load.IsDone();) Frame::Run(0.001);
            for (auto& [path, count] : screen.loader->held) seen[path] += count;
        }
        // Collected before the look-up of "rare.png" below, because operator[] adds the key to
        // seen even if that picture was never drawn.
        std::set<std::string> pictures;
        for (auto& [path, count] : seen) pictures.insert(path);
        EXPECT_EQ(pictures, c.pictures) << c.level;
        if (seen["rare.png"]) EXPECT_NEAR(seen["rare.png"], 100, 50);    // one of four, and only the last is held
        if (!pictures.empty()) EXPECT_EQ(screen.loader->held.size(), 1u);
        window.ReleasePicture();
        // The second call has nothing left to give back and must leave the loader as it is.
        window.ReleasePicture();
        EXPECT_TRUE(screen.loader->held.empty());
    }
}

TEST(BaseLodingWindow, ReadsTheDateOfThePackage) {
    // Each reading takes a new window, so no date is left from the one before. Without a file the
    // fields are -1.
    auto read = [] {
        BaseLodingWindow window;
        window.LoadAuditFile();
        return std::vector<int32_t>{window.mYear, window.mMonth, window.mDay};
    };
    std::string folder = CommonHelper::GetAppABPath(true);
    auto write = [&](const char* name, std::string_view text) {
        Bytes bytes = ToBytes(text);
        CommonHelper::VxSimpleEncrypt(bytes, bytes.size());
        WriteFile(JoinPath(folder, name), AsText(bytes));
    };
    EXPECT_EQ(read(), (std::vector<int32_t>{-1, -1, -1}));
    write("game_config", R"({"year":2024,"month":5,"day":1})");
    EXPECT_EQ(read(), (std::vector<int32_t>{2024, 5, 1}));
    // The older game_config stays in the folder, so this shows that loadingTime.txt goes before
    // it.
    write("loadingTime.txt", R"({"year":2025,"month":6,"day":2})");
    EXPECT_EQ(read(), (std::vector<int32_t>{2025, 6, 2}));
}
