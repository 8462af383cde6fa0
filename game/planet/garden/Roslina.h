#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/object/Component.h"

class ChceWodyWzywacz;
class Grzadka;
class WlasciwosciRosliny;

// How a plant looks at each stage.
class IGrow {
public:
    virtual ~IGrow() = default;
    virtual void Grow(float growSkala) = 0;       // 0: sown, 1: ripe
};

// A plant of a planet. It asks for water, grows a phase by the clock, also while nobody is here, asks again, and is ripe in
// the end. What it knows lies in the record of its place, under its species and where it stands.
class Roslina : public Component {
public:
    Ref<WlasciwosciRosliny> wlasciwosciRosliny;   // its species
    bool SamaSiePodlewa = false;                  // it needs nobody
    Ref<Object> WlaczGdyNapojony;                 // shown once a phase has its water
    Ref<Object> GroObject;                        // carries its IGrow
    Ref<ChceWodyWzywacz> WzywaWodeObject;         // calls for water
    Ref<Grzadka> mojaGrzadka;                     // none: it grows wild

    void StartujRosline();                        // as its place remembers it
    void Podlewam(int Ille);
    void ZrywajRoslineUsunWszystkieDaneZZapisu(); // it was harvested
    void OdRazuGotowaNaStart();                   // ripe in a moment
    bool Ripe() const { return fazaWzrostuT >= ileMaBycPodlan; }
    int fazaWzrostu() const { return fazaWzrostuT; }

    void SprawdzIZaktualizujWzrost();             // is the phase over?
    void Start() { StartujRosline(); }

private:
    void SetFazaWzrostu(int phase);
    void ChceWody();
    void WlaczamOdliczanie();
    void Ripen();
    std::string Key(const char* what) const { return MyPozName + what; }
    std::string MyPozName;
    int fazaWzrostuT = 0, ileMaBycPodlan = 0;     // phases: over, in all
    int ileByloPodlane = 0;                       // units of water in this one
    DateTime czasOstatniegoPodlania;              // when the last one had its water
};
