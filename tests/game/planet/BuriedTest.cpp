/*
 * Both tests land on a planet and take cells out of its ground with UsunKomorke, one to see what
 * becomes of scattered finds, the other to see what a wasp nest lets out. After each dig they let
 * the game run for a tenth of a second before looking, since the outcome is expected only once the
 * game has had time to react. Whatever is counted is read afresh each time, so the numbers are
 * totals at that moment and not differences.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <tuple>
#include <vector>

#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/planet/garden/GroundPlants.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/Kratery.h"
#include "tests/support/Way.h"

// Old things lie in the ground, each in cells of its own, the same ones at every visit, and go when somebody digs there.
TEST(Kratery, LieInTheGroundUntilItIsDug) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    play.Run(0.5f);
    const Ref<Kratery> buried = play.FindA<Kratery>();
    ASSERT_TRUE(buried);
    for (const Ref<Object>& one : buried->Zespamowane) {   // what is more than pebbles lies apart from ore
        const Ref<SpriteRenderer> picture = one->FindChild("Picture")->Get<SpriteRenderer>();
        // The first sprite in the list marks the pebbles, which may overlap ore; a find with
        // another sprite goes on to the check below.
        if (picture->sprite == one->Get<LosujSprajta>()->ListaSprajtow[0]) continue;
        const Bounds covered = picture->WorldBounds();
        for (const auto& [at, deposit] : buried->tilemapControl->ZespamowanySprajtZResourcem) EXPECT_FALSE(covered.Contains(deposit->Position())) << at.x << ' ' << at.y;
    }
    // Entries whose object is gone are skipped, so the size of the result counts the living, while
    // Zespamowane.size() counts entries. Comparing two results compares place, picture and order.
    auto all = [&] {
        std::vector<std::tuple<float, float, int>> found;
        for (const Ref<Object>& one : buried->Zespamowane) {
            if (one) found.emplace_back(one->Position().x, one->Position().y, one->FindChild("Picture")->Get<SpriteRenderer>()->sprite.Id());
        }
        return found;
    };
    buried->SpamujKratery(5);
    const auto first = all();
    ASSERT_GT(first.size(), 8u);
    buried->SpamujKratery(5);
    EXPECT_EQ(all(), first);

    TilemapControl& earth = *buried->tilemapControl;
    std::set<std::tuple<int, int>> covered;
    for (const Ref<Object>& one : buried->Zespamowane) {
        for (const Cell& at : one->Get<UsuwajNaDestrukcjieCeli>()->PozCeliNaGridzie) {
            // insert reports false for a cell that is already in the set, so this fails as soon as
            // two finds share one.
            EXPECT_TRUE(covered.insert({at.x, at.y}).second);
            EXPECT_TRUE(earth.GridCellsDict.Contains(at));
        }
    }
    const Ref<Object> one = buried->Zespamowane.front();
    // Losing a single cell, here the last of its list, must be enough to remove the whole find.
    earth.UsunKomorke(one->Get<UsuwajNaDestrukcjieCeli>()->PozCeliNaGridzie.back(), false);
    play.Run(0.1f);
    EXPECT_FALSE(one);
    EXPECT_EQ(all().size(), first.size() - 1);
    Actions::ZmianaKoloruZiemi.Raise(Color::White);   // forgets it
    // Now the list itself is one shorter, not just the count of living entries.
    EXPECT_EQ(buried->Zespamowane.size(), first.size() - 1);
}

TEST(WaspNest, LetsTwoOutIntoEachCellThatIsDugBesideIt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play) && StepOut(play));
    TilemapControl& earth = *GeneratorPlanety::instance->TmapContrZiemia;
    const Cell sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    Cell deep;
    for (const auto& [cell, data] : earth.GridCellsDict) {
        // Ground on all four sides is needed because the digs below start from neighbouring cells
        // that must still be there. The loop does not stop at a match, so the last one wins.
        if (std::ranges::all_of(sides, [&, at = cell](Cell side) { return earth.GridCellsDict.Contains(at + side); })) deep = cell;
    }
    const Ref<Object> nest = Copy(Templates::Find("Planets/WaspNest"), MyGlobalGrid::Instance->grid->CellToWorld(deep));
    const auto dig = [&](Cell cell) {   // who is out then
        earth.UsunKomorke(cell, false);
        play.Run(0.1f);
        return std::ranges::count_if(MyFunction::Shared()->EnemyList, [](const Ref<Object>& one) { return one && one->Active() && one->name == "Wasp(Clone)"; });
    };
    EXPECT_EQ(dig(deep + sides[0]), 2);
    // Two from the first side and two from this one make four.
    EXPECT_EQ(dig(deep + sides[3]), 4);
    // Digging out the nest's own cell removes the nest and lets nobody else out, so the total
    // stays at four.
    EXPECT_EQ(dig(deep), 4);
    EXPECT_FALSE(nest);
}
