#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class MyFunction;
class ShipRooms;
class Vector3Var;

// For joysticks, which have no pointer: in the view of the ship, the room in the middle of the screen is selected as soon
// as the player has moved the view. A gamepad's cross leads to the next room that way.
class SelectRoomWithJoystick : public Component {
public:
    float CoIleSprawdzam = 0.5f;   // game time of the next look
    Ref<MyFunction> MyFunctionSkr;
    Ref<::ShipRooms> ShipRooms;
    Vector3 LasPoz;                // the place looked at last

    void OnEnable();
    void Update();

private:
    void FollowCross();
    Vector2 cross;                 // as it is pressed
    bool glides = false;           // the view moves by itself
};

// Selects the room in which the captain stands.
class AutoSelektRoom : public Component {
public:
    Ref<Vector3Var> PlayerPoz;
    Ref<::ShipRooms> ShipRooms;
    float CoIleSprawdzam = 1.5f;   // game time of the next look

    void Update();
};
