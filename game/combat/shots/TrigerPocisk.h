#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/fights/Contracts.h"

class Collider;
class EfektRozw;
class Pool;
struct Contact;

// What a shot does to the things it touches. It flies on with the damage that a body didn't need.
class TrigerPocisk : public Component, public ISetDamage, public ISetID {
public:
    int MyId = 10000;                 // the shooter's side
    bool UseID = false;               // spares that side
    int MyDamage = 1;
    Ref<EfektRozw> HitWalEfekt, HitMetalEfekt, HitBodyEfekt;
    bool RozwalajSciany = true;       // hurts walls and ground, too
    LayerMask ScianaZiemia, ObiektyITD_Metal, ObiektyITD_Body;   // walls and ground, metal things, bodies
    LayerMask WybuchajNaWarstwieLayer;   // it blows up there, with
    Ref<EfektRozw> EfektNaWybuch;
    float ForceOdrzutu = 0;           // knockback
    bool Niesmietleny = false;        // only its own explosion ends it
    DamageType RodzajObrazenia = DamageType::Pocisk;
    Ref<Object> Shooter;              // of this flight

    void SetupDamage(int Demage) override { MyDamage = DemageT = Demage; }
    void SetupID(int ID) override { MyId = ID; }
    void Usun();

    void OnCreate();
    void OnEnable();
    void OnGivenBack(Pool& pool);     // the next shooter begins with the template's values
    void OnTriggerBegin(const Contact& contact);

private:
    bool Spares(const ITakeDamage& receiver) const;
    void Hit(ITakeDamage& receiver, Collider& where, bool spends);
    void Show(const Ref<EfektRozw>& effect, Vector3 direction);
    void Despawnuj();

    Ref<Collider> projectileCollider;
    int templatesId = 0, templatesDamage = 0;
    int DemageT = 1;                  // left in this flight
};
