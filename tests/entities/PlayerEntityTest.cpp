/*
 * Drives a player the way the servers do and checks that state, place, mount, throne, shape and
 * clothes agree afterwards. Enter makes the player and has to come before Set and Hit, which write
 * to his data. The tests then change properties or handlers, let frames of 0.02 seconds pass for
 * loading and moving, and compare the data's flags with what the view shows. Many run the same
 * steps in several orders, or with the player out of view, because messages may come at any time.
 */
#include "entities/PlayerEntity.h"

#include "base/Text.h"
#include "components/Part.h"
#include "components/PlayerModel.h"
#include "components/VxAnimation.h"
#include "data/ActionConfig.h"
#include "data/BuffData.h"
#include "data/OutLookData.h"
#include "data/StateData.h"
#include "entities/Stage.h"
#include "entities/StateParam.h"

using namespace Orvane;
using S = EntityState;

namespace {
// STAG, THRONE and SWORD are ids of magical things, while STAG_MODEL is a row of the "model"
// table. The stag therefore has two numbers that can't stand in for each other.
constexpr int32_t STAG = 1401, STAG_MODEL = 501, THRONE = 1501, SWORD = 1101, BOARS_SHAPE = 6;
constexpr int32_t LONG_JUMP = 2;    // its way takes longer than its motion

struct PlayerEntityTest : testing::Test, Stage {
    PlayerData* player = nullptr;
    // Jump 1 has two parts of 0.2 seconds, up to {2, 1, 0} and down to {4, 0, 0}. Jump 2 has a
    // single part of 2 seconds. Both end at {4, 0, 0} when they start from the origin, so the
    // tests can expect the same place.
    PlayerEntityTest() : Stage({"config", "player", "magical_list", "buff", "buff_effect", "monster"}) {
        SetTable("jump_path", R"({"1": [{"continueTime": 0.2, "downPos": [2, 1, 0], "jumpMotion": 0},
                                        {"continueTime": 0.2, "downPos": [4, 0, 0], "jumpMotion": 1}],
                                  "2": [{"continueTime": 2, "downPos": [4, 0, 0], "jumpMotion": 0}]})");
    }
    // Fills in player, which is null until then, and lets five frames pass so that the model can
    // load before a test begins.
    PlayerEntity& Enter() {
        auto core = Make<PlayerCoreData>();
        core->etype = EntityType::PLAYER;
        core->set_id(7);
        core->prof = 1;
        core->magicalList = {STAG, SWORD};
        core->propExtras = ValueMap{{"hpMax", 100}, {"hp", 100}};
        player = dynamic_cast<PlayerData*>(Add(core));
        auto& view = Show<PlayerEntity>(player);
        Pass(0.02, 5);
        return view;
    }
    void Set(const char* prop, Value value) { player->coreProp->SetProp(prop, std::move(value)); }
    // Sends a hit of which nothing but the name of the reaction is set, so that name alone decides
    // what it does to the player.
    void Hit(const char* reaction) {
        auto box = std::make_shared<HitBoxStruct>();
        box->targetMotion = reaction;
        player->coreData->behitBox->Damage({.hitBoxConfig = box});
    }
    bool IsOnMount(const PlayerEntity& view) { return view.transform()->Find("mount") != nullptr; }
};
}

TEST_F(PlayerEntityTest, MountsAndDismounts) {
    PlayerEntity& view = Enter();
    Set("rideId", 1);
    // The mount has yet to load. The player counts as riding when it is there, not when rideId
    // changes.
    EXPECT_FALSE(player->isRide);
    Pass(0.02, 3);
    EXPECT_TRUE(player->isRide && IsOnMount(view));
    // Refreshing the outlook during a ride must not take the rider off.
    player->outlook->DirtyData();
    Pass(0.02, 3);
    EXPECT_TRUE(player->isRide && IsOnMount(view));
    Set("impart", 1);
    // No frame passes before this check: meditating ends the ride at once, though rideId is still
    // 1.
    EXPECT_FALSE(player->isRide || IsOnMount(view));
    player->outlook->DirtyData();    // a player can't mount while meditating
    Pass(0.02, 3);
    EXPECT_FALSE(IsOnMount(view));

    Set("impart", 0);
    Set("rideId", 0);
    Set("rideId", 1);
    // The load that was begun by the line before may still finish. Its mount must then be dropped,
    // or the player would ride against his own data.
    Set("rideId", 0);    // before the mount is loaded
    Pass(0.02, 5);
    EXPECT_FALSE(player->isRide || IsOnMount(view));
}

TEST_F(PlayerEntityTest, GetsTheDefaultMountForOneThatIsMissing) {
    PlayerEntity& view = Enter();
    std::string missing = ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", 201));
    player->outlook->set_rideModelId(201);
    Set("rideId", 1);
    // The test reports the failure itself instead of waiting for a loader. The answer true means
    // that the default has taken the place of the missing model, which the next check reads from
    // the outlook; the default itself gets false.
    EXPECT_TRUE(view.LoadError(missing));
    EXPECT_EQ(player->outlook->rideModelId(), STAG_MODEL);
    Pass(0.02, 3);
    EXPECT_TRUE(player->isRide);
    EXPECT_FALSE(view.LoadError(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", STAG_MODEL))));
}

// A light hit neither ends riding nor prevents mounting.
TEST_F(PlayerEntityTest, RidesThroughLightHits) {
    PlayerEntity& view = Enter();
    Set("rideId", 1);
    // This hit comes while the mount is still loading and the next one during the ride, so both
    // halves of the rule are tested. The last hit, "float", throws the rider off without a frame
    // passing.
    Hit("rigidity_slight");
    Pass(0.02, 5);
    EXPECT_TRUE(player->isRide);
    Hit("rigidity");
    EXPECT_TRUE(player->isRide && IsOnMount(view));
    Hit("float");
    EXPECT_FALSE(player->isRide || IsOnMount(view));
}

// Each model has parts of its own.
TEST_F(PlayerEntityTest, WearsTheSameOnAnotherModel) {
    PlayerEntity& view = Enter();
    auto sword = [&] { return dynamic_cast<PlayerModel&>(*view.GetComponent("model")).PathOf(Part::L_WEAPON); };
    std::string worn = sword();
    // Without this check the comparisons below would also hold for a player who never had a sword,
    // as two empty paths are equal.
    EXPECT_NE(worn, "");
    Set("subProf", 2);
    EXPECT_EQ(sword(), worn);
    // Now the other model is reported as missing. The sword has to outlast that replacement as
    // well.
    EXPECT_TRUE(view.LoadError(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", 2))));
    EXPECT_EQ(sword(), worn);
}

TEST_F(PlayerEntityTest, ChangesItsShapeOnFootAndWithoutClothes) {
    PlayerEntity& view = Enter();
    auto sword = [&] { return dynamic_cast<PlayerModel&>(*view.GetComponent("model")).PathOf(Part::L_WEAPON); };
    std::string worn = sword();
    Set("rideId", 1);
    Pass(0.02, 3);
    // The buff arrives while the player is hidden, so the view has to take up the new shape when
    // he is shown again, and drop the mount and the sword along with it.
    player->set_isInHide(true);
    player->buffData->AddBuff(BOARS_SHAPE, 1, 0, 100000, 0);
    player->set_isInHide(false);
    Pass(0.02, 3);
    EXPECT_TRUE(player->cosPlayData->afterID() > 0);
    EXPECT_FALSE(player->isRide || IsOnMount(view));
    EXPECT_EQ(sword(), "");
    player->buffData->ClearData();
    EXPECT_EQ(sword(), worn);

    Set("throneMagicId", THRONE);
    Set("throneStates", 1);
    EXPECT_TRUE(player->isThrone);
    // throneStates stays 1 throughout. The shape merely suspends the throne, which is why it is
    // back as soon as the buff is gone.
    player->buffData->AddBuff(BOARS_SHAPE, 1, 0, 100000, 0);
    EXPECT_FALSE(player->isThrone);
    player->buffData->ClearData();
    EXPECT_TRUE(player->isThrone);
}

// A player out of view gets no throne when it sits down; when it comes into view it has one if it still sits.
TEST_F(PlayerEntityTest, SitsAsItsDataSayWhenItIsSeenAgain) {
    PlayerEntity& view = Enter();
    Set("throneMagicId", STAG);
    // The second round starts with a seated player and lets him stand up while he is hidden. A
    // throne that was kept from the first round would show as a second child.
    for (bool isSeated : {true, false}) {
        player->set_isInHide(true);
        Set("throneStates", int32_t(isSeated));
        player->set_isInHide(false);
        Pass(0.02, 3);
        EXPECT_EQ(player->isThrone, isSeated);
        EXPECT_EQ(view.transform()->childCount(), isSeated ? 2u : 1u);
    }
}

// "rideId" and "throneStates" may change in any order, and while the player is hidden.
TEST_F(PlayerEntityTest, SitsOnItsMountOrItsThrone) {
    PlayerEntity& view = Enter();
    Set("throneMagicId", THRONE);
    Set("rideId", 1);
    Pass(0.02, 3);
    struct {
        const char *first, *second;
        bool isHidden;
    } cases[] = {
        {"rideId", "throneStates", false}, {"throneStates", "rideId", false}, {"rideId", "throneStates", true}};
    for (auto& c : cases)
        for (bool isSeated : {true, false}) {
            player->set_isInHide(c.isHidden);
            // Gives one property 1 and the other 0. For a seated player rideId becomes (true !=
            // true) = 0 and throneStates (false != true) = 1; for a rider it is the other way
            // round. Between the two calls both may be 0 or both 1, and the order of the names
            // decides which.
            for (std::string prop : {c.first, c.second}) Set(prop.c_str(), int32_t((prop == "rideId") != isSeated));
            player->set_isInHide(false);
            Pass(0.02, 3);
            EXPECT_EQ(player->isThrone, isSeated) << c.first << c.isHidden;
            EXPECT_EQ(player->isRide, !isSeated) << c.first << c.isHidden;
            // The height of the name tells what he really sits on, where the flags could be right
            // without the view having followed.
            EXPECT_FLOAT_EQ(view.GetNamePos().y - view.position().y, isSeated ? 0.4f : 1.1f) << c.first << c.isHidden;
        }
}

// A rider can be stunned and walks on afterwards. From states in which nobody can ride it goes back to Stand.
TEST_F(PlayerEntityTest, RidesThroughOtherStates) {
    PlayerEntity& view = Enter();
    Set("rideId", 1);
    Pass(0.02, 3);
    for (int32_t state : {S::Stun, S::Frozen, S::Rigidity, S::Float}) {
        view.SetCurState(state);
        Pass(0.02, 4);
        EXPECT_EQ(view.GetCurState(), S::Stand) << state;
        // The stun or hit must not leave its ban on moving behind, or the rider would stand there
        // unable to walk.
        EXPECT_FALSE(view.GetBoolValue(StateParam::PARAM_NO_MOVE)) << state;
        EXPECT_TRUE(player->isRide) << state;
    }
}

TEST_F(PlayerEntityTest, TheDeadDontGetUpForTheirMount) {
    PlayerEntity& view = Enter();
    player->SetMode(EntityMode::MULT);
    // The first round refuses the mount and sets rideId back to 0, so setting it to 1 in the
    // second round is a change again.
    for (bool isRevived : {false, true}) {    // when the mount has come
        Set("hp", 0);
        player->isDead = true;
        Pass(0.02, 50);
        EXPECT_EQ(view.GetCurState(), S::Die);
        // hp has to rise before the mount is asked for. The test leaves isDead alone, so the hp
        // decides whether he gets up.
        if (isRevived) Set("hp", 100);
        Set("rideId", 1);
        Pass(0.02, 5);
        EXPECT_EQ(player->isRide, isRevived);
        EXPECT_EQ(player->coreProp->GetIntProp("rideId"), isRevived);
        EXPECT_EQ(view.GetCurState(), isRevived ? S::Stand : S::Die);
    }
}

TEST_F(PlayerEntityTest, ANewerMoveReplacesARollThatHasNotBegun) {
    PlayerEntity& view = Enter();
    player->SetMode(EntityMode::MULT);
    view.MoveToPoint({0, 0, 5}, true, false);
    Pass(0.02, 5);
    player->rollHandler->pos = {0, 0, -5};
    player->rollHandler->DirtyData();
    // Follows the roll without a frame in between. If the older roll were still carried out, the
    // player would end near z -5 or be drawn off his way to {3, 0, 0}.
    view.MoveToPoint({3, 0, 0}, true, false);
    Pass(0.02, 150);
    EXPECT_EQ(view.GetCurState(), S::Stand);
    EXPECT_LT(Distance(view.position(), {3, 0, 0}), 0.05f);
}

TEST_F(PlayerEntityTest, IsWhereTheServerHasItAlsoOutOfView) {
    PlayerEntity& view = Enter();
    NavScenery island;
    // A square of ground made of two triangles, from x 60 to 70 and z -5 to 5. The place the
    // player is sent to, {65, 0, 0}, is its middle.
    island.ground = {{{60, 0, -5}, {60, 0, 5}, {70, 0, 5}, {70, 0, -5}}, {0, 1, 2, 0, 2, 3}};
    NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(island))));
    player->SetMode(EntityMode::MULT);
    player->isInView = false;
    Pass(0.02);
    view.MoveToPoint({65, 0, 0}, true, false);
    // Three frames are 0.06 seconds, far too short to walk 65 units. Out of view he has to be put
    // there directly.
    Pass(0.02, 3);
    EXPECT_LT(Distance(view.position(), {65, 0, 0}), 0.05f);
}

// What the servers say of who rolls out of the picture holds, whether he is still on his way or not.
TEST_F(PlayerEntityTest, IsWhereTheServerHasItWhenItRollsOutOfView) {
    PlayerEntity& view = Enter();
    player->SetMode(EntityMode::MULT);
    const Vector3 place(3, 0, 0);
    auto fly = [&] {
        player->flyHandler->pos = place;
        player->flyHandler->duration = 0.2f;
        player->flyHandler->DirtyData();
    };
    std::pair<const char*, std::function<void()>> ways[] = {{"nothing", [] {}},
                                                            {"flies", fly},
                                                            {"is put there", [&] { view.set_position(place); }},
                                                            {"walks", [&] { view.MoveToPoint(place, true, false); }}};
    Vector3 rolled(0, 0, 5);
    // After 3 frames, 0.06 seconds, he is still rolling; after 100, 2 seconds, the roll is over.
    for (int frames : {3, 100})
        for (auto& [way, tell] : ways) {
            SCOPED_TRACE(Format("{0} after {1}", way, frames));
            view.set_position({});
            // Each of the eight rounds rolls to a new place, from z 5.1 to 5.8. The step of 0.1 is
            // larger than the tolerance of 0.05, so a place left over from the round before
            // doesn't pass.
            rolled.z += 0.1f;
            player->rollHandler->pos = rolled;
            player->rollHandler->DirtyData();
            Pass(0.02, 3);
            EXPECT_GT(view.position().z, 0);
            player->isInView = false;
            Pass(0.02, frames);
            tell();
            Pass(0.02, 100);
            for (bool isInView : {false, true}) {
                player->isInView = isInView;
                Pass(0.02, 50);
                // Both pointers come from the same array, so comparing addresses is enough to find
                // the first entry. There nothing was said after the roll, and its end counts;
                // otherwise the newer place does. The check is repeated in view, as coming back
                // must not revive the roll.
                EXPECT_LT(Distance(view.position(), way == ways[0].first ? rolled : place), 0.05f) << isInView;
            }
        }
}

TEST_F(PlayerEntityTest, OnlyPassengersAreHidden) {
    Enter();
    Set("hadeState", true);    // as a buff does
    player->outlook->DirtyData();
    EXPECT_TRUE(player->IsHideState());
    Set("hadeState", false);
    Set("passengerId", 2);
    Set("driverId", int64_t(9));
    EXPECT_TRUE(player->IsHideState());
    // Mixes a number in quotes, a plain number and a word, so that reading the list has to cope
    // with all three.
    Set("passengerProfs", R"(["1", 2, "nobody"])");
    // The seat is still 2. Without a driver that isn't enough to hide the player.
    Set("driverId", int64_t(0));
    EXPECT_FALSE(player->IsHideState());
    Set("passengerId", 0);
    Set("driverId", int64_t(9));    // the same driver again: he is told before the seat
    Set("passengerId", 2);
    EXPECT_TRUE(player->IsHideState());
}

TEST_F(PlayerEntityTest, GetsUpAsASoulHoweverItDies) {
    PlayerEntity& view = Enter();
    player->SetMode(EntityMode::MULT);
    for (bool isAtOnce : {true, false}) {    // told to be a soul in the air, or on the ground
        view.set_position({});
        view.SetCurState(S::Float);
        Pass(0.02, 5);
        Set("hp", 0);
        player->isDead = true;
        // Five seconds are enough for him to fall and lie on the ground; in the other round he
        // becomes a soul while he is still in the air.
        if (!isAtOnce) Pass(0.1, 50);
        Set("isSoul", 1);
        Pass(0.1, 50);
        // Walking is the proof that he got up: a player who still lay there as dead wouldn't reach
        // the place.
        view.MoveToPoint({3, 0, 0}, true, false);
        Pass(0.02, 150);
        EXPECT_LT(Distance(view.position(), {3, 0, 0}), 0.05f) << isAtOnce;
        Set("isSoul", 0);
        Set("hp", 100);
        player->isDead = false;
        Pass(0.1, 10);    // not so long that it shows a motion by itself
        EXPECT_EQ(view.GetCurState(), S::Stand);
    }
}

TEST_F(PlayerEntityTest, DiesInAnyPose) {
    PlayerEntity& view = Enter();
    player->SetMode(EntityMode::MULT);
    std::tuple<const char*, Value, int32_t> poses[] = {
        {"emoji", 1, S::Emoji}, {"impart", 1, S::Meditation}, {"collectState", true, S::Collect}};
    for (auto& [name, value, state] : poses) {
        player->isDead = true;    // as when his hp has come after him
        Set(name, value);
        Pass(0.02, 20);
        EXPECT_EQ(view.GetCurState(), state);
        Set("hp", 0);
        Pass(0.02, 5);
        // Collecting is the exception: hp 0 doesn't break it off, and death shows after the
        // property is cleared. The other poses give way to death while their property is still 1.
        if (state == S::Collect) {    // goes on until the server ends it
            EXPECT_EQ(view.GetCurState(), state);
            Set(name, false);
            Pass(0.02, 5);
        }
        EXPECT_EQ(view.GetCurState(), S::Die) << name;
        Set(name, 0);
        Set("hp", 100);
        Pass(0.1, 40);
    }
}

TEST_F(PlayerEntityTest, JumpsFromPartToPart) {
    PlayerEntity& view = Enter();
    Set("rideId", 1);
    Pass(0.02, 3);
    Set("jumpId", 1);
    Pass(0.02, 4);
    // Eight frames in all make 0.16 seconds, still within the first part of 0.2, so he is rising
    // when his height is checked.
    player->outlook->DirtyData();    // the player can't mount in the air
    Pass(0.02, 4);
    EXPECT_EQ(view.GetCurState(), S::Jump);
    EXPECT_GT(view.position().y, 0.3f);
    Pass(0.02, 20);
    // By now 0.56 seconds have passed and both parts, 0.4 together, are over. He is at the end of
    // the way, but stays in Jump until the landing motion is done.
    EXPECT_NEAR(view.position().x, 4, 0.05f);
    EXPECT_EQ(view.GetCurState(), S::Jump);    // landing
    Pass(0.02, 60);
    EXPECT_EQ(view.GetCurState(), S::Stand);
    // Nobody but the player's own side has cleared jumpId. The jumps below rely on it, since
    // setting it to 1 has to be a change.
    EXPECT_EQ(player->coreProp->GetIntProp("jumpId"), 0);
    EXPECT_TRUE(player->isRide);    // now he does
    Set("rideId", 0);

    for (int32_t state : {S::Throne, S::Emoji}) {    // the player stands up before
        view.SetCurState(state);
        Set("jumpId", 1);
        Pass(0.02, 4);
        EXPECT_EQ(view.GetCurState(), S::Jump) << state;
        Pass(0.02, 100);
        EXPECT_EQ(view.GetCurState(), S::Stand) << state;
    }
}

// The servers may say that he has landed, where he is, or where he walks, while his jump is still shown.
TEST_F(PlayerEntityTest, IsWhereTheServerHasItAfterAJump) {
    PlayerEntity& view = Enter();
    auto land = [&] { Set("jumpId", 0); };
    auto transmit = [&] { view.set_position({-8, 0, 6}); };
    // Says that he has landed and sends him on in the same frame, so the walk has to win over the
    // rest of the jump.
    auto walkOn = [&] {
        land();
        view.MoveToPoint({0, 0, 5}, true, false);
    };
    std::pair<Vector3, std::function<void()>> cases[] = {
        {{4, 0, 0}, land}, {{-8, 0, 6}, transmit}, {{0, 0, 5}, walkOn}};
    for (int32_t jump : {1, LONG_JUMP})
        for (auto& [place, tell] : cases) {
            SCOPED_TRACE(Format("jump {0} to {1}", jump, place.x));
            view.set_position({});
            Set("jumpId", jump);
            // After 0.16 seconds either jump is under way: the short one has 0.24 seconds left,
            // the long one 1.84. The 250 frames that follow, 5 seconds, outlast both.
            Pass(0.02, 8);
            EXPECT_EQ(view.GetCurState(), S::Jump);
            tell();
            Pass(0.02, 250);
            EXPECT_LT(Distance(view.position(), place), 0.05f);
            EXPECT_EQ(view.GetCurState(), S::Stand);
            // The state could be Stand while the body still shows the jump, so the motion is
            // checked by itself.
            EXPECT_EQ(dynamic_cast<VxAnimation&>(*view.GetComponent("animation")).motionName(), "stand");
        }
}
