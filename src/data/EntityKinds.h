#pragma once
#include "base/Vector.h"
#include "data/OwnedData.h"

// The entities that don't fight.
namespace Orvane {

class DoodadData : public EntityData {
    using EntityData::EntityData;
};
class NpcData : public EntityData {
    using EntityData::EntityData;
};
class LookData : public EntityData {
    using EntityData::EntityData;
};

class DropData : public EntityData {
public:
    using EntityData::EntityData;
    void OnCreate() override;
    void Init() override;
    void UpdatePropData() override;
    int64_t ownerId() const;
    const Vector3& beginPos() const;
};

class PlantData : public EntityData {
public:
    using EntityData::EntityData;
    void OnCreate() override;
    void UpdatePropData() override;
};

class LootData : public EntityData {
public:
    using EntityData::EntityData;
    void OnCreate() override;
    void Init() override;
    bool isForbid() const override { return true; }

    std::shared_ptr<class LootStateHandler> mLootStateHandler;
};

// A worn thing that follows its owner as an entity of its own.
class FollowData : public OwnedData<EntityData> {
public:
    using OwnedData::OwnedData;
    void OnCreate() override;
    int64_t belongID() const override;
};

}
