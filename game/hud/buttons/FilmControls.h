#pragma once

#include "engine/object/Component.h"

struct Gesture;

// Nothing lies over the picture of a film. Whoever touches the screen meanwhile gets the button of the settings, for a
// moment. Switched on as long as a film runs.
class FilmControls : public Component {
public:
    static inline Ref<FilmControls> instance;
    Ref<Object> button;

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    void Show(const Gesture& touch);
    void Hide();
};
