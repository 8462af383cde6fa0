#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

class Object;
class Perk;

// All perks there are, those of the present trip, and what they come to.
class PerkData : public Asset {
public:
    static constexpr const char* KeyForPerkData = "MyPerks";   // saved: gained between trips, for the next one

    std::vector<Ref<Perk>> AllPerks;
    std::vector<Ref<Perk>> Used_perks_List;        // in force, in the order gained; one may be there twice

    int Tarcza = 0;                                // shield: so much less damage for the captain
    int DamageInc = 0;                             // more of each shot of his
    int MaxHealthIncrease = 0;                     // more hit points
    float FireRateIncrease = 0, ReloadSpeedIncrease = 0;   // s less between shots, and to reload
    bool TrippleShot = false;                      // two more shots beside each
    int BugSpray1 = 0, BugSpray2 = 0;              // cards of the spray, of the red one that hurts
    int Rocket = 0;                                // rockets in a salvo
    int MoreTime = 0;                              // each gives a stage 20 s more
    int Popcorn = 0;                               // blasts where an enemy falls
    int SpareHeart = 0;                            // each stands one deadly blow
    std::vector<Ref<Object>> ListaObjDoZespawnowania;   // templates of what comes along to every place
    size_t BroughtHere = 0;                        // of them; so many have come to the present one

    std::vector<Ref<Perk>> Found() const;                 // of all, those that his zone has
    Ref<Perk> GetPerkByName(const std::string& name) const;   // of its asset; may be none
    std::vector<Ref<Perk>> GetPerkiNaStart() const;           // those the next trip begins with
    void DodajPerkiZdobytePozaGra(const std::string& name);   // one more of them
    void KasujeUzbieranePerkiNaMyShip();                      // none

    bool UseSpareHeart();                          // false: he has none left
    void ResetOnNewGame();                         // a trip begins
    void EndTrip() { Begin({}); }                  // none is in force aboard
    void TellOfFound() const;                      // names those that he had won before it; up to two are explained, too
    void SavePerkList();                           // in case it goes on after the game was closed
    void LoadPerki();
    void ForgetFoundHere();                        // who begins a place again finds them again
    void TakeBack();                               // the trip broke off in its first place: the next one has them

private:
    std::vector<Ref<Perk>> Saved(const char* key) const;
    void Begin(std::vector<Ref<Perk>> perks);
};

// Begins the perks of each trip.
class OnEnableResetPerkData : public Component {
public:
    Ref<PerkData> perkData;
    void ResetP() { perkData->ResetOnNewGame(); }
    void OnEnable();
    void OnDisable();
};
