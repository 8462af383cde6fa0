/*
 * Moves its children around a flattened ring, in real time, so slowed game time doesn't hold them
 * up.
 */
#include "game/ui/pieces/CirclingStars.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(CirclingStars, radius, seconds)

void CirclingStars::Update() {
    const auto turns = static_cast<float>(std::fmod(Time::RealNow() / seconds, 1.0)), each = 1 / static_cast<float>(object->ChildCount());
    for (int i = 0; i < object->ChildCount(); ++i) {
        // Four stars stand a quarter turn apart. At 270 degrees near is 1: lowest and full size.
        // At 90 it is -1: highest and 0.6.
        const float angle = (turns + each * static_cast<float>(i)) * 2 * Pi, near = -std::sin(angle);
        const Ref<Object> star = object->Child(i);
        star->SetLocalPosition({radius * std::cos(angle), -radius * 0.3f * near, 0});
        star->SetLocalScale(0.8f + 0.2f * near);
    }
}
