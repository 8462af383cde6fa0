#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/store/MyResources.h"
#include "game/ui/windows/Standstill.h"

class CustomHorizontalLayoutGroup;
class InGameUILoader;
class Label;
class Perk;
class PerkData;
class RectTransform;

// What the ship holds, the perks of the next trip and the crew, to look through while the game stands still.
class UI_Inventory : public Component {
public:
    static inline Ref<UI_Inventory> instance;

    Ref<InGameUILoader> MojaScenaLoader;
    Ref<RectTransform> KontenerNaZasoby;   // a row for each place where things are
    Ref<Object> IleZasobowPrefab;   // template of one resource: a button with its icon and amount
    Ref<Label> Opis;                // the name of the one that was touched
    Ref<Object> empty, noPerks;     // shown when there is nothing
    Ref<Object> home;               // the button that ends a run, while there is one

    Ref<Object> PerkPauzaIkonPrefab, CrewKartaPrefab;   // templates of cards
    Ref<CustomHorizontalLayoutGroup> KontenerNaPerki, KontenerNaCrewKarty;
    Ref<PerkData> perkData;
    std::vector<Ref<Perk>> PerkIkonki;   // as the cards show them

    void BtnExit();
    void BtnGoHome();               // ends the run
    void ClickBtnInventory(Zasoby::ItemType typ);
    void SpamujCrewKarty();         // when the crew's page is opened for the first time

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    void SpamujZasoby();
    void NameWhatIsSelected();
    void OnStockChanged() { changed = true; }   // a purchase on top of this window
    std::vector<Ref<Object>> counters;
    Ref<Object> selected;
    bool changed = true;   // since it was counted
    Standstill standstill;
};
