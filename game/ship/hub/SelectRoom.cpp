/*
 * Selects rooms of the ship without a pointer. SelectRoomWithJoystick takes the room in the middle
 * of the screen, or the neighbour towards which the cross is pressed; AutoSelektRoom takes the one
 * at PlayerPoz. Both look through SelectRoomAt, with a pause between looks, and it passes on only
 * a room that is not selected yet. The cross also sends the camera to its room, and looks rest
 * until it arrives.
 */
#include "game/ship/hub/SelectRoom.h"

#include <cmath>
#include <utility>

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(SelectRoomWithJoystick, MyFunctionSkr, ShipRooms)
DESCRIBE(AutoSelektRoom, PlayerPoz, ShipRooms)

static constexpr float Pause = 0.5f;   // s between two looks

static void SelectRoomAt(const ShipRooms& ship, Vector3 place) {
    for (const Ref<Room>& room : ship.AllRoomsStatku) {
        // The place borrows the room's own depth, so that only x and y decide.
        if (!room || !room->GetBounds().Contains({place.x, place.y, room->GetBounds().center.z})) continue;
        if (room != MyShip_Manager::instance->ZaznaczonyRoom) MyShip_Manager::instance->RoomClicked(room);
        return;
    }
}

void SelectRoomWithJoystick::OnEnable() { CoIleSprawdzam = Time::Now() + Pause; }

// The nearest one that lies wholly on that side, first of all on the same deck, or above or below the same place.
static Ref<Room> NextRoom(const ShipRooms& ship, const Bounds& from, Vector2 way) {
    constexpr float Walls = 0.5f, Aside = 4;   // world units; times as far
    Ref<Room> nearest;
    float least = Infinity;
    for (const Ref<Room>& room : ship.AllRoomsStatku) {
        if (!room) continue;
        const Bounds area = room->GetBounds();
        const Vector2 off = (area.center - from.center).XY(), halves = (area.extents + from.extents).XY();
        const bool level = way.x != 0;
        // The gap lies between the facing edges: with way (1, 0), two rooms 8 wide whose centres
        // are 10 apart have 10 - (4 + 4) = 2.
        const float gap = Dot(off, way) - (level ? halves.x : halves.y), aside = std::fabs(level ? off.y : off.x);
        // Zero while the rooms overlap sideways by at least Walls. With halves of 4 and no gap, a
        // room 2 aside costs 2 / 4 = 0.5, but one 4 aside costs 1 + 0.5 * 4 = 3.
        const float beside = std::max(aside - (level ? halves.y : halves.x) + Walls, 0.0f);
        const float cost = gap + aside / Aside + beside * Aside;
        // Neighbours may overlap by half a unit. The room one starts from has a gap of minus its
        // own width, and so drops out.
        if (gap < -Walls || cost >= least) continue;
        nearest = room;
        least = cost;
    }
    return nearest;
}

void SelectRoomWithJoystick::FollowCross() {
    MyShip_Manager& hub = *MyShip_Manager::instance;
    const InputPlayer* player = Controllers::Player(0);
    const auto axes = [player](const char* x, const char* y) { return player ? Vector2(player->Axis(x), player->Axis(y)) : Vector2(); };
    const bool stick = axes("Stick Horizontal", "Stick Vertical") != Vector2();
    // Stored before any return, so that a held cross acts once and has to be let go before the
    // next step.
    const Vector2 before = std::exchange(cross, stick ? Vector2() : axes("UIHorizontal", "UIVertical"));
    if (cross == Vector2() || before != Vector2() || !EventSystem::stickIsTaken) return;
    if (!hub.ZaznaczonyRoom && BottomButtonManager::instance->HasTwo()) return;   // it leads from one to the other
    const Bounds from = hub.ZaznaczonyRoom ? hub.ZaznaczonyRoom->GetBounds() : Bounds(MyFunctionSkr->WorldCamera()->object->Position(), {});
    const Ref<Room> next = NextRoom(*ShipRooms, from, cross.x != 0 ? Vector2(cross.x, 0) : cross);
    if (!next) return;
    constexpr float Glides = 0.2f;   // s
    hub.RoomClicked(next);
    hub.KamDrag->MoveCameraToWorldPosition(next->GetBounds().center, Glides);
}

void SelectRoomWithJoystick::Update() {
    Ref<Camera> camera = MyFunctionSkr->WorldCamera();
    if (!camera || !MyShip_Manager::instance) return;
    FollowCross();
    if (MyShip_Manager::instance->KamDrag->isCameraMoving) return void(glides = true);
    if (Time::Now() <= CoIleSprawdzam) return;
    Vector3 middle = camera->ScreenToPlane(Screen::Size() / 2);
    // The first look after a glide takes the middle as seen already, so that the room chosen by
    // the cross stays selected.
    if (std::exchange(glides, false)) LasPoz = middle;
    if (Distance(middle, LasPoz) < 1e-5f) return;
    SelectRoomAt(*ShipRooms, middle);
    LasPoz = middle;
    CoIleSprawdzam = Time::Now() + Pause;
}

void AutoSelektRoom::Update() {
    if (Time::Now() <= CoIleSprawdzam || !MyShip_Manager::instance) return;
    // Looks even if the place is unchanged, so another room selected meanwhile gives way at the
    // next look.
    SelectRoomAt(*ShipRooms, PlayerPoz->position);
    CoIleSprawdzam = Time::Now() + Pause;
}
