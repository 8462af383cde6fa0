/*
 * Lays a dark picture over a room and fades it in while the captain is elsewhere and the view is
 * close, and out again otherwise. Without an active captain it stays away.
 */
#include "game/ship/look/RoomDusk.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/save/MyFunction.h"

DESCRIBE(RoomDusk, inside, strength)

void RoomDusk::Start() {
    const Ref<SpriteRenderer> dusk = object->Get<SpriteRenderer>();
    // Taken once, so later changes to the room's picture aren't followed.
    dusk->sprite = inside->sprite;
    dusk->size = inside->size;
}

void RoomDusk::Update() {
    constexpr float WholeShip = 30;   // a view whose shorter side is so long shows it
    constexpr float Fade = 0.5f;      // s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Camera> camera = Camera::Main();
    Bounds room = inside->WorldBounds();
    room.Grow(1);   // who stands in a doorway is in both rooms
    // Without a camera the view has no size and counts as close.
    const Vector2 view = camera ? camera->ShownRect().Size() : Vector2();
    const bool dark = captain && captain->Active() && std::min(view.x, view.y) < WholeShip && !room.Contains(captain->Position());
    const float wanted = dark ? strength : 0;
    if (now == wanted) return;
    // A full fade takes half a second whatever the strength: 0.1 changes by 0.2 a second.
    now = MoveTowards(now, wanted, strength / Fade * Time::Delta());
    const Ref<SpriteRenderer> dusk = object->Get<SpriteRenderer>();
    dusk->color.a = now;
    dusk->SetEnabled(now > 0);
}
