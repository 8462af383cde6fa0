/*
 * Opens the crew's window from its board on the ship and uses its cards as a player would, by
 * mouse, key, gamepad and touch. Buying a level or a revival has to change three things together:
 * the stores that pay, the saved record of the member, and the card that shows it. Cards are read
 * through Team_UI::instance, which has to be open by then, so each case first begins aboard and
 * then opens the window.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/combat/damage/Life.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/pieces/CrewProfileCard.h"
#include "game/ui/windows/Team_UI.h"
#include "tests/support/Way.h"

// Both have to hold: the board could be used, and the window is open right afterwards.
static bool Open(Play& play) {
    return UseBoard(play, MyShip_Manager::instance->TeamObjButton) && play.IsOpen("Team_UI");
}

TEST(CrewScreen, SellsLevelsWhileTheShipStandsStill) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    for (const auto& [name, member] : DataCr::instance->InstDataKlas->DictMyZaloganci) {
        // A workplace that the ship doesn't have. The card has to name the job he really does
        // instead, which is compared with the cook's further down.
        if (member->GdziePracuje == "Generator") member->GdziePracuje = "Infirmary";   // there is none
    }
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 60);
    ASSERT_TRUE(Open(play));
    play.Picture("crew-screen");
    EXPECT_LT(Time::Scale(), 0.002f);
    Team_UI& screen = *Team_UI::instance;
    // Three members and the captain, whose card comes first.
    ASSERT_EQ(screen.Zespamowane.size(), 4u);
    EXPECT_EQ(screen.Zespamowane[0]->Cena, 153);   // the captain's
    CrewProfileCard& cook = *screen.Zespamowane[1];
    EXPECT_EQ(screen.Zespamowane[3]->job->Text(), cook.job->Text());   // helps out there
    cook.ZalogantDataWczytana->Morale = 20;
    play.Click(RectTransform::Of(*play.Find("Upgrade"))->WorldRect().Center());
    // His level costs 153 and there are 60 coins, so the click takes nothing. The cook's costs 50:
    // the same 60 coins become 10, his level 2, his greatest health 11 and his morale 100.
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), 60);   // he can't pay for himself
    cook.BtnClick();
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins), 10);
    EXPECT_EQ(cook.ZalogantDataWczytana->LevelUp, 2);
    EXPECT_EQ(cook.ZalogantDataWczytana->MaxZdrowie, 11);
    EXPECT_EQ(cook.ZalogantDataWczytana->Morale, 100);
    play.Run(0.4f);
    play.Picture("crew-screen-upgraded");
    // With 10 coins left a second click must not raise the level again.
    cook.BtnClick();
    EXPECT_EQ(cook.ZalogantDataWczytana->LevelUp, 2);
    // Calls the effect of an upgrade directly, without paying, to see that the captain's living
    // figure takes over the health of his record at once.
    screen.Zespamowane[0]->GetUpgradeEfekt();
    EXPECT_EQ(Captain()->Get<Life>()->LifeT, DataCr::instance->InstDataKlas->PlayerZalogData->MaxZdrowie) << "not only after the next trip";
    cook.PokazDrugaStrone();
    screen.Zespamowane[3]->PokazDrugaStrone();
    play.Run(0.5f);
    play.Picture("crew-screen-back");
    play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("Team_UI"); }, 2));
    play.Run(0.2f);
    // Time has to run at full speed again, or the ship would stand still after the window is gone.
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
    EXPECT_TRUE(play.log.empty());
}

TEST(CrewScreen, RevivesTheDeadForALifeShot) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    const auto& roster = DataCr::instance->InstDataKlas->DictMyZaloganci;
    Shared<ZalogantData> gardener;
    for (const auto& [name, data] : roster) gardener = data;   // the last one
    gardener->Zdrowie = 0;
    ASSERT_TRUE(Open(play));
    // The last of the roster now has the first card after the captain's, since he is dead.
    CrewProfileCard& card = *Team_UI::instance->Zespamowane[1];
    EXPECT_EQ(card.ZalogantDataWczytana, gardener);
    EXPECT_EQ(card.KtoraStronaPokazana, CrewProfileCard::Death);
    play.Picture("crew-screen-dead");
    card.BtnClickCureForCureShoots();
    // There is no life shot yet, so he stays dead and a second window opens above this one.
    EXPECT_EQ(gardener->Zdrowie, 0);
    play.Run(0.5f);
    EXPECT_TRUE(play.IsOpen("NeedMoney_UI"));
    play.Picture("crew-screen-shortage");
    play.Press(Key::Escape);   // the window that tells what is missing
    play.Run(0.5f);
    // Escape may close only the upper window. The card belongs to the lower one, and the reference
    // to it would dangle if that were gone.
    ASSERT_TRUE(Team_UI::instance);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, 1);
    card.BtnClickCureForCureShoots();
    EXPECT_EQ(gardener->Zdrowie, gardener->MaxZdrowie);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::LifeShot), 0);
    // He is back among the figures at once, while his card needs a moment to turn to its front.
    EXPECT_EQ(ZalogaManager::instance->Zespamowani.size(), 3u);
    play.Run(0.8f);
    EXPECT_EQ(card.KtoraStronaPokazana, CrewProfileCard::Front);
    play.Picture("crew-screen-revived");
    EXPECT_TRUE(play.log.empty());
}

TEST(CrewScreen, OpensAndClosesWithAGamepad) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    // Exactly the price of one level.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Coins, 50);
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Press(pad, PadButton::Right);
    ASSERT_TRUE(Open(play));
    CrewProfileCard& last = *Team_UI::instance->Zespamowane.back();
    // Walks to the right until the last card's button is selected, six presses at most, so a
    // selection that gets stuck ends the loop instead of hanging it.
    for (int i = 0; i < 6 && !last.BtnBuyUpgrade->_button->IsSelected(); ++i) {
        play.Press(pad, PadButton::Right);
        play.Run(0.3f);
    }
    play.Picture("crew-screen-gamepad");
    play.Press(pad, PadButton::A);
    EXPECT_EQ(last.ZalogantDataWczytana->LevelUp, 2);
    // The first B only selects the exit, the second one closes the window.
    play.Press(pad, PadButton::B);
    play.Run(0.5f);
    play.Picture("crew-screen-exit");
    EXPECT_TRUE(Team_UI::instance && Team_UI::instance->ExitButton->IsSelected());
    play.Press(pad, PadButton::B);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("Team_UI"); }, 2));
}

TEST(CrewScreen, FitsPhones) {
    struct Shape {
        const char* name;
        int width, height;
    };
    for (Shape shape : {Shape{"crew-screen-upright", 720, 1560}, Shape{"crew-screen-sideways", 1560, 720}}) {
        // Each shape gets a game of its own, because the screen's size is given at the start.
        Play play("", {.width = shape.width, .height = shape.height, .phone = true});
        LegalConsentService::AcceptCurrentTerms();
        Language::Set("Polish");
        ASSERT_TRUE(BeginAboard(play));
        ASSERT_TRUE(Open(play)) << shape.name;
        play.Picture(shape.name);
        // Taps the place where the button is drawn instead of calling it, so its position on this
        // shape matters.
        play.Tap(RectTransform::Of(*Team_UI::instance->BtnExitObj)->WorldRect().Center());
        EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("Team_UI"); }, 2)) << shape.name;
    }
}
