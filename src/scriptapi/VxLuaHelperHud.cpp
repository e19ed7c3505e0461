#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/VxCoroutine.h"
#include "engine/bundles/Template.h"
#include "hud/HUDTitleInfo.h"
#include "hud/HudSetting.h"
#include "hud/HudSettings.h"
#include "hud/UIFont.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "scriptapi/VxLuaHelper.h"

namespace Orvane {

namespace {
    Task<> LoadShaderTask(std::string key, Delegate<void(Asset<Shader>)> callback) {
        auto shader = co_await ResourceHelper::LoaderShaderAsync(key);
        if (!shader) co_return LogHelper::Error("There is no HUD shader " + key);
        GlobalContext::hudSetting->RegShader(shader);
        callback(shader);
    }
    Task<> LoadFontTask(std::string key, Delegate<void(UIFont*)> callback) {
        auto font = co_await ResourceHelper::LoadResourceAsync<Template>(std::move(key));
        callback(font ? font->root().GetComponent<UIFont>() : nullptr);
    }
    Task<> LoadSettingTask(std::string key, Delegate<void(Asset<HudSettings>, std::vector<Ref<UIFont>>)> callback) {
        auto settings = co_await ResourceHelper::LoadResourceAsync<HudSettings>(key);
        if (!settings) co_return LogHelper::Error("There are no HUD settings " + key);
        GlobalContext::hudSetting->InitSettings(settings);
        callback(settings, GlobalContext::hudSetting->HudFonts);
    }
}

Asset<Shader> VxLuaHelper::LoadShader(const std::string& path) { return GlobalContext::resMgr->GetShaderByPath(path); }

void VxLuaHelper::LoadShaderForHud(std::string key, Delegate<void(Asset<Shader>)> callback) {
    LoadShaderTask(std::move(key), std::move(callback));
}
void VxLuaHelper::LoadUIFont(std::string key, Delegate<void(UIFont*)> callback) {
    LoadFontTask(std::move(key), std::move(callback));
}
void VxLuaHelper::LoadHudSetting(std::string key,
                                 Delegate<void(Asset<HudSettings>, std::vector<Ref<UIFont>>)> callback) {
    LoadSettingTask(std::move(key), std::move(callback));
}

void VxLuaHelper::HudSetOffset(HUDTitleInfo* hudObject, int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY) {
    if (!hudObject) throw std::runtime_error("the title is null");
    for (int32_t i = std::max(nStart, 0); i < std::min(nEnd, hudObject->m_aSprite.size); ++i) {
        HUDVertex& quad = *hudObject->m_aSprite[i];
        quad.Offset += Vector2(fOffsetX, fOffsetY - (quad.hudGif ? 0 : float(quad.height) / 2));
        quad.Changed();
    }
}

}
