#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/physics/Layers.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/combat/waves/PortalSpawner.h"

// The waves of a planet. Actions::StartSpamingWave brings the next one, StartSpamingWrogowScigajacych one that comes from
// beyond the edge of the picture. It never lets more enemies in than the level can bear, and does nothing on the area's
// mining planet.
class WaveSpamer : public PortalSpawner {
public:
    static inline Ref<WaveSpamer> instance;

    Ref<Object> WaveTimer;                    // the countdown between waves; showing it starts it
    Ref<Bibl_Wrogow> bibl_Wrogow;
    std::vector<WrogDoFali> ListaFalaWrogow;  // of this wave, still to come
    AuthoredEvent<> NaPokonanieFali;          // all that came so far are beaten
    std::vector<Ref<Object>> ZespamowaniWrogowie;   // brought in and alive
    int KtoraFala = 0;                        // waves on this planet
    LayerMask MaskaZiemi;                     // nobody appears in it
    int BazowyLimitAktywnychWrogow = 27, DodatkowiAktywniWrogowieNaLevel = 3, MaksymalnyLimitAktywnychWrogow = 70;   // alive at once
    int BazowyLimitWrogowWFali = 12, DodatkowiWrogowieWFaliNaLevel = 2, MaksymalnyLimitWrogowWFali = 40;             // in one wave

    void StartSpamingWaveLevel(int Level, int sstage);
    void SpamScigajacaFale();                 // chasers, from all sides
    void SpamScigajacaFaleForIntro(int TrusnoscExtra, float OffsetZaEkran);   // many, from the left, so far beyond the edge
    void SendAway();                                        // whoever came and lives goes back through a portal, one after the other
    void NextFalata();                        // shows the countdown to the next wave, unless that comes at a time of its own

    int PobierzLimitAktywnychWrogow(int level) const;
    int PobierzLimitWrogowWFali(int level) const;
    int PobierzLiczbeDostepnychMiejsc(int level) const;   // enemies that may still come

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    void StartSpamingWave();
    void NewPlanet();
    void LeavePlay();
    void WrogZabity(Ref<Object> enemy);
    void Stop();

    Routine GoBack(Ref<Object> enemy, float delay);
    Routine FillPools();
    Routine BringIn(WrogDoFali entry, float delay, bool follows);
    bool SpamujWroga(const WrogDoFali& entry, bool follows);
    void SpamujWrogaOnPosytion(const WrogDoFali& entry, Vector3 place, bool reserved);
    void SendChasers(std::vector<Vector3> around, bool limited, int level);
    bool ZarezerwujMiejsceNaWroga(int level);
    void ZwolnijRezerwacjeSpawnu();

    int liczbaZarezerwowanychSpawnow = 0;     // places kept for those on their way
    int KtoraFalaT = 0;                       // waves since play began: their seed
    bool Zespamowal = false;                  // somebody of this wave has come
};
