#pragma once

#include "game/crew/tasks/CarryingCrewAction.h"

class WynalazkiMaker;

// The inventor's habit: he gets his hands free, goes to his workshop and invents there, until hunger or sleep calls him.
class IdzRobWynalazki : public CarryingCrewAction {
protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    Ref<WynalazkiMaker> WybranaPracownia;   // his; none: he has lost it
    bool onHisWay = false;
};
