#include <gtest/gtest.h>

#include "engine/render/Sprite.h"
#include "engine/scene/ObjectFile.h"
#include "engine/services/Ads.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/EventSystem.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/Coins_UI.h"
#include "game/ui/windows/ComercialBreak_UI.h"
#include "game/ui/pieces/InApp_Card.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "game/ui/windows/Reward_Page_UI.h"
#include "tests/support/Way.h"

namespace {

class CurrencyWindows : public testing::Test {
protected:
    Play play;
    // gtest's fatal assertions can't be used in a constructor, so the way aboard is not asserted
    // here; CurrencyStore does that in SetUp.
    CurrencyWindows() {
        StartLaterGame();
        play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5);
        play.Run(1);
    }
    GameMenager& Flow() { return *GameMenager::instance; }
};

}

TEST_F(CurrencyWindows, TheShortageWindowTellsWhatIsMissing) {
    Flow().BrakujeKasu(Zasoby::Coins, 5);   // has no window
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 3);
    Flow().BrakujeKasu(Zasoby::Ruda, 10);
    Flow().BrakujeKasu(Zasoby::Wood, 10);   // one at a time
    play.Run(0.5f);
    ASSERT_TRUE(play.IsOpen("NeedMoney_UI"));
    // Of the 10 needed, 3 were just put in store, which leaves 7. The spaces around it keep a 17
    // or a 70 from passing.
    EXPECT_NE(NeedMoney_UI::instance->CoPotrzebujeTExt->Text().find(" 7 "), std::string::npos);
    EXPECT_LT(Time::Scale(), 0.01f);
    play.Picture("shortage");
    play.Press(Key::Escape);
    play.Run(0.3f);
    EXPECT_FALSE(play.IsOpen("NeedMoney_UI"));
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(Flow().OtwieramOknoBrakujeKasu);
}

TEST_F(CurrencyWindows, RewardsShowForAMomentOfRealTime) {
    Ref<Object> gem = RectTransform::Create("gem", nullptr)->object;
    gem->Get<RectTransform>()->SetSizeDelta({260, 260});
    gem->Add<Picture>()->SetSprite(Sprite::Load("icons/gem"));
    Flow().RewardPage(gem, "20");
    // The page is there after 0.6 seconds and must be gone after 0.6 + 1.5 = 2.1, with nobody
    // closing it.
    play.Run(0.6f);
    ASSERT_TRUE(play.IsOpen("Reward_Page_UI"));
    play.Picture("reward");
    play.Run(1.5f);
    EXPECT_FALSE(play.IsOpen("Reward_Page_UI"));
}

TEST_F(CurrencyWindows, TheAdBreakCountsDownAndClosesWithoutAnAd) {
    // The window is loaded directly, so the test sets the flag itself. Closing has to clear it
    // again, which is checked at the end.
    Flow().ComercialBreakOpen = true;
    Flow().ComercialBreak_UI->LoadUI();
    play.Run(1.5f);
    ASSERT_TRUE(play.IsOpen("ComercialBreak_UI"));
    EXPECT_EQ(ComercialBreak_UI::instance->TitleText->Text(), "2");
    play.Picture("ad-break");
    // At 1.5 seconds the title stood at 2; at 1.5 + 2.2 = 3.7 the countdown must be over and the
    // window closed.
    play.Run(2.2f);
    EXPECT_FALSE(play.IsOpen("ComercialBreak_UI"));
    EXPECT_FALSE(Flow().ComercialBreakOpen);
    EXPECT_EQ(Time::Scale(), 1);
}

// --- The store, on a phone

class CurrencyStore : public testing::Test {
protected:
    Play play{"", {.width = 1600, .height = 900, .phone = true}};
    void SetUp() override {
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        Ads::standIn = StandIn::Works;
        play.Run(1.5f);   // the ad service starts
    }
    // Opens the store as a button in the game does: a copied button gets the component, whose
    // OnClick is called without a tap.
    void Open() {
        Copy(Templates::Find("Interface/Button"))->Add<Btn_OpenCurrencyStore>()->OnClick();
        play.Run(0.5f);
        ASSERT_TRUE(play.IsOpen("Coins_UI"));
    }
    int Have(Zasoby::ItemType type) { return ZasobyNaStatku::instance->IleTegoMamWZasobach(type); }
    // Taps the middle of the thing instead of calling its handler, so it has to exist and lie
    // where a finger can reach it.
    void Press(const std::string& what) {
        play.Tap(RectTransform::Of(*play.Find(what))->WorldCenter().XY());
        play.Run(0.4f);
    }
};

TEST_F(CurrencyStore, GivesCoinsForFiftyGems) {
    GameMenager::instance->BrakujeKasu(Zasoby::Coins, 20);
    play.Run(0.5f);
    play.Picture("shortage-coins");
    Press("More coins");
    ASSERT_TRUE(play.IsOpen("Coins_UI"));
    EXPECT_FALSE(play.IsOpen("NeedMoney_UI"));
    EXPECT_EQ(Coins_UI::instance->WybranaKategoria, KategorieSklepu::Currency);
    play.Picture("store");
    Press("Coins for gems");   // there are none
    play.Run(0.5f);
    EXPECT_TRUE(play.IsOpen("NeedMoney_UI"));
    Press("More gems");
    EXPECT_EQ(Coins_UI::instance->WybranaKategoria, KategorieSklepu::Oferty) << "they are there";
    // Press taps a place on the screen, so the tab with the coins has to be scrolled back into
    // view first.
    Coins_UI::instance->ScroolToKateogria(KategorieSklepu::Currency);
    play.Run(0.4f);

    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Gems, 50);
    // Only the difference counts, whatever he began with: 50 gems become 0, and the coins grow by
    // 500.
    int coins = Have(Zasoby::Coins);
    Press("Coins for gems");
    EXPECT_EQ(Have(Zasoby::Gems), 0);
    EXPECT_EQ(Have(Zasoby::Coins), coins + 500);
    EXPECT_TRUE(play.IsOpen("Reward_Page_UI"));
    play.Run(2);
    EXPECT_EQ(play.Find("Coins_UI/Safe/Panel/Have")->GetBelow<Label>()->Text(), std::to_string(Have(Zasoby::Coins)));
    EXPECT_LT(Time::Scale(), 0.01f);
    Press("Close");
    EXPECT_FALSE(play.IsOpen("Coins_UI"));
    EXPECT_EQ(Time::Scale(), 1);
    // Whatever was logged on the way fails the test, even if all the checks above passed.
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

TEST_F(CurrencyStore, EachTabShowsItsOwn) {
    Open();
    // One reading is enough for all the tabs: the cards scroll, but the view they are seen through
    // stays.
    const Rect page = play.Find("Page/View")->Get<RectTransform>()->WorldRect();
    for (const char* tab : {"Free", "Offers", "Currency"}) {
        Press(std::string("Tabs/") + tab);
        for (const Ref<InApp_Card>& card : FindAll<InApp_Card>()) {
            // Compares two truths, so it fails both when a card of this tab is out of view and
            // when one of another tab is in it.
            EXPECT_EQ(page.Contains(card->object->Get<RectTransform>()->WorldCenter().XY()), card->object->Parent()->name == tab) << tab;
        }
        play.Picture(std::string("store-") + tab);
    }
}

TEST_F(CurrencyStore, ThreeAdsAnHourPay) {
    for (int ad = 1; ad <= 3; ++ad) {
        Open();
        Coins_UI::instance->UstawNaOferty();
        play.Run(0.4f);
        Ref<InApp_Card> card = play.Find("Offers/Gems")->Get<InApp_Card>();
        card->OnClick();
        // The film has to run to its end before it pays, with a second to spare. Each one brings
        // 10 gems, so the passes expect 10, 20 and 30.
        play.Run(Ads::shownFor + 1);
        EXPECT_EQ(Have(Zasoby::Gems), 10 * ad);
        play.Run(2);
        Coins_UI::instance->BtnExit();
        play.Run(0.3f);
    }
    Open();
    Ref<InApp_Card> card = play.Find("Offers/Gems")->Get<InApp_Card>();
    EXPECT_FALSE(card->Btn->_button->Interactable());
    play.Picture("store-locked");
    // That is 3601 seconds, one more than an hour. No frame runs before the next two checks, so
    // the button must be free as soon as the first of them returns.
    Time::SetUtcMicroseconds(Time::UtcMicroseconds() + 3'601'000'000);
    EXPECT_TRUE(card->CzyMoznaKliknacReklame());
    EXPECT_TRUE(card->Btn->_button->Interactable());

    // Three more use up the hour again, now counted by the clock that was put forward. Then it
    // goes back a whole day, so these ads lie in the future, and that must not keep the card
    // locked.
    for (int ad = 0; ad < 3; ++ad) card->ZwiekszLicznikReklam();
    EXPECT_FALSE(card->CzyMoznaKliknacReklame());
    Time::SetUtcMicroseconds(Time::UtcMicroseconds() - 86'400'000'000);   // it ran ahead and is right again
    EXPECT_TRUE(card->CzyMoznaKliknacReklame());
}

TEST_F(CurrencyStore, SaysWhenThereIsNoFilmThatCouldPay) {
    Ads::standIn = StandIn::Refuses;
    Open();
    Coins_UI::instance->UstawNaOferty();
    play.Run(0.4f);
    play.Find("Offers/Gems")->Get<InApp_Card>()->OnClick();
    play.Run(2);
    EXPECT_TRUE(play.IsOpen("UI_ShortInfo"));
    play.Picture("store-no-film");
}

TEST_F(CurrencyStore, AnAdPaysAlsoWhenTheStoreWasLeft) {
    Open();
    play.Find("Offers/Gems")->Get<InApp_Card>()->OnClick();
    play.Run(0.5f);
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("Coins_UI"));
    // With the two half seconds before, the film has had its length and one second more. The gems
    // must arrive although the store is closed by then.
    play.Run(Ads::shownFor);
    EXPECT_EQ(Have(Zasoby::Gems), 10);
}

TEST_F(CurrencyStore, TheAdBreakWaitsForIt) {
    GameMenager& flow = *GameMenager::instance;
    flow.ComercialBreakOpen = true;
    flow.ComercialBreak_UI->LoadUI();
    play.Run(1.5f);
    play.Picture("ad-break-offers");
    ComercialBreak_UI::instance->BtnWlaczOferte();
    // Long enough for the whole countdown, which was over after 3.7 seconds in the test above.
    // Here it must wait behind the store and stand at 3 when he comes back, with the game still
    // halted.
    play.Run(4);
    ASSERT_TRUE(play.IsOpen("Coins_UI"));
    EXPECT_EQ(Coins_UI::instance->WybranaKategoria, KategorieSklepu::Oferty);
    EXPECT_EQ(EventSystem::First()->name, "Offers");
    Coins_UI::instance->BtnExit();
    play.Run(0.5f);
    EXPECT_EQ(ComercialBreak_UI::instance->TitleText->Text(), "3");
    EXPECT_LT(Time::Scale(), 0.01f);
    play.Run(4);
    EXPECT_FALSE(play.IsOpen("ComercialBreak_UI"));
    EXPECT_EQ(Time::Scale(), 1);
}
