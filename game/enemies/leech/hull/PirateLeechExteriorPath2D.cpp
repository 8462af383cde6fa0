/*
 * Plans a way round rectangular rooms on a plane, keeping a given clearance from them. TryPlan
 * refuses blocked ends, takes the straight line if it is clear, and otherwise lets a Search run A*
 * over a grid and thin the chain of nodes it finds. A distance equal to the clearance still counts
 * as blocked, and the line test, the grid and the projection all keep to that border. Nothing is
 * kept between calls.
 */
#include "game/enemies/leech/hull/PirateLeechExteriorPath2D.h"

#include <algorithm>
#include <functional>

namespace PirateLeechExteriorPath2D {

// The axes are made unit length because SqrDistance reads plain lengths from dot products with
// them. The upright box reaches as far as both turned half sides together: half sizes 2 and 1 at
// 45 degrees give 1.41 + 0.71 = 2.12 each way.
RoomFootprint::RoomFootprint(Vector2 center, Vector2 axisX, Vector2 axisY, Vector2 halfSize)
    : Center(center), AxisX(axisX.Normalized()), AxisY(axisY.Normalized()), HalfSize(halfSize) {
    const Vector2 x = AxisX * HalfSize.x, y = AxisY * HalfSize.y;
    const Vector2 reach(std::fabs(x.x) + std::fabs(y.x), std::fabs(x.y) + std::fabs(y.y));
    Min = Center - reach;
    Max = Center + reach;
}

RoomFootprint RoomFootprint::Of(const Bounds& upright) {
    return {upright.center.XY(), {1, 0}, {0, 1}, upright.extents.XY()};
}

// Measures along the room's own axes, so its angle doesn't matter. What lies within the half size
// counts as 0: with half sizes 2 and 1, a point 5 and 5 away is 3 and 4 beyond, which gives 25.
float RoomFootprint::SqrDistance(Vector2 point) const {
    const Vector2 away = point - Center;
    const Vector2 beyond(std::max(std::fabs(Dot(away, AxisX)) - HalfSize.x, 0.0f), std::max(std::fabs(Dot(away, AxisY)) - HalfSize.y, 0.0f));
    return beyond.LengthSquared();
}

Side SideOf(const RoomFootprint& room, int number) {
    const float sign = number % 2 ? -1.0f : 1.0f;
    if (number < 2) return {room.AxisX * sign, room.AxisY, room.HalfSize.x, room.HalfSize.y};
    return {room.AxisY * sign, room.AxisX, room.HalfSize.y, room.HalfSize.x};
}

bool IsBlocked(const Footprints& rooms, Vector2 point, float clearance) {
    return std::ranges::any_of(rooms, [&](const RoomFootprint& room) {
        // The upright box, widened by the clearance, rules out distant rooms before the dearer
        // distance is worked out.
        return point.x >= room.Min.x - clearance && point.x <= room.Max.x + clearance && point.y >= room.Min.y - clearance &&
               point.y <= room.Max.y + clearance && room.SqrDistance(point) <= clearance * clearance;
    });
}

bool LineClear(const Footprints& rooms, Vector2 from, Vector2 to, float clearance, float sampleStep) {
    // Both ends are tested, and neighbouring samples are at most sampleStep apart: a length of 1
    // with step 0.45 gives 3 parts and 4 points. At least one part keeps the division below from
    // being 0/0 when the ends coincide.
    const int samples = std::max(CeilToInt(Distance(from, to) / sampleStep), 1);
    for (int i = 0; i <= samples; ++i) {
        if (IsBlocked(rooms, from + (to - from) * (static_cast<float>(i) / static_cast<float>(samples)), clearance)) return false;
    }
    return true;
}

bool TryProjectOutside(const Footprints& rooms, Vector2 position, float clearance, Vector2& corrected, Vector2& outward) {
    corrected = position;
    outward = {};
    if (!IsBlocked(rooms, position, clearance)) return false;
    float nearest = Infinity;
    for (const RoomFootprint& room : rooms) {
        for (int number = 0; number < 4; ++number) {
            const Side side = SideOf(room, number);
            const float at = Clamp(Dot(position - room.Center, side.along), -side.halfLength, side.halfLength);
            // Slides along the side to the spot level with the position, then steps out by the
            // clearance and 0.02 more, as IsBlocked still counts the exact clearance as blocked.
            const Vector2 candidate = room.Center + side.normal * (side.out + clearance + 0.02f) + side.along * at;
            const float away = (candidate - position).LengthSquared();
            // A spot just outside this room may be too near another. Such candidates are dropped,
            // so among crowded rooms there may be none left.
            if (away >= nearest || IsBlocked(rooms, candidate, clearance)) continue;
            nearest = away;
            corrected = candidate;
        }
    }
    if (nearest == Infinity) return false;
    outward = (corrected - position).Normalized();
    return true;
}

namespace {

constexpr int OffsetX[] = {-1, 0, 1, -1, 1, -1, 0, 1}, OffsetY[] = {-1, -1, -1, 0, 0, 1, 1, 1};

// A grid over the ship and what is around it. How far each node is from the nearest room is found once, when it is first
// asked for; edges are tested only where a room is near.
class Search {
public:
    Search(const Footprints& rooms, Vector2 start, Vector2 goal, float clearance, float cellSize)
        : rooms(rooms), start(start), goal(goal), clearance(clearance) {
        Vector2 high(std::max(start.x, goal.x), std::max(start.y, goal.y));
        low = {std::min(start.x, goal.x), std::min(start.y, goal.y)};
        for (const RoomFootprint& room : rooms) {
            low = {std::min(low.x, room.Min.x), std::min(low.y, room.Min.y)};
            high = {std::max(high.x, room.Max.x), std::max(high.y, room.Max.y)};
        }
        const float pad = std::max(5.0f, clearance + 3 * cellSize);
        low -= Vector2(pad, pad);
        const Vector2 size = high + Vector2(pad, pad) - low;
        // The cell grows where the area would need more than MaxCells: 300 by 800 is 240000, and
        // 240000 / 60000 = 4, so the cell becomes 2 and the grid 151 by 401 nodes.
        cell = std::max({cellSize, 0.5f, std::sqrt(size.x * size.y / MaxCells)});
        width = CeilToInt(size.x / cell) + 1;
        height = CeilToInt(size.y / cell) + 1;
    }

    bool Run(std::vector<Vector2>& route) {
        // The rim adds a row and a column more than the area has room for.
        if (width * height > MaxCells + 2 * (width + height)) return false;
        nodes.resize(static_cast<size_t>(width * height));
        const int first = NearestFree(start), last = NearestFree(goal);
        if (first < 0 || last < 0) return false;
        At(first).cost = 0;
        Push(first, Rest(first, last));
        while (!open.empty()) {
            std::ranges::pop_heap(open, std::greater<>());
            const int node = open.back().second;
            open.pop_back();
            // A node is pushed again when a cheaper way to it is found, so its older entries turn
            // up here after it was closed.
            if (At(node).closed) continue;
            if (node == last) break;
            At(node).closed = true;
            Visit(node, last);
        }
        if (last != first && At(last).parent < 0) return false;
        std::vector<Vector2> points{goal};
        for (int node = last; node >= 0; node = At(node).parent) points.push_back(Place(node));
        points.push_back(start);
        std::ranges::reverse(points);
        return Smooth(points, route);
    }

private:
    // What the search knows of a grid point. Costs count cells, not world units. The first node
    // keeps parent -1, which ends the walk back in Run.
    struct Node {
        float room = -1;            // from the nearest room; -1: not yet known
        float cost = Infinity;
        int parent = -1;
        bool closed = false;
    };

    Node& At(int node) { return nodes[static_cast<size_t>(node)]; }
    Vector2 Place(int node) const { return low + Vector2(static_cast<float>(node % width), static_cast<float>(node / width)) * cell; }
    bool Inside(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    float FromRooms(int node) {
        Node& here = At(node);
        if (here.room >= 0) return here.room;
        float nearest = Infinity;
        for (const RoomFootprint& room : rooms) nearest = std::min(nearest, room.SqrDistance(Place(node)));
        return here.room = std::sqrt(nearest);
    }
    bool Free(int x, int y) { return Inside(x, y) && FromRooms(y * width + x) > clearance; }
    void Push(int node, float score) {
        open.emplace_back(score, node);
        std::ranges::push_heap(open, std::greater<>());
    }
    // The cost if no room were in the way: diagonal steps as far as they go, then straight ones. 5
    // across and 3 down give 5 + 3 * 0.414 = 6.24, the same as 3 * 1.414 + 2. It must not exceed
    // what Visit charges, or a node could be closed before its cheapest way is found.
    float Rest(int node, int end) const {
        const int x = std::abs(node % width - end % width), y = std::abs(node / width - end / width);
        return static_cast<float>(std::max(x, y)) + 0.41421357f * static_cast<float>(std::min(x, y));
    }

    void Visit(int node, int last) {
        const int x = node % width, y = node / width;
        for (int i = 0; i < 8; ++i) {
            const int toX = x + OffsetX[i], toY = y + OffsetY[i];
            const bool diagonal = OffsetX[i] != 0 && OffsetY[i] != 0;
            // A diagonal step also needs both nodes beside it free, so that the way doesn't cut a
            // corner.
            if (!Free(toX, toY) || (diagonal && (!Free(toX, y) || !Free(x, toY)))) continue;
            const int to = toY * width + toX;
            if (At(to).closed) continue;
            const float cost = At(node).cost + (diagonal ? 1.4142135f : 1);
            if (cost >= At(to).cost) continue;
            // No point of a step is further than 0.71 cell, half a diagonal, from the nearer end.
            // With both ends at least 0.75 cell beyond the clearance, the whole step is clear and
            // the sampling can be spared.
            const bool near = std::min(FromRooms(node), FromRooms(to)) < clearance + 0.75f * cell;
            if (near && !LineClear(rooms, Place(node), Place(to), clearance, 0.4f * cell)) continue;
            At(to).cost = cost;
            At(to).parent = node;
            Push(to, cost + Rest(to, last));
        }
    }

    // In rings around the point; the first ring with a node in sight decides.
    int NearestFree(Vector2 point) {
        const int middleX = Clamp(RoundToInt((point.x - low.x) / cell), 0, width - 1);
        const int middleY = Clamp(RoundToInt((point.y - low.y) / cell), 0, height - 1);
        for (int ring = 0; ring <= 5; ++ring) {
            int best = -1;
            float nearest = Infinity;
            for (int y = middleY - ring; y <= middleY + ring; ++y) {
                for (int x = middleX - ring; x <= middleX + ring; ++x) {
                    if (std::max(std::abs(x - middleX), std::abs(y - middleY)) != ring || !Free(x, y)) continue;
                    const int node = y * width + x;
                    const float away = (Place(node) - point).LengthSquared();
                    if (away >= nearest || !LineClear(rooms, point, Place(node), clearance, 0.45f)) continue;
                    nearest = away;
                    best = node;
                }
            }
            if (best >= 0) return best;
        }
        return -1;
    }

    // From each anchor, looks from the goal backwards for the furthest point in view and goes on
    // from there: if point 0 sees 3 but nothing later, 1 and 2 fall away.
    bool Smooth(const std::vector<Vector2>& points, std::vector<Vector2>& route) const {
        const float step = 0.4f * cell;
        for (size_t anchor = 0; anchor + 1 < points.size();) {
            size_t next = points.size() - 1;
            while (next > anchor + 1 && !LineClear(rooms, points[anchor], points[next], clearance, step)) --next;
            // The loop above stops at the direct neighbour without testing it, so that is done
            // here.
            if (next == anchor + 1 && !LineClear(rooms, points[anchor], points[next], clearance, step)) {
                route.clear();
                return false;
            }
            route.push_back(points[next]);
            anchor = next;
        }
        return true;
    }

    const Footprints& rooms;
    const Vector2 start, goal;
    const float clearance;
    Vector2 low;
    float cell = 1;
    int width = 0, height = 0;
    std::vector<Node> nodes;
    std::vector<std::pair<float, int>> open;
};

}

// The route is emptied first and stays empty on failure. With no rooms the answer is false, not a
// straight line.
bool TryPlan(const Footprints& rooms, Vector2 start, Vector2 goal, float clearance, std::vector<Vector2>& route, float cellSize) {
    route.clear();
    if (rooms.empty() || IsBlocked(rooms, start, clearance) || IsBlocked(rooms, goal, clearance)) return false;
    if (LineClear(rooms, start, goal, clearance, 0.45f)) {
        route.push_back(goal);
        return true;
    }
    return Search(rooms, start, goal, clearance, cellSize).Run(route);
}

}
