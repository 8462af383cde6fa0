#pragma once

#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"
#include "game/items/loot/Collect.h"
#include "game/items/store/MyResources.h"

class CzyWylaczycGrawitacje;
class MyFunction;
class SO_StoreItem;
class SpriteGridArranger;
class SpriteRenderer;
class TermLabel;
class WorldText;

// What a site still needs of one resource.
class Iko_Up : public Component {
public:
    Ref<WorldText> Text;
    Ref<SpriteRenderer> IkonkaSprite;
};

// A place on the captain's planet that is meant for a building. It takes what that costs piece by piece, keeps count over
// all visits, and has it built once nothing is missing.
class PlusIc_PriceProgress : public Component, public ITakeZasoby {
public:
    Ref<SO_StoreItem> SO_Item;                       // what is built here
    bool NiePozwalajNaprzesuwanie = true;            // it stands exactly here; else the player may move it before
    Ref<Object> Prefab_Ico_Up;                       // template of one Iko_Up
    Ref<SpriteGridArranger> GridSprite;              // the row of them
    Ref<SpriteRenderer> PreloaderTlo;                // the bar that fills
    Ref<SpriteRenderer> What;                        // shows what is built here,
    Ref<TermLabel> Title;                            // and says it
    bool Zbudowany = false;                          // it is being built

    std::vector<ZasobyInfo> ZasobyKtoreMuszeZebrac, ZasobyKtoreZebralem;   // the price; what came, or is on its way

    void WysylamZasoby(int ilosc, Zasoby::ItemType typ) override;
    void TakeZasoby(int ilosc, Zasoby::ItemType typ, ::SposobPrzenoszenia sposobPrzenoszenia) override;
    std::vector<Zasoby::ItemType> CzegoPotrzebuje() const;
    bool CzyMamJuzWszystko() const { return CzegoPotrzebuje().empty(); }
    float CalculateCollectedPercentage() const;      // 0 to 1
    void Buduj();
    void BudujKrok2();                               // the camera is back with the captain, who walks on
    void Prev();                                     // shows what will stand here
    void SkasujPrev();
    std::string BuiltKey() const { return object->name + "Zbudowany"; }   // in the planet's record

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void SaveData();
    void UpdateIloscAndProgress();
    Routine BudujE();
    Map<Zasoby::ItemType, Ref<Iko_Up>> ZespIkoUps;
    Ref<Object> ZespPrev;
};

// On a site: while the captain stands there, what it needs flies to it out of his purse.
class Interakcja : public Component, public IInteractable {
public:
    Ref<MyFunction> myFunction;

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float Dyst) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;

    void OnDisable() { OnUnfocused(); }

private:
    void SprawdzajCzyMamCos();
    Ref<CzyWylaczycGrawitacje> CzyWlaczycGrawitacjePlayera;   // of who stands there
};

// Shows the sites below it one after the other: the first whose building doesn't stand yet. They look for free ground.
class ManagerRozbudowy : public Component {
public:
    std::vector<Ref<PlusIc_PriceProgress>> IkoPlusButtony;   // in their order
    Ref<PlusIc_PriceProgress> WybranyObiekt;                 // the one that shows

    void NowaBudowalaPostawiona(const std::string& name);
    void KameraBackToPlayer();

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void Begin();
    void FindGround();
    void ShowNext(bool CzyPokazacKamera);
    Routine PokazZOpoznieniem(Ref<Object> site);
};
