#include "scene/EntityFactory.h"

#include "data/EntityDefine.h"
#include "entities/BulletEntity.h"
#include "entities/DeputyEntity.h"
#include "entities/DoodadEntity.h"
#include "entities/DropEntity.h"
#include "entities/FollowEntity.h"
#include "entities/HeroEntity.h"
#include "entities/LootEntity.h"
#include "entities/MonsterEntity.h"
#include "entities/NpcEntity.h"
#include "entities/OutlookEntity.h"
#include "entities/OutlookFightEntity.h"
#include "entities/PetEntity.h"
#include "entities/PlantEntity.h"

namespace Orvane {

std::shared_ptr<BaseEntity> EntityFactory::Create(int32_t etype) {
    switch (etype) {
        case EntityType::PLAYER: return Make<PlayerEntity>();
        case EntityType::MONSTER: return Make<MonsterEntity>();
        case EntityType::BULLET: return Make<BulletEntity>();
        case EntityType::DOODAD: return Make<DoodadEntity>();
        case EntityType::DROP: return Make<DropEntity>();
        case EntityType::HERO: return Make<HeroEntity>();
        case EntityType::NPC: return Make<NpcEntity>();
        case EntityType::PLANT: return Make<PlantEntity>();
        case EntityType::HERO_BULLET: return Make<HeroBulletEntity>();
        case EntityType::LOOK: return Make<OutlookEntity>();
        case EntityType::PET: return Make<PetEntity>();
        case EntityType::DEPUTY: return Make<DeputyEntity>();
        case EntityType::FOLLOW: return Make<FollowEntity>();
        case EntityType::OUTLOOK_FIGHT: return Make<OutlookFightEntity>();
        case EntityType::LOOT: return Make<LootEntity>();
        default: return nullptr;
    }
}

}
