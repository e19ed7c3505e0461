/*
 * Covers positions and hit boxes, the data that ties an entity to its place and to the damage
 * dealt there. Position changes are told only while somebody is interested, and the list made for
 * the scripts is borrowed from a pool. Searches for neighbours are kept for a short time instead
 * of being repeated on each call. Damage waits in the attacker's box, is taken out in shares, and
 * whatever remains is dealt when the box is cleared.
 */
#include "data/VectorData.h"

#include <gtest/gtest.h>

#include "data/HitBoxData.h"
#include "support/World.h"

using namespace Orvane;

TEST(VectorData, TellsOfRealChangesWhenSomebodyLooks) {
    PosData pos;
    Ear ear(&pos);
    // Steps this small on every axis are dropped, so the position stays at zero.
    pos.SetPos(0.005f, 0, 0.009f);
    EXPECT_EQ(pos.GetPos(), Vector3());
    for (float x : {0.01f, 1.0f, 2.0f}) pos.SetPos(x, 0, 0);
    EXPECT_EQ(ear.Take(), 0);
    // Moves made while the state was off are told once, when it is switched on. Switching it on
    // again with no move in between tells nothing.
    pos.set_aysnState(true);
    pos.set_aysnState(true);
    EXPECT_EQ(ear.Take(), 1);
    pos.set_aysnState(false);
    pos.set_aysnState(true);
    EXPECT_EQ(ear.Take(), 0) << "nothing was pending";
    pos.SetPos(3, 4, 5);
    EXPECT_EQ(ear.Take(), 1);

    pos.set_id(7);
    auto& list = pos.GetAysnPosData();
    pos.SetPos(6, 4, 5);
    // The second call refreshes the same list in place, so the reference taken before the move
    // shows x = 6 afterwards. The id comes first, then the axes under the keys 1 to 3.
    EXPECT_EQ(&pos.GetAysnPosData(), &list);
    std::string text;
    for (auto& pair : list) text += pair->key + "=" + pair->value.ToText() + " ";
    EXPECT_EQ(text, "id=7 1=6 2=4 3=5 ");
}

TEST(VectorData, GivesItsListBackHoweverItEnds) {
    {
        PosData pos;
        pos.GetAysnPosData();
    }
    // Destroying the position must return the list it borrowed. Without that the pool would lack
    // it and each position would cost a new list.
    EXPECT_EQ(VxKeyValuePool::listPools.size(), 1u);
}

TEST(PosData, LooksAroundNowAndThen) {
    World world;
    PosData* pos = world.AddPlayer(1)->GetPosData();
    world.AddMonster(2, {0, 14, 0});
    MonsterData* walker = world.AddMonster(3, {16, 0, 0});
    // An argument of 0 leaves the usual radius in force, which takes in the monster at 14 but not
    // the one at 16. The searching entity is in its own list.
    EXPECT_EQ(pos->GetAroundList(0), (std::vector<int64_t>{1, 2}));
    EXPECT_EQ(world.datas().GetEntityData(2)->GetPosData()->toHeroDis, 14);
    walker->coreData->set_position(RIGHT);
    Frame::Run(0.1);
    // Only 0.1 seconds have passed, so the old list comes back: neither the wider radius of 30 nor
    // the move of monster 3 has an effect yet. After 0.25 seconds it is searched again, now within
    // 5.
    EXPECT_EQ(pos->GetAroundList(30).size(), 2u);
    Frame::Run(0.15);
    EXPECT_EQ(pos->GetAroundList(5), (std::vector<int64_t>{1, 3}));
}

TEST(HurtData, IsTakenOffInShares) {
    // Each share is cut from the original total, not from the rest: 100 * 0.3 gives 30 three
    // times, then the last 10, then -1 for nothing left. With 7 * 0.5 the fraction is dropped,
    // giving 3, 3 and 1. A total of 0 keeps giving 0.
    struct {
        int32_t total;
        float rate;
        std::vector<int32_t> shares;
    } cases[] = {{100, 0.3f, {30, 30, 30, 10, -1}}, {7, 0.5f, {3, 3, 1, -1}}, {0, 0.5f, {0, 0}}};
    for (auto& c : cases) {
        HurtData hurt(c.total, {});
        for (int32_t share : c.shares) EXPECT_EQ(hurt.GetDamage(c.rate), share) << c.total;
        EXPECT_FALSE(hurt.IsHaveDamage());
    }
}

TEST(HitBoxData, GoesWithItsEntity) {
    World world;
    MonsterData* monster = world.AddMonster(2, {10, 0, 0});
    BeHitBoxData& box = *monster->coreData->behitBox;
    EXPECT_FALSE(box.IsCollide({{10, 0, 0}, {1, 1, 1}})) << "it has no size yet";
    box.SetBound({{11, 2, 0}, {1, 1, 1}});
    monster->coreData->set_position({0, 5, 0});
    // The box keeps its sideways distance of 1 from the monster when it moves from x = 10 to 0. In
    // height it is centred on the monster's own 5 and reaches further than the bound that was set.
    EXPECT_EQ(box.GetBound(), (Bounds{{1, 5, 0}, {1, 11, 1}}));
    // The second vector holds half sizes: centres 2 apart with 1 + 1 just touch, while 2.1 apart
    // they do not. A box with hardly any size never collides, even in the middle.
    EXPECT_TRUE(box.IsCollide({{3, 5, 0}, {1, 1, 1}})) << "touching";
    EXPECT_FALSE(box.IsCollide({{3.1f, 5, 0}, {1, 1, 1}}));
    EXPECT_FALSE(box.IsCollide({{1, 5, 0}, {0, 0, 0.00005f}}));
    EXPECT_EQ(box.targetMotion(), "rigidity_slight");
}

TEST(HitBoxData, ClearDamageAppliesWhatIsLeft) {
    World world;
    BulletData* bullet = world.AddOwned<BulletData, BulletCoreData>(EntityType::BULLET, 5, 1);
    MonsterData* target = world.AddMonster(2);
    world.Add<NpcData>(EntityType::NPC, 3);
    HitBoxData& box = *bullet->coreData->attackBox;
    box.belongType = EntityType::BULLET;
    box.AddDamage(2, 100, {.isCrit = true, .pvpAttr = 4});
    // A second entry for the same target does not add up: the first keeps its 100 and its crit.
    // After a share of 0.7 just 30 are left to deal, not 37.
    box.AddDamage(2, 7);
    // Target 3 is an NPC and 4 does not exist, so clearing has to get past entries that cannot be
    // hit.
    for (int64_t id : {3, 4}) box.AddDamage(id, 50);
    box.GetDamage(2)->GetDamage(0.7f);

    struct Striker : Living {    // adds new damage when it is told of a hit
        HitBoxData& box;
        BeHitBoxData& hit;
        int32_t hurt = 0;
        Striker(HitBoxData& box, BeHitBoxData& hit) : box(box), hit(hit) { hit.Bind(Bind<&Striker::On>(this)); }
        void On(VxData*) {
            hurt += hit.hurt;
            // Changes the box in the middle of ClearDamage. The new entry must neither be dealt in
            // the same pass, which would go on forever, nor be lost, so one entry for target 2 is
            // expected afterwards.
            box.AddDamage(2, 9);
        }
    } striker(box, *target->coreData->behitBox);
    box.ClearDamage();
    EXPECT_EQ(striker.hurt, 30);
    // The hit is credited to the bullet's owner 1, not to the bullet 5.
    EXPECT_EQ(striker.hit.hitId, 1);
    EXPECT_TRUE(striker.hit.isCrit && striker.hit.isShake && striker.hit.isShowDamage &&
                !striker.hit.isShowBehitEffect);
    EXPECT_EQ(striker.hit.pvpAttr, 4);
    ASSERT_EQ(box.damageList.size(), 1u);
    EXPECT_EQ(box.damageList[0].first, 2);
}
