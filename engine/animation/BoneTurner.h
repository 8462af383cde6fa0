#pragma once

#include <string>

#include "engine/object/Component.h"

class Skeleton;

// Turns a bone as its object is turned: the arm of somebody who aims. What a BoneFollower does, the other way round. The
// object may stand anywhere; a figure that is mirrored or turned round still points where the object does.
class BoneTurner : public Component {
public:
    Ref<Skeleton> skeleton;   // none: the one on it or above it
    std::string bone;         // is turned, until
    std::string tip;          // this bone below it lies in the direction of the object's x axis. Empty: the bone's own x axis does
    float angle = 0;          // degrees on top
    bool adds = false;        // its clip goes on: drawn for a figure that stands upright and works straight ahead

    void OnEnable();
    void OnDisable();

private:
    void Turn(Skeleton& figure);
    Ref<Skeleton> hooked;
};
