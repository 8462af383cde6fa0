/*
 * Tests how things are set up on a planet, from the bare placing scene up to the whole game. In
 * the scene a pointer is moved, a little time passes, and the manager is asked whether the thing
 * may stand there. In the whole game the captain first boards, flies to his planet and steps out,
 * in that order; then the shop hands a chosen thing to the same kind of pointer. Managers are
 * reached through shared instances, so a Play has to be running before they are read.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/ui/Control.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/common/OnLayer.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interaction/InteractionController.h"
#include "game/items/store/SO_StoreItem.h"
#include "game/items/windows/UI_Planety.h"
#include "game/planet/grid/GridData.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/planet/building/BuildSites.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/planet/building/PlacmentSystem.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/shop/KasaSklepu.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/planet/building/BuildSites.h"
#include "game/planet/garden/GroundPlants.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// The placing scene with its pointer. The members are destroyed in reverse order, so the reference
// to the pointer is let go before the Play that holds the scene.
struct Building : testing::Test {
    Play play{"Building"};
    Ref<Object> pointer;
    Building() {
        play.Run(0.5f);
        pointer = play.Find("Building/Pointer");
    }
    // Moves the pointer and lets time pass, so that the answer read next belongs to the new place
    // and not to the last one.
    void Point(Vector3 at) {
        pointer->SetPosition(at);
        play.Run(0.1f);
    }
};

TEST_F(Building, StandsWhereItFindsGroundAndIsRemembered) {
    Ref<MyPlaceManager> manager = MyPlaceManager::Instance;
    // The highest free place above the surface is taken, so the point eight units over it is sure
    // to be in the air.
    Vector3 spot = *std::ranges::max_element(*SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia(), {}, &Vector3::y);
    manager->StartPlacment("Tree");
    Point(spot + Vector3(0, 8));
    EXPECT_FALSE(manager->CanIPlaceStructure()) << "in the air";
    play.Picture("building-bad");
    // Deliberately off the spot. The tree must still stand exactly on it below, so the place comes
    // from the ground that was found and not from the pointer.
    Point(spot + Vector3(0.7f, 0.4f));
    EXPECT_TRUE(manager->CanIPlaceStructure());
    play.Picture("building-good");
    Ref<Object> tree = manager->PlaceStructure(true);
    ASSERT_TRUE(tree);
    EXPECT_EQ(tree->Position(), spot);
    play.Frame();
    EXPECT_LT(tree->LocalScale().x, 0.3f) << "it grows";
    play.Run(2);
    EXPECT_NEAR(tree->LocalScale().x, 1, 0.001f);
    EXPECT_FALSE(manager->Placing());
    Ref<OB_ObiektyZespamowane> registry = Assets::Find<OB_ObiektyZespamowane>("Building/Buildings");
    // The record and the object must carry the same name, which ties the standing tree to what is
    // remembered of it.
    EXPECT_EQ(registry->ComposeObiekty[0]->Name, tree->Get<ObiektZapisywalny>()->Name());

    manager->StartPlacment("Tree");
    Point(spot);
    EXPECT_FALSE(manager->PlaceStructure(true)) << "there stands one already";
    // A refused placement must leave no record behind either, so the count stays at one.
    EXPECT_EQ(registry->IleTakichJest("Tree"), 1);

    // The place on the surface farthest from the tree to either side, so that the tree can't be
    // the reason why the second shelf is refused.
    const Vector3 other = *std::ranges::max_element(*SpamPozNaPlanecie::instance->PozycjeNaPowierzchni(), {}, [spot](Vector3 at) { return std::fabs(at.x - spot.x); });
    manager->StartPlacment("PulkaOwoc1");
    Point(other);
    ASSERT_TRUE(manager->PlaceStructure(true));
    manager->StartPlacment("PulkaOwoc2");
    Point(other);
    EXPECT_FALSE(manager->CanIPlaceStructure()) << "a shelf within a shelf";
}

TEST_F(Building, NothingIsSetIntoSolidGround) {
    const MyPlaceManager& manager = *MyPlaceManager::Instance;
    const Vector3 above = *std::ranges::max_element(*SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia(), {}, &Vector3::y);
    const float cell = MyGlobalGrid::Instance->grid->cellSize.x;
    for (const char* thing : {"Tree", "PulkaOwoc1"}) {
        MyPlaceManager::Instance->StartPlacment(thing);
        for (int deep = 1; deep <= 4; ++deep) {
            // Goes down cell by cell from the highest free place. With cells of 0.5 the four
            // points would lie 0.5, 1, 1.5 and 2 below it.
            Point(above - Vector3(0, static_cast<float>(deep) * cell));
            EXPECT_FALSE(manager.CanIPlaceStructure()) << thing << ", " << deep << " cells deep";
        }
    }
}

TEST_F(Building, ThereIsRoomOnBothSidesOfTheLandingPad) {
    const std::vector<Vector3> flat = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchni();
    const Vector3 cell(MyGlobalGrid::Instance->grid->cellSize.x, 0);
    // Compares with a tolerance, because a place plus or minus a cell is a sum of floats and need
    // not equal the listed one exactly.
    const auto isFlat = [&](Vector3 at) { return std::ranges::any_of(flat, [at](Vector3 one) { return Distance(one, at) < 0.1f; }); };
    // Looks for three flat cells in a row at one height. With cells of 1, a site at x 10 needs
    // flat ground at 9 and 11 too.
    const auto site = std::ranges::find_if(flat, [&](Vector3 at) { return isFlat(at - cell) && isFlat(at + cell); });
    ASSERT_NE(site, flat.end());
    Copy(Templates::Find("Planets/Lotnisko"), *site);
    for (const char* thing : {"PulkaOwoc1", "GrzadkaOgrodu"}) {
        SCOPED_TRACE(thing);
        MyPlaceManager::Instance->StartPlacment(thing);
        for (const Vector3 beside : {*site - cell, *site + cell}) {
            Point(beside);
            // Both neighbours must stay free while the pad's own cell is taken. A pad that claimed
            // more than its cell would fail here, and one that claimed nothing would fail below.
            EXPECT_TRUE(MyPlaceManager::Instance->CanIPlaceStructure());
        }
        Point(*site);
        EXPECT_FALSE(MyPlaceManager::Instance->CanIPlaceStructure()) << "on the pad";
    }
}

TEST_F(Building, ThingsThatTakeCellsDontOverlap) {
    Ref<PlacmentSystem> system = PlacmentSystem::Instance;
    Ref<Grid> grid = GridManager::instance->grid;
    // Tries to place a thing and returns the length of the list of placed objects, so a refusal
    // shows as a number that hasn't grown.
    auto put = [&](int id, Cell cell) {
        system->StartPlacment(id);
        Point(grid->CellCenter(cell));
        system->PlaceStructure();
        return system->objectPlacer->placedObjects.size();
    };
    // Thing 2 set at cell 20 also covers cell 22, so the try there leaves the count at 1. Cell 23
    // is the first free one and brings it to 2.
    EXPECT_EQ(put(2, {20, 50}), 1u);
    EXPECT_EQ(put(1, {22, 50}), 1u);
    EXPECT_EQ(put(1, {23, 50}), 2u);
    system->StartRemoving();
    Point(grid->CellCenter({21, 50}));
    // While removing, the same question has the opposite sense: it is answered with yes over a
    // taken cell. Cell 21 is not where the thing was set, but it belongs to it.
    EXPECT_TRUE(system->CanIPlaceStructure());
    system->PlaceStructure();
    // Removal empties the entry and keeps its slot, so the other indices stay valid. That is why
    // the next placement makes 3 and not 2, and it also shows that cell 22 was given back.
    EXPECT_FALSE(system->objectPlacer->placedObjects[0]);
    EXPECT_EQ(put(1, {22, 50}), 3u);
}

TEST_F(Building, ThePointerFollowsTheFinger) {
    Vector3 before = pointer->Position();
    // The finger comes down one unit beside the pointer on both axes and moves by 6 and 3. The
    // pointer must move by just as much: it keeps its distance and doesn't jump under the finger.
    Vector2 finger = Camera::Main()->WorldToScreen(before + Vector3(1, 1)).XY();
    play.Drag(finger, Camera::Main()->WorldToScreen(before + Vector3(7, 4)).XY());
    EXPECT_NEAR(pointer->Position().x, before.x + 6, 0.2f);
    EXPECT_NEAR(pointer->Position().y, before.y + 3, 0.2f);
}

TEST_F(Building, AGamepadMovesThePointerAndTheView) {
    const Vector3 before = pointer->Position();
    Controller& pad = Controllers::Connect("pad", "Pad");
    Controllers::AxisMoved(pad, PadAxis::RightX, 1);
    play.Run(1);
    // The stick is let go before the view is compared: in the second that follows, the camera can
    // catch up with the pointer.
    Controllers::AxisMoved(pad, PadAxis::RightX, 0);
    play.Run(1);
    EXPECT_GT(pointer->Position().x, before.x + 8);
    EXPECT_NEAR(Camera::Main()->object->Position().x, pointer->Position().x, 1);
}

// In the whole game: two trees for the price of two, and the third is called off.
TEST(BuildingFromTheShop, CostsAndGoesOnWhileItCanBePaid) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // The ground is set up far above the ship, and gets a frame before its generator is given the
    // settings and told to draw.
    Ref<Object> ground = Copy(Templates::Find("Places/PlanetGround"), Vector3(0, 200), {});
    Copy(Templates::Find("Places/BuildingTools"));
    play.Frame();
    ground->Get<GeneratorPlanety>()->UstawieniePlanety = Assets::Find<SO_SetPlanety>("Planets/Own");
    ground->Get<GeneratorPlanety>()->RysujRandom();
    // A registry of its own, empty at the start, so that the count of two at the end holds nothing
    // but these trees.
    Ref<OB_ObiektyZespamowane> registry = new OB_ObiektyZespamowane;
    Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj = registry;
    Ref<SO_StoreItem> tree = new SO_StoreItem;
    tree->name = "Shop/Tree";
    // One tree costs 3 and the purse holds 7, so it goes from 7 to 4 to 1. With 1 left no third
    // tree can be paid, and placing has to end by itself.
    tree->priceData.ItemsList = {{Zasoby::Ruda, 3}};
    MyResources& purse = *MojeZasoby::instance->myResources;
    purse.SetItems(Zasoby::Ruda, 7);

    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    Ref<BuildPlanetManager> builder = BuildPlanetManager::instance;
    Ref<Object> pointer = builder->myPlacmentState->Pointer;
    // Moves the pointer, waits for the new place to be judged, and presses the first button, which
    // places. Button 1 calls off.
    auto build = [&](Vector3 at) {
        pointer->SetPosition(at);
        play.Run(0.2f);
        builder->OnClick(0);
    };
    builder->WlaczBudowanieObiektu(tree, true, false, false, spots[0] + Vector3(0, 30));
    play.Run(0.2f);
    // Thirty units above the ground there is nothing to stand on, so the button that places must
    // be missing.
    EXPECT_TRUE(builder->ButtonSetsT()->TylkoDrugiButton) << "in the air he can only call it off";
    build(spots[3]);
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Ruda), 4);
    build(spots[3]);
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Ruda), 4) << "the spot is taken, and costs nothing";
    // A refused spot must not end the placing: he has still paid for only one tree and can go on
    // to another spot.
    EXPECT_TRUE(builder->myPlacmentState->Placing());
    build(spots[8]);
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Ruda), 1);
    EXPECT_FALSE(builder->myPlacmentState->Placing()) << "a third one is too dear";
    EXPECT_EQ(registry->IleTakichJest("Tree"), 2);
    Discard(tree);
}

// A double press buys one. Then the next one waits beside it, unless he has moved it.
TEST(BuildingFromTheShop, TheNextOneStepsAside) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play) && StepOut(play));
    MyResources& purse = *MojeZasoby::instance->myResources;
    purse.SetItems(Zasoby::Coins, 500);
    UI_Planety::Open();
    ASSERT_TRUE(play.RunUntil([] { return UI_Planety::instance.Alive(); }, 3));
    play.Run(0.5f);
    UI_Planety::instance->BudujClick();
    play.Run(0.5f);
    MyPlaceManager& placing = *BuildPlanetManager::instance->myPlacmentState;
    placing.StepAside();
    play.Run(2);
    const Vector3 first = placing.Pointer->Position();
    // The button is held down while E sets the thing up. As long as he holds it, the next one must
    // not move away from under his finger; it steps aside only after the release.
    Input::MouseChanged(MouseButton::Left, true);
    play.Press(Key::E);
    play.Run(1);
    EXPECT_LT(Distance(placing.Pointer->Position(), first), 0.1f) << "he still holds it";
    Input::MouseChanged(MouseButton::Left, false);
    play.Run(0.1f);
    EXPECT_TRUE(placing.CanIPlaceStructure());
    // The first round leaves the pointer alone, the second moves it nine units up before the next
    // thing has stepped aside.
    for (const bool moves : {false, true}) {
        const Vector3 last = placing.Pointer->Position();
        play.Press(Key::E);
        // Read between the two presses, so the comparison shows what the second press alone costs.
        const int left = purse.GetItemsAmmount(Zasoby::Coins);
        play.Run(0.2f);
        play.Press(Key::E);
        EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), left);
        const Vector3 chosen = last + Vector3(0, moves ? 9 : 0);
        placing.Pointer->SetPosition(chosen);
        play.Run(0.6f);
        // Left alone, the next thing has moved off to a place where it can stand. Moved by him, it
        // stays exactly where he put it, though up there it can't be set up.
        EXPECT_EQ(placing.CanIPlaceStructure(), !moves);
        EXPECT_EQ(placing.Pointer->Position() == chosen, moves);
    }
}

// Back takes him to the shop, and out of it: nothing pauses.
TEST(BuildingFromTheShop, IsCalledOffByBack) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    ASSERT_TRUE(StepOut(play));
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 500);
    play.Press(Key::G);
    // Waits for the window instead of a fixed time, with three seconds as the limit; the half
    // second after it lets the shop settle before it is used.
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Planety"); }, 3));
    play.Run(0.5f);
    UI_Planety::instance->BudujClick();
    play.Run(0.5f);
    ASSERT_TRUE(BuildPlanetManager::instance->myPlacmentState->Placing());
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(BuildPlanetManager::instance->myPlacmentState->Placing());
    EXPECT_TRUE(play.IsOpen("UI_Planety"));
    play.Press(Key::Escape);
    play.Run(0.5f);
    // A scale of 1 shows that the second Back closed the shop without stopping the game.
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(BuildingFromTheShop, CanBeChosenWhileTheShelvesFill) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play) && StepOut(play));
    UI_Planety::Open();
    ASSERT_TRUE(play.RunUntil([] { return UI_Planety::instance.Alive(); }, 3));
    // Kept short on purpose: the click must come while the tiles are still being filled in.
    play.Run(0.1f);
    const Btn_Ikonka& last = *UI_Planety::instance->Kafelki->object->Children().back()->Get<Btn_Ikonka>();
    // The last tile is clicked 30 to the right of its middle. The frame around it shows that it
    // was chosen.
    play.Click(last.object->Get<RectTransform>()->WorldRect().Center() + Vector2(30, 0));
    EXPECT_TRUE(last.Ramka->ActiveSelf());
}

TEST(BuildingFromTheShop, IsSeenAboveItsButtons) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play) && StepOut(play));
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 500);
    UI_Planety::Open();
    ASSERT_TRUE(play.RunUntil([] { return UI_Planety::instance.Alive(); }, 3));
    play.Run(0.5f);
    UI_Planety::instance->BudujClick();
    play.Run(1.5f);
    const Ref<Object> pointer = BuildPlanetManager::instance->myPlacmentState->Pointer;
    // Heights of 2, 4, 6, 8 and 10 over the captain. The float steps are exact, so the last one is
    // not lost to rounding.
    for (float above = 2; above <= 10; above += 2) {
        pointer->SetPosition(Captain()->Position() + Vector3(0, above));
        play.Run(0.3f);
        // The building is projected to the screen because the panel's rectangle is measured there;
        // the two can't be compared in world units.
        const Vector2 building = MyFunction::Shared()->WorldCamera()->WorldToScreen(pointer->Position()).XY();
        EXPECT_FALSE(InteractionController::instance->PanelButtony->WorldRect().Contains(building)) << above << " over the captain";
    }
}

// What steers the captain moves the building, and he stays; B, which also opens the shop, brings one window back.
TEST(BuildingFromTheShop, IsPlacedWithAGamepad) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    ASSERT_TRUE(StepOut(play));
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 500);
    Device pad(With::Gamepad);
    pad.Strike(Key::G);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Planety"); }, 3));
    play.Run(0.5f);
    UI_Planety::instance->BudujClick();
    play.Run(0.5f);
    // Both places are noted before the stick is touched, since one push must move the building by
    // more than 4 and leave the captain where he was.
    const Vector3 captain = Captain()->Position(), building = BuildPlanetManager::instance->myPlacmentState->Pointer->Position();
    pad.Steer({1, 0});
    play.Run(0.5f);
    pad.Steer({});
    EXPECT_GT(BuildPlanetManager::instance->myPlacmentState->Pointer->Position().x, building.x + 4);
    EXPECT_NEAR(Captain()->Position().x, captain.x, 0.5f);
    // One press must do one step: from placing back to the shop. Were it read twice, the shop
    // would be closed already and the next check would fail.
    pad.Strike(Key::Escape);
    play.Run(0.5f);
    EXPECT_TRUE(play.IsOpen("UI_Planety"));
    pad.Strike(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("UI_Planety"));
    EXPECT_EQ(Time::Scale(), 1);
    // The same push as before now has to reach the captain, so the input taken from him while he
    // was building has been given back.
    pad.Steer({1, 0});
    play.Run(0.5f);
    EXPECT_GT(Captain()->Position().x, captain.x + 1) << "he walks again";
}

// Nothing goes into what isn't there yet: called off, it would be lost.
TEST(BuildingFromTheShop, WhatIsOnlyShownTakesNothingOutOfHisHands) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    ASSERT_TRUE(StepOut(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    ToCoNiose& hands = *captain->Get<ToCoNiose>();
    // He holds one piece of meat, which a finished grill beside him could take. It has to be in
    // his hands before the preview appears.
    hands.TakeZasoby(1, Zasoby::Mieso);
    Ref<SO_StoreItem> grill = new SO_StoreItem;
    grill->name = "Shop/GrillSklepu";
    const Ref<BuildPlanetManager> builder = BuildPlanetManager::instance;
    builder->WlaczBudowanieObiektu(grill, true, false, false, captain->Position());
    for (int i = 0; i < 20; ++i) {
        // Set anew at each of the twenty steps, so the preview stays within his reach for two
        // seconds.
        builder->myPlacmentState->Pointer->SetPosition(captain->Position() + Vector3(0.5f, 0));
        play.Run(0.1f);
    }
    // The preview must really be there, or the meat would be kept for the wrong reason.
    EXPECT_TRUE(play.Find("PREV_GrillSklepu"));
    EXPECT_EQ(hands.IleMamZasobu(Zasoby::Mieso), 1);
    Discard(grill);
}

// The places of later sites can't be seen yet: he may have planted something there.
TEST(OwnPlanetBuildings, TheNextSiteKeepsClearOfWhatHeSetUp) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(2);
    ManagerRozbudowy& sites = *play.FindA<ManagerRozbudowy>();
    // The second site, which isn't shown yet. Its place is noted now, because it should differ
    // once its turn comes.
    const Ref<PlusIc_PriceProgress> next = sites.IkoPlusButtony.at(1);
    const Vector3 bed = next->object->Position();
    Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find("Garden/GrzadkaOgrodu"), "GrzadkaOgrodu", bed);
    // The first site has to be paid before the next one is chosen. Its price is 20, so 25 coins
    // are enough for it.
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 25);
    MyFunction::Shared()->Player->SetPosition(sites.WybranyObiekt->object->Position());
    ASSERT_TRUE(play.RunUntil([&] { return sites.WybranyObiekt == next; }, 12));
    EXPECT_GT(Distance(next->object->Position(), bed), 2);
    // A ray goes 60 units straight up and must hit no wall. The bed's place is tested too: were it
    // in a cave already, the move would prove little.
    for (Vector3 site : {bed, next->object->Position()}) EXPECT_FALSE(Physics::Ray(site.XY(), {0, 1}, 60, ContactFilter(OnLayer::Walls, false))) << "his shop is in a cave";
}

// Wild plants leave little open ground on some planets: a building then stands before a bush, not in a cave.
TEST(OwnPlanetBuildings, NoSiteLiesInACaveWhileThereIsOpenGround) {
    for (const int world : {2 * 7919, 6 * 7919, 8 * 7919}) {
        SCOPED_TRACE(world);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        // The seed goes in between boarding and the flight: the game's data has to exist by then,
        // and the planet must not have been made yet.
        DataCr::instance->InstDataKlas->SeedSwiata = world;
        ASSERT_TRUE(GoToHisPlanet(play));
        play.Run(2);
        for (const Ref<PlusIc_PriceProgress>& one : play.FindA<ManagerRozbudowy>()->IkoPlusButtony) {
            EXPECT_FALSE(Physics::Ray(one->object->Position().XY(), {0, 1}, 60, ContactFilter(OnLayer::Walls, false))) << one->object->name;
        }
    }
}

// Where ground is scarce some stand right beside his lander. It takes him in only when he comes to it.
TEST(OwnPlanetBuildings, TheLanderLeavesWhoStandsAtThemAlone) {
    for (const int world : {7 * 7919, 11 * 7919}) {
        SCOPED_TRACE(world);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->InstDataKlas->SeedSwiata = world;
        ASSERT_TRUE(GoToHisPlanet(play));
        play.Run(3);
        MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 1000);
        const auto standAt = [](Vector3 place) { Captain()->Get<Body>()->SetPosition(place.XY()); };
        const ManagerRozbudowy& sites = *play.FindA<ManagerRozbudowy>();
        for (const Ref<PlusIc_PriceProgress>& site : sites.IkoPlusButtony) {
            // The sites take turns, so the loop waits until this one is both chosen and shown
            // before he goes to it.
            ASSERT_TRUE(play.RunUntil([&] { return sites.WybranyObiekt == site && site->object->Active(); }, 12)) << site->object->name;
            // He is put back at the site at each check, since it is paid only while he stays
            // there. A lander that took him in would keep it from being finished.
            EXPECT_TRUE(play.RunUntil([&] {
                standAt(site->object->Position());
                return site->Zbudowany;
            }, 20)) << site->object->name;
        }
        const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
        // The counterpart: once he stands at the lander itself, it must take him in. A lander that
        // never does would pass the checks above.
        EXPECT_TRUE(play.RunUntil([&] {
            standAt(lander->Position());
            return lander->Get<Statek>()->PlayerIsOnShip;
        }, 5));
    }
}

// The captain pays for a landing pad where its site waits, and from then on he comes and goes by lander.
TEST(OwnPlanetBuildings, TheLanderComesWithItsPad) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(3);
    EXPECT_FALSE(play.Find("Planet enemies")) << "nobody disturbs him here";
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    EXPECT_FALSE(lander->ActiveSelf());
    MyResources& purse = *MojeZasoby::instance->myResources;
    purse.SetItems(Zasoby::Coins, 25);
    for (const Ref<PlusIc_PriceProgress>& one : play.FindA<ManagerRozbudowy>()->IkoPlusButtony) {
        // Turns the site's place into a grid cell and asks whether ground fills it. A buried site
        // could not be reached.
        const Cell at = MyGlobalGrid::Instance->grid->WorldToCell(one->object->Position());
        EXPECT_FALSE(SpamPozNaPlanecie::instance->CzyCosJest(at.x, at.y)) << one->object->name << " is buried";
    }
    const Vector3 site = play.FindA<PlusIc_PriceProgress>()->object->Position();
    // Asks whether the ground three units below the site may be dug away. It must not be, both
    // before the pad stands and after, so the same question is put twice.
    const auto below = [site] { return Place_Manager::instance->generatorPlanety->TmapContrZiemia->MogeKopac(site + Vector3(0, -3)); };
    EXPECT_FALSE(below()) << "his buildings would hang in the air";
    // He starts five units to the left and runs until he is four past the site, so he crosses it
    // without stopping. The purse must still hold all 25.
    captain->Get<Body>()->SetPosition(site.XY() + Vector2(-5, 2));
    play.Hold(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return captain->Position().x > site.x + 4; }, 3));
    play.Release(Key::D);
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), 25) << "he only ran past";
    captain->SetPosition(site);
    // Less than 20 left means that coins are on their way but the sum isn't complete. The save is
    // made in this very moment, to catch coins that would be counted twice.
    ASSERT_TRUE(play.RunUntil([&] { return purse.GetItemsAmmount(Zasoby::Coins) < 20; }, 3));
    DataCr::instance->SaveZmienne(true);
    EXPECT_TRUE(DataCr::instance->LoadListString(MagazynStatku::Now)->empty()) << "the site has these coins already";
    ASSERT_TRUE(play.RunUntil([&] { return lander->ActiveSelf(); }, 8));
    // The pad costs 20 in all, and 25 less 20 leaves 5.
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), 5);
    play.Run(2);
    play.Picture("landing-pad");
    EXPECT_LT(Distance(lander->Position(), site), 2);
    EXPECT_FALSE(below());
    MagazynStatku& hold = *MenagerMagazynuStatku::instance->magazynStatku;
    hold.Dodanie(Zasoby::Ruda, 3);
    lander->Get<Statek>()->OnOnEnterClicked();
    // The ore put into the hold before he got in has to be gone by itself while the lander stands
    // on its pad.
    EXPECT_TRUE(play.RunUntil([&] { return hold.CoNaStatku.empty(); }, 5)) << "on its pad it unloads";
    lander->Get<Statek>()->OnOnExitClicked();
    play.Run(2);

    DropButtonManager::instance->OnClick();   // "Build"
    ASSERT_TRUE(play.RunUntil([] { return UI_Planety::instance.Alive(); }, 2));
    play.Run(0.5f);
    play.Picture("planet-shop");
    // The 5 coins left over from the pad are one short of the price, so the button must be hidden.
    EXPECT_FALSE(UI_Planety::instance->Btn->object->ActiveSelf()) << "a lantern costs 6";
    purse.SetItems(Zasoby::Coins, 6);
    // The page is chosen again after the purse has changed, and only then does he press the
    // button.
    UI_Planety::instance->OnKategoriaClick(PodstronaSklepu::Kategorie::Budynki);
    UI_Planety::instance->BudujClick();
    play.Run(0.8f);
    play.Picture("planet-placing");
    const float seen = Camera::Main()->object->Position().x;
    // A drag of 200 pixels to the right moves the building, and the camera has to follow by more
    // than two units.
    play.Drag({500, 300}, {700, 300}, 0.4f);
    play.Run(1);
    EXPECT_GT(Camera::Main()->object->Position().x, seen + 2) << "the view goes along";
    BuildPlanetManager::instance->OnClick(1);   // calls it off, and is back in the shop
    EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("UI_Planety"); }, 2));
    // The price is not taken until the thing stands, so calling it off leaves all 6 coins.
    EXPECT_EQ(purse.GetItemsAmmount(Zasoby::Coins), 6);
}

// The ring through which he came by himself takes him home as before, without the lander that stands on its pad now.
TEST(OwnPlanetBuildings, TheRingLeadsHomeAlsoOnceThePadStands) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(3);
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 20);
    Captain()->SetPosition(play.FindA<PlusIc_PriceProgress>()->object->Position());
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    ASSERT_TRUE(play.RunUntil([&] { return lander->ActiveSelf(); }, 8));
    play.Run(3);
    // Where the lander rests once it has settled. It must still be there after he has left, or it
    // would have flown without him.
    const Vector3 parked = lander->Position();
    // He starts six units below the ring and goes up into it, and the key is held until the
    // departure has begun.
    Captain()->Get<Body>()->SetPosition(MojaPlaneta::instance->EnterExitFromPlanetSkr->object->Position().XY() - Vector2(0, 6));
    play.Hold(Key::W);
    ASSERT_TRUE(play.RunUntil([] { return MojaPlaneta::instance->JuzOdlecialem; }, 3));
    play.Release(Key::W);
    play.Run(0.3f);
    EXPECT_LT(Distance(lander->Position(), parked), 1);
    EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
}

// Who serves at his till, or has just paid for a site, gives the view to what he sets up.
TEST(BuildingFromTheShop, KeepsTheView) {
    // The three moments at which something else could hold the view: a customer's till, a next
    // site that is waiting, and no site left at all.
    enum { AtTheTill, BeforeTheNextSite, AfterTheLastSite };
    for (const int when : {AtTheTill, BeforeTheNextSite, AfterTheLastSite}) {
        SCOPED_TRACE(when);
        Play play;
        ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
        play.Run(3);
        MyResources& purse = *MojeZasoby::instance->myResources;
        purse.SetItems(Zasoby::Coins, 40);
        if (when == AtTheTill) {
            std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
            const Vector3 nearest = *std::ranges::min_element(spots, {}, [](Vector3 at) { return Distance(at, Captain()->Position()); });
            // Puts the shop on the free place nearest to him and moves him there, then waits until
            // the till has his attention; otherwise nothing would compete for the view.
            Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find("Shop/Sklepik"), "Sklepik", nearest);
            Captain()->SetPosition(nearest);
            ASSERT_TRUE(play.RunUntil([] { return InteractionController::HasFocus(KasaSklepu::instance->object); }, 3));
        } else {
            const ManagerRozbudowy& sites = *play.FindA<ManagerRozbudowy>();
            // Decides what comes after the site he is about to pay for. After the last one, the
            // others are marked as built and only the chosen site stays open; in the other case
            // none of them is marked.
            for (const Ref<PlusIc_PriceProgress>& one : sites.IkoPlusButtony) Dane_Miejsca_Manager::instance->SaveBool(one->BuiltKey(), when == AfterTheLastSite && one != sites.WybranyObiekt);
            Captain()->SetPosition(sites.WybranyObiekt->object->Position());
            ASSERT_TRUE(play.RunUntil([] { return MyFunction::Shared()->StatekPlayer->ActiveSelf(); }, 8));
        }
        play.Run(0.5f);
        DropButtonManager::instance->OnClick();   // "Build"
        ASSERT_TRUE(play.RunUntil([] { return UI_Planety::instance.Alive(); }, 2));
        play.Run(0.5f);
        UI_Planety::instance->OnKategoriaClick(PodstronaSklepu::Kategorie::Budynki);
        UI_Planety::instance->BudujClick();
        // Long enough for a view that something else asks for late to show up, before the drag
        // checks that the camera still stays with the building.
        play.Run(5);
        play.Drag({500, 300}, {600, 300}, 0.4f);
        play.Run(1);
        play.Picture("placing-keeps-the-view-" + std::to_string(when));
        const Ref<Object> pointer = BuildPlanetManager::instance->myPlacmentState->Pointer;
        EXPECT_LT(Distance(Camera::Main()->object->Position().XY(), pointer->Position().XY()), 3);
        EXPECT_TRUE(GameMenager::instance->IsPlayerInputStopped()) << "he would walk off as he moves it";
    }
}

// Also on phones held upright, where the card of the chosen thing is below them.
TEST(BuildingFromTheShop, EachThingIsSeen) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play) && StepOut(play));
    UI_Planety::Open();
    ASSERT_TRUE(play.RunUntil([] { return UI_Planety::instance.Alive(); }, 2));
    UI_Planety& shop = *UI_Planety::instance;
    for (const Ref<PodstronaSklepu>& page : shop.bibl_PodstronSklepu->PodstronySklepu) {
        shop.OnKategoriaClick(page->kategoria);
        play.Run(0.3f);
        const Rect last = RectTransform::Of(*shop.Kafelki->object->Children().back())->WorldRect();
        // The lower edge of the last tile must lie above the upper edge of the card; y grows
        // upwards. Each page is tested, since their numbers of things can differ.
        EXPECT_GT(last.y, RectTransform::Of(*play.Find("Shop/Panel/Chosen"))->WorldRect().Max().y) << page->StoreItems.back()->ItemName();
    }
}

// What grows needs a place where nothing is to be built.
TEST(BuildingFromTheShop, NothingIsPlantedOnASite) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(2);
    const Ref<PlusIc_PriceProgress> site = FindAny<PlusIc_PriceProgress>();
    ASSERT_TRUE(site);
    for (const char* plant : {"Planets/Tree", "Garden/WindTree"}) {
        const Ref<Object> tree = Copy(Templates::Find(plant), site->object->Position());
        EXPECT_FALSE(tree->Get<PrzyczepiaczDoCells>()->CanIPlaceThis()) << plant;
        // Only the site is switched off and nothing else is changed, so the answer turning to yes
        // proves that the site was the reason for the refusal. It is switched on again for the
        // next plant.
        site->object->SetActive(false);
        EXPECT_TRUE(tree->Get<PrzyczepiaczDoCells>()->CanIPlaceThis()) << plant;
        site->object->SetActive(true);
        Destroy(tree);
    }
}

TEST(BuildingFromTheShop, NothingGrowsWhereABuildingStands) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(2);
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    const GroundLook& look = *GeneratorPlanety::instance->object->Get<GroundLook>();
    // The moss cell directly under a spot: the spot's own cell and one down.
    const auto below = [&](Vector3 spot) { return look.moss->WorldToCell(spot) - Cell(0, 1); };
    // The cell below has to be free at the start. Otherwise the last check would pass even if the
    // shelf had no effect.
    const auto spot = std::ranges::find_if(spots, [&](Vector3 at) { return GroundLook::Free(below(at)); });
    ASSERT_NE(spot, spots.end());
    const Ref<Object> rocks = Copy(Templates::Find("Garden/WindTree"), *spot);
    // Asked before the shelf is there, so the no that follows can only come from the shelf.
    ASSERT_TRUE(rocks->Get<PrzyczepiaczDoCells>()->CanIPlaceThis());
    const auto& buildings = Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj;
    // Placed straight through the object placer, with neither pointer nor purse. No frame passes
    // before the two checks, so the ground must count as taken at once.
    MyPlaceManager::Instance->objectPlacer->PlaceObject(Templates::Find("Shop/PulkaOwoc1"), "PulkaOwoc1", *spot, buildings);
    EXPECT_FALSE(rocks->Get<PrzyczepiaczDoCells>()->CanIPlaceThis()) << "behind the shelf";
    EXPECT_FALSE(GroundLook::Free(below(*spot))) << "mushrooms grow out of it";
}
