#pragma once

#include <span>
#include <vector>

#include "engine/data/Map.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Collider;
class GeneratorPlanety;
class TilemapControl;

struct PlanetRouteStep {
    Cell cell;               // of the terrain
    Vector3 worldPosition;   // where he goes
};

// Ways over a planet's cells for whoever digs through what is in his way. All answers are false without a planet.
class PlanetTapRoutePlanner {
public:
    static bool HasForegroundTile(const Ref<TilemapControl>& control, Cell cell);
    static bool IsInControl(const Ref<TilemapControl>& control, Cell cell);
    static bool IsBlocked(const Ref<GeneratorPlanety>& planet, Cell cell);
    static bool IsDiggable(const Ref<GeneratorPlanety>& planet, Cell cell);
    static bool CanTraverse(const Ref<GeneratorPlanety>& planet, Cell cell);
    static float TraversalCost(const Ref<GeneratorPlanety>& planet, Cell cell) { return IsBlocked(planet, cell) ? 7.0f : 1.0f; }

    // Straight to the last point: a step before each wall, one for each cell of it, and one at the end. False: rock is in the way.
    static bool TryBuild(const Ref<GeneratorPlanety>& planet, Vector3 startWorld, const std::vector<Vector3>& requestedWorldPoints, bool drawn,
                         std::vector<PlanetRouteStep>& result);
    static bool TryGetMiningTarget(const Ref<GeneratorPlanety>& planet, Cell cell, Ref<Collider>& terrainCollider, Vector3& minePosition);

    static std::vector<Cell> Rasterize(Cell from, Cell to);
    // Over open cells where it can, through the ground where it must.
    static bool TryFindPath(const Ref<GeneratorPlanety>& planet, Cell start, Cell goal, std::vector<Cell>& path);
    static float Heuristic(Cell from, Cell to);
    static std::vector<Cell> Reconstruct(const Map<Cell, Cell>& cameFrom, Cell current);
    static bool TryFindNearestCell(const Ref<GeneratorPlanety>& planet, Vector3 world, Cell& nearest);
    static std::vector<Cell> BuildCellAnchors(const Ref<GeneratorPlanety>& planet, Cell start, const std::vector<Vector3>& points, bool drawn);
};

// Lines through points; only x and y count, z is carried along.
class RouteGeometry {
public:
    static float SquaredDistanceToSegment(Vector3 point, Vector3 start, Vector3 end);
    static std::vector<Vector3> TrimBeforeClosestPoint(std::span<const Vector3> points, Vector3 currentPosition);   // what lies ahead
    static std::vector<Vector3> Simplify(std::span<const Vector3> points, float tolerance);
    static std::vector<Vector3> Resample(std::span<const Vector3> points, float spacing);
};
