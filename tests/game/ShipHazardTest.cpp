/*
 * Plays two games aboard the ship to test room fires and hanging cables. In the first the captain
 * fights the damage with movement keys alone; the second is saved, closed and opened again. Both
 * find their room among the active RoomHazards and cause the damage directly with Ignite and
 * SpawnRandomCable, then read the outcome from the room's State.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "game/save/DataCr.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "tests/support/Way.h"

// Null when no active room's object has this name; the tests dereference the result at once, so
// the name must exist aboard.
static Ref<RoomHazards> RoomCalled(const char* name) {
    for (const Ref<RoomHazards>& room : RoomHazards::ActiveRooms()) {
        if (room->object->name == name) return room;
    }
    return nullptr;
}

// A cable sparks and sets the room on fire; the fire spreads; close by the captain puts it out.
TEST(ShipHazards, FireSpreadsUntilTheCaptainPutsItOut) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Ref<RoomHazards> machines = RoomCalled("Machine room");
    ASSERT_TRUE(machines->SpawnRandomCable());
    ASSERT_TRUE(machines->Ignite(2));
    play.Run(1);
    play.Picture("ship-fire-begins");
    // Read from the settings, so the wait below, two spread periods and a second, follows when
    // they are retuned.
    float spread = machines->Settings().SpreadSeconds;
    play.Run(spread * 2 + 1);
    EXPECT_GE(machines->State.Fires.size(), 3u);
    play.Picture("ship-fire");

    play.Hold(Key::A);
    play.RunUntil([&] { return MyFunction::Shared()->Player->Position().x < -6; }, 4);
    play.Release(Key::A);
    play.Run(0.3f);
    play.Picture("ship-fire-foam");
    EXPECT_TRUE(play.RunUntil([&] { return !machines->HasFire(); }, 20));
    // The cable's place is random, so he tries left and then right. Once it is mended, the
    // short-circuit skips the second walk.
    bool mended = false;
    for (Key way : {Key::A, Key::D}) {   // along the room, wherever the cable hangs
        play.Hold(way);
        mended = mended || play.RunUntil([&] { return machines->State.Cables.size() == 0; }, 4);
        play.Release(way);
    }
    EXPECT_TRUE(mended);
    EXPECT_FALSE(machines->Ignite(2)) << "foam protects it for a while";
}

// Fires and the cable are there again after the game was closed.
TEST(ShipHazards, AreKeptWithTheGame) {
    Engine::Options options;
    options.dataFolder = testing::TempDir() + "velmor-fire";
    // A save left by an earlier run would otherwise be opened by the first game.
    std::filesystem::remove_all(options.dataFolder);
    {
        // This game lives in a block of its own, so that it has ended before the next one opens
        // the same folder.
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        Ref<RoomHazards> stores = RoomCalled("Stores");
        ASSERT_TRUE(stores->Ignite(3));
        ASSERT_TRUE(stores->SpawnRandomCable());
        DataCr::instance->SaveZmienne(true);
    }
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    Ref<RoomHazards> stores = RoomCalled("Stores");
    EXPECT_TRUE(stores->HasFire());
    EXPECT_EQ(stores->State.Cables.size(), 1u);
}
