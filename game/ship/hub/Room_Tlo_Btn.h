#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Room;
struct Gesture;

// On a room's background, in the view of the ship: a tap selects the room, a drag lets go of the selection.
class Room_Tlo_Btn : public Component {
public:
    Ref<Room> MojRoom;
    Vector2 StartPoz;   // where the touch began

    // Write down what touches meet, for whoever looks for a room that can't be selected.
    static void DiagnoseRawTouches();
    static void DiagnosePosition(const std::string& stage, Vector2 position, int finger);

    void OnEnable();
    void OnDisable();

private:
    bool Mine(const Gesture& gesture) const;
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void OnDragStarted(const Gesture& gesture);
};
