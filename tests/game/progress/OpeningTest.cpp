/*
 * Checks the opening aboard the ship, from the sleepers' chambers to the flight to the map. Begin
 * starts a slot without the menus and returns as soon as the ship is in its opening state, so each
 * test sees the scene from its start. Most steps put the captain somewhere with StandAt, let the
 * game run until a condition holds, and read the ship's rooms, the enemy list or the last message.
 * The order matters: the gun, the pirates, rubbish, holes, a companion, two rooms, fuel, and then
 * the lander. The long test at the end goes through all of it and then loads the save again.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "engine/camera/CameraRig.h"
#include "engine/language/Language.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/Room.h"
#include "game/map/UI_Space.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/Smiec.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Bud_Window.h"
#include "tests/support/Hands.h"
#include "tests/support/Play.h"
#include "tests/support/Way.h"

using Kind = ShipRooms::RodzajCzesciStatku;

static const ShipRooms& Rooms() { return *MyShip_Manager::instance->SO_ShipRooms; }
// False, too, while there is no ship yet, so it can be polled during loading. Rooms() can't: it
// needs the ship to exist.
static bool InTheOpening() { return MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface; }

static bool Begin(Play& play) {
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    return play.RunUntil(InTheOpening, 5);
}

// Moves him once and doesn't hold him. Where he has to stay, the tests call it inside the
// condition of RunUntil, which sets him back at each check.
static void StandAt(const Ref<Object>& thing, Vector3 beside = {}) { Captain()->SetPosition(thing->Position() + beside); }

// The board opens the menu, where his room costs nothing; he puts it at the first place that is offered.
static bool BuildHere(Play& play, Kind room) {
    const Ref<Object>& board = MyShip_Manager::instance->BudowaObjButton;
    Captain()->Get<UfoControll>()->NotifyManualMovementInput();   // he was steered there
    bool open = play.RunUntil([&] {
        StandAt(board);
        return BudowanieUI::instance.Alive();
    }, 6);
    if (!open) return false;
    play.Run(1);
    play.Picture("opening-build");
    play.Press(Key::Enter);   // the card is selected
    // Enter serves twice, first for the card and then for the place. The second press has to wait
    // until there are places to choose from.
    if (!play.RunUntil([] { return !MyShip_Manager::instance->MyShipSpamer->Buttons().empty(); }, 5)) return false;
    play.Run(1);
    play.Picture("opening-place");
    play.Press(Key::Enter);
    // Success is read from the ship's own rooms, not from the window, so true means that the room
    // stands.
    return play.RunUntil([&] { return Rooms().CzyMamTakaCzesc(room); }, 5);
}

// The chambers are counted three times: 16 at the start, still 16 after 5.5 seconds, and 2 once
// the captain is active. The row must not break before he is seen to sleep in it.
TEST(Opening, ShowsTheSleepersAndLeavesTwoOfThem) {
    Play play;
    ASSERT_TRUE(Begin(play));
    const Ref<Object>& screen = GameMenager::instance->Canvas_OnlyKasa;
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji), 16);
    // Both have to be off: neither the captain nor the money display may show during the scene.
    EXPECT_FALSE(Captain()->Active() || screen->Active());
    EXPECT_FALSE(StatekPaliwo::instance->CzyZatankowany());
    const auto rooms = Rooms().GetAllRoomInfoKomor();
    const auto hairOf = [&](size_t room) { return rooms[room]->object->GetBelow<KomoraHibernacyjna>(true)->ZalogantData_W_Hiber->WybraneWlosy; };
    // Rooms 0 and 1 are the two that stay, so the count starts at 2. Nobody who drifts away may
    // have the hair of the sleeper in room 0, or he would seem to be lost as well.
    for (size_t drifts = 2; drifts < rooms.size(); ++drifts) EXPECT_NE(hairOf(drifts), hairOf(0)) << drifts;
    play.Run(5.5f);
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji), 16);
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 14));
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji), 2);
    play.Run(1);
    EXPECT_TRUE(screen->Active());
    EXPECT_TRUE(Captain()->Get<DeathEffectManager>()->Niesmiertelny);
    // The view has settled when it is between 32 and 40 units high.
    EXPECT_NEAR(MyFunction::Shared()->CameraRig()->ScreenSize().y, 36, 4);
}

// Whoever closes the game midway sees it from the beginning again, with the lander shut and nobody else aboard.
TEST(Opening, BeginsAnewAfterTheGameWasClosed) {
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        // The inner block ends the first game before the second one opens the same folder, so
        // nothing but the saved files passes between them.
        Play play("", options);
        ASSERT_TRUE(Begin(play));
        ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
        // Fuel is put in and saved although the opening isn't over. The new start has to throw it
        // away, or the lander would be ready before the pirates come.
        StatekPaliwo::instance->DodajEnergie(1);
        DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
        DataCr::instance->SaveZmienne(true);
        play.Run(1);
    }
    Play play("", options);
    ASSERT_TRUE(Begin(play));
    play.Run(2);
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji), 16);
    EXPECT_FALSE(StatekPaliwo::instance->CzyZatankowany() || Captain()->Active());
    EXPECT_TRUE(DataCr::instance->InstDataKlas->DictMyZaloganci->Empty());
}

// Goes by name and activity, not by place: a pirate outside the hull is counted as well. The
// result is a copy, so it stays valid while the enemy list changes.
static std::vector<Ref<Object>> PiratesAboard() {
    std::vector<Ref<Object>> pirates;
    for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
        if (one && one->Active() && one->name.starts_with("First ")) pirates.push_back(one);
    }
    return pirates;
}

TEST(Opening, PiratesAreAboardWhenHeIsToldSo) {
    Play play;
    ASSERT_TRUE(Begin(play));
    ASSERT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("Tut1"); }, 25));
    // The words and the pirates needn't come in the same frame, but half a second later all four
    // have to be inside the hull.
    play.Run(0.5f);
    const std::vector<Ref<Object>> pirates = PiratesAboard();
    EXPECT_EQ(pirates.size(), 4u);
    for (const Ref<Object>& one : pirates) EXPECT_TRUE(Rooms().IsAboard(one->Position().XY()));
}

// The pirates come to him wherever he waits, and nothing but these ends the fight. Nobody else gets into the hull, and whoever came
// leaves with them.
TEST(Opening, TheFightLastsAsLongAsThePirates) {
    Play play;
    ASSERT_TRUE(Begin(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
    const Ref<Object> weapon = play.Find("First weapon(Clone)");
    StandAt(weapon);
    // A gun that was picked up is either destroyed or only switched off, and both count as taken.
    ASSERT_TRUE(play.RunUntil([&] { return !weapon || !weapon->Active(); }, 2));
    const std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
    EXPECT_TRUE(play.RunUntil([] { return Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji) == 1; }, 8)) << "the chamber where he woke";
    // One round for each of the four pirates. Within forty seconds one of them has to come within
    // 8 units of him, and is then shot.
    for (int beaten = 0; beaten < 4; ++beaten) {
        Ref<Object> here;
        ASSERT_TRUE(play.RunUntil([&] {
            StandAt(Rooms().GetByRodzaj(Kind::Kokpit), {6, 1.3f});   // at the far end, behind all doors
            for (const Ref<Object>& one : PiratesAboard()) {
                if (Distance(one->Position(), Captain()->Position()) < 8) here = one;
            }
            for (const Ref<Object>& one : enemies) {
                // An empty entry counts as a pirate here, which keeps the next line from reading
                // it. Other enemies may be in the list, but a small circle around them must not
                // touch the walls or the hull.
                const bool boards = !one || one->name.starts_with("First ");
                if (!boards && one->Active()) EXPECT_FALSE(Physics::OverlapCircle(one->Position().XY(), 0.1f, Layers::Mask({"ShipWalls", "RoundHull"}))) << one->name;
            }
            return here.Alive();
        }, 40)) << beaten;
        // With one pirate left, twenty more seconds go by and there is still no rubbish: time
        // alone doesn't end the fight.
        if (beaten == 3) play.Run(20);
        EXPECT_FALSE(play.FindA<Smiec>());
        DamageInfo shot(Captain(), 100, 0, DamageType::Pocisk);
        here->Get<DeathEffectManager>()->TakeDamage(shot);
    }
    EXPECT_TRUE(play.RunUntil([&] { return play.FindA<Smiec>().Alive(); }, 6));
    // Not only the pirates but every other enemy has to be gone when the rubbish appears.
    EXPECT_TRUE(std::ranges::none_of(enemies, [](const Ref<Object>& one) { return one && one->Active(); }));
}

// The ship's gun isn't in use yet: whoever fights beside it sees a lock there, and goes on reading what he has to do.
TEST(Opening, ALockSaysThatTheGunIsNotInUseYet) {
    Play play;
    ASSERT_TRUE(Begin(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
    play.Run(2);
    // Here the test passes if the wait runs out: for five seconds he is set beside the seat, and
    // neither of the gun's two messages may come up.
    EXPECT_FALSE(play.RunUntil([&] {
        StandAt(play.Find("Dzialko/Seat"), {0, 1.2f});
        return LastTold() == Language::Text("GunWaits") || LastTold() == Language::Text("GunRests");
    }, 5));
    EXPECT_TRUE(play.Find("Dzialko/Seat/Lock")->Active());
    // Only the first eight bytes of the message are compared, so the rest of the shown text may
    // differ.
    EXPECT_TRUE(play.RunUntil([] { return LastTold().starts_with(Language::Text("Tut2").substr(0, 8)); }, 6)) << LastTold();
}

// They can neither hurt who does nothing nor throw him overboard.
TEST(Opening, ThePiratesComeToWhoStandsStill) {
    for (uint32_t seed : {1, 2, 3}) {
        Play play("", {.seed = seed});
        ASSERT_TRUE(Begin(play));
        ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
        play.Run(10);
        // Counts pirates within 9 units in 30 looks, half a second apart. With four aboard the
        // most is 120, so more than 60 means that over two of them are near him on average.
        int near = 0;
        for (int i = 0; i < 30; ++i) {
            play.Run(0.5f);
            EXPECT_TRUE(Rooms().RoomAt(Captain()->Position().XY()));
            for (const Ref<Object>& one : PiratesAboard()) near += Distance(one->Position(), Captain()->Position()) < 9;
        }
        EXPECT_GT(near, 60) << "seed " << seed;
        EXPECT_EQ(Captain()->Get<Life>()->LifeT, Captain()->Get<Life>()->Full());
        EXPECT_TRUE(GameMenager::instance->HowToMoveKontrols->Active()) << "he hasn't steered yet";
    }
}

// Where the row was torn off, nobody would find him. The fight goes on with the gun, which comes to him, and he drifts back.
TEST(Opening, WhoeverIsThrownOutGetsTheGunAndComesBack) {
    Play play;
    ASSERT_TRUE(Begin(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
    play.Run(4);
    // A short press of D, so that he has steered once before he is thrown out.
    play.Hold(Key::D);
    play.Run(0.2f);
    play.Release(Key::D);
    play.Run(1);
    // Set only once, 15 units to the left of the chamber, so that he can drift back by himself
    // afterwards.
    StandAt(Rooms().GetByRodzaj(Kind::KomoraHibernacji), {-15, 2});
    const Ref<Object> weapon = play.Find("First weapon(Clone)");
    // The gun lies aboard and he is outside: it can only be gone if it came to him.
    EXPECT_TRUE(play.RunUntil([&] { return !weapon || !weapon->Active(); }, 4));
    EXPECT_FALSE(Captain()->Get<PlayerWeapon>()->WybranaBrom->BronPodstawowa);
    EXPECT_TRUE(play.RunUntil([] { return Rooms().IsAboard(Captain()->Position().XY()) || !PiratesAboard().empty(); }, 5));
}

// On a phone he shoots by himself, if he sees them: they come to the torn side, and not to the deck below him.
TEST(Opening, ThePiratesComeToWhoFloatsBeforeTheHole) {
    for (uint32_t seed : {11, 15}) {
        Play play("", FlatPhone(seed));
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(Begin(play));
        ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
        play.Run(2);
        StandAt(play.Find("First weapon(Clone)"));
        play.Run(0.5f);
        EXPECT_TRUE(play.RunUntil([&] {
            // He is put back before the hole and stopped at each check, or he would drift in. The
            // test deals no damage itself, so the rubbish that ends the wait can only come from
            // his own shots.
            StandAt(Rooms().GetByRodzaj(Kind::KomoraHibernacji), {-0.8f, 1.5f});
            Captain()->Get<Body>()->SetVelocity({});
            return play.FindA<Smiec>().Alive();
        }, 40)) << "seed " << seed;
    }
}

// Goes through the whole opening in one game, with shortcuts only for distances and for the fight.
// Every stage waits for the result of the one before, so an ASSERT stops the test where the chain
// breaks instead of letting later stages fail for the same reason.
TEST(Opening, EndsOnTheWayToTheFirstPlanet) {
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    // Held by pointer so that this game can be ended in the middle of the test, before the next
    // one opens the folder. The reference play must not be used after that.
    auto first = std::make_unique<Play>("", options);
    Play& play = *first;
    ASSERT_TRUE(Begin(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Active(); }, 25));
    play.Run(2);
    play.Picture("opening-awake");
    const Ref<Object> weapon = play.Find("First weapon(Clone)");
    ASSERT_TRUE(weapon);
    play.Hold(Key::D);
    ASSERT_TRUE(play.RunUntil([&] { return !weapon || !weapon->Active(); }, 2));   // it lies on his way
    play.Release(Key::D);

    // The fight
    const std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
    ASSERT_TRUE(play.RunUntil([&] { return enemies.size() > 8; }, 10));
    play.Run(1);
    play.Picture("opening-fight");
    ASSERT_TRUE(play.RunUntil([&] {
        // Walks over a copy, as a hit may change the enemy list. It is repeated at each check
        // because new enemies can join until the fight is over.
        for (const Ref<Object>& enemy : std::vector(enemies)) {
            DamageInfo shot(Captain(), 100, 0, DamageType::Pocisk);
            if (enemy && enemy->Get<DeathEffectManager>()) enemy->Get<DeathEffectManager>()->TakeDamage(shot);
        }
        return play.FindA<Smiec>().Alive();
    }, 30));
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji), 1);

    // Rubbish, holes. Right before the torn side, too, an arrow leads in, and he comes in however high he is.
    StandAt(Rooms().GetByRodzaj(Kind::KomoraHibernacji), {-2.5f, 1.5f});
    play.Run(0.7f);
    play.Picture("opening-outside");
    bool led = false;
    // An arrow counts if it and its Look are visible and it points right, into the ship: an x
    // above 0.9 allows about 26 degrees up or down.
    for (const auto& [target, pointer] : PointerManager::instance->pointers) led |= pointer.PointerZesp->Active() && pointer.PointerZesp->FindChild("Look")->Active() && Direction(pointer.PointerZesp->LocalEulerAngles().z).x > 0.9f;
    EXPECT_TRUE(led);
    const Vector3 corner = Rooms().GetByRodzaj(Kind::KomoraHibernacji)->Get<Room>()->GetBounds().Min();
    // Three heights, each 1.2 units to the left of the chamber's lower corner. With D alone he has
    // to be in some room within 1.2 seconds.
    for (const float high : {1.5f, 3.5f, 5.5f}) {
        Captain()->SetPosition(corner + Vector3(-1.2f, high));
        play.Hold(Key::D);
        EXPECT_TRUE(play.RunUntil([&] { return Rooms().RoomAt(Captain()->Position().XY()).Alive(); }, 1.2f)) << high;
        play.Release(Key::D);
    }
    // Takes whatever piece is left until none is found. Each one has to vanish within twelve
    // seconds, otherwise the ASSERT leaves the loop.
    while (Ref<Smiec> junk = FindAny<Smiec>()) {
        StandAt(junk->object, {0.8f, 0.3f});
        play.Run(0.5f);
        play.Picture("opening-junk");
        ASSERT_TRUE(play.RunUntil([&] { return !junk || !junk->object->Active(); }, 12));
    }
    play.Run(1);
    play.Picture("opening-holes");
    while (Ref<ForFix> hole = FindAny<ForFix>()) {
        StandAt(hole->object, {0, -1.5f});
        play.Run(3);
        play.Picture("opening-weld");
        ASSERT_TRUE(play.RunUntil([&] { return !hole; }, 12));
    }

    // Somebody else
    play.Run(3);
    play.Picture("opening-other");
    ASSERT_TRUE(play.RunUntil([&] {
        StandAt(Rooms().GetByRodzaj(Kind::KomoraHibernacji), {3, 1.3f});
        return !DataCr::instance->InstDataKlas->DictMyZaloganci->Empty();
    }, 12));
    play.Run(3);

    EXPECT_FALSE(Captain()->Get<PlayerWeapon>()->WybranaBrom->BronPodstawowa) << "he keeps the gun until he builds";
    ASSERT_TRUE(BuildHere(play, Kind::BoilRoom));
    play.Run(2.5f);
    EXPECT_FALSE(BudowanieUI::instance) << "he still stands there, and looks at it";
    // He has to leave the board before it opens for him again, so he steps 2.6 to the left between
    // the two rooms.
    StandAt(MyShip_Manager::instance->BudowaObjButton, {-2.6f, 0});
    play.Run(0.5f);
    ASSERT_TRUE(BuildHere(play, Kind::PotatoGreenhouse));
    EXPECT_TRUE(Captain()->Get<PlayerWeapon>()->WybranaBrom->BronPodstawowa);
    HoldUpright();
    play.Run(4);
    play.Picture("opening-ripe");
    const Ref<Object> ripe = MyShip_Manager::instance->Asortyment_Statku->GreenHousePotetoList.at(0)->OutputShel()->object;
    EXPECT_EQ(LastTold(), Language::Text("Tut7"));
    // The right edge of the view is at 1. The point one unit to the right of the ripe potatoes
    // still has to lie before it.
    EXPECT_LT(Camera::Main()->WorldToViewport(ripe->Position() + Vector3(1, 0)).x, 1) << "an upright phone would show only the sprouts";
    Screen::SetSize(1280, 720);
    play.Run(6);
    EXPECT_FALSE(BudowanieUI::instance) << "he is told to go elsewhere";
    const Ref<Object>& board = MyShip_Manager::instance->BudowaObjButton;
    StandAt(board, {-2.6f, -2});
    play.Run(0.5f);
    StandAt(board, {0, -2});   // but he may want another room
    ASSERT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 3));
    play.Run(1);
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_FALSE(BudowanieUI::instance);
    EXPECT_TRUE(MagaerKomunikatow::instance->Shown());
    EXPECT_EQ(LastTold(), Language::Text("Tut8"));

    // Fuel
    const AsortymentStatkuSO& machines = *MyShip_Manager::instance->Asortyment_Statku;
    const Ref<IMaszyna> boiler = machines.BoilRoomListPolki.at(0);
    const ToCoNiose& hands = *Captain()->Get<ToCoNiose>();
    StandAt(machines.GreenHousePotetoList.at(0)->OutputShel()->object, {0, 0.5f});
    ASSERT_TRUE(play.RunUntil([&] { return hands.CzyMamZasob(Zasoby::Potato); }, 15));
    // Just after the first potato the message must not yet send him to the boiler. That may happen
    // only when he has all three.
    play.Run(0.15f);
    EXPECT_NE(LastTold(), Language::Text("Tut8/Boiler")) << "the boiler wants three";
    ASSERT_TRUE(play.RunUntil([&] { return hands.IleMamZasobu(Zasoby::Potato) == 3; }, 15));
    play.Picture("opening-potatoes");
    StandAt(Rooms().GetByRodzaj(Kind::Kuchnia), {2, 1.3f});   // on the way to the boiler
    play.Run(2);
    // Passing through the kitchen must not cost him any of the three, or the boiler would come up
    // short.
    EXPECT_EQ(hands.IleMamZasobu(Zasoby::Potato), 3);
    const auto clickOn = [&](Vector3 place) { play.Click(Camera::Main()->WorldToScreen(place).XY()); };
    // From here he isn't set down at the goal: the click alone has to bring him to the boiler and
    // unload the potatoes.
    clickOn(boiler->InpuShelf()->object->Parent()->Parent()->Position() + Vector3(0, 2));   // its picture, not its table
    ASSERT_TRUE(play.RunUntil([&] { return !boiler->InpuShelf()->MaMiejsce(); }, 15));
    play.Run(0.2f);
    EXPECT_EQ(LastTold(), Language::Text("FuelIsMade")) << "he would fetch more";
    // A filled lander ends this wait and the next one too, since the fuel may already have moved
    // on by the time it is looked for.
    ASSERT_TRUE(play.RunUntil([&] { return boiler->OutputShel()->CzyMamTowar() || StatekPaliwo::instance->CzyZatankowany(); }, 30));
    StandAt(boiler->OutputShel()->object, {0, 0.5f});
    ASSERT_TRUE(play.RunUntil([&] { return hands.CzyMamZasob(Zasoby::Fuel) || StatekPaliwo::instance->CzyZatankowany(); }, 15));
    play.Run(0.2f);
    EXPECT_EQ(LastTold(), Language::Text("Tut10")) << "at once, as the arrow does";
    play.Picture("opening-carries-fuel");
    clickOn(Hangar::instance->MojStatek->object->Position());
    ASSERT_TRUE(play.RunUntil([] { return StatekPaliwo::instance->CzyZatankowany(); }, 15));
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("Tut11"); }, 2));
    EXPECT_TRUE(play.RunUntil([] { return Hangar::instance->RingShows(); }, 0.3f)) << "with the words that speak of it";
    play.Picture("opening-fuel");

    StandAt(Hangar::instance->MojStatek->BtnEnter, {-3.8f, 0});
    bool pointedAtHim = false;
    ASSERT_TRUE(play.RunUntil([&] {
        // Collected over the whole wait, so a single look that finds an arrow on the lander while
        // he sits in it is enough to fail.
        pointedAtHim |= Statek::HoldsCaptain() && PointerManager::instance->IsSeen(Hangar::instance->MojStatek->object);
        // The building window ends the wait as well. The check for it below then fails at once,
        // instead of after the full eight seconds.
        return UI_Space::instance || BudowanieUI::instance;
    }, 8));
    EXPECT_FALSE(pointedAtHim) << "he sits in it";
    EXPECT_FALSE(BudowanieUI::instance) << "he has filled the shuttle, and waits where he did so";
    EXPECT_TRUE(DataCr::instance->LoadBool(Tu_LecPoZasobyDoNaprStatku::Done));
    EXPECT_TRUE(MissionsManager::instance->MissionsToComplete.empty());
    EXPECT_FALSE(InTheOpening());
    DataCr::instance->SaveZmienne(true);

    // The next day the ship is as he left it.
    first.reset();
    Play next("", options);
    // Begin can't be used here: it waits for the opening state, which must not come back.
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    ASSERT_TRUE(next.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    next.Run(2);
    next.Picture("opening-next-day");
    EXPECT_FALSE(InTheOpening());
    EXPECT_TRUE(Captain()->Active());
    EXPECT_EQ(Rooms().PodajLicznePoRodzaju(Kind::KomoraHibernacji), 1);
    EXPECT_TRUE(Rooms().CzyMamTakaCzesc(Kind::BoilRoom) && Rooms().CzyMamTakaCzesc(Kind::PotatoGreenhouse));
    EXPECT_EQ(DataCr::instance->InstDataKlas->DictMyZaloganci.size(), 1u);
}
