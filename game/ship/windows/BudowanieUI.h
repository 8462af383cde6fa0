#pragma once

#include <memory>
#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/flow/MyEventManager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ui/windows/Standstill.h"

class Bud_Window;
class Button;
class CardRow;
class Control;
class FeedbackPlayer;
class InGameUILoader;
class NowaCzescStatkuOdbl;
class SO_StoreItem;
class SO_StoreShipPart;
class Scroll_Store;
class ZestawStoreItemsow;

// The build menu: a card for each room that the ship may still get, side by side, or, on an upright screen, one behind the
// other. The game nearly stands still meanwhile. What has just been unlocked is shown first, one room after the other.
class BudowanieUI : public Component, public IMyEvent {
public:
    static inline Ref<BudowanieUI> instance;            // while it is open

    std::shared_ptr<NowaCzescStatkuOdbl> myEvent;       // what is unlocked now; may be none
    Ref<ZestawStoreItemsow> AllCzesci;
    Ref<Object> BudWindowPrefab;                        // template of a card
    Ref<Object> KontenerDoSpamowaina;                   // the row
    Ref<CardRow> scrollRect;
    Ref<Scroll_Store> carousel;                         // in place of the row
    std::vector<Ref<Bud_Window>> Zespamowane;           // the cards, from left to right
    Map<ShipRooms::RodzajCzesciStatku, Ref<Bud_Window>> ZespamowaneRodzaje;
    Ref<InGameUILoader> MojaScenaLoader;
    Ref<FeedbackPlayer> unlocked;                       // on an upright screen
    Ref<Object> BtnExitObj;
    Ref<Button> ExitButton;

    void OnEventReceived(std::shared_ptr<MyEvent> event) override;   // right after the menu has opened
    void WlaczEfektOdblokowaniaKart();                  // shows what `myEvent` brings
    void UstawWylacznieAktywnaKarteTutoriala(const Ref<Bud_Window>& wymaganaKarta);   // only this one can be used
    Ref<Object> LeadTo(ShipRooms::RodzajCzesciStatku room, const Ref<Object>& hand);   // to its card; answers the copy of the hand on its button
    void SnapToSOStore(const Ref<SO_StoreShipPart>& so, float Duration);
    void SnapTo(int index, float Duration);
    Ref<Bud_Window> CardOf(const Ref<SO_StoreItem>& part) const;   // none: it has no card

    void BtnBuduj(const Ref<SO_StoreShipPart>& part);   // closes the menu and offers places for it, if it can be had
    void BtnExit();

    void OnCreate();
    void Start();
    void Update();
    void OnDestroy();

private:
    void Spamuj();
    void ShowPrices(Zasoby::ItemType, int);             // something has just come in
    void SelectFirst();
    Ref<Control> BuildsShown() const;                   // the button of the one room that an upright screen shows
    void ShowForScreen();                               // the row or the carousel
    Routine Present(std::shared_ptr<NowaCzescStatkuOdbl> shown);
    Ref<Object> pointing;                               // the hand in the carousel
    Ref<Bud_Window> ledTo;                              // only this one can be used
    Standstill standstill;
    bool upright = false;
};
