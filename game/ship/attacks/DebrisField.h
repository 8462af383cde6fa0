#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/object/Component.h"

struct Contact;

enum class DebrisFieldState { Offered, Active, Departing };

// A field of wreckage that drifts past the ship. It is offered for a while; once the captain is there it waits longer. It
// leaves when both of its finds are towed home, or when nobody cares for it.
class DebrisFieldController : public Component {
public:
    static inline Ref<DebrisFieldController> ActiveInstance;

    static constexpr Bounds localFootprint{{}, {18, 12, 1}};   // what it covers around its place
    float offeredDuration = 30, inactivityDuration = 90, removalGracePeriod = 2;   // s
    float viewportMargin = 0.08f;             // of the view, beyond its edge
    Vector2 driftVelocity{0.08f, 0.025f};     // units/s

    DebrisFieldState State() const { return state; }
    int RemainingRewards() const { return remainingRewards; }
    void Activate();
    void RegisterActivity();                  // somebody is busy with it
    void ConfirmRewardDelivered();
    void BeginDeparting();

    void OnCreate();
    void Start();
    void Update();
    void OnTriggerBegin(const Contact& contact);
    void OnDestroy();

private:
    void PublishCountdown();

    static constexpr int InitialRewardCount = 2;
    DebrisFieldState state = DebrisFieldState::Offered;
    std::string achievementEventId;
    float stateElapsed = 0, outsideElapsed = 0;   // s
    int remainingRewards = InitialRewardCount;
    bool registered = false;                      // the card is its own
};

// One of its finds. It drifts with the field until it hangs on the captain's line.
class DebrisFieldLootItem : public Component {
public:
    void ConfirmDelivered();                  // it is home
    void OnEnable();
    void OnDisable();

private:
    void OnCaught();
    Ref<DebrisFieldController> owner;
    bool claimed = false, delivered = false;
};

// Turns its object slowly.
class DebrisFieldSpinner : public Component {
public:
    float degreesPerSecond = 3;
    void Update();
};
