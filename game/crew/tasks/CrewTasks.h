#pragma once

#include "game/crew/tasks/FireAwareCrewAction.h"

class Jadalnia;
class PathAgent;
class Sypialnia;

// Goes somewhere in the room where he works.
class GoToWork : public FireAwareCrewAction {
protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
};

// Goes to a table and eats what the ship has, standing when all seats are taken. Without food he stays half hungry.
class IdzJedz : public FireAwareCrewAction {
protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    Ref<Jadalnia> table;
    Ref<Object> seat;
    bool eating = false, hasFood = false;
};

// On a trip: flies about the captain, from one place near him to the next.
class IdzZaPlayerem : public TreeAction {
public:
    float Radius = 5;                   // units from him
    float CoIleGenerujPOozycje = 3;     // s at one place

    void OnStart() override;
    TaskStatus OnUpdate() override;

private:
    Vector2 ZnajdzPOzycjeNaOkreguPlayera() const;
    void GoNear();
    Ref<PathAgent> agent;
    float CzasOstatniegoGenerowania = 0;   // game time
};

// Sleeps in a free bed, or on the floor beside one.
class IdzSpac : public FireAwareCrewAction {
protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    Ref<Sypialnia> bedroom;             // none: on the floor
    Vector2 floor;                      // he gets up there
    bool sleeping = false;
};
