/*
 * Opens the settings dialog in a running game and checks that its texts fit, that its themes are
 * kept up to date, that it survives a turn of the screen, and that its cards choose how to steer.
 * A Play holds the game, and its Run lets time pass after a press so that the next page stands
 * before anything is looked up. ExpectTextsToFit reads whatever dialog is open at that moment.
 * ControlsChoice brings its tests as far as the controls page, where they compare the card in the
 * middle with the control type in use.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/object/EnumNames.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/controls/ControlSystemManager.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/settings/SettingsDialogPresentation.h"
#include "tests/support/Way.h"

namespace {

struct Device {
    const char* name;
    int width, height;
    // Above 0 it also marks the device as a phone. The safe areas in TextsFit are written out by
    // hand, so a changed number here does not move them.
    float notch;   // pixels at the phone's upper end
    const char* language;
};
constexpr Device Devices[] = {{"desktop", 1600, 900, 0, "en"},         {"phone", 780, 1688, 90, "pl"},
                              {"phone-sideways", 1688, 780, 90, "pl"}, {"desktop-pl", 1600, 900, 0, "pl"}};

// No text of the open dialog may reach beyond its box or the screen.
void ExpectTextsToFit(const std::string& page) {
    Ref<Object> dialog = FindObject("[Zorizudoz Urarodi]");
    // A failed ASSERT leaves only this function; the calling test goes on to its next page.
    ASSERT_TRUE(dialog);
    for (const Ref<Label>& label : dialog->GetAllBelow<Label>()) {
        if (label->Text().empty()) continue;
        // The height is measured for the width the label has, so a text that wraps is judged by
        // the lines it really takes.
        Vector2 room = label->Rectangle().Size(), needed = label->PreferredSize(room.x);
        // A label that sizes itself has no fixed box to overflow. It is still held to the screen
        // below.
        if (!label->SizesItself()) {
            EXPECT_LE(needed.x, room.x + 0.5f) << page << ": " << label->Text();
            EXPECT_LE(needed.y, room.y + 0.5f) << page << ": " << label->Text();
        }
        // Here there is no half pixel of tolerance: the label's whole rectangle must lie within
        // the safe area, not just its letters.
        Rect place = label->Rectangle().WorldRect(), safe = Screen::safeArea;
        EXPECT_TRUE(place.x >= safe.x && place.y >= safe.y && place.x + place.width <= safe.x + safe.width && place.y + place.height <= safe.y + safe.height)
            << page << ": " << label->Text();
    }
}

}

class SettingsPages : public testing::TestWithParam<Device> {};

// Every page, to be looked at: build/pictures/settings-*.png.
TEST_P(SettingsPages, TextsFit) {
    const Device& device = GetParam();
    bool phone = device.notch > 0;
    Play play("", {.width = device.width, .height = device.height, .phone = phone});
    if (phone) {
        bool upright = device.height > device.width;
        // Upright, the 90 pixels come off the height (1688 - 90 = 1598) and y still starts at 0,
        // since y grows upwards. Sideways, 90 are left free at both ends (1688 - 180 = 1508) and
        // 42 at the bottom (780 - 42 = 738).
        Screen::safeArea = upright ? Rect{0, 0, 780, 1598} : Rect{90, 42, 1508, 738};
    }
    LegalConsentService::AcceptCurrentTerms();
    Language::Set(device.language);
    ASSERT_TRUE(BeginAboard(play));
    SettingsDialogController::Show();
    play.Run(0.8f);
    // Raises the button's own signal instead of clicking at its place, so a page is reached even
    // if something lies over the button. The ASSERT ends only this lambda.
    auto press = [&](const std::string& button) {
        Ref<Object> found = play.Find("Button_" + button);
        ASSERT_TRUE(found) << button;
        found->Get<Button>()->clicked();
        play.Run(0.8f);
    };
    auto look = [&](const std::string& page) {
        ExpectTextsToFit(page);
        play.Picture("settings-" + page + "-" + device.name);
    };
    look("main");
    // Each round starts and ends on the main page. Help has two more pages beneath it, and cancel
    // leads from the reset back to a page that has a way back itself.
    for (const char* page : {"sound", "gameplay", "controls", "language", "help"}) {
        press(page);
        look(page);
        if (std::string(page) == "help") {
            press("data");
            look("data");
            press("reset");
            look("reset");
            press("cancel");
        }
        press("back");
    }
    SettingsDialogController::Close();
    play.Run(0.5f);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    // The message is put together only on failure, so front() is not called on an empty log.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

INSTANTIATE_TEST_SUITE_P(All, SettingsPages, testing::ValuesIn(Devices), [](const auto& info) {
    std::string name = info.param.name;
    // GoogleTest takes only letters, digits and underscores in these names: "phone-sideways"
    // becomes "phone_sideways". The pictures keep the dashes.
    std::replace(name.begin(), name.end(), '-', '_');
    return name;
});

TEST(SettingsPresentation, PagesFollowTheirThemeAndOthersKeepTheirOwn) {
    Play play;
    Ref<DialogTheme> theme = SettingsDialogPresentation::Current()->Template;
    // Builds a dialog without showing it and hands back the theme that Apply gave it, which is
    // null for an id that the settings do not know.
    auto build = [](const char* id) {
        DialogBuilder dialog = Dialogs::Create(id);
        SettingsDialogPresentation::Apply(dialog);
        return dialog.Build()->ThemeOverride;
    };
    EXPECT_FALSE(build("something_else"));
    Ref<DialogTheme> sound = build("settings_sound");
    ASSERT_TRUE(sound);
    EXPECT_EQ(sound->SettingsHint, "");
    theme->BodyFontSize = 50;
    theme->SettingsHint = "Music";   // a term
    // The second build must return the same theme object, brought up to date from the changed
    // template. That is why the reference taken earlier sees the 50 as well.
    EXPECT_EQ(build("settings_sound"), sound);
    EXPECT_EQ(sound->BodyFontSize, 50);
    EXPECT_EQ(sound->SettingsHint, Language::Text("Music"));
    // The hint belongs to the sound page. The template holds one by now, yet the main page must
    // not take it over.
    EXPECT_EQ(build("settings_main")->SettingsHint, "");
}

// On the title no game can be saved, reset or steered yet.
TEST(SettingsOnTheTitle, OfferWhatIsThere) {
    Play play("MainMenu_Parallax", {.width = 780, .height = 1688, .phone = true});
    play.Run(1);
    SettingsDialogController::Show();
    play.Run(0.5f);
    auto press = [&](const std::string& button) {
        play.Find("Button_" + button)->Get<Button>()->clicked();
        play.Run(0.5f);
    };
    auto size = [&] { return RectTransform::Of(*play.Find("DialogPanel"))->WorldRect().Size(); };
    // Kept for the end of the test, where the panel must have this size again after two turns of
    // the phone.
    const Vector2 upright = size();
    EXPECT_FALSE(play.Find("Button_main_menu"));
    play.Picture("settings-title");
    press("controls");
    ExpectTextsToFit("controls");
    play.Picture("settings-title-controls");
    press("back");
    press("help");
    press("data");
    EXPECT_FALSE(play.Find("Button_cloud"));
    EXPECT_FALSE(play.Find("Button_reset"));
    ExpectTextsToFit("data");
    play.Picture("settings-title-data");
    Screen::SetSize(1688, 780);   // the phone is turned
    play.Run(0.2f);
    ExpectTextsToFit("data, turned");
    play.Picture("settings-title-turned");
    SettingsDialogController::Close();
    play.Run(1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_EQ(Time::Scale(), 1);
    // The first round opens the dialog while the phone still lies sideways, the second after it is
    // turned upright again. Only the second can be compared with the size at the start.
    for (bool turned : {true, false}) {
        if (!turned) Screen::SetSize(780, 1688);
        SettingsDialogController::Show();
        play.Run(1);
        if (!turned) EXPECT_LT(Distance(size(), upright), 1);
        SettingsDialogController::Close();
        play.Run(1);
    }
    for (const std::string& line : play.log) ADD_FAILURE() << line;
}

// --- The ways to steer, on a phone

class ControlsChoice : public testing::Test {
protected:
    Play play{"", {.width = 1688, .height = 780, .phone = true}};
    ControlSystemManager* controls = nullptr;

    // A fatal failure in here makes GoogleTest skip the test's body, so the tests may use controls
    // without checking it.
    void SetUp() override {
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        controls = ControlSystemManager::Instance.get();
        SettingsDialogController::Show();
        play.Run(0.5f);
        play.Find("Button_controls")->Get<Button>()->clicked();
        play.Run(0.8f);
    }
    std::string Status() { return play.Find("Controller status")->Get<Label>()->Text(); }
    Vector2 PlaceOf(const std::string& name) { return RectTransform::Of(*play.Find(name))->WorldCenter().XY(); }
    // Which card stands in the middle of the row, by its type.
    int Middle() {
        for (int type = 0; type <= 8; ++type) {
            Ref<Object> card = play.Find("Mode " + NameOf(static_cast<ControlType>(type)));
            if (card && std::abs(RectTransform::Of(*card)->AnchorMin().x - 0.3f) < 0.01f) return type;
        }
        return -1;
    }
};

TEST_F(ControlsChoice, ArrowsOnlyLookAround) {
    EXPECT_EQ(Middle(), static_cast<int>(ControlType::VirtualJoystickV2));
    play.Tap(PlaceOf("Next"));
    // Short enough to catch the row on its way, while the second copy of the card still exists.
    // The next 0.9 seconds bring the row to rest.
    play.Run(0.1f);
    EXPECT_TRUE(play.Find("Mode PhysicJoystickV2 entering"));   // the third one leaves on the left and comes in on the right
    play.Picture("settings-controls-moving");
    play.Run(0.9f);
    EXPECT_FALSE(play.Find("Mode PhysicJoystickV2 entering"));
    EXPECT_EQ(Middle(), static_cast<int>(ControlType::ScreenRelativeDrag));
    play.Tap(PlaceOf("Next"));
    play.Run(1);
    EXPECT_EQ(Middle(), static_cast<int>(ControlType::PhysicJoystickV2));
    EXPECT_EQ(Status(), "TAP TO PAIR A CONTROLLER");
    // Two steps brought another card to the middle, but the type in use is still the one from the
    // start.
    EXPECT_EQ(controls->ActiveControlType, ControlType::VirtualJoystickV2);
    EXPECT_TRUE(play.log.empty());
}

TEST_F(ControlsChoice, ATouchedCardCountsAndTheSliderFollows) {
    play.Tap(PlaceOf("Mode ScreenRelativeDrag"));
    // Long enough for the row to move and for the page to be built anew with the slider of the new
    // type.
    play.Run(1.5f);
    EXPECT_EQ(controls->ActiveControlType, ControlType::ScreenRelativeDrag);
    EXPECT_EQ(GameSettingsService::PreferredControlType(), static_cast<int>(ControlType::ScreenRelativeDrag));
    EXPECT_TRUE(play.Find("SliderRow_screen_drag_sensitivity"));
    EXPECT_FALSE(play.Find("SliderRow_air_momentum"));
    play.Picture("settings-controls-drag");

    play.Tap(PlaceOf("Mode PhysicJoystickV2"));   // no controller is there: it is paired first
    play.Run(1);
    EXPECT_EQ(controls->ActiveControlType, ControlType::ScreenRelativeDrag);
    EXPECT_EQ(Status(), "PRESS A BUTTON ON YOUR CONTROLLER");
    play.Picture("settings-controls-pairing");
    // Leaving the page must also end the pairing, or a button pressed later could still be taken
    // for the answer.
    play.Find("Button_back")->Get<Button>()->clicked();
    play.Run(0.5f);
    EXPECT_FALSE(controls->IsPhysicalJoystickV2Pairing);
    EXPECT_TRUE(play.log.empty());
}

// The page that a chosen card will rebuild may be gone by then.
TEST_F(ControlsChoice, ClosingRightAfterATouchIsSafe) {
    play.Tap(PlaceOf("Mode ScreenRelativeDrag"));
    SettingsDialogController::Close();
    // The time in which the page would have been rebuilt passes with the dialog closed. The choice
    // itself must have been kept.
    play.Run(1);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_EQ(controls->ActiveControlType, ControlType::ScreenRelativeDrag);
    EXPECT_TRUE(play.log.empty());
}

// A page without a look of its own scrolls; the slider stays in sight below it.
TEST_F(ControlsChoice, TheSliderLeavesAScrollingPage) {
    // Taken out while the page is already open, so it shows only when the touched card has the
    // page built again.
    std::erase_if(SettingsDialogPresentation::Current()->Pages, [](const auto& page) { return page.Id == "settings_controls"; });
    play.Tap(PlaceOf("Mode ScreenRelativeDrag"));
    play.Run(1.5f);
    Ref<Object> row = play.Find("SliderRow_screen_drag_sensitivity");
    ASSERT_TRUE(row);
    // A child of the panel itself does not move with the scrolled content.
    EXPECT_EQ(row->Parent()->name, "DialogPanel");
    play.Picture("settings-controls-plain");
}
