/*
 * Each test first brings the game to a planet and lets it settle, then checks objects whose fate
 * hangs on others. Lanterns are wired in a chain from the anchor, loot is placed on free ground
 * and cleared with its spawner, and a rescued sleeper passes from rope to flight to the ship's
 * stores. The order of the steps matters, since each check reads the state that the one before it
 * left.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/common/OnLayer.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/PickUps.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/building/Power.h"
#include "game/planet/visit/Spamowanie_Lootow_NaPlanecie.h"
#include "game/scenery/hanging/Ropes.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

// Lanterns lead the power of the planet's anchor on from one to the next; a cable goes with what it hangs on.
TEST(PlanetPower, CablesHangToTheNearestFreeHolder) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    play.Run(0.5f);
    const Ref<KotwicaNaPlanecie> mooring = play.FindA<KotwicaNaPlanecie>();
    const Ref<Object> anchor = mooring->ZespamowanaKotwica;
    ASSERT_TRUE(anchor);
    EXPECT_TRUE(mooring->TilemapKamieni->GridCellsDict.Contains(mooring->TilemapKamieni->tilemap->WorldToCell(anchor->Position() + Vector3(1, 1))));

    const Ref<Object> ring = anchor->FindChild("Ring");
    auto lantern = [&](float x) {
        Ref<Object> made = Copy(Templates::Find("Planets/Lantern")->FindChild("Turn/Look"), ring->Position() + Vector3(x, 0), {});
        Ref<Okablowanie> power = made->Add<Okablowanie>();
        power->MyFunctionSkr = MyFunction::Shared();
        power->MojaLina = made->GetBelow<LineRef>();
        power->MojeWtyczki = {made->FindChild("Plug")};
        power->AutoPrzyczepianie = true;
        // A frame passes before the next lantern is made, so each one picks its holder among those
        // already hung. The order of the calls below therefore decides who is connected to whom.
        play.Frame();
        return power;
    };
    EXPECT_TRUE(anchor->FindChild("Look")->Active());
    // Distances count from the ring: the second lantern stands 4 from the first but 24 from the
    // ring, and the fourth at -9 is nearest to the ring.
    const Ref<Okablowanie> first = lantern(20), second = lantern(24), third = lantern(23), fourth = lantern(-9);
    EXPECT_EQ(first->MojaLina->ZaczepionyDo, ring);
    EXPECT_EQ(second->MojaLina->ZaczepionyDo, first->MojeWtyczki[0]);
    EXPECT_EQ(third->MojaLina->ZaczepionyDo, second->MojeWtyczki[0]) << "the first one's is taken";
    EXPECT_EQ(fourth->MojaLina->ZaczepionyDo, ring) << "it holds any number";

    // The ring goes with the anchor, and so do the two lines tied to it. The second line is tied
    // to the first lantern's plug, which remains.
    DestroyNow(anchor);
    play.Run(0.6f);
    EXPECT_FALSE(first->MojaLina || fourth->MojaLina);
    EXPECT_TRUE(second->MojaLina);
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

TEST(PlanetLoot, LiesWhereThereIsRoomToStandAndGoesWithItsPlace) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    const Ref<Spamowanie_Lootow_NaPlanecie> hearts = play.FindA<Spamowanie_Lootow_NaPlanecie>();
    // Without gaps every available place is filled, so the two sizes below can be compared
    // directly.
    hearts->gaps = 0;
    play.Run(1.1f);
    const Map<Cell, Shared<PlanetCell>>& ground = hearts->TilesWKtorymMaSieZespamowac->GridCellsDict;
    const std::vector<Cell> places = hearts->DostepnePozycje();
    ASSERT_GT(places.size(), 10u);
    EXPECT_EQ(hearts->Zespamowane.size(), places.size());
    for (const Cell& at : places) {
        EXPECT_TRUE(ground.Contains(at - Cell(0, 1)));
        EXPECT_FALSE(ground.Contains(at) || ground.Contains(at + Cell(0, 1)));
    }
    // A copy, so that the loop still knows the objects if the spawner empties its own list when it
    // is switched off.
    const std::vector<Ref<Object>> lying = hearts->Zespamowane;
    hearts->object->SetActive(false);
    for (const Ref<Object>& one : lying) EXPECT_FALSE(one && one->Active());
}

// The sleeper of the first zone lies in the open. He sees it on his rope before it flies into the lander.
TEST(PlanetLoot, ASleeperIsTowedToTheLander) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(1);
    const Ref<Object> capsule = MeetTheSleeper();
    EXPECT_EQ(capsule->layer, OnLayer::Loot) << "it hangs on no line yet";
    ASSERT_TRUE(play.RunUntil([&] { return capsule->layer == OnLayer::TowLine; }, 3));
    play.Run(1);
    EXPECT_TRUE(capsule->Active());
    EXPECT_EQ(play.FindA<Powiadomienie>()->text(), Language::Text("SleeperFound"));
    const auto flies = [] { return ZasobyEmiter::WLocie(Zasoby::KomoraHiber) > 0; };
    ASSERT_TRUE(play.RunUntil(flies, 1));
    play.Run(0.3f);
    EXPECT_TRUE(flies()) << "long enough to be seen";
    EXPECT_EQ(play.FindA<MenagerPowiadomien>()->object->Child(0)->Get<Powiadomienie>()->text(), Language::Text("SleeperInShuttle")) << "a fall would lose her";
    play.Picture("sleeper-flies");
    const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(1.9f, 0));
    EXPECT_TRUE(play.RunUntil([] { return GameMenager::instance->MagazynStatkuOB->JakieZasobyMam().Get(Zasoby::KomoraHiber) == 1; }, 2));
    // Here the wait is meant to run out: the captain stands beside the lander for five seconds and
    // must not board.
    EXPECT_FALSE(play.RunUntil([&] { return lander.Wsiadam; }, 5)) << "he only brought her";
}
