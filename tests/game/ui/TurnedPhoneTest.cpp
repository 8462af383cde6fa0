/*
 * Turns the phone while something is open and checks that the layout, the chosen room and the
 * texts come through it. Each test begins a game of its own, holds the phone one way, opens
 * something, turns it, and lets the game run before it measures, since the layout needs frames to
 * follow. The helpers at the top note where every text stands, so that two openings of the same
 * window can be compared text by text.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/CardRow.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Scroll_Store.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/title/SaveSlotRenameDialog.h"
#include "game/ui/windows/Coins_UI.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

namespace {

// Goes up to the root first, so the path reads from the top down: a Title at index 3 below a root
// Canvas at index 0 gives /Canvas0/Title3. The index keeps siblings of the same name apart.
std::string PathOf(Object& object) {
    return (object.Parent() ? PathOf(*object.Parent()) : "") + "/" + object.name + std::to_string(object.SiblingIndex());
}

std::map<std::string, Vector2> PlacesOfTexts() {
    std::map<std::string, Vector2> places;
    for (const Ref<Label>& label : FindAll<Label>()) places[PathOf(*label->object)] = RectTransform::Of(*label->object)->WorldCenter().XY();
    return places;
}

}

// A window that was opened on a phone held flat stands upright afterwards like one that was opened so.
TEST(TurnedPhone, ShowsWindowsAsIfOpenedSo) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    const GameMenager& flow = *GameMenager::instance;
    auto turn = [&](bool upright) {
        if (upright) HoldUpright();
        else HoldFlat();
        play.Run(1);
    };
    // The first round opens the window upright and keeps the places of its texts. The second opens
    // it flat, turns it upright and compares. In the first round the places are compared with
    // themselves, so there only the number of texts can fail.
    auto compare = [&](const std::string& name, const std::function<void()>& open, const std::function<void()>& close) {
        SCOPED_TRACE(name);
        std::map<std::string, Vector2> straight;
        for (bool turned : {false, true}) {
            turn(!turned);
            open();
            play.Run(2);
            if (turned) turn(true);
            else straight = PlacesOfTexts();
            if (turned) play.Picture("turned-" + name);
            std::map<std::string, Vector2> now = PlacesOfTexts();
            // Without this a window that never opened would pass, as there would be nothing to
            // compare.
            EXPECT_GT(now.size(), 5u);
            for (const auto& [path, place] : now) {
                // A text that is found in one round only is passed over; the others may be up to 6
                // off.
                if (straight.contains(path)) EXPECT_LT(Distance(place, straight[path]), 6) << path;
            }
            close();
            play.Run(1);
        }
    };
    compare("settings", [] { SettingsDialogController::Show(); }, [] { SettingsDialogController::Close(); });
    auto window = [&](const Ref<InGameUILoader>& loader) {
        compare(loader->ScenName, [loader] { loader->LoadUI(); }, [loader] { loader->UnloadUI(); });
    };
    window(flow.UI_Team);
    window(flow.InventoryUI);
    flow.MyFunctionSkr->KategoriaSklepu = KategorieSklepu::Currency;
    window(flow.Coins_Page);
    const std::vector<Ref<InGameUILoader>> loaders = FindAll<InGameUILoader>();
    // This one is found by the name of its scene, so a loader with that name must exist once the
    // game has begun aboard.
    window(*std::find_if(loaders.begin(), loaders.end(), [](const Ref<InGameUILoader>& one) { return one->ScenName == "Budowanie_UI_"; }));
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

// The room that he was looking at is still there, whichever way he holds it.
TEST(TurnedPhone, KeepsTheRoomInTheMiddleOfTheList) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(UseBoard(play, MyShip_Manager::instance->BudowaObjButton));
    const BudowanieUI& menu = *BudowanieUI::instance;
    play.Drag({1200, 400}, {700, 400});
    play.Run(1);
    const int seen = menu.scrollRect->Middle();
    // Shows that the drag did move the list; at its beginning the rest would prove little.
    EXPECT_GT(seen, 1);
    HoldUpright();
    play.Run(1);
    EXPECT_EQ(menu.carousel->SelectedIndex, seen);
    // Now the choice changes while upright, to test the way back as well: if the list stood at
    // room 3, room 4 has to be in the middle after the next turn.
    menu.carousel->scrollView->SelectNext();
    play.Run(1);
    HoldFlat();
    play.Run(1);
    EXPECT_NEAR(RectTransform::Of(*menu.Zespamowane.at(static_cast<size_t>(seen) + 1)->object)->WorldCenter().x, 780, 5);
}

// The carousel is seen only while upright. The room is locked there, unlocked while the phone is
// flat, and nobody calls ShowUnlocked after that, so the turn itself has to bring the button back.
TEST(TurnedPhone, ShowsWhichRoomsHaveBeenUnlockedMeanwhile) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(UseBoard(play, MyShip_Manager::instance->BudowaObjButton));
    const BudowanieUI& menu = *BudowanieUI::instance;
    const Ref<Bud_Window> card = menu.Zespamowane.at(static_cast<size_t>(menu.carousel->SelectedIndex));
    const Ref<Object> build = menu.carousel->object->FindChild("Build");
    card->SetLock();
    // SetLock changes the card alone; the carousel shows it after this call.
    menu.carousel->ShowUnlocked();
    EXPECT_FALSE(build->Active());
    HoldFlat();
    play.Run(0.5f);
    card->SetUnLock();
    HoldUpright();
    play.Run(0.5f);
    EXPECT_TRUE(build->Active());
}

// Whoever turns it to read what he brought home sees all of it, and himself.
TEST(TurnedPhone, ShowsAllThatHeBroughtHome) {
    for (const Engine::Options& phone : {FlatPhone(), UprightPhone()}) {
        Play play("", phone);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        GameMenager& flow = *GameMenager::instance;
        flow.WybraneMiejsceNaMapie->setMiejsca->OstaniWArea = true;
        using enum Zasoby::ItemType;
        // Nine kinds, two of each: one icon is expected for each kind, not for each piece, hence
        // the 9 below.
        for (Zasoby::ItemType type : {Coins, Ruda, Wood, Uranium, Potato, KomoraHiber, Gems, Water, Mieso}) flow.MagazynStatkuOB->Dodanie(type, 2);
        flow.PlaceWon();
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 3));
        play.Run(5);
        // Width and height change places, so the flat phone ends upright and the upright one flat.
        Screen::SetSize(phone.height, phone.width);
        play.Run(0.5f);
        play.Picture(phone.width > phone.height ? "card-turned-upright" : "card-turned-flat");
        int seen = 0;
        for (const char* row : {"Goods", "More"}) {
            for (Object* icon : play.Find(std::string("GameOver/Card/Band/") + row)->Children()) {
                const Rect place = RectTransform::Of(*icon)->WorldRect();
                // Adds 1 for each icon that lies wholly between the left and the right edge. The
                // height isn't looked at.
                seen += place.x >= 0 && place.Max().x <= Screen::width;
            }
        }
        EXPECT_EQ(seen, 9);
        // Heights count from the bottom: on a screen 720 high the middle of this part must stay
        // below 540.
        EXPECT_LT(RectTransform::Of(*play.Find("GameOver/Card/Upper/Top"))->WorldCenter().y, 0.75f * Screen::height) << "his head is cut off";
    }
}

// The keyboard has to be up before the turn, or the test would say nothing about it. The lower
// edge of the dialog must then lie above 45 percent of the new height, which is 324 on a screen
// 720 high.
TEST(TurnedPhone, KeepsTheNameAboveTheKeyboard) {
    Hands play(With::Finger, UprightPhone());
    play.Use("Button_NEW_GAME");
    SaveSlotRenameDialog::ShowAsync(0);
    play.Run(1.5f);
    ASSERT_TRUE(Input::ScreenKeyboardShown());
    HoldFlat();
    play.Run(0.5f);
    EXPECT_GT(RectTransform::Of(*play.Find("DialogPanel"))->WorldRect().y, 0.45f * Screen::height);
}
