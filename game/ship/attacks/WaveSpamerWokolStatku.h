#pragma once

#include <memory>

#include "engine/math/Rect.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/combat/waves/PortalSpawner.h"

class LeechEncounter;
class PirateLeechBoss2D;

// Sends attackers to the ship: each comes through a portal at the edge of what can be seen around it. Now and then it is
// a leech instead. While the ship is hidden by the map they are, too. Once all are beaten, the ship is defended.
class WaveSpamerWokolStatku : public PortalSpawner {
public:
    static inline Ref<WaveSpamerWokolStatku> instance;

    Ref<Bibl_Wrogow> bibl_Wrogow;
    std::vector<WrogDoFali> ListaFalaWrogow;        // still to come
    std::vector<Ref<Object>> ZespamowaniWrogowie;   // there; of a leech attack what stands for all of it
    Ref<PirateLeechBoss2D> pirateLeechTemplate;
    float pirateLeechChance = 0.2f;
    int leechDefeatDebrisCount = 12;
    float leechDefeatDebrisRadius = 2.5f;
    bool forceRocketAttack = false;                 // developers: no leech comes next time,
    int forceNextLeechCount = 0;                    // or so many do

    bool StartSpamingWaveLevel(int fala);           // false: nobody can come, or some are still there
    bool HasPendingOrActiveAttack() const;
    int HowManyLeft() const;                        // to come, or there and alive
    bool BossPortalPending() const { return pendingLeechCount > 0; }
    void CancelPendingAttack();                     // who is there stays, but for a leech
    LeechEncounter* Encounter() const { return leechEncounter.get(); }

    // --- For developers: an attack at once; the log tells why not
    void TestRocketAttackNow();
    void TestPirateLeechAttackNow() { TestLeechAttack(1); }
    void TestTwoPirateLeechesAttackNow() { TestLeechAttack(2); }

    WaveSpamerWokolStatku();
    ~WaveSpamerWokolStatku() override;
    void OnCreate() { instance = this; }
    void OnEnable();
    void LateUpdate();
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

    // --- Leeches (WaveSpamerLeeches.cpp)
    bool LeechIsDue() const;
    bool TryStartLeechAttack(int count);
    void PlaceLeeches();
    void LeaveIfNobodyCanBeatIt(float seconds);
    void EndLeechAttack();
    void TestLeechAttack(int count);

    Vector3 PozSpamowania;                          // where they come through
    bool Zespamowal = false;                        // somebody of this attack came
    int pendingLeechCount = 0;                      // behind the portal that is open for them
    std::unique_ptr<LeechEncounter> leechEncounter; // the leech attack under way
    float nextLeechScanTime = 0, leechSeconds = 0;  // since it was hit last
    int leechLife = 0;
};
