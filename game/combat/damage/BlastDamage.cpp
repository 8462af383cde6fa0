/*
 * Deals the damage of a blast in one call. Hurt first strikes the colliders of the Wrog layers
 * within radius, except those behind something in stopsAt, and then the single nearest piece of
 * ground close by. Both go through Strike, which passes over whatever has no ITakeDamage.
 */
#include "game/combat/damage/BlastDamage.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/common/fights/Contracts.h"
#include "game/effects/BombCascade.h"

DESCRIBE(BlastDamage, Damage, radius, push, Wrog, stopsAt, ground, DamageType, Hurt)

void BlastDamage::Strike(const Collider& one, Vector2 way) const {
    const Ref<ITakeDamage> receiver = one.object->Get<ITakeDamage>();
    if (!receiver) return;
    DamageInfo hit(object, Damage, 0, way, push, DamageType, one.ClosestPoint(object->Position().XY()));
    receiver->TakeDamage(hit);
}

void BlastDamage::Hurt() {
    constexpr float Beside = 0.6f;   // world units
    // Held in a variable to the end of Hurt, so that the strikes below all fall within its
    // lifetime.
    BombCascade::Scope chain = BombCascade::Blast(*object);
    // Holds at most 32 colliders. Both searches write into it, so the second may only run once the
    // first loop is done with its span.
    std::array<Ref<Collider>, 32> found;
    const Vector2 middle = object->Position().XY();
    const auto within = [&](float reach, LayerMask layers) { return std::span(found).first(static_cast<size_t>(Physics::OverlapCircle(middle, reach, layers, found))); };
    for (const Ref<Collider>& one : within(radius, Wrog)) {
        if (!one) continue;   // it went with the one before
        // The line ends at the nearest point of the collider, not at its center. With no layers in
        // stopsAt nothing counts as hidden.
        const bool hidden = stopsAt.bits && Physics::Line(middle, one->ClosestPoint(middle), ContactFilter(stopsAt, false));
        if (!hidden) Strike(*one, one->GetBounds().center.XY() - middle);
    }
    const std::span<Ref<Collider>> pieces = ground.bits ? within(Beside, ground) : std::span<Ref<Collider>>();
    const auto away = [&](const Ref<Collider>& one) { return Distance(one->ClosestPoint(middle), middle); };
    if (!pieces.empty()) {
        // Needs at least one piece, as the test above ensures: for an empty span min_element
        // returns the end, which must not be dereferenced.
        const Collider& nearest = **std::ranges::min_element(pieces, {}, away);
        Strike(nearest, nearest.ClosestPoint(middle) - middle);
    }
}
