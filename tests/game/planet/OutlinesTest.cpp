/*
 * Each test starts a Play on "Outlines" and runs one frame before it looks up a component. The
 * grid is then filled by noise, by a click or by direct writes to its cells, and the resulting
 * groups and borders are compared with the cells they came from.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/OutlineShape.h"
#include "engine/tiles/Grid.h"
#include "game/planet/outlines/MarchingSquers.h"
#include "game/planet/outlines/MyGrid.h"
#include "tests/support/Play.h"

TEST(Outlines, GoAroundEveryGroupThatIsTwoCellsThick) {
    Play play("Outlines");
    play.Frame();
    Ref<MarchingSquers> noise = play.FindA<MarchingSquers>();
    auto outlines = [&] { return noise->object->GetAllBelow<OutlineShape>().size(); };
    noise->Test();
    // An empty `borderShapes` would match zero outlines at once, so the wait also demands that it
    // holds something.
    EXPECT_TRUE(play.RunUntil([&] { return !noise->borderShapes.empty() && outlines() == noise->borderShapes.size(); }, 60));
    for (const ZestawShepow& border : noise->borderShapes) {
        for (Cell at : border.Shep) EXPECT_TRUE(noise->IsPartOfGroup(at.x, at.y));
    }
    play.Picture("outlines");
}

TEST(Outlines, FollowTheMouse) {
    Play play("Outlines");
    play.Frame();
    Ref<MyGrid> painted = play.FindA<MyGrid>();
    Cell at(3, 3);
    bool before = painted->bigCellData[at].isUsed;
    Vector2 pixel = Camera::Main()->WorldToScreen(painted->DubbleGrid->CellCenter(at)).XY();
    play.Click(pixel);
    EXPECT_NE(painted->bigCellData[at].isUsed, before);
    // The click toggles: small cell (7, 7) has to take on the new state of big cell (3, 3),
    // whatever that was before.
    EXPECT_EQ(painted->cellData[Cell(7, 7)].isUsed, !before);
    play.Run(1);
    play.Picture("outlines-painted");

    // Two that touch across share a small cell: one outline.
    for (CellData& cell : painted->bigCellData.cells) cell.isUsed = cell.PozucjaNaGridzie == Cell(2, 2) || cell.PozucjaNaGridzie == Cell(3, 3);
    // The flags above were written directly, so groups and borders follow them only after this
    // call.
    painted->UpdateTeren();
    EXPECT_EQ(painted->ZestawBigShepow.size(), 2u);
    EXPECT_EQ(painted->borderShapes.size(), 1u);
}

TEST(Outlines, KnowTheirCellsAndSortThem) {
    Play play("Outlines");
    play.Frame();
    const Ref<MyGrid> painted = play.FindA<MyGrid>();
    const CellData& cell = painted->cellData[Cell(4, 5)];
    EXPECT_EQ(painted->GetCellDataByWorldPoz(Vector3(cell.Pozycja)), &cell);
    EXPECT_FALSE(painted->GetCellDataByWorldPoz(Vector3(cell.Pozycja) + Vector3(0.2f, 0)));
    std::vector<Cell> points{{0, 2}, {2, 2}, {1, 0}, {2, 1}, {2, 2}};
    // The second (2, 2) is dropped, and the rest run around the shape from the lowest point.
    EXPECT_EQ(MyGrid::SortBorderPoints(points), (std::vector<Cell>{{1, 0}, {2, 1}, {2, 2}, {0, 2}}));
}
