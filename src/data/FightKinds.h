#pragma once
#include "data/OwnedData.h"

// Data of the fighting entities, except players and the hero.
namespace Orvane {

// Base of monsters and of entities that only fight for show.
class SpawnData : public FightData {
public:
    using FightData::FightData;
    void OnCreate() override;
    void UpdatePropData() override;
    int32_t initState() const;    // an EntityState: Appear or Stand

    // It has been decided whether the dead body is thrown away, and whether it is.
    bool isDeathFlyCheck = false, isNeedDeathFly = false;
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

// Base of pets and deputies, which fight for a player.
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
