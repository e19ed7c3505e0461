/*
 * Builds the surroundings that entity data needs, from text held here: a protocol schema and a
 * table of property types. The constructor puts the managers into GlobalContext and gives them
 * both texts, then runs one frame; Add relies on the scene manager set there. The same schema
 * serves the protocol manager and Encoded, so a record encoded here has the field tags that the
 * manager was given.
 */
#include "support/World.h"

#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "engine/system/Time.h"
#include "net/LoginManager.h"
#include "net/SpTypeManager.h"
#include "server/Records.h"

namespace Orvane {

namespace {
    // Each pair is a type's name and its fields, written name:type and parted by one space. A
    // field's place in the list decides its tag, so a field put in the middle shifts the tags of
    // those after it. Strings that run over several lines are joined as they stand, so each line
    // but the last needs its closing space.
    const std::pair<const char*, const char*> TYPES[] = {
        {"Pos", "x:integer y:integer z:integer"},
        {"Buff", "id:integer curLayer:integer totalTick:integer duration:integer creator:integer"},
        {"Attrs",
         "hp:integer hpMax:integer campId:integer teamId:integer gangId:integer gangName:string pkMode:integer "
         "hadeState:boolean level:integer strange:Pos"},
        {"EntityAdd",
         "etype:integer objId:integer name:string prof:integer level:integer posx:integer posy:integer posz:integer "
         "forwardx:integer forwardy:integer forwardz:integer buffs:*Buff groupId:integer extra:string eid:integer"},
        {"PlayerExtraInfo", "magicalList:*integer extraAttr:Attrs"},
        {"MonsterExtraInfo", "isAppearing:boolean extraAttr:Attrs magicalList:*integer"},
        {"NpcExtraInfo", "bornPos:Pos pathId:integer"},
        {"PetExtraInfo", "ownerId:integer extraAttr:Attrs magicalList:*integer"},
        {"PlantExtraInfo", "extraAttr:Attrs"},
        {"LootExtraInfo", "ownerId:integer origPos:Pos createTime:integer itemId:integer teamId:boolean"},
        {"DoodadExtraInfo",
         "ownerType:integer owner:integer doodadType:integer distId:integer index:integer extraData:string"},
        {"JumpInfo", "jumpId:integer"},
        {"TeleporterInfo", "sceneId:integer isToSpawnPos:boolean toPos:Pos"},
        {"DeputyExtraInfo", "magicalList:*integer extraAttr:Attrs"},
        {"EntityDel", "eid:integer"},
        {"EntityMove",
         "eid:integer curx:integer cury:integer curz:integer tarx:integer tary:integer tarz:integer speed:integer "
         "isSkilling:integer"},
        {"EntityRoll", "eid:integer posx:integer posy:integer posz:integer"},
        {"EntityDie", "eid:integer isSoul:integer"},
        {"EntityRevive", "eid:integer"},
        {"EntityHp",
         "eid:integer hpMax:integer hp:integer darkHpMax:integer darkHp:integer godHpMax:integer godHp:integer"},
        {"EntityInterest", "eid:integer starsShield:integer starsShieldMax:integer"},
        {"PushChangeScene", "sceneId:integer pos:Pos type:integer dungeonId:integer"},
        {"EntitySkillNew",
         "eid:integer exprId:integer posx:integer posy:integer posz:integer forwardx:integer forwardy:integer "
         "forwardz:integer tars:*integer"},
        {"BuffAdd", "eid:integer info:Buff"},
        {"BuffRemove", "eid:integer id:integer"},
        {"TransmitPosition", "eid:integer posx:integer posy:integer posz:integer"},
        {"EntityFly", "eid:integer posx:integer posy:integer posz:integer duration:integer"},
        {"PositionRevise", "pos:Pos"},
        {"FeatureUpdate", "adds:*integer dels:*integer"},
        {"AddFightBack", "eid:integer"},
        {"Damage",
         "eid:integer damage:integer revenge:integer isDodge:boolean isCrit:boolean isBlock:boolean isImmune:boolean "
         "spAttr:integer pvpAttr:integer eleDamage:integer"},
        {"EntityDamage", "eid:integer exprId:integer step:integer bullet:integer modelId:integer list:*Damage"}};

    // Turns TYPES into the schema's own notation. Pos becomes ".Pos {", then "x 0 : integer", "y 1
    // : integer" and "z 2 : integer", then "}".
    std::string Schema() {
        std::string schema;
        for (auto& [type, fields] : TYPES) {
            schema += std::string(".") + type + " {\n";
            // Starts again at 0 for each type, as tags count within one type.
            int tag = 0;
            // The colon is replaced by the tag between spaces and a new colon, so a field must
            // hold exactly one colon.
            for (auto& field : Split(fields, " ")) schema += Replace(field, ":", Format(" {0} : ", tag++)) + "\n";
            schema += "}\n";
        }
        return schema;
    }

    std::string PropTable() {
        // The number is the type given to every name in its string. A name listed under two
        // numbers would be set twice under one key, so keep each in one list.
        const std::pair<int, const char*> types[] = {
            {1, "speed atk def sunder"},
            {3, "gangName title passengerProfs"},
            {5, "hadeState visibleFlag isInHade isShowEffect isFobidSprint collectState"},
            {2,
             "level pkMode isSafeArea evil isSoul isPhase isStory campId fightState reversion profession monsterType "
             "quality "
             "rideId rideMagicId throneMagicId throneStates driverMagicalId jumpId fatigue "
             "impart emoji passengerId subProf"},
            {4,
             "hp hpMax darkHp darkHpMax godHp godHpMax shield shieldMax starsShield starsShieldMax teamId gangId "
             "fightID exp driverId"}};
        Value table = Value::Map();
        // The first list yields {"speed": {"type": 1}} and likewise for its other names.
        for (auto& [type, names] : types)
            for (auto& name : Split(names, " ")) table.Set(name, Value::Map({{"type", int64_t(type)}}));
        // Set apart from the lists because it carries isFix besides its type, which they can't
        // express.
        table.Set("crit", Value::Map({{"type", int64_t(1)}, {"isFix", true}}));
        return Json::Write(table);
    }
}

World::World() {
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::appMgr = AppMgr::Instance();
    SetTable("prop_type", PropTable());
    GlobalContext::protoManager = ProtoManager::Instance();
    // Goes through the pointer set one line above, so the two can't be swapped. The same holds for
    // the scene manager and DoLoad.
    GlobalContext::protoManager->Attach(Schema());
    GlobalContext::loginManager = LoginManager::Instance();
    GlobalContext::sceneManager = SceneManager::Instance();
    GlobalContext::sceneManager->DoLoad();
    // Has to come before the first frame, or the limit in force until then would apply to that
    // frame's one second.
    Time::maxDelta = 1000;    // a frame of any length counts in full
    Frame::Run(1);
}

// Returns null if no data is created for the core; nothing is registered then. The typed versions
// in the header also return null if the data isn't of the class asked for.
EntityData* World::Add(const std::shared_ptr<BaseCoreData>& core) {
    EntityData* data = datas().CreateEntityData(core);
    // A null pointer passes through the cast as null, so this needs no check of its own. A second
    // hero takes the place of the first in both fields.
    if (auto* hero = dynamic_cast<HeroData*>(data)) {
        // Shares ownership with the pointer that already holds the data; a new shared_ptr made
        // from the raw one would delete it a second time. The hero is set before the registration
        // below, so it is already known while that runs.
        datas().mHeroData = std::static_pointer_cast<HeroData>(hero->shared_from_this());
        datas().mHeroID = hero->id();
    }
    if (data) datas().RegEntityData(data->id());
    return data;
}

SpObject World::Record(std::string_view json) { return ToRecord(Json::Parse(json)); }

std::string World::Encoded(std::string_view type, std::string_view json) {
    // Imported on the first call and kept for all later ones, since the schema doesn't change
    // while the tests run.
    static auto types = SpTypeManager::Import(Schema());
    SpStream stream(4096);
    // A failed encoding ends in an exception that names the type, so no partial text is returned.
    if (!types->codec().Encode(types->GetType(type), Record(json), stream))
        throw std::runtime_error(Format("the record doesn't fit \"{0}\" of the schema in tests/support/World.cpp", type));
    // Takes the bytes by pointer and length: only the written part of the buffer counts, and zero
    // bytes within it don't cut it short.
    return ToBase64({reinterpret_cast<const char*>(stream.Buffer()), size_t(stream.Length())});
}

}
