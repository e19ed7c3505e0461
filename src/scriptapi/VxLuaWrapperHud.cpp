/*
 * Passes the scripts' calls for titles, talk bubbles and numbers on to the HUD objects in
 * GlobalContext, which must exist by then. Titles are registered and released by entity id, while
 * numbers get only a place in the world. Most functions just forward; RegisterHudNumber also works
 * out a position from the main camera.
 */
#include "context/GlobalContext.h"
#include "data/DamageData.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTalkRender.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudSetting.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

void VxLuaWrapper::InitHudSetting(const std::shared_ptr<ScriptTable>& properties) {
    GlobalContext::hudSetting->Init(properties);
    GlobalContext::atlasMng->InitRenderTexture();
}

void VxLuaWrapper::InitNumberSetting(int32_t types, const std::shared_ptr<ScriptTable>& luaTable) {
    GlobalContext::hudNumberRender->InitNumberSetting(types, luaTable);
}

void VxLuaWrapper::RegisterHudNumber(float posX, float posY, float posZ, int64_t damage, int32_t type, float offsetX) {
    Camera* camera = GlobalContext::mainCamera();
    // Without a main camera there is no sideways direction, so the number is dropped.
    if (!camera) return;
    bool isCure = DamageType(type) == DamageType::CURE;
    // The offset runs along the camera's right, so it is sideways in the picture however the
    // camera is turned. With right (0, 0, 1) and offsetX 0.5, (1, 2, 3) becomes (1, 2, 3.5).
    Vector3 position = Vector3(posX, posY, posZ) + camera->transform().right() * offsetX;
    // The last two flags exclude each other: a cure sets the first, any other type the second.
    GlobalContext::hudNumberRender->AddHudNumber(position, DamageType(type), double(damage), true, isCure, !isCure);
}

HUDTitleInfo* VxLuaWrapper::RegisterHud(int64_t eid, float offsetY, bool isMain, Transform* transform) {
    return GlobalContext::hudTitleRender->RegisterTitle(eid, offsetY, isMain, transform);
}

void VxLuaWrapper::RemoveHud(int64_t entityId) { GlobalContext::hudTitleRender->ReleaseTitle(entityId); }
void VxLuaWrapper::ShowHudTitle(bool isShow) { GlobalContext::hudTitleRender->OnAllTitleShow(isShow); }

void VxLuaWrapper::EntityTalk(int64_t eid, const std::string& szTalk, float fOffsetY, float fShowTime,
                              int32_t nColorIndex, Transform* bind) {
    GlobalContext::hudTalkRender->ShowTalk(eid, szTalk, fOffsetY, fShowTime, nColorIndex, bind, 0);
}

void VxLuaWrapper::UpdateEntityTalk(bool isShow) {
    isShow ? GlobalContext::hudTalkRender->ShowAllTalk() : GlobalContext::hudTalkRender->HideAllTalk();
}

}
