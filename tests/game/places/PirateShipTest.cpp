/*
 * Plays visits to pirate ships from the flight there to the way home, and checks where doors,
 * hatches and halls let the captain and his crew go, what he sees and reads, and how he gets away.
 * The PirateShip fixture starts a game, loads a ship by kind and seed or by stage, and waits until
 * the captain is active. The tests then work on the chain of rooms in
 * place->CreateDungeonSkr->spawnedRooms: he comes in at its back and leaves at its front.
 * PirateShipOnAPhone does the same on an upright screen, and ArenaFight begins in a hall that has
 * already shut. Conditions given to RunUntil often do work of their own, such as putting him back
 * in his place while time runs.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>
#include <tuple>
#include <utility>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/HealthBar.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/texts/TextSize.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/doors/FloorHatch.h"
#include "game/interiors/doors/Walkway.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/Arena.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/PickUps.h"
#include "game/items/perks/FlyingPerks.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/places/stages/Teleport.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/Pause_UI.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// From the ship into a pirate ship that lies on no route.
struct PirateShip : testing::Test {
    // Static, because it is needed to build play, before the fixture itself is complete. Inside
    // the fixtures its name hides the Device class of the test support, which is why the tests
    // write ::Device for that one.
    static Engine::Options Device(bool phone) {
        Engine::Options options;
        options.phone = phone;
        if (phone) std::swap(options.width, options.height);   // held upright
        return options;
    }
    // Members are built before the body runs, so the terms are accepted when play exists already.
    explicit PirateShip(bool phone = false) : play("", Device(phone)) {
        if (phone) LegalConsentService::AcceptCurrentTerms();
    }
    Play play;
    // Empty until FlyTo or EnterListed has seen the scene loaded. It tests as false again once the
    // place is gone, and some tests wait for just that to see the end of a visit.
    Ref<Kosmos_ObcyStatekPiracki> place;
    // Declared after play, and must stay there: members are built in this order, and the shared
    // object is dereferenced right here.
    MyFunction& board = *MyFunction::Shared();

    // Describes a place by hand instead of choosing one on the map, and returns as soon as its
    // scene is loaded. The captain may still sit in the lander then; Enter adds the wait for him.
    // Tests that need a certain hall, hatch or bomb rely on their seed, so another number may
    // leave them without it.
    bool FlyTo(RodzajMiejsca::Rodzaj kind, int seed) {
        if (!BeginAboard(play)) return false;
        auto chosen = Shared<Dane_O_Miejscu>::New();
        chosen->NamePlanety = "Pirates";
        chosen->Seed = seed;
        chosen->setMiejsca = New;
        chosen->setMiejsca->rodzajMiejsca = kind;
        // The callback runs only when the ship's interface is down, so it holds chosen by value
        // and keeps the place alive until then.
        GameMenager::instance->MyShipScenLoader->UnloadUI([chosen] { GameMenager::instance->LoadPlaneta(chosen); });
        if (!play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5)) return false;
        place = play.FindA<Kosmos_ObcyStatekPiracki>();
        return true;
    }
    bool Enter(RodzajMiejsca::Rodzaj kind, int seed) {
        // A failed flight leaves place empty and returns at once, without eight seconds of
        // waiting. board.Player is tested first, since there may be no captain yet while the
        // lander flies in.
        return FlyTo(kind, seed) && play.RunUntil([&] { return board.Player && board.Player->Active(); }, 8);
    }

    // Into one behind the arena on the map.
    bool EnterListed(SetupStage stage) {
        // A stage names how he comes in, which ship it is and how he leaves. With Teleport at the
        // end, place->TeleportEnd is the way out instead of the lander.
        if (!BeginAboard(play)) return false;
        GameMenager::instance->WybraneMiejsceNaMapie = nullptr;
        GameMenager::instance->MyShipScenLoader->UnloadUI([stage] {
            GameMenager::instance->SetCurrentGameState(GameMenager::GameState::GamePlay);
            GameMenager::instance->LoadGameStage(stage);
        });
        if (!play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5)) return false;
        place = play.FindA<Kosmos_ObcyStatekPiracki>();
        return play.RunUntil([&] { return board.Player && board.Player->Active(); }, 8);
    }

    // In the lander that waits for him, with loot left aboard.
    bool BoardOnThePad(const std::function<void()>& onHisWay = [] {}) {
        // He stands on the pad at 9 until it has noticed him, which calls the lander, waits beside
        // it at 15 for five seconds, and steps back to 11.8 to be taken in. onHisWay runs just
        // before that last step, so a test can have a finger on the screen already when he boards.
        if (!Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3)) return false;
        play.Run(2);
        const Ref<Object> pad = place->CreateDungeonSkr->spawnedRooms.front()->object;
        // Counted from the pad's own origin, so the same numbers fit wherever the chain has put
        // it.
        const auto stand = [&](float x) { board.Player->Get<Body>()->SetPosition(pad->PointToWorld({x, 1.2f, 0}).XY()); };
        stand(9);
        if (!play.RunUntil([&] { return pad->GetBelow<Lotnisko>()->Wykryty; }, 3)) return false;
        stand(15);
        play.Run(5);
        onHisWay();
        stand(11.8f);
        return play.RunUntil([&] { return place->ZespamowanyStatek->Get<Statek>()->PlayerIsOnShip; }, 5);
    }

    // Into the hall that locks him in; none: the ship has no such hall.
    Ref<Room> EnterAnArena() {
        if (!Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3)) return nullptr;
        play.Run(2);
        for (const Ref<Room>& room : place->CreateDungeonSkr->spawnedRooms) {
            // Takes the first hall in the order of the list, counted from the way out. He is only
            // put into it here: the hall needs a moment to notice him and shut, so callers still
            // have to wait for AktywnaArena.
            if (!room->object->GetBelow<ArenaManager>()) continue;
            board.Player->SetPosition(room->object->PointToWorld({9, 1.3f, 0}));
            return room;
        }
        return nullptr;
    }
    // What lies there of it.
    template <class T>
    std::vector<Ref<Object>> TakeAway() {
        std::vector<Ref<Object>> gone;
        // Collects everything before the first one is switched off, so that switching can't
        // disturb the search. The objects go on existing, and whoever keeps the result can bring
        // them back with SetActive(true).
        for (const Ref<T>& one : FindAll<T>()) gone.push_back(one->object);
        for (const Ref<Object>& one : gone) one->SetActive(false);
        return gone;
    }
    // For a minute.
    Ref<Dorr_AutoOpenTriger> LockTheFirstDoor() {
        // The back room is the one he starts in, and its exit leads on into the ship. The tests
        // that use this door run for a few seconds, far below the sixty of its countdown, so it
        // stays locked as long as they look.
        const Ref<Doors>& door = place->CreateDungeonSkr->spawnedRooms.back()->ExitConnectionPoints->Door;
        const Ref<Dorr_AutoOpenTriger> zone = door->AutoOpenTriger->Get<Dorr_AutoOpenTriger>();
        zone->UnlockingTime = 60;
        zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::CountToOpen);
        door->SetClose();
        door->SetLock();
        return zone;
    }
    // How many of the crew are amid a hatch that is shut.
    int SunkenIn(const std::vector<Ref<FloorHatch>>& hatches) const {
        int sunken = 0;
        for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
            for (const Ref<FloorHatch>& hatch : hatches) {
                // Whoever is missing or inactive is put infinitely high, where the test for y
                // below 0.8 fails, so he never counts.
                const Vector3 at = one && one->Active() ? hatch->object->PointToLocal(one->Position()) : Vector3(0, Infinity);
                // Measured from the hatch itself. One at (0, -0.5) with the hatch shut adds 1; at
                // (0, 1) he stands on top of it and adds nothing, and neither does anyone while it
                // is open.
                sunken += std::fabs(at.x) < hatch->width / 2 && at.y > -1.8f && at.y < 0.8f && !hatch->doors->Anim->GetBool("Open");
            }
        }
        return sunken;
    }

    // Door by door to where the chain begins, and onto the pad. `steer` gets -1, 0 or 1 each way.
    void FlyThrough(const std::function<void(Vector2)>& steer) {
        play.Run(1);
        const auto& rooms = place->CreateDungeonSkr->spawnedRooms;
        // Looked up once, since SunkenIn goes through them in each frame of the flight.
        const std::vector<Ref<FloorHatch>> hatches = FindAll<FloorHatch>();
        int sunken = 0;   // frames
        // The list runs from the way out to the start, so he flies it backwards. With five rooms
        // these are four steps, from 4 to 3 and at last from 1 to 0.
        for (size_t i = rooms.size() - 1; i > 0; --i) {
            const Room &room = *rooms[i], &next = *rooms[i - 1];
            // The start room is left by its exit. Each further room is left by its entrance, which
            // leads to the room before it in the list; its exit leads back to where he came from.
            const Ref<ConnectionPoint> door = i == rooms.size() - 1 ? room.ExitConnectionPoints : room.EnterConnectionPoints;
            const Vector3 middle = door->object->Position(), way = door->GetDirectionVector();
            bool through = play.RunUntil([&] {
                // Set again in each frame, as the enemies are cleared in each frame: doors that
                // open on the way may let out new ones, and this is about the way, not about
                // fights.
                board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
                // Goes through a copy, because giving an enemy back may take it out of EnemyList,
                // and that would break a loop over the list itself. The same copy is made in the
                // other tests that clear the board.
                for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
                sunken += SunkenIn(hatches);
                const Vector3 here = board.Player->Position(), off = middle - here;
                // way points out of the room, so the goal lies four units beyond the door and he
                // doesn't stop in the opening.
                Vector3 goal = middle + way * 4;
                if (door->Vertical() && std::fabs(off.x) > 1) goal.y = here.y;              // below the hatch first
                // Say the door is at (10, 2), way is (1, 0) and he is at (5, 6). He is 4 too high,
                // so the goal is x 7.4 in front of the door, and he steers right and down. Once he
                // is within 1.2 of its height the goal is x 14, and he goes through.
                if (!door->Vertical() && std::fabs(off.y) > 1.2f) goal.x = middle.x - way.x * 2.6f;   // or beside the door
                // Small gaps keep him from trembling about the goal: 0.3 to either side, 0.2 below
                // it and 0.5 above it. With the goal at height 2 he steers up from 1.7, but does
                // nothing at 2.4.
                steer({goal.x > here.x + 0.3f ? 1.0f : goal.x < here.x - 0.3f ? -1.0f : 0, goal.y > here.y + 0.2f ? 1.0f : goal.y < here.y - 0.5f ? -1.0f : 0});
                // Looks at a point 1.3 behind him, so he is through only when all of him is, and
                // not when his head is in the next room.
                return next.Contains((here - way * 1.3f).XY());
            }, 20);
            // Ends only FlyThrough, not the test that called it. A test that goes on afterwards
            // has to ask HasFailure() first.
            ASSERT_TRUE(through) << room.object->name << " to " << next.object->name;
        }
        for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
            if (one) EXPECT_LT(Distance(one->Position(), board.Player->Position()), 40) << "the crew comes along";   // who didn't fall; each looks for him every 3 s
        }
        EXPECT_EQ(sunken, 0) << "hatches open for the crew as well";
        const Vector3 pad = play.FindA<Lotnisko>()->object->Position();
        EXPECT_TRUE(play.RunUntil([&] {
            const Vector3 off = pad - board.Player->Position();
            const bool seated = place->ZespamowanyStatek->Get<Statek>()->SitsInside();   // then up: he leaves what lies there
            // Until he sits inside he steers to within 1 of the pad's middle, and down while he is
            // more than 2 above it. With the pad 6 to the left and 3 below, that gives (-1, -1).
            steer(seated ? Vector2(0, 1) : Vector2(off.x > 1 ? 1.0f : off.x < -1 ? -1.0f : 0, off.y < -2 ? -1.0f : 0));
            return place->ZespamowanyStatek->Active() && play.IsOpen("Perk_UI");
        }, 20));
    }
};

struct PirateShipOnAPhone : PirateShip {
    PirateShipOnAPhone() : PirateShip(true) {}

    bool FallAndGetUp() {
        // The second value is the damage. 1000 fells him at once, while a hit of 1 takes one point
        // of life, as APauseLeavesHisProtectionAlone counts.
        DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
        board.Player->Get<ITakeDamage>()->TakeDamage(end);
        if (!play.RunUntil([&] { return play.IsOpen("Revive_UI"); }, 5)) return false;
        play.Run(0.5f);
        // Does without the window's buttons: it is closed and the revival asked for directly. The
        // last wait reads board.Player anew each time and allows for there being none for a while.
        GameMenager::instance->Revive_UI->UnloadUI();
        GameMenager::instance->RevivePlayer();
        return play.RunUntil([&] { return board.Player && board.Player->Active(); }, 5);
    }
};

// The hall has shut behind him, its enemies are there, and he can't be hurt.
struct ArenaFight : PirateShip {
    Ref<Room> room;
    Ref<ArenaManager> arena;
    // The hall's own list, not a copy: it shrinks as enemies are beaten. Whoever removes them in a
    // loop must copy it first.
    const std::vector<Ref<Object>>& Enemies() const { return arena->ArenaWaveSpamer->WrogowieZespamowani; }
    // He is protected before the wait, since the portals may let somebody out during it. An
    // assertion that fails here keeps the test's body from running, so the tests can use room and
    // arena without checking them.
    void SetUp() override {
        room = EnterAnArena();
        ASSERT_TRUE(room);
        arena = room->object->GetBelow<ArenaManager>();
        board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
        ASSERT_TRUE(play.RunUntil([&] { return arena->AktywnaArena && !Enemies().empty(); }, 5));
    }
};

TEST_F(PirateShip, TheLanderBringsHimIntoTheGarage) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    // Six pictures half a second apart, three seconds in all, show how the lander comes in and
    // sets him down.
    for (int i = 0; i < 6; ++i) play.Run(0.5f), play.Picture("enter-" + std::to_string(i));
    const Ref<Room> garage = place->CreateDungeonSkr->spawnedRooms.back();
    EXPECT_EQ(garage->object->name, "Garaz");
    EXPECT_TRUE(garage->Contains(board.Player->Position().XY())) << board.Player->Position().x << " " << board.Player->Position().y;
    EXPECT_TRUE(garage->Contains(place->ZespamowanyStatek->Position().XY()));
}

// His companions jostle there; he only has to touch the pad.
TEST_F(PirateShip, TheLandingPadIsTheWayOut) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    const Ref<Room> pad = place->CreateDungeonSkr->spawnedRooms.front();
    const Ref<Object> companion = Copy(Templates::Find("Characters/Companion"), pad->object->PointToWorld({7, 1.2f, 0}));
    for (int i = 0; i < 6; ++i) {
        // Goes to 15 for an even i and to 7 for an odd one, so the companion changes sides of the
        // pad five times and ends at 7, close to where the captain triggers it.
        companion->Get<Body>()->SetPosition(pad->object->PointToWorld({i % 2 ? 7.0f : 15.0f, 1.2f, 0}).XY());
        play.Run(0.3f);
    }
    EXPECT_FALSE(pad->object->GetBelow<Lotnisko>()->Wykryty);
    board.Player->SetPosition(pad->object->PointToWorld({9, 1.2f, 0}));
    play.Run(0.1f);
    EXPECT_TRUE(pad->object->GetBelow<Lotnisko>()->Wykryty);
    float lowest = 100;   // of the lander, above the deck
    ASSERT_TRUE(play.RunUntil([&] {
        // Sampled only while the pad has noticed him, and the least value is kept. It starts at
        // 100, above anything the lander reaches here, so the first sample replaces it.
        if (pad->object->GetBelow<Lotnisko>()->Wykryty) lowest = std::min(lowest, place->ZespamowanyStatek->Position().y - pad->object->Position().y);
        return place->ZespamowanyStatek->Get<Statek>()->SitsInside();
    }, 20));
    EXPECT_GT(lowest, 1) << "it hangs in the deck";
    // There is still loot aboard, so the lander waits; steering up is what makes it leave.
    play.Hold(Key::W);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 5));
    play.Release(Key::W);
    play.Run(1);
    // The perk window stays until something is chosen. Only then is the ship's scene unloaded,
    // which is the real end of the visit.
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return !Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 10));
}

// There is nothing to go back for.
TEST_F(PirateShip, WhoHasTakenAllIsFetchedFromThePad) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    // Chests, single items and coins are three different types, and whatever is left of one of
    // them could keep the lander waiting.
    TakeAway<OnPickUpEvent>();
    TakeAway<ItemLoot>();
    TakeAway<CoinLoot>();
    const Ref<Object> pad = place->CreateDungeonSkr->spawnedRooms.front()->object;
    board.Player->Get<Body>()->SetPosition(pad->PointToWorld({9, 1.2f, 0}).XY());
    play.Run(0.1f);
    // With loot left he would stand here at 15 untouched, as TheLanderWaitsOnThePad checks. With
    // everything taken a tenth of a second on the pad is enough: he is fetched from beside it, and
    // the lander flies off without his steering up.
    board.Player->Get<Body>()->SetPosition(pad->PointToWorld({15, 1.2f, 0}).XY());
    for (int i = 0; i < 8; ++i) play.Run(0.5f), play.Picture("pad-fetches-" + std::to_string(i));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 4));
    play.Run(1);
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return !Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 10));
}

// What the pad is for is told at its door, long before the lander stands there; that ore flies into it, only then.
TEST_F(PirateShip, WhatHeReadsAtTheWayOutFitsWhatHeSees) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(1);
    ASSERT_TRUE(Hints::Tells("FindThePad"));
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;   // there are traps
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);   // they would take the ore
    const auto& rooms = place->CreateDungeonSkr->spawnedRooms;
    // Puts him into a room, empties his lines and lays a piece of ore beside him; true once that
    // very piece hangs on one of his lines. Without emptying them the second call might find no
    // line free.
    const auto tows = [&](const Ref<Room>& room) {
        const Vector3 here = room->object->PointToWorld({9, 1.2f, 0});
        board.Player->Get<Body>()->SetPosition(here.XY());
        ToCoCiagnieNaLinie::WszyscyOddaja();   // his lines are free
        const Ref<Object> ore = Pools::Get("P").Take(Templates::Find("Props/Ore"), here + Vector3(1, 0.5f));
        const auto& lines = board.Player->Get<ToCoCiagnieNaLinie>()->ListaObiektowKtoreNiose;
        return play.RunUntil([&] { return std::ranges::any_of(lines, [&](const auto& one) { return one.transform == ore; }); }, 3);
    };
    ASSERT_TRUE(tows(rooms[2]));
    // Waits the whole seven seconds, since a hint may come late. The same time is given below,
    // where it has to appear.
    EXPECT_FALSE(play.RunUntil([] { return Hints::Tells("TowsOre"); }, 7)) << "no shuttle is in sight";
    const Ref<Room> pad = rooms.front();
    // The pad may have several openings; wanted is the one to rooms[1], through which he comes
    // when he flies the chain.
    const auto door = std::ranges::find_if(pad->ConnectionPoints, [&](const Ref<ConnectionPoint>& way) { return way->ConnectedRoom == rooms[1]; });
    ASSERT_NE(door, pad->ConnectionPoints.end());
    // The door's direction leads out of the pad, so two units along it he is still in the room
    // before, and has not set foot on the pad.
    const Vector2 before = ((*door)->object->Position() + (*door)->GetDirectionVector() * 2).XY();
    EXPECT_TRUE(play.RunUntil([&] {
        board.Player->Get<Body>()->SetPosition(before);
        return Hints::Tells("StandOnThePad");
    }, 4)) << LastTold();
    play.Run(0.5f);
    play.Picture("pad-door");
    board.Player->Get<Body>()->SetPosition(pad->object->PointToWorld({9, 1.2f, 0}).XY());
    // He has to have called the lander and it has to stand there first; towing ore before that
    // tells him nothing, as checked above.
    ASSERT_TRUE(play.RunUntil([&] { return place->ZespamowanyStatek->Get<Statek>()->HasDoneEnough; }, 8));
    ASSERT_TRUE(tows(rooms[2]));
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("TowsOre"); }, 7)) << LastTold();
}

// It is told while he flies in, and behind the first door a fight begins.
TEST_F(PirateShip, HeReadsWhereToGoInAFightToo) {
    ASSERT_TRUE(FlyTo(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    const auto reads = [] { return Hints::Tells("FindThePad"); };
    ASSERT_TRUE(play.RunUntil(reads, 3));
    // The hint must come while he still sits in the lander, before the wait for him to become
    // active.
    EXPECT_TRUE(Statek::HoldsCaptain());
    ASSERT_TRUE(play.RunUntil([&] { return board.Player && board.Player->Active(); }, 8));
    // Has to be a named variable: it lives until the test ends, and the fight with it.
    const InAFight fight;
    play.Run(1);
    EXPECT_TRUE(reads()) << LastTold();
}

// There may be a sleeper or a chest left, and he is told. Nobody who steers on is taken, and whoever was may get out again while it stands.
TEST_F(PirateShip, TheLanderWaitsOnThePad) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    const Ref<Object> pad = place->CreateDungeonSkr->spawnedRooms.front()->object;
    Statek& lander = *place->ZespamowanyStatek->Get<Statek>();
    const auto stand = [&](float x) { board.Player->Get<Body>()->SetPosition(pad->PointToWorld({x, 1.2f, 0}).XY()); };
    stand(9);
    ASSERT_TRUE(play.RunUntil([&] { return pad->GetBelow<Lotnisko>()->Wykryty; }, 3));
    stand(15);
    play.Run(5);
    play.Picture("pad-waits");
    // Five seconds beside the waiting lander, and it hasn't taken him in: with loot aboard he has
    // to step onto the pad himself.
    EXPECT_FALSE(lander.PlayerIsOnShip) << "he has gone back";
    board.Player->Get<Body>()->SetPosition(pad->PointToWorld({30, -20, 0}).XY());   // out of the door beside it
    // From down there the lander is out of his view, so an arrow has to lead him back to it.
    EXPECT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsSeen(lander.object); }, 2)) << "he finds back";
    const CirclePrel& ring = *InteractionController::instance->CirclePrelObj;
    const auto boards = [&](float x) {
        stand(x);
        return play.RunUntil([&] { return lander.PlayerIsOnShip; }, 5);
    };
    // Leaves the lander by the interaction key and steps off at once. Then he must stay free for
    // four seconds: the lander neither takes him again nor leaves by itself.
    const auto getsOut = [&] {
        play.Press(Key::E);
        play.Run(0.5f);
        EXPECT_FALSE(ring.object->Active());
        stand(15);
        play.Run(4);
        EXPECT_TRUE(board.Player->Active());
        EXPECT_FALSE(play.IsOpen("Perk_UI"));
    };
    // Lays it into the middle of the room he started in, at the far end of the chain from the pad.
    const auto lies = [&](const char* loot) { Copy(Templates::Find(loot), place->CreateDungeonSkr->spawnedRooms.back()->GetBounds().center); };
    // Kept, because the same chests are hidden now, shown for the second boarding and hidden again
    // for the third.
    const std::vector<Ref<Object>> chests = TakeAway<OnPickUpEvent>();
    ASSERT_FALSE(chests.empty());
    const auto showChests = [&](bool on) {
        for (const Ref<Object>& chest : chests) chest->SetActive(on);
    };
    TakeAway<ItemLoot>();
    TakeAway<CoinLoot>();
    lies("Props/Ore");
    ASSERT_TRUE(boards(6.2f));   // at the pad's edge
    play.Run(0.6f);
    EXPECT_TRUE(ring.TakesOff->Active());
    // One piece of ore is all that lies there now. The ring shows that the lander is about to take
    // off, so nothing has held it back.
    EXPECT_EQ(LastTold().find("Still lying here"), std::string::npos) << "a single piece isn't worth the way";
    getsOut();

    showChests(true);
    // Together with the ore from before that makes three pieces, two heaps of coins and the
    // chests, enough to be worth a word.
    for (const char* loot : {"Props/Ore", "Props/Ore", "Props/FiveCoins", "Props/FiveCoins"}) lies(loot);
    ASSERT_TRUE(boards(11.8f));
    play.Run(2);
    play.Picture("pad-loot-left");
    for (const char* named : {"Still lying here: ", "=Chest>", "=Ruda>", "=LooseCoins>"}) EXPECT_NE(LastTold().find(named), std::string::npos) << LastTold();
    const auto isShown = [](const Ref<Object>& thing) { return PointerManager::instance->IsThisTargetOnTheList(thing); };
    EXPECT_TRUE(std::ranges::any_of(chests, isShown)) << "an arrow leads there";
    // Looks for an arrow to something that isn't a chest. Otherwise the arrows to the chests,
    // which are checked above, could fulfil this as well.
    EXPECT_TRUE(std::ranges::any_of(board.ObiektyDoZebrania, [&](const Ref<Object>& loot) { return isShown(loot) && !std::ranges::count(chests, loot); })) << "and there";
    // Far longer than the lander would need to leave if it didn't wait for him.
    play.Run(12);
    play.Picture("pad-aboard");
    EXPECT_TRUE(lander.SitsInside()) << "it is for him to choose";
    EXPECT_FALSE(play.IsOpen("Perk_UI"));
    getsOut();

    // The ore and the coins still lie there. He has been told of them already and less is left
    // than then, so now the lander leaves by itself within five seconds.
    showChests(false);
    ASSERT_TRUE(boards(11.8f));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 5)) << "he isn't sent back again for less";
}

// Half of them fell into space before he had seen them.
TEST_F(PirateShip, MagnetsComeDownWhereHeIs) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 8));
    // Ten at once, as each comes down at a place of its own. All ten must still exist five seconds
    // later and lie within 40 units of him, so a single one that falls past the ship is noticed.
    for (int i = 0; i < 10; ++i) Assets::Find<Perk>("Perks/Magnet")->Activate(*Assets::Find<PerkData>("Captain/Perks"), nullptr);
    play.Run(5);
    const std::vector<Ref<Magnet>> magnets = FindAll<Magnet>(true);
    EXPECT_EQ(magnets.size(), 10u);
    for (const Ref<Magnet>& one : magnets) EXPECT_LT(Distance(one->object->Position(), board.Player->Position()), 40);
}

// Be there loot left or not: whoever steers up has thought about it.
TEST_F(PirateShip, WhoSteersUpLeavesThePadAtOnce) {
    ASSERT_TRUE(BoardOnThePad());
    ::Device stick(With::Gamepad);
    // No pause after boarding: the first push of the stick has to count.
    stick.Steer({0, 1});
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 2));
}

// Nor does it keep whoever has no stick, and draws with a finger.
TEST_F(PirateShip, WhoDrawsUpLeavesThePadToo) {
    ASSERT_TRUE(BoardOnThePad());
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    const Vector2 middle = Screen::Size() / 2;
    // 200 to the left but only 50 up is a stroke to the side, though it has some upward part. It
    // must not be taken for leaving.
    play.Drag(middle, middle + Vector2(-200, 50), 1);
    EXPECT_FALSE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 1)) << "he wants to get out";
    // Straight up now, from the same state: only the direction of the stroke differs, so that is
    // what decides.
    play.Drag(middle, middle + Vector2(0, 150), 1);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 1));
}

// The stroke that has brought him there means nothing more, or he would leave behind what he is just told of.
TEST_F(PirateShip, WhoseFingerRestsStaysOnThePad) {
    const Vector2 middle = Screen::Size() / 2;
    // The finger goes down and moves while he is still beside the pad, 60 left and 60 up. The
    // frame between the two lets the game see a touch that begins and then moves, as a real one
    // does.
    ASSERT_TRUE(BoardOnThePad([&] {
        ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
        Input::TouchBegan(1, middle);
        play.Frame();
        Input::TouchMoved(1, middle + Vector2(-60, 60));
    }));
    EXPECT_FALSE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 2));
    // Only when this finger has been lifted may a new stroke mean something; the drag that follows
    // is the same as in WhoDrawsUpLeavesThePadToo.
    Input::TouchEnded(1, middle);
    play.Run(0.2f);
    play.Drag(middle, middle + Vector2(0, 150), 1);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 1));
}

// A thumb never steers quite level: whoever pushes against the wall above a door, a little down, comes to the door and through it, once it is hacked.
TEST_F(PirateShip, NobodyHangsAboveADoor) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(3);
    // Without the pad no lander is called when he comes to its door, and he isn't taken away in
    // the middle of the loop.
    play.FindA<Lotnisko>()->object->SetActive(false);
    ::Device stick(With::Gamepad);
    int doors = 0;
    for (const Ref<Room>& room : place->CreateDungeonSkr->spawnedRooms) {
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            if (point->Vertical() || !point->isUsed_ || room->object->GetBelow<Walkway>()) continue;   // he stands on that
            const Vector3 way = point->GetDirectionVector(), door = point->object->Position();
            // Starts 3 units inside the room and 5 above the door, against the wall that he is
            // then pushed at.
            board.Player->Get<Body>()->SetPosition(door.XY() + Vector2(-3 * way.x, 5));
            stick.Steer({way.x, -0.3f});
            // Multiplied by way.x, the distance counts outwards for doors on both sides. With
            // way.x -1, the door at 10 and him at 8.8 it is 1.2, so he is through. Eight seconds
            // leave time for the door to be hacked.
            EXPECT_TRUE(play.RunUntil([&] { return (board.Player->Position().x - door.x) * way.x > 1; }, 8)) << room->object->name << " " << point->object->name;
            stick.Steer({});
            ++doors;
        }
    }
    // Unused openings, hatches and rooms with a walkway are skipped above; this makes sure that
    // enough doors were really tried.
    EXPECT_GE(doors, 4);
}

// Over the pad the frame of the door juts out: who flies against the wall above, however high, slides off it and in.
TEST_F(PirateShip, NobodyStandsOnTheFrameAtThePad) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(3);
    play.FindA<Lotnisko>()->object->SetActive(false);
    ::Device keys(With::Keys);
    int doors = 0;
    for (const Ref<ConnectionPoint>& point : place->CreateDungeonSkr->spawnedRooms.front()->ConnectionPoints) {
        if (point->Vertical() || !point->isUsed_) continue;
        const Vector3 way = point->GetDirectionVector(), door = point->object->Position();
        // Three heights, each steered level and steered down as well, make six tries at each door.
        // They are 1.2 units inside, close to the wall where the frame juts out.
        for (const float high : {1.5f, 3.6f, 5.5f}) {
            for (const float down : {0, -1}) {
                board.Player->Get<Body>()->SetPosition(door.XY() + Vector2(-1.2f * way.x, high));
                keys.Steer({way.x, down});
                // Much shorter than in NobodyHangsAboveADoor: he has to slide off the frame
                // without resting on it.
                EXPECT_TRUE(play.RunUntil([&] { return (board.Player->Position().x - door.x) * way.x > 1; }, 1.6f)) << high << ' ' << down;
                keys.Steer({});
                play.Run(0.1f);
            }
        }
        ++doors;
    }
    EXPECT_GT(doors, 0);
}

// Wherever he is aboard, neither edge of the picture lies amid a room. On an upright phone he is as large everywhere, and what the
// lower edge cuts lies below stick and buttons.
static void SeeWholeDecks(PirateShip& visit) {
    // Goes through the rooms one by one and lets the view settle for three seconds in each before
    // it compares. An assertion that fails here leaves this function only, which is all that the
    // two tests calling it do.
    ASSERT_TRUE(visit.Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    visit.play.Run(3);
    const std::vector<Ref<Room>>& rooms = visit.place->CreateDungeonSkr->spawnedRooms;
    float height = 0;
    for (const Ref<Room>& room : rooms) {
        if (room->object->GetBelow<ArenaManager>() || room == rooms.front()) continue;   // the hall has a view of its own; the pad is open above
        const Vector3 middle = room->GetBounds().center;
        visit.board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
        visit.board.Player->Get<Body>()->SetPosition({middle.x, room->GetBounds().Min().y + 1.8f});
        visit.play.Run(3);
        visit.play.Picture("deck-" + room->object->name);
        const Rect seen = Camera::Main()->ShownRect();
        EXPECT_TRUE(seen.Contains(visit.board.Player->Position().XY()));
        // Each room is compared with the one visited before it. In the first there is nothing to
        // compare with, and height is still 0.
        if (Screen::Upright() && height > 0) EXPECT_NEAR(seen.height, height, 0.5f) << room->object->name;
        height = seen.height;
        for (const Ref<Room>& other : rooms) {
            const Bounds one = other->GetBounds();
            // Rooms beside the picture can't be cut by its upper or lower edge. The pad is left
            // out here as well, being open above.
            if (other == rooms.front() || one.Max().x < seen.x || one.Min().x > seen.Max().x) continue;
            // An edge may come within 1 unit of a floor or a ceiling. With a room from 0 to 8 an
            // edge at 0.5 is fine and one at 4 cuts it. Held upright only the upper edge counts,
            // so it simply stands in both places of the list.
            for (float edge : {Screen::Upright() ? seen.Max().y : seen.y, seen.Max().y}) EXPECT_FALSE(edge > one.Min().y + 1 && edge < one.Max().y - 1) << "in " << room->object->name << " it cuts " << other->object->name;
        }
    }
}
// One function serves both screens, because the fixture of the phone is a PirateShip as well.
TEST_F(PirateShip, IsSeenInWholeDecks) { SeeWholeDecks(*this); }
TEST_F(PirateShipOnAPhone, IsSeenInWholeDecks) { SeeWholeDecks(*this); }

// Nobody drops among enemies whom he couldn't see.
static void SeeBelowHatches(PirateShip& visit) {
    ASSERT_TRUE(visit.Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 10));
    visit.play.Run(3);
    int hatches = 0;
    for (const Ref<Room>& room : visit.place->CreateDungeonSkr->spawnedRooms) {
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            if (point->connectionDirection != ConnectionPoint::ConnectionDirection::Down || !point->isUsed_) continue;
            visit.board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
            const Vector2 hatch = point->object->Position().XY();
            // A second at 7 above the hatch, then one and a half at 1.3: the view has to move down
            // after him, and isn't already set for the lower place.
            for (float up : {7.0f, 1.3f}) {   // he has come from above
                visit.board.Player->Get<Body>()->SetPosition(hatch + Vector2(3.5f, up));
                visit.play.Run(up > 2 ? 1 : 1.5f);
            }
            visit.play.Picture("hatch-" + room->object->name);
            // With the hatch at height 10 the picture has to reach below 2, so the room beneath is
            // visible before he drops into it.
            EXPECT_LT(Camera::Main()->ShownRect().y, hatch.y - 8) << room->object->name;
            ++hatches;
        }
    }
    // Without a used hatch the loop would have checked nothing.
    EXPECT_GE(hatches, 1);
}
TEST_F(PirateShip, SeesWhatLiesBelowAHatch) { SeeBelowHatches(*this); }
TEST_F(PirateShipOnAPhone, SeesWhatLiesBelowAHatch) { SeeBelowHatches(*this); }

// Amid a crowd one finds the captain at once, and his enemies.
TEST_F(PirateShip, TheCrewFadesWhileHeFights) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 10));
    play.Run(2);
    // The crew must look as it does in peace first, so nobody may be left to fight.
    for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
    const Ref<Object> companion = Copy(Templates::Find("Characters/Companion"), board.Player->Position());
    const auto helmet = [&] {   // how light a white one is
        const Vector4 lamp = companion->GetBelow<SkeletonRenderer>()->material->Value("_Lamp");
        // lamp.w says how much of lamp.y is mixed into full white. With w at 0 the result is 1
        // whatever y holds; with y at 0.6 and w at 0.5 it is 0.8.
        return Lerp(1, lamp.y, lamp.w);
    };
    play.Run(4);
    EXPECT_GT(helmet(), 0.9f);
    const Ref<Object> bug = Pools::Get("P").Take(Templates::Find("Enemies/Latwy"), board.Player->Position() + Vector3(2, 0));
    // It must outlive the shots of captain and crew, or the fight would be over before the helmet
    // is looked at.
    bug->Get<DeathEffectManager>()->Niesmiertelny = true;
    play.Run(2.5f);
    // Together with the next check this leaves a narrow band from 0.8 to 0.85: darker than the
    // captain, but still well visible.
    EXPECT_LT(helmet(), 0.85f) << "only the captain is white";
    EXPECT_GT(helmet(), 0.8f) << "and nobody a ghost";
    GiveBackOrDestroy(bug);
    play.Run(4);
    EXPECT_GT(helmet(), 0.9f);
}

TEST_F(PirateShip, ArrowsThatLeadOnWaitUntilTheRoomIsHis) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(3);
    const Ref<Room> room = place->CreateDungeonSkr->spawnedRooms.back();
    const Ref<Object> arrow = room->object->FindChild("Arrow(Clone)");
    ASSERT_TRUE(arrow);
    // The arrow is hidden by its scale, 1 when shown and 0 when not, so the object is found all
    // the time and its scale is what tells.
    EXPECT_FLOAT_EQ(arrow->LocalScale().x, 1);
    const Ref<Object> bug = Pools::Get("P").Take(Templates::Find("Enemies/Latwy"), board.Player->Position() + Vector3(2, 0));
    bug->Get<DeathEffectManager>()->Niesmiertelny = true;
    play.Run(1.5f);
    EXPECT_FLOAT_EQ(arrow->LocalScale().x, 0);
    // With the last enemy gone the room is his, and the arrow has a second and a half to grow
    // again.
    GiveBackOrDestroy(bug);
    play.Run(1.5f);
    EXPECT_FLOAT_EQ(arrow->LocalScale().x, 1);
}

// The hull is drawn thicker than the walls below it.
TEST_F(PirateShip, WhoStandsOutsideStandsOnTheHull) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(1);
    const Ref<Room> top = place->CreateDungeonSkr->spawnedRooms.at(1);
    // Let go well above the room, he falls for two seconds and comes to rest on whatever really
    // carries him.
    board.Player->SetPosition(top->object->PointToWorld({5, 12, 0}));
    play.Run(2);
    const float edge = top->object->FindChild("Hull rim")->Get<SpriteRenderer>()->WorldBounds().Max().y;
    // Compares the lower end of his collider with the upper end of the drawn rim. Standing on the
    // thinner wall he would be sunk into the picture by more than 0.1.
    EXPECT_NEAR(board.Player->Get<Collider>()->GetBounds().Min().y, edge, 0.1f);
}

// The counters hide nobody whom he may have to fight.
TEST_F(PirateShip, WhoIsOnTheRoofIsSeenBelowTheCounters) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    Ref<Room> top;
    for (const Ref<Room>& room : place->CreateDungeonSkr->spawnedRooms) {
        // Looks for the room that reaches highest, leaving out the pad. The first one is taken in
        // any case, as top is still empty.
        if (room != place->CreateDungeonSkr->spawnedRooms.front() && (!top || room->GetBounds().Max().y > top->GetBounds().Max().y)) top = room;
    }
    board.Player->SetPosition(top->object->PointToWorld({5, 1.2f, 0}));
    // A bare object without behaviour or body: it neither moves nor falls, and only its place in
    // one of the lists makes it an enemy to the view.
    const Ref<Object> enemy = Object::Create("Enemy");
    enemy->SetPosition({board.Player->Position().x, top->GetBounds().Max().y + 1.5f, 0});
    for (auto* list : {&board.EnemyList, &board.EnemyListOutside}) {
        // Each list is tried alone. Both are emptied first and the view gets two seconds to go
        // back, so that the second round can't profit from the first.
        board.EnemyList.clear();
        board.EnemyListOutside.clear();
        play.Run(2);
        list->push_back(enemy);
        play.Run(2);
        // Looks 1.2 above the enemy's origin, about where its head is, in parts of the picture's
        // height: 0 is the lower edge and 1 the upper one.
        EXPECT_LT(Camera::Main()->WorldToViewport(enemy->Position() + Vector3(0, 1.2f, 0)).y, 0.87f);
    }
}

// Whom something bites below the landing pad, those above it come to see.
TEST_F(PirateShip, TheCrewHelpsHimUnderThePad) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    play.Run(2);
    const Bounds garage = place->CreateDungeonSkr->spawnedRooms.back()->GetBounds();
    const Vector3 below(garage.center.x, garage.Min().y + 1.4f, 0);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    board.Player->SetPosition(below);
    const auto& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    for (const Ref<Object>& one : crew) one->SetPosition(below + Vector3(3, 0));
    play.Run(3);   // they find places around him, some above the pad
    // Those who wait above the pad have found their places by now. The board is cleared only then,
    // so that nothing but the bug can call them down.
    for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
    const Ref<Object> bug = Pools::Get("P").Take(Templates::Find("Enemies/Robal"), below - Vector3(1.5f, 0));
    bug->Get<DeathEffectManager>()->Niesmiertelny = true;
    EXPECT_TRUE(play.RunUntil([&] {
        // One who can shoot is enough. CzyMogeStrzelac says that he has the enemy in his line of
        // fire, and that is blocked as long as the pad lies between them.
        return std::ranges::any_of(crew, [](const Ref<Object>& one) { return one->Get<CzyWidzeWroga_Ufo>()->CzyMogeStrzelac; });
    }, 8));
}

// He shoots through a door at those in the next room: the crew comes to where it can, too.
TEST_F(PirateShip, TheCrewShootsThroughTheDoorWithHim) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Vector2 door = place->CreateDungeonSkr->spawnedRooms.back()->ExitConnectionPoints->object->Position().XY();
    for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
    const Ref<Object> pirate = Pools::Get("P").Take(Templates::Find("Enemies/Robal"), Vector3(door - Vector2(3.5f, 0.3f)));
    pirate->Get<DeathEffectManager>()->Niesmiertelny = true;
    const auto& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    EXPECT_TRUE(play.RunUntil([&] {
        // Both are put back in each frame, he 2 units on one side of the door and the pirate 3.5
        // on the other, so only the crew can move to where the shot is free.
        board.Player->Get<Body>()->SetPosition(door + Vector2(2, 0));
        pirate->Get<Body>()->SetPosition(door - Vector2(3.5f, 0.3f));
        return std::ranges::any_of(crew, [](const Ref<Object>& one) { return one->Get<CzyWidzeWroga_Ufo>()->CzyMogeStrzelac; });
    }, 8));
    play.Picture("fight-through-a-door");
}

// While he opens a locked door, nobody of his crew waits behind it.
TEST_F(PirateShip, TheCrewStaysOnHisSideOfALockedDoor) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Vector2 door = LockTheFirstDoor()->object->Position().XY();
    const auto& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    ASSERT_FALSE(crew.empty());
    // Holds him at the door for the given time with no enemies about. The condition always returns
    // false, so it never ends early, and its result is of no interest.
    const auto gather = [&](float seconds) {
        play.RunUntil([&] {
            for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
            board.Player->Get<Body>()->SetPosition(door + Vector2(2, 0));
            return false;
        }, seconds);
    };
    gather(0.5f);
    // Put behind the door, on the side to which he is about to go. His own side is the one with
    // the greater x, and there they all have to be after five seconds.
    for (const Ref<Object>& one : crew) one->Get<Body>()->SetPosition(door - Vector2(3, 0));
    gather(5);
    play.Picture("crew-at-a-locked-door");
    for (const Ref<Object>& one : crew) EXPECT_GT(one->Position().x, door.x);
}

TEST_F(PirateShipOnAPhone, WhatALockSaysIsReadFromAmidTheRoom) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Ref<Dorr_AutoOpenTriger> zone = LockTheFirstDoor();
    const Vector2 door = zone->object->Position().XY();
    board.Player->Get<Body>()->SetPosition(door + Vector2(2, 1));
    play.Run(0.5f);
    // He has been near the lock for half a second, so its count has begun. The wider distance
    // keeps it going when he is 7 units away, and its words have to stay on the screen.
    zone->triggerDistance = 20;   // as if one of his crew stayed there
    for (const float aside : {-7.0f, 7.0f}) {
        board.Player->Get<Body>()->SetPosition(door + Vector2(aside, 1));
        play.Run(2);
        play.Picture("lock-from-" + std::string(aside < 0 ? "left" : "right"));
        // Without this the loop below would pass if no words were shown at all.
        EXPECT_FALSE(WorkBar::Areas().empty());
        for (const Rect& words : WorkBar::Areas()) {
            EXPECT_GE(words.x, 0);
            EXPECT_LE(words.Max().x, Screen::width);
        }
    }
}

// The locked door may lie above him, where the counters are.
TEST_F(PirateShip, WhatALockSaysIsReadBelowTheCounters) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    // The counters only get in the way if they are there, so he is given something of four kinds.
    for (Zasoby::ItemType kind : {Zasoby::Water, Zasoby::Gems, Zasoby::Coins, Zasoby::Fuel}) MenagerMagazynuStatku::instance->Dodanie(kind);
    const Ref<Dorr_AutoOpenTriger> zone = LockTheFirstDoor();
    const Vector2 door = zone->object->Position().XY();
    // place is an offset from the door here and hides the fixture's member of the same name.
    const auto stay = [&](Vector2 place, float seconds) {
        play.RunUntil([&] {
            board.Player->Get<Body>()->SetPosition(door + place);
            return false;
        }, seconds);
    };
    stay({2, 1}, 0.5f);
    zone->triggerDistance = 40;
    for (const int below : {2, 6}) {
        SCOPED_TRACE(below);
        // He is held 2 and then 6 units below the door, which moves the lock towards the upper
        // edge of the picture, where the counters lie.
        stay({2, static_cast<float>(-below)}, 2);
        play.Picture("lock-above-" + std::to_string(below));
        ASSERT_FALSE(WorkBar::Areas().empty());
        for (const Rect& words : WorkBar::Areas()) {
            EXPECT_LE(words.Max().y, Screen::height);
            // Asked for the very object of the lock, since what has to be kept clear depends on
            // it.
            for (const Rect& counter : ArrowsKeepOff::Beside(*zone->object)) EXPECT_FALSE(counter.Overlaps(words));
        }
    }
}

// The captain is already past what burns: they wait, or go round it. Through the sensors of a gun hall they must follow him seven
// times, and each of the three takes a hit then, but they don't stop there.
TEST_F(PirateShip, TheCrewKeepsOutOfBeamsAndSteam) {
    using enum RodzajMiejsca::Rodzaj;
    // The beginning of the room's name, the kind of ship, its seed, and how much life the crew may
    // lose in all. The first entry spells out std::tuple, because the type of the list is deduced
    // from it and the others are converted. The 21 of the gun hall is three of them taking one hit
    // on each of seven crossings.
    for (const auto& [name, kind, seed, most] : {std::tuple("LaserHall", StatekPirackiLabirynt, 3, 12), {"Machines", StatekPirackiAreny, 6, 4}, {"GunHall", StatekPirackiLabirynt, 6, 21}}) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(Enter(kind, seed));
        play.Run(2);
        const auto& rooms = place->CreateDungeonSkr->spawnedRooms;
        const auto room = std::ranges::find_if(rooms, [name](const Ref<Room>& one) { return one->object->name.starts_with(name); });
        ASSERT_NE(room, rooms.end());
        for (int way = 0; way < 8; ++way) {
            const float width = static_cast<float>((*room)->Width);
            // An even way puts him at the right end, an odd one at the left, each for 300 frames.
            // The first only brings the crew in, so eight ways make seven crossings.
            board.Player->Get<Body>()->SetPosition((*room)->object->PointToWorld({way % 2 ? 2 : width - 2, 1.3f, 0}).XY());
            for (int frame = 0; frame < 300; ++frame) {
                for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
                // Only what the crew loses is counted, but he stands in beams and steam as well
                // and has to last.
                board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
                play.Frame();
                if (way == 3 && frame == 90) play.Picture(std::string("crew-in-") + name);
            }
            if (way == 0) continue;   // they come from far away
            // Keeping out of the beams isn't enough: by the end of each way they have to be with
            // him, so staying behind fails just like burning.
            for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) EXPECT_LT(Distance(one->Position(), board.Player->Position()), 20) << "way " << way << ": left behind, or on a long way round";
        }
        int lost = 0;
        for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
            ASSERT_TRUE(one);
            // Counted after all eight ways, as the sum over the whole crew. One who has died would
            // be gone from the list or empty, and the assertion before catches the latter.
            lost += one->Get<Life>()->Full() - one->Get<Life>()->LifeT;
        }
        EXPECT_LE(lost, most) << "but for one who is jostled";
    }
}

// The captain comes down on one of them, and goes on pressing.
TEST_F(PirateShip, NobodyIsPressedThroughTheFloor) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Ref<Object> one = MiniStatek_Obsluga::instance->PomocnicyZesp.front();
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    for (const Ref<Room>& room : place->CreateDungeonSkr->spawnedRooms) {
        // 9 units from the left end of the room and 6 above its floor, so there is room to be
        // pressed down.
        const Vector2 start = room->GetBounds().Min().XY() + Vector2(9, 6);
        board.Player->Get<Body>()->SetPosition(start + Vector2(0, 1));
        play.Run(1);
        one->Get<Body>()->SetPosition(start);
        float lowest = start.y;
        play.RunUntil([&] {
            // Follows him down in each frame, 0.4 above him, so that the captain's body always
            // overlaps his from above and pushes.
            board.Player->Get<Body>()->SetPosition(one->Position().XY() + Vector2(0, 0.4f));
            lowest = std::min(lowest, one->Position().y);
            return false;
        }, 1);
        // The lowest point is what counts, not the last one: he might have been in the floor for a
        // moment and come out again.
        EXPECT_GT(lowest - room->GetBounds().Min().y, 0.5f) << "amid the floor: " << room->object->name;
    }
}

// He dives after the captain through a hatch, and all the others come down on him.
TEST_F(PirateShip, NobodyDivesThroughTheFloorBelowAHatch) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 35));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const auto& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    const Ref<Object> one = crew.front();
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    for (const Ref<Room>& room : place->CreateDungeonSkr->spawnedRooms) {
        const Ref<ConnectionPoint> &in = room->EnterConnectionPoints, &out = room->ExitConnectionPoints;
        // Either opening of a room may be the hatch, and the entrance may be missing; it is asked
        // for before it is used.
        const Ref<ConnectionPoint>& hatch = in && in->Vertical() ? in : out;
        if (!hatch || !hatch->Vertical() || room->GetBounds().Min().y > 1) continue;   // one of the lowest deck has it in its ceiling
        // Six heights and seven places of the captain make 42 dives for each such room. Each lasts
        // two seconds, so this test runs long.
        for (const float high : {1.0f, 2.0f, 3.0f, 4.0f, 5.0f, 6.0f}) for (const float aside : {-6.0f, -4.0f, -2.0f, 0.0f, 2.0f, 4.0f, 6.0f}) {
            for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
            const Vector2 start = hatch->object->Position().XY() + Vector2(0, high);
            // All start from one point above the hatch, so they get in each other's way as they
            // dive.
            for (const Ref<Object>& each : crew) each->Get<PathAgent>()->Teleport(start);
            float lowest = start.y;
            play.RunUntil([&] {
                board.Player->Get<Body>()->SetPosition({start.x + aside, room->GetBounds().Min().y + 1.8f});
                // The others are kept 0.8 above the first and a little aside, 0.2 for the second
                // and 0.4 for the third, so that he has them on his back all the way down.
                for (size_t i = 1; i < crew.size(); ++i) crew[i]->Get<Body>()->SetPosition(one->Position().XY() + Vector2(0.2f * static_cast<float>(i), 0.8f));
                lowest = std::min(lowest, one->Position().y);
                return false;
            }, 2);
            EXPECT_GT(lowest - room->GetBounds().Min().y, 0.3f) << "amid the floor: " << room->object->name << ", " << high << " above its hatch, the captain " << aside << " aside";
        }
    }
}

// The pirates' prisoner lies beyond the start room. He swings behind the captain, out of the ship and into the hold.
TEST_F(PirateShip, APrisonerIsTowedHome) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 10));
    play.Run(2);
    const Ref<Object> capsule = play.Find("Pod(Clone)");
    ASSERT_TRUE(capsule);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    // One unit beside the capsule, near enough for his line to take it without his steering.
    board.Player->SetPosition(capsule->Position() + Vector3(1, 0, 0));
    const Ref<ToCoCiagnieNaLinie> line = board.Player->GetBelow<ToCoCiagnieNaLinie>();
    EXPECT_TRUE(play.RunUntil([&] { return !line->ListaObiektowKtoreNiose.empty(); }, 8));
    // Calls the lander straight to him, so he needn't tow the capsule through the whole ship to
    // the pad.
    Actions::NiechStatekPodleciPodPlayera.Raise();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 15));
    play.Run(1);
    play.Press(Key::Enter);
    ASSERT_TRUE(play.RunUntil([&] { return !Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 10));
    // Refers to the static instance itself. Which hold that is changes with the scene, and there
    // may be none for a while, so the condition tests it each time.
    const Ref<MenagerMagazynuStatku>& hold = MenagerMagazynuStatku::instance;   // of the lander, wherever it flies now
    EXPECT_TRUE(play.RunUntil([&] { return hold && hold->CzyMamWMagazynieTyleTejRzeczy(Zasoby::KomoraHiber, 1); }, 10));
}

// Whom he has on his line already he needn't be led to: the arrow would follow him all the way.
TEST_F(PirateShip, NoArrowHangsOverThePrisonerBehindHim) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    const Ref<Object> capsule = play.Find("Pod(Clone)");
    ASSERT_TRUE(capsule);
    // Starts 10 units to the right and flies past it as a player would, because the arrow has to
    // vanish on the way and not only after a jump.
    board.Player->Get<Body>()->SetPosition(capsule->Position().XY() + Vector2(10, 0.5f));
    play.Hold(Key::A);
    // Its layer changes to that of towed things, which shows that the line holds it.
    EXPECT_TRUE(play.RunUntil([&] { return capsule->layer == OnLayer::TowLine; }, 3));
    play.Release(Key::A);
    play.Run(1.5f);
    play.Picture("prisoner-towed");
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(capsule));
}

// The bomb's end is the ship's end, room after room. He may fall on the way; the lander waits for him, and takes whom he tows.
TEST_F(PirateShipOnAPhone, BlowsUpWhileTheLanderFetchesHim) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPiratowDestroy, 5));
    play.Run(2);
    const DungeonCrator& chain = *place->CreateDungeonSkr;
    board.Player->SetPosition(chain.spawnedRooms.front()->object->PointToWorld({8.5f, 1.3f, 0}));
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    // Put on his line directly, since the way to the prisoner isn't what is played here.
    board.Player->Get<ToCoCiagnieNaLinie>()->Take(play.Find("Pod(Clone)"), Zasoby::KomoraHiber);
    play.Run(1.5f);
    play.Picture("bomb");
    bool blown = false;
    // The callback writes to a local variable, so it must be removed before the test ends. The
    // same holds for the other tests that add one.
    Event<>::Token token = Actions::WysadzStatek.Add([&] { blown = true; });
    EXPECT_FALSE(play.RunUntil([&] { return blown; }, 15)) << "something still lies there, and neither he nor his crew was told to fire";
    ::Device finger(With::Finger);
    // The finger stays on the trigger through the whole wait, until it is lifted below.
    finger.Touch(true, ::Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    EXPECT_TRUE(play.RunUntil([&] { return blown; }, 8)) << "whoever attacks him meanwhile has some of the shots";
    finger.Touch(false, {});
    Actions::WysadzStatek.Remove(token);
    // A copy of the list, because chain is a reference into the place, which may be gone by the
    // time the rooms are looked at.
    const std::vector corridors = chain.spawnedRoomKotytarze;   // the ship may be gone before he is fetched
    for (int i = 0; i < 9; ++i) play.Run(0.5f), play.Picture("blast-" + std::to_string(i));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI") || !place; }, 12));
    // Each must be destroyed or at least switched off; an empty reference counts as gone.
    for (const Ref<Room>& room : corridors) EXPECT_FALSE(room && room->object->Active());
    EXPECT_TRUE(MenagerMagazynuStatku::instance->CzyMamWMagazynieTyleTejRzeczy(Zasoby::KomoraHiber, 1));
}

// Who never fires himself, and doesn't stand still there, gets away all the same.
TEST_F(PirateShipOnAPhone, WhoHoversAboutTheBombBlowsItUp) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPiratowDestroy, 5));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Ref<Object> bomb = play.FindA<DetonatorStatku>()->object;
    bool blown = false;
    Event<>::Token token = Actions::WysadzStatek.Add([&] { blown = true; });
    float time = 0;
    const auto hovers = [&] {
        time += Time::Delta();
        // In each 6 seconds he is beside the bomb for 5.5 and jumps to 4 above it for the rest. At
        // 11.6 s the remainder is 5.6, so he is up. Once it has blown he isn't moved any more,
        // since the bomb's position is no longer needed.
        if (!blown) board.Player->SetPosition(bomb->Position() + Vector3(-2, std::fmod(time, 6.0f) < 5.5f ? 0.4f : 4.0f));
        return blown;
    };
    EXPECT_TRUE(play.RunUntil(hovers, 50));
    Actions::WysadzStatek.Remove(token);
}

// Nor does it shield who stands behind it. But whoever stays beside it for long means it.
TEST_F(PirateShip, NoFightBesideTheBombSetsItOff) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPiratowDestroy, 5));
    play.Run(2);
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);
    const Ref<Object> bomb = play.FindA<DetonatorStatku>()->object;
    const Ref<Life> life = bomb->Get<Life>();
    const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/IronPirate"), bomb->Position());
    // So much life that it can't be beaten while the test runs, though it must be possible to hurt
    // it: that shows whether shots pass the bomb.
    enemy->Get<Life>()->LifeMax = enemy->Get<Life>()->LifeT = 10000;
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    ::Device mouse(With::Mouse);
    // Sets up the same scene in each frame, with the bomb between him and the enemy and the mouse
    // on the bomb, and tells whether the bomb has lost any life.
    const auto shoots = [&] {
        for (const Ref<Object>& other : std::vector(board.EnemyList)) {
            if (other != enemy) GiveBackOrDestroy(other);
        }
        enemy->SetPosition(bomb->Position() + Vector3(2, 0.2f));
        board.Player->SetPosition(bomb->Position() + Vector3(-2.5f, 0.2f));
        mouse.Fire(true, Camera::Main()->WorldToScreen(bomb->Position()).XY());
        return life->LifeT < life->Full();
    };
    EXPECT_FALSE(play.RunUntil(shoots, 15));
    play.Picture("bomb-fight");
    // The enemy stood behind the bomb all the time, so what it has lost went past it.
    EXPECT_LT(enemy->Get<Life>()->LifeT, 10000);
    // The same goes on without a break. Only the time that he has been beside it has grown, by now
    // to more than 15 seconds, and that is what lets the shots count.
    EXPECT_TRUE(play.RunUntil(shoots, 10));
}

// Once he has been beside it in peace he steps back and shoots through the door. In a fight there it is safe again.
TEST_F(PirateShip, TheBombIsHitThroughTheDoor) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPiratowDestroy, 11));
    play.Run(2);
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);
    const Ref<Object> bomb = play.FindA<DetonatorStatku>()->object;
    const Ref<Life> life = bomb->Get<Life>();
    // The bomb has to survive several rounds of fire, and what it loses in each is measured.
    life->LifeMax = life->LifeT = 1000;
    ::Device mouse(With::Mouse);
    // Holds him at a distance from the bomb and fires at it for the given time, and returns the
    // life it has lost. Everybody but enemy is cleared away; with nullptr nobody is spared.
    const auto loses = [&](float away, float seconds, const Ref<Object>& enemy) {
        const int before = life->LifeT;
        play.RunUntil([&] {
            for (const Ref<Object>& other : std::vector(board.EnemyList)) {
                if (other != enemy) GiveBackOrDestroy(other);
            }
            board.Player->SetPosition(bomb->Position() + Vector3(away, 0.4f));
            mouse.Fire(true, Camera::Main()->WorldToScreen(bomb->Position()).XY());
            return false;
        }, seconds);
        return before - life->LifeT;
    };
    constexpr float Beside = 2, InTheNextRoom = 6;   // world units
    // The order matters, as the bomb remembers. From afar it is safe at first; after five seconds
    // beside it in peace it can be hurt, then from afar as well; a fight makes it safe again.
    EXPECT_EQ(loses(InTheNextRoom, 5, nullptr), 0);
    EXPECT_GT(loses(Beside, 5, nullptr), 0);
    EXPECT_GT(loses(InTheNextRoom, 3, nullptr), 0);
    const InAFight fight;
    EXPECT_EQ(loses(InTheNextRoom, 3, board.EnemyList.back()), 0);
}

// Locked in, he beats whoever comes out of the portals; the last one opens the doors.
TEST_F(PirateShip, AnArenaLocksHimInUntilAllAreBeaten) {
    const Ref<Room> room = EnterAnArena();
    ASSERT_TRUE(room);
    const ArenaManager& arena = *room->object->GetBelow<ArenaManager>();
    const ArenaWaveSpamer& wave = *arena.ArenaWaveSpamer;
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    ASSERT_TRUE(play.RunUntil([&] { return arena.AktywnaArena; }, 3));
    // Protects whoever has come out so far, and is true once there is somebody. It runs in each
    // frame, so a newcomer is covered before he can be shot.
    const auto outlive = [&] {   // he and his crew shoot
        for (const Ref<Object>& enemy : wave.WrogowieZespamowani) enemy->Get<DeathEffectManager>()->Niesmiertelny = true;
        return !wave.WrogowieZespamowani.empty();
    };
    ASSERT_TRUE(play.RunUntil([&] { return outlive(); }, 2));
    for (int i = 0; i < 6; ++i) play.Picture("arena-" + std::to_string(i)), play.Run(0.4f);
    for (const char* name : {"Weapons/Rifle", "Weapons/WaveGun"}) {
        // Laid out 30 units away, so that he doesn't pick it up by touching it; Collect does it in
        // a known order, the rifle first.
        const Ref<PickUp_Weapon> gun = Copy(Templates::Find("Props/WeaponPickUp"), board.Player->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
        gun->WeponObj = Assets::Find<WeaponObject>(name);
        gun->Collect({});
    }
    const Ref<TextSize> word = play.FindA<UI_Weapons>()->word;
    const Ref<Object> find = word->object;
    play.Run(0.1f);
    // Makes the rifle count as used, so only the wave gun is news when the name is shown after the
    // fight.
    Assets::Find<WeaponObject>("Weapons/Rifle")->firedAt = Time::Now();
    play.Run(5);
    const Ref<Doors> door = room->EnterConnectionPoints->Door;
    EXPECT_FALSE(door->Anim->GetBool("Open"));
    ASSERT_FALSE(wave.WrogowieZespamowani.empty());
    const size_t count = wave.WrogowieZespamowani.size();
    // Beats them one at a time. The counter has to show how many are left before each blow, and
    // the doors have to be shut until the last one: with three enemies it shows 3, 2 and 1.
    for (size_t left = count; left > 0; --left) {
        EXPECT_TRUE(arena.AktywnaArena);
        EXPECT_EQ(wave.LiczikWrogowArena->LicznikWrogow->Text(), std::to_string(left));
        EXPECT_TRUE(wave.LiczikWrogowArena->task->Active());
        EXPECT_FALSE(find->Active()) << "it would lie over that";
        DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
        const Ref<Object> beaten = wave.WrogowieZespamowani.front();
        // The protection from above has to go first, or the blow would do nothing and the count
        // would stay.
        beaten->Get<DeathEffectManager>()->Niesmiertelny = false;
        beaten->Get<ITakeDamage>()->TakeDamage(end);
        play.Run(0.1f);
        if (left == 1) play.Picture("arena-6");
        play.Run(0.2f);
    }
    EXPECT_FALSE(arena.AktywnaArena);
    EXPECT_FALSE(wave.LiczikWrogowArena->task->Active()) << "nothing is left to do";
    EXPECT_TRUE(door->Anim->GetBool("Open"));
    // The name of his find was held back while the task lay on the screen. It isn't lost, only
    // late.
    EXPECT_TRUE(play.RunUntil([&] { return find->Active(); }, 2));
    EXPECT_TRUE(word->Text->Text().starts_with("Wave gun")) << "he has long used the other one: " << word->Text->Text();
    play.Run(1.5f);
    play.Picture("arena-7");
}

// Steered at the hatch he bumps his head, until all are beaten.
TEST_F(ArenaFight, AnArenasHatchIsLockedAsWell) {
    for (const Ref<Object>& enemy : Enemies()) enemy->Get<Body>()->SetSimulated(false);   // out of his way, and out of reach
    const Ref<ConnectionPoint> hatch = room->EnterConnectionPoints->Vertical() ? room->EnterConnectionPoints : room->ExitConnectionPoints;
    ASSERT_TRUE(hatch->Vertical());
    const Vector3 out = hatch->GetDirectionVector();
    // Puts him 2.5 units inside the hatch, steers at it for up to two seconds and tells whether he
    // got out. It is called once while the fight lasts and once after it.
    auto leaves = [&] {
        board.Player->SetPosition(hatch->object->Position() - out * 2.5f);
        const Key key = out.y > 0 ? Key::W : Key::S;
        play.Hold(key);
        const bool gone = play.RunUntil([&] { return !room->Contains(board.Player->Position().XY()); }, 2);
        play.Release(key);
        return gone;
    };
    PointerManager& arrows = *PointerManager::instance;
    const Ref<Object> lander = place->ZespamowanyStatek;
    // The arrow has been added, but may not be seen while the hall is shut. It comes into view
    // after the fight without being added again.
    arrows.AddPointer(lander, arrows.RegularArrow, true, true, true, 0.05f, false, false);
    EXPECT_FALSE(leaves());
    EXPECT_FALSE(arrows.IsSeen(lander)) << "he can't go there";
    for (const Ref<Object>& enemy : std::vector(Enemies())) GiveBackOrDestroy(enemy);
    ASSERT_TRUE(play.RunUntil([&] { return !arena->AktywnaArena; }, 3));
    EXPECT_TRUE(leaves());
    EXPECT_TRUE(arrows.IsSeen(lander));
}

// He fights where he came in, and goes back for something: the door still stands open, or he would never get on again.
TEST_F(PirateShip, AnArenasDoorStaysOpenBehindWhoFoughtBesideIt) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 8));
    play.Run(2);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const auto& rooms = place->CreateDungeonSkr->spawnedRooms;
    // Searches from the back, so it finds the hall that he would reach first. EnterAnArena
    // searches from the other end.
    const Ref<Room> room = *std::ranges::find_if(rooms.rbegin(), rooms.rend(), [](const Ref<Room>& one) { return one->object->GetBelow<ArenaManager>().Alive(); });
    const ArenaManager& arena = *room->object->GetBelow<ArenaManager>();
    // A room's exit leads back towards the start, so this is the door through which he came in.
    const ConnectionPoint& way = *room->ExitConnectionPoints;
    ASSERT_FALSE(way.Vertical());
    // Holds him so many units inside that door; a negative number is outside. Without a condition
    // it runs for the whole time.
    const auto stands = [&](float inside, float seconds, const std::function<bool()>& until = {}) {
        return play.RunUntil([&] { board.Player->SetPosition(way.object->Position() - way.GetDirectionVector() * inside); return until && until(); }, seconds);
    };
    stands(2, 0.3f);
    ASSERT_TRUE(stands(4, 5, [&] { return !arena.ArenaWaveSpamer->WrogowieZespamowani.empty(); }));
    stands(4, 2);
    for (const Ref<Object>& enemy : std::vector(arena.ArenaWaveSpamer->WrogowieZespamowani)) GiveBackOrDestroy(enemy);
    ASSERT_TRUE(stands(4, 2, [&] { return !arena.AktywnaArena; }));
    // Seven units back in the room he came from, for three seconds, long enough for a door that
    // shuts by itself to do so.
    stands(-7, 3);
    EXPECT_TRUE(way.Door->Anim->GetBool("Open"));
}

// However the hall finds him on his way through: it has him, or shows nothing.
TEST_F(ArenaFight, NobodySlipsThroughWhileItShuts) {
    const Ref<Object> counter = arena->ArenaWaveSpamer->LiczikWrogowArena->object;
    play.FindA<Lotnisko>()->object->SetActive(false);
    for (const Ref<ConnectionPoint>& door : {room->EnterConnectionPoints, room->ExitConnectionPoints}) {
        // Starts 7 units inside and flies out along the door's direction. from + way * 14 is as
        // far outside, where he waits while the hall is made ready anew.
        const Vector3 way = door->GetDirectionVector(), from = door->object->Position() - way * 7;
        const Key key = way.y > 0.5f ? Key::W : way.y < -0.5f ? Key::S : way.x > 0 ? Key::D : Key::A;
        int caught = 0;
        // The hall looks only once a second. Coming a twentieth of a second later each time, he
        // meets that look at different points of his flight: deep inside, in the doorway or
        // already out.
        for (float later = 0; later < 1; later += 0.05f) {
            for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
            board.Player->SetPosition(from + way * 14);
            play.Run(1);
            // Switching the hall off and on starts it afresh. The counter is hidden by hand, so
            // that it can't still be showing from the round before.
            arena->object->SetActive(false);
            counter->SetActive(false);
            arena->object->SetActive(true);
            play.Run(1 + later);   // its doors stand open, and it looks once a second
            board.Player->SetPosition(from);
            play.Hold(key);
            bool shut = false;
            play.RunUntil([&] { shut |= arena->AktywnaArena; return false; }, 3.5f);
            play.Release(key);
            const bool inside = room->Contains(board.Player->Position().XY());
            // Four signs of a shut hall must all agree with where he ended up: that it was shut at
            // some time, that it still is, the counter, and its enemies. Inside all are true,
            // outside none.
            for (bool locked : {shut, arena->AktywnaArena, counter->Active(), !Enemies().empty()}) EXPECT_EQ(locked, inside) << way.x << ", " << way.y << " after " << later;
            caught += inside;
        }
        // If he always got away the checks above would agree as well, so he has to have been
        // caught at least once.
        EXPECT_GT(caught, 0) << way.x << ", " << way.y;
    }
}

// Wherever the doors find his companions as they slam.
TEST_F(ArenaFight, TheCrewStandsFreeInside) {
    const Ref<Object> one = MiniStatek_Obsluga::instance->PomocnicyZesp.front();
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    // Neither his tree nor his path may move him, so he is exactly where the test puts him when
    // the doors slam.
    one->Get<BehaviourTree>()->SetEnabled(false);
    one->Get<PathAgent>()->SetEnabled(false);
    const Bounds bounds = room->GetBounds();
    // The middle of the floor, of the left wall and of the ceiling, then three points at each of
    // the two doors: just inside, in the doorway and just outside. That makes nine places.
    std::vector<Vector2> places{Vector2(bounds.center.x, bounds.Min().y), Vector2(bounds.Min().x, bounds.center.y), Vector2(bounds.center.x, bounds.Max().y)};
    for (const Ref<ConnectionPoint>& door : {room->EnterConnectionPoints, room->ExitConnectionPoints}) {
        for (float off : {-1.0f, 0.0f, 1.0f}) places.push_back((door->object->Position() + door->GetDirectionVector() * off).XY());
    }
    for (Vector2 place : places) {
        arena->object->SetActive(false);
        arena->object->SetActive(true);
        board.Player->SetPosition(bounds.center);
        ASSERT_TRUE(play.RunUntil([&] {
            // He is put back until the hall becomes active. From then on only the hall itself
            // moves him, and it has to have done so already when he is looked at.
            if (!arena->AktywnaArena) one->SetPosition(Vector3(place));
            return arena->AktywnaArena;
        }, 3));
        const Vector2 now = one->Position().XY();
        EXPECT_TRUE(room->Contains(now)) << place.x - bounds.center.x << ", " << place.y - bounds.center.y;
        // A box of about his size must touch neither walls nor doors. Being within the bounds
        // alone would allow him to be stuck in a door.
        EXPECT_FALSE(Physics::OverlapBox(now, {0.8f, 1.8f}, 0, LayerMask::Of({OnLayer::Platforms, OnLayer::ShipDoors}))) << place.x - bounds.center.x << ", " << place.y - bounds.center.y;
    }
}

// He was on his way to him, through whichever room.
TEST_F(ArenaFight, WhoIsCalledInDoesNotFlyOutThroughTheFloor) {
    const Ref<Object> one = MiniStatek_Obsluga::instance->PomocnicyZesp.front();
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    for (const Ref<Room>& other : place->CreateDungeonSkr->spawnedRooms) {
        if (other == room) continue;
        one->Get<Body>()->SetVelocity({});   // of blows that nobody else outlives
        one->Get<PathAgent>()->Teleport(other->GetBounds().center.XY());
        const auto inside = [&] { return room->Contains(one->Position().XY()); };
        // First he has to be brought in from there within two seconds, then he has to stay for one
        // more, so that what he had left of his old path doesn't carry him out again.
        ASSERT_TRUE(play.RunUntil(inside, 2)) << other->object->name;
        EXPECT_FALSE(play.RunUntil([&] { return !inside(); }, 1)) << "from " << other->object->name;
    }
}

// The doors slam as he is about to go on into the next room.
TEST_F(ArenaFight, WhoIsInsideStaysThere) {
    const Ref<Object> one = MiniStatek_Obsluga::instance->PomocnicyZesp.front();
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    // Only the tree is stopped, as it would choose a new goal. His path goes on, because flying on
    // along it is just what is tried here.
    one->Get<BehaviourTree>()->StopTree();
    for (const Ref<ConnectionPoint>& door : {room->EnterConnectionPoints, room->ExitConnectionPoints}) {
        const Vector3 way = door->GetDirectionVector(), before = door->object->Position() - way * 3;
        arena->object->SetActive(false);
        arena->object->SetActive(true);
        board.Player->SetPosition(room->GetBounds().center);
        ASSERT_TRUE(play.RunUntil([&] {
            // He is 3 units before the door and his goal lies 6 beyond it, renewed until the doors
            // shut. After that he must not get there.
            if (!arena->AktywnaArena) one->SetPosition(before), one->Get<PathAgent>()->destination = before + way * 9;
            return arena->AktywnaArena;
        }, 3));
        EXPECT_FALSE(play.RunUntil([&] { return !room->Contains(one->Position().XY()); }, 2)) << way.x << ", " << way.y;
    }
}

// Its counter counts all of them.
TEST_F(ArenaFight, NobodyElseComesWhileItLasts) {
    // A copy, since the list itself will hold the newcomers.
    const std::vector<Ref<Object>> known = board.EnemyList;
    for (const Ref<Object>& enemy : Enemies()) enemy->Get<DeathEffectManager>()->Niesmiertelny = true;
    EXPECT_FALSE(play.RunUntil([&] {   // small doors of other rooms may open
        // Someone new may join the list elsewhere in the ship. It fails only if he is new and
        // inside the hall.
        return std::ranges::any_of(board.EnemyList, [&](const Ref<Object>& one) { return std::ranges::count(known, one) == 0 && room->Contains(one->Position().XY()); });
    }, 8));
}

TEST_F(ArenaFight, WhoGotOutSeesNoSignOfIt) {
    // Beyond the upper right corner, clearly outside the room.
    board.Player->SetPosition(room->GetBounds().Max() + Vector3(5, 5));
    ASSERT_TRUE(play.RunUntil([&] { return !arena->AktywnaArena; }, 2));
    EXPECT_FALSE(arena->ArenaWaveSpamer->LiczikWrogowArena->object->Active());
}

TEST_F(ArenaFight, PortalsLeaveHimRoom) {
    const Bounds bounds = room->GetBounds();
    for (float aside : {-0.8f, 0.0f, 0.8f}) {
        const Vector3 here = bounds.center + Vector3(aside * bounds.extents.x, -2, 0);
        board.Player->SetPosition(here);
        play.Run(0.1f);
        // The places are chosen at random, so one good draw proves little. Twenty for each of his
        // three positions, with five places each, make 300 distances.
        for (int i = 0; i < 20; ++i) {
            const std::vector<Vector3> places = arena->ArenaWaveSpamer->RandomPozOnBoundry(5);
            EXPECT_EQ(places.size(), 5u);
            for (Vector3 place : places) EXPECT_GT(Distance(place, here), 3.5f) << aside;
        }
    }
}

// Whoever gives up, or has fallen, takes its enemies out of play without beating them.
TEST_F(ArenaFight, NobodyCheersWhenHeGivesUp) {
    // Counts whichever way the sound is started, so it must stay at 0 without anyone knowing which
    // one the hall would use.
    struct : AudioEvent_ {
        int heard = 0;
        void PlayTest(Ref<SoundSource>, float) override { ++heard; }
        void Play(int, float) override { ++heard; }
        void PlayInPoz(Vector3, int, float) override { ++heard; }
    } fanfare;
    arena->SoundArenaWin = &fanfare;
    GameMenager::instance->FinishCurrentGameplay(true);
    play.Run(2);
    play.Picture("arena-given-up");
    EXPECT_EQ(fanfare.heard, 0);
}

// An enemy that was pushed through a wall can't be reached any more. It must not keep him in there for ever.
TEST_F(ArenaFight, WhoGotOutOfAnArenaLocksNobodyIn) {
    // They are all still alive, so the hall can't open for having been won; it has to let go of
    // those whom it no longer holds.
    for (const Ref<Object>& enemy : std::vector(Enemies())) enemy->SetPosition(room->GetBounds().Max() + Vector3(9, 9));
    EXPECT_TRUE(play.RunUntil([&] { return !arena->AktywnaArena; }, 2));
}

// Where a door slammed on him no shot reaches him: he comes back into the room.
TEST_F(ArenaFight, NobodyHidesInAnArenasDoor) {
    const Ref<Object> enemy = Enemies().front();
    enemy->Get<Body>()->SetSimulated(false);   // it hangs there
    enemy->SetPosition(room->EnterConnectionPoints->Door->object->Position() + Vector3(0, 1, 0));
    const Bounds bounds = room->GetBounds();
    // Within 0.4 of the side wall or beyond it. In a hall that is 30 wide he is hidden from 14.6
    // off its middle.
    auto hidden = [&] { return std::fabs(enemy->Position().x - bounds.center.x) > bounds.extents.x - 0.4f; };
    EXPECT_TRUE(hidden());
    EXPECT_TRUE(play.RunUntil([&] { return !hidden(); }, 1.5f));
}

// Wherever one stands that he can't hit, such as behind a button of the screen: it doesn't stay there for ever.
TEST_F(ArenaFight, WhoIsNeverHitComesOutElsewhere) {
    // Just inside the right wall, 0.95 from it, and 4 below the middle of the hall.
    const Vector3 corner = room->GetBounds().center + room->GetBounds().extents.x * Vector3(1, 0, 0) - Vector3(0.95f, 4, 0);
    for (const Ref<Object>& enemy : Enemies()) {
        enemy->Get<Body>()->SetSimulated(false);   // it hangs there
        enemy->SetPosition(corner);
    }
    auto there = [&] { return std::ranges::count_if(Enemies(), [&](const Ref<Object>& enemy) { return Distance(enemy->Position(), corner) < 0.1f; }); };
    // For five seconds nobody is moved, so an enemy isn't taken away from him while he may still
    // aim at it. Then all have to leave the corner within 30.
    play.Run(5);
    EXPECT_EQ(there(), std::ssize(Enemies()));
    EXPECT_TRUE(play.RunUntil([&] { return there() == 0; }, 30));
    for (const Ref<Object>& enemy : Enemies()) EXPECT_TRUE(room->Contains(enemy->Position().XY()));

    // Ends because each one that is beaten leaves the list, and the next is then at its front.
    while (Enemies().size() > 1) {
        DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
        Enemies().front()->Get<ITakeDamage>()->TakeDamage(end);
    }
    Enemies().front()->SetPosition(corner);
    // The last one has 10 seconds instead of 30, since nothing else is left for him to do
    // meanwhile.
    EXPECT_TRUE(play.RunUntil([&] { return there() == 0; }, 10)) << "nobody waits so long for the last one";
}

// With him right beside it, it bites and flies on; it never rests in a corner.
TEST_F(ArenaFight, AMiteBesideHimDoesNotStandStill) {
    arena->object->SetActive(false);   // its doors stay shut
    for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);   // it would wait until they have bitten
    const Bounds bounds = room->GetBounds();
    // In the lower right corner, where it could come to rest against wall and floor at once.
    const Ref<Object> mite = Pools::Get("P").Take(Templates::Find("Enemies/Roztocz"), Vector3(bounds.Max().x - 0.95f, bounds.Min().y + 0.46f, 0));
    mite->Get<DeathEffectManager>()->Niesmiertelny = true;
    // Puts him beside it and returns false, so that it can stand in a condition without ending it.
    // Below it runs first in each frame, and only then is the distance looked at.
    const auto stayBesideIt = [&] { return board.Player->SetPosition(mite->Position() + Vector3(-0.7f, 0.5f, 0)), false; };
    play.RunUntil(stayBesideIt, 5);
    const Vector3 here = mite->Position();
    EXPECT_TRUE(play.RunUntil([&] { return stayBesideIt() || Distance(mite->Position(), here) > 0.5f; }, 15));
}

// Falling isn't the end of the visit: he goes on where he lay, and the lander still comes when it is called.
TEST_F(PirateShipOnAPhone, WhoFellAndWasRevivedIsFetchedAllTheSame) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPiratowDestroy, 5));
    play.Run(2);
    DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
    board.Player->Get<ITakeDamage>()->TakeDamage(end);
    play.Run(0.5f);
    // Both are raised while he lies there. What was called for before his revival must still come
    // for him after it.
    Actions::WysadzStatek.Raise();
    Actions::NiechStatekPodleciPodPlayera.Raise();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Revive_UI"); }, 5));
    play.Run(0.5f);
    GameMenager::instance->Revive_UI->UnloadUI();
    GameMenager::instance->RevivePlayer();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 15));
    play.Picture("revived");
}

// He falls in the fight. Revived, he still has to win it, and then the view is his again.
TEST_F(PirateShipOnAPhone, AFightGoesOnAfterHisRevival) {
    const Ref<Room> room = EnterAnArena();
    ASSERT_TRUE(room);
    const ArenaManager& arena = *room->object->GetBelow<ArenaManager>();
    std::vector<Ref<Object>>& enemies = arena.ArenaWaveSpamer->WrogowieZespamowani;
    ASSERT_TRUE(play.RunUntil([&] { return arena.AktywnaArena && !enemies.empty(); }, 5));
    for (const Ref<Object>& enemy : enemies) enemy->Get<DeathEffectManager>()->Niesmiertelny = true;   // his gun shoots by itself
    ASSERT_TRUE(FallAndGetUp());
    // Protected anew, as the one who was revived doesn't have this from before his fall.
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
    play.Run(3);
    play.Picture("arena-revived");
    EXPECT_TRUE(arena.AktywnaArena);
    // During the fight the view keeps to the point set for the hall, and after it has been won it
    // goes back to him. Reviving him must not give it back too early.
    EXPECT_TRUE(board.CameraRig()->HasTarget(GameMenager::instance->KamPoz)) << "the view is the room's again";
    for (const Ref<Object>& enemy : enemies) enemy->Get<DeathEffectManager>()->Niesmiertelny = false;
    while (!enemies.empty()) enemies.front()->Get<ITakeDamage>()->TakeDamage(end), play.Run(0.2f);
    EXPECT_FALSE(arena.AktywnaArena);
    play.Run(1.5f);
    play.Picture("arena-revived-won");
    EXPECT_TRUE(board.CameraRig()->HasTarget(board.Player));
}

// Revived, he can't be hurt for a while. The pause neither ends nor prolongs that, however often he opens it.
TEST_F(PirateShipOnAPhone, APauseLeavesHisProtectionAlone) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    ASSERT_TRUE(FallAndGetUp());
    DamageInfo hit(nullptr, 1, 1, {1, 0}, 1, DamageType::Pocisk);
    // Nobody else may hurt him, so each change of his life comes from the hits given here.
    for (const Ref<Object>& enemy : std::vector(board.EnemyList)) GiveBackOrDestroy(enemy);
    const Ref<Life> life = board.Player->Get<Life>();
    for (int i = 0; i < 3; ++i) {
        play.Press(Key::Escape);
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Pause"); }, 2));
        // The pause lasts a while each time, and three of them follow each other: an error that
        // adds up would show in the later rounds.
        play.Run(0.6f);
        play.Press(Key::Escape);
        ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("Pause"); }, 2));
        board.Player->Get<ITakeDamage>()->TakeDamage(hit);
        EXPECT_EQ(life->LifeT, life->Full()) << "after pause " << i + 1;
    }
    play.Run(3.5f);
    const int before = life->LifeT;
    board.Player->Get<ITakeDamage>()->TakeDamage(hit);
    // The protection must have run out by now in spite of the pauses, and a hit of 1 takes exactly
    // one point.
    EXPECT_EQ(life->LifeT, before - 1);
}

// All of its height; the view goes along with him from side to side, and he stays large.
TEST_F(PirateShipOnAPhone, SeesWhereHeIsInAnArena) {
    const Ref<Room> room = EnterAnArena();
    ASSERT_TRUE(room);
    ASSERT_TRUE(play.RunUntil([&] { return room->object->GetBelow<ArenaManager>()->AktywnaArena; }, 3));
    const Bounds inside = room->GetBounds();
    const Ref<CameraRig> rig = board.CameraRig();
    for (float side : {-0.8f, 0.8f}) {
        const Vector3 place = inside.center + Vector3(side * inside.extents.x, 0);
        // Holds him there for two seconds, so that the view has caught up before it is judged.
        play.RunUntil([&] { board.Player->SetPosition(place); return false; }, 2);
        play.Picture(side < 0 ? "arena-upright" : "arena-upright-right");
        // Asks for the floor and the ceiling right where he is, so the whole height must be in the
        // picture, but not the whole width.
        for (float y : {inside.Min().y, inside.Max().y}) EXPECT_TRUE(board.CzyWKamerze({place.x, y})) << place.x << " " << y;
        // He would be small if the view simply grew until everything fits; it may be at most 1.65
        // times as high as at the start.
        EXPECT_LT(rig->HalfHeight(), rig->StartScreenSize().y / 2 * 1.65f);
    }
    const float before = rig->HalfHeight();
    // Turned flat and upright again, with time to adapt each time, the view must be at least as
    // high as before.
    for (const auto turn : {HoldFlat, HoldUpright}) turn(), play.Run(1.5f);
    EXPECT_GE(rig->HalfHeight(), before) << "nor does it shrink when he turns his phone";
}

TEST_F(PirateShipOnAPhone, AnArrowShowsWhereTheLastOneIs) {
    Screen::SetSize(480, 1560);   // too narrow for the whole hall
    const Ref<Room> room = EnterAnArena();
    ASSERT_TRUE(room);
    const ArenaManager& arena = *room->object->GetBelow<ArenaManager>();
    std::vector<Ref<Object>>& enemies = arena.ArenaWaveSpamer->WrogowieZespamowani;
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    ASSERT_TRUE(play.RunUntil([&] { return arena.AktywnaArena && !enemies.empty(); }, 5));
    DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
    while (enemies.size() > 1) enemies.front()->Get<ITakeDamage>()->TakeDamage(end);
    const Ref<Object> last = enemies.front();
    // It stays where isShown puts it, and can't drop out of the height that is looked at.
    last->Get<Body>()->SetSimulated(false);
    const Bounds inside = room->GetBounds();
    // He is held at 0.8 on the right. With the enemy at -0.93 nearly the whole width lies between
    // them and an arrow has to show it; at 0.5 it is in the picture, and an arrow would only be in
    // the way.
    const auto isShown = [&](float side) {
        last->SetPosition(inside.center + Vector3(side * inside.extents.x, 0));
        play.RunUntil([&] { board.Player->SetPosition(inside.center + Vector3(0.8f * inside.extents.x, 0)); return false; }, 1.5f);
        play.Picture(side < 0 ? "arena-last-away" : "arena-last-near");
        return PointerManager::instance->IsSeen(last);
    };
    EXPECT_TRUE(isShown(-0.93f));
    EXPECT_FALSE(isShown(0.5f)) << "he sees it himself";
}

TEST_F(PirateShipOnAPhone, SeesTheLowestFloorAboveHisThumbs) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 10));
    play.Run(2);
    const auto& rooms = place->CreateDungeonSkr->spawnedRooms;
    const Bounds lowest = (*std::ranges::min_element(rooms, {}, [](const Ref<Room>& room) { return room->GetBounds().Min().y; }))->GetBounds();
    const Vector3 floor(lowest.center.x, lowest.Min().y);
    play.RunUntil([&] { board.Player->SetPosition(floor + Vector3(0, 1.3f)); return false; }, 2);
    play.Picture("pirates-lowest-upright");
    const Ref<CameraRig> rig = board.CameraRig();
    constexpr float Stick = 0.14f;   // of the height
    // Where the floor is in the picture, as a part of its height from below. With a picture 20
    // high and the floor 7 below its middle that is -0.35 + 0.5 = 0.15, just above the stick.
    EXPECT_GT((floor.y - rig->object->Position().y) / rig->ScreenSize().y + 0.5f, Stick);
    const Ref<PickUp_Weapon> gun = Copy(Templates::Find("Props/WeaponPickUp"), floor + Vector3(30, 0))->Get<PickUp_Weapon>();
    gun->WeponObj = Assets::Find<WeaponObject>("Weapons/Launcher");
    gun->Collect({});
    play.Run(0.2f);
    const Ref<TextSize>& word = play.FindA<UI_Weapons>()->word;
    ASSERT_TRUE(word->object->Active());
    // Both are in screen coordinates: the upper edge of the word must lie below the floor, so it
    // covers nobody who stands there.
    EXPECT_LT(word->object->Get<RectTransform>()->WorldRect().Max().y, Camera::Main()->WorldToScreen(floor).y) << "the name of what he finds lies over nobody";
}

// The crew goes into a teleport with him, so it comes out of the next one, too.
TEST_F(PirateShip, TheCrewComesThroughTheTeleportWithHim) {
    ASSERT_TRUE(EnterListed({RodzajPrzejscia::Teleport, GameStageType::PirackiStatek_Areny, RodzajPrzejscia::Teleport}));
    play.Run(2);
    play.Picture("through-the-teleport");
    const auto& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    ASSERT_FALSE(crew.empty());
    // The back room is where the teleport lets him out. All of them have to be there, not only
    // near him.
    for (const Ref<Object>& one : crew) EXPECT_TRUE(place->CreateDungeonSkr->spawnedRooms.back()->Contains(one->Position().XY())) << one->name;
}

// One of the crew who flies into it doesn't end the visit.
TEST_F(PirateShip, ATeleportTakesHimAndWhatHeTows) {
    ASSERT_TRUE(EnterListed({RodzajPrzejscia::Statek, GameStageType::PirackiStatek_Areny, RodzajPrzejscia::Teleport}));
    play.Run(3);
    board.Player->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Vector3 gate = place->TeleportEnd->object->Position();
    const Ref<Object>& one = MiniStatek_Obsluga::instance->PomocnicyZesp.front();
    // One of the crew is kept in the gate for two seconds. The captain has to be still there
    // afterwards, so it is only he who ends the visit.
    play.RunUntil([&] { one->SetPosition(gate); return false; }, 2);
    ASSERT_TRUE(board.Player && board.Player->Active());

    const Ref<Object> capsule = play.Find("Pod(Clone)");
    ASSERT_TRUE(capsule);
    board.Player->SetPosition(capsule->Position() + Vector3(1, 0, 0));
    const Ref<ToCoCiagnieNaLinie> line = board.Player->GetBelow<ToCoCiagnieNaLinie>();
    ASSERT_TRUE(play.RunUntil([&] { return !line->ListaObiektowKtoreNiose.empty(); }, 8));
    board.Player->SetPosition(gate + Vector3(0.5f, 0));
    // The place is gone once the teleport has taken him. What he towed is then in the stores of
    // the ship, not in the lander's hold.
    ASSERT_TRUE(play.RunUntil([&] { return !place; }, 8));
    EXPECT_TRUE(ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::KomoraHiber, 1));
}

// Nobody steers who was revived in the last ship: with him the captain of the next one would die, too.
TEST_F(PirateShipOnAPhone, WhoWasRevivedDoesNotStayBehind) {
    ASSERT_TRUE(EnterListed({RodzajPrzejscia::Statek, GameStageType::PirackiStatek_Areny, RodzajPrzejscia::Statek}));
    play.Run(2);
    ASSERT_TRUE(FallAndGetUp());
    // Keeps hold of the very object that was revived; board.Player may point to another one later.
    // It tests as false once that object has been destroyed.
    const Ref<Object> revived = board.Player;
    place->LevelSkonczony();
    play.Run(0.5f);
    EXPECT_FALSE(revived);
}

// From the garage to the landing pad: nothing stands in the way of doors and hatches.
TEST_F(PirateShip, CanBeFlownThroughByKeys) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 10));
    std::set<Key> held;
    // steer is called in each frame, but a key should go down and up only when something changes.
    // The set knows which ones are held: insert tells whether it is new, and erase whether it was
    // there.
    auto hold = [&](Key key, bool on) {
        if (on && held.insert(key).second) play.Hold(key);
        if (!on && held.erase(key) > 0) play.Release(key);
    };
    FlyThrough([&](Vector2 way) {
        hold(Key::D, way.x > 0);
        hold(Key::A, way.x < 0);
        hold(Key::W, way.y > 0);
        hold(Key::S, way.y < 0);
    });
}

TEST_F(PirateShip, CanBeFlownThroughByGamepad) {
    // Connected before the flight, so the pad is there when the controls are switched to it.
    Controller& pad = Controllers::Connect("pad", "Test pad");
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 4));
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    FlyThrough([&](Vector2 way) {
        Controllers::AxisMoved(pad, PadAxis::LeftX, way.x);
        Controllers::AxisMoved(pad, PadAxis::LeftY, way.y);
    });
    // FlyThrough can only end itself when an assertion fails. Without this the test would go on to
    // a perk window that never opened.
    if (HasFailure()) return;
    play.Run(1);
    play.Picture("pad-perk");
    play.Press(pad, PadButton::A);
    EXPECT_TRUE(play.RunUntil([&] { return !Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 10));
}

// A ship at the end of an area: won, it opens the next one.
TEST(PirateShipOnTheRoute, LeadsBackOntoTheMap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToPirates(play));
    MyFunction& board = *MyFunction::Shared();
    ASSERT_TRUE(play.RunUntil([&] { return board.Player && board.Player->Active(); }, 8));
    Ref<Kosmos_ObcyStatekPiracki> place = play.FindA<Kosmos_ObcyStatekPiracki>();
    EXPECT_FALSE(place->NameMiejsca.empty());
    play.Run(1);
    // Fetches him at once, without the way through the ship: what counts here is what the map
    // makes of the victory.
    place->ShipZabieraPlayera();   // and no perk is offered for a trip that is over
    ASSERT_TRUE(LeapOn(play, "Kosmos_ObcyStatek"));
    EXPECT_TRUE(play.RunUntil([] { return DataCr::instance->InstDataKlas->Level == 3; }, 20));
    play.Run(3);
    play.Picture("won-on-route");
}

// The lander is on its way to him, takes him in, or has him aboard.
TEST(PirateShipOnTheRoute, StaysBeatenThoughHeEndsTheMissionWhileHeIsFetched) {
    for (float moment : {0.2f, 0.8f, 1.4f}) {   // s
        SCOPED_TRACE(moment);
        // Made anew for each moment, so the level reached in one round can't make the next one
        // pass.
        Play play;
        ASSERT_TRUE(BeginAboard(play) && GoToPirates(play));
        ASSERT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 8));
        play.Run(1);
        play.FindA<Kosmos_ObcyStatekPiracki>()->ShipZabieraPlayera();
        play.Run(moment);
        HudButtons::instance->Pause();
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Pause"); }, 3));
        // Going home is chosen in the pause while the lander is still busy with him. The ship was
        // beaten already, and the map has to show that afterwards.
        play.FindA<Pause_UI>()->BtnGoHome();
        EXPECT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal && Captain() && Captain()->Active(); }, 15));
        ASSERT_TRUE(OpenMap(play));
        EXPECT_TRUE(play.RunUntil([] { return DataCr::instance->InstDataKlas->Level == 3; }, 10));
        // The log's first entry is read only if the check fails, and then there is one.
        EXPECT_TRUE(play.log.empty()) << play.log.front();
    }
}

// Where an area ends with pirates, the token that the map shows lies among their loot.
TEST(Pirates, GuardTheTokenOfTheirArea) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToPirates(play));
    // A reference to the board's own entry, so it also shows a captain who only appears later.
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    ASSERT_TRUE(play.RunUntil([&] { return captain && captain->Active(); }, 8));
    play.Run(2);
    // Room 1 is the last before the way out, so he comes past it only after the rest of the ship.
    const Ref<Object> token = play.FindA<Kosmos_ObcyStatekPiracki>()->CreateDungeonSkr->spawnedRooms.at(1)->object->FindChild("Token(Clone)");
    ASSERT_TRUE(token);
    captain->SetPosition(token->Position() + Vector3(-1, 0.5f));
    EXPECT_TRUE(play.RunUntil([] { return ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::BuildingTokens, 1); }, 3));
}
