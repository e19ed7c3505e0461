#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/objects/Asset.h"
#include "engine/physics/NavTile.h"

namespace Orvane {

// A baked mesh to walk on, ready for Detour, with the scenery from which it was made.
struct NavContent {
    NavScenery scenery;
    NavGround heights;
    std::vector<Bytes> tiles;

    // May run on any thread. Both throw what is wrong.
    static std::string Bake(NavScenery scenery);    // the content of a .nav file
    static std::shared_ptr<const NavContent> Read(std::string_view file);
};

// A .nav file. The packer makes it for each scene that names one which isn't among the sources, see NavBaker.h.
class NavMeshData : public Resource {
public:
    explicit NavMeshData(std::shared_ptr<const NavContent> content) : mContent(std::move(content)) {}
    const std::shared_ptr<const NavContent>& content() const { return mContent; }    // none once it is unloaded

private:
    void OnUnload() override { mContent = nullptr; }
    std::shared_ptr<const NavContent> mContent;
};

}
