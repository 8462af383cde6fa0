#pragma once

#include <array>

#include "engine/math/Vector.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "game/common/fights/EnemyAimPoints.h"

class MyFunction;

// What a gun can reach, for choosing one region of an enemy.
struct EnemyAimQuery {
    Vector2 origin, forward;              // of its sight
    float range = 0;                      // nearer than this
    float halfAngle = 180;                // degrees to each side of `forward`; 180: all round
    LayerMask enemies, walls;             // regions lie on the first; both hide what is behind them
    Ref<MyFunction> cameraVisibility;     // given: only what the camera shows
    bool limitFocus = false;              // only within a circle
    Vector2 focus;
    float focusRadius = 0;
};

// Chooses the region of an enemy that a gun aims at. Each gun has one. It stays with a region for about a second and then
// goes on to another, so that not all shots hit the same one. At most four sight rays a call.
class EnemyAimSelector {
public:
    static constexpr int MaxPoints = 16, RayBudget = 4;

    Ref<Object> Select(const Ref<EnemyAimPoints>& owner, const EnemyAimQuery& query);   // the region's object, or none
    int LastRaycastCount() const { return lastRaycasts; }

private:
    static bool Eligible(const EnemyAimPoints& owner, int index, const EnemyAimQuery& query);
    bool Visible(const EnemyAimPoints& owner, int index, const EnemyAimQuery& query);

    std::array<RayHit, 32> hits;
    Ref<EnemyAimPoints> currentOwner;
    int currentIndex = -1, cursor = 0;
    float holdUntil = 0;                  // s, game time
    int lastRaycasts = 0;
};
