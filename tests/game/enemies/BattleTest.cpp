/*
 * Drives a battle controller through its two kinds of fight, ships and mechs, and counts in
 * `ended` how often it reports the end. The fixture gives each test a fresh world with one
 * controller and listens to an event that outlives it. Repeated and foreign reports are mixed in
 * on purpose: they must neither end a battle early nor end it twice.
 */
#include <gtest/gtest.h>

#include "game/common/Actions.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/StatekZbiorczyKontroler.h"
#include "tests/support/Play.h"

// A place with a controller, and somebody who counts how often its battle ended.
struct Battle : testing::Test {
    // Declared first, so the world is there before the controller's object is created and goes
    // after it.
    Play play;
    BitwaKontroler& battle = *Object::Create("Battle")->Add<BitwaKontroler>();
    int ended = 0;
    // The handler holds `this`, so the destructor has to take it off the static event again.
    Event<>::Token token = Actions::OnShipIsFullEvent.Add([this] { ++ended; });
    ~Battle() override { Actions::OnShipIsFullEvent.Remove(token); }
    static Ref<Object> Thing() { return Object::Create("Thing"); }
};

TEST_F(Battle, EndsOnceWhenTheLastShipIsGone) {
    Ref<StatekZbiorczyKontroler> first = Thing()->Add<StatekZbiorczyKontroler>(), second = Thing()->Add<StatekZbiorczyKontroler>();
    for (const auto& ship : {first, second, first}) battle.ZarejestrujKontroler(ship);
    EXPECT_TRUE(battle.BossBattle);
    first->OnCalyStatekZniszczony.Raise();
    battle.ZglosZniszczenie(first);   // told twice
    EXPECT_EQ(ended, 0);
    EXPECT_FALSE(battle.BeginMechDeployment(Thing())) << "a ship still fights";
    second->OnCalyStatekZniszczony.Raise();
    battle.ZglosZniszczenie(second);
    EXPECT_EQ(ended, 1);
}

TEST_F(Battle, MechsBelongToWhoeverBroughtThem) {
    Ref<Object> owner = Thing(), stranger = Thing(), mechs[] = {Thing(), Thing()};
    ASSERT_TRUE(battle.BeginMechDeployment(owner));
    EXPECT_FALSE(battle.BeginMechDeployment(stranger));
    for (const Ref<Object>& mech : mechs) battle.RegisterMechTarget(owner, mech);
    battle.ReportMechDefeat(owner, mechs[0]);
    // Somebody else's report doesn't count, so of two mechs one remains.
    battle.ReportMechDefeat(stranger, mechs[1]);
    EXPECT_EQ(battle.RemainingMechs(), 1);
    // Finishing closes the deployment, but the end waits for the mech that is left.
    battle.FinishMechDeployment(owner);
    EXPECT_EQ(ended, 0);
    battle.ReportMechDefeat(owner, mechs[1]);
    battle.ReportMechDefeat(owner, mechs[1]);
    EXPECT_EQ(ended, 1);

    DestroyNow(owner);   // whoever comes after him may begin anew
    ASSERT_TRUE(battle.BeginMechDeployment(stranger));
    battle.FinishMechDeployment(stranger);
    EXPECT_EQ(ended, 1) << "nobody came";
    battle.CancelMechDeployment(stranger);
    EXPECT_FALSE(battle.BossBattle || battle.KoniecBitwy);
}

TEST_F(Battle, OneControllerAPlace) {
    Ref<Object> other = Object::Create("Second");
    other->Add<BitwaKontroler>();
    play.Frame();
    EXPECT_FALSE(other);
    EXPECT_EQ(BitwaKontroler::Instance.get(), &battle);
}
