/*
 * Lets the captain clear a piece of junk by working on it with his tool. Focus starts the work if
 * he is allowed to and no wall is in between; Update then adds up the time while his state and
 * tool confirm it, and Zebrany ends it with loot and effects. The captain's own state decides
 * whether work goes on, so it is asked again every frame.
 */
#include "game/ship/stores/Smiec.h"

#include "engine/animation/Feedback.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(Smiec, CoDajeZaUsuniecie, IlePracyDoWykonania, DoUsniecia, EfektNaRozb, NaKoniec, EfektFeedback)

static const LayerMask MaskaScianStatku = LayerMask::Of({OnLayer::ShipWalls});

void Smiec::OnEnable() {
    JestemUsuwany = workFeedbackPlaying = false;
    WykonanaPraca = nextBurst = 0;   // the pool hands it out again
}

bool Smiec::CanInteract(float) {
    // Without a captain in the scene nothing forbids it.
    Ref<PlayerStateMenager> state = OfCaptain<PlayerStateMenager>();
    return !state || state->CanCollectLoot();
}

bool Smiec::Allowed(const PlayerStateMenager& captain) const { return (allowCollectionOutsideTutorial || captain.MogeZbieracSmieci) && captain.CanCollectLoot(); }

void Smiec::OnFocused(Ref<Object> ObiektPlayer) {
    if (!ObiektPlayer || ObiektPlayer->tag != "Player") return;
    playerStateMenager = ObiektPlayer->Get<PlayerStateMenager>();
    if (!playerStateMenager || !Allowed(*playerStateMenager)) return;
    if (!Sees(*ObiektPlayer)) return;
    // The captain's state has the last word on whether the work starts.
    JestemUsuwany = playerStateMenager->ZaczynamSpawanie(object);
}

bool Smiec::Sees(Object& captain) const {
    const Vector2 from = captain.Position().XY(), way = object->Position().XY() - from;
    const float distance = way.Length();
    // Closer than 0.001 there is no direction to cast along, and dividing by the distance could
    // divide by zero.
    return distance < 0.001f || !Physics::Ray(from, way / distance, distance, MaskaScianStatku);
}

// He may be repairing something else, so the object he works on has to be this one.
bool Smiec::IsWorkedOn() const { return playerStateMenager && playerStateMenager->IsRepairing() && playerStateMenager->ObiektKtoryNapawiam == object; }

void Smiec::Rest() {
    if (workFeedbackPlaying && EfektFeedback) EfektFeedback->Stop();
    workFeedbackPlaying = false;
}

void Smiec::OnUnfocused() {
    // Only if he is still busy here; otherwise losing focus would break off his work on another
    // object.
    if (IsWorkedOn()) playerStateMenager->TransitionToState(playerStateMenager->IdleState.get());
    Rest();
    JestemUsuwany = false;
}

void Smiec::Update() {
    if (!JestemUsuwany) return;
    // A pause keeps the work done so far and JestemUsuwany, so he carries on where he stopped.
    if (!IsWorkedOn() || !playerStateMenager->IsRepairToolWorking()) return Rest();
    if (!workFeedbackPlaying && EfektFeedback) EfektFeedback->Play();
    workFeedbackPlaying = true;
    WykonanaPraca += Time::Delta();
    if (Time::Now() > nextBurst) {
        nextBurst = Time::Now() + Random::Range(0.1f, 0.5f);
        if (EfektNaRozb) EfektNaRozb->Rozwal();
    }
    if (WykonanaPraca >= IlePracyDoWykonania) Zebrany();
}

void Smiec::Zebrany() {
    if (Ref<Object> captain = MyFunction::Shared()->Player) {
        // The callback holds its own copy of the type, so it doesn't need this junk, which is
        // given back or destroyed below.
        ZasobyEmiter::instance->SpamujZasony(object->Position(), CoDajeZaUsuniecie, captain, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1},
                                             [type = CoDajeZaUsuniecie](int count) { ZasobyNaStatku::Przechowaj(type, count); });
    }
    if (IsWorkedOn()) {
        playerStateMenager->CompleteRepairWork();
        playerStateMenager->TransitionToState(playerStateMenager->IdleState.get());
    }
    Rest();
    JestemUsuwany = false;
    if (NaKoniec) NaKoniec->Rozwal();
    // Comes last, since the object that goes may be the one this component sits on.
    GiveBackOrDestroy(DoUsniecia ? DoUsniecia : Ref<Object>(object));
}
