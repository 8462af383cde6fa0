/*
 * Turns the cells of a planet into a compact text and back. Encode writes a version, the number of
 * cells and then each cell as binary data, which is zipped and put into Base64. Decode undoes
 * these steps in reverse and checks version, count and layers on the way. Write and Read have to
 * agree on the order and width of each field, as nothing in the data names them.
 */
#include "game/planet/visit/MiningPlanetGridCodec.h"

#include <algorithm>

#include "engine/data/Encoding.h"
#include "game/save/records/PlanetCell.h"

namespace {

constexpr int Version = 1, MostCells = 1000000, MostLayers = 6;
// Each flag has its own bit, so one byte holds them all: a used and hidden cell is 1 + 8 = 9.
enum Flag { Used = 1, Unbreakable = 2, Undiggable = 4, Hidden = 8 };

// Encode uses this test for the count as well as for the writing. If the two differed, Decode
// would read too many or too few cells.
bool IsCell(const GridPlacement& placement) {
    const Shared<PlanetCell>& cell = placement.Data.ObiektKomorki;
    return cell && cell->warstwy && !cell->warstwy->empty();
}

void Write(BinaryWriter& out, const GridPlacement& placement) {
    const PlanetCell& cell = *placement.Data.ObiektKomorki;
    for (int value : {placement.PosX, placement.PosY, placement.PosZ, cell.PozycjaNaGridzie2D().x, cell.PozycjaNaGridzie2D().y}) out.Int(value);
    Vector3 place = cell.PozWSwiecie();
    for (float value : {place.x, place.y, place.z}) out.Float(value);
    out.Byte((cell.isUsed ? Used : 0) | (cell.NieRozwalalny ? Unbreakable : 0) | (cell.NieMoznaKopac ? Undiggable : 0) | (cell.Ukryty ? Hidden : 0));
    out.Int(cell.Life);
    out.Byte(static_cast<int>(cell.Jakirodzaj));
    const size_t layers = std::min<size_t>(cell.warstwy->size(), MostLayers);
    out.Byte(static_cast<int>(layers));
    // The layers at the end of the list are kept. Of eight, the first two are dropped and those
    // from index 2 on are written.
    for (size_t i = cell.warstwy->size() - layers; i < cell.warstwy->size(); ++i) out.Byte(static_cast<int>(cell.warstwy[i]));   // the outermost count
    out.Byte(cell.Resource ? 1 : 0);
    // The byte before tells Read whether type and amount follow.
    if (!cell.Resource) return;
    out.Int(cell.Resource->Typ);
    out.Int(cell.Resource->Ilosc);
}

GridPlacement Read(BinaryReader& in) {
    auto cell = Shared<PlanetCell>::New();
    // Declared one after another, the values are read in this order. As arguments of one call they
    // could be read in any order.
    int x = in.Int(), y = in.Int(), z = in.Int(), column = in.Int(), row = in.Int();
    float worldX = in.Float(), worldY = in.Float(), worldZ = in.Float();
    cell->SetPozycjaNaGridzie({x, y, z});
    cell->SetPozycjaNaGridzie2D({column, row});
    cell->SetPozWSwiecie({worldX, worldY, worldZ});
    int flags = in.Byte();
    cell->isUsed = flags & Used;
    cell->NieRozwalalny = flags & Unbreakable;
    cell->NieMoznaKopac = flags & Undiggable;
    cell->Ukryty = flags & Hidden;
    cell->Life = in.Int();
    cell->Jakirodzaj = static_cast<PlanetCell::Rodzaj>(in.Byte());
    int layers = in.Byte();
    // Write puts down six at most, so a larger number means broken data and is refused before any
    // layer is read.
    if (layers > MostLayers) throw std::runtime_error("Invalid mining planet layers.");
    cell->warstwy = New;
    for (int i = 0; i < layers; ++i) cell->warstwy->push_back(static_cast<PlanetCell::Rodzaj>(in.Byte()));
    if (in.Byte()) {
        cell->Resource = New;
        cell->Resource->Typ = static_cast<Zasoby::ItemType>(in.Int());
        cell->Resource->Ilosc = in.Int();
    }
    return {Cell(x, y, z), PlacmentData({Cell(x, y, z)}, 0, 0, cell)};
}

}

std::string MiningPlanetGridCodec::Encode(const List<GridPlacement>& grid) {
    // Eight numbers of 4 bytes, the flags, 4 bytes of life, kind and layer count make 39; six
    // layers, the resource mark and its two numbers bring it to 54. The 8 bytes in front are
    // version and count.
    constexpr size_t Longest = 54;   // bytes of a cell
    BinaryWriter out(8 + Longest * grid->size());
    out.Int(Version);
    out.Int(static_cast<int>(std::count_if(grid->begin(), grid->end(), IsCell)));
    for (const GridPlacement& placement : *grid) {
        if (IsCell(placement)) Write(out, placement);
    }
    return ToBase64(Gzip(out.Take()));
}

List<GridPlacement> MiningPlanetGridCodec::Decode(std::string_view packed) {
    const std::string data = Gunzip(FromBase64(packed));
    BinaryReader in(data);
    if (in.Int() != Version) throw std::runtime_error("Unsupported mining planet grid version.");
    int count = in.Int();
    // Checked before anything is reserved or read, because the count comes straight from the saved
    // text.
    if (count < 0 || count > MostCells) throw std::runtime_error("Invalid mining planet cell count.");
    List<GridPlacement> grid = New;
    // A cell without layers and resource takes 40 bytes, the least possible. From 4000 bytes at
    // most 100 cells are reserved, even if the count says a million.
    grid->reserve(std::min(static_cast<size_t>(count), data.size() / 40));   // no more than the data can hold
    for (int i = 0; i < count; ++i) grid->push_back(Read(in));
    return grid;
}
