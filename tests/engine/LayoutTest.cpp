/*
 * Lays out interface elements on a screen of 1000 by 500 and then points, clicks and types at
 * them. Sizes come from anchors, from rows and columns, or from both; a layout settles in
 * play.Frame() or at once through Layout::Rebuild. Input goes through Input, or the helpers of
 * play, to the EventSystem of the fixture, which finds the topmost target under the pointer or the
 * neighbour for an arrow key. A click is counted through the `clicked` event of a button.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "engine/window/Screen.h"
#include "tests/support/Play.h"

// Notes what its carousel tells it.
class TestCell : public Component, public CarouselCell {
public:
    int item = -1;
    bool chosen = false;
    // Cells are used again for other items, so the mark of the item before has to go here.
    void ShowItem(Carousel&, int shown) override {
        item = shown;
        chosen = false;
    }
    void ItemSelected() override { chosen = true; }
    void ItemDeselected() override { chosen = false; }
};
DESCRIBE(TestCell)

namespace {

class Interface : public testing::Test {
protected:
    // The middle of the screen is (500, 250). Tests that click there hit whatever is placed at {0,
    // 0} on the canvas.
    Play play{"", {.width = 1000, .height = 500}};
    Ref<Canvas> canvas = Object::Create("Canvas")->Add<Canvas>();
    Ref<EventSystem> events = Object::Create("Events")->Add<EventSystem>();

    // A new element sits in the middle of its parent, so an anchored position counts from there.
    Ref<RectTransform> Add(Ref<Object> parent, Vector2 size = {100, 100}) {
        Ref<RectTransform> rect = RectTransform::Create("Element", parent);
        rect->SetSizeDelta(size);
        return rect;
    }
    // The Picture gives the pointer something to hit.
    Ref<Button> AddButton(Ref<Object> parent, Vector2 position, Vector2 size = {100, 50}) {
        Ref<RectTransform> rect = Add(parent, size);
        rect->SetAnchoredPosition(position);
        rect->object->Add<Picture>();
        return rect->object->Add<Button>();
    }
    // On the canvas of the fixture these are screen pixels and can be passed straight to Click,
    // Tap or Drag.
    static Vector2 Middle(const Ref<Component>& component) {
        return RectTransform::Of(*component->object)->WorldRect().Center();
    }
};

using RectTransforms = Interface;
using Layouts = Interface;
using Pointers = Interface;

}

TEST_F(RectTransforms, EveryValueFollowsTheOthersTheParentAndTheScreen) {
    Ref<RectTransform> panel = Add(canvas->object);
    panel->SetAnchors({0.5f, 0}, {1, 1});
    // Offsets count from the anchors: x runs from 500 + 10 to 1000 - 30, which is 460 wide, and y
    // from 20 to 460, which is 440 high. SizeDelta is the size less the span of the anchors, 460 -
    // 500 and 440 - 500.
    panel->SetOffsets({10, 20}, {-30, -40});
    EXPECT_EQ(panel->Size(), Vector2(460, 440));
    EXPECT_EQ(panel->WorldRect(), Rect(510, 20, 460, 440));
    EXPECT_EQ(panel->SizeDelta(), Vector2(-40, -60));

    Ref<RectTransform> corner = Add(panel->object, {50, 60});
    // The upper right corner of the element goes to that of the panel, (970, 460), moved by (-5,
    // -6). Less its size of 50 by 60 it begins at (915, 394).
    corner->Pin({1, 1}, {-5, -6});
    EXPECT_EQ(corner->WorldRect(), Rect(915, 394, 50, 60));
    // Nothing is set anew: the panel now runs from 1010 to 1970 and from 20 to 960, and the corner
    // goes with it.
    Screen::SetSize(2000, 1000);
    play.Frame();
    EXPECT_EQ(panel->Size(), Vector2(960, 940));
    EXPECT_EQ(corner->WorldRect(), Rect(1915, 894, 50, 60));

    canvas->referenceSize = {1000, 1000};
    // A match of 1 follows the height alone, so the factor is 1000 / 1000 and later 500 / 1000.
    // The canvas then measures 2000 by 1000 units again, which is why the panel keeps its size
    // while its world rectangle is halved.
    canvas->match = 1;
    play.Frame();
    EXPECT_FLOAT_EQ(canvas->ScaleFactor(), 1);
    Screen::SetSize(1000, 500);
    play.Frame();
    EXPECT_FLOAT_EQ(canvas->ScaleFactor(), 0.5f);
    EXPECT_EQ(panel->Size(), Vector2(960, 940));
    EXPECT_EQ(panel->WorldRect().Size(), Vector2(480, 470));
}

TEST_F(RectTransforms, AnObjectStaysWhereItWasWhenItsRectangleGoes) {
    Ref<RectTransform> panel = Add(canvas->object), below = Add(panel->object);
    panel->Pin({1, 1});
    below->Pin({0, 0});
    const Ref<Object> object = panel->object;
    const Vector3 place = object->Position(), placeBelow = below->object->Position();
    EXPECT_FALSE(place == placeBelow);
    // Until now the place followed from the anchors. It has to be handed over to the object when
    // the rectangle goes, or the object and what lies below it would jump.
    Destroy(panel);
    play.Frame();
    EXPECT_EQ(object->Position(), place);
    EXPECT_EQ(below->object->Position(), placeBelow);
    EXPECT_EQ(below->ParentRect(), nullptr);
    // With no rectangle left to work it out, a position is free to be set.
    object->SetPosition({7, 8, 9});
    EXPECT_EQ(object->Position(), Vector3(7, 8, 9));
}

TEST_F(RectTransforms, MovingToAnotherParentKeepsThePlaceOrTheValues) {
    Ref<RectTransform> left = Add(canvas->object, {200, 200}), right = Add(canvas->object, {400, 200});
    left->SetAnchoredPosition({-200, 0});
    right->SetAnchoredPosition({200, 50});
    Ref<RectTransform> child = Add(left->object, {20, 20});
    child->SetAnchoredPosition({30, 40});
    Vector3 place = child->object->Position();
    // With true the place is kept and the values change. The child is at (330, 290) and the new
    // parent's middle at (700, 300), so it gets (-370, -10) until it returns.
    child->object->SetParent(right->object, true);
    EXPECT_EQ(child->object->Position(), place);
    child->object->SetParent(left->object, true);
    EXPECT_EQ(child->AnchoredPosition(), Vector2(30, 40));
    // With false the values are kept, and the child moves along with its new parent.
    child->object->SetParent(right->object, false);
    EXPECT_EQ(child->AnchoredPosition(), Vector2(30, 40));
    EXPECT_EQ(child->object->LocalPosition(), Vector3(30, 40));
}

TEST_F(Layouts, ARowSharesItsRoom) {
    struct Case {
        float room;
        Wanted a, b;
        bool expands;
        float widthA, widthB;
    };
    // Minimums are given first, then the room is shared towards the preferred sizes, and what is
    // left goes by the flexible parts. In the third case b needs all of its 100, so a gets 50. In
    // the fifth, 150 are left over: a gets 100 + 50 and b 50 + 100. Parts are mere proportions, so
    // two of 0.01 still fill the row.
    const Case cases[] = {
        {300, {50, 100, -1}, {50, 100, -1}, false, 100, 100},   // what is preferred, no more
        {150, {50, 100, -1}, {50, 100, -1}, false, 75, 75},     // between minimum and preferred
        {150, {0, 100, -1}, {100, 100, -1}, false, 50, 100},
        {60, {50, 100, -1}, {50, 100, -1}, false, 50, 50},   // never below the minimum
        {300, {-1, 100, 1}, {-1, 50, 2}, false, 150, 150},   // 150 left, shared 1 to 2
        {300, {-1, -1, 0.01f}, {-1, -1, 0.01f}, false, 150, 150},
        {300, {-1, 100, -1}, {-1, 100, 3}, true, 125, 175},   // "expands" counts as at least 1
    };
    for (const Case& one : cases) {
        // The extra 30 are the padding of 5 on both sides and the spacing of 20, so the children
        // share exactly `room`.
        Ref<RectTransform> row = Add(canvas->object, {one.room + 30, 80});
        Ref<RowLayout> layout = row->object->Add<RowLayout>();
        layout->SetPadding({5, 5, 0, 0});
        layout->SetSpacing(20);
        layout->SetExpands(one.expands, false);
        Ref<RectTransform> children[2];
        for (int i = 0; i < 2; ++i) {
            const Wanted& wants = i ? one.b : one.a;
            children[i] = Add(row->object);
            Ref<LayoutElement> element = children[i]->object->Add<LayoutElement>();
            element->SetMinimum(Axis::X, wants.minimum);
            element->SetPreferred({wants.preferred, 40});
            element->SetFlexible(Axis::X, wants.flexible);
        }
        Layout::Rebuild(row);
        EXPECT_NEAR(children[0]->Size().x, one.widthA, 0.01f) << one.room;
        EXPECT_NEAR(children[1]->Size().x, one.widthB, 0.01f) << one.room;
        // The row is 80 high but doesn't expand that way, so the child keeps its preferred 40.
        EXPECT_FLOAT_EQ(children[1]->Size().y, 40);
        EXPECT_NEAR(children[1]->WorldRect().x - row->WorldRect().x, 5 + one.widthA + 20, 0.01f);
    }
}

TEST_F(Layouts, WrappedTextsPushWhatStandsBelowAlsoInAnInactiveWindow) {
    Ref<RectTransform> window = Add(canvas->object, {400, 0});
    window->object->SetActive(false);
    Ref<ColumnLayout> column = window->object->Add<ColumnLayout>();
    column->SetExpands(true, false);
    column->SetPadding(Padding(10));
    // The width stays at 400 while the height follows the content, which is why the window can
    // begin with 0.
    window->object->Add<SizeFitter>()->Set(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);
    Ref<Label> text = Add(window->object)->object->Add<Label>();
    Ref<RectTransform> hidden = Add(window->object), below = Add(window->object);
    hidden->object->SetActive(false);
    below->object->Add<LayoutElement>()->Fix({100, 30});
    text->SetText("Short");
    Layout::Rebuild(window);
    // 50 is the padding of 10 above and below and the 30 of the last element. The hidden one takes
    // no room, so one line of text remains.
    float line = window->Size().y - 50;
    text->SetText("A text that is much longer than a window of four hundred units can hold in one line");
    Layout::Rebuild(window);
    // More than two lines, with 1 unit for rounding.
    EXPECT_GT(window->Size().y, 50 + 2 * line - 1);
    // 380 is the width of 400 less the padding. A height worked out for another width would not
    // match the lines as they break.
    EXPECT_FLOAT_EQ(text->Rectangle().Size().y, text->PreferredHeight(380));
    EXPECT_FLOAT_EQ(window->Size().y, text->Rectangle().Size().y + 50);
}

TEST_F(Layouts, ChangesSettleInTheSameFrame) {
    Ref<RectTransform> row = Add(canvas->object, {300, 100});
    row->object->Add<RowLayout>()->SetExpands(true, true);
    Ref<RectTransform> a = Add(row->object), b = Add(row->object);
    // No Rebuild in this test: switching an element on or off and changing its wishes must by
    // themselves make the row settle.
    play.Frame();
    EXPECT_FLOAT_EQ(a->Size().x, 150);
    b->object->SetActive(false);
    play.Frame();
    EXPECT_FLOAT_EQ(a->Size().x, 300);
    b->object->SetActive(true);
    // Expanding gives a one part, against two for b: 300 / 3 = 100.
    b->object->Add<LayoutElement>()->SetFlexible(Axis::X, 2);
    play.Frame();
    EXPECT_FLOAT_EQ(a->Size().x, 100);
}

TEST_F(Pointers, OnlyWhatIsNoTargetLetsThemThrough) {
    Ref<Button> under = AddButton(canvas->object, {0, 0});
    int clicks = 0;
    under->clicked.Add([&] { ++clicks; });
    // Clicks the middle, where everything in this test is stacked, and tells whether the button at
    // the bottom heard it.
    auto clicked = [&] {
        int before = clicks;
        play.Click({500, 250});
        return clicks > before;
    };
    EXPECT_TRUE(clicked());
    Ref<RectTransform> group = Add(canvas->object, {400, 400});
    Ref<Picture> over = Add(group->object, {400, 400})->object->Add<Picture>();
    over->SetAlpha(0);
    EXPECT_FALSE(clicked());   // a touch area may be invisible
    EXPECT_TRUE(EventSystem::IsOverInterface());
    over->pointerTarget = false;
    EXPECT_TRUE(clicked());
    over->pointerTarget = true;
    Ref<OpacityGroup> opacity = group->object->Add<OpacityGroup>();
    // The group lets pointers through for all that lies below it, although the picture itself is
    // still a target.
    opacity->SetBlocksPointers(false);
    EXPECT_TRUE(clicked());
    opacity->SetBlocksPointers(true);
    group->object->Add<RectMask>();
    // The mask shrinks to 50 by 10 and moves up by 150, and the picture moves back down by as
    // much. The picture still spans the click, so the mask alone keeps it from being hit.
    group->SetSizeDelta({50, 10});
    group->SetAnchoredPosition({0, 150});
    over->Rectangle().SetAnchoredPosition({0, -150});
    EXPECT_TRUE(clicked());   // cut away by the mask
    Ref<Canvas> window = Object::Create("Window")->Add<Canvas>();
    // The order of canvases decides who is on top: below the first canvas the window stops
    // nothing, above it everything.
    window->order = -1;
    Add(window->object, {400, 400})->object->Add<Picture>();
    EXPECT_TRUE(clicked());
    window->order = 500;
    EXPECT_FALSE(clicked());
}

TEST_F(Pointers, AClickNeedsBothHalvesAndAControlThatIsOn) {
    Ref<Button> a = AddButton(canvas->object, {-200, 0}), b = AddButton(canvas->object, {200, 0});
    int clicks = 0;
    a->clicked.Add([&] { ++clicks; });
    b->clicked.Add([&] { ++clicks; });
    // Pressed on one button and released on the other, so neither is clicked.
    play.Drag(Middle(a), Middle(b));
    EXPECT_EQ(clicks, 0);
    Ref<OpacityGroup> group = canvas->object->Add<OpacityGroup>();
    group->SetInteractable(false);
    play.Tap(Middle(a));
    EXPECT_EQ(clicks, 0);
    // Interactable is the button's own switch, which the group leaves alone. Usable also asks the
    // groups above.
    EXPECT_TRUE(a->Interactable());
    EXPECT_FALSE(a->Usable());
    a->clicked();   // code decides for itself
    EXPECT_EQ(clicks, 1);
    group->SetInteractable(true);
    play.Tap(Middle(a));
    EXPECT_EQ(clicks, 2);
}

TEST_F(Pointers, AButtonThatShrinksUnderThemIsClickedUnlessAWindowCame) {
    Ref<Button> button = AddButton(canvas->object, {0, 0});
    int clicks = 0;
    button->clicked.Add([&] { ++clicks; });
    for (const bool covered : {false, true}) {
        // 48 from the middle is within the half width of 50. Scaled to 0.9 that becomes 45, so the
        // button slips away from a pointer that never moved.
        Input::PointerMovedTo(Middle(button) + Vector2(48, 0));
        Input::MouseChanged(MouseButton::Left, true);
        play.Frame();
        button->object->SetLocalScale(0.9f);
        // In the second round a window comes up between press and release and takes the release,
        // so the count stays at the 1 of the first round.
        if (covered) {
            const Ref<Canvas> window = Object::Create("Window")->Add<Canvas>();
            window->order = 10;
            Add(window->object, {400, 400})->object->Add<Picture>();
        }
        play.Frame();
        Input::MouseChanged(MouseButton::Left, false);
        play.Frame();
        button->object->SetLocalScale(1);
        EXPECT_EQ(clicks, 1) << covered;
    }
}

TEST_F(Pointers, LosingFocusPressesNothing) {
    Ref<Button> button = AddButton(canvas->object, {0, 0});
    int clicks = 0;
    button->clicked.Add([&] { ++clicks; });
    Input::PointerMovedTo(Middle(button));
    Input::MouseChanged(MouseButton::Left, true);
    play.Frame();
    // Losing the focus lets the button go without a click. The pointer is still over it, so it
    // ends up highlighted and not pressed.
    Input::LoseFocus();
    play.Run(0.1f);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(button->Now(), Control::State::Highlighted);
}

// Buttons that stand among the things of the world, seen in perspective.
TEST_F(Pointers, AWorldCanvasCanBePressedAndChosen) {
    Ref<Camera> camera = Object::Create("Main Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    camera->object->SetPosition({0, 0, -10});
    Ref<Canvas> world = Object::Create("Plan")->Add<Canvas>();
    world->SetEnabled(false);
    world->kind = Canvas::Kind::World;
    world->SetEnabled(true);
    world->object->SetPosition({2, 1, 3});
    // 100 units of the canvas are 1 in the world, so the left button stands at 2 - 100 * 0.01 = 1.
    world->object->SetLocalScale(0.01f);
    Ref<Button> left = AddButton(world->object, {-100, 0}), right = AddButton(world->object, {100, 0});
    int clicks = 0;
    for (const Ref<Button>& each : {left, right}) each->clicked.Add([&] { ++clicks; });
    EXPECT_NEAR(left->object->Position().x, 1, 0.001f);
    play.Frame();
    // The click goes to the pixel where the perspective shows the button, so the way back from
    // screen to canvas has to undo the same view.
    play.Click(camera->WorldToScreen(right->object->Position()));
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(EventSystem::IsOverInterface());
    play.Click({10, 10});
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(EventSystem::IsOverInterface());
    left->Select();
    play.Press(Key::Right);
    EXPECT_TRUE(right->IsSelected());
    play.Press(Key::Enter);
    EXPECT_EQ(clicks, 2);
}

TEST_F(Pointers, AWidgetMayBeRebuiltFromItsOwnClick) {
    Ref<Button> button = AddButton(canvas->object, {0, 0});
    int rebuilt = 0;
    // A std::function with a name, because the handler has to add itself to each new button.
    std::function<void()> rebuild = [&] {
        // The first click destroys the button at once, the later ones with the delayed Destroy.
        // Either way the button goes while its own event is still running, and that event must
        // survive it.
        rebuilt++ ? Destroy(button->object) : DestroyNow(button->object);
        button = AddButton(canvas->object, {0, 0});
        button->clicked.Add(rebuild);
    };
    button->clicked.Add(rebuild);
    for (int i = 0; i < 3; ++i) play.Click({500, 250});
    // A new button stands under the pointer at once and must not hear the click that made it, or
    // there would be more than 3.
    EXPECT_EQ(rebuilt, 3);
    EXPECT_TRUE(play.log.empty());
}

TEST_F(Pointers, KeysDoNotReachBehindAWindowAndADestroyedSelectionIsNone) {
    Ref<Button> behind = AddButton(canvas->object, {0, 150});
    Ref<Canvas> window = Object::Create("Window")->Add<Canvas>();
    window->order = 10;
    Ref<RectTransform> backdrop = Add(window->object);
    // Covers the whole screen and thereby the button behind, which otherwise would be the next one
    // up.
    backdrop->Stretch();
    backdrop->object->Add<Picture>()->SetAlpha(0.5f);
    Ref<Button> low = AddButton(window->object, {0, -100}), high = AddButton(window->object, {0, 0});
    low->Select();
    play.Press(Key::Up);
    EXPECT_EQ(events->Selected(), high->object);
    play.Press(Key::Up);
    EXPECT_EQ(events->Selected(), high->object);
    // Without the backdrop nothing covers the button behind, so the same key now reaches it.
    Destroy(backdrop->object);
    play.Frame();
    play.Press(Key::Up);
    EXPECT_EQ(events->Selected(), behind->object);
    Destroy(behind->object);
    play.Frame();
    EXPECT_FALSE(events->Selected());
}

TEST_F(Pointers, OfTwoEventSystemsOneHandsThemOn) {
    // Both exist at once, yet a click must count a single time. When the first is switched off,
    // the other has to take over.
    Object::Create("More events")->Add<EventSystem>();
    Ref<Button> button = AddButton(canvas->object, {0, 0});
    int clicks = 0;
    button->clicked.Add([&] { ++clicks; });
    play.Click({500, 250});
    EXPECT_EQ(clicks, 1);
    events->SetEnabled(false);
    play.Click({500, 250});
    EXPECT_EQ(clicks, 2);
}

TEST_F(Pointers, ValuesSetByCodeCanStayQuiet) {
    Ref<Slider> slider = Add(canvas->object)->object->Add<Slider>();
    Ref<Toggle> toggle = Add(canvas->object)->object->Add<Toggle>();
    int changes = 0;
    slider->changed.Add([&](float value) { slider->Set(value), ++changes; });   // would loop if every write was told
    toggle->changed.Add([&](bool) { ++changes; });
    slider->SetQuietly(0.5f);
    toggle->SetQuietly(true);
    EXPECT_EQ(changes, 0);
    // 7 is cut to the upper end of 1 and told once. The handler then writes that same 1, which is
    // no change and ends there.
    slider->Set(7);
    EXPECT_EQ(slider->Value(), 1);
    // Already on since SetQuietly, so this is no change either and the count stays at 1.
    toggle->Set(true);
    EXPECT_EQ(changes, 1);
}

TEST_F(Pointers, ACarouselTurnsToAnyOfManyItemsWithFewCells) {
    // The template stands beside the view and not below it, so it isn't among the cells found
    // there later.
    Ref<RectTransform> cell = Add(canvas->object, {180, 180});
    cell->object->Add<TestCell>();
    cell->object->SetActive(false);
    Ref<RectTransform> view = Add(canvas->object, {600, 200});
    view->object->Add<Picture>();
    Ref<Carousel> carousel = view->object->Add<Carousel>();
    carousel->distance = 200;
    carousel->cellTemplate = cell->object;
    carousel->previous = Object::Create("Previous");
    carousel->next = Object::Create("Next");
    std::vector<int> heard;
    carousel->selected.Add([&](int item) { heard.push_back(item); });
    // Chooses item 0 and tells so, which is the first entry in `heard`.
    carousel->SetCount(20);
    EXPECT_FALSE(carousel->previous->Active()) << "it would lead nowhere";
    carousel->SelectNext();
    // Each choice is told when it is made and not on arrival, so 1 is heard although the carousel
    // is sent on to 15 right away.
    carousel->Select(15);
    play.Run(2);
    std::vector<Ref<TestCell>> cells = view->object->GetAllBelow<TestCell>();
    // The view of 600 shows three places of 200, so a handful of cells has to do for 20 items.
    EXPECT_LE(cells.size(), 6u);
    // Gives the item of the cell within 1 unit of the middle, -2 if that cell wasn't told that it
    // is chosen, and -1 if none has come to rest there.
    auto inTheMiddle = [&] {
        int item = -1;
        for (const Ref<TestCell>& one : cells) {
            if (std::fabs(RectTransform::Of(*one->object)->AnchoredPosition().x) < 1)
                item = one->chosen ? one->item : -2;
        }
        return item;
    };
    EXPECT_EQ(inTheMiddle(), 15);
    // 70 is less than half the distance of 200, so by its length alone the drag would fall back to
    // 15. Its speed carries it on by one.
    play.Drag({500, 250}, {430, 250}, 0.1f);   // a flick to the left
    play.Run(2);
    EXPECT_EQ(inTheMiddle(), 16);
    EXPECT_EQ(heard, (std::vector<int>{0, 1, 15, 16}));
    EXPECT_TRUE(carousel->previous->Active() && carousel->next->Active());
    carousel->Select(19);
    EXPECT_FALSE(carousel->next->Active());
}
