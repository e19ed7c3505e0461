#include "engine/bundles/Bundle.h"

#include <algorithm>
#include <set>

#include "base/File.h"
#include "base/Make.h"
#include "base/Text.h"
#include "engine/bundles/BundleDamage.h"
#include "engine/bundles/BundleFile.h"
#include "engine/drawing/Shader.h"
#include "engine/system/Background.h"
#include "engine/system/Log.h"
#include "engine/system/Waits.h"

namespace Orvane {

namespace {
    std::vector<Bundle*>& all = *new std::vector<Bundle*>;
    auto& owners = *new std::unordered_multimap<size_t, Bundle*>;    // by the hash of every name in their index

    // The items that could not be loaded during the current call of Load. Several assets may need the same one; it
    // isn't tried again, nor logged twice.
    struct Failures {
        static inline auto& items = *new std::vector<std::pair<const Bundle*, size_t>>;
        static inline int depth = 0;
        static bool Has(const Bundle* bundle, size_t item) {
            return std::ranges::count(items, std::pair(bundle, item));
        }
        Failures() { ++depth; }
        ~Failures() {
            if (--depth == 0) items.clear();
        }
    };

    struct ReadResult {
        AssetMaker make;
        std::vector<std::string> needs;
    };

    // On any thread. Never throws: an error is thrown by the returned `make`.
    ReadResult ReadEntry(const BundleFile& file, const BundleFile::Entry& entry) {
        try {
            AssetSource source{entry.path, entry.part, entry.options, file.Read(entry), {}};
            AssetMaker make = ReadAsset(source);
            return {std::move(make), std::move(source.needs)};
        } catch (...) {
            return {
                [error = std::current_exception()]() -> std::shared_ptr<Resource> { std::rethrow_exception(error); },
                {}};
        }
    }

    std::shared_ptr<const BundleFile> OpenFile(const std::string& path) {
        try {
            return BundleFile::Open(path);
        } catch (const std::exception& error) {
            Log::Error("The bundle " + path + " can't be loaded: " + error.what());
        }
        return nullptr;
    }
}

Bundle::Bundle(std::string path, std::shared_ptr<const BundleFile> file)
    : mPath(std::move(path)), mFile(std::move(file)), mItems(mFile->entries().size()) {
    for (size_t i = 0; i < mItems.size(); ++i) {
        const std::string& name = mFile->entries()[i].path;
        if (!mNames.empty() && mNames.back() == name) continue;
        mNames.push_back(name);
        mIndex[ToLower(name)] = i;
        mIndex.emplace(WithoutExtension(ToLower(name)), i);
    }
    for (auto& [name, item] : mIndex) owners.emplace(std::hash<std::string>()(name), this);
    all.push_back(this);
}

Bundle* Bundle::LoadFile(const std::string& path) {
    auto file = OpenFile(path);
    return file ? new Bundle(path, std::move(file)) : nullptr;
}

Task<Ref<Bundle>> Bundle::LoadFileAsync(std::string path) {
    auto file = co_await Background([path] { return OpenFile(path); });
    co_return Ref<Bundle>(file ? new Bundle(path, std::move(file)) : nullptr);
}

void Bundle::Unload(bool destroyLoaded) {
    std::erase(all, this);
    for (auto& [name, item] : mIndex) {
        auto [at, end] = owners.equal_range(std::hash<std::string>()(name));
        at = std::find_if(at, end, [this](auto& owner) { return owner.second == this; });
        if (at != end) owners.erase(at);
    }
    Graveyard::Bury(this);
    if (destroyLoaded)
        for (Item& item : mItems) Destroy(item.loaded);
}

Bundle* Bundle::WithAsset(std::string_view name) {
    auto find = [&](std::string_view path) -> Bundle* {
        auto [at, end] = owners.equal_range(std::hash<std::string>()(ToLower(path)));
        for (; at != end; ++at)
            if (auto [first, last] = at->second->Range(name); first != last) return at->second;
        return nullptr;
    };
    Bundle* found = find(name);
    size_t hash = name.rfind('#');
    return found || hash == name.npos ? found : find(name.substr(0, hash));
}

std::pair<size_t, size_t> Bundle::Range(std::string_view name) const {
    auto& entries = mFile->entries();
    auto find = [&](std::string_view path) -> std::pair<size_t, size_t> {
        auto found = mIndex.find(ToLower(path));
        if (found == mIndex.end()) return {};
        size_t end = found->second;
        while (end < entries.size() && entries[end].path == entries[found->second].path) ++end;
        return {found->second, end};
    };
    auto whole = find(name);
    size_t hash = name.rfind('#');
    if (whole.first != whole.second || hash == name.npos) return whole;
    auto [begin, end] = find(name.substr(0, hash));
    for (; begin < end; ++begin)
        if (entries[begin].part == name.substr(hash + 1)) return {begin, begin + 1};
    return {};
}

Asset<Resource> Bundle::Load(std::string_view name, Kind kind) {
    Failures failures;
    auto [begin, end] = Range(name);
    for (size_t i = end; i-- > begin;) {    // the asset itself comes last, its parts before it
        if (auto loaded = LoadItem(i); loaded && kind(*loaded)) return loaded;
        if (Failures::Has(this, i)) break;    // then its parts can't be loaded either
    }
    return {};
}

Asset<Resource> Bundle::LoadItem(size_t index) {
    Item& item = mItems[index];
    if (item.loaded) return item.loaded;
    auto& entry = mFile->entries()[index];
    if (item.isLoading) {
        Log::Error(entry.path + " in " + mPath + " needs itself.");
        return {};
    }
    if (Failures::Has(this, index)) return {};
    item.isLoading = true;
    try {
        AssetMaker make = item.isRead ? std::move(item.make) : ReadEntry(*mFile, entry).make;
        item.isRead = false;
        item.needs = {};
        std::shared_ptr<Resource> made = make();
        if (made && !Is<Shader>(*made))
            made->name = entry.part.empty() ? FileNameOf(WithoutExtension(entry.path)) : entry.part;
        item.loaded = made;
    } catch (const std::exception& error) {
        Log::Error(entry.path + " in " + mPath + " can't be loaded: " + error.what());
        Failures::items.emplace_back(this, index);
        BundleDamage::onFound(mPath);
    }
    item.isLoading = false;
    return item.loaded;
}

std::vector<Asset<Resource>> Bundle::LoadAll() {
    Failures failures;
    std::vector<Asset<Resource>> loaded;
    for (size_t i = 0; i < mItems.size(); ++i)
        if (auto asset = LoadItem(i)) loaded.push_back(std::move(asset));
    return loaded;
}

Task<Asset<Resource>> Bundle::Later(Ref<Bundle> bundle, std::string name, Kind kind) {
    co_await Read(bundle, name);
    co_return bundle ? bundle->Load(name, kind) : Asset<Resource>();
}

Task<std::vector<Asset<Resource>>> Bundle::AllLater(Ref<Bundle> bundle) {
    std::vector<Found> items;
    for (size_t i = 0; i < bundle->mItems.size(); ++i) items.emplace_back(bundle, i);
    co_await Read(std::move(items));
    co_return bundle ? bundle->LoadAll() : std::vector<Asset<Resource>>();
}

Task<> Bundle::Read(Ref<Bundle> bundle, std::string name) {
    std::vector<Found> items;
    if (bundle)
        for (auto [i, end] = bundle->Range(name); i < end; ++i) items.emplace_back(bundle, i);
    co_await Read(std::move(items));
}

Task<> Bundle::Read(std::vector<Found> items) {
    // Reads each in the background, then the assets that they need, and so on.
    std::set<std::pair<const Bundle*, size_t>> seen;    // each is read once, also if loading it fails meanwhile
    while (!items.empty()) {
        std::erase_if(items, [&](auto& found) {
            return !found.first || found.first->mItems[found.second].loaded ||
                   !seen.emplace(found.first.get(), found.second).second;
        });
        if (items.empty()) co_return;
        if (Clock::IsSet()) {    // tests: nothing is read ahead, and a load ends in the next frame
            co_await NextFrame();
            co_return;
        }
        std::vector<Task<>> reads;
        for (auto& found : items) reads.push_back(ReadItem(found));
        for (auto& read : reads) co_await read;
        std::vector<Found> needed;
        for (auto& [bundle, index] : items) {
            if (!bundle) continue;
            for (auto& name : bundle->mItems[index].needs)
                if (Bundle* owner = WithAsset(name))
                    for (auto [at, end] = owner->Range(name); at < end; ++at) needed.emplace_back(owner, at);
        }
        items = std::move(needed);
    }
}

// Reads an item once for all who ask for it meanwhile.
Task<> Bundle::ReadItem(Found found) {
    auto& [bundle, index] = found;
    if (bundle->mItems[index].isRead) co_return;
    if (auto readers = bundle->mItems[index].readers) {
        co_await Answer<bool>([&](auto answer) { readers->push_back(answer); });
        co_return;
    }
    auto readers = bundle->mItems[index].readers = std::make_shared<std::vector<Delegate<void(bool)>>>();
    ReadResult result =
        co_await Background([file = bundle->mFile, index] { return ReadEntry(*file, file->entries()[index]); });
    if (bundle) {
        Item& item = bundle->mItems[index];
        item.readers = nullptr;
        if (!item.loaded) {
            item.make = std::move(result.make);
            item.needs = std::move(result.needs);
            item.isRead = true;
        }
    }
    for (auto& answer : *readers) answer(true);
}

std::string Bundle::FindScene(std::string_view pathOrName) {
    bool isPath = Contains(pathOrName, "/");
    for (Bundle* bundle : all) {
        if (auto [begin, end] = bundle->Range(pathOrName); begin != end) return bundle->mFile->entries()[begin].path;
        if (isPath) continue;
        for (auto& name : bundle->mNames)
            if (name.ends_with(".scene") && FileNameOf(WithoutExtension(name)) == pathOrName) return name;
    }
    return "";
}

Task<> Bundle::UnloadUnused() {
    for (bool hasFound = true; hasFound; co_await NextFrame()) {    // what the freed ones used may be unused now
        hasFound = false;
        for (Bundle* bundle : all)
            for (Item& item : bundle->mItems) {
                if (!item.loaded || !item.loaded.IsUnused()) continue;
                item.loaded = {};
                hasFound = true;
            }
    }
}

}
