/*
 * Stands in for the loader that ResourceHelper holds: a test calls Use(), fills the two maps
 * through the returned reference, and later loads are answered from them.
 */
#pragma once
#include "base/Make.h"
#include "base/OrderedMap.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

// Loads these texts instead of assets from bundles, one frame after the call.
struct TextLoader : AssetBundleResLoader {
    using Files = OrderedMap<std::string, std::string>;
    // Label, then asset name, then text.
    OrderedMap<std::string, Files> labels;
    Files files;    // path: text
    int asked = 0;
    using AssetBundleResLoader::LoadTextAssetsAsync;

    static TextLoader& Use() {
        auto loader = std::make_unique<TextLoader>();
        // Taken before the move below, which leaves the local pointer empty. ResourceHelper owns
        // the loader from then on.
        TextLoader& used = *loader;
        ResourceHelper::resLoader = std::move(loader);
        return used;
    }
    Task<std::vector<Asset<TextAsset>>> LoadTextAssetsAsync(std::string labelValue) override {
        // Counted before the wait and the label check, so a call that ends in the exception counts
        // too.
        ++asked;
        co_await NextFrame();
        if (!labels.Has(labelValue)) throw std::runtime_error("no such label");
        std::vector<Asset<TextAsset>> texts;
        for (auto& [name, text] : labels[labelValue]) {
            auto asset = Make<TextAsset>(text);
            asset->name = name;
            texts.push_back(asset);
        }
        co_return texts;
    }
    // Looks at the path alone. An unknown path gives an empty asset, where an unknown label
    // throws.
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
        co_await NextFrame();
        if (files.Has(path)) co_return Make<TextAsset>(files[path]);
        co_return Asset<Resource>();
    }
};

}
