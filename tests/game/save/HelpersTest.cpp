/*
 * Checks helpers around the store: timed events, the reset of the whole game, angle and child
 * functions, and weighted or shuffled random picks. Time moves through Play's Run and Frame, so
 * delayed work happens at known moments. The last test follows a cloud request across a change of
 * slot.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/scene/Scene.h"
#include "engine/services/GamesServices.h"
#include "game/flow/TimeManager.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "game/save/ExtRandom.h"
#include "game/save/ExtensionMethods.h"
#include "game/save/GameResetManager.h"
#include "game/save/SaveSlotService.h"
#include "tests/support/Play.h"

TEST(TimeManager, FiresWhatIsDueTheNewestFirst) {
    Play play;
    Time::SetUtcMicroseconds(1'000'000'000'000'000);
    Ref<Object> clocks = Object::Create("Clocks");
    clocks->Add<TimeFromSerwer>();
    Ref<TimeManager> manager = clocks->Add<TimeManager>();
    std::string order;
    double left = 0;
    DateTime due = DateTime::UtcNow() + TimeSpan::FromSeconds(2.5);
    manager->SheduleEvent([&] { order += "a"; }, due, [&](TimeSpan rest) { left = rest.TotalSeconds(); });
    // Schedules a third event from inside a callback: adding to the list while due events are
    // fired must not upset that pass, and c waits for the next one.
    manager->SheduleEvent([&] {
        order += "b";
        manager->SheduleEvent([&] { order += "c"; }, due);
    }, due);
    play.Run(2.1f);
    EXPECT_EQ(order, "");
    // The rest is told once a second: last at 2.0 s, so 2.5 - 2.0 = 0.5, not the 0.4 that is left
    // at 2.1 s.
    EXPECT_NEAR(left, 0.5, 0.05);
    play.Run(1);
    EXPECT_EQ(order, "ba");
    play.Run(1);
    EXPECT_EQ(order, "bac");
    EXPECT_TRUE(manager->events.empty());
    // 14:05:09 at +01:00 is 13:05:09 in UTC, so the offset has to be applied.
    EXPECT_EQ(TimeFromSerwer::ExtractDateTimeFromJson(R"({"datetime":"2026-03-07T14:05:09+01:00"})"), DateTime(2026, 3, 7, 13, 5, 9));
    EXPECT_THROW(TimeFromSerwer::ExtractDateTimeFromJson("{}"), std::exception);
}

TEST(GameResetManager, OnlyItSurvives) {
    Play play;
    Ref<Object> kept = Object::Create("Kept"), house = Object::Create("House"), neighbour = Object::Create("Neighbour", house);
    // Even an object given to Scenes::Keep must go in the reset.
    Scenes::Keep(kept);
    Ref<GameResetManager> manager = Object::Create("Reset", house)->Add<GameResetManager>();
    Ref<GameResetManager> second = Object::Create("Second")->Add<GameResetManager>();
    play.Frame();
    EXPECT_FALSE(second);
    manager->ResetGame();
    // The call itself destroys nothing yet; kept goes in the frames that follow.
    EXPECT_TRUE(kept);
    play.Frame();
    play.Frame();
    EXPECT_FALSE(kept || neighbour);
    EXPECT_TRUE(manager);
    EXPECT_EQ(GameResetManager::Instance(), manager);
}

TEST(ExtensionMethods, AnglesAndChildren) {
    Play play;
    // Angles are counted from 0 up towards 360, so straight down is 270 and not -90.
    EXPECT_EQ(ExtensionMethods::AngleTo({0, 0}, {0, -1}), 270);
    EXPECT_EQ(ExtensionMethods::AngleTo({0, 0}, {1, 0}), 0);
    Ref<Object> parent = Object::Create("P"), a = Object::Create("A", parent), inner = Object::Create("A1", a), b = Object::Create("B", parent);
    std::vector<Ref<Object>> all;
    ExtensionMethods::GetAllChildren(*parent, all);
    EXPECT_EQ(all, (std::vector{a, inner, b}));
    ExtensionMethods::SetAktywnyRecursively(*parent, false);
    // The parent keeps its own flag, while a and inner are each switched off themselves.
    EXPECT_TRUE(parent->ActiveSelf() && !a->ActiveSelf() && !inner->ActiveSelf());
    a->SetLocalEulerAngles({10, 20, 30});
    ExtensionMethods::locRotEulZ(*a, 90);
    EXPECT_NEAR(a->LocalEulerAngles().y, 20, 0.01f);
    // The way is the first point less the second, (1, 0) - (1, 1) = (0, -1), and 360 - 90 = 270.
    ExtensionMethods::ObliczKatZ(*b, {1, 0}, {1, 1});   // from (1, 0) to its way (0, -1): 90, on the other side
    EXPECT_NEAR(b->LocalEulerAngles().z, 270, 0.01f);
}

TEST(ExtRandom, ChoosesByWeightAndLosesNothing) {
    Play play;
    using Draw = ExtRandom<int>;
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(Draw::WeightedChoice({1, 2, 3}, {0, 0, 5}), 3);
        // With no weight at all the first item is taken.
        EXPECT_EQ(Draw::WeightedChoice({1, 2, 3}, {0, 0, 0}), 1);
        EXPECT_FALSE(Draw::Chance(0, 4));
        EXPECT_TRUE(Draw::Chance(4, 4));
    }
    std::vector<int> cards = {1, 2, 3, 4, 5};
    std::set<std::vector<int>> orders;
    for (int i = 0; i < 50; ++i) orders.insert(Draw::Shuffle(cards));
    // Five cards have 120 orders; 50 fair draws give about 41 different ones, so 20 leaves wide
    // room for chance.
    EXPECT_GT(orders.size(), 20u);
    EXPECT_EQ(cards.size(), 5u);
    std::vector<int> shuffled = Draw::Shuffle(std::move(cards));
    EXPECT_TRUE(cards.empty());   // NOLINT: that is the point
    // A set drops doubles, so a size of 5 shows that no card was lost or repeated.
    EXPECT_EQ(std::set(shuffled.begin(), shuffled.end()).size(), 5u);
}

// A late answer of the games service must not bring one slot's game into another.
TEST(CloudCopy, AnAnswerForAnotherSlotIsDropped) {
    Play play;
    Object::Create("Services")->Add<MyGooglePlayServices>();
    Ref<DataCr> store = Object::Create("First")->Add<DataCr>();
    play.Run(11);
    store->SaveZmienne(false);
    ASSERT_TRUE(store->LastLocalSaveSucceeded());
    play.Run(3);
    // Asked for slot 0; its store is then destroyed, so the answer finds another store and slot 1.
    store->LoadDataFromCloud();
    DestroyNow(store->object);
    SaveSlotService::TrySelectSlot(1);
    store = Object::Create("Second")->Add<DataCr>();
    play.Run(1);
    EXPECT_FALSE(store->CachedCloudData);
    SaveSlotService::TrySelectSlot(0);
    DestroyNow(store->object);
    store = Object::Create("Third")->Add<DataCr>();
    store->LoadDataFromCloud();
    play.Run(1);
    EXPECT_TRUE(store->CachedCloudData);
}
