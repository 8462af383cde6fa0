#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/ship/layout/DecorationSpawner.h"
#include "game/ship/layout/ShipRooms.h"
#include "tests/support/Play.h"

// Two decks, the upper one shorter at both ends.
class Hull {
public:
    Hull() : map(Object::Create("Ship")->Add<Tilemap>()) {
        map->object->Add<Grid>()->cellSize = {1.5f, 1.5f, 0};
        Fill(0, 0, 20);
        Fill(6, 4, 8);
        dresser = Copy(Templates::Find("Ship/Outside/Dresser"))->Get<DecorationSpawner>();
        dresser->TilemapStatku = map;
    }
    void Fill(int x, int y, int width) {
        std::vector<Cell> cells;
        for (int i = 0; i < width * 4; ++i) cells.emplace_back(x + i / 4, y + i % 4);
        map->SetTiles(cells, Assets::Find<Tile>("Tiles/ShipFloor"));
    }
    std::vector<Vector3> Places(const std::string& name) const {
        std::vector<Vector3> places;
        for (const Ref<Object>& one : dresser->Zespamowane) {
            if (one->name == name + "(Clone)") places.push_back(one->Position());
        }
        return places;
    }

    Ref<Tilemap> map;
    Ref<DecorationSpawner> dresser;
};

TEST(DecorationSpawner, PutsEachKindWhereItBelongs) {
    Play play;
    Hull hull;
    hull.dresser->SpamujOzdoby();
    ASSERT_EQ(hull.Places("FinAbove").size(), 1u);
    EXPECT_EQ(hull.Places("FinAbove")[0], Vector3(6, 6, 0));             // in the corner before the upper deck
    ASSERT_EQ(hull.Places("CornerRightAbove").size(), 1u);
    EXPECT_EQ(hull.Places("CornerRightAbove")[0], Vector3(21, 6, 0));    // and in the one behind it
    ASSERT_EQ(hull.Places("Engines").size(), 1u);
    EXPECT_EQ(hull.Places("Engines")[0], Vector3(-3, 0, 0));
    EXPECT_EQ(hull.Places("FinBelow").size(), 0u);
    EXPECT_FALSE(hull.dresser->SO_Statku->LightSprajtStatku.empty());

    // A new room at the bow changes nothing at the stern, and nothing stands twice.
    size_t dishes = hull.Places("Dish").size(), lights = hull.dresser->SO_Statku->LightSprajtStatku.size();
    hull.dresser->SpamujOzdoby();
    EXPECT_EQ(hull.Places("Dish").size(), dishes);
    EXPECT_EQ(hull.dresser->SO_Statku->LightSprajtStatku.size(), lights);
    std::vector<Vector3> below = hull.Places("EdgeBelow");
    hull.Fill(20, 0, 1);
    hull.dresser->SpamujOzdoby();
    for (Vector3 place : below) {
        if (place.x > 12) continue;
        std::vector<Vector3> now = hull.Places("EdgeBelow");
        EXPECT_NE(std::find(now.begin(), now.end(), place), now.end()) << place.x;
    }
}
