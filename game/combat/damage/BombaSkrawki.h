#pragma once

#include <memory>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class BombCascade;
class MyFunction;

// A blast: a disc that grows, and whatever its edge passes is hit once.
class BombaSkrawki : public Component {
public:
    Ref<MyFunction> MyFunctionskr;
    Ref<Object> trans;                        // grows with it
    float StartSize = 0.1f, EndSize = 3;      // radius, world units; the end comes from the blackboard
    float time = 0.5f;                        // s of growth; from there, too
    int Kolumny = 20, Wiersze = 20;           // rows of points that are tested, and points in a row
    float Odsetp = 0.5f;                      // between them
    bool CzySaomowacSkrawki = true;           // pieces of wall fly
    std::shared_ptr<BombCascade> AchievementCascade;   // whoever it sets off belongs to this chain; may be none

    void OnCreate();
    void OnEnable();

private:
    struct Point {
        Vector2 place;                        // from its middle
        float distance = 0;
        bool hit = false;
    };
    Routine Check();
    void End();
    std::vector<Point> points;
    bool Sprawdzam = false;
};
