/*
 * Brings capsules from where they lie into the lander, in stages that hand over through lists in
 * MyFunction. An active capsule stands in ObiektyZasobyDoZebrania, where ZbieraczZasobow looks for
 * the nearest and hooks it to its line. ShipDistanceResourceHandler then watches the lines, and
 * near the lander it pulls the capsule in and books it as a sleeper. From the hook until it is
 * booked or let go, the capsule is also in ZasobyPrzewozone, which keeps it from being hooked
 * twice.
 */
#include "game/items/loot/ZbieraczZasobow.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/hints/Hints.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/PlaceMissions.h"
#include "game/save/GameSettingsService.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/scenery/hanging/Ropes.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(OnEnableAddToZasoby, myFunction)
DESCRIBE(CallsForRescue, Rescuers)
DESCRIBE(ShipDistanceResourceHandler, myFunction, MaskaScian, OdKierdyPrzyciaga, ZebranySound, SpradzajCoJakisCzas)
DESCRIBE(ZbieraczZasobow, myFunction, OdKierdyPrzyciaga, MaskaScian, ObjectPullerLina, ShipDistanceResourceHandler, SprawdzajCoJakisCzas)

// How far it is from one to the other; out of reach when something is in the way.
static float Way(Object& from, Object& to, float reach, LayerMask walls) {
    constexpr float OutOfReach = 1e9f, Lying = 1;   // the ground under it hides nothing
    const Vector2 way = (to.Position() - from.Position()).XY();
    const float distance = way.Length();
    // The ray ends 1 unit short of the target: over a distance of 6 it checks 5. Up to 1 unit
    // apart there is no ray at all, so two objects in the same place cause no division by zero.
    if (distance > reach || (distance > Lying && Physics::Ray(from.Position().XY(), way / distance, distance - Lying, walls))) return OutOfReach;
    return distance;
}

// --- The capsule

void OnEnableAddToZasoby::OnEnable() {
    auto& list = myFunction->ObiektyZasobyDoZebrania;
    if (std::find(list.begin(), list.end(), Ref<Object>(object)) == list.end()) list.emplace_back(object);
}

void OnEnableAddToZasoby::OnDisable() { std::erase(myFunction->ObiektyZasobyDoZebrania, Ref<Object>(object)); }

void CallsForRescue::OnTriggerBegin(const Contact& contact) {
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    if (Rescuers.Has(contact.Layer()) && missions && !missions->RescueMission->isMissionActive) missions->UruchomMisje(MissionsManager::MisionType::RescueMission);
}

// --- On the line

void ZbieraczZasobow::SprawdzajCoJakisCzas() {
    auto& list = myFunction->ObiektyZasobyDoZebrania;
    std::erase(list, nullptr);
    Ref<Object> nearest;
    // The limit shrinks with each find. With a reach of 3 and capsules at 2.5, 1.5 and 2, the
    // second replaces the first, and the third is out of reach before a ray is cast.
    float best = OdKierdyPrzyciaga;
    for (const Ref<Object>& capsule : list) {
        const auto& towed = myFunction->ZasobyPrzewozone;
        const float way = Way(*object, *capsule, best, MaskaScian);
        if (way > best || std::find(towed.begin(), towed.end(), capsule) != towed.end()) continue;
        best = way;
        nearest = capsule;
    }
    if (!nearest) return;
    // The capsule on the line was skipped above, so the hint comes only when another one is in
    // reach.
    if (ObjectPullerLina->Target) return Hints::Tell("OneSleeperAtATime");
    // The target must be set before DodajDoListy, which reads it from the line.
    ObjectPullerLina->Target = nearest;
    ShipDistanceResourceHandler->DodajDoListy(ObjectPullerLina);
}

void ZbieraczZasobow::OnDisable() {
    CancelCalls();
    // With its target gone, the line drops out of the handler's list at the next check. The
    // capsule can be hooked again as long as it is active.
    if (ObjectPullerLina) std::erase(myFunction->ZasobyPrzewozone, std::exchange(ObjectPullerLina->Target, nullptr));   // it stays where it is
}

// --- Into the lander

void ShipDistanceResourceHandler::DodajDoListy(Ref<ObjectPullerLina> target) {
    ListaRzeczyKtoreCiagne.push_back(target);
    myFunction->ZasobyPrzewozone.push_back(target->Target);
    Actions::ZasobZebranyPrzezPlayera.Raise(target->Target);
    // One repeating check serves all lines; it cancels itself when none is left and is started
    // again here.
    if (!CallPending("SpradzajCoJakisCzas")) CallLater("SpradzajCoJakisCzas", 0.1f, 0.1f);
}

void ShipDistanceResourceHandler::SpradzajCoJakisCzas() {
    std::erase_if(ListaRzeczyKtoreCiagne, [](const Ref<ObjectPullerLina>& line) { return !line || !line->Target; });
    if (ListaRzeczyKtoreCiagne.empty()) return CancelCalls("SpradzajCoJakisCzas");
    const Ref<Object>& lander = myFunction->StatekPlayer;
    if (!lander) return;
    for (const Ref<ObjectPullerLina>& line : ListaRzeczyKtoreCiagne) {
        // Emptying the line at once frees it for the next capsule and keeps the next check from
        // starting a second TakeIn for this one.
        if (Way(*lander, *line->Target, OdKierdyPrzyciaga, MaskaScian) <= OdKierdyPrzyciaga) StartRoutine(TakeIn(std::exchange(line->Target, nullptr)));
    }
}

Routine ShipDistanceResourceHandler::TakeIn(Ref<Object> capsule) {
    constexpr float PerSecond = 2;   // slow enough to be followed
    ListaPrzyciaganych.push_back(capsule);
    const Vector3 from = capsule->Position();
    // Half a second in all. It aims at where the lander is now, so the capsule also reaches one
    // that moves. If the lander goes away, the loop ends early and the capsule is booked all the
    // same.
    for (float part = 0; part < 1 && capsule && myFunction->StatekPlayer; part += Time::Delta() * PerSecond) {
        capsule->SetPosition(Lerp(from, myFunction->StatekPlayer->Position(), part));
        co_await NextFrame();
    }
    std::erase(ListaPrzyciaganych, capsule);
    // Must come before Aboard, which switches the capsule off.
    if (capsule && capsule->Active()) MenagerPowiadomien::TellOf(*capsule, "SleeperInShuttle");
    Aboard(capsule);
}

void ShipDistanceResourceHandler::Aboard(const Ref<Object>& capsule) {
    std::erase(myFunction->ZasobyPrzewozone, capsule);
    // A booked capsule is inactive, so a second call for it adds no second sleeper.
    if (!capsule || !capsule->Active()) return;
    if (ZebranySound && GameSettingsService::VoiceReactionsEnabled()) ZebranySound->Play(2, 1);
    if (Ref<ObiektZapisywalny> known = capsule->Get<ObiektZapisywalny>()) known->UsunMnieZBazyDanych();
    capsule->SetActive(false);
    ZasobyNaStatku::Przechowaj(Zasoby::KomoraHiber, 1);   // a pod aboard thaws him like any other sleeper
    Actions::ZasobZebranyPrzezStatek.Raise(capsule);
    // Comes last, so that listeners to the event above still get the capsule before it returns to
    // its pool.
    if (Pools::Of(capsule)) GiveBackOrDestroy(capsule);
}

void ShipDistanceResourceHandler::TakeAllIn() {
    for (const Ref<ObjectPullerLina>& line : std::exchange(ListaRzeczyKtoreCiagne, {})) {
        if (line) Aboard(std::exchange(line->Target, nullptr));
    }
}

void ShipDistanceResourceHandler::OnDisable() {
    CancelCalls();
    ListaRzeczyKtoreCiagne.clear();
    // The list is emptied before the loop, since Aboard raises an event and its listeners
    // shouldn't meet a half-handled list. Capsules that still hang on a line are not booked here;
    // TakeAllIn does that.
    for (const Ref<Object>& capsule : std::exchange(ListaPrzyciaganych, {})) Aboard(capsule);   // the last bit of its way
}
