#include "game/ship/look/ShipFraming.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interiors/Room.h"
#include "game/map/UI_Space.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(ShipFraming)

static constexpr float Above = 3.7f, Below = 2.3f;                // world units: the roof with what stands on it, and the hull below
static constexpr float Engines = 9.4f, Nose = 6.6f;            // beside the rooms
static float Counters() { return Screen::Upright() ? 0.14f : 0.1f; }   // part of the height

static bool HasJoystick() { return ControlSystemManager::UsesVirtualJoystick(); }

// Where the joystick rests, nothing lies that he has to reach: part of the width of a phone held flat, of the height of an upright one.
static float Joystick() { return HasJoystick() && !Screen::Upright() ? 0.17f : 0; }
static float JoystickBelow() { return HasJoystick() && Screen::Upright() ? 0.14f : 0; }

// World units that the airlock stands out beside the rooms on the left.
static float Airlock(const Bounds& rooms) {
    const Ref<Room>& airlock = MyShip_Manager::instance->MyShipSpamer->ExitRoomZesp;
    return airlock ? std::max(rooms.Min().x - airlock->GetBounds().Min().x, 0.0f) : 0;
}

// The captain's room, if the view shall keep to the decks.
static Ref<Room> CaptainsRoom(const CameraRig& view) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return ship && captain && !UI_Space::instance && view.HasTarget(captain) ? ship->SO_ShipRooms->RoomAt(captain->Position().XY()) : nullptr;
}

static Bounds AllRooms(const Room& one) {
    Bounds ship = one.GetBounds();
    for (const Ref<Room>& room : MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku) {
        if (room) ship.Include(room->GetBounds());
    }
    return ship;
}

Bounds ShipFraming::Hull() {
    const Bounds rooms = AllRooms(*MyShip_Manager::instance->MyShipSpamer->ListaZespRooms.front());
    return Bounds::FromCorners(rooms.Min() - Vector3(Engines, Below), rooms.Max() + Vector3(Nose, Above));
}

float ShipFraming::OverrideHalfHeight(float wanted, float seconds) {
    constexpr float Farthest = 19.2f, OfALargeShip = 14.5f, Glides = 0.5f;   // world units; s
    const Ref<Room> here = Screen::Upright() ? nullptr : CaptainsRoom(*object->Get<CameraRig>());
    float whole = 0;
    if (here) {
        const Bounds rooms = AllRooms(*here);
        const Vector3 ship = rooms.Size();
        const float width = ship.x + Engines + Nose;
        const auto showing = [&](float wide) { return std::max(wide / Screen::Aspect(), (ship.y + Above + Below) / (1 - Counters())) / 2; };
        whole = showing(width) > Farthest ? OfALargeShip : showing(std::max(width, (Airlock(rooms) + ship.x + Nose) / (1 - Joystick())));
    }
    wider = SmoothDamp(wider, std::max(whole - wanted, 0.0f), widening, Glides, seconds);
    return wanted + wider;
}

Vector2 ShipFraming::OverridePosition(Vector2 wanted, float seconds) {
    constexpr float Deck = 6, Attacked = 16, Nearly = 1;    // world units: a room; beside the ship, for enemies; nobody misses it
    constexpr float Lag = 0.2f, Jump = 5;                // s; units that nobody flies in a frame
    const Ref<Room> here = CaptainsRoom(*object->Get<CameraRig>());
    if (!here) {
        framed = false;
        return wanted;
    }
    const Bounds ship = AllRooms(*here);
    const Vector2 view = object->Get<Camera>()->ShownSize();
    const float counters = view.y * Counters(), joystick = std::max(view.y * JoystickBelow() - Below, 0.0f), free = view.y - counters - joystick;
    float low = ship.Min().y - Below, high = ship.Max().y + Above;
    if (high - low > free + Nearly) {   // his deck in the middle, and as many as there is space for
        const float decks = std::max(std::floor((free - Below - Above) / Deck), 1.0f), below = std::floor((decks - 1) / 2);
        const float first = Clamp(here->GetBounds().Min().y - below * Deck, ship.Min().y, ship.Max().y - decks * Deck);
        low = first - Below;
        high = first + decks * Deck + Above;
    }
    const bool attacked = ManagerEventowyNaStatku::ShipIsAttacked();
    const float behind = std::max(Engines, Airlock(ship) + Joystick() * view.x);
    const float left = ship.Min().x - (attacked ? Attacked : behind) + view.x / 2, right = ship.Max().x + (attacked ? Attacked : Nose) - view.x / 2;
    const float aim = object->Get<CameraRig>()->Wanted().x;
    const Vector2 goal(left < right ? Clamp(aim, left, right) : (left + right) / 2, (low + high + counters - joystick) / 2);
    if (!framed || Distance(place, wanted) > Jump) {
        place = wanted;
        velocity = {};
        framed = true;
    }
    place.x = SmoothDamp(place.x, goal.x, velocity.x, Lag, seconds);
    const bool atTheGun = attacked && ObslugaDzialek::instance && ObslugaDzialek::instance->WybraneDzialko;   // else he has to see the way there
    place.y = atTheGun ? wanted.y : SmoothDamp(place.y, goal.y, velocity.y, Lag, seconds);
    return place;
}
