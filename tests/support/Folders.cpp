#include <gtest/gtest.h>
#include <unistd.h>

#include "base/File.h"
#include "engine/App.h"

using namespace Orvane;

namespace {
// Each test has folders of its own, and a network whatever the machine has.
struct Folders : testing::Environment {
    std::string root = JoinPath(testing::TempDir(), "orvane-" + std::to_string(getpid()));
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
