#include <gtest/gtest.h>

#include <algorithm>

#include "engine/tiles/Grid.h"
#include "engine/render/Camera.h"
#include "game/planet/GridData.h"
#include "game/planet/GridManager.h"
#include "game/planet/OB_ObiektyZespamowane.h"
#include "game/planet/ObiektZapisywalny.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/planet/building/PlacmentSystem.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "tests/support/Play.h"

struct Building : testing::Test {
    Play play{"Building"};
    Ref<Object> pointer;
    Building() {
        play.Run(0.5f);
        pointer = play.Find("Building/Pointer");
    }
    void Point(Vector3 at) {
        pointer->SetPosition(at);
        play.Run(0.1f);
    }
};

TEST_F(Building, StandsWhereItFindsGroundAndIsRemembered) {
    Ref<MyPlaceManager> manager = MyPlaceManager::Instance;
    Vector3 spot = *std::ranges::max_element(*SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia(), {}, &Vector3::y);
    manager->StartPlacment("Tree");
    Point(spot + Vector3(0, 8));
    EXPECT_FALSE(manager->CanIPlaceStructure()) << "in the air";
    play.Picture("building-bad");
    Point(spot + Vector3(0.7f, 0.4f));
    EXPECT_TRUE(manager->CanIPlaceStructure());
    play.Picture("building-good");
    Ref<Object> tree = manager->PlaceStructure(true);
    ASSERT_TRUE(tree);
    EXPECT_EQ(tree->Position(), spot);
    EXPECT_LT(tree->LocalScale().x, 0.1f) << "it grows";
    play.Run(2);
    EXPECT_NEAR(tree->LocalScale().x, 1, 0.001f);
    EXPECT_FALSE(manager->Placing());
    Ref<OB_ObiektyZespamowane> registry = Assets::Find<OB_ObiektyZespamowane>("Building/Buildings");
    EXPECT_EQ(registry->ComposeObiekty[0]->Name, tree->Get<ObiektZapisywalny>()->Name());

    manager->StartPlacment("Tree");
    Point(spot);
    EXPECT_FALSE(manager->PlaceStructure(true)) << "there stands one already";
    EXPECT_EQ(registry->IleTakichJest("Tree"), 1);
}

TEST_F(Building, ThingsThatTakeCellsDontOverlap) {
    Ref<PlacmentSystem> system = PlacmentSystem::Instance;
    Ref<Grid> grid = GridManager::instance->grid;
    auto put = [&](int id, Cell cell) {
        system->StartPlacment(id);
        Point(grid->CellCenter(cell));
        system->PlaceStructure();
        return system->objectPlacer->placedObjects.size();
    };
    EXPECT_EQ(put(2, {20, 50}), 1u);
    EXPECT_EQ(put(1, {22, 50}), 1u);
    EXPECT_EQ(put(1, {23, 50}), 2u);
    system->StartRemoving();
    Point(grid->CellCenter({21, 50}));
    EXPECT_TRUE(system->CanIPlaceStructure());
    system->PlaceStructure();
    EXPECT_FALSE(system->objectPlacer->placedObjects[0]);
    EXPECT_EQ(put(1, {22, 50}), 3u);
}

TEST_F(Building, ThePointerFollowsTheFinger) {
    Vector3 before = pointer->Position();
    Vector2 finger = Camera::Main()->WorldToScreen(before + Vector3(1, 1)).XY();
    play.Drag(finger, Camera::Main()->WorldToScreen(before + Vector3(7, 4)).XY());
    EXPECT_NEAR(pointer->Position().x, before.x + 6, 0.2f);
    EXPECT_NEAR(pointer->Position().y, before.y + 3, 0.2f);
}
