/*
 * Works through a page of all interface controls with mouse, finger, keyboard and gamepad,
 * expecting the same results from each. The fixture hides the differences: Use points at a control
 * or walks the selection to it and confirms, and Go sends an arrow by key or by pad. One long test
 * runs once for each device and goes down the page in order, so every section starts from what the
 * one before left behind. Separate tests cover languages, an upright window and the progress bar.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScreenKeyboard.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/window/Screen.h"
#include "tests/support/Play.h"

namespace {

enum class Hand { Mouse, Finger, Keyboard, Gamepad };

// The page with every control, worked the way a person does it with one kind of device.
class ControlsPage : public testing::TestWithParam<Hand> {
protected:
    Play play{"Controls", {.width = 1600, .height = 900}};
    // Stays null unless the gamepad is the hand under test; Go takes that as the sign to use keys.
    Controller* pad = nullptr;

    void SetUp() override {
        // The pad is connected before the first frames run, so the page knows it from the start.
        if (GetParam() == Hand::Gamepad) pad = &Controllers::Connect("pad", "Pad");
        play.Run(0.1f);
    }

    template <class T>
    Ref<T> Get(const std::string& path) {
        Ref<Object> object = play.Find("Page/Window/" + path);
        // EXPECT and not ASSERT, because a fatal assertion can only stand in a function that
        // returns nothing. The path is printed to show which control is missing.
        EXPECT_TRUE(object) << path;
        return object->Get<T>();
    }
    static Vector2 Middle(const Ref<Control>& control) {
        return RectTransform::Of(*control->object)->WorldRect().Center();
    }

    void Go(Key key, PadButton button) { pad ? play.Press(*pad, button) : play.Press(key); }

    // Moves the selection there by arrows, always along the longer way first.
    void MoveTo(const Ref<Control>& control) {
        Ref<EventSystem> events = EventSystem::Current();
        // Without a selection there is no place to measure from, so one press down has to create
        // it first.
        if (!events->Selected()) Go(Key::Down, PadButton::Down);
        // The limit turns a control that cannot be reached into a failed check below instead of an
        // endless loop. The way is measured anew at each step, since a scrolling list moves its
        // rows.
        for (int steps = 0; steps < 40 && events->Selected() != control->object; ++steps) {
            Vector2 way = Middle(control) - Middle(events->Selected()->Get<Control>());
            Ref<Object> before = events->Selected();
            auto step = [&](bool across) {
                if (across)
                    way.x > 0 ? Go(Key::Right, PadButton::Right) : Go(Key::Left, PadButton::Left);
                else
                    way.y > 0 ? Go(Key::Up, PadButton::Up) : Go(Key::Down, PadButton::Down);
            };
            // Sliders use left and right themselves.
            bool across = std::fabs(way.x) > 300 && !before->Get<Slider>();
            // Sideways comes first only when more than 300 are left that way. A way of (400, -50)
            // goes right, but (120, -50) goes down, because the y of the screen grows upwards.
            step(across);
            // Nothing lay in that direction, so the other axis is tried in the same turn;
            // otherwise the loop would repeat the useless step until its limit.
            if (events->Selected() == before) step(!across);
            play.Run(0.3f);   // a list scrolls there
        }
        EXPECT_EQ(events->Selected(), control->object) << control->object->name;
    }

    // On the keyboard that is on the screen, sign by sign, with nothing but the gamepad.
    void TypeByPad(const std::vector<std::string>& signs) {
        Ref<Object> keyboard = play.Find("Keyboard(Clone)");
        ASSERT_TRUE(keyboard);
        auto middle = [](const Ref<Object>& key) { return RectTransform::Of(*key)->WorldRect().Center(); };
        for (const std::string& sign : signs) {
            Ref<Object> goal;
            // The keys are searched again for each sign because their faces change: "V" is there
            // only after "⇧", and "e" only once the capital has been typed. The label sits inside
            // its key, so the parent is the goal.
            for (const Ref<Label>& face : keyboard->GetAllBelow<Label>()) {
                if (face->Text() == sign) goal = face->object->Parent();
            }
            ASSERT_TRUE(goal) << sign;
            // The marker is a child of the key it stands on, so its parent tells the current key.
            Ref<Object> marker = keyboard->GetBelow<ScreenKeyboard>()->marker->object;
            for (int steps = 0; steps < 20 && marker->Parent() != goal; ++steps) {
                Vector2 way = middle(goal) - middle(marker->Parent());
                // First to the right row, then along it. Centres up to 10 apart in height count as
                // the same row.
                play.Press(*pad, std::fabs(way.y) > 10 ? (way.y > 0 ? PadButton::Up : PadButton::Down)
                                                       : (way.x > 0 ? PadButton::Right : PadButton::Left));
            }
            play.Press(*pad, PadButton::A);
        }
    }

    void Use(const Ref<Control>& control) {
        switch (GetParam()) {
            case Hand::Mouse:
                return play.Click(Middle(control));
            case Hand::Finger:
                return play.Tap(Middle(control));
            default:
                // Keyboard and gamepad cannot point, so they have to bring the selection there
                // before confirming.
                MoveTo(control);
                Go(Key::Enter, PadButton::A);
        }
    }
};

}

TEST_P(ControlsPage, EverythingCanBeWorked) {
    int dug = 0, locked = 0, eaten = 0;
    auto dig = Get<Button>("Left/Buttons/Go"), off = Get<Button>("Left/Buttons/Off");
    dig->clicked.Add([&] { ++dug; });
    off->clicked.Add([&] { ++locked; });
    Use(dig);
    EXPECT_EQ(dug, 1);
    // Only a pointer can try the disabled button. MoveTo would fail for the others, as it insists
    // that the control becomes the selected one.
    if (GetParam() == Hand::Mouse || GetParam() == Hand::Finger) Use(off);
    EXPECT_EQ(locked, 0);

    auto vibration = Get<Toggle>("Left/Vibration/Switch");
    Use(vibration);
    EXPECT_TRUE(vibration->IsOn());
    Use(vibration);
    EXPECT_FALSE(vibration->IsOn());

    auto music = Get<Slider>("Left/Music/Slider"), speed = Get<Slider>("Left/Speed/Slider");
    Rect line = RectTransform::Of(*music->object)->WorldRect(), steps = RectTransform::Of(*speed->object)->WorldRect();
    if (GetParam() == Hand::Mouse) {
        // A click on the line sets the value at once: nine tenths of its width give about 0.9. The
        // stepped slider is clicked 4 short of its end and has to settle on its last step, 5.
        play.Click({line.x + line.width * 0.9f, line.Center().y});
        play.Click({steps.x + steps.width - 4, steps.Center().y});
    } else if (GetParam() == Hand::Finger) {
        play.Drag({line.x + line.width * 0.6f, line.Center().y}, {line.x + line.width * 0.9f, line.Center().y});
        // The finger leaves the slider by 200, and the value must stop at the end of the range.
        play.Drag(steps.Center(), {steps.x + steps.width + 200, steps.Center().y});
    } else {
        MoveTo(music);
        // Six presses for the one and three for the other lead to the values that the pointers
        // set. The tolerance of 0.1 leaves room for the size of a step.
        for (int i = 0; i < 6; ++i) Go(Key::Right, PadButton::Right);
        MoveTo(speed);
        for (int i = 0; i < 3; ++i) Go(Key::Right, PadButton::Right);
    }
    EXPECT_NEAR(music->Value(), 0.9f, 0.1f);
    EXPECT_EQ(speed->Value(), 5);

    auto name = Get<TextInput>("Left/Name/Field");
    Use(name);
    EXPECT_TRUE(name->Editing());
    if (GetParam() == Hand::Gamepad) {
        // The x is typed and taken back, and the sign after it is a space, so "Ve 7" remains.
        TypeByPad({"⇧", "V", "e", "x", "⌫", "␣", "7"});
        EXPECT_EQ(name->Text(), "Ve 7");
        ASSERT_TRUE(play.Picture("controls-keyboard"));
        std::string submitted;
        // Added just before the confirming key, so the text it receives comes from that key.
        name->submitted.Add([&](const std::string& text) { submitted = text; });
        TypeByPad({"✓"});
        EXPECT_EQ(submitted, "Ve 7");
    } else if (GetParam() == Hand::Finger) {
        Ref<ScreenKeyboard> keyboard = play.Find("Keyboard(Clone)")->Get<ScreenKeyboard>();
        // The first label in the first row is the key "1".
        play.Tap(keyboard->panel->object->FindChild("Row")->GetBelow<Label>()->Rectangle().WorldRect().Center());
        EXPECT_EQ(name->Text(), "1");
        // Text from a real keyboard goes on after what was tapped, and the one on the screen has
        // to leave without ending the editing.
        play.Type("b");   // a real keyboard turns up
        EXPECT_EQ(name->Text(), "1b");
        EXPECT_FALSE(play.Find("Keyboard(Clone)"));
        // A tap beside the page's controls ends the editing for the finger, as the click further
        // down does for the mouse.
        play.Tap({10, 10});
    } else {
        if (GetParam() == Hand::Mouse) {   // and by mouse alone, for who wants to
            ASSERT_TRUE(play.Picture("controls-letters"));
            play.Click(RectTransform::Of(*name->letters)->WorldRect().Center());
            play.Click(play.Find("Keyboard(Clone)/Panel/Row")->GetBelow<Label>()->Rectangle().WorldRect().Center());
            EXPECT_EQ(name->Text(), "1");
            // Clears the "1", so that the full length is free for the next text.
            play.Press(Key::Backspace);
        }
        play.Type("Zażółć gęślą jaźń");
        play.Press(Key::Backspace);
        // The space counts too: "Zażółć gęślą" has 12 signs but 19 bytes in UTF-8. A limit in
        // bytes would cut earlier, and Backspace has to remove both bytes of the "ą".
        EXPECT_EQ(name->Text(), "Zażółć gęśl");   // twelve letters, less one
        GetParam() == Hand::Mouse ? play.Click({10, 10}) : play.Press(Key::Enter);
    }
    EXPECT_FALSE(name->Editing());
    EXPECT_FALSE(play.Find("Keyboard(Clone)"));

    // The two share a group, so switching one on switches the other off.
    auto calm = Get<Toggle>("Left/Mood/Calm"), wild = Get<Toggle>("Left/Mood/Wild");
    Use(wild);
    EXPECT_TRUE(wild->IsOn());
    EXPECT_FALSE(calm->IsOn());

    auto perks = Get<Carousel>("Choice/Perks");
    // Two forward and one back lead from the first perk, 0, to 1.
    for (const char* arrow : {"Next", "Next", "Back"}) Use(Get<Button>(std::string("Choice/") + arrow));
    EXPECT_EQ(perks->Selected(), 1);

    // The last row of the list has to be scrolled to. Pulling a list by a row does not press the row.
    auto first = Get<Button>("List/View/Rows/Water"), last = Get<Button>("List/View/Rows/Meat");
    // Both rows raise the same counter. A drag that pressed the first row would show at once, and
    // the final 1 can only come from the last.
    first->clicked.Add([&] { ++eaten; });
    last->clicked.Add([&] { ++eaten; });
    if (GetParam() == Hand::Mouse) {
        // The wheel turns what is under the pointer, so the pointer goes over the list first. Each
        // notch gets its own frame.
        Input::PointerMovedTo(Middle(first));
        for (int i = 0; i < 20; ++i) {
            Input::WheelTurned(-1);
            play.Frame();
        }
    } else if (GetParam() == Hand::Finger) {
        // Pulling up by 420 brings the lower rows into view. The second that follows lets the list
        // come to rest before the last row is tapped.
        play.Drag(Middle(first), Middle(first) + Vector2(0, 420));
        play.Run(1);
        EXPECT_EQ(eaten, 0);
    }
    Use(last);
    EXPECT_EQ(eaten, 1);
    // Position 0 is the lower end, reached by wheel, by drag or by following the selection.
    EXPECT_NEAR(Get<ScrollView>("List")->VerticalPosition(), 0, 0.05f);
    // The message after << is evaluated only when the check fails, so front is never asked of an
    // empty log.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

INSTANTIATE_TEST_SUITE_P(Hands, ControlsPage,
                         testing::Values(Hand::Mouse, Hand::Finger, Hand::Keyboard, Hand::Gamepad));

TEST(ControlsPagePicture, InBothLanguagesAndOnAnUprightPhone) {
    Play play("Controls", {.width = 1600, .height = 900});
    play.Run(0.2f);
    EXPECT_TRUE(play.Picture("controls-en"));
    Language::Set("Polish");
    play.Press(Key::Down);
    play.Press(Key::Down);
    // The next row, though its switch stands aside.
    EXPECT_EQ(EventSystem::Current()->Selected(), play.Find("Page/Window/Left/Vibration/Switch"));
    // The page was already open when the language changed, so its labels must follow without being
    // loaded again.
    EXPECT_EQ(play.Find("Page/Window/Title")->Get<Label>()->Text(), "Sterowanie");
    play.Run(0.3f);
    EXPECT_TRUE(play.Picture("controls-pl"));

    auto areaOf = [&](const char* part) { return RectTransform::Of(*play.Find(std::string("Page/Window/") + part))->WorldRect(); };
    Rect wide = areaOf("Left");
    Screen::SetSize(1080, 2340);
    play.Run(0.2f);
    EXPECT_TRUE(play.Picture("controls-upright"));
    // Side by side becomes one below the other: the upper edge of the list lies under the lower
    // edge of the left part.
    EXPECT_LT(areaOf("List").Max().y, areaOf("Left").y);
    EXPECT_GT(areaOf("Left").width, 800);
    Screen::SetSize(1600, 900);
    play.Frame();
    // Compared exactly, so turning the window back must leave no trace of the upright arrangement.
    EXPECT_EQ(areaOf("Left"), wide);
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

TEST(ProgressBars, ShowTheirPlaceInARangeThatMayBeTurnedRound) {
    Play play;
    Ref<Object> object = Object::Create("Bar");
    Ref<SpriteRenderer> sprite = object->Add<SpriteRenderer>();
    sprite->size = {4, 1};
    Ref<ProgressBar> bar = object->Add<ProgressBar>();
    bar->sprite = sprite;
    // Called directly, after the sprite and its size of 4 are set, because the values below are
    // read before any frame has run.
    bar->OnCreate();
    bar->SetRange(100, 0);   // hunger: full when it is 0
    // The share is (25 - 100) / (0 - 100) = 0.75, and three quarters of the width of 4 are 3.
    bar->Set(25);
    EXPECT_FLOAT_EQ(sprite->size.x, 3);
    Time::SetScale(0);
    // The goal is the empty end. After a tenth of a second the bar is on its way but not there,
    // although game time stands still.
    bar->MoveTo(100);
    play.Run(0.1f);
    EXPECT_GT(sprite->size.x, 0.1f);
    EXPECT_LT(sprite->size.x, 2.5f);
    // Hiding and showing ends the movement at its goal, so the bar is empty at once.
    bar->Hide();
    bar->Show();
    EXPECT_FLOAT_EQ(sprite->size.x, 0);
    // A range without length would divide by zero; the bar is expected to stay empty.
    bar->SetRange(5, 5);
    EXPECT_FLOAT_EQ(sprite->size.x, 0);
}
