/*
 * Checks the message window and the short texts on a small stage, without the title or the ship.
 * WindowGame sets up an EventSystem, a GameMenager and the two loaders through which it opens
 * these windows. The tests ask the GameMenager for a window, let some time run, press something,
 * and read what the callbacks wrote down. Both windows are reached through a static instance,
 * which is there only while they are open, so a Run has to come between asking and looking.
 */
#include <gtest/gtest.h>

#include "engine/time/TimeScale.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/flow/GameMenager.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/ui/windows/WindowTwoBtn_UI.h"
#include "tests/support/Play.h"

namespace {

struct WindowGame : Play {
    Ref<GameMenager> flow;

    explicit WindowGame(Engine::Options options = {}) : Play("", options) {
        Object::Create("Events")->Add<EventSystem>();
        flow = Object::Create("Flow")->Add<GameMenager>();
        flow->WindowTwoBtn_UI = Loader("WindowTwoBtn_UI");
        flow->UI_ShowInfoLoader = Loader("UI_ShortInfo");
    }
    static Ref<InGameUILoader> Loader(const std::string& scene) {
        Ref<InGameUILoader> loader = Object::Create(scene)->Add<InGameUILoader>();
        loader->ScenName = scene;
        return loader;
    }
    // A Press declared here hides those of Play; the using line below brings them back, so that
    // keys can still be pressed.
    void Press(const Ref<CustomButton>& button) { Click(RectTransform::Of(*button->object)->WorldCenter()); }
    using Play::Press;
};

}

// The half speed set at the start tells a restored scale from one that is merely set to 1. The
// order of the words in told shows which callback ran first.
TEST(MessageWindow, ClosesBeforeItsAnswerActsAndTheTimeGoesOnAsBefore) {
    WindowGame play;
    TimeScale::SetNow(0.5f);
    std::string told;
    ASSERT_TRUE(play.flow->Window2ButtonsInfo("Title", "A question?", "Yes", "No", [&] { told += "yes "; }, [&] { told += "no "; },
                                              [&] { told += "closed"; }));
    // A second message is refused while one is open, and its callback must not run: the word never
    // would show up in told.
    EXPECT_FALSE(play.flow->WindowOneButtonOneText("Other", "", "OK", [&] { told += "never"; }));
    play.Run(0.3f);
    // Time almost stands still behind the window, but isn't zero.
    EXPECT_FLOAT_EQ(Time::Scale(), 0.001f);
    EXPECT_TRUE(WindowTwoBtn_UI::instance->BtnRight->_button->IsSelected());   // keys can answer at once
    EXPECT_TRUE(play.Picture("message"));
    play.Press(WindowTwoBtn_UI::instance->BtnRight);
    play.Run(0.3f);
    EXPECT_EQ(told, "yes closed");
    EXPECT_FLOAT_EQ(Time::Scale(), 0.5f);
    EXPECT_FALSE(play.IsOpen("WindowTwoBtn_UI"));
    // The window restored 0.5, so the test itself goes back to 1.
    TimeScale::SetNow(1);
}

// The first Escape comes while a short text lies over the window and must leave it open. The
// second comes after the text has gone and closes it: the closing callback runs, and neither
// answer does.
TEST(MessageWindow, EscapeAnswersNothingAndOnlyOnTop) {
    WindowGame play;
    std::string told;
    play.flow->Window2ButtonsInfo("Title", "A question?", "Yes", "No", [&] { told += "yes "; }, [&] { told += "no "; }, [&] { told += "closed"; });
    play.Run(0.2f);
    play.flow->OpenShowInfoOpisTop("Something lies over it", false);
    play.Run(0.2f);
    play.Press(Key::Escape);
    play.Run(0.2f);
    EXPECT_TRUE(play.IsOpen("WindowTwoBtn_UI"));
    play.Run(3);   // the short text goes by itself
    EXPECT_FALSE(play.IsOpen("UI_ShortInfo"));
    play.Press(Key::Escape);
    play.Run(0.2f);
    EXPECT_EQ(told, "closed");
}

// Each state gets a game of its own, so no window is left over from the state before. Only Menu
// may show the Night.
TEST(MessageWindow, StandsBeforeTheNightOnlyWhileThereIsNoPlace) {
    using enum GameMenager::GameState;
    for (const auto state : {Menu, GamePlay, ShowOnlyKasa, MapaLeveli}) {
        WindowGame play;
        play.flow->CurrentGameStateT = state;
        play.flow->WindowOneButtonOneText("Title", "A text", "OK", nullptr);
        play.Run(0.2f);
        EXPECT_EQ(WindowTwoBtn_UI::instance->Night->Active(), state == Menu);
    }
}

// First the two columns must not overlap and must be equally wide. Then 60 lines are put into the
// open window, which has to fit its panel to them by itself and stay between 0 and 720.
TEST(MessageWindow, TwoTextsStandSideBySideAndLongOnesFitTheScreen) {
    WindowGame play;
    std::string longText;
    for (int i = 0; i < 60; ++i) longText += "Crew " + std::to_string(i) + ", zone 3, coins 800\n";
    play.flow->WindowWithTwoTextAndTwoButtons("Cloud Save", "Choose which data to keep:", "Local:\nCrew: 5\nZone: 2\nCoins: 800",
                                              "Cloud:\nCrew: 7\nZone: 3\nCoins: 1500", "Use Local", "Use Cloud", nullptr, nullptr);
    play.Run(0.2f);
    play.Picture("message-two");
    Ref<WindowTwoBtn_UI> window = WindowTwoBtn_UI::instance;
    Rect left = RectTransform::Of(*window->TextLeft->object)->WorldRect(), right = RectTransform::Of(*window->TextRight->object)->WorldRect();
    EXPECT_LT(left.Max().x, right.x);
    EXPECT_FLOAT_EQ(left.width, right.width);
    window->TextRight->SetText(longText);
    play.Run(0.2f);
    Rect panel = window->Tlo->WorldRect();
    EXPECT_GT(panel.y, 0);
    EXPECT_LT(panel.Max().y, 720);
}

// The callback always comes, whether there is a question or not. At level 3 nothing is asked and
// it runs at once, giving 1. At level 4 the window opens, and it waits for the left button, giving
// 2. Asked again at the same level, it runs at once, giving 3.
TEST(MessageWindow, TheStoreIsAskedForOnce) {
    Engine::Options phone;
    phone.phone = true;
    WindowGame play(phone);
    Ref<DataCr> data = Object::Create("Data")->Add<DataCr>();
    int finished = 0;
    data->InstDataKlas->Level = 3;
    play.flow->AskForRateApp([&] { ++finished; });
    EXPECT_EQ(finished, 1);
    data->InstDataKlas->Level = 4;
    play.flow->AskForRateApp([&] { ++finished; });
    play.Run(0.2f);
    EXPECT_EQ(finished, 1);
    play.Press(WindowTwoBtn_UI::instance->BtnLeft);
    play.Run(0.2f);
    EXPECT_EQ(finished, 2);
    play.flow->AskForRateApp([&] { ++finished; });
    EXPECT_EQ(finished, 3);
}

// The second text comes 2 after the first and is looked at 2 later, when the first would have run
// out by itself: the end of the old one must not take the new one away. After 3.5 the second has
// to be gone too.
TEST(ShortTexts, ANewOneTakesThePlaceOfTheOld) {
    WindowGame play;
    play.flow->OpenShowInfoOpisTop("First", false);
    play.Run(2);
    play.flow->OpenShowInfoOpisMiddle("Second, and this one is a good deal longer than the first", true);
    play.Run(2);
    ASSERT_TRUE(UI_ShortInfo::instance);
    EXPECT_FALSE(UI_ShortInfo::instance->OpisTextSizeUp->object->ActiveSelf());
    EXPECT_TRUE(UI_ShortInfo::instance->OpisTextSizeMiddle->object->ActiveSelf());
    play.Picture("short-text");
    play.Run(1.5f);
    EXPECT_FALSE(UI_ShortInfo::instance);
}

// The phone starts flat, so the first turn is to upright and the second back.
TEST(ShortTexts, StayInTheirBoxOnATurnedPhone) {
    WindowGame play(FlatPhone());
    play.flow->OpenShowInfoOpisDown("Every 10 seconds a rocket flies at an enemy, and at whoever stands beside him", true);
    for (auto turn : {HoldUpright, HoldFlat}) {
        play.Run(0.5f);
        turn();
        // Just one frame after the turn: the box has to fit at once, not after a while.
        play.Frame();
        TextSize& box = *UI_ShortInfo::instance->OpisTextSizeDown;
        // The height needed is worked out for the width that the text has now, as a narrower box
        // breaks it into more lines.
        EXPECT_GT(box._rectTransform->Size().y, box.Text->PreferredHeight(box.Text->Rectangle().Size().x));
    }
}
