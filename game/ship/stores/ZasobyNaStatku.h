#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/store/MyResources.h"

class OnEnablAddMagazineShelf;
class TextResources_Manager;
struct PlayerData;

// What the ship holds of every resource: on its storage shelves, and in its chest. Everybody pays from here, on trips too,
// while the shelves are away. What flies about aboard, lies in the captain's hands or still in the lander is saved as chest
// stock, so that a game closed at any moment has it all.
class ZasobyNaStatku : public Component {
public:
    static constexpr const char* KitchenStarterMeatKey = "KitchenStarterMeatGranted";   // saved: the kitchen's gift was given

    static inline Ref<ZasobyNaStatku> instance;
    Ref<MyResources> MyResoOnShip, ResWSkrzyni;   // on shelves, in the chest

    int IleTegoMamWZasobach(Zasoby::ItemType type) const;   // of both
    bool CzyMamToWZasobach(Zasoby::ItemType type, int ile) const { return IleTegoMamWZasobach(type) >= ile; }
    std::vector<Shared<ZasobyInfo>> ZwrocCaleZasobyJakieMamWSkrzyniINaStatku() const;   // shelves first, not merged

    // --- Paying and receiving
    void PobierzZasoby(Zasoby::ItemType type, int ile);   // what there is, from shelves first; ask CzyMamToWZasobach before
    void DodajZasobDoSkrzyni(Zasoby::ItemType type, int ilosc);
    void DodajeZasobyDoMagazynow(Zasoby::ItemType type, int ilosc);   // these have just come to lie on a storage shelf
    static void Przechowaj(Zasoby::ItemType type, int ile);   // into the chest, on trips into the lander: for goods whose bearer is gone
    static void PlayPaid();           // the sound of a purchase
    static void PlayRefused();        // of what can't be paid or isn't to be had

    // --- Storage shelves
    bool CzyJestTakiMagazynNaStatkuDoResourcow(Zasoby::ItemType JakiTyp) const;    // is there any storage?
    bool CzyMamToWMagazynachNaStatku(Zasoby::ItemType JakiTyp, int Ile) const;     // one of them holds as many
    Ref<OnEnablAddMagazineShelf> MagazynKtoryMaTenItem(Zasoby::ItemType item) const;
    bool PobieranieZasobowZMagazynow(Zasoby::ItemType itemType);                   // takes one off, books nothing; false: there is none
    void OproznijCalyMagazynMagazynJesliKasowany(const Ref<OnEnablAddMagazineShelf>& Magazn);   // it goes for good: what lies there goes into the chest
    void OdpalZrzucanie();            // what the chest holds flies onto the shelves that have room
    void Uzgodnij();                  // shelves show what is booked as theirs, and no more
    void ZdejmijNadmiar(Zasoby::ItemType type);   // off the shelves what isn't booked: it was paid with on its way there
    void NowyMagazyn();               // a storage appeared: both, once it has its goods

    void SprawdzNaCoMnieStac();       // everybody looks anew at what can be paid
    static bool CanGrantKitchenStarterMeat(const PlayerData& data);
    void TryGrantKitchenStarterMeat();   // meat for the first kitchen, once
    void KasujDane();                 // both empty

    void UpdateZasobText(Zasoby::ItemType type);
    void UpdateCoMam();               // all counters on the screen
    void ResetZasobyNaStatku();       // the ship was entered: counters and shelves anew
    void SaveZasoby();

    void OnCreate();
    void OnEnable() { CallLater("UpdateCoMam", 0.2f); }
    void Start() { ResetZasobyNaStatku(); }
    void OnDestroy();

private:
    static Ref<TextResources_Manager> Row();
    static int Underway(Zasoby::ItemType type);
    void FillShelvesSoon(Zasoby::ItemType type);   // from the chest
    Routine ZrzucanieToCoMamE();
    bool resourcesInitialized = false;   // both wallets are as the saved game has them
};
