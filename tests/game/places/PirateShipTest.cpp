#include <gtest/gtest.h>

#include "game/captain/lander/Statek.h"
#include "game/interface/InGameUILoader.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/save/Actions.h"
#include "tests/support/Way.h"

// From the ship into a pirate ship that lies on no route.
struct PirateShip : testing::Test {
    Play play;
    Ref<Kosmos_ObcyStatekPiracki> place;
    MyFunction& board = *MyFunction::Shared();

    bool Enter(RodzajMiejsca::Rodzaj kind, int seed) {
        if (!BeginAboard(play)) return false;
        auto chosen = Shared<Dane_O_Miejscu>::New();
        chosen->NamePlanety = "Pirates";
        chosen->Seed = seed;
        chosen->setMiejsca = New;
        chosen->setMiejsca->rodzajMiejsca = kind;
        GameMenager::instance->MyShipScenLoader->UnloadUI([chosen] { GameMenager::instance->LoadPlaneta(chosen); });
        if (!play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5)) return false;
        place = play.FindA<Kosmos_ObcyStatekPiracki>();
        return play.RunUntil([&] { return board.Player && board.Player->Active(); }, 8);
    }
};

TEST_F(PirateShip, TheLanderBringsHimIntoTheGarage) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiAreny, 3));
    for (int i = 0; i < 6; ++i) play.Run(0.5f), play.Picture("enter-" + std::to_string(i));
    const Ref<Room> garage = place->CreateDungeonSkr->spawnedRooms.back();
    EXPECT_EQ(garage->object->name, "Garaz");
    EXPECT_TRUE(garage->Contains(board.Player->Position().XY())) << board.Player->Position().x << " " << board.Player->Position().y;
    EXPECT_TRUE(garage->Contains(place->ZespamowanyStatek->Position().XY()));
}

// He walks to the pad and is fetched; nothing but his own feet is needed.
TEST_F(PirateShip, TheLandingPadIsTheWayOut) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPirackiLabirynt, 3));
    play.Run(2);
    const Ref<Room> pad = place->CreateDungeonSkr->spawnedRooms.front();
    board.Player->SetPosition(pad->object->PointToWorld({9, 3, 0}));
    for (int i = 0; i < 6; ++i) play.Run(0.6f), play.Picture("leave-" + std::to_string(i));
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 10));
    play.Run(1);
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return !Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 10));
}

// The bomb's end is the ship's end, room after room. He may fall on the way; the lander waits for him.
TEST_F(PirateShip, BlowsUpWhileTheLanderFetchesHim) {
    ASSERT_TRUE(Enter(RodzajMiejsca::Rodzaj::StatekPiratowDestroy, 5));
    play.Run(2);
    const DungeonCrator& chain = *place->CreateDungeonSkr;
    board.Player->SetPosition(chain.spawnedRooms.front()->object->PointToWorld({4, 1.3f, 0}));
    play.Run(1);
    play.Picture("bomb");
    Actions::WysadzStatek.Raise();
    Actions::NiechStatekPodleciPodPlayera.Raise();
    for (int i = 0; i < 9; ++i) play.Run(0.5f), play.Picture("blast-" + std::to_string(i));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI") || !place; }, 12));
    for (const Ref<Room>& room : chain.spawnedRoomKotytarze) EXPECT_FALSE(room->object->Active()) << room->object->name;
}
