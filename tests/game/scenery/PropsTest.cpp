/*
 * Checks the props of a scene: things that break into shards, layers that follow the camera,
 * hanging things that swing, and a lamp that flickers. Some tests build their prop by hand to
 * control each part, others copy a finished template and so check its settings too. Breakable
 * props hand their flying shards to a common pool, which keeps the time for them until they come
 * to rest; damage reaches the finished props through ITakeDamage.
 */
#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/scenery/breaking/BCDestructible2D.h"
#include "game/scenery/hanging/KitchenHangingSway.h"
#include "game/scenery/hanging/Ogon.h"
#include "game/scenery/Parallaxa.h"
#include "game/scenery/RandomoweMiganie.h"
#include "tests/support/Play.h"

namespace {

// A crate with two sets of shards, the first of them empty.
struct Crate {
    Ref<Object> object = Object::Create("Crate");
    Ref<BCDestructible2D> prop;
    std::vector<Ref<Object>> shards;

    Crate() {
        // Nobody hands the shards to the prop: it has to find them below the object when it wakes,
        // so the whole tree must stand before the object is switched on.
        object->SetActive(false);
        Ref<Object> variants = Object::Create("__DestructionVariants", object);
        // A set without shards must be passed over. Were it chosen, nothing would fly and the
        // tests below would fail.
        Object::Create("Empty", variants);
        Ref<Object> set = Object::Create("Set", variants);
        for (float x : {-0.3f, 0.3f}) {
            Ref<Object> shard = Object::Create("Shard", set);
            shard->SetLocalPosition({x, 0, 0});
            shard->Add<BoxCollider>();
            shard->Add<Body>();
            shards.push_back(shard);
        }
        prop = object->Add<BCDestructible2D>();
        prop->intactRenderer = object->Add<SpriteRenderer>();
        object->SetActive(true);
    }
};

}

TEST(DestructibleProps, ThrowTheirShardsApartAndAreWholeAgain) {
    Play play;
    Crate crate;
    EXPECT_FALSE(crate.shards[0]->Active());
    crate.prop->Break({0, -0.5f}, {0, 0});
    EXPECT_TRUE(crate.prop->IsBroken());
    EXPECT_FALSE(crate.prop->intactRenderer->Enabled());
    // While they fly, the shards hang below the pool and not below the crate, so they don't depend
    // on the crate's own place or state.
    EXPECT_EQ(crate.shards[0]->Parent()->name, "Pool_Skrawkow");
    play.Run(0.2f);
    EXPECT_LT(crate.shards[0]->Position().x, -0.3f);
    EXPECT_GT(crate.shards[1]->Position().x, 0.3f);
    // After this time the shards are at rest: half a second more must not move them at all.
    play.Run(4);
    Vector3 still = crate.shards[0]->Position();
    play.Run(0.5f);
    EXPECT_EQ(crate.shards[0]->Position(), still);

    crate.prop->ResetDestructible();
    // Compared as a local position, which also proves that the shard is back below its set, at the
    // place it was built at.
    EXPECT_EQ(crate.shards[0]->LocalPosition(), Vector3(-0.3f, 0, 0));
    EXPECT_FALSE(crate.shards[0]->Active());
    EXPECT_TRUE(crate.prop->intactRenderer->Enabled());
    EXPECT_FALSE(crate.prop->IsBroken());
}

TEST(DestructibleProps, OneClockServesAllAndForgetsTheRepaired) {
    Play play;
    Crate a, b, c;
    for (Crate* crate : {&a, &b, &c}) crate->prop->Break();
    Ref<BCDestructibleShardPool> pool = play.FindA<BCDestructibleShardPool>();
    EXPECT_EQ(pool->ScheduledPropCount(), 3);
    b.prop->ResetDestructible();
    EXPECT_EQ(pool->ScheduledPropCount(), 2);
    // The shards are below the pool by now, so they don't go with the crate by themselves. The
    // prop has to see to it, and gets a frame for that.
    DestroyNow(a.object);
    play.Frame();
    EXPECT_FALSE(a.shards[0]);
    // The repaired crate and the destroyed one are out, so the third is the last to run down. With
    // nothing left to time, the pool switches itself off.
    play.Run(4.1f);
    EXPECT_EQ(pool->ScheduledPropCount(), 0);
    EXPECT_FALSE(pool->Enabled());
}

TEST(DestructibleProps, AResetAskedForWhileBreakingComesRightAfter) {
    Play play;
    Crate crate;
    int putBack = 0;
    // This runs in the middle of Break(), where putting the shards back at once would disturb the
    // breaking. The reset is kept until Break() is through, and comes exactly once.
    crate.shards[0]->Get<BCDestructibleShardEvents>()->OnRozwalanieEvent.Add([&] { crate.prop->ResetDestructible(); });
    crate.shards[0]->Get<BCDestructibleShardEvents>()->OnResetEvent.Add([&] { ++putBack; });
    crate.prop->Break();
    EXPECT_FALSE(crate.prop->IsBroken());
    EXPECT_EQ(putBack, 1);
}

TEST(ParallaxLayers, FollowTheCameraByTheirShare) {
    Play play;
    Ref<Object> eye = Object::Create("Camera"), layer = Object::Create("Layer");
    eye->tag = "MainCamera";
    eye->Add<Camera>();
    layer->SetPosition({1, 1, 2});
    Ref<Parallaxa> parallax = layer->Add<Parallaxa>();
    parallax->ParallaxEffect = 0.5f;
    parallax->ParlaaxEffectY = 0.25f;
    // The layer needs one frame with the camera at its first place, since it moves by the way the
    // camera has gone from there.
    play.Frame();
    eye->SetPosition({10, 4, -20});
    play.Frame();
    // From (1, 1): 1 + 10 * 0.5 = 6 and 1 + 4 * 0.25 = 2. The camera's z has no effect on the
    // layer's.
    EXPECT_EQ(layer->Position(), Vector3(6, 2, 2));
    // The result equals the given point less the layer's present position: 10 - 6, 4 - 2 and 0 -
    // 2.
    EXPECT_EQ(parallax->GetAdjustedPosition({10, 4, 0}), Vector3(4, 2, -2));
}

TEST(HangingThings, SwingAwayFromWhoRunsPast) {
    Play play;
    Ref<Object> pan = Object::Create("Pan"), captain = Object::Create("Captain");
    Ref<MyFunction> blackboard = MyFunction::Shared();
    blackboard->Player = captain;
    Ref<KitchenHangingSway> sway = pan->Add<KitchenHangingSway>();
    sway->playerRegistry = blackboard;
    captain->SetPosition({-3, -2, 0});
    float widest = 0;
    // He runs from x = -3 to x = 3, two units below the pan, and passes under it half way.
    for (int i = 0; i < 60; ++i) {
        captain->SetPosition(captain->Position() + Vector3(0.1f, 0, 0));
        play.Frame();
        // The signed difference from 0, so that an angle of 350 counts as -10 and not as the
        // widest swing.
        float angle = DeltaAngle(0, pan->Angle());
        if (std::fabs(angle) > std::fabs(widest)) widest = angle;
    }
    EXPECT_LT(widest, -8);
    EXPECT_GT(widest, -17);
    play.Run(10);
    EXPECT_NEAR(DeltaAngle(0, pan->Angle()), 0, 0.01f);
    captain->SetPosition({-9, -2, 0});
    play.Frame();
    EXPECT_NEAR(DeltaAngle(0, pan->Angle()), 0, 0.01f);   // a jump is no walk
}

// Its links are no children of its owner.
TEST(HangingThings, ATailComesAndGoesWithItsOwner) {
    Play play;
    Pool& pool = Pools::Get("P");
    Ref<Object> mite = pool.Take(Templates::Find("Enemies/Roztocz"), {2, 0, 0});
    play.Run(0.5f);
    Ref<Ogon> tail = mite->GetBelow<Ogon>();
    ASSERT_EQ(tail->segmentsPoses.size(), 5u);
    Ref<Object> last = tail->segmentsPoses.back();
    EXPECT_NE(last->Parent(), tail->object);
    // Stretched out rather than heaped up on the owner, but not left behind either.
    EXPECT_GT(Distance(last->Position(), tail->object->Position()), 0.2f);
    EXPECT_LT(Distance(last->Position(), tail->object->Position()), 2);
    pool.GiveBack(mite);
    // Since the links aren't below the mite, switching it off doesn't reach them; the tail has to
    // hide them itself.
    EXPECT_FALSE(last->Active());
    // The pool gives out the same mite again, 38 units further on. The links must be brought along
    // within one frame and not be dragged across the scene.
    ASSERT_EQ(pool.Take(Templates::Find("Enemies/Roztocz"), {40, 5, 0}), mite);
    play.Frame();
    EXPECT_TRUE(last->Active());
    EXPECT_LT(Distance(last->Position(), tail->object->Position()), 2);
}

TEST(Crates, ShatterAtTheSecondHit) {
    Play play;
    Ref<Object> crate = Copy(Templates::Find("Props/Crate"), Vector3());
    DamageInfo hit(nullptr, 1, 1, {1, 0}, 1, DamageType::Pocisk);
    Ref<BCDestructible2D> prop = crate->Get<BCDestructible2D>();
    crate->Get<ITakeDamage>()->TakeDamage(hit);
    EXPECT_FALSE(prop->IsBroken());
    crate->Get<ITakeDamage>()->TakeDamage(hit);
    EXPECT_TRUE(prop->IsBroken());
    EXPECT_FALSE(crate->Get<Collider>()->Enabled());
    play.Run(1);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(Barrels, BlowUpWhatIsNearAndSetOffOthers) {
    Play play;
    auto put = [](const char* prop, float x) { return Copy(Templates::Find(prop), Vector3(x, 0, 0)); };
    Ref<Object> first = put("Props/FireBarrel", 0), second = put("Props/FireBarrel", 2.5f), crate = put("Props/Crate", 5), farOff = put("Props/Crate", 12);
    // There is no floor here; without this the props would fall and the distances between them
    // would change.
    for (const Ref<Object>& prop : {first, second, crate, farOff}) prop->Get<Body>()->gravityScale = 0;
    DamageInfo hit(nullptr, 1, 1, {1, 0}, 1, DamageType::Pocisk);
    first->Get<ITakeDamage>()->TakeDamage(hit);
    play.Run(1);
    EXPECT_TRUE(first->FindChild("BlastWarning")->Active());
    EXPECT_FALSE(first->Get<BCDestructible2D>()->IsBroken()) << "it burns down first";
    // Being switched off and on again must not stop the burning: the barrel still has to go off
    // afterwards.
    first->SetActive(false);
    first->SetActive(true);
    play.Run(3);
    // Nobody has hit the second barrel, so its breaking comes from the first one's blast.
    EXPECT_TRUE(second->Get<BCDestructible2D>()->IsBroken());
    EXPECT_TRUE(crate->Get<BCDestructible2D>()->IsBroken());
    EXPECT_FALSE(farOff->Get<BCDestructible2D>()->IsBroken());
}

// A broken lamp goes out now and then, and stays dark once its current is cut.
TEST(RandomoweMiganie, GoesOutAndOnAgain) {
    Play play;
    const Ref<Object> lamp = Copy(Templates::Find("Props/BrokenLamp")), glow = lamp->FindChild("Glow");
    int on = 0, off = 0;
    // Ten seconds, counted frame by frame. The lamp must be dark in at least four frames, but lit
    // more than five times as often.
    for (int i = 0; i < 600; ++i) {
        play.Run(1 / 60.0f);
        ++(glow->ActiveSelf() ? on : off);
    }
    EXPECT_GT(off, 3);
    EXPECT_GT(on, 5 * off);
    // Disabled perhaps while the glow is on, so the component has to leave it dark itself.
    lamp->Get<RandomoweMiganie>()->SetEnabled(false);
    play.Run(4);
    EXPECT_FALSE(glow->ActiveSelf());
}
