#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class StatekZbiorczyKontroler;

// The battle of a place: it knows which pirate ships and which mechs of a finale still fight. When the last one is gone it
// raises `Actions::OnShipIsFullEvent`, once, and the captain is fetched. One lives in each place where they fight.
//
// Pirate ships come by themselves. Mechs have an owner, who brings them:
//
//     if (!battle || !battle->BeginMechDeployment(this)) return;   // somebody else fights here
//     for (mech : mechs) battle->RegisterMechTarget(this, mech);
//     battle->FinishMechDeployment(this);                          // or CancelMechDeployment
//     battle->ReportMechDefeat(this, mech);                        // each of them
class BitwaKontroler : public Component {
public:
    static inline Ref<BitwaKontroler> Instance;

    bool BossBattle = false;     // a battle has begun: no air is counted, no planet breaks up
    bool KoniecBitwy = false;    // and it is over

    static bool Rages() { return Instance && Instance->BossBattle && !Instance->KoniecBitwy; }

    int RemainingMechs() const { return static_cast<int>(mechTargets.size()); }
    bool DeployingMechs() const { return deployingMechs; }

    void StartBossBattle();

    // --- Ships
    void ZarejestrujKontroler(Ref<StatekZbiorczyKontroler> kontroler);
    void ZglosZniszczenie(Ref<StatekZbiorczyKontroler> kontroler);       // nothing is left of it

    // --- Mechs. Calls of somebody who is not their owner change nothing.
    bool BeginMechDeployment(Ref<Entity> owner);
    void RegisterMechTarget(Ref<Entity> owner, Ref<Object> target);
    void FinishMechDeployment(Ref<Entity> owner);
    void ReportMechDefeat(Ref<Entity> owner, Ref<Object> target);
    void CancelMechDeployment(Ref<Entity> owner);

    void OnCreate();
    void OnDestroy();

private:
    void TryFinishBattle();
    std::vector<Ref<StatekZbiorczyKontroler>> aktywneStatki;   // ships that fight
    Ref<Entity> mechOwner;
    bool deployingMechs = false, registeredMechs = false;
    std::vector<Ref<Object>> mechTargets;                      // mechs that fight
};
