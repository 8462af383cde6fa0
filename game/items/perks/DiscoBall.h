#pragma once

#include "engine/object/Component.h"
#include "engine/object/Listed.h"

class MyFunction;

// Now and then it plays, and all enemies near it have to dance. Several hang beside each other and play in turn.
class DiscoBall : public Component, public Listed<DiscoBall> {
public:
    Ref<::MyFunction> MyFunction;
    Ref<Object> Party;                // lights and music; off but for then
    float Range = 12;                 // world units
    float First = 3, Pause = 10;      // s to the first dance, from one to the next
    float Lasts = 3;                  // s

    void OnEnable();
    void OnDisable();
    void Play();
    void Stop();
};
