/*
 * Checks how VersionMgr decides where a file is to be had and which files are still to be fetched.
 * A test starts the update services, describes the package with SetPackage or the server with Cdn,
 * and lets the manager read them. Then it asks for paths, versions or update lists. Three sources
 * meet here: the records of the device, the record of the package and the manifest of the server.
 * A file counts as present only if its md5 agrees too, so most tests work with pairs of name and
 * sum.
 */
#include "resources/VersionMgr.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/objects/JavaBridge.h"
#include "engine/system/App.h"
#include "engine/system/Settings.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
#include "resources/ResLoaderMgr.h"
#include "resources/VersionInfo.h"
#include "server/WebServer.h"
#include "support/Cdn.h"

using namespace Orvane;

namespace {
// Looks into the manifest that was installed last. A record that was fetched before another
// Cdn::Install still describes the older file.
BundleRecord Find(const std::string& name) {
    return GlobalContext::assetBundleManager->depInfoReader()->GetAssetBundleData(name);
}
// Reads the package again and waits until that is done. The five further frames would show a
// callback that comes twice.
void ReadPackage() {
    int times = 0;
    GlobalContext::verMgr->WaitInit([&] { ++times; });
    RunUntil([&] { return times > 0; });
    Frame::Run(0.01, 5);
    EXPECT_EQ(times, 1);
}
// Only writes the files; the manager knows of them after the next ReadPackage. Each line of the
// record is a name, a comma and an md5.
void SetPackage(std::string publish, std::string record) {
    WriteFile(JoinPath(GlobalContext::appMgr->appAbPath, "publish.txt"), publish);
    WriteFile(GlobalContext::appMgr->recordPath, record);
}
std::vector<std::string> NamesOf(const std::vector<BundleRecord>& records) {
    std::vector<std::string> names;
    for (auto& record : records) names.push_back(record->name());
    return names;
}
}

TEST(FileList, ReadsWhatIsAnEntry) {
    // Of the six lines, the empty one, the one without a comma and "b,1,2" with its two commas are
    // dropped. Spaces around name and sum are cut off, and the later "a,2" replaces "a,1".
    auto files = ParseFileList("a,1\r\n\r\nui/a.bundle , 0A1B\r\nno comma\nb,1,2\na,2");
    EXPECT_EQ(files, (FileList{{"a", "2"}, {"ui/a.bundle", "0A1B"}}));
    EXPECT_TRUE(IsSameMd5("0A1B", "0a1b"));
    // Two empty sums do not match, so a file whose sum is unknown never passes for the right one.
    EXPECT_FALSE(IsSameMd5("", ""));
}

TEST(VersionInfo, KnowsWhereItsFileLies) {
    StartUpdateServices("http://cdn");
    // 6 has the bits 2 and 4 set, so the file is of two kinds at once, core and ess, but not of a
    // scene.
    VersionInfo file(Value::Map({{"name", "ui/a.bundle"}, {"resVersion", 12}, {"fileType", 6}}));
    EXPECT_EQ(file.serverFilePath(), "http://cdn/Resources/Windows/Res/12/ui/a.bundle");
    EXPECT_EQ(file.sdFilePath(), App::persistentPath + "/Windows/ui/a.bundle");
    EXPECT_EQ(file.hash() + file.bundleName(), "");
    EXPECT_TRUE(file.isCore() && file.isEss() && !file.isScene());
    // An archive with a patch lies in a folder of its own, without a version number in its path.
    EXPECT_EQ(VersionInfo(Value::Map({{"name", "1_2_patch.7z"}})).serverFilePath(),
              "http://cdn/Resources/Windows/Patch/1_2_patch.7z");
    // A name that would lead out of the folder on the device gets no path at all.
    EXPECT_EQ(VersionInfo(Value::Map({{"name", "../a"}})).sdFilePath(), "");
}

TEST(VersionMgr, ReadsThePackageWhereverItIs) {
    StartUpdateServices("http://cdn");
    auto& versions = GlobalContext::verMgr;
    ReadPackage();    // nothing there
    // A package without files is no error: the callback comes all the same, and the version is 0.
    EXPECT_EQ(versions->GetCodeVersion(), 0);
    EXPECT_FALSE(versions->IsFileInApp("a", "0a"));

    SetPackage(R"({"date":"today","appVersion":4,"resVersion":7})", "a,0A\n");
    ReadPackage();
    EXPECT_EQ(versions->GetCodeVersion(), 4);
    EXPECT_TRUE(versions->IsFileInApp("a", "0a"));

    WebServer server;    // as on a phone
    // The delay keeps the first WaitInit busy, so that the one in ReadPackage begins while it is
    // still under way.
    server.On("/publish.txt", {.body = R"({"appVersion":5,"resVersion":7})", .delay = 0.1});
    server.On("/record.txt", {.body = "b,0B"});
    GlobalContext::appMgr->appAbPath = server.Url("");
    GlobalContext::appMgr->recordPath = server.Url("/record.txt");
    versions->WaitInit([] { ADD_FAILURE() << "another run has taken its place"; });
    ReadPackage();
    EXPECT_EQ(versions->GetCodeVersion(), 5);
    EXPECT_TRUE(versions->IsFileInApp("b", "0b"));
    // The new record replaces the old one; nothing of the earlier package is left in it.
    EXPECT_FALSE(versions->IsFileInApp("a", "0a"));

    Settings::SetText(VersionMgr::SD_RESVERSION, "5");
    versions->LoadPublishInSD();
    versions->SetServerVersion(1, 6);
    // The saved version is 5, the server's is 6 and the package's is 7. The package wins, and
    // UpdateResVersionInSd then saves the 7.
    EXPECT_EQ(versions->GetUseResVersion(), 7);
    versions->UpdateResVersionInSd();
    EXPECT_EQ(Settings::GetText(VersionMgr::SD_RESVERSION), "7");
}

TEST(VersionMgr, FindsABundleOnTheDeviceThenInThePackageThenOnTheServer) {
    StartUpdateServices("http://cdn");
    auto& versions = GlobalContext::verMgr;
    Cdn cdn;
    cdn.Add("a", "a");
    cdn.Add("video/b", "film");
    cdn.Install();
    // Joins state and path into one text, so that one comparison checks both. The states are 0 for
    // nowhere, 1 for the device, 2 for the package and 3 for the server.
    auto find = [&](const char* key) {
        int32_t state = -1;
        std::string path = versions->GetBundleFilePath(key, state);
        return std::to_string(state) + path;
    };
    const std::string device = App::persistentPath + "/Windows/", package = GlobalContext::appMgr->appAbPath + "/";
    EXPECT_EQ(find("none"), "0");
    EXPECT_EQ(find("a"), "3http://cdn/Resources/Windows/Res/3/a");
    SetPackage("{}", "a," + std::string(Find("a")->md5()) + "\nvideo/b," + std::string(Find("video/b")->md5()));
    ReadPackage();
    EXPECT_EQ(find("a"), "2" + package + "a");
    versions->UpdateFileRecordInSd(Find("a"));
    EXPECT_EQ(find("a"), "1" + device + "a");

    EXPECT_EQ(find("video/b"), "2" + package + "video/b");    // no phone
    JavaRecorder phone;
    // The copy has the wrong contents, so its md5 does not agree with the manifest. The file in
    // the package stays the answer, and the copy is not recorded.
    phone.answers.Set("copyFile", [](const ValueList& to) { return WriteFile(to[1].text(), "half"); });
    EXPECT_EQ(find("video/b"), "2" + package + "video/b");
    EXPECT_EQ(phone.calls.back().args[0].text(), "Android/video/b");
    phone.answers.Set("copyFile", [](const ValueList& to) { return WriteFile(to[1].text(), "film"); });
    EXPECT_EQ(find("video/b"), "1" + device + "video/b");
    // Once the copy is accepted, the next search finds it on the device and does not ask the phone
    // again.
    size_t calls = phone.calls.size();
    EXPECT_EQ(find("video/b"), "1" + device + "video/b");
    EXPECT_EQ(phone.calls.size(), calls);

    // With both switches off the record is not consulted: "c" is in none, and yet it counts as
    // present.
    GlobalConstant::isTestUpdate = GlobalConstant::isMobilePlatform = false;    // on a desktop the package has all
    EXPECT_TRUE(versions->IsFileInApp("c", "0c"));
}

TEST(VersionMgr, PutsAFileOverWhateverHasItsName) {
    const std::string file = JoinPath(App::persistentPath, "new"), target = JoinPath(App::persistentPath, "a/b.bundle");
    // The target begins as a folder with something in it, which Put has to clear away. In the
    // second round it has to replace a plain file. An empty result means success.
    WriteFile(JoinPath(target, "lost/found"), "?");
    for (std::string text : {"first", "second"}) {
        WriteFile(file, text);
        EXPECT_EQ(VersionMgr::Put(file, target), "");
        EXPECT_EQ(ReadFile(target), text);
    }
}

// The contents are one to four letters long, so each sum of sizes tells which files were counted.
TEST(VersionMgr, SortsWhatIsMissingIntoItsSets) {
    StartUpdateServices("http://cdn");
    auto& versions = GlobalContext::verMgr;
    Cdn cdn;
    cdn.Add("core", "1", FileType::CORE | FileType::CREATEPLAYER);
    cdn.Add("role", "22", FileType::CREATEPLAYER | FileType::ESSGAME);
    cdn.Add("game", "333", FileType::ESSGAME);
    cdn.Add("rest", "4444");
    // The entry for the scripts is a copy of the first resource, "core", under another name. Its
    // size is 1 as well, which makes the core update 1 + 1 = 2.
    cdn.manifest.Set("lua", cdn.manifest["resources"][0]);
    cdn.manifest.EditMap()["lua"].Set("name", "lua_assets_all.bundle");
    cdn.Install();
    EXPECT_FALSE(versions->InitCoreUpdateResourceFiles());
    EXPECT_EQ(NamesOf(versions->GetCoreUpdateList()), (std::vector<std::string>{"core", "lua_assets_all.bundle"}));
    EXPECT_EQ(versions->mCoreUpdateSize, 2);
    for (auto& record : versions->GetCoreUpdateList()) versions->UpdateFileRecordInSd(record);
    EXPECT_EQ(versions->mCoreUpdateSize, 0);

    versions->InitAfterUpdateResourcesFiles();
    // 2 + 3 + 4: role, game and rest. The core files have their own list and are already recorded.
    EXPECT_EQ(versions->GetAfterUpdateSize(), 9);
    auto current = [&] {
        return versions->GetAfterUpdateList().empty() ? "" : versions->GetAfterUpdateList().begin()->first;
    };
    EXPECT_EQ(current(), "role");
    // The preferred kind decides which set is handed out. Although "role" has the ESSGAME bit too,
    // it is not in that set: after "game" has arrived, the list goes on with "rest".
    GlobalContext::resMgr->preDownLoadType = FileType::ESSGAME;
    EXPECT_EQ(current(), "game");
    versions->UpdateFileRecordInSd(Find("game"));
    EXPECT_EQ(current(), "rest");
    EXPECT_TRUE(versions->IsMissingBundleFile("role"));
    EXPECT_FALSE(versions->IsMissingBundleFile("game") || versions->IsMissingBundleFile("core"));

    BundleRecord older = Find("rest");    // of the manifest before: its late arrival leaves the new file missing
    // Entry 3 is "rest", the fourth file added. Its new sum no longer agrees with the one in
    // `older`.
    cdn.manifest.EditMap()["resources"].EditList()[3].Set("md5", "ff");
    cdn.Install();
    versions->InitCoreUpdateResourceFiles();
    versions->InitAfterUpdateResourcesFiles();
    versions->UpdateFileRecordInSd(older);
    EXPECT_TRUE(versions->IsMissingBundleFile("rest"));
}

TEST(VersionMgr, WithdrawsOnlyWhatIsDamaged) {
    StartUpdateServices("http://cdn");
    auto& versions = GlobalContext::verMgr;
    Cdn cdn;
    cdn.Add("role", "text", FileType::CREATEPLAYER);
    cdn.Install();
    WriteFile(VersionMgr::GetSdFilePath("role"), "text");
    versions->UpdateFileRecordInSd(Find("role"));
    // The file on the device still agrees with its md5, so the request to delete its record has no
    // effect.
    versions->DeleteFileRecordInSd(Find("role"));
    EXPECT_TRUE(versions->IsFileInSd("role", Find("role")->md5()));
    WriteFile(VersionMgr::GetSdFilePath("role"), "damaged");
    versions->DeleteFileRecordInSd(Find("role"));
    EXPECT_FALSE(versions->IsFileInSd("role", Find("role")->md5()));
    // Opens the records anew from the disk, to see that the entry is gone there and not just in
    // memory.
    EXPECT_FALSE(FileRecords(VersionMgr::GetSdFilePath("Vx.db")).Has("role", Find("role")->md5()));
    // A withdrawn file is missing again, so it returns to the set of all files and to the set of
    // its kind.
    EXPECT_TRUE(versions->mAfterAllUpdateDic.Has("role") && versions->mAfterCreatePlayerUpdateDic.Has("role"));
}

TEST(VersionMgr, TakesInTheListOfUpdatedFiles) {
    StartUpdateServices("http://cdn");
    auto& versions = GlobalContext::verMgr;
    Cdn cdn;
    cdn.Add("listed", "text");
    cdn.Install();
    for (auto* name : {"listed", "dropped"}) WriteFile(VersionMgr::GetSdFilePath(name), name);
    std::string outside = JoinPath(App::persistentPath, "outside");
    WriteFile(outside, "");
    WriteFile(VersionMgr::GetSdFilePath("changed"), "");
    versions->fileRecords()->Set("changed", "06");    // after the list was written
    // "changed" already has the record 06, and the 05 in the list must not replace it.
    WriteFile(GlobalContext::appMgr->fileUpdatePath,
              "listed,01\ndropped,02\n1_2_patch.7z,03\n../outside,04\nchanged,05\n");
    versions->GenarateFileUpdatedDict(false);
    EXPECT_TRUE(versions->IsFileInSd("dropped", "02"));
    EXPECT_TRUE(versions->IsFileInSd("changed", "06") && !versions->IsFileInSd("changed", "05"));
    // With true, files that the manifest does not know are removed as well. The name decides, not
    // the sum: "listed" stays with 01, a patch stays too, and "../outside" is not touched because
    // it lies outside the folder.
    versions->GenarateFileUpdatedDict(true);
    EXPECT_TRUE(versions->IsFileInSd("listed", "01") && versions->IsFileInSd("1_2_patch.7z", "03"));
    EXPECT_TRUE(FileExists(VersionMgr::GetSdFilePath("listed")) && FileExists(outside));
    EXPECT_FALSE(FileExists(VersionMgr::GetSdFilePath("dropped")) || versions->IsFileInSd("dropped", "02"));
}
