#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Value.h"
#include "engine/objects/Frame.h"

namespace Orvane {

// Makes bundles in the package's folder, with the manifest that lists them, and starts the services that load them. The
// clocks stand still between frames, so a load ends one frame after it began.
class Package {
public:
    using Assets = std::vector<std::pair<std::string, std::string>>;    // path and source: {"Assets/Res/a.txt", "text"}
    Value manifest = Value::Map();

    Package();
    // Adds a bundle. Its address is the path of its first asset if none is given. Returns its id, for `depends` of
    // others.
    int Add(const std::string& name, const Assets& assets, const std::vector<int>& depends = {},
            const std::string& address = {});
    // With one text, "Assets/Res/NAME.txt".
    int AddText(const std::string& name, const std::vector<int>& depends = {}) {
        return Add(name, {{"Assets/Res/" + name + ".txt", name}}, depends);
    }
    // Adds a bundle that the manifest names by its role: ("config", AssetBundleDataReader::configName, ...)
    int AddAs(const std::string& role, std::string_view name, const Assets& assets);
    void Install() const;    // makes the client use this manifest

private:
    Value Record(const std::string& name, const Assets& assets);
    int mLastId = 0;
};

template <class T> T Wait(Task<T> task) {    // runs frames until the task ends; returns its result
    while (!task.IsDone()) Frame::Run(0.01);
    return task.await_resume();
}

}
