#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/save/records/CharacterEquipData.h"
#include "game/ui/windows/Standstill.h"

class Button;
class InGameUILoader;
class Label;
class Perk;
class Picture;
class ProgressBar;
class RectTransform;
class SO_CharacterEquipment;
class SO_Equipment_Item;
class UI_ManagerInventory;

// One thing in the window, or an empty slot.
class Btn_Equipowalny : public Component {
public:
    Ref<Picture> Ikonka;
    Ref<Label> count;
    Ref<Picture> IkonkaTlo;        // shown for an empty slot: what belongs there
    Ref<Object> TloZaznaczone;     // shown for the one that is looked at

    Ref<SO_Equipment_Item> SO_CzymJestem;   // none: an empty slot
    TypEkwipunku kind{};                    // what belongs there
    void Show(const Ref<SO_Equipment_Item>& item, TypEkwipunku kind);
};

// What the thing that is looked at is good for.
class UI_Details : public Component {
public:
    Ref<Picture> Ikonka;
    Ref<Label> TextTitile, TextOpis;
    Ref<Object> stats;                            // of weapons
    Ref<ProgressBar> damage, fireRate, range;

    void ShowItem(const SO_Equipment_Item& item);
    void ShowEmpty(TypEkwipunku kind);            // what would fit into the empty slot, and how he gets it

private:
    void ShowFound(const std::vector<Ref<Perk>>& perks);
    void ShowStats(bool shown);
};

// What the captain takes along, what he has besides, and what he can buy for the coins in his purse.
class UI_Equipment : public Component {
public:
    Ref<InGameUILoader> MojaScenaLoader;
    Ref<UI_Details> uiDetails;
    Ref<SO_CharacterEquipment> soCharacterEquipment;
    Ref<RectTransform> slots;                        // what he takes along
    Ref<UI_ManagerInventory> shelf;                  // the rest, on pages
    Ref<Object> slot;                                // template of one thing
    Ref<Object> start;                               // shown when the map waits behind it
    Ref<Button> Btn_Equip, Btn_Buy, close;
    Ref<Label> equipText, priceText, purse, health;

    static void Open();
    void OnClick(const Ref<SO_Equipment_Item>& item);   // looks at it
    void OnEquipClicked();                           // takes it along, or puts it away
    void OnBuyClicked();
    void BtnExit();
    void BtnNext();                                  // off to the place that is chosen on the map

    void Start();
    void Update();
    void OnDestroy();

private:
    void HoldLastChosen() const;
    bool GoOn();   // keys go on with what can be done with the thing; false: nothing, they stay
    void LeadTo(const Ref<Button>& next);
    bool PressedTwice() const;   // the first press has led the keys there: the second neither buys nor takes off
    void Refresh() { WybranyItem ? OnClick(WybranyItem) : ShowAll(); }         // something changed, here or outside
    void LookAtEmpty(TypEkwipunku kind);
    void ShowAll();
    void Add(const Ref<RectTransform>& row, const Ref<SO_Equipment_Item>& item, TypEkwipunku kind);

    Standstill standstill;
    std::vector<Ref<Btn_Equipowalny>> BtnsList;
    Ref<SO_Equipment_Item> WybranyItem;         // none: an empty slot
    double led = -1;                            // real time when a press led the keys on
    TypEkwipunku lookedAt{};                    // a thing or a slot of this kind
    int page = 0;                               // of the shelf, in the last frame
};
