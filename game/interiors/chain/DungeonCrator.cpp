/*
 * Builds a chain of rooms out of templates, repeatably from Seed. CreateDungeon clears the last
 * build, puts down a start room and calls Extend for the further sets; Extend draws templates
 * until TryToJoin fits one at lastConnectionPoint, which then moves on to a free point of the new
 * room. The points carry the bookkeeping: those with isUsed_ aren't offered again, and JakieTyp
 * tells entrance from exit. Then exits are settled, the whole is moved to the generator and
 * listeners are told, in that order, since they work with the finished places.
 */
#include "game/interiors/chain/DungeonCrator.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/RoomListContener.h"

DESCRIBE(RoomList, Rooms, RodzajPokoju)
DESCRIBE(RoomListContener, ZbioryPokoi)
DESCRIBE_ENUM(DungeonCrator::PivotPosition, LeftBottom, CenterBottom, RightBottom)
DESCRIBE(DungeonCrator, UzyjWybranegoPokojuNaStart, rodzajPokojuStartowego, WybranyPokojStartowy, RoomListContener, spawnedDodatkoweRoomy, DungeonWasCreated, Seed,
         TrybMartwegoWraku, GenerujNaStart, DungenIsCreared, CreateDungeon)
DESCRIBE(StartDungeon, DungeonCrator)
DESCRIBE(RoomDungInfo)

using Side = ConnectionPoint::ConnectionDirection;
using Points = std::vector<Ref<ConnectionPoint>>;

// One build: its chance, and the exits that led nowhere.
struct DungeonCrator::Draws {
    SeededRandom random;
    Points givenUp;

    template <class T>
    const T& Any(const std::vector<T>& items) {
        // Needs a list that isn't empty. Each call takes the next number of one sequence, so a
        // draw added, left out or moved changes what later draws give for the same seed.
        return items.at(static_cast<size_t>(random.Range(0, static_cast<int>(items.size()))));
    }
};

static Points Free(const Room& room) {
    Points free;
    std::ranges::copy_if(room.ConnectionPoints, std::back_inserter(free), [](const Ref<ConnectionPoint>& point) { return !point->isUsed_; });
    return free;
}

bool DungeonCrator::AreDirectionsOpposite(Side dir1, Side dir2) { return ConnectionPoint::PobierzPrzeciwnyKierunek(dir1) == dir2; }

void DungeonCrator::Start() {
    if (GenerujNaStart) CreateDungeon();
}

// --- A build

void DungeonCrator::CreateDungeon() {
    ClearDungeon();
    Draws draws{SeededRandom(Seed), {}};
    const std::vector<RoomList>& sets = RoomListContener->ZbioryPokoi;
    const bool chosen = UzyjWybranegoPokojuNaStart;
    // A chosen start room takes no draw and leaves set 0 for the chain: with five sets it makes up
    // to six rooms, otherwise up to five.
    const Ref<Object>& first = chosen ? WybranyPokojStartowy : draws.Any(sets.at(0).Rooms);
    Ref<Room> start = SpawnRoom(first->Get<Room>(), nullptr, nullptr, chosen ? rodzajPokojuStartowego : sets[0].RodzajPokoju);
    lastConnectionPoint = start->ExitConnectionPoints = draws.Any(start->ConnectionPoints);
    lastConnectionPoint->Wybrany();
    lastConnectionPoint->JakieTyp = ConnectionPoint::Typ::Exit;
    lastConnectionPoint->isUsed_ = true;

    for (size_t set = chosen ? 0 : 1; set < sets.size() && Extend(set, draws); ++set) {}
    // Exits given up stay used during the build, so that Free doesn't offer them again. They are
    // released before SettleExits, which could otherwise take one for the real exit.
    for (const Ref<ConnectionPoint>& point : draws.givenUp) {
        point->isUsed_ = false;
        point->JakieTyp = ConnectionPoint::Typ::None;
    }
    SettleExits();
    StandOnTheOrigin();
    for (const Ref<Room>& room : spawnedRooms) room->object->Add<RoomDungInfo>()->DungeonCratorSkr = this;
    // Copied before the event because listeners may add to spawnedRooms, as DorrSpawner does with
    // its extra room.
    spawnedRoomKotytarze = spawnedRooms;
    if (!TrybMartwegoWraku) {
        DungeonWasCreated.Raise(spawnedRooms);
        Actions::CreateLootsInDungeon.Raise(this);
    }
    // Runs for a dead wreck too, and for a room that a listener has just added.
    for (const Ref<Room>& room : spawnedRooms) room->PoWygenerowaniu();
    if (!TrybMartwegoWraku) StartRoutine(PoWygenerowaniu());
}

void DungeonCrator::ClearDungeon() {
    for (auto* rooms : {&spawnedRooms, &spawnedDodatkoweRoomy}) {
        for (const Ref<Room>& room : std::exchange(*rooms, {})) {
            if (room) DestroyNow(room->object);
        }
    }
    for (const Ref<Object>& pivot : std::exchange(PivotsBottom, {})) {
        if (pivot) DestroyNow(pivot);
    }
    spawnedRoomKotytarze.clear();
}

// The next room. False: the chain ends here.
bool DungeonCrator::Extend(size_t set, Draws& draws) {
    constexpr int Tries = 40, LastGoodTry = 30;   // whoever was found later is the last one
    Log::Message("Wybieram pokój z listy: " + std::to_string(set), this);
    const RoomList& list = RoomListContener->ZbioryPokoi[set];
    // Counts failures. A room found at 0 to 30 lets the chain go on; one found at 31 to 39 stays
    // but ends it, and so do 40 failures. With no lastConnectionPoint the rounds only draw, and
    // the chain ends.
    int attempt = 0;
    while (true) {
        potentialRoomT = draws.Any(list.Rooms)->Get<Room>();
        if (lastConnectionPoint && TryToJoin(potentialRoomT, list.RodzajPokoju, draws)) break;
        if (attempt == Tries - 1) break;
        ++attempt;
    }
    if (attempt <= LastGoodTry) return true;
    Log::Error("Nie znaleziono połączenia. Kończę tworzenie lochu. i połączeniem: " + potentialRoomT->object->name, this);
    return false;
}

bool DungeonCrator::TryToJoin(const Ref<Room>& source, CoBedzieWRoomie::Rodzaj kind, Draws& draws) {
    Points candidates;
    std::ranges::copy_if(source->ConnectionPoints, std::back_inserter(candidates), [this](const Ref<ConnectionPoint>& point) {
        return AreDirectionsOpposite(point->connectionDirection, lastConnectionPoint->connectionDirection);
    });
    // No point faces the exit, so the exit is kept and Extend draws another template. Only when
    // points did face it but each one overlapped does TakeAnotherExit change the exit.
    if (candidates.empty()) return false;
    while (!candidates.empty()) {
        Ref<ConnectionPoint> candidate = draws.Any(candidates);
        if (IsRoomOverlapping(source, lastConnectionPoint, candidate)) {
            std::erase(candidates, candidate);
            continue;
        }
        Points free = Free(*SpawnRoom(source, lastConnectionPoint, candidate, kind));
        // SpawnRoom has marked the entrance used, so this can't lead back. The new exit is used,
        // but its type stays None until a room joins it, and SettleExits knows the chain's last
        // exit by that. Without a free point it becomes null, a dead end.
        lastConnectionPoint = free.empty() ? nullptr : draws.Any(free);
        if (lastConnectionPoint) {
            lastConnectionPoint->Wybrany();
            lastConnectionPoint->isUsed_ = true;
        }
        return true;
    }
    TakeAnotherExit(draws);
    return false;
}

void DungeonCrator::TakeAnotherExit(Draws& draws) {
    Log::Message("Nie znaleziono połączenia. Wybieram inne połączenie.   " + spawnedRooms.back()->object->name + "   " + lastConnectionPoint->object->name, this);
    // The present exit counts as used, so this holds others only. With none left it is kept, and
    // Extend goes on trying templates at it.
    Points free = Free(*spawnedRooms.back());
    if (free.empty()) return Log::Message("Wszystkie punkty połączenia w ostatnim pokoju są używane. Kończę tworzenie lochu.", this);
    lastConnectionPoint->NieWybrany();
    draws.givenUp.push_back(lastConnectionPoint);
    lastConnectionPoint = draws.Any(free);
    lastConnectionPoint->Wybrany();
    lastConnectionPoint->isUsed_ = true;
    lastConnectionPoint->JakieTyp = ConnectionPoint::Typ::Exit;
}

Ref<Room> DungeonCrator::SpawnRoom(const Ref<Room>& source, const Ref<ConnectionPoint>& existing, const Ref<ConnectionPoint>& joined, CoBedzieWRoomie::Rodzaj kind) {
    Ref<Object> made = Copy(source->object, Ref<Object>(object));
    made->name = source->object->name + "_" + std::to_string(spawnedRooms.size());
    Ref<Room> room = made->Get<Room>();
    spawnedRooms.push_back(room);
    if (existing && joined) {
        // The point belongs to the template, and its twin in the copy is found by index, so source
        // must own joined and the copy must keep the order of its points.
        auto index = std::ranges::find(source->ConnectionPoints, joined) - source->ConnectionPoints.begin();
        Ref<ConnectionPoint> point = room->ConnectionPoints.at(static_cast<size_t>(index));
        made->SetPosition(made->Position() + existing->object->Position() - point->object->Position());
        point->Wybrany();
        point->isUsed_ = true;
        point->ConnectedRoom = existing->RoomSkr;
        point->ConnectedConnectionPoint = existing;
        point->JakieTyp = ConnectionPoint::Typ::Enter;
        existing->ConnectedRoom = room;
        existing->ConnectedConnectionPoint = point;
        existing->JakieTyp = ConnectionPoint::Typ::Exit;
        room->EnterConnectionPoints = point;
        room->ConnectonDirection = point->connectionDirection;
        // Here the older room's door stays; PrubujeZespamowacGaraz does it the other way round and
        // keeps the new room's.
        if (point->Door && existing->Door) {   // one door for both
            point->Door->object->SetActive(false);
            point->Door = existing->Door;
        }
    }
    if (Ref<CoBedzieWRoomie> purpose = made->Get<CoBedzieWRoomie>()) {
        purpose->CoWPokoju = kind;
        if (TrybMartwegoWraku) purpose->WylaczZawartoscDlaMartwegoWraku();
        else purpose->WybierzCoBedzie();
    }
    return room;
}

bool DungeonCrator::IsRoomOverlapping(const Ref<Room>& potentialRoom, const Ref<ConnectionPoint>& last, const Ref<ConnectionPoint>& joined) const {
    constexpr float Rounding = 0.0005f;   // rooms that touch along an edge don't overlap
    const Bounds wanted = potentialRoom->GetBounds();
    // Only the way from joined to the room's middle matters, so a template works wherever it lies.
    // With last at x 10, joined at -5 and a middle at 0, the room would lie around 15; beside one
    // around 5, both 10 wide, apart and reach are both 10 and nothing overlaps.
    const Vector3 centre = last->object->Position() + wanted.center - joined->object->Position();
    return std::ranges::any_of(spawnedRooms, [&](const Ref<Room>& room) {
        const Bounds taken = room->GetBounds();
        const Vector3 apart = taken.center - centre, reach = taken.extents + wanted.extents;
        return std::fabs(apart.x) < reach.x - Rounding && std::fabs(apart.y) < reach.y - Rounding;
    });
}

// --- Afterwards

void DungeonCrator::SettleExits() {
    using Typ = ConnectionPoint::Typ;
    for (const Ref<ConnectionPoint>& point : spawnedRooms.back()->ConnectionPoints) {   // where the next room would have come
        if (!point->isUsed_ || point->JakieTyp != Typ::None) continue;
        point->JakieTyp = Typ::Exit;
        break;
    }
    for (const Ref<Room>& room : spawnedRooms) SetExitConnectionPoint(*room);
}

void DungeonCrator::SetExitConnectionPoint(Room& room) {
    auto exit = std::ranges::find_if(room.ConnectionPoints, [](const Ref<ConnectionPoint>& point) { return point->isUsed_ && point->JakieTyp == ConnectionPoint::Typ::Exit; });
    // A start room whose first exit was given up gets its real one here; without a match the old
    // value stays.
    if (exit != room.ConnectionPoints.end()) room.ExitConnectionPoints = *exit;
}

void DungeonCrator::CreatePivotBuilding(PivotPosition position) {
    if (spawnedRooms.empty()) return Log::Error("Nie można utworzyć PivotBudynku, ponieważ nie ma jeszcze żadnych pokoi.", this);
    const Bounds all = GetShipBoundaries(0);
    const float x = position == PivotPosition::LeftBottom ? all.Min().x : position == PivotPosition::CenterBottom ? all.center.x : all.Max().x;
    constexpr const char* Names[] = {"LeftBottom", "CenterBottom", "RightBottom"};
    Ref<Object> pivot = Object::Create(std::string("PivotBudynku") + Names[static_cast<int>(position)], Ref<Object>(object));
    pivot->SetPosition({x, all.Min().y, 0});
    PivotsBottom.push_back(pivot);
}

// All of it hangs below the left mark, which moves here.
void DungeonCrator::StandOnTheOrigin() {
    for (PivotPosition position : {PivotPosition::LeftBottom, PivotPosition::CenterBottom, PivotPosition::RightBottom}) CreatePivotBuilding(position);
    for (const Ref<Room>& room : spawnedRooms) room->object->SetParent(PivotsBottom[0]);
    for (size_t i : {1u, 2u}) PivotsBottom[i]->SetParent(PivotsBottom[0]);
    // Rooms and the other marks already hang below this one, so a single move carries them along:
    // a lower left corner at (-12, -4) from the generator comes to (0, 0).
    PivotsBottom[0]->SetLocalPosition({});
}

Bounds DungeonCrator::GetShipBoundaries(float padding) const {
    if (spawnedRooms.empty()) {
        Log::Error("Brak wygenerowanych pokoi. Nie można obliczyć boundaries statku.", this);
        return {};
    }
    // Starts inside out, so the first room sets all four sides. A padding of 2 makes 0 to 10 into
    // -2 to 12.
    Vector3 low(Infinity, Infinity, 0), high(-Infinity, -Infinity, 0);
    for (const Ref<Room>& room : spawnedRooms) {
        const Bounds one = room->GetBounds();
        low = {std::min(low.x, one.Min().x), std::min(low.y, one.Min().y), 0};
        high = {std::max(high.x, one.Max().x), std::max(high.y, one.Max().y), 0};
    }
    return Bounds::FromCorners(low - Vector3(padding, padding, 0), high + Vector3(padding, padding, 0));
}

Routine DungeonCrator::PoWygenerowaniu() {
    co_await NextFrame();
    // Carries no argument, so a listener can't tell from it which generator is done;
    // DungenIsCreared follows on the generator itself.
    DungeonCratorAcions::DungeonWasCreated_Yield2.Raise();
    DungenIsCreared.Raise();
}
