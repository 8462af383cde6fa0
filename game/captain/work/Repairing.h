#pragma once

#include "game/captain/PlayerStateMenager.h"

class IInteractable;
class OnEnableAddToObiektyInteractable;

// He sprays a fire, mends a torn cable, welds a wall or takes wreckage apart. Now and then he sighs before he begins. He
// hovers where he is and may still be steered, as far as his tool reaches; the damage itself says when it is over.
class SpawaState : public IPlayerState {
public:
    bool IsWorking = false;                         // his tool runs

    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;
    void Complete(PlayerStateMenager& character);   // he is glad

private:
    void LookAtTarget(PlayerStateMenager& character);
    bool CanGoOn(PlayerStateMenager& character, Vector3 here) const;
    void TakeTheTool(PlayerStateMenager& character);
    void HoldTool(PlayerStateMenager& character) const;

    Ref<Object> target;
    Ref<OnEnableAddToObiektyInteractable> registration;
    Ref<IInteractable> interactable;
    float fallbackRange = 0;                        // world units, for what doesn't tell its reach
    bool completed = false;
    float prepareUntil = 0, nextSurpriseAt = 0;     // game time
};
