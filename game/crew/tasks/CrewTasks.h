#pragma once

#include "engine/ai/behaviour/TreeTask.h"

class CharacterAnimationController;
class CrewWalk;
class Jadalnia;
class ObslugaZachowania;
class PathAgent;
class Sypialnia;

// What a crew member does aboard, as a task of his tree.
class CrewTask : public TreeAction {
public:
    void OnAwake() override;

protected:
    void ShowPose(const char* state);   // "Siedzi", "Spi"; until EndPose
    void EndPose();
    bool TimeToTick();                  // five times a second

    Ref<ObslugaZachowania> host;
    Ref<CrewWalk> walk;
    Ref<CharacterAnimationController> figure;

private:
    bool posing = false;
    float nextTick = 0;
};

// Goes somewhere in the room where he works.
class GoToWork : public CrewTask {
public:
    void OnStart() override;
    TaskStatus OnUpdate() override;
};

// Goes to a table and eats what the ship has, standing when all seats are taken. Without food he stays half hungry.
class IdzJedz : public CrewTask {
public:
    void OnStart() override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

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
class IdzSpac : public CrewTask {
public:
    void OnStart() override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

private:
    Ref<Sypialnia> bedroom;             // none: on the floor
    Vector2 floor;                      // he gets up there
    bool sleeping = false;
};
