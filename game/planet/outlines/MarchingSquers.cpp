/*
 * Samples noise into `heights`, shows it as dots and fills the part above the threshold with a
 * mesh. Start does this through MyUpdateAll. Test then starts the routine Dalej, which marks
 * ground by the same threshold, drops thin pieces, splits the rest into groups and awaits
 * FindEdgePath for one border after the other. Both routines work on cellData and its dots, so
 * MyUpdateAll has to have run before Test.
 */
#include "game/planet/outlines/MarchingSquers.h"

#include <algorithm>
#include <unordered_set>

#include "engine/animation/Tween.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/OutlineShape.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(MarchingSquers, size, noiseResolution, resolution, HeightTreashold, circleParent, circlePrefab, spriteOutlinePrefab, MyUpdateAll, Test)

void MarchingSquers::Start() { MyUpdateAll(); }

void MarchingSquers::OnDestroy() {
    // The mesh was made here, so it is discarded here along with the component.
    if (mesh) Discard(mesh);
}

void MarchingSquers::MyUpdateAll() {
    // Heights come first: the dots take their grey from them and the mesh its corners.
    SetHeights();
    CreateGrid();
    CreateMesh();
}

void MarchingSquers::SetHeights() {
    // With a size of 15 this holds 16 by 16 values, of which 15 by 15 are sampled. The zeros let
    // the last squares read their right and upper corners, and close the shape there as long as
    // the threshold is above 0.
    heights.assign(static_cast<size_t>((size + 1) * (size + 1)), 0);
    for (int x = 0; x < size; ++x) {
        for (int y = 0; y < size; ++y) {
            heights[static_cast<size_t>(x * (size + 1) + y)] = PerlinNoise(noiseResolution * static_cast<float>(x), noiseResolution * static_cast<float>(y));
        }
    }
}

void MarchingSquers::CreateGrid() {
    // Walks over a copy of the list, so that destroying a dot cannot disturb the loop.
    for (Object* dot : std::vector<Object*>(circleParent->Children())) Destroy(Ref<Object>(dot));
    cellData.Resize({size, size});
    for (CellData& cell : cellData.cells) {
        Cell at = cell.PozucjaNaGridzie;
        cell.Pozycja = object->PointToWorld(Vector3(static_cast<float>(at.x), static_cast<float>(at.y)) * resolution).XY();
        float height = Height(at.x, at.y);
        cell.circkle = MakeDot(circlePrefab, circleParent, cell.Pozycja, resolution / 2, Color(height, height, height));
        cell.circkle->Pozycja = at;
    }
}

// --- The filled shape

namespace {

// Corners of a square: a lower left, b lower right, c upper right, d upper left; case 8a + 4b + 2c + d. Two corners that
// only touch across stay apart.
struct SquareCase {
    // In parts of a square, from its lower left corner; the cuts lie at the middle of a side,
    // whatever the heights are.
    std::vector<Vector2> vertices;
    std::vector<uint32_t> triangles;
};
// The triangles all run clockwise, seen with y upwards; a changed entry has to keep to that. With
// only a solid the case is 8, a small triangle at the lower left. With a and c it is 10, two
// triangles that don't meet.
const SquareCase Cases[16] = {
    {},
    {{{0, 0.5f}, {0, 1}, {0.5f, 1}}, {0, 1, 2}},
    {{{1, 1}, {1, 0.5f}, {0.5f, 1}}, {0, 1, 2}},
    {{{0, 0.5f}, {0, 1}, {1, 1}, {1, 0.5f}}, {0, 1, 2, 0, 2, 3}},
    {{{1, 0}, {0.5f, 0}, {1, 0.5f}}, {0, 1, 2}},
    {{{0, 0.5f}, {0, 1}, {0.5f, 1}, {1, 0}, {0.5f, 0}, {1, 0.5f}}, {0, 1, 2, 3, 4, 5}},
    {{{0.5f, 0}, {0.5f, 1}, {1, 1}, {1, 0}}, {0, 1, 2, 0, 2, 3}},
    {{{0, 1}, {1, 1}, {1, 0}, {0.5f, 0}, {0, 0.5f}}, {2, 3, 1, 3, 4, 1, 4, 0, 1}},
    {{{0, 0.5f}, {0, 0}, {0.5f, 0}}, {2, 1, 0}},
    {{{0, 0}, {0.5f, 0}, {0.5f, 1}, {0, 1}}, {1, 0, 2, 0, 3, 2}},
    {{{0, 0}, {0, 0.5f}, {0.5f, 0}, {1, 1}, {0.5f, 1}, {1, 0.5f}}, {0, 1, 2, 5, 4, 3}},
    {{{0, 0}, {0, 1}, {1, 1}, {1, 0.5f}, {0.5f, 0}}, {0, 1, 2, 0, 2, 3, 4, 0, 3}},
    {{{0, 0}, {1, 0}, {1, 0.5f}, {0, 0.5f}}, {0, 3, 2, 0, 2, 1}},
    {{{0, 0}, {0, 1}, {0.5f, 1}, {1, 0.5f}, {1, 0}}, {0, 1, 2, 0, 2, 3, 0, 3, 4}},
    {{{1, 1}, {1, 0}, {0, 0}, {0, 0.5f}, {0.5f, 1}}, {0, 1, 4, 1, 3, 4, 1, 2, 3}},
    {{{0, 0}, {0, 1}, {1, 1}, {1, 0}}, {0, 1, 2, 0, 2, 3}},
};

}

void MarchingSquers::MarchSquer(bool a, bool b, bool c, bool d, int offsetX, int offsetY) {
    const SquareCase& one = Cases[8 * a + 4 * b + 2 * c + d];
    // Has to be taken before the corners are added: the table counts from 0 for each square. If 12
    // vertices are there already, its corner 2 becomes 14.
    uint32_t before = static_cast<uint32_t>(mesh->vertices.size());
    for (Vector2 corner : one.vertices) {
        Vector2 at = (corner + Vector2(static_cast<float>(offsetX), static_cast<float>(offsetY))) * resolution;
        mesh->vertices.push_back({at, at, {}, {}});
    }
    for (uint32_t corner : one.triangles) mesh->triangles.push_back(before + corner);
}

void MarchingSquers::CreateMesh() {
    // Made at the first call and refilled after that, so the renderer keeps the same mesh.
    if (!mesh) mesh = object->GetOrAdd<MeshRenderer>()->mesh = Mesh::Make("Squares");
    mesh->Clear();
    auto solid = [this](int x, int y) { return Height(x, y) >= HeightTreashold; };
    for (int x = 0; x < size; ++x) {
        for (int y = 0; y < size; ++y) MarchSquer(solid(x, y), solid(x + 1, y), solid(x + 1, y + 1), solid(x, y + 1), x, y);
    }
    mesh->Changed();
}

// --- The outlines, one step after the other

static void Paint(const CellData& cell, Color color) { cell.circkle->SpriteRenderer->color = color; }

void MarchingSquers::Test() {
    // The running walk has to stop before the outlines and borders it works with are taken away.
    StopRoutines();
    if (outlines) Destroy(outlines);
    // Beside circleParent and not below it, because CreateGrid destroys everything below that.
    outlines = Object::Create("Outlines", circleParent->Parent());
    borderShapes.clear();
    StartRoutine(Dalej());
}

bool MarchingSquers::IsPartOfGroup(int x, int y) {
    if (!cellData.Used({x, y})) return false;
    // Each diagonal stands for one of the four blocks that contain the cell: (1, 1) asks for the
    // right, the upper and the upper right neighbour.
    for (Cell way : {Cell(1, 1), Cell(-1, -1), Cell(1, -1), Cell(-1, 1)}) {
        if (cellData.Used({x + way.x, y}) && cellData.Used({x, y + way.y}) && cellData.Used({x + way.x, y + way.y})) return true;
    }
    return false;
}

Routine MarchingSquers::Dalej() {
    for (CellData& cell : cellData.cells) {
        cell.isUsed = Height(cell.PozucjaNaGridzie.x, cell.PozucjaNaGridzie.y) >= HeightTreashold;
        if (cell.isUsed) Paint(cell, Color(1, 0, 0));
    }
    co_await Seconds(0.2f);

    // Pointers into the cells hold across the waits because nothing here resizes the field.
    std::vector<CellData*> lone;   // thinner than two cells
    for (CellData& cell : cellData.cells) {
        if (cell.isUsed && !IsPartOfGroup(cell.PozucjaNaGridzie.x, cell.PozucjaNaGridzie.y)) lone.push_back(&cell);
    }
    // A lone cell is in no full block, so clearing it cannot break the block of another one, and a
    // single sweep is enough.
    for (CellData* cell : lone) {
        cell->isUsed = false;
        Paint(*cell, Color::White);
    }
    co_await Seconds(0.2f);

    for (const ZestawShepow& group : cellData.FindGroups()) borderShapes.push_back({cellData.FindBorderShapes(group.Shep), group.idGrupy});
    // Awaiting the inner routine finishes one outline before the next begins.
    for (size_t i = 0; i < borderShapes.size(); ++i) co_await StartRoutine(FindEdgePath(borderShapes[i]));
}

// Takes the border by value: the routine goes on over many frames and needs a copy of its own.
Routine MarchingSquers::FindEdgePath(ZestawShepow border) {
    constexpr Color Border(0, 1, 1), First(0, 0, 1), OnPath(0, 0, 0), Beyond(0, 1, 0);
    for (Cell at : border.Shep) {
        Paint(cellData[at], Border);
        co_await Seconds(0.001f);
    }
    // The leftmost cell, and the lowest among those. A group is never empty and has an outermost
    // cell, so there is one to find.
    Cell current = *std::ranges::min_element(border.Shep, {}, [](Cell at) { return std::pair(at.x, at.y); });
    Paint(cellData[current], First);
    co_await Seconds(0.5f);

    std::unordered_set<Cell> left(border.Shep.begin(), border.Shep.end());
    std::vector<Vector2> path;
    auto stepTo = [&](Cell at) {
        current = at;
        left.erase(at);
        path.push_back(cellData[at].Pozycja);
        Paint(cellData[at], OnPath);
    };
    stepTo(current);
    // Each step takes a cell out of `left`, so there can't be more steps than border cells; the
    // walk ends sooner when no neighbour is left.
    for (size_t steps = 0; steps < border.Shep.size(); ++steps) {
        std::vector<Cell> candidates;
        // Goes round counterclockwise, and the left neighbour comes both first and last, so it can
        // be among the candidates twice.
        for (Cell way : {Cell(-1, 0), Cell(-1, -1), Cell(0, -1), Cell(1, -1), Cell(1, 0), Cell(1, 1), Cell(0, 1), Cell(-1, 1), Cell(-1, 0)}) {
            Cell at = current + way;
            // The lookup below checks no bounds, so places outside the field are skipped first.
            if (!cellData.CzyMiesciSieNaGdzieis(at)) continue;
            if (left.contains(at)) {
                candidates.push_back(at);
            } else if (CellData& cell = cellData[at]; !cell.isUsed) {
                Paint(cell, Beyond);
                Ref<Object> dot = cell.circkle->object;
                // The same dot is met from several border cells, so its earlier tween ends before
                // the scale is set anew.
                Tweens::Kill(dot, true);
                dot->SetLocalScale(0.2f);
                Tweens::PunchScale(dot, {0.3f, 0.3f, 0.3f}, 0.5f);
            }
            co_await Seconds(0.002f);
        }
        if (candidates.empty()) break;
        stepTo(candidates[candidates.size() > 1 ? 1 : 0]);
    }
    if (Ref<OutlineShape> outline = CreateSpriteOutline(spriteOutlinePrefab, path)) outline->object->SetParent(outlines);
}
