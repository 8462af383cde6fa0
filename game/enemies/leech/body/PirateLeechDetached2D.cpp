/*
 * Turns segments cut off a leech into a short-lived wreck that keeps one clock and one list of
 * parts. Create fills that list. Each frame Update drops parts that are gone, moves the wreck
 * through Drift, plays bursts when they fall due and destroys it at the end. Pieces with physics
 * fly by themselves and the wreck follows their middle; otherwise they hang below the wreck's
 * object and move with it. MarkLiving adds the same component as a mark, which Update and
 * OnDestroy leave alone.
 */
#include "game/enemies/leech/body/PirateLeechDetached2D.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"

DESCRIBE(PirateLeechDetached2D)

void PirateLeechDetached2D::Create(const std::vector<Ref<PirateLeechPart2D>>& source, Ref<PirateLeechDamageEffects2D> channels,
                                   Vector2 inheritedVelocity, bool physicsPieces) {
    if (source.empty() || !source.front()) return;
    const Ref<Object> object = Object::Create("Pirate Leech severed rear");
    object->SetPosition(source.front()->object->Position());
    const Ref<PirateLeechDetached2D> wreck = object->Add<PirateLeechDetached2D>();
    wreck->damageEffects = channels;
    wreck->physicsPieces = physicsPieces;
    // An inherited velocity of (4, 0) with the front segment facing right gives (1.8, 0) - (1.2,
    // 0) = (0.6, 0), so the wreck falls behind the leech.
    wreck->drift = inheritedVelocity * 0.45f - source.front()->object->Right().XY() * 1.2f;
    wreck->nextBurst = source.size() == 1 ? 0 : 0.38f;
    for (const Ref<PirateLeechPart2D>& part : source) {
        if (!part) continue;
        part->SetTargetable(false);
        part->object->SetParent(physicsPieces ? nullptr : object);
        if (const Ref<Collider> solid = part->object->Get<Collider>()) solid->SetEnabled(false);
        if (const Ref<Body> body = part->object->Get<Body>(); body && physicsPieces) {
            // Impulse divided by mass is the change of speed, so light and heavy pieces alike gain
            // exactly drift.
            body->AddImpulse(wreck->drift * body->Mass());
            body->AddTurnImpulse(Random::Range(-0.5f, 0.5f));
        }
        wreck->parts.push_back(part);
    }
}

void PirateLeechDetached2D::MarkLiving(const Ref<PirateLeechBoss2D>& controller) {
    if (controller) controller->object->Add<PirateLeechDetached2D>()->livingBoss = controller;
}

void PirateLeechDetached2D::Update() {
    constexpr float Lasts = 2.65f, BurstsUntil = 2.5f, BurstEvery = 0.3f;
    if (livingBoss) return;
    elapsed += Time::Delta();
    // Has to come before Drift, which divides by the number of parts and uses each one unchecked.
    std::erase_if(parts, [](const Ref<PirateLeechPart2D>& part) { return !part; });
    if (parts.empty()) return Destroy(Ref<Object>(object));
    Drift(Time::Delta());
    if (elapsed >= Lasts) {
        if (damageEffects) damageEffects->PlayPartDeath(object->Position().XY());
        return Destroy(Ref<Object>(object));
    }
    if (elapsed < nextBurst) return;
    if (parts.size() == 1) {
        Burst();
        Kick();
        nextBurst = elapsed + Random::Range(0.02f, 0.5f);
    } else if (elapsed < BurstsUntil) {
        const Ref<PirateLeechPart2D>& part = Random::Of(parts);
        if (damageEffects) damageEffects->PlayDeathPulse(part->object->Position().XY());
        // Counts on from the planned moment, not from elapsed, so a late frame doesn't shift the
        // rhythm: 0.38, 0.68 and so on up to 2.48.
        nextBurst += BurstEvery;
    }
}

void PirateLeechDetached2D::Drift(float dt) {
    if (physicsPieces) {
        Vector3 middle;
        for (const Ref<PirateLeechPart2D>& part : parts) middle += part->object->Position() / static_cast<float>(parts.size());
        return object->SetPosition(middle);
    }
    object->SetPosition(object->Position() + Vector3(drift * dt));
    object->SetAngle(object->Angle() + 9 * dt);
    // Exponential decay slows it equally at any frame rate; after 2 s about half of the drift is
    // left.
    drift *= std::exp(-0.35f * dt);
    for (size_t i = 0; i < parts.size(); ++i) {
        const float turn = 2.4f * std::sin(11 * elapsed + static_cast<float>(i)) * dt;
        parts[i]->object->SetLocalRotation(parts[i]->object->LocalRotation() * Quaternion::AroundZ(turn));
    }
}

// Somewhere on the last segment.
void PirateLeechDetached2D::Burst() {
    const Ref<Object> part = parts.front()->object;
    const Ref<CircleCollider> round = part->Get<CircleCollider>();
    const Vector2 place = round ? round->Offset() + Random::InUnitCircle() * round->Radius() : Random::InUnitCircle();
    if (damageEffects) damageEffects->PlayLongDeath(part->PointToWorld(place).XY());
}

void PirateLeechDetached2D::Kick() {
    const Vector2 way = Direction(Random::Range(0.0f, 360.0f)) * 3;
    const Ref<Body> body = physicsPieces ? parts.front()->object->Get<Body>() : nullptr;
    if (body) body->SetVelocity(way);
    else drift = way;
}

void PirateLeechDetached2D::OnDestroy() {
    if (livingBoss || !physicsPieces) return;
    for (const Ref<PirateLeechPart2D>& part : parts) {
        // Create took these pieces out of the wreck's hierarchy, so they have to be destroyed one
        // by one.
        if (part) Destroy(Ref<Object>(part->object));
    }
}
