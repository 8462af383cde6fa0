/*
 * Opens the shortage, reward and ad windows through GameMenager in a game started aboard the ship,
 * then checks that each one closes again, and for two of them that time runs on at full speed. The
 * fixture starts the slot anew for each test and waits for MyShip before a window is asked for.
 */
#include <gtest/gtest.h>

#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/GameMenager.h"
#include "game/flow/interface/InGameUILoader.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/ship/ZasobyNaStatku.h"
#include "game/ui/ComercialBreak_UI.h"
#include "game/ui/NeedMoney_UI.h"
#include "game/ui/Reward_Page_UI.h"
#include "tests/support/Play.h"

namespace {

class CurrencyWindows : public testing::Test {
protected:
    Play play;
    CurrencyWindows() {
        GameLaunchFlow::StartSelectedSlot("GamePlay");
        play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5);
        play.Run(1);
    }
    GameMenager& Flow() { return *GameMenager::instance; }
};

}

TEST_F(CurrencyWindows, TheShortageWindowTellsWhatIsMissing) {
    Flow().BrakujeKasu(Zasoby::Coins, 5);   // has no window
    // 3 in the chest against 10 wanted leaves 7 to show, which needs a slot that starts without
    // ore.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 3);
    Flow().BrakujeKasu(Zasoby::Ruda, 10);
    Flow().BrakujeKasu(Zasoby::Wood, 10);   // one at a time
    play.Run(0.5f);
    ASSERT_TRUE(play.IsOpen("NeedMoney_UI"));
    // The blanks around 7 keep 17 or 70 from passing.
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
    play.Run(0.6f);
    ASSERT_TRUE(play.IsOpen("Reward_Page_UI"));
    play.Picture("reward");
    play.Run(1.5f);
    EXPECT_FALSE(play.IsOpen("Reward_Page_UI"));
}

TEST_F(CurrencyWindows, TheAdBreakCountsDownAndClosesWithoutAnAd) {
    // Raised by hand here; by the end it must be down again without the test's help.
    Flow().ComercialBreakOpen = true;
    Flow().ComercialBreak_UI->LoadUI();
    play.Run(1.5f);
    ASSERT_TRUE(play.IsOpen("ComercialBreak_UI"));
    EXPECT_EQ(ComercialBreak_UI::instance->TitleText->Text(), "2");
    play.Picture("ad-break");
    // 3.7 s of running in sum, by when the countdown that stood at 2 has run out.
    play.Run(2.2f);
    EXPECT_FALSE(play.IsOpen("ComercialBreak_UI"));
    EXPECT_FALSE(Flow().ComercialBreakOpen);
    EXPECT_EQ(Time::Scale(), 1);
}
