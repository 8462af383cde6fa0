#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Event.h"
#include "engine/physics/Layers.h"

class Camera;
class Object;

enum class SwipeDirection : uint8_t {
    None,    // it is no swipe yet
    Right, UpRight, Up, UpLeft, Left, DownLeft, Down, DownRight,
    Other    // back where it began
};

// What one finger is doing. Places are in pixels, origin lower left. No thumb rests still: until it has strayed far
// enough to swipe, it is told to be where it came down.
struct Gesture {
    int finger = 0;         // the lowest number that was free when it went down; the left mouse button counts as one
    int touchCount = 1;     // fingers down, one that lifts just now included
    double since = 0;       // real time it went down
    Vector2 start, position;
    Vector2 delta;          // since the last frame
    float deltaTime = 0;    // s of game time this frame lasts
    Vector2 swipe;          // from its start to where it is
    SwipeDirection direction = SwipeDirection::None;
    float pinch = 0;        // pixels two fingers moved apart since the last frame; negative: closer
    bool overInterface = false;   // it went down on the interface, or one of two that pinch; stays until it lifts
    Ref<Object> picked;           // what it went down on; stays until it lifts
    bool cancelled = false;       // it didn't lift: the window lost it

    Vector3 WorldPoint(const Camera& camera, float distance) const;    // that far in front of it; the sign doesn't matter
};

// Fingers, and the left mouse button as one of them, turned into touches, swipes, taps and pinches. All are told before
// the frame callbacks, those of one finger in order. Those on the interface are told as well, and marked.
class Gestures {
public:
    static inline Event<const Gesture&> touchStarted, touchHeld, touchEnded;   // held: every frame while it is down
    static inline Event<const Gesture&> touchCancelled;                        // `touchEnded` follows
    static inline Event<const Gesture&> swipeStarted, swiped, swipeEnded;      // swiped: every frame, at rest too
    static inline Event<const Gesture&> dragStarted;                           // a swipe that began on a picked object
    static inline Event<const Gesture&> simpleTapped, doubleTapped;            // a double tap is two simple ones first
    static inline Event<const Gesture&> pinched;                               // the mouse wheel pinches too

    static inline bool detectInterface = true;   // off: no finger counts as being on the interface
    static inline LayerMask pickLayers = LayerMask::All();   // of colliders that can be picked

    // The topmost interface element under a point that takes pointers; the interface answers.
    static inline Ref<Object> (*interfaceAt)(Vector2 screen) = nullptr;

    static bool OverInterface(Vector2 screen) { return interfaceAt && interfaceAt(screen); }
    static int TouchCount();

    static void BeginFrame();   // the engine's side
    static void Clear();

private:
    struct Finger;
    static std::vector<Finger>& Fingers();
    static Finger* Find(int source);
    static void Press(int source, Vector2 position);
    static void Follow(Finger& finger, Vector2 position);
    static void Move(int source, Vector2 position);
    static void Lift(int source, Vector2 position, bool cancelled);
    static void Pinch();
};
