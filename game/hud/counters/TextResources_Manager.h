#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class HorizontalLayGroupCustom;
class IleTextAndIcon;

// A row of counters at the top of the screen, one for each resource that it shows.
class TextResources_Manager : public Component {
public:
    Ref<Object> PrefabIleTextAndIcon;                            // template of a counter
    Ref<HorizontalLayGroupCustom> horizontalLayGroupCustom;
    std::vector<Zasoby::ItemType> CoPokazuje;                    // from the start, the first one rightmost
    Map<Zasoby::ItemType, Ref<IleTextAndIcon>> ZespamowaneDict;
    bool DodawajDynamicznie = false;                             // others get a counter when they change
    std::vector<Zasoby::ItemType> PokazujTylkoGdySaZasoby;       // shown only while there are any
    std::vector<Zasoby::ItemType> lasting;                       // from the left, each from the first one on; others only for a moment when they change. Empty: all last
    std::vector<Zasoby::ItemType> needed;                        // while there are none, seen only when somebody aboard needs them, and then red
    bool ResourcyNaMyShip = false;                               // follows what the ship holds

    void OnChange(Zasoby::ItemType typ, int Ile);
    void ZmianaResousowNaStatku(Zasoby::ItemType typ, int ile);
    void Restuj();              // all read 0
    void UsunWszysktie();
    void SpamujeToCoPotrzebuje();
    void ArramhChildDelley();
    void HidePassing();
    void ShowMissed();
    std::vector<Zasoby::ItemType> Shown() const;   // now, or once there are any

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    Ref<IleTextAndIcon> MakeCounter(Zasoby::ItemType type);
    void BuildOnce();
    void PutInOrder();
    void ShowForAMoment(Zasoby::ItemType type);
    std::vector<Zasoby::ItemType> passing;   // seen for a moment now, the newest last
    bool built = false;
};
