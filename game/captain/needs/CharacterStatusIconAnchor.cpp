/*
 * Once a frame this puts its object over a character's root, at a height that grows with his size,
 * and lifts it by the room that RoomAbove works out on the screen. The place eases after that
 * target, with a limit on how far it trails. It jumps there when a picture has just appeared or
 * the root has leapt.
 */
#include "game/captain/needs/CharacterStatusIconAnchor.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/hud/bars/HealthBar.h"

DESCRIBE(CharacterStatusIconAnchor, characterRoot, bubbles, height, smoothTime, maxLag, teleportDistance)

static bool Visible(const Ref<Object>& bubble) {
    constexpr float Nothing = 0.001f;
    return bubble && bubble->Active() && std::fabs(bubble->LocalScale().x) > Nothing && std::fabs(bubble->LocalScale().y) > Nothing;
}

float CharacterStatusIconAnchor::RoomAbove(Vector3 place) const {
    const Ref<Camera> camera = Camera::Main();
    float most = 0;
    for (const Ref<Object>& bubble : bubbles) {
        const Ref<SpriteRenderer> back = camera && Visible(bubble) ? bubble->GetBelow<SpriteRenderer>() : nullptr;
        if (!back) continue;
        const Bounds area = back->WorldBounds();
        // Measures as if the object stood at `place`, so the lift it already has doesn't feed back
        // into the result.
        const Vector3 way = place - object->Position();
        const Rect seen = Rect::FromCorners(camera->WorldToScreen(area.Min() + way).XY(), camera->WorldToScreen(area.Max() + way).XY());
        if (seen.height > 0) most = std::max(most, WorkBar::RoomAbove(seen) * area.Size().y / seen.height);
    }
    return most;
}

void CharacterStatusIconAnchor::LateUpdate() {
    if (!characterRoot || std::ranges::none_of(bubbles, Visible)) {
        wasVisible = false;
        return;
    }
    const Vector3 root = characterRoot->Position(), size = characterRoot->WorldScale();
    const float scale = std::fabs(size.y);
    constexpr float Speed = 10;   // 1/s
    const Vector3 usual = root + Vector3(0, scale * height);
    // A frame of 0.02 s closes a fifth of the gap; the cap keeps one longer than 0.1 s from
    // overshooting.
    raised += (RoomAbove(usual) - raised) * std::min(1.0f, Speed * Time::Delta());
    const Vector3 target = usual + Vector3(0, raised);
    // The exchange has to come first: behind another condition it could be skipped, and wasVisible
    // would stay false.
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
    // Divides the root's scale out again: for (-2, 2) this gives (-1, 1), which under a mirrored
    // parent comes out unmirrored.
    object->SetLocalScale({part(scale, size.x), part(scale, size.y), part(1, size.z)});
}
