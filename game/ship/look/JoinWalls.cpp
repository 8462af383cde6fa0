/*
 * Sorts the rooms from left to right and gathers them into walls: a room takes over the wall of
 * the neighbour behind a door on its left when both serve the same purpose, and begins a new wall
 * otherwise. A second pass stretches the picture of one room along the whole wall and switches off
 * that of the others. The sorting matters, since a room can find a neighbour's wall only if that
 * neighbour was handled before it.
 */
#include "game/ship/look/JoinWalls.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/render/SpriteRenderer.h"
#include "game/interiors/ConnectionPoint.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/ShipRooms.h"

using Kind = ShipRooms::RodzajCzesciStatku;

namespace {

// Rooms with one wall. A shaft goes with the first of these that lies beside it, never with machines.
enum class Purpose { Bedrooms, Kitchen, Garden, Stores, Hangar, Machines, OfItsOwn };

Kind KindOf(const Room& room) { return room.object->Get<JakaCzesciaJestem>()->JakiRodzajCZesci; }

Purpose PurposeOf(Kind kind) {
    switch (kind) {
    case Kind::Sypialnia: return Purpose::Bedrooms;
    case Kind::Jadalnia:
    case Kind::Kuchnia: return Purpose::Kitchen;
    case Kind::KomoraRozkwitu:
    case Kind::PotatoGreenhouse: return Purpose::Garden;
    case Kind::Magazyn: return Purpose::Stores;
    case Kind::HangarZeStatkiem: return Purpose::Hangar;
    case Kind::Generator:
    case Kind::BoilRoom:
    case Kind::Bateria: return Purpose::Machines;
    default: return Purpose::OfItsOwn;
    }
}

// The neighbour to the left or right of a point. It is null for a vertical point, for one without
// a door and for one that leads nowhere.
Ref<Room> Beside(const ConnectionPoint& point) {
    return !point.Vertical() && point.Door && point.ConnectedConnectionPoint ? point.ConnectedConnectionPoint->RoomSkr : nullptr;
}

// A shaft takes the smallest purpose among its neighbours, so the order of the enum is the order
// of preference: between a Kuchnia and a Magazyn it becomes Kitchen. Another shaft beside it
// counts as OfItsOwn, the largest value, and so changes nothing. If machines or nothing at all lie
// beside it, the starting value is left over and turned into OfItsOwn.
Purpose PurposeOf(const Room& room) {
    if (KindOf(room) != Kind::KorytarzPionowy) return PurposeOf(KindOf(room));
    Purpose purpose = Purpose::Machines;
    for (const Ref<ConnectionPoint>& point : room.ConnectionPoints) {
        if (const Ref<Room> beside = point ? Beside(*point) : nullptr) purpose = std::min(purpose, PurposeOf(KindOf(*beside)));
    }
    return purpose == Purpose::Machines ? Purpose::OfItsOwn : purpose;
}

bool HatchAbove(const Room& room) {
    return std::ranges::any_of(room.ConnectionPoints, [](const Ref<ConnectionPoint>& point) {
        return point && point->connectionDirection == ConnectionPoint::ConnectionDirection::Up && point->Door;
    });
}

// From where to where its wall reaches, in its own space. Nowhere: it is part of another room's.
void Stretch(const Room& room, float from, float to) {
    constexpr std::pair<const char*, float> Layers[] = {{"Inside", 0.2f}, {"Panels", 0.28f}};   // and how far each keeps from the edges
    for (auto [name, margin] : Layers) {
        const Ref<SpriteRenderer> layer = room.object->FindChild(name)->Get<SpriteRenderer>();
        layer->SetEnabled(to > from);
        // A layer in Simple mode is just switched on or off and keeps its place and size.
        if (layer->mode == SpriteRenderer::Mode::Simple || to <= from) continue;
        layer->object->SetLocalPosition({from + margin, layer->object->LocalPosition().y, 0});
        layer->size.x = to - from - 2 * margin;
    }
}

// "Pane" is a child of "Left", so "Left" itself has to stay active when the door is open; just its
// own picture is switched off.
void ShowDoor(const Doors& door, bool open) {
    const Ref<Object> pane = door.object->FindChild("Left/Pane");
    if (!pane) return;   // of an airlock
    pane->SetActive(open);
    for (const char* part : {"Frame", "Lamp"}) door.object->FindChild(part)->SetActive(!open);
    for (const char* part : {"Way", "Left", "Right"}) door.object->FindChild(part)->Get<SpriteRenderer>()->SetEnabled(!open);
}

}

void JoinWalls(std::vector<Ref<Room>> ship) {
    struct Wall {
        const Room* of = nullptr;   // whose colours it has
        float from = 0, to = 0;
    };
    std::vector<Wall> walls;
    std::unordered_map<const Room*, size_t> wallOf;
    std::ranges::sort(ship, {}, [](const Ref<Room>& room) { return room->object->Position().x; });
    for (const Ref<Room>& room : ship) {
        const float left = room->object->LocalPosition().x, right = left + static_cast<float>(room->Width);
        size_t wall = walls.size();
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            const Ref<Room> beside = point && point->connectionDirection == ConnectionPoint::ConnectionDirection::Left ? Beside(*point) : nullptr;
            // Skips rooms outside the list and rooms not handled yet. As points on the left are
            // the ones looked at, a door is set from the room on its right.
            if (!beside || !wallOf.contains(beside.get())) continue;
            const bool joined = PurposeOf(*room) != Purpose::OfItsOwn && PurposeOf(*room) == PurposeOf(*beside);
            ShowDoor(*point->Door, joined);
            // With several joined doors on the left, the last one decides which wall the room goes
            // to.
            if (joined) wall = wallOf[beside.get()];
        }
        if (wall == walls.size()) walls.push_back({nullptr, left, right});
        walls[wall].to = right;
        // The wall belongs to its first room, but a shaft gives way to the next room that joins,
        // so that the colours come from a real room where there is one.
        if (!walls[wall].of || KindOf(*walls[wall].of) == Kind::KorytarzPionowy) walls[wall].of = room.get();
        wallOf[room.get()] = wall;
    }
    for (const Ref<Room>& room : ship) {
        const Wall& wall = walls[wallOf[room.get()]];
        const float left = room->object->LocalPosition().x;
        // Turns the wall's ends into the room's own space. A shaft of width 8 at 0 and a kitchen
        // of width 16 at 8 make a wall from 0 to 24; the kitchen owns it and stretches from -8 to
        // 16.
        if (wall.of == room.get()) Stretch(*room, wall.from - left, wall.to - left);
        else Stretch(*room, 0, 0);
        if (KindOf(*room) == Kind::KorytarzPionowy) room->object->FindChild("Lamp")->SetActive(!HatchAbove(*room));
    }
}
