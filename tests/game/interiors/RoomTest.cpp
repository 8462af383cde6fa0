/*
 * Opens and closes the walls of a shaft and compares the tiles that are left with short texts. The
 * fixture copies the room from its template and runs a frame before a test begins; Wall then reads
 * the four cells of a side from the tilemap that holds it. One test takes each side through the
 * same chain of operations, the other puts doors into openings it has made first.
 */
#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "tests/support/Play.h"

namespace {

using Side = ConnectionPoint::ConnectionDirection;

// A shaft, 4 cells wide and high, with a point on each side.
class RoomWalls : public testing::Test {
protected:
    RoomWalls() : room(Copy(Templates::Find("Ship/KorytarzPionowy"), {30, 12})->Get<Room>()) { play.Frame(); }

    Ref<ConnectionPoint> At(Side side) const {
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            if (point->connectionDirection == side) return point;
        }
        return nullptr;
    }
    // A wall as text: '#' where it is closed, from left to right or from the floor up.
    std::string Wall(Side side) const {
        std::string wall;
        bool flat = side == Side::Up || side == Side::Down;
        // Up reads (0, 3) to (3, 3), Down the row below the cells at y = -1, Right (4, 0) to (4,
        // 3).
        Cell from = side == Side::Up ? Cell(0, 3) : side == Side::Down ? Cell(0, -1) : side == Side::Left ? Cell(0, 0) : Cell(4, 0);
        const Tilemap& map = flat ? *room->Podloga : *room->ScianyFront;
        for (int i = 0; i < 4; ++i) wall += map.HasTile(from + (flat ? Cell(i, 0) : Cell(0, i))) ? '#' : '.';
        return wall;
    }

    Play play;
    Ref<Room> room;
};

TEST_F(RoomWalls, OpenAndClose) {
    // The order matters: a row starts from the wall that the row before it left, so "closed again"
    // has the passage to close.
    struct {
        const char* what;
        void (Room::*operation)(const Ref<ConnectionPoint>&);
        const char *flat, *upright;   // what is left of a closed wall
        bool used;
    } cases[] = {{"a passage", &Room::WylaczSciane, "#...", "...#", true},
                 {"closed again", &Room::WlaczSciane, "####", "####", false},
                 {"room for an outer door", &Room::PrzygotujScianePodZewnetrzneDrzwi, "#...", "..##", true},
                 {"the whole wall", &Room::OtworzCalaSciane, "....", "....", true},
                 {"the whole wall closed", &Room::ZamknijCalaSciane, "####", "####", false}};
    for (Side side : {Side::Up, Side::Down, Side::Left, Side::Right}) {
        Ref<ConnectionPoint> point = At(side);
        ASSERT_EQ(Wall(side), "####");
        for (const auto& one : cases) {
            ((*room).*one.operation)(point);
            EXPECT_EQ(Wall(side), point->Vertical() ? one.flat : one.upright) << one.what << " on side " << static_cast<int>(side);
            EXPECT_EQ(point->isUsed_, one.used) << one.what;
        }
    }
    // At gives null for a side without a point, so both have to survive one.
    room->WylaczSciane(nullptr);
    room->OtworzCalaSciane(nullptr);
}

TEST_F(RoomWalls, DoorsStandInTheirOpenings) {
    for (Side side : {Side::Left, Side::Right}) {
        room->WylaczSciane(At(side));
        Ref<Object> door = room->ZespamujDorr(At(side));
        EXPECT_EQ(door->Position(), room->object->Position() + Vector3(side == Side::Left ? 0.0f : 6.0f, 0));
        // WylaczSciane left "...#"; the door closes one more cell, so two stay open.
        EXPECT_EQ(Wall(side), "..##");
        EXPECT_TRUE(door->Get<Doors>());
    }
    room->WylaczSciane(At(Side::Down));
    EXPECT_EQ(room->ZespamujDorr(At(Side::Down))->Position(), room->object->Position() + Vector3(0.5f, 0));
    room->WylaczLeweDrzwiIWlaczSciany();
    // The left door is gone from the list and the right one stays; the door in the floor isn't
    // counted here.
    EXPECT_EQ(room->ZespamowaneDrzwiPionowe.size(), 1u);
    EXPECT_EQ(Wall(Side::Left), "####");
}

}
