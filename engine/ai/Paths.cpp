#include "engine/ai/Paths.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(Paths, graphs, Scan, ScanNow)
DESCRIBE(PathSeeker, graphMask, tags)

// A search that can rest between frames. Costs are whole numbers, so that ways are the same on every device.
// It looks from the goal towards whoever asks and keeps what it found: the next one with the same goal goes on from there,
// so a crowd that hunts one captain costs little more than a single hunter.
class PathSearch {
public:
    // False when there is no way at all; then it is over.
    bool Begin(Paths& paths, Path& wanted, int& budget) {
        path = &wanted;
        for (size_t i = 0; i < paths.graphs.size() && i < 32; ++i) {
            if (!(wanted.graphs >> i & 1) || !paths.graphs[i].Ready()) continue;
            const GridGraph* before = graph;
            const int goalBefore = goal;
            graph = &paths.graphs[i];
            start = graph->NearestWalkable(wanted.from, wanted.tags);
            // As near to the goal as one can get from here.
            goal = start < 0 ? -1 : graph->NearestWalkable(wanted.to, wanted.tags, graph->Region(start));
            if (goal < 0) {
                Forget();
                continue;
            }
            wanted.graph = static_cast<int>(i);
            if (fromGoal && before == graph && goalBefore == goal && tags == wanted.tags && retagged == graph->retagged) {
                // The nodes on the rim are now sorted by how near they are to another one.
                budget -= static_cast<int>(open.size()) / 4;
                for (Entry& entry : open) {
                    entry.toGo = Rest(entry.node);
                    entry.estimate = costs[static_cast<size_t>(entry.node)] + entry.toGo;
                }
                std::make_heap(open.begin(), open.end(), std::greater<>());
            } else {
                tags = wanted.tags;
                retagged = graph->retagged;
                Start(true);
            }
            return true;
        }
        return false;
    }

    // Looks at up to `budget` nodes and takes them off it. True when it is over.
    bool Go(int& budget) {
        if (fromGoal) {
            if (!Reached(start) && !Spread(start, budget)) return false;
            if (Reached(start)) {
                Follow(start);
                std::reverse(path->points.begin(), path->points.end());
                Finish();
                return true;
            }
            Start(false);   // the goal lies behind what may not be walked on: as near to it as one gets
        }
        if (!Spread(goal, budget)) return false;
        Follow(nearest);
        Finish();
        Forget();
        return true;
    }

    void Forget() {
        fromGoal = false;
        goal = -1;
    }

    // Nodes in this box have changed. False: the search never came near them.
    bool Touches(const Rect& box) const {
        if (!graph || goal < 0) return false;
        const int first = graph->NodeAt(box.Min() - Vector2(graph->nodeSize, graph->nodeSize));
        const int last = graph->NodeAt(box.Max() + Vector2(graph->nodeSize, graph->nodeSize));
        for (int y = first / graph->width; y <= last / graph->width; ++y) {
            for (int x = first % graph->width; x <= last % graph->width; ++x) {
                if (seen[static_cast<size_t>(y * graph->width + x)] == round) return true;
            }
        }
        return false;
    }

private:
    static constexpr int Straight = 1000, Diagonal = 1414;
    struct Entry {
        int estimate, toGo, node;
        bool operator>(const Entry& other) const {
            return estimate != other.estimate ? estimate > other.estimate : toGo > other.toGo;
        }
    };

    void Start(bool backwards) {
        fromGoal = backwards;
        const size_t count = static_cast<size_t>(graph->Count());
        if (seen.size() < count) {
            seen.resize(count);
            settled.resize(count);
            costs.resize(count);
            cameFrom.resize(count);
        }
        ++round;
        open.clear();
        const int first = fromGoal ? goal : start;
        nearest = first;
        nearestRest = Rest(first);
        Reach(first, -1, 0);
    }

    // Until `end` is reached or nothing is left: true.
    bool Spread(int end, int& budget) {
        const int width = graph->width, depth = graph->depth;
        while (!open.empty()) {
            if (--budget < 0) return false;
            std::pop_heap(open.begin(), open.end(), std::greater<>());
            const int node = open.back().node, toGo = open.back().toGo, estimate = open.back().estimate;
            open.pop_back();
            const size_t index = static_cast<size_t>(node);
            const int cost = costs[index];
            if (settled[index] == round || estimate != cost + toGo) continue;   // reached on a shorter way since
            settled[index] = round;
            if (toGo < nearestRest) {
                nearestRest = toGo;
                nearest = node;
            }
            const int x = node % width, y = node / width;
            bool free[4];   // right, up, left, down
            constexpr int StepX[4] = {1, 0, -1, 0}, StepY[4] = {0, 1, 0, -1};
            for (int i = 0; i < 4; ++i) {
                const int toX = x + StepX[i], toY = y + StepY[i];
                free[i] = toX >= 0 && toY >= 0 && toX < width && toY < depth && Allowed(toY * width + toX);
                if (free[i]) Reach(toY * width + toX, node, cost + Straight * Effort(node, toY * width + toX));
            }
            for (int i = 0; i < 4; ++i) {
                const int other = (i + 1) & 3;
                if (!free[i] || !free[other]) continue;
                const int to = (y + StepY[i] + StepY[other]) * width + x + StepX[i] + StepX[other];
                if (Allowed(to)) Reach(to, node, cost + Diagonal * Effort(node, to));
            }
            if (node == end) break;   // with its neighbours known, so that the next one can go on from here
        }
        return true;
    }

    bool Reached(int node) const { return settled[static_cast<size_t>(node)] == round; }
    bool Allowed(int node) const { return graph->Walkable(node) && tags >> graph->Tag(node) & 1; }
    int Effort(int from, int to) const {
        constexpr int Detour = 4;
        if (graph->Tag(to) == GridGraph::Shut) return Detour;
        return graph->airCost > 1 && graph->InAir(fromGoal ? from : to) ? graph->airCost : 1;
    }
    int Rest(int node) const {
        const int end = fromGoal ? start : goal;
        const int x = std::abs(node % graph->width - end % graph->width), y = std::abs(node / graph->width - end / graph->width);
        return Straight * std::max(x, y) + (Diagonal - Straight) * std::min(x, y);
    }
    void Follow(int node) {
        for (; node >= 0; node = cameFrom[static_cast<size_t>(node)]) path->points.push_back(graph->PositionOf(node));
    }
    // The points still lead from the goal. Of a long way, those that a straight line can leave out go, the far ones first.
    void Finish() {
        std::vector<Vector2>& points = path->points;
        size_t left = points.size(), kept = 1;
        for (size_t i = 1; i < points.size(); ++i) {
            bool needless = left > Path::MostPoints && i + 1 < points.size() && graph->ClearWay(points[kept - 1], points[i + 1], path->tags);
            if (needless) --left;
            else points[kept++] = points[i];
        }
        points.resize(std::min(kept, points.size()));
        std::reverse(points.begin(), points.end());
    }
    void Reach(int node, int from, int cost) {
        const size_t index = static_cast<size_t>(node);
        if (seen[index] == round && costs[index] <= cost) return;
        seen[index] = round;
        costs[index] = cost;
        cameFrom[index] = from;
        const int rest = Rest(node);
        open.push_back({cost + rest, rest, node});
        std::push_heap(open.begin(), open.end(), std::greater<>());
    }

    GridGraph* graph = nullptr;
    Path* path = nullptr;
    int start = 0, goal = -1, nearest = 0, nearestRest = 0;
    bool fromGoal = false;        // else from the start
    uint32_t tags = 0;
    int retagged = 0;             // the graph's, when it began
    uint32_t round = 0;
    std::vector<uint32_t> seen, settled;   // round in which the node was reached, and in which its way was the shortest
    std::vector<int> costs, cameFrom;
    std::vector<Entry> open;
};

namespace {

// What a frame may spend: about half a millisecond of a desktop core.
constexpr int NodesAFrame = 8000, NodesScannedAFrame = 30000;

std::vector<Ref<Paths>> services;      // enabled ones, the last one is active
int existing = 0;                      // disabled ones too
std::deque<std::shared_ptr<Path>> requests;
std::vector<Rect> boxes;
PathSearch search;
std::shared_ptr<Path> searching;       // the first request, when its search is under way

void StopSearching() {
    searching = nullptr;
    search.Forget();
}

const EngineHook clear(Engine::Moment::ClearState, [] {
    services.clear();
    existing = 0;
    requests.clear();
    boxes.clear();
    StopSearching();
});

}

float Path::Length() const {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

Ref<Paths> Paths::Active() { return services.empty() ? nullptr : services.back(); }

void Paths::OnCreate() { ++existing; }
void Paths::OnDestroy() { --existing; }

void Paths::OnEnable() {
    services.emplace_back(this);
    for (const GridGraph& graph : graphs) {
        if (!graph.Ready()) Scan();
    }
}

void Paths::OnDisable() {
    std::erase_if(services, [this](const Ref<Paths>& service) { return service == this; });
    StopSearching();   // starts over on what is active then
}

std::shared_ptr<Path> Paths::Find(Vector2 from, Vector2 to, std::function<void(const std::shared_ptr<Path>&)> answer, uint32_t graphMask,
                                  uint32_t tags) {
    auto path = std::make_shared<Path>();
    path->from = from;
    path->to = to;
    path->answer = std::move(answer);
    path->graphs = graphMask;
    path->tags = tags;
    requests.push_back(path);
    return path;
}

void Paths::Scan() { toScan = scannedRows = 0; }

void Paths::ScanNow() {
    for (GridGraph& graph : graphs) graph.Scan();
    toScan = -1;
    StopSearching();
}

void Paths::Refresh(const Rect& box) {
    for (const Rect& known : boxes) {
        if (known == box) return;
    }
    boxes.push_back(box);
}

PathNode Paths::Nearest(Vector2 point, uint32_t graphMask, uint32_t tags) const {
    PathNode best;
    float least = Infinity;
    for (size_t i = 0; i < graphs.size() && i < 32; ++i) {
        if (!(graphMask >> i & 1) || !graphs[i].Ready()) continue;
        int node = graphs[i].NearestWalkable(point, tags);
        if (node < 0) continue;
        Vector2 position = graphs[i].PositionOf(node);
        if (Distance(position, point) >= least) continue;
        least = Distance(position, point);
        best = {static_cast<int>(i), node, position};
    }
    return best;
}

bool Paths::Connected(const PathNode& a, const PathNode& b) const {
    if (!a || !b || a.graph != b.graph) return false;
    const GridGraph& graph = graphs[static_cast<size_t>(a.graph)];
    return graph.Region(a.node) != 0 && graph.Region(a.node) == graph.Region(b.node);
}

void Paths::Work() {
    Ref<Paths> service = Active();
    if (!service && existing > 0) return;   // it comes back
    if (service && service->Scanning()) {
        // A part each frame; what waits goes on after the last one.
        StopSearching();
        size_t next = static_cast<size_t>(service->toScan);
        if (next < service->graphs.size() && !service->graphs[next].ScanOn(service->scannedRows, NodesScannedAFrame)) return;
        service->scannedRows = 0;
        if (++service->toScan >= static_cast<int>(service->graphs.size())) service->toScan = -1;
        if (service->Scanning()) return;
    }
    if (!boxes.empty() && service) {
        if (std::ranges::any_of(boxes, [](const Rect& box) { return search.Touches(box); })) StopSearching();
        for (GridGraph& graph : service->graphs) {
            for (const Rect& box : boxes) graph.Refresh(box);
        }
        boxes.clear();
    }

    int budget = NodesAFrame;
    std::vector<std::shared_ptr<Path>> answered;
    while (!requests.empty() && budget > 0) {
        std::shared_ptr<Path> path = requests.front();
        if (path != searching) {
            path->points.clear();
            path->error = !service || !search.Begin(*service, *path, budget);
            searching = path->error ? nullptr : path;
            budget -= 20;
        }
        if (!path->error && !search.Go(budget)) break;
        searching = nullptr;
        requests.pop_front();
        answered.push_back(std::move(path));
    }
    for (const std::shared_ptr<Path>& path : answered) {
        path->done = true;
        Path::Answer answer = std::exchange(path->answer, {});
        if (!answer) continue;
        try {
            answer(path);
        } catch (const std::exception& error) {
            Log::Exception(error);
        }
    }
}

std::shared_ptr<Path> PathSeeker::StartPath(Vector2 from, Vector2 to, std::function<void(const std::shared_ptr<Path>&)> answer) {
    current = Paths::Find(from, to, std::move(answer), graphMask, tags);
    return current;
}
