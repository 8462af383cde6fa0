/*
 * Turns a stream of raw input into a state that holds still for a whole frame. Key events go
 * straight into their Press, which counts them; mouse and finger events line up in one shared
 * queue, so that moves and clicks keep their order; wheel turns and strokes gather in the `next`
 * fields. BeginFrame then brings these over into what readers see. Entries of touches and touchIds
 * belong together by index, so code that adds to or erases from one must do the same to the other.
 */
#include "engine/input/Input.h"

#include "engine/Engine.h"
#include "engine/input/SdlInput.h"
#include "engine/object/Describe.h"
#include "engine/window/Screen.h"

// The detour through a second macro expands the key lists first, so that DESCRIBE_ENUM gets their
// keys as separate arguments and not INPUT_KEYS as one.
#define DESCRIBE_LISTED(Enum, ...) DESCRIBE_ENUM(Enum, __VA_ARGS__)
DESCRIBE_LISTED(Key, None, INPUT_KEYS, INPUT_MODIFIER_KEYS)
DESCRIBE_ENUM(MouseButton, Left, Right, Middle)

// What a pointer did. Its places and presses stay in order.
struct Input::Change {
    enum class Kind : uint8_t { Move, Press, Release, Cancel };
    static constexpr int64_t Mouse = -1;

    Kind kind;
    int64_t finger = Mouse;
    // Mouse presses and releases and a Cancel carry no position. Touches carry no `by`; ApplyTouch
    // works the distance out from the finger's last place.
    Vector2 position, by;
    MouseButton button = MouseButton::Left;
};

namespace {

const EngineHook clear(Engine::Moment::ClearState, [] { Input::Clear(); });

}

std::vector<Input::Change>& Input::Waiting() {
    static std::vector<Change> waiting;
    return waiting;
}

bool Input::HeldBack(Key key) {
    return typing && key != Key::Escape && key != Key::Enter && key != Key::PadEnter && !(key >= Key::F1 && key <= Key::F12);
}

bool Input::Held(Key key) { return keys[static_cast<int>(key)].held && !HeldBack(key); }
bool Input::WentDown(Key key) { return keys[static_cast<int>(key)].wentDown && !HeldBack(key); }
// Releases are not held back: a key that was down when typing started still tells that it went up.
bool Input::WentUp(Key key) { return keys[static_cast<int>(key)].wentUp; }

bool Input::AnyKeyWentDown() {
    return std::any_of(std::begin(keys), std::end(keys), [](const Press& key) { return key.wentDown; });
}

void Input::ShowPointer(bool on) {
    pointerShown = on;
    SdlInput::ApplyPointer(pointerShown, pointerLocked);
}

void Input::LockPointer(bool on) {
    pointerLocked = on;
    SdlInput::ApplyPointer(pointerShown, pointerLocked);
}

void Input::StartTyping(Rect field) {
    typing = true;
    SdlInput::StartTyping(field);
}

void Input::StopTyping() {
    typing = false;
    SdlInput::StopTyping();
}

bool Input::ScreenKeyboardShown() { return typing && (ownKeyboard.height > 0 || SdlInput::ScreenKeyboardShown()); }

Rect Input::ScreenKeyboardArea() {
    if (!ScreenKeyboardShown()) return {};
    if (ownKeyboard.height > 0) return ownKeyboard;
    // The system doesn't tell its size; this much is covered on common phones.
    float part = Screen::Upright() ? 0.4f : 0.55f;
    return {0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height) * part};
}

void Input::KeyChanged(Key key, bool down) {
    if (key == Key::None || key >= Key::Count) return;
    // Asks Fed and not held, because held lags until BeginFrame: with Shift and A struck within
    // one frame, Shift is not held yet but was already fed as down, so the stroke for A gets its
    // shift.
    auto fed = [](Key a, Key b) { return keys[static_cast<int>(a)].Fed() || keys[static_cast<int>(b)].Fed(); };
    keys[static_cast<int>(key)].Feed(down);
    if (!down) return;
    nextStrokes.push_back({key, fed(Key::LeftShift, Key::RightShift), fed(Key::LeftCtrl, Key::RightCtrl),
                           fed(Key::LeftAlt, Key::RightAlt), ""});
}

void Input::TextTyped(std::string_view text) { nextStrokes.push_back({Key::None, false, false, false, std::string(text)}); }

void Input::PointerMovedTo(Vector2 position, Vector2 by) {
    lastFed = position;
    Waiting().push_back({Change::Kind::Move, Change::Mouse, position, by});
}
void Input::MouseChanged(MouseButton button, bool down) {
    if (button >= MouseButton::Count) return;
    Waiting().push_back({down ? Change::Kind::Press : Change::Kind::Release, Change::Mouse, {}, {}, button});
}
void Input::WheelTurned(float notches, float sideways) {
    nextWheel += notches;
    nextWheelSideways += sideways;
}

void Input::TouchBegan(int64_t id, Vector2 position) { Waiting().push_back({Change::Kind::Press, id, position}); }
void Input::TouchMoved(int64_t id, Vector2 position) { Waiting().push_back({Change::Kind::Move, id, position}); }
void Input::TouchEnded(int64_t id, Vector2 position) { Waiting().push_back({Change::Kind::Release, id, position}); }

void Input::LoseFocus() {
    losesFocus = true;
    for (Press& key : keys) key.Release();
    for (Press& button : mouse) button.Release();
    Waiting().clear();
    // touchIds may still list fingers that ended this frame. BeginFrame erases those before it
    // reaches their Cancel, and ApplyTouch then drops it as unknown.
    for (int64_t id : touchIds) Waiting().push_back({Change::Kind::Cancel, id});
    LockPointer(false);
    ShowPointer(true);
}

void Input::BeginFrame() {
    // Backwards, so that an erase doesn't shift entries still to be visited. The test relies on
    // the order of TouchPhase: Ended and Cancelled come last. Erasing before the queue is read
    // lets an id that comes down again start as a new touch.
    for (size_t i = touches.size(); i-- > 0;) {
        touches[i].moved = {};
        if (touches[i].phase < TouchPhase::Ended) {
            touches[i].phase = TouchPhase::Resting;
            continue;
        }
        touches.erase(touches.begin() + static_cast<std::ptrdiff_t>(i));
        touchIds.erase(touchIds.begin() + static_cast<std::ptrdiff_t>(i));
    }
    focusLost = std::exchange(losesFocus, false);
    pointerMoved = {};
    wheel = std::exchange(nextWheel, 0.0f);
    wheelSideways = std::exchange(nextWheelSideways, 0.0f);
    strokes = std::exchange(nextStrokes, {});

    // After a press or release the rest of what that finger or the mouse did waits for the next frame.
    std::vector<int64_t> full;
    // Moves pass until a press, release or cancel closes their source for this frame. For a move
    // to (10, 5), a press and a move to (20, 5), the first frame shows the press at (10, 5) and
    // the second the last move. What waits goes back into the emptied queue in its old order.
    for (const Change& change : std::exchange(Waiting(), {})) {
        if (std::find(full.begin(), full.end(), change.finger) != full.end()) {
            Waiting().push_back(change);
            continue;
        }
        if (change.finger == Change::Mouse) ApplyMouse(change);
        else ApplyTouch(change);
        if (change.kind != Change::Kind::Move) full.push_back(change.finger);
    }
    // After the queue, so that a button fed just now shows in the same frame as the pointer's
    // place.
    for (Press& key : keys) key.NextFrame();
    for (Press& button : mouse) button.NextFrame();
}

void Input::ApplyMouse(const Change& change) {
    if (change.kind != Change::Kind::Move) {
        mouse[static_cast<int>(change.button)].Feed(change.kind == Change::Kind::Press);
        return;
    }
    pointer = change.position;
    pointerMoved += change.by;
}

void Input::ApplyTouch(const Change& change) {
    auto known = std::find(touchIds.begin(), touchIds.end(), change.finger);
    if (known == touchIds.end()) {
        if (change.kind != Change::Kind::Press) return;   // it went down before the window had the focus
        // With fingers 0 and 2 down, a new one becomes 1.
        int number = 0;
        while (std::any_of(touches.begin(), touches.end(), [&](const Touch& one) { return one.finger == number; })) ++number;
        touches.push_back({number, change.position, {}, TouchPhase::Began});
        touchIds.push_back(change.finger);
        if (number == 0) pointer = change.position;
        return;
    }
    Touch& touch = touches[static_cast<size_t>(known - touchIds.begin())];
    // Leaves early, as a Cancel carries no position and the lines below would throw the finger to
    // the origin.
    if (change.kind == Change::Kind::Cancel) {
        touch.phase = TouchPhase::Cancelled;
        return;
    }
    touch.moved += change.position - touch.position;
    touch.position = change.position;
    touch.phase = change.kind == Change::Kind::Release ? TouchPhase::Ended : TouchPhase::Moved;
    if (touch.finger == 0) pointer = touch.position;
}

void Input::DeviceTilted(std::optional<Vector3> newAcceleration, std::optional<Quaternion> newAttitude) {
    acceleration = newAcceleration;
    attitude = newAttitude;
}

void Input::Clear() {
    DeviceTilted({});
    Waiting().clear();
    for (Press& key : keys) key = {};
    for (Press& button : mouse) button = {};
    touches.clear();
    touchIds.clear();
    strokes.clear();
    nextStrokes.clear();
    pointer = pointerMoved = lastFed = {};
    wheel = wheelSideways = nextWheel = nextWheelSideways = 0;
    typing = pointerTaken = focusLost = losesFocus = false;
    pointerShown = true;
    pointerLocked = false;
    ownKeyboard = {};
}
