/*
 * Turns the solid colliders of a place into a grid of walkable nodes and answers where a point
 * lies on it, which nodes connect and whether a straight way is free. Nodes lie row by row in one
 * array, node = y * width + x, and most of the work is done in node sizes from the corner with the
 * least coordinates. ScanOn and Refresh both let Test write the walkable flags, which also
 * outdates the regions until Region floods them again. A scan wipes the tags, so SetTag must come
 * after it; Refresh keeps them.
 */
#include "engine/ai/GridGraph.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"

DESCRIBE(GridGraph, center, width, depth, nodeSize, obstacles, clearance, airCost, weightless)

void GridGraph::SetDimensions(float newWidth, float newDepth, float newNodeSize) {
    // At least one node each way, since other methods divide by width. The node array keeps its
    // old layout until the next scan, so Refresh does nothing until then.
    width = std::max(static_cast<int>(newWidth), 1);
    depth = std::max(static_cast<int>(newDepth), 1);
    nodeSize = newNodeSize;
    scanned = false;
}

// The half leads to the middle of the node: with center 0, 50 by 50 nodes of size 1, node 51 is x
// 1, y 1 and lies at (-23.5, -23.5).
Vector2 GridGraph::PositionOf(int node) const {
    return Corner() + Vector2(static_cast<float>(node % width) + 0.5f, static_cast<float>(node / width) + 0.5f) * nodeSize;
}

Rect GridGraph::Area() const {
    Vector2 corner = Corner();
    return {corner.x, corner.y, static_cast<float>(width) * nodeSize, static_cast<float>(depth) * nodeSize};
}

int GridGraph::NodeAt(Vector2 point) const {
    Vector2 at = (point - Corner()) / nodeSize;
    // The inner clamp keeps huge or infinite coordinates within what an int can hold; the outer
    // one then takes points outside to the rim.
    int x = Clamp(FloorToInt(Clamp(at.x, -1e6f, 1e6f)), 0, width - 1), y = Clamp(FloorToInt(Clamp(at.y, -1e6f, 1e6f)), 0, depth - 1);
    return y * width + x;
}

void GridGraph::Scan() {
    int row = 0;
    ScanOn(row, width * depth);
}

// Works in whole rows and does at least one: width 50 and most 120 give two rows a call. The
// caller starts with row 0 and hands the same variable back until the result is true.
bool GridGraph::ScanOn(int& row, int most) {
    size_t count = static_cast<size_t>(width) * static_cast<size_t>(depth);
    // After a change of size, rows done earlier mean nothing, so the scan starts over.
    if (nodes.size() != count) {
        nodes.assign(count, {});
        row = 0;
    }
    int end = std::min(row + std::max(most / std::max(width, 1), 1), depth);
    std::fill(nodes.begin() + row * width, nodes.begin() + end * width, Node());
    Test(0, row, width - 1, end - 1);
    row = end;
    if (row < depth) return false;
    return scanned = true;
}

void GridGraph::Refresh(const Rect& box) {
    if (!scanned) return;
    Vector2 corner = Corner(), low = (box.Min() - corner) / nodeSize, high = (box.Max() - corner) / nodeSize;
    if (high.x < -1 || high.y < -1 || low.x > static_cast<float>(width + 1) || low.y > static_cast<float>(depth + 1)) return;
    // Nodes beside the box may have been near to what changed in it.
    Test(std::max(FloorToInt(low.x - clearance), 0), std::max(FloorToInt(low.y - clearance), 0),
         std::min(FloorToInt(high.x + clearance), width - 1), std::min(FloorToInt(high.y + clearance), depth - 1));
}

void GridGraph::SetTag(const Rect& box, int tag) {
    if (nodes.empty()) return;
    ++retagged;
    // NodeAt moves corners outside the grid to its rim, so the test of each middle below is what
    // keeps rim nodes out of a box that doesn't reach them.
    int first = NodeAt(box.Min()), last = NodeAt(box.Max());
    for (int y = first / width; y <= last / width; ++y) {
        for (int node = y * width + first % width; node <= y * width + last % width; ++node) {
            // Tags serve as bit numbers in a 32-bit mask, hence 0 to 31; 33 would become 1.
            if (box.Contains(PositionOf(node))) nodes[static_cast<size_t>(node)].tag = static_cast<uint8_t>(tag & 31);
        }
    }
}

// Every obstacle marks the nodes it is too near to: far less work than asking for each node.
void GridGraph::Test(int left, int bottom, int right, int top) {
    flooded = false;
    for (int y = bottom; y <= top; ++y) {
        for (int x = left; x <= right; ++x) nodes[static_cast<size_t>(y * width + x)].walkable = true;
    }
    float reach = clearance * nodeSize;
    Vector2 corner = Corner();
    auto at = [&](int x, int y) { return corner + Vector2(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) * nodeSize; };
    std::vector<Convex> shapes;
    Vector2 margin(reach, reach);
    // The margin brings in obstacles outside these nodes that are still near enough to block them.
    Physics::SolidShapes(at(left, bottom) - margin, at(right, top) + margin, obstacles, shapes);
    for (const Convex& shape : shapes) {
        Vector2 low, high;
        shape.Reach(low, high);
        low = (low - margin - corner) / nodeSize;
        high = (high + margin - corner) / nodeSize;
        // Only nodes whose middle lies within the bounds count: from 2.7 to 5.4 these are 3 and 4,
        // with middles at 3.5 and 4.5.
        int fromX = std::max(CeilToInt(low.x - 0.5f), left), toX = std::min(FloorToInt(high.x - 0.5f), right);
        int fromY = std::max(CeilToInt(low.y - 0.5f), bottom), toY = std::min(FloorToInt(high.y - 0.5f), top);
        for (int y = fromY; y <= toY; ++y) {
            for (int x = fromX; x <= toX; ++x) {
                Node& node = nodes[static_cast<size_t>(y * width + x)];
                // The bounds are only a box around the shape, so the real distance decides, above
                // all at corners.
                if (node.walkable && DistanceFrom(shape, at(x, y)) < reach) node.walkable = false;
            }
        }
    }
}

// Numbers the connected areas from 1. Tags play no part, so shut nodes don't split a region and
// SetTag needn't outdate it.
void GridGraph::Flood() const {
    flooded = true;
    regions.assign(nodes.size(), 0);
    std::vector<int> open;
    int region = 0;
    for (int start = 0; start < Count(); ++start) {
        if (regions[static_cast<size_t>(start)] || !Walkable(start)) continue;
        regions[static_cast<size_t>(start)] = ++region;
        open.push_back(start);
        while (!open.empty()) {
            int node = open.back(), x = node % width;
            open.pop_back();
            // Diagonal steps need both neighbours beside them, so straight ones tell all.
            auto visit = [&](int other) {
                if (regions[static_cast<size_t>(other)] || !Walkable(other)) return;
                // Marked when pushed, not when popped, so no node gets on the stack twice.
                regions[static_cast<size_t>(other)] = region;
                open.push_back(other);
            };
            // Without the checks of x, a step sideways would wrap into the next row: at width 50,
            // from node 49 to 50.
            if (x > 0) visit(node - 1);
            if (x < width - 1) visit(node + 1);
            if (node >= width) visit(node - width);
            if (node + width < Count()) visit(node + width);
        }
    }
}

int GridGraph::Region(int node) const {
    if (!flooded) Flood();
    return regions[static_cast<size_t>(node)];
}

int GridGraph::NearestWalkable(Vector2 point, uint32_t tags, int region) const {
    if (nodes.empty()) return -1;
    int start = NodeAt(point), startX = start % width, startY = start / width, best = -1;
    float least = Infinity;
    // Rings around the point's own node, until none can be nearer.
    for (int ring = 0; ring <= std::max(width, depth); ++ring) {
        // A ring's middles are at least ring - 0.5 node sizes away, so this stops late rather than
        // early. At size 1 and a best of 1.4, ring 2 is still searched and ring 3 is not.
        if (best >= 0 && static_cast<float>(ring - 1) * nodeSize > least) break;
        for (int y = std::max(startY - ring, 0); y <= std::min(startY + ring, depth - 1); ++y) {
            bool wholeRow = y == startY - ring || y == startY + ring;
            // Between its top and bottom rows a ring has just two nodes a row, so x jumps from one
            // side to the other.
            for (int x = startX - ring; x <= startX + ring; x += wholeRow || ring == 0 ? 1 : ring * 2) {
                if (x < 0 || x >= width) continue;
                int node = y * width + x;
                if (!Walkable(node) || !(tags >> Tag(node) & 1) || Tag(node) == Shut || (region && Region(node) != region)) continue;
                float distance = Distance(PositionOf(node), point);
                if (distance >= least) continue;
                least = distance;
                best = node;
            }
        }
    }
    return best;
}

bool GridGraph::ClearWay(Vector2 from, Vector2 to, uint32_t tags) const {
    Vector2 a = (from - Corner()) / nodeSize, b = (to - Corner()) / nodeSize;
    // Two lines side by side keep the way clear of corners.
    Vector2 way = b - a, side = way.Normalized().Perpendicular() * 0.3f;
    bool flies = InAir(NodeAt(from));   // or walks: where that counts, the way stays one or the other
    for (float sign : {-1.0f, 1.0f}) {
        Vector2 start = a + side * sign;
        int x = FloorToInt(start.x), y = FloorToInt(start.y);
        int endX = FloorToInt(start.x + way.x), endY = FloorToInt(start.y + way.y);
        int stepX = way.x > 0 ? 1 : -1, stepY = way.y > 0 ? 1 : -1;
        // All four are fractions of the way: from x 2.25 with way.x 4, the first column border
        // comes at 0.1875 and the others 0.25 apart. Infinity keeps an axis without movement from
        // being chosen.
        float perX = way.x != 0 ? std::fabs(1 / way.x) : Infinity, perY = way.y != 0 ? std::fabs(1 / way.y) : Infinity;
        float nextX = way.x != 0 ? (static_cast<float>(x + (stepX > 0)) - start.x) / way.x : Infinity;
        float nextY = way.y != 0 ? (static_cast<float>(y + (stepY > 0)) - start.y) / way.y : Infinity;
        // One step for each border crossed, plus the first node: from (2, 1) to (5, 3) that is six
        // nodes. Counting whole steps ends the loop whatever the rounding.
        for (int left = std::abs(endX - x) + std::abs(endY - y); left >= 0; --left) {
            if (x < 0 || y < 0 || x >= width || y >= depth) return false;
            int node = y * width + x;
            if (!Walkable(node) || !(tags >> Tag(node) & 1) || Tag(node) == Shut || (airCost > 1 && InAir(node) != flies)) return false;
            if (nextX < nextY) {
                x += stepX;
                nextX += perX;
            } else {
                y += stepY;
                nextY += perY;
            }
        }
    }
    return true;
}
