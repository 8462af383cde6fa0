#pragma once

#include "engine/ai/behaviour/TreeTask.h"
#include "engine/math/Vector.h"

class GridGraph;
class PathAgent;

// On a trip: stands near the captain, where there is ground, and goes after him when he leaves. Into a shaft the crew
// follows one by one; in the air it floats about him.
class IdzZaPlayerem : public TreeAction {
public:
    float Radius = 5;                   // units from him, on his way: where one likes to be
    float CoIleGenerujPOozycje = 0.6f;  // s between two looks for a better place

    void OnStart() override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

private:
    void GoNear();
    Vector2 FindPlace() const;
    Vector2 PlaceAt(const GridGraph& graph, int node, bool& stands) const;   // of the middle of his body
    float RoomAt(Vector2 place) const;
    Vector2 AwayFromOthers() const;     // units/s
    Vector2 AlongWalls(Vector2 push) const;
    Ref<PathAgent> agent;
    float CzasOstatniegoGenerowania = 0;   // game time
};
