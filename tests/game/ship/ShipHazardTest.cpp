/*
 * Plays the game aboard the ship and checks how flames and torn cables in its rooms act on the
 * captain, the crew, walls, plants, fuel and saved games. Each test starts a Play, boards with
 * BeginAboard, changes the world directly through RoomHazards or its neighbours, lets time pass
 * with Run or RunUntil, and then reads the state back. Boarding comes first because the rooms and
 * the shared instances are looked up only afterwards. RunUntil takes a condition and a time limit,
 * so a result that never comes fails the test instead of hanging it.
 */
#include <gtest/gtest.h>

#include "engine/animation/Skeleton.h"
#include "engine/physics/Body.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/damage/Life.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipFireSoot.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "tests/support/Way.h"

// Gives the first active room whose object bears exactly this name, or null. Callers use the
// result unchecked, so the name must belong to a room that is on the ship once BeginAboard has
// succeeded.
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
    // Waiting is measured in the room's own spread time, so the test still holds when that setting
    // is tuned. Two intervals and a second to spare must turn the one flame into three or more.
    float spread = machines->Settings().SpreadSeconds;
    play.Run(spread * 2 + 1);
    EXPECT_GE(machines->State.Fires.size(), 3u);
    // Takes the first crew member whose GdziePracuje matches. If nobody works there it gives an
    // empty string, so the comparison fails readably.
    auto eyes = [&](const char* room) {   // of who works there
        for (const Ref<ObslugaZachowania>& member : FindAll<ObslugaZachowania>()) {
            if (member->ZalogantDataLoaded->GdziePracuje == room) return member->object->GetBelow<Skeleton>()->FindSlot("eyes")->Attachment();
        }
        return std::string();
    };
    EXPECT_EQ(eyes("Generator"), "sad") << "he ran next door";
    for (const Ref<ObslugaZachowania>& member : FindAll<ObslugaZachowania>()) {
        constexpr float Far = 12;
        // Whoever is within 12 units of a flame may rightly look afraid, and a conversation may
        // set the face too, so neither is judged.
        if (RoomHazards::IsPositionNearFlames(member->object->Position(), Far) || member->object->Get<CrewConversation>()->IsConversing()) continue;
        EXPECT_NE(member->object->GetBelow<Skeleton>()->FindSlot("eyes")->Attachment(), "afraid") << member->ZalogantDataLoaded->GdziePracuje << " is far from the flames";
    }
    play.Picture("ship-fire");

    // No key is pressed for the foam: standing near the flames has to be enough.
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(machines->object->Position().XY() + Vector2(7, 1.2f));
    play.Run(0.3f);
    play.Picture("ship-fire-foam");
    EXPECT_TRUE(play.RunUntil([&] { return !machines->HasFire(); }, 20));
    // He walks below the cable, wherever it hangs, and lets go.
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    for (const Ref<ShipHazardView>& cable : FindAll<ShipHazardView>()) {
        // Flames and cables share one view type, so flames are skipped here. Once the room has no
        // torn cable left there is nothing to walk to.
        if (cable->IsFire() || machines->State.Cables.size() == 0) continue;
        // Signed distance from captain to cable, positive when it hangs to his right. The cable
        // may be mended and vanish while he walks; the distance then counts as 0, which ends the
        // wait below. With a cable 3 units to the right he holds D until less than 0.4 is left.
        auto aside = [&] { return cable ? cable->object->Position().x - captain->Position().x : 0; };
        Key way = aside() < 0 ? Key::A : Key::D;
        play.Hold(way);
        play.RunUntil([&] { return std::fabs(aside()) < 0.4f; }, 4);
        play.Release(way);
    }
    EXPECT_TRUE(play.RunUntil([&] { return machines->State.Cables.size() == 0; }, 8));
    EXPECT_FALSE(machines->Ignite(2)) << "foam protects it for a while";
}

// Flames below the ceiling reach through the deck above. Who stands there isn't burned.
TEST(ShipHazards, BurnOnlyWhoIsInTheirRoom) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Life> life = captain->Get<Life>();
    const Ref<RoomHazards> stores = RoomCalled("Magazyn");
    const Bounds room = stores->object->Get<Room>()->GetBounds();
    // Cells are numbered row by row with the ceiling row last, so this is the first cell of that
    // row. With 10 columns and 4 rows it is 40 - 10 = 30, and the loop lights 30 to 39.
    const int top = stores->Layout.CellCount() - stores->Columns();
    for (int column = 0; column < stores->Columns(); ++column) ASSERT_TRUE(stores->Ignite(top + column));
    // Just above the room's upper edge, so he stands on the next deck, close to the flames. Five
    // seconds there must cost him nothing at all, while half a second inside the room, below, must
    // hurt.
    captain->Get<Body>()->SetPosition({room.center.x, room.Max().y + 1.15f});
    play.Run(5);
    EXPECT_EQ(life->LifeT, life->Full());
    captain->Get<Body>()->SetPosition({room.center.x, room.Max().y - 1.5f});
    play.Run(0.5f);
    EXPECT_LT(life->LifeT, life->Full());
}

// A cable draws the captain who comes near. He is shocked, then careful, and glad when it is whole.
TEST(ShipHazards, TheCaptainFeelsForHisShip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(RoomCalled("Kuchnia")->SpawnRandomCable());
    play.Run(0.2f);
    Ref<Object> captain = MyFunction::Shared()->Player;
    // The view is looked up after a short run. No fire was lit in this test, so the view found is
    // taken to be the cable.
    Ref<ShipHazardView> cable = play.FindA<ShipHazardView>();
    Ref<PlayerStateMenager> hands = captain->Get<PlayerStateMenager>();
    auto eyes = [&] { return captain->GetBelow<Skeleton>()->FindSlot("eyes")->Attachment(); };
    // Reads the cable's object, so it may be called only while the cable still hangs.
    auto away = [&] { return Distance(captain->Position().XY(), cable->object->Position().XY()); };
    captain->Get<Body>()->SetPosition(cable->object->Position().XY() + Vector2(-1, -1.9f));
    // Measured before time passes, as the start for the check that he is drawn closer. The offset
    // of 1 and 1.9 is about 2.15 long, so he has to come within about 1.65.
    float before = away();
    play.Run(0.3f);
    // The shock comes first: he has not begun to mend yet, and either startled face will do.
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
    // Joy is short: after two more seconds his ordinary eyes must be back.
    play.Run(2);
    EXPECT_EQ(eyes(), "open");
}

// A torn wall lets the air out: the fire goes out, leaves soot, and nothing catches until the wall is whole.
TEST(ShipHazards, NothingBurnsInSpace) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<RoomHazards> machines = RoomCalled("Generator");
    // Seven different cells: five side by side in the first row, then the start of the second row
    // and of the last. With 10 columns and 4 rows these are 0 to 4, 10 and 30. The soot count
    // below relies on each of them catching.
    for (int cell : {0, 1, 2, 3, 4, machines->Columns(), machines->Columns() * (machines->Rows() - 1)}) ASSERT_TRUE(machines->Ignite(cell));
    // The captain waits in another room, or he would put the flames out before the missing air
    // does.
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(RoomCalled("Kuchnia")->object->Position().XY() + Vector2(1, 1.2f));
    play.Run(1.5f);
    play.Picture("ship-fire-room");
    Ref<Room_DestrManager> walls = machines->object->Get<Room_DestrManager>();
    walls->RozwalRandomSciany(1);
    ASSERT_TRUE(walls->CzySaJakiesRozwaloneSciany());
    play.Run(0.5f);
    EXPECT_FALSE(machines->HasFire());
    EXPECT_FALSE(machines->Ignite(2));
    Ref<ShipFireSoot> soot = machines->object->GetBelow<ShipFireSoot>();
    ASSERT_TRUE(soot);
    // One mark for each of the seven flames, so none may have spread before the wall broke.
    EXPECT_EQ(soot->Count(), 7);
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(machines->object->Position().XY() + Vector2(8, 1.2f));
    play.Run(2);
    play.Picture("ship-fire-soot");
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(RoomCalled("Kuchnia")->object->Position().XY() + Vector2(1, 1.2f));
    // Every hole is closed directly, without the captain's work, because one left open would still
    // keep the room airless.
    for (const Ref<ForFix>& hole : walls->RepairPoints()) hole->Naprawiony();
    EXPECT_TRUE(machines->Ignite(2));
    // Holding and fading together are the whole life of a mark, and these marks are already older
    // than two seconds.
    play.Run(machines->Settings().SootHoldSeconds + machines->Settings().SootFadeSeconds);
    EXPECT_EQ(soot->Count(), 0);
}

// Who fell in them can be revived from then on, also when their room is taken off the ship.
TEST(ShipHazards, AreOutWhenTheLastBurningRoomIsGone) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    int out = 0;
    // The event is static and the listener writes to a local variable, so it has to be removed
    // before that variable is gone. It counts calls rather than setting a flag, so a fire reported
    // out twice would show as 2.
    const auto listener = RoomHazards::AllShipFiresExtinguished.Add([&out] { ++out; });
    const Ref<RoomHazards> gun = RoomCalled("Dzialko"), boiler = RoomCalled("BoilRoom");
    ASSERT_TRUE(gun->Ignite(0) && boiler->Ignite(0));
    MyShip_Spamer& builder = *play.FindA<MyShip_Spamer>();
    ASSERT_TRUE(builder.UsunPokoj(gun->object->Get<Room>(), false));
    EXPECT_EQ(out, 0) << "another one burns";
    ASSERT_TRUE(builder.UsunPokoj(boiler->object->Get<Room>(), false));
    EXPECT_EQ(out, 1);
    RoomHazards::AllShipFiresExtinguished.Remove(listener);
}

// Flames run along a vine faster than along the walls, and leave its seed alone.
TEST(ShipHazards, EatAVineUpToItsSeed) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    RoomPlantGrowth& vine = *play.Find("KomoraRozkwitu")->Get<RoomPlantGrowth>();
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, 20);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // He stays beside the seed while the vine grows, then leaves for the kitchen so that he
    // doesn't foam the fire.
    captain->SetPosition(vine.GetNodePosition(vine.GetSeedCellIndex()) + Vector3(1, 0.5f));
    ASSERT_TRUE(play.RunUntil([&] { return vine.State().OccupiedCells.size() > 5; }, 240));
    captain->SetPosition(RoomCalled("Kuchnia")->object->Position() + Vector3(2, 1.2f));
    size_t grown = vine.State().OccupiedCells.size();
    // The vine and the hazards number the room's cells alike, so a vine cell can be passed
    // straight to Ignite.
    ASSERT_TRUE(RoomCalled("KomoraRozkwitu")->Ignite(vine.State().OccupiedCells.back()));
    play.Run(1.2f);
    play.Picture("ship-fire-vine");
    play.Run(6);
    // At least three cells must be eaten: a vine of 6 has to shrink below 4.
    EXPECT_LT(vine.State().OccupiedCells.size(), grown - 2);
    EXPECT_TRUE(vine.HasRootSeed());
    // The message is built only when the check fails, so front() is never called on an empty log.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// Fuel that comes near a flame blows up, in the captain's hands and in the lander's tank. The front of fire takes a second.
TEST(ShipHazards, FuelBlowsUp) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<RoomHazards> machines = RoomCalled("Generator");
    ASSERT_TRUE(machines->Ignite(0));
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<ToCoNiose> hands = captain->Get<ToCoNiose>();
    hands->TakeZasoby(0, Zasoby::Fuel);
    play.Run(0.4f);
    EXPECT_TRUE(hands->CzyMamZasob(Zasoby::Fuel)) << "far from the fire";
    captain->Get<Body>()->SetPosition(machines->object->Position().XY() + Vector2(4, 1.2f));
    play.Run(0.4f);
    EXPECT_FALSE(hands->CzyMamZasob(Zasoby::Fuel));
    // Counted shortly after the blast. More flames must follow in the next 0.8 seconds, which
    // shows that the front travels instead of filling the room at once.
    size_t early = machines->State.Fires.size();
    play.Picture("ship-fuel-blast");
    play.Run(0.8f);
    EXPECT_GT(machines->State.Fires.size(), early);
    EXPECT_GT(machines->State.Fires.size(), 15u);
    play.Picture("ship-fuel-fire");

    Ref<RoomHazards> hangar = RoomCalled("Hangar");
    // An empty tank would make the final check for zero meaningless.
    ASSERT_GT(StatekPaliwo::instance->ObecnyStanPaliwa, 0);
    // A new flame or one already burning there will do, since Ignite alone may refuse.
    ASSERT_TRUE(hangar->Ignite(0) || hangar->HasFire());
    play.Run(0.2f);
    EXPECT_EQ(StatekPaliwo::instance->ObecnyStanPaliwa, 0);
}

// Whatever the saved game says: what makes sense burns on, once.
TEST(ShipHazards, OutliveDamagedRecords) {
    // Declared before both Plays, so the folder outlives them. The inner block closes the first
    // game before the second one loads from the same folder.
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        Ref<RoomHazards> stores = RoomCalled("Magazyn");
        FireCellState broken;
        broken.Cell = 3;
        broken.SpreadRemaining = -1e30f;
        broken.ExtinguishProgress = -1e30f;
        // Written straight into the state, past the checks in Ignite: three records of one cell
        // with absurd timers, then a cell far outside the room, and a cable at a negative cell.
        stores->State.Fires->assign(3, broken);
        broken.Cell = 100000;
        stores->State.Fires->push_back(broken);
        CableDamageState cable;
        cable.Cell = -4;
        stores->State.Cables->push_back(cable);
        DataCr::instance->SaveZmienne(true);
    }
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    Ref<RoomHazards> stores = RoomCalled("Magazyn");
    // Of four fire records one remains: the copies of cell 3 are merged and cell 100000 is
    // dropped.
    EXPECT_EQ(stores->State.Fires.size(), 1u);
    EXPECT_EQ(stores->State.Cables.size(), 0u);
    // One full dose is enough only if loading has mended the progress. Added to -1e30 in a float,
    // a few seconds would be lost and the flame could never go out.
    stores->Extinguish(3, stores->Settings().ExtinguishSeconds, true);
    EXPECT_FALSE(stores->HasFire());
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
        // Saved with no time run in between, so what is stored is just what was lit and torn
        // above.
        DataCr::instance->SaveZmienne(true);
    }
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    Ref<RoomHazards> stores = RoomCalled("Magazyn");
    EXPECT_TRUE(stores->HasFire());
    EXPECT_EQ(stores->State.Cables.size(), 1u);
}

// Wherever one tears, he only has to stand below it; a board at his elbow doesn't open meanwhile.
TEST(ShipHazards, EveryTornCableIsMendedFromBelow) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // Goes over a copy of the list, so nothing that happens to the ship's own list while the game
    // runs can upset the loop.
    for (const Ref<Room>& room : std::vector(MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku)) {
        RoomHazards& hazards = *room->object->Get<RoomHazards>();
        if (!hazards.SpawnRandomCable()) continue;
        // A cable spans three cells and Cell is the first, so the next one is its middle: a cable
        // at 4 covers 4 to 6 and he stands below 5.
        const float x = hazards.CellWorld(hazards.State.Cables->front().Cell + 1).x;
        captain->Get<Body>()->SetPosition({x, room->GetBounds().Min().y + 1.2f});
        EXPECT_TRUE(play.RunUntil([&] { return hazards.State.Cables.size() == 0; }, 8)) << room->object->name << " at " << x;
    }
}

// Cables tear where the ceiling is whole and nobody comes through it. One whose ceiling is gone is forgotten, and pays nothing.
TEST(ShipHazards, CablesHangFromAWholeCeiling) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    int hatches = 0;
    for (const Ref<Room>& room : std::vector(MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku)) {
        RoomHazards& hazards = *room->object->Get<RoomHazards>();
        const std::vector<int> sites = hazards.FindCableSites();
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            const bool hatch = point && point->ConnectedConnectionPoint && point->connectionDirection == ConnectionPoint::ConnectionDirection::Up;
            hatches += hatch;
            // A site is the first of three cells, so site + 1 is its middle. Within 2 of that lie
            // the cable's own cells and one more on either side: for site 4 no hatch may open at 3
            // to 7.
            for (int site : sites) EXPECT_FALSE(hatch && std::abs(hazards.EntryCell(point->object->Position()) - (site + 1)) <= 2) << room->object->name;
        }
    }
    // Without a single connected hatch the checks above would pass without testing anything.
    EXPECT_GT(hatches, 0);

    RoomHazards& kitchen = *RoomCalled("Kuchnia");
    ASSERT_TRUE(kitchen.SpawnRandomCable());
    const int torn = kitchen.State.Cables->front().Cell;
    // The torn cable blocks its own place, and the report names its first and last cell, such as
    // 4-6.
    EXPECT_NE(kitchen.CableSpawnDiagnostics().find("overlaps existing cable at " + std::to_string(torn) + "-" + std::to_string(torn + 2)), std::string::npos);
    const Ref<Tilemap>& ceiling = kitchen.object->Get<Room>()->Podloga;
    Vector3 above = kitchen.CellWorld(torn + 1);
    above.y = kitchen.object->Get<Room>()->GetBounds().Max().y;
    // The point lies on the room's upper edge, so one cell down is the ceiling row. Taking the
    // tile above the cable's middle is enough to make the whole cable lose its hold.
    ceiling->SetTile(ceiling->WorldToCell(above) - Cell(0, 1), nullptr);
    play.Run(1.3f);
    EXPECT_EQ(kitchen.State.Cables.size(), 0u);
    // The ship event has to go along with the cable, or it would stay open with nothing left to
    // mend.
    EXPECT_FALSE(ShipEventManager::Instance->TryGetEvent(ShipEventGameplayBridge::CableDamageEventId));
    EXPECT_NE(kitchen.CableSpawnDiagnostics().find("missing ceiling tile"), std::string::npos);
}
