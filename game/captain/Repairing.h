#pragma once

#include "game/captain/PlayerStateMenager.h"

// He sprays a fire or mends a torn cable. He may walk while he does; the damage itself says when it is over.
class SpawaState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;
    void Complete(PlayerStateMenager& character);   // he is glad
};
