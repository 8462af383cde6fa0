/*
 * Builds ships out of rooms and checks what comes of it: which rooms may be added, moved or taken
 * off, how their doors and walls join, what a reload brings back and where the crew can walk. Most
 * cases share a fixture that copies the builder prefab, loads the saved layout into it and lets a
 * little play time pass; the crew cases start a whole game instead. A change takes two steps: the
 * editor or the builder first offers plus buttons for a room, then a click on one of them puts it
 * there. The results are read from the builder's room list, the room registry and the links
 * between connection points. Tests of damaged or crowded saves edit the saved list, write it to
 * disk and load again.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/ai/Paths.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "game/interiors/Room.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/SpaceShip_Data.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "tests/support/Way.h"

namespace {

using Kind = ShipRooms::RodzajCzesciStatku;

// A ship on its own: no captain, no crew, but a saved game.
class ShipLayout : public testing::Test {
protected:
    // The camera carries the MainCamera tag, as a later test fetches it through Camera::Main().
    // DataCr has to be added before the last line, which goes through its static instance.
    ShipLayout() {
        Ref<Camera> camera = Object::Create("Main Camera")->Add<Camera>();
        camera->object->tag = "MainCamera";
        camera->object->SetPosition({0, 0, -50});
        Object::Create("Saved game")->Add<DataCr>();
        DataCr::instance->RestujDane();
    }

    // A second call within a test stands for a restart: the old ship is destroyed first, so two
    // never stand at once, and builder and layout are fetched anew. Room references taken earlier
    // belong to the destroyed ship, so whatever is compared across a reload, such as a name, a
    // place or a count, must be copied out beforehand.
    void Load(bool tutorial = false) {
        if (ship) DestroyNow(ship);
        ship = Copy(Templates::Find("Ship/Builder"));
        builder = ship->Get<MyShip_Spamer>();
        layout = ship->Get<EdytorMyShip>();
        layout->LoadAllZRzeczZ_OB_ObiektyZesp(tutorial);
        play.Run(0.2f);
    }
    const ShipRooms& Rooms() const { return *layout->ShipRoomsSO; }
    // Null when the ship has no room of this kind. With several of a kind, GetByRodzaj decides
    // which one comes back.
    Ref<Room> Find(Kind kind) const {
        Ref<Object> found = Rooms().GetByRodzaj(kind);
        return found ? found->Get<Room>() : nullptr;
    }
    Ref<Object> Prefab(const char* name) const { return layout->BazaPrefabowCzesciStatku->GetPrefab(name); }
    // Presses the first plus that is offered for this room.
    Ref<Room> Build(const char* name) {
        // Null has two meanings here: no place was offered, or the click added no room. Callers
        // assert on the result before they use it.
        layout->WlaczEdytorDoklejaniaDanegoPokoju(layout->GetIndexFromName(name));
        if (builder->Buttons().empty()) return nullptr;
        // Without this count a click that did nothing would go unnoticed, as back() would hand out
        // an older room as the new one.
        size_t before = builder->ListaZespRooms.size();
        Ref<Object> button = builder->Buttons().front();
        button->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.5f);
        return builder->ListaZespRooms.size() > before ? builder->ListaZespRooms.back() : nullptr;
    }
    // Through doors, from the first one.
    size_t RoomsInReach() const {
        // The vector is both the queue and the record of visited rooms. With A joined to B and B
        // to C it grows from {A} to {A, B} to {A, B, C}, and the answer is 3. It is walked by
        // index because push_back may move its elements. The room list must not be empty.
        std::vector<Ref<Room>> reached{builder->ListaZespRooms.front()};
        for (size_t next = 0; next < reached.size(); ++next) {
            for (const Ref<ConnectionPoint>& point : Ref<Room>(reached[next])->ConnectionPoints) {
                Ref<Room> beyond = point->ConnectedConnectionPoint ? point->ConnectedConnectionPoint->RoomSkr : nullptr;
                // Links run both ways, so each room leads back to the one it was reached from; the
                // search in the list is what makes the walk end.
                if (beyond && std::ranges::find(reached, beyond) == reached.end()) reached.push_back(beyond);
            }
        }
        return reached.size();
    }
    static std::string SavedName(const Ref<Room>& room) { return room->object->Get<ObiektZapisywalny>()->Nazwa; }
    // Open means that there is a way through: it counts the points in use, not those still free to
    // build on.
    static int OpenPoints(const Ref<Room>& room) {
        return static_cast<int>(std::ranges::count_if(room->ConnectionPoints, [](const Ref<ConnectionPoint>& point) { return point->isUsed_; }));
    }

    // Declared first, so it exists before the constructor body creates objects, and it is
    // destroyed after the references below it.
    Play play;
    Ref<Object> ship;
    Ref<MyShip_Spamer> builder;
    Ref<EdytorMyShip> layout;
};

TEST_F(ShipLayout, ANewGamesShipStandsDoorToDoor) {
    Load();
    // One room for each entry of the starting set: none dropped, none added.
    EXPECT_EQ(builder->ListaZespRooms.size(), layout->OB_obiektyNaStart->ComposeObiekty.size());
    EXPECT_EQ(Rooms().Kokpit, Find(Kind::Kokpit));
    for (const Ref<Room>& room : builder->ListaZespRooms) {
        EXPECT_GT(OpenPoints(room), 0) << room->object->name << " has no door";
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            Ref<ConnectionPoint> other = point->ConnectedConnectionPoint;
            // A point without a partner has no other side to compare. For a linked pair, both ends
            // must name each other and hold the very same door, not one each.
            if (!other) continue;
            EXPECT_EQ(other->ConnectedConnectionPoint, point);
            EXPECT_TRUE(point->Door) << room->object->name;
            EXPECT_EQ(point->Door, other->Door);
        }
    }
    play.Picture("ship-new");
}

// A room bursts into place at a plus, gets a name of its own, and is there again after a restart.
TEST_F(ShipLayout, ABuiltRoomStaysWithItsNameAndItsDoors) {
    Load();
    Ref<Room> built = Build("Bateria");
    ASSERT_TRUE(built);
    // Taken as a string of its own, since the reload below destroys the room it comes from.
    std::string name = SavedName(built);
    EXPECT_EQ(name.substr(0, 8), "Bateria_");
    // Eight characters for "Bateria_" and 32 for the part that sets it apart, 40 in all.
    EXPECT_EQ(name.size(), 8u + 32);
    EXPECT_TRUE(std::ranges::any_of(built->ConnectionPoints, [](const Ref<ConnectionPoint>& point) { return point->ConnectedConnectionPoint && point->Door; }));
    // A click ends the offer, so no plus is left behind.
    EXPECT_TRUE(builder->Buttons().empty());
    Vector3 place = built->object->Position();
    size_t count = builder->ListaZespRooms.size();
    // Nothing is saved by hand before this reload: the room can only come back if building it has
    // stored it. It must also keep its place at the end of the list.
    Load();
    ASSERT_EQ(builder->ListaZespRooms.size(), count);
    EXPECT_EQ(SavedName(builder->ListaZespRooms.back()), name);
    EXPECT_EQ(builder->ListaZespRooms.back()->object->Position(), place);
}

TEST_F(ShipLayout, OnlyTheLastStoreroomIsFixed) {
    Load();
    Ref<Room> first = Find(Kind::Magazyn);
    EXPECT_FALSE(builder->CzyMoznaPrzesunacPokoj(first));
    Ref<Room> second = Build("Magazyn");
    ASSERT_TRUE(second);
    EXPECT_TRUE(builder->CzyMoznaPrzesunacPokoj(second));
    ASSERT_TRUE(builder->UsunPokoj(second, true));
    // The answer follows the rooms that stand now, not a mark set at loading: with the second one
    // gone, the first is the last again.
    EXPECT_FALSE(builder->CzyMoznaUsunacPokoj(first));
}

// Moved away and back, taken off: neighbours close their walls, and what would split the ship stays.
TEST_F(ShipLayout, RoomsMoveAndGoButNeverSplitTheShip) {
    Load();
    Ref<Room> gun = Find(Kind::Dzialko), kitchen = Find(Kind::Kuchnia), cockpit = Find(Kind::Kokpit);
    EXPECT_FALSE(builder->CzyMoznaUsunacPokoj(cockpit));
    EXPECT_FALSE(builder->CzyMoznaPrzesunacPokoj(cockpit));
    EXPECT_FALSE(builder->CzyMoznaUsunacPokoj(kitchen)) << "the cockpit hangs on it";
    EXPECT_FALSE(builder->CzyMoznaUsunacPokoj(Find(Kind::KorytarzPionowy))) << "the only way between the decks";
    Ref<ConnectionPoint> neighbour;
    // Keeps the neighbour's end of the link, not the gun room's own, because the side that is left
    // behind is what gets checked after the move. With several linked points the last one counts.
    for (const Ref<ConnectionPoint>& point : gun->ConnectionPoints) {
        if (point->ConnectedConnectionPoint) neighbour = point->ConnectedConnectionPoint;
    }
    ASSERT_TRUE(neighbour);
    Vector3 before = gun->object->Position();
    ASSERT_TRUE(builder->RozpocznijPrzesuwanie(gun));
    builder->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(0.5f);
    EXPECT_NE(gun->object->Position(), before);
    EXPECT_GT(OpenPoints(gun), 0);
    // Both the link and the used mark must go; with either left, the neighbour would still count
    // as joined to a room that has moved away.
    EXPECT_FALSE(neighbour->ConnectedConnectionPoint);
    EXPECT_FALSE(neighbour->isUsed_);

    // Counted after the move and before the removal. The builder's list and the registry are
    // separate, and both have to lose exactly one.
    size_t count = builder->ListaZespRooms.size(), registered = Rooms().AllRoomsStatku.size();
    EXPECT_TRUE(builder->UsunPokoj(gun, true));
    // Removal takes time: only after this run must the reference itself be empty.
    play.Run(1.5f);
    EXPECT_FALSE(gun);
    EXPECT_EQ(builder->ListaZespRooms.size(), count - 1);
    EXPECT_EQ(Rooms().AllRoomsStatku.size(), registered - 1);
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::Dzialko), 0);
    // As with building, no save is called here, so the removal must have stored itself.
    Load();
    EXPECT_EQ(builder->ListaZespRooms.size(), count - 1);
}

// Crooked ones, too, are one ship: everywhere a floor, a way from each room to the next, and no frame that takes long.
TEST_F(ShipLayout, GrowsToThirtyRooms) {
    Load();
    std::vector<std::string> kinds;
    for (const PrefabComposition& one : layout->BazaPrefabowCzesciStatku->Prefabs) kinds.push_back(one.Nazwa);
    // The steps of 7 and 5 mix kinds and places, yet give the same ship on each run: with 12 kinds
    // the first picks are 0, 7, 2 and 9. Skipped kinds and kinds without a free place use up a
    // turn, hence up to 300 turns for 30 rooms. No time passes in the loop, so a click must add
    // its room at once for the condition to see it.
    for (int i = 0; builder->ListaZespRooms.size() < 30 && i < 300; ++i) {
        const std::string& kind = kinds[static_cast<size_t>(i * 7) % kinds.size()];
        if (kind == "Kokpit" || kind == "Hangar" || kind == "ShipExit") continue;
        layout->WlaczEdytorDoklejaniaDanegoPokoju(layout->GetIndexFromName(kind));
        if (!builder->Buttons().empty()) builder->Buttons()[static_cast<size_t>(i * 5) % builder->Buttons().size()]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    }
    ASSERT_EQ(builder->ListaZespRooms.size(), 30u);
    // Offered only so that the picture shows the free places; the offer is called off again before
    // the doors are walked.
    layout->WlaczEdytorDoklejaniaDanegoPokoju(layout->GetIndexFromName("Kuchnia"));
    // This local hides the fixture's ship until the test ends. The camera backs off in proportion
    // to the width: bounds 100 wide put it at z = -62.
    Bounds ship = builder->GetTilemapBoundsWithMargin(5);
    Camera::Main()->object->SetPosition({ship.center.x, ship.center.y, -ship.Size().x * 0.62f});
    play.Run(2);
    play.Picture("ship-30");
    builder->AnulujPrzesuwanie();
    EXPECT_EQ(RoomsInReach(), 30u);
    layout->WlaczEdytorDoklejaniaDanegoPokoju(layout->GetIndexFromName("Dzialko"));
    const Ref<Object> leftmost = *std::ranges::min_element(builder->Buttons(), {}, [](const Ref<Object>& button) { return button->Position().x; });
    leftmost->Get<Iko_Plus_PartStatek>()->OnKlikniety();   // beside a higher deck
    play.Run(0.5f);
    // These are the weapons themselves, not the rooms of the same name. Each must stand outside
    // every room, and its aim is tried against the centre of each room, its own included.
    for (const Ref<ShipGuns::Dzialko>& gun : builder->object->GetAllBelow<ShipGuns::Dzialko>()) {
        EXPECT_FALSE(Rooms().RoomAt(gun->object->Position().XY())) << "rooms stand over its own, it stands on their roof";
        for (const Ref<Room>& room : builder->ListaZespRooms) EXPECT_FALSE(gun->PointsTo(room->GetBounds().center.XY())) << "it shoots into " << room->object->name;
    }
}

// On whichever side that one reaches over its roof.
TEST_F(ShipLayout, AGunStaysOnItsRoofBesideAHigherRoom) {
    Load();
    layout->ZapiszToCoJestNaScenie();
    // A copy of the list, so that the second turn starts without the room that the first one
    // added.
    const auto saved = *layout->SpaceShipData->obiektyZespamowane;
    const Vector3 below = Find(Kind::Dzialko)->object->LocalPosition();
    // With the gun room at (0, 0) the higher room is put at (3, 6) and then at (-4.5, 6), so it
    // reaches over the roof once from the right and once from the left.
    for (float aside : {3.0f, -4.5f}) {
        *layout->SpaceShipData->obiektyZespamowane = saved;
        const auto higher = Shared<ComposeObiekt>::New("Higher", "Sypialnia", below + Vector3(aside, 6), Quaternion(), Vector3(1, 1, 1));
        layout->SpaceShipData->obiektyZespamowane->push_back(higher);
        layout->ZapiszNaDysku();
        Load();
        const Bounds room = Find(Kind::Dzialko)->GetBounds();
        const Vector3 gun = builder->object->GetBelow<ShipGuns::Dzialko>()->object->Position();
        EXPECT_NEAR(gun.y, room.Max().y, 0.5f) << aside;
        // Probes both sides of the gun's foot, half a unit above and below it. For a gun at (10,
        // 8) the points (8.8, 8.5) and (11.2, 8.5) must be empty, while (8.8, 7.5) and (11.2, 7.5)
        // must lie in a room.
        for (float edge : {-1.2f, 1.2f}) {
            EXPECT_FALSE(Rooms().RoomAt(gun.XY() + Vector2(edge, 0.5f))) << aside;
            EXPECT_TRUE(Rooms().RoomAt(gun.XY() + Vector2(edge, -0.5f))) << aside;
        }
    }
}

// Rooms that share a wall still do so wherever they go: none is missing, and none stands in empty space.
TEST_F(ShipLayout, SharedWallsCoverTheShip) {
    // Adds everything up afresh on each call, as walls change with each move. A room with a hidden
    // wall still counts with its width, so a neighbour's wall has to make up for it: rooms 6 and 3
    // wide under one wall of 8.6 give 8.6 + 0.4 = 9 on both sides. A gap makes the shown sum too
    // small, a wall drawn twice makes it too large.
    const auto walls = [this] {
        struct Sum {
            float rooms = 0, shown = 0;
            int hidden = 0;
        } sum;
        for (const Ref<Room>& room : builder->ListaZespRooms) {
            const Ref<SpriteRenderer> wall = room->object->FindChild("Inside")->Get<SpriteRenderer>();
            // Skipped before its width is added, so that it is missing from both sums and not just
            // from one.
            if (wall->mode == SpriteRenderer::Mode::Simple) continue;   // the cockpit's
            constexpr float Margins = 0.4f;
            sum.rooms += static_cast<float>(room->Width);
            if (wall->Enabled()) sum.shown += wall->size.x + Margins;
            else ++sum.hidden;
        }
        return sum;
    };
    Load();
    const int shared = walls().hidden;
    EXPECT_GE(shared, 3) << "each shaft has a neighbour's wall";
    EXPECT_NEAR(walls().shown, walls().rooms, 0.01f);
    const Ref<Room> more = Build("KorytarzPionowy");
    ASSERT_TRUE(more);
    EXPECT_NEAR(walls().shown, walls().rooms, 0.01f);
    // A click ends the offer, so the move is begun again for each place, and before the buttons
    // are counted: the condition reads from left to right. The number of places may differ from
    // turn to turn.
    for (size_t place = 0; builder->RozpocznijPrzesuwanie(more) && place < builder->Buttons().size(); ++place) {
        builder->Buttons()[place]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        EXPECT_NEAR(walls().shown, walls().rooms, 0.01f) << place;
    }
    ASSERT_TRUE(builder->UsunPokoj(more, true));
    // The room that was added must leave no wall hidden on its account.
    EXPECT_EQ(walls().hidden, shared);
    EXPECT_NEAR(walls().shown, walls().rooms, 0.01f);
}

TEST_F(ShipLayout, NoLampHangsInAHatch) {
    Load();
    std::vector<float> lit;   // heights of shafts with a lamp
    for (const Ref<Room>& room : builder->ListaZespRooms) {
        if (room->object->name == "KorytarzPionowy" && room->object->FindChild("Lamp")->ActiveSelf()) lit.push_back(room->object->LocalPosition().y);
    }
    // Compares the whole list, so a second lit shaft fails as surely as a dark uppermost one.
    EXPECT_EQ(lit, std::vector<float>{6}) << "only the uppermost has a ceiling";
}

// Whatever stands below a shaft: nothing is in the way of who steps off its ladder.
TEST_F(ShipLayout, TheFootOfEveryLadderIsFree) {
    Load();
    int feet = 0;
    // Looks at each prefab by itself, outside the ship, since a ladder's foot depends only on what
    // its own room holds. Each copy is destroyed before the next one is made.
    for (const PrefabComposition& one : layout->BazaPrefabowCzesciStatku->Prefabs) {
        const Ref<Object> room = Copy(Prefab(one.Nazwa.c_str()));
        for (const Ref<ConnectionPoint>& point : room->Get<Room>()->ConnectionPoints) {
            if (point->connectionDirection != ConnectionPoint::ConnectionDirection::Up) continue;
            ++feet;
            const Ref<Object> ladder = point->object->FindChild("Ladder");
            ASSERT_TRUE(ladder) << one.Nazwa;
            constexpr float InLine = 0.25f, ElseFar = 1, Waist = 1;   // world units
            const Vector3 at = ladder->Position();
            // Either exactly in line or clearly apart. With the point at x = 3, a ladder at 3.25
            // gives 0 and passes, one at 5 gives 1.75 and passes, but one at 4 gives 0.75 and
            // fails.
            const float aside = std::fabs(at.x - point->object->Position().x - InLine);
            EXPECT_TRUE(aside < 0.01f || aside > ElseFar) << one.Nazwa << ": it stands slightly beside the one above";
            for (const Ref<SpriteRenderer>& thing : room->GetAllBelow<SpriteRenderer>(true)) {
                const Bounds box = thing->WorldBounds();
                // In the way is a prop that spans the ladder's x and begins less than 1 above the
                // room's origin. With the ladder at 3.25, a prop from 3 to 4 that starts at height
                // 0 blocks it; one that starts at height 2 hangs clear.
                const bool inTheWay = thing->sortingLayer == "Props_MyShip" && box.Min().x < at.x && box.Max().x > at.x && box.Min().y < room->Position().y + Waist;
                EXPECT_FALSE(inTheWay && thing->object != ladder) << one.Nazwa << ": " << thing->object->name;
            }
        }
        DestroyNow(room);
    }
    // Keeps the test from passing because it found no ladders to look at.
    EXPECT_GE(feet, 18);
}

// Decks that lie on each other have no way between them but their shafts.
TEST_F(ShipLayout, AMovedShaftCutsNobodyOff) {
    Load();
    // Moving a room changes no count, so this stays the right number for each place below.
    const size_t all = RoomsInReach();
    ASSERT_EQ(all, builder->ListaZespRooms.size());
    const Ref<Room> shaft = Find(Kind::KorytarzPionowy);
    for (size_t place = 0; builder->RozpocznijPrzesuwanie(shaft) && place < builder->Buttons().size(); ++place) {
        builder->Buttons()[place]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.2f);
        EXPECT_EQ(RoomsInReach(), all) << place;
    }
}

// Two ways out side by side, and one that is left alone: the ship always has a door into space.
TEST_F(ShipLayout, ThereIsAlwaysAWayOut) {
    Load();
    Ref<Room> exit = Find(Kind::ShipExit);
    ASSERT_TRUE(exit);
    // Set only while the builder has an exit of its own standing in; here the ship still has a
    // regular one.
    EXPECT_FALSE(builder->ExitRoomZesp);
    Ref<ConnectionPoint> outer = BuildableShipExit::Of(exit)->ExternalConnectionPoint();
    ASSERT_TRUE(outer && outer->Door);
    EXPECT_EQ(layout->SpaceShipData->exitDirections.size(), 0u) << "a new game has saved none";
    // Saving fills in the directions, keyed by the saved name of the exit room, so the entry can
    // be found again for that room.
    layout->ZapiszToCoJestNaScenie();
    EXPECT_EQ(layout->SpaceShipData->exitDirections->Get(SavedName(exit)), outer->connectionDirection);
    EXPECT_TRUE(builder->UsunPokoj(exit, true));
    play.Run(0.5f);
    ASSERT_TRUE(builder->ExitRoomZesp) << "the builder puts one of its own";
    EXPECT_FALSE(builder->CzyMoznaUsunacPokoj(builder->ExitRoomZesp));
    EXPECT_TRUE(play.log.empty()) << "enemies in it ask that, too";
    Ref<Room> built = Build("ShipExit");
    ASSERT_TRUE(built);
    EXPECT_FALSE(builder->ExitRoomZesp);
}

// Whoever is in a room that moves goes with it; from one that is taken off he steps into the next one.
TEST(ShipCrew, NobodyIsLeftInSpace) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Ref<MyShip_Spamer> builder = play.FindA<MyShip_Spamer>();
    Ref<Room> gun = play.Find("Dzialko")->Get<Room>();
    Ref<Object> captain = MyFunction::Shared()->Player;
    Vector2 within(2, 1.2f);
    // Places the captain by an offset from the room's origin; the same offset is measured again
    // after the move, so he must have travelled with the room and not merely ended up in some
    // room.
    captain->Get<Body>()->SetPosition(gun->object->Position().XY() + within);
    play.Run(0.1f);
    ASSERT_TRUE(builder->RozpocznijPrzesuwanie(gun));
    builder->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(0.1f);
    EXPECT_LT(Distance(captain->Position().XY(), gun->object->Position().XY() + within), 0.3f);
    ASSERT_TRUE(builder->UsunPokoj(gun, true));
    play.Run(0.5f);
    // Any room will do: which neighbour takes him in is left open.
    EXPECT_TRUE(builder->EdytorMyShipSkr->ShipRoomsSO->RoomAt(captain->Position().XY()));
}

// Ways of the crew stay inside, also when the map came over the ship as soon as it stood, and after the lander came home.
TEST(ShipCrew, NeverWalksThroughSpace) {
    Play play;
    StartLaterGame();
    // The instance is tested first, as it may still be null while the game starts; an empty room
    // list means that the ship does not stand yet.
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance && !MyShip_Manager::instance->MyShipSpamer->ListaZespRooms.empty(); }, 5));
    auto staysInside = [&] {
        play.Run(1);
        constexpr uint32_t Graph = 1, Inside = 1;
        const Bounds cockpit = MyShip_Manager::instance->SO_ShipRooms->Kokpit->GetBounds();
        // Asks from 30 units above the cockpit's centre, well out in space. If there were walkable
        // nodes outside the ship, one of them would be nearer than those inside and RoomAt would
        // find no room there. No node at all counts as a failure, too.
        const PathNode nearest = Paths::Active()->Nearest(cockpit.center.XY() + Vector2(0, 30), Graph, Inside);
        return nearest && MyShip_Manager::instance->SO_ShipRooms->RoomAt(nearest.position).Alive();
    };
    ASSERT_TRUE(OpenMap(play));
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    play.RunUntil([] { return !UI_Space::instance; }, 3);
    EXPECT_TRUE(staysInside());
    MyShipPage::instance->UpdateNumericBoundsOnCamera();
    EXPECT_TRUE(staysInside());
}

// Late in the game it is longer than any place.
TEST(ShipCrew, FindsAWayFromEndToEndOfALongShip) {
    Play play;
    StartLaterGame();
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance && !MyShip_Manager::instance->MyShipSpamer->ListaZespRooms.empty(); }, 5));
    play.Run(1);
    const Ref<MyShip_Spamer>& builder = MyShip_Manager::instance->MyShipSpamer;
    const Ref<EdytorMyShip>& layout = builder->EdytorMyShipSkr;
    const Ref<Room> cockpit = MyShip_Manager::instance->SO_ShipRooms->Kokpit;
    Ref<Room> last = cockpit;
    constexpr float Long = 180;   // world units
    // Measured from the cockpit's right edge to the left edge of the leftmost room: edges at 12
    // and -168 make 180. The limit of 40 turns ends the loop if the ship stops growing, and the
    // assertion after it then fails.
    for (int i = 0; i < 40 && cockpit->GetBounds().Max().x - last->GetBounds().Min().x < Long; ++i) {
        layout->WlaczEdytorDoklejaniaDanegoPokoju(layout->GetIndexFromName("KorytarzPoziomy"));
        // A copy, so the choice does not depend on the builder's own list, which the click
        // changes.
        const std::vector<Ref<Object>> places = builder->Buttons();
        ASSERT_FALSE(places.empty());
        (*std::ranges::min_element(places, {}, [](const Ref<Object>& one) { return one->Position().x; }))->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        // Searched for among all rooms, not taken from the end of the list, because the far end is
        // what matters here and not the newest room.
        last = *std::ranges::min_element(builder->ListaZespRooms, {}, [](const Ref<Room>& room) { return room->GetBounds().Min().x; });
    }
    ASSERT_GE(cockpit->GetBounds().Max().x - last->GetBounds().Min().x, Long);
    play.Run(2);
    std::vector<Vector2> way;
    // The answer may come in a later frame, so the callback writes into a local that outlives the
    // wait below. An empty way means that there is no answer yet.
    Paths::Find(cockpit->GetBounds().center.XY(), last->GetBounds().center.XY(), [&way](const std::shared_ptr<Path>& path) { way = path->points; }, 1);
    ASSERT_TRUE(play.RunUntil([&way] { return !way.empty(); }, 2));
    EXPECT_TRUE(cockpit->Contains(way.front()));
    EXPECT_TRUE(last->Contains(way.back()));
}

// Round what he has just built he can fly at once.
TEST(ShipCrew, WallsThatNobodySeesGiveWayToNewRooms) {
    Play play;
    StartLaterGame();
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance && !MyShip_Manager::instance->MyShipSpamer->ListaZespRooms.empty(); }, 5));
    play.Run(1);
    const Ref<MyShip_Spamer>& builder = MyShip_Manager::instance->MyShipSpamer;
    // A reference, so it shows the bounds as they are after building; the left edge is copied on
    // the next line to have the old value to compare with.
    const Bounds& within = MyShipPage::instance->BoundsOfScen;
    const float before = within.Min().x;
    const Ref<EdytorMyShip>& layout = builder->EdytorMyShipSkr;
    layout->WlaczEdytorDoklejaniaDanegoPokoju(layout->GetIndexFromName("KorytarzPoziomy"));
    ASSERT_FALSE(builder->Buttons().empty());
    (*std::ranges::min_element(builder->Buttons(), {}, [](const Ref<Object>& place) { return place->Position().x; }))->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(0.5f);
    const float width = builder->ListaZespRooms.back()->GetBounds().Size().x;
    // The left bound moves out by the new room's width: from -20 with a room 6 wide to about -26.
    EXPECT_NEAR(within.Min().x, before - width, 1.5f);
}

// A saved ship that nobody can build as it stands: what can stand stands, and nothing saved is lost.
TEST_F(ShipLayout, OpensWhateverWasSaved) {
    Load();
    layout->ZapiszToCoJestNaScenie();
    auto& saved = *layout->SpaceShipData->obiektyZespamowane;
    size_t count = saved.size();
    auto add = [&](const char* name, const char* prefab, Vector3 place) { saved.push_back(Shared<ComposeObiekt>::New(name, prefab, place, Quaternion(), Vector3(1, 1, 1))); };
    // Takes out two kinds that the ship must have. They are expected back after loading, although
    // nothing saved mentions them.
    std::erase_if(saved, [](const Shared<ComposeObiekt>& entry) { return entry->PrefabName == "Kokpit" || entry->PrefabName == "Magazyn"; });
    add("Ballroom_1", "Ballroom", {40, 30, 0});                           // unknown
    add(saved[0]->Name.c_str(), "Sypialnia", {0, 12, 0});                 // a name that is taken
    add("Sypialnia_on", "Sypialnia", saved[0]->Position());           // where another one stands
    add("Sypialnia_far", "Sypialnia", {std::nanf(""), 1e30f, 0});
    add("Sypialnia_off", "Sypialnia", {6.2f, 12.1f, 0});                // off the grid
    saved.push_back(nullptr);
    layout->ZapiszNaDysku();
    Load();
    // With 10 saved rooms, 8 are left after the erasure; the one with the taken name and the one
    // off the grid make 10, and the new cockpit and storeroom make 12. The unknown, the
    // overlapping, the far and the null entry do not stand.
    EXPECT_EQ(builder->ListaZespRooms.size(), count + 2);
    EXPECT_TRUE(Find(Kind::Kokpit) && Find(Kind::Magazyn));
    // The two that could be placed follow the kept rooms in the order they were saved, ahead of
    // the replaced ones. The second has moved from (6.2, 12.1) to (6, 12).
    EXPECT_EQ(builder->ListaZespRooms[count - 2]->object->Position(), Vector3(0, 12, 0));
    EXPECT_EQ(builder->ListaZespRooms[count - 1]->object->Position(), Vector3(6, 12, 0));
    layout->ZapiszToCoJestNaScenie();
    std::vector<std::string> names;
    for (const Shared<ComposeObiekt>& entry : layout->SpaceShipData->obiektyZespamowane) names.push_back(entry->Name);
    // Entries that cannot stand are still written back: 12 rooms and 3 such entries make 15. Only
    // the null entry is gone.
    EXPECT_EQ(names.size(), count + 5);
    for (const char* kept : {"Ballroom_1", "Sypialnia_on", "Sypialnia_far"}) EXPECT_TRUE(std::ranges::count(names, kept)) << kept;
    // Sorted first, because unique only finds equal names that are next to each other.
    std::ranges::sort(names);
    EXPECT_EQ(std::ranges::unique(names).begin(), names.end()) << "a name was given twice";
}

TEST_F(ShipLayout, OpensWithAThousandRooms) {
    Load();
    layout->ZapiszToCoJestNaScenie();
    for (int i = 0; i < 1000; ++i) {
        // Rows of 40, 6 units apart both ways: entry 0 lies at (-300, 12), entry 41 at (-294, 18)
        // and entry 999 at (-66, 156).
        Vector3 place(static_cast<float>(-300 + i % 40 * 6), static_cast<float>(12 + i / 40 * 6));
        layout->SpaceShipData->obiektyZespamowane->push_back(Shared<ComposeObiekt>::New("Many_" + std::to_string(i), "Sypialnia", place, Quaternion(), Vector3(1, 1, 1)));
    }
    layout->ZapiszNaDysku();
    size_t before = builder->ListaZespRooms.size();
    Load();
    // Leaves a margin: up to 99 of the thousand may fail to find a place.
    EXPECT_GT(builder->ListaZespRooms.size(), before + 900);
}

}
