/*
 * Lands on planets of several kinds and checks what a visit leaves behind and what meets the
 * captain there: dug holes, buildings, outposts, water, the fountain, and the shuttle that takes
 * him in. A typical test begins aboard, fixes the seed where the ground matters, flies, and then
 * holds or moves him by hand while game time runs. A landing loads the scene anew, so what hangs
 * on the planet has to be fetched again after it, while the store and the registry carry things
 * from one visit to the next. The two tests at the end land nowhere: they check the packed grid
 * and the table of areas.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <set>

#include "engine/data/Encoding.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/common/fights/Contracts.h"
#include "game/common/OnLayer.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/items/loot/PickUps.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/hud/bars/UI_WaveTimer.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/combat/damage/Life.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/RectTransform.h"
#include "game/interaction/InteractionController.h"
#include "game/places/landing/Fontanna.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/outposts/PlanetOutpostHouse.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/MiningPlanetGridCodec.h"
#include "game/planet/water/PlanetWater.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/records/GridPlacement.h"
#include "game/save/records/PlanetCell.h"
#include "game/save/SavedKeys.h"
#include "game/scenery/Lamps.h"
#include "game/sky/planet/TloGenerator.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Asked anew at each call, so that it is the manager of the present visit even after the scene was
// loaded again.
static Place_Manager& Visit() { return *Place_Manager::instance; }
static DataCr& Store() { return *DataCr::instance; }

// Level and seed are fixed, so that a second call leads to the same planet as the first. The
// mining planet is asked for before the map opens, and the button then flies there. False if the
// map, the scene or stepping out fails.
static bool GoMining(Play& play) {
    Store().InstDataKlas->Level = 3;
    Store().InstDataKlas->SeedSwiata = 1;
    Store().SaveInt(SavedKeys::FuelAboard, 3);
    UI_Space::RequestMiningPlanetSelection();
    if (!OpenMap(play)) return false;
    UI_Space::instance->BtnGoToPlanet();
    return play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5) && StepOut(play);
}

// Counted on both visits, to tell whether a collected one comes back.
static std::vector<Ref<PickUp_Zasob>> WaterLyingAbout() {
    std::vector<Ref<PickUp_Zasob>> lying = FindAll<PickUp_Zasob>();
    std::erase_if(lying, [](const Ref<PickUp_Zasob>& one) { return one->JakiItem != Zasoby::Water; });
    return lying;
}

// Holes stay, what was taken is gone, also when the program was closed; "Depart" beside the lander leads home. An arrow leads to somebody stranded.
TEST(MiningPlanetVisit, KeepsEveryHole) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoMining(play));
    EXPECT_TRUE(MiningPlanet::IsActive());
    play.Run(2);
    EXPECT_LT(Captain()->Position().y, MyFunction::Shared()->StatekPlayer->Position().y) << "he stands before the lander";
    const std::string name = Visit().PlanetaNanme;
    TilemapControl* earth = Visit().generatorPlanety->TmapContrZiemia.get();
    // The number of cells before any digging, against which the later visits are measured.
    const size_t whole = earth->GridCellsDict.Size();
    std::vector<Cell> dug;
    // Five cells are picked first and dug afterwards, since digging takes them out of the
    // dictionary that this loop walks through.
    for (const auto& [at, cell] : earth->GridCellsDict) {
        if (dug.size() < 5 && MiningPlanet::CanMine(cell.get())) dug.push_back(at);
    }
    for (Cell at : dug) earth->UsunKomorke(at, true);
    play.Run(1);
    EXPECT_TRUE(std::ranges::any_of(MyFunction::Shared()->ObiektyZasobyDoZebrania, [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); }));
    play.Picture("mining");
    const std::vector<Ref<PickUp_Zasob>> water = WaterLyingAbout();
    ASSERT_FALSE(water.empty());
    // One is taken and the others stay, so the next visit must show exactly one fewer.
    water[0]->Collect(Captain());
    Store().SaveZmienne(true);
    const Shared<PlanetaData> kept = Store().LoadPlanetData(name);
    ASSERT_TRUE(kept && kept->PackedGrid);

    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // Beside the lander, not in it: being near has to be enough for the button to be offered.
    captain->SetPosition(MyFunction::Shared()->StatekPlayer->Position() + Vector3(4, 1, 0));
    EXPECT_TRUE(play.RunUntil([] { return !DropButtonManager::instance->actions.Empty(); }, 5));
    play.Run(0.4f);
    play.Picture("depart");
    MojaPlaneta::instance->DepartMiningPlanet();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 20));
    play.Run(1);

    ASSERT_TRUE(GoMining(play));
    // The old pointer belongs to the scene that he left, so the ground is fetched again.
    earth = Visit().generatorPlanety->TmapContrZiemia.get();
    // An exact count: with five cells dug, five are missing, so nothing else was lost and nothing
    // grew back.
    EXPECT_EQ(earth->GridCellsDict.Size(), whole - dug.size());
    for (Cell at : dug) EXPECT_FALSE(earth->tilemap->HasTile(at));
    // The list from the first visit still has its length, although the objects in it went with
    // their scene.
    EXPECT_EQ(WaterLyingAbout().size(), water.size() - 1);
    play.Picture("mining-again");

    // A damaged text costs the holes, never the planet.
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(0.5f);
    Store().LoadPlanetData(name)->PackedGrid = "AAAA";
    ASSERT_TRUE(GoMining(play));
    // Without the saved holes the exact count no longer matters, only that a planet of a proper
    // size stands there and is not marked as destroyed.
    EXPECT_GT(Visit().generatorPlanety->TmapContrZiemia->GridCellsDict.Size(), whole / 2);
    EXPECT_FALSE(Store().LoadPlanetData(name)->Destroyed);
}

// He hovers at the lander over a shaft, and steers up again whenever he has sunk a little.
TEST(MiningPlanetVisit, TakesInWhoHoversAtTheLander) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoMining(play) && StepOut(play));
    const Ref<Statek> lander = MyFunction::Shared()->StatekPlayer->Get<Statek>();
    TilemapControl& earth = *Visit().generatorPlanety->TmapContrZiemia;
    const Cell below = earth.tilemap->WorldToCell(lander->object->Position());
    // Opens a shaft three cells deep, from the cell at the lander's position downwards, so that he
    // finds no ground to stand on.
    for (int y = 0; y < 3; ++y) earth.UsunKomorke({below.x, below.y - y}, true);
    const float shaft = earth.tilemap->CellCenter(below).x;
    const auto from = [&] { return (Captain()->Position() - lander->object->Position()).XY(); };
    // He spends two seconds away from the lander first, so that what follows is an approach and
    // not the rest of his stepping out.
    Captain()->Get<Body>()->SetPosition(lander->object->Position().XY() + Vector2(5, 1));
    play.Run(2);
    Captain()->Get<Body>()->SetPosition({shaft, lander->object->Position().y - 0.9f});
    Device hands(With::Keys);
    EXPECT_TRUE(play.RunUntil([&] {
        // He starts 0.9 below the lander and steers up only when he is more than 1 below it, so he
        // bobs about that height instead of standing still. The lander has to take him in within 8
        // seconds all the same.
        hands.Steer({0, from().y < -1 ? 1.0f : 0.0f});
        return lander->PlayerIsOnShip;
    }, 8));
}

TEST(MiningPlanetVisit, DrawsInWhoLetsGoBesideTheLander) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoMining(play) && StepOut(play));
    // Sideways distance only, since he is set down 0.6 lower and his height does not matter here.
    const auto aside = [] { return std::fabs(Captain()->Position().x - MyFunction::Shared()->StatekPlayer->Position().x); };
    // No keys are held in this test. From 2 units aside he has to come within 0.3 in one second
    // without any steering.
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(2, -0.6f));
    EXPECT_TRUE(play.RunUntil([&] { return aside() < 0.3f; }, 1)) << aside();
}

// What was paid for stands there again, also in a pit that he dug, and what he cleared away doesn't grow again.
TEST(OwnPlanet, KeepsItsBuildings) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Store().InstDataKlas->SeedSwiata = 1;   // elsewhere a plant may stand over his pit
    // A failed ASSERT in here leaves just the lambda and not the test, so the test asserts the
    // player by itself after the first landing.
    auto land = [&] {
        ASSERT_TRUE(GoToHisPlanet(play));
        play.Run(2);
    };
    land();
    play.Picture("own-planet");
    ASSERT_TRUE(MyFunction::Shared()->Player);
    EXPECT_TRUE(MyFunction::Shared()->Player->Active());
    const Ref<OB_ObiektyZespamowane>& registry = Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj;
    // The planet has entries from the start, so the count at the end is relative to them.
    const size_t before = registry->ComposeObiekty->size();
    ASSERT_TRUE(registry->Place(Templates::Find("Planets/Totem"), "Totem", {90, 150, 0}));
    // A function and not a reference, as the second landing brings another ground.
    const auto ground = [] { return Visit().generatorPlanety->TmapContrZiemia; };
    // Goes down from the captain to the first solid cell, and then one further. If the surface is
    // at y = 10, the pit is at 9, and at the end both 9 and 10 must be open.
    Cell pit = ground()->tilemap->WorldToCell(Captain()->Position());
    while (!ground()->GridCellsDict.Contains(pit)) pit = pit + Cell(0, -1);
    pit = pit + Cell(0, -1);
    ASSERT_TRUE(registry->Place(Templates::Find("Garden/GrzadkaOgrodu"), "GrzadkaOgrodu", ground()->tilemap->CellCenter(pit)));
    registry->ComposeObiekty->erase(registry->ComposeObiekty->begin());   // a plant
    // Saved after the erasing, so that the store knows of the missing plant as well as of the two
    // new objects.
    Store().SaveZmienne(true);
    GameMenager::instance->GotToMyShipPoWalce();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    land();
    // Two were placed and one was erased: before + 2 - 1.
    EXPECT_EQ(registry->ComposeObiekty->size(), before + 1);
    EXPECT_TRUE(registry->GetObiektByPrefabName("Totem"));
    for (const Cell& open : {pit, pit + Cell(0, 1)}) EXPECT_FALSE(ground()->GridCellsDict.Contains(open)) << "his bed is buried";
}

// In a world where a hut stands beside the only even ground.
TEST(Outposts, StayWhereHeLands) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ReachZone(2);
    Store().InstDataKlas->SeedSwiata = 6 * 7919;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->setMiejsca = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(2).SetyMiejsc[0];
    place->Seed = place->setMiejsca->SeedMiejsca;
    place->NamePlanety = "Asteroida" + std::to_string(place->Seed);
    ASSERT_TRUE(Launch(play, place));
    // Counted while he is still in the shuttle, because stepping out must not clear any of them
    // away.
    const size_t planned = FindAll<PlanetOutpostHouse>().size();
    // With no huts at all the comparison at the end would hold without showing anything.
    EXPECT_GT(planned, 0u);
    ASSERT_TRUE(StepOut(play));
    EXPECT_EQ(FindAll<PlanetOutpostHouse>().size(), planned);
}

// Puts a place together by hand instead of choosing one on the map. The garden set and the fixed
// seeds give the same ground with water each time, and a single building token is ordered, which
// one of the tests waits for. False when boarding, the launch or stepping out fails.
static bool LandsWhereWaterIs(Play& play) {
    if (!BeginAboard(play)) return false;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Wet";
    place->setMiejsca = New;
    place->setMiejsca->WybranySetPlanety = Assets::Find<SO_SetPlanety>("Planets/Gardens");
    place->setMiejsca->ZasobyDoZespamowania->push_back({Zasoby::BuildingTokens, 1});
    place->Seed = 6;
    Store().InstDataKlas->Level = 3;
    Store().InstDataKlas->SeedSwiata = 1;
    return Launch(play, place) && StepOut(play);
}

// Water would carry him off before he sees that a step is missing.
TEST(Visits, TheShuttleHoldsWhoLetsGoBesideItUnderWater) {
    Play play;
    ASSERT_TRUE(LandsWhereWaterIs(play));
    const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
    const Ref<PlanetWater> water = play.FindA<PlanetWater>();
    ASSERT_TRUE(water);
    // The surface is raised to 12 above the shuttle, so that the whole approach happens under
    // water.
    water->object->SetPosition({water->object->Position().x, lander->Position().y + 12, 0});
    Captain()->Get<Body>()->SetPosition(lander->Position().XY() + Vector2(6, 2));
    play.Run(2);
    Captain()->Get<Body>()->SetPosition(lander->Position().XY() + Vector2(3.2f, -0.5f));
    // His speed is taken from him along with the new position, so that no leftover motion brings
    // him in.
    Captain()->Get<Body>()->SetVelocity({});
    play.Run(0.6f);
    play.Picture("boards-under-water");
    EXPECT_TRUE(play.RunUntil([&] { return lander->Get<Statek>()->PlayerIsOnShip; }, 3)) << (Captain()->Position() - lander->Position()).y;
}

// The token lies where he steps out. What is dug away below the shuttle, and what falls there, neither leaves his sight.
TEST(Visits, LeaveTheShuttleAndItsLootWhereHeFindsThem) {
    Play play;
    ASSERT_TRUE(LandsWhereWaterIs(play));
    // Nobody goes looking for it: within three seconds after he has stepped out, the token is
    // among what was sent ahead.
    EXPECT_TRUE(play.RunUntil([] { return std::ranges::count(GameMenager::instance->MagazynStatkuOB->SentAhead, Zasoby::BuildingTokens) > 0; }, 3)) << "the map has promised it";

    // A copy of where the shuttle stood at the start, since the shuttle itself is what might move.
    const Vector3 lander = MyFunction::Shared()->StatekPlayer->Position();
    const Ref<PlanetWater> water = play.FindA<PlanetWater>();
    ASSERT_TRUE(water);
    water->object->SetPosition({water->object->Position().x, lander.y + 0.5f, 0});
    // Nine units aside he is outside the strip that is dug away, which reaches 4.6 to each side.
    Captain()->SetPosition(lander + Vector3(9, 3));
    play.Run(1);
    TilemapControl& earth = *Visit().generatorPlanety->TmapContrZiemia;
    std::vector<Cell> below;
    // The cells of the strip, down to 11 below the shuttle, are gathered here and removed in a
    // loop of their own, as removing changes the dictionary.
    for (const auto& [at, cell] : earth.GridCellsDict) {
        const Vector3 middle = earth.tilemap->CellCenter(at);
        if (std::abs(middle.x - lander.x) < 4.6f && middle.y > lander.y - 11) below.push_back(at);
    }
    for (Cell one : below) earth.UsunKomorke(one, false);
    // Starts 3 below the shuttle where the ground has just gone. Five seconds later it must still
    // be less than 5 below, so it may sink by 2 at most.
    const Ref<Object> ore = Pools::Get("P").Take(Templates::Find("Props/Ore"), lander + Vector3(3, -3));
    play.Run(5);
    EXPECT_NEAR(MyFunction::Shared()->StatekPlayer->Position().y, lander.y, 0.5f);
    EXPECT_GT(ore->Position().y, lander.y - 5);
}

TEST(Outposts, StandOnThePlanetShootAndBurst) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Outposts";
    place->setMiejsca = New;
    place->setMiejsca->WybranySetPlanety = Assets::Find<SO_SetPlanety>("Planets/Lands");
    // Counts up from 1 to the first seed for which this set of planets builds houses, so that the
    // test does not hang on one particular number.
    place->Seed = 1;
    while (!place->setMiejsca->WybranySetPlanety->CzyGenerowacDomki(place->Seed)) ++place->Seed;
    Store().InstDataKlas->Level = 2;
    Store().InstDataKlas->SeedSwiata = 1;
    ASSERT_TRUE(Launch(play, place));
    ASSERT_TRUE(StepOut(play));
    std::vector<Ref<PlanetOutpostHouse>> houses = FindAll<PlanetOutpostHouse>();
    // Asserted, because the first house is taken from the list below.
    ASSERT_GE(houses.size(), 1u);
    for (const Ref<PlanetOutpostHouse>& one : houses) EXPECT_GT(Distance(one->object->Position(), MyFunction::Shared()->StatekPlayer->Position()), 12) << "he lands before a gun";
    Ref<PlanetOutpostHouse> house = houses[0];
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->SetPosition(house->object->Position() + Vector3(6, 5, 0));
    // The warning is waited for first; only afterwards is his loss of life watched.
    EXPECT_TRUE(play.RunUntil([&] { return house->GunEmission->lamps[0].brightness > 0.5f; }, 6)) << "its gun warns him";
    MiniStatek_Obsluga::instance->Reset();   // his crew would stand in the way
    const Ref<Life> his = captain->Get<Life>();
    const int life = his->LifeT;
    EXPECT_TRUE(play.RunUntil([&] {
        // He is set back to the same spot at every step, or he would drop away while the gun takes
        // aim.
        captain->Get<Body>()->SetPosition(house->object->Position().XY() + Vector2(3, 5));
        return his->LifeT < life;
    }, 6));
    play.Run(0.1f);
    EXPECT_TRUE(captain->FindChild("Attacker/Ring")->Get<SpriteRenderer>()->Enabled()) << "who shot?";
    play.Picture("outpost");

    const auto whole = house->HitPoints();   // the crew may have hit it before
    // Exactly 15 must come off. Then the same hit is used again with 100, which has to be more
    // than the house has left.
    DamageInfo hit(captain, 15, 0, DamageType::Pocisk);
    house->TakeDamage(hit);
    EXPECT_EQ(house->HitPoints(), whole - 15);
    hit.Damage = 100;
    house->TakeDamage(hit);
    play.Run(0.2f);
    play.Picture("outpost-bursts");
    EXPECT_FALSE(house->object->ActiveSelf());
    EXPECT_GE(Pools::Get("P").Count(Templates::Find("Props/Coin")), 10) << "it was worth his shots";
}

TEST(Fountain, StandsInACaveOfItsOwn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ReachZone(2);
    ASSERT_TRUE(GoToAPlanet(play));
    play.Run(0.5f);
    const Ref<Fontanna> fountain = FindAny<Fontanna>();
    ASSERT_TRUE(fountain);
    // The fountain does not stand in the middle of its cave: that lies 3 to the right of it and 3
    // above.
    const Vector2 middle = fountain->object->Position().XY() + Vector2(3, 3);
    EXPECT_FALSE(Physics::OverlapBox(middle, {5.8f, 5.8f}, 0, OnLayer::Walls));
    // The empty box reaches 2.9 below the middle and these rays reach 3.2, so the floor must lie
    // in between, on the left as on the right.
    for (float side : {-1.5f, 1.5f}) EXPECT_TRUE(Physics::Ray(middle + Vector2(side, 0), {0, -1}, 3.2f, OnLayer::Walls));
    // Wherever he hovers in there its button tells what it offers, below him: it hides neither him nor who comes for him.
    const InteractionController& eye = *InteractionController::instance;
    for (const Vector2 beside : {Vector2(1.5f, -0.5f), Vector2(-1.8f, 1.6f)}) {
        // The condition sets him back at each step and yields false, so this runs for the full two
        // seconds on purpose and its result is not asked for.
        play.RunUntil([&] { return Captain()->Get<Body>()->SetPosition(middle + beside), false; }, 2);   // the view comes after him
        ASSERT_TRUE(eye.FallowTarget);
        play.Picture("fountain-button");
        // The upper edge of the button must stay below a point one unit under him, both measured
        // on the screen.
        EXPECT_LT(eye.PanelButtony->WorldRect().Max().y, Camera::Main()->WorldToScreen(Captain()->Position() - Vector3(0, 1)).y);
        // Thirty units up there is nothing to follow any more, so the second spot starts without a
        // target left over from the first.
        ASSERT_TRUE(play.RunUntil([&] { return Captain()->Get<Body>()->SetPosition(middle + Vector2(0, 30)), !eye.FallowTarget; }, 2));
    }
    // With this set, a spot that offered something before must offer nothing for two whole
    // seconds.
    UI_Tlen_Pasek::Instance->RozwalPlanete = true;
    EXPECT_FALSE(play.RunUntil([&] { return Captain()->Get<Body>()->SetPosition(middle + Vector2(1.5f, -0.5f)), eye.FallowTarget; }, 2)) << "too little air is left to win its fight";
}

TEST(Arrival, FindsAPlaceAlsoWhereNoPlanetIsLoaded) {
    Play play;
    const Ref<Object> ground = Object::Create("Ground");
    // The same number has to stand in the mask of the search below, or this ground would not be
    // found.
    ground->layer = 19;
    ground->Add<BoxCollider>()->SetSize({100, 2});
    play.Frame();
    Vector3 place;
    ASSERT_TRUE(MojaPlaneta::TryFindPlanetArrivalPosition({{0, 15, 0}, {100, 40, 0}}, 1, LayerMask(1 << 19), place));
    // The ground is 2 high around y = 0, so its top is at 1, and the place found lies 12 above
    // that.
    EXPECT_NEAR(place.y, 13, 0.1f);
}

// She is the first of his crew: he sees her, and goes there.
TEST(Arrival, LeavesTheSleeperForHimToFind) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    MojaPlaneta& place = *MojaPlaneta::instance;
    ASSERT_TRUE(play.RunUntil([] { return FindObject("LandedPod(Clone)").Alive(); }, 1));
    const Ref<Object> site = FindObject("LandedPod(Clone)"), sleeper = site->GetBelow<ItemLoot>()->object;
    // Called before PlayerSpamPoz is read, as that tells where the lander will come down.
    place.UstawTeleportNaStartJesliNieMaLotniska();
    site->SetPosition(place.PlayerSpamPoz - Vector3(5, 9));   // where the lander will stand
    ASSERT_TRUE(play.RunUntil([&] { return place.WyszedlPierwszyRazZEStatku; }, 10));
    // The pod was put right into the lander's way, so this distance shows that the sleeper was
    // moved and not landed upon.
    EXPECT_GT(Distance(sleeper->Position(), place.ZespamowanyStatek->Position()), 10);
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(sleeper));
    EXPECT_LT(Distance(site->GetBelow<PickUp_Zasob>()->object->Position(), sleeper->Position()), 4) << "what lies beside her comes along";
    play.Picture("arrival-sleeper");
    // She is brought near him by hand, and then it goes in two stages: after one second she is
    // still loot, and within the next two she hangs on the tow line.
    sleeper->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(3, 1));
    play.Run(1);
    EXPECT_EQ(sleeper->layer, OnLayer::Loot) << "he looks around first";
    EXPECT_TRUE(play.RunUntil([&] { return sleeper->layer == OnLayer::TowLine; }, 2));
}

TEST(Fountain, GivesFuelOnceItIsFullAndDefended) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    Ref<Fontanna> fountain = Copy(Templates::Find("Planets/Fountain"), captain->Position() + Vector3(5, -1, 0))->Get<Fontanna>();
    fountain->IleSekund = 2;
    auto canisters = [&] { return Pools::Get("P").Count(fountain->Kanister); };
    // Without bosses the test itself says when the fight is open and when it is won, through
    // BossPokonany and NaPokonanieBossa further down.
    fountain->Bosses = nullptr;   // nobody comes
    // Longer than the two seconds it needs, so a fountain that ran without being woken would have
    // given a can by now.
    play.Run(3);
    EXPECT_EQ(canisters(), 0);
    const Vector2 beside = fountain->object->Position().XY() + Vector2(4, 1.8f);
    play.RunUntil([&] {
        captain->Get<Body>()->SetPosition(beside);
        return false;
    }, 0.5f);
    play.Picture("fountain-sleeps");
    play.Press(Key::E);
    play.Run(1);
    play.Picture("fountain");
    EXPECT_GT(fountain->IleSekundMinelo, 0) << "he has woken it";
    EXPECT_EQ(canisters(), 0);
    fountain->BossPokonany = false;
    // With this it has had three seconds since the key, more than its two. The fight is not won,
    // though, so there is still no can.
    play.Run(2);
    EXPECT_EQ(canisters(), 0);
    MiniStatek_Obsluga::instance->Reset();   // his crew would bring it to him
    MagaerKomunikatow::instance->ForgetPlace();   // it is told anew
    fountain->NaPokonanieBossa();
    // He is held 30 units above for three seconds; a can that came after him would then be found
    // far from the fountain.
    play.RunUntil([&] { return captain->Get<Body>()->SetPosition(beside + Vector2(0, 30)), false; }, 3);
    play.Picture("fountain-can");
    EXPECT_EQ(canisters(), 1);
    EXPECT_FALSE(fountain->Jet->Active()) << "it is empty";
    EXPECT_EQ(fountain->PivOBjekt->LocalScale().y, 0);
    const Ref<Object> can = FindObject("Fuel(Clone)");
    EXPECT_LT(Distance(can->Position(), fountain->object->Position()), 6) << "it waits there, however far he is";
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(can));
    EXPECT_TRUE(Hints::Tells("BossBeaten"));
    // Once he is back beside the fountain, the layer tells that the can hangs on his line.
    ASSERT_TRUE(play.RunUntil([&] { return captain->Get<Body>()->SetPosition(beside), can->layer == OnLayer::TowLine; }, 2));
    // The hint is asked for again only after another frame, which gives it time to go out.
    play.Frame();
    EXPECT_FALSE(Hints::Tells("BossBeaten")) << "he has it";
}

// Whenever he meets them, he sees what they have left. Meanwhile his air runs on.
TEST(Fountain, ShowsTheLifeOfItsBosses) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ReachZone(2);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    const Ref<Fontanna> fountain = Copy(Templates::Find("Planets/Fountain"), Captain()->Position() + Vector3(5, -1, 0))->Get<Fontanna>();
    fountain->IleSekund = 4;
    const ProgressBar& life = *fountain->BossLife;
    EXPECT_FALSE(life.object->Active());
    const float air = UI_Tlen_Pasek::Instance->ObecnyCzas;
    // Woken directly, without the key, since here only the bosses matter.
    fountain->Aktywowana();
    ASSERT_TRUE(play.RunUntil([&] { return fountain->Bosses->Zespamowal; }, 20));
    const Ref<SegmentedWorm2D> worm = fountain->Bosses->ListaZesp.front()->GetBelow<SegmentedWorm2D>();
    // Takes away half of the life in the worm's head. What is left of the bosses must then read
    // about one half, with 0.1 to spare either way.
    worm->HeadHealth = worm->maxHeadHealth / 2;
    play.Run(0.1f);
    EXPECT_NEAR(fountain->Bosses->LifeLeft(), 0.5f, 0.1f);
    EXPECT_TRUE(life.object->Active());
    const Ref<UI_WaveTimer> wave = play.FindA<UI_WaveTimer>();
    // Switched on by hand while the bosses' bar shows. Its own bar has to give way to that one,
    // and to come back once the fight is won.
    wave->object->SetActive(true);
    EXPECT_FALSE(wave->progressBar->object->Active()) << "it would lie over their life";
    EXPECT_LT(UI_Tlen_Pasek::Instance->ObecnyCzas, air - 0.2f);
    const Vector2 away = Captain()->Position().XY() + Vector2(0, 60);
    worm->SetEnabled(false);   // it would come after him
    // Says that not all of them have arrived yet. In this state the bar has to stay for the full
    // four seconds although he is 60 units away; with the flag back at true the same distance
    // makes it vanish.
    fountain->Bosses->Zespamowal = false;
    EXPECT_FALSE(play.RunUntil([&] { return Captain()->Get<Body>()->SetPosition(away), !life.object->Active(); }, 4)) << "another one is on his way";
    fountain->Bosses->Zespamowal = true;
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<Body>()->SetPosition(away), !life.object->Active(); }, 4)) << "he has left them behind";
    fountain->NaPokonanieBossa();
    play.Run(5);
    EXPECT_FALSE(life.object->Active());
    EXPECT_TRUE(wave->progressBar->object->Active());
}

// Its can would lie on the next planet.
TEST(Fountain, GivesNothingToWhoLeavesItsBosses) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ReachZone(2);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    const Ref<Fontanna> fountain = Copy(Templates::Find("Planets/Fountain"), Captain()->Position() + Vector3(5, -1, 0))->Get<Fontanna>();
    // Kept before the place is won, so that the count at the end does not have to ask the fountain
    // for it.
    const Ref<Object> can = fountain->Kanister;
    fountain->IleSekund = 1;
    fountain->Aktywowana();
    ASSERT_TRUE(play.RunUntil([&] { return fountain->Bosses->Zespamowal; }, 20));
    // One second is what this fountain needs, so only the bosses who are still alive stand between
    // it and its can.
    play.Run(1);
    GameMenager::instance->PlaceWon();
    play.Run(0.5f);
    EXPECT_EQ(Pools::Get("P").Count(can), 0);
}

TEST(MiningPlanetGrid, ComesBackAsItWasAndRefusesNonsense) {
    List<GridPlacement> grid = New;
    // Cell 0 is plain, cell 1 is hidden and holds four gems, and cell 2 keeps an empty list of
    // layers. So two of the three come back, in their old order.
    for (int i = 0; i < 3; ++i) {
        auto cell = Shared<PlanetCell>::New();
        cell->Life = 2 + i;
        cell->Ukryty = i == 1;
        cell->warstwy = New;
        if (i < 2) *cell->warstwy = {PlanetCell::Rodzaj::DrugiPlanZiemia, PlanetCell::Rodzaj::Ziemia};
        if (i == 1) cell->Resource = Shared<IleResourcow>::New(Zasoby::Gems, 4);
        grid->push_back({Cell(i, 7), PlacmentData({Cell(i, 7)}, 0, 0, cell)});
    }
    List<GridPlacement> back = MiningPlanetGridCodec::Decode(MiningPlanetGridCodec::Encode(grid));
    ASSERT_EQ(back->size(), 2u) << "the one without a layer is no cell";
    EXPECT_EQ(back[1].Position(), Cell(1, 7));
    EXPECT_TRUE(back[1].Data.ObiektKomorki->Ukryty);
    EXPECT_EQ(back[1].Data.ObiektKomorki->Resource->Ilosc, 4);
    EXPECT_EQ(*back[0].Data.ObiektKomorki->warstwy, *grid[0].Data.ObiektKomorki->warstwy);
    // Wraps bare numbers with gzip and base64, so that a text can be wrong in its content although
    // its wrapping is whole. Both kinds of damage must end in the same exception.
    auto packed = [](std::initializer_list<int> numbers) {
        BinaryWriter out;
        for (int number : numbers) out.Int(number);
        return ToBase64(Gzip(out.Take()));
    };
    for (const std::string& text : {packed({2, 0}), packed({1, -1}), packed({1, 1000001}), packed({1, 5, 3}), std::string("nonsense")}) {
        EXPECT_THROW(MiningPlanetGridCodec::Decode(text), std::runtime_error);
    }
}

// Everybody's areas are the same.
TEST(Areas, HaveTheirPlaces) {
    Play play;
    Bibl_SetPlanet& library = *Assets::Find<Bibl_SetPlanet>("Planets/All");
    struct Case {
        int area;
        size_t places;
        bool ship, finale;
    };
    // Each case holds the area, its number of places, whether the last one is a ship, and whether
    // it is the finale. The even areas end at a ship, the seventh with the finale.
    for (const Case& c : {Case{1, 2, false, false}, {2, 2, true, false}, {3, 2, false, false}, {4, 4, true, false}, {5, 5, false, false}, {6, 5, true, false}, {7, 5, false, true}}) {
        SCOPED_TRACE(c.area);
        const AreaSetup area = library.GetAreaSetup(c.area);
        // Asserted, because back() below needs a list that is not empty.
        ASSERT_EQ(area.SetyMiejsc.size(), c.places);
        const SetMiejsca& last = *area.SetyMiejsc.back();
        EXPECT_EQ(last.rodzajMiejsca != RodzajMiejsca::Rodzaj::Asteroida, c.ship);
        EXPECT_EQ(last.IsMechFinale, c.finale);
        EXPECT_TRUE(last.OstaniWArea);
        // For area 4 with its four places this is 400 + 4 - 1 = 403.
        EXPECT_EQ(last.SeedMiejsca, 100 * c.area + static_cast<int>(c.places) - 1);
        EXPECT_EQ(last.ZasobyDoZespamowania->back().Typ, Zasoby::BuildingTokens);
    }
    // Whatever the single shares are, together they must make up the 30 again, so nothing may be
    // lost in dividing.
    const std::vector<int> parts = Bibl_SetPlanet::Rozdziel(30, 5, 5);
    EXPECT_EQ(std::accumulate(parts.begin(), parts.end(), 0), 30);
}
