#pragma once

#include "engine/animation/Tween.h"
#include "engine/data/Shared.h"
#include "engine/math/Random.h"
#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class DorrSpamujaceWrogow;
class Doors;
class EfektRozw;
class FeedbackPlayer;
class FireBullet;
class Life;
class MyFunction;
class MySetColor;
class PlanetOutpostSystem;
class SpriteEmissionController2D;
struct PlanetOutpostState;

// An enemy house on a planet: sends waves when the captain is near, shoots at him, and bursts when it is shot or the
// ground below it is dug away.
class PlanetOutpostHouse : public Component, public ITakeDamage {
public:
    Ref<Doors> Door;
    Ref<DorrSpamujaceWrogow> Spawner;            // knows the enemies and the captain's place
    Ref<Object> SpawnPoint;
    Ref<FireBullet> Gun;
    Ref<Object> Aim, Barrel;                     // turns to the target; springs back
    Ref<FeedbackPlayer> FireFeedback;            // with each shot
    Ref<SpriteEmissionController2D> GunEmission; // its lamp 0 lights just before it
    Ref<Life> Health;
    Ref<EfektRozw> HurtEffect, DestroyEffect;
    Ref<MySetColor> ColorFeedback;
    Ref<::MyFunction> MyFunction;
    Ref<Object> AimTarget;                       // where others aim; none: the house

    void Initialize(Ref<PlanetOutpostSystem> system, Shared<PlanetOutpostState> saved, int seed);
    int ID() const override { return 0; }
    int HitPoints() const override;
    void TakeDamage(DamageInfo& damageInfo) override;
    void DestroyHouse(Vector3 direction);        // its parts fly that way
    Vector3 GetVisualCenter() const;             // the middle of what is seen of it

    void OnEnable();
    void OnDisable();
    void Update();

private:
    void Watch();
    Routine Wave();
    void Turret();
    Ref<Object> NearestInSight() const;
    bool ClearShot(Vector2 target) const;
    void Warn(bool on);
    Ref<Object> Target() const { return AimTarget ? AimTarget : Ref<Object>(object); }

    Ref<PlanetOutpostSystem> owner;
    Shared<PlanetOutpostState> state;
    SeededRandom random{0};
    float nextWave = 0, nextScan = 0, nextShot = 0, nextGroundCheck = 0;   // game time
    bool sending = false, destroyed = false;
    Ref<Object> target;
    Vector3 barrelRest;
    Tween recoil;
};
