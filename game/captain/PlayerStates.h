#pragma once

#include "game/captain/PlayerStateMenager.h"

// His hands are free, the gun is put away.
class IdleState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
};

// He holds his gun, and looks at the enemy instead of where he goes.
class CombatState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;

private:
    float aimedAt = -1000;   // game time
};

// He hangs still before a door and opens its lock.
class HakowanieState : public IPlayerState {
public:
    void EnterState(PlayerStateMenager& character) override;
    void UpdateState(PlayerStateMenager& character) override;
    void OnExitState(PlayerStateMenager& character) override;
};
