#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class Room;

// All that can go wrong aboard, within a minute: a game of its own in the second area. A cable tears, the next room burns,
// a wall breaks, and then attackers come. A panel does each of it again.
class DangerShow : public Component {
public:
    void OnCreate();
    Routine Start();
    void OnEnable();
    void OnDisable();

    void TearCable();          // above the captain
    void SetFire();            // beside him
    void BreakWall();          // of the room he is in
    void BlowUpFuel();         // in the middle of his room

private:
    static Ref<Room> CaptainsRoom();
    void Draw();
    Rect window{20, 120, 210, 300};
};
