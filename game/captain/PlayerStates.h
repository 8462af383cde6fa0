#pragma once

#include "game/captain/PlayerStateMenager.h"

// His hands are free, the gun is put away.
class IdleState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
};

// He holds his gun, and looks at the enemy instead of where he goes. Aboard he puts it away soon after the last one is gone.
class CombatState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;

private:
    float aimedAt = -1000, busyAt = 0;   // game time; when there was last something to fight for
};

// He hangs still before a door and opens its lock.
class HakowanieState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;
};
