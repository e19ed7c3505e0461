#include "engine/bundles/Packer.h"

#include <fnmatch.h>

#include <algorithm>
#include <cstdio>
#include <stdexcept>

#include "base/File.h"
#include "base/JsonFile.h"
#include "base/Text.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Template.h"
#include "engine/physics/NavBaker.h"
#include "engine/physics/NavMeshData.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    bool IsPicture(std::string_view path) { return path.ends_with(".png") || path.ends_with(".jpg"); }

    std::string Read(const std::string& path) {
        auto content = ReadFile(path);
        if (!content) throw std::runtime_error(path + " can't be read.");
        return std::move(*content);
    }

    std::vector<std::string> NeedsOf(const BundleFile::Source& source) {
        AssetSource asset{source.path, source.part, source.options, source.content, {}};
        try {
            ReadAsset(asset);
        } catch (const std::exception& error) { throw std::runtime_error(source.path + ": " + error.what()); }
        return std::move(asset.needs);
    }
}

namespace {
    void TryToBuild(const SceneSource& scene) {
        SceneObject* root = SceneObject::Create("", &SceneObject::Shelf().transform);
        try {
            scene.Build(root->transform);
        } catch (const std::exception& error) { Log::Error("The scene " + scene.name + " can't be built: " + error.what()); }
        DestroyNow(root);
    }
}

void Packer::WriteBundles() {
    std::vector<std::string> paths;
    for (auto& file : ListFiles(mFolder, true)) paths.push_back(file.substr(JoinPath(mFolder, "").size()));
    std::erase_if(paths, [&](auto& path) {    // options of a picture
        return path.ends_with(".json") && IsPicture(path.substr(0, path.size() - 5)) &&
               FileExists(JoinPath(mFolder, path.substr(0, path.size() - 5)));
    });
    Value plan = ReadJsonFile(JoinPath(mFolder, "pack.json"));
    BakeMissing(paths);
    for (auto& [name, patterns] : plan["bundles"].map()) {
        std::vector<BundleFile::Source> sources;
        bool isOneEach = Contains(name, "*");
        for (auto& pattern : patterns.list()) {
            size_t before = paths.size();
            std::erase_if(paths, [&](auto& path) {
                if (fnmatch(pattern.text().c_str(), path.c_str(), 0) != 0) return false;
                Add(path, sources);
                finish(sources.back());
                if (isOneEach) {
                    std::string_view place = path;
                    if (place.starts_with("Assets/")) place.remove_prefix(7);
                    WriteBundle(Replace(name, "*", ToLower(Replace(place, "/", "_"))), sources);
                    sources.clear();
                }
                return true;
            });
            if (paths.size() == before)
                throw std::runtime_error("pack.json: no file is left for " + pattern.text() + " of " + name);
        }
        if (!isOneEach) WriteBundle(name, sources);
    }
}

std::string Packer::ReadSource(const std::string& path) const {
    auto baked = mBaked.find(path);
    return baked == mBaked.end() ? Read(JoinPath(mFolder, path)) : baked->second;
}

void Packer::BakeMissing(std::vector<std::string>& paths) {
    NavScenery standIn;    // so that the scene finds one
    standIn.ground = {{{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, {0, 1, 2}};
    for (size_t i = 0, count = paths.size(); i < count; ++i) {
        if (!paths[i].ends_with(".scene")) continue;
        for (auto& need : NeedsOf({{paths[i], {}, {}}, Read(JoinPath(mFolder, paths[i]))})) {
            if (!need.ends_with(".nav") || std::ranges::find(paths, need) != paths.end()) continue;
            std::string& baked = mBaked[need] = NavContent::Bake(standIn);
            ShowScene(paths[i], [&](const SceneObject& root) {
                try {
                    baked = NavContent::Bake(SceneryOf(root));
                } catch (const std::exception& error) {
                    throw std::runtime_error(need + " can't be baked from " + paths[i] + ": " + error.what());
                }
            });
            printf("%s: baked, %zu KB\n", need.c_str(), (baked.size() + 1023) / 1024);
            paths.push_back(need);
        }
    }
}

void Packer::ShowScene(const std::string& path, const std::function<void(const SceneObject& root)>& look) const {
    std::vector<BundleFile::Source> sources;
    std::vector<std::string> wanted{path};
    for (size_t i = 0; i < wanted.size(); ++i) {
        Add(wanted[i], sources);
        // As the file itself names them: preparing may move what it needs to other paths.
        for (std::string need : NeedsOf({{wanted[i], {}, {}}, ReadSource(wanted[i])})) {
            need = need.substr(0, need.find('#'));
            bool isThere = mBaked.contains(need) || FileExists(JoinPath(mFolder, need));
            if (isThere && std::ranges::find(wanted, need) == wanted.end()) wanted.push_back(need);
        }
    }
    std::string file = JoinPath(mOutput, "scene.bundle");
    if (!WriteFile(file, BundleFile::Write(sources))) throw std::runtime_error(file + " can't be written.");
    Bundle* bundle = Bundle::LoadFile(file);
    RemoveFile(file);
    auto source = bundle ? bundle->Load<SceneSource>(path) : Asset<SceneSource>();
    if (!source) throw std::runtime_error(path + " can't be loaded.");
    struct Shown {
        Bundle* bundle;
        SceneObject* root = SceneObject::Create("", &SceneObject::Shelf().transform);
        ~Shown() {
            DestroyNow(root);
            bundle->Unload(true);
        }
    } shown{bundle};
    source->Build(shown.root->transform);
    look(*shown.root);
}

void Packer::WriteBundle(const std::string& name, const std::vector<BundleFile::Source>& sources) {
    if (std::ranges::count(mPacked, name, &Packed::name))
        throw std::runtime_error(name + " would be written twice; rename " + (sources.empty() ? name : sources[0].path));
    Packed packed{name, {}, {}};
    for (auto& source : sources) {
        auto needs = NeedsOf(source);
        if (packed.paths.empty() || packed.paths.back() != source.path)
            packed.paths.push_back(source.path);    // sprites share it
        packed.needs.insert(packed.needs.end(), needs.begin(), needs.end());
    }
    std::string content = BundleFile::Write(sources), target = JoinPath(mOutput, name);
    if (!WriteFile(target, content)) throw std::runtime_error(target + " can't be written.");
    mPacked.push_back(std::move(packed));
    printf("%s: %zu assets, %zu KB\n", name.c_str(), sources.size(), (content.size() + 1023) / 1024);
}

void Packer::Add(const std::string& path, std::vector<BundleFile::Source>& sources) const {
    std::string file = JoinPath(mFolder, path), stem = FileNameOf(path);
    BundleFile::Source source{{path, {}, {}}, ReadSource(path)};
    if (IsPicture(path)) {
        if (FileExists(file + ".json")) source.options = ReadJsonFile(file + ".json");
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
    for (Bundle* bundle : bundles)
        for (auto& asset : bundle->LoadAll())
            if (auto scene = asset.As<SceneSource>()) TryToBuild(*scene);
    for (Bundle* bundle : bundles) bundle->Unload(true);
    Log::Unsubscribe(listener);
    return faults == 0;
}

}
