/*
 * Sets a walking mech against a captain and checks its fight from the first warning to its return
 * from the pool. Encounter builds a small world by hand: camera, flat ground, a kinematic captain
 * registered as the player, and a mech from the pool "P" whose parts are kept as references. Tests
 * then move the captain, hit the mech through Shoot, or let time run until the warning, the gun or
 * the tactics reach a state. The two step tests load the "MechYard" scene instead, because they
 * need its terrain. The pool matters throughout: whatever one life changes must be undone before
 * the next.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/devtools/EnemiesShow.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztBurstProjectile2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/gun/CreatureQztWeaponPort2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"
#include "game/enemies/mechs/show/CreatureQztDamagePresentation2D.h"
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"
#include "tests/support/Play.h"

namespace {

// A mech on flat ground, and the captain some way to its right.
struct Encounter : Play {
    Ref<MyFunction> board = MyFunction::Shared();
    Ref<Object> captain = Object::Create("Captain"), ground = Object::Create("Ground"), mech;
    Ref<Life> captainLife, life;
    Ref<CreatureQztEnemyBridge> bridge;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureQztAttackWarning2D> warning;
    Ref<CreatureQztTactics2D> tactics;
    Ref<CreatureQztWeaponPort2D> gun;

    // The ground is 2 high with its middle at -1, so its surface lies at 0. The captain, 2.3 tall,
    // stands at 1.2 and so just above it. He must be the board's player before the mech is taken,
    // and the last second lets it drop from 4 and find its feet.
    explicit Encounter(float captainX, const char* kind = "Enemies/Scout") {
        Ref<Object> camera = Object::Create("Camera");
        camera->tag = "MainCamera";
        camera->SetPosition({0, 3, -20});
        camera->Add<Camera>();
        ground->layer = 19;
        ground->SetPosition({0, -1, 0});
        ground->Add<BoxCollider>()->SetSize({300, 2});
        captain->layer = 10;
        captain->SetPosition({captainX, 1.2f, 0});
        captain->Add<CapsuleCollider>()->SetSize({1, 2.3f});
        captain->Add<Body>()->SetKind(BodyKind::Kinematic);
        captainLife = captain->Add<Life>();
        captainLife->LifeMax = captainLife->LifeT = 100;
        board->Player = captain;
        mech = Pools::Get("P").Take(Templates::Find(kind), {0, 4, 0});
        bridge = mech->Get<CreatureQztEnemyBridge>();
        creature = mech->Get<ProceduralCreature2D>();
        warning = mech->Get<CreatureQztAttackWarning2D>();
        tactics = mech->Get<CreatureQztTactics2D>();
        gun = mech->Get<CreatureQztWeaponPort2D>();
        life = mech->Get<Life>();
        Run(1);
    }
    // `way`: 1 to where it looks, so that the shot comes from behind.
    void Shoot(int damage, float way = -1, Ref<Object> source = Object::Create("Shot")) {
        // Turns `way` from relative to the mech into a world direction. If it faces right, the
        // default -1 becomes a hit flying left that lands 0.7 body sizes to the right of its
        // middle, on its front.
        way *= creature->Facing;
        DamageInfo hit(source, damage, 1, {way, 0}, 3, DamageType::Pocisk, creature->Position() - Vector2(way * 0.7f * creature->SizeScale(), 0));
        creature->Front->object->Get<ITakeDamage>()->TakeDamage(hit);
    }
};

}

TEST(CreatureEnemies, WarnBeforeEachShotAndHitWhereTheyWarned) {
    Encounter play(7);
    ASSERT_TRUE(play.RunUntil([&] { return play.warning->Committed(); }, 12));
    EXPECT_EQ(play.gun->Emitted, 0);
    // From here on the aim is fixed: the shot has to fly to this point, although he is moved away
    // from it next.
    const Vector2 locked = play.warning->LockedPoint();
    EXPECT_NEAR(locked.x, 7, 0.1f);
    play.captain->SetPosition({7, 5, 0});   // he jumps out of the ring
    const float warned = Time::Now();
    ASSERT_TRUE(play.RunUntil([&] { return play.gun->Emitted > 0; }, 4));
    EXPECT_GT(Time::Now() - warned, 0.7f);
    EXPECT_TRUE(play.warning->Visible());
    Ref<Object> shot = play.gun->LastProjectile->object;
    // The shot's own right axis must point from where it is to the locked place, within two
    // degrees.
    const Vector2 way = locked - shot->Position().XY();
    EXPECT_LT(AngleBetween(way, shot->Right().XY()), 2);
    ASSERT_TRUE(play.RunUntil([&] { return !play.warning->Committed(); }, 4));
    play.Run(0.6f);
    EXPECT_FALSE(play.warning->Visible());
}

TEST(CreatureEnemies, AreListedUntilTheyDieAndComeBackWhole) {
    Encounter play(60);
    ASSERT_EQ(play.board->EnemyList.size(), 1u);
    const int before = play.life->LifeT;
    Ref<Object> pellets = Object::Create("Pellets");
    play.Shoot(3, -1, pellets);
    play.Shoot(3, -1, pellets);   // one shot hurts once, whatever it touches
    EXPECT_EQ(play.life->LifeT, before - 3);
    play.Run(0.1f);
    EXPECT_EQ(play.creature->Impacts->AppliedCount, 1);

    struct Killed : Component {
        std::vector<Ref<Object>> who;
        void Note(Ref<Object> one) { who.push_back(one); }
    } killed;
    Actions::WrogZabity.Add(&killed, &Killed::Note);
    // Read before the killing shot, since DefeatCompleted has to name the life that ended and not
    // a later one.
    const uint32_t life = play.mech->Get<CreatureAgentLife2D>()->LifeVersion;
    uint32_t gone = 0;
    play.bridge->DefeatCompleted.Add([&](CreatureQztEnemyBridge&, uint32_t which) { gone = which; });
    // Called without a source, Shoot creates a new "Shot" object for each call. That is why this
    // hit isn't taken for another pellet of the earlier one.
    play.Shoot(300);
    Actions::WrogZabity.Remove(&killed, &Killed::Note);
    EXPECT_EQ(killed.who, std::vector<Ref<Object>>{play.mech});
    EXPECT_TRUE(play.board->EnemyList.empty());
    EXPECT_EQ(gone, 0u);   // the show comes first
    ASSERT_TRUE(play.RunUntil([&] { return gone > 0; }, 8));
    EXPECT_EQ(gone, life);
    EXPECT_FALSE(play.mech->Active());

    Ref<Object> again = Pools::Get("P").Take(Templates::Find("Enemies/Scout"), {5, 4, 0});
    // Only if the pool returns the same mech do the checks below prove that its life, place and
    // show were reset.
    ASSERT_EQ(again, play.mech);
    play.Run(1);
    EXPECT_EQ(play.life->LifeT, before);
    EXPECT_EQ(play.board->EnemyList.size(), 1u);
    EXPECT_NEAR(play.creature->Position().x, 5, 1.5f);
    EXPECT_FALSE(play.mech->Get<CreatureQztDamagePresentation2D>()->DeathPlaying());
}

TEST(CreatureEnemies, AreWeakInTheBackAndKneelUnderFire) {
    Encounter play(60, "Mechs/Scout");
    play.Run(1);
    const int before = play.life->LifeT;
    play.Shoot(2, -1);
    EXPECT_EQ(play.life->LifeT, before - 2);
    play.Shoot(2, 1);
    // From behind the 2 count double: 2 from the front and 4 from the back make 6 in all.
    EXPECT_EQ(play.life->LifeT, before - 6);
    const float height = play.creature->tuning->standHeight;
    play.creature->tuning->speed = 0;   // amid a stride it doesn't kneel
    for (int i = 0; i < 4; ++i) play.Shoot(2, 1);
    ASSERT_TRUE(play.RunUntil([&] { return play.tactics->FaultActive; }, 3));
    play.Run(0.5f);
    EXPECT_LT(play.creature->tuning->standHeight, 0.8f * height);
    // It dies while it kneels, which is when a lowered height could be carried over into its next
    // life.
    play.Shoot(1000);
    EXPECT_FLOAT_EQ(play.creature->tuning->standHeight, height);   // the next life stands upright
}

// Under fire from somebody whom it can't see, it stands and fires where the shots came from.
TEST(CreatureEnemies, FireBackAtWhomTheyCannotSee) {
    for (const char* kind : {"Mechs/Scout", "Mechs/Tower"}) {
        Encounter play(60, kind);
        play.life->LifeT = 1000;
        // At most 100 hits 0.15 seconds apart, so about 15 seconds under fire. The life of 1000
        // set above outlasts them.
        for (int i = 0; i < 100 && play.gun->Emitted == 0; ++i) {   // it puts up with seven seconds of it, then turns and warns
            play.Shoot(1);
            play.Run(0.15f);
        }
        EXPECT_GT(play.gun->Emitted, 0) << kind;
    }
}

// He stands beside its muzzle: it warned, and could not turn its gun to him.
TEST(CreatureEnemies, StepBackFromWhomTheirGunReachesPast) {
    Encounter play(60, "Mechs/Tower");
    play.captain->SetPosition({4, 4.2f, 0});
    EXPECT_TRUE(play.RunUntil([&] { return play.gun->Emitted > 0; }, 20));
}

TEST(CreatureEnemies, NeverStayInEachOther) {
    Encounter play(9, "Mechs/Tower");
    // The second tower is taken at the very position of the first, the worst overlap there can be.
    const Ref<ProceduralCreature2D> other = Pools::Get("P").Take(Templates::Find("Mechs/Tower"), play.creature->Position())->Get<ProceduralCreature2D>();
    play.captainLife->LifeT = 100000;
    play.Run(6);
    EXPECT_GT(Distance(play.creature->Position(), other->Position()), other->tuning->bodyLength);
}

TEST(CreatureEnemies, LetGoOfGroundThatIsGone) {
    Encounter play(7);
    ASSERT_TRUE(play.RunUntil([&] { return play.warning->Committed(); }, 12));
    play.ground->SetActive(false);
    Actions::CellIsDestroy.Raise({});
    play.Run(0.1f);
    EXPECT_FALSE(play.warning->Committed());
    EXPECT_EQ(play.creature->SupportCount, 0);
}

// It saw him from below, lost him at the foot of the step, and sees him again.
TEST(CreatureEnemies, LeapUpAStepToReachHim) {
    Play play("MechYard");
    play.Run(0.1f);
    const Ref<Object> captain = play.Find("Captain");
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    play.FindA<EnemiesShow>()->Meet(0);
    play.Run(0.1f);
    Ref<CreatureQztTransit2D> leaps = FindAny<CreatureQztTransit2D>();
    ASSERT_TRUE(leaps);
    const ProceduralCreature2D& mech = *leaps->object->Get<ProceduralCreature2D>();
    bool leapt = false;
    EXPECT_TRUE(play.RunUntil([&] {
        // `leapt` stays true once it was seen leaping above -5, so the end of the leap can be told
        // from not having leapt yet.
        leapt = leapt || (leaps->Leaping() && mech.Position().y > -5);
        const float x = leapt || std::fmod(Time::Now(), 8.0f) < 1 ? 20 : 27;   // he shows himself and hides again, and comes out as it leaps
        // He is moved only when he is more than 3 from where he should be. A change between 20 and
        // 27 does that, while small drifts are left alone.
        if (std::abs(captain->Position().x - x) > 3) captain->SetPosition({x, 0, 0});
        return leapt && !leaps->Active();
    }, 60));
    EXPECT_GT(mech.Position().y, -3.5f);
    EXPECT_EQ(play.log, std::vector<std::string>());
}

// It leans on a step where its level body has no room.
TEST(CreatureEnemies, BackOffFromAStepTheyFellShortOf) {
    Play play("MechYard");
    Destroy(play.Find("Opening"));
    play.Find("Captain")->SetPosition({-30, 0, 0});
    // The place is exact: the check after two seconds makes sure that it really got stuck there
    // before it is expected to back off.
    const Ref<Object> mech = Pools::Get("P").Take(Templates::Find("Mechs/Scout"), {14.95f, -5.6f, 0});
    play.Run(2);
    const ProceduralCreature2D& body = *mech->Get<ProceduralCreature2D>();
    ASSERT_NEAR(body.Position().x, 14.95f, 0.5f);
    EXPECT_TRUE(play.RunUntil([&] { return body.Position().x < 13.5f; }, 10)) << body.Position().x;
}
