#pragma once

#include <string>

#include "engine/object/Component.h"

// A place in a room where one of the crew has something to do, when nothing is to be carried. It stands where the middle of
// his body comes.
class WorkSpot : public Component {
public:
    std::string hands;     // what they do: a state of the animator's layer "Work"
    std::string tool;      // what they hold: one of its layer "Gun"; empty: nothing
    int facing = 1;        // 1 right, -1 left
    bool seat = false;     // he sits there, and leaves it to the captain
    Ref<Object> worker;    // none: free
};
