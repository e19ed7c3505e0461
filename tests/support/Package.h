#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Value.h"
#include "engine/Frame.h"

namespace Orvane {

// Bundles of real assets that came with the package, and the manifest that lists them. The services that load them run,
// on stopped clocks: a load ends one frame after it began.
class Package {
public:
    using Assets = std::vector<std::pair<std::string, std::string>>;    // path and source: {"Assets/Res/a.txt", "text"}
    Value manifest = Value::Map();

    Package();
    // Its first asset is its address, unless it has another. Returns its id, for those that depend on it.
    int Add(const std::string& name, const Assets& assets, const std::vector<int>& depends = {},
            const std::string& address = {});
    int AddText(const std::string& name, const std::vector<int>& depends = {}) {    // with its name in "name.txt"
        return Add(name, {{"Assets/Res/" + name + ".txt", name}}, depends);
    }
    // A bundle with a role of its own: ("config", AssetBundleDataReader::configName, ...)
    int AddAs(const std::string& role, std::string_view name, const Assets& assets);
    void Install() const;    // its manifest is the one in use

private:
    Value Record(const std::string& name, const Assets& assets);
    int mLastId = 0;
};

template <class T> T Wait(Task<T> task) {    // runs frames until it ends
    while (!task.IsDone()) Frame::Run(0.01);
    return task.await_resume();
}

}
