#include "base/Text.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityConfig.h"
#include "net/ProtoHelper.h"

namespace Orvane {

namespace {
    // Decodes the record of type `type` that is packed in the field. Empty if the field is empty or can't be decoded.
    SpObject Nested(const SpObject& record, const SpKey& field, std::string_view type) {
        const std::string& text = record[field].AsString();
        return text.empty() ? SpObject() : ProtoHelper::DecodeMsg(text, type);
    }

    // Copies the numbers and texts that the record has under these keys; 64-bit numbers only with `withLongs`.
    void TakeSome(const SpObject& from, std::initializer_list<SpKey> keys, bool withLongs, ValueMap& to) {
        for (auto& key : keys) {
            const SpObject& value = from[key];
            if (value.IsInt()) to.Set(key, value.AsInt());
            else if (value.IsLong() && withLongs) to.Set(key, value.AsLong());
            else if (value.IsString()) to.Set(key, value.AsString());
        }
    }
}

void BaseCoreData::Parse(const SpObject& record, int64_t entityId) {
    auto vectorOf = [&](const SpKey& x, const SpKey& y, const SpKey& z) {
        return Vector3(ProtoHelper::ToFloat(record[x]), ProtoHelper::ToFloat(record[y]),
                       ProtoHelper::ToFloat(record[z]));
    };
    SetIds(entityId);
    etype = record["etype"].AsInt();
    configID = record["objId"].AsLong();
    nickName = record["name"].AsString();
    prof = record["prof"].AsInt();
    level = record["level"].AsInt();
    set_position(vectorOf("posx", "posy", "posz"));
    Face(vectorOf("forwardx", "forwardy", "forwardz"));
    for (auto& [index, buff] : record["buffs"].AsTable())
        buffList.push_back({buff["id"].AsInt(), buff["curLayer"].AsInt(), buff["totalTick"].AsInt(),
                            buff["duration"].AsInt(), buff["creator"].AsLong()});
}

void PlayerCoreData::Parse(const SpObject& record, int64_t entityId) {
    BaseCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "PlayerExtraInfo");
    if (!extra) return;
    magicalList = ProtoHelper::ToIntArray(extra["magicalList"]);
    ProtoHelper::Convert2PropDic(extra["extraAttr"], propExtras);
}

void DistributeCoreData::Parse(const SpObject& record, int64_t entityId) {
    BaseCoreData::Parse(record, entityId);
    distData.groupId = record["groupId"].AsInt();
    distData.distId = 0;
}

SpObject SpawnCoreData::ParseExtra(const SpObject& record, int64_t entityId) {
    DistributeCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "MonsterExtraInfo");
    if (!extra) return extra;
    if (auto& isAppearing = extra["isAppearing"])
        initState = isAppearing.AsBoolean() ? EntityState::Appear : EntityState::Stand;
    ProtoHelper::Convert2PropDic(extra["extraAttr"], propList);
    return extra;
}

void MonsterCoreData::Parse(const SpObject& record, int64_t entityId) { ParseExtra(record, entityId); }

void OutlookFightCoreData::Parse(const SpObject& record, int64_t entityId) {
    if (SpObject extra = ParseExtra(record, entityId)) magicalList = ProtoHelper::ToIntArray(extra["magicalList"]);
}

void NpcCoreData::Parse(const SpObject& record, int64_t entityId) {
    DistributeCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "NpcExtraInfo");
    if (!extra) return;
    bornPos = ProtoHelper::ToVector3(extra["bornPos"]);
    pathId = extra["pathId"].AsInt();
}

void DoodadCoreData::Parse(const SpObject& record, int64_t entityId) {
    DistributeCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "DoodadExtraInfo");
    if (!extra) return;
    ownerType = extra["ownerType"].AsInt();
    owner = extra["owner"].AsLong();
    doodadType = extra["doodadType"].AsInt();
    distData.distId = extra["distId"].AsInt();
    if (auto& index = extra["index"]) distData.distIndex = index.AsInt();
    if (DoodadType(doodadType) == DoodadType::JumpBlock) {
        if (SpObject jump = Nested(extra, "extraData", "JumpInfo")) distData.jumpId = jump["jumpId"].AsInt();
    } else if (DoodadType(doodadType) == DoodadType::Teleporter) {
        SpObject teleporter = Nested(extra, "extraData", "TeleporterInfo");
        if (!teleporter) return;
        distData.sceneId = teleporter["sceneId"].AsInt();
        distData.isToSpawnPos = teleporter["isToSpawnPos"].AsBoolean();
        distData.toPos = ProtoHelper::ToVector3(teleporter["toPos"]);
    }
}

void PetCoreData::Parse(const SpObject& record, int64_t entityId) {
    BaseCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "PetExtraInfo");
    if (!extra) return;
    belongID = extra["ownerId"].AsLong();
    PlayerInfo* player = SceneHelper::IsHero(belongID) ? &PlayerInfo::player() : nullptr;
    if (player) player->petMagicList.clear();
    if (!extra["extraAttr"].IsTable()) return;
    ProtoHelper::Convert2PropDic(extra["extraAttr"], propExtras);
    magicalList = ProtoHelper::ToIntArray(extra["magicalList"]);
    if (!player) return;
    player->petMagicList = magicalList;
    player->petConfigID = configID;
}

void PetCoreData::ParseLus(const Value& propTable, const Value& fightTable, int64_t entityId, int64_t ownerId,
                           const Vector3& pos) {
    SetIds(entityId);
    etype = EntityType::PET;
    prof = 0;
    set_position(pos);
    Face(-FORWARD);
    belongID = ownerId;
    mode = EntityMode::SINGLE;
    if (!propTable.IsNone()) {
        configID = propTable["configId"].ToInt();
        level = propTable["level"].ToInt();
        if (propTable.Has("quality")) propExtras = {{"quality", propTable["quality"].ToInt()}};
    }
    if (!fightTable.IsNone()) {
        fightAttrs.emplace();
        for (auto& [name, value] : fightTable.map()) fightAttrs->Set(name, value.ToInt());
    }
    if (!SceneHelper::IsHero(ownerId)) return;
    magicalList = PlayerInfo::player().petMagicList;
    configID = PlayerInfo::player().petConfigID;
}

void DeputyCoreData::Parse(const SpObject& record, int64_t entityId) {
    BaseCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "DeputyExtraInfo");
    if (!extra) return;
    magicalList = ProtoHelper::ToIntArray(extra["magicalList"]);
    ProtoHelper::Convert2PropDic(extra["extraAttr"], propExtras);
}

void DeputyCoreData::ParsePush(const SpObject& record, int64_t entityId) {
    SetIds(entityId);
    etype = EntityType::DEPUTY;
    configID = record["avatarId"].AsInt();
    nickName = record["name"].AsString();
    prof = record["prof"].AsInt();
    level = record["level"].AsInt();
    set_position(ProtoHelper::ToVector3(record["pos"]));
    Face(ProtoHelper::ToVector3(record["face"]));
    magicalList = ProtoHelper::ToIntArray(record["magicalList"]);
    if (auto& list = record["feature"]) features = ProtoHelper::ToIntArray(list);
    if (record["fightAttr"].IsTable()) ProtoHelper::Convert2PropDic(record["fightAttr"], fightAttrs.emplace());
    propExtras = {{"speed", 5}};
    TakeSome(record, {"gangId", "gangName", "gangSuffix", "titleId", "honourId", "pkMode", "campId", "titleArgs"},
             false, propExtras);
}

void PlantCoreData::Parse(const SpObject& record, int64_t entityId) {
    BaseCoreData::Parse(record, entityId);
    if (SpObject extra = Nested(record, "extra", "PlantExtraInfo"))
        ProtoHelper::Convert2PropDic(extra["extraAttr"], propList);
}

void DropCoreData::Parse(const SpObject& record, int64_t entityId) {
    BaseCoreData::Parse(record, entityId);
    SpObject extra = Nested(record, "extra", "LootExtraInfo");
    if (!extra) return;
    ownerId = extra["ownerId"].AsLong();
    beginPos = ProtoHelper::ToVector3(extra["origPos"]);
    propList.clear();
    TakeSome(extra, {"createTime", "itemId", "teamId"}, true, propList);
}

}
