#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Control;
class ScrollView;
enum class MouseButton : uint8_t;
struct Touch;

// A finger or the mouse, as elements are told of it. Positions are pixels, origin lower left.
struct PointerEvent {
    static constexpr int LeftMouse = -1, RightMouse = -2, MiddleMouse = -3;

    int pointer = LeftMouse;   // a finger's number, from 0, or one of the above
    Vector2 position, start;   // now; where it went down
    Vector2 delta;             // since the last frame
    Vector2 scroll;            // notches of the wheel
    Ref<Object> under;         // the topmost element below it
    Ref<Object> pressed;       // who heard that it went down
    Ref<Object> dragged;       // who hears that it is dragged
    bool dragging = false;     // it has left its start
    bool Left() const { return pointer >= LeftMouse; }
};

enum class MoveDirection : uint8_t { None, Left, Up, Right, Down };

struct SelectEvent {
    bool byPointer = false;                          // a press selected it, not a key or the game
    MoveDirection direction = MoveDirection::None;   // OnMove
    bool used = false;                               // OnMove: the selection stays
};

// Hands pointers, keys and gamepads on to the interface. One is current; without one nothing can be pressed.
//
// An element hears of what happens on it by the callbacks OnPointerEnter and so on; what it has no callback for goes to
// the nearest element above that has one.
class EventSystem : public Component {
public:
    static Ref<EventSystem> Current();   // may be none

    // What keys and gamepads work on. A destroyed or switched-off one reads as none.
    Ref<Object> Selected() const;
    // Selecting the same one again tells it anew. None clears the selection.
    void Select(Ref<Object> object, bool byPointer = false);
    // What keys enter the window in front by: the middle of the list that a pointer scrolled last, the control that its
    // canvas names, else its first one. None over the game.
    static Ref<Object> First();
    void SelectFirst();   // if there is one
    void LookAt(const ScrollView& list);   // a pointer scrolled it: keys go on from what can be seen of it
    bool LeftBehind(const Object& element) const;   // it has scrolled that out of sight

    // The topmost element under a point of the screen that takes pointers, of any canvas; none over the world.
    static Ref<Object> ElementAt(Vector2 screen);
    static bool IsOverInterface(int pointer = PointerEvent::LeftMouse);   // where that pointer is now
    static bool IsOverInterface(Vector2 screen) { return static_cast<bool>(ElementAt(screen)); }

    // The nearest control that keys can reach in a direction; none beyond the last one.
    static Control* Neighbour(const Control& from, MoveDirection direction);
    // False when something lies over it: a window in front takes its keys away as well.
    static bool Reachable(const Control& control);

    // Keys or a gamepad were used last, not a pointer: the selection is shown.
    static bool KeysInUse() { return keysInUse; }
    static void ForgetKeys() { keysInUse = false; }
    static void ExpectKeys() { keysInUse = true; }   // somebody has a gamepad in hand
    static bool FingersInUse();   // the last pointer was a finger

    static inline bool stickIsTaken = false;   // the game steers by it: only a gamepad's cross and keys move the selection

    static void Frame();   // the engine calls it before the frame callbacks

    void OnEnable();
    void OnDisable();

private:
    struct Pointer {
        PointerEvent event;
        Ref<Object> entered;   // hears of it leaving, and all above it
        bool down = false;
        bool steers = false;   // it went down on a stick
    };
    Pointer& Find(int id);
    void ProcessPointers();
    void ProcessFinger(const Touch& touch);
    void ProcessMouse(int id, MouseButton button, Object* under);
    void Enter(Pointer& pointer, Object* now);
    void Press(Pointer& pointer);
    void Drag(Pointer& pointer);
    void Release(Pointer& pointer, bool cancelled);
    void ProcessKeys();
    void GoOnBehind();   // a message is gone
    void UseKeys(bool on);
    void Move(MoveDirection direction);
    void Scroll(const Object* from, bool up);

    Ref<Object> selected;
    Ref<Object> behind;         // what was selected when a control of another window took over
    Ref<ScrollView> scrolled;   // by a pointer, since keys selected something
    int shownIn = -1;      // the frame in which there was a selection again
    std::vector<Pointer> pointers;
    MoveDirection held = MoveDirection::None;
    double nextMove = 0;   // real time
    static inline bool keysInUse = false;
    bool fingersLast = false;   // nothing hovers where a finger was lifted
};
