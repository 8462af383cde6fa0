/*
 * Puts test company into a generated place: copied crew members and flying pickups, set down
 * around the captain. The two key actions first ask IsReadyForPlanetTest and CaptainIsThere, and
 * leave the place alone when either refuses. Two running counters decide which member or template
 * comes next, so repeated presses go through the lists in turn. Crew members are kept in
 * debugCrew, which ClearDebugCrew later empties.
 */
#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/object/Pool.h"
#include "engine/object/Record.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/flow/GameMenager.h"
#include "game/places/Generowanie_Miejsca.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"

// A refusal also writes the status, so callers can simply return. The tests run left to right, and
// flow is checked before it is read.
bool PlaceDebuggerController::CaptainIsThere() {
    const Ref<GameMenager>& flow = GameMenager::instance;
    if (flow && flow->DebugPlaceMode && flow->GenerowanieMiejscaSkr && MyFunction::Shared()->Player) return true;
    status = "Najpierw wygeneruj miejsce i poczekaj na pojawienie się gracza.";
    return false;
}

// --- Company: copies of the crew, whom nothing kills

void PlaceDebuggerController::SpawnDebugCrewMember() {
    if (!IsReadyForPlanetTest() || !CaptainIsThere()) return;
    const Ref<MiniStatek_Obsluga>& lander = MiniStatek_Obsluga::instance;
    if (!lander || !lander->Pomocnik) {
        status = "Najpierw wygeneruj miejsce i poczekaj na pojawienie się gracza.";
        return;
    }
    std::vector<Shared<ZalogantData>> roster;
    for (const auto& [name, member] : Dictionary<std::string, Shared<ZalogantData>>(DataCr::instance->InstDataKlas->DictMyZaloganci)) {
        if (member && !member->JestemPlayerem) roster.push_back(member);
    }
    // The JSON round trip gives a separate record, so the new name, health and empty load below do
    // not reach the real crew. The counter picks in turn: with three members, 0, 1, 2, 3 give the
    // first, second, third and first again.
    const Shared<ZalogantData> copy = roster.empty() ? ZalogaManager::NewZalogantInicjacja()
                                                     : FromJson<ZalogantData>(ToJson(*roster[static_cast<size_t>(debugCrewSequence) % roster.size()]));
    ++debugCrewSequence;
    copy->Name = copy->Name.value_or("") + " [test " + std::to_string(debugCrewSequence) + "]";
    copy->Zdrowie = std::max(1, copy->MaxZdrowie);
    copy->ListaRzeczyKtoreNiosa = New;
    const Vector3 place = MyFunction::Shared()->Player->Position() + Vector3(0, 0.5f);
    const Ref<ObslugaZachowania> member = ZalogaManager::SpamujPomocnika(lander->Pomocnik, copy, place);
    if (Ref<DeathEffectManager> death = member->object->Get<DeathEffectManager>()) death->Niesmiertelny = true;
    Scenes::Move(member->object, *GameMenager::instance->GenerowanieMiejscaSkr->object->GetScene());
    member->object->SetActive(true);
    debugCrew.push_back(member);
    status = "Dodano członka załogi: " + *copy->Name + ". Klawisz 0 dodaje kolejnego.";
}

void PlaceDebuggerController::ClearDebugCrew() {
    // The list is emptied before the first Destroy, so it holds no removed member afterwards.
    for (const Ref<ObslugaZachowania>& member : std::exchange(debugCrew, {})) {
        if (member) Destroy(member->object);
    }
}

// --- Weapons and power-ups that fly about

void PlaceDebuggerController::SpawnDebugFlyingPickups() {
    if (!IsReadyForPlanetTest() || !CaptainIsThere()) return;
    const int count = SpawnSome(flyingWeapons) + SpawnSome(flyingPowerUps);
    // Has to match AtOnce in SpawnSome, or the next set would repeat or skip templates. It moves
    // on by three even when fewer found room.
    debugPickupSequence += 3;
    status = "Zespawnowano latające bronie/power-upy: " + std::to_string(count) + ". Klawisz - dodaje kolejny zestaw.";
}

// Up to three of them, in a ring above the captain where there is room; the next ones each time.
int PlaceDebuggerController::SpawnSome(const std::vector<Ref<Object>>& templates) {
    constexpr int AtOnce = 3, Tries = 24;
    const LayerMask solid = LayerMask::Of({Layers::Find("19_WallPlatform"), 26});
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    const int count = static_cast<int>(templates.size());
    int spawned = 0;
    for (int i = 0; i < std::min(count, AtOnce); ++i) {
        for (int attempt = 0; attempt < Tries; ++attempt) {
            const Vector3 place = captain + Direction(Random::Range(0.0f, 180.0f)) * Random::Range(11.0f, 15.0f);
            // A blocked spot costs one try; after 24 of them this template is left out and the
            // next has its turn.
            if (Physics::OverlapCircle(place, 0.6f, solid)) continue;
            // With five templates and the sequence at 3, the picks are 3, 4 and 0. An empty list
            // does not get here, so the remainder is not taken by zero.
            Pools::Get("P").Take(templates[static_cast<size_t>((debugPickupSequence + i) % count)], place);
            ++spawned;
            break;
        }
    }
    return spawned;
}
