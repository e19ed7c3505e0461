#include "resources/HttpDownloadMgr.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/ProgressInfo.h"
#include "engine/system/App.h"
#include "engine/system/Settings.h"
#include "engine/system/Time.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
#include "resources/VersionMgr.h"
#include "server/WebServer.h"
#include "support/Archive.h"
#include "support/Cdn.h"
#include "support/LoadingScene.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
struct Listener : Living {
    int files = 0, scenes = 0, all = 0;
    void OnFiles(int64_t) { ++files; }
    void OnScene(int64_t) { ++scenes; }
    void OnAll(ValueList) { ++all; }
    Listener() {
        GlobalContext::eventDispatcher->Register(VxEventType::OnDownloadFileComplete, Bind<&Listener::OnFiles>(this));
        GlobalContext::eventDispatcher->Register(VxEventType::OnSceneDownloadComplete, Bind<&Listener::OnScene>(this));
        GlobalContext::eventDispatcher->Register(VxEventType::OnAllResourcesDownloaded, Bind<&Listener::OnAll>(this));
    }
};
BundleRecord Find(const std::string& name) {
    return GlobalContext::assetBundleManager->depInfoReader()->GetAssetBundleData(name);
}
std::string OnDevice(const std::string& name) { return ReadFile(VersionMgr::GetSdFilePath(name)).value_or(""); }
std::vector<std::string> Leftovers() { return ListFiles(GlobalContext::appMgr->updatePath, true); }

// The update as the start-up walks it, up to the last file.
void Update(const std::string& url, const Cdn& cdn) {
    StartUpdateServices(url);
    auto& versions = GlobalContext::verMgr;
    Listener listener;
    bool isRead = false;
    versions->LoadPublishInSD();
    versions->WaitInit([&] { isRead = true; });
    RunUntil([&] { return isRead; });
    versions->SetServerVersion(1, 3);
    cdn.Install();
    versions->GenarateFileUpdatedDict(false);
    EXPECT_FALSE(versions->InitCoreUpdateResourceFiles());
    if (versions->GetCoreABsCount() > 0) {
        GlobalContext::downloadMgr->DownloadFiles(GlobalContext::downloadMgr->GetDownloadId(0),
                                                  versions->GetCoreUpdateList(), false);
        RunUntil([&] { return listener.files == 1; });
    }
    versions->GenarateFileUpdatedDict(true);
    versions->InitAfterUpdateResourcesFiles();
    GlobalContext::appMgr->mIsLoadFullVersionSuccess = true;
    GlobalContext::downloadMgr->DownloadAfterABs();
    RunUntil([&] { return listener.all == 1; });
}
}

TEST(Update, KilledInTheMiddleItLosesNothingAndFetchesNothingTwice) {
    Cdn cdn;
    std::vector<std::string> names;
    for (int i = 0; i < 20; ++i) {
        names.push_back("res/" + std::to_string(i) + ".bundle");
        cdn.Add(names[size_t(i)], std::string(size_t(i) * 1000, char('a' + i)), i % 5 ? 0 : FileType::ESS, "1_1");
    }
    cdn.Add("slow", "the last one", 0, "2_1");

    int pipeEnds[2];
    ASSERT_EQ(pipe(pipeEnds), 0);
    pid_t client = fork();    // while there are no threads
    if (client == 0) {
        char url[64] = "";
        if (read(pipeEnds[0], url, sizeof url) > 0) Update(url, cdn);
        _exit(0);
    }
    WebServer server;
    server.Serve("/", cdn.folder);
    server.Spoil([&](const WebServer::Request& request, WebServer::Answer& answer) {
        if (request.path == Cdn::PathOf("slow") && server.Count(request.path) == 1) answer.delay = 1000;
    });
    std::string url = server.Url("/");
    ASSERT_GT(write(pipeEnds[1], url.c_str(), url.size() + 1), 0);
    while (server.Count(Cdn::PathOf("slow")) == 0) ASSERT_EQ(waitpid(client, nullptr, WNOHANG), 0);
    kill(client, SIGKILL);
    waitpid(client, nullptr, 0);

    Update(url, cdn);
    for (auto& name : names) {
        EXPECT_EQ(server.Count(Cdn::PathOf(name)), 1) << name;
        EXPECT_EQ(OnDevice(name), *ReadFile(cdn.folder + Cdn::PathOf(name)));
    }
    EXPECT_EQ(OnDevice("slow"), "the last one");
    RunUntil([] { return Settings::GetText(VersionMgr::SD_RESVERSION) == "3"; });
    EXPECT_EQ(Leftovers(), std::vector<std::string>());
    FileRecords records(VersionMgr::GetSdFilePath("Vx.db"));
    for (auto& name : names) EXPECT_TRUE(records.Has(name, Find(name)->md5())) << name;
}

TEST(HttpDownloadMgr, ABatchOutlivesBadAnswersAndEndsOnce) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    for (auto* name : {"broken", "good", "late", "wrong"}) cdn.Add(name, std::string(5000, *name), FileType::CORE);
    cdn.Install();
    server.Spoil([&](const WebServer::Request& request, WebServer::Answer& answer) {
        bool isFirst = server.Count(request.path) < 3;
        if (request.path == Cdn::PathOf("broken") && isFirst) answer.breakAfter = 1000;
        if (request.path == Cdn::PathOf("wrong") && isFirst) answer.body = "an error page";
    });
    Listener listener;
    std::map<std::string, std::string> range;
    GlobalContext::verMgr->InitCoreUpdateResourceFiles();
    EXPECT_EQ(GlobalContext::verMgr->mCoreUpdateSize, 20000);
    auto batch = GlobalContext::downloadMgr->DownloadFiles(7, GlobalContext::verMgr->GetCoreUpdateList(), true);
    RunUntil([&] { return batch.IsDone() && listener.files > 0; });
    Frame::Run(0.01, 10);
    EXPECT_EQ(listener.files, 1);
    EXPECT_EQ(listener.scenes, 1);
    EXPECT_EQ(GlobalContext::verMgr->GetCoreABsCount(), 0);
    EXPECT_EQ(GlobalContext::verMgr->mCoreUpdateSize, 0);
    EXPECT_EQ(Settings::GetText(VersionMgr::SD_RESVERSION), "");    // nobody knows yet what else is missing
    EXPECT_EQ(server.Count(Cdn::PathOf("broken")) + server.Count(Cdn::PathOf("wrong")), 6);
    for (auto& request : server.requests())    // a broken file goes on where it broke off, another begins anew
        range[request.path] = request.headers["range"];
    EXPECT_EQ(range[Cdn::PathOf("broken")] + range[Cdn::PathOf("wrong")], "bytes=2000-");
    for (auto* name : {"broken", "good", "late", "wrong"}) EXPECT_EQ(OnDevice(name), std::string(5000, *name));
    EXPECT_EQ(Leftovers(), std::vector<std::string>());
}

TEST(HttpDownloadMgr, ABatchKeepsToItsLimit) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    SetTable("config", R"({"maxDownFileCountNew":0,"maxRetryDownloadCount":5})");
    GlobalContext::downloadMgr->InitDownloadParam();
    EXPECT_EQ(GlobalContext::downloadMgr->MAX_RETRY_DOWNLOAD_COUNT, 5);
    for (auto* name : {"a", "b", "c"}) {
        cdn.Add(name, name, FileType::ESS);
        server.On(Cdn::PathOf(name), {.delay = 1000});
    }
    cdn.Install();
    GlobalContext::verMgr->InitCoreUpdateResourceFiles();
    GlobalContext::downloadMgr->DownloadFiles(0, GlobalContext::verMgr->GetCoreUpdateList(), false);
    RunUntil([&] { return server.requests().size() == 2; });
    Frame::Run(0.01, 20);
    EXPECT_EQ(server.requests().size(), 2u);
}

TEST(HttpDownloadMgr, ABatchWaitsForNoFilesOfTheBackground) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    for (auto* name : {"dropped", "later", "scene", "second"}) cdn.Add(name, name);
    RemoveFile(cdn.folder + Cdn::PathOf("dropped"));
    cdn.Install();
    Listener listener;
    auto& downloads = GlobalContext::downloadMgr;
    GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
    downloads->DownloadAfterABs();
    RunUntil([&] { return server.Count(Cdn::PathOf("dropped")) > 0; });
    downloads->StopAllDownload();    // while that file is on its way
    int before = server.Count(Cdn::PathOf("later"));
    auto batch = downloads->DownloadFiles(0, {Find("scene"), Find("second")}, true);
    downloads->UpdateDownLoadDatas();
    downloads->DownloadAfterABs();
    RunUntil([&] { return batch.IsDone(); });
    EXPECT_EQ(OnDevice("scene") + OnDevice("second"), "scenesecond");
    EXPECT_EQ(server.Count(Cdn::PathOf("later")), before);
    EXPECT_EQ(listener.scenes, 1);
    RunUntil([&] { return listener.files == 1; });
    RunUntil([&] { return listener.files == 2; });    // each later file of the background is told of, too
    EXPECT_EQ(OnDevice("later"), "later");
}

TEST(HttpDownloadMgr, TellsWhoWaitsForFilesThatStayAway) {
    OpenLoadingScene();
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    for (auto* name : {"scene", "model", "other"}) cdn.Add(name, "text");
    cdn.Install();
    std::atomic<bool> isSilent = true;
    server.Spoil([&](const WebServer::Request& request, WebServer::Answer& answer) {
        if (isSilent && request.path != Cdn::PathOf("other")) answer.status = 0;
    });
    Clock::Set(0, 0);
    for (bool isBatch : {true, false}) {
        isSilent = true;
        if (isBatch) GlobalContext::downloadMgr->DownloadFiles(0, {Find("scene")}, true);
        else GlobalContext::assetBundleManager->Load("model", {});
        for (double seconds : {0, 9}) {
            Clock::Advance(seconds);
            Frame::Run(0.1, 3);
            EXPECT_FALSE(SceneObject::Find("msgPanel"));
        }
        if (!isBatch) {    // what comes in the background is of no use to him
            GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
            GlobalContext::downloadMgr->DownloadAfterABs();
            RunUntil([] { return OnDevice("other") == "text"; });
        }
        Clock::Advance(2);
        Frame::Run(0.1, 3);
        EXPECT_TRUE(SceneObject::Find("msgPanel"));
        isSilent = false;
        RunUntil([&] { return OnDevice(isBatch ? "scene" : "model") == "text"; });
        Frame::Run(0.1, 5);
        EXPECT_FALSE(SceneObject::Find("msgPanel"));
    }
}

TEST(HttpDownloadMgr, ShowsProgressAgainOnceTheNetworkIsBack) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    const std::string large(100'000, 'x');
    cdn.Add("large", large, FileType::CORE);
    cdn.AddPatch("0_3_patch.7z", large);
    cdn.Install();
    std::atomic<bool> isLost = false;
    server.Spoil([&](const WebServer::Request& request, WebServer::Answer& answer) {
        if (isLost) answer.breakAfter = request.headers.Has("range") ? 0 : 1000;
        answer.bytesPerSecond = 200'000;
    });
    auto& versions = GlobalContext::verMgr;
    auto& downloads = GlobalContext::downloadMgr;
    auto& shown = GlobalContext::progressInfo();
    for (bool isPatch : {false, true}) {
        versions->SetServerVersion(1, isPatch ? 3 : 2);
        versions->InitCoreUpdateResourceFiles();
        auto files = versions->GetCoreUpdateList();
        isLost = true;
        auto download =
            isPatch ? downloads->StartDownloadPatchPackage(files.at(0)) : downloads->DownloadFiles(0, files, false);
        RunUntil([&] { return shown.error; });
        const size_t tries = server.requests().size();
        RunUntil([&] { return !shown.error || server.requests().size() > tries; });
        EXPECT_TRUE(shown.error);    // the part that an earlier try has left doesn't come from the network
        isLost = false;
        RunUntil([&] { return shown.downloadedSize > 1000; });
        EXPECT_FALSE(shown.error);
        EXPECT_FALSE(download.IsDone());
        bool isSaving = false;
        RunUntil([&] {
            downloads->TakeProgress();
            isSaving |= downloads->TakeProgress();    // nothing has come since, but all of it is verified and saved
            return download.IsDone();
        });
        EXPECT_TRUE(isSaving);
        shown.downloadedSize = 0;
    }
}

// The disk is full: no file may become larger. It is told at once, and goes on when there is room.
TEST(HttpDownloadMgr, AFullDiskIsToldAndWaitedFor) {
    struct Disk {
        rlimit before{};
        Disk() {
            signal(SIGXFSZ, SIG_IGN);
            getrlimit(RLIMIT_FSIZE, &before);
            rlimit full{100'000, before.rlim_max};
            setrlimit(RLIMIT_FSIZE, &full);
        }
        ~Disk() { setrlimit(RLIMIT_FSIZE, &before); }
    };
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    std::string large(1'000'000, 'x');
    cdn.Add("large", large, FileType::CORE);
    cdn.AddPatch("0_3_patch.7z", large);
    cdn.Install();
    auto& versions = GlobalContext::verMgr;
    auto& downloads = GlobalContext::downloadMgr;
    for (bool isPatch : {false, true}) {
        versions->SetServerVersion(1, isPatch ? 3 : 2);
        versions->InitCoreUpdateResourceFiles();
        auto files = versions->GetCoreUpdateList();
        ASSERT_EQ(files.size(), 1u);
        auto disk = std::make_unique<Disk>();
        auto download =
            isPatch ? downloads->StartDownloadPatchPackage(files[0]) : downloads->DownloadFiles(0, files, false);
        RunUntil([] { return GlobalContext::progressInfo().error.has_value(); });
        EXPECT_FALSE(Contains(*GlobalContext::progressInfo().error, "Temp/"));    // another file at each try
        double end = Time::realtime() + 0.5;
        RunUntil([&] { return Time::realtime() > end; });
        EXPECT_EQ(server.requests().size(), isPatch ? 3u : 1u);
        EXPECT_LE(GlobalContext::progressInfo().downloadedSize, 1'000'000);
        disk.reset();
        RunUntil([&] { return download.IsDone(); });
        EXPECT_EQ(OnDevice(files[0]->name()), large);
        EXPECT_FALSE(GlobalContext::progressInfo().error);
    }
}

TEST(HttpDownloadMgr, TheBackgroundGoesByRankAndLeavesFilesToTheirLoaders) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    cdn.Add("a-unranked", "a");
    cdn.Add("b-second", "b", 0, "1_7-5_1");
    cdn.Add("c-first", "c", 0, "2_1-9_7");
    cdn.Add("d-loader", "d", 0, "1_1");
    cdn.Install();
    GlobalContext::verMgr->SetServerVersion(1, 3);
    GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
    GlobalContext::appMgr->mIsLoadFullVersionSuccess = true;
    Listener listener;
    auto& bundles = GlobalContext::assetBundleManager;
    bundles->InsertServerLoadSet("d-loader");
    GlobalContext::downloadMgr->DownloadAfterABs();
    RunUntil([&] { return GlobalContext::verMgr->GetMissingABsCount() == 1; });
    std::vector<std::string> order;
    for (auto& request : server.requests()) order.push_back(FileNameOf(request.path));
    EXPECT_EQ(order, (std::vector<std::string>{"c-first", "b-second", "a-unranked"}));
    Frame::Run(0.01, 10);
    EXPECT_EQ(listener.all, 0);

    GlobalContext::downloadMgr->DownloadServerAB(Find("d-loader"));    // the last file comes for a loader
    EXPECT_EQ(GlobalContext::downloadMgr->coCount, 1);
    RunUntil([&] { return listener.all == 1; });
    EXPECT_EQ(GlobalContext::downloadMgr->coCount, 0);
    EXPECT_FALSE(bundles->HasAnyFileInServerLoad());
    EXPECT_EQ(Settings::GetText(VersionMgr::SD_RESVERSION), "3");
}

TEST(HttpDownloadMgr, GivesUpAfterTheLastTry) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    cdn.Add("gone", "text");
    cdn.Install();
    GlobalContext::downloadMgr->MAX_RETRY_DOWNLOAD_COUNT = 2;
    auto& bundles = GlobalContext::assetBundleManager;
    int failed = 0;
    auto load = [&] { bundles->Load("gone", [&](Ref<AssetBundleInfo> bundle) { failed += !bundle; }); };
    load();
    RunUntil([&] { return failed == 1; });
    EXPECT_EQ(server.Count(Cdn::PathOf("gone")), 3);
    EXPECT_TRUE(GlobalContext::progressInfo().error);
    EXPECT_FALSE(bundles->HasAnyFileInServerLoad());
    EXPECT_FALSE(GlobalContext::downloadMgr->GetFileIsDowning("gone"));
    EXPECT_EQ(GlobalContext::downloadMgr->coCount, 0);

    bundles->DoClean();
    GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
    GlobalContext::downloadMgr->DownloadAfterABs();
    load();    // which the background fetches already
    RunUntil([&] { return failed == 2; });
    EXPECT_FALSE(bundles->HasAnyFileInServerLoad());
}

TEST(HttpDownloadMgr, TheBackgroundGoesOnWhenTheRestOfASetWasGivenUp) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    cdn.Add("gone", "text", FileType::ESSGAME);
    cdn.Add("rest", "text");
    cdn.Install();
    server.On(Cdn::PathOf("rest"), {200, "text"});
    GlobalContext::downloadMgr->MAX_RETRY_DOWNLOAD_COUNT = 1;
    GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
    GlobalContext::downloadMgr->DownloadAfterABs();
    RunUntil([] { return OnDevice("rest") == "text"; });
    EXPECT_EQ(server.Count(Cdn::PathOf("gone")), 2);
    EXPECT_TRUE(GlobalContext::verMgr->IsMissingBundleFile("gone"));
}

TEST(HttpDownloadMgr, AsksMoreSeldomAfterTheThirdFailureAndTellsIt) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    for (auto* name : {"gone", "good"}) cdn.Add(name, std::string(1000, 'x'), FileType::CORE);
    cdn.Install();
    std::atomic<bool> isGone = true;
    server.Spoil([&](const WebServer::Request& request, WebServer::Answer& answer) {
        if (request.path == Cdn::PathOf("gone") && isGone) answer = {.status = 404};
    });
    RemoveFolder(JoinPath(GlobalContext::appMgr->updatePath, "Temp"));    // deleted by something else
    GlobalContext::verMgr->InitCoreUpdateResourceFiles();
    auto batch = GlobalContext::downloadMgr->DownloadFiles(0, GlobalContext::verMgr->GetCoreUpdateList(), false);
    auto isOneLeft = [] { return GlobalContext::verMgr->GetCoreABsCount() == 1; };
    while (!isOneLeft() || !GlobalContext::progressInfo().error) Frame::Run(0);    // the pause doesn't begin to end
    Frame::Run(0.09, 10);
    EXPECT_FALSE(GlobalContext::downloadMgr->GetFileIsDowning("gone"));
    EXPECT_EQ(server.Count(Cdn::PathOf("gone")), 3);
    EXPECT_EQ(OnDevice("good").size(), 1000u);
    isGone = false;
    RunUntil([&] { return batch.IsDone(); });
    EXPECT_FALSE(GlobalContext::progressInfo().error);
}

// The manifest may have been damaged on its way, since the server has no digest of it.
TEST(HttpDownloadMgr, TheManifestIsFetchedAgainWhenTheServerHasNoSuchFile) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    cdn.Add("other", "text");
    cdn.Install();
    const std::string manifest =
        VersionMgr::GetSdFilePath(std::to_string(GlobalContext::verMgr->GetUseResVersion()) + "_res_version.bytes");
    GlobalContext::assetBundleManager->Load("other", {});
    for (const WebServer::Answer& answer : {WebServer::Answer{200, "another text"}, WebServer::Answer{404}}) {
        server.On(Cdn::PathOf("other"), answer);
        WriteFile(manifest, "damaged");
        RunUntil([&] { return !FileExists(manifest); });
        EXPECT_GE(server.Count(Cdn::PathOf("other")), 3);
    }
}

// A patch that breaks off, is answered by an error page, and meets a damaged beginning, is yet applied once.
TEST(HttpDownloadMgr, APatchGoesOnWhereItBrokeOff) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    server.Serve("/", cdn.folder);
    std::string packed = JoinPath(App::temporaryPath, "made.7z"), changed(100000, 'x');
    for (size_t i = 0; i < changed.size(); ++i) changed[i] = char(i * i >> 7);
    MakeArchive(packed, {{"res/changed", changed}, {"diff.txt", "res/changed,0A1B\n"}});
    std::string archive = *ReadFile(packed);
    cdn.AddPatch("0_3_patch.7z", archive);
    cdn.Install();
    server.Spoil([&](const WebServer::Request& request, WebServer::Answer& answer) {
        int count = server.Count(request.path);
        if (count == 1) answer.breakAfter = 1000;
        if (count == 2) answer = {.status = 500, .body = std::string(5000, 'e')};
    });
    auto& versions = GlobalContext::verMgr;
    versions->SetServerVersion(1, 3);
    ASSERT_TRUE(versions->InitCoreUpdateResourceFiles());
    auto patch = versions->GetCoreUpdateList().at(0);
    Listener listener;
    auto fetch = [&](bool isVerifiedFirst) {
        auto download = GlobalContext::downloadMgr->StartDownloadPatchPackage(patch);
        EXPECT_EQ(GlobalContext::downloadMgr->TakeProgress(), isVerifiedFirst);    // what came before it doesn't count
        int before = listener.files;
        RunUntil([&] { return download.IsDone() && listener.files > before; });
    };
    fetch(false);
    auto requests = server.requests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[1].headers["range"], "bytes=1000-");
    EXPECT_EQ(requests[2].headers["range"], "bytes=1000-");
    EXPECT_EQ(OnDevice(patch->name()), archive);
    fetch(true);    // it is there
    EXPECT_EQ(server.requests().size(), 3u);

    RemoveFile(VersionMgr::GetSdFilePath(patch->name()));
    WriteFile(JoinPath(GlobalContext::appMgr->updatePath, HttpDownloadMgr::PATCH_TEMP_NAME),
              std::string(archive.size(), 'x'));
    fetch(true);
    EXPECT_EQ(OnDevice(patch->name()), archive);

    WriteFile(VersionMgr::GetSdFilePath("diff.txt"), "old,FF\n");
    auto unpack = GlobalContext::downloadMgr->UnpackPatch(patch);
    RunUntil([&] { return unpack.IsDone(); });
    EXPECT_EQ(OnDevice("res/changed"), changed);
    EXPECT_TRUE(versions->IsFileInSd("res/changed", "0a1b"));
    EXPECT_FALSE(versions->IsFileInSd("old", "FF"));
    EXPECT_EQ(OnDevice(patch->name()), "");
    EXPECT_TRUE(versions->InitCoreUpdateResourceFiles());
    EXPECT_EQ(versions->GetCoreABsCount(), 0);
}

TEST(HttpDownloadMgr, APatchThatCantBeUnpackedIsNotApplied) {
    Cdn cdn;
    StartUpdateServices("http://127.0.0.1:1");
    cdn.AddPatch("0_3_patch.7z", "no archive");
    cdn.Install();
    GlobalContext::verMgr->SetServerVersion(1, 3);
    GlobalContext::verMgr->InitCoreUpdateResourceFiles();
    auto patch = GlobalContext::verMgr->GetCoreUpdateList().at(0);
    WriteFile(VersionMgr::GetSdFilePath(patch->name()), "no archive");
    WriteFile(VersionMgr::GetSdFilePath("diff.txt"), "old,FF\n");
    OpenLoadingScene();
    auto unpack = GlobalContext::downloadMgr->UnpackPatch(patch);
    RunUntil([] { return SceneObject::Find("msgPanel"); });
    Frame::Run(0.01, 2);
    EXPECT_FALSE(unpack.IsDone());
    Tap(SceneObject::Find("msgPanel")->transform.Find("btnPanel/sureBtn")->object());
    EXPECT_TRUE(unpack.IsDone());
    EXPECT_EQ(OnDevice(patch->name()), "no archive");
    EXPECT_FALSE(GlobalContext::verMgr->IsFileInSd("old", "FF"));
    EXPECT_EQ(GlobalContext::verMgr->GetCoreABsCount(), 1);
}

TEST(HttpDownloadMgr, APatchWhoseUpdateStepHasGoneIsLeftToTheNext) {
    struct Step : Living {
        Task<> Run(BundleRecord patch) { co_await GlobalContext::downloadMgr->UnpackPatch(patch); }
    };
    Cdn cdn;
    StartUpdateServices("http://127.0.0.1:1");
    std::string packed = JoinPath(App::temporaryPath, "made.7z");
    MakeArchive(packed, {{"res/changed", "new"}, {"diff.txt", "res/changed,0A1B\n"}});
    cdn.AddPatch("0_3_patch.7z", *ReadFile(packed));
    cdn.Install();
    GlobalContext::verMgr->SetServerVersion(1, 3);
    GlobalContext::verMgr->InitCoreUpdateResourceFiles();
    auto patch = GlobalContext::verMgr->GetCoreUpdateList().at(0);
    WriteFile(VersionMgr::GetSdFilePath(patch->name()), *ReadFile(packed));
    Clock::Set(1, 0);    // it is unpacked at once, and told of in the next frame
    Step().Run(patch);
    Frame::Run(0.01, 3);
    EXPECT_EQ(OnDevice("res/changed"), "new");
    EXPECT_EQ(OnDevice(patch->name()), *ReadFile(packed));
    EXPECT_EQ(GlobalContext::verMgr->GetCoreABsCount(), 1);
}
