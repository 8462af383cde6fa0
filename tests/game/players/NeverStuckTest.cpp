/*
 * Wrecks the ship's supplies, crew or rooms and checks that a simulated player still gets on. Each
 * case starts its own game, does the damage through the ship's managers, then lets KeenHands
 * choose a move before each frame. The first test waits for a planet to be loaded, the second for
 * a full tank, and there it also limits the time spent idle. The player's last wish goes into the
 * failure message, as it tells where he got stuck.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <functional>

#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

using Kind = ShipRooms::RodzajCzesciStatku;

static void BlowUp(const std::vector<Kind>& kinds) {
    // Walks over a copy of the list, so the loop stays valid even if blowing up a room changes the
    // original.
    for (const Ref<Room>& room : std::vector(FindAny<MyShip_Spamer>()->ListaZespRooms)) {
        const Ref<JakaCzesciaJestem> part = room->object->Get<JakaCzesciaJestem>();
        if (part && std::ranges::count(kinds, part->JakiRodzajCZesci)) room->object->Get<RoomInfo>()->RozwalPokojBezSprawdzaniaCzyMozna();
    }
}

static void LoseAllGoods() {
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.KasujDane();
    // Shelves hold goods of their own, so each is emptied piece by piece after the stock is
    // cleared.
    for (const Ref<Pulki>& shelf : FindAll<Pulki>()) {
        while (shelf->CzyMamTowar()) shelf->UsunZPulkiJedenObiekt();
    }
}

// The worst that can happen aboard. Whoever wants to get on reaches a planet all the same, where there is more of everything.
TEST(NeverStuck, WhateverHappenedAboardHeFliesOut) {
    // Kept as functions because they use managers of the running ship: they may be called only
    // after BeginAboard.
    const std::pair<const char*, std::function<void()>> troubles[] = {
        {"an empty tank, no goods", [] { StatekPaliwo::instance->PobierzCalePaliwo(); LoseAllGoods(); }},
        {"and no boiler", [] { StatekPaliwo::instance->PobierzCalePaliwo(); LoseAllGoods(); BlowUp({Kind::BoilRoom, Kind::PotatoGreenhouse}); }},
        {"no crew", [] { StatekPaliwo::instance->PobierzCalePaliwo(); ZalogaManager::instance->UsuwamZEspamowaneZalogantowIKasuje(); }},
        {"an attack, and no gun", [] { BlowUp({Kind::Dzialko, Kind::Dzialko2}); ManagerEventowyNaStatku::instance->AtakNaStatek(); }},
        {"a ship in two halves", [] { BlowUp({Kind::KorytarzPionowy, Kind::KorytarzPoziomy}); }},
        {"every wall broken, no ore", [] {
            LoseAllGoods();
            for (const Ref<BoxLife>& wall : FindAll<BoxLife>()) {
                DamageInfo blow;
                blow.Damage = 1000;
                wall->TakeDamage(blow);
            }
        }},
    };
    for (const auto& [name, trouble] : troubles) {
        SCOPED_TRACE(name);
        // A new game for each trouble, so no damage carries over into the next one.
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        play.Run(1);
        trouble();
        play.Run(1);
        play.Picture(std::string("trouble ") + name);
        KeenHands hands(1);
        int frame = 0;
        // At 60 frames a second, 3600 frames are a minute: the default of 7 gives him 25200
        // frames.
        for (; frame < 3600 * Setting("KEEN_MINUTES", 7) && !Scenes::IsLoaded("Planeta"); ++frame) {
            hands.Move();
            play.Frame();
        }
        if (std::getenv("KEEN_STEPS")) std::fprintf(stderr, "%s: %d s, %s\n", name, frame / 60, hands.Wish().c_str());
        EXPECT_TRUE(Scenes::IsLoaded("Planeta")) << hands.Wish();
        for (const std::string& line : play.log) ADD_FAILURE() << line;
    }
}

// Nothing lies ready aboard, but there is always something to carry.
TEST(NeverStuck, WhoSetsToWorkAtHomeHardlyWaitsForFuel) {
    for (const int zone : {2, 5, 12}) {
        SCOPED_TRACE(zone);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        ReachZone(zone);
        StatekPaliwo::instance->PobierzCalePaliwo();
        LoseAllGoods();
        KeenHands hands(1);
        float waits = 0, longest = 0;   // s
        const bool full = play.RunUntil([&] {
            hands.Move();
            // Only an unbroken wait counts. Waiting 4 s, carrying something, then waiting 6 s
            // leaves 6 as the longest, not 10.
            waits = hands.Wish() == "wait for fuel" ? waits + Time::RealDelta() : 0;
            longest = std::max(longest, waits);
            return StatekPaliwo::instance->CzyZatankowany();
        }, 150);
        EXPECT_TRUE(full) << hands.Wish();
        EXPECT_LT(longest, 10);
    }
}
