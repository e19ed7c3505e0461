#include "engine/bundles/Packer.h"

#include <fnmatch.h>

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <utility>

#include "base/File.h"
#include "base/JsonFile.h"
#include "base/Text.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Graphics.h"
#include "engine/physics/NavBaker.h"
#include "engine/physics/NavMeshData.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    bool IsPicture(std::string_view path) { return path.ends_with(".png") || path.ends_with(".jpg"); }

    std::string Read(const std::string& path) {
        auto content = ReadFile(path);
        if (!content) throw std::runtime_error(path + " can't be read.");
        // Some editors put a byte order mark before texts. Those who read JSON pass over it.
        bool isMarked = content->starts_with("\xEF\xBB\xBF") && (path.ends_with(".txt") || path.ends_with(".shader"));
        return isMarked ? content->substr(3) : std::move(*content);
    }

    // Warns of names that stand twice in one pair of braces. `json` has been read without an error.
    void WarnOfRepeats(const std::string& path, std::string_view json) {
        std::vector<std::set<std::string_view>> open;
        for (size_t i = 0; i < json.size(); ++i) {
            if (json[i] == '{') open.emplace_back();
            else if (json[i] == '}') open.pop_back();
            else if (json[i] == '"') {
                const size_t begin = i + 1;
                while (json[++i] != '"') i += json[i] == '\\';
                const std::string_view text = json.substr(begin, i - begin);
                const size_t next = json.find_first_not_of(" \t\r\n", i + 1);
                if (next == json.npos || json[next] != ':' || open.back().insert(text).second) continue;
                Log::Warning(path + " line " + std::to_string(1 + std::ranges::count(json.substr(0, i), '\n')) +
                             ": \"" + std::string(text) +
                             "\" stands there for the second time; only the last one counts");
            }
        }
    }

    std::vector<std::string> NeedsOf(const BundleFile::Source& source) {
        AssetSource asset{source.path, source.part, source.options, source.content, {}};
        constexpr std::string_view JSON[] = {".prefab", ".scene", ".mat",   ".mesh",
                                             ".anim",   ".sound", ".asset", ".shadervariants"};
        try {
            ReadAsset(asset);
        } catch (const std::exception& error) { throw std::runtime_error(source.path + ": " + error.what()); }
        if (std::ranges::any_of(JSON, [&](auto extension) { return source.path.ends_with(extension); }))
            WarnOfRepeats(source.path, source.content);
        return std::move(asset.needs);
    }

    // Shows and remembers the faults that are logged meanwhile: each once, though scenes are built several times.
    struct Watch {
        std::set<std::string>& faults;
        bool isOnConsole = std::exchange(Log::isOnConsole, false);
        Log::Listener listener{[this](std::string text, std::string, LogKind kind) {
            if (kind != LogKind::Info && faults.insert(text).second && isOnConsole)
                fprintf(stderr, "%s\n", text.c_str());
        }};
        explicit Watch(std::set<std::string>& faults) : faults(faults) { Log::Subscribe(listener); }
        ~Watch() {
            Log::Unsubscribe(listener);
            Log::isOnConsole = isOnConsole;
        }
    };

    // A scene, asleep.
    struct Built {
        SceneObject* root = SceneObject::Create("", &SceneObject::Shelf().transform);
        explicit Built(const SceneSource& source) {
            try {
                source.Build(root->transform);
            } catch (const std::exception& error) {
                DestroyNow(root);
                throw std::runtime_error(source.file() + ": " + error.what());
            }
        }
        ~Built() { DestroyNow(root); }
    };
}

void Packer::WriteBundles() {
    Watch watch(mFaults);
    std::vector<std::string> paths;
    for (auto& file : ListFiles(mFolder, true)) paths.push_back(file.substr(JoinPath(mFolder, "").size()));
    std::erase_if(paths, [&](auto& path) {    // options of a picture
        const std::string picture = path.ends_with(".json") ? path.substr(0, path.size() - 5) : "";
        if (!IsPicture(picture)) return false;
        if (!FileExists(JoinPath(mFolder, picture)))
            throw std::runtime_error(path + " says how to read " + picture + ", which isn't there.");
        return true;
    });
    Value plan = ReadJsonFile(JoinPath(mFolder, "pack.json"));
    BakeMissing(paths);
    for (auto& [name, patterns] : plan["bundles"].map()) {
        std::vector<BundleFile::Source> sources;
        bool isOneEach = Contains(name, "*");
        if (!patterns.IsList()) throw std::runtime_error("pack.json: " + name + " needs a list of files");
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
    NavScenery standIn;    // a mesh in place of the missing one, so that the scene can be built
    standIn.ground = {{{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, {0, 1, 2}};
    std::map<std::string, std::string> scenes;    // the scene that each mesh was baked from, by the path of the mesh
    for (size_t i = 0, count = paths.size(); i < count; ++i) {
        const std::string scene = paths[i];
        if (!scene.ends_with(".scene")) continue;
        for (auto& need : NeedsOf({{scene, {}, {}}, Read(JoinPath(mFolder, scene))})) {
            const bool isShared = scenes.contains(need);
            if (!need.ends_with(".nav") || (!isShared && std::ranges::find(paths, need) != paths.end())) continue;
            if (!isShared) mBaked[need] = NavContent::Bake(standIn);
            std::string baked;
            ShowScene(scene, [&](const SceneObject& root) {
                try {
                    baked = NavContent::Bake(SceneryOf(root));
                } catch (const std::exception& error) {
                    throw std::runtime_error(need + " can't be baked from " + scene + ": " + error.what());
                }
            });
            if (isShared && baked != mBaked[need])
                throw std::runtime_error(need + " would be baked from " + scenes[need] + " and " + scene +
                                         ", whose ground differs: let one of them name another file.");
            if (isShared) continue;
            printf("%s: baked, %zu KB\n", need.c_str(), (baked.size() + 1023) / 1024);
            mBaked[need] = std::move(baked);
            scenes[need] = scene;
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
    struct Unload {
        Bundle* bundle;
        ~Unload() { bundle->Unload(true); }
    } atEnd{bundle};
    look(*Built(*source).root);
}

void Packer::WriteBundle(const std::string& name, const std::vector<BundleFile::Source>& sources) {
    CheckBundleName(name, sources.empty() ? "It" : sources[0].path);
    Packed packed{name, {}, {}};
    for (auto& source : sources) {
        auto needs = NeedsOf(source);
        // Building a template names its file for everything else that is missing.
        for (auto& need : needs)
            if (need.ends_with(".anim") && !FileExists(JoinPath(mFolder, need)))
                Log::Warning(source.path + " names " + need + ", which isn't there");
        if (packed.paths.empty() || packed.paths.back() != source.path) {    // the sprites of a picture share its path
            packed.paths.push_back(source.path);
            if (!mPaths.insert(ToLower(source.path)).second)
                throw std::runtime_error(source.path +
                                         " is there twice, with other capital letters: rename one of them.");
        }
        packed.needs.insert(packed.needs.end(), needs.begin(), needs.end());
    }
    std::string content = BundleFile::Write(sources), target = JoinPath(mOutput, name);
    if (!WriteFile(target, content)) throw std::runtime_error(target + " can't be written.");
    mPacked.push_back(std::move(packed));
    printf("%s: %zu assets, %zu KB\n", name.c_str(), sources.size(), (content.size() + 1023) / 1024);
}

// Throws when the name can't be that of a file to download, or is taken.
void Packer::CheckBundleName(const std::string& name, const std::string& path) const {
    // For servers a URL ends at the first two, and the third begins a code; a comma ends the name in the list of files.
    if (size_t bad = name.find_first_of("#?%,"); bad != name.npos)
        throw std::runtime_error(path + " would become " + name + ", which can't be downloaded: rename it without \"" +
                                 name[bad] + "\".");
    auto other = std::ranges::find(mPacked, name, &Packed::name);
    if (other != mPacked.end())
        throw std::runtime_error((other->paths.empty() ? "Another bundle" : other->paths[0]) + " and " + path +
                                 " would both become " + name + ": rename one of them.");
}

void Packer::Add(const std::string& path, std::vector<BundleFile::Source>& sources) const {
    std::string file = JoinPath(mFolder, path), stem = FileNameOf(path);
    BundleFile::Source source{{path, {}, {}}, ReadSource(path)};
    if (IsPicture(path)) {
        if (FileExists(file + ".json")) {
            source.options = ReadJsonFile(file + ".json");
            WarnOfRepeats(path + ".json", Read(file + ".json"));
        }
        ValueMap sprites = source.options["sprites"].map();
        if (sprites.empty()) sprites.Set(stem.substr(0, stem.rfind('.')), source.options);
        for (auto& [name, options] : sprites) sources.push_back({{path, name, options}, {}});
    }
    prepare(source);
    sources.push_back(std::move(source));
}

bool Packer::CheckBundles() {
    Watch watch(mFaults);
    std::vector<Bundle*> bundles;
    for (auto& packed : mPacked)
        if (Bundle* bundle = Bundle::LoadFile(JoinPath(mOutput, packed.name))) bundles.push_back(bundle);
    for (Bundle* bundle : bundles)
        for (auto& asset : bundle->LoadAll())
            if (auto scene = asset.As<SceneSource>())
                Guard([&] {
                    scene->ReadLightmaps();
                    Built built(*scene);
                });
    for (Bundle* bundle : bundles) bundle->Unload(true);
    return mFaults.empty();
}

}
