#pragma once

#include "engine/math/Rect.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/combat/waves/PortalSpawner.h"

// Sends attackers to the ship: each comes through a portal at the edge of what can be seen around it. While the ship is
// hidden by the map they are, too. Once all are beaten, the ship is defended.
class WaveSpamerWokolStatku : public PortalSpawner {
public:
    static inline Ref<WaveSpamerWokolStatku> instance;

    Ref<Bibl_Wrogow> bibl_Wrogow;
    std::vector<WrogDoFali> ListaFalaWrogow;        // still to come
    std::vector<Ref<Object>> ZespamowaniWrogowie;   // there

    bool StartSpamingWaveLevel(int fala);           // false: nobody can come, or some are still there
    bool HasPendingOrActiveAttack() const;
    void CancelPendingAttack();                     // who is there stays

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    static std::vector<Vector3> RingAround(const Bounds& place);
    void ResumePendingRocketWave();
    Routine BringThem();
    void Arrive();
    void Join(const Ref<Object>& attacker);
    void WrogZabity(Ref<Object> enemy);
    void EndWhenBeaten();

    Vector3 PozSpamowania;
    bool Zespamowal = false;                        // somebody of this attack came
};
