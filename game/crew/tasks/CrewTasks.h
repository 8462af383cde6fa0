#pragma once

#include "game/crew/tasks/FireAwareCrewAction.h"

class PathAgent;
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
    float until = 0, nextYawn = 0, nextChat = 0;   // game time
};

// Good spirits make him quick. Every few seconds his pace and his face follow them.
class Speed_Base_Morale : public TreeAction {
public:
    TaskStatus OnUpdate() override;

private:
    float CzasOstatniegoUpdate = -Infinity;   // game time
};

// On a trip: flies about the captain, from one place near him to the next.
class IdzZaPlayerem : public TreeAction {
public:
    float Radius = 5;                   // units from him
    float CoIleGenerujPOozycje = 3;     // s at one place

    void OnStart() override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

private:
    Vector2 ZnajdzPOzycjeNaOkreguPlayera() const;   // with room around it, where there is any
    Vector2 PlaceAt(float angle, float far) const;
    float RoomAt(Vector2 place) const;
    void GoNear();
    void StepAside();
    void GoTo(Vector2 place);
    Vector2 AwayFromOthers() const;     // units/s
    Vector2 AlongWalls(Vector2 push) const;
    Ref<PathAgent> agent;
    float CzasOstatniegoGenerowania = 0;   // game time
};
