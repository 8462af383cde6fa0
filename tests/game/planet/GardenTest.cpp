/*
 * Plays gardening through the running game: beds are placed, seeds and water are put straight into
 * the ship's stock, and the tests wait for the bed or its plant to reach an expected state. A bed
 * first has to be sown; the plant is fetched from it only afterwards, and its growth phase then
 * tells how far it has come. Where the captain stands matters as much as what is in stock, so he
 * is moved near to let work happen and far away to stop it. Each wait has a time limit, and
 * running out of it fails the test.
 */
#include <gtest/gtest.h>

#include "game/captain/carrying/ToCoNiose.h"
#include "game/planet/garden/ChceWodyWzywacz.h"
#include "game/planet/garden/Grzadka.h"
#include "game/planet/garden/Roslina.h"
#include "game/planet/garden/WlasciwosciRosliny.h"
#include "engine/scene/ObjectFile.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/planet/garden/TreeGenerator.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

// On his own planet: sown, watered three times, grown and harvested.
TEST(Garden, ASeedOfTheShipBecomesFruit) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(3);
    Assets::Find<WlasciwosciRosliny>("Garden/MoonPear")->CzasWzrostuInSek_OverLifeT = 9;   // nobody waits here for minutes
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // The free place nearest to the captain. The iterator is dereferenced at once, so the list
    // must not be empty.
    Vector3 spot = *std::ranges::min_element(*SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia(), {}, [&](Vector3 at) { return Distance(at, captain->Position()); });
    Ref<Object> made = Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find("Garden/GrzadkaOgrodu"), "GrzadkaOgrodu", spot);
    Ref<Grzadka> bed = made->GetBelow<Grzadka>();
    captain->SetPosition(spot + Vector3(0.5f, 0));
    play.Run(3);
    play.Picture("garden-no-seeds");
    // Three seconds beside the bed without a seed in stock must leave it waiting.
    EXPECT_EQ(bed->Stan(), Grzadka::JakiStan::CzekamNaZasianie);
    stock.DodajZasobDoSkrzyni(Zasoby::NasionaRosliny2, 1);
    stock.DodajZasobDoSkrzyni(Zasoby::Water, 30);
    // Read after the delivery, so it includes anything the ship already held. The later checks
    // subtract from this figure.
    const int water = stock.IleTegoMamWZasobach(Zasoby::Water);
    ASSERT_TRUE(play.RunUntil([&] { return bed->Stan() == Grzadka::JakiStan::Zasiana; }, 8));
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::NasionaRosliny2), 0);
    Ref<Roslina> plant = bed->RoslinaZesp();
    play.Run(0.3f);
    play.Picture("garden-thirsty");
    ASSERT_TRUE(play.RunUntil([&] { return plant->fazaWzrostu() == 1; }, 8));
    // The first watering takes three units: if 30 were read above, 27 are left now.
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Water), water - 3);

    // Two more times, each after a while.
    captain->SetPosition(spot + Vector3(9, 0));
    // Nine units away he does not water, and time alone must not move the plant on, however long
    // it has been growing.
    play.Run(8);
    EXPECT_EQ(plant->fazaWzrostu(), 1) << "it waits for water";
    const Ref<Object> sprinkler = Copy(Templates::Find("Shop/Sprinkler"), spot + Vector3(-3, 0));
    // The captain is still away, so phase 2 can only be the sprinkler's doing.
    EXPECT_TRUE(play.RunUntil([&] { return plant->fazaWzrostu() == 2; }, 5)) << "whoever waters it";
    // Taken away so that the last watering has to come from the captain again.
    Destroy(sprinkler);
    captain->SetPosition(spot + Vector3(0.5f, 0));
    EXPECT_TRUE(play.RunUntil([&] { return plant->Ripe(); }, 20));
    // Three waterings at three units each make nine, the sprinkler's among them.
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Water), water - 9);
    ToCoNiose& hands = *captain->Get<ToCoNiose>();
    captain->SetPosition(spot + Vector3(12, 0));
    play.Run(3.5f);
    // Even a ripe plant gives him nothing from twelve units away.
    EXPECT_TRUE(hands.items.empty());
    play.Picture("garden-ripe");
    captain->SetPosition(spot + Vector3(1, 0));
    // Close by, the whole crop of three lands in his hands.
    EXPECT_TRUE(play.RunUntil([&] { return hands.IleMamZasobu(Zasoby::SpaceOwoc2) == 3; }, 5));
    EXPECT_EQ(plant->fazaWzrostu(), 0) << "it begins anew";
}

// He sows and harvests while the captain is far away; whoever waters the beds is another one.
TEST(Garden, ARobotLooksAfterTheBeds) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(3);
    // The same twelve units at which the captain harvests nothing in the test above, so the work
    // seen here is not his.
    const Vector3 spot = Captain()->Position() + Vector3(12, 0);
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::NasionaRosliny2, 1);
    const Ref<Grzadka> bed = Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find("Garden/GrzadkaOgrodu"), "GrzadkaOgrodu", spot)->GetBelow<Grzadka>();
    Copy(Templates::Find("Shop/Gardener"), spot + Vector3(3, 0));
    ASSERT_TRUE(play.RunUntil([&] { return bed->Stan() == Grzadka::JakiStan::Zasiana; }, 8));
    play.Frame();
    // Makes the plant ripe without water or waiting, which is why no water is put in stock. Only
    // sowing and harvesting are left to the robot.
    bed->RoslinaZesp()->OdRazuGotowaNaStart();
    // This crop is counted in the ship's stock, where the captain's own was counted in his hands.
    EXPECT_TRUE(play.RunUntil([&] { return stock.IleTegoMamWZasobach(Zasoby::SpaceOwoc2) == 3; }, 12));
}

// In older games sites came to lie where something grew, and a generator without crystals kept him from sowing.
TEST(Garden, ABedBelowAnEmptyGeneratorCanBeSown) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(3);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Vector3 spot = *std::ranges::min_element(*SpamPozNaPlanecie::instance->PozycjeNaPowierzchni(), {}, [&](Vector3 at) { return Distance(at, captain->Position()); });
    OB_ObiektyZespamowane& standing = *Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj;
    const Ref<Grzadka> bed = standing.Place(Templates::Find("Garden/GrzadkaOgrodu"), "GrzadkaOgrodu", spot)->GetBelow<Grzadka>();
    // Stands on exactly the bed's spot and gets no crystals. The captain is then put there too,
    // within reach of both.
    standing.Place(Templates::Find("Shop/GeneratorSklepu"), "GeneratorSklepu", spot);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::NasionaRosliny1, 1);
    captain->SetPosition(spot);
    EXPECT_TRUE(play.RunUntil([&] { return bed->Stan() == Grzadka::JakiStan::Zasiana; }, 5));
}

// A building sprouts out of nothing when it is set up. Its parts must not take their places from that.
TEST(Garden, WhatHeSetsUpIsAsItWasWhenHeComesBack) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(3);
    // A copy, because sorting the original would reorder the list that the planet itself holds.
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [](Vector3 at) { return Distance(at, Captain()->Position()); });
    // Goes through PlaceObject instead of calling Place directly as the other tests do, so that
    // whatever happens at setting up is part of the test. One name both picks the template and is
    // handed on with the object.
    const auto setUp = [&](const char* name, Vector3 at) {
        return BuildPlanetManager::instance->myPlacmentState->objectPlacer->PlaceObject(Templates::Find(std::string("Garden/") + name), name, at, Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj);
    };
    // How far the highest branch end lies above the tree's own position. The tree is looked up at
    // each call, because the one standing there after the return is another object. Its list of
    // ends must not be empty.
    const auto height = [] {
        const TreeGenerator& tree = *FindAny<TreeGenerator>();
        return std::ranges::max(tree.ListaRozgaleznien, {}, [](const Ref<Object>& end) { return end->Position().y; })->Position().y - tree.object->Position().y;
    };
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::NasionaRosliny2, 1);
    // Three units are what one watering costs, so phase 1 is the state that gets saved.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, 3);
    // The tree takes the fifth nearest place and the bed the nearest, which keeps the two apart.
    ASSERT_TRUE(setUp("WindTree", spots[4]));
    const Ref<Grzadka> bed = setUp("GrzadkaOgrodu", spots[0])->GetBelow<Grzadka>();
    Captain()->SetPosition(spots[0]);
    ASSERT_TRUE(play.RunUntil([&] { return bed->Stan() == Grzadka::JakiStan::Zasiana; }, 8));
    play.Run(2);
    play.Picture("garden-set-up");
    EXPECT_TRUE(play.RunUntil([&] { return bed->RoslinaZesp()->fazaWzrostu() == 1; }, 8));
    EXPECT_GT(height(), 5);
    // Taken with the plant at phase 1 and the tree at full height, which is what the checks after
    // the return expect to find.
    DataCr::instance->SaveZmienne(true);
    GameMenager::instance->GotToMyShipPoWalce();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(2);
    // Looked up anew, as the earlier bed went with the scene he left. It is an ASSERT because an
    // unsown bed would have no plant for the next line to ask.
    ASSERT_EQ(FindAny<Grzadka>()->Stan(), Grzadka::JakiStan::Zasiana);
    EXPECT_EQ(FindAny<Grzadka>()->RoslinaZesp()->fazaWzrostu(), 1);
    EXPECT_GT(height(), 5);
}
