/*
 * Hits a single actor in different ways and reads back its life, damping, flames and corpse.
 * Target builds that actor asleep, hands its life and states to the intake by hand and then wakes
 * it, and Hit sends damage in through the intake. Play's clock moves on between hits, so the
 * numbers depend on the order of hits and runs. The last test leaves Target aside and gives life
 * values straight to the controller of the marks.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/DamageEffectController.h"
#include "game/combat/damage/DamageStates.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "tests/support/Play.h"

namespace {

// Somebody with twenty hit points who leaves a corpse, above flat ground.
struct Target : Play {
    Ref<Object> actor = Object::Create("Actor");
    Ref<Life> life;
    Ref<Body> body;
    Ref<DamageTypeEfectManager> states;
    Ref<DeathEffectManager> intake;

    Target() {
        Copy(Templates::Find("Services/Particles"));
        Ref<Object> ground = Object::Create("Ground");
        ground->layer = 19;
        ground->SetPosition({0, -1, 0});
        ground->Add<BoxCollider>()->SetSize({200, 2});
        // Asleep while its parts are added and joined, so that whatever runs on waking finds the
        // fields of the intake filled.
        actor->SetActive(false);
        actor->SetPosition({0, 3, 0});
        body = actor->Add<Body>();
        body->gravityScale = 0;
        life = actor->Add<Life>();
        life->LifeMax = life->LifeT = 20;
        states = actor->Add<DamageTypeEfectManager>();
        intake = actor->Add<DeathEffectManager>();
        intake->EnemyLifeSkr = life;
        intake->DamageTypeEfectManagerSkr = states;
        intake->SpamujZwloki = true;
        intake->Zwloki = Templates::Find("Characters/CaptainCorpse");
        actor->SetActive(true);
        Frame();
    }
    void Hit(int damage, DamageType type, Vector2 way = {1, 0}) {
        DamageInfo hit(nullptr, damage, 0, way, 4, type);
        intake->TakeDamage(hit);
    }
    // Must fall back to 0 when a fire ends, so a flame that was given back may not count.
    int Flames() { return Pools::Get("P").Count(DamageEffectAssets::Instance->EfektPrzypieczkaPref); }
};

}

TEST(DamageStates, AFrozenOneIsStiffUntilItThawsOrBreaks) {
    Target play;
    play.body->SetVelocity({5, 0});
    play.Hit(0, DamageType::Frozen);
    // Freezing takes life from 20 to 1 although the damage is 0. That is why a shot of 1 is enough
    // to break him below.
    EXPECT_EQ(play.life->LifeT, 1);
    EXPECT_EQ(play.body->Velocity(), Vector2());
    EXPECT_EQ(play.body->linearDamping, 10);
    play.Run(10);
    EXPECT_TRUE(play.states->_currentState);
    // Still frozen at 10 s and free at 11.2 s: the thaw has to fall between the two, and the
    // damping returns to 0 with it.
    play.Run(1.2f);
    EXPECT_FALSE(play.states->_currentState);
    EXPECT_EQ(play.body->linearDamping, 0);
    play.Hit(0, DamageType::Frozen);
    play.Hit(1, DamageType::Pocisk);
    EXPECT_TRUE(play.intake->Zaibty);
}

TEST(DamageStates, FireMeltsIceAndGoesOutByItself) {
    Target play;
    play.Hit(0, DamageType::Frozen);
    // The ice left him one life, and the burning hit of 1 would kill him before his fire could be
    // watched.
    play.life->LifeT = 20;
    play.Hit(1, DamageType::Przypieczka);
    EXPECT_EQ(play.body->linearDamping, 0);
    EXPECT_EQ(play.Flames(), 1);
    play.Run(1);
    play.Hit(1, DamageType::Przypieczka);   // begins anew
    EXPECT_EQ(play.Flames(), 1);
    // Now 2.2 s after the first burn but 1.2 s after the second. The fire is out 2 s after the
    // second, so one still timed from the first would be gone here.
    play.Run(1.2f);
    EXPECT_EQ(play.Flames(), 1);
    play.Run(0.8f);
    EXPECT_EQ(play.Flames(), 0);
    EXPECT_FALSE(play.states->_currentState);

    play.Hit(1, DamageType::Przypieczka);
    // No time runs before the check: switching the actor off must give the flame back at once.
    play.actor->SetActive(false);
    EXPECT_EQ(play.Flames(), 0);
}

TEST(Corpses, AreThrownByTheHitAndComeToLie) {
    for (float way : {1.0f, -1.0f}) {
        Target play;
        play.Hit(30, DamageType::Pocisk, {way, 0});
        Ref<ZwlokiAnim> corpse = play.FindA<ZwlokiAnim>();
        ASSERT_TRUE(corpse);
        // The push of 4 in Hit goes along the blow and 2 is added upwards, so a blow to the left
        // gives (-4, 2).
        EXPECT_EQ(corpse->rb->Velocity(), Vector2(4 * way, 2));
        play.Run(0.1f);
        EXPECT_TRUE(corpse->Anim->Current().Is("FlyRot"));
        play.Run(2);
        EXPECT_TRUE(corpse->Ground);
        EXPECT_TRUE(corpse->Anim->Current().Is("HitGround"));
        // Times the direction, so that a corpse thrown left to -0.6 counts as 0.6 too.
        EXPECT_GT(corpse->object->Position().x * way, 0.5f);
    }
    Target play;
    play.Hit(30, DamageType::Rozerwanie);
    EXPECT_FALSE(play.FindA<ZwlokiAnim>());
}

TEST(DamageMarks, ShowTheShareOfLifeThatIsLost) {
    Play play;
    Ref<Object> actor = Object::Create("Actor"), marks = Object::Create("Marks", actor);
    for (int i = 0; i < 10; ++i) Object::Create("Mark", marks)->SetLocalPosition({static_cast<float>(i), 0, 0});
    actor->SetActive(false);
    Ref<DamageEffectController> shown = actor->Add<DamageEffectController>();
    shown->containersWithItems = {marks};
    actor->SetActive(true);
    play.Frame();
    auto visible = [&] {
        std::string which;
        for (int i = 0; i < 10; ++i) which += marks->Child(i)->ActiveSelf() ? 'x' : '.';
        return which;
    };
    EXPECT_EQ(visible(), "..........");
    struct Case {
        float life;
        const char* marks;
    };
    // Marks nearest to the hit at 3.2 come first. With 15 of 20 left a quarter is lost, 2.5 of ten
    // marks, and two show, at 3 and 4; with 5 left it is 7.5, and eight show. One controller goes
    // through the cases in turn, so full life at the end must also take marks away.
    for (Case c : {Case{15, "...xx....."}, Case{5, "xxxxxxxx.."}, Case{0, "xxxxxxxxxx"}, Case{20, ".........."}}) {
        shown->ProcessLifeChanges(c.life, 20, {3.2f, 0, 0});
        EXPECT_EQ(visible(), c.marks) << c.life;
    }
}
