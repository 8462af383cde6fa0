#include <gtest/gtest.h>

#include "engine/animation/Skeleton.h"
#include "engine/physics/Body.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/save/DataCr.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "tests/support/Way.h"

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
    Ref<RoomHazards> machines = RoomCalled("Generator");
    ASSERT_TRUE(machines->SpawnRandomCable());
    ASSERT_TRUE(machines->Ignite(2));
    play.Run(1);
    play.Picture("ship-fire-begins");
    float spread = machines->Settings().SpreadSeconds;
    play.Run(spread * 2 + 1);
    EXPECT_GE(machines->State.Fires.size(), 3u);
    auto eyes = [&](const char* room) {   // of who works there
        for (const Ref<ObslugaZachowania>& member : FindAll<ObslugaZachowania>()) {
            if (member->ZalogantDataLoaded->GdziePracuje == room) return member->object->GetBelow<Skeleton>()->FindSlot("eyes")->Attachment();
        }
        return std::string();
    };
    EXPECT_EQ(eyes("Generator"), "afraid");
    EXPECT_NE(eyes("KomoraRozkwitu"), "afraid") << "far from the flames";
    play.Picture("ship-fire");

    MyFunction::Shared()->Player->Get<Body>()->SetPosition(machines->object->Position().XY() + Vector2(7, 1.2f));
    play.Run(0.3f);
    play.Picture("ship-fire-foam");
    EXPECT_TRUE(play.RunUntil([&] { return !machines->HasFire(); }, 20));
    // He walks below the cable, wherever it hangs, and lets go.
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    for (const Ref<ShipHazardView>& cable : FindAll<ShipHazardView>()) {
        if (cable->IsFire() || machines->State.Cables.size() == 0) continue;
        auto aside = [&] { return cable ? cable->object->Position().x - captain->Position().x : 0; };
        Key way = aside() < 0 ? Key::A : Key::D;
        play.Hold(way);
        play.RunUntil([&] { return std::fabs(aside()) < 0.4f; }, 4);
        play.Release(way);
    }
    EXPECT_TRUE(play.RunUntil([&] { return machines->State.Cables.size() == 0; }, 8));
    EXPECT_FALSE(machines->Ignite(2)) << "foam protects it for a while";
}

// A cable draws the captain who comes near. He is shocked, then careful, and glad when it is whole.
TEST(ShipHazards, TheCaptainFeelsForHisShip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(RoomCalled("Kuchnia")->SpawnRandomCable());
    play.Run(0.2f);
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<ShipHazardView> cable = play.FindA<ShipHazardView>();
    Ref<PlayerStateMenager> hands = captain->Get<PlayerStateMenager>();
    auto eyes = [&] { return captain->GetBelow<Skeleton>()->FindSlot("eyes")->Attachment(); };
    auto away = [&] { return Distance(captain->Position().XY(), cable->object->Position().XY()); };
    captain->Get<Body>()->SetPosition(cable->object->Position().XY() + Vector2(-1, -1.9f));
    float before = away();
    play.Run(0.3f);
    EXPECT_FALSE(hands->IsRepairToolWorking());
    EXPECT_TRUE(eyes() == "afraid" || eyes() == "surprised") << eyes();
    play.Picture("repair-shock");
    ASSERT_TRUE(play.RunUntil([&] { return hands->IsRepairToolWorking(); }, 2));
    play.Run(0.3f);
    EXPECT_EQ(eyes(), "focused");
    EXPECT_LT(away(), before - 0.5f);
    play.Picture("repair-care");
    ASSERT_TRUE(play.RunUntil([&] { return RoomCalled("Kuchnia")->State.Cables.size() == 0; }, 3));
    play.Run(0.3f);
    EXPECT_EQ(eyes(), "happy");
    play.Picture("repair-joy");
    play.Run(2);
    EXPECT_EQ(eyes(), "open");
}

// Fires and the cable are there again after the game was closed.
TEST(ShipHazards, AreKeptWithTheGame) {
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        Ref<RoomHazards> stores = RoomCalled("Magazyn");
        ASSERT_TRUE(stores->Ignite(3));
        ASSERT_TRUE(stores->SpawnRandomCable());
        DataCr::instance->SaveZmienne(true);
    }
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    Ref<RoomHazards> stores = RoomCalled("Magazyn");
    EXPECT_TRUE(stores->HasFire());
    EXPECT_EQ(stores->State.Cables.size(), 1u);
}
