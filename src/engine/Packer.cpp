#include "engine/Packer.h"

#include <fnmatch.h>

#include <algorithm>
#include <cstdio>
#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/Bundle.h"
#include "engine/Log.h"

namespace Orvane {

namespace {
    bool IsPicture(std::string_view path) { return path.ends_with(".png") || path.ends_with(".jpg"); }

    std::string Read(const std::string& path) {
        auto content = ReadFile(path);
        if (!content) throw std::runtime_error(path + " can't be read.");
        return std::move(*content);
    }

    Value ReadJson(const std::string& path) {
        try {
            return Json::Parse(Read(path));
        } catch (const std::exception& error) { throw std::runtime_error(path + ": " + error.what()); }
    }
}

void Packer::WriteBundles() {
    std::vector<std::string> paths;
    for (auto& file : ListFiles(mFolder, true)) paths.push_back(file.substr(JoinPath(mFolder, "").size()));
    std::erase_if(paths, [&](auto& path) {    // options of a picture
        return path.ends_with(".json") && IsPicture(path.substr(0, path.size() - 5)) &&
               FileExists(JoinPath(mFolder, path.substr(0, path.size() - 5)));
    });
    Value plan = ReadJson(JoinPath(mFolder, "pack.json"));
    for (auto& [name, patterns] : plan["bundles"].map()) {
        std::vector<BundleFile::Source> sources;
        bool isOneEach = Contains(name, "*");
        for (auto& pattern : patterns.list()) {
            size_t before = paths.size();
            std::erase_if(paths, [&](auto& path) {
                if (fnmatch(pattern.text().c_str(), path.c_str(), 0) != 0) return false;
                Add(path, sources);
                if (isOneEach) {
                    std::string_view place = path;
                    if (place.starts_with("Assets/")) place.remove_prefix(7);
                    Write(Replace(name, "*", ToLower(Replace(place, "/", "_"))), sources);
                    sources.clear();
                }
                return true;
            });
            if (paths.size() == before)
                throw std::runtime_error("pack.json: no file is left for " + pattern.text() + " of " + name);
        }
        if (!isOneEach) Write(name, sources);
    }
}

void Packer::Write(const std::string& name, const std::vector<BundleFile::Source>& sources) {
    Packed packed{name, {}, {}};
    for (auto& source : sources) {
        AssetSource asset{source.path, source.part, source.options, source.content, {}};
        try {
            ReadAsset(asset);
        } catch (const std::exception& error) { throw std::runtime_error(source.path + ": " + error.what()); }
        if (packed.paths.empty() || packed.paths.back() != source.path)
            packed.paths.push_back(source.path);    // sprites share it
        packed.needs.insert(packed.needs.end(), asset.needs.begin(), asset.needs.end());
    }
    std::string content = BundleFile::Write(sources), target = JoinPath(mOutput, name);
    if (!WriteFile(target, content)) throw std::runtime_error(target + " can't be written.");
    mPacked.push_back(std::move(packed));
    printf("%s: %zu assets, %zu KB\n", name.c_str(), sources.size(), (content.size() + 1023) / 1024);
}

void Packer::Add(const std::string& path, std::vector<BundleFile::Source>& sources) const {
    std::string file = JoinPath(mFolder, path), stem = FileNameOf(path);
    BundleFile::Source source{{path, {}, {}}, Read(file)};
    if (IsPicture(path)) {
        if (FileExists(file + ".json")) source.options = ReadJson(file + ".json");
        ValueMap sprites = source.options["sprites"].map();
        if (sprites.empty()) sprites.Set(stem.substr(0, stem.rfind('.')), source.options);
        for (auto& [name, options] : sprites) sources.push_back({{path, name, options}, {}});
    }
    prepare(source);
    sources.push_back(std::move(source));
}

bool Packer::CheckBundles() const {
    int faults = 0;
    Log::Listener listener([&](std::string, std::string, LogKind kind) { faults += kind != LogKind::Info; });
    Log::Subscribe(listener);
    std::vector<Bundle*> bundles;
    for (auto& packed : mPacked)
        if (Bundle* bundle = Bundle::LoadFile(JoinPath(mOutput, packed.name))) bundles.push_back(bundle);
    for (Bundle* bundle : bundles) bundle->LoadAll();
    for (Bundle* bundle : bundles) bundle->Unload(true);
    Log::Unsubscribe(listener);
    return faults == 0;
}

}
