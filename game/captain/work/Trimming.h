#pragma once

#include "game/captain/PlayerStateMenager.h"

// He cuts branches of the ship's plants with scissors, each time the blades close. While none is in reach he looks for the
// next one, and after a moment he stops.
class PrzycinanieState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnHitFromAnim(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;

private:
    void BeginCutting(PlayerStateMenager& character);
    void Pause(PlayerStateMenager& character);
    void OfferToStop(PlayerStateMenager& character);
    void AimAt(PlayerStateMenager& character, Vector3 point);

    bool cutting = false, offered = false, aims = false;
    float offerAt = 0, lastInReach = 0;   // game time
    Vector3 aim;                          // follows the branch
    Vector3 markScale;                    // for digging
};
