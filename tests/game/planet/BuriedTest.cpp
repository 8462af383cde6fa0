#include <gtest/gtest.h>

#include <set>
#include <tuple>
#include <vector>

#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/planet/garden/GroundPlants.h"
#include "game/planet/making/Kratery.h"
#include "game/save/Actions.h"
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
        if (picture->sprite == one->Get<LosujSprajta>()->ListaSprajtow[0]) continue;
        const Bounds covered = picture->WorldBounds();
        for (const auto& [at, deposit] : buried->tilemapControl->ZespamowanySprajtZResourcem) EXPECT_FALSE(covered.Contains(deposit->Position())) << at.x << ' ' << at.y;
    }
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
            EXPECT_TRUE(covered.insert({at.x, at.y}).second);
            EXPECT_TRUE(earth.GridCellsDict.Contains(at));
        }
    }
    const Ref<Object> one = buried->Zespamowane.front();
    earth.UsunKomorke(one->Get<UsuwajNaDestrukcjieCeli>()->PozCeliNaGridzie.back(), false);
    play.Run(0.1f);
    EXPECT_FALSE(one);
    EXPECT_EQ(all().size(), first.size() - 1);
    Actions::ZmianaKoloruZiemi.Raise(Color::White);   // forgets it
    EXPECT_EQ(buried->Zespamowane.size(), first.size() - 1);
}
