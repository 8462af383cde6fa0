/*
 * Walks a visitor up to doors and away again and checks when they open, close, unlock or stay
 * shut. AtADoor sets the door at the origin and the visitor at x = -9; a test moves him with
 * Stand, lets time run and reads Open and Solid. The last test has no door: it checks that a seed
 * picks the same child again.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/animation/Animator.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/interface/PreloaderFromSpriteRender.h"
#include "game/interiors/doors/Doors.h"
#include "game/scenery/RandomChildActivator.h"
#include "tests/support/Play.h"

namespace {

// Somebody and a door of the game, three steps apart.
struct AtADoor : Play {
    Ref<Object> door;
    Ref<Object> visitor = Object::Create("Visitor");
    Ref<Doors> doors;
    Ref<Dorr_AutoOpenTriger> zone;

    // Play is the base and so is built before the door is copied. The visitor's body is kinematic,
    // so he stays where Stand puts him instead of falling.
    explicit AtADoor(const char* prop) : door(Copy(Templates::Find(prop), Vector3())) {
        doors = door->Get<Doors>();
        zone = doors->AutoOpenTriger->Get<Dorr_AutoOpenTriger>();
        visitor->layer = 10;
        visitor->SetPosition({-9, 1, 0});
        visitor->Add<CircleCollider>();
        visitor->Add<Body>()->SetKind(BodyKind::Kinematic);
        Run(0.1f);
    }
    bool Open() { return doors->Anim->GetBool("Open"); }
    bool Solid() { return door->FindChild("Wall")->Active(); }
    void Stand(float x) { visitor->SetPosition({x, 1, 0}); }
};

}

TEST(Doors, OpenForWhoeverComesAndCloseBehindHim) {
    AtADoor play("Props/Door");
    EXPECT_TRUE(play.Solid());
    play.Stand(-2);
    play.Run(0.6f);
    EXPECT_TRUE(play.Open());
    EXPECT_FALSE(play.Solid());
    play.Run(5);
    EXPECT_TRUE(play.Open());   // he is still there
    play.Stand(9);
    play.Run(2);
    EXPECT_FALSE(play.Open());
    EXPECT_TRUE(play.Solid());
}

TEST(Doors, WhoeverLeavesBeforeTheLockIsHackedGoesOnWhereHeWas) {
    AtADoor play("Props/HackedDoor");
    play.Stand(-2);
    play.Run(2);
    EXPECT_TRUE(play.zone->Prel->object->Active());
    float left = play.zone->UnlockingTimeLeft;
    // 2 seconds at the door leave about 2, so the whole lock takes about 4.
    EXPECT_NEAR(left, 2, 0.25f);
    play.Stand(-9);
    play.Run(3);
    EXPECT_FALSE(play.zone->Prel->object->Active());
    EXPECT_NEAR(play.zone->UnlockingTimeLeft, left, 0.15f);
    EXPECT_FALSE(play.Open());
    play.Stand(-2);
    // 2.5 seconds are enough for the 2 that were left, but not for a lock that had started again
    // from 4.
    play.Run(2.5f);
    EXPECT_TRUE(play.Open());
    EXPECT_EQ(play.doors->LightsSprite[0]->color, play.doors->UnlockedColor);
    play.Stand(-9);
    play.Run(3);
    EXPECT_TRUE(play.Open());   // for good
}

TEST(Doors, SwitchedOffOnceTheyStayShut) {
    AtADoor play("Props/Door");
    play.zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::WylaczOtwieranie);
    // Asking for AutoOpen must have no effect once WylaczOtwieranie was set.
    play.zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::AutoOpen);
    play.Stand(-2);
    play.Run(3);
    EXPECT_FALSE(play.Open());
}

TEST(RandomChildren, ASeedAlwaysShowsTheSameOne) {
    Play play;
    Ref<Object> parent = Object::Create("Variants");
    for (int i = 0; i < 5; ++i) Object::Create("Variant", parent);
    Ref<RandomChildActivator> chooser = parent->Add<RandomChildActivator>();
    chooser->useSeed = true;
    auto shown = [&] {
        // Stays -1 if no child is on; the count check reports that, as it does two at once.
        int index = -1, count = 0;
        for (int i = 0; i < parent->ChildCount(); ++i) {
            if (parent->Child(i)->ActiveSelf()) index = i, ++count;
        }
        EXPECT_EQ(count, 1);
        return index;
    };
    std::vector<int> first;
    for (int seed = 0; seed < 12; ++seed) {
        chooser->ActivateRandomChildWithSeed(seed);
        first.push_back(shown());
    }
    // A chooser that ignored the seed would pass the comparison below by showing one and the same
    // child, so 12 seeds must hit at least 3 of the 5.
    EXPECT_GT(std::set<int>(first.begin(), first.end()).size(), 2u);
    for (int seed = 0; seed < 12; ++seed) {
        chooser->ActivateRandomChildWithSeed(seed);
        EXPECT_EQ(shown(), first[static_cast<size_t>(seed)]);
    }
}
