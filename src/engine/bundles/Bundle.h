#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Task.h"
#include "engine/bundles/AssetReader.h"
#include "engine/objects/Asset.h"

namespace Orvane {

class BundleFile;

// A file of assets. They go by their paths ("Assets/Res/UI/ok.png", or that without its extension), a sprite of a
// larger picture by "Assets/Res/UI/icons.png#sword"; letter case doesn't matter. What can't be loaded is logged with
// its file and the reason, and gives null.
class Bundle final : public Living {
public:
    static Bundle* LoadFile(const std::string& path);
    static Task<Ref<Bundle>> LoadFileAsync(std::string path);
    void Unload(bool destroyLoaded);    // closes the file; false: what was loaded from it stays with its users

    const std::string& path() const { return mPath; }
    const std::vector<std::string>& AssetNames() const { return mNames; }    // as they were packed

    template <class T = Resource> Asset<T> Load(std::string_view name) { return Load(name, Is<T>).template As<T>(); }
    template <class T = Resource> Task<Asset<T>> LoadAsync(std::string name) { return Later<T>(this, std::move(name)); }

    // The same for a type that is known only at run time: it is given as Bundle::Is<Sprite>.
    using Kind = bool (*)(const Resource&);
    template <class T> static bool Is(const Resource& resource) { return dynamic_cast<const T*>(&resource) != nullptr; }
    Asset<Resource> Load(std::string_view name, Kind kind);
    Task<Asset<Resource>> LoadAsync(std::string name, Kind kind) { return Later(this, std::move(name), kind); }

    std::vector<Asset<Resource>> LoadAll();    // a picture comes after its sprites
    Task<std::vector<Asset<Resource>>> LoadAllAsync() { return AllLater(this); }

    // Loads it from whichever of the loaded bundles has it.
    template <class T = Resource> static Asset<T> Find(std::string_view name) {
        Bundle* bundle = WithAsset(name);
        return bundle ? bundle->Load<T>(name) : Asset<T>();
    }
    template <class T = Resource> static Task<Asset<T>> FindAsync(std::string name) {
        return Later<T>(WithAsset(name), name);
    }
    // What the package has built in: "Msg/msgPanel".
    template <class T = Resource> static Asset<T> FindBuiltIn(std::string_view name) {
        return Find<T>("Assets/Resources/" + std::string(name));
    }
    static std::string FindScene(std::string_view pathOrName);    // its whole path, or ""

    static Task<> UnloadUnused();    // assets that nobody holds any more; ends when nothing more is found

private:
    template <class T> static Task<Asset<T>> Later(Ref<Bundle> bundle, std::string name) {
        co_return (co_await Later(bundle, std::move(name), Is<T>)).template As<T>();
    }
    static Task<Asset<Resource>> Later(Ref<Bundle> bundle, std::string name, Kind kind);

    struct Item {
        AssetMaker make;                   // set when it has been read, until it is made
        std::vector<std::string> needs;    // assets that `make` will look for
        Asset<Resource> loaded;
        bool isRead = false, isLoading = false;
        std::shared_ptr<std::vector<Delegate<void(bool)>>> readers;    // those who wait while it is being read
    };
    using Found = std::pair<Ref<Bundle>, size_t>;

    Bundle(std::string path, std::shared_ptr<const BundleFile> file);
    static Task<std::vector<Asset<Resource>>> AllLater(Ref<Bundle> bundle);
    static Task<> Read(Ref<Bundle> bundle, std::string name);
    static Task<> Read(std::vector<Found> items);    // with all that they need, in the background
    static Task<> ReadItem(Found found);
    static Bundle* WithAsset(std::string_view name);
    std::pair<size_t, size_t> Range(std::string_view name) const;    // the items that go by this name
    Asset<Resource> LoadItem(size_t index);

    std::string mPath;
    std::shared_ptr<const BundleFile> mFile;
    std::vector<std::string> mNames;
    std::vector<Item> mItems;                          // in the order of the file's entries
    std::unordered_map<std::string, size_t> mIndex;    // first item of a path, in lower case
};

}
