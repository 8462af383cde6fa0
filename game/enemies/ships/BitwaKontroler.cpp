/*
 * Keeps two lists of fighters, ships and mechs, and ends the battle when both are empty. Each
 * removal from a list leads to TryFinishBattle, which decides alone whether it is over. Mechs come
 * in a bracket of begin, register and finish calls by one owner, and the battle cannot end while
 * that bracket is open.
 */
#include "game/enemies/ships/BitwaKontroler.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/enemies/ships/StatekZbiorczyKontroler.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/sound/AudioManager.h"

DESCRIBE(BitwaKontroler, BossBattle, KoniecBitwy)

template <class T>
static bool Holds(const std::vector<T>& list, const T& one) {
    return std::ranges::find(list, one) != list.end();
}

void BitwaKontroler::OnCreate() {
    if (Instance && Instance != this) return Destroy(object);
    Instance = this;
}

void BitwaKontroler::OnDestroy() {
    // A duplicate that was turned away in OnCreate must not clear the real instance when it goes.
    if (Instance == this) Instance = nullptr;
}

void BitwaKontroler::StartBossBattle() {
    // The exchange sets the flag and tells whether it was set before, so later ships do not start
    // the music again.
    if (!std::exchange(BossBattle, true) && AudioManager::instance && GameMenager::instance) {
        AudioManager::instance->LoadMusic(GameMenager::instance->MuzykaWalka, 0);
    }
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
}

// --- Ships

void BitwaKontroler::ZarejestrujKontroler(Ref<StatekZbiorczyKontroler> kontroler) {
    // Refusing a known ship also keeps its handler from being added twice.
    if (!kontroler || Holds(aktywneStatki, kontroler)) return;
    StartBossBattle();
    Hints::Tell("SkyShip", Rages);
    aktywneStatki.push_back(kontroler);
    kontroler->OnCalyStatekZniszczony.Add(this, [this, kontroler] { ZglosZniszczenie(kontroler); });
}

void BitwaKontroler::ZglosZniszczenie(Ref<StatekZbiorczyKontroler> kontroler) {
    // A second report of the same ship erases nothing and goes no further.
    if (std::erase(aktywneStatki, kontroler) > 0) TryFinishBattle();
}

// --- Mechs

bool BitwaKontroler::BeginMechDeployment(Ref<Entity> owner) {
    // The same owner may begin again, which drops its earlier targets. Another owner is refused
    // until the first one cancels, even after its mechs are beaten.
    if (!owner || (mechOwner && mechOwner != owner) || !aktywneStatki.empty()) return false;
    mechOwner = owner;
    mechTargets.clear();
    KoniecBitwy = registeredMechs = false;
    deployingMechs = true;
    StartBossBattle();
    return true;
}

void BitwaKontroler::RegisterMechTarget(Ref<Entity> owner, Ref<Object> target) {
    if (owner != mechOwner || !deployingMechs || !target || Holds(mechTargets, target)) return;
    mechTargets.push_back(target);
    registeredMechs = true;
}

void BitwaKontroler::FinishMechDeployment(Ref<Entity> owner) {
    if (owner != mechOwner) return;
    deployingMechs = false;
    Hints::Tell("Mechs", Rages);
    TryFinishBattle();
}

void BitwaKontroler::ReportMechDefeat(Ref<Entity> owner, Ref<Object> target) {
    if (owner == mechOwner && target && std::erase(mechTargets, target) > 0) TryFinishBattle();
}

void BitwaKontroler::CancelMechDeployment(Ref<Entity> owner) {
    if (owner != mechOwner) return;
    mechOwner = nullptr;
    mechTargets.clear();
    deployingMechs = registeredMechs = false;
    // With ships still fighting, the battle goes on without the mechs.
    if (aktywneStatki.empty()) BossBattle = KoniecBitwy = false;
}

// --- The end

void BitwaKontroler::TryFinishBattle() {
    if (GameMenager::instance && GameMenager::instance->DebugPlaceMode) return;
    // registeredMechs tells beaten mechs from mechs that never came: an owner who finishes with
    // none registered leaves the battle open. If one of two mechs falls during deployment,
    // deployingMechs holds the end back, and the second defeat brings it.
    if (KoniecBitwy || deployingMechs || !aktywneStatki.empty() || !mechTargets.empty() || (mechOwner && !registeredMechs)) return;
    // Set before the event is raised, so a listener that calls back in here cannot raise it again.
    KoniecBitwy = true;
    Actions::OnShipIsFullEvent.Raise();
}
