/*
 * Checks that bars and bubbles over the captain and others stay readable together. Each test
 * starts a game on a planet or aboard, brings up a life bar or a thought, lets game time run and
 * then compares rectangles. Life bars are interface objects measured on the screen, while progress
 * bars and signs are sprites measured in the world, so the first test converts one into the other
 * before comparing.
 */
#include <gtest/gtest.h>

#include "engine/animation/Feedback.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/RectTransform.h"
#include "game/combat/damage/Life.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "tests/support/Way.h"

// He opens a lock or welds, and sees how far he is, whatever his own life bar does.
TEST(LifeBars, LeaveTheBarsOfWorkInSight) {
    for (const char* work : {"Props/HackedDoor", "Ship/RepairPoint"}) {
        SCOPED_TRACE(work);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Life& life = *Captain()->Get<Life>();
        Captain()->Get<Life>()->ShowHealthBar();
        play.Run(0.2f);
        const Ref<Object> progress = Copy(Templates::Find(work))->FindChild("Progress");
        progress->SetActive(true);
        // The work's bar is tried a little below, level with and a little above the height of the
        // life bar, so evading to one fixed side is not enough.
        for (float height : {-0.4f, 0.0f, 0.4f}) {
            progress->SetPosition(Captain()->Position() + Vector3(0.5f, life.OfsetBar + height, 0));
            play.Run(1);
            const Bounds bar = progress->FindChild("Bar")->Get<SpriteRenderer>()->WorldBounds();
            const Camera& camera = *Camera::Main();
            // Overlaps needs both rectangles in screen units, so the sprite's world corners go
            // through the camera first.
            const Rect seen = Rect::FromCorners(camera.WorldToScreen(bar.Min()).XY(), camera.WorldToScreen(bar.Max()).XY());
            EXPECT_FALSE(life.HealthBarSkr->ZespamowanyHealthBar()->Get<RectTransform>()->WorldRect().Overlaps(seen)) << height;
        }
        play.Picture("life-bar-" + std::string(work).substr(work[0] == 'P' ? 6 : 5));
    }
}

// Nor do the captain's thoughts hide how much fuel the lander lacks.
TEST(LifeBars, AndThoughtsLeaveTheFuelCountInSight) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo::instance->PobierzCalePaliwo();
    Object& hangar = *Hangar::instance->object;
    Captain()->Get<Body>()->SetPosition(hangar.Position().XY() + Vector2(8.5f, 1.2f));
    Captain()->FindChild("Needs/Hungry")->Get<FeedbackPlayer>()->Play();
    play.Run(1);
    const auto top = [](const Ref<Object>& sign) { return sign->Get<SpriteRenderer>()->WorldBounds().Max().y; };
    const Bounds thought = Captain()->FindChild("Needs/Bubble/Body/Back")->Get<SpriteRenderer>()->WorldBounds();
    // A bubble that had not opened yet could pass the next check without showing anything, so its
    // size is checked first.
    EXPECT_GT(thought.Size().y, 1);
    EXPECT_GT(thought.Min().y, top(hangar.FindChild("Fuel wanted/Missing/Plate")));
}

// Who is well sees it on landing, and then has a free view.
TEST(LifeBars, OfTheHealthySoonGo) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Life& life = *Captain()->Get<Life>();
    life.ShowHealthBar();
    play.Run(1);
    EXPECT_TRUE(life.HealthBarSkr->ZespamowanyHealthBar()->Active());
    // Seen after one second, gone by the fourth.
    play.Run(3);
    EXPECT_FALSE(life.HealthBarSkr->ZespamowanyHealthBar()->Active());
}

// In a fight hand to hand one still sees whose life is whose.
TEST(LifeBars, LieAboveEachOther) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    std::vector<Ref<Life>> lives{Captain()->Get<Life>()};
    // Both stand less than half a unit from the captain and share his OfsetBar, so without evasion
    // the three bars would cover each other.
    for (float aside : {0.3f, -0.4f}) {
        const Ref<Object> other = Object::Create("Other");
        other->SetPosition(Captain()->Position() + Vector3(aside, 0.1f, 0));
        lives.push_back(other->Add<Life>());
        lives.back()->HealthBarPref = Templates::Find("Hud/HealthBar");
        lives.back()->OfsetBar = lives.front()->OfsetBar;
    }
    for (const Ref<Life>& one : lives) one->ShowHealthBar();
    const auto bar = [&](size_t i) { return lives[i]->HealthBarSkr->ZespamowanyHealthBar()->Get<RectTransform>()->WorldRect(); };
    EXPECT_NEAR(bar(1).Center().y, Camera::Main()->WorldToScreen(lives[1]->object->Position() + Vector3(0, lives[1]->OfsetBar)).y, 10) << "over its head from the start";
    play.Run(1);
    // The lower top edge less the higher bottom edge is the height two bars share; a gap makes it
    // negative. Bars at 100 to 120 and 119 to 139 share 1 and pass, while 115 to 135 would share 5
    // and fail.
    for (auto [a, b] : {std::pair<size_t, size_t>{0, 1}, {0, 2}, {1, 2}}) EXPECT_LT(std::min(bar(a).Max().y, bar(b).Max().y) - std::max(bar(a).y, bar(b).y), 2) << a << b;
    play.Picture("life-bars");
}
