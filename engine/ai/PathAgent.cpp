#include "engine/ai/PathAgent.h"

#include <algorithm>

#include "engine/ai/Avoidance.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"

DESCRIBE(PathAgent, canMove, canSearch, rotates, cutsBends, climbs, stopped, maxSpeed, pace, acceleration, turnSpeed, slowdownDistance, endDistance, searchEvery,
         destination, push, Search, Rest, GoOn)
DESCRIBE(DestinationFollower, target)

void PathAgent::OnEnable() {
    body = object->Get<Body>();
    // Many are switched on in one frame; they shall not all search in one frame for ever.
    nextSearch = Time::Now() + searchEvery * static_cast<float>(Id() & 15) / 16;
}

void PathAgent::OnDisable() {
    ++search;
    path = nullptr;
    corners.clear();
    pending = reachedEnd = false;
    velocity = wanted = {};
}

Vector2 PathAgent::Position() const { return body ? body->Position() : object->Position().XY(); }

void PathAgent::Teleport(Vector2 position) {
    if (body) body->SetPosition(position);
    else object->SetPosition({position.x, position.y, object->Position().z});
    ++search;
    path = nullptr;
    corners.clear();
    pending = reachedEnd = false;
    velocity = {};
}

void PathAgent::StayAt(Vector2 position) {
    destination = {Infinity, Infinity, Infinity};
    Teleport(position);
}

void PathAgent::Search() {
    if (!HasDestination()) return;
    pending = true;
    Ask();
}

void PathAgent::Ask() {
    searchedFor = destination;
    nextSearch = Time::Now() + searchEvery;
    Ref<PathAgent> self = this;
    int mine = ++search;
    object->Get<PathSeeker>()->StartPath(Position(), destination, [self, mine](const std::shared_ptr<Path>& found) {
        if (self && self->search == mine) self->TakePath(found);
    });
}

void PathAgent::TakePath(const std::shared_ptr<Path>& found) {
    pending = reachedEnd = steppedAside = false;
    path = nullptr;
    corners.clear();
    next = 0;
    if (found->error || found->points.empty()) return;
    path = found;
    Ref<Paths> paths = Paths::Active();
    if (!paths || static_cast<size_t>(found->graph) >= paths->graphs.size()) return;
    const GridGraph& graph = paths->graphs[static_cast<size_t>(found->graph)];
    uint32_t tags = object->Get<PathSeeker>()->tags;
    // It ends at the destination itself when that lies in the last node.
    std::vector<Vector2> points = found->points;
    float half = graph.nodeSize / 2;
    Vector2 off = found->to - points.back();
    if (std::fabs(off.x) <= half && std::fabs(off.y) <= half) points.back() = found->to;
    for (const Part& part : climbs ? ByLadders(points) : std::vector<Part>{{points, nullptr}}) {
        if (part.by) corners.push_back({part.points.front(), part.by});
        else Pull(part.points, graph, tags);
    }
    // The node where it begins may lie behind whoever has gone on meanwhile.
    const Vector2 at = Position();
    if (corners.size() > 1 && !corners[1].by && Distance(at, corners[0]) < graph.nodeSize && Dot(corners[0] - at, corners[1] - corners[0]) < 0) corners.erase(corners.begin());
    reachedEnd = Distance(at, corners.back()) <= endDistance;
}

// From each corner straight to the farthest point that can be seen.
void PathAgent::Pull(const std::vector<Vector2>& points, const GridGraph& graph, uint32_t tags) {
    Vector2 at = corners.empty() ? Position() : corners.back();
    for (size_t i = 0; i < points.size();) {
        size_t seen = i;
        for (size_t step = 1; seen + step < points.size();) {
            if (graph.ClearWay(at, points[seen + step], tags)) {
                seen += step;
                step *= 2;
            } else if (step == 1) {
                break;
            } else {
                step = 1;
            }
        }
        corners.push_back({at = points[seen], nullptr});
        i = seen + 1;
    }
}

// The way in parts: up to a ladder, along it, and on.
std::vector<PathAgent::Part> PathAgent::ByLadders(const std::vector<Vector2>& points) const {
    std::vector<Part> parts(1);
    Vector2 before = Position();
    Ref<Ladder> left = Ladder::At(before);   // the last one; what lies beside it in the air is no part of the way
    const auto stepOff = [&](const Ref<Ladder>& ladder, Vector2 end) {
        left = ladder;
        parts.push_back({{end}, ladder});
        parts.emplace_back();
    };
    const auto climbs = [&](Vector2 a, Vector2 b) { return Ladder::Between(a, b) == left; };
    if (left && std::ranges::adjacent_find(points, climbs) != points.end()) before = points.front();   // on the other side of the floor it would lead him back first
    else if (left && !climbs(before, points.front())) stepOff(left, before.y > left->Through() ? left->Head() : left->Foot());
    for (const Vector2& point : points) {
        if (const Ref<Ladder> ladder = Ladder::Between(before, point)) {
            std::vector<Vector2>& way = parts.back().points;
            while (!way.empty() && ladder->Around(way.back())) way.pop_back();
            const bool up = point.y > before.y;
            const float from = parts.size() == 1 && way.empty() ? Clamp(Position().y, ladder->Foot().y, ladder->Head().y) : up ? ladder->Foot().y : ladder->Head().y;
            way.emplace_back(ladder->Foot().x, from);
            stepOff(ladder, up ? ladder->Head() : ladder->Foot());
        }
        before = point;
        const bool needless = left && parts.back().points.empty() && (&point == &points.back() ? left->Beside(point) : left->Around(point));
        if (!needless) parts.back().points.push_back(point);
    }
    return parts;
}

bool PathAgent::OnLadder() const {
    constexpr float Beside = 0.3f;
    if (!climbs || !canMove) return false;
    const Ref<Ladder> next = Climbs();
    return Ladder::At(Position()) || (next && std::fabs(next->Foot().x - Position().x) < Beside);
}

Ref<Ladder> PathAgent::Climbs(bool* up) const {
    const float near = 2.9f + 1.6f * std::fmod(0.618f * static_cast<float>(Id() & 0xffff), 1.0f);   // world units: who waits stands beside the opening, and not in another one
    if (!canMove || !ActiveAndEnabled() || next >= corners.size()) return nullptr;
    const auto end = std::find_if(corners.begin() + static_cast<std::ptrdiff_t>(next), corners.end(), [](const Corner& one) { return one.by.Alive(); });
    if (end == corners.end() || (end != corners.begin() + static_cast<std::ptrdiff_t>(next) && Distance(Position(), *(end - 1)) > near)) return nullptr;
    if (up) *up = end->y > end->by->Foot().y + end->by->height / 2;
    return end->by;
}

// Until nobody comes towards him on it; for some seconds at most, and not when he runs.
bool PathAgent::WaitsAtLadder(float seconds) {
    const float patience = pace < 1 ? 5.0f : 0.0f;
    bool up = false;
    const Ref<Ladder> ladder = Climbs(&up);
    constexpr float OffIt = 0.3f;
    const bool through = ladder && corners[next].by && Distance(Position(), corners[next]) < OffIt;
    const bool free = !ladder || ladder->Take(this, up) || through;
    waited = free ? 0 : waited + seconds;
    return !free && waited < patience;
}

bool PathAgent::IsShut(Vector2 at) const {
    const Ref<Paths> paths = Paths::Active();
    return paths && path && static_cast<size_t>(path->graph) < paths->graphs.size() && paths->graphs[static_cast<size_t>(path->graph)].IsShut(at);
}

// He waits before it; who is in there already leaves by the shortest way. Nobody presses him in, or holds him there.
bool PathAgent::MindsWhatIsShut(Vector2 at, float rest) {
    constexpr float Ahead = 1.2f;   // world units
    const bool inside = IsShut(at);
    if (push != Vector2() && (inside || IsShut(at + push.Normalized() * Ahead))) push = {};
    if (!IsShut(at + (AimFrom(at) - at).Normalized() * std::min(Ahead, rest))) return false;
    if (!inside) return true;
    const GridGraph& graph = Paths::Active()->graphs[static_cast<size_t>(path->graph)];
    const int open = graph.NearestWalkable(at);
    if (open >= 0) wanted = (graph.PositionOf(open) - at).Normalized() * maxSpeed;
    return true;
}

// Who has come up by one ladder and waits for the next one doesn't stand between them: the velocity that takes him off, onto the floor.
Vector2 PathAgent::StepsAside(Vector2 at) {
    constexpr float Clear = 2.65f;   // world units from the ladder: on solid floor
    const Ref<Ladder> ladder = Climbs();
    const Ref<Paths> paths = Paths::Active();
    if (!ladder || !path || !paths || std::fabs(at.x - ladder->Foot().x) >= Clear) return {};
    constexpr float Stands = 0.4f;   // he may have come up a little too high
    const float foot = ladder->Foot().y - at.y, head = ladder->Head().y - at.y, floor = std::fabs(foot) < std::fabs(head) ? foot : head;
    if (std::fabs(floor) > Stands) return {};
    const GridGraph& graph = paths->graphs[static_cast<size_t>(path->graph)];
    const float first = at.x < ladder->Foot().x ? -1.0f : 1.0f;
    const auto open = [&](float x) { return graph.Walkable(graph.NodeAt({ladder->Foot().x + x, at.y + floor})); };
    for (const float side : {first, -first}) {
        if (!open(side * Clear / 2) || !open(side * Clear)) continue;
        steppedAside = true;
        constexpr float Steps = 0.15f;   // s
        return {side * maxSpeed * pace, floor / Steps};
    }
    return {};
}

void PathAgent::ReturnToLadder(Vector2 at) {
    constexpr float OnIt = 0.2f;
    if (!steppedAside || next == 0 || next >= corners.size() || !corners[next].by) return;
    if (std::fabs(at.x - corners[next].by->Foot().x) < OnIt) steppedAside = false;
    else if (!corners[next - 1].by) --next;
}

void PathAgent::Rest() {
    canMove = false;
    velocity = wanted = {};
}

float PathAgent::RemainingDistance() const {
    if (corners.empty()) return Infinity;
    float rest = 0;
    Vector2 at = Position();
    for (size_t i = next; i < corners.size(); ++i) {
        rest += Distance(at, corners[i]);
        at = corners[i];
    }
    return rest;
}

bool PathAgent::ReachedDestination() const {
    return ReachedEndOfPath() && HasDestination() && Distance(Position(), destination.XY()) <= endDistance + 0.05f;
}

void PathAgent::Update() {
    if (canSearch && !pending && HasDestination() && Time::Now() >= nextSearch) {
        // The same way again, should it have changed, is no news to those who ask whether it has arrived.
        if (!(searchedFor == destination) || !path) Search();
        else if (!ReachedDestination()) Ask();
    }
    if (!body) Advance(Time::Delta());
}

void PathAgent::PhysicsStep() {
    if (body) Advance(Time::Delta());
}

// Who turns slowly would circle round a corner for ever: it is behind him once he has come by.
bool PathAgent::Passes(Vector2 corner, Vector2 at) const {
    constexpr float Farthest = 0.8f;   // world units
    return Distance(at, corner) < std::min(velocity.LengthSquared() / acceleration, Farthest) && Dot(corner - at, velocity) <= 0;
}

void PathAgent::Advance(float seconds) {
    if (!canMove || seconds <= 0) return;
    Vector2 at = Position();
    float rest = RemainingDistance();
    while (next < corners.size()) {
        // Corners are cut a little, the end is not.
        float near = next + 1 < corners.size() ? std::max(velocity.Length() * seconds, 0.1f) : endDistance;
        if (Distance(at, corners[next]) > near && !(next + 1 < corners.size() && Passes(corners[next], at))) break;
        if (next + 1 == corners.size()) {
            reachedEnd = true;
            break;
        }
        ++next;
    }
    ReturnToLadder(at);
    if (reachedEnd && next < corners.size() && Distance(at, corners[next]) > endDistance * 2 + 0.1f) reachedEnd = false;   // pushed away

    wanted = {};
    const bool goes = !stopped && !reachedEnd && next < corners.size();
    if (goes && WaitsAtLadder(seconds)) {
        wanted = StepsAside(at);
    } else if (goes && !MindsWhatIsShut(at, rest)) {
        float speed = maxSpeed * pace * (slowdownDistance > 0 ? std::max(Clamp01(rest / slowdownDistance), 0.15f) : 1);
        wanted = (AimFrom(at) - at).Normalized() * std::min(speed, Distance(corners[next], at) / seconds + speed * 0.5f);
    }
    Vector2 aim = wanted;
    if (Ref<CrowdAvoidance> crowd = object->Get<CrowdAvoidance>(); crowd && crowd->ActiveAndEnabled()) aim = crowd->Avoid(at, wanted, maxSpeed * pace);
    velocity = MoveTowards(velocity, aim + push, acceleration * seconds);
    if (velocity.LengthSquared() > 1e-8f) Move(velocity * seconds);

    if (rotates && velocity.LengthSquared() > 0.01f) {
        float angle = MoveTowardsAngle(body ? body->Angle() : object->Angle(), AngleOf(velocity), turnSpeed * seconds);
        if (body) body->TurnTo(body->Angle() + DeltaAngle(body->Angle(), angle));
        else object->SetAngle(angle);
    }
}

Vector2 PathAgent::AimFrom(Vector2 at) const {
    if (cutsBends || next == 0) return corners[next];
    constexpr float Ahead = 0.4f;   // on the leg that he follows
    const Vector2 from = corners[next - 1], leg = corners[next] - from;
    const float length = leg.Length();
    if (length < Ahead) return corners[next];
    return from + leg / length * Clamp(Dot(at - from, leg) / length + Ahead, 0.0f, length);
}

void PathAgent::Move(Vector2 step) {
    if (body && body->Simulated() && body->Kind() != BodyKind::Static) body->MoveTo(body->Position() + step);
    else object->SetPosition(object->Position() + Vector3(step));
}

void DestinationFollower::Update() {
    if (!target) return;
    if (Ref<PathAgent> agent = object->Get<PathAgent>()) agent->destination = target->Position();
}
