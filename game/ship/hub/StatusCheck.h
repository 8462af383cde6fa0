#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class ShipRooms;

// Something about the ship that the captain remarks on aloud while it holds. ShipStatusAnnouncer offers it. While he is
// taught something, nothing else is written.
class StatusCheck : public Component {
public:
    int priority = 0;        // the highest goes first
    float cooldown = 30;     // s of silence after it was told
    std::string words;       // term of what he says, shown the first times

    bool TryTrigger();       // true: it is told now
    virtual bool ShouldTrigger() = 0;
    virtual void Trigger() = 0;
    virtual bool NeedsHim() const { return true; }   // else it is said, but not written
    virtual std::vector<Ref<Object>> Where() const { return {}; }   // arrows lead there while he reads it

private:
    float nextAvailableTime = 0;
};

// Too few beds for the crew, from the fourth area on.
class Check_BrakLozek : public StatusCheck {
public:
    Ref<ShipRooms> SO_ShipRooms;
    float minimalnyProcentZLozkiem = 0.8f;   // part of them that needs a bed
    bool ShouldTrigger() override;
    void Trigger() override;
    bool NeedsHim() const override;          // there is room for one more bedroom
};

class Check_LowFood : public StatusCheck {
public:
    float progGlodu = 70;      // hunger from which somebody counts
    float progAlarmu = 0.5f;   // part of the crew
    bool ShouldTrigger() override;
    void Trigger() override;
    bool NeedsHim() const override { return FoodIsMissing(); }
    static bool FoodIsMissing();
};

// Holes in the walls that could be mended.
class Check_IsShipHasHoles : public StatusCheck {
public:
    bool ShouldTrigger() override;
    void Trigger() override;
    std::vector<Ref<Object>> Where() const override;
};

class Check_FuelInMiniStatek : public StatusCheck {
public:
    bool ShouldTrigger() override;
    void Trigger() override;
};

// The lander can leave.
class Chec_IsMiniStatekReady : public StatusCheck {
public:
    bool ShouldTrigger() override;
    void Trigger() override;
};
