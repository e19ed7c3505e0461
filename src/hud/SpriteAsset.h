#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/Event.h"
#include "engine/Sprite.h"

namespace Orvane {

struct SpriteInfor {
    int32_t ID = -1;    // the number behind the first "_" of the name, if there is one
    std::string name;
    Vector2 pivot;
    Rect rect;    // in pixels of the sheet
    Asset<Sprite> sprite;
};

// The sprites of one texture, for pictures within texts. It fills itself some time after it was made.
class SpriteAsset : public Living {
public:
    explicit SpriteAsset(std::string path) { LoadSprites(std::move(path)); }
    SpriteAsset() = default;

    Task<> LoadSprites(std::string path);    // adds all sprites of that texture
    void Add(const Asset<Sprite>& sprite);

    // The one with the id of a name like "#7"; else the first of exactly that name; else the first. Null while it is empty.
    const SpriteInfor* Find(std::string_view name) const;

    Asset<Texture> texSource;
    std::vector<SpriteInfor> listSpriteInfor;
    Event<> onLoaded;
};

}
