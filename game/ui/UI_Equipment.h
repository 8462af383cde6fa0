#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/ui/Standstill.h"

class BiblioBroni;
class Button;
class InGameUILoader;
class Label;
class Picture;
class RectTransform;
class WeaponObject;

// One weapon on the captain's shelf.
class Btn_Equipowalny : public Component {
public:
    Ref<Picture> Ikonka;
    Ref<Label> shots;
    Ref<Object> IkonkaTlo;         // shown for one that the captain has yet to find
    Ref<Object> TloZaznaczone;     // shown for the one that is looked at
    Ref<Object> inHand;            // shown for the one he holds

    Ref<WeaponObject> weapon;

    void Show(Ref<WeaponObject> weapon, const BiblioBroni& owned);
};

// What the weapon that is looked at can do.
class UI_Details : public Component {
public:
    Ref<Label> TextTitile, TextOpis;
    Ref<Object> stats;                            // hidden for weapons that are not his yet
    Ref<Picture> damage, fireRate, range;         // bars

    void ShowItem(const WeaponObject& weapon, bool owned);
};

// The captain and his weapons: which there are, what they can do, and which one he takes in hand.
class UI_Equipment : public Component {
public:
    Ref<InGameUILoader> MojaScenaLoader;
    Ref<UI_Details> uiDetails;
    Ref<BiblioBroni> AllBilibWeapons, MyBilbBroni;   // all there are; his own
    Ref<RectTransform> shelf;
    Ref<Object> slot;                                // template of one weapon
    Ref<Button> Btn_Equip;
    Ref<Label> health;

    static void Open();
    void OnClick(Ref<Btn_Equipowalny> btn);   // looks at it
    void EquipItem();                         // takes it in hand
    void BtnExit();

    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    void ShowWhatIsInHand();

    Standstill standstill;
    std::vector<Ref<Btn_Equipowalny>> BtnsList;
    Ref<Btn_Equipowalny> chosen;
};
