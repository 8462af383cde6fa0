/*
 * Small scene components: one shows a single child out of several, one hides an object by what is
 * in view, two keep a single instance, and the rest pass on a position, a switch or a trigger.
 * They mostly act in the engine's callbacks. The child chooser has two ways in: by chance when
 * enabled, or by a call with a seed when useSeed is set.
 */
#include "game/flow/components/SceneComponents.h"

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "game/flow/values/Values.h"
#include "game/save/MyFunction.h"

DESCRIBE(RandomChildActivator, children, randomizationId, useSeed, DestroyNiePotrzebne, Index, ActivateRandomChild, AktivateNextChild, ActivateChildAtIndex)
DESCRIBE(WhenObjectsOffScreenTurnOff, MyFunctionSkr, ObjKtoreMajaBycWidoczne, OffestZaEkranem, ObjDoWylaczenia, Sprawdzaj)
DESCRIBE(UsunNaWczytanie)
DESCRIBE(KamPoz, CelWKamerze)
DESCRIBE(UpdatePlayerPoz, PlayerPoz, Stop)
DESCRIBE(TargetSetToMyPozAndRot, Target)
DESCRIBE(OnDisableWlaczObj, ObjDoWlaczenia)
DESCRIBE(OnTrigger2dEvent, OnEnter, Warstwa)
DESCRIBE(WylaczKolider, Kolider)
DESCRIBE(ZmienKierunek, Kontener, KierunekB, ZmienKierunekF)
DESCRIBE(InteractiveObject, Piorytet, DystOdPlayeraZebyAktywowac, MyFunctionSkr, OnSimpleTap)

// --- One of several children

void RandomChildActivator::InitializeChildrenList() { children.assign(object->Children().begin(), object->Children().end()); }

void RandomChildActivator::OnEnable() {
    if (!useSeed) ActivateRandomChild();
}

void RandomChildActivator::DeactivateAllChildren() {
    for (const Ref<Object>& child : children) {
        if (child) child->SetActive(false);
    }
}

void RandomChildActivator::ActivateChildAtIndex(int index) {
    DeactivateAllChildren();
    // All are off by now, so an index outside the list shows none: with three children, -1 and 3
    // both do that.
    if (index >= 0 && index < static_cast<int>(children.size())) children[static_cast<size_t>(index)]->SetActive(true);
}

void RandomChildActivator::ActivateRandomChild() {
    if (!children.empty()) ActivateChildAtIndex(Random::Range(0, static_cast<int>(children.size())));
}

void RandomChildActivator::ActivateRandomChildWithSeed(int seed) {
    // The id sets activators apart that get the same seed: seed 100 with ids 0 and 1 gives 100 and
    // 101.
    Random::Seed(static_cast<uint32_t>(seed + randomizationId));
    ActivateRandomChild();
    // Comes after the choice, since it destroys the children that are inactive.
    UsunNiePotrzenme();
}

void RandomChildActivator::UsunNiePotrzenme() {
    if (!Engine::Playing() || !DestroyNiePotrzebne) return;
    for (const Ref<Object>& child : children) {
        if (child && !child->Active()) Destroy(child);
    }
}

void RandomChildActivator::AktivateNextChild() {
    // Read afresh, as children may have come or gone since OnCreate.
    InitializeChildrenList();
    if (children.empty()) return;
    // Wraps around: of three, 2 is followed by 0. A random choice doesn't change Index, so
    // stepping goes on from the last step.
    Index = (Index + 1) % static_cast<int>(children.size());
    ActivateChildAtIndex(Index);
}

// --- In view or not

void WhenObjectsOffScreenTurnOff::Sprawdzaj() {
    bool seen = false;
    for (const Ref<Object>& one : ObjKtoreMajaBycWidoczne) {
        if (!one) continue;
        Vector2 at = MyFunctionSkr->PozWKamerze(one->Position());
        float margin = OffestZaEkranem;
        // The view runs from 0 to 1 on both axes, so a margin of 0.2 accepts -0.2 to 1.2.
        seen |= at.x > -margin && at.x < 1 + margin && at.y > -margin && at.y < 1 + margin;
    }
    // One object in view is enough. With an empty list nothing counts as seen and the object goes
    // off.
    ObjDoWylaczenia->SetActive(seen);
}

// --- The only ones of their kind

template <class T>
static void StayAlone(T& one) {
    // The first to be created stays; a later one takes its whole object with it.
    if (T::instance) Destroy(one.object);
    else T::instance = &one;
}

void UsunNaWczytanie::OnCreate() {
    Pools::Get("P");
    StayAlone(*this);
}

void KamPoz::OnCreate() { StayAlone(*this); }

// --- Relays

void UpdatePlayerPoz::Update() {
    // While stopped, the shared value keeps the last position written.
    if (!Stop) PlayerPoz->position = object->Position();
}

void TargetSetToMyPozAndRot::Update() { Target->SetPose(object->Position(), object->Rotation()); }

void OnDisableWlaczObj::OnEnable() {
    for (const Ref<Object>& one : ObjDoWlaczenia) one->SetActive(false);
}

void OnDisableWlaczObj::OnDisable() {
    for (const Ref<Object>& one : ObjDoWlaczenia) {
        // Tested here because an object may be gone by the time this one is switched off.
        if (one) one->SetActive(true);
    }
}

void OnTrigger2dEvent::OnTriggerBegin(const Contact& contact) {
    if (Warstwa.Has(contact.Layer())) OnEnter.Raise();
}

void WylaczKolider::iSterowanie(bool Stop) { Kolider->SetEnabled(!Stop); }

void ZmienKierunek::ZmienKierunekF(int Kierunek) {
    // Other values, 0 among them, keep the present direction.
    if (Kierunek != 1 && Kierunek != -1) return;
    KierunekB = Kierunek;
    Vector3 angles = Kontener->LocalEulerAngles();
    // Left is half a turn about y; the tilt in x and z is kept.
    Kontener->SetLocalEulerAngles({angles.x, Kierunek < 0 ? 180.0f : 0.0f, angles.z});
}
