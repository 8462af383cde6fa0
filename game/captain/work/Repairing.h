#pragma once

#include "game/captain/PlayerStateMenager.h"

// He sprays a fire or mends a torn cable. Now and then he sighs before he begins. He hovers where he is and may still be
// steered; the damage itself says when it is over.
class SpawaState : public IPlayerState {
public:
    bool IsWorking = false;                         // his tool runs

    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;
    void Complete(PlayerStateMenager& character);   // he is glad

private:
    void TakeTheTool(PlayerStateMenager& character);
    bool completed = false;
    float prepareUntil = 0, nextSurpriseAt = 0;     // game time
};
