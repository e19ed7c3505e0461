#include "core/CommonHelper.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Frame.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "server/WebServer.h"
#include "support/Archive.h"

using namespace Orvane;
using H = CommonHelper;

namespace {
std::string At(std::string_view name) { return JoinPath(App::temporaryPath, name); }

std::string logged;
void Listen() {
    GlobalConstant::IS_SHOW_LOG = true;
    Log::Subscribe(
        [](std::string text, std::string, LogKind kind) { logged += std::to_string(int(kind)) + text + "\n"; });
}
std::string Logged() { return std::exchange(logged, ""); }
}

TEST(CommonHelper, JoinsAndCutsPaths) {
    EXPECT_EQ(H::PathCombine({"a", "", "b"}), "a/b");
    EXPECT_EQ(H::PathCombine({"a/", "b"}), "a/b");
    EXPECT_EQ(H::PathCombine({"a", "b/"}), "a/b/");
    EXPECT_EQ(H::PathCombine({"a", ""}), "a/");
    EXPECT_EQ(H::CombinePath("a/", "b", "", "c"), "a//b//c");

    struct {
        const char* path;
        bool withExtension;
        const char* name;
    } names[] = {
        {"a/b/", true, ""},          {"a/name.", false, ""},           {"dir\\file.txt", false, "file"},
        {"a.b/file", false, "file"}, {"a/x.tar.gz", true, "x.tar.gz"},
    };
    for (auto& c : names) EXPECT_EQ(H::GetFileName(c.path, c.withExtension), c.name) << c.path;

    App::dataPath = "/game/data";
    EXPECT_EQ(H::AbsolutePathToAssetPath("/game/data/Res\\a.png"), "Assets/Res/a.png");
    EXPECT_EQ(H::AbsolutePathToAssetPath("/other/a.png"), "/other/a.png");
    EXPECT_EQ(H::AssetPathToAbsolutePath("Assets/Res/a.png"), "/game/data/Res/a.png");
    EXPECT_EQ(H::GetLocalFileWWWURL("/a b"), "file:///a%20b");
    EXPECT_EQ(H::GetLocalFileWWWURL("jar://x"), "jar://x");
    EXPECT_TRUE(H::IsImageExtension(".PNG"));
    EXPECT_FALSE(H::IsImageExtension(".jpeg"));
}

TEST(CommonHelper, ReadsFilesAndUrlsAndLogsWhatItCant) {
    WebServer server;
    server.On("/a.txt", {.body = "from the web"});
    WriteFile(At("a.txt"), "\xEF\xBB\xBFtext");
    WriteFile(At("folder/b"), "");
    Listen();

    EXPECT_EQ(H::ReadTxtFile(At("a.txt")), "text");
    EXPECT_EQ(H::ReadTxtFile(server.Url("/a.txt")), "from the web");
    EXPECT_EQ(Logged(), "");
    EXPECT_EQ(H::ReadTxtFile(server.Url("/none")), "");
    EXPECT_EQ(Logged(), "0Can not read file " + server.Url("/none") + ". status 404\n");
    EXPECT_FALSE(H::ReadBinFile("http://a/b"));
    EXPECT_EQ(Logged(), "2The file http://a/b is web url. Can not load!.\n");
    EXPECT_FALSE(H::GetFileMD5(At("none")));
    EXPECT_EQ(Logged(), "2The file " + At("none") + " is not exists.\n");
    H::WriteTxtFile(At("folder"), "x");
    EXPECT_TRUE(Logged().starts_with("0Can not write file " + At("folder") + ". "));

    // The device's copy hides the package's.
    App::platform = Platform::Android;
    WriteFile(H::GetAppABPath(true) + "/list", "package");
    EXPECT_EQ(H::ReadAssetTxtFile("list", true), "package");
    WriteFile(App::persistentPath + "/StreamingAssets/Android/list", "device");
    EXPECT_EQ(H::ReadAssetTxtFile("list", true), "device");
}

TEST(CommonHelper, ReadBytesAnswersOnlyWithTheRealContent) {
    WebServer server;
    server.On("/a", {.body = "web"});
    WriteFile(At("a"), "local");
    Listen();
    std::string heard;
    auto hear = [&](Bytes bytes) { heard += AsText(bytes); };
    for (auto path : {server.Url("/a"), At("a"), server.Url("/none"), At("none")}) {
        auto task = H::ReadBytes(path, hear);
        while (!task.IsDone()) Frame::Run(0.01);
        heard += "|";
    }
    EXPECT_EQ(heard, "web|local|||");
    EXPECT_TRUE(Logged().starts_with("0load error:" + server.Url("/none") + "\n0Can not read file " + At("none")));
}

TEST(CommonHelper, DigestsAreUpperCaseMd5) {
    EXPECT_EQ(H::GetMD5Code(ToBytes("abcdef"), 3), "900150983CD24FB0D6963F7D28E17F72");
    std::string large(3000001, 'x');
    WriteFile(At("large"), large);
    EXPECT_EQ(H::GetFileMD5(At("large")), H::GetMD5Code(ToBytes(large), large.size()));
    EXPECT_THROW(H::GetMD5Code({}, 1), std::out_of_range);
}

TEST(CommonHelper, CopiesAndClearsFolders) {
    for (auto* name : {"from/b.lua", "from/a.lua", "from/sub/deep/c.lua", "from/d.txt", "to/old"})
        WriteFile(At(name), name);
    EXPECT_EQ(H::GetAllFiles(At("from"), ".lua"), (std::vector<std::string>{"/a.lua", "/b.lua", "/sub/deep/c.lua"}));

    Listen();
    H::CopyDir(At("missing"), At("to"), true);
    EXPECT_TRUE(FileExists(At("to/old")));    // nothing came, so nothing went
    H::CopyDir(At("from"), At("to") + "/", true);
    EXPECT_EQ(H::GetAllFiles(At("to"), ""), H::GetAllFiles(At("from"), ""));
    EXPECT_EQ(H::GetAllFileFullPaths(At("to") + "/")[3], At("to/sub/deep/c.lua"));
    EXPECT_EQ(Logged(), "");
    H::CopyDir(At("from"), At("from/sub"));    // into itself, for ever
    H::CopyDir(At("from/sub"), At("from"), true);
    EXPECT_EQ(H::GetAllFiles(At("from"), "").size(), 4u);
    EXPECT_NE(Logged(), "");

    EXPECT_TRUE(H::ClearDirectory(At("to"), false));
    EXPECT_TRUE(FolderExists(At("to")) && H::GetAllFiles(At("to"), "").empty());
    EXPECT_TRUE(H::ClearDirectory(At("new"), false) && !FolderExists(At("new")));
    EXPECT_TRUE(H::ClearDirectory(At("new"), true) && FolderExists(At("new")));
    EXPECT_TRUE(H::DeleteDirectory(At("from"), 0) && FolderExists(At("from")));
    EXPECT_TRUE(H::DeleteDirectory(At("from"), 1) && !FolderExists(At("from")));
    EXPECT_FALSE(H::DeleteDirectory(At("from"), 3));
    EXPECT_TRUE(Logged().starts_with("0DeleteDirectory error: "));
}

TEST(CommonHelper, ExtractsArchivesOnlyIntoTheirFolder) {
    std::string archive = At("a.7z"), folder = At("out/here");
    MakeArchive(archive, {{"a.txt", "new"},
                          {"deep/Ng\xE1\xBB\x8D"
                           "c.txt",
                           std::string(200000, 'x')},
                          {"empty", ""}});
    WriteFile(folder + "/a.txt", "old");
    EXPECT_EQ(H::VxExtract7z(archive, folder), 0);
    EXPECT_EQ(H::VxExtract7ZIP(archive, folder), 1);
    EXPECT_EQ(ReadFile(folder + "/a.txt"), "new");
    EXPECT_EQ(ReadFile(folder + "/deep/Ng\xE1\xBB\x8D"
                                "c.txt"),
              std::string(200000, 'x'));
    EXPECT_TRUE(FileExists(folder + "/empty"));

    std::vector<ArchiveEntry> evil[] = {
        {{"../evil", "x"}},
        {{At("evil"), "x"}},
        {{"deep/../../evil", "x"}},
        {{"link", "", ".."}, {"link/evil", "x"}},
        {{"link", "", At("")}, {"link/evil", "x"}},
    };
    for (auto& entries : evil) {
        MakeArchive(archive, entries);
        EXPECT_NE(H::VxExtract7z(archive, folder), 0) << entries[0].name;
        EXPECT_NE(H::VxExtract7ZIP(archive, folder), 1) << entries[0].name;
    }
    EXPECT_FALSE(FileExists(At("evil")) || FileExists(At("out/evil")));

    std::string whole = *ReadFile(archive);
    WriteFile(archive, whole.substr(0, whole.size() / 2));
    EXPECT_NE(H::VxExtract7z(archive, folder), 0);
    EXPECT_NE(H::VxExtract7z(At("none"), folder), 0);
}

TEST(CommonHelper, PacksBuffersWithTheirSize) {
    Bytes text = ToBytes(std::string(300000, 'a') + "end"), packed = H::CompressBuffer(text), unpacked;
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(std::vector<uint8_t>(packed.begin() + 5, packed.begin() + 13), (Bytes{0xE3, 0x93, 4, 0, 0, 0, 0, 0}));
    EXPECT_EQ(H::DecompressBuffer7z(packed, unpacked), 1);
    EXPECT_EQ(unpacked, text);
    packed.resize(packed.size() / 2);
    EXPECT_NE(H::DecompressBuffer7z(packed, unpacked), 1);
    EXPECT_TRUE(H::DecompressBuffer(ToBytes("no such thing")).empty());
}
