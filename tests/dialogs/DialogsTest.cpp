/*
 * Drives dialogs as a player would, with clicks, keys and passing time, and checks the answers,
 * the order of callbacks and what is on the screen. Builders describe a request, Dialogs shows or
 * queues it, and the result comes back through a task, the dialog's own callback and the global
 * closing event. The flow fixture writes both callbacks into one list, so their order can be
 * compared as a whole. After most actions a test calls Settle, because opening and closing take
 * some time.
 */
#include "game/dialogs/core/Dialogs.h"

#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/time/TimeScale.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/window/Screen.h"
#include "game/dialogs/core/DialogPauseHandler.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogView.h"
#include "tests/support/Play.h"

namespace {

using Reasons = std::vector<std::string>;

// The names stand in the order of the enumeration, whose value is used as the index. A new reason
// needs its name at the same position, since nothing checks the range.
const char* NameOf(DialogCloseReason reason) {
    const char* const names[] = {"Button",   "CloseButton", "Escape",         "Backdrop",
                                 "Replaced", "AutoClose",   "CancelledByCode"};
    return names[static_cast<int>(reason)];
}

class DialogFlow : public testing::Test {
protected:
    // Declared before play and therefore destroyed after it, so a callback that runs while the
    // engine shuts down still finds the list. An empty button id leaves two spaces in an entry, as
    // in "open  Replaced".
    Reasons heard;   // "id button reason", in order
    Play play{"", {.width = 1600, .height = 900}};

    void SetUp() override {
        Dialogs::DialogClosed.Add([this](const DialogResult& result) { heard.push_back("closed " + result.DialogId); });
    }
    // The title equals the id, which lets Shown tell which dialog is open. The builder is returned
    // unfinished, so a test can add its own rules before showing it.
    DialogBuilder Ask(const std::string& id) {
        return Dialogs::Create(id)
            .Title(id)
            .Button("ok", "OK")
            .Button("no", "No")
            .OnClosed([this](const DialogResult& result) {
                heard.push_back(result.DialogId + " " + result.ButtonId + " " + NameOf(result.CloseReason));
            });
    }
    void Settle() { play.Run(0.5f); }
    // Gives an empty string when no object named Title exists, which the tests read as no dialog
    // being open.
    std::string Shown() {
        Ref<Object> title = play.Find("Title");
        return title ? title->Get<Label>()->Text() : "";
    }
    void PressButton(const std::string& id) {
        Ref<Object> button = play.Find("Button_" + id);
        // A failed ASSERT leaves only this helper, not the test that called it, so the test goes
        // on with the button unpressed.
        ASSERT_TRUE(button) << id;
        play.Click(RectTransform::Of(*button)->WorldRect().Center());
        Settle();
    }
};

// Counts what it is told.
class Pauses : public IDialogPauseHandler {
public:
    std::string calls;
    void Pause() override { calls += "P"; }
    void Resume() override { calls += "R"; }
};

}

// --- Describing a dialog

TEST(DialogBuilders, NormaliseWhatTheyAreGiven) {
    EXPECT_EQ(Dialogs::Create("  ").Build()->Id, "dialog");
    EXPECT_EQ(Dialogs::Group("").Build()->Id, "dialog_group");
    // The limits are given the wrong way round, 5 and 1, and get swapped. The value 9 then comes
    // down to the upper limit of 5.
    auto slider = DialogSectionSpec::SliderSection("s", "", 9, {}, 5, 1);
    EXPECT_EQ(slider->SliderMin, 1);
    EXPECT_EQ(slider->SliderMax, 5);
    EXPECT_EQ(slider->SliderValue, 5);
    // Each entry holds the options, the index asked for and the index kept. Without options there
    // is nothing to select, which is -1; otherwise the index is brought to the nearest end, so 7
    // of three options becomes 2.
    const std::tuple<std::vector<std::string>, int, int> selectors[] = {
        {{}, 2, -1}, {{"a", "b", "c"}, 7, 2}, {{"a", "b", "c"}, -4, 0}};
    for (auto& [options, index, kept] : selectors)
        EXPECT_EQ(DialogSectionSpec::SelectorSection("s", "", options, index)->SelectorIndex, kept);
    // Two negative delays mean no random opening and stay -1. Otherwise the lower one is raised to
    // at least 0 and the upper one to at least the lower: 0.3 and 0.1 become 0.3 and 0.3, while -1
    // and 0.2 become 0 and 0.2.
    const std::tuple<float, float, float, float> delays[] = {
        {-1, -1, -1, -1}, {0.3f, 0.1f, 0.3f, 0.3f}, {-1, 0.2f, 0, 0.2f}, {0.2f, -1, 0.2f, 0.2f}};
    for (auto [min, max, low, high] : delays) {
        auto group = Dialogs::Group("g").OpenRandom(min, max).Build();
        EXPECT_EQ(group->OpenRandomDelayMin, low);
        EXPECT_EQ(group->OpenRandomDelayMax, high);
    }
}

TEST(DialogBuilders, ARequiredChoiceLeavesNoOtherWayOut) {
    // RequireChoice comes last and has to undo what the calls before it allowed. An automatic
    // closing delay of 0 means that there is none.
    auto request = Dialogs::Create("a").CloseButton().AutoClose(3).CloseOnBackdrop().RequireChoice().Build();
    EXPECT_FALSE(request->ShowCloseButton || request->Behavior->CloseOnEscape || request->Behavior->CloseOnBackdrop ||
                 request->Behavior->AllowNoButtons);
    EXPECT_EQ(request->Behavior->AutoCloseDelay, 0);
    auto early = Dialogs::Create("early").CloseButton().Build(), late = Dialogs::Create("late").CloseButton().Build();
    // One card is added before the rule and one after it, and both must obey. The group changes
    // the very requests it was given, which is why they can be checked through the pointers kept
    // here.
    Dialogs::Group("g").Add(early).RequireChoice().Add(late);
    for (const auto& card : {early, late})
        EXPECT_TRUE(card->RequireChoice && !card->ShowCloseButton && !card->Behavior->CloseOnEscape);
}

TEST(DialogBuilders, MisuseThrowsAndChangesNothing) {
    DialogBuilder dialog = Dialogs::Create("a").Text("only text");
    EXPECT_THROW(dialog.RowDetails("more"), std::logic_error);
    EXPECT_THROW(dialog.Button([](DialogButtonBuilder& button) { button.Label("no id"); }), std::logic_error);
    EXPECT_THROW(dialog.ComparisonChoice({}, [](DialogComparisonColumnBuilder&) {}), std::invalid_argument);
    EXPECT_THROW(dialog.Prefab(nullptr), std::invalid_argument);
    // Only the text section is left, so the failed calls added no half-made row or button. The
    // builder also stays usable after Build, as the next call shows.
    EXPECT_EQ(dialog.Build()->Sections.size() + dialog.Build()->Buttons.size(), 1u);
    dialog.Button([](DialogButtonBuilder& button) { button.Id("go"); });
    // A button without a label shows its id.
    EXPECT_EQ(dialog.Build()->Buttons[0]->Label, "go");
}

// --- One at a time

TEST_F(DialogFlow, TheNextWaitsUntilTheFirstIsAnswered) {
    Task<DialogResult> answer = Ask("first").ShowAsync();
    Ask("second").Show();
    Ask("impatient").Queue(false).Show();
    Settle();
    EXPECT_EQ(Shown(), "first");
    PressButton("ok");
    ASSERT_TRUE(answer.Done());
    EXPECT_TRUE(answer.Result().Is("ok"));
    EXPECT_EQ(Shown(), "second");
    // The one that may not wait is cancelled at once, as another is open. It was never shown, so
    // only its own callback runs and no "closed" entry follows. For a shown dialog the own
    // callback comes before the global event.
    EXPECT_EQ(heard, (Reasons{"impatient  CancelledByCode", "first ok Button", "closed first"}));
}

TEST_F(DialogFlow, AReplacingOneGoesBeforeTheQueue) {
    Ask("open").Show();
    Ask("queued").Show();
    Settle();
    Ask("urgent").ReplaceCurrent().Show();
    // Checked before any time has passed: the replaced dialog reports its end within the call to
    // Show. The replacing one then opens ahead of the one that was already waiting.
    EXPECT_EQ(heard, (Reasons{"open  Replaced", "closed open"}));
    Settle();
    EXPECT_EQ(Shown(), "urgent");
    PressButton("no");
    EXPECT_EQ(Shown(), "queued");
    Ask("another").Show();
    Dialogs::CloseAll();
    Settle();
    EXPECT_EQ(Shown(), "");
    // CloseAll cancels the waiting dialogs before it closes the open one. In the other order the
    // next in the queue could open in between.
    EXPECT_EQ(Reasons(heard.end() - 3, heard.end()),
              (Reasons{"another  CancelledByCode", "queued  CancelledByCode", "closed queued"}));
}

TEST_F(DialogFlow, OneCanOpenAnotherFromItsCallback) {
    Dialogs::Confirm("Sure?", "Really?", [this] { Ask("next").Show(); });
    Settle();
    EXPECT_EQ(Shown(), "Sure?");
    PressButton("confirm");
    EXPECT_EQ(Shown(), "next");
}

TEST_F(DialogFlow, EscapeBackdropAndTimeLeadOutWhereTheyMay) {
    Task<DialogResult> confirmation = Dialogs::Confirm("Leave?", "");
    Settle();
    play.Press(Key::Escape);
    Settle();
    // Escape counts as pressing the confirmation's cancel button, so the caller gets a button id
    // and not just a closing reason.
    EXPECT_TRUE(confirmation.Result().Is("cancel"));

    Task<DialogResult> backdrop = Ask("b").CloseOnBackdrop().ShowAsync();
    Settle();
    // A point near the corner of the 1600 by 900 screen, well away from the dialog in the middle.
    play.Click({20, 20});
    Settle();
    EXPECT_EQ(backdrop.Result().CloseReason, DialogCloseReason::Backdrop);

    Task<DialogResult> required = Ask("r").RequireChoice().ShowAsync();
    Settle();
    play.Press(Key::Escape);
    play.Click({20, 20});
    play.Run(5);
    EXPECT_FALSE(required.Done());
    // The required dialog has to be answered, or it would stay open and keep the next one waiting
    // in the queue.
    PressButton("ok");

    // With the game's time stopped the delay still has to run, so it counts real time: open after
    // 1.9 s, gone by 2.4 s for a delay of 2 s.
    TimeScale::SetNow(0);
    Task<DialogResult> timed = Dialogs::Create("t").Text("Saved").TopBanner().AutoClose(2).ShowAsync();
    play.Run(1.9f);
    EXPECT_FALSE(timed.Done());
    play.Run(0.5f);
    EXPECT_EQ(timed.Result().CloseReason, DialogCloseReason::AutoClose);
    TimeScale::SetNow(1);
}

TEST_F(DialogFlow, TheGameStandsStillAndGoesOnAtItsOwnPace) {
    TimeScale::SetNow(0.5f);
    Ask("pausing").Pause().Show();
    EXPECT_EQ(Time::Scale(), 0);
    Settle();
    PressButton("ok");
    // The pause puts back the scale it found, 0.5, and not simply 1.
    EXPECT_EQ(Time::Scale(), 0.5f);
    TimeScale::SetNow(1);

    auto pauses = std::make_shared<Pauses>();
    Dialogs::Configure(nullptr, pauses);
    Ask("a").Pause().Show();
    Ask("b").Pause().Show();
    Settle();
    PressButton("ok");
    PressButton("ok");
    // Each dialog pauses when it opens and resumes when it closes. A waiting one doesn't pause
    // yet, otherwise the calls would begin with PP.
    EXPECT_EQ(pauses->calls, "PRPR");
    Ask("left open").Pause().Show();
    Ask("left waiting").Show();
    heard.clear();
    // Stopping the engine cancels the waiting dialog first, then closes the open one and resumes
    // the game, so no pause is left without its end.
    Engine::Stop();
    EXPECT_EQ(pauses->calls, "PRPRPR");
    EXPECT_EQ(heard, (Reasons{"left waiting  CancelledByCode", "left open  CancelledByCode", "closed left open"}));
}

TEST_F(DialogFlow, SurvivesAViewThatSomebodyDestroys) {
    Ask("gone").Show();
    Ask("next").Show();
    Settle();
    // The view disappears without going through Dialogs. The request must still get its result,
    // and the queue must move on; one entry in the log tells of it.
    Destroy(play.Find("UniversalDialogView"));
    Settle();
    EXPECT_EQ(heard, (Reasons{"gone  CancelledByCode", "closed gone"}));
    EXPECT_EQ(Shown(), "next");
    EXPECT_EQ(play.log.size(), 1u);
}

// --- Buttons and controls

TEST_F(DialogFlow, ASlowActionKeepsTheDialogOpenAndRunsOnce) {
    // Stands for work that ends only when the test calls Answer. Until then the dialog is busy.
    TaskSource<> saved;
    int started = 0;
    Task<DialogResult> answer = Dialogs::Create("save")
                                    .Title("Save")
                                    .Button([&](DialogButtonBuilder& button) {
                                        button.Id("save").Label("Save").OnClickAsync(
                                            [&] {
                                                ++started;
                                                return saved.GetTask();
                                            },
                                            "Saving");
                                    })
                                    .Button("no", "No")
                                    .ShowAsync();
    Settle();
    Vector2 place = RectTransform::Of(*play.Find("Button_save"))->WorldRect().Center();
    // The second click and the press on the other button both come while the action is running.
    // Neither may start it again or close the dialog.
    play.Click(place);
    play.Click(place);
    PressButton("no");
    EXPECT_EQ(started, 1);
    EXPECT_FALSE(answer.Done());
    EXPECT_EQ(play.Find("Button_save")->GetBelow<Label>()->Text(), "Saving");
    saved.Answer();
    Settle();
    EXPECT_TRUE(answer.Result().Is("save"));
}

TEST_F(DialogFlow, AFailedActionLeavesTheDialogUsable) {
    int tries = 0;
    Task<DialogResult> answer = Dialogs::Create("save")
                                    .Title("Save")
                                    .Button([&](DialogButtonBuilder& button) {
                                        button.Id("save").Label("Save").OnClickAsync([&]() -> Task<> {
                                            // Only the first try fails. co_return makes the lambda
                                            // a coroutine, so the exception goes to the promise of
                                            // its Task. The dialog then logs it, puts the button's
                                            // label back and accepts another press.
                                            if (++tries == 1) throw std::runtime_error("the disk is full");
                                            co_return;
                                        });
                                    })
                                    .ShowAsync();
    Settle();
    PressButton("save");
    EXPECT_TRUE(play.LogHas("the disk is full"));
    EXPECT_FALSE(answer.Done());
    EXPECT_EQ(play.Find("Button_save")->GetBelow<Label>()->Text(), "Save");
    PressButton("save");
    EXPECT_TRUE(answer.Done());
}

TEST_F(DialogFlow, SectionsHoldWhatThePlayerChose) {
    std::vector<std::string> changes;
    Ref<TextInput> field;
    auto request =
        Dialogs::Create("all")
            .Title("All")
            .Slider("volume", "Volume", 0.125f,
                    [&](float value) { changes.push_back("slider " + std::to_string(RoundToInt(value * 100))); })
            .Toggle("hints", "Hints", false, [&](bool on) { changes.push_back(on ? "on" : "off"); })
            .Selector("pace", "Pace", {"Calm", "Wild"}, 1,
                      [&](int index, const std::string& option) { changes.push_back(std::to_string(index) + option); })
            .TextInput("name", "Velmor", "", 8, "", [&](Ref<TextInput> made, Ref<Label>) { field = made; })
            .Build();
    Dialogs::Show(request);
    Settle();
    // Setting up the controls with their first values must not be reported as changes by the
    // player.
    EXPECT_TRUE(changes.empty());
    auto middle = [&](const char* name) { return RectTransform::Of(*play.Find(name))->WorldRect().Center(); };
    play.Click(middle("Toggle"));
    // The selector starts at the last of its two options, so Next goes round to index 0.
    play.Click(middle("Next"));
    // Pulled far past the end of the track, the handle stops at 1. The whole drag arrives as one
    // change, so the list has a single slider entry, 100.
    play.Drag(middle("Handle"), middle("Handle") + Vector2(400, 0), 0);
    EXPECT_EQ(changes, (std::vector<std::string>{"on", "0Calm", "slider 100"}));
    // The choices are written back into the request itself, with the sections in the order in
    // which they were added.
    EXPECT_TRUE(request->Sections[1]->ToggleValue);
    EXPECT_EQ(request->Sections[2]->SelectorIndex, 0);
    EXPECT_EQ(request->Sections[0]->SliderValue, 1);
    play.Click(middle("InputField"));
    play.Type(" the second");
    // Six letters were there and eleven are typed, but the limit of 8 holds.
    EXPECT_EQ(field->Text().size(), 8u);
    play.Press(Key::Escape);   // ends the typing, not the dialog
    Settle();
    EXPECT_EQ(Shown(), "All");
    // Leaving the field with Escape also brings back the text from before the typing.
    EXPECT_EQ(field->Text(), "Velmor");
}

TEST_F(DialogFlow, KeysStartAtTheDefaultButtonAndARefreshKeepsTheDialog) {
    auto request = Ask("a").DefaultButton("no").Build();
    Task<DialogResult> answer = Dialogs::ShowAsync(request);
    Settle();
    EXPECT_EQ(EventSystem::Current()->Selected(), play.Find("Button_no"));
    // The id decides whether a refresh is accepted: a request named "b" is refused while "a" is
    // open, and one with the same id takes over its content.
    auto changed = Ask("a").Title("Changed").Build(), other = Ask("b").Build();
    EXPECT_FALSE(Dialogs::RefreshCurrent(other));
    EXPECT_TRUE(Dialogs::RefreshCurrent(changed));
    Settle();
    EXPECT_EQ(Shown(), "Changed");
    play.Press(Key::Enter);
    Settle();
    // The new request names no default button, so Enter now presses the first one, "ok", and no
    // longer "no". The task from the first request still gets the answer.
    EXPECT_TRUE(answer.Result().Is("ok"));
}

TEST_F(DialogFlow, ATurnedPhoneStillShowsTheWholeText) {
    Screen::SetSize(2340, 1080);
    Dialogs::Message("Turn",
                     "This text needs more lines on a phone that is held upright than on one that is held sideways, "
                     "and all of them are shown.");
    Settle();
    Screen::SetSize(700, 1400);
    // The new size needs more than one frame to get through the layout: the text wraps at the new
    // width, and the boxes around it follow its height.
    play.Frame();
    play.Frame();
    Ref<Label> text = play.Find("Content/Text")->Get<Label>();
    Rect shown = RectTransform::Of(*play.Find("Viewport"))->WorldRect(), needed = text->Rectangle().WorldRect();
    EXPECT_GE(text->Rectangle().Size().y + 0.5f, text->PreferredHeight(text->Rectangle().Size().x));
    EXPECT_GE(shown.height + 0.5f, needed.height);
}

TEST_F(DialogFlow, ACardAnswersForItsGroup) {
    std::vector<std::string> clicked;
    Dialogs::ButtonClicked.Add(
        [&](const std::string& dialog, const std::string& button) { clicked.push_back(dialog + "." + button); });
    Task<DialogResult> answer =
        Dialogs::Group("perks").Add(Ask("left")).Add(Ask("right")).CloseSelectedFirst().RequireChoice().ShowAsync();
    Settle();
    play.Press(Key::Escape);
    std::vector<Ref<DialogView>> cards;
    for (const Ref<DialogView>& view : FindAll<DialogView>()) {
        if (view->object->name == "UniversalDialogCard") cards.push_back(view);
    }
    ASSERT_EQ(cards.size(), 2u);
    // Both cards have a button with this name, so it is looked up inside the second card and not
    // in the whole scene.
    Ref<Object> button = cards[1]->object->FindChild("ButtonsHorizontal/Button_ok");
    play.Click(RectTransform::Of(*button)->WorldRect().Center());
    Settle();
    ASSERT_TRUE(answer.Done());
    EXPECT_EQ(answer.Result().DialogId, "right");
    EXPECT_EQ(clicked, std::vector<std::string>{"right.ok"});
    // The group's result carries the id of the chosen card, and only that card's callback runs.
    // The one not chosen is closed without a word.
    EXPECT_EQ(heard, (Reasons{"right ok Button", "closed right"}));
}

TEST(DialogThemes, AStyleIsAlwaysThere) {
    Play play;
    Ref<DialogTheme> theme = DialogTheme::CreateRuntimeDefault();
    // The pressed colour is the normal one darkened by 0.12 in each channel and kept from going
    // below 0: red 0.82 becomes 0.70 and green 0.55 becomes 0.43.
    EXPECT_EQ(theme->GetButtonStyle(DialogButtonStyle::Warning)->PressedColor,
              Color(0.82f - 0.12f, 0.55f - 0.12f, 0, 1));
    Shared<DialogButtonStyleDefinition> danger = theme->GetButtonStyle(DialogButtonStyle::Danger);
    // With an empty entry in front and the wanted style absent, the first one that exists is used,
    // here the danger style.
    theme->ButtonStyles = {{}, danger};
    EXPECT_EQ(theme->GetButtonStyle(DialogButtonStyle::Cancel), danger);
    theme->ButtonStyles = {{}, {}};
    // When no entry is usable the list is filled again with its eight defaults. This call still
    // returns the primary style, whichever was asked for, so it has to come before the size is
    // checked.
    EXPECT_EQ(theme->GetButtonStyle(DialogButtonStyle::Danger)->Style, DialogButtonStyle::Primary);
    EXPECT_EQ(theme->ButtonStyles.size(), 8u);
    Discard(theme);
}
