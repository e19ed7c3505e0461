#pragma once
#include "data/OwnedData.h"

// The entities that fight, but for players.
namespace Orvane {

// Monsters, and those who only fight for show.
class SpawnData : public FightData {
public:
    using FightData::FightData;
    void OnCreate() override;
    void UpdatePropData() override;
    int32_t initState() const;    // an EntityState: Appear or Stand

    bool isDeathFlyCheck = false, isNeedDeathFly = false;    // whether its body flies away is decided, and how
};

class MonsterData : public SpawnData {
public:
    using SpawnData::SpawnData;
    bool IsEnemy(EntityData* target) override;
};

class OutlookFightData : public SpawnData {
public:
    using SpawnData::SpawnData;
    bool IsEnemy(EntityData* target) override;
};

// Those who fight for a player.
class HelperData : public FightData {
public:
    using FightData::FightData;
    void OnCreate() override;
    void UpdatePropData() override;
};

class PetData : public OwnedData<HelperData> {
public:
    using OwnedData::OwnedData;
    void OnCreate() override;
    void Init() override;
    int64_t belongID() const override;
    bool IsEnemy(EntityData* target) override;
};

class DeputyData : public HelperData {
public:
    using HelperData::HelperData;
    void OnCreate() override;
    void Init() override;
    void UpdatePropData() override;
    bool IsEnemy(EntityData* target) override;
};

class BulletData : public FightData {
public:
    using FightData::FightData;
    void OnCreate() override;
    void Init() override;
    bool isForbid() const override { return true; }
    int64_t belongID() const;    // who shot it
    bool IsEnemy(EntityData* target) override;
};

}
