/*
 * Sends grids through the text codec and back to see what survives, then hands it damaged texts,
 * which it must answer by throwing.
 */
#include <gtest/gtest.h>

#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "engine/object/Record.h"
#include "game/planet/visit/MiningPlanetGridCodec.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/records/PlanetCell.h"
#include "game/save/records/PlayerData.h"

static GridPlacement At(Cell position, std::vector<PlanetCell::Rodzaj> layers) {
    Shared<PlanetCell> cell = New;
    cell->warstwy = New;
    *cell->warstwy = std::move(layers);
    return {position, PlacmentData({position}, 0, 0, cell)};
}

TEST(MiningPlanetGrid, ComesBackAsItWasPacked) {
    using enum PlanetCell::Rodzaj;
    List<GridPlacement> grid = New;
    *grid = {At({1, 2}, {DrugiPlanZiemia, Ziemia}), At({5, 5}, {}), At({-3, 7}, {Kamien})};
    // Refers to the cell that the grid shares, so the changes below are in the grid before it is
    // encoded.
    PlanetCell& first = *grid[0].Data.ObiektKomorki;
    first.Resource = Shared<IleResourcow>::New(Zasoby::Gems, 0);
    first.Ukryty = false;
    first.Life = 2;
    first.SetPozWSwiecie({3.5f, 6, 0});
    List<GridPlacement> back = MiningPlanetGridCodec::Decode(MiningPlanetGridCodec::Encode(grid));
    ASSERT_EQ(back->size(), 2u) << "what has no layer is no cell";
    PlanetCell& again = *back[0].Data.ObiektKomorki;
    // The middle placement is dropped, so the third moves up to index 1. Its negative x must
    // survive.
    EXPECT_EQ(back[1].Position(), Cell(-3, 7));
    EXPECT_EQ(again.PozycjaNaGridzie(), Cell(1, 2));
    EXPECT_EQ(*again.warstwy, *first.warstwy);
    EXPECT_EQ(again.Resource->Typ, Zasoby::Gems);
    EXPECT_EQ(again.PozWSwiecie(), first.PozWSwiecie());
    // Ukryty was never touched on the second cell and must come back true, so both values of the
    // flag are covered.
    EXPECT_TRUE(!again.Ukryty && again.Life == 2 && back[1].Data.ObiektKomorki->Ukryty);
}

TEST(MiningPlanetGrid, DamagedTextsAreRefused) {
    // Writes each number as its four raw bytes, then zips and encodes them, so that damage can be
    // placed inside a text that still unpacks.
    auto packed = [](std::initializer_list<int> numbers, std::string tail = "") {
        std::string bytes;
        for (int number : numbers) bytes.append(reinterpret_cast<const char*>(&number), 4);
        return ToBase64(Gzip(bytes + tail));
    };
    // The first number has to be 1 and the second counts the cells, so 2 at the front, a count of
    // -1, or one cell whose data break off must throw. The length 7 is given because a plain C
    // string would end at the first zero byte.
    for (const std::string& text : {packed({2, 0}), packed({1, -1}), packed({1, 1000001}), packed({1, 1, 0, 0}), packed({1, 1, 0, 0, 0, 0, 0, 0, 0, 0}, std::string("\0\0\0\0\0\0\x07", 7)),
                                    std::string("no base64 at all!"), ToBase64("no gzip")}) {
        EXPECT_ANY_THROW(MiningPlanetGridCodec::Decode(text)) << text;
    }
    // A count of zero gives an empty grid, and bytes left over after the last cell are no error.
    EXPECT_EQ(MiningPlanetGridCodec::Decode(packed({1, 0}, "more"))->size(), 0u);
}
