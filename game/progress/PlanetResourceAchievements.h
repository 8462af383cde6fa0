#pragma once

#include <functional>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class Place_Manager;

// From which cell of which planet a piece was dug. The pool hands it out again without.
class MinedResourceReceipt : public Component {
public:
    std::string Planet, Cell;
    void OnEnable() { Planet = Cell = ""; }
};

// Remembers which deposits of a planet the captain has brought out: all of one planet make an achievement.
class PlanetResourceAchievements {
public:
    static bool IsMineable(Zasoby::ItemType type);
    static void Register(const Place_Manager& planet);                     // a new one: what must be dug there
    static void MarkMinedLoot(Object& loot, ::Cell cell);
    // Of a piece that somebody takes; `receipt` is its own. Called with what arrives of it, it counts once for this visit.
    static std::function<void(int)> CaptureCollection(const Object& loot, Zasoby::ItemType type, const std::string& receipt);
    static std::function<void(int)> CaptureWater(::Cell cell, int expected);   // called with what arrives of it
};
