#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/store/MyResources.h"

class TextResources_Manager;

// What the ship holds of every resource: on its shelves and in its chest. Everybody aboard pays from here.
class ZasobyNaStatku : public Component {
public:
    static inline Ref<ZasobyNaStatku> instance;
    Ref<MyResources> MyResoOnShip, ResWSkrzyni;   // on shelves, in the chest

    int IleTegoMamWZasobach(Zasoby::ItemType type) const;   // of both
    bool CzyMamToWZasobach(Zasoby::ItemType type, int ile) const { return IleTegoMamWZasobach(type) >= ile; }
    std::vector<Shared<ZasobyInfo>> ZwrocCaleZasobyJakieMamWSkrzyniINaStatku() const;   // shelves first, not merged

    void PobierzZasoby(Zasoby::ItemType type, int ile);   // what there is; ask CzyMamToWZasobach first
    void DodajZasobDoSkrzyni(Zasoby::ItemType type, int ilosc);
    static void PlayPaid();           // the sound of a purchase
    static void PlayRefused();        // of what can't be paid or isn't to be had
    void UnloadLander();              // what it brought home goes into the chest
    void KasujDane();                 // both empty

    void UpdateZasobText(Zasoby::ItemType type);
    void UpdateCoMam();               // all counters on the screen
    void ResetZasobyNaStatku();       // as the saved game has them
    void SaveZasoby();

    void OnCreate();
    void OnEnable() { CallLater("UpdateCoMam", 0.2f); }
    void Start() { ResetZasobyNaStatku(); }
    void OnDestroy();

private:
    static Ref<TextResources_Manager> Row();
};
