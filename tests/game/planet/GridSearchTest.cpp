/*
 * Fills one rectangle of used cells in an otherwise empty grid and compares the blocks that the
 * search finds with a written list, without generating a planet.
 */
#include <gtest/gtest.h>

#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/grid/GridSerach.h"
#include "tests/support/Play.h"

TEST(GridSearch, FindsSlabsWithNothingAboveAndBelow) {
    // The grid is a square with sides of size; x, y, width and height describe the filled
    // rectangle.
    struct Case {
        const char* what;
        int size, x, y, width, height;
        std::vector<GridSerach::Block> found;
    };
    Play play;
    Ref<Object> planet = Object::Create("Planet");
    Ref<GeneratorPlanety> generator = planet->Add<GeneratorPlanety>();
    Ref<GridSerach> search = planet->Add<GridSerach>();
    search->GenerPlanetaSkr = generator;
    // Blocks are two columns wide: six columns from x = 1 split at 1, 3 and 5, and a single column
    // gives none. The last case fills columns 6 and 7 of 8, right up to the edge.
    for (const Case& c : {Case{"slab", 60, 1, 1, 6, 3, {{1, 1, 2, 3}, {3, 1, 2, 3}, {5, 1, 2, 3}}}, Case{"too tall", 60, 4, 4, 2, 11, {}},
                          Case{"one column", 60, 4, 4, 1, 3, {}}, Case{"at the end of a small grid", 8, 6, 6, 2, 2, {{6, 6, 2, 2}}}}) {
        generator->SizeGrid_X = generator->SizeGrid_Y = c.size;
        // One generator serves all cases, so cells of the previous case must go first.
        generator->GridCellsDictionary.Clear();
        for (int x = c.x; x < c.x + c.width; ++x) {
            for (int y = c.y; y < c.y + c.height; ++y) {
                Shared<PlanetCell> cell = generator->GridCellsDictionary[{x, y}] = New;
                cell->isUsed = true;
                cell->SetPozycjaNaGridzie2D({x, y});
            }
        }
        search->FindRectangles();
        EXPECT_EQ(search->foundRectangles, c.found) << c.what;
    }
}
