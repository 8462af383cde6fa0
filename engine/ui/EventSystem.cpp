/*
 * Finds out which element the mouse, fingers, keys or gamepad mean and sends it the matching
 * callbacks. Frame handles pointers first: each one keeps its own event, which goes through Enter,
 * Press, Drag and Release. Then ProcessKeys turns axes into steps from the selected control to a
 * neighbour, and buttons into submit or cancel. Both sides share one selection and the keysInUse
 * flag, which decides whether controls show it. Since listeners may destroy, close or select
 * anything, state is written before they are told and checked again afterwards.
 */
#include "engine/ui/EventSystem.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/As.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScreenKeyboard.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TouchJoystick.h"
#include "engine/window/Screen.h"

DESCRIBE(EventSystem)

namespace {

// The first one enabled is Current; the next takes over when that is disabled.
std::vector<EventSystem*> systems;

const EngineHook findElements(Engine::Moment::ClearState, [] {
    Gestures::interfaceAt = &EventSystem::ElementAt;
    EventSystem::ForgetKeys();
});

// A component that is off or inactive does not count, so the event passes to an object further up.
bool Hears(const Object& object, Callback callback) {
    for (Component* component : object.Components()) {
        if (component->ActiveAndEnabled() && component->GetType()[callback]) return true;
    }
    return false;
}

// The object itself or the nearest above that has the callback.
Object* HearerOf(Object* object, Callback callback) {
    for (; object; object = object->Parent().get()) {
        if (Hears(*object, callback)) return object;
    }
    return nullptr;
}

void Tell(const Ref<Object>& object, Callback callback, PointerEvent& event) {
    if (object) object->Notify(callback, &event);
}

// A finger trembles; a swipe begins beyond this.
float DragDistance() { return std::max(static_cast<float>(std::min(Screen::width, Screen::height)) / 90, 4.0f); }

constexpr float FirstRepeat = 0.45f, NextRepeats = 0.12f;   // s a direction is held

// Serves as the identity of a window: two elements belong together when this is the same for both.
// Null for no element or one outside all canvases.
Canvas* OutermostCanvas(const Object* element) {
    const RectTransform* rect = element ? RectTransform::Of(*element) : nullptr;
    Canvas* canvas = rect ? rect->GetCanvas() : nullptr;
    while (canvas && canvas->Outer()) canvas = canvas->Outer();
    return canvas;
}

}

void EventSystem::OnEnable() { systems.push_back(this); }
void EventSystem::OnDisable() { std::erase(systems, this); }

Ref<EventSystem> EventSystem::Current() { return systems.empty() ? nullptr : systems.front(); }

bool EventSystem::FingersInUse() {
    Ref<EventSystem> events = Current();
    return events && events->fingersLast;
}

// --- Selection

Ref<Object> EventSystem::Selected() const { return selected && selected->Active() ? selected : nullptr; }

// selected is emptied before OnDeselect is sent, so that a listener may itself call Select; its
// choice then stands and this call ends. Selecting null only ends the selection.
void EventSystem::Select(Ref<Object> object, bool byPointer) {
    SelectEvent event;
    event.byPointer = byPointer;
    Ref<Object> before = std::exchange(selected, nullptr);
    if (before) before->Notify(Callback::OnDeselect, &event);
    if (!object || selected) return;   // someone who heard of it chose another one
    // Remembered when the selection goes over to another window, for GoOnBehind once that one has
    // closed.
    if (before && before->Active() && OutermostCanvas(before.get()) != OutermostCanvas(object.get())) behind = before;
    // Move and ProcessKeys compare this with the present frame, so that a press which made a
    // selection appear does not also act on it.
    if (!before) shownIn = Time::Frame();
    if (!byPointer) scrolled = nullptr;
    // Whoever still walks or pushes on when a window opens has seen nothing of it yet.
    if (held != MoveDirection::None && (!before || OutermostCanvas(before.get()) != OutermostCanvas(object.get()))) nextMove = Infinity;
    selected = object;
    object->Notify(Callback::OnSelect, &event);
}

// --- Pointers

Ref<Object> EventSystem::ElementAt(Vector2 screen) {
    Graphic* graphic = Canvas::GraphicAt(screen);
    return graphic ? graphic->object : nullptr;
}

bool EventSystem::IsOverInterface(int pointer) {
    if (pointer < 0) return IsOverInterface(Input::Pointer());
    for (const Touch& touch : Input::Touches()) {
        if (touch.finger == pointer) return IsOverInterface(touch.position);
    }
    return false;
}

EventSystem::Pointer& EventSystem::Find(int id) {
    for (Pointer& pointer : pointers) {
        if (pointer.event.pointer == id) return pointer;
    }
    pointers.emplace_back().event.pointer = id;
    return pointers.back();
}

// From a label on button A to button B in the same panel, the label and A hear exit, B hears enter
// and the panel hears nothing. Both lists are gathered before the first is told, as a listener may
// change the tree.
void EventSystem::Enter(Pointer& pointer, Object* now) {
    Object* before = pointer.entered.get();
    pointer.event.under = now;
    if (before == now) return;
    pointer.entered = now;
    // Those around both are not left.
    std::vector<Ref<Object>> left, entered;
    for (Object* at = before; at && !(now && now->IsBelow(*at)); at = at->Parent().get()) left.emplace_back(at);
    for (Object* at = now; at && !(before && before->IsBelow(*at)); at = at->Parent().get()) entered.emplace_back(at);
    for (const Ref<Object>& object : left) Tell(object, Callback::OnPointerExit, pointer.event);
    for (const Ref<Object>& object : entered) Tell(object, Callback::OnPointerEnter, pointer.event);
}

void EventSystem::Press(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    pointer.down = true;
    event.start = event.position;
    event.dragging = false;
    Object* under = event.under.get();
    Object* selectable = HearerOf(under, Callback::OnSelect);
    bool typing = under && under->GetAbove<ScreenKeyboard>();   // into what is selected
    // A press elsewhere ends the selection; a new one is up to whoever hears OnPointerDown, as
    // Control does. Keys of the ScreenKeyboard leave it, or they would have nothing to type into.
    if (selectable != Selected().get() && selected && !typing) Select(nullptr, true);
    Object* hearer = HearerOf(under, Callback::OnPointerDown);
    // What hears OnPointerClick but not OnPointerDown, such as Carousel, is still noted as
    // pressed, so that Release can click it.
    event.pressed = hearer ? hearer : HearerOf(under, Callback::OnPointerClick);
    // May be another object than the pressed one, such as a list around a button; Drag settles
    // between the two.
    event.dragged = HearerOf(under, Callback::OnDrag);
    pointer.steers = under && under->Get<TouchJoystick>();
    Tell(hearer, Callback::OnPointerDown, event);
}

void EventSystem::Drag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    if (!event.dragged) return;
    if (!event.dragging) {
        // On a screen of 1080 by 1920 the limit is 12 pixels; until then the press can still
        // become a click.
        if (Distance(event.position, event.start) < DragDistance()) return;
        event.dragging = true;
        // A list that is pulled by one of its buttons scrolls, and the button is not pressed.
        if (event.pressed && event.pressed != event.dragged) {
            Tell(event.pressed, Callback::OnPointerUp, event);
            event.pressed = nullptr;
        }
        Tell(event.dragged, Callback::OnDragBegin, event);
    }
    if (event.delta.LengthSquared() > 0) Tell(event.dragged, Callback::OnDrag, event);
}

// The pointer is reset before anyone is told, and from there on only the copy is used. The order
// is up, click, end of drag. A cancelled press still sends OnPointerUp, so that a button rises,
// but no click.
void EventSystem::Release(Pointer& pointer, bool cancelled) {
    PointerEvent event = pointer.event;   // what hears of it may destroy anything
    pointer.down = false;
    pointer.event.pressed = pointer.event.dragged = nullptr;
    pointer.event.dragging = false;
    Tell(event.pressed, Callback::OnPointerUp, event);
    // A button that shrinks away from a resting pointer is clicked all the same, unless a window has come over it.
    const Object* under = event.under.get();
    const bool covered = under && OutermostCanvas(under) != OutermostCanvas(event.pressed.get());
    const bool stayed = !covered && Distance(event.position, event.start) < DragDistance();
    // A click needs a pointer that hardly moved or a release over the same hearer: with a limit of
    // 12, moving 40 pixels along a wide button still clicks it, 40 pixels off it does not.
    const bool clicked = stayed || event.pressed == HearerOf(event.under.get(), Callback::OnPointerClick);
    if (!cancelled && clicked) Tell(event.pressed, Callback::OnPointerClick, event);
    if (event.dragging) Tell(event.dragged, Callback::OnDragEnd, event);
}

void EventSystem::ProcessMouse(int id, MouseButton button, Object* under) {
    Pointer& pointer = Find(id);
    pointer.event.delta = Input::Pointer() - pointer.event.position;
    pointer.event.position = Input::Pointer();
    // Only the left mouse pointer enters and leaves, or elements would hear of the one mouse three
    // times.
    if (id == PointerEvent::LeftMouse)
        Enter(pointer, under);
    else
        pointer.event.under = under;
    if (Input::WentDown(button)) Press(pointer);
    if (pointer.down) Drag(pointer);
    // An up without a down is passed over, as after a press that began while the pointer was
    // locked. With the focus lost the press is cancelled.
    if (Input::WentUp(button) && pointer.down) Release(pointer, Input::FocusLost());
}

void EventSystem::ProcessFinger(const Touch& touch) {
    Pointer& pointer = Find(touch.finger);
    pointer.event.delta = touch.moved;
    pointer.event.position = touch.position;
    Enter(pointer, ElementAt(touch.position).get());
    // A thumb that stayed while a window took its stick away has it again afterwards.
    const bool steersAgain = pointer.steers && !pointer.event.pressed && pointer.event.under && pointer.event.under->Get<TouchJoystick>();
    if (touch.phase == TouchPhase::Began || steersAgain)
        Press(pointer);
    else if (pointer.down)
        Drag(pointer);
    if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled) return;
    if (pointer.down) Release(pointer, touch.phase == TouchPhase::Cancelled);
    // A lifted finger is nowhere: what it was on hears exit, and its entry goes, so that the same
    // number starts afresh.
    Enter(pointer, nullptr);
    std::erase_if(pointers, [&](const Pointer& one) { return one.event.pointer == touch.finger; });
}

void EventSystem::UseKeys(bool on) {
    if (keysInUse == on) return;
    keysInUse = on;
    Ref<Object> now = Selected();
    // Control::Now depends on keysInUse, and only the selected control can look different for it.
    if (Ref<Control> control = now ? now->Get<Control>() : nullptr) control->ShowState();
}

void EventSystem::ProcessPointers() {
    std::vector<Touch> touches = Input::Touches();
    if (!touches.empty() || Input::PointerMoved().LengthSquared() > 0) UseKeys(false);
    // Stays set after the fingers lift, until the mouse moves or one of its buttons goes down; so
    // a resting mouse does not highlight what happens to lie under it.
    fingersLast = fingersLast || !touches.empty();
    for (const Touch& touch : touches) ProcessFinger(touch);
    if (!touches.empty() || Input::PointerLocked()) return;

    bool pressed = Input::WentDown(MouseButton::Left) || Input::WentDown(MouseButton::Right) ||
                   Input::WentDown(MouseButton::Middle);
    if (fingersLast && Input::PointerMoved().LengthSquared() == 0 && !pressed) return;
    fingersLast = false;
    Ref<Object> under = ElementAt(Input::Pointer());
    ProcessMouse(PointerEvent::LeftMouse, MouseButton::Left, under.get());
    ProcessMouse(PointerEvent::RightMouse, MouseButton::Right, under.get());
    ProcessMouse(PointerEvent::MiddleMouse, MouseButton::Middle, under.get());
    if (Input::Wheel() == 0 && Input::WheelSideways() == 0) return;
    PointerEvent event = Find(PointerEvent::LeftMouse).event;
    event.scroll = {Input::WheelSideways(), Input::Wheel()};
    Tell(HearerOf(under.get(), Callback::OnScroll), Callback::OnScroll, event);
}

// --- Keys and gamepads

bool EventSystem::Reachable(const Control& control) {
    RectTransform* rect = RectTransform::Of(*control.object);
    if (!rect || !control.Usable()) return false;
    Canvas* canvas = rect->GetCanvas();
    if (!canvas) return false;
    Vector3 middle = rect->WorldCenter();
    Ref<Camera> camera = canvas->ViewCamera();
    Vector2 screen = camera ? Vector2(camera->WorldToScreen(middle)) : middle.XY();
    // What is scrolled out of sight comes into view when it is selected: then its list decides. What lies beside the way that
    // the list scrolls never does.
    const Object* seen = control.object;
    if (Ref<ScrollView> list = control.object->GetAbove<ScrollView>()) {
        RectTransform* view = RectTransform::Of(*list->object);
        Vector2 local;
        // Out of its list's view, the control is judged by the middle of the list instead: a
        // window over the list blocks it, being scrolled away does not.
        if (view->ScreenToLocal(screen, local) && !view->GetRect().Contains(local)) {
            const Rect area = view->GetRect();
            if (!list->horizontal && (local.x < area.x || local.x > area.Max().x)) return false;
            if (!list->vertical && (local.y < area.y || local.y > area.Max().y)) return false;
            seen = list->object;
            Vector3 center = view->WorldCenter();
            screen = camera ? Vector2(camera->WorldToScreen(center)) : center.XY();
        }
    }
    Ref<Object> top = ElementAt(screen);
    // Nothing on top, a part of it, or something around it leaves the way open; another element
    // there covers it.
    return !top || top->IsBelow(*seen) || seen->IsBelow(*top);
}

// What a person sees as one thing to go to: the whole row, when it has no other control but words.
static Rect AreaOf(const Control& control) {
    const RectTransform& own = *RectTransform::Of(*control.object);
    const RectTransform* row = own.ParentRect();
    // A row with a label and one toggle counts as a whole, so the search finds it anywhere along
    // its width. With a second control in the row, or no other active child, the control's own
    // rectangle counts.
    bool alone = row && EnabledOn<RowLayout>(*row->object) && row->object->GetAllBelow<Control>().size() == 1 &&
                 std::ranges::count_if(row->object->Children(), [](const Object* one) { return one->Active(); }) > 1;
    return alone ? row->WorldRect() : own.WorldRect();
}

static const RectTransform& ViewOf(const ScrollView& list) { return list.viewport ? *list.viewport : *RectTransform::Of(*list.object); }

// Of what lies in another list only the part that this list shows; false: it shows nothing of it.
static bool CutToItsList(Rect& area, const Control& control, const Control& from) {
    const Ref<ScrollView> list = control.object->GetAbove<ScrollView>();
    // Inside the same list nothing is cut, so that what is scrolled out can still be reached step
    // by step.
    if (!list || from.object->IsBelow(*list->object)) return true;
    const Rect view = ViewOf(*list).WorldRect();
    if (!area.Overlaps(view)) return false;
    area = Rect::FromCorners({std::max(area.x, view.x), std::max(area.y, view.y)},
                             {std::min(area.Max().x, view.Max().x), std::min(area.Max().y, view.Max().y)});
    return true;
}

// It would be scrolled into view, but across the way he goes: he would lose sight of where he was.
static bool OutOfSightAcross(const Control& control, Vector2 way) {
    const Ref<ScrollView> list = control.object->GetAbove<ScrollView>();
    if (!list || (way.x != 0 ? list->horizontal : list->vertical)) return false;
    const RectTransform& view = *RectTransform::Of(*list->object);
    return !view.GetRect().Contains(Vector2(view.object->PointToLocal(RectTransform::Of(*control.object)->WorldCenter())));
}

Control* EventSystem::Neighbour(const Control& from, MoveDirection direction) {
    // Indexed by MoveDirection, so the order must follow that enum; y points up.
    const Vector2 Ways[] = {{0, 0}, {-1, 0}, {0, 1}, {1, 0}, {0, -1}};
    Vector2 way = Ways[static_cast<int>(direction)];
    Rect own = AreaOf(from);
    const Ref<ScrollView> list = from.object->GetAbove<ScrollView>();
    const Canvas* canvas = OutermostCanvas(from.object);
    // Compared field by field in this order: whatever lies straight ahead comes before whatever
    // lies aside, at any cost.
    struct Choice {
        bool aside;   // the eye first goes straight on
        float cost;
        Control* control;
        auto operator<=>(const Choice&) const = default;
    };
    std::vector<Choice> choices;
    for (Control* control : Control::All()) {
        if (control == &from || !control->takesKeys || !control->Usable()) continue;
        Rect other = AreaOf(*control);
        if (!CutToItsList(other, *control, from)) continue;
        // The gap along the way, and how far it lies aside.
        Vector2 between = other.Center() - own.Center();
        float ahead = Dot(between, way);
        Vector2 half = (own.Size() + other.Size()) / 2;
        // Down from a 200 by 60 button at (0, 0) to one of the same size at (0, -100): ahead is
        // 100, half.y 60, gap 40, aside 0, so it costs 40. One at (150, -80) has gap 20, aside 150
        // and beyond 0; it costs 20 + 45 = 65 and loses.
        float gap = ahead - (way.x != 0 ? half.x : half.y);
        if (ahead <= 0) continue;
        // A button on a card is beside that card's middle.
        bool nested = control->object->IsBelow(*from.object) || from.object->IsBelow(*control->object);
        const float least = way.x != 0 ? std::min(own.width, other.width) : std::min(own.height, other.height);
        // Neighbours may overlap by up to half of the smaller one. Between nested ones the gap
        // says little, so their middles have to lie at least a quarter of the smaller one apart.
        if (nested ? ahead < least / 4 : gap < -least / 2) continue;
        float aside = std::fabs(way.x != 0 ? between.y : between.x);
        float beyond = std::max(aside - (way.x != 0 ? half.y : half.x), 0.0f);
        // To the left or right nobody looks for what is rather above or below, but for the next thing in a list or in the world.
        if (beyond > (way.x != 0 ? own.height : own.width)) {
            const bool sameList = list && control->object->GetAbove<ScrollView>() == list;
            const bool scattered = canvas && canvas->kind == Canvas::Kind::World && OutermostCanvas(control->object) == canvas;
            // Far aside, a move up or down is refused only for what is scrolled out across the
            // way; left and right also need the same list or the same world canvas.
            if (OutOfSightAcross(*control, way) || (way.x != 0 && !sameList && !scattered)) continue;
        }
        const bool later = way.x != 0 ? between.y < 0 : between.x > 0;   // of two that are as near, as one reads
        choices.push_back({beyond > 0, (std::max(gap, 0.0f) + aside * 0.3f + beyond * 3) * (later ? 1.001f : 1.0f), control});
    }
    std::sort(choices.begin(), choices.end());
    for (const Choice& choice : choices) {
        // Asked last and in order of cost, as each check has to look up what lies at a point of
        // the screen.
        if (Reachable(*choice.control)) return choice.control;
    }
    return nullptr;
}

// The canvas that lies over the whole screen and takes all presses; none while the game can be touched.
static Canvas* WindowInFront() {
    constexpr float Inside = 3;
    float right = static_cast<float>(Screen::width) - Inside, top = static_cast<float>(Screen::height) - Inside;
    // All four corners, 3 pixels in, must belong to the same canvas; with no element at any of
    // them the result is null as well.
    Canvas* window = OutermostCanvas(EventSystem::ElementAt({Inside, Inside}).get());
    for (Vector2 corner : {Vector2(right, Inside), Vector2(Inside, top), Vector2(right, top)}) {
        if (OutermostCanvas(EventSystem::ElementAt(corner).get()) != window) return nullptr;
    }
    return window;
}

// How far a control is from the middle of its list's view; infinite out of sight.
static float FromTheMiddle(const ScrollView& list, const Object& element) {
    const RectTransform& view = ViewOf(list);
    const Vector2 place = view.object->PointToLocal(RectTransform::Of(element)->WorldCenter());
    return view.GetRect().Contains(place) ? Distance(place, view.GetRect().Center()) : Infinity;
}

static Ref<Object> MiddleOf(const ScrollView& list) {
    Ref<Object> nearest;
    float least = Infinity;
    for (const Ref<Control>& control : list.object->GetAllBelow<Control>()) {
        const float away = control->takesKeys ? FromTheMiddle(list, *control->object) : Infinity;
        // least begins at Infinity, so what is out of sight or takes no keys never passes.
        if (away >= least || !EventSystem::Reachable(*control)) continue;
        nearest = control->object;
        least = away;
    }
    return nearest;
}

// Until something is selected other than by a pointer, First prefers the middle of this list and
// LeftBehind judges by its view.
void EventSystem::LookAt(const ScrollView& list) { scrolled = const_cast<ScrollView*>(&list); }

bool EventSystem::LeftBehind(const Object& element) const {
    return scrolled && element.IsBelow(*scrolled->object) && FromTheMiddle(*scrolled, element) == Infinity;
}

// Tries in turn the list last looked at, the firstSelected of the canvases from the last one back,
// and the first reachable control of the window in front. Without such a window the third gives
// nothing, and the result is null.
Ref<Object> EventSystem::First() {
    const Ref<EventSystem> events = Current();
    if (events && events->scrolled && events->scrolled->ActiveAndEnabled()) {
        if (Ref<Object> seen = MiddleOf(*events->scrolled)) return seen;
    }
    std::vector<Canvas*> all = Canvas::All();
    for (size_t i = all.size(); i-- > 0;) {
        Ref<Control> first = all[i]->firstSelected;
        if (first && Reachable(*first)) return first->object;
    }
    Canvas* window = WindowInFront();
    if (!window) return nullptr;
    for (const Ref<Control>& control : window->object->GetAllBelow<Control>()) {
        if (control->takesKeys && Reachable(*control)) return control->object;
    }
    return nullptr;
}

void EventSystem::SelectFirst() {
    if (Ref<Object> first = First()) Select(first);
}

// Long texts beside the controls move on when no control lies that way.
void EventSystem::Scroll(const Object* from, bool up) {
    Ref<ScrollView> own = from ? from->GetAbove<ScrollView>() : nullptr;
    // ScrollOn tells whether it took the step; the list around the selection is asked before the
    // others of the window.
    if (own && own->ScrollOn(up)) return;
    Canvas* window = from ? OutermostCanvas(from) : WindowInFront();
    if (!window) return;
    for (const Ref<ScrollView>& list : window->object->GetAllBelow<ScrollView>()) {
        if (list != own && list->ScrollOn(up)) return;
    }
}

void EventSystem::Move(MoveDirection direction) {
    bool up = direction == MoveDirection::Up, vertical = up || direction == MoveDirection::Down;
    Ref<Object> now = Selected();
    if (!now || LeftBehind(*now)) {
        // This press only brings up a selection and goes no further; if there is nothing to
        // select, up and down scroll instead.
        SelectFirst();
        if (!Selected() && vertical) Scroll(nullptr, up);
        return;
    }
    if (shownIn == Time::Frame()) return void(nextMove = Infinity);   // this very press brought the selection back; he has to see it first, and press anew
    SelectEvent event;
    event.direction = direction;
    now->Notify(Callback::OnMove, &event);
    Ref<Control> control = now ? now->Get<Control>() : nullptr;
    // A listener that needs the direction itself marks the event as used. The selection is
    // compared too, since a listener may have changed it.
    if (event.used || !control || Selected() != now) return;
    if (Control* next = Neighbour(*control, direction)) Select(next->object);
    else if (vertical) Scroll(now.get(), up);
}

// Gives the selection back after a window has closed. behind is kept while its control cannot be
// reached and dropped once it can, even if another canvas is in front and nothing gets selected.
// ProcessKeys calls this before it reads the axes, so a press in the same frame meets a fresh
// shownIn and does not move on.
void EventSystem::GoOnBehind() {
    const Ref<Control> control = keysInUse && behind && !Selected() ? behind->Get<Control>() : nullptr;
    if (!control || !Reachable(*control)) return;
    behind = nullptr;
    if (OutermostCanvas(control->object) == WindowInFront()) control->Select();
}

void EventSystem::ProcessKeys() {
    InputPlayer* player = Controllers::Player(0);
    if (!player) return;
    GoOnBehind();
    const Controller* last = player->LastActive();
    if (last && last->kind == ControllerKind::Joystick && last->AnyButtonWentDown()) UseKeys(true);   // whatever opens now shows its selection
    float x = player->Axis("UIHorizontal"), y = player->Axis("UIVertical");
    // With stickIsTaken set, a stick that is pushed must not move the selection; other input still
    // does while the sticks rest.
    if (stickIsTaken && (player->Axis("Stick Horizontal") != 0 || player->Axis("Stick Vertical") != 0)) x = y = 0;
    MoveDirection direction = MoveDirection::None;
    // The stronger axis beyond 0.5 wins, and the horizontal one when they are equal: 0.6 and 0.6
    // go sideways.
    if (std::fabs(x) > 0.5f && std::fabs(x) >= std::fabs(y))
        direction = x < 0 ? MoveDirection::Left : MoveDirection::Right;
    else if (std::fabs(y) > 0.5f)
        direction = y < 0 ? MoveDirection::Down : MoveDirection::Up;
    if (direction == MoveDirection::None) {
        held = direction;
    } else if (direction != held || Time::RealNow() >= nextMove) {
        UseKeys(true);
        // Held for a second, a direction moves at about 0, 0.45, 0.57, 0.69, 0.81 and 0.93 s. This
        // is set before Move, which may put nextMove to Infinity and so stop the repeats until the
        // direction is let go or changes.
        nextMove = Time::RealNow() + (direction != held ? FirstRepeat : NextRepeats);
        held = direction;
        Move(direction);
    }
    SelectEvent event;
    if (player->WentDown("UISubmit")) {
        UseKeys(true);
        // What this very press has brought back he has to see first, unless nothing else could be meant.
        const auto open = [](const Control* one) { return one->takesKeys && Reachable(*one); };
        const bool clear = shownIn != Time::Frame() || std::ranges::count_if(Control::All(), open) == 1;
        if (Ref<Object> now = Selected(); now && clear) now->Notify(Callback::OnSubmit, &event);
    }
    if (player->WentDown("UICancel")) {
        if (Ref<Object> now = Selected()) now->Notify(Callback::OnCancel, &event);
    }
}

void EventSystem::Frame() {
    Ref<EventSystem> current = Current();
    if (!current) return;
    current->ProcessPointers();
    // A listener may have destroyed or disabled it during ProcessPointers.
    if (current && current->ActiveAndEnabled()) current->ProcessKeys();
}
