/*
 * Gives each shaft to at most one room beside it and widens that room's wall over it. All rooms
 * start with their own width in a shared map; each shaft then picks its most welcome neighbour,
 * adds its width to that side and empties its own entry. The walls are drawn at the end, when a
 * room may have grown on both sides.
 */
#include "game/ship/look/OpenShafts.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/render/SpriteRenderer.h"
#include "game/interiors/ConnectionPoint.h"
#include "game/interiors/Room.h"
#include "game/scenery/doors/Doors.h"
#include "game/ship/layout/ShipRooms.h"

using Kind = ShipRooms::RodzajCzesciStatku;

static Kind KindOf(const Room& room) { return room.object->Get<JakaCzesciaJestem>()->JakiRodzajCZesci; }

// From where to where its wall reaches, in its own space. Nowhere: it is part of another room's.
static void Stretch(const Room& room, float from, float to) {
    constexpr std::pair<const char*, float> Layers[] = {{"Inside", 0.2f}, {"Panels", 0.28f}};   // and how far each keeps from the edges
    for (auto [name, margin] : Layers) {
        const Ref<SpriteRenderer> layer = room.object->FindChild(name)->Get<SpriteRenderer>();
        // An empty range, as a shaft that was given away has, switches the layer off.
        layer->SetEnabled(to > from);
        if (layer->mode == SpriteRenderer::Mode::Simple || to <= from) continue;
        layer->object->SetLocalPosition({from + margin, 0, 0});
        layer->size.x = to - from - 2 * margin;
    }
}

static void ShowDoor(const Doors& door, bool open) {
    const Ref<Object> pane = door.object->FindChild("Left/Pane");
    if (!pane) return;   // of an airlock
    pane->SetActive(open);
    door.object->FindChild("Beam")->SetActive(open);
    for (const char* part : {"Way", "Left", "Right", "Frame"}) door.object->FindChild(part)->Get<SpriteRenderer>()->SetEnabled(!open);
}

void OpenShafts(const std::vector<Ref<Room>>& ship) {
    // The order is the ranking: a Sypialnia wins over all the others. Kinds that aren't listed get
    // no shaft.
    constexpr Kind Welcoming[] = {Kind::Sypialnia, Kind::Jadalnia, Kind::Kuchnia, Kind::KomoraRozkwitu, Kind::Magazyn, Kind::HangarZeStatkiem, Kind::PotatoGreenhouse};
    std::unordered_map<const Room*, std::pair<float, float>> reach;
    for (const Ref<Room>& room : ship) reach[room.get()] = {0, static_cast<float>(room->Width)};
    for (const Ref<Room>& shaft : ship) {
        if (KindOf(*shaft) != Kind::KorytarzPionowy) continue;
        Ref<ConnectionPoint> way;
        const Kind* best = std::end(Welcoming);
        for (const Ref<ConnectionPoint>& point : shaft->ConnectionPoints) {
            if (!point || point->Vertical() || !point->Door || !point->ConnectedConnectionPoint) continue;
            const Room& beside = *point->ConnectedConnectionPoint->RoomSkr;
            if (!reach.contains(&beside)) continue;   // it is just being removed
            // Each door starts closed, so one that was open after an earlier call doesn't stay so
            // when another room is chosen now.
            ShowDoor(*point->Door, false);
            const Kind* rank = std::ranges::find(Welcoming, KindOf(beside));
            // An unlisted kind has the rank of the end and can't win. Between equals the first
            // point stays.
            if (rank >= best) continue;
            best = rank;
            way = point;
        }
        if (!way) continue;
        ShowDoor(*way->Door, true);
        auto& [from, to] = reach[way->ConnectedConnectionPoint->RoomSkr.get()];
        // The direction is seen from the shaft: a way to the left means the room lies left and
        // grows to its right. With a room of 16 and a shaft of 8 that gives 0 to 24, otherwise -8
        // to 16.
        if (way->connectionDirection == ConnectionPoint::ConnectionDirection::Left) to += static_cast<float>(shaft->Width);
        else from -= static_cast<float>(shaft->Width);
        reach[shaft.get()] = {};
    }
    for (const auto& [room, sides] : reach) Stretch(*room, sides.first, sides.second);
}
