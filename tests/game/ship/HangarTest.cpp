/*
 * Plays the lander's comings and goings in the hangar: when it takes the captain in, when it waits
 * for him, how it flies home and how he gets out again. Most tests set him down at an offset from
 * the lander or its entry, let frames run and read PlayerSiedziWStatku to see whether he is
 * aboard. OnlyCircklePrel shows the step before that, when boarding has been announced but may
 * still be called off. A full tank is a condition for boarding, so several tests fill it first to
 * rule that reason out. Tests with several cases start a new Play for each, as boarding and flying
 * change the whole scene.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <tuple>
#include <vector>

#include "engine/language/Language.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/WorldText.h"
#include "game/common/TimeManager.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/interaction/Boards.h"
#include "game/interaction/Btn_Ship.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/UITweener.h"
#include "game/interiors/Room.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/FuelGuide.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ui/windows/GameOver_UI.h"
#include "tests/game/players/Gear.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// He stands at the lander's door: it takes off with him, and the map opens. When he thinks better of it, it stands there
// again with him beside it, and lets him in only after he has walked away.
TEST(Hangar, TakesTheCaptainToTheMapAndBack) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    ASSERT_TRUE(WalkOutOfTheShip(play));
    // Aboard the lander his own object is switched off, so its becoming active again is the sign
    // that he has climbed out.
    EXPECT_FALSE(Captain()->Active());
    play.Run(2);
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 3));
    play.Run(3);
    Hangar& hangar = *Hangar::instance;
    // He is put down right at the door. Without this block the lander would take him straight back
    // in.
    EXPECT_TRUE(hangar.BoardingBlockedUntilExit);
    EXPECT_FALSE(hangar.ShipRoomsSO->PlayerSiedziWStatku());
    EXPECT_NEAR(Captain()->Position().x, hangar.MojStatek->object->Position().x, 0.5f);

    // The block ends about two units from the lander, which is measured here as he walks off to
    // the right.
    const float lander = hangar.MojStatek->object->Position().x;
    play.Hold(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return !hangar.BoardingBlockedUntilExit; }, 2));
    EXPECT_NEAR(Captain()->Position().x, lander + 2, 0.3f);
    // He walks on a little, so that he is well clear of the lander before he turns round.
    play.Run(0.4f);
    play.Release(Key::D);
    play.Hold(Key::A);
    play.RunUntil([&] { return Captain()->Position().x < hangar.MojStatek->BtnEnter->Position().x + 0.5f; }, 3);
    play.Release(Key::A);
    EXPECT_TRUE(play.RunUntil([&] { return hangar.ShipRoomsSO->PlayerSiedziWStatku(); }, 2));
}

// The board beside the lander may have opened the ship's view in the second before.
TEST(Hangar, TheMapShowsItsAreaWhateverWasInViewBefore) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Hangar::instance->MojStatek->OnOnEnterClicked();
    // The take-off has begun but the map isn't open yet, so the ship's view comes up in between.
    play.Run(0.2f);
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 5));
    play.Run(2);
    play.Picture("map-after-the-ships-view");
    // Compares only x and y, because the camera stands off in depth. It measures anew on each
    // call, so the same check serves after the step to the next area.
    const auto offset = [] { return Distance(Camera::Main()->object->Position().XY(), UI_Space::instance->KontAnim->Position().XY()); };
    EXPECT_LT(offset(), 3);
    UI_Space::instance->GenMapySwiata->BtnRight();
    play.Run(3);
    EXPECT_LT(offset(), 3);
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 3));
    play.Run(1);
    // The ship's view that was opened before the flight must not be what he comes back to.
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
}

// Also where the arrow is that leads there, whatever hangs beside it.
TEST(Hangar, TakesInWhoStopsBesideTheLander) {
    for (bool atTheArrow : {false, true}) {
        SCOPED_TRACE(atTheArrow);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        const Hangar& hangar = *Hangar::instance;
        // Without the arrow he stands 3.8 units left of the entry, and the height of the entry is
        // kept in both cases.
        Vector2 place = hangar.MojStatek->BtnEnter->Position().XY() + Vector2(-3.8f, 0);
        if (atTheArrow) {
            RestInTheHangar();
            // The arrow needs some frames to appear before it can be looked up.
            play.Run(1);
            const auto* arrow = PointerManager::instance->pointers.Find(hangar.MojStatek->object);
            ASSERT_TRUE(arrow);
            // The arrow belongs to the interface and its centre is in screen pixels, so it is
            // turned into a place in the world first. Only x is taken, as he has to stand on the
            // floor and not at the arrow's height.
            place.x = Camera::Main()->ScreenToPlane(arrow->PointerZesp->FindChild("Look")->Get<RectTransform>()->WorldCenter().XY()).x;
        }
        Captain()->Get<Body>()->SetPosition(place);
        play.Run(0.7f);
        play.Picture(atTheArrow ? "hangar-arrow" : "hangar-ring");
        EXPECT_TRUE(play.RunUntil([&] { return hangar.ShipRoomsSO->PlayerSiedziWStatku(); }, 3));
    }
}

// To the chest and the boards behind it, say.
// A tap on the lander does what the captain can do there, or says why not.
TEST(Hangar, ATapOnTheLanderTakesHimInOrTellsWhatIsMissing) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Hangar& hangar = *Hangar::instance;
    const Vector3 lander = hangar.MojStatek->object->Position();
    // The tap is aimed after a short wait, because moving him moves the camera and with it the
    // lander's place on the screen.
    const auto tapFrom = [&](Vector2 place) {
        Captain()->Get<Body>()->SetPosition(place);
        play.Run(0.3f);
        play.Tap(Camera::Main()->WorldToScreen(lander + Vector3(0, 1)).XY());
        play.Run(0.7f);
    };
    // Emptied on purpose: the first tap has to be answered with words, and the sign beside the
    // lander has to read 0/3.
    StatekPaliwo::instance->PobierzCalePaliwo();
    tapFrom(lander.XY() + Vector2(-4.5f, -0.8f));
    EXPECT_NE(LastTold().find("needs fuel"), std::string::npos) << LastTold();
    EXPECT_EQ(hangar.object->FindChild("Fuel wanted/Missing/Number")->Get<WorldText>()->Text(), "0/3");
    play.Picture("lander-without-fuel");
    // Three pieces are just what the sign asked for, so fuel is no longer an obstacle for the
    // second tap.
    for (int i = 0; i < 3; ++i) StatekPaliwo::instance->InputPulki->UmiescNaPulce(Zasoby::Fuel);
    // Eleven units away is too far to be taken in where he stands, so the second tap has to make
    // him walk there.
    const Vector2 nextRoom = lander.XY() + Vector2(11, -0.8f);
    Captain()->Get<Body>()->SetPosition(nextRoom);   // or the board beside him would open
    play.Run(5);
    tapFrom(nextRoom);
    EXPECT_TRUE(play.RunUntil([&] { return hangar.ShipRoomsSO->PlayerSiedziWStatku(); }, 5)) << "he goes there by himself";
}

TEST(Hangar, ATapAtItsSideTakesHimInAtOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Hangar& hangar = *Hangar::instance;
    const Vector3 lander = hangar.MojStatek->object->Position();
    // Adds exactly the amount that is still needed, so the tap can't be answered with a request
    // for fuel.
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
    Captain()->Get<Body>()->SetPosition(lander.XY() + Vector2(-4.5f, -0.8f));
    play.Run(0.3f);
    play.Tap(Camera::Main()->WorldToScreen(lander + Vector3(0, 1)).XY());
    play.Run(0.7f);
    EXPECT_TRUE(hangar.ShipRoomsSO->PlayerSiedziWStatku());
}

// From outside, a tap on a room brings him there through the airlock, from whichever side of the hull and by a short way; also
// through holes in the roof, and when one closes as he passes.
TEST(Hangar, ATapOnARoomBringsHimInside) {
    // Each case gives the area, his start relative to the lander, the seconds allowed, the x of
    // the roof blocks to break and the repair time already credited to the holes. The seventh
    // starts 86 units left and 21 above in area 8, with one hole at -24.75 that has 4.9 seconds of
    // repair behind it. Cases that leave out the last two have no broken blocks and no credit.
    struct { int zone; Vector2 from; float seconds; std::vector<float> holes = {}; float welded = 0; } cases[] = {
        {1, {-15, 0}, 5}, {1, {20, 22}, 12}, {1, {8, -8}, 8}, {1, {-11, 10}, 7}, {1, {36, 12}, 15}, {22, {-60, -22}, 32},
        {8, {-86, 21}, 18, {-24.75f}, 4.9f}, {8, {-86, 21}, 18, {-44.25f, -42.75f}}};
    for (const auto& [zone, from, seconds, holes, welded] : cases) {
        SCOPED_TRACE(testing::Message() << from.x << ", holes: " << holes.size());
        Play play;
        // A later game has to be put in place before he boards, since boarding then starts from
        // it. Area 1 needs none.
        if (zone > 1) ASSERT_TRUE(TakeLaterGame(zone));
        ASSERT_TRUE(BeginAboard(play));
        const Vector2 lander = Hangar::instance->MojStatek->object->Position().XY();
        for (float x : holes) {
            // The roof blocks are looked up at height 5.65. If none is found there the test stops,
            // instead of going on with a whole roof.
            const Ref<Collider> block = Physics::OverlapPoint({x, 5.65f}, LayerMask::Of({OnLayer::ShipWalls}));
            ASSERT_TRUE(block);
            DamageInfo damage(block->object, 1000, 0, DamageType::WylaczBezEfektu);
            block->object->Get<BoxLife>()->TakeDamage(damage);
        }
        // The holes exist only after the blocks are broken, so their repair time is set here and
        // not earlier.
        for (const Ref<ForFix>& hole : FindAll<ForFix>()) hole->IleByloSekundNaprawy = welded;
        Captain()->Get<Body>()->SetPosition(lander + from);
        play.Run(1);
        const Ref<ShipRooms>& rooms = MyShip_Manager::instance->SO_ShipRooms;
        // He must really start outside every room, or the check at the end would say nothing about
        // the way in.
        ASSERT_FALSE(rooms->RoomAt(Captain()->Position().XY()));
        const Ref<Room> stores = rooms->RoomAt(lander + Vector2(16, 0));
        ASSERT_TRUE(stores);
        Captain()->Get<TapToMoveController>()->GoTo(stores->GetBounds().center.XY());
        EXPECT_TRUE(play.RunUntil([&] { return rooms->RoomAt(Captain()->Position().XY()) == stores; }, seconds));
    }
}

// Whoever waits beside it and looks at something else isn't flown off.
TEST(Hangar, WaitsWhileHeChoosesOrReads) {
    using Hub = MyShip_Manager;
    // The text names the case when a check fails, and the function draws his attention elsewhere.
    // A new distraction needs only one more entry here.
    const std::vector<std::pair<const char*, std::function<void()>>> busy{
        {"a room's place", [] { Hub::instance->ProbujBudowac("KorytarzPoziomy"); }},
        {"the whole ship", [] { Hub::instance->Click_Btn_SterujStatkiem(); }},
        {"the build menu", [] { Hub::instance->BtnClick_BudujUI(); }},
        {"the crew", [] { Hub::instance->TeamObjButton->Get<LoadScenOnInput>()->OnClick(0); }},
        {"the pause", [] { HudButtons::instance->Pause(); }},
        {"the gear", [] { UI_Equipment::Open(); }},
    };
    for (const auto& [what, begin] : busy) {
        SCOPED_TRACE(what);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        const Hangar& hangar = *Hangar::instance;
        StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
        Captain()->Get<Body>()->SetPosition(hangar.MojStatek->BtnEnter->Position().XY() + Vector2(-1.8f, 0));
        // Waits until boarding has been announced, so that each distraction breaks off something
        // already under way and doesn't merely keep it from starting.
        ASSERT_TRUE(play.RunUntil([] { return InteractionController::instance->OnlyCircklePrel; }, 3));
        begin();
        // Five seconds is longer than he would need to be taken in if nothing else were open.
        play.Run(5);
        EXPECT_FALSE(hangar.ShipRoomsSO->PlayerSiedziWStatku());
        // The announcement has to be gone as well: boarding is called off, not just held up until
        // he is done.
        EXPECT_FALSE(InteractionController::instance->OnlyCircklePrel);
    }
}

TEST(Hangar, LetsPassWhoWalksOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Hangar& hangar = *Hangar::instance;
    const Vector2 door = hangar.MojStatek->BtnEnter->Position().XY();
    play.Run(1);
    Captain()->Get<Body>()->SetPosition(door + Vector2(5, 0));
    Device hands(With::Gamepad);
    // A full push gets him going, then half a push carries him past the door. From 5 units right
    // to 2.5 left of it he is within its reach for a while, and walking slowly must not count as
    // waiting there.
    hands.Steer({-1, 0});
    play.Run(0.2f);
    hands.Steer({-0.5f, 0});   // slowly
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x < door.x - 2.5f; }, 9));
    EXPECT_FALSE(hangar.ShipRoomsSO->PlayerSiedziWStatku());
    hands.Steer({});
}

// It flies in, what it carries flies to its place, and he climbs out: also he who died on the way, a little later.
TEST(Hangar, LandsAfterATripUnloadsAndLetsHimOut) {
    for (bool dead : {false, true}) {
        SCOPED_TRACE(dead);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        GameMenager& flow = *GameMenager::instance;
        flow.MagazynStatkuOB->Dodanie(Zasoby::Ruda, 4);
        if (dead) {
            Captain()->Get<DeathEffectManager>()->TestDeath();
            ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5));
            play.FindA<GameOver_UI>()->BtnContinue();   // before all is counted
        } else {
            flow.BtnKoniecGryPoSukcesie();
        }
        // The hangar has no instance until the ship is loaded, so that is tested before its object
        // is asked for.
        ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->object->Active(); }, 5));
        Hangar& hangar = *Hangar::instance;
        play.Run(2);
        EXPECT_FALSE(hangar.Wyladowal);
        play.Picture(dead ? "lander-arrives-dead" : "lander-arrives");
        Object& lander = *hangar.MojStatek->object;
        // The condition is checked in each frame of the approach. The lander may be drawn behind
        // the hull, with an order below 0, or be inside the hangar; in front of any other place it
        // would fail.
        ASSERT_TRUE(play.RunUntil([&] {
            const bool behindTheHull = lander.Get<SortingGroup>()->order < 0, inItsRoom = hangar.object->Get<Room>()->Contains(lander.Position().XY());
            EXPECT_TRUE(behindTheHull || inItsRoom);   // it crosses no other room
            return hangar.Wyladowal;
        }, 6));
        play.Run(1.5f);
        play.Picture(dead ? "lander-home-dead" : "lander-home");
        // After the same time the living captain is already out while the dead one isn't. Six
        // seconds later both must be.
        EXPECT_EQ(Captain()->Active(), !dead);
        play.Run(6);
        EXPECT_TRUE(Captain()->Active());
        EXPECT_FALSE(MyFunction::Shared()->PlayerIsDead);
        // Exactly the four that were loaded: unloading must neither lose any nor count them twice,
        // also when he died.
        EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda), 4);
        float before = Captain()->Position().x;
        play.Hold(Key::D);
        play.Run(0.5f);
        play.Release(Key::D);
        EXPECT_GT(Captain()->Position().x, before + 1);   // he is steered again
    }
}

// Adds a pod as a player would: chooses its room in the layout editor, clicks the first place on
// offer and gives the building four seconds. It needs at least one free place and a loaded ship.
// The reference is good only as long as that ship stays loaded, so after a trip the pod must be
// looked up again.
static KomoraHibernacyjna& BuildPod(Play& play) {
    EdytorMyShip& layout = *FindAll<EdytorMyShip>().front();
    layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
    layout.MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(4);
    return *FindAll<KomoraHibernacyjna>().front();
}

// He has touched nothing yet, and looks around; or he clicks at what stands there, which leads him nowhere.
TEST(Hangar, TakesInWhoHasJustLandedThereOnceHeSteers) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal; }, 15));
    play.Run(3);
    const Hangar& hangar = *Hangar::instance;
    ASSERT_FALSE(hangar.ShipRoomsSO->PlayerSiedziWStatku());
    while (!StatekPaliwo::instance->CzyZatankowany()) StatekPaliwo::instance->InputPulki->UmiescNaPulce(Zasoby::Fuel);
    // The tank is full and he stands at the lander, yet for twenty seconds no ring may show,
    // because he hasn't steered since he landed.
    EXPECT_FALSE(play.RunUntil([&] { return hangar.RingShows(); }, 20));
    // Neither a click on the fuel tank nor one on a spot in the hangar makes him walk, so neither
    // may count as steering.
    for (const Vector3 at : {StatekPaliwo::instance->object->Position(), hangar.object->PointToWorld({2, 4.5f, 0})}) {
        play.Click(Camera::Main()->WorldToScreen(at).XY());
        EXPECT_FALSE(play.RunUntil([&] { return hangar.RingShows(); }, 5));
    }
    // One press is enough to show that he is being steered, and from then on the usual boarding
    // applies.
    play.Press(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return hangar.ShipRoomsSO->PlayerSiedziWStatku(); }, 8));
}

// He has touched nothing since he came home, and whom he has brought wakes in a moment.
TEST(Hangar, DoesNotCarryOffWhoExpectsASleeper) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    BuildPod(play);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal; }, 15));
    // The ship was left and loaded again in between, so the pod built before the trip can't be
    // used and this one is looked up afresh.
    KomoraHibernacyjna& pod = *FindAll<KomoraHibernacyjna>().front();
    pod.PutToSleep("");
    // The sleeper will be ready in five seconds, well within the twelve that follow, so he stands
    // idle both before and after that moment.
    pod.KoniecPrzetwarzania = TimeManager::GetAktualnyCzas() + TimeSpan::FromSeconds(5);
    play.Run(1);
    const Hangar& hangar = *Hangar::instance;
    while (!StatekPaliwo::instance->CzyZatankowany()) StatekPaliwo::instance->InputPulki->UmiescNaPulce(Zasoby::Fuel);
    play.Run(12);
    play.Picture("hangar-expects-sleeper");
    EXPECT_FALSE(hangar.ShipRoomsSO->PlayerSiedziWStatku());
    play.Press(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return hangar.ShipRoomsSO->PlayerSiedziWStatku(); }, 8));
}

// He brings the last of the fuel, or the crew does while he stands there. He may only have come for that; if somebody waits to be
// woken he has longer to go there. Whoever asks flies at once.
TEST(Hangar, LeavesTimeToWalkOnToWhoHasJustFilledItsTank) {
    enum class There { Nothing, Sleeper, SleeperButHeAsks, SleeperAndTheCrewFills };
    // The two numbers are the least and the most seconds from the full tank to boarding. With
    // nothing else to do it takes 3 to 4, with a sleeper waiting 5 to 7, and if he asks for it at
    // most 2.
    for (const auto& [what, least, most] : {std::tuple(There::Nothing, 3.0f, 4.0f), std::tuple(There::Sleeper, 5.0f, 7.0f), std::tuple(There::SleeperButHeAsks, 0.0f, 2.0f), std::tuple(There::SleeperAndTheCrewFills, 5.0f, 7.0f)}) {
        SCOPED_TRACE(static_cast<int>(what));
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        const Hangar& hangar = *Hangar::instance;
        StatekPaliwo& tank = *StatekPaliwo::instance;
        tank.PobierzCalePaliwo();
        // One short of full, so a single piece completes the tank and the moment it is full can be
        // measured.
        tank.DodajEnergie(tank.PojemnoscBaku - 1);
        if (what != There::Nothing) {
            KomoraHibernacyjna& pod = BuildPod(play);
            pod.PutToSleep("");
            pod.SetGotowaDoODbioru();
        }
        const bool crew = what == There::SleeperAndTheCrewFills;
        // Here he brings the last piece himself. In the crew's case he comes with empty hands and
        // it is put in after he has already stood there for two seconds.
        if (!crew) Captain()->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Fuel);
        Captain()->Get<Body>()->SetPosition(hangar.MojStatek->BtnEnter->Position().XY() + Vector2(-1.8f, 0));
        if (crew) {
            play.Run(2);
            tank.InputPulki->UmiescNaPulce(Zasoby::Fuel);
        }
        ASSERT_TRUE(play.RunUntil([&] { return tank.CzyZatankowany(); }, 4));
        // All the limits count from this moment, so it has to be read right after the wait, before
        // any more frames run.
        const float full = Time::Now();
        if (what == There::SleeperButHeAsks) {
            play.Run(0.3f);
            play.Press(Key::E);
        }
        play.Run(1);
        play.Picture("hangar-just-filled-" + std::to_string(static_cast<int>(what)));
        EXPECT_TRUE(hangar.ShipRoomsSO->PlayerSiedziWStatku() || InteractionController::instance->OnlyCircklePrel) << "he sees that it will take him in";
        // Collected over many frames, because the call may be brief. One second has already passed
        // when the loop starts, so it must show at some time before 1.6 seconds are over, early
        // enough for him to walk there.
        bool called = false;
        ASSERT_TRUE(play.RunUntil([&] {
            const bool hasTime = Time::Now() - full < 1.6f;
            called |= hasTime && Hints::Tells("SleeperReady") && Hints::LeadsHim();
            return hangar.ShipRoomsSO->PlayerSiedziWStatku();
        }, 8));
        EXPECT_GE(Time::Now() - full, least);
        EXPECT_LE(Time::Now() - full, most);
        // Without a sleeper there is nobody to call him to, and whoever asks to fly isn't held up
        // by it.
        EXPECT_EQ(called, what == There::Sleeper || crew) << "to who is ready, before he flies off";
    }
}

// Whatever happens while it flies in: he comes home in it, and the fuel that is brought meanwhile isn't burnt.
TEST(Hangar, LandsWhateverHappensMeanwhile) {
    for (bool map : {false, true}) {
        SCOPED_TRACE(map);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Ruda, 4);
        GameMenager::instance->BtnKoniecGryPoSukcesie();
        ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->object->Active(); }, 5));
        Hangar& hangar = *Hangar::instance;
        // Far enough for the lander to be on its way in, but still before it touches down.
        play.Run(1.2f);
        EXPECT_FALSE(hangar.Wyladowal);
        // The tank refuses fuel during the approach, so none can be lost to that flight; it must
        // accept it again after the landing.
        EXPECT_FALSE(StatekPaliwo::instance->InputPulki->CzyMogePrzyjacZasob(Zasoby::Fuel));
        if (map) {
            // One case goes to the map and back during the approach, the other presses the
            // lander's own entry button, which has to be switched on first.
            MyShip_Manager::instance->BtnClickedMap();
            play.Run(2);
            UI_Space::instance->Btn_WlaczSwojaPlanete();
        } else {
            hangar.MojStatek->WlaczBtnEnter();
            hangar.MojStatek->BtnEnter->Get<Btn_Ship>()->OnClick(0);
        }
        ASSERT_TRUE(play.RunUntil([&] { return hangar.Wyladowal && Captain() && Captain()->Active(); }, 8));
        EXPECT_TRUE(StatekPaliwo::instance->InputPulki->CzyMogePrzyjacZasob(Zasoby::Fuel));
        play.Run(4);
        EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda), 4);
        play.Picture(map ? "lander-home-after-the-map" : "lander-home-after-a-click");
    }
}

// He may press its button, or a card that leads there, at any moment, and comes out all the same.
TEST(Hangar, LetsHimOutThoughTheMapWasOpenedAsHeSteppedOut) {
    enum class Way { Button, Card, CardWhenHeFell };
    for (const Way way : {Way::Button, Way::Card, Way::CardWhenHeFell}) {
        SCOPED_TRACE(static_cast<int>(way));
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        if (way == Way::CardWhenHeFell) {
            Captain()->Get<DeathEffectManager>()->TestDeath();
            ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5));
            play.FindA<GameOver_UI>()->BtnContinue();
        } else {
            GameMenager::instance->BtnKoniecGryPoSukcesie();
        }
        ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal; }, 15));
        // It has landed and he is still inside. This short gap is the moment in which the map is
        // asked for.
        ASSERT_FALSE(Captain()->Active());
        if (way == Way::Button) HudButtons::instance->Map();
        else MyShip_Manager::instance->BtnClickedMap();
        play.Run(2);
        // In this gap the button on the screen does nothing, while a card does open the map. In
        // that case it has to be closed again before he can come out.
        EXPECT_EQ(UI_Space::instance.Alive(), way != Way::Button);
        if (UI_Space::instance) UI_Space::instance->Btn_WlaczSwojaPlanete();
        // In one case he fell on the planet, so being active isn't enough: he must count as alive
        // too.
        EXPECT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active() && !MyFunction::Shared()->PlayerIsDead; }, 5));
        const float before = Captain()->Position().x;
        play.Hold(Key::D);
        play.Run(1);
        play.Release(Key::D);
        EXPECT_GT(Captain()->Position().x, before + 1) << "he is steered again";
    }
}

// A card led to the map while it flew in from a won area, and the map has opened the next one: no leap comes that lets him out.
TEST(Hangar, LetsHimOutThoughTheMapOpenedTheNextAreaMeanwhile) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToPirates(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 8));
    GameMenager::instance->PlaceWon();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5));
    play.FindA<GameOver_UI>()->BtnContinue();
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->object->Active(); }, 5));
    // The lander is still flying in when the map is opened, so the leap to the next area hasn't
    // taken place yet.
    play.Run(0.5f);
    MyShip_Manager::instance->BtnClickedMap();
    // The map itself has moved the game on to area 3, so no leap is left that could let him out of
    // the lander.
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance && DataCr::instance->InstDataKlas->Level == 3; }, 8));
    // Nothing is clicked here; the map has to close by itself.
    ASSERT_TRUE(play.RunUntil([] { return !UI_Space::instance; }, 15));   // it leads back
    EXPECT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 8));
}

// The map's button is there before the ship is, from his last visit. A ship built below the map would stay without him.
TEST(Hangar, LandsThoughTheMapWasPressedWhileTheShipLoaded) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    // The scene is loaded but the lander isn't home yet, so the button is pressed at the earliest
    // possible moment.
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    HudButtons::instance->Map();
    EXPECT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal && Captain() && Captain()->Active(); }, 15));
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// Another errand comes first. The crew may fetch the fuel to which an arrow led him: with the arrow the words go that speak of it.
TEST(Hangar, WordsAboutTheArrowToFuelComeAndGoWithIt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Finds the shelf that takes fuel, because that is where the arrow for an empty tank should
    // lead.
    auto shelf = std::ranges::find_if(MyFunction::Shared()->ObiektyMagazynShelfs, [](const auto& one) { return one->PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel; });
    ASSERT_NE(shelf, MyFunction::Shared()->ObiektyMagazynShelfs.end());
    Pulki& fuel = *(*shelf)->PulkaSkrypt;
    // One piece on the shelf gives the arrow something to lead to, and emptying the tank
    // afterwards gives him a reason to go.
    fuel.ZaladujTowarNaPulke(1);
    StatekPaliwo::instance->PobierzCalePaliwo();
    // The last text is still known after its window has closed, so it counts only while the window
    // is active.
    auto shown = [] { return MagaerKomunikatow::instance->UITweenerSkr->object->Active() ? LastTold() : std::string(); };
    bool attack = true;
    Hints::Lead("ShipEvents/ShipAttackDebris/How", {Object::Create("Wreck")}, [&] { return attack; });
    play.Run(4);
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList((*shelf)->object));
    attack = false;
    ASSERT_TRUE(play.RunUntil([&] { return shown().ends_with("where the arrow points"); }, 8)) << shown();
    while (fuel.CzyMamTowar()) fuel.UsunPierwszyObiekt();
    play.Run(1);
    // With the shelf empty there is nothing to fetch, so the arrow has to leave it.
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList((*shelf)->object));
    // Fails only if the words vanish within a tenth of a second and nothing takes their place;
    // another text may follow them.
    EXPECT_FALSE(play.RunUntil([&] { return !shown().ends_with("where the arrow points"); }, 0.1f) && shown().empty()) << "he reads on";
}

TEST(Hangar, WhoLostHisBoilerReadsThatHeNeedsOne) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    RestInTheHangar();
    StatekPaliwo::instance->PobierzCalePaliwo();
    // Runs over a copy of the list, since tearing down a room may change the ship's own list
    // during the loop.
    for (const Ref<Room>& room : std::vector(MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku)) {
        const Ref<RoomInfo> info = room->object->Get<RoomInfo>();
        // Not every room has this information, so it is tested before its name is read.
        if (info && info->NameRoom == "BoilRoom") info->RozwalPokojBezSprawdzaniaCzyMozna();
    }
    play.Run(3);
    // The tank is empty and the boiler is gone, so the answer has to speak of the boiler and not
    // send him for fuel.
    FuelGuide::Answer();   // he taps the lander
    play.Run(0.7f);
    EXPECT_EQ(LastTold(), Language::Text("Tut5"));
}
