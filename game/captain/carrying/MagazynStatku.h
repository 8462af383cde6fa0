#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Asset.h"
#include "game/common/goods/Zasoby.h"

// The lander's hold. It outlasts places and the lander itself.
class MagazynStatku : public Asset {
public:
    std::vector<Zasoby::ItemType> CoNaStatku;   // what is aboard, in order of loading
    std::vector<Zasoby::ItemType> SentAhead;    // found on this trip, and in the ship's chest already
    float MaxWaga = 8;                          // it carries so much
    bool JestemPelny = false;                   // something was refused, or nothing more fits

    void Dodanie(Zasoby::ItemType type, int amount);   // loads it, and shows it; the only way in
    void ShowCounts() const;
    float Waga() const;                         // of all that is aboard
    static float WagaOf(Zasoby::ItemType type); // of one unit
    Map<Zasoby::ItemType, int> JakieZasobyMam() const;

    // Two saved lists: what a place was begun with, for who goes back there, and what is aboard now.
    static constexpr const char *AtStart = "CoNaStatku", *Now = "CoNaStatkuTeraz";
    void SaveToCoMam();                         // as the start of a place
    void LoadToCoMialemNaStatku(const char* list = AtStart);
    void SaveSent() const;
    void LoadSent();                            // for a trip that goes on
    void TakeBackSentFromHere();                // out of the ship's chest: who goes back there finds it again

private:
    void ShowCount(Zasoby::ItemType type) const;
    size_t sentBefore = 0;                      // of `SentAhead`, when the place was begun
};
