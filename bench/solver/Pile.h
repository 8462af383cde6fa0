#pragma once

// Where 300 balls and boxes start between a floor and two walls.
constexpr int BodyCount = 300;

struct Spot {
    float x, y;
    bool ball;
};
inline Spot SpotOf(int i) {
    return {static_cast<float>(i % 30) * 1.2f - 17, 1.0f + static_cast<float>(i / 30) * 1.2f, i % 2 == 0};
}
