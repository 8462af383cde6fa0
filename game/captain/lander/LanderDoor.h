#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

class Statek;
struct Gesture;

// The whole lander as a door for whoever has stepped out. While he is near it, the button over its roof takes him in at once; on a phone
// a tap on the lander does the same. Who comes back to it, or has nothing left to do out there, needn't press anything: a ring shows, and
// he is aboard when it has run out.
class WykrywaczWsiadania : public Component, public IInteractable {
public:
    static constexpr float RingTime = 1;   // s, in the hangar as well
    Ref<Statek> statek;
    void OnEnable();
    void Update();
    void OnDisable();

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override;

private:
    bool IsOnIt(const Gesture& gesture) const;
    void OnTouched(const Gesture& gesture);
    void OnTapped(const Gesture& gesture);
    Vector2 From(Object& captain) const;   // where he is, from its middle
    bool IsAway(Object& captain) const;
    bool MayPress(Object& captain) const;
    void WatchHim(Object& captain, bool isAtIt);
    bool ThingsComeIn() const;
    void HoldOn(Object& captain);
    void OfferRing();
    void RunRing(Object& captain, bool isAtIt);
    int finger = -1;                       // that went down on it
    bool takesHimIn = false;               // by the ring
    Vector2 holdsOn, cameBy;               // where he let go; how he steered to it
    bool wasDone = false;                  // with what he came for, when he got out
    float touchedAt = -100, dugAt = -100;  // game time
};
