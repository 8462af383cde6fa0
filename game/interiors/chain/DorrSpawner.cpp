/*
 * Chooses the connection point through which an interior is entered, once the chain stands.
 * OnDungeonCreated tries the last room's exit, then that room's other points, then those of the
 * rooms after the start room, and takes only a point that SprCzyJestScianaWDorr finds open. Open
 * first tries to join the extra room, then switches on the door; ZespExtraRoom tells the second
 * step whether the first worked, so that one of the two moves the marker and raises
 * DorrSpawnerEvent. InsideDorrWlaczanie works apart from this and draws inner doors.
 */
#include "game/interiors/chain/DorrSpawner.h"

#include <algorithm>
#include <iterator>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/OnLayer.h"
#include "game/interiors/doors/BigDorrs.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/dressing/WlaczanieOzdobek.h"
#include "game/places/SpamPlayerPoz.h"

DESCRIBE(DorrSpawner, enableFeature, MaskiPlatform, DorrSpawnerEvent, ExtraRoom, RodzajExtraRoom, OnDungeonCreated, WlaczOzdobyNaGarazu)
DESCRIBE(InsideDorrWlaczanie, EnableInsideDorr, DungeonCratorSkr, OnDungeonCreated)

using Points = std::vector<Ref<ConnectionPoint>>;

// --- Is there space before it?

bool DorrSpawner::SeesOpenSpace(const ConnectionPoint& point, LayerMask walls) {
    constexpr float Far = 100;
    // Two parallel rays, one unit to either side of the point and starting half a unit out, must
    // both run 100 units without a hit. For a way of (1, 0) at (0, 0) they start at (0.5, -1) and
    // (0.5, 1).
    const Vector2 way = point.GetDirectionVector().XY(), side(way.y, -way.x), place = point.object->Position().XY();
    const ContactFilter filter(walls, false);
    return !Physics::Ray(place + side + way * 0.5f, way, Far, filter) && !Physics::Ray(place - side + way * 0.5f, way, Far, filter);
}

bool DorrSpawner::SprCzyJestScianaWDorr(const Ref<ConnectionPoint>& point) const {
    if (!SeesOpenSpace(*point, MaskiPlatform)) return true;
    // Even with both rays free, a spot 8 units out must not lie in a room of the chain.
    // WlaczamDrzwi puts the marker at this same distance.
    const Vector2 before = (point->object->Position() + point->GetDirectionVector() * 8).XY();
    return std::ranges::any_of(dungeonCrator->spawnedRooms, [&](const Ref<Room>& room) { return room->Contains(before); });
}

// --- The door

void DorrSpawner::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    // Cleared before enableFeature is checked, so that no door or room of an earlier build stays
    // behind when it is off.
    DrzwiT = nullptr;
    ZespExtraRoom = nullptr;
    DrzwiWejscioweDoGarazu = nullptr;
    if (!enableFeature) return;
    dungeonCrator = object->Get<DungeonCrator>();
    Log::Message("OnDungeonCreated" + std::to_string(rooms.size()), this);

    const Ref<Room> last = rooms.back();
    const Ref<ConnectionPoint> exit = last->ExitConnectionPoints;
    auto open = [this](const Room& room) {
        Points found;
        std::ranges::copy_if(room.ConnectionPoints, std::back_inserter(found), [this](const Ref<ConnectionPoint>& point) {
            return !point->ConnectedRoom && !SprCzyJestScianaWDorr(point);
        });
        return found;
    };
    if (exit && !exit->ConnectedRoom && !SprCzyJestScianaWDorr(exit)) return Open(exit, rooms);
    if (exit && !exit->ConnectedRoom && !exit->NieZamykajBoUzywamTego) exit->NieWybrany();

    // Starts from the seed anew, so the choice of door doesn't hang on how many draws the build
    // took.
    SeededRandom random(dungeonCrator->Seed);
    Points points = open(*last);
    if (points.empty()) {
        // Only when the last room has no open point; counting from 1 leaves the start room out. If
        // this finds none either, DrzwiT stays null.
        for (size_t i = 1; i < rooms.size(); ++i) std::ranges::copy(open(*rooms[i]), std::back_inserter(points));
        Log::Message("ListaDrzwiKtoreSaNaZwanatrz.Count: " + std::to_string(points.size()), this);
    }
    if (!points.empty()) Open(points[static_cast<size_t>(random.Range(0, static_cast<int>(points.size())))], rooms);
}

void DorrSpawner::Open(const Ref<ConnectionPoint>& point, std::vector<Ref<Room>>& rooms) {
    // Goes first because it may replace the point's Door, which WlaczamDrzwi then opens.
    PrubujeZespamowacGaraz(point, rooms);
    WlaczamDrzwi(point);
}

void DorrSpawner::WlaczamDrzwi(const Ref<ConnectionPoint>& point) {
    DrzwiT = point;
    point->Wybrany();
    point->isUsed_ = true;
    point->WejscieDoDungeonu = true;
    if (!ZespExtraRoom && point->TrigWejscieDoDungeonu) point->TrigWejscieDoDungeonu->SetActive(true);
    if (const Ref<Doors>& door = point->Door) {
        door->object->SetActive(true);
        door->SetOpen();
        if (const Ref<Dorr_AutoOpenTriger> zone = door->Opener()) zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::AutoOpen);
    }
    const Vector3 out = point->GetDirectionVector(), place = point->object->Position();
    Kierunek = out.XY();
    if (ZespExtraRoom) return;
    MoveSpawnMarker(point->object, place + out * 8);
    DorrSpawnerEvent.Raise(place + out * 8, Kierunek, this);
}

void DorrSpawner::MoveSpawnMarker(const Ref<Object>& parent, Vector3 place) {
    if (!SpamPlayerPoz::instance) return;
    SpamPlayerPoz::instance->object->SetParent(parent);
    SpamPlayerPoz::instance->object->SetPosition(place);
}

// --- The room before it

// A garage needs a free side for its gate, or it doesn't fit.
bool DorrSpawner::PrubujeZespamowacGaraz(const Ref<ConnectionPoint>& point, std::vector<Ref<Room>>& rooms) {
    if (!ExtraRoom) return false;
    Ref<Object> made = Copy(ExtraRoom, point->object->Position(), {}, dungeonCrator->PivotsBottom.at(0));
    made->name = RodzajExtraRoom == CoBedzieWRoomie::Rodzaj::Teleport ? "Teleport" : "Garaz";
    Ref<Room> room = made->Get<Room>();
    if (Ref<CoBedzieWRoomie> purpose = made->Get<CoBedzieWRoomie>()) {
        purpose->CoWPokoju = RodzajExtraRoom;
        purpose->WybierzCoBedzie();
    }
    for (const Ref<ConnectionPoint>& joined : room->ConnectionPoints) {
        if (!DungeonCrator::AreDirectionsOpposite(joined->connectionDirection, point->connectionDirection)) continue;
        if (dungeonCrator->IsRoomOverlapping(room, point, joined)) {
            Log::Message("IsRoomOverlapping", this);
            continue;
        }
        // Shifts the room by the gap between the two points, from wherever it is now, so a further
        // round works too. With point at x 10, joined at 7 and the room at 10, the room goes to 13
        // and joined lands on 10.
        made->SetPosition(made->Position() + point->object->Position() - joined->object->Position());
        Vector2 direction;
        // Has to follow the move, as it looks for walls around the garage's place.
        if (RodzajExtraRoom == CoBedzieWRoomie::Rodzaj::Garaz && !UstalamZKtorejStronyBedzieWejscieDoGarazu(room, direction)) continue;
        joined->Wybrany();
        joined->isUsed_ = true;
        joined->JakieTyp = ConnectionPoint::Typ::Exit;
        joined->ConnectedRoom = point->RoomSkr;
        joined->ConnectedConnectionPoint = point;
        point->ConnectedRoom = room;
        point->ConnectedConnectionPoint = joined;
        if (joined->Door && point->Door) {   // one door for both
            point->Door->object->SetActive(false);
            point->Door = joined->Door;
        }
        room->ExitConnectionPoints = joined;
        // When called through DungeonWasCreated, this list is the generator's own spawnedRooms, so
        // from here on the room counts for its bounds and goes away with the next build.
        rooms.push_back(room);
        ZespExtraRoom = made;
        const Vector3 middle = room->GetBounds().center;
        MoveSpawnMarker(made, middle);
        DorrSpawnerEvent.Raise(middle, direction, this);
        return true;
    }
    DrzwiWejscioweDoGarazu = nullptr;
    DestroyNow(made);
    return false;
}

bool DorrSpawner::UstalamZKtorejStronyBedzieWejscieDoGarazu(const Ref<Room>& garage, Vector2& direction) {
    Ref<BigDorrs> gates = garage->object->Get<BigDorrs>();
    const Bounds area = garage->GetBounds();
    const Vector3 size = area.Size(), middle = area.center;
    using Side = ConnectionPoint::ConnectionDirection;
    for (Side side : {Side::Right, Side::Left}) {
        // The right side is tried first. For a garage 20 wide the box is centred 30 to the right
        // or 34 to the left of its middle, and 3 above it.
        const float x = side == Side::Right ? 1.5f * size.x : -(1.5f * size.x + 4);
        if (Physics::OverlapBox({middle.x + x, middle.y + 3}, size.XY() * 1.5f, 0, ContactFilter(MaskiPlatform, false))) continue;
        gates->WylaczSciane(side);
        DrzwiWejscioweDoGarazu = (side == Side::Right ? gates->Right : gates->Left)->Door;
        direction = {side == Side::Right ? 1.0f : -1.0f, 0};
        return true;
    }
    return false;
}

void DorrSpawner::WlaczOzdobyNaGarazu() {
    Ref<WlacznikOzdobNaPokoju> things = ZespExtraRoom ? ZespExtraRoom->GetBelow<WlacznikOzdobNaPokoju>(true) : nullptr;
    if (things) things->WlaczOzdoby();
}

// --- Inner doors

void InsideDorrWlaczanie::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    if (!EnableInsideDorr) return;
    WlaczoneInsideDorrsy.clear();
    SeededRandom random(DungeonCratorSkr->Seed);
    // The chain and the additional rooms are drawn from separately, so each list that has such
    // doors ends up with at least one switched on.
    for (const std::vector<Ref<Room>>* list : {&std::as_const(rooms), &std::as_const(DungeonCratorSkr->spawnedDodatkoweRoomy)}) {
        std::vector<Ref<Doors>> doors;
        for (const Ref<Room>& room : *list) {
            for (const Ref<Doors>& door : room->object->GetAllBelow<Doors>()) {
                if (door->object->tag == "DoorInside") doors.push_back(door);
            }
        }
        if (doors.empty()) continue;
        for (const Ref<Doors>& door : doors) door->object->SetActive(false);
        const int most = std::min(static_cast<int>(doors.size()), 4);
        // Range leaves out its upper end, as its use for an index below shows: four or more doors
        // give one to three, two doors give one. A chosen door is erased so that it can't be drawn
        // twice.
        for (int left = most > 1 ? random.Range(1, most) : 1; left > 0; --left) {
            auto one = doors.begin() + random.Range(0, static_cast<int>(doors.size()));
            (*one)->object->SetActive(true);
            WlaczoneInsideDorrsy.push_back(*one);
            doors.erase(one);
        }
    }
}
