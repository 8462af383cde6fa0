/*
 * Turns a goal into a short stack of stops for the feet and moves the body along them in straight
 * lines. GoTo searches the rooms and fills the stack with the goal at the bottom; PhysicsStep
 * heads for the stop on top and takes it off once reached. The queries read the same stack, and an
 * empty one means that he stands. OnEnable has to come first, as it fetches the body.
 */
#include "game/crew/tasks/CrewWalk.h"

#include <algorithm>
#include <unordered_map>

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(CrewWalk, speed, ease)

void CrewWalk::OnEnable() { body = object->Get<Body>(); }

// The stops on the way through the ship, the last one first: where it changes decks, and the goal.
static std::vector<Vector2> WayAboard(Vector2 from, Vector2 to) {
    std::vector<Vector2> way{to};
    Ref<ZalogaManager> crew = ZalogaManager::instance;
    Ref<ShipRooms> ship = crew ? crew->SO_ShipRooms : nullptr;
    Ref<Room> start = ship ? ship->RoomAt(from) : nullptr, end = ship ? ship->RoomAt(to) : nullptr;
    if (!start || !end) return way;

    // Searched from the goal outwards, so that each room keeps its own door towards the goal and
    // the way can be read forwards from the start. The goal's room has none, which ends that
    // reading.
    std::unordered_map<Ref<Room>, Ref<ConnectionPoint>> cameBy{{end, nullptr}};   // from there back to the start: the door to take
    std::vector<Ref<Room>> queue{end};
    for (size_t next = 0; next < queue.size() && !cameBy.contains(start); ++next) {
        Ref<Room> room = queue[next];
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            Ref<ConnectionPoint> beyond = point ? point->ConnectedConnectionPoint : nullptr;
            if (beyond && beyond->RoomSkr && cameBy.try_emplace(beyond->RoomSkr, beyond).second) queue.push_back(beyond->RoomSkr);
        }
    }
    std::vector<Vector2> stops;
    for (Ref<Room> room = start; cameBy.contains(room) && cameBy[room]; room = cameBy[room]->ConnectedConnectionPoint->RoomSkr) {
        Ref<ConnectionPoint> door = cameBy[room];
        // A door in a wall needs no stop. A hatch needs two at the same x, one on each deck, so
        // that he climbs straight up or down.
        if (!door->Vertical()) continue;
        float x = room->Podloga->CellCenter(room->PobierzSrodekPoziomejSciany(door)).x;
        stops.push_back({x, room->object->Position().y});
        stops.push_back({x, door->ConnectedConnectionPoint->RoomSkr->object->Position().y});
    }
    way.insert(way.end(), stops.rbegin(), stops.rend());
    return way;
}

void CrewWalk::GoTo(Vector2 ground) {
    Vector2 feet = body->Position() - Vector2(0, FeetBelow);
    way = WayAboard(feet, ground);
    // Who picked a fruit under the ceiling comes down first: doors are low.
    Ref<ZalogaManager> crew = ZalogaManager::instance;
    Ref<Room> room = crew && crew->SO_ShipRooms ? crew->SO_ShipRooms->RoomAt(body->Position()) : nullptr;
    constexpr float Step = 0.3f;
    if (room && feet.y > room->GetBounds().Min().y + Step) way.push_back({feet.x, room->GetBounds().Min().y});
}

Vector2 CrewWalk::Goal() const { return way.empty() ? body->Position() - Vector2(0, FeetBelow) : way.front(); }

Vector2 CrewWalk::Ahead(float distance) const {
    Vector2 at = body->Position() - Vector2(0, FeetBelow);
    // With legs of 2 and 5 and a distance of 3 he gets to the first stop and 1 unit beyond it.
    for (size_t stop = way.size(); stop-- > 0 && distance > 0;) {
        const float leg = Distance(at, way[stop]);
        at = MoveTowards(at, way[stop], distance);
        distance -= leg;
    }
    return at;
}

bool CrewWalk::Climbing() const {
    constexpr float Step = 0.5f;
    return !way.empty() && std::fabs(way.back().y + FeetBelow - body->Position().y) > Step;
}

void CrewWalk::PhysicsStep() {
    if (way.empty()) return;
    Vector2 at = body->Position(), next = way.back() + Vector2(0, FeetBelow);
    body->MoveTo(MoveTowards(at, next, speed * Time::Delta()));
    // Measured from where he stood before this move, so a stop goes only on a later step than the
    // one that reaches it, and Arrived turns true only then.
    if (Distance(at, next) <= 0.02f) way.pop_back();
}
