#include "game/captain/needs/CharacterStatusIconAnchor.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(CharacterStatusIconAnchor, characterRoot, bubbles, height, smoothTime, maxLag, teleportDistance)

static bool Visible(const Ref<Object>& bubble) {
    constexpr float Nothing = 0.001f;
    return bubble && bubble->Active() && std::fabs(bubble->LocalScale().x) > Nothing && std::fabs(bubble->LocalScale().y) > Nothing;
}

void CharacterStatusIconAnchor::LateUpdate() {
    if (!characterRoot || std::ranges::none_of(bubbles, Visible)) {
        wasVisible = false;
        return;
    }
    const Vector3 root = characterRoot->Position(), size = characterRoot->WorldScale();
    const float scale = std::fabs(size.y);
    const Vector3 target = root + Vector3(0, scale * height);
    if (!std::exchange(wasVisible, true) || smoothTime <= 0 || Distance(root, previousRootPosition) > scale * teleportDistance) {
        position = target;
        velocity = {};
    } else {
        position = SmoothDamp(position, target, velocity, smoothTime, Time::Delta());
        Vector3 lag = position - target;
        if (lag.Length() > scale * maxLag) position = target + lag * (scale * maxLag / lag.Length());
    }
    previousRootPosition = root;
    object->SetPosition(position);
    object->SetEulerAngles({});
    auto part = [](float whole, float divisor) { return std::fabs(divisor) > 0.0001f ? whole / divisor : 1; };
    object->SetLocalScale({part(scale, size.x), part(scale, size.y), part(1, size.z)});
}
