/*
 * Puts the captain into an exit teleport and counts how often its event fires: once for him, not
 * at all for somebody who dies inside.
 */
#include "game/places/stages/Teleport.h"

#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/common/MyFunction.h"
#include "game/interiors/rooms/CoBedzieWRoomie.h"
#include "tests/support/Play.h"

// A teleport that leads out of a ship.
struct WayOut : testing::Test {
    Play play;
    Ref<Teleport> gate;
    int left = 0;

    void SetUp() override {
        Ref<Object> room = Copy(Templates::Find("Pirates/TeleportRoom"), Vector3(100, 0, 0));
        CoBedzieWRoomie& purpose = *room->Get<CoBedzieWRoomie>();
        // The purpose has to be set before WybierzCoBedzie applies it, and only then is the gate
        // looked up below the room.
        purpose.CoWPokoju = CoBedzieWRoomie::Rodzaj::Teleport;
        purpose.WybierzCoBedzie();
        gate = room->GetBelow<Teleport>();
        gate->TeleportDoWychodzenia = true;
        gate->WszedlDoTeleportuE.Add([this] { ++left; });
        play.Run(0.1f);
    }
    Ref<Object> StepIn() {
        Ref<Object> captain = Copy(Templates::Find("Enemies/Zelek"), gate->object->Position() + Vector3(0.5f, 0, 0));
        captain->layer = 10;
        // Each call makes a new captain and names him as the player, so a second one can follow
        // the fallen.
        MyFunction::Shared()->Player = captain;
        return captain;
    }
};

TEST_F(WayOut, TakesHimOnce) {
    Ref<Object> captain = StepIn();
    play.Run(0.5f);
    captain->SetPosition(gate->object->Position() + Vector3(4, 0, 0));   // touches it a second time on his way
    play.Run(3);
    EXPECT_EQ(left, 1);
}

TEST_F(WayOut, StaysOpenWhenSomebodyDiesInIt) {
    Ref<Object> fallen = StepIn();
    play.Run(0.5f);
    // He dies half a second in, before the gate has fired, and the gate must still work for the
    // next.
    Destroy(fallen);
    play.Run(2);
    EXPECT_EQ(left, 0);
    StepIn();
    play.Run(2);
    EXPECT_EQ(left, 1);
}
