#include "server/Valley.h"

#include <algorithm>
#include <random>

#include "base/File.h"
#include "base/JsonFile.h"
#include "base/Text.h"
#include "data/EntityDefine.h"
#include "server/LogicServer.h"

namespace Orvane {

namespace {
    constexpr int32_t PLAYER = EntityType::PLAYER, MONSTER = EntityType::MONSTER, NPC = EntityType::NPC;
    constexpr const char* PLACE = "distributestream/1001";
    constexpr const char* TABLES[] = {
        "monster", "npc",  "player", "expression_skill",       "frame_action", "frame_bullet", "level_attribute",
        "item",    "buff", PLACE,    "initiative_skill_level", "skill_button", "scene",        "world"};
    constexpr int64_t FIRST_MONSTER = 100000, FIRST_NPC = 200000, ILSA = 300001;
    constexpr int32_t PEACE = 1;                            // players don't fight each other
    constexpr int32_t SHIELD = 4;                           // a buff: holds off a fifth of the full life
    constexpr int32_t GUEST_LEVEL = 14;                     // least level of players, so that they can beat the elder
    constexpr double STEP = 0.1, FALLEN = 3, AWAY = 4;      // seconds
    constexpr double SHOT_SPEED = 18, SHOT_LENGTH = 1.4;    // metres a second; seconds that the motion of a shot takes
    constexpr double HIT_SHARE = 0.46;                      // of a blow's motion, after which it hits
    constexpr float SIGHT = 5.5f, REACH = 2.2f, LEASH = 16, FOLLOW = 5;
    constexpr float INSIDE = 1.2f;                 // metres: who is nearer to another one covers him
    constexpr float TRUNK = 1.5f;                  // metres around the middle of a tree where nobody walks
    constexpr float TURN = 0.2f, SLOWLY = 1.2f;    // metres of the step with which somebody turns to a foe; its speed
    constexpr double APPEAR = 2;                   // seconds until a new monster has appeared, or Ilsa has got up
    // A client puts a walker who is out of the picture at the end of his way at once: if it knew the whole way, he could
    // stand in the picture out of nothing. So it is told pieces of so many metres, each so many seconds before the last
    // one ends.
    constexpr float PIECE = 1.6f, EARLY = 0.25f;
    constexpr float AHEAD = 0.1f;    // seconds for which clients let a walker go on beyond the place that they are told
    constexpr double LATE = 0.3;     // seconds by which a walker may arrive later on a client

    double Random(double from, double to) {
        static std::mt19937 random(7);
        return std::uniform_real_distribution(from, to)(random);
    }
    Vector3 ToVector(const Value& list) { return {list[0].ToFloat(), list[1].ToFloat(), list[2].ToFloat()}; }
    int32_t Hundredths(float number) { return int32_t(std::lround(number * 100)); }
    Vector3 FromHundredths(const Value& record) {
        return Vector3(record["x"].ToFloat(), record["y"].ToFloat(), record["z"].ToFloat()) * 0.01f;
    }
    // Sets the fields prefix + x, y, z of a message.
    void Write(Value& message, const std::string& prefix, const Vector3& v) {
        message.Set(prefix + "x", Hundredths(v.x));
        message.Set(prefix + "y", Hundredths(v.y));
        message.Set(prefix + "z", Hundredths(v.z));
    }
    float FlatDistance(const Vector3& a, const Vector3& b) { return Distance({a.x, 0, a.z}, {b.x, 0, b.z}); }
    Vector3 Way(const Vector3& from, const Vector3& to) { return Normalized({to.x - from.x, 0, to.z - from.z}); }
    Vector3 Around(const Vector3& place, float radius) {
        double angle = Random(0, 6.28);
        return place + Vector3(std::sin(angle), 0, std::cos(angle)) * radius;
    }
    // Adds the places of the trees among these objects of a scene, and below them.
    void FindTrees(const Value& objects, std::vector<Vector3>& trees) {
        for (auto& object : objects.list()) {
            if (object["name"].text() == "fir") trees.push_back(ToVector(object["position"]));
            FindTrees(object["children"], trees);
        }
    }
}

Valley::Valley(const std::string& sources) {
    for (auto* name : TABLES)
        mTables[name] = ReadJsonFile(JoinPath(sources, Format("Assets/Res/Config/{0}.json", name)));
    const Value& scene = Row("scene", Row("world", 1001)["sceneId"].ToLong());
    FindTrees(ReadJsonFile(JoinPath(sources, scene["scenePath"].text()))["objects"], mTrees);
    Fill();
    Recover();
}

void Valley::Open(LogicServer& server) {
    mServer = &server;
    server.On("enterComplete", [this](const Value& request) {
        Enter(request["role"]);
        return Value::Map();
    });
    server.On("move", [this](const Value& request) {
        Move(request["role"]["id"].ToLong(), request);
        return Value::Map();
    });
    server.On("skill", [this](const Value& request) { return Strike(request["role"]["id"].ToLong(), request); });
    server.On("useItem", [this](const Value& request) {
        Give(request["role"]["id"].ToLong(), Row("item", request["item"].ToInt()));
        return Value::Map();
    });
    server.On("gainLevel", [this](const Value& request) {
        Raise(request["role"]["id"].ToLong(), request["level"].ToInt());
        return Value::Map();
    });
    server.OnLeave([this](int64_t role) { Leave(role); });
    server.Every(STEP, [this] { Step(); });
}

const Value& Valley::Row(const char* table, int64_t key) const {
    return mTables.at(table)[std::string_view(std::to_string(key))];
}

const Value& Valley::MotionOf(int32_t model, int32_t skill) const {
    static const Value none;
    const std::string& name = Row("expression_skill", skill)["actionName"].text();
    for (auto& motion : Row("frame_action", model).list())
        if (motion["name"].text() == name) return motion;
    return none;
}

void Valley::Fill() {
    auto place = [&](int64_t id, int32_t kind, const Value& row) -> Figure& {
        Figure& figure = mFigures[id];
        figure.id = id;
        figure.etype = kind;
        figure.config = row["configId"].ToInt();
        figure.home = figure.pos = figure.target = ToVector(row["spawnPos"]);
        figure.forward = FromEuler(ToVector(row["spawnRot"])) * FORWARD;
        return figure;
    };
    for (auto& [key, row] : mTables[PLACE]["monster"].map()) {
        Figure& monster = place(FIRST_MONSTER + row["id"].ToLong(), MONSTER, row);
        const Value& kind = Row("monster", monster.config);
        monster.name = kind["name"].text();
        monster.model = kind["modelId"].ToInt();
        monster.level = kind["monsterLevel"].ToInt();
        monster.life = monster.fullLife = kind["base_hpMax"].ToLong();
        for (auto& skill : kind["skillIds"].list()) monster.skills.push_back(skill.ToInt());
        monster.busyUntil = Random(APPEAR, 6);
    }
    for (auto& [key, row] : mTables[PLACE]["npc"].map()) {
        Figure& npc = place(FIRST_NPC + row["id"].ToLong(), NPC, row);
        npc.name = Row("npc", npc.config)["name"].text();
        npc.life = 1;
    }
    Figure& ilsa = mFigures[ILSA];
    ilsa.id = ILSA;
    ilsa.etype = PLAYER;
    ilsa.name = "Ilsa";
    ilsa.config = ilsa.model = 2;
    ilsa.level = 13;
    ilsa.home = ilsa.pos = ilsa.target = {-1.3f, 0, 3.2f};
    ilsa.forward = FORWARD;
    ilsa.life = ilsa.fullLife = Row("level_attribute", ilsa.level)["base_hpMax"].ToLong();
    ilsa.skills = {Row("player", ilsa.config)["normalSkillId"].ToInt()};
}

// Messages to the clients.

void Valley::Tell(int32_t type, const char* name, Value message, int64_t guest) {
    Value told = Value::Map({{"type", type}, {"msg", mServer->Encode(name, message)}});
    mServer->Push(type > 100 ? "pushEvent" : "aoiEvent", Value::Map({{"msgList", Value::List({told})}}), guest);
}

Value Valley::Described(const Figure& figure) const {
    Value message = Value::Map({{"eid", figure.id},
                                {"etype", figure.etype},
                                {"objId", figure.config},
                                {"name", figure.name},
                                {"prof", figure.etype == PLAYER ? figure.config : 0},
                                {"level", figure.level},
                                {"groupId", 0}});
    Write(message, "pos", figure.pos);
    Write(message, "forward", figure.forward);
    Value attributes =
        Value::Map({{"level", figure.level}, {"hp", figure.life}, {"hpMax", figure.fullLife}, {"pkMode", PEACE}});
    const char* extra = figure.etype == PLAYER    ? "PlayerExtraInfo"
                        : figure.etype == MONSTER ? "MonsterExtraInfo"
                                                  : nullptr;
    Value more = Value::Map({{"extraAttr", attributes}});
    if (figure.etype == PLAYER) more.Set("magicalList", Value::List());
    message.Set("extra", extra ? mServer->Encode(extra, more) : "");
    return message;
}

void Valley::TellLife(const Figure& figure) {
    Value life = Value::Map({{"hp", figure.life}, {"hpMax", figure.fullLife}});
    if (figure.isGuest) Tell(103, "PropsSync", Value::Map({{"extraAttr", life}}), figure.id);
    Tell(9, "EntityInterest", Value::Map({{"eid", figure.id}, {"hp", figure.life}, {"hpMax", figure.fullLife}}));
}

// Players.

void Valley::Enter(const Value& guest) {
    int64_t id = guest["id"].ToLong();
    for (auto& [other, figure] : mFigures)
        if (other != id && !figure.isGuest && figure.IsAlive()) Tell(1, "EntityAdd", Described(figure), id);
    Figure& figure = mFigures[id];
    bool isNew = figure.id == 0;
    figure.id = id;
    figure.etype = PLAYER;
    figure.name = guest["name"].text();
    figure.config = guest["prof"].ToInt();
    figure.model = Row("player", figure.config)["modelId"].ToInt();
    figure.level = std::max(guest["level"].ToInt(), GUEST_LEVEL);
    figure.isGuest = true;
    figure.fullLife = Row("level_attribute", figure.level)["base_hpMax"].ToLong();
    if (isNew) figure.life = figure.fullLife;
    Tell(103, "PropsSync", Value::Map({{"extraAttr", Value::Map({{"level", figure.level}, {"pkMode", PEACE}})}}), id);
    TellLife(figure);
}

void Valley::Raise(int64_t guest, int32_t level) {
    Figure* hero = Find(guest);
    const Value& row = Row("level_attribute", level);
    if (!hero || level <= hero->level || row.IsNone()) return;
    int64_t gained = row["base_hpMax"].ToLong() - hero->fullLife;
    hero->level = level;
    hero->fullLife += gained;
    Tell(103, "PropsSync", Value::Map({{"extraAttr", Value::Map({{"level", level}})}}), guest);
    Heal(guest, gained);
}

void Valley::Move(int64_t guest, const Value& request) {
    Figure* hero = Find(guest);
    if (!hero) return;
    hero->pos = FromHundredths(request["curpos"]);
    hero->target = hero->told = FromHundredths(request["tarpos"]);
    hero->speed = request["speed"].ToFloat() * 0.01f;
}

void Valley::Give(int64_t guest, const Value& row) {
    Figure* hero = FindAlive(guest);
    if (!hero) return;
    int32_t buff = row["buffId"].ToInt();
    int64_t life = row["life"].ToLong();
    if (buff == 0) return Heal(guest, life);
    AddBuff(*hero, buff);
    int32_t duration = Row("buff", buff)["duration"].ToInt();
    for (int32_t second = 1; life > 0 && second <= duration; ++second)    // a part of the life each second of the buff
        Later(second, [this, guest, bit = life / duration] { Heal(guest, bit); });
}

void Valley::AddBuff(Figure& figure, int32_t buff) {
    int32_t duration = Row("buff", buff)["duration"].ToInt();
    figure.buffs[buff] = mNow + duration;
    if (buff == SHIELD) figure.shield = figure.fullLife / 5;
    Tell(11, "BuffAdd",
         Value::Map({{"eid", figure.id},
                     {"info", Value::Map({{"id", buff},
                                          {"curLayer", 1},
                                          {"totalTick", 0},
                                          {"duration", duration * 1000},
                                          {"creator", figure.id}})}}));
    Later(duration, [this, id = figure.id, buff] {
        Figure* owner = Find(id);
        if (!owner) return;
        auto end = owner->buffs.find(buff);
        if (end != owner->buffs.end() && end->second <= mNow) RemoveBuff(*owner, buff);    // else renewed
    });
}

void Valley::RemoveBuff(Figure& figure, int32_t buff) {
    figure.buffs.erase(buff);
    Tell(12, "BuffRemove", Value::Map({{"eid", figure.id}, {"id", buff}}));
}

void Valley::Heal(int64_t id, int64_t life) {
    Figure* figure = FindAlive(id);
    if (!figure) return;
    figure->life = std::min(figure->life + life, figure->fullLife);
    TellLife(*figure);
}

// A client sends the targets that its hero's check box has found. Those too far away aren't hit.
Value Valley::Strike(int64_t guest, const Value& request) {
    Value answer = Value::Map({{"time", request["time"]}, {"retcode", 1}});
    Figure* hero = FindAlive(guest);
    if (!hero) return answer;
    hero->pos = hero->target = FromHundredths(request["pos"]);
    std::vector<int64_t> targets;
    for (auto& target : request["tars"].list()) targets.push_back(target.ToLong());
    int32_t skill = request["skill"].ToInt(), step = request["step"].ToInt(), bullet = request["bullet"].ToInt();
    if (step == 1 && bullet == 0) Give(guest, Row("skill_button", skill));    // once for each use
    Hit(*hero, skill, step, bullet, targets);
    answer.Set("retcode", 0);
    return answer;
}

Valley::Figure* Valley::Find(int64_t id) {
    auto found = mFigures.find(id);
    return found == mFigures.end() ? nullptr : &found->second;
}

Valley::Figure* Valley::FindAlive(int64_t id) {
    Figure* figure = Find(id);
    return figure && figure->IsAlive() ? figure : nullptr;
}

// Figures that the server moves.

const Valley::Figure* Valley::FindGuest() const {
    for (auto& [id, figure] : mFigures)
        if (figure.isGuest) return &figure;
    return nullptr;
}

void Valley::Step() {
    if (!FindGuest()) return;
    mNow += STEP;
    while (!mLater.empty() && mLater.begin()->first <= mNow) {
        auto work = std::move(mLater.begin()->second);
        mLater.erase(mLater.begin());
        work();
    }
    for (auto& [id, figure] : mFigures) {
        if (figure.pos != figure.target) {
            figure.pos = MoveTowards(figure.pos, figure.told, figure.speed * float(STEP));
            figure.walkedAt = mNow;
        }
        if (figure.isGuest) continue;
        if (figure.IsAlive() && mNow >= figure.busyUntil) Act(figure);
        bool hasMore = figure.pos != figure.target && figure.told != figure.target;
        if (hasMore && Distance(figure.pos, figure.told) < figure.speed * EARLY) TellWay(figure);
    }
}

Valley::Figure* Valley::FindFoe(const Figure& figure) {
    Figure* nearest = nullptr;
    const Vector3& center = figure.etype == PLAYER ? FindGuest()->pos : figure.home;
    if (figure.skills.empty() || FlatDistance(figure.pos, center) > LEASH) return nullptr;
    for (auto& [id, other] : mFigures) {
        bool isFoe = other.IsAlive() && other.fullLife > 0 && (other.etype == MONSTER) != (figure.etype == MONSTER);
        if (!isFoe || FlatDistance(figure.pos, other.pos) > SIGHT) continue;
        if (!nearest || FlatDistance(figure.pos, other.pos) < FlatDistance(figure.pos, nearest->pos)) nearest = &other;
    }
    return nearest;
}

void Valley::Act(Figure& figure) {
    if (figure.etype == PLAYER) {    // Ilsa stays beside the first player, on the side that the camera shows
        Vector3 beside = FindGuest()->pos + Vector3(-3, 0, 1.8f);
        if (FlatDistance(figure.pos, beside) > 2.5f) {
            if (FlatDistance(figure.target, beside) > 1) Walk(figure, beside, FOLLOW);
            return;
        }
    }
    float speed = Row("monster", figure.config)["base_speed"].ToFloat();
    if (Figure* foe = FindFoe(figure)) {
        float distance = FlatDistance(figure.pos, foe->pos);
        bool isInside = distance < INSIDE;                                  // as after a leap
        if (figure.etype == MONSTER && (distance > REACH || isInside)) {    // Ilsa shoots as far as she sees
            Vector3 target = PlaceBeside(*foe, figure);
            if (FlatDistance(target, figure.target) > 0.5f) Walk(figure, target, speed);
            if (isInside) figure.busyUntil = mNow + 0.5;    // it steps back before it strikes
            return;
        }
        if (figure.pos != figure.target) return;
        Vector3 ahead = Way(figure.pos, foe->pos);
        if (glm::dot(figure.forward, ahead) < 0.5f) return Walk(figure, figure.pos + ahead * TURN, SLOWLY);
        if (mNow < figure.walkedAt + LATE) return;    // a client may still show it on its way
        for (size_t i = figure.skills.size(); i-- > 0;)
            if (figure.ready[figure.skills[i]] <= mNow) return UseSkill(figure, figure.skills[i], *foe);
        return;
    }
    if (figure.etype != MONSTER || figure.pos != figure.target) return;
    Walk(figure, Around(figure.home, float(Random(0, 2.5))), speed);
    figure.busyUntil = mNow + Random(3, 7);
}

Vector3 Valley::PlaceBeside(const Figure& foe, const Figure& monster) const {
    Vector3 nearest;
    float least = 1000;
    for (float angle = 0.3f; angle < 3; angle += 0.42f) {    // half a circle, on the side that the camera shows
        Vector3 place = foe.pos + Vector3(std::cos(angle), 0, std::sin(angle)) * (REACH * 0.8f);
        bool isTaken = std::ranges::any_of(mFigures, [&](auto& each) {
            const Figure& other = each.second;
            return &other != &monster && other.IsAlive() && FlatDistance(other.target, place) < INSIDE;
        });
        float way = FlatDistance(monster.pos, place) + (isTaken || BesideTrees(place) != place ? 100 : 0);
        if (way < least) least = way, nearest = place;
    }
    return nearest;
}

Vector3 Valley::BesideTrees(const Vector3& place) const {
    for (auto& tree : mTrees)
        if (float distance = FlatDistance(tree, place); distance < TRUNK)
            return place + Way(tree, place) * (TRUNK - distance);
    return place;
}

Vector3 Valley::WayPoint(const Vector3& from, const Vector3& to) const {
    Vector3 way = Way(from, to), side(-way.z, 0, way.x), first = to;
    float nearest = FlatDistance(from, to);
    for (auto& tree : mTrees) {
        float along = glm::dot(tree - from, way), aside = glm::dot(tree - from, side);
        if (along < 0 || along > nearest || std::abs(aside) > TRUNK * 0.95f) continue;
        nearest = along;
        first = from + way * along + side * (aside + (aside > 0 ? -TRUNK : TRUNK) * 1.2f);
    }
    return first;
}

void Valley::Walk(Figure& figure, const Vector3& target, float speed) {
    if (speed <= 0) return;    // a monster that stands still
    figure.target = BesideTrees(target);
    figure.pos.y = target.y;    // ways are level here, and clients put everybody on the ground
    figure.speed = speed;
    figure.forward = Way(figure.pos, target);
    figure.told = figure.pos;
}

void Valley::TellWay(Figure& figure) {
    figure.told = MoveTowards(figure.pos, WayPoint(figure.pos, figure.target), PIECE);
    Value message = Value::Map({{"eid", figure.id}, {"speed", Hundredths(figure.speed)}, {"isSkilling", 0}});
    Write(message, "cur", figure.pos);
    Write(message, "tar", MoveTowards(figure.told, figure.pos, figure.speed * AHEAD));
    Tell(3, "EntityMove", message);
}

void Valley::UseSkill(Figure& figure, int32_t skill, Figure& foe) {
    const Value& motion = MotionOf(figure.model, skill);
    const Value& shot = motion["bullet"][0];
    float distance = FlatDistance(figure.pos, foe.pos);
    double check =
        shot.IsNone() ? motion["checkBox"][0]["time"].ToDouble() : shot["time"].ToDouble() + distance / SHOT_SPEED;
    double end = shot.IsNone() ? motion["hitBox"][0]["time"].ToDouble() / HIT_SHARE : SHOT_LENGTH;
    figure.target = figure.pos;
    figure.forward = Way(figure.pos, foe.pos);
    figure.ready[skill] = mNow + Row("expression_skill", skill)["skillCD"].ToDouble();
    figure.busyUntil = mNow + end + Random(0.4, 1.4);

    Value message = Value::Map({{"eid", figure.id}, {"exprId", skill}, {"tars", Value::List({foe.id})}});
    Write(message, "pos", figure.pos);
    Write(message, "forward", figure.forward);
    Tell(10, "EntitySkillNew", message);
    Later(check, [this, id = figure.id, skill, bullet = shot["bulletId"].ToInt(), foe = foe.id] {
        const Figure& attacker = mFigures.at(id);
        if (attacker.IsAlive()) Hit(attacker, skill, 1, bullet, {foe});
    });
}

int64_t Valley::StrengthOf(int32_t skill) const {
    const Value& row = Row("expression_skill", skill);
    int32_t first = std::max(row["headInputSkill"].ToInt(), row["headPartSkill"].ToInt());
    for (auto& [key, level] : mTables.at("initiative_skill_level").map())
        if (level["exprId"].ToInt() == (first ? first : skill) && level["level"].ToInt() == 1)
            return level["damageMultiple"].ToLong();
    return 10000;
}

void Valley::Hit(const Figure& attacker, int32_t skill, int32_t step, int32_t bullet,
                 const std::vector<int64_t>& targets) {
    double wait = 0.15;    // seconds from the check box to the first hit, as in the motions
    Value hits = Value::List();
    for (int64_t id : targets) {
        Figure* found = FindAlive(id);
        if (!found || found->fullLife == 0) continue;
        Figure& target = *found;
        bool isFoe = (target.etype == MONSTER) != (attacker.etype == MONSTER);
        if (!isFoe || FlatDistance(attacker.pos, target.pos) > (bullet ? 20 : 7)) continue;
        // A monster loses clientConsumeHp / 10000 of its life, others 5 / 10000 of it.
        int64_t share = target.etype == MONSTER ? Row("monster", target.config)["clientConsumeHp"].ToLong() : 5;
        int64_t damage = (target.fullLife * share / 10000 + int64_t(Random(1, 50))) * StrengthOf(skill) / 10000;
        bool isCritical = Random(0, 1) < 0.15;
        if (isCritical) damage *= 2;
        if (target.buffs.count(SHIELD)) {
            int64_t held = std::min(target.shield, damage);
            damage -= held;
            target.shield -= held;
            if (target.shield == 0) RemoveBuff(target, SHIELD);
        }
        hits.Add(Value::Map({{"eid", id}, {"damage", damage}, {"isCrit", isCritical}, {"isImmune", damage == 0}}));
        Later(wait, [this, id, damage] { Hurt(id, damage); });
    }
    if (hits.size() == 0) return;
    Tell(122, "EntityDamage",
         Value::Map({{"eid", attacker.id},
                     {"exprId", skill},
                     {"step", step},
                     {"bullet", bullet},
                     {"modelId", attacker.model},
                     {"list", hits}}));
}

void Valley::Hurt(int64_t id, int64_t damage) {
    Figure* found = FindAlive(id);
    if (!found) return;
    Figure& figure = *found;
    figure.life = std::max<int64_t>(figure.life - damage, 0);
    figure.hurtAt = mNow;
    TellLife(figure);
    if (figure.IsAlive()) return;
    figure.target = figure.pos;
    Tell(6, "EntityDie", Value::Map({{"eid", id}, {"isSoul", 0}}));
    bool isPlayer = figure.etype == PLAYER;    // players revive where they fell; others are removed first
    if (!isPlayer) Later(FALLEN, [this, id] { Tell(2, "EntityDel", Value::Map({{"eid", id}})); });
    Later(isPlayer ? FALLEN : FALLEN + AWAY, [this, id] {
        if (Figure* fallen = Find(id)) Revive(*fallen);
    });
}

// Heals those who haven't been hurt for a while, by a twentieth of their life each second.
void Valley::Recover() {
    for (auto& [id, figure] : mFigures) {
        if (!figure.IsAlive() || figure.life >= figure.fullLife || mNow < figure.hurtAt + 5) continue;
        figure.life = std::min(figure.fullLife, figure.life + figure.fullLife / 20);
        TellLife(figure);
    }
    Later(1, [this] { Recover(); });
}

void Valley::Revive(Figure& figure) {
    figure.life = figure.fullLife;
    figure.busyUntil = mNow + APPEAR;
    if (figure.etype == PLAYER) {
        Tell(7, "EntityRevive", Value::Map({{"eid", figure.id}}));
        return TellLife(figure);
    }
    figure.pos = figure.target = figure.home;
    Tell(1, "EntityAdd", Described(figure));
}

}
