/*
 * Plays the ship as a player would, to check when the captain's standing still counts as a wish. A
 * board opens for whoever stays in front of it, a pod is tapped or waits for a sleeper, and damage
 * nearby goes before both. Each test begins aboard, sets the stores and the state of the ship so
 * that nothing else claims the captain, and then moves him by key or puts him straight at a place.
 * InteractionController tells what he has chosen, LastTold() what the player has read last. Times
 * are upper limits for RunUntil(), but with Run() they are the time in which something must not
 * happen.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/WorldText.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/common/fights/Contracts.h"
#include "game/common/fights/DamageInfo.h"
#include "game/common/TimeManager.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/hints/Hints.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/ForFix.h"
#include "tests/support/Way.h"

// Whoever stays in front of a board has opened what it is for, once: after that he has to step aside first.
TEST(Boards, OpenWhatTheyAreFor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);   // they tell what he can pay for
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 500);
    StatekPaliwo::instance->PobierzCalePaliwo();   // or he would be off
    MyFunction::Shared()->Player->SetPosition(Hangar::instance->object->Position() + Vector3(4, 1.3f));
    play.Run(3);
    play.Picture("boards");
    MyShip_Manager& ship = *MyShip_Manager::instance;
    // Both windows go through the same course: open, close, wait below, leave by the map, come
    // back. The third board opens no window and is checked at the end.
    for (const auto& [board, window] : {std::pair("Kokpit/Crew board", "Team_UI"), std::pair("Kokpit/Build board", "Budowanie_UI_")}) {
        SCOPED_TRACE(board);
        ASSERT_TRUE(UseBoard(play, play.Find(board)));
        EXPECT_TRUE(play.IsOpen(window));
        play.Press(Key::Escape);
        EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen(window); }, 3));
        play.Run(0.5f);
        play.Hold(Key::A);   // one small step leaves him below it
        play.Run(0.1f);
        play.Release(Key::A);
        // Much longer than a board needs to open, so a window that comes back for someone who
        // hasn't left shows up here.
        play.Run(5);
        EXPECT_FALSE(play.IsOpen(window));
        ASSERT_TRUE(OpenMap(play));
        play.Run(1);
        // Back from the map to his own planet. The captain stands where he stood, and his return
        // must not pass for a new arrival at the board.
        UI_Space::instance->Btn_WlaczSwojaPlanete();
        ASSERT_TRUE(play.RunUntil([] { return !UI_Space::instance; }, 3));
        play.Run(3);
        EXPECT_FALSE(play.IsOpen(window)) << "he still stands there";
        EXPECT_TRUE(ship.ScenKontener->Active());
        EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
    }
    // This one hands the controls over: from now on the keys steer the ship and not the captain.
    ASSERT_TRUE(UseBoard(play, play.Find("Kokpit/Ship board")));
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujStatkiem);
}

TEST(Boards, StayShutForWhoWalksBelowThemOrStopsBesideThem) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Vector2 below = Below(MyShip_Manager::instance->BudowaObjButton);
    Captain()->Get<Body>()->SetPosition(below);
    // He turns back and forth below the board without a rest, which may last as long as it likes
    // and still doesn't open it.
    for (Key way : {Key::D, Key::A, Key::D, Key::A, Key::D}) {
        play.Hold(way);
        play.Run(0.3f);
        play.Release(way);
    }
    Captain()->Get<Body>()->SetPosition(below);
    play.Run(0.7f);   // a pause on his way
    // Not far enough to be away, but no longer in front of it. The 0.7 s from before must not be
    // carried on here.
    Captain()->Get<Body>()->SetPosition(below - Vector2(1.4f, 0));
    play.Run(3);
    EXPECT_FALSE(play.IsOpen("Budowanie_UI_"));
}

TEST(Boards, OpenWithinASecondAsSoonAsTheyCan) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 30);   // else it takes its time
    const auto shown = [&] { return play.IsOpen("Budowanie_UI_"); };
    Captain()->Get<Body>()->SetPosition(Below(ship.BudowaObjButton));
    // He stands in the right place at the wrong time. During an attack the board says why it stays
    // shut instead of leaving the player to wonder.
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("BoardWaits"); }, 2));
    EXPECT_FALSE(shown());
    // Unloading holds the board back as well, and for all of three seconds, although the attack is
    // over.
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::RozladowywanieZdobytychZasobow);
    play.Run(3);
    EXPECT_FALSE(shown());
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::None);
    // He hasn't moved since the beginning: the board makes up for it by itself as soon as the ship
    // is free.
    EXPECT_TRUE(play.RunUntil(shown, 1.5f));
}

// In front of the board, from whichever side he comes. Nowhere in the hangar, nor where he stands when the game begins.
TEST(Boards, AnswerAtOnceWhoeverStopsInFrontOfThem) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const InteractionController& eye = *InteractionController::instance;
    // He stands where the game has put him, and that alone must offer nothing.
    play.Run(2);
    EXPECT_FALSE(eye.OnlyCircklePrel);
    play.Hold(Key::D);
    play.Run(0.25f);
    play.Release(Key::D);
    play.Run(1);
    EXPECT_FALSE(eye.OnlyCircklePrel) << "he has only tried how to walk";
    StatekPaliwo::instance->PobierzCalePaliwo();
    StatekPaliwo::instance->InputPulki->Zablokowany = true;   // or the crew would fill it
    constexpr float Across = 0.5f, Step = 0.25f;   // world units
    const float seat = play.Find("Kokpit/Build board")->Position().x + 0.6f;   // who stands up from it glides on
    for (const char* name : {"Kokpit/Build board", "Kokpit/Ship board", "Kokpit/Crew board"}) {
        const Ref<Object> board = play.Find(name);
        // It may be switched off at this point of the game, and then nobody could choose it.
        board->SetActive(true);
        const float floor = board->Parent()->Position().y + 1.2f;
        // Both numbers are exact in binary, so the loop does reach 0.5: five places, each from two
        // sides, make ten arrivals per board.
        for (float aside = -Across; aside <= Across; aside += Step) {
            const float place = board->Position().x + aside;
            for (float from : {-1.0f, 1.0f}) {
                SCOPED_TRACE(std::string(name) + " " + std::to_string(aside) + (from < 0 ? " from the left" : " from the right"));
                // Without this detour the board could still be chosen from the arrival before, and
                // the check would pass without him doing anything.
                Captain()->Get<Body>()->SetPosition({Hangar::instance->object->Position().x + 7.5f, Hangar::instance->object->Position().y + 2.7f});   // away from all
                play.Run(0.7f);
                Captain()->Get<Body>()->SetPosition({std::min(place + from, seat), floor});
                const Key way = from < 0 ? Key::D : Key::A;
                play.Hold(way);
                // Multiplied by the side he comes from, the distance left is positive both ways.
                // From the left to place 5 he starts at 4 with 1 to go, and the key is released
                // past 4.7, as he glides a little further.
                play.RunUntil([&] { return (Captain()->Position().x - place) * from < 0.3f; }, 1);
                play.Release(way);
                // The board answers to someone who stands, so the time counts from the end of his
                // glide and not from the release of the key.
                ASSERT_TRUE(play.RunUntil([] { return !UsedByStaying::CaptainRuns(); }, 1));
                play.Run(0.1f);
                EXPECT_TRUE(eye.OnlyCircklePrel && eye.WybranyObiekt == board) << "he stands at " << Captain()->Position().x - board->Position().x;
            }
        }
    }
    const Ref<Object> build = play.Find("Kokpit/Build board");
    Captain()->Get<Body>()->SetPosition({build->Position().x - 2.5f, build->Parent()->Position().y + 1.2f});
    play.Hold(Key::D);
    play.Run(2);
    play.Release(Key::D);
    // Here no key is released in time: he is held by the desk while still running, and has to be
    // answered all the same once he stops.
    EXPECT_TRUE(play.RunUntil([&] { return eye.OnlyCircklePrel && eye.WybranyObiekt == build; }, 1)) << "he runs on until the desk stops him, at " << Captain()->Position().x - build->Position().x;
    // Eighteen places along the floor of the hangar, up to 13.5 units from its origin. He waits
    // longer at each than a board takes to answer.
    for (float place = 0.75f; place <= 14; place += 0.75f) {
        Captain()->Get<Body>()->SetPosition(Hangar::instance->object->Position().XY() + Vector2(place, 1.2f));
        play.Run(1.2f);
        EXPECT_FALSE(eye.OnlyCircklePrel) << place;
    }
}

TEST(Boards, OpenAtAPressOfTheButtonAlsoOnceMore) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Vector2 below = Below(MyShip_Manager::instance->BudowaObjButton);
    Captain()->Get<Body>()->SetPosition(below);
    // The second round starts where the first has ended, without a step aside. Waiting no longer
    // opens the board then, but the key still must.
    for (int times : {1, 2}) {
        SCOPED_TRACE(times);
        // Too short for the board to open by itself, so what opens within the next 0.3 s was
        // opened by the key.
        play.Run(0.4f);
        play.Press(Key::E);
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Budowanie_UI_"); }, 0.3f));
        play.Run(0.5f);
        play.Press(Key::Escape);
        ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("Budowanie_UI_"); }, 3));
        play.Run(1.5f);
        EXPECT_FALSE(play.IsOpen("Budowanie_UI_")) << "he has seen it";
    }
}

TEST(Boards, OpenForFullHandsToo) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Something in his hands must not make the board take him for busy.
    Captain()->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Potato);
    Captain()->Get<Body>()->SetPosition(Below(MyShip_Manager::instance->BudowaObjButton));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Budowanie_UI_"); }, 1.5f));
}

TEST(Boards, OpenAfterSomethingBelowThemWasRepaired) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(play.Find("Kokpit")->Get<RoomHazards>()->SpawnRandomCable());
    // Looked up anew at each call, because the cable is gone after the repair and a kept reference
    // would say nothing about another one.
    const auto torn = [] { return FindAny<ShipHazardView>(); };
    ASSERT_TRUE(play.RunUntil([&] { return torn().Alive(); }, 1));
    const Ref<Object> board = play.Find("Kokpit/Crew board");
    // The cable tears at a random place, so the board is moved above it and not the other way
    // round.
    board->SetPosition({torn()->object->Position().x, board->Position().y, 0});
    Captain()->Get<Body>()->SetPosition({board->Position().x, Captain()->Position().y});
    ASSERT_TRUE(play.RunUntil([&] { return !torn(); }, 15));
    // The seconds spent on the repair don't count as waiting for the board. It has to start from
    // zero, and opens a while later.
    EXPECT_FALSE(play.IsOpen("Team_UI"));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Team_UI"); }, 5));
}

// A hole in the floor of that room, below the place.
static void BreakFloor(Play& play, const std::string& room, float x) {
    for (const Ref<BoxLife>& block : play.Find(room + "/Floor")->GetAllBelow<BoxLife>()) {
        // Takes the first block whose middle is within 0.8 of the place and leaves the loop after
        // it, so that there is a single hole to mend.
        if (std::fabs(block->Middle().x - x) > 0.8f) continue;
        DamageInfo hit;
        hit.Damage = 100;
        block->object->Get<ITakeDamage>()->TakeDamage(hit);
        break;
    }
    // ASSERT_TRUE returns from the function it stands in, which therefore has to be void. After a
    // failure here the calling test goes on.
    ASSERT_TRUE(play.RunUntil([] { return FindAny<ForFix>().Alive(); }, 1));
}

TEST(Boards, OpenAWhileAfterAHoleBelowThemWasMended) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Mending uses it up; without it he would stand before the hole and nothing would happen.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 5);
    const Ref<Object> board = play.Find("Kokpit/Crew board");
    BreakFloor(play, "Kokpit", board->Position().x);
    Captain()->Get<Body>()->SetPosition({board->Position().x, Captain()->Position().y});
    ASSERT_TRUE(play.RunUntil([] { return !FindAny<ForFix>(); }, 15));
    Captain()->Get<Body>()->SetPosition({board->Position().x + 0.5f, Captain()->Position().y});   // one step doesn't mean that he wants it
    // After a repair the board waits longer than usual: not within 2 s, but before 7 s have
    // passed.
    play.Run(2);
    EXPECT_FALSE(play.IsOpen("Team_UI"));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Team_UI"); }, 5));
}

TEST(Pods, ATapWakesWhoIsReady) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> pod = Copy(Templates::Find("Machines/Pod"), play.Find("Jadalnia")->Position() + Vector3(4.5f, 0));
    play.Frame();
    // A point 1.4 above the pod's origin, turned into screen coordinates at each call, as the
    // camera may have moved since the last tap.
    const auto tap = [&] { play.Tap(Camera::Main()->WorldToScreen(pod->Position() + Vector3(0, 1.4f)).XY()); };
    pod->Get<KomoraHibernacyjna>()->PutToSleep("");
    // Nobody is ready yet, so the tap must leave the pod as it is.
    tap();
    play.Run(0.3f);
    EXPECT_EQ(pod->Get<KomoraHibernacyjna>()->WJakimStanie(), KomoraHibernacyjna::Stan::Przetwarzam);
    // Put right in front of the pod, he has to walk off to a distance of more than 2 by himself.
    Captain()->Get<Body>()->SetPosition(pod->Position().XY() + Vector2(0, 1.3f));
    play.Run(2.5f);
    EXPECT_GT(std::abs(Captain()->Position().x - pod->Position().x), 2) << "he doesn't hide who sleeps";
    pod->Get<KomoraHibernacyjna>()->SetGotowaDoODbioru();
    // The same tap is tried during an attack and again after it. Since nothing else changes in
    // between, the state of the ship alone decides.
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    tap();
    play.Run(0.3f);
    EXPECT_EQ(pod->Get<KomoraHibernacyjna>()->WJakimStanie(), KomoraHibernacyjna::Stan::GotwyDoODbioru) << "he taps on whom he shoots";
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    tap();
    play.Run(0.3f);
    EXPECT_EQ(pod->Get<KomoraHibernacyjna>()->WJakimStanie(), KomoraHibernacyjna::Stan::AnimWychodzi);
    Captain()->Get<Body>()->SetPosition(pod->Position().XY() + Vector2(0, 1.3f));
    play.Run(1);
    EXPECT_GT(std::abs(Captain()->Position().x - pod->Position().x), 2) << "he doesn't hide who wakes";
}

TEST(Pods, WhoFindsNoFreeOneIsSeenToWaitAndToldOf) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> pod = Copy(Templates::Find("Machines/Pod"), play.Find("Jadalnia")->Position() + Vector3(4.5f, 0));
    play.Frame();
    pod->Get<KomoraHibernacyjna>()->PutToSleep("");
    // A sleeper in the pod is no reason to show this; it takes another one who waits for a place.
    EXPECT_FALSE(pod->FindChild("Next")->Active());
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::KomoraHiber, 1);
    MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
    // The message has to take its turn among others at the beginning of the game, hence the long
    // limit.
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("SleeperNeedsChamber"); }, 40));
    EXPECT_TRUE(pod->FindChild("Next")->Active());
    play.Picture("pod-next");
    // The emptied pod must fill itself from those who wait. With nobody left waiting, the sign
    // goes out again.
    pod->Get<KomoraHibernacyjna>()->WyjimijToCoPrzetwarzal();
    EXPECT_TRUE(play.RunUntil([&] { return pod->Get<KomoraHibernacyjna>()->WJakimStanie() == KomoraHibernacyjna::Stan::Przetwarzam; }, 10)) << "he is the next one";
    EXPECT_FALSE(pod->FindChild("Next")->Active());
}

// One who has paid for a chamber would pay for a second one.
TEST(Pods, NobodyWithAnEmptyChamberIsToldToBuildOne) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    EdytorMyShip& layout = *MyShip_Manager::instance->EdytorMyShipSkr;
    layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
    // The editor offers a plus button at each place where the room fits; the first one will do.
    MyShip_Manager::instance->MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(0.5f);
    // Two sleepers for one room: one of them has no place, but there is an empty chamber, and that
    // is what counts.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::KomoraHiber, 2);
    KomoraHibernacyjna::TellWhoWaits();
    // Turned round: the five seconds have to run out without the message.
    EXPECT_FALSE(play.RunUntil([] { return LastTold() == Language::Text("SleeperNeedsChamber"); }, 5));
}

TEST(Pods, NobodyIsToldToBuildMoreThanTheShipHolds) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    EdytorMyShip& layout = *MyShip_Manager::instance->EdytorMyShipSkr;
    for (int built = 0; built < 4; ++built) {
        // Chosen again for each room, since the places on offer change with the ship.
        layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
        ASSERT_FALSE(MyShip_Manager::instance->MyShipSpamer->Buttons().empty());
        MyShip_Manager::instance->MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.5f);
    }
    for (const Ref<KomoraHibernacyjna>& pod : FindAll<KomoraHibernacyjna>()) {
        pod->PutToSleep("");
        // Every pod gets the same end, so it doesn't matter which of them is free first. 2930 s
        // are 48.8 minutes, told as 49, and 3 is the number of those who wait.
        pod->KoniecPrzetwarzania = TimeManager::GetAktualnyCzas() + TimeSpan::FromSeconds(2930);
    }
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::KomoraHiber, 3);
    KomoraHibernacyjna::TellWhoWaits();
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Format(Language::Text("SleeperWaits/AllBuilt"), {49, 3}); }, 40)) << LastTold();
    // From this level on the text speaks of hurrying the sleeper, and it no longer has a place for
    // the number of those who wait.
    DataCr::instance->InstDataKlas->Level = KomoraHibernacyjna::SpeedUpFromLevel;
    KomoraHibernacyjna::TellWhoWaits();
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Format(Language::Text("SleeperWaits/SpeedUp"), {49}); }, 40)) << LastTold();
}

// Whoever sleeps in it can be hurried on from the eighth zone on: its button must not keep him from the hole.
TEST(Pods, WaitUntilTheHoleBelowThemIsMended) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->Level = KomoraHibernacyjna::SpeedUpFromLevel;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 5);
    const Ref<Object> pod = Copy(Templates::Find("Machines/Pod"), play.Find("Jadalnia")->Position() + Vector3(4.5f, 0));
    play.Frame();
    pod->Get<KomoraHibernacyjna>()->PutToSleep("");
    // The hole lies right below the pod, so both want the captain at the same spot.
    BreakFloor(play, "Jadalnia", pod->Position().x);
    Captain()->Get<Body>()->SetPosition({pod->Position().x, pod->Position().y + 1.3f});
    EXPECT_TRUE(play.RunUntil([] { return !FindAny<ForFix>(); }, 15));
    // First the hole, then the pod: once the floor is whole, he turns to it without having moved
    // away.
    EXPECT_TRUE(play.RunUntil([&] { return InteractionController::instance->WybranyObiekt == pod; }, 2));
}

// CURE would keep the captain from them.
TEST(Corpses, WaitUntilTheHoleOrTheFireBesideThemIsGone) {
    // The same course with a hole and with a fire. Each round has a game of its own, so that
    // nothing burnt or broken is left for the next.
    for (const bool burns : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        // One for the floor and one for the fallen. Without them he would have nothing to work
        // with.
        for (const Zasoby::ItemType type : {Zasoby::Ruda, Zasoby::LifeShot}) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(type, 5);
        const Ref<Object> room = play.Find("Jadalnia"), fallen = ZalogaManager::instance->Zespamowani.front()->object;
        const Vector2 place = room->Position().XY() + Vector2(4.5f, 1.3f);
        fallen->SetPosition(Vector3(place));
        fallen->Get<DeathEffectManager>()->TestDeath();
        play.Run(1);
        const InteractionController& hands = *InteractionController::instance;
        const auto cures = [&] { return hands.WybranyObiekt && hands.WybranyObiekt->Get<ZwlokiAnim>(); };
        Captain()->Get<Body>()->SetPosition(place);
        // He must have turned to the corpse first; otherwise the check below would not show that
        // he lets go of it.
        ASSERT_TRUE(play.RunUntil(cures, 3));
        if (burns) ASSERT_TRUE(room->Get<RoomHazards>()->Ignite(1));
        else BreakFloor(play, "Jadalnia", place.x + 1.5f);
        // Either kind of damage will do. The corpse has neither component, so this can't be true
        // while he is still busy with it.
        const auto works = [&] { return hands.WybranyObiekt && (hands.WybranyObiekt->Get<ForFix>() || hands.WybranyObiekt->Get<ShipHazardView>()); };
        EXPECT_TRUE(play.RunUntil(works, 1)) << burns;
    }
}

// Whoever was rescued finds a full pod: what there is to do depends on who lies in it.
TEST(Pods, TheCaptainIsSentToWakeWhoIsReadyBeforeTheNextSleeper) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());   // else he is sent for fuel meanwhile
    EdytorMyShip& layout = *FindAll<EdytorMyShip>().front();
    layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
    ASSERT_FALSE(layout.MyShipSpamer->Buttons().empty());
    layout.MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(1);
    KomoraHibernacyjna& pod = *FindAll<KomoraHibernacyjna>().front();
    pod.PutToSleep("");
    // Short enough that the minute taken off below changes the number the player reads.
    pod.KoniecPrzetwarzania = TimeManager::GetAktualnyCzas() + TimeSpan::FromSeconds(170);
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::KomoraHiber, 1);
    MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
    // Holds the place for 8 s, so that the message about the sleeper has to wait while the time
    // runs on.
    MagaerKomunikatow::instance->Warn("Something else", 8);
    play.Run(5);
    pod.KoniecPrzetwarzania = pod.KoniecPrzetwarzania - TimeSpan::FromSeconds(60);   // he reads it a minute later
    // The minutes are worked out when the message is shown: 170 - 5 - 60 = 105 s are told as 2.
    // Taken when the sleeper came, they would have been 3.
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Format(Language::Text("SleeperWaits"), {2, 1}); }, 40)) << LastTold();
    EXPECT_FALSE(Hints::LeadsHim("ShuttleReady"));
    pod.KoniecPrzetwarzania = TimeManager::GetAktualnyCzas();
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("SleeperReady"); }, 15)) << LastTold();
    EXPECT_TRUE(Hints::LeadsHim());
    // The label goes out during an attack although the sleeper is still ready, and is back after
    // it without anyone touching the pod.
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    play.Run(0.1f);
    EXPECT_FALSE(pod.TextCzas->object->Active()) << "nobody can wake him now";
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    play.Run(1.5f);
    EXPECT_TRUE(pod.TextCzas->object->Active());
    play.Picture("pod-wake-first");
    pod.WyjimijToCoPrzetwarzal();
    // With the pod emptied there is nothing to wake, so the pointer has to go at once and not when
    // its message ends.
    play.Run(0.2f);
    EXPECT_FALSE(Hints::LeadsHim());
    // Text and pointer have to come together, in the same frame.
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("SleeperReady") && Hints::LeadsHim(); }, 20)) << "the next one";
}
