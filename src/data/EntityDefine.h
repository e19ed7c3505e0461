#pragma once
#include <cstdint>

namespace Orvane {

struct EntityType {    // `etype` of the core record
    enum : int32_t {
        PLAYER = 1,
        MONSTER = 2,
        BULLET = 3,
        DOODAD = 4,
        DROP = 5,
        HERO = 6,
        NPC = 8,
        PLANT = 9,
        HERO_BULLET = 10,
        LOOK = 11,
        PET = 12,
        DEPUTY = 13,
        FOLLOW = 14,
        OUTLOOK_FIGHT = 15,
        LOOT = 20
    };
};

struct EntityState {    // what an entity does; its state machine has a state for each
    enum : int32_t {
        Stand = 1,
        Run,
        Skill,
        Rigidity,
        RigiditySlight,
        Float,
        Fly,
        FloorDown,
        Climbup,
        Die,
        Stun,
        Frozen,
        Sprint,
        Appear,
        Show,
        DisAppear,
        Collect,
        Meditation,
        Emoji,
        Jump,
        Dance,
        Throne
    };
};

// Who decides about buffs, features, damage and recovery: the client itself, or the server.
enum class EntityMode : int32_t { SINGLE, MULT, NONE };

enum class Camp : int32_t {    // those of None take no side
    Unknown = -1,
    None,
    Player,
    Monster,
    Npc,
    Doodad,
    Loot,
    Plant,
    Pet,
    Deputy,
    Drop,
    Reverse = 20,
    Yan,
    Huang,
    TowerAttack,
    League = 30
};

enum class PkMode : int32_t { Free, Peace, Family, Kill, Special };

// The names of the nodes in an entity's tree.
struct DataDefine {
    static constexpr const char* Root = "root";
    static constexpr const char* Core = "core";
    static constexpr const char* Pos = "pos";
    static constexpr const char* Forward = "forward";
    static constexpr const char* CreateHandler = "createHandler";
    static constexpr const char* DelHandler = "delHandler";
    static constexpr const char* MoveHandler = "moveHandler";
    static constexpr const char* DieHandler = "dieHandler";
    static constexpr const char* RollHandler = "rollHandler";
    static constexpr const char* FadeHandler = "fadeHandler";
    static constexpr const char* SkillHandler = "skillHandler";
    static constexpr const char* RotateHandler = "rotateHandler";
    static constexpr const char* FlyHandler = "flyHandler";
    static constexpr const char* LootStateHandler = "lootStateHnadler";
    static constexpr const char* Prop = "prop";
    static constexpr const char* ChangeProp = "changeProp";
    static constexpr const char* Feature = "feature";
    static constexpr const char* Buff = "buff";
    static constexpr const char* BuffNotify = "buffNotify";
    static constexpr const char* State = "state";
    static constexpr const char* Effect = "effect";
    static constexpr const char* Model = "model";
    static constexpr const char* OutLook = "outlook";
    static constexpr const char* Stick = "stick";
    static constexpr const char* Click = "clickGround";
    static constexpr const char* Jump = "jump";
    static constexpr const char* Damage = "damage";
    static constexpr const char* CosPlay = "cosplay";
    static constexpr const char* AoiSkill = "aoiSkill";
    static constexpr const char* AttackBox = "attackBox";
    static constexpr const char* BehitBox = "behitBox";
    static constexpr const char* SpecialSkill = "specialSkill";
    static constexpr const char* SkillCD = "skillCD";
    static constexpr const char* GestSkill = "gestSkill";
};

}
