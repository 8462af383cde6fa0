#pragma once

#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class GeneratorPlanety;
class Texture;
class Tile;
class Tilemap;

// Dresses a planet's ground: moss where it was open to the sky from the first, never in holes, and layers of soil
// below, which the shader draws. The generator's events call it.
class GroundLook : public Component {
public:
    Ref<GeneratorPlanety> ground;
    Ref<Tile> soil;
    Ref<Tile> rockBed;          // soil round rock that lies in none: the shader draws its stones there
    Ref<Tilemap> corners;       // in the earth round a hole's corners, its edge runs on from one side to the next
    std::vector<Ref<Tile>> cornerTiles;   // to the upper right of a corner, and on counter-clockwise
    Ref<Tilemap> moss;
    Ref<Tile> mossTile, bareMossTile;

    Ref<Tilemap> furniture;     // of caves, here and there
    Ref<Tile> hangingTile, standingTile;
    std::vector<Ref<Tile>> dripTiles;      // that hang and that stand, where a cave is high
    Ref<Tile> ladderTile, ladderTopTile;   // in narrow shafts

    void Dress();
    void Undress();
    static bool Mossy(Cell cell);      // what lies in it hides behind the moss, unless it lies low
    static bool Free(Cell cell);       // nothing but low plants stands on its moss
    static void GiveRoom(Cell cell);   // something stands there: nothing low grows behind it
    void CellIsDestroy(Cell cell);
    void Filled(const std::vector<Cell>& earth);   // there is earth now, from the surface downwards

    void OnEnable();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    static Ref<GroundLook> Here();
    void LanderStands();
    void ShowDepths(const std::vector<int>& depths, int columns, int rows);
    void ShowGround(Cell at);
    Color32* ShownAt(Cell at);    // to write to; none outside the map
    bool Stands(Cell at) const;
    uint8_t Shown(Cell at) const; // to the shaders
    bool Walled(Cell at) const;   // behind what stands there
    void OpenWide(Cell corner, bool atOnce);   // else its wall fades
    void OpenThin(Cell from, float most, bool atOnce);
    void Open(Cell at, bool atOnce);
    void Unwall(Cell at);
    bool Sky(Cell at) const;
    bool Deep(Cell at) const;     // ground lay there, below the land's upmost cells
    Cell OnGrid(Cell at) const;   // from the map's lower left corner
    bool Inside(Cell at) const;   // the land goes on beyond
    int BelowMouth(Cell at) const;   // cells, in a narrow shaft that opens to the sky; -1: elsewhere
    bool HasLadder(Cell at) const;
    void Furnish(Cell at, bool first = false);   // what hangs or stands there goes with what holds it
    void TurnEdge(Cell corner);   // the lower left one of that cell
    void TurnEdges(Cell around);
    Ref<Texture> shownDepths, shownLevels;
    std::vector<char> deep;       // by column
    std::unordered_set<Cell> taken;   // something stands there
    std::unordered_map<Cell, float> fading;   // walls that give way to the sky, and how much is left of each
};
