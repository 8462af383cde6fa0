/*
 * Checks each room template against the grid the ship is built on, so that rooms fit together wall
 * to wall and opening to opening. Sizes, tile counts and the places of openings are compared with
 * cells of 1.5, and a helper then looks for furniture that blocks a way. The exact comparisons of
 * floats work because multiples of 1.5 have an exact binary form.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "game/interiors/Room.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/ship/layout/ShipRooms.h"
#include "tests/support/Play.h"

using Side = ConnectionPoint::ConnectionDirection;

// Whether openings in a room's sides and floor stay free of what stands on the floor.
static void ExpectFreeWays(const Room& room, const std::string& name) {
    for (const Ref<SpriteRenderer>& thing : room.object->GetAllBelow<SpriteRenderer>(true)) {
        // Only direct children of the room are looked at, so their local positions can be compared
        // with those of the openings.
        if (thing->sortingLayer != SortingLayer("Props_MyShip") || thing->object->Parent() != Ref<Object>(room.object)) continue;
        Vector3 place = thing->object->LocalPosition();
        if (place.y > 1) continue;   // it hangs, or lies on something
        float half = thing->LocalBounds().extents.x * thing->object->LocalScale().x;
        for (const Ref<ConnectionPoint>& point : room.ConnectionPoints) {
            Vector3 way = point->object->LocalPosition();
            // A hatch needs its own 3 units and 1.5 more on the left, a side opening 0.8 each way.
            // An overlap of up to 0.2 is let pass: for a hatch at x = 3 the way runs from 1.5 to
            // 6, and only things reaching between 1.7 and 5.8 count.
            float from = point->Vertical() ? way.x - 1.5f : way.x - 0.8f, to = point->Vertical() ? way.x + 3 : way.x + 0.8f;
            if (point->connectionDirection == Side::Up) continue;
            EXPECT_FALSE(place.x + half > from + 0.2f && place.x - half < to - 0.2f) << name << ": " << thing->object->name << " stands in the way at " << point->object->name;
        }
    }
}

TEST(RoomTemplates, FitTheShipsCells) {
    Play play;
    Ref<SO_BazaPrefabow> all = Assets::Find<SO_BazaPrefabow>("Ship/Templates");
    ASSERT_TRUE(all);
    EXPECT_FALSE(all->Prefabs.empty());
    for (const PrefabComposition& one : all->Prefabs) {
        // Adds the template's name to each failure below.
        SCOPED_TRACE(one.Nazwa);
        Ref<Room> room = one.Prefab->Get<Room>();
        ASSERT_TRUE(room);
        float width = static_cast<float>(room->Width), height = room->RoomBoundry->object->LocalScale().y;
        EXPECT_EQ(std::fmod(width, 1.5f), 0);
        EXPECT_EQ(room->RoomBoundry->object->LocalScale().x, width);
        // A wall on each side, floor and ceiling from one to the other.
        EXPECT_EQ(room->Podloga->Count(), 2 * RoundToInt(width / 1.5f));
        // A room 6 high has 4 cells per wall, so both walls together make 8.
        EXPECT_EQ(room->ScianyFront->Count(), 2 * RoundToInt(height / 1.5f));
        EXPECT_EQ(room->ScianyTyl->Count(), room->ScianyFront->Count());
        ASSERT_FALSE(room->ConnectionPoints.empty());
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            Vector3 at = point->object->LocalPosition();
            if (point->Vertical()) {
                EXPECT_EQ(at.y, point->connectionDirection == Side::Up ? height : 0);
                EXPECT_EQ(std::fmod(at.x, 1.5f), 0);
                // A hatch is 3 wide and its position is its left edge: in a room 9 wide it may
                // stand at 3, 4.5 or 6.
                EXPECT_TRUE(at.x >= 3 && at.x + 3 <= width) << "its hatch reaches into a wall";
            } else {
                EXPECT_EQ(at.x, point->connectionDirection == Side::Left ? 0 : width);
                EXPECT_EQ(at.y, 3);
            }
        }
        ExpectFreeWays(*room, one.Nazwa);
    }
}
