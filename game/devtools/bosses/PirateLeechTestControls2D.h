#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Collider;
class OctoBossShipTestPlayer2D;
class PirateLeechBoss2D;

// The sample scene "Leech": keys and a panel that order a leech about, where there are walls and no ship.
class PirateLeechTestControls2D : public Component {
public:
    Ref<PirateLeechBoss2D> boss, bossPrefab;         // the one there; the template of the next
    Ref<OctoBossShipTestPlayer2D> testPlayer;
    std::vector<Ref<Collider>> walls;
    Ref<Object> followMarker;
    Vector2 startPosition{-7, 0};
    int selectedSegment = 3;                         // 0: the head

    void ResetScene();

    void Start();
    void Update();
    void OnEnable();
    void OnDisable();

private:
    struct Order;
    std::vector<Order> Orders();
    void Draw();
    void DamageSelected();

    Ref<Object> savedPlayer;
    Vector3 savedPlayerPosition;
};
