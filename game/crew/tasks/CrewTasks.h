#pragma once

#include "game/crew/tasks/FireAwareCrewAction.h"

class WorkSpot;

// Sees to the room where he works: goes to one of its spots and does what is to be done there for a while. The tired one
// yawns.
class GoToWork : public FireAwareCrewAction {
protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    void Begins();
    void ShowWork();
    bool HasCompany() const;            // somebody else is in the room
    Ref<WorkSpot> spot;                 // none: he just stands there
    bool working = false;
    float until = 0, nextYawn = 0, nextChat = 0, aloneAt = 0;   // game time; aloneAt: the captain last didn't stand in him
};

// While he waits for something he makes room for whoever comes to stand or sit in him. Never ends by itself.
class MakesRoom : public FireAwareCrewAction {
protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
};

// Good spirits make him quick. Every few seconds his pace and his face follow them.
class Speed_Base_Morale : public TreeAction {
public:
    TaskStatus OnUpdate() override;

private:
    float CzasOstatniegoUpdate = -Infinity;   // game time
};
