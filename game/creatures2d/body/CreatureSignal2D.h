#pragma once

#include "game/creatures2d/Creatures2D.h"
#include "game/creatures2d/body/SurfaceAnchor2D.h"

enum class CreatureSignalKind2D { FootPlanted, Landed, WeaponFired, Impact };
enum class CreaturePartKind2D { Body, Head, Neck, UpperLeg, LowerLeg, Foot, Weapon, Tail };

// Something that players should see or hear: a foot set down, a landing, a shot, a hit.
struct CreatureSignal2D {
    CreatureSignalKind2D kind = CreatureSignalKind2D::FootPlanted;
    Ref<ProceduralCreature2D> creature;
    int partIndex = 0;               // leg, weapon or part; -1 for a landing
    CreaturePartKind2D bodyPart = CreaturePartKind2D::Body;   // what was hit
    Vector3 position;
    Vector3 direction;               // ground normal, way of the shot or of the hit
    Vector3 normal;                  // of the ground
    float relativeSpeed = 0;
    float intensity = 0;             // about 1 for a strong one
    float time = 0;                  // game time
    SurfaceAnchor2D support;         // what was stepped on

    const Ref<Collider>& Surface() const { return support.collider; }
    const Ref<Body>& SurfaceBody() const { return support.body; }
    CreatureSignal2D ForPresentation() const;   // at the place where its ground is drawn

    static CreatureSignal2D Contact(Ref<ProceduralCreature2D> owner, CreatureSignalKind2D kind, int index,
                                    const SurfaceAnchor2D& anchor, float speed);
    static CreatureSignal2D Shot(Ref<ProceduralCreature2D> owner, int index, Vector3 at, Vector3 direction, float intensity);
    static CreatureSignal2D Impact(Ref<ProceduralCreature2D> owner, const CreatureImpact2D& hit, float speed);
};

// A hit as it reaches the body.
struct CreatureImpact2D {
    CreaturePartKind2D part = CreaturePartKind2D::Body;
    int index = 0;                   // of the leg or weapon
    Vector2 point;
    Vector2 impulse;
    int64_t attackId = 0;            // the same attack counts once; 0 always counts
};
