/*
 * Lays out a room in its own coordinates: x runs from 0 at the left boundary to the width, and y =
 * 0 is the top of the floor. OnCreate sorts the connection points by direction and then builds
 * floor, ceiling, sides, back wall and roofing. Pieces of wall are placed and turned along with
 * the room, and those at a connection point hang below its WylaczGdyWybrany, so they go when that
 * is switched off.
 */
#include "game/interiors/rooms/RoomShell.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "game/interiors/Room.h"
#include "game/scenery/RandomChildActivator.h"

DESCRIBE(RoomShell, block, plate, lowPlate, corner, roofing, left, right, color, roofless)

static constexpr float RoomHeight = 9, Block = 1.5f, DoorHeight = 3;

void RoomShell::OnCreate() {
    const Room& room = *object->Get<Room>();
    Ref<ConnectionPoint> points[4];
    // The direction is the index, so its values must stay within 0 to 3. A direction without a
    // point stays null and gets a closed wall; of two points in one direction the later one
    // counts.
    for (const Ref<ConnectionPoint>& point : room.ConnectionPoints) points[static_cast<int>(point->connectionDirection)] = point;
    // 9 less two walls of 0.5 leaves 8 inside. The floor fills y from -0.5 to 0, the ceiling from
    // 8 to 8.5.
    const float width = static_cast<float>(room.Width), inside = RoomHeight - 2 * Thickness;
    Row(-Thickness / 2, 0, points[static_cast<int>(ConnectionPoint::ConnectionDirection::Down)], width);
    if (!roofless) Row(inside + Thickness / 2, 180, points[static_cast<int>(ConnectionPoint::ConnectionDirection::Up)], width);
    // Turned by -90 the inner edge, which is above in the picture, faces right into the room; the
    // right wall takes 90 for the same reason.
    Side(Thickness / 2, -90, points[static_cast<int>(ConnectionPoint::ConnectionDirection::Left)], left, inside);
    Side(width - Thickness / 2, 90, points[static_cast<int>(ConnectionPoint::ConnectionDirection::Right)], right, inside);
    BackWall(width, roofless ? Plate : RoomHeight);
    if (!roofless && roofing) Roof(width, points[static_cast<int>(ConnectionPoint::ConnectionDirection::Up)]);
}

// Each part goes where a room lies above it. The one in the middle also goes when the hatch below it is a way, but stays over a window.
void RoomShell::Roof(float width, const Ref<ConnectionPoint>& hatch) const {
    constexpr float Hull = 0.9f, Hatch = 2 * Block;   // world units of it above the wall
    // At a width of 18 each side part is 7.5 long, with middles at 3.75 and 14.25, and the hatch
    // part fills the 3 units around 9. All rest on the ceiling's upper face at 8.5.
    const float side = (width - Hatch) / 2;
    const auto cover = [&](const Ref<Object>& parent, float x, float length) {
        const Ref<Object> made = Copy(roofing, parent);
        made->SetPosition(object->PointToWorld({x, RoomHeight - Thickness + Hull / 2, 0}));
        made->SetAngle(object->Angle());
        made->Get<BoxCollider>()->SetSize({length, Hull});
    };
    for (float x : {side / 2, width - side / 2}) cover(object, x, side);
    if (!hatch) return cover(object, width / 2, Hatch);
    for (const Ref<Object>& closed : {hatch->WylaczGdyWybrany, hatch->Okno}) cover(closed, width / 2, Hatch);
}

// Its picture has the inner edge above, before it is turned.
Ref<Object> RoomShell::Piece(const Ref<Object>& parent, Vector2 middle, float length, float angle) const {
    Ref<Object> made = Copy(block, parent);
    made->SetPosition(object->PointToWorld(Vector3(middle)));
    made->SetAngle(object->Angle() + angle);
    made->Get<BoxCollider>()->SetSize({length, Thickness});
    made->GetBelow<SpriteRenderer>()->size = {length, Thickness};
    return made;
}

// A floor or a ceiling with its two corners; three units of it lie at the connection point.
void RoomShell::Row(float y, float angle, const Ref<ConnectionPoint>& point, float width) const {
    for (float x = Block / 2; x < width; x += Block) {
        // At a width of 18 the blocks stand at 0.75, 2.25 and so on; those at 8.25 and 9.75 are
        // less than 1.5 from the middle and form the opening. It takes an even number of blocks
        // for two of them to fall there.
        const bool opening = point && std::fabs(x - width / 2) < Block;
        const Ref<Object> made = Piece(opening && point->WylaczGdyWybrany ? point->WylaczGdyWybrany : Ref<Object>(object), {x, y}, Block, angle);
        const bool first = x < Block, last = x > width - Block;
        if (!first && !last) continue;
        // Hangs below the picture of its block, so it disappears along with it.
        const Ref<Object> round = Copy(corner, made->GetBelow<SpriteRenderer>()->object);
        // Sits where the inner faces meet: 0.5 from either boundary, at y = 0 for the floor and y
        // = 8 for the ceiling.
        round->SetPosition(object->PointToWorld({first ? Thickness : width - Thickness, angle == 0 ? y + Thickness / 2 : y - Thickness / 2, 0}));
        // The ceiling's blocks are turned by 180, which carries the template's lower left shape to
        // the upper right. So the first corner of the floor and the last of the ceiling stay as
        // they are, and the other two are mirrored.
        round->SetLocalScale({first == (angle == 0) ? 1.0f : -1.0f, 1, 1});
    }
}

void RoomShell::Side(float x, float angle, const Ref<ConnectionPoint>& point, const Ref<Object>& parent, float height) const {
    const Ref<Object> wall = parent ? parent : Ref<Object>(object), door = point && point->WylaczGdyWybrany ? point->WylaczGdyWybrany : wall;
    constexpr float Helmet = 0.35f;   // world units by which his head is wider than what he bumps with
    auto upright = [&](const Ref<Object>& below, float y, float length) {
        const Ref<BoxCollider> shape = Piece(below, {x, y}, length, angle)->Get<BoxCollider>();
        // Replaces the size that Piece has set; the picture keeps its own. Across the wall the
        // shape now reaches from -0.25 to 0.6, so the outer face stays and the inner one comes
        // 0.35 further into the room.
        shape->SetSize({length, Thickness + Helmet});
        shape->SetOffset({0, Helmet / 2});
    };
    if (roofless) {
        // Two blocks, at 0.75 and 2.25, fill the doorway's 3 units; the piece above them covers 3
        // to 4 and stays when the door opens.
        for (float y = Block / 2; y < DoorHeight; y += Block) Piece(door, {x, y}, Block, angle);
        Piece(wall, {x, DoorHeight + Thickness}, 2 * Thickness, angle);
        return;
    }
    for (float y = Block / 2; y < DoorHeight; y += Block) upright(door, y, Block);
    // With 8 inside, 5 remain above the door: two pieces of 2.5, with middles at 4.25 and 6.75.
    const float half = (height - DoorHeight) / 2;
    for (float y : {DoorHeight + half / 2, DoorHeight + 1.5f * half}) upright(wall, y, half);
}

void RoomShell::BackWall(float width, float height) const {
    // Whole plates only: a width of 18 gives 6 columns, a height of 9 gives 3 rows, and a
    // remainder would stay bare.
    const int columns = static_cast<int>(width / Plate), rows = static_cast<int>(height / Plate);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // Lowered by the floor's thickness, so the first row begins at the floor's underside,
            // with its middle at y = 1.
            const Vector3 middle((static_cast<float>(column) + 0.5f) * Plate, (static_cast<float>(row) + 0.5f) * Plate - Thickness, 0);
            Ref<Object> made = Copy(row == 0 ? lowPlate : plate, Ref<Object>(object));
            made->SetPosition(object->PointToWorld(middle));
            for (const Ref<SpriteRenderer>& look : made->GetAllBelow<SpriteRenderer>(true)) look->color = color;
            // The seed depends on place and width alone, so a room gets the same looks whenever it
            // is built. Row 1, column 2 at a width of 18 gives 7 + 26 + 18 = 51.
            if (Ref<RandomChildActivator> looks = made->GetBelow<RandomChildActivator>()) looks->ActivateRandomChildWithSeed(7 * row + 13 * column + static_cast<int>(width));
        }
    }
}
