#pragma once

#include <optional>
#include <string>

#include "engine/object/Ref.h"

class Object;

// What a thing offers whom it has caught the eye of: one or two buttons, each with a small line above its main one, or a
// ring that uses it by itself once it is empty. Texts are terms; what is no term is shown as it is.
//
//     return ButtonSets().JedenPrzycisk(true, 2, false, "", "harvest");   // one button, 2 units above the thing
//     return ButtonSets().OnlyCirkleP(0.6f, 2);
struct ButtonSets {
    bool TylkoDrugiButton = false;          // the second one alone
    bool FallowTarget = false;              // the buttons float over the thing, else they stand at the bottom of the screen
    float ButtonOffset = 0;                 // world units above it
    bool CzyTesktUpWlaczony = false;        // the small line is shown
    std::string TekstUp, TekstDown;
    bool affordable = true;                 // else the first button is grey
    bool DrugiPrzyciskWlacozny = false;     // there is a second button
    bool CzyTesktUpDrugiWlaczony = false;
    std::string TekstUpDrugiPrzycisk, TekstDownDrugiPrzycisk;
    bool OnlyCirklePrel = false;            // a ring in place of buttons
    float TimeForCirklePrel = 1;            // s

    ButtonSets& JedenPrzycisk(bool FallowTargetT, float OffsetFallow, bool CzyTekstUPWlaczony, std::string tekstUp, std::string tekstDown);
    ButtonSets& TylkoDrugiPrzycisk(bool FallowTargetT, bool CzyTekstUPWlaczonyDrugi, std::string tekstUpDrugi, std::string tekstDownDrugi);
    ButtonSets& DwaPrzyciski(bool FallowTargetT, bool CzyTekstUPWlaczony, std::string tekstUp, std::string tekstDown, bool DrugiPrzyciskWlacoznyT, bool CzyTekstUPWlaczonyDrugi,
                             std::string tekstUpDrugi, std::string tekstDownDrugi);
    ButtonSets& OnlyCirkleP(float TimeForCirklePrelT, float ButtonOffsetT);
};

// Something in the world that the captain can use. Its object also needs an OnEnableAddToObiektyInteractable, and a
// collider on the layer "Usable" that his eye can find; InteractionController does the rest.
class IInteractable {
public:
    virtual ~IInteractable() = default;

    virtual std::optional<ButtonSets> ButtonSetsT() = 0;   // none: it has the focus and shows nothing
    virtual bool CanInteract(float Dyst) = 0;              // now, from so many units away; asked in each frame while it has the focus
    virtual void OnClick(int IndexBtnu) = 0;               // 0: the first button or the ring, 1: the second
    virtual void OnFocused(Ref<Object> ObiektPlayer) = 0;  // the captain; repairs are asked again whenever he was interrupted
    virtual void OnUnfocused() = 0;
    virtual bool GivesWay() const { return false; }        // whatever else he can use here comes first
};
