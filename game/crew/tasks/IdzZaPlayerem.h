#pragma once

#include "engine/ai/behaviour/TreeTask.h"
#include "engine/math/Vector.h"

class GridGraph;
class PathAgent;

// On a trip: flies about the captain, from one point around him to the next. Into a shaft the crew follows one by one.
class IdzZaPlayerem : public TreeAction {
public:
    float Radius = 5;                // units from him
    float CoIleGenerujPOozycje = 3;  // s until the next point

    void OnStart() override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

private:
    void GoNear();
    Vector2 ZnajdzPOzycjeNaOkreguPlayera() const;
    Vector2 FindPlace() const;
    Vector2 PlaceAt(const GridGraph& graph, int node) const;   // of the middle of his body
    float RoomAt(Vector2 place) const;
    Vector2 AwayFromOthers() const;     // units/s
    Vector2 AlongWalls(Vector2 push) const;
    Ref<PathAgent> agent;
    float CzasOstatniegoGenerowania = 0;   // game time
};
