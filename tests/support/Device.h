#pragma once

#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Object.h"

enum class With { Mouse, Keys, Gamepad, Finger };

// What one player has in hand: mouse and keyboard, keys alone, a gamepad alone, or fingers. Nothing here waits: the game
// sees one change a frame, in their order.
class Device {
public:
    explicit Device(With with);   // once the engine runs

    // Until the next call; -1 to 1 each way. A thumb needs a stick that is shown; where a finger draws him instead, call it each frame.
    void Steer(Vector2 way);
    // Aims at a place on the screen, `way` from who aims, and fires or digs. On a phone the captain does both by himself;
    // where there is no stick on the screen, a finger points.
    void Fire(bool on, Vector2 at = {}, Vector2 way = {});
    void Touch(bool on, Vector2 at);     // a finger, or the held mouse button, rests there
    void LetGo() { Steer({}), Fire(false); }
    // A key, or what does the same on this device. False: nothing does, or nothing that a finger could touch.
    bool Strike(Key key);
    // What a finger touches in place of a key; none: nothing on the screen does the same.
    static Ref<Object> ShownFor(Key key);
    void ClickOn(Vector2 at) const;                               // on a thing of the world, by mouse or finger; pixels
    static void TapOn(Vector2 at);
    static void TapOn(const Object& element) { TapOn(PlaceOf(element)); }

    // For fingers: true once it can be seen. Until then each call swipes its list a bit farther.
    bool BringIntoView(const Object& element);

    static Vector2 PlaceOf(const Object& element);   // pixels

    const With with;
    Controller* pad = nullptr;

private:
    void Draw(Vector2 way);
    Vector2 steered, thumb;   // where the thumb is on the stick; (0, 0): lifted
    Vector2 drawnFrom;        // where its stroke began, without a stick
    int rests = 0;            // frames that it has, at the end of a stroke
    void EndSwipe();
    Vector2 swipe;            // where a finger rests on a list; (0, 0): lifted
    bool points = false, pulled = false;
};
