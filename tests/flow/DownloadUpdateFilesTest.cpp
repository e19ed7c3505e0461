/*
 * Runs the DownLoadUpdateFiles node until the device has what the server offers, either as single
 * files or as a patch archive. Each test first fills the Cdn; Begin then installs it and starts
 * the node through the ChainNodeManager. A patch is fetched, unpacked and, depending on its size,
 * followed by the next node or by a new start of the program.
 */
#include "flow/DownloadUpdateFiles.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/system/App.h"
#include "flow/ChainNodeManager.h"
#include "resources/FileType.h"
#include "resources/VersionMgr.h"
#include "server/WebServer.h"
#include "support/Archive.h"
#include "support/Cdn.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
// A device of version 0; the server has version 3.
struct Update : testing::Test {
    WebServer web;
    LogWatch log;
    Cdn cdn;
    Update() {
        StartUpdateServices(web.Url());
        GlobalContext::chainNodeMgr = ChainNodeManager::Instance();
        GlobalContext::verMgr->SetServerVersion(1, 3);
        web.Serve("/", cdn.folder);
    }
    ~Update() { Frame::Quit(); }

    // Files and patches have to be added before this call, as Install comes first and the node
    // starts right after it.
    VxNode& Begin() {
        cdn.Install();
        GlobalContext::chainNodeMgr->OnFlowNodeExcute({"DownLoadUpdateFiles"});
        return *GlobalContext::chainNodeMgr->GetNode("DownLoadUpdateFiles");
    }
    // The archive brings a changed file and diff.txt, which lists it. Its name holds the versions
    // it leads from and to, 0 and 3.
    VxNode& BeginPatch() {
        std::string archive = JoinPath(App::temporaryPath, "made.7z");
        MakeArchive(archive, {{"res/changed", "new"}, {"diff.txt", "res/changed,0A1B\n"}});
        cdn.AddPatch("0_3_patch.7z", *ReadFile(archive));
        return Begin();
    }
};
}

TEST_F(Update, EndsWhenAllItsOwnFilesAreThere) {
    cdn.Add("a", "first", FileType::CORE);
    cdn.Add("b", "second", FileType::CORE);
    auto& node = Begin();
    // A report about other files must not end the node, neither right after its start nor one
    // frame later.
    for (int frame = 0; frame < 2; ++frame) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnDownloadFileComplete, int64_t(0));    // of other files
        EXPECT_FALSE(node.isDone());
        if (frame == 0) Frame::Run(0.01);
    }
    RunUntil([&] { return node.isDone(); });
    EXPECT_EQ(ReadFile(VersionMgr::GetSdFilePath("b")), "second");
    EXPECT_EQ(GlobalContext::verMgr->currentResVersion, 3);
}

TEST_F(Update, UnpacksASmallPatchAndGoesOn) {
    // The archive is far smaller than this limit of 1 << 20 bytes, so it counts as small. The last
    // test leaves the limit alone, and there the same archive counts as large.
    GlobalConstant::PATHCH_SIZE = 1 << 20;
    auto& node = BeginPatch();
    RunUntil([&] { return node.isDone(); });
    EXPECT_EQ(ReadFile(VersionMgr::GetSdFilePath("res/changed")), "new");
}

TEST_F(Update, FetchesAPatchAgainThatIsLostBeforeItIsUnpacked) {
    GlobalConstant::PATHCH_SIZE = 1 << 20;
    struct Thief : Living {
        bool isDone = false;
        void OnFile(int64_t) {
            // The exchange returns the old flag and sets it, so only the first file reported leads
            // to a removal and the second download survives.
            if (!std::exchange(isDone, true)) RemoveFile(VersionMgr::GetSdFilePath("0_3_patch.7z"));
        }
    } thief;
    GlobalContext::eventDispatcher->Register(VxEventType::OnDownloadFileComplete, Bind<&Thief::OnFile>(&thief));
    auto& node = BeginPatch();
    RunUntil([&] { return node.isDone(); });
    EXPECT_TRUE(thief.isDone);
    EXPECT_EQ(ReadFile(VersionMgr::GetSdFilePath("res/changed")), "new");
}

TEST_F(Update, StartsTheProgramAnewAfterALargePatch) {
    auto& node = BeginPatch();
    // The files are unpacked before the program starts anew. The node must not be done by then, or
    // the chain would go on in a program that is about to end.
    RunUntil([&] { return FileExists(VersionMgr::GetSdFilePath("res/changed")); });
    RunUntil([] { return App::isRestarting(); });
    EXPECT_FALSE(node.isDone());
}
