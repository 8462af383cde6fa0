/*
 * Checks which of several offers the bottom button shows and who gets the press. Owners hand in a
 * label, a callback and a priority; the highest is shown, and among equals the latest, until its
 * owner releases it or is destroyed. The level, building and an open window can hold back an
 * offer, the button or its key. The first test walks one session through these states, so its
 * steps build on each other; the second taps across the button on a phone.
 */
#include <gtest/gtest.h>

#include "engine/ui/Label.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Way.h"

TEST(BottomAction, BelongsToTheMostUrgentOne) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DropButtonManager& bar = *DropButtonManager::instance;
    // An empty string stands for a hidden button, whatever text it still holds.
    auto shown = [&] { return bar.dropButton->object->Active() ? bar.dropButton->buttonTextDown->Text() : ""; };
    std::string done;
    auto offer = [&](const Ref<Object>& owner, const char* label, int priority) { bar.RequestAction(owner, label, [&done, label] { done = label; }, priority); };
    Ref<Object> early = Object::Create("Early"), late = Object::Create("Late"), urgent = Object::Create("Urgent");
    EXPECT_EQ(shown(), "");
    // These two tie at 60, so the one that asked last wins.
    offer(early, "Trim", 60);
    offer(late, "Water", 60);
    EXPECT_EQ(shown(), "Water");
    offer(urgent, "Wyrzuć", 110);
    EXPECT_EQ(shown(), "Water") << "on the first level nothing is dropped aboard";
    DataCr::instance->InstDataKlas->Level = 2;
    play.Run(0.1f);
    EXPECT_EQ(shown(), "Drop") << "a term, in the player's language";
    play.Picture("bottom-action");
    MyShip_Manager::instance->ProbujBudowac("KorytarzPionowy");
    play.Run(0.5f);
    EXPECT_EQ(shown(), "") << "it would lie over the button that calls the room off";
    play.Picture("bottom-action-building");
    MyShip_Manager::instance->Btn_NieBudujRezygnuj();
    play.Run(0.5f);
    EXPECT_EQ(shown(), "Drop");
    // Destroyed without a release: the offer must go with its owner, or at 110 it would still
    // outrank Trim.
    Destroy(urgent);
    play.Frame();
    bar.ReleaseAction(late);
    play.Run(0.1f);
    EXPECT_EQ(shown(), "Trim");

    play.Press(Key::G);
    EXPECT_EQ(done, "Trim");
    done.clear();
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_TRUE(SettingsDialogController::IsOpen) << "Escape leads to the settings all the same";
    play.Press(Key::G);
    EXPECT_EQ(done, "") << "the window in front has the keys";
    // The settings must be closed again before the pad's turn, since an open window takes the
    // presses.
    play.Press(Key::Escape);
    play.Run(0.5f);

    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::PhysicJoystickV2);
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Frame();
    play.Picture("bottom-action-gamepad");
    play.Press(pad, PadButton::B);
    EXPECT_EQ(done, "Trim");
    bar.ReleaseAction(early);
    EXPECT_EQ(shown(), "");
}

// Its left end lies where the joystick comes to the thumb.
TEST(BottomAction, AnswersAThumbFromEndToEnd) {
    Engine::Options options;
    options.phone = true;
    Play play("", options);
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    int presses = 0;
    Ref<Object> owner = Object::Create("Plant");
    DropButtonManager::instance->RequestAction(owner, "Water", [&presses] { ++presses; }, 60);
    play.Run(0.5f);
    Rect button = play.Find("BottomAction/Safe/Place/Action")->Get<RectTransform>()->WorldRect();
    // Near the left end, in the middle and near the right end, at one height; three taps must give
    // exactly three presses.
    for (float place : {0.1f, 0.5f, 0.9f}) {
        play.Tap({button.x + button.width * place, button.Center().y});
        play.Run(0.3f);
    }
    EXPECT_EQ(presses, 3);
}
