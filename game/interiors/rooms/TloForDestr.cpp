/*
 * Removes plates of a back wall, with a burst or silently. Both ways end in WylaczPoCichu, which
 * switches the collider off, and TakeDamage asks for that collider, so a plate that is gone
 * ignores further hits.
 */
#include "game/interiors/rooms/TloForDestr.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(TloForDestr, Kol, SkrawekToWlacz, ObjDoWylaczenia, EfektyDoRozw, SprajtyDoWylaczenia, GameObjDoWylaczenia, Dir)
DESCRIBE(UsunTloPodSpodem, boundry, maska)

void TloForDestr::TakeDamage(DamageInfo& damageInfo) {
    if (Kol->Enabled()) Rozwal(damageInfo.Obiekt);
}

void TloForDestr::Rozwal(const Ref<Object>& o) {
    // Points from the other object to the plate, so the pieces fly on, away from it. Without an
    // object the last direction stays, at first straight up.
    if (o) Dir = object->Position() - o->Position();
    Rozwal();
}

void TloForDestr::Rozwal() {
    if (SkrawekToWlacz) {
        // A random quarter turn, so that equal remains look different.
        SkrawekToWlacz->SetLocalEulerAngles({0, 0, 90.0f * static_cast<float>(Random::Range(0, 4))});
        SkrawekToWlacz->SetActive(true);
    }
    WylaczPoCichu();
    for (const Ref<EfektRozw>& effect : EfektyDoRozw) {
        if (effect) effect->RozwalTo(effect->object->Position(), Dir);
    }
}

void TloForDestr::WylaczPoCichu() {
    if (ObjDoWylaczenia) ObjDoWylaczenia->SetActive(false);
    for (const Ref<SpriteRenderer>& picture : SprajtyDoWylaczenia) {
        if (picture) picture->SetEnabled(false);
    }
    for (const Ref<Object>& more : GameObjDoWylaczenia) {
        if (more) more->SetActive(false);
    }
    Kol->SetEnabled(false);
}

void UsunTloPodSpodem::CheckCollisionWithLayer() {
    const Bounds area = boundry->WorldBounds();
    // The box starts on the area and sweeps down by its own height: one that is 2 high also
    // searches the 2 units below. One plate at most is taken away.
    RayHit hit = Physics::BoxCast(area.center.XY(), area.Size().XY(), 0, {0, -1}, area.Size().y, maska);
    if (Ref<TloForDestr> plate = hit ? hit.collider->object->Get<TloForDestr>() : nullptr) plate->WylaczPoCichu();
}
