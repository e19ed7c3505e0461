#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace Orvane {

class HUDTitleInfo;
class ScriptTable;
class Transform;

// What the scripts call: the world, and what is shown above it.
class VxLuaWrapper {
public:
    // Titles, talk bubbles and numbers above heads.
    static void InitHudSetting(const std::shared_ptr<ScriptTable>& properties);
    static void InitNumberSetting(int32_t types, const std::shared_ptr<ScriptTable>& luaTable);
    static void RegisterHudNumber(float posX, float posY, float posZ, int64_t damage, int32_t type, float offsetX);
    static HUDTitleInfo* RegisterHud(int64_t eid, float offsetY, bool isMain, Transform* transform);
    static void RemoveHud(int64_t entityId);
    static void ShowHudTitle(bool isShow);    // all of them
    static void EntityTalk(int64_t eid, const std::string& szTalk, float fOffsetY, float fShowTime, int32_t nColorIndex,
                           Transform* bind);
    static void UpdateEntityTalk(bool isShow);
};

}
