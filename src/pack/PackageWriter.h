#pragma once
#include <map>
#include <string>

#include "engine/bundles/Packer.h"

namespace Orvane {

// Makes the whole package of a game. Its pack.json also says what the package is:
//     "package": {"folder": "Windows", "bare": ["Android"], "date": "2024-05-01", "appVersion": 1, "resVersion": 1}
// The bundles in that folder are the game's. Beside them come the manifest, the list of the files, and "publish.txt"
// with the versions. The platforms of "bare" get no bundles with the package: they download all of them. JSON files
// below a folder "Config" become tables. "Assets/Res/UI/Hud/assets_all.bytes" is filled with what the HUD needs to know
// of the pictures beside it. With "isNewSceneChunk" in the table "config", the scenery of scenes goes into chunk files,
// see SceneryTaker.h.
class PackageWriter {
public:
    PackageWriter(std::string folder, std::string output);
    bool Write();    // false when a bundle can't be loaded; the log says why. Throws as the packer does

private:
    void TakeScenery(BundleFile::Source& scene);
    bool StaysLoaded(const std::string& scene) const;
    Value MakeManifest();
    Value RecordOf(const Packer::Packed& bundle, int32_t id) const;

    std::string mFolder, mOutput;
    std::string mPlace;      // of the game's bundles, below the output folder; ends with "/"
    int32_t mVersion = 0;    // of the resources
    Packer mPacker;
    std::vector<BundleFile::Source> mChunkFiles;
    std::map<std::string, int32_t> mBundleOfAsset;    // the id, by the asset's path in lower case
};

}
