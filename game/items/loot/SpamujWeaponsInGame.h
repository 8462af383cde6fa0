#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/combat/guns/WeaponObject.h"

// Leaves a special weapon somewhere now and then, while the captain has shots for none. Props hold two in each level.
class SpamujWeaponsInGame : public Component {
public:
    static inline Ref<SpamujWeaponsInGame> instance;
    Ref<BiblioBroni> BiblBroniPlayera, BiblAllBroni;    // his own, all there are
    Ref<Object> PickUpWeapon;                           // template
    std::vector<WeaponClass> ListaDoLosowania;          // drawn from now and then; some are in it more than once
    std::vector<WeaponClass> ListaBroniKtoraMoznaZnalezcWSkrzyniach;   // still to be found in props
    std::vector<Ref<Object>> ListaZespamowanychBroni;   // lie about

    void NaStartLewelu();
    void NaEndLevelu() { CancelCalls(); }
    void SapmujCoJakisCzas();
    void SpamujBronWPozycji(Vector3 Poz);
    void SpamujBronZeSkrzyni(Vector3 Poz);
    void SpamujBronNaPozycji(Vector3 Poz, int KtoraBron, int IleExtraAmmo);   // that one of all, with more shots
    void UsunAmmoWLepszuchBroniach();                   // he has the basic weapon alone

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    Ref<Object> Drop(const WeaponClass& weapon, Vector3 place, int extra = 0);
    bool FindPlace(Vector3& place) const;
    int licznikPechu = 0;                               // times in a row that he had no luck
};
