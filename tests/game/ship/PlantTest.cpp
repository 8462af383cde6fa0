/*
 * Lets the ship run for simulated minutes and checks how a vine grows, dries, is trimmed, bears
 * fruit, survives saving and shares rooms with its neighbours. The tests change the world (stores,
 * captain's position, clock, saved values), let it run, then compare the plant's state with what
 * it was before. Where a certain shape of plant is needed, it is written into the save under the
 * room's saved name, and Initialize then reads it from there, so the writing has to come first.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "engine/scene/ObjectFile.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/plants/ShipPlantGrowthScheduler.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

namespace {

// A fresh game aboard the ship for each test. The helpers look everything up in the running scene,
// so they work once SetUp has succeeded.
class Vine : public testing::Test {
protected:
    Play play;
    // A fatal failure here makes gtest skip the test body, so no test goes on to look for a
    // chamber that isn't there.
    void SetUp() override { ASSERT_TRUE(BeginAboard(play)); }
    RoomPlantGrowth& chamber() { return *play.Find("KomoraRozkwitu")->Get<RoomPlantGrowth>(); }
    ZasobyNaStatku& stock() { return *ZasobyNaStatku::instance; }
    // Beside the seed he waters the plant from the ship's stores, as long as there is water in
    // them. The offset puts him next to the node instead of on it.
    void StandAtTheSeed() { MyFunction::Shared()->Player->SetPosition(chamber().GetNodePosition(chamber().GetSeedCellIndex()) + Vector3(1, 0.5f)); }
    // Saves the game, then lets a second component on a new object initialize itself from the same
    // room and save record. The chamber's own plant stays in the scene, so the result shows what
    // was read back and not what was still in memory.
    RoomPlantGrowth& SavedAndLoaded() {
        DataCr::instance->SaveZmienne(true);
        const Ref<Object> room = chamber().object;
        const Ref<Room> its = room->Get<Room>();
        const Ref<ObiektZapisywalny> saved = room->Get<ObiektZapisywalny>();
        RoomPlantGrowth& again = *Object::Create("Again")->Add<RoomPlantGrowth>();
        again.Initialize(its, saved, nullptr, play.FindA<MyShip_Spamer>()->Grid_Mapa, false);
        return again;
    }
    // The seed counts as a cell, so a plant that hasn't grown yet gives 1.
    static size_t Cells(const RoomPlantGrowth& plant) { return plant.State().OccupiedCells.size(); }
};

}

TEST_F(Vine, GrowsWhileItIsWateredAndCreepsIntoTheNextRooms) {
    EXPECT_EQ(Cells(chamber()), 1u);
    play.Find("Kuchnia")->SetActive(false);   // else the fruits end in its pot
    stock().DodajZasobDoSkrzyni(Zasoby::Water, 60);
    StandAtTheSeed();
    play.Run(120);
    play.Picture("vine-2-minutes");
    EXPECT_GT(Cells(chamber()), 4u);
    play.Run(480);
    play.Picture("vine-10-minutes");
    size_t rooms = 0;
    // Each room has a growth component of its own, so a vine that crept through a door shows up as
    // a second one with a plant.
    for (const Ref<RoomPlantGrowth>& plant : FindAll<RoomPlantGrowth>(false)) rooms += plant->HasPlant();
    EXPECT_GE(rooms, 2u);
    EXPECT_GT(stock().IleTegoMamWZasobach(Zasoby::SpaceOwoc2), 0);
    // Ten minutes at a unit each take about 10 of the 60, which leaves 50; the limit of 45 allows
    // some slack.
    EXPECT_GT(stock().IleTegoMamWZasobach(Zasoby::Water), 45);   // a unit a minute, however long he stays
    const size_t grown = Cells(chamber());
    const Vector3 branch = chamber().object->PointToWorld(chamber().GetCellCenter(chamber().State().OccupiedCells[1]));
    // A cut that reaches no branch returns 0 and removes nothing.
    EXPECT_EQ(chamber().CutAtWorldPosition(branch + Vector3(0, 50), 1), 0);
    // Even with a radius of 0 the cell under the point is hit. The result counts the cells that
    // this chamber loses, which can be more than the one that was hit.
    const int cut = chamber().CutAtWorldPosition(branch, 0);
    EXPECT_GT(cut, 0);
    EXPECT_EQ(Cells(chamber()), grown - static_cast<size_t>(cut));
    // gtest evaluates the message after a failure only, so log[0] isn't read from an empty log.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST_F(Vine, DriesWithoutWaterAndRecoversWithIt) {
    StandAtTheSeed();   // the stores are empty
    play.Run(320);
    // By now the water is used up. The equal count after three more minutes shows that a dry plant
    // neither grows nor, this early, loses cells.
    const size_t grown = Cells(chamber());
    EXPECT_EQ(chamber().WaterNormalized(), 0);
    play.Run(180);
    EXPECT_EQ(Cells(chamber()), grown);
    EXPECT_GT(chamber().GetWitherProgress(chamber().GetSeedCellIndex()), 0.9f);
    play.Picture("vine-dry");
    EXPECT_TRUE(chamber().object->FindChild("RoslinaUschnieta")->ActiveSelf());   // the one in the pot shows it too
    EXPECT_FALSE(Hints::Tells("VineDry")) << "he has no water";
    RestInTheHangar();
    // From here on he could water it, so the hint has a point; the checks below go through what
    // still holds it back.
    stock().DodajZasobDoSkrzyni(Zasoby::Water, 5);
    const auto told = [] { return Hints::Tells("VineDry"); };
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    // RunUntil gives false when the time runs out first, so this waits the whole ten seconds for a
    // hint that mustn't come.
    EXPECT_FALSE(play.RunUntil(told, 10)) << "nobody waters plants in a fight";
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    bool led = true;
    // The lead lasts as long as the lambda returns true. It reads led by reference, so clearing
    // the variable below ends it.
    Hints::Lead("Remarks/Holes", {play.Find("Kokpit")}, [&led] { return led; });
    EXPECT_FALSE(play.RunUntil(told, 20)) << "an arrow leads him elsewhere";
    led = false;
    const Ref<Object> gauge = chamber().object->FindChild("PlantWaterIndicator");
    const auto leads = [&] { return PointerManager::instance->IsThisTargetOnTheList(gauge); };
    // The order matters: the left side runs the game until the hint is told, and the arrow is
    // looked for after that.
    EXPECT_TRUE(play.RunUntil(told, 20) && leads());
    play.Run(3);
    // The plant is still dry here, so the arrow has to go because the hint is learnt and not
    // because its reason is gone.
    Hints::Learnt("VineDry");
    EXPECT_TRUE(play.RunUntil([&] { return !leads(); }, 10)) << "he has read it often enough";
    StandAtTheSeed();
    play.Run(6);
    EXPECT_GT(chamber().WaterNormalized(), 0.9f);
    // Watering takes the withering back completely, not just to a lower value.
    EXPECT_EQ(chamber().GetWitherProgress(chamber().GetSeedCellIndex()), 0);
    EXPECT_TRUE(chamber().object->FindChild("Roslina")->ActiveSelf());
    play.Run(60);
    EXPECT_GT(Cells(chamber()), grown);
}

TEST_F(Vine, TheCaptainTrimsItAndWhatIsCutOffWithers) {
    play.Run(150);
    RoomPlantGrowth& vine = chamber();
    ASSERT_GE(Cells(vine), 5u);
    const int second = vine.State().OccupiedCells[1];
    MyFunction::Shared()->Player->SetPosition(vine.GetNodePosition(second) + Vector3(0.3f, 0));
    play.Run(1);
    ASSERT_TRUE(DropButtonManager::instance->actions.Size() > 0);
    const PlayerStateMenager& captain = *MyFunction::Shared()->Player->Get<PlayerStateMenager>();
    ToCoNiose& hands = *MyFunction::Shared()->Player->Get<ToCoNiose>();
    // Anything carried blocks trimming, so the button has to vanish although he still stands at
    // the branch.
    hands.TakeZasoby(1, Zasoby::Wood);
    play.Run(0.6f);
    EXPECT_FALSE(DropButtonManager::instance->dropButton->object->Active()) << "with his hands full he can't";
    hands.UsuwamWszsytkoCoMam();
    play.Run(0.6f);
    DropButtonManager::instance->OnClick();
    play.Run(0.2f);
    EXPECT_TRUE(captain.IsPlantTrimming());
    // Counted after the trimming has begun but before the cut lands, so the drop belongs to this
    // one press.
    const size_t before = Cells(vine);
    play.Run(1.2f);
    play.Picture("vine-cut");
    EXPECT_LT(Cells(vine), before);
    // Far from the vine the trimming ends by itself, without a second press.
    MyFunction::Shared()->Player->SetPosition(vine.object->Position() + Vector3(-12, -10));
    play.Run(5);
    EXPECT_FALSE(captain.IsPlantTrimming());
    EXPECT_GE(Cells(vine), 1u);   // the seed stays
}

// Its branches are everywhere, and nearer to him than whatever else he can use.
TEST_F(Vine, HidesNothingFromTheCaptain) {
    play.Run(150);
    RoomPlantGrowth& vine = chamber();
    const Vector3 branch = vine.GetNodePosition(vine.State().OccupiedCells[1]);
    // The pod stands one unit to the left of the branch and he 0.3 to the right of it, so he is
    // about 1.3 from the pod along x and much nearer to the vine.
    const Ref<KomoraHibernacyjna> pod = Copy(Templates::Find("Machines/Pod"), {branch.x - 1, vine.object->Position().y, 0}, {}, vine.object)->Get<KomoraHibernacyjna>();
    play.Run(0.2f);
    pod->SetGotowaDoODbioru();
    MyFunction::Shared()->Player->SetPosition(branch + Vector3(0.3f, 0));
    play.Run(1);
    EXPECT_TRUE(pod->BedzieSieOtwierac);
    play.Run(6);   // he steps aside for whoever climbs out
    // He has been moved by the opening pod, so he is put back at the branch before the trimming is
    // looked for.
    MyFunction::Shared()->Player->SetPosition(branch + Vector3(0.3f, 0));
    EXPECT_TRUE(play.RunUntil([&] { return DropButtonManager::instance->actions.Size() > 0; }, 2)) << "then he can trim again";
}

TEST_F(Vine, BearsFruitSoonThoughTheClockWasAYearAhead) {
    play.Run(100);
    // 365 x 86,400 x 1,000,000 is 31,536,000,000,000 microseconds, far beyond 32 bits; the ll on
    // the first factor makes the whole product 64 bits wide.
    const int64_t year = 365ll * 86'400 * 1'000'000;
    // The fruit got its times from the later clock. Unless loading pulled them in, they would now
    // lie a year ahead.
    Time::SetUtcMicroseconds(Time::UtcMicroseconds() - year);
    const PlantGrowthState state = SavedAndLoaded().State();
    // std::ranges::max must not be given an empty range, so the test has to stop here if there is
    // no fruit.
    ASSERT_FALSE(state.FruitReadyAtUnix.empty());
    // Fruit times are whole seconds, the clock is in microseconds, hence the division. No fruit
    // may take longer than 480 seconds from now.
    EXPECT_LE(std::ranges::max(state.FruitReadyAtUnix), Time::UtcMicroseconds() / 1'000'000 + 480);
}

TEST_F(Vine, IsThereAgainAsItWasSaved) {
    play.Run(100);
    // A copy, taken before the save, so that nothing that happens later can change what is
    // compared.
    const PlantGrowthState before = chamber().State();
    const RoomPlantGrowth& again = SavedAndLoaded();
    EXPECT_EQ(again.State().OccupiedCells.size(), before.OccupiedCells.size());
    // With the random state restored too, growth goes on from the same point in its sequence.
    EXPECT_EQ(again.State().RandomState, before.RandomState);
    EXPECT_EQ(again.State().FruitReadyAtUnix, before.FruitReadyAtUnix);
    EXPECT_NEAR(again.State().WaterAmount, before.WaterAmount, 0.1f);
}

// Its chamber is picked up to be moved: what grows next door drinks through it and keeps its fruit, whether it's put back or not.
TEST_F(Vine, NextDoorLosesNothingWhileItsChamberIsMoved) {
    Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    RoomPlantGrowth& vine = chamber();
    const Ref<Room> room = vine.object->Get<Room>();
    // Entries may be null, and a point may have no partner; the first one joined to another room
    // will do.
    const auto door = std::ranges::find_if(room->ConnectionPoints, [](const auto& one) { return one && one->ConnectedConnectionPoint; });
    ASSERT_NE(door, room->ConnectionPoints.end());
    const Ref<Room> nextDoor = (*door)->ConnectedConnectionPoint->RoomSkr;
    for (const Ref<Room>& one : {room, nextDoor}) {   // both are overgrown
        const Ref<ObiektZapisywalny> saved = one->object->Get<ObiektZapisywalny>();
        RoomPlantGrowth& plant = *one->object->Get<RoomPlantGrowth>();
        std::vector<int> all(static_cast<size_t>(plant.ConnectivityCellCount()));
        // Numbers every cell from 0 up to the last, so both rooms are full and their vines touch
        // at the door.
        std::iota(all.begin(), all.end(), 0);
        place.SaveInt(saved->Nazwa + "__PlantGrowthVersion", 8);
        place.SaveListInt(saved->Nazwa + "__PlantGrowthCells", List<int>::New(all));
        place.SaveFloat(saved->Nazwa + "__PlantGrowthWater", 50);
        plant.Initialize(one, saved, play.FindA<ShipPlantGrowthScheduler>(), play.FindA<MyShip_Spamer>()->Grid_Mapa, false);
    }
    play.Run(0.5f);
    const PlantGrowthState& beyond = nextDoor->object->Get<RoomPlantGrowth>()->State();
    ASSERT_FALSE(beyond.FruitCells.empty());
    // Nothing may be dying before the move starts, or a later loss couldn't be put down to the
    // pause.
    ASSERT_TRUE(beyond.WitheringCells.empty());
    const std::vector<int> ripe = beyond.FruitReadyAtUnix;
    vine.SetPlacementPreviewPaused(true);
    play.Run(3);
    // Equal times mean that no fruit was dropped and grown anew in the meantime, which would have
    // given it a later time.
    EXPECT_EQ(beyond.FruitReadyAtUnix, ripe);
    vine.SetPlacementPreviewPaused(false);
    play.Run(0.5f);
    EXPECT_EQ(beyond.FruitReadyAtUnix, ripe);
}

// Two chambers side by side, whose vines have met at the door. The nearer seed is the other room's.
TEST_F(Vine, EachChamberDrinksFromItsOwnTank) {
    const Ref<ShipPlantGrowthScheduler> clock = play.FindA<ShipPlantGrowthScheduler>();
    const Ref<Grid> grid = play.FindA<MyShip_Spamer>()->Grid_Mapa;
    Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    // Builds a room whose plant is already grown. The values are saved under the name, and the
    // room's record gets that same name before Initialize, which would otherwise look under other
    // keys.
    auto build = [&](const char* name, float x, std::vector<int> grown, float water, float droughtSeconds) {
        const std::string key = std::string(name) + "__PlantGrowth";
        place.SaveInt(key + "Version", 8);
        place.SaveListInt(key + "Cells", List<int>::New(grown));
        place.SaveFloat(key + "Water", water);
        place.SaveInt(key + "DroughtActive", droughtSeconds > 0);
        place.SaveFloat(key + "DroughtElapsed", droughtSeconds);
        const Ref<Object> room = Copy(Templates::Find("Ship/KomoraRozkwitu"), {x, 200, 0});
        const Ref<ObiektZapisywalny> saved = room->GetOrAdd<ObiektZapisywalny>();
        saved->Nazwa = name;
        room->Add<RoomPlantGrowth>()->Initialize(room->Get<Room>(), saved, clock, grid, false);
        return room;
    };
    // A door is open when each side points to the other, so both links are set.
    auto join = [](const Ref<Object>& left, const Ref<Object>& right) {
        const Ref<ConnectionPoint> from = left->FindChild("To the right")->Get<ConnectionPoint>(), to = right->FindChild("To the left")->Get<ConnectionPoint>();
        from->ConnectedConnectionPoint = to;
        to->ConnectedConnectionPoint = from;
    };
    constexpr float Black = 400;   // s: it has begun to lose its ends
    // Cells count row by row, eight to a row: 7, 15 and 23 climb the right edge, 0, 8 and 16 the
    // left one, and 23 meets 16 at the door. From 16 it is seven steps back to 5 in its own room,
    // but one through the door and four more to the other room's 5.
    const std::vector<int> toTheRight{5, 6, 7, 15, 23}, toTheLeft{5, 4, 3, 2, 1, 0, 8, 16};   // of 8 x 4 cells

    const Ref<Object> dry = build("Dry", 100, toTheRight, 0, Black), full = build("Full", 112, toTheLeft, 10, 0);
    join(dry, full);
    play.Run(3);
    // The full neighbour doesn't save the dry plant, and the dry one doesn't drag the full one
    // down.
    EXPECT_LT(Cells(*dry->Get<RoomPlantGrowth>()), toTheRight.size());
    EXPECT_GE(Cells(*full->Get<RoomPlantGrowth>()), toTheLeft.size()) << "it has water";

    // The same pair with the water on the other side, and a drought half as long, from which the
    // plant can still recover.
    const Ref<Object> wet = build("Wet", 200, toTheRight, 10, 0), watered = build("Watered", 212, toTheLeft, 0, Black / 2);
    join(wet, watered);
    play.Run(1);
    EXPECT_TRUE(watered->FindChild("RoslinaUschnieta")->ActiveSelf());
    stock().DodajZasobDoSkrzyni(Zasoby::Water, 1);
    // Takes the single unit put into the stores just above; the water next door plays no part in
    // it.
    ASSERT_TRUE(watered->Get<RoomPlantGrowth>()->TryWaterFromShip(nullptr));
    play.Run(5);
    EXPECT_TRUE(watered->FindChild("Roslina")->ActiveSelf()) << "it has recovered";
}
