/*
 * Fights on a running planet, with an eye on what is left over afterwards: life bars, flashes,
 * ice, corpses and bombs. The fixture sets out two bugs with their behaviour switched off and
 * sends damage in through DeathEffectManager, as the game's own parts are at work around them.
 * Several tests kill somebody, take the same object from the pool again and check that nothing of
 * its last life clings to it. The short runs between hits are part of what is tested, as they
 * place a hit inside or after an effect.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Picture.h"
#include "game/combat/damage/DamageStates.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/TriggerDamage.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/effects/BombCascade.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/hud/bars/HealthBar.h"
#include "tests/support/Way.h"

// Two bugs on a planet, each with ten lives.
struct Fights : testing::Test {
    Play play;
    Ref<Object> first, second;

    void SetUp() override {
        // A fatal failure in SetUp makes the test framework skip the test itself, so no test goes
        // on without a planet or bugs.
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        first = Bug(3);
        second = Bug(6);
        MyFunction::Shared()->EnemyList.clear();   // nobody shoots at them
        play.Run(0.2f);
    }
    static Ref<Object> Bug(float x) {
        Ref<Object> bug = Copy(Templates::Find("Enemies/Latwy"), MyFunction::Shared()->Player->Position() + Vector3(x, 4, 0), {});
        Ref<Life> life = bug->Get<Life>();
        life->LifeMax = life->LifeT = 10;
        // Left to itself a bug could walk off or attack, and the counted hits and bars would no
        // longer be the test's own.
        bug->Get("BehaviourTree")->SetEnabled(false);
        return bug;
    }
    static void Hit(const Ref<Object>& whom, int damage, DamageType type = DamageType::Pocisk) {
        // Without a source, a direction or a push, a hit changes life or state but throws nobody
        // about.
        DamageInfo hit(nullptr, damage, 0, {}, 0, type);
        whom->Get<DeathEffectManager>()->TakeDamage(hit);
    }
    // Those of enemies: the captain has one of his own.
    static std::vector<Ref<HealthBar>> Bars() {
        std::vector<Ref<HealthBar>> shown = FindAll<HealthBar>();
        // A bar that went back is inactive and may still be found, so it has to be sorted out
        // here.
        std::erase_if(shown, [](const Ref<HealthBar>& bar) {
            return !bar->object->Active() || bar->Target_() == MyFunction::Shared()->Player;
        });
        return shown;
    }
};

TEST_F(Fights, ADeadEnemyTakesItsOwnLifeBarAlong) {
    Hit(first, 2);
    play.Run(6);   // its bar goes back, and on to the other one
    EXPECT_EQ(Bars().size(), 0u);
    Hit(second, 5);
    ASSERT_EQ(Bars().size(), 1u);
    // No time has run since the hit, so the white part still stands at the full ten although five
    // are gone.
    EXPECT_NEAR(Bars().front()->foregroundImageWhite->FillAmount(), 1, 0.05f) << "what it just lost shows";
    // The first bug's bar went back earlier and may now serve the second. Its death must not take
    // away a bar that has become somebody else's.
    Hit(first, 100);
    EXPECT_EQ(Bars().size(), 1u);
    Hit(second, 100);
    EXPECT_EQ(Bars().size(), 0u);
}

// Hit while it still fills, his bar tells what he has now, and stays for whoever is badly hurt.
TEST_F(Fights, TheCaptainsLifeBarTellsTheTruthAfterHealing) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Life> life = captain->Get<Life>();
    // With 100 lives: 51 lost leaves 49, healing by 50 makes 99, and the next hit of 50 leaves 49
    // again. He ends below half without dying on the way.
    const int half = life->Full() / 2;
    Hit(captain, half + 1);
    play.Run(0.5f);
    life->AddLife(half);
    play.Run(1);
    Hit(captain, half);
    const std::vector<Ref<HealthBar>> bars = FindAll<HealthBar>();
    // Compares the captain with the target of each bar. Bars() is no help here, as it leaves his
    // out.
    const auto his = std::ranges::find(bars, captain, [](const Ref<HealthBar>& bar) { return bar->Target_(); });
    ASSERT_NE(his, bars.end());
    // Six seconds were enough for a bug's bar to go; his has to be there, and right, after each of
    // eight.
    for (int i = 0; i < 8; ++i) {
        play.Run(1);
        ASSERT_TRUE((*his)->object->Active());
        EXPECT_NEAR((*his)->foregroundImage->FillAmount(), static_cast<float>(life->LifeT) / static_cast<float>(life->Full()), 0.01f) << i << " s later";
    }
}

// Many at once, too. Only his companions are spared for a moment after each, or they would be lost among beams.
TEST_F(Fights, EachHitTakesWhatItSays) {
    const Ref<Object> companion = Copy(Templates::Find("Characters/Companion"), first->Position());
    // The second number tells how many of ten hits at once count. The captain feels ten and falls
    // from 90 to 70, the companion one and falls to 88. After 0.6 s another hit counts for both,
    // which makes 68 and 86.
    for (const auto& [whom, hurts] : {std::pair(Captain(), 10), std::pair(companion, 1)}) {
        const Ref<Life> life = whom->Get<Life>();
        life->LifeMax = life->LifeT = 90;
        for (int hits = 0; hits < 10; ++hits) Hit(whom, 2);
        EXPECT_EQ(life->LifeT, 90 - 2 * hurts);
        play.Run(0.6f);
        Hit(whom, 2);
        EXPECT_EQ(life->LifeT, 88 - 2 * hurts);
    }
}

TEST(Bites, TakeLessOnAPhoneWhereHeHasFewerHearts) {
    const auto bite = [](bool phone) {
        // Each call has a world of its own that ends with the call, so the phone's values cannot
        // leak into the other reading, whichever comes first.
        const Play play("", {.phone = phone});
        return static_cast<int>(Templates::Find("Enemies/Small")->GetBelow<OnTriggerDamage>(true)->Damage);
    };
    EXPECT_GT(bite(false), bite(true));
}

// In a narrow hole bodies part and meet again ten times a second.
TEST_F(Fights, ABiteThatFlickersIsOneBite) {
    OnTriggerDamage& bite = *first->GetBelow<OnTriggerDamage>(true);
    const Ref<Life> life = first->Get<Life>();
    // The bite is set to hurt the layer of its own bearer, so one bug serves as both biter and
    // bitten.
    bite.Wrog = LayerMask::Of({first->layer});
    bite.Damage = 1;
    life->LifeMax = life->LifeT = 20;
    Contact touch;
    touch.object = first;
    // Nine touches, from 0 to 0.8 s, cost one life together: 20 becomes 19. The next touch comes
    // at 1.4 s, after a pause of 0.6 s, and counts again.
    for (int i = 0; i < 9; ++i, play.Run(0.1f)) bite.OnTriggerBegin(touch);
    EXPECT_EQ(life->LifeT, 19);
    play.Run(0.5f);
    bite.OnTriggerBegin(touch);
    EXPECT_EQ(life->LifeT, 18);
}

TEST_F(Fights, EveryHitFlashesUnderFastFire) {
    Ref<MySetColor> colors = first->Get<DeathEffectManager>()->MySetColorSkr;
    ASSERT_TRUE(colors);
    // Shots come 0.12 s apart and the colour is read 0.09 s after each. A flash that did not start
    // afresh while the last one fades would be too faint by then. Six shots leave the bug four of
    // its ten lives.
    for (int shot = 0; shot < 6; ++shot) {
        Hit(first, 1);
        play.Run(0.09f);
        EXPECT_GT(colors->ColorToAnim.a, 0.3f) << "shot " << shot;
        play.Run(0.03f);
    }
}

TEST_F(Fights, WhoDiedInAFlashDoesNotComeBackWhite) {
    Pool& pool = Pools::Get("P");
    // Taken from the pool and not copied, so that its death gives it back and the next Take can
    // return the very same object.
    Ref<Object> bug = pool.Take(Templates::Find("Enemies/Latwy"), first->Position());
    play.Run(0.2f);
    Hit(bug, 1);
    // Short enough that the flash is still running when the second hit kills it.
    play.Run(0.08f);
    Hit(bug, 100);
    ASSERT_FALSE(bug->Active());
    ASSERT_EQ(pool.Take(Templates::Find("Enemies/Latwy"), first->Position()), bug);
    play.Run(0.5f);
    const ShaderValues::Entry* overlay = bug->GetBelow<SkeletonRenderer>()->Values().Find(ShaderName("_OverlayColor"));
    // The overlay may be missing or have an alpha of 0; neither shows any white.
    EXPECT_TRUE(!overlay || overlay->value.w == 0);
}

TEST_F(Fights, WhoDiedFrozenInABlowComesBackAtRest) {
    Pool& pool = Pools::Get("P");
    const Ref<Object> bug = pool.Take(Templates::Find("Enemies/Latwy"), first->Position());
    const Ref<Animator> figure = bug->GetBelow<Animator>();
    // The ice has to catch the figure in the middle of a movement, for that is the pose it could
    // bring back with it.
    figure->Play("WindUp");
    play.Run(0.1f);
    Hit(bug, 0, DamageType::Frozen);
    play.Run(0.2f);
    // One is enough to kill, since freezing left it a single life.
    Hit(bug, 1);
    ASSERT_FALSE(bug->Active());
    ASSERT_EQ(pool.Take(Templates::Find("Enemies/Latwy"), first->Position()), bug);
    // Read before any time passes, so the figure must be at rest from the moment it is taken.
    EXPECT_EQ(figure->Current().name, "Rest");
}

// It popped away on the ground. Who dies later is seen all the way down.
TEST_F(Fights, ACorpseThatIsUsedAgainIsSeenInTheAir) {
    Hit(first, 100);
    const Ref<Object> corpse = FindAny<ZwlokiAnim>()->object;
    ASSERT_TRUE(play.RunUntil([&] { return !corpse->Active(); }, 10));
    // High above the ground, so that after 0.2 s the corpse is still falling and has to be visible
    // at its full size.
    second->SetPosition(Captain()->Position() + Vector3(4, 7));
    Hit(second, 100);
    play.Run(0.2f);
    ASSERT_TRUE(corpse->Active());
    play.Picture("corpse-again");
    EXPECT_FLOAT_EQ(corpse->FindChild("Side/Turn")->LocalScale().x, 1);
}

TEST_F(Fights, WhoIsFrozenTwiceThawsAsBefore) {
    Ref<DamageTypeEfectManager> states = first->GetOrAdd<DamageTypeEfectManager>();
    Ref<Body> body = first->Get<Body>();
    // Kept from before the first ice. The second Frozen begins while the damping is still raised,
    // and if it took that for the normal value, the bug would stay slow after thawing.
    float damping = body->linearDamping;
    states->ApplyDamage(std::make_unique<Frozen>(first, 1));
    play.Run(0.3f);
    states->ApplyDamage(std::make_unique<Frozen>(first, 1));
    play.Run(0.3f);
    EXPECT_GT(body->linearDamping, damping);
    play.Run(2);
    EXPECT_FLOAT_EQ(body->linearDamping, damping);
}

TEST_F(Fights, AnInterruptedLongDeathGoesOn) {
    Ref<DeathEffectManager> life = first->Get<DeathEffectManager>();
    life->LongDeath = true;
    Hit(first, 100);
    play.Run(0.3f);
    // Switching the object off breaks into its death after 0.3 s. Once it is on again the death
    // must still come to its end within 2.5 s.
    first->SetActive(false);
    play.Run(0.3f);
    first->SetActive(true);
    play.Run(2.5f);
    // Destroyed or given back, either will do: an empty reference stands for the first, an
    // inactive object for the second.
    EXPECT_TRUE(!first || !first->Active());
}

TEST_F(Fights, AnEffectFiresAgainAfterAListenerFailedAndItsBombsBelongToIt) {
    Ref<Object> blast = Object::Create("Blast");
    Ref<EfektRozw> effect = blast->Add<EfektRozw>();
    effect->MyFunctionSkr = MyFunction::Shared();
    effect->NaRozwalEventB = true;
    int heard = 0;
    effect->NaRozwalEvent.Add([&heard] {
        // Counts before it throws, and throws the first time only. A count of 2 therefore shows
        // that the failure did not keep the effect from firing again.
        if (++heard == 1) throw std::runtime_error("a listener failed");
    });
    Ref<Object> bomb = Templates::Find("Props/FireBarrel");
    effect->SpamObiekt = true;
    effect->ObiektToSpam = bomb;
    effect->SpamPoolName = "P";
    blast->Add<BombCascadeMember>()->Cascade = std::make_shared<BombCascade>();
    effect->Rozwal();
    effect->Rozwal();
    EXPECT_EQ(heard, 2);
    EXPECT_TRUE(play.LogHas("a listener failed"));
    play.log.clear();
    size_t thrown = 0;
    // A match adds 1. The blast's own member is among those found, so a sum of 2 needs at least
    // one bomb that carries the same cascade.
    for (const Ref<BombCascadeMember>& member : FindAll<BombCascadeMember>()) thrown += member->Cascade == blast->Get<BombCascadeMember>()->Cascade;
    EXPECT_GE(thrown, 2u);
}
