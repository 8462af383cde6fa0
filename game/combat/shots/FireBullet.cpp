/*
 * Fires one shot from a muzzle towards a point. Effects, sound and particles come first and need
 * no projectile; the projectile follows if template, muzzle and target are all there. It is placed
 * and turned, then given its shooter and whichever of side, damage and speed the flags allow, and
 * at last the recoil pushes the body.
 */
#include "game/combat/shots/FireBullet.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/common/AudioEvent_.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(FireBullet::Hand, Lufa, CelKier, Pocisk, Sound)
DESCRIBE(FireBullet, Lufa, CelKier, Pocisk, Right, Left, EfektDoRzw, ParikklePocisk, Sound, ASource, Volume, AddAngle, PoolName, MyId, SetSpeed, SetDamage, SetID,
         SpeedT, DamageT, Odrzut, ForceSilaOdrzutu, Rig, Fire, FireR, FireL)

void FireBullet::FireFrom(const Hand& hand) {
    // The hand's muzzle and target replace the shared ones and stay for later calls of Fire, while
    // an empty template or sound leaves the former one in place.
    Lufa = hand.Lufa;
    CelKier = hand.CelKier;
    if (hand.Pocisk) Pocisk = hand.Pocisk;
    if (hand.Sound) Sound = hand.Sound;
    Fire();
}

void FireBullet::Fire() {
    for (const Ref<EfektRozw>& effect : EfektDoRzw) {
        if (effect) effect->Rozwal();
    }
    if (Sound) Sound->PlayInPoz(object->Position(), ASource, Volume);
    if (ParikklePocisk) {
        Ref<ISetDamage> pellets = ParikklePocisk->object->Get<ISetDamage>();
        if (SetDamage && pellets) pellets->SetupDamage(DamageT);
        ParikklePocisk->Play();
    }
    if (!Pocisk || !Lufa || !CelKier) return;
    Quaternion rotation = Quaternion::Euler({0, 0, AngleOf((CelKier->Position() - Lufa->Position()).XY()) + AddAngle});
    Pool* pool = Pools::Find(PoolName);
    // Without a pool of that name the shot is a fresh copy.
    Ref<Object> shot = pool ? pool->Take(Pocisk, Lufa->Position(), rotation) : Copy(Pocisk, Lufa->Position(), rotation);
    if (Ref<TrigerPocisk> hit = shot->Get<TrigerPocisk>()) hit->Shooter = object;
    if (Ref<ISetID> side = shot->Get<ISetID>(); SetID && side) side->SetupID(MyId);
    if (Ref<ISetDamage> hit = shot->Get<ISetDamage>(); SetDamage && hit) hit->SetupDamage(DamageT);
    if (Ref<ISpeed> motion = shot->Get<ISpeed>(); SetSpeed && motion) motion->SetupSpeed(SpeedT);
    // The push goes against the object's own right side, not against the shot's path. Normalizing
    // after z is dropped keeps its strength at ForceSilaOdrzutu.
    if (Odrzut && Rig) Rig->AddImpulseAt(-object->ToWorld().right.XY().Normalized() * ForceSilaOdrzutu, object->Position().XY());
}
