/*
 * Lets the user draw ground in large cells and outlines it on a grid twice as fine. Start builds
 * both fields and fills the large one from noise; a click in Update flips one large cell. Both end
 * in UpdateTeren, which derives the small cells from the large ones, groups them and replaces the
 * outlines. The small field is thus a result: what is written into it lasts until the next
 * UpdateTeren.
 */
#include "game/planet/outlines/MyGrid.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"

DESCRIBE(MyGrid, DubbleGrid, sizeX, sizeY, noiseResolution, resolution, HeightTreashold, circleParent, circlePrefab, spriteOutlinePrefab, UpdateTeren)

static void Paint(const CellData& cell, Color color) { cell.circkle->SpriteRenderer->color = color; }

void MyGrid::Start() {
    // Grid cells as large as those of bigCellData let Update use WorldToCell's answer as an index
    // into that field.
    DubbleGrid->cellSize = {2 * resolution, 2 * resolution, 0};
    // The offset puts large cell n at small cell 2n + 1: number 3 lies at 7. An odd size is
    // rounded down, so 15 small columns carry 7 large ones.
    CreateGrid(bigCellData, {sizeX / 2, sizeY / 2}, 2 * resolution, {resolution, resolution}, DubbleGrid->object, 0.9f * resolution);
    CreateGrid(cellData, {sizeX, sizeY}, resolution, {}, circleParent, 0.3f * resolution);
    for (CellData& cell : bigCellData.cells) {
        float height = PerlinNoise(noiseResolution * static_cast<float>(cell.PozucjaNaGridzie.x), noiseResolution * static_cast<float>(cell.PozucjaNaGridzie.y));
        cell.isUsed = height >= HeightTreashold;
        Paint(cell, cell.isUsed ? Color(1, 0, 1, 0.1f) : Color(height, height, height));
    }
    UpdateTeren();
}

void MyGrid::CreateGrid(CellField& field, Cell size, float cell, Vector2 offset, const Ref<Object>& parent, float scale) {
    field.Resize(size);
    for (CellData& one : field.cells) {
        Vector2 local = Vector2(static_cast<float>(one.PozucjaNaGridzie.x), static_cast<float>(one.PozucjaNaGridzie.y)) * cell + offset;
        one.Pozycja = object->PointToWorld(local).XY();
        one.circkle = MakeDot(circlePrefab, parent, one.Pozycja, scale, Color(1, 1, 1, 0.1f));
        one.circkle->Pozycja = one.PozucjaNaGridzie;
    }
}

void MyGrid::Update() {
    if (!Input::WentDown(MouseButton::Left)) return;
    Cell at = DubbleGrid->WorldToCell(Camera::Main()->ScreenToPlane(Input::Pointer()));
    // Clicks beside the field end here, before the unchecked lookup.
    if (!bigCellData.CzyMiesciSieNaGdzieis(at)) return;
    CellData& cell = bigCellData[at];
    cell.isUsed = !cell.isUsed;
    Paint(cell, Color::White);
    Ref<Object> dot = cell.circkle->object;
    // Ends the tween of an earlier click, so that quick clicks start again from the small size.
    Tweens::Kill(dot, true);
    dot->SetLocalScale(0.6f * resolution);
    Tweens::Scale(dot, 0.9f * resolution, 0.5f).SetEase(Ease::OutBack);
    UpdateTeren();
}

void MyGrid::UpdateTeren() {
    Log::Message("UpdateTeren");
    // The last run left colours and shrunken dots behind, so every small cell starts afresh.
    for (CellData& cell : cellData.cells) {
        cell.isUsed = false;
        cell.circkle->object->SetLocalScale(0.3f * resolution);
        Paint(cell, Color(1, 1, 1, 0.1f));
    }
    ZestawBigShepow = bigCellData.FindGroups();
    // The middle of a large cell lies on a small one: the three by three about it are ground.
    for (const CellData& big : bigCellData.cells) {
        if (!big.isUsed) continue;
        // Large cell (2, 1) has its middle at (5, 3) and covers columns 4 to 6 and rows 2 to 4.
        // Its right neighbour begins at column 6 too, so they join. Even (3, 2), which only
        // touches it across, shares small cell (6, 4): one group here, though two among the large
        // cells.
        Cell middle(big.PozucjaNaGridzie.x * 2 + 1, big.PozucjaNaGridzie.y * 2 + 1);
        for (int x = -1; x <= 1; ++x) {
            for (int y = -1; y <= 1; ++y) {
                Cell at = middle + Cell(x, y);
                // With 14 columns, the last large cell has its middle at 13 and would reach 14,
                // which is outside.
                if (!cellData.CzyMiesciSieNaGdzieis(at)) continue;
                cellData[at].isUsed = true;
                Paint(cellData[at], Color(1, 0, 1));
            }
        }
    }
    borderShapes.clear();
    for (const ZestawShepow& group : cellData.FindGroups()) borderShapes.push_back({cellData.FindBorderShapes(group.Shep), group.idGrupy});
    // Empties the list while the old outlines are destroyed. An entry has none if its template was
    // missing.
    for (const ShapeData& old : std::exchange(ZestawZespamowanychShapeData, {})) {
        if (old.ZespShape) Destroy(Ref<Object>(old.ZespShape->object));
    }
    for (const ZestawShepow& border : borderShapes) {
        const std::vector<Vector2> path = FindEdgePath(border.Shep);
        ZestawZespamowanychShapeData.push_back({path, border.idGrupy, CreateSpriteOutline(spriteOutlinePrefab, path)});
    }
}

const CellData* MyGrid::GetCellDataByWorldPoz(Vector3 position) const {
    // Compares floats exactly, so it finds a cell by a position taken from its Pozycja, not by one
    // nearby. The pointer leads into cellData and holds until that is resized.
    const auto found = std::ranges::find(cellData.cells, position.XY(), &CellData::Pozycja);
    return found == cellData.cells.end() || position.z != 0 ? nullptr : &*found;
}

std::vector<Cell> MyGrid::SortBorderPoints(std::vector<Cell>& points) {
    if (points.size() < 2) return points;
    // The lowest point, the leftmost of several. Seen from it no other lies below, so the angles
    // run from 0 to less than pi.
    const Cell lowest = *std::ranges::min_element(points, {}, [](Cell at) { return std::pair(at.y, at.x); });
    // This reorders the caller's list as well. Points at the same angle have no set order among
    // them.
    std::ranges::sort(points, {}, [lowest](Cell at) { return std::atan2(static_cast<float>(at.y - lowest.y), static_cast<float>(at.x - lowest.x)); });
    std::vector<Cell> once;
    for (Cell at : points) {
        if (std::ranges::find(once, at) == once.end()) once.push_back(at);
    }
    return once;
}

// Along the border, from its lowest cell at the left: the first neighbour that is left, beginning below. Green dots show
// where it began and what it passed outside.
std::vector<Vector2> MyGrid::FindEdgePath(const std::vector<Cell>& border) {
    constexpr Color Border(0, 0, 0), Passed(0, 1, 0);
    std::unordered_set<Cell> left(border.begin(), border.end());
    std::vector<Vector2> path;
    Cell current = *std::ranges::min_element(border, {}, [](Cell at) { return std::pair(at.x, at.y); });
    for (Cell at : border) Paint(cellData[at], Border);
    Paint(cellData[current], Passed);
    // Each round removes a cell from `left`, so the walk ends. It doesn't turn back: cells in a
    // side branch it passed by stay out of the path.
    for (bool found = true; found;) {
        left.erase(current);
        path.push_back(cellData[current].Pozycja);
        found = false;
        // Around a block of three by three this goes (0, 0), (1, 0), (2, 0), (2, 1), (2, 2), (1,
        // 2), (0, 2), (0, 1): counterclockwise, without the middle, which is no border cell.
        for (Cell way : {Cell(0, -1), Cell(1, -1), Cell(1, 0), Cell(1, 1), Cell(0, 1), Cell(-1, 1), Cell(-1, 0), Cell(-1, -1)}) {
            Cell at = current + way;
            if (left.contains(at)) {
                current = at;
                found = true;
                break;
            }
            // Visited border cells and inner ground are still used, so they aren't marked as
            // passed.
            if (!cellData.CzyMiesciSieNaGdzieis(at) || cellData[at].isUsed) continue;
            Paint(cellData[at], Passed);
            cellData[at].circkle->object->SetLocalScale(0.2f);
        }
    }
    return path;
}
