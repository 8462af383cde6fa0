#pragma once

#include <string>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/fights/Contracts.h"
#include "game/common/OnLayer.h"

class BiblioBroni;
class Body;
class Camera;
class EfektRozw;
class Life;
class TrigerPocisk;
class WeaponObject;

// The little ship with which bosses are tried: it flies by keys and shoots at the pointer, with any of the game's weapons.
class OctoBossShipTestPlayer2D : public Component, public ITakeDamage {
public:
    static constexpr int Side = 99002;

    Ref<TrigerPocisk> Projectile;                    // template; its shot without a weapon
    Ref<BiblioBroni> WeaponLibrary;
    Ref<EfektRozw> ImpactTemplate;                   // what its shots show, unless
    bool UseOriginalEffects = false;
    int WeaponIndex = 3;
    Ref<Object> Visual;
    Ref<Camera> View;
    float MoveSpeed = 13, ShotSpeed = 55;            // units/s
    float ShotInterval = 0.18f;                      // s
    int ShotDamage = 15;
    LayerMask TargetMask = LayerMask::Of({OnLayer::Enemies});
    float ProjectileForceOverride = -1;              // knockback; below 0: the shot's own
    bool ExternalInput = false;                      // a test steers:
    Vector2 TestMove;
    int ReceivedHits = 0, FiredShots = 0;

    int ID() const override { return Side; }
    int HitPoints() const override;
    void TakeDamage(DamageInfo& info) override;

    Ref<WeaponObject> SelectedWeapon() const;
    std::string WeaponLabel() const;
    void NextWeapon();
    bool FireAt(Vector2 target);
    void ResetPlayer();

    void OnCreate();
    void Update();
    void PhysicsStep();

private:
    void PrepareShot(Object& shot, const Ref<WeaponObject>& weapon) const;

    Ref<::Life> life;
    Ref<Body> body;
    Ref<Object> staging, muzzle, aim;
    std::vector<Ref<Object>> spawnedShots;
    Vector2 move, spawn;
    float nextShot = 0;
};

// A block that breaks, for saws and drills.
class OctoSawTestBlock2D : public Component, public ITakeDamage {
public:
    int health = 70, id = 99001;
    bool disappearAtZero = true;
    int Hits = 0;

    int ID() const override { return id; }
    int HitPoints() const override { return std::max(health, 0); }
    void TakeDamage(DamageInfo& info) override;
    void ResetBlock();

    void OnCreate();

private:
    int initialHealth = 0;
    Vector3 initialPosition;
    Quaternion initialRotation;
};
