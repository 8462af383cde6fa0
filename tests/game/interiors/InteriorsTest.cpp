/*
 * Generates pirate ships from seeds and checks how their rooms hang together: shared doors,
 * repeatable plans, locks and finds. The fixture keeps one stage and its room chain, and Build
 * generates anew on them, so a test can make many ships in a row and each has to replace the one
 * before. The tests walk the chain's lists of rooms right after a build, without running the game.
 * The wreck test leaves Build aside and calls the chain directly.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "game/common/Actions.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/interiors/dressing/ClearSpaceChecker.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/items/loot/Loot.h"
#include "game/items/loot/SpamujLootsyInGame.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "tests/support/Play.h"

// A pirate ship alone, without a captain.
struct Interior : testing::Test {
    // The order of these members matters: place is looked up in play, and chain is reached through
    // place. Both are references, so they hold only while Build goes on using the same objects.
    Play play{"Kosmos_ObcyStatek"};
    Kosmos_ObcyStatekPiracki& place = *play.FindA<Kosmos_ObcyStatekPiracki>();
    DungeonCrator& chain = *place.CreateDungeonSkr;

    void Build(GameStageType type, int seed, RodzajPrzejscia enter = RodzajPrzejscia::Statek, RodzajPrzejscia exit = RodzajPrzejscia::Statek) {
        place.Seed = seed;
        place.SetupStageData = {enter, type, exit};
        place.StartGenerowanieMiejsca(1, 1);
    }
    // Names and positions in the order the rooms were spawned. Two equal plans therefore mean the
    // same rooms, in the same order, at the same places to six decimals.
    std::string Plan() const {
        std::string plan;
        for (const Ref<Room>& room : chain.spawnedRooms) plan += room->object->name + std::to_string(room->object->Position().x) + "," + std::to_string(room->object->Position().y) + " ";
        return plan;
    }
};

// Of many ships every one can be entered by lander, and nearly all are as long as their plan.
TEST_F(Interior, CanBeEnteredWhateverTheSeed) {
    int cutShort = 0;
    constexpr int Ships = 60;
    for (int seed = 0; seed < Ships; ++seed) {
        // The three stage types take turns, while the seeds step down from a large number, so that
        // big values are tried as well as the small ones of the other tests.
        Build(static_cast<GameStageType>(seed % 3), 1987654321 - 7919 * seed);
        const DorrSpawner& entrance = *chain.object->Get<DorrSpawner>();
        ASSERT_TRUE(entrance.DrzwiT && entrance.ZespExtraRoom) << seed;
        EXPECT_NE(entrance.Kierunek, Vector2()) << seed;
        // One room for each set in the list, and one more if a chosen room comes first: five sets
        // with such a start make six. A shorter chain is tolerated for two ships of the sixty.
        const size_t planned = chain.RoomListContener->ZbioryPokoi.size() + (chain.UzyjWybranegoPokojuNaStart ? 1 : 0);
        if (chain.spawnedRoomKotytarze.size() < planned) ++cutShort;
        for (size_t i = 1; i < chain.spawnedRoomKotytarze.size(); ++i) {   // one door between two rooms, which both know
            const Room& before = *chain.spawnedRoomKotytarze[i - 1], &room = *chain.spawnedRoomKotytarze[i];
            // Stops the test on a mismatch, since the door checks below make sense only if the two
            // rooms are really joined.
            ASSERT_EQ(room.EnterConnectionPoints->ConnectedRoom.get(), &before) << seed;
            EXPECT_EQ(room.EnterConnectionPoints->Door.get(), before.ExitConnectionPoints->Door.get()) << seed << " " << room.object->name;
            EXPECT_TRUE(room.EnterConnectionPoints->Door->object->Active()) << seed << " " << room.object->name;
        }
    }
    EXPECT_LE(cutShort, 2);
}

// The same seed gives the same ship, down to what stands in it, whatever was built before.
TEST_F(Interior, IsRepeatedByItsSeed) {
    auto things = [&] {
        std::string names;
        for (const Ref<SafeAreaRandomSelector>& slot : chain.object->GetAllBelow<SafeAreaRandomSelector>(true)) {
            // Only choices that are switched on give their name, so the string tells what stands
            // in the ship and in which order the slots were found.
            for (const Ref<ClearSpaceChecker>& choice : slot->childrenBoundaries) names += choice->ObjektDoWlaczenia->ActiveSelf() ? choice->object->name + " " : "";
        }
        return names;
    };
    Build(GameStageType::PirackiStatek_Areny, 7);
    // The chain works with a number made from the seed of the place. Pinning it shows when that
    // step changes, which would turn every known seed into another ship.
    EXPECT_EQ(chain.Seed, 7037);
    const std::string plan = Plan(), dressed = things();
    // Two empty strings would be equal too, and the comparison at the end would then say nothing.
    EXPECT_FALSE(dressed.empty());
    // Another ship in between, so that the second build of 7 starts from different leftovers than
    // the first.
    Build(GameStageType::PirackiStatek_Areny, 8);
    EXPECT_NE(Plan(), plan);
    Build(GameStageType::PirackiStatek_Areny, 7);
    EXPECT_EQ(Plan(), plan);
    EXPECT_EQ(things(), dressed);
}

// Whoever wants the treasure, or wants to leave with it, has to hack a lock.
TEST_F(Interior, LocksOneDoorOfTheTreasure) {
    int treasures = 0;
    for (int seed = 1; seed < 12; ++seed) {
        Build(GameStageType::PirackiStatek_Areny, seed);
        for (const Ref<Room>& room : chain.spawnedRooms) {
            if (!room->object->name.starts_with("Treasure")) continue;
            int locked = 0, doors = 0;
            for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
                // Points that lead to no room and vertical ones do not count as doors here.
                if (!point->ConnectedRoom || point->Vertical()) continue;
                ++doors;
                locked += point->Door->AutoOpenTriger->Get<Dorr_AutoOpenTriger>()->JakOtwierac == Dorr_AutoOpenTriger::Rodzaj::CountToOpen;
            }
            // No door means no lock, one door is locked, and of two or more exactly one is. The
            // total after the loops keeps the test from passing without a single treasure room.
            EXPECT_EQ(locked, std::min(doors, 1)) << seed;
            treasures += locked;
        }
    }
    EXPECT_GT(treasures, 0);
}

// What lay in a ship before, or in one that nobody could have entered, would fall into his hands as he arrives.
TEST_F(Interior, HoldsItsOwnFindsOnly) {
    for (int seed = 1; seed < 12; ++seed) {
        Build(GameStageType::PirackiStatek_Areny, seed);
        const std::vector<Ref<LootInRooms>> places = FindAll<LootInRooms>();
        for (const Ref<LootDropHandler>& find : FindAll<LootDropHandler>()) {
            const auto close = [&](const Ref<LootInRooms>& place) { return Distance(place->object->Position(), find->object->Position()) < 2; };
            // A find has to belong to the present ship, either by hanging below the chain or by
            // lying less than 2 units from one of its loot places. Anything else was left over
            // from an earlier build.
            EXPECT_TRUE(find->object->IsBelow(*chain.object) || std::ranges::any_of(places, close)) << seed << " " << find->object->name;
        }
    }
}

TEST_F(Interior, AWreckIsBareAndNobodyHearsOfIt) {
    int told = 0;
    Event<Ref<DungeonCrator>>::Token token = Actions::CreateLootsInDungeon.Add([&](Ref<DungeonCrator>) { ++told; });
    // The flag and the room list must be set before CreateDungeon, which is called here without
    // the stage.
    chain.TrybMartwegoWraku = true;
    chain.RoomListContener = Assets::Find<RoomListContener>("Pirates/Explosive1");
    chain.CreateDungeon();
    // The handler writes to a local variable, so it has to be taken off before the test returns.
    Actions::CreateLootsInDungeon.Remove(token);
    EXPECT_EQ(told, 0);
    EXPECT_FALSE(chain.object->GetBelow<DetonatorStatku>());
    const Bounds all = chain.GetShipBoundaries(0);
    // However large the wreck is, the smallest corner of its bounds must come out at (0, 0).
    EXPECT_NEAR(all.Min().x, 0, 0.001f);
    EXPECT_NEAR(all.Min().y, 0, 0.001f);
}
