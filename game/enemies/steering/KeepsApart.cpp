#include "game/enemies/steering/KeepsApart.h"

#include <algorithm>
#include <vector>

#include "engine/Engine.h"
#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/common/MyFunction.h"

DESCRIBE(KeepsApart, flies, rooted, arm)

static std::vector<KeepsApart*> all;
static const EngineHook clear(Engine::Moment::ClearState, [] { all.clear(); });

void KeepsApart::OnEnable() {
    body = object->Get<Body>();
    agent = object->Get<PathAgent>();
    const Ref<Collider> shape = object->Get<Collider>();
    half = shape ? shape->GetBounds().extents.x : 0.5f;
    given = {};
    here = object->Position().XY();
    all.push_back(this);
}

void KeepsApart::OnDisable() { std::erase(all, this); }

void KeepsApart::PhysicsStep() {
    constexpr float Still = 0.5f;   // units/s
    if (!body) return;
    here = body->Position();
    if (rooted || body->Kind() != BodyKind::Dynamic) return;
    const bool inTheAir = !flies && body->gravityScale > 0 && std::fabs(body->Velocity().y) > Still;   // it must land where it means to
    const Vector2 push = inTheAir ? Vector2() : Push();
    const bool onPath = agent && agent->ActiveAndEnabled() && agent->canMove;   // which moves the body whatever its velocity is
    if (agent) agent->push = onPath ? push : Vector2();
    Glide(onPath ? Vector2() : push);
}

void KeepsApart::Glide(Vector2 push) {
    if (push == Vector2() && given == Vector2()) return;
    const Vector2 own = body->Velocity();
    const float length = given.Length();
    const Vector2 way = length > 0 ? given / length : Vector2(), left = way * Clamp(Dot(own, way), 0, length);   // it may have stopped meanwhile
    body->SetVelocity(own - left + push);
    given = push;
}

Vector2 KeepsApart::Push() {
    constexpr float Person = 0.55f;                // half of one
    constexpr float Upright = 0.65f;               // from the middle of a person to that of the head, or of the legs
    constexpr float Aside = 1.6f;                  // units/s: slower than they walk, so that one gets past another
    const float between = flies ? 1.0f : 0.2f;     // from side to side: wings, boards and guns reach far out
    const float fastest = flies ? 4.0f : Aside;    // still slower than they fly
    const float height = flies ? 0.75f : 1.0f;     // counts less than width: who floats over another one keeps farther off
    Vector2 push;
    const auto keepFrom = [&](Vector2 from, float room, float speed, bool first) {
        const float squared = from.LengthSquared();
        if (squared >= room * room) return;
        const float distance = std::sqrt(squared);
        const Vector2 out = distance > 0.05f ? from / distance : Vector2(first ? -1.0f : 1.0f, 0);
        push += out * (speed * std::min(2 * (1 - distance / room), 1.0f));
    };
    for (const KeepsApart* other : all) {
        const Vector2 from = here - other->here;
        if (other != this) keepFrom({from.x, height * from.y}, half + other->half + between, fastest, Id() < other->Id());
    }
    const auto keepFromPerson = [&](const Ref<Object>& one, float speed) {
        if (!one || !one->Active()) return;
        const Vector2 middle = one->Position().XY();
        keepFrom(here - Vector2(middle.x, Clamp(here.y, middle.y - Upright, middle.y + Upright)), half + Person + arm, speed, true);
    };
    if (MiniStatek_Obsluga::instance) {
        for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) keepFromPerson(one, Aside);
    }
    push = ClampLength(push, fastest);
    keepFromPerson(MyFunction::Shared()->Player, 2 * Aside);   // no crowd pushes anybody into him
    if (!flies) {
        const Vector2 along = object->Right().XY();
        const float side = Dot(push, along);
        push = along * side;
    }
    return push;
}
