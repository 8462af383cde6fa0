#pragma once

#include <vector>

#include "engine/object/Component.h"

class Control;
class Gen_Mapy_Swiata;
class Iko_NaMapie;
class RectTransform;

// Lets keys and gamepads reach the places that can be chosen: over each lies a button that no pointer feels. Pressing the
// chosen one again flies there. Whatever the map shows, they have something selected.
class MapStops : public Component {
public:
    static constexpr int Order = -190;     // after the icons have moved

    Ref<Gen_Mapy_Swiata> map;
    Ref<Object> stop;                      // template
    std::vector<Ref<Control>> entrances;   // the first that is there is selected first; none is: a place

    void LateUpdate();

private:
    struct Stop {
        Ref<RectTransform> button;
        Ref<Iko_NaMapie> icon;
    };
    void Pressed(size_t index);
    void KeepSomethingSelected() const;
    std::vector<Stop> stops;
};
