/*
 * Sends the captain into the arena and checks what he meets there: doors he can walk through, back
 * walls that hold, ground without gaps, enemies, and the way on over the listed ships to MyShip.
 * ArenaVisit carries a Play and the shared board; as a local it gives a fresh game per zone, as
 * the base of the fixture one per test. Two tests load their scene directly instead, the last of
 * them a city that scrolls by itself.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/fights/Contracts.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/rooms/TloForDestr.h"
#include "game/places/stages/Arena_NaPlanecie.h"
#include "game/places/stages/Ground_Shape.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/places/stages/SideScroller_Miasto.h"
#include "game/save/SavedKeys.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

struct ArenaVisit {
    Play play;
    MyFunction& board = *MyFunction::Shared();

    // Returns false if the start fails or no active player is in the loaded arena within 8
    // seconds. The zone is reached before the ship's UI goes, and the flight is started from the
    // callback given to UnloadUI.
    bool Enter(int zone = 1) {
        if (!BeginAboard(play)) return false;
        ReachZone(zone);
        GameMenager::instance->MyShipScenLoader->UnloadUI([] { GameMenager::instance->StartGryLataJakUfo(); });
        return play.RunUntil([&] { return Scenes::IsLoaded("Arena_Na_Planecie") && board.Player && board.Player->Active(); }, 8);
    }
    void BeatAll() {
        // Walks a copy of the list, so that a death may change EnemyList in the middle of the
        // loop; empty references are skipped.
        for (const Ref<Object>& enemy : std::vector(board.EnemyList)) {
            DamageInfo end;
            end.Damage = 1000;
            if (enemy) enemy->Get<ITakeDamage>()->TakeDamage(end);
        }
    }
};
struct Arena : testing::Test, ArenaVisit {};

// Or nobody could beat who is inside.
TEST(ArenaRuins, LetHimInInEachZone) {
    for (int zone = 1; zone <= 10; ++zone) {
        ArenaVisit visit;
        Play& play = visit.play;
        ASSERT_TRUE(visit.Enter(zone));
        play.Run(1);
        Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
        Device keys(With::Keys);
        for (const Ref<DungeonCrator>& ruin : play.FindA<Arena_NaPlanecie>()->ZespamowaneDungeony) {
            const Ref<ConnectionPoint> door = ruin->object->Get<DorrSpawner>()->DrzwiT;
            ASSERT_TRUE(door) << "zone " << zone;
            const Vector2 out = door->GetDirectionVector().XY();
            // He starts 4 units outside the door and walks against its direction. With the door at
            // x = 10 and out = (1, 0) he starts at 14; once he is at 8 the point asked about is
            // 9.5, so he has to be well past the threshold.
            Captain()->Get<Body>()->SetPosition(door->object->Position().XY() + out * 4);
            keys.Steer(-1 * out);
            EXPECT_TRUE(play.RunUntil([&] { return door->RoomSkr->Contains(Captain()->Position().XY() + out * 1.5f); }, 4)) << "zone " << zone << ", by " << door->object->name << " of " << ruin->object->name;
            keys.Steer({});
            play.Run(0.5f);
            if (zone == 1) play.Picture("arena-by-" + door->object->name);
        }
    }
}

// Below or above the door out of a narrow room lies a wider one.
TEST(ArenaRuins, KeepTheirBackWalls) {
    Play play("Arena_Na_Planecie");
    const Ref<Arena_NaPlanecie> place = play.FindA<Arena_NaPlanecie>();
    place->StartGenerowanieMiejsca(0, 13);
    play.Run(0.5f);
    for (const Ref<DungeonCrator>& ruin : place->ZespamowaneDungeony) {
        const ConnectionPoint& door = *ruin->object->Get<DorrSpawner>()->DrzwiT;
        const Vector2 outside = door.object->Position().XY() + door.GetDirectionVector().XY() * 5;
        for (const Ref<TloForDestr>& plate : ruin->object->GetAllBelow<TloForDestr>()) {
            // The circle reaches outwards from the door: with the door at (0, 0) and out = (0, -1)
            // its centre is (0, -5), so a plate at (0, -4) must be solid, and one exactly at the
            // door, 5 away, isn't asked about.
            if (Distance(plate->object->Position().XY(), outside) < 5) EXPECT_TRUE(plate->Kol->Enabled()) << ruin->object->name;
        }
    }
}

TEST_F(Arena, HasTwoRuinsOnFlatGround) {
    ASSERT_TRUE(Enter());
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("Arena"); }, 8));
    play.Run(4);
    play.Picture("arena");
    const Arena_NaPlanecie& place = *play.FindA<Arena_NaPlanecie>();
    const auto isLedTo = [](const Ref<DungeonCrator>& ruin) { return PointerManager::instance->IsThisTargetOnTheList(ruin->object->Get<DorrSpawner>()->DrzwiT->object); };
    EXPECT_EQ(std::ranges::count_if(place.ZespamowaneDungeony, isLedTo), 1) << "there he gets in";
    // Has to stop the test on failure, as the loop below reads indices 0 to 4.
    ASSERT_EQ(place.ZespamowaneGroundShapes.size(), 5u);
    for (size_t i = 1; i < 5; ++i) {
        const Vector3 end = place.ZespamowaneGroundShapes[i - 1]->Koniec->Position(), next = place.ZespamowaneGroundShapes[i]->object->Position();
        EXPECT_NEAR(Distance(end, next), 0, 0.01f) << i;
    }
    EXPECT_GT(board.EnemyList.size(), 2u);
    EXPECT_GT(board.Player->Position().y, 0);   // he stands on it
}

// Over the ships of the list, and home. The route's progress is another thing.
TEST_F(Arena, LeadsOnToTheShipsOfItsList) {
    ASSERT_TRUE(Enter());
    PlayerData& data = *DataCr::instance->InstDataKlas;
    const int level = data.Level, sector = DataCr::instance->LoadInt(SavedKeys::LastSector);
    int ships = 0;
    play.Run(3);
    BeatAll();
    for (int seconds = 0; seconds < 200 && !Scenes::IsLoaded("MyShip"); ++seconds) {
        play.Run(1);
        Ref<Kosmos_ObcyStatekPiracki> ship = play.FindA<Kosmos_ObcyStatekPiracki>();
        // The ship can be found before the player is out, so such a round is skipped and the ship
        // not yet counted.
        if (!ship || !board.Player || !board.Player->Active()) continue;
        ++ships;
        play.Run(0.5f);
        play.Picture("listed-" + std::to_string(ships));
        ship->LevelSkonczony();
        // Waits until the finished ship is gone; the next round could otherwise find it again and
        // count it twice.
        play.RunUntil([&] { return !ship; }, 5);
    }
    EXPECT_TRUE(Scenes::IsLoaded("MyShip"));
    EXPECT_GE(ships, 1);
    EXPECT_EQ(data.Level, level);
    EXPECT_EQ(DataCr::instance->LoadInt(SavedKeys::LastSector), sector);
}

// The view moves on by itself, and the lander with it.
TEST(City, FliesOn) {
    Play play("City");
    play.Run(2);
    play.Picture("city");
    const SideScroller_Miasto& place = *play.FindA<SideScroller_Miasto>();
    const float from = place.ZespamowanyStatek->Position().x;
    play.Run(2);
    // 12 units in 2 seconds, so about 6 a second, with 1 unit to spare either way.
    EXPECT_NEAR(place.ZespamowanyStatek->Position().x - from, 12, 1);
}
