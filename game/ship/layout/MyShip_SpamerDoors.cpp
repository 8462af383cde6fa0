/*
 * Derives doors and the way out from where the rooms stand. Connection points that share a spot
 * are paired: their walls are opened, they are linked, and one door then serves both sides. The
 * state lives in the points, in isUsed_, ConnectedConnectionPoint and Door, and the sealing step
 * and the search for the nearest hull door read it too. Sealing has to follow pairing, since
 * before that a good opening can still lack its partner. The exit made from the template is kept
 * out of ListaZespRooms, so pairing and sealing pass it by.
 */
#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/common/IUsun.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/JoinWalls.h"
#include "game/ship/walls/Room_DestrManager.h"

using Point = MyShip_Spamer::Point;

static void DropDoor(const Ref<Doors>& door) {
    if (!door) return;
    door->object->SetActive(false);
    Destroy(door->object);
}

// Goes over the whole ship, old pairs included, so its steps must bear being repeated. Outline
// tiles taken out earlier go back first; the left-over ones are looked for again once the openings
// are made.
void MyShip_Spamer::ZespamujDrzwiJesliPotrzeba() {
    PrzywrocUsunieteKafleObrysu();
    // Two points on one spot belong together. Rooms stand on a grid, so such points share a quarter of a unit.
    std::unordered_map<Cell, Point> waiting;
    for (const Ref<Room>& room : ListaZespRooms) {
        for (const Point& point : room->ConnectionPoints) {
            if (!point) continue;
            point->object->SetActive(false);
            // Rounding hides small differences: x 2.25 and 2.27 become 9 and 9.08, both 9, while
            // 2.5 becomes 10.
            Vector3 at = point->object->Position() * 4;
            // If nothing waited at this spot, alone is true and the point now waits itself.
            // Otherwise other is the earlier point, erased after linking, so that a third one
            // there would start waiting afresh.
            auto [other, alone] = waiting.try_emplace(Cell(static_cast<int>(std::lround(at.x)), static_cast<int>(std::lround(at.y)), 0), point);
            if (alone) continue;
            Connect(other->second, point);
            waiting.erase(other);
        }
    }
    UsunIzolowaneKafleNaLaczeniachPokoi();
    // A second pass, because PutDoor needs the partner, which is known once pairing is over.
    for (const Ref<Room>& room : ListaZespRooms) {
        if (!room->MiejDrzwi) continue;
        for (const Point& point : room->ConnectionPoints) {
            if (!point) continue;
            // ZawszeSpamujDrzwi brings a door even without a partner. Other points need isUsed_,
            // and a passage between two built exits stays without a door.
            if (point->ZawszeSpamujDrzwi) room->WylaczSciane(point);
            else if (!point->isUsed_ || CzyPolaczenieDwochWyjsc(point, point->ConnectedConnectionPoint)) continue;
            // PutDoor hands its door to the partner too, which is then skipped here.
            if (!point->Door) PutDoor(*room, point);
        }
    }
    ZaplanujOdswiezenieKolizjiWspolnejPodlogi();
    JoinWalls(ListaZespRooms);
}

static void OpenWall(const Point& point) {
    const Ref<Room>& room = point->RoomSkr;
    room->object->Get<Room_DestrManager>()->OpenFor([&] { room->WylaczSciane(point); });
}

void MyShip_Spamer::Connect(const Point& first, const Point& second) {
    OpenWall(first);
    OpenWall(second);
    first->RoomSkr->PolaczonyZ(first, second);
    if (CzyPolaczenieDwochWyjsc(first, second)) UsunDrzwiNaPolaczeniu(first, second);
    else PolaczIstniejaceDrzwi(first, second);
}

// The room below tells where its furniture leaves room for a ladder.
static void PlaceLadder(const Point& below, const Doors& hatch) {
    // Only x follows the furniture; height and depth stay those of the door. If either object is
    // missing, the ladder stays where it is.
    const Ref<Object> place = below ? below->object->FindChild("Ladder") : nullptr, ladder = hatch.object->FindChild("Middle/Ladder");
    if (place && ladder) ladder->SetPosition({place->Position().x, ladder->Position().y, ladder->Position().z});
}

void MyShip_Spamer::PutDoor(Room& room, const Point& point) {
    Ref<Object> made = room.ZespamujDorr(point);
    if (!made) return;
    Ref<Doors> door = made->Get<Doors>();
    if (!door) {
        made->SetActive(false);
        Destroy(made);
        return;
    }
    point->Door = door;
    // The point that leads up belongs to the room below; for a point that leads down, that is its
    // partner.
    PlaceLadder(point->connectionDirection == Direction::Up ? point : point->ConnectedConnectionPoint, *door);
    if (point->ConnectedConnectionPoint && !point->ConnectedConnectionPoint->Door) point->ConnectedConnectionPoint->Door = door;
}

// Takes empty points and says no, so callers can pass a partner without checking it.
bool MyShip_Spamer::CzyPolaczenieDwochWyjsc(const Point& pierwszy, const Point& drugi) {
    return pierwszy && drugi && BuildableShipExit::Of(pierwszy->RoomSkr) && BuildableShipExit::Of(drugi->RoomSkr);
}

void MyShip_Spamer::UsunDrzwiNaPolaczeniu(const Point& pierwszy, const Point& drugi) {
    // Both points may hold the same door, which must be dropped once.
    DropDoor(pierwszy->Door);
    if (drugi->Door != pierwszy->Door) DropDoor(drugi->Door);
    pierwszy->Door = drugi->Door = nullptr;
}

// One door serves both sides.
void MyShip_Spamer::PolaczIstniejaceDrzwi(const Point& pierwszy, const Point& drugi) {
    // If only one side has a door, both get it; if each has its own, the first one's stays. With
    // none, both stay empty until PutDoor.
    if (!pierwszy->Door) {
        pierwszy->Door = drugi->Door;
    } else if (drugi->Door != pierwszy->Door) {
        DropDoor(drugi->Door);
        drugi->Door = pierwszy->Door;
    }
}

void MyShip_Spamer::SprawdzamCzyNieTrzebaZasklepicGdziesOtworuPoDrzwiach() {
    for (const Ref<Room>& room : ListaZespRooms) {
        Ref<BuildableShipExit> exit = BuildableShipExit::Of(room);
        for (const Point& point : room->ConnectionPoints) {
            // An opening without a partner may stay only as the outer side of a built exit. The
            // room's point at the automatic exit is left alone because its isUsed_ is false.
            if (!point || !point->isUsed_ || point->ConnectedConnectionPoint || (exit && exit->CzyToWyjscieZewnetrzne(point))) continue;
            Log::Message("Zasklepiono drzwi: " + point->object->name, room.get());
            room->WlaczSciane(point);
        }
    }
}

// --- The way out ------------------------------------------------------------------------------------------------------------

void MyShip_Spamer::SpamujExitRoom() {
    // Must come first: while it is set, ZnajdzKoniecStatkuIOsadzTamPokojExit places no exit.
    BezWyjscia = false;
    OsadzWszsytkieZespamowanePokoje();
    UpdatePAthfinding();
    CallLater("SprawdzamCzyNieTrzebaZasklepicGdziesOtworuPoDrzwiach", 0.1f);
    EdytorMyShipSkr->ZapiszToCoJestNaScenie();
    Log::Message("SpamujExitRoom");
}

void MyShip_Spamer::ZnajdzKoniecStatkuIOsadzTamPokojExit() {
    // The old one goes even if no new one follows, for instance once the player has built an exit.
    UsunAutomatyczneWyjscie();
    bool built = std::ranges::any_of(ListaZespRooms, [](const Ref<Room>& room) { return BuildableShipExit::Of(room).Alive(); });
    if (built || BezWyjscia || !ExitRoomPrefab || ListaZespRooms.empty()) return;
    // Empty points count as infinitely far right, so points at 3, none and 8 give the one at 3.
    auto x = [](const auto& thing) { return thing ? thing->object->Position().x : Infinity; };
    Ref<Room> last = *std::ranges::min_element(ListaZespRooms, {}, x);
    if (last->ConnectionPoints.empty()) return;
    Point onShip = *std::ranges::min_element(last->ConnectionPoints, {}, x);
    // The exit stands to the left of the ship, so its rightmost point is the one that meets it.
    Point facing = *std::ranges::max_element(ExitRoomPrefab->ConnectionPoints, {}, [](const Point& point) { return point->object->LocalPosition().x; });

    Ref<Room> room = ExitRoomZesp = SpamujPokoj(PlaceFor(onShip, facing), ExitRoomPrefab->object, "");
    OsadzRoom(*room);
    std::erase(ListaZespRooms, room);
    OpenWall(onShip);
    onShip->isUsed_ = false;   // open, and neither doors nor sealing touch it
    // UsunAutomatyczneWyjscie looks for this link at index 1. It goes one way: the ship's point
    // learns nothing of it.
    room->ConnectionPoints[1]->ConnectedRoom = last;
    room->ConnectionPoints[1]->ConnectedConnectionPoint = onShip;
    for (const Point& point : room->ConnectionPoints) {
        room->WylaczSciane(point);
        room->ZespamujDorr(point);
        point->object->SetActive(false);
    }
}

// Looks at openings in use that have no partner, and gives nothing if there are none. The nearest
// door and aboard are found separately: whoever asks may stand in a room far from that door.
std::optional<MyShip_Spamer::WayOut> MyShip_Spamer::DoorOfTheHull(Vector2 from) const {
    constexpr Vector3 Middle{0, -1.5f, 0};   // of a door, from its point
    std::optional<WayOut> nearest;
    bool aboard = false;
    auto look = [&](const Ref<Room>& room) {
        if (!room) return;
        for (const Point& point : room->ConnectionPoints) {
            if (!point || !point->isUsed_ || point->ConnectedConnectionPoint) continue;
            // Unless the point is Vertical(), the middle lies 1.5 lower: a point at y 4 gives 2.5.
            const Vector3 door = point->object->Position() + (point->Vertical() ? Vector3() : Middle);
            if (!nearest || Distance(door.XY(), from) < Distance(nearest->door.XY(), from)) nearest = WayOut{door, point->GetDirectionVector()};
        }
        aboard |= room->Contains(from);
    };
    look(ExitRoomZesp);
    std::ranges::for_each(ListaZespRooms, look);
    if (nearest) nearest->aboard = aboard;
    return nearest;
}

void MyShip_Spamer::UsunAutomatyczneWyjscie() {
    if (!ExitRoomZesp) return;
    Ref<Room> room = ExitRoomZesp;
    const ConnectionPoint& inner = *room->ConnectionPoints[1];
    // The ship's wall has to be closed here, since sealing skips a point whose isUsed_ is false.
    if (inner.ConnectedRoom && inner.ConnectedConnectionPoint) {
        inner.ConnectedRoom->WlaczSciane(inner.ConnectedConnectionPoint);
    } else if (!inner.ConnectedRoom && MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() != MyShip_Manager::StanStatku::TutorialWylaczonyInterface) {
        Log::Error("Nie ma polaczenia z ExitRoomZesp");
    }
    // Its next one has another name: what this one kept would stay for ever.
    for (const Ref<IUsun>& part : room->object->GetAllBelow<IUsun>()) {
        part->UsunZmienneTegoObiektu();
        part->UsunTenObiektGdyWPrieview();
    }
    room->object->SetActive(false);
    Destroy(room->object);
    ExitRoomZesp = nullptr;
}
