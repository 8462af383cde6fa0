#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/physics/Layers.h"

// A grid of nodes over the open space of a place. A node can be walked on when no solid collider of the obstacle layers
// comes near its middle. Neighbours are all eight around it, but no way cuts the corner of an obstacle.
class GridGraph {
public:
    Vector2 center;
    int width = 50, depth = 50;          // nodes
    float nodeSize = 1;
    LayerMask obstacles = LayerMask::All();
    float clearance = 0.4f;              // how near an obstacle may come, in node sizes
    int airCost = 1;                     // of a step without ground below: above 1, ways keep to the ground as long as they can
    int weightless = -1;                 // tag of the nodes where nothing is ground
    static constexpr int Shut = 31;      // tag of the nodes that nobody may enter just now: ways lead round them, or through them if
                                         // that is much shorter; then agents wait before them

    // Takes whole nodes: 41.4 gives 41. A scan must follow.
    void SetDimensions(float newWidth, float newDepth, float newNodeSize);

    bool Ready() const { return scanned; }
    int Count() const { return static_cast<int>(nodes.size()); }
    Vector2 PositionOf(int node) const;
    Rect Area() const;
    int NodeAt(Vector2 point) const;     // the nearest one, on the rim for a point outside
    bool Walkable(int node) const { return nodes[static_cast<size_t>(node)].walkable; }
    int Tag(int node) const { return nodes[static_cast<size_t>(node)].tag; }
    bool IsShut(Vector2 point) const { return scanned && Tag(NodeAt(point)) == Shut; }
    bool InAir(int node) const { return Tag(node) == weightless || (node >= width && Walkable(node - width)); }
    // Nodes of one region lead to each other.
    int Region(int node) const;
    // The nearest node one can walk on that isn't shut, with one of these tags and, unless it is 0, of this region; -1: none.
    int NearestWalkable(Vector2 point, uint32_t tags = ~0u, int region = 0) const;
    bool ClearWay(Vector2 from, Vector2 to, uint32_t tags = ~0u) const;   // straight over walkable nodes alone

    void Scan();
    bool ScanOn(int& row, int most);                     // from this row on, about so many nodes; true at the end
    void Refresh(const Rect& box);                       // tests the colliders in it again
    void SetTag(const Rect& box, int tag);

private:
    friend class PathSearch;
    struct Node {
        bool walkable = false;
        uint8_t tag = 0;
    };
    void Test(int left, int bottom, int right, int top);
    void Flood() const;
    Vector2 Corner() const {
        return center - Vector2(static_cast<float>(width), static_cast<float>(depth)) * (nodeSize / 2);
    }

    std::vector<Node> nodes;
    mutable std::vector<int> regions;    // 0: not walkable
    mutable bool flooded = false;
    bool scanned = false;
    int retagged = 0;                    // times that SetTag was called
};
