/*
 * Plays the started game aboard the ship to check how wall blocks break, are mended, saved and
 * torn away with their room, and that the hull keeps the captain out. A typical test starts a
 * Play, gets aboard with BeginAboard, finds a room by name and adds offsets to the position of its
 * object to point at a block. It then breaks that block, puts the captain somewhere and lets game
 * time run until the wall, the stock of ore or his place shows the result. Game time passes only
 * in the Run and RunUntil calls and the helpers that are given the Play, so what follows a change
 * often needs a short run first.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/ai/Paths.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/common/Actions.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "tests/support/Way.h"

namespace {

Ref<Room> RoomCalled(Play& play, const char* name) { return play.Find(name)->Get<Room>(); }

// The block of the room that lies there.
Ref<BoxLife> WallAt(const Ref<Room>& room, Vector2 place) {
    // Inactive blocks are passed over, and the first active one that covers the point wins. A
    // broken block isn't found any more, as AreKeptWithTheGame expects, so a test that wants to
    // watch its repair has to take the reference before it breaks the wall.
    for (const Ref<BoxLife>& wall : room->object->Get<RoomInfo>()->Sciany) {
        if (wall->object->Active() && wall->Col->Contains(place)) return wall;
    }
    return nullptr;
}

// Opens a whole block with one hit: a mended one has a LifeT of 4, and the first test shows that 3
// points don't destroy it. The wall must not be null, for it is used at once.
void Break(const Ref<BoxLife>& wall) {
    DamageInfo hit(wall->object, 4, 0, DamageType::Pocisk);
    wall->TakeDamage(hit);
}

}

// Shot open, a wall lets air out until the captain has welded it, and that costs an ore.
TEST(ShipWalls, BreakAndAreWelded) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    Ref<Room> boiler = RoomCalled(play, "BoilRoom");
    Vector2 stern = boiler->object->Position().XY();
    Ref<BoxLife> wall = WallAt(boiler, stern + Vector2(0, 1));
    ASSERT_TRUE(wall);
    // One point less than a whole block bears. The hit of 4 that follows then breaks it for
    // certain, and the LifeT of 4 at the end shows that welding restores the full strength, not
    // just what the last hit took.
    DamageInfo scratch(wall->object, 3, 0, DamageType::Pocisk);
    wall->TakeDamage(scratch);
    EXPECT_FALSE(wall->IsDestroyed());
    Break(wall);
    Ref<Room_DestrManager> damage = boiler->object->Get<Room_DestrManager>();
    EXPECT_TRUE(wall->IsDestroyed() && damage->CzySaJakiesRozwaloneSciany());
    EXPECT_FALSE(wall->Col->Enabled());
    // One broken block makes one place to repair.
    ASSERT_EQ(damage->RepairPoints().size(), 1u);

    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    Ref<Object> captain = MyFunction::Shared()->Player;
    // Near enough to weld: the same spot serves for both halves of the test, so that the ore added
    // below is all that changes between them.
    captain->Get<Body>()->SetPosition(stern + Vector2(0.8f, 1.2f));
    play.Run(1.5f);
    play.Picture("wall-broken");
    EXPECT_FALSE(captain->Get<PlayerStateMenager>()->IsRepairing()) << "there is no ore";
    // Two are given so that the one left at the end proves the price: 2 - 1 = 1.
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 2);
    ASSERT_TRUE(play.RunUntil([&] { return captain->Get<PlayerStateMenager>()->IsRepairToolWorking(); }, 4));
    play.Run(1.5f);
    play.Picture("wall-welded");
    EXPECT_GT(captain->Position().x, boiler->GetBounds().Min().x + 1.2f) << "he leans into the hull";
    EXPECT_TRUE(play.RunUntil([&] { return !wall->IsDestroyed(); }, 8));
    EXPECT_TRUE(wall->Col->Enabled());
    EXPECT_EQ(wall->LifeT, 4);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 1);
    EXPECT_FALSE(damage->CzySaJakiesRozwaloneSciany());
    EXPECT_TRUE(play.log.empty());
}

// Whoever runs past a hole welds on his way, and isn't held up by it.
TEST(ShipWalls, AreWeldedInPassing) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Room> room = RoomCalled(play, "Jadalnia");
    const Vector2 origin = room->object->Position().XY();
    const Ref<Body> captain = Captain()->Get<Body>();
    const PlayerStateMenager& hands = *Captain()->Get<PlayerStateMenager>();
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 1);
    // He starts 3.5 to the left of the hole at 5 and runs past it, up to 6.
    captain->SetPosition(origin + Vector2(1.5f, 1.15f));
    play.Run(0.5f);
    Break(WallAt(room, origin + Vector2(5, -0.3f)));
    // Gathered over all steps, since he needs to be repairing in only one of them while he passes.
    bool welds = false;
    play.Hold(Key::D);
    while (captain->Position().x < origin.x + 6) {
        const float before = captain->Position().x;
        play.Run(0.1f);
        welds |= hands.IsRepairing();
        // Each step of 0.1 s must bring him more than 0.05 further. This also ends the loop if he
        // gets stuck, for otherwise he would never reach its end.
        ASSERT_GT(captain->Position().x, before + 0.05f);
    }
    play.Release(Key::D);
    EXPECT_TRUE(welds);
    // Once the key is released he welds in earnest. Walking off must still work then: half a
    // second to the left has to take him more than 1 away.
    ASSERT_TRUE(play.RunUntil([&] { return hands.IsRepairToolWorking(); }, 2));
    const float stood = captain->Position().x;
    play.Hold(Key::A);
    play.Run(0.5f);
    EXPECT_LT(captain->Position().x, stood - 1);
    play.Release(Key::A);
}

// Both rooms have a floor where they meet. One hole goes through both, and both close with it.
TEST(ShipWalls, AHoleInTheFloorGoesThroughTheCeilingBelow) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    Ref<Room> above = RoomCalled(play, "Jadalnia"), below = RoomCalled(play, "Magazyn");
    // This point lies 0.3 below the origin of the upper room, where its floor and the ceiling of
    // the lower room overlap. Each room has a block of its own there.
    Vector2 place = above->object->Position().XY() + Vector2(6.75f, -0.3f);
    Ref<BoxLife> floor = WallAt(above, place), ceiling = WallAt(below, place);
    ASSERT_TRUE(floor && ceiling);
    // Asks the physics and not the blocks, because two colliders cover the place and both have to
    // be out of the way.
    auto open = [&] { return !Physics::OverlapPoint(place, ContactFilter(LayerMask::Of({23}), false)); };
    EXPECT_FALSE(open());
    Break(floor);
    play.Run(0.1f);
    EXPECT_TRUE(open());
    // The lower block gives way without being destroyed itself. Its IsDestroyed therefore doesn't
    // tell whether one can pass there.
    EXPECT_FALSE(ceiling->IsDestroyed());
    // Mends the hole directly, without the captain or any ore. The block below has to become solid
    // again along with it.
    above->object->Get<Room_DestrManager>()->RepairPoints().front()->Naprawiony();
    play.Run(0.1f);
    EXPECT_FALSE(open());
    EXPECT_TRUE(ceiling->Col->Enabled());
}

// Whoever welds at the edge of a hole, or in the middle of it, steps out when it closes: never into space.
TEST(ShipWalls, TheWelderMakesRoom) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    const Ref<Body> captain = MyFunction::Shared()->Player->Get<Body>();
    // Offsets from the origin of the room. The hole is the same each time, and he stands 1.2
    // beside it, right above it, or below the floor.
    const struct { const char* room; Vector2 hole, stands; } cases[] = {
        {"Magazyn", {5, -0.3f}, {6.2f, 1.15f}},
        {"Magazyn", {5, -0.3f}, {5, 0.4f}},
        {"Magazyn", {5, -0.3f}, {5, -0.8f}},   // he comes from outside
    };
    for (const auto& [name, hole, stands] : cases) {
        const Ref<Room> room = RoomCalled(play, name);
        const Vector2 origin = room->object->Position().XY();
        // Looked up anew in each round, which works because the round before has closed the hole
        // again.
        const Ref<BoxLife> wall = WallAt(room, origin + hole);
        Break(wall);
        // One ore pays for the one hole of this round.
        ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 1);
        captain->SetPosition(origin + stands);
        EXPECT_TRUE(play.RunUntil([&] { return !wall->IsDestroyed(); }, 12)) << captain->Position().x - origin.x << " " << captain->Position().y - origin.y;
        // A closed wall isn't enough: he could have been pushed out through the floor. In the last
        // case he has to come in from below before it closes.
        EXPECT_TRUE(room->Contains(captain->Position())) << name << " " << stands.x;
    }
}

// The cockpit's front wall is broken, but the nose before it is whole: who floats there is led to another way in.
TEST(ShipWalls, NoWayLeadsThroughTheNose) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Room> cockpit = RoomCalled(play, "Kokpit");
    const Vector2 origin = cockpit->object->Position().XY();
    // Two blocks, one above the other, so that the front wall itself is open from the inside up to
    // the nose.
    Break(WallAt(cockpit, origin + Vector2(9, 2.25f)));
    Break(WallAt(cockpit, origin + Vector2(9, 3.75f)));
    play.Run(1);
    // From 15, beyond the front wall at 9, to a place inside at 5. The path is filled in later, so
    // Done has to be awaited before its error and points are read.
    const std::shared_ptr<Path> way = Paths::Find(origin + Vector2(15, 3), origin + Vector2(5, 2), {}, 1);
    ASSERT_TRUE(play.RunUntil([&] { return way->Done(); }, 3));
    ASSERT_FALSE(way->error);
    // The way must really arrive. One that gave up outside would keep clear of the nose too, and
    // the check below would prove nothing.
    EXPECT_LT(Distance(way->points.back(), way->to), 1);
    const Ref<Collider> nose = play.Find("Nose")->Get<Collider>();
    for (Vector2 point : way->points) EXPECT_FALSE(nose->Contains(point)) << point.x - origin.x << " " << point.y - origin.y;
}

// A room is built onto a torn wall: where its door is, nothing is left to mend, or that would wall the door up.
TEST(ShipWalls, ADoorTakesThePlaceOfAHole) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    const Ref<Room> boiler = RoomCalled(play, "BoilRoom");
    // Two holes in the same side wall, at heights 1 and 5.5. The new room's door comes only to the
    // lower one.
    const Vector2 door = boiler->object->Position().XY() + Vector2(0, 1), overIt = door + Vector2(0, 4.5f);
    for (Vector2 hole : {door, overIt}) Break(WallAt(boiler, hole));
    ship.EdytorMyShipSkr->WlaczEdytorDoklejaniaDanegoPokoju(ship.EdytorMyShipSkr->GetIndexFromName("KorytarzPoziomy"));
    const auto& places = ship.MyShipSpamer->Buttons();
    // Of all the places on offer, the one that belongs to the boiler room is taken, so that the
    // new room is joined to the torn wall.
    const auto behind = std::ranges::find(places, boiler, [](const Ref<Object>& one) { return one->Get<Iko_Plus_PartStatek>()->RoomNaScenie; });
    ASSERT_NE(behind, places.end());
    (*behind)->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(0.5f);
    // Two blocks were broken, but only the one over the door still has to be paid for.
    EXPECT_EQ(ship.KosztNaprawyCalegoStatku(), 1);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 2);
    ship.NaprawCalyStatek(1);
    play.Run(0.1f);
    // Even after the whole ship is repaired, nothing solid may stand in the doorway, while the
    // block above it is back.
    EXPECT_FALSE(Physics::OverlapPoint(door, ContactFilter(LayerMask::Of({23}), false)));
    EXPECT_TRUE(WallAt(boiler, overIt));
}

// He stands at the foot of a wall, and the hole is over his head.
TEST(ShipWalls, AHoleHighInASideWallIsWeldedFromBelow) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 2);
    for (const char* name : {"Hangar", "Magazyn"}) {
        Ref<Room> room = RoomCalled(play, name);
        // The origin is at the left end of the room, so adding its width gives the foot of the
        // right wall.
        const Vector2 corner = room->object->Position().XY() + Vector2(static_cast<float>(room->Width), 0);
        Ref<BoxLife> wall = WallAt(room, corner + Vector2(0, 3.8f));
        ASSERT_TRUE(wall);
        Break(wall);
        // He stands at 1.2 and the hole is at 3.8, which is 2.6 above him.
        MyFunction::Shared()->Player->Get<Body>()->SetPosition(corner + Vector2(-0.8f, 1.2f));
        EXPECT_TRUE(play.RunUntil([&] { return !wall->IsDestroyed(); }, 9)) << name;
    }
}

// Whoever stands in the door below a hole doesn't see it: the lintel is between them.
TEST(ShipWalls, AHoleOverADoorIsWeldedFromTheDoor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    // More than the three rounds below use up, so a lack of ore can't be what keeps him from
    // welding.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 5);
    const Ref<Room> hangar = RoomCalled(play, "Hangar");
    const Vector2 door = hangar->object->Position().XY();
    const Ref<BoxLife> corner = WallAt(hangar, door + Vector2(0.3f, hangar->GetBounds().Size().y - 0.3f));
    ASSERT_TRUE(corner);
    // On one side of the doorway, in the middle of it and on the other side. The same block is
    // broken again each time, so each round relies on the one before having mended it.
    for (float side : {-0.6f, 0.0f, 0.7f}) {
        Break(corner);
        Captain()->Get<Body>()->SetPosition(door + Vector2(side, 1.2f));
        play.Run(1.5f);
        play.Picture("hole-over-door");
        EXPECT_TRUE(play.RunUntil([&] { return !corner->IsDestroyed(); }, 9)) << side;
    }
}

// The arrow leads him below it: he who rests there flies up. Without ore, or aside of it, he stays where he is.
TEST(ShipWalls, AHoleInTheCeilingDrawsWhoStandsBelow) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    const Ref<Room> above = RoomCalled(play, "Jadalnia"), below = RoomCalled(play, "Magazyn");
    const Vector2 floor = above->object->Position().XY() + Vector2(6.75f, -0.3f);
    const Ref<BoxLife> wall = WallAt(above, floor);
    Break(wall);
    // He is 1 aside of the hole but has no ore, so he must not rise: from 1.2 he has to stay below
    // 1.5.
    Captain()->Get<Body>()->SetPosition({floor.x + 1, below->object->Position().y + 1.2f});
    play.Run(2);
    EXPECT_LT(Captain()->Position().y, below->object->Position().y + 1.5f);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 1);
    // Now there is ore, but he is 2 aside, too far for the hole to draw him.
    Captain()->Get<Body>()->SetPosition({floor.x + 2, below->object->Position().y + 1.2f});
    play.Run(2);
    EXPECT_NEAR(Captain()->Position().x, floor.x + 2, 0.1f);
    // The same place as the first time. Only the ore is new, so it must be the ore that lets him
    // fly up.
    Captain()->Get<Body>()->SetPosition({floor.x + 1, below->object->Position().y + 1.2f});
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Get<PlayerStateMenager>()->IsRepairToolWorking(); }, 5));
    play.Run(1.2f);
    play.Picture("ceiling-welded");
    EXPECT_LT(Captain()->Position().y, below->GetBounds().Max().y - 2.8f) << "his head is in the room above";
    EXPECT_TRUE(play.RunUntil([&] { return !wall->IsDestroyed(); }, 9));
}

// A board hangs just below the hole, and is nearer to him.
TEST(ShipWalls, AHoleIsWeldedBeforeABoardIsUsed) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 1);
    Ref<Room> cockpit = RoomCalled(play, "Kokpit");
    const Vector2 board = MyShip_Manager::instance->BudowaObjButton->Position().XY();
    Ref<BoxLife> ceiling = WallAt(cockpit, {board.x, cockpit->GetBounds().Max().y - 0.3f});
    ASSERT_TRUE(ceiling);
    Break(ceiling);
    // He is put right on the board, so it couldn't be any nearer, and still the hole has to come
    // first.
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(board);
    EXPECT_TRUE(play.RunUntil([&] { return !ceiling->IsDestroyed(); }, 9));
}

// The same walls are broken after a restart, and scratches stay.
TEST(ShipWalls, AreKeptWithTheGame) {
    // Both games below use this folder, so it has to outlive them both.
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        // This game ends with the block around it, before the second one starts. What the second
        // one knows of the damage has to come from the folder.
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        play.Run(0.5f);
        Ref<Room> stores = RoomCalled(play, "Magazyn");
        Vector2 origin = stores->object->Position().XY();
        Break(WallAt(stores, origin + Vector2(5, -0.3f)));
        // Half of the 4 a mended block has: scratched but not broken, so that both kinds of damage
        // are saved.
        WallAt(stores, origin + Vector2(8, -0.3f))->LifeT = 2;
        DataCr::instance->SaveZmienne(true);
    }
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    Ref<Room> stores = RoomCalled(play, "Magazyn");
    Vector2 origin = stores->object->Position().XY();
    // Nothing is found where the broken block was, and the single repair point below shows that it
    // is still known as a hole to be mended.
    EXPECT_FALSE(WallAt(stores, origin + Vector2(5, -0.3f)));
    EXPECT_EQ(WallAt(stores, origin + Vector2(8, -0.3f))->LifeT, 2);
    EXPECT_EQ(stores->object->Get<Room_DestrManager>()->RepairPoints().size(), 1u);
}

// An enemy in a room sets off its alarm lamp only while the ship is under attack.
TEST(ShipWalls, ARoomNoticesWhoBreaksIn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->Level = 10;
    Ref<Room> kitchen = RoomCalled(play, "Kuchnia");
    // Puts an enemy into the kitchen for 0.2 s, takes it away again and tells whether the lamp is
    // on. The peaceful call has to come first, since nothing here switches the lamp off between
    // the two.
    auto breakIn = [&] {
        Ref<Object> intruder = Copy(Templates::Find("Enemies/Latwy"), kitchen->object->Position() + Vector3(4, 2));
        play.Run(0.2f);
        Destroy(intruder);
        return kitchen->object->Get<RoomInfo>()->LampkaAlarmowaWlaczona;
    };
    EXPECT_FALSE(breakIn()) << "nobody attacks";
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    EXPECT_TRUE(breakIn());
}

// A room that blows up takes its time, then the ship closes behind it.
TEST(ShipWalls, ARoomBlowsUp) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    Ref<Room> bedroom = RoomCalled(play, "Sypialnia");
    size_t rooms = play.FindA<MyShip_Spamer>()->ListaZespRooms.size();
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(bedroom->object->Position().XY() + Vector2(3, 1.2f));
    play.Run(2);
    // Starts the destruction without any enemy being there.
    bedroom->object->Get<RoomInfo>()->WykrytoWroga(nullptr);
    play.Run(1.5f);
    play.Picture("room-blows-up");
    EXPECT_TRUE(MagaerKomunikatow::instance->Shown()) << "he is told";
    // After 1.5 s it is still going on. The room must neither vanish at once nor stay, so it gets
    // up to 8 s more.
    EXPECT_TRUE(bedroom->object->Get<RoomInfo>()->CzyTrwaNiszczenie());
    // The reference turns false when the room is destroyed, so it serves as the sign that it is
    // gone.
    EXPECT_TRUE(play.RunUntil([&] { return !bedroom; }, 8));
    EXPECT_EQ(play.FindA<MyShip_Spamer>()->ListaZespRooms.size(), rooms - 1);
    play.Run(1.5f);
    play.Picture("room-blown-up");
}

// Behind the map it goes on. Whoever comes home from a flight finds the room whole: it doesn't fall apart at the next change.
TEST(ShipWalls, ARoomBlowsUpWhileHeLeaves) {
    for (bool flies : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        play.Run(0.5f);
        Ref<Room> bedroom = RoomCalled(play, "Sypialnia");
        // In both rounds the destruction has already begun when he leaves. Then he either only
        // opens the map or really flies to a planet.
        bedroom->object->Get<RoomInfo>()->WykrytoWroga(nullptr);
        play.Run(1.5f);
        if (!flies) {
            ASSERT_TRUE(OpenMap(play));
            UI_Space::instance->Btn_WlaczSwojaPlanete();
            EXPECT_TRUE(play.RunUntil([&] { return !bedroom; }, 10));
            continue;
        }
        ASSERT_TRUE(GoToAPlanet(play));
        GameMenager::instance->GotToMyShipPoWalce();
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(1);
        // Raised by hand, so that the test needn't wait for something else to change the walls. A
        // destruction that had merely been put off would show now.
        Actions::UpdateInfoSciany.Raise();
        EXPECT_FALSE(RoomCalled(play, "Sypialnia")->object->Get<Room_DestrManager>()->CzySaJakiesRozwaloneSciany());
    }
}

// It holds the ship together by then: it stays, and can be mended.
TEST(ShipWalls, ARoomThatBlowsUpStaysWhenAnotherOneWasBuiltOnToIt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    Ref<Room> boiler = RoomCalled(play, "BoilRoom");
    const RoomInfo& info = *boiler->object->Get<RoomInfo>();
    boiler->object->Get<RoomInfo>()->WykrytoWroga(nullptr);
    // Short enough that the room still stands when the next one is joined to it.
    play.Run(0.5f);
    ship.EdytorMyShipSkr->WlaczEdytorDoklejaniaDanegoPokoju(ship.EdytorMyShipSkr->GetIndexFromName("KorytarzPoziomy"));
    const auto& places = ship.MyShipSpamer->Buttons();
    const auto beside = std::ranges::find(places, boiler, [](const Ref<Object>& one) { return one->Get<Iko_Plus_PartStatek>()->RoomNaScenie; });
    ASSERT_NE(beside, places.end());
    (*beside)->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    // As long as ARoomBlowsUp gives a room to disappear after its first check.
    play.Run(8);
    // Has to come before the next use of info, which refers to a part of this room and would
    // dangle if the room were gone.
    ASSERT_TRUE(boiler);
    EXPECT_FALSE(info.CzyTrwaNiszczenie());
    const auto torn = std::ranges::count_if(info.Sciany, [](const Ref<BoxLife>& wall) { return wall && wall->IsDestroyed(); });
    EXPECT_GT(torn, 0);
    // One ore for each torn block: with three torn, the whole repair would cost 3.
    EXPECT_EQ(ship.KosztNaprawyCalegoStatku(), torn);
}

// Torn apart at once, it takes along what stands on the hull beside it.
TEST(ShipWalls, ATornRoomTakesTheNearestDecorationAlong) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    const size_t decorations = MyFunction::Shared()->ListaOzdobDoZniszczenia.size();
    // With more than two to begin with, losing exactly one can be told from losing them all.
    ASSERT_GT(decorations, 2u);
    Ref<Room> bedroom = RoomCalled(play, "Sypialnia");
    bedroom->object->Get<RoomInfo>()->RozwalPokojBezSprawdzaniaCzyMozna();
    play.Run(0.2f);
    play.Picture("room-torn-apart");
    EXPECT_FALSE(bedroom);
    EXPECT_EQ(MyFunction::Shared()->ListaOzdobDoZniszczenia.size(), decorations - 1);
}

// It is lower than the rooms beside it, but not the hull above it.
TEST(ShipWalls, OneWalksOverAnAirlockToTheNextRoof) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<MyShip_Spamer> builder = MyShip_Manager::instance->MyShipSpamer;
    // With the built airlock removed, the builder sets up one of its own as ExitRoomZesp, and that
    // is the one he walks over.
    ASSERT_TRUE(builder->UsunPokoj(RoomCalled(play, "ShipExit"), true));
    play.Run(0.5f);
    const Vector2 airlock = builder->ExitRoomZesp->object->Position().XY();   // now at the end of the middle deck
    // He starts 8 above it and is brought down for a second. Then he has 2 s to get past 4 to the
    // right, which he can't if he is caught on the way.
    Captain()->Get<Body>()->SetPosition(airlock + Vector2(1, 8));
    play.Hold(Key::S);
    play.Run(1);
    play.Release(Key::S);
    play.Hold(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x > airlock.x + 4; }, 2));
    play.Release(Key::D);
}

// From all around he flies against it, bow, engines and dome included. Only the airlock lets him in.
TEST(ShipWalls, TheHullHoldsFromOutside) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    std::map<std::string, Bounds> closed;
    // The number of entries so far is added to the name, so that rooms of the same name don't
    // overwrite each other.
    for (const Ref<Room>& room : MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku) closed[room->object->name + std::to_string(closed.size())] = room->GetBounds();
    // For parts that aren't rooms: the box is given by two corners relative to the object's
    // position.
    auto close = [&](const char* name, Vector3 low, Vector3 high) {
        const Vector3 place = play.Find(name)->Position();
        closed[name] = Bounds::FromCorners(place + low, place + high);
    };
    close("Nose", {0, 0}, {3.5f, 5});
    close("Engines(Clone)", {0, 0.5f}, {2, 4.5f});
    close("Dome(Clone)/Dome", {-4, 0}, {4, 2});
    // Starts from a box that belongs to the ship, then grows until it holds every closed part.
    Bounds ship = closed["Nose"];
    for (const auto& [name, part] : closed) ship.Include(part);
    const Vector2 low = ship.Min().XY(), high = ship.Max().XY();
    const Ref<Body> captain = Captain()->Get<Body>();
    auto fly = [&](Vector2 from, Key key) {
        captain->SetPosition(from);
        // Without this, the speed of the flight before would carry over into this one.
        captain->SetVelocity({});
        play.Hold(key);
        play.Run(2.5f);
        play.Release(key);
        for (const auto& [name, part] : closed) {
            // The box's own depth is used for the point, so that only x and y decide whether he is
            // inside.
            EXPECT_FALSE(part.Contains(Vector3(captain->Position(), part.center.z))) << name << " from " << from.x << " " << from.y << ", now at " << captain->Position().x << " " << captain->Position().y;
        }
    };
    constexpr float Away = 4;
    // Along the whole length, from above and from below, every 2.5.
    for (float x = low.x; x < high.x; x += 2.5f) {
        fly({x, high.y + Away}, Key::S);
        fly({x, low.y - Away}, Key::W);
    }
    const Bounds airlock = play.Find("ShipExit")->Get<Room>()->GetBounds();
    for (float y = low.y; y < high.y; y += 1.5f) {
        // From the left he would get in through the airlock, so rows within its half height plus 2
        // of its centre are left out. From the right each row is flown.
        if (std::fabs(y - airlock.center.y) > airlock.extents.y + 2) fly({low.x - Away, y}, Key::D);
        fly({high.x + Away, y}, Key::A);
    }
    // The steps of 2.5 needn't meet the middle of the nose, so it gets a flight of its own.
    fly({closed["Nose"].center.x, high.y + Away}, Key::S);
    play.Picture("hull-holds");
}
