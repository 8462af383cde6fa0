#pragma once

#include "engine/object/Component.h"

class MyFunction;

// Now and then it plays, and all enemies near it have to dance.
class DiscoBall : public Component {
public:
    Ref<::MyFunction> MyFunction;
    Ref<Object> Party;                // lights and music; off but for then
    float Range = 12;                 // world units
    float First = 3, Pause = 10;      // s to the first dance, from one to the next
    float Lasts = 3;                  // s

    void OnEnable();
    void OnDisable() { CancelCalls(); }
    void Play();
    void Stop();
};
