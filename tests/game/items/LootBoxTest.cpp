/*
 * Checks when the free loot box and the one for an ad are offered aboard, how the captain opens
 * them, and what they hold and pay out. The fixture starts the game on an upright phone; a test
 * then sets the level or the saved opening times and lets Offered ask the manager to decide anew.
 * From there a box is opened by click, by tap or by standing at it, which brings up the
 * UI_DanieNagrody window. One key press opens the box there, and the next takes the rewards and
 * closes the window.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/common/TimeManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/PointerManager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/Rows.h"
#include "game/interface/texts/TextSize.h"
#include "game/items/loot/LootBox_Launcher.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

using Kind = UI_DanieNagrody::JakaNagroda;

// Reads the ship's stock afresh at each call, so tests note a number before an action and compare
// afterwards.
static int Stock(Zasoby::ItemType type) { return ZasobyNaStatku::instance->IleTegoMamWZasobach(type); }

struct LootBox : testing::Test {
    Play play{"", UprightPhone()};

    // If the game can't be started, the ASSERT here makes gtest skip the body of the test, so the
    // tests may rely on being aboard.
    void SetUp() override {
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        play.Run(3);
    }
    // Has the manager decide first, so a change of level or saved time counts at once. Gives null
    // for a box that isn't active, which lets tests use the result as a yes or no. Whatever isn't
    // "free" means the box for an ad. The std::string makes this a comparison of text, not of
    // pointers.
    Ref<Object> Offered(const char* box) {
        play.FindA<LootBoxManager>()->CzyDawacLootBox();
        Ref<Object> found = box == std::string("free") ? play.FindA<LootBoxManager>()->LootFree : play.FindA<LootBoxManager>()->LootForAds;
        return found->Active() ? found : nullptr;
    }
};

// In the second area the first box waits; it opens at a touch, and whoever leaves early gets all of it.
TEST_F(LootBox, TheFirstOneWaitsInTheSecondArea) {
    EXPECT_FALSE(Offered("free"));
    DataCr::instance->InstDataKlas->Level = 2;
    Ref<Object> box = Offered("free");
    ASSERT_TRUE(box);
    EXPECT_FALSE(Offered("ads"));
    MyFunction::Shared()->Player->SetPosition(box->Position() + Vector3(6, 1));   // past the board for the ship
    play.Run(1.5f);
    EXPECT_TRUE(PointerManager::instance->IsSeen(box));
    play.Picture("loot-box-aboard");
    const MyResources& purse = *MojeZasoby::instance->myResources;
    // Noted before the box is opened, because its contents are booked as soon as the window
    // appears, not when he takes them.
    const int coins = Stock(Zasoby::Coins), gems = Stock(Zasoby::Gems), his = purse.GetItemsAmmount(Zasoby::Coins);
    box->Get<LootBox_Launcher>()->OnClick(0);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_DanieNagrody"); }, 3));
    EXPECT_FALSE(box->Active());
    play.Run(1);
    const auto counter = [] {
        // Without coins there may be no entry in the counter and Find gives null; "0" then matches
        // the text made from a stock of zero.
        const Ref<IleTextAndIcon>* coins = GameMenager::instance->TextResources_Manager_MyShip->ZespamowaneDict.Find(Zasoby::Coins);
        return coins ? (*coins)->textS->Text->Text() : "0";
    };
    EXPECT_EQ(counter(), std::to_string(coins)) << "he hasn't seen yet what is in it";
    EXPECT_EQ(Stock(Zasoby::Gems), gems + 35) << "a phone that ends the game now loses nothing: the box never comes again";
    play.Press(Key::Escape);   // opens it
    play.Run(0.3f);
    play.Press(Key::Escape);   // takes all, though not all is seen yet
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("UI_DanieNagrody"));
    EXPECT_EQ(Stock(Zasoby::Coins), coins + 100);
    EXPECT_EQ(counter(), std::to_string(coins + 100));
    // Stock and purse are separate stores, and the 100 coins may raise just the first.
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), his) << "they are the ship's alone";
    // Still 35 more, not 70: taking the rewards must not book them a second time.
    EXPECT_EQ(Stock(Zasoby::Gems), gems + 35);
    EXPECT_EQ(DataCr::instance->LoadInt("FreeLootBox"), 1);
}

TEST_F(LootBox, ATapSendsHimThereAndOpensIt) {
    DataCr::instance->InstDataKlas->Level = 2;
    const Ref<Object> box = Offered("free");
    ASSERT_TRUE(box);
    // Works out the screen point at each tap, since the camera may have moved between the two. It
    // aims half a unit above the box's position.
    const auto tap = [&] { play.Tap(Camera::Main()->WorldToScreen(box->Position() + Vector3(0, 0.5f)).XY()); };
    Captain()->Get<Body>()->SetPosition(box->Position().XY() + Vector2(4.5f, 1.2f));
    play.Run(1);
    // During an attack on the ship the tap brings a message instead of the window. The same tap
    // works once the state is None again.
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    tap();
    play.Run(1.5f);
    EXPECT_EQ(LastTold(), Language::Text("ChestWaits"));
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    tap();
    // Allows six seconds, because he starts 4.5 units to the side and has to get there first.
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_DanieNagrody"); }, 6));
}

// Who lacks ore and coins gets these; a perk waits for the next trip.
TEST_F(LootBox, OpensForWhoStandsAtItsSide) {
    DataCr::instance->InstDataKlas->Level = 2;
    const Ref<Object> box = Offered("free");
    ASSERT_TRUE(box);
    // No click, tap or key follows: standing here has to be enough to open it.
    MyFunction::Shared()->Player->SetPosition(box->Position() + Vector3(-1.6f, 1.3f));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_DanieNagrody"); }, 3));
    for (int press = 0; press < 2; ++press) play.Run(1), play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_DanieNagrody"); }, 3));
    // Runs the full ten seconds and expects nothing: closing the box must not send him on to the
    // map.
    EXPECT_FALSE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 10)) << "the lander stands within reach";
}

TEST_F(LootBox, StaysShutForWhoWalksBy) {
    DataCr::instance->InstDataKlas->Level = 2;
    const Ref<Object> box = Offered("free");
    ASSERT_TRUE(box);
    // Starts 2.5 to the left and walks right, so his way leads past the box.
    Captain()->SetPosition(box->Position() + Vector3(-2.5f, 1.3f));
    play.Hold(Key::D);
    EXPECT_FALSE(play.RunUntil([&] { return InteractionController::instance->WybranyObiekt == box; }, 0.7f));
    // Proves that he did pass: he must have gone more than 4.5 units. Had he been stuck on the
    // way, the check above would hold without meaning anything.
    EXPECT_GT(Captain()->Position().x, box->Position().x + 2);
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(box)) << "the arrow stays";
    play.Release(Key::D);
}

// No arrow leads to this one.
TEST_F(LootBox, OpensBesideAShuttleThatIsReady) {
    StatekPaliwo& tank = *StatekPaliwo::instance;
    while (!tank.CzyZatankowany()) tank.InputPulki->UmiescNaPulce(Zasoby::Fuel);
    const Ref<Object> box = play.FindA<LootBoxManager>()->LootForAds;
    // Switched on by hand, so neither level nor time plays a part here.
    box->SetActive(true);
    Captain()->SetPosition(box->Position() + Vector3(-1, 1.3f));
    EXPECT_TRUE(play.RunUntil([&] { return !box->Active(); }, 4));
    EXPECT_FALSE(Hangar::instance->MojStatek->PlayerIsOnShip);
}

TEST_F(LootBox, HoldsWhatTheShipLacks) {
    auto has = [](const auto& rewards, Kind kind) { return std::ranges::count(rewards, kind, &UI_DanieNagrody::NagrodaComp::jakaNagroda); };
    auto rewards = UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod();
    EXPECT_EQ(rewards.size(), 3u);
    // Below 51 coins exactly one coin pack is required. From 51 on the count is compared with
    // itself, so any number passes.
    EXPECT_EQ(has(rewards, Kind::SmallCoinPack), Stock(Zasoby::Coins) < 51 ? 1 : has(rewards, Kind::SmallCoinPack));
    EXPECT_EQ(has(rewards, Kind::SmallRudaPack), 1);
    // With 700 of each of these nothing is short, and the three rewards all turn into perks.
    for (Zasoby::ItemType type : {Zasoby::Coins, Zasoby::BuildingTokens, Zasoby::LifeShot, Zasoby::Fuel, Zasoby::Uranium, Zasoby::Ruda}) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(type, 700);
    rewards = UI_DanieNagrody::GenerujListeDarmowyhLosowychNagrod();
    EXPECT_EQ(has(rewards, Kind::PerksPack), 3);

    DataCr::instance->InstDataKlas->Level = 2;
    Ref<LootBox_Launcher> box = Offered("free")->Get<LootBox_Launcher>();
    // Replaces the drawn rewards before the click, so that the window shows a known set. Of these
    // four, three appear in the container, as the guns are left out.
    box->JakaNagroda = {{Kind::PerksPack}, {Kind::GunsPack}, {Kind::SmallRudaPack, 45}, {Kind::TokenBudowy, 1}};
    box->OnClick(0);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_DanieNagrody"); }, 3));
    play.Run(1);
    play.Picture("loot-box-landed");
    play.Press(Key::Enter);
    play.Run(1.6f);
    play.Picture("loot-box-open");
    EXPECT_EQ(UI_DanieNagrody::instance->Kontener->object->ChildCount(), 3u) << "nobody knows what guns are in it";
    HoldFlat();   // he turns his phone
    play.Run(0.3f);
    play.Picture("loot-box-flat");
    EXPECT_GT(UI_DanieNagrody::instance->words->Rectangle().WorldRect().y, 0) << "what the perk does";
    play.Press(Key::Enter);
    play.Run(0.4f);
    // Looked for soon after the key press, while the perk is still on its way; a second later the
    // window has to be closed.
    EXPECT_TRUE(play.Find("FlyingPerk(Clone)")) << "it flies to his face";
    play.Picture("loot-perk");
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("UI_DanieNagrody"));
    EXPECT_EQ(GameMenager::instance->PerkDataSO->GetPerkiNaStart().size(), 1u);
}

// Later a free one comes after sixteen hours, one for an ad beside it; a clock that was set back holds up neither for ever.
TEST_F(LootBox, TwoWaitBesideEachOtherInTime) {
    DataCr& saved = *DataCr::instance;
    saved.InstDataKlas->Level = 6;
    saved.SaveInt("FreeLootBox", 7);
    const DateTime now = TimeManager::GetAktualnyCzas();
    // Opening times 900 days ahead are what a clock that was set back leaves in the save.
    for (const char* opened : {"FreeLootBoxOpenTime", "AdsLootBoOpenTime"}) saved.SaveDateTime(opened, now + TimeSpan::FromDays(900));
    EXPECT_FALSE(Offered("free") || Offered("ads"));
    saved.UsunDaneZDataTime("AdsLootBoOpenTime");
    EXPECT_FALSE(Offered("ads"));
    EXPECT_TRUE(saved.CzyDatatTimeZawietaKlucz("AdsLootBoOpenTime")) << "nobody has opened one yet: it counts from now";
    for (const char* opened : {"FreeLootBoxOpenTime", "AdsLootBoOpenTime"}) {
        // The calls to Offered above must have pulled both times back from 900 days ahead to an
        // hour from now at most, so the wait can run out.
        EXPECT_LE((saved.LoadDataTime(opened) - now).TotalHours(), 1) << opened;
        // 17 * 60 + 5 = 1025 minutes, a good hour more than the sixteen hours needed.
        saved.SaveDateTime(opened, now - TimeSpan::FromMinutes(17 * 60 + 5));
    }
    ASSERT_TRUE(Offered("free") && Offered("ads"));
    MyFunction::Shared()->Player->SetPosition(Offered("ads")->Position() + Vector3(3, 1));
    play.Run(1.5f);
    play.Picture("loot-boxes-two");
}
