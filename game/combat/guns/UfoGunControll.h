#pragma once

#include <array>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class FeedbackPlayer;
class MyFunction;
class ParticleSystem;
class PerkData;
class PlayerStateMenager;
class PlayerWeapon;
class SpriteRenderer;
class WeaponObject;
struct Quaternion;

// The gun in the hands of the captain or of a gunner. It turns round freely, fires while its trigger is held, and reloads.
class UfoGunControll : public Component, public IFire {
public:
    bool CzyJestemPlayerem = true;      // the captain's
    Ref<PlayerStateMenager> PlayerStateMenagerSkr;   // knows at whom he aims
    Ref<MyFunction> myFunction;
    Ref<PlayerWeapon> PlayrWeaponClass;
    Ref<Object> RotLufa;                // is turned: the gun with all that hangs on it
    Ref<Object> AimObjLookAt;           // its x axis is where he aims
    Ref<SpriteRenderer> AimKoierunek;   // a mark beside him that shows where he aims, for who has no pointer; may be none
    Ref<Object> Lufa, LufaKierune;      // the muzzle, and a point ahead of it
    Ref<Object> LufaKieruDystans;       // farther ahead: where a beam goes first
    std::array<Ref<Object>, 2> ExraLufaKierunek;     // the two points beside it, for three shots at once
    Ref<Object> LuskiLauucnherDir;      // where casings fly out
    Ref<PerkData> perkData;
    Ref<FeedbackPlayer> Sound_Atak;     // now and then when he begins to shoot: his battle cry
    AuthoredEvent<Vector3> BedzieStrzelal;           // before a shot, with the place he aims at
    AuthoredEvent<const DamageInfo&> StrzalPociskEvent;   // after it, with the recoil
    float czasOdswiezaniaWrogow = 1;    // s between looks for enemies that may help him aim
    float aimSyncToleranceDeg = 3;      // the gun may fire when it is turned this near to where he aims
    std::string PoolName = "P";

    void FireAction(bool Fire) override;
    void ChangeWeapon(Ref<WeaponObject> WaponObj);   // drops the reload of another one
    bool IsAimSynced() const;
    void OdswiezListeWrogow();
    void AimAtPlace(Vector3 place);      // until he moves or sees somebody

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();

private:
    enum class AimBy { Target, Stick, Pointer };     // whom he aims at by himself; the right stick; the mouse
    AimBy Aims() const;
    void Aim(Vector2 direction);                     // at once
    void AimWithHelp(Vector2 direction, bool help);  // towards an enemy that is nearly there
    void AimBoneUpdate();
    void TurnWithHim();
    void AimAhead();
    void FaceAim();
    void ShowAim();

    void StartBurst();
    void StopBurst();
    void ReloadInQuiet();
    Routine Burst();
    void Shoot();
    Quaternion AnglePocisku(Vector2 direction) const;
    Vector3 ShotBegins() const;
    void FireProjectile(Vector2 direction);
    int Damage() const;

    // Particles that come out of the gun, made of whatever the weapon asks for.
    struct Emitter {
        Ref<Object> source, made;
        ParticleSystem* From(const Ref<Object>& wanted, const Ref<Object>& place);   // none without one
    };
    void FirePellets(Emitter& barrel, Vector2 direction);

    bool CzyStrzeeam = false, isFireT = false, isReloading = false;
    RoutineHandle burst;
    Ref<WeaponObject> held, reloaded;   // the last one each
    Ref<Object> celowanyWrog;
    std::vector<Ref<Object>> enemyList;
    Emitter pellets, flash, casings;
    std::array<Emitter, 2> sidePellets;
};
