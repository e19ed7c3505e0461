#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/bundles/BundleFile.h"

namespace Orvane {

class SceneObject;

// Turns a folder of readable sources into what the client loads. Its pack.json says which files go into which bundle;
// a file belongs to the first that names it:
//     {"bundles": {"builtin.bundle": ["Assets/Resources/*", "Assets/Scene/loading.scene"],
//                  "rest/*.bundle": ["Assets/*"]}}
// A "*" in the name makes a bundle for each file, named after it: "rest/res_ui_ok.png.bundle".
// Beside a picture may lie its options, as in "icons.png.json":
//     {"filter": "Point", "wrap": "Clamp", "mipmaps": true, "sprites": {"sword": {"rect": [0, 0, 32, 32]}}}
// Without "sprites" it is one sprite of its own name; its "pivot", "border" and "pixelsPerUnit" may stand there too.
// A .nav file that a scene names and that isn't among the sources is baked from that scene, see NavBaker.h.
class Packer {
public:
    Packer(std::string folder, std::string output) : mFolder(std::move(folder)), mOutput(std::move(output)) {}

    struct Packed {
        std::string name;                         // of the bundle, below the output folder
        std::vector<std::string> paths, needs;    // its assets, and the assets that they need
    };
    const std::vector<Packed>& packed() const { return mPacked; }
    // Functions that may change every file: `prepare` is called before anything is made of it, `finish` when it goes
    // into its bundle. Navigation is baked in between.
    using Change = std::function<void(BundleFile::Source& source)>;
    Change prepare = [](auto&) {}, finish = prepare;

    // Writes the bundles, and prints a line about each. Throws what is wrong with a source that can't be read.
    void WriteBundles();
    // Writes one more bundle, with files that were made elsewhere.
    void WriteBundle(const std::string& name, const std::vector<BundleFile::Source>& sources);
    // Builds a scene of the sources as the client would, but inactive, and calls `look` with the object above its
    // roots.
    void ShowScene(const std::string& path, const std::function<void(const SceneObject& root)>& look) const;
    // Loads all bundles as the client would, and builds the scenes. False when that, or writing the bundles, has logged
    // a warning or an error.
    bool CheckBundles();

private:
    void BakeMissing(std::vector<std::string>& paths);
    void CheckBundleName(const std::string& name, const std::string& path) const;
    std::string ReadSource(const std::string& path) const;
    void Add(const std::string& path, std::vector<BundleFile::Source>& sources) const;
    std::string mFolder, mOutput;
    std::vector<Packed> mPacked;
    std::set<std::string> mPaths;                 // of all assets, in lower case
    std::set<std::string> mFaults;                // warnings and errors that were logged
    std::map<std::string, std::string> mBaked;    // content of the .nav files, by path
};

}
