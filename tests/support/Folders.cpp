#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "base/File.h"
#include "engine/system/App.h"

using namespace Orvane;

namespace {
// In memory if 1 GB is free there, since syncing a file takes up to a second on a busy disk.
std::string TemporaryFolder() {
    std::error_code error;
    const std::string memory = "/dev/shm";
    auto space = std::filesystem::space(memory, error);
    return !error && space.available > 1u << 30 ? memory : testing::TempDir();
}

// Gives each test process its own folders, and a network connection whatever the machine has.
struct Folders : testing::Environment {
    std::string root = JoinPath(TemporaryFolder(), "orvane-" + std::to_string(getpid()));
    void SetUp() override {
        RemoveFolder(root);    // of a killed test whose process had the same number
        App::dataPath = root + "/data";
        App::packagePath = root + "/data/package";
        App::persistentPath = root + "/persistent";
        App::temporaryPath = root + "/temporary";
        for (auto& path : {App::packagePath, App::persistentPath, App::temporaryPath}) MakeFolders(path);
        setenv("TEST_TMPDIR", App::temporaryPath.c_str(), 1);    // what testing::TempDir() returns
        App::findReach = [] { return Reach::LocalNetwork; };
        App::openUrl = [](const std::string&) {};
    }
    void TearDown() override { RemoveFolder(root); }
};
const auto* folders = testing::AddGlobalTestEnvironment(new Folders);
}
