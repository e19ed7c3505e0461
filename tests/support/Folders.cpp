#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "base/File.h"
#include "engine/App.h"

using namespace Orvane;

namespace {
// In memory if there is room: a busy disk takes up to a second to sync a file.
std::string TemporaryFolder() {
    std::error_code error;
    const std::string memory = "/dev/shm";
    auto space = std::filesystem::space(memory, error);
    return !error && space.available > 1u << 30 ? memory : testing::TempDir();
}

// Each test has folders of its own, and a network whatever the machine has.
struct Folders : testing::Environment {
    std::string root = JoinPath(TemporaryFolder(), "orvane-" + std::to_string(getpid()));
    void SetUp() override {
        App::dataPath = root + "/data";
        App::packagePath = root + "/data/package";
        App::persistentPath = root + "/persistent";
        App::temporaryPath = root + "/temporary";
        for (auto& path : {App::packagePath, App::persistentPath, App::temporaryPath}) MakeFolders(path);
        App::findReach = [] { return Reach::LocalNetwork; };
        App::openUrl = [](const std::string&) {};
    }
    void TearDown() override { RemoveFolder(root); }
};
const auto* folders = testing::AddGlobalTestEnvironment(new Folders);
}
