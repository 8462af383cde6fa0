#pragma once

#include "game/captain/PlayerStateMenager.h"

class ToCoNiose;

// He has his hands full, and looks for a place where he can put things down.
class NiesieState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;

private:
    void LookForShelves(PlayerStateMenager& character);
    bool PutsSpareFuelAway(const Object& intake);
    void TellWhyNothingFits(const Object& intake);
    void LookForTheLander(PlayerStateMenager& character);
    float LastTimeCheck = 0;         // game time
    Ref<ToCoNiose> toCoNiose;
};
