#include "game/combat/shots/TrigerPocisk.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(TrigerPocisk, MyId, UseID, MyDamage, HitWalEfekt, HitMetalEfekt, HitBodyEfekt, RozwalajSciany, ScianaZiemia, ObiektyITD_Metal,
         ObiektyITD_Body, WybuchajNaWarstwieLayer, EfektNaWybuch, ForceOdrzutu, Niesmietleny, RodzajObrazenia, Usun)

void TrigerPocisk::OnCreate() {
    projectileCollider = object->Get<Collider>();
    templatesId = MyId;
    templatesDamage = MyDamage;
}

void TrigerPocisk::OnEnable() { DemageT = MyDamage; }

void TrigerPocisk::OnGivenBack(Pool&) {
    MyId = templatesId;
    MyDamage = templatesDamage;
    Shooter = nullptr;
}

void TrigerPocisk::Usun() {
    if (!Niesmietleny) Despawnuj();
}

void TrigerPocisk::Despawnuj() {
    if (!object->ActiveSelf()) return;
    Pool* pool = Pools::Find("P");
    if (pool && pool->Gave(object)) pool->GiveBack(object);
    else object->SetActive(false);
}

bool TrigerPocisk::Spares(const ITakeDamage& receiver) const { return UseID && receiver.ID() == MyId; }

void TrigerPocisk::Hit(ITakeDamage& receiver, Collider& where, bool spends) {
    int left = DemageT - receiver.HitPoints();
    Vector2 place = object->Position().XY();
    Vector2 point = where.ClosestPoint(projectileCollider ? projectileCollider->ClosestPoint(where.GetBounds().center.XY()) : place);
    DamageInfo hit(object, DemageT, MyId, object->ToWorld().right.XY(), ForceOdrzutu, RodzajObrazenia, point);
    hit.Shooter = Shooter;
    receiver.TakeDamage(hit);
    if (spends) DemageT = Clamp(left, 0, DemageT);
}

void TrigerPocisk::Show(const Ref<EfektRozw>& effect, Vector3 direction) {
    if (!effect) return;
    effect->SetupID(MyId);
    effect->RozwalTo(object->Position(), direction);
}

void TrigerPocisk::OnTriggerBegin(const Contact& contact) {
    if (!object->ActiveSelf() || !contact.collider) return;   // it is gone since it touched something else
    Collider& other = *contact.collider;
    int layer = other.object->layer;
    Ref<ITakeDamage> receiver = other.object->Get<ITakeDamage>();
    Vector3 back = -object->ToWorld().right;
    if (ScianaZiemia.Has(layer)) {
        Show(HitWalEfekt, back);
        if (RozwalajSciany && receiver) Hit(*receiver, other, true);
        if (!RozwalajSciany || !receiver || DemageT <= 0) Usun();
    }
    if (ObiektyITD_Metal.Has(layer) || layer == OnLayer::Metal) {
        if (other.object->tag != "Body") Show(HitMetalEfekt, back);
        if (!receiver || !Spares(*receiver)) {
            if (receiver) Hit(*receiver, other, false);
            Usun();
        }
    }
    if (ObiektyITD_Body.Has(layer) && !(receiver && Spares(*receiver))) {
        Show(HitBodyEfekt, back);
        if (receiver) Hit(*receiver, other, true);
        if (DemageT < 1) Usun();
    }
    if (EfektNaWybuch && WybuchajNaWarstwieLayer.Has(layer)) {
        if (receiver && !Spares(*receiver)) Hit(*receiver, other, true);
        Show(EfektNaWybuch, back);
        Despawnuj();
    }
}
