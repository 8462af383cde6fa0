#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/ai/GridGraph.h"
#include "engine/object/Component.h"

// A way from one place to another, found some frames after it was asked for.
class Path {
public:
    Vector2 from, to;
    static constexpr size_t MostPoints = 64;
    std::vector<Vector2> points;         // the middle of every node on the way; ends as near to `to` as one can get.
                                         // Long ways have the bends alone at their far end
    bool error = false;                  // no way; then there are no points
    int graph = 0;                       // the one it leads over

    bool Done() const { return done; }
    float Length() const;

private:
    friend class Paths;
    friend class PathSearch;
    using Answer = std::function<void(const std::shared_ptr<Path>&)>;
    uint32_t graphs = ~0u, tags = ~0u;
    Answer answer;
    bool done = false;
};

// A node of a graph.
struct PathNode {
    int graph = -1, node = -1;
    Vector2 position;

    explicit operator bool() const { return node >= 0; }
};

// The graphs of the place and the searches on them. One at a time is active: the one enabled last.
class Paths : public Component {
public:
    std::vector<GridGraph> graphs;

    static Ref<Paths> Active();

    // Answers later, always, on the main thread; with an error too. Masks: a bit for each graph, a bit for each tag of
    // nodes. The first allowed graph on which both ends can be reached counts.
    static std::shared_ptr<Path> Find(Vector2 from, Vector2 to, std::function<void(const std::shared_ptr<Path>&)> answer,
                                      uint32_t graphMask = ~0u, uint32_t tags = ~0u);

    void Scan();                         // all graphs anew, within the next frames
    void ScanNow();
    bool Scanning() const { return toScan >= 0; }
    static void Refresh(const Rect& box);   // once a frame all boxes together; waits while nothing is active

    PathNode Nearest(Vector2 point, uint32_t graphMask = ~0u, uint32_t tags = ~0u) const;   // walkable
    bool Connected(const PathNode& a, const PathNode& b) const;

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void OnDestroy();

    static void Work();                  // a frame's share of scans, refreshes and searches

private:
    int toScan = -1, scannedRows = 0;
};

// Asks for paths in the name of an object: one at a time, a new one takes the place of the last.
class PathSeeker : public Component {
public:
    uint32_t graphMask = ~0u;            // a bit for each graph it may use
    uint32_t tags = ~0u;                 // a bit for each tag it may walk on

    std::shared_ptr<Path> StartPath(Vector2 from, Vector2 to, std::function<void(const std::shared_ptr<Path>&)> answer = {});
    bool Idle() const { return !current || current->Done(); }
    const std::shared_ptr<Path>& Current() const { return current; }
    void Cancel() { current = nullptr; }

private:
    std::shared_ptr<Path> current;
};
