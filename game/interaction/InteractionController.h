#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/interaction/IInteractable.h"

class Camera;
class CirclePrel;
class CustomButton;
class CustomHorizontalLayoutGroup;
class MyFunction;
class OnEnableAddToObiektyInteractable;
class PlayerStateMenager;
class RectTransform;
class SetSizeToText;
class ShipHazardView;
class Vector3Var;

// Finds what the captain can use: four times a second the nearest thing that he sees gets the focus and shows what it
// offers. Somebody may also claim the focus for himself.
class InteractionController : public Component {
public:
    static inline Ref<InteractionController> instance;

    Ref<RectTransform> PanelButtony, DolPivot;   // both buttons; their place at the bottom of the screen
    bool FallowTarget = false;                   // the buttons float over the thing
    bool OnlyCircklePrel = false;                // the ring is shown
    float Offset = 0;                            // world units above the thing
    Ref<MyFunction> myFunction;
    Ref<CustomButton> Btn, Btn2;
    Ref<SetSizeToText> Btn_Text, Btn_Text2;      // their small lines
    Ref<CustomHorizontalLayoutGroup> BtnsLayout;
    LayerMask MaskaTegoCoMaWybrac, MaskaCoWidzi; // what can be used; what his eye stops at, that included
    Ref<IInteractable> currentInteractable;      // has the focus; may be none
    Ref<Object> WybranyObiekt;                   // its object
    Ref<Vector3Var> PlayerPoz;
    Ref<CirclePrel> CirclePrelObj;
    std::vector<Ref<OnEnableAddToObiektyInteractable>> TeKtoreWidzi;   // what he sees, as of the last look
    bool SprawdzajWUpdateCzyCoWidzi = true;      // false: somebody has claimed the focus
    int looks = 0;                               // so far; none while the map hides the ship, or he fights

    static bool HasFocus(const Ref<Object>& thing) { return instance && instance->WybranyObiekt == thing; }
    void WylaczCurrentInteractable();            // drops the focus; the next look may find another one

    // Claims the focus until the owner releases it or is gone. Refused while the captain puts out a fire.
    void StopSprzwdzanieiWlaczTenButton(Ref<IInteractable> interactable, Ref<Object> obiekt, std::optional<ButtonSets> buttonSets);
    void ReleaseForcedInteraction(Ref<IInteractable> owner);   // nothing unless it is his
    void WlaczSpradzanie() { SprawdzajWUpdateCzyCoWidzi = true; }   // looks again; the focus stays for now
    void StopSpradzanie();                       // no prompts at all

    // The captain goes on with the next fire without letting go of the extinguisher.
    void RetargetShipHazard(Ref<ShipHazardView> previous, Ref<ShipHazardView> next);
    bool HasExtinguishingFocus(Ref<ShipHazardView>& fire) const;   // fire: the hazard in focus, whatever he does about it

    bool CanScanForInteractions();
    bool SeesTrouble() const;                    // a fire, a torn cable, or a hole that he can mend from here
    bool IsLedToABoard() const;
    void TellAtTheBoards() const;                // during an attack, to who waits there
    void CheckForInteractable();
    void SetAsCurrentInteractable(Ref<IInteractable> interactable, Ref<Object> obiekt, std::optional<ButtonSets> buttonSets);
    void ResumeInterruptedRepair(Ref<PlayerStateMenager> actor);
    void OnClick() { Use(0); }
    void OnClickBtn2() { Use(1); }

    void OnCreate() { instance = this; }
    void OnEnable();
    void Update();
    void LateUpdate();
    void OnDisable();

private:
    void Use(int button);
    void PlacePrompt();
    void WakeBoards();
    bool Sees(const OnEnableAddToObiektyInteractable& thing, bool onlyHazards) const;
    Ref<Object> BestToUse() const;                 // the nearest that he sees and can use now, unless another one comes before it
    float DistanceTo(Object& thing) const;         // from the captain
    bool runs = false;                             // the captain, as of the last frame
};
