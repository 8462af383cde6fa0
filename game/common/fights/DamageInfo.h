#pragma once

#include <optional>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Object;

enum class DamageType : int {
    Pocisk = 0,               // bullet or plain hit
    Rozerwanie = 1,           // tearing blast: no corpse
    Przypieczka = 2,          // burn
    WylaczBezEfektu = 3,      // destroyed without an effect
    Frozen = 4
};

// One hit, made by whoever deals it. The receiver may change it.
struct DamageInfo {
    Ref<Object> Obiekt;              // the source; its place is where the hit came from
    Ref<Object> Shooter;             // whose shot it was; none: the source is no shot
    int Damage = 0;
    bool IsContactDamage = false;    // dealt by touching
    int ID = 0;                      // of the side that deals it; 0: the environment
    Vector2 Direction;               // of travel, any length
    float KnockbackStrenght = 0;
    std::optional<Vector2> HitPoint;
    DamageType DamageTypeT = DamageType::Pocisk;

    DamageInfo() = default;
    DamageInfo(Ref<Object> obiekt, int damage, int Id, Vector2 direction, float knockbackStrenght, DamageType damageTypeT,
               std::optional<Vector2> hitPoint = {})
        : Obiekt(obiekt), Damage(damage), ID(Id), Direction(direction), KnockbackStrenght(knockbackStrenght), HitPoint(hitPoint), DamageTypeT(damageTypeT) {}
    // A hit from nobody's side: the id is not kept.
    DamageInfo(Ref<Object> obiekt, int damage, int /*Id*/, DamageType damageTypeT) : Obiekt(obiekt), Damage(damage), DamageTypeT(damageTypeT) {}
};
