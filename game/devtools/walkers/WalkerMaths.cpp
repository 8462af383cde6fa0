/*
 * Converts points between the world and a collider's own space, reads how fast a support moves,
 * and turns keys into walker input. The two conversions use the support unchecked, so callers need
 * an existing collider; SupportVelocity and Usable also take a null one.
 */
#include "game/devtools/walkers/WalkerMaths.h"

#include "engine/input/Input.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

Vector2 WalkerMaths::ToSupport(const Ref<Collider>& support, Vector2 world) { return support->object->PointToLocal(world); }
Vector2 WalkerMaths::FromSupport(const Ref<Collider>& support, Vector2 local) { return support->object->PointToWorld(local); }

Vector2 WalkerMaths::SupportVelocity(const Ref<Collider>& support, Vector2 world) {
    // No support, or one without a body, counts as standing still.
    const Ref<Body> body = support ? support->GetBody() : nullptr;
    return body ? body->VelocityAt(world) : Vector2();
}

bool WalkerMaths::Usable(const Ref<Collider>& collider) { return collider && collider->ActiveAndEnabled(); }

float WalkerInput::Horizontal() {
    const bool left = Input::Held(Key::A) || Input::Held(Key::Left), right = Input::Held(Key::D) || Input::Held(Key::Right);
    return (right ? 1.0f : 0.0f) - (left ? 1.0f : 0.0f);
}

bool WalkerInput::JumpPressed() { return Input::WentDown(Key::Space); }
bool WalkerInput::ResetPressed() { return Input::WentDown(Key::R); }
