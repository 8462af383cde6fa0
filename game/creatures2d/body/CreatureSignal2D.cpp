/*
 * Builds the records that tell of steps, landings, shots and hits. Three factories stamp the game
 * time, scale the intensity for their kind and fill just the fields that kind uses; the rest keep
 * their defaults. A contact also keeps its anchor, from which ForPresentation later takes the
 * place where the ground is drawn.
 */
#include "game/creatures2d/body/CreatureSignal2D.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

DESCRIBE_ENUM(CreatureSignalKind2D, FootPlanted, Landed, WeaponFired, Impact)
DESCRIBE_ENUM(CreaturePartKind2D, Body, Head, Neck, UpperLeg, LowerLeg, Foot, Weapon, Tail)

CreatureSignal2D CreatureSignal2D::Contact(Ref<ProceduralCreature2D> owner, CreatureSignalKind2D kind, int index,
                                           const SurfaceAnchor2D& anchor, float speed) {
    CreatureSignal2D signal;
    signal.kind = kind;
    signal.creature = owner;
    signal.partIndex = index;
    signal.position = anchor.Point();
    signal.direction = signal.normal = anchor.Normal();
    signal.relativeSpeed = std::max(speed, 0.0f);
    // Speed 2 gives 0.5. Anything up to 0.4, negative speeds included, still gives 0.1, and 8 or
    // more gives 2.
    signal.intensity = Clamp(speed * 0.25f, 0.1f, 2);
    signal.time = Time::Now();
    signal.support = anchor;
    return signal;
}

CreatureSignal2D CreatureSignal2D::Shot(Ref<ProceduralCreature2D> owner, int index, Vector3 at, Vector3 direction,
                                        float intensity) {
    CreatureSignal2D signal;
    signal.kind = CreatureSignalKind2D::WeaponFired;
    signal.creature = owner;
    signal.partIndex = index;
    signal.position = at;
    // A direction shorter than about 0.001 has no usable heading, so the shot then points along
    // +x.
    signal.direction = direction.LengthSquared() > 0.000001f ? direction / direction.Length() : Vector3(1, 0, 0);
    signal.intensity = std::max(intensity, 0.0f);
    signal.time = Time::Now();
    return signal;
}

CreatureSignal2D CreatureSignal2D::Impact(Ref<ProceduralCreature2D> owner, const CreatureImpact2D& hit, float speed) {
    CreatureSignal2D signal;
    signal.kind = CreatureSignalKind2D::Impact;
    signal.creature = owner;
    signal.partIndex = hit.index;
    signal.bodyPart = hit.part;
    signal.position = hit.point;
    signal.direction = hit.impulse.Normalized();
    signal.relativeSpeed = speed;
    // Speed 3 counts as 1, and from 6 on it stays at 2.
    signal.intensity = Clamp(speed / 3, 0, 2);
    signal.time = Time::Now();
    return signal;
}

CreatureSignal2D CreatureSignal2D::ForPresentation() const {
    CreatureSignal2D shown = *this;
    const bool contact = kind == CreatureSignalKind2D::FootPlanted || kind == CreatureSignalKind2D::Landed;
    // Shots, hits and contacts whose anchor is no longer valid keep the position they were
    // recorded with.
    if (!contact || !support.Valid()) return shown;
    shown.position = support.VisualPoint();
    shown.direction = shown.normal = support.VisualNormal();
    return shown;
}
