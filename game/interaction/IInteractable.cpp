/*
 * Fills in the prompt that a thing offers: each method sets the fields of its own layout and
 * returns the same object, so that calls can be chained. Whatever it doesn't set keeps its default
 * or the value of an earlier call.
 */
#include "game/interaction/IInteractable.h"

#include <utility>

ButtonSets& ButtonSets::JedenPrzycisk(bool FallowTargetT, float OffsetFallow, bool CzyTekstUPWlaczony, std::string tekstUp, std::string tekstDown) {
    FallowTarget = FallowTargetT;
    ButtonOffset = OffsetFallow;
    CzyTesktUpWlaczony = CzyTekstUPWlaczony;
    TekstUp = std::move(tekstUp);
    TekstDown = std::move(tekstDown);
    return *this;
}

ButtonSets& ButtonSets::TylkoDrugiPrzycisk(bool FallowTargetT, bool CzyTekstUPWlaczonyDrugi, std::string tekstUpDrugi, std::string tekstDownDrugi) {
    FallowTarget = FallowTargetT;
    // Both flags are needed: one hides the first button, the other shows the second.
    TylkoDrugiButton = DrugiPrzyciskWlacozny = true;
    CzyTesktUpDrugiWlaczony = CzyTekstUPWlaczonyDrugi;
    TekstUpDrugiPrzycisk = std::move(tekstUpDrugi);
    TekstDownDrugiPrzycisk = std::move(tekstDownDrugi);
    return *this;
}

ButtonSets& ButtonSets::DwaPrzyciski(bool FallowTargetT, bool CzyTekstUPWlaczony, std::string tekstUp, std::string tekstDown, bool DrugiPrzyciskWlacoznyT,
                                     bool CzyTekstUPWlaczonyDrugi, std::string tekstUpDrugi, std::string tekstDownDrugi) {
    // The offset is handed back to itself, as this layout takes none.
    JedenPrzycisk(FallowTargetT, ButtonOffset, CzyTekstUPWlaczony, std::move(tekstUp), std::move(tekstDown));
    DrugiPrzyciskWlacozny = DrugiPrzyciskWlacoznyT;
    CzyTesktUpDrugiWlaczony = CzyTekstUPWlaczonyDrugi;
    TekstUpDrugiPrzycisk = std::move(tekstUpDrugi);
    TekstDownDrugiPrzycisk = std::move(tekstDownDrugi);
    return *this;
}

// FallowTarget isn't needed: InteractionController places a ring over the thing anyway.
ButtonSets& ButtonSets::OnlyCirkleP(float TimeForCirklePrelT, float ButtonOffsetT) {
    ButtonOffset = ButtonOffsetT;
    OnlyCirklePrel = true;
    TimeForCirklePrel = TimeForCirklePrelT;
    return *this;
}
