#pragma once

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class FeedbackPlayer;
class MyFunction;
class OnEnablAddMagazineShelf;
class TakeZasobyCollector;
class ToCoNiose;
class Vector3Var;

// Who stands still beside a storage fills his hands from it, piece by piece.
class ZbieraZMagazynu : public Component {
public:
    Ref<ToCoNiose> ToCoNioseSkr;
    Ref<MyFunction> myFunction;
    Ref<OnEnablAddMagazineShelf> WybranyMagazyn;         // he takes from this one
    Ref<TakeZasobyCollector> TakeZasobyCollectorSkr;
    Ref<Vector3Var> MyVelocity;
    Ref<FeedbackPlayer> FedbackNaPRzyjecie;              // something arrives in his hands
    bool ZbierajRozneRodzaje = false;                    // also what he doesn't hold yet

    bool IsFoodPickupPending() const { return foodPickupPending; }   // soup is on its way to him: nothing else fits

    void LeaveThere(Zasoby::ItemType goods) { dropped = goods; }   // until he has walked on

    void CoSekunde();
    bool StandsStill() const;
    void OnEnable() { CallLater("CoSekunde", 1, 0.15f); }
    void OnDisable() {
        CancelCalls();
        foodPickupPending = false;
    }

private:
    Ref<OnEnablAddMagazineShelf> NajblizszyMagazyn() const;
    bool RozpoczynamPobieranieZMagazynu();
    void TellThatHandsAreFull();
    void TellWhyNotNow();
    bool foodPickupPending = false;
    Zasoby::ItemType dropped = Zasoby::None;
    float waitsSince = 0, fullSince = 0;   // s of game time
};
