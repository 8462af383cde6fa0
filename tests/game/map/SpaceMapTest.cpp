/*
 * Plays the space map as a player would and checks the loaded scenes, the saved values and where
 * pictures lie on the screen. A test builds its Play, calls BeginAboard, shapes the save through
 * Saved or Reach, and then calls OpenMap, so that the map opens on that state. The helpers read
 * the running game through shared instances such as UI_Space and GameMenager, so TheMap and
 * OnScreen need an open map. Icons are compared with each other in world units, and with windows
 * and buttons in screen units.
 */
#include <gtest/gtest.h>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/items/perks/PerkData.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/route/MapNodePreview.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/map/route/MapRouteRenderer.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/records/MiningPlanetState.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/SavedKeys.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/sky/space/BacgroundScroller.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

static PlayerData& Saved() { return *DataCr::instance->InstDataKlas; }
static Gen_Mapy_Swiata& TheMap() { return *UI_Space::instance->GenMapySwiata; }

// Call it before OpenMap. The fuel belongs to it: 3 is enough for a flight, while with 2 the map
// refuses, and a test would then fail at the button instead of at what it checks.
static void Reach(int area, int stage = 0) {
    ReachZone(area, stage);
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
}

// The first area from `from` on whose way forks.
static int AreaWithFork(int from) {
    // There is no upper limit: the search ends only at an area that forks, so callers have no miss
    // to handle. An empty result of GenerateBranch means that the way doesn't fork.
    for (int area = from;; ++area) {
        int stages = static_cast<int>(Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(area).SetyMiejsc.size());
        if (MapRouteGenerator(area).GenerateBranch(stages, 0.4f, false)) return area;
    }
}

// The map will ask where he goes on.
static int ReachAFork(int from = 3) {
    const int area = AreaWithFork(from);
    const int stages = static_cast<int>(Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(area).SetyMiejsc.size());
    // He is put on the very stage at which the branch starts, so the question is due as soon as
    // the map opens. The result is used unchecked, so this call has to give a branch.
    Reach(area, MapRouteGenerator(area).GenerateBranch(stages, 1, true)->Order);
    return area;
}

// Holds only for the camera as it is now: after a scroll, a zoom or a turn of the phone it has to
// be asked again.
static Vector2 OnScreen(const Shared<Dane_O_Miejscu>& place) { return Camera::Main()->WorldToScreen(place->ZespIkonkaNaMapie->object->Position()).XY(); }
// The piece of sky behind the shown area.
static std::string Sky() {
    const Ref<BacgroundScroller>& row = UI_Space::instance->Sky;
    const float x = Camera::Main()->object->Position().x;
    for (const Ref<Objekt_Bg>& piece : row->activeObjects) {
        // The start belongs to a piece and the end doesn't, so at a seam only one matches: with
        // pieces from 0 to 10 and from 10 to 20, x = 10 gives the second. No match gives an empty
        // name.
        if (piece->PozycjaXStart().x <= x && x < piece->PozycjaXKoncowa().x) return piece->object->name;
    }
    return "";
}
static void PressButton(Play& play, const std::string& name) { play.Click(play.Find("Screen/Safe/" + name)->Get<RectTransform>()->WorldCenter()); }

// He wins the place on which he is.
static bool Win(Play& play) {
    GameMenager::instance->PlaceWon();
    return play.RunUntil([] { return UI_Space::instance.Alive(); }, 5);
}

// From a new game to the second area: each place is marked, the map flies on by itself, the lock bursts, he is home.
TEST(SpaceMap, LeadsThroughAnAreaAndOpensTheNextOne) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(OpenMap(play));
    play.Run(1);
    play.Picture("map");
    const Shared<Dane_O_Miejscu> first = TheMap().DaneZaznaczanego;
    ASSERT_TRUE(first);
    EXPECT_EQ(first->NamePlanety, "Asteroida100");
    play.Click(OnScreen(TheMap().GetStagePlace(1, 1)));   // any place of the way means the next one
    EXPECT_EQ(TheMap().DaneZaznaczanego, first);
    PressButton(play, "Fly");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
    EXPECT_FALSE(Scenes::IsLoaded("MyShip") || Scenes::IsLoaded("UI_Space"));
    EXPECT_EQ(Saved().IleStageow, 2);
    play.Run(1);

    ASSERT_TRUE(Win(play));
    play.Run(0.8f);
    // Escape comes while the map is still busy with the won place. The place must be marked all
    // the same, and the flight to the next one has to follow without a press.
    play.Press(Key::Escape);                              // it can't be held up
    play.Run(0.7f);
    play.Picture("map-taken");
    EXPECT_TRUE(TheMap().GetStagePlace(1, 0)->Zdobyta);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 8));
    EXPECT_EQ(GameMenager::instance->WybraneMiejsceNaMapie->NamePlanety, "Asteroida101");
    play.Run(1);

    // This ore is followed to the end: it goes into the lander's store here and has to be in the
    // ship's store after the change of area.
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Ruda, 4);
    GameMenager::instance->PlaceWon();   // a card ends the trip, another one begins the leap
    // The win saves this flag, by which the map still knows later that the next area is due. Once
    // the lock has burst it must be down again.
    EXPECT_TRUE(DataCr::instance->LoadBool(GameMenager::AreaWon));
    ASSERT_TRUE(LeapOn(play, "Planeta"));
    const double leaps = Time::RealNow();
    ASSERT_TRUE(play.RunUntil([] { return Saved().Level == 2; }, 20));
    play.Run(0.6f);
    play.Picture("map-unlock");
    play.Run(1);
    play.Picture("map-unlocked");
    EXPECT_FALSE(DataCr::instance->LoadBool(GameMenager::AreaWon));
    EXPECT_EQ(Saved().OdblokowanyLevel, 2);
    EXPECT_EQ(Saved().Stage, 0);
    EXPECT_EQ(Saved().MiningPlanet->Area, 2);
    ASSERT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("UI_Space"); }, 8));
    EXPECT_LT(Time::RealNow() - leaps, 9) << "he only watches, the last three seconds the new map";
    play.Run(1);
    EXPECT_TRUE(MyShip_Manager::instance->ScenKontener->Active());
    EXPECT_TRUE(play.RunUntil([] { return ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda) >= 4; }, 6)) << "the lander unloads before anything else is told";
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("FuelWaits") || StatekPaliwo::instance->CzyZatankowany(); }, 20)) << "then he reads what comes next, unless the crew does it";
    // The test fills the tank itself, as the crew may or may not have done it; with a full tank
    // the loop doesn't run. With fuel aboard a flight could start, and yet the ring must stay away
    // for 6 seconds.
    StatekPaliwo& tank = *StatekPaliwo::instance;
    while (!tank.CzyZatankowany()) tank.InputPulki->UmiescNaPulce(Zasoby::Fuel);
    EXPECT_FALSE(play.RunUntil([] { return Hangar::instance->RingShows(); }, 6)) << "nobody flies off before he has looked around at home";
    // GoogleTest evaluates what follows the check only when it fails, so front() is reached only
    // with something in the log.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// The program may be closed at any moment between the last place and the next area.
TEST(SpaceMap, OpensTheNextAreaAlsoLater) {
    for (bool told : {true, false}) {   // or all places are taken, and that is enough
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        // Both places of the first area are entered as taken. The value tells whether the map has
        // marked the place yet: the false one is still to be marked, which the map does by itself
        // on opening.
        Saved().MiejsceZdobyte["Asteroida100"] = true;
        Saved().MiejsceZdobyte["Asteroida101"] = false;
        // With told false there is no flag to go by, and the map must conclude from the two places
        // that the area is done.
        DataCr::instance->SaveBool(GameMenager::AreaWon, told);
        ASSERT_TRUE(OpenMap(play));
        EXPECT_TRUE(play.RunUntil([] { return Saved().Level == 2; }, 8)) << told;
        ASSERT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("UI_Space"); }, 10));
        EXPECT_FALSE(DataCr::instance->LoadBool(GameMenager::AreaWon)) << "once is enough";
    }
}

// It has no number.
static bool SaysWhatTheMineIs(int area) {
    const std::vector<Ref<WorldText>> words = TheMap().Area(area)->MiningPlanet->ZespIkonkaNaMapie->object->GetAllBelow<WorldText>();
    // Just one text may stand below the icon, so a number beside the word makes this false, and so
    // does no text at all. The size is asked first because front() needs a list that isn't empty.
    return words.size() == 1 && words.front()->Text() == Language::Text("Map/Mine");
}

TEST(SpaceMap, ShowsThatNobodyFliesToAnEmptiedMine) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Saved().Level = Saved().OdblokowanyLevel = 2;
    // More than the 3 that suffice for a flight, so a refusal can come only from the emptied
    // planet.
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 9);
    Shared<PlanetaData> emptied = New;
    emptied->Destroyed = true;
    Saved().PlanetaDataDict["MiningPlanet-area-2"] = emptied;
    ASSERT_TRUE(OpenMap(play));
    EXPECT_FALSE(SaysWhatTheMineIs(2));
    TheMap().SelectDestinationFromInput(TheMap().Area(2)->MiningPlanet->ZespIkonkaNaMapie->object);
    play.Run(0.5f);
    const Ref<CustomButton>& fly = UI_Space::instance->BtnGotOPlanet;
    // The button stays in sight and only its style says no. The method is also called directly,
    // past the button, and the map must still be there a second later.
    EXPECT_TRUE(fly->object->Active());
    EXPECT_EQ(fly->style, Style::Disable);
    UI_Space::instance->BtnGoToPlanet();
    play.Run(1);
    EXPECT_TRUE(UI_Space::instance);
}

TEST(SpaceMap, AsksAtAForkAndRemembersTheChoice) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const int area = ReachAFork();
    ASSERT_TRUE(OpenMap(play));
    MapRouteChoiceController& choice = *TheMap().RouteChoice;
    ASSERT_TRUE(choice.IsChoosing());
    play.Run(1);
    play.Picture("map-fork");
    const Gen_Mapy_Swiata::ObszarComp& shown = *TheMap().Area(area);
    // The place on the side way is the last of the list, behind the main way, and its RouteOrder
    // is the index of the main place at the same step. With main places 0 to 3 and a fork at step
    // 2, side is entry 4 and main is entry 2.
    const Shared<Dane_O_Miejscu> side = shown.ListaObiektow.back(), main = shown.ListaObiektow[static_cast<size_t>(side->RouteOrder)];

    play.Click(OnScreen(main));
    play.Run(0.5f);
    EXPECT_EQ(choice.State(), MapRouteUiState::PreviewingNode);
    play.Click(play.FindA<MapNodePreviewHud>()->closeButton->object->Get<RectTransform>()->WorldCenter());   // not this one
    play.Run(0.3f);
    EXPECT_EQ(choice.State(), MapRouteUiState::ChoosingRoute);

    // The language changes while the question is out of sight, so its title has to be written anew
    // on the return to the map.
    UI_Space::instance->BtnGoToStronaGlowna();            // to the settings
    Language::Set("pl");
    UI_Space::instance->BtnMapa();
    play.Run(0.5f);
    EXPECT_EQ(play.FindA<MapNodePreviewHud>()->choiceTitle->_textLabel->Text(), "Wybierz trasę");
    Language::Set("en");
    play.Click(OnScreen(side));
    play.Run(1.5f);
    play.Picture("map-preview");
    PressButton(play, "Fly");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5));
    EXPECT_EQ(Saved().MapRouteChoices->Get(MapRouteNames::Choice(area, side->RouteOrder)), side->RouteNodeId);
    play.Run(1);
    ASSERT_TRUE(Win(play));
    play.Run(2);
    play.Picture("map-chosen");
    // The lander needn't lie exactly on an icon, so it is judged by distance: of the places on the
    // way as he chose it, the nearest must be the one of the saved stage.
    const auto fromLander = [](const Shared<Dane_O_Miejscu>& place) { return Distance(TheMap().lander->Position(), place->ZespIkonkaNaMapie->object->Position()); };
    const std::vector<Shared<Dane_O_Miejscu>> way = TheMap().GetActivePlaces(area);
    EXPECT_EQ(*std::ranges::min_element(way, {}, fromLander), TheMap().GetStagePlace(area, Saved().Stage)) << "the lander is at the place that he has just won";
    EXPECT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("UI_Space"); }, 8)) << "it flies on";
}

// Behind a won place the map asks for the way, and he has time for something else. What he won stays won, and his trip's perks
// end with it.
TEST(SpaceMap, AForkMidwayIsStillThereHoweverHeLeavesIt) {
    for (bool overHisPlanet : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        const int area = AreaWithFork(3), stages = static_cast<int>(Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(area).SetyMiejsc.size());
        const int fork = MapRouteGenerator(area).GenerateBranch(stages, 1, true)->Order;
        // One stage before the fork, so the question comes after a win and not on opening. This
        // needs a fork that isn't at stage 0.
        Reach(area, fork - 1);
        ASSERT_TRUE(OpenMap(play));
        UI_Space::instance->BtnGoToPlanet();
        ASSERT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("UI_Space") && MyFunction::Shared()->Player; }, 8));
        play.Run(1);
        PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
        // A used perk and an open window are left behind on purpose: the window must be gone when
        // the map asks, and the perk when he is home.
        perks.Used_perks_List.push_back(perks.AllPerks.front());
        GameMenager::instance->OpenShowInfoOpisDown("What the perk does that he has just chosen", true);
        ASSERT_TRUE(Win(play));
        // The map first marks the won place by itself, and only when it has finished are the
        // buttons tried.
        const auto asks = [] { return TheMap().RouteChoice->IsChoosing() && !UI_Space::instance->ActsByItself(); };
        ASSERT_TRUE(play.RunUntil(asks, 10));
        play.Frame();
        EXPECT_FALSE(play.IsOpen("UI_ShortInfo")) << "it would lie over the way back";

        PressButton(play, "More");
        play.Run(0.5f);
        EXPECT_FALSE(play.Find("Screen/Safe/Back")->Active()) << "it would lie over the menu";
        UI_Space::instance->BtnMapa();
        play.Run(0.5f);
        EXPECT_TRUE(asks());
        // He gets home either over his planet, where the trip is ended as from the pause, or
        // straight from the map. Both ways must clear the perks and leave the question open.
        if (overHisPlanet) {
            UI_Space::instance->BtnMojaPlaneta();
            ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 8));
            play.Run(1);
            GameMenager::instance->BtnKoniecGry();   // as the pause does it
        } else {
            PressButton(play, "Back");
        }
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 8));
        play.Run(1);
        EXPECT_TRUE(perks.Used_perks_List.empty());
        DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
        ASSERT_TRUE(OpenMap(play));
        EXPECT_TRUE(play.RunUntil(asks, 10));
    }
}

TEST(SpaceMap, LookingAtOtherAreasChangesNothing) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Reach(4);
    ASSERT_TRUE(OpenMap(play));
    // Kept for comparison after the click on a place of area 5: the map may show another area, but
    // the save must go on speaking of the one he is in.
    const int stages = Saved().IleStageow, stage = Saved().Stage;
    const std::string sky = Sky();
    PressButton(play, "Next area");
    play.Run(1);
    EXPECT_NE(Sky(), sky);
    play.Picture("map-locked");
    EXPECT_TRUE(TheMap().Area(5)->IkonkaKlodki);
    play.Click(OnScreen(TheMap().GetStagePlace(5, 0)));
    EXPECT_EQ(Saved().IleStageow, stages);
    EXPECT_EQ(Saved().Stage, stage);
    EXPECT_FALSE(play.Find("Screen/Safe/Fly")->Active()) << "nobody flies to a locked area";
    PressButton(play, "Former area");
    play.Run(1);
    EXPECT_EQ(Sky(), sky) << "an area keeps its sky";
    PressButton(play, "Fly");                             // to the place that he chose before
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
    // The id names area 4 and its first stage, so the flight follows the earlier choice and not
    // the place that he clicked last.
    EXPECT_EQ(GameMenager::instance->WybraneMiejsceNaMapie->RouteNodeId, "area-4-stage-0-main");
    EXPECT_EQ(Saved().IleStageow, 4);
}

TEST(SpaceMap, TellsOfTheMiningPlanetAndFliesThere) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Reach(2);
    auto visited = Shared<PlanetaData>::New();
    visited->IsMiningPlanet = true;
    visited->ResourceMineraly = New;
    *visited->ResourceMineraly = {{Zasoby::Ruda, 122}, {Zasoby::Uranium, 10}, {Zasoby::Water, 8}};
    DataCr::instance->SavePlanetData(MiningPlanet::Key(2), visited);
    // The request is made before the map exists. The map takes it up on opening and chooses the
    // mine instead of the next place on the way.
    UI_Space::RequestMiningPlanetSelection();             // as from aboard
    ASSERT_TRUE(OpenMap(play));
    play.Run(1.5f);
    play.Picture("map-mine");
    const OknoZOpisem& told = *UI_Space::instance->OknoBoczne;
    EXPECT_LE(told.TextUp->_textLabel->Rectangle().Size().y + told.TextDown->_textLabel->Rectangle().Size().y, told.Okno->Size().y) << "the text hangs out of its window";
    for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(2)->AllPlaces()) {
        // The right edge of each picture must lie left of the window, which asks for more than no
        // overlap: a place higher or lower than the window has to keep clear of that side too.
        const Vector3 end = place->ZespIkonkaNaMapie->Sprite->WorldBounds().Max();
        EXPECT_LT(Camera::Main()->WorldToScreen(end).x, told.Okno->WorldRect().x) << "it covers " << place->NamePlanety;
    }
    // The record has served the window and is removed while the mine is chosen. Neither the choice
    // nor the flight may depend on it.
    DataCr::instance->UsunPlanetData(MiningPlanet::Key(2));
    ASSERT_TRUE(TheMap().DaneZaznaczanego);
    EXPECT_TRUE(TheMap().DaneZaznaczanego->IsMiningPlanet());
    PressButton(play, "Fly");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
    EXPECT_TRUE(MiningPlanet::IsActive());
}

TEST(SpaceMap, WhatItTellsOfAPlanetHidesNoPlace) {
    for (const auto& [width, height, area] : {std::tuple(1600, 900, 2), {1560, 720, 2}, {1560, 720, 3}, {720, 1560, 2}}) {
        SCOPED_TRACE(std::to_string(width) + ", area " + std::to_string(area));
        Play play("", {.width = width, .height = height, .phone = width != 1600});
        // Here, each test that gives Play a device accepts the terms before BeginAboard.
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        Reach(area);
        UI_Space::RequestMiningPlanetSelection();
        ASSERT_TRUE(OpenMap(play));
        play.Run(1.5f);
        const Rect window = UI_Space::instance->OknoBoczne->Okno->WorldRect();
        for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(area)->AllPlaces()) {
            const Bounds icon = place->ZespIkonkaNaMapie->Sprite->WorldBounds();
            // The window is measured on the screen and the icon in the world, so the icon's
            // corners go through the camera first.
            EXPECT_FALSE(window.Overlaps(Rect::FromCorners(Camera::Main()->WorldToScreen(icon.Min()).XY(), Camera::Main()->WorldToScreen(icon.Max()).XY()))) << place->NamePlanety;
        }
    }
}

TEST(SpaceMap, AsksForFuelAndLeadsAwayOnlyOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(OpenMap(play));
    // Set with the map already open, so the fuel has to be looked up at the press and not when the
    // map is made.
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 2);
    UI_Space::instance->BtnGoToPlanet();
    play.Run(0.5f);
    EXPECT_TRUE(Scenes::IsLoaded("UI_Space"));
    EXPECT_FALSE(GameMenager::instance->JestemNaInnejPlnecie);
    play.Picture("map-no-fuel");
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    // The tank is enough now, so fuel can't be what stops the next two presses. The way home was
    // chosen first, and while the map is leaving neither the planet nor the arena may be loaded as
    // well.
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
    UI_Space::instance->BtnGoToPlanet();
    UI_Space::instance->BtnArena();
    play.Run(2);
    EXPECT_TRUE(Scenes::IsLoaded("MyShip"));
    EXPECT_FALSE(Scenes::IsLoaded("Planeta") || Scenes::IsLoaded("Arena_Na_Planecie") || Scenes::IsLoaded("UI_Space"));
    ASSERT_TRUE(OpenMap(play));
    play.Run(1);
    EXPECT_FALSE(MagaerKomunikatow::instance->Shown()) << "he has fuel now: " << LastTold();
}

// By chance, instead of along the way; and the chosen place counts as taken.
TEST(SpaceMap, DevelopersStrewTheIconsApart) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Reach(4);
    ASSERT_TRUE(OpenMap(play));
    Gen_Mapy_Swiata& map = TheMap();
    map.ScatterIcons();
    play.Run(0.5f);
    const std::vector<Gen_Mapy_Swiata::MapIconLayoutItem>& icons = map.Area(4)->Icons;
    ASSERT_EQ(icons.size(), 5u);
    for (const auto& one : icons) {
        for (const auto& other : icons) {
            // An icon is skipped against itself, where the distance is 0. The limit is the map's
            // own, so a change of minimumNodeDistance needs no change here.
            if (one.Icon != other.Icon) EXPECT_GT(Distance(one.Icon->Position(), other.Icon->Position()), map.minimumNodeDistance);
        }
    }
    map.SetZaznaczonaJakoZdobyta();
    EXPECT_TRUE(UI_Space::instance->JesliCosJestZdobyte());
}

// Somebody edited the saved game.
TEST(SpaceMap, OpensAtWhatExists) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Three things that don't fit: a stage far beyond the end of the area, a taken place of an
    // unknown name, and a choice for area 3 that points into area 9. The map must fall back on the
    // first step and log nothing.
    Reach(3, 77);
    Saved().MiejsceZdobyte["Nowhere"] = false;
    Saved().MapRouteChoices = New;
    Saved().MapRouteChoices["area-3-stage-1"] = "area-9-stage-1-choice";
    ASSERT_TRUE(OpenMap(play));
    play.Run(2);
    ASSERT_TRUE(TheMap().DaneZaznaczanego);
    EXPECT_EQ(TheMap().DaneZaznaczanego->RouteOrder, 0);
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// One press closes one window: the map is still there behind the gear.
TEST(SpaceMap, StaysWhenTheGearIsClosed) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(OpenMap(play));
    // Two rounds over the same open map, one closing the gear with Escape and one with the pad. B
    // closes the gear and also the map, so a press that got through to both windows would show as
    // a missing UI_Space.
    for (bool keys : {true, false}) {
        if (keys) UI_Equipment::Open();
        else play.Press(pad, PadButton::Y);
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Equipment"); }, 3));
        play.Run(0.5f);
        if (keys) play.Press(Key::Escape);
        else play.Press(pad, PadButton::B);
        play.Run(1);
        EXPECT_FALSE(play.IsOpen("UI_Equipment"));
        EXPECT_TRUE(play.IsOpen("UI_Space"));
    }
    play.Press(pad, PadButton::B);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Space"); }, 3)) << "the next one leaves the map";
}

// On the main page, at a fork and beside the way there is always something selected.
TEST(SpaceMap, AGamepadIsEnough) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    ReachAFork();
    ASSERT_TRUE(OpenMap(play));
    const MapRouteChoiceController& choice = *TheMap().RouteChoice;
    // The pause lets the selection move before the next button acts on it. The very last press
    // goes without the helper, as it is followed by waiting for the map to leave.
    auto press = [&](PadButton button) {
        play.Press(pad, button);
        play.Run(0.4f);
    };
    // Nothing is pointed at before this: A takes what the question has selected by itself, which
    // has to be one of the places.
    press(PadButton::A);
    EXPECT_EQ(choice.State(), MapRouteUiState::PreviewingNode);
    play.Picture("map-pad-fly");
    const Ref<Object> fly = play.Find("Screen/Safe/Fly");
    EXPECT_EQ(EventSystem::Current()->Selected(), fly) << "which shows the button that flies";
    press(PadButton::Up);
    play.Picture("map-pad-back");
    EXPECT_TRUE(EventSystem::Current()->Selected()->IsBelow(*play.Find("Screen/Places"))) << "another place can still be chosen";
    press(PadButton::B);
    EXPECT_EQ(choice.State(), MapRouteUiState::ChoosingRoute);
    press(PadButton::Start);                              // to the main page
    press(PadButton::Left);
    press(PadButton::A);                                  // back to the map
    ASSERT_TRUE(choice.IsChoosing());
    press(PadButton::Up);
    press(PadButton::A);
    play.Press(pad, PadButton::A);                        // once more: there
    EXPECT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("UI_Space"); }, 5));
}

TEST(SpaceMap, FitsAnUprightPhone) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    Reach(5);
    ASSERT_TRUE(OpenMap(play));
    play.Run(1);
    play.Picture("map-upright");
    for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(5)->AllPlaces()) {
        const Vector2 at = OnScreen(place);
        // Leaves 20 free at each side of a screen 720 wide; the logo below gets 10.
        EXPECT_TRUE(at.x > 20 && at.x < 700) << place->NamePlanety;
    }
    play.Tap(OnScreen(TheMap().Area(5)->MiningPlanet));
    play.Run(1);
    EXPECT_TRUE(TheMap().DaneZaznaczanego->IsMiningPlanet());
    play.Picture("map-upright-mine");
    play.Tap(Device::PlaceOf(*play.Find("Screen/Safe/More")));
    play.Run(1);
    play.Picture("map-upright-home");
    const Ref<Object> logo = UI_Space::instance->LogoGry;
    const Bounds area = logo->Get<SpriteRenderer>()->LocalBounds();
    EXPECT_GT(Camera::Main()->WorldToScreen(logo->PointToWorld(area.Min())).x, 10);
    EXPECT_LT(Camera::Main()->WorldToScreen(logo->PointToWorld(area.Max())).x, 710);
}

TEST(SpaceMap, NumbersLeaveThePlacesOfAnUprightPhoneToBeSeenFromNearAndFar) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(OpenMap(play));
    for (float view : {1.0f, 2.0f}) {
        // At 2 the camera shows twice the height, so everything looks half as large. What counts
        // is therefore the number's share of its icon.
        MyFunction::Shared()->CameraRig()->SetHalfHeight(view * UI_Space::instance->halfHeight);
        play.Run(2);
        for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(1)->ListaObiektow) {
            const Ref<Iko_NaMapie>& icon = place->ZespIkonkaNaMapie;
            const Ref<Object> number = icon->object->FindChild("Route Order " + std::to_string(place->RouteOrder + 1));
            // Extents are half sizes on both sides of the comparison, so the number may take less
            // than 60 percent of the icon's width: on an icon 2 wide, less than 1.2.
            EXPECT_LT(number->Get<SpriteRenderer>()->WorldBounds().extents.x, 0.6f * icon->Sprite->WorldBounds().extents.x) << place->RouteOrder << " at " << view;
        }
    }
}

// Neither a neighbour nor the frame round the chosen one touches them: he would think that there are no enemies.
TEST(SpaceMap, TheWordsAtAMineSpeakOfNoOtherPlace) {
    for (const bool upright : {false, true}) for (const int area : {2, 3}) for (const int stage : {0, 1}) {
        SCOPED_TRACE(std::to_string(area) + " " + std::to_string(stage) + (upright ? " upright" : " flat"));
        Play play("", upright ? UprightPhone() : FlatPhone());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        Reach(area, stage);
        ASSERT_TRUE(OpenMap(play));
        play.Run(2);
        ASSERT_TRUE(SaysWhatTheMineIs(area));
        const Ref<Object> mine = TheMap().Area(area)->MiningPlanet->ZespIkonkaNaMapie->object, sign = mine->FindChild("Route Order none"), words = sign->FindChild("Words");
        Bounds said = words->GetBelow<SpriteRenderer>()->WorldBounds();
        said.Include(sign->Get<SpriteRenderer>()->WorldBounds());
        EXPECT_NEAR(said.center.x, mine->Position().x, 0.1f * said.extents.x);
        for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(area)->ListaObiektow) EXPECT_FALSE(said.Overlaps(place->ZespIkonkaNaMapie->Sprite->WorldBounds())) << place->RouteOrder;
        const Bounds frame = TheMap().Zaznaczenie->Get<SpriteRenderer>()->WorldBounds();
        // The frame is taken as a circle with the radius extents.x. Clamping its centre into the
        // box of the words gives the nearest point of that box: for a centre at (0, 0) and a box
        // from (2, -1) to (4, 1) it is (2, 0), so a radius below 2 passes. Two boxes compared with
        // each other would count the corners outside the circle as well.
        const Vector2 nearest(Clamp(frame.center.x, said.Min().x, said.Max().x), Clamp(frame.center.y, said.Min().y, said.Max().y));
        EXPECT_GT(Distance(nearest, frame.center.XY()), frame.extents.x);
        TheMap().SelectDestinationFromInput(mine);
        play.Run(1);
        EXPECT_FALSE(words->Active()) << "a window says more";
        EXPECT_TRUE(play.log.empty()) << play.log[0];
    }
}

// Turned there and back its places lie, and are as large, as before; flat, none lies under the buttons.
TEST(SpaceMap, IsLaidOutAnewForATurnedPhone) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(OpenMap(play));
    play.Run(2);   // they grow
    const Shared<Dane_O_Miejscu> last = TheMap().Area(1)->ListaObiektow.back();
    // A function, because the scale is read before the turns and again after them. The first
    // reading has to wait until the icons have grown, or a size from halfway would be the measure.
    auto size = [&] { return last->ZespIkonkaNaMapie->object->LocalScale().x; };
    const Vector2 upright = OnScreen(last);
    const float before = size();
    HoldFlat();
    play.Run(1);
    EXPECT_GT(OnScreen(last).y, 130);
    HoldUpright();
    play.Run(2);
    EXPECT_LT(Distance(OnScreen(last), upright), 20);
    EXPECT_NEAR(size(), before, 0.1f * before);
}

// The pirate ship is the largest place; above the planet stands the sign of its token.
TEST(SpaceMap, AChosenPlaceLiesBetweenTheBars) {
    for (const auto [area, stage] : {std::pair{2, 1}, {5, 4}}) for (bool phone : {false, true}) {
        SCOPED_TRACE(area);
        Play play("", {.width = 1560, .height = phone ? 720 : 900, .phone = phone});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        Reach(area, stage);
        ASSERT_TRUE(OpenMap(play));
        play.Run(1.5f);
        play.Picture("map-large-" + std::to_string(area) + (phone ? "-phone" : ""));
        const Ref<Object> place = TheMap().DaneZaznaczanego->ZespIkonkaNaMapie->object;
        // Only the height is wanted, so x and z stay 0. On the screen y grows upwards: the y of a
        // rectangle is its lower edge and Max().y its upper one.
        const auto height = [](float y) { return Camera::Main()->WorldToScreen({0, y, 0}).y; };
        const float mark = height(place->FindChild("IkoToken")->GetBelow<SpriteRenderer>()->WorldBounds().Max().y);
        const Bounds frame = TheMap().Zaznaczenie->Get<SpriteRenderer>()->WorldBounds();
        const auto bar = [&](const char* name) { return play.Find(std::string("Screen/Safe/") + name)->Get<RectTransform>()->WorldRect(); };
        // Whichever reaches higher, the sign of the token or the frame, has to end below both
        // bars.
        for (const char* above : {"Area", "Progress"}) EXPECT_LT(std::max(mark, height(frame.Max().y)), bar(above).y) << above << phone;
        EXPECT_GT(height(frame.Min().y), bar("Fly").Max().y);
    }
}

// Also where the way forks high up, and with one of the two places chosen, which is larger then.
TEST(SpaceMap, TheTwoWaysOfAForkLieApart) {
    for (const bool phone : {false, true}) for (const int from : {12, 23}) {
        SCOPED_TRACE(std::to_string(from) + (phone ? " phone" : ""));
        Play play("", {.width = phone ? 1560 : 1600, .height = phone ? 720 : 900, .phone = phone});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        const int area = ReachAFork(from);
        ASSERT_TRUE(OpenMap(play));
        play.Run(2);
        const Gen_Mapy_Swiata::ObszarComp& shown = *TheMap().Area(area);
        const Shared<Dane_O_Miejscu> side = shown.ListaObiektow.back(), main = shown.ListaObiektow[static_cast<size_t>(side->RouteOrder)];
        const auto picture = [](const Shared<Dane_O_Miejscu>& place) { return place->ZespIkonkaNaMapie->Sprite->WorldBounds(); };
        EXPECT_FALSE(picture(main).Overlaps(picture(side)));
        const MapNodePreviewHud& told = *play.FindA<MapNodePreviewHud>();
        Bounds sleeper = side->ZespIkonkaNaMapie->object->FindChild("IkoToken")->GetBelow<SpriteRenderer>()->WorldBounds();
        // Shrinks the box about its centre: with a half height of 1 its top comes down by 0.2.
        sleeper.extents *= 0.8f;   // without the empty edge of its picture
        EXPECT_LT(Camera::Main()->WorldToScreen(sleeper.Max()).y, told.choiceTitle->object->Parent()->Get<RectTransform>()->WorldRect().y) << "the question hides its sign";
        // The chosen one takes more room, so the gap is checked again with each of the two chosen
        // in turn.
        for (const Shared<Dane_O_Miejscu>& chosen : {main, side}) {
            TheMap().SelectDestinationFromInput(chosen->ZespIkonkaNaMapie->object);
            play.Run(1);
            EXPECT_FALSE(picture(main).Overlaps(picture(side))) << chosen->NamePlanety;
            EXPECT_FALSE(told.descriptionWindow->Okno->WorldRect().Overlaps(play.Find("Screen/Safe/More")->GetBelow<Label>()->Rectangle().WorldRect())) << "it hides \"Menu\"";
        }
    }
}

TEST(SpaceMap, TheUninhabitedPlanetLiesOnNoOtherPlace) {
    for (const auto& [area, device] : {std::pair(23, Engine::Options()), {23, FlatPhone()}, {24, FlatPhone()}}) {
        SCOPED_TRACE(area);
        Play play("", device);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        Reach(area);
        ASSERT_TRUE(OpenMap(play));
        play.Run(2);
        Bounds mine = TheMap().Area(area)->MiningPlanet->ZespIkonkaNaMapie->Sprite->WorldBounds();
        // Three quarters of the box about its centre: the spikes may reach over a neighbour's box,
        // but the body may not.
        mine.extents *= 0.75f;   // without its spikes
        for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(area)->ListaObiektow) EXPECT_FALSE(mine.Overlaps(place->ZespIkonkaNaMapie->Sprite->WorldBounds())) << place->NamePlanety;
    }
}

// What is told of one place doesn't hide the other, nor does the button that closes it, on a short phone either.
TEST(SpaceMap, ShowsBothWaysOfAForkOnAnUprightPhone) {
    for (const int height : {1560, 1280}) {
        SCOPED_TRACE(height);
        Play play("", {.width = 720, .height = height, .phone = true});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        const int area = ReachAFork();
        ASSERT_TRUE(OpenMap(play));
        const Gen_Mapy_Swiata::ObszarComp& shown = *TheMap().Area(area);
        const Shared<Dane_O_Miejscu> side = shown.ListaObiektow.back(), main = shown.ListaObiektow[static_cast<size_t>(side->RouteOrder)];
        // The main place comes twice, so that the change is tried in both directions, each time
        // with something already told of the other place.
        for (const Shared<Dane_O_Miejscu>& place : {main, side, main}) {
            play.Run(1.5f);
            play.Tap(OnScreen(place));
            play.Run(0.5f);
            // The frame hangs on the icon of the chosen place, so its parent shows whether the tap
            // met the right one.
            EXPECT_EQ(TheMap().Zaznaczenie->Parent(), place->ZespIkonkaNaMapie->object);
            const MapNodePreviewHud& told = *play.FindA<MapNodePreviewHud>();
            for (const Ref<Object>& over : {Ref<Object>(told.descriptionWindow->object), Ref<Object>(told.closeButton->object)}) {
                const Rect hidden = RectTransform::Of(*over)->WorldRect();
                for (const Shared<Dane_O_Miejscu>& way : {main, side}) {
                    const Bounds icon = way->ZespIkonkaNaMapie->Sprite->WorldBounds();
                    const Rect seen = Rect::FromCorners(Camera::Main()->WorldToScreen(icon.Min()).XY(), Camera::Main()->WorldToScreen(icon.Max()).XY());
                    EXPECT_FALSE(hidden.Overlaps(seen)) << over->name << " " << way->NamePlanety;
                }
            }
        }
        play.Run(1);
        play.Picture("map-upright-fork-" + std::to_string(height));
    }
}

// An upright screen is narrow: where the way forks, two places once lay on one spot, and all of them shrank to nothing.
TEST(SpaceMap, PlacesOfAnUprightPhoneCanBeSeenWhereTheWayForks) {
    for (const int from : {6, 9, 13}) {
        Play play("", UprightPhone());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        const int area = AreaWithFork(from);
        Reach(area);
        ASSERT_TRUE(OpenMap(play));
        play.Run(2);
        // Both widths are in world units, so their ratio is a share of the screen: with 20 shown
        // across, a place must be wider than 1. A camera that drew back to fit everything in would
        // make the places too small and fail here.
        const float across = Camera::Main()->ShownSize().x;
        for (const Shared<Dane_O_Miejscu>& place : TheMap().Area(area)->ListaObiektow) {
            EXPECT_GT(place->ZespIkonkaNaMapie->Sprite->WorldBounds().Size().x, 0.05f * across) << area << " " << place->NamePlanety;
        }
    }
}

// Whoever turns his phone over the menu, or while the map marks what he took, isn't asked for his way there.
TEST(SpaceMap, ATurnedPhoneAsksForTheWayOnlyOnTheMap) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    const int area = ReachAFork();
    // The first place of an area is named after 100 times its number, so area 3 has Asteroida300.
    // Entered as false it is won but not yet marked, which keeps the map busy on opening, and the
    // question has to wait.
    Saved().MiejsceZdobyte["Asteroida" + std::to_string(100 * area)] = false;
    ASSERT_TRUE(OpenMap(play));
    const auto asks = [] { return TheMap().RouteChoice->IsChoosing(); };
    ASSERT_TRUE(UI_Space::instance->ActsByItself() && !asks());
    // The turn comes in the middle of the marking and must not bring the question up early.
    // Afterwards the question has to come without a press.
    HoldFlat();
    play.Run(0.3f);
    EXPECT_FALSE(asks());
    ASSERT_TRUE(play.RunUntil(asks, 10));
    // The same over the menu: the fork is still open, but neither the question nor the way back
    // may show until he returns to the map.
    UI_Space::instance->BtnGoToStronaGlowna();
    HoldUpright();
    play.Run(1);
    play.Picture("map-menu-turned");
    EXPECT_FALSE(asks());
    EXPECT_FALSE(play.Find("Screen/Safe/Back")->Active());
    UI_Space::instance->BtnMapa();
    play.Run(0.5f);
    EXPECT_TRUE(asks());
}

// Which of its two shapes the first planet of the second area has differs from game to game.
TEST(SpaceMap, ShowsACrescentAsOne) {
    for (const bool crescent : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        Reach(2);
        // The seed decides the shape: 2 gives the crescent and 1 the ring. It is set before
        // OpenMap, so that the map already chooses its picture by it.
        Saved().SeedSwiata = crescent ? 2 : 1;
        ASSERT_TRUE(OpenMap(play));
        play.Run(2);
        play.Picture(crescent ? "map-crescent" : "map-ring");
        const Ref<Sprite> shown = TheMap().Area(2)->ListaObiektow.front()->ZespIkonkaNaMapie->Sprite->sprite;
        EXPECT_EQ(shown, Assets::Find<Sprite>(crescent ? "map/world-crescent" : "map/world-ring"));
        UI_Space::instance->BtnGoToPlanet();
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
        // The planet on which he lands has to agree with its picture on the map, so both must
        // follow the same seed.
        EXPECT_EQ(play.FindA<GeneratorPlanety>()->WygenerowanyTypPlanety, crescent ? SO_SetPlanety::TypPlanety::Polksiezyc : SO_SetPlanety::TypPlanety::Pierscien);
    }
}
