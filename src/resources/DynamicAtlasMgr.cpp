#include "resources/DynamicAtlasMgr.h"

#include "resources/DynamicAtlas.h"

namespace Orvane {

DynamicAtlasMgr::DynamicAtlasMgr() = default;
DynamicAtlasMgr::~DynamicAtlasMgr() = default;

void DynamicAtlasMgr::DoClean() { altas = nullptr; }

bool DynamicAtlasMgr::isExistsTexture(const std::string& name) { return altas && altas->GetSpriteData(name); }

void DynamicAtlasMgr::SetTexture(const Asset<Texture2D>& texture, const std::string& name) {
    if (!altas) altas = std::make_unique<DynamicAtlas>();
    altas->SetTexture(texture, name);
}

Asset<Sprite> DynamicAtlasMgr::GetDynamicSprite(const std::string& name) {
    SaveTextureData* data = altas ? altas->GetSpriteData(name) : nullptr;
    if (!data) return {};
    return data->texIndex < 0 ? Make<Sprite>(data->own) : Make<Sprite>(altas->GetTexture(data->texIndex), data->rect);
}

void DynamicAtlasMgr::ReleaseTexture(const std::string& name) {
    if (altas) altas->RemoveTexture(name, false);
}

}
