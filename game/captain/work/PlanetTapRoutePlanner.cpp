/*
 * Finds ways over a planet's cells, through walls where they can be dug, and reshapes lines of
 * points. TryBuild follows the straight line of Rasterize and turns it into steps, while
 * TryFindPath searches around obstacles with A*. Both rest on the same two questions, IsBlocked
 * and IsDiggable, which read different data: the first the tiles, the second the planet's cell
 * records and the layers' dictionaries. RouteGeometry works on world points alone and knows
 * nothing of cells. Nothing is stored between calls.
 */
#include "game/captain/work/PlanetTapRoutePlanner.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "engine/physics/Collider.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/records/PlanetCell.h"

// --- Cells

bool PlanetTapRoutePlanner::HasForegroundTile(const Ref<TilemapControl>& control, Cell cell) {
    return control && control->tilemap && control->tilemap->HasTile(cell);
}

bool PlanetTapRoutePlanner::IsInControl(const Ref<TilemapControl>& control, Cell cell) { return control && control->GridCellsDict.Contains(cell); }

// Asks for tiles in the three layers; a cell without a tile counts as open, even one the planet
// has no record of.
bool PlanetTapRoutePlanner::IsBlocked(const Ref<GeneratorPlanety>& planet, Cell cell) {
    return planet && (HasForegroundTile(planet->TmapContrKamienNieRozw, cell) || HasForegroundTile(planet->TmapContrKamien, cell) ||
                      HasForegroundTile(planet->TmapContrZiemia, cell));
}

// Both flags of the cell record and the undiggable stone layer can forbid it; after that the cell
// must still belong to stone or earth.
bool PlanetTapRoutePlanner::IsDiggable(const Ref<GeneratorPlanety>& planet, Cell cell) {
    const Shared<PlanetCell>* known = planet ? planet->GridCellsDictionary.Find(cell) : nullptr;
    if (!known || (*known)->NieRozwalalny || (*known)->NieMoznaKopac || IsInControl(planet->TmapContrKamienNieRozw, cell)) return false;
    return IsInControl(planet->TmapContrKamien, cell) || IsInControl(planet->TmapContrZiemia, cell);
}

bool PlanetTapRoutePlanner::CanTraverse(const Ref<GeneratorPlanety>& planet, Cell cell) {
    return planet && planet->GridCellsDictionary.Contains(cell) && (!IsBlocked(planet, cell) || IsDiggable(planet, cell));
}

// --- Straight there

bool PlanetTapRoutePlanner::TryBuild(const Ref<GeneratorPlanety>& planet, Vector3 startWorld, const std::vector<Vector3>& requestedWorldPoints, bool,
                                     std::vector<PlanetRouteStep>& result) {
    // Emptied first, and again on each later failure, so false never leaves half a route behind.
    result.clear();
    if (!planet || !planet->Grid || requestedWorldPoints.empty()) return false;
    constexpr int Farthest = 2048;   // cells
    const Vector3 target = requestedWorldPoints.back();
    const Cell start = planet->Grid->WorldToCell(startWorld), goal = planet->Grid->WorldToCell(target);
    if (std::abs(goal.x - start.x) > Farthest || std::abs(goal.y - start.y) > Farthest) return false;

    auto center = [&](Cell cell) { return planet->Grid->CellCenter(cell); };
    auto reached = [&](Cell cell) { return !result.empty() && result.back().cell == cell; };
    Cell before = start;
    // With start (0,0), goal (4,0) and a wall at (2,0), the steps are (1,0) to stand at, (2,0) to
    // dig and (4,0) to end at. Open cells on the way get no step of their own, and the start cell
    // is skipped even if it is blocked.
    for (Cell cell : Rasterize(start, goal)) {
        const Cell previous = std::exchange(before, cell);
        if (cell == start || !IsBlocked(planet, cell)) continue;
        if (!IsDiggable(planet, cell)) {
            result.clear();
            return false;
        }
        if (previous != start && !IsBlocked(planet, previous) && !reached(previous)) result.push_back({previous, center(previous)});
        if (!reached(cell)) result.push_back({cell, center(cell)});
    }
    // The loop has dealt with a blocked goal already, unless goal and start are one cell, which it
    // skips. Then the cell is checked here and gets its step.
    if (IsBlocked(planet, goal)) {
        if (!IsDiggable(planet, goal)) {
            result.clear();
            return false;
        }
        if (!reached(goal)) result.push_back({goal, center(goal)});
    } else if (reached(goal)) {
        result.back().worldPosition = target;
    } else {
        // An open goal takes the exact point that was asked for, not the centre of its cell.
        result.push_back({goal, target});
    }
    return true;
}

// Bresenham's line, with both ends included. From (0,0) to (3,1) the error starts at 2 and the
// cells are (0,0), (1,0), (2,1), (3,1). Equal ends give one cell.
std::vector<Cell> PlanetTapRoutePlanner::Rasterize(Cell from, Cell to) {
    const int dx = std::abs(to.x - from.x), dy = std::abs(to.y - from.y), sx = to.x < from.x ? -1 : 1, sy = to.y < from.y ? -1 : 1;
    std::vector<Cell> line;
    int error = dx - dy;
    for (Cell at(from.x, from.y);;) {
        line.push_back(at);
        if (at.x == to.x && at.y == to.y) return line;
        // Taken once for both tests, so that x and y can move in the same round; that makes the
        // diagonal step.
        const int twice = 2 * error;
        if (twice > -dy) error -= dy, at.x += sx;
        if (twice < dx) error += dx, at.y += sy;
    }
}

// Stone is asked before earth, and only the first layer that holds the cell counts. minePosition
// is set even when the answer is false; the collider is then null. The tilemap's own collider is
// preferred to that of its control.
bool PlanetTapRoutePlanner::TryGetMiningTarget(const Ref<GeneratorPlanety>& planet, Cell cell, Ref<Collider>& terrainCollider, Vector3& minePosition) {
    terrainCollider = nullptr;
    minePosition = planet && planet->Grid ? planet->Grid->CellCenter(cell) : Vector3();
    if (!planet) return false;
    Ref<TilemapControl> layer = IsInControl(planet->TmapContrKamien, cell)   ? planet->TmapContrKamien
                                : IsInControl(planet->TmapContrZiemia, cell) ? planet->TmapContrZiemia
                                                                             : nullptr;
    if (!layer || !layer->MogeKopac(minePosition)) return false;
    terrainCollider = layer->tilemap->object->Get<Collider>();
    if (!terrainCollider) terrainCollider = layer->object->Get<Collider>();
    return static_cast<bool>(terrainCollider);
}

// --- The cheapest way

float PlanetTapRoutePlanner::Heuristic(Cell from, Cell to) {
    // The shortest walk in eight directions over open ground: from (0,0) to (3,1) one diagonal and
    // two straight steps, 3.4142. No step costs less than this assumes, so it never overrates what
    // is left; keep it so if TraversalCost changes.
    const auto a = static_cast<float>(std::abs(to.x - from.x)), b = static_cast<float>(std::abs(to.y - from.y));
    return std::min(a, b) * 1.4142f + (std::max(a, b) - std::min(a, b));
}

std::vector<Cell> PlanetTapRoutePlanner::Reconstruct(const Map<Cell, Cell>& cameFrom, Cell current) {
    // Walks back from the goal until a cell has no predecessor, which is the start, then turns the
    // list round. Both ends are in it.
    std::vector<Cell> path{current};
    while (const Cell* previous = cameFrom.Find(path.back())) path.push_back(*previous);
    std::ranges::reverse(path);
    return path;
}

bool PlanetTapRoutePlanner::TryFindPath(const Ref<GeneratorPlanety>& planet, Cell start, Cell goal, std::vector<Cell>& path) {
    path.clear();
    if (!planet) return false;
    static constexpr std::pair<int, int> Ways[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
    std::vector<Cell> open{start};
    std::unordered_set<Cell> closed;
    std::unordered_map<Cell, float> costs{{start, 0.0f}};
    Map<Cell, Cell> cameFrom;
    // Each round closes one cell. The budget, at least 512 and otherwise three rounds for each
    // known cell, bounds the search; when it runs out the answer is false and the path empty.
    for (size_t budget = std::max<size_t>(512, 3 * planet->GridCellsDictionary.Size()); !open.empty() && budget > 0; --budget) {
        auto best = std::ranges::min_element(open, {}, [&](Cell cell) { return costs[cell] + Heuristic(cell, goal); });
        // Copied, because the erase below makes the iterator useless.
        const Cell current = *best;
        if (current == goal) {
            path = Reconstruct(cameFrom, goal);
            return true;
        }
        open.erase(best);
        closed.insert(current);
        for (auto [x, y] : Ways) {
            const Cell next = current + Cell(x, y);
            if (closed.contains(next) || !CanTraverse(planet, next)) continue;
            const bool diagonal = x != 0 && y != 0;
            // A diagonal needs only one of its two side cells to be passable; it is refused when
            // both are closed.
            if (diagonal && !CanTraverse(planet, current + Cell(x, 0)) && !CanTraverse(planet, current + Cell(0, y))) continue;
            // An open cell costs 1 straight on and a blocked one 7, so a detour wins as long as it
            // is cheaper than digging. A diagonal into a blocked cell costs about 9.9.
            const float cost = costs[current] + (diagonal ? 1.4142f : 1.0f) * TraversalCost(planet, next);
            auto known = costs.find(next);
            if (known != costs.end() && known->second <= cost) continue;
            costs[next] = cost;
            cameFrom[next] = current;
            // A cell already waiting needs no second entry: the search for the best reads costs
            // afresh in each round.
            if (std::ranges::find(open, next) == open.end()) open.push_back(next);
        }
    }
    return false;
}

bool PlanetTapRoutePlanner::TryFindNearestCell(const Ref<GeneratorPlanety>& planet, Vector3 world, Cell& nearest) {
    nearest = {};
    if (!planet) return false;
    // Stays infinite when the planet has no cells, and the last comparison is then false.
    float least = Infinity;
    for (const auto& [position, cell] : planet->GridCellsDictionary) {
        const float distance = (cell->PozWSwiecie().XY() - world.XY()).LengthSquared();
        if (distance >= least) continue;
        least = distance;
        nearest = position;
    }
    // Twice the cell size, but no less than 2 world units: cells of 0.5 still give a reach of 2. A
    // cell farther off is left in nearest although the answer is false.
    const float reach = std::max(2 * planet->GridCellSize, 2.0f);
    return least <= reach * reach;
}

std::vector<Cell> PlanetTapRoutePlanner::BuildCellAnchors(const Ref<GeneratorPlanety>& planet, Cell start, const std::vector<Vector3>& points, bool drawn) {
    std::vector<Cell> anchors;
    Cell from = start;
    for (Vector3 point : points) {
        const Cell cell = planet->Grid->WorldToCell(point);
        // One point outside the known cells spoils the whole list. The cells between points are
        // not checked.
        if (!planet->GridCellsDictionary.Contains(cell)) return {};
        // Without a drawn line the first point alone decides, and its cell is the only anchor.
        if (!drawn) return {cell};
        for (Cell on : Rasterize(from, cell)) {
            // Each stretch begins with the cell where the last one ended, which must not come
            // twice. From (0,0) by (2,0) to (2,1) the anchors are (0,0), (1,0), (2,0), (2,1).
            const bool first = on == from && !anchors.empty();
            if (!first && (anchors.empty() || anchors.back() != on)) anchors.push_back(on);
        }
        from = cell;
    }
    return anchors;
}

// --- Lines

static float Along(Vector3 point, Vector3 start, Vector3 end) {   // 0 to 1, of the nearest point of the segment
    const Vector2 way = (end - start).XY();
    const float length = way.LengthSquared();
    // A segment without length would divide by zero; its start stands for all of it.
    return length <= std::numeric_limits<float>::min() ? 0 : Clamp01(Dot((point - start).XY(), way) / length);
}

float RouteGeometry::SquaredDistanceToSegment(Vector3 point, Vector3 start, Vector3 end) {
    return (start + (end - start) * Along(point, start, end) - point).XY().LengthSquared();
}

static constexpr float Apart = 0.05f;   // world units; nearer points are one

static void Append(std::vector<Vector3>& points, Vector3 point) {
    if (points.empty() || Distance(points.back().XY(), point.XY()) > Apart) points.push_back(point);
}

std::vector<Vector3> RouteGeometry::TrimBeforeClosestPoint(std::span<const Vector3> points, Vector3 currentPosition) {
    if (points.size() < 2) return {points.begin(), points.end()};
    size_t segment = 0;
    float least = Infinity;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const float distance = SquaredDistanceToSegment(currentPosition, points[i], points[i + 1]);
        // Of equally near segments the earliest wins, so no part of the way is skipped. For (0,0),
        // (4,0), (4,4) and a position of (2,1), what remains is (2,0), (4,0), (4,4).
        if (distance < least) least = distance, segment = i;
    }
    const Vector3 from = points[segment], to = points[segment + 1];
    std::vector<Vector3> ahead{from + (to - from) * Along(currentPosition, from, to)};
    for (Vector3 point : points.subspan(segment + 1)) Append(ahead, point);
    return ahead;
}

// Douglas-Peucker with a stack of its own instead of recursion. With a tolerance of 0.2, the
// points (0,0), (1,0.1), (2,0), (2,2) lose only the second, which lies 0.1 off the line from the
// first to the third.
std::vector<Vector3> RouteGeometry::Simplify(std::span<const Vector3> points, float tolerance) {
    if (points.size() < 3) return {points.begin(), points.end()};
    std::vector<bool> kept(points.size());
    kept.front() = kept.back() = true;
    std::vector<std::pair<size_t, size_t>> sections{{0, points.size() - 1}};
    while (!sections.empty()) {
        auto [first, last] = sections.back();
        sections.pop_back();
        size_t farthest = 0;
        float most = tolerance * tolerance;
        for (size_t i = first + 1; i < last; ++i) {
            const float distance = SquaredDistanceToSegment(points[i], points[first], points[last]);
            if (distance > most) most = distance, farthest = i;
        }
        // Zero can mean "none", since the inner points of a section start at 1 or later.
        if (farthest == 0) continue;
        kept[farthest] = true;
        sections.push_back({farthest, last});
        sections.push_back({first, farthest});
    }
    std::vector<Vector3> simple;
    for (size_t i = 0; i < points.size(); ++i) {
        if (kept[i]) simple.push_back(points[i]);
    }
    return simple;
}

std::vector<Vector3> RouteGeometry::Resample(std::span<const Vector3> points, float spacing) {
    std::vector<Vector3> even;
    for (size_t i = 0; i < points.size(); ++i) {
        if (i > 0) {
            const Vector3 from = points[i - 1], way = points[i] - from;
            const float distance = way.XY().Length();
            // Counts anew from each given point: (0,0) to (2.5,0) with a spacing of 1 adds (1,0)
            // and (2,0). A spacing of zero or less adds nothing.
            for (int k = 1; spacing > 0 && distance > spacing && static_cast<float>(k) * spacing <= distance; ++k) {
                even.push_back(from + way * Clamp01(static_cast<float>(k) * spacing / distance));
            }
        }
        // Given points stay, unless the last one added is within Apart; a segment of exactly two
        // spacings so gets no double end.
        Append(even, points[i]);
    }
    return even;
}
