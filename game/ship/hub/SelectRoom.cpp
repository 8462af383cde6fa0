#include "game/ship/hub/SelectRoom.h"

#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/controls/CameraDrag.h"
#include "game/flow/values/Values.h"
#include "game/interiors/Room.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(SelectRoomWithJoystick, MyFunctionSkr, ShipRooms)
DESCRIBE(AutoSelektRoom, PlayerPoz, ShipRooms)

static constexpr float Pause = 0.5f;   // s between two looks

static void SelectRoomAt(const ShipRooms& ship, Vector3 place) {
    for (const Ref<Room>& room : ship.AllRoomsStatku) {
        if (!room || !room->GetBounds().Contains({place.x, place.y, room->GetBounds().center.z})) continue;
        if (room != MyShip_Manager::instance->ZaznaczonyRoom) MyShip_Manager::instance->RoomClicked(room);
        return;
    }
}

void SelectRoomWithJoystick::OnEnable() { CoIleSprawdzam = Time::Now() + Pause; }

void SelectRoomWithJoystick::Update() {
    Ref<Camera> camera = MyFunctionSkr->WorldCamera();
    if (!camera || !MyShip_Manager::instance) return;
    if (MyShip_Manager::instance->KamDrag->isCameraMoving) return void(glides = true);
    if (Time::Now() <= CoIleSprawdzam) return;
    Vector3 middle = camera->ScreenToPlane(Vector2(static_cast<float>(Screen::width), static_cast<float>(Screen::height)) / 2);
    if (std::exchange(glides, false)) LasPoz = middle;
    if (Distance(middle, LasPoz) < 1e-5f) return;
    SelectRoomAt(*ShipRooms, middle);
    LasPoz = middle;
    CoIleSprawdzam = Time::Now() + Pause;
}

void AutoSelektRoom::Update() {
    if (Time::Now() <= CoIleSprawdzam || !MyShip_Manager::instance) return;
    SelectRoomAt(*ShipRooms, PlayerPoz->position);
    CoIleSprawdzam = Time::Now() + Pause;
}
