#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/save/records/CharacterEquipData.h"

class Button;
class RectTransform;
struct PointerEvent;

// One page of the captain's things.
class Ui_Inventory : public Component {
public:
    std::vector<TypEkwipunku> Rodzaje;               // what is worn in these slots; of an empty one the first is told
    Ref<RectTransform> Kontener;                     // its rows
    bool Has(TypEkwipunku kind) const;
    void LateUpdate();                               // it scrolls if it is longer than the window
};

// Pages that lie one below another behind a window. A button for each turns to it, and so does a swipe up or down.
class UI_ManagerInventory : public Component {
public:
    std::vector<Ref<Button>> BtnKateg;               // in the order of the pages
    Ref<RectTransform> ZaznacznikBtn;                // lies over the button of the present one
    std::vector<Ref<Ui_Inventory>> PodsrontyList;
    Ref<RectTransform> Kontener;                     // holds them
    int Index = 0;                                   // the present one

    void SetupPage();
    void MoveToIndex(int index);
    void MoveNext();                                 // behind the last page comes the first
    Ref<Ui_Inventory> PageOf(TypEkwipunku kind) const;   // may be none

    void Start();
    void OnDragBegin(PointerEvent& event);
    void OnDrag(PointerEvent& event);
    void OnDragEnd(PointerEvent& event);
    void OnScroll(PointerEvent& event);

private:
    float PageHeight() const;                        // canvas units, with the gap below it
    void ShowOnly(int index);                        // keys and gamepads find no others
    Tween moving, marking;
    float dragged = 0;                               // canvas units, up
};
