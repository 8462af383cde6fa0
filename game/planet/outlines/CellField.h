#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Object;
class OutlineShape;
class SpriteRenderer;

// The dot of a cell: its colour tells what became of the cell.
class Circkle : public Component {
public:
    Cell Pozycja;                          // column and row
    Ref<::SpriteRenderer> SpriteRenderer;
    void OnPress();                        // clicked, it turns red
};

struct CellData {
    Cell PozucjaNaGridzie;                 // column and row
    Vector2 Pozycja;                       // world
    bool isUsed = false;                   // ground
    int Id = -1;                           // of its group; -1: none
    Ref<Circkle> circkle;
};

// Some cells of one group.
struct ZestawShepow {
    std::vector<Cell> Shep;
    int idGrupy = 0;
};

// A rectangle of cells that falls into groups of ground.
class CellField {
public:
    Cell size;
    std::vector<CellData> cells;           // column by column
    int IleGrup = 0;                       // groups that were found

    void Resize(Cell to);
    bool CzyMiesciSieNaGdzieis(Cell at) const { return at.x >= 0 && at.y >= 0 && at.x < size.x && at.y < size.y; }
    CellData& operator[](Cell at) { return cells[static_cast<size_t>(at.x * size.y + at.y)]; }
    bool Used(Cell at) { return CzyMiesciSieNaGdzieis(at) && (*this)[at].isUsed; }

    // Ground that hangs together is a group. Each cell learns which one is its own.
    std::vector<ZestawShepow> FindGroups();
    // Those of a group that have a neighbour which isn't in it.
    std::vector<Cell> FindBorderShapes(const std::vector<Cell>& shape) const;

private:
    std::vector<Cell> FloodFill(Cell from);   // the next group; empty when the cell has one, or isn't ground
};

// A dot below `parent`, so large and of that colour.
Ref<Circkle> MakeDot(const Ref<Object>& prefab, const Ref<Object>& parent, Vector2 place, float scale, Color color);

// A closed outline through these points of the world, made from a template with an OutlineShape. None, with an error,
// when there is no such template.
Ref<OutlineShape> CreateSpriteOutline(const Ref<Object>& prefab, const std::vector<Vector2>& vertices);
