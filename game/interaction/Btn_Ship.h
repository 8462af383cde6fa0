#pragma once

#include <string>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

struct Gesture;

// The lander's entrance aboard: whoever stops there is in it when a ring has run out, whoever steers on passes by. What he
// carried goes into the bin.
class Btn_Ship : public Component, public IInteractable {
public:
    std::string TextDoWyswietlniaDown, TextDoWyswietlniaUp;
    bool CzyTesktUpWlaczonyB = false, ButtonTargetFallow = false;
    float OffsetFallow = 0;
    float DystKiedyCanceluje = 1;        // how far he has to go once he has climbed out, world units
    float beside = 0;                    // from how far to the left and right he can board, world units
    AuthoredEvent<> OnClickEvent;

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override {}

    void OnDisable();

private:
    float waitsSince = 0, askedAt = 0;   // game time: he came to rest; whether he can board
};

// Lies before the lander aboard, as its child: a tap there takes the captain in from anywhere in the hangar, or tells what is missing.
class LanderUnderFinger : public Component {
public:
    void OnEnable();
    void OnDisable();

private:
    void OnTapped(const Gesture& gesture);
};
