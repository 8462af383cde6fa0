#pragma once

#include <map>
#include <random>
#include <set>

#include "engine/input/Controllers.h"
#include "engine/input/Input.h"

// Somebody who presses, clicks, swipes and tilts whatever there is. The same seed does the same again.
class WildHands {
public:
    explicit WildHands(unsigned seed) : random(seed) {}
    void Move();   // once a frame

private:
    bool Chance(float part) { return std::uniform_real_distribution<float>(0, 1)(random) < part; }
    int Pick(int count) { return std::uniform_int_distribution<int>(0, count - 1)(random); }
    Vector2 Place();
    void UseKeys();
    void UseMouse();
    void UseFingers();
    void UsePad();

    struct Finger {
        Vector2 at, way;
    };
    std::mt19937 random;
    std::set<Key> keys;
    std::set<MouseButton> buttons;
    std::map<int, Finger> fingers;
    int lastFinger = 0;
    Controller* pad = nullptr;
    std::set<PadButton> padButtons;
};
