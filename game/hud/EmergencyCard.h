#pragma once

#include "engine/object/Component.h"

class Label;
class Picture;
class Room;
class Sprite;

// Tells where on the ship something burns or sparks; touched, it shows the place.
class EmergencyCard : public Component {
public:
    Ref<Object> card;
    Ref<Picture> icon;
    Ref<Sprite> fire, cable;
    Ref<Label> what, where;

    void ShowPlace();
    void Look();   // once again
    void OnEnable() { CallLater("Look", 0.2f, 0.4f); }
    void OnDisable() { CancelCalls(); }

private:
    Ref<Room> room;
};
