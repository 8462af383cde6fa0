/*
 * Keeps and draws the soot of one room as a single mesh with a fixed number of slots. LeaveMark()
 * finds or creates the room's component, and Add() fills a slot with a quad. Update() lets the
 * marks age, and Draw() turns each age into the alpha of the slot's four corners. The slot number
 * ties `marks`, `vertices` and `triangles` together, so the three must stay in step.
 */
#include "game/ship/hazards/ShipFireSoot.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/interiors/Room.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardSettings.h"

DESCRIBE(ShipFireSoot)

void ShipFireSoot::LeaveMark(const Ref<RoomHazards>& room, int cell) {
    if (!room || !room->Settings().Soot || room->Settings().SootOpacity <= 0) return;
    Ref<ShipFireSoot> soot = room->object->GetBelow<ShipFireSoot>();
    if (!soot) {
        soot = Object::Create("Soot", room->object)->Add<ShipFireSoot>();
        // Before Add(), which takes the place of the cell and the sprite from the owner.
        soot->owner = room;
        soot->sortingLayer = "ZaBudynkami";
        soot->order = 1;
    }
    soot->Add(cell);
}

void ShipFireSoot::Add(int cell) {
    auto known = std::ranges::find(marks, cell, &Mark::cell);
    // A known cell keeps its slot and doesn't move the ring on; a new one overwrites the slot at
    // `next`, so after slot 23 comes slot 0.
    size_t slot = known != marks.end() ? static_cast<size_t>(known - marks.begin()) : std::exchange(next, (next + 1) % Capacity);
    marks[slot] = {cell, 0};

    // No two look alike, and a cell's looks the same each time: a wider one is lower.
    float wider = static_cast<float>(static_cast<uint32_t>(cell) * 2654435761u % 101) / 100 * 0.6f;
    // Width and height always add up to 4.8: cell 0 gives 2 x 2.8, cell 1 about 2.11 x 2.69.
    Vector2 size(2 + wider, 2.8f - wider);
    Vector2 middle = object->PointToLocal(owner->FireWorld(cell)).XY();
    Vertex* corners = &vertices[slot * 4];
    SpriteShape::Simple(*owner->Settings().Soot, {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}, corners);
    for (size_t i = 0; i < 4; ++i) {
        // Mirrored about the middle by the cell's two lowest bits, so cell 3 is turned over both
        // ways.
        if (cell & 1) corners[i].position.x = 2 * middle.x - corners[i].position.x;
        if (cell & 2) corners[i].position.y = 2 * middle.y - corners[i].position.y;
    }
    // Slot 2 owns vertices 8 to 11 and indices 12 to 17. Slots never filled hold only zeros,
    // triangles without area.
    for (size_t i = 0; i < 6; ++i) triangles[slot * 6 + i] = static_cast<uint32_t>(slot * 4) + SpriteShape::QuadTriangles[i];
}

float ShipFireSoot::Strength(const Mark& mark) const {
    if (mark.cell < 0) return 0;
    const ShipHazardSettings& settings = owner->Settings();
    // With a hold of 10 s and a fade of 3 s, age 11.5 gives 0.5, which the smooth curve below
    // leaves at half the opacity. The lower limit prevents a division by zero.
    float faded = Clamp((mark.age - settings.SootHoldSeconds) / std::max(settings.SootFadeSeconds, 0.1f), 0, 1);
    return settings.SootOpacity * (1 - faded * faded * (3 - 2 * faded));
}

int ShipFireSoot::Count() const {
    return static_cast<int>(std::ranges::count_if(marks, [this](const Mark& mark) { return Strength(mark) > 0; }));
}

void ShipFireSoot::Update() {
    if (!owner || !owner->IsSimulating()) return;
    for (Mark& mark : marks) {
        if (mark.cell < 0) continue;
        mark.age += Time::Delta();
        // Frees the cell number, so that a later fire there counts as a new mark.
        if (Strength(mark) <= 0) mark.cell = -1;
    }
}

void ShipFireSoot::OnDisable() {
    marks.fill({});
    next = 0;
    Renderer::OnDisable();
}

Bounds ShipFireSoot::LocalBounds() {
    if (!owner) return {};
    Bounds room = owner->object->Get<Room>()->GetBounds();
    // Only the centre is converted; the size stays as it is in the world.
    return {object->PointToLocal(room.center), room.Size()};
}

void ShipFireSoot::Draw(DrawList& list) {
    if (!owner || Count() == 0) return;
    for (size_t slot = 0; slot < Capacity; ++slot) {
        Color32 color = Color(1, 1, 1, Strength(marks[slot]));
        for (size_t corner = 0; corner < 4; ++corner) vertices[slot * 4 + corner].color = color;
    }
    DrawItem& item = AddItem(list);
    // The item points into this component's own arrays, and all slots go in; empty and faded ones
    // have alpha 0.
    item.vertices = vertices.data();
    item.vertexCount = static_cast<uint32_t>(vertices.size());
    item.triangles = triangles.data();
    item.triangleCount = static_cast<uint32_t>(triangles.size());
    item.texture = owner->Settings().Soot->texture.get();
}
