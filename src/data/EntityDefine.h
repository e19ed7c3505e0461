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

// What an entity does; its state machine has a state for each; scripts and the server use the numbers.
struct EntityState {
    enum : int32_t {
        Stand = 1,
        Run = 2,
        Skill = 3,
        Rigidity = 4,
        RigiditySlight = 5,
        Float = 6,
        Fly = 7,
        FloorDown = 8,
        Climbup = 9,
        Die = 10,
        Stun = 11,
        Frozen = 12,
        Sprint = 13,
        Appear = 14,
        Show = 15,
        DisAppear = 16,
        Collect = 17,
        Meditation = 18,
        Emoji = 19,
        Jump = 20,
        Dance = 21,
        Throne = 22
    };
};

// Who decides about buffs, features, damage and recovery: the client itself, or the server.
enum class EntityMode : int32_t { SINGLE = 0, MULT = 1, NONE = 2 };

enum class Camp : int32_t {    // who fights whom; entities of camp None have no enemies and are nobody's enemy
    Unknown = -1,
    None = 0,
    Player = 1,
    Monster = 2,
    Npc = 3,
    Doodad = 4,
    Loot = 5,
    Plant = 6,
    Pet = 7,
    Deputy = 8,
    Drop = 9,
    Reverse = 20,
    Yan = 21,
    Huang = 22,
    TowerAttack = 23,
    League = 30
};

enum class PkMode : int32_t { Free = 0, Peace = 1, Family = 2, Kill = 3, Special = 4 };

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
