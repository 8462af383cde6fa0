#pragma once

#include "engine/object/Component.h"
#include "game/items/MyResources.h"
#include "game/ui/Standstill.h"

class InGameUILoader;
class Label;
class RectTransform;

// What the ship holds, to look through while the game stands still.
class UI_Inventory : public Component {
public:
    static inline Ref<UI_Inventory> instance;

    Ref<InGameUILoader> MojaScenaLoader;
    Ref<RectTransform> KontenerNaZasoby;
    Ref<Object> IleZasobowPrefab;   // template of one resource: a button with its icon and amount
    Ref<Label> Opis;                // the name of the one that was touched
    Ref<Object> empty;              // shown when there is nothing
    Ref<Object> home;               // the button that ends a run, while there is one

    void BtnExit();
    void BtnGoHome();               // ends the run
    void ClickBtnInventory(Zasoby::ItemType typ);

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    void SpamujZasoby();
    Standstill standstill;
};
