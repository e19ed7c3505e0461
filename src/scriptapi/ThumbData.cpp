#include "scriptapi/ThumbData.h"

#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "data/FightKinds.h"
#include "data/OutLookData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "data/StateData.h"

namespace Orvane {

namespace {
    std::optional<int64_t> OwnerOf(EntityData& data) {
        if (auto* bullet = dynamic_cast<BulletData*>(&data)) return bullet->belongID();
        if (auto* pet = dynamic_cast<PetData*>(&data)) return pet->belongID();
        if (auto* follower = dynamic_cast<FollowData*>(&data)) return follower->belongID();
        if (auto* drop = dynamic_cast<DropData*>(&data)) return drop->ownerId();
        return {};
    }
}

void ScriptValue<ThumbData>::Push(lua_State* lua, ThumbData thumb) {
    lua_createtable(lua, 0, thumb.data ? 40 : 0);
    if (!thumb.data) return;
    EntityData& data = *thumb.data;
    BaseCoreData& core = *data.coreData;
    PropData &own = *data.coreProp, &current = *data.mCurProp;
    auto whole = [&](const char* key, int64_t value) {
        lua_pushinteger(lua, value);
        lua_setfield(lua, -2, key);
    };
    auto number = [&](const char* key, float value) {
        lua_pushnumber(lua, value);
        lua_setfield(lua, -2, key);
    };
    auto props = [&](PropData& from, std::initializer_list<const char*> keys) {
        for (auto* key : keys) whole(key, from.GetIntProp(key, true));
    };

    int32_t etype = core.etype;
    bool isPlayer = etype == EntityType::PLAYER || etype == EntityType::HERO, isMonster = etype == EntityType::MONSTER,
         isPet = etype == EntityType::PET, isDeputy = etype == EntityType::DEPUTY;
    whole("id", data.id());
    whole("etype", etype);
    whole("modelId", data.outlook->curModel());
    lua_pushlstring(lua, core.nickName.data(), core.nickName.size());
    lua_setfield(lua, -2, "name");
    const Vector3& pos = core.position();
    number("posX", pos.x);
    number("posY", pos.y);
    number("posZ", pos.z);
    whole("mode", int64_t(data.GetMode()));
    whole("state", data.stateData->state());
    whole("distId", core.distData.distId);
    whole("distIndex", core.distData.distIndex);
    if (data.config.length() > 0) whole("cfgId", data.config["configId"].AsInt());
    if (data.AsFight()) {
        if (isPlayer) whole("playerId", core.configID);
        if (isPlayer || isMonster || isDeputy) whole("profession", core.prof);
        if (isPlayer || isDeputy) whole("teamId", own.GetLongProp("teamId"));
        if (isPlayer || isMonster || isPet || isDeputy) props(own, {"level"});
        if (isPlayer) {
            props(own, {"vip", "blueVip", "blueVipTime", "blueYearVipTime", "blueSuperVipTime", "blueExpandVipTime"});
            props(current, {"emoji", "campfire", "darkMedal"});
        }
        if (isMonster || isPet || isDeputy) whole("hpMax", own.GetLongProp("hpMax"));
        if (isMonster) whole("hp", own.GetLongProp("hp"));
    } else if (etype == EntityType::DROP) {
        whole("teamId", own.GetLongProp("teamId"));
        whole("itemId", own.GetIntProp("itemId"));
        whole("createTime", own.GetLongProp("createTime"));
    } else if (etype == EntityType::LOOT) {
        whole("itemId", core.itemId);
        whole("itemNum", core.itemNum);
    }
    if (auto owner = OwnerOf(data)) whole("belongID", *owner);
    number("speed", own.GetFloatProp("speed", true));
    props(own, {"campId"});
    whole("gangId", current.GetLongProp("gangId"));
    props(current, {"honourId", "gangPrivilege", "gangPostType"});
}

}
