#pragma once

#include <string>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

// The lander's entrance: a ring that empties in a moment, then the captain is aboard. What he carried goes into the bin.
class Btn_Ship : public Component, public IInteractable {
public:
    std::string TextDoWyswietlniaDown, TextDoWyswietlniaUp;
    bool CzyTesktUpWlaczonyB = false, ButtonTargetFallow = false;
    float OffsetFallow = 0;
    float DystKiedyCanceluje = 1;        // from how far he can board, world units
    float beside = 0;                    // the same for who stands still
    AuthoredEvent<> OnClickEvent;

    std::optional<ButtonSets> ButtonSetsT() override { return ButtonSets().OnlyCirkleP(0.3f, 0); }
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override {}

    void OnDisable();
};
