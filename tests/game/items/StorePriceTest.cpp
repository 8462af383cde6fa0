/*
 * Checks the price of a store part against a table while rooms are added one at a time. Each turn
 * reads the price first and adds a room afterwards, so the first row is for none standing.
 */
#include <gtest/gtest.h>

#include "game/items/store/SO_StoreShipPart.h"
#include "game/save/OB_ObiektyZespamowane.h"

// What the next room of a kind costs, by how many of it stand.
TEST(RoomPrices, GrowWithTheNumberOfRooms) {
    OB_ObiektyZespamowane standing;
    SO_StoreShipPart part;
    part.OB_ObiektyZespamowane = Ref<OB_ObiektyZespamowane>(&standing);
    part.PriceSet_Podstawowa.ItemsList = {{Zasoby::Ruda, 10}, {Zasoby::Wood, 3}};
    part.DodatkowaCenaDoPrzemnazania = {Zasoby::MetalJunk, 2};
    part.DodatkowaCenaDoPrzemnazania2 = {Zasoby::BuildingTokens, 1};
    part.DodatkowaRudaZaEgzemplarz = 5;
    part.PierwszyEgzemplarzZaDarmo = true;

    struct Case { int ore, junk, tokens; };
    // Ore is 10 + 5n with n rooms standing and junk is 2n: with three, 25 and 6. The token joins
    // at the third, and the first room costs nothing at all.
    for (Case expected : {Case{0, 0, 0}, {15, 2, 0}, {20, 4, 0}, {25, 6, 1}, {30, 8, 1}}) {
        SCOPED_TRACE(part.Standing());
        part.UpdateCene();
        auto costs = [&](Zasoby::ItemType type) {
            int sum = 0;
            for (const ZasobyInfo& one : part.priceData.ItemsList) sum += one.Type == type ? one.ilosc : 0;
            return sum;
        };
        EXPECT_EQ(costs(Zasoby::Ruda), expected.ore);
        EXPECT_EQ(costs(Zasoby::MetalJunk), expected.junk);
        EXPECT_EQ(costs(Zasoby::BuildingTokens), expected.tokens);   // never more than one
        standing.AddObiekt("Room " + std::to_string(part.Standing()), part.ItemName(), {}, {}, {1, 1, 1});
    }
}
