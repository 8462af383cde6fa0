#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "game/flow/MyEventManager.h"
#include "game/items/store/Zasoby.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ui/pieces/Standstill.h"

class Bud_Window;
class Button;
class CardRow;
class FeedbackPlayer;
class InGameUILoader;
class NowaCzescStatkuOdbl;
class SO_StoreShipPart;
class SO_StoreItem;
class Scroll_Store;
class ZestawStoreItemsow;

// The build menu: a card for each room that the ship may still get, side by side, or, on an upright screen, one behind the
// other. The game nearly stands still meanwhile. Rooms that have just been unlocked stand in front.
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
    Ref<SO_StoreShipPart> recommended;                  // stands first, with a ribbon; may be none
    std::vector<Ref<SO_StoreShipPart>> fresh;           // next, with a ribbon, too
    Ref<InGameUILoader> MojaScenaLoader;
    Ref<FeedbackPlayer> unlocked;                       // on an upright screen
    Ref<Object> BtnExitObj;
    Ref<Button> ExitButton;

    void OnEventReceived(std::shared_ptr<MyEvent> event) override;   // right after the menu has opened
    void WlaczEfektOdblokowaniaKart();                  // shows what `myEvent` brings
    void UstawWylacznieAktywnaKarteTutoriala(const Ref<Bud_Window>& wymaganaKarta);   // only this one can be used
    std::string WhatComesFirst() const;                 // why the others are locked then; "": they aren't
    Ref<Object> LeadTo(ShipRooms::RodzajCzesciStatku room, const Ref<Object>& hand);   // to its card; answers the copy of the hand on its button
    void SnapToSOStore(const Ref<SO_StoreShipPart>& so, float Duration);
    void SnapTo(int index, float Duration);
    void ShowRibbon(Object& ribbon, const Ref<SO_StoreShipPart>& part) const;   // over that room, if it is recommended or new
    Ref<Bud_Window> CardOf(const Ref<SO_StoreShipPart>& part) const;   // none: it has no card

    void BtnBuduj(const Ref<SO_StoreShipPart>& part);   // closes the menu and offers places for it, if it can be had
    void Hurry() { hurried = true; }                    // what is new opens at once
    void BtnExit();
    double PressBegan() const;                          // real time: of the press that is under way or has just ended

    void OnCreate();
    void Start();
    void Update();
    void OnDestroy();

private:
    void Spamuj();
    Ref<SO_StoreShipPart> Recommended() const;
    void FindFresh();
    bool IsFresh(const Ref<SO_StoreShipPart>& part) const;
    auto Rank(const Ref<SO_StoreShipPart>& part) const; // the higher, the nearer to the front
    void ShowPrices(Zasoby::ItemType, int);             // something has just come in
    void Leave();
    void UnlockTheRest();
    int MostUseful() const;                             // the card of what is recommended, else of one that he can pay and use
    void ShowMostUseful();
    void ShowForScreen();                               // the row or the carousel
    Routine Present(std::vector<Ref<SO_StoreShipPart>> parts);
    Routine Look(float seconds);                        // s of real time, unless he is in a hurry
    bool presenting = false, hurried = false;           // what is new; he has seen enough of it
    double presentedAt = 0;                             // real time
    std::vector<Ref<SO_StoreItem>> offered;             // what the carousel shows as soon as it is needed
    Ref<Object> pointing;                               // the hand in the carousel
    Ref<Bud_Window> ledTo;                              // only this one can be used
    double pressed = 0;                                 // with a mouse or a finger, real time
    Standstill standstill;
    bool upright = false;
};
