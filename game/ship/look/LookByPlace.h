#pragma once

#include "engine/object/Component.h"

// Below a room: shows one of its own children, by the room's place in the ship, so that rooms of a kind differ. Two of these
// with numbers of children that share no factor make as many rooms as their product before one comes again.
class LookByPlace : public Component {
public:
    void Choose();
    void OnEnable();
    void OnDisable();
    void Start() { Choose(); }
};
