#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/Life.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/enemies/CreatureQztEnemyBridge.h"
#include "game/enemies/CreatureQztGunner.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"
#include "tests/support/Play.h"

namespace {

// A scout on flat ground, and the captain some way to its right.
struct Encounter : Play {
    Ref<MyFunction> board = MyFunction::Shared();
    Ref<Object> captain = Object::Create("Captain"), scout;
    Ref<Life> captainLife;
    Ref<CreatureQztEnemyBridge> bridge;
    Ref<ProceduralCreature2D> creature;

    explicit Encounter(float captainX) {
        Ref<Object> ground = Object::Create("Ground");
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
        scout = Copy(Templates::Find("Enemies/Scout"), Vector3(0, 1.6f, 0));
        bridge = scout->Get<CreatureQztEnemyBridge>();
        creature = scout->Get<ProceduralCreature2D>();
        Run(1);
    }
    void Shoot(int damage, float way = -1) {
        DamageInfo hit(Object::Create("Shot"), damage, 1, {way, 0}, 3, DamageType::Pocisk);
        creature->Front->object->Get<ITakeDamage>()->TakeDamage(hit);
    }
};

}

TEST(CreatureEnemies, NoticeTheCaptainAndShoot) {
    Encounter play(7);
    play.Run(12);
    EXPECT_EQ(play.scout->Get<CreatureQztPlayerSensor2D>()->Awareness, "widzi gracza");
    EXPECT_GT(play.scout->Get<CreatureCombatDriver2D>()->AcceptedShots, 2);
}

TEST(CreatureEnemies, AreListedUntilTheyDie) {
    Encounter play(60);
    ASSERT_EQ(play.board->EnemyList.size(), 1u);
    Life& life = *play.scout->Get<Life>();
    int before = life.LifeT;
    play.Shoot(3);
    EXPECT_EQ(life.LifeT, before - 3);
    play.Run(0.1f);
    EXPECT_EQ(play.creature->Impacts->AppliedCount, 1);
    EXPECT_LT(play.creature->Impacts->LastImpact.impulse.x, 0);
    struct Killed : Component {
        int count = 0;
        void Note(Ref<Object>) { ++count; }
    } killed;
    Actions::WrogZabity.Add(&killed, &Killed::Note);
    play.Shoot(30);
    Actions::WrogZabity.Remove(&killed, &Killed::Note);
    EXPECT_EQ(killed.count, 1);
    EXPECT_TRUE(play.board->EnemyList.empty());
    EXPECT_FALSE(play.scout->Get<CreatureAgentLife2D>()->Alive);
    play.Run(4);
    EXPECT_TRUE(!play.scout || !play.scout->Active());
}
