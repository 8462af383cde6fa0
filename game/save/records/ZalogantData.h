#pragma once

#include <optional>

#include "engine/data/Shared.h"
#include "engine/data/Text.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/common/goods/Zasoby.h"

// A crew member, or the captain, as the saved game holds them.
struct ZalogantData {
    enum class RodzajJednostki { Pomocnik /* worker */, Wynalazca /* inventor */ };
    enum class UpgradeStatType { Zdrowie /* health */, Damage, FireRate };

    int Version = 1;
    bool JestemPlayerem = false;   // the captain
    int Index = 0;                 // how many crew records there were when this one was made
    Text Name;
    float PozycjaX = 0, PozycjaY = 0, PozycjaZ = 0;   // last place aboard; all zero: never placed
    Text BhKtoryWykonuje;                             // behaviour at the last save
    List<Zasoby::ItemType> ListaRzeczyKtoreNiosa = New;   // things carried at the last save
    int Zdrowie = 10, MaxZdrowie = 10;                // health; 0 or less is dead
    float FireRate = 0.5f;                            // s between two shots
    float Morale = 100, Energia = 100, Glod = 0;      // morale, energy, hunger: 0 to 100
    Text WybraneWlosy, WybranyHelm, WybranaTwarz;     // hair, helmet, face; no hair: the looks were never chosen
    std::string KolorKominezonu = "#FFFFFF";          // colour of the suit
    int LevelUp = 1;
    int MaxSpeed = 10;
    int Damage = 1;   // of a shot
    RodzajJednostki JakaJednostkaJestem = RodzajJednostki::Pomocnik;
    std::string GdziePracuje;   // workplace

    Vector3 Pozycja() const { return {PozycjaX, PozycjaY, PozycjaZ}; }
    void SetPozycja(Vector3 position);
    void UstawKolor(Color color);
    Color PobierzKolor() const;   // all zero when the text is no colour

    // What a damaged saved game says becomes something to live with. `key` is where the record stands in the roster.
    void Mend(const std::string& key);

    // Health, damage and fire rate of that level, and full health.
    void PrzeliczWlasciwosciNaPodstawieLevelUp(int level);

    // An older rule: each level improves one of the three in turn.
    static int GetZdrowieBaseOnLevel(int level);
    static int GetDamageBaseOnLevel(int level);
    static float GetFireRateBaseOnLevel(int level);
    static std::optional<UpgradeStatType> GetCoMaBycUpgradeNaPoziomie(int level);   // what grew on reaching it
};
