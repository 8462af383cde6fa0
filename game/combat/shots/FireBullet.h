#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/combat/damage/DeviceDamage.h"
#include "game/common/fights/Contracts.h"

class AudioEvent_;
class Body;
class EfektRozw;
class ParticleSystem;

// A muzzle: one shot at a time, towards a point. For turrets, and for hands that throw.
class FireBullet : public Component, public ISetID {
public:
    struct Hand {
        Ref<Object> Lufa, CelKier;        // where the shot starts, and where it flies
        Ref<Object> Pocisk;               // template; none: as before
        Ref<AudioEvent_> Sound;
    };

    Ref<Object> Lufa, CelKier, Pocisk;
    Hand Right, Left;
    std::vector<Ref<EfektRozw>> EfektDoRzw;   // of the muzzle
    Ref<ParticleSystem> ParikklePocisk;
    Ref<AudioEvent_> Sound;
    int ASource = 1;                      // of the mixer
    float Volume = 1;
    float AddAngle = 0;                   // degrees
    std::string PoolName = "P";
    int MyId = 0;                         // whose shots these are
    bool SetSpeed = false, SetDamage = false, SetID = false;   // what a shot takes from here
    float SpeedT = 10;
    DeviceDamage DamageT = 1;
    bool Odrzut = false;                  // pushes its own body back
    float ForceSilaOdrzutu = 10;          // impulse
    Ref<Body> Rig;

    void Fire();
    void FireR() { FireFrom(Right); }
    void FireL() { FireFrom(Left); }
    void SetupID(int ID) override { MyId = ID; }

private:
    void FireFrom(const Hand& hand);
};
