/*
 * Registers the single anchors of a scene, lets the gameplay one be removed, and copies the
 * player's position to a shared value while Stop is off.
 */
#include "game/scenery/Anchors.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/common/Values.h"

DESCRIBE(UsunNaWczytanie, Usun)
DESCRIBE(KamPoz, CelWKamerze)
DESCRIBE(UpdatePlayerPoz, PlayerPoz, Stop)

template <class T>
static void StayAlone(T& one) {
    // The first one stays; a later one destroys its own object.
    if (T::instance) Destroy(one.object);
    else T::instance = &one;
}

void UsunNaWczytanie::OnCreate() {
    Pools::Get("P");
    StayAlone(*this);
}

void UsunNaWczytanie::Usun() { Destroy(Ref<Object>(object)); }

void KamPoz::OnCreate() { StayAlone(*this); }

void UpdatePlayerPoz::Update() {
    if (!Stop) PlayerPoz->position = object->Position();
}
