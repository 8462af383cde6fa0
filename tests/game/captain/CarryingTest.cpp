/*
 * Plays scenes in which the captain tows pieces on lines behind him or carries goods in his hands,
 * on a planet and aboard his ship. The tests put him in a place, let game time run, and then read
 * the tow list, the lander's hold, the ship's stores or his hands. ToCoCiagnieNaLinie keeps what
 * he tows and ToCoNiose what he holds, and each has beside its list a count, ZasobyWLocie, which a
 * test can set to make him full. Each test starts a Play of its own, so nothing is carried from
 * one to the next.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ParametryPlayera.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/texts/TextSize.h"
#include "game/items/loot/ZbieraczLootow.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/RoletaLockSkr.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ui/windows/Pause_UI.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Lays the pieces in a row from 1 to the right of the captain, 0.3 apart and half a unit up: six
// of them lie at 1 to 2.5. The row depends on where he is at that moment, so he has to be moved
// first.
static void ThrowOre(int count) {
    for (int i = 0; i < count; ++i) Pools::Get("P").Take(Templates::Find("Props/Ore"), Captain()->Position() + Vector3(1 + 0.3f * static_cast<float>(i), 0.5f));
}

// Four pieces swing behind him; near the lander they leap in, and come home with him.
TEST(TowLine, BringsPiecesToTheLanderAndHome) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 lander = MyFunction::Shared()->StatekPlayer->Position();
    // Bound by reference, so the counts below see what has been added to the hold since.
    const auto& hold = GameMenager::instance->MagazynStatkuOB->CoNaStatku;
    Captain()->SetPosition(lander + Vector3(15, 4, 0));   // far from the lander
    ThrowOre(6);
    play.Run(2);
    Ref<ToCoCiagnieNaLinie> line = Captain()->Get<ToCoCiagnieNaLinie>();
    EXPECT_EQ(line->ListaObiektowKtoreNiose.size(), 4u);   // he has no more lines
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("RopesFull"); }, 30));   // after what was told on landing
    play.Picture("told-ropes");
    // One line is free from here on and the reason for the hint is gone, yet half a second later
    // it still has to be told.
    Destroy(line->ListaObiektowKtoreNiose[0].transform);
    play.Run(0.5f);
    EXPECT_TRUE(Hints::Tells("RopesFull")) << "he has only begun to read it";
    ThrowOre(3);   // his companions take some
    play.Run(0.5f);
    MyFunction::Shared()->StatekPlayer->Get<Statek>()->HasDoneEnough = true;
    play.Run(1.5f);
    // Passes if the panel is hidden, and also if it shows another text. Only this one hint has to
    // be gone.
    EXPECT_FALSE(MagaerKomunikatow::instance->Shown() && LastTold() == Language::Text("RopesFull")) << "he needn't fetch the rest";
    play.Hold(Key::D);
    play.Run(0.7f);
    play.Picture("tow-lines");
    play.Release(Key::D);
    EXPECT_EQ(line->ListaObiektowKtoreNiose.size(), 4u) << "his own wait until he is near";
    // The pieces are put near the lander together with him, so the two seconds that follow test
    // the leap into the hold and not the way there.
    for (const auto& item : line->ListaObiektowKtoreNiose) item.transform->SetPosition(lander + Vector3(7, 1, 0));
    Captain()->SetPosition(lander + Vector3(6, 1, 0));
    play.Run(2);
    EXPECT_GE(std::count(hold.begin(), hold.end(), Zasoby::Ruda), 4);   // his companions tow, too
    EXPECT_TRUE(line->ListaObiektowKtoreNiose.empty());
    const std::string counted = (*GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict.Find(Zasoby::Ruda))->textS->Text->Text();
    // Compared with a fresh count and not with a fixed 4, since the companions may have added
    // pieces of their own.
    EXPECT_EQ(counted, std::to_string(std::count(hold.begin(), hold.end(), Zasoby::Ruda)));

    Captain()->SetPosition(lander + Vector3(15, 4, 0));
    ThrowOre(2);
    play.Run(2);
    // Called before the mission ends, while the two new pieces are still far from the lander. With
    // the four or more already in the hold they make up the six that are expected at home.
    ToCoCiagnieNaLinie::WszyscyOddaja();
    GameMenager::instance->BtnKoniecGryPoSukcesie();   // the flight is cut short
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(6);
    EXPECT_GE(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda), 6);
    // The text after << is evaluated only if the check fails, and then the log has a first entry.
    // So an empty log is never indexed.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// He is aboard before they could leap in one by one.
TEST(TowLine, WhoBoardsInAHurryLeavesNothingBehind) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    // He starts 18 away, so that all four pieces hang on his lines, and not in the hold, when he
    // is moved to 3 from the lander and enters it.
    Captain()->SetPosition(lander.object->Position() + Vector3(18, 4, 0));
    ThrowOre(4);
    const Ref<ToCoCiagnieNaLinie> line = Captain()->Get<ToCoCiagnieNaLinie>();
    ASSERT_TRUE(play.RunUntil([&] { return line->ListaObiektowKtoreNiose.size() == 4; }, 3));
    Captain()->SetPosition(lander.object->Position() + Vector3(3, 1, 0));
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 2));
    play.Run(3);
    // Exactly four: a piece that was counted twice, once for its leap and once for his boarding,
    // fails here just as a lost one does.
    EXPECT_EQ(std::ranges::count(GameMenager::instance->MagazynStatkuOB->CoNaStatku, Zasoby::Ruda), 4);
}

// Also if it is a sleeper, and he reads why.
TEST(TowLine, AFifthThingIsRefused) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->SetPosition(MyFunction::Shared()->StatekPlayer->Position() + Vector3(18, 4, 0));
    ThrowOre(4);
    // A reference to the live list, so the condition below sees it fill up.
    const std::vector<ToCoCiagnieNaLinie::ComopTegoCoNiose>& towed = Captain()->Get<ToCoCiagnieNaLinie>()->ListaObiektowKtoreNiose;
    ASSERT_TRUE(play.RunUntil([&] { return towed.size() == 4; }, 3));
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);   // they would take it
    // It appears right where he stands, so distance can't be what keeps it off his lines.
    Pools::Get("P").Take(Templates::Find("Props/Capsule"), Captain()->Position());
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("RopesFull"); }, 30));
    play.Picture("tow-sleeper");
    EXPECT_EQ(towed.size(), 4u);
    // The size alone would not show that the capsule had taken the place of a piece of ore, so its
    // type is looked for as well.
    EXPECT_EQ(std::ranges::count(towed, Zasoby::KomoraHiber, &ToCoCiagnieNaLinie::ComopTegoCoNiose::itemType), 0);
}

// An arrow leads back to what he lost, and nobody who runs into it kicks it away.
TEST(TowLine, WhatFallsOffLiesWhereTheArrowShows) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->SetPosition(MyFunction::Shared()->StatekPlayer->Position() + Vector3(18, 4, 0));
    ThrowOre(4);
    ToCoCiagnieNaLinie& line = *Captain()->Get<ToCoCiagnieNaLinie>();
    ASSERT_TRUE(play.RunUntil([&] { return !line.ListaObiektowKtoreNiose.empty(); }, 3));
    // Kept before the call that drops it, because afterwards the front of the list is another
    // piece. The first entry is the one expected to fall off.
    const Ref<Object> lost = line.ListaObiektowKtoreNiose.front().transform;
    line.UsunToCoCiagne();
    // Ten pieces counted as in flight use up his lines, so he can't take the lost one back until
    // the count is set to 0 again further down.
    line.ZasobyWLocie = 10;   // he has no rope left
    for (const Ref<ZbieraczLootow>& one : FindAll<ZbieraczLootow>()) {
        if (!one->JestemPlayeram) one->object->SetActive(false);   // nor have his companions
    }
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(lost));
    play.Run(2);
    play.Picture("tow-lost");
    const Vector2 there = lost->Position().XY();
    // From 3 to its left he runs to the right for a second, through the piece. It may move by less
    // than 0.5.
    Captain()->Get<Body>()->SetPosition(there + Vector2(-3, 0.3f));
    play.Hold(Key::D);
    play.Run(1);
    play.Release(Key::D);
    EXPECT_LT(Distance(lost->Position().XY(), there), 0.5f);
    line.ZasobyWLocie = 0;
    Captain()->Get<Body>()->SetPosition(there + Vector2(0, 1));
    // Being on the tow-line layer again shows that he has taken it up. From then on the arrow has
    // nothing to lead to.
    EXPECT_TRUE(play.RunUntil([&] { return lost->layer == OnLayer::TowLine; }, 4));
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(lost));
}

// The hatch closes behind him before they are through. Then they lie beside him, and not below it.
TEST(TowLine, BringsPiecesThroughAHatch) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Captain()->SetPosition({0.6f, -4.8f, 0});
    ThrowOre(4);
    play.Run(2);
    const Ref<ToCoCiagnieNaLinie> line = Captain()->Get<ToCoCiagnieNaLinie>();
    // Stops the test if he has too few, since the loops below would check nothing, and pass, on an
    // empty list.
    ASSERT_GT(line->ListaObiektowKtoreNiose.size(), 2u);
    Captain()->SetPosition({0.6f, 1.2f, 0});   // he is above, the hatch is shut, they still hang below
    for (const auto& item : line->ListaObiektowKtoreNiose) item.transform->SetPosition({0.6f, -1.5f, 0});
    // Looks after 2, 4 and 6 s, so that pieces which come up and later sink back are noticed too.
    // A failure prints the round, 0 to 2.
    for (int seconds = 0; seconds < 3; ++seconds) {
        play.Run(2);
        for (const auto& item : line->ListaObiektowKtoreNiose) EXPECT_GT(item.transform->Position().y, 0) << seconds;
    }
    // His next steps pull at the lines, and that must not drag a piece below the floor either.
    play.Hold(Key::D);
    play.Run(1);
    play.Release(Key::D);
    play.Run(1);
    for (const auto& item : line->ListaObiektowKtoreNiose) EXPECT_GT(item.transform->Position().y, 0);
}

// As by every other way home.
TEST(TowLine, ComesHomeWithWhoEndsTheMission) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->SetPosition(MyFunction::Shared()->StatekPlayer->Position() + Vector3(15, 4, 0));   // far from the lander
    ThrowOre(4);
    Copy(Templates::Find("Planets/Castaway"))->SetPosition(Captain()->Position() + Vector3(2, 0));
    // Waits for both kinds of cargo, the ore on his lines and an entry in ZasobyPrzewozone,
    // because each is looked for in the stores at the end.
    ASSERT_TRUE(play.RunUntil([] { return Captain()->Get<ToCoCiagnieNaLinie>()->ListaObiektowKtoreNiose.size() == 4 && !MyFunction::Shared()->ZasobyPrzewozone.empty(); }, 3));
    // The button's handler belongs to the pause window, so the window is loaded and given 0.7 s
    // before its instance is used.
    GameMenager::instance->PauseUILoader->LoadUI();
    play.Run(0.7f);
    Pause_UI::instance->BtnGoHome();
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal; }, 15));
    play.Run(6);
    EXPECT_GE(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda), 4);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::KomoraHiber), 1);
}

// Ore that finds no room can be dug elsewhere; she would be left behind for good.
TEST(TowLine, BringsASleeperIntoAFullLander) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagazynStatku& hold = *GameMenager::instance->MagazynStatkuOB;
    // As many pieces of ore as MaxWaga says go in before he meets her. She has to be counted in
    // the hold all the same.
    hold.Dodanie(Zasoby::Ruda, static_cast<int>(hold.MaxWaga));
    MeetTheSleeper();
    EXPECT_TRUE(play.RunUntil([&] { return hold.JakieZasobyMam().Get(Zasoby::KomoraHiber) == 1; }, 5));
}

// He fills his hands beside a storage and puts down what he holds where it is wanted.
TEST(Carrying, FuelGoesFromItsShelfIntoTheTank) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo& tank = *StatekPaliwo::instance;
    tank.PobierzCalePaliwo();
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    for (const Zasoby::ItemType type : {Zasoby::Fuel, Zasoby::Ruda}) stock.DodajZasobDoSkrzyni(type, 5);
    stock.OdpalZrzucanie();
    play.Run(2);
    Ref<Pulki> shelf;
    for (const auto& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
        // Takes the first shelf that is meant for fuel; once one is found, the test for null keeps
        // later ones from replacing it.
        if (!shelf && one->PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel) shelf = one->PulkaSkrypt;
    }
    ASSERT_EQ(shelf->IleMamTowaru(), 5);
    Ref<ToCoNiose> hands = Captain()->Get<ToCoNiose>();
    Captain()->SetPosition(shelf->object->Position() - Vector3(1.7f, 0));   // the arrow leads him there, and the ore is nearer
    ASSERT_TRUE(play.RunUntil([&] { return hands->items.size() == 3; }, 4));   // as much as he can carry
    play.Run(0.4f);
    EXPECT_EQ(hands->playerStateMenager->CurrentState(), hands->playerStateMenager->NiesieState.get());
    // Three of the five pieces are in his hands, so two are left in the stores.
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Fuel), 2);
    play.Picture("hands-full");
    tank.DodajEnergie(1);
    Captain()->SetPosition(Hangar::instance->MojStatek->object->Position() + Vector3(1.9f, -0.9f));   // between lander and bin
    ASSERT_TRUE(play.RunUntil([&] { return tank.CzyZatankowany(); }, 5));
    play.Run(0.6f);
    // Of the five pieces the tank takes two, so three remain between his hands and the stores. The
    // sum is used because some may already be on the way back.
    EXPECT_TRUE(play.RunUntil([&] { return hands->IleMamZasobu(Zasoby::Fuel) + stock.IleTegoMamWZasobach(Zasoby::Fuel) == 3; }, 1)) << "it takes no more than it lacks";
    EXPECT_TRUE(tank.StatekCzyMaPaliwoSkr->Gotowy);
    play.Picture("tank-full");
    Captain()->SetPosition(tank.InputPulki->object->Position());   // far from the bin
    EXPECT_TRUE(play.RunUntil([&] { return hands->items.empty() && stock.IleTegoMamWZasobach(Zasoby::Fuel) == 3; }, 4)) << "the rest goes back to the stores";

    hands->TakeZasoby(1, Zasoby::Potato);   // his body goes, the ship has what he held
    Destroy(Captain());
    play.Run(0.1f);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Potato), 1);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Asks what the shelf is meant for and not what lies on it, so an empty fuel shelf matches too.
static bool HoldsFuel(const OnEnablAddMagazineShelf& shelf) { return shelf.PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel; }

TEST(Carrying, WhatHeDropsBesideItsShelfStaysThereUntilHeWalksOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->Level = 2;   // before, nobody is to throw anything away
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::Fuel, 1);
    stock.OdpalZrzucanie();
    play.Run(2);
    const auto& shelves = MyFunction::Shared()->ObiektyMagazynShelfs;
    // Several shelves may be meant for fuel, but just one piece was stored, so the search also
    // asks for goods on it.
    const auto shelf = std::ranges::find_if(shelves, [](const auto& one) { return HoldsFuel(*one) && one->PulkaSkrypt->CzyMamTowar(); });
    ASSERT_NE(shelf, shelves.end());
    const Ref<ToCoNiose> hands = Captain()->Get<ToCoNiose>();
    const auto holds = [&] { return !hands->items.empty(); };
    Captain()->SetPosition((*shelf)->object->Position());
    ASSERT_TRUE(play.RunUntil(holds, 3));
    play.Run(0.5f);
    // Three clicks are enough for as much as he can carry. The next line makes sure that his hands
    // are really empty.
    for (int piece = 0; piece < 3; ++piece) DropButtonManager::instance->OnClick();
    ASSERT_FALSE(holds());
    // He stands there for 4 s, longer than the 3 s that were allowed for the first time he took
    // it, and must leave it alone.
    EXPECT_FALSE(play.RunUntil(holds, 4));
    // Half a second to the left takes him away from the shelf. Having left is what lets him take
    // the piece when he is put back.
    play.Hold(Key::A);
    play.Run(0.5f);
    play.Release(Key::A);
    play.Run(0.5f);
    Captain()->SetPosition((*shelf)->object->Position());
    EXPECT_TRUE(play.RunUntil(holds, 3));
}

// However high it hangs.
TEST(Carrying, HeTakesFromEachShelfOfTheStoresAsHeStandsBelowIt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> stores = play.Find("Magazyn");
    // The floor of the room serves for all its shelves: he is put 1.2 above it each time, and only
    // x follows the shelf.
    const float floor = stores->Get<Room>()->GetBounds().Min().y;
    // Opened before the loop, so that no locked shutter decides which shelves can be checked.
    for (const Ref<RoletaLockSkr>& shutter : stores->GetAllBelow<RoletaLockSkr>()) shutter->isUnlocked(true);
    ToCoNiose& hands = *Captain()->Get<ToCoNiose>();
    for (const Ref<OnEnablAddMagazineShelf>& shelf : stores->GetAllBelow<OnEnablAddMagazineShelf>()) {
        const Zasoby::ItemType goods = shelf->PulkaSkrypt->CoPrzyjmujeNaPulke;
        if (goods == Zasoby::Ruda) continue;   // nobody needs it in his hands
        shelf->PulkaSkrypt->AddPrzedmiotOdrazu(1);
        Captain()->Get<Body>()->SetPosition({shelf->object->Position().x, floor + 1.2f});
        EXPECT_TRUE(play.RunUntil([&] { return hands.CzyMamZasob(goods); }, 3)) << Zasoby::NameOf(goods);
        // Empties his hands, or goods from one shelf could fill them and keep him from taking
        // those of the next.
        hands.UsuwamWszsytkoCoMam();
    }
}

// They lie high above the place where he takes them.
TEST(Carrying, AClickOnTheBoilersCansSendsHimForThem) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo::instance->PobierzCalePaliwo();
    // With no crew aboard, nobody else can empty the shelf before he gets there.
    ZalogaManager::instance->UsunCalaZespZaloge();
    const Ref<Room> boiler = play.Find("BoilRoom")->Get<Room>();
    const auto& shelves = MyFunction::Shared()->ObiektyMagazynShelfs;
    // Fuel shelves hang outside the boiler room too, so the shelf must also belong to that room.
    // IsBelow speaks of the tree of objects, not of height.
    const auto cans = std::ranges::find_if(shelves, [&](const auto& one) { return HoldsFuel(*one) && one->object->IsBelow(*boiler->object); });
    ASSERT_NE(cans, shelves.end());
    (*cans)->PulkaSkrypt->AddPrzedmiotOdrazu(2);
    play.FindA<Hints>()->SetEnabled(false);   // no arrow leads there
    Captain()->SetPosition((*cans)->object->Position() + Vector3(7, 0.5f));
    play.Run(1);
    // Worked out only after the second above, since the place on the screen depends on where the
    // camera is when he is clicked away.
    play.Click(Camera::Main()->WorldToScreen((*cans)->object->GetBelow<SpriteRenderer>()->WorldBounds().center).XY());
    EXPECT_TRUE(play.RunUntil([] { return Captain()->Get<ToCoNiose>()->CzyMamZasob(Zasoby::Fuel); }, 4));
}

// A tap sent him across his ship. A finger that drags him leads him from then on.
TEST(Carrying, WhoIsSentForSomethingCanBeDraggedOff) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    play.Run(1);
    // The goal is 30 to the left, far enough that he is still on his way when the fingers come
    // down.
    Captain()->Get<TapToMoveController>()->GoTo(Captain()->Position().XY() - Vector2(30, 0));
    const float start = Captain()->Position().x;
    play.Run(0.5f);
    EXPECT_LT(Captain()->Position().x, start - 1);
    const Vector2 button = Device::PlaceOf(*play.Find("Canvas_OnlyKasa/Safe/Map"));
    // This drag goes 150 down but begins on a button, so it may not steer him: he has to cover
    // more than 1 to the left in the 0.3 s after it.
    play.Drag(button, button - Vector2(0, 150), 0.2f);   // a thumb there is no such finger
    const float x = Captain()->Position().x;
    play.Run(0.3f);
    EXPECT_LT(Captain()->Position().x, x - 1);
    // This one begins on free ground and goes to the right, against the way he was sent. He has to
    // turn round within its 0.4 s.
    play.Drag({600, 300}, {750, 300}, 0.4f);
    EXPECT_GT(Captain()->Position().x, x + 1);
}

// However high he hovers.
TEST(Carrying, GivesFuelAnywhereAtTheShuttleAndPotatoesAnywhereAtTheBoiler) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZalogaManager::instance->UsunCalaZespZaloge();
    const Ref<ToCoNiose> hands = Captain()->Get<ToCoNiose>();
    const Object& hangar = *Hangar::instance->object;
    const Ref<Pulki> boiler = StatekPaliwo::TraysOfBoilers().front();
    struct Case {
        Zasoby::ItemType type;
        Vector3 place;
    };
    // The places are given relative to their rooms and turned into world coordinates, so they hold
    // wherever the ship's layout puts the rooms.
    const Object& boilerRoom = *boiler->object->GetAbove<Room>()->object;
    for (const Case& c : {Case{Zasoby::Fuel, hangar.PointToWorld({2.1f, 1.2f, 0})}, {Zasoby::Fuel, hangar.PointToWorld({4.3f, 4.3f, 0})}, {Zasoby::Fuel, hangar.PointToWorld({11.5f, 3, 0})},
                          {Zasoby::Potato, boilerRoom.PointToWorld({4.5f, 4.3f, 0})}, {Zasoby::Potato, boilerRoom.PointToWorld({8, 1.2f, 0})}}) {
        SCOPED_TRACE(testing::Message() << Zasoby::NameOf(c.type) << " at " << c.place.x << ", " << c.place.y);
        // Done anew for each case, or fuel given in one case would still be in the tank in the
        // next.
        StatekPaliwo::instance->PobierzCalePaliwo();
        Captain()->SetPosition(c.place);
        hands->TakeZasoby(1, c.type);
        // The condition puts him back each time it is asked. He hangs at exactly this spot and
        // can't sink to a better one before his hands are empty.
        EXPECT_TRUE(play.RunUntil([&] {
            Captain()->SetPosition(c.place);
            return !hands->CzyMamZasob(c.type);
        }, 3));
        Captain()->SetPosition(boilerRoom.PointToWorld({1, 1.2f, 0}));   // not before a board
        play.Run(c.type == Zasoby::Potato ? 8 : 0.5f);   // the boiler works
        hands->UsuwamWszsytkoCoMam();
    }
}

// Otherwise potatoes for the boiler would end in the pot on the way.
TEST(Carrying, NothingIsPutDownWhereHeRunsPast) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZalogaManager::instance->UsunCalaZespZaloge();
    const auto& shelves = MyFunction::Shared()->ObiektyShelf;
    // Dystans has to be below 3 because he starts each run 4.5 from the shelf and is put 5 away
    // after it, outside that distance both times.
    const auto pot = std::ranges::find_if(shelves, [](const Ref<OnEnableAddIshelf>& one) { return one->Dystans < 3 && one->MyIShelf->CzyMogePrzyjacZasob(Zasoby::Potato); });
    ASSERT_NE(pot, shelves.end());
    const Vector3 table = (*pot)->object->Position();
    const Ref<ToCoNiose> hands = Captain()->Get<ToCoNiose>();
    hands->TakeZasoby(3, Zasoby::Potato);
    const size_t held = hands->items.size();
    // Five runs to the left, 0.75 s each, with his hands never emptied between them. A single
    // piece lost on any run shows in the count.
    for (int times = 0; times < 5; ++times) {
        Captain()->SetPosition(table + Vector3(4.5f, 0));
        play.Hold(Key::A);
        play.Run(0.75f);
        play.Release(Key::A);
        Captain()->SetPosition(table + Vector3(5, 0));
    }
    EXPECT_EQ(hands->items.size(), held);
    // The counterpart: at rest beside the same shelf he gives away all he has, so the runs didn't
    // keep their potatoes for want of a taker.
    Captain()->SetPosition(table);
    EXPECT_TRUE(play.RunUntil([&] { return hands->items.empty(); }, 4));
}

// While they learn, they stay and fight.
TEST(Carrying, AnAttackKeepsOnlyNewcomersOutOfAFullLander) {
    // The two areas lie on either side of a limit. During the attack the full lander stays closed
    // in area 4 and is ready in area 5.
    for (const int area : {4, 5}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->InstDataKlas->Level = area;
        StatekPaliwo& tank = *StatekPaliwo::instance;
        tank.PobierzCalePaliwo();
        MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
        // The attack has begun before the last piece goes in, so it is the attack that decides
        // whether the full tank makes the lander ready.
        for (int i = 0; i < tank.PojemnoscBaku; ++i) tank.InputPulki->UmiescNaPulce(Zasoby::Fuel);
        play.Run(0.1f);
        EXPECT_EQ(tank.StatekCzyMaPaliwoSkr->Gotowy, area > 4);
        MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
        // Once the attack is over the lander has to become ready in both areas without any more
        // fuel.
        play.Run(1.1f);
        EXPECT_TRUE(tank.StatekCzyMaPaliwoSkr->Gotowy);
    }
}

// With ore in his hands, as on his own planet.
TEST(Carrying, NobodyTakesTheHammerFromWhoCarries) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->SeedSwiata = 1880219954;   // no hard rock below him
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(3);
    Captain()->SetPosition(Captain()->Position() + Vector3(17, 2, 0));
    play.Run(1.5f);
    Captain()->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Water);
    const PlayerStateMenager& state = *Captain()->Get<PlayerStateMenager>();
    const auto digs = [&] { return state.CurrentState() == state.KopanieState.get(); };
    for (Key key : {Key::S, Key::LeftCtrl}) play.Hold(key);
    ASSERT_TRUE(play.RunUntil(digs, 1));
    // Waits for him to stop, which must not happen. A look at his state after 3 s would miss a
    // short break in between, this doesn't.
    EXPECT_FALSE(play.RunUntil([&] { return !digs(); }, 3));
    for (Key key : {Key::S, Key::LeftCtrl}) play.Release(key);
    // With the keys up he has to return to carrying, so the work hasn't cost him what he held.
    EXPECT_TRUE(play.RunUntil([&] { return state.CurrentState() == state.NiesieState.get(); }, 2));
}

// What he holds and what is on its way to him are added up and compared with a limit for the kind
// asked about. For wood 2 + 1 still leaves room and 2 + 2 doesn't; for SpaceOwoc2 it is 5 + 0 and
// 5 + 1.
TEST(Carrying, LimitsCountWhatIsStillFlying) {
    Play play;
    Ref<ParametryPlayera> limits = Assets::Find<ParametryPlayera>("Captain/Carrying");
    // The copy is inactive, so it takes part in no scene and only the test changes its list and
    // its count.
    ToCoNiose& hands = *CopyInactive(Templates::Find("Characters/Captain"))->Get<ToCoNiose>();
    // Forbids meat for this test, so that the last row is refused although he holds nothing and
    // nothing flies.
    limits->ZasobyKtoreNieMogeNosic = {Zasoby::Mieso};
    struct Case {
        Zasoby::ItemType type;
        int holds, flies;
        bool more;
    };
    const Case cases[] = {
        {Zasoby::Wood, 2, 1, true}, {Zasoby::Wood, 2, 2, false}, {Zasoby::SpaceOwoc2, 5, 0, true}, {Zasoby::SpaceOwoc2, 5, 1, false},
        {Zasoby::Fuel, 2, 0, true}, {Zasoby::Fuel, 3, 0, false}, {Zasoby::Uranium, 1, 0, false}, {Zasoby::Mieso, 0, 0, false},
    };
    for (const Case& one : cases) {
        // Each row fills his hands with wood, whatever kind it asks about: what counts against the
        // limit is the number of things and not their kind.
        hands.items.assign(static_cast<size_t>(one.holds), {Zasoby::Wood, nullptr});
        hands.ZasobyWLocie = one.flies;
        EXPECT_EQ(hands.CzyMogePrzyjacObiekt(one.type), one.more) << Zasoby::NameOf(one.type) << one.holds << one.flies;
    }
    // The entries were made up and have no object behind them, so they are taken out before the
    // test ends.
    hands.items.clear();
}
