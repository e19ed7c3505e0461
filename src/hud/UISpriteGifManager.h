#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Task.h"
#include "core/Singleton.h"
#include "hud/UISpriteGif.h"

namespace Orvane {

// All emotes: those of the file "ui/hudsetting/sprite_gif.xml", and those that scripts add.
class UISpriteGifManager : public Living, public Singleton<UISpriteGifManager> {
public:
    Task<bool> Load();    // reads the file once, and only if there are no emotes yet. Throws if the file has an error
    void SetSpriteCfgConfig(const UISpriteGifConfig* cfg);          // replaces all emotes
    std::shared_ptr<UISpriteGif> GetSpriteGif(int32_t id) const;    // null: no such emote
    // Adds an emote of the sprites dynamicArt_0, dynamicArt_1 ... of a texture, with the next free id. Called again for
    // the same sprites it returns the same emote.
    std::shared_ptr<UISpriteGif> InsertSpriteGift(int32_t firstSpriteId, const std::string& spritePath,
                                                  const std::string& dynamicArt, int32_t frameTime,
                                                  int32_t dynamicCount);

private:
    std::unordered_map<int32_t, std::shared_ptr<UISpriteGif>> m_SpriteGif;
    std::unordered_map<std::string, int32_t> m_SpriteNameId;    // ids of the emotes that scripts have added, by name
    int32_t m_nMaxID = 0;
    bool loading = false;
};

}
