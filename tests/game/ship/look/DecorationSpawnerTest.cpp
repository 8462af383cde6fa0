/*
 * Checks where the ship's outside decorations are put, first on a small hull drawn by hand and
 * then on a real ship that grows room by room. The hull fills a tilemap, hands it to the spawner,
 * and looks up what was spawned by name. Decorating again must give the same result, and it must
 * leave the stern alone when the bow grows. On the real ship, decorations are compared with each
 * gun and airlock after each round of building.
 */
#include <gtest/gtest.h>

#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/ship/layout/DecorationSpawner.h"
#include "game/interiors/Room.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "tests/support/Way.h"

// Two decks, the upper one shorter at both ends.
class Hull {
public:
    Hull() : map(Object::Create("Ship")->Add<Tilemap>()) {
        // With cells of 1.5 the lower deck spans x 0 to 30 and y 0 to 6, and the upper one x 9 to
        // 21 and y 6 to 12. The positions expected in the tests follow from these edges.
        map->object->Add<Grid>()->cellSize = {1.5f, 1.5f, 0};
        Fill(0, 0, 20);
        Fill(6, 4, 8);
        dresser = Copy(Templates::Find("Ship/Outside/Dresser"))->Get<DecorationSpawner>();
        dresser->TilemapStatku = map;
    }
    // Lays a deck four cells high, column by column: i / 4 is the column and i % 4 the row.
    // Fill(6, 4, 8) sets 32 cells, columns 6 to 13 and rows 4 to 7.
    void Fill(int x, int y, int width) {
        std::vector<Cell> cells;
        for (int i = 0; i < width * 4; ++i) cells.emplace_back(x + i / 4, y + i % 4);
        map->SetTiles(cells, Assets::Find<Tile>("Tiles/ShipFloor"));
    }
    // Spawned copies carry "(Clone)" after the template's name, so callers pass the bare name.
    // Gives an empty list if there are none.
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
    // The upper deck begins at x = 6 * 1.5 = 9 on top of the lower one at y = 6; the fin's origin
    // lies two cells before it.
    EXPECT_EQ(hull.Places("FinAbove")[0], Vector3(6, 6, 0));             // in the corner before the upper deck
    ASSERT_EQ(hull.Places("CornerRightAbove").size(), 1u);
    // The upper deck ends at 14 * 1.5 = 21.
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
    // Adds one column at the bow, from x = 30 to 31.5.
    hull.Fill(20, 0, 1);
    hull.dresser->SpamujOzdoby();
    for (Vector3 place : below) {
        // Only the part up to x = 12 must stay as it was; nearer the bow, edges may move with the
        // new column.
        if (place.x > 12) continue;
        std::vector<Vector3> now = hull.Places("EdgeBelow");
        EXPECT_NE(std::find(now.begin(), now.end(), place), now.end()) << place.x;
    }
}

// However the ship is built, its guns can turn, and nobody steps out of an airlock into a flame.
TEST(DecorationSpawner, KeepsOffGunsAndAirlocks) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    const std::vector<std::string> rooms{"ShipExit", "BoilRoom", "Magazyn", "KorytarzPionowy", "Dzialko", "ShipExit", "Kuchnia"};
    // Four rounds through the seven rooms. A room that finds no place is passed over, so the ship
    // may end up with fewer.
    for (size_t i = 0; i < 28; ++i) {
        ship.ProbujBudowac(rooms[i % rooms.size()]);
        play.Run(0.1f);
        const std::vector<Ref<Object>>& places = ship.MyShipSpamer->Buttons();
        if (places.empty()) continue;
        // Steps through the places in fives to vary the ship's shape while keeping it repeatable:
        // with 7 places the first rounds would pick 0, 5 and 3.
        places[i * 5 % places.size()]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.1f);
        for (const Ref<Object>& one : FindAny<DecorationSpawner>()->Zespamowane) {
            const bool engines = one->name == "Engines(Clone)", high = one->name == "Dome(Clone)" || one->name == "Dish(Clone)" || one->name == "Antenna(Clone)";
            if (!engines && !high) continue;
            Bounds shown = one->GetBelow<SpriteRenderer>()->WorldBounds();
            // Joins the bounds of all pictures of a decoration, since it may consist of several.
            // The one named "Shine" is left out, so it may overlap a gun or an airlock.
            for (const Ref<SpriteRenderer>& picture : one->GetAllBelow<SpriteRenderer>()) {
                if (picture->sprite && picture->object->name != "Shine") shown.Include(picture->WorldBounds());
            }
            for (const Ref<Room>& room : ship.MyShipSpamer->ListaZespRooms) {
                const Ref<ShipGuns::Dzialko> gun = room->object->GetBelow<ShipGuns::Dzialko>();
                // The z part of the offset cancels the gun's own z and puts in that of the
                // decoration: a gun at 2 and a centre at 5 give 2 + (5 - 2) = 5. So only x and y
                // decide.
                if (high && gun) EXPECT_FALSE(shown.Contains(gun->object->Position() + Vector3(0, 0.5f, shown.center.z - gun->object->Position().z))) << one->name << " after room " << i;
                const Ref<BuildableShipExit> exit = BuildableShipExit::Of(room);
                const Ref<ConnectionPoint> outer = exit ? exit->ExternalConnectionPoint() : nullptr;
                if (!engines || !outer) continue;
                // A point outside the airlock, two direction vectors from its outer connection,
                // where someone stepping out would be.
                const Vector3 step = outer->object->Position() + outer->GetDirectionVector() * 2;
                EXPECT_FALSE(shown.Contains({step.x, step.y, shown.center.z})) << "before an airlock after room " << i;
            }
        }
    }
}
