#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class Gen_Mapy_Swiata;
struct Gesture;

// The crosshair of the map: goes where a finger touches, and chooses what lies there. The camera leans after it.
class Celownik_Input : public Component {
public:
    Ref<Gen_Mapy_Swiata> GenMapySwiata;
    float Seed = 0.02f;            // how fast a dragging finger moves it, in debug mode
    Ref<Object> GrafikaKont;       // its picture, while a finger is down

    void Hide();

    void OnEnable();
    void OnDisable();

private:
    void TouchStarted(const Gesture& touch);
    void TouchHeld(const Gesture& touch);
    void TouchEnded(const Gesture& touch) { Hide(); }
    void ChooseAt(Vector2 world, bool goThere);
};
