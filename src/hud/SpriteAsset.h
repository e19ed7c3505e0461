#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/drawing/Sprite.h"
#include "engine/system/Event.h"

namespace Orvane {

struct SpriteInfor {
    int32_t ID = -1;    // the number after the first "_" of the name; -1: none
    std::string name;
    Vector2 pivot;
    Rect rect;    // in pixels of the texture
    Asset<Sprite> sprite;
};

// The sprites of one texture, for pictures within texts. The constructor starts to load them; onLoaded tells when they
// are there.
class SpriteAsset : public Living {
public:
    explicit SpriteAsset(std::string path) { LoadSprites(std::move(path)); }
    SpriteAsset() = default;

    Task<> LoadSprites(std::string path);    // adds all sprites of that texture
    void Add(const Asset<Sprite>& sprite);

    // Finds a sprite: by id for a name like "#7", else the first with exactly this name, else the first of all. Null
    // while it is empty.
    const SpriteInfor* Find(std::string_view name) const;

    Asset<Texture> texSource;
    std::vector<SpriteInfor> listSpriteInfor;
    Event<> onLoaded;
};

}
