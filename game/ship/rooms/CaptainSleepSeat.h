#pragma once

#include <string>

#include "engine/object/Component.h"

class Kokpit;

// A seat of the cockpit in which the captain may sleep. Whoever has reserved it gives it back.
class CaptainSleepSeat : public Component {
public:
    Ref<Object> sleepingPosition;             // where his middle comes
    Ref<Kokpit> cockpit;                      // set: nobody sleeps here while this is in use
    int facingDirection = 1;                  // 1 right, -1 left
    std::string sortingLayer = "Props_MyShip";
    int sortingOrder = 5002;

    bool IsUsable() const;
    bool IsAvailable() const { return IsUsable() && !occupant; }
    bool TryReserve(const Ref<Object>& captain);
    bool IsOwnedBy(const Ref<Object>& captain) const { return captain && occupant == captain; }
    void Release(const Ref<Object>& captain);
    const Ref<Object>& SleepingPosition() const { return sleepingPosition; }
    int FacingDirection() const { return facingDirection; }
    const std::string& SortingLayer() const { return sortingLayer; }
    int SortingOrder() const { return sortingOrder; }

private:
    Ref<Object> occupant;
};
