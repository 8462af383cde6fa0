/*
 * Builds the map's areas on demand and moves the view between them. GnerujArea fills one
 * ObszarComp in steps, each using what the earlier ones left there: places, mining planet, layout,
 * route, lock. The result stays in AreaCompDict, so coming back to an area finds it ready.
 * MoveToArea ties this to the view: it closes the old route choice, makes the area, points the
 * camera at it and refreshes counters, buttons and selection.
 */
#include "game/map/Gen_Mapy_Swiata.h"

#include <algorithm>
#include <cmath>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/Themes.h"
#include "game/map/Celownik_Input.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/Panels.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteBranchLayout.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/map/route/MapRouteRenderer.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/scenery/Parallaxa.h"

DESCRIBE(Gen_Mapy_Swiata, Bibl_SetPlanet, Plany, Offset, mapPlacementHalfSize, uprightPlacementHalfSize, minimumNodeDistance, mapPlacementAttempts, mapReservedCenterRadius, expectedMapCameraTravel, verticalJitter, horizontalJitter,
         branchVerticalSeparation, mapSafePadding, miningPlanetHeaderExclusion, miningPlanetHeaderPadding, miningPlanetHeaderTweenDuration,
         planetIconScaleMultiplier, shipIconScaleMultiplier, routeBranchChance, forceRouteBranch, Zaznaczenie, lander, uprightLanderSize, TextKtoryArea, TextKtorySektor, IkoKlodka,
         IkoToken, Iko_KomoraHiber, mineSign, SparkleExploPart, BtnRight, BtnLeft, ScatterIcons, SetZaznaczonaJakoZdobyta)

static PlayerData& Saved() { return *DataCr::instance->InstDataKlas; }

// The order matters to callers: the route's places come first and the mining planet last. It is a
// fresh list, so changing it leaves the area as it was.
std::vector<Shared<Dane_O_Miejscu>> Gen_Mapy_Swiata::ObszarComp::AllPlaces() const {
    std::vector<Shared<Dane_O_Miejscu>> all = ListaObiektow;
    if (MiningPlanet) all.push_back(MiningPlanet);
    return all;
}

Shared<Dane_O_Miejscu> Gen_Mapy_Swiata::ObszarComp::PlaceOf(const Ref<Object>& icon) const {
    for (const Shared<Dane_O_Miejscu>& place : AllPlaces()) {
        if (icon && place->ZespIkonkaNaMapie && place->ZespIkonkaNaMapie->object == icon) return place;
    }
    return nullptr;
}

void Gen_Mapy_Swiata::OnCreate() { mapRouteRenderer = object->GetOrAdd<MapRouteRenderer>(); }

void Gen_Mapy_Swiata::InitializeRouteChoice(const Ref<UI_Space>& ui) {
    RouteChoice = object->GetOrAdd<MapRouteChoiceController>();
    RouteChoice->Initialize(ui, this);
}

// --- Where areas lie

void Gen_Mapy_Swiata::InitializeCoordinateOrigin(int area) {
    // Fixed once an area exists: AreaAtWorldPosition counts from this origin, and a later change
    // would renumber areas that already have their place.
    if (AreaCompDict.empty()) coordinateOriginArea = std::max(1, area);
}

int Gen_Mapy_Swiata::AreaAtWorldPosition(Vector3 world) const {
    // With origin 3 and Offset 20, x = 33 gives 1.65, rounded to 2, so area 5. Far to the left the
    // result stops at 1. An Offset below 1 counts as 1, which also keeps the division from zero.
    return std::max(1, coordinateOriginArea + static_cast<int>(std::nearbyint(world.x / std::max(Offset, 1.0f))));
}

void Gen_Mapy_Swiata::UstawKamereNaObszarze(int n) {
    UI_Space::instance->ObszarPoruszaniaToMove->SetPosition(CentralnaPozycjaObszaru(n));
    WybranyObszar = n;
}

// Unlike UstawKamereNaObszarze, this leaves WybranyObszar alone, so the chosen area is still known
// after the menu.
void Gen_Mapy_Swiata::UstawKamereNaMenu(int n) { UI_Space::instance->ObszarPoruszaniaToMove->SetPosition(PozycjaMenu(n)); }

const Gen_Mapy_Swiata::ObszarComp* Gen_Mapy_Swiata::Area(int n) const {
    auto found = AreaCompDict.find(n);
    return found == AreaCompDict.end() ? nullptr : &found->second;
}

const Gen_Mapy_Swiata::ObszarComp* Gen_Mapy_Swiata::AreaOf(const Shared<Dane_O_Miejscu>& place) const {
    for (const auto& [number, area] : AreaCompDict) {
        const std::vector<Shared<Dane_O_Miejscu>> all = area.AllPlaces();
        if (std::ranges::find(all, place) != all.end()) return &area;
    }
    return nullptr;
}

// --- Making an area

void Gen_Mapy_Swiata::GnerujArea(int n) {
    // Stands before the early return, so it is reached for the current level even when its area
    // was made before.
    if (n == Saved().Level) MiningPlanet::CreatePlace(*Bibl_SetPlanet, n, Saved());   // it remembers how it began
    if (AreaCompDict.contains(n)) return;
    ObszarComp& area = AreaCompDict[n];
    area.ID = n;
    area.CenterPoz = {AreaX(n), 0, 0};
    area.AreaSetup = Bibl_SetPlanet->GetAreaSetup(n);
    // Must come before the branch is appended: back() is still the last stage here, and later it
    // would be the side place.
    if (DataCr::instance->LoadInt(SavedKeys::TokenOfZone) == n) std::erase_if(*area.AreaSetup.SetyMiejsc.back()->ZasobyDoZespamowania, [](const IleResourcow& one) { return one.Typ == Zasoby::BuildingTokens; });
    // Counted without the branch. With five stages, StageCount is 5 and a side place sits at index
    // 5; the route, the layout and the counter rely on this split.
    area.StageCount = static_cast<int>(area.AreaSetup.SetyMiejsc.size());
    area.Branch = DecideBranch(n, area.StageCount);
    if (area.Branch) {
        auto side = Shared<SetMiejsca>::New();
        side->SeedMiejsca = area.Branch->PlaceSeed;
        side->IndexIDWArea = area.Branch->Order;
        side->rodzajMiejsca = RodzajMiejsca::Rodzaj::StatekPirackiLabirynt;
        area.AreaSetup.SetyMiejsc.push_back(side);
    }
    for (size_t i = 0; i < area.AreaSetup.SetyMiejsc.size(); ++i) MakePlace(area, i);
    AddMiningPlanet(area);
    // Icons get their positions before the route takes them as its anchors.
    ArrangeRouteIcons(area);
    BuildAndRenderRoute(area);
    if (Saved().OdblokowanyLevel < n) AddLock(area);
}

std::optional<MapRouteBranchPlan> Gen_Mapy_Swiata::DecideBranch(int area, int stageCount) const {
    PlayerData& data = Saved();
    if (!data.MapRouteChoices) data.MapRouteChoices = New;
    // Zero means not yet set. With Level 3 and area 4 unlocked, it becomes 5, so areas 1 to 4 get
    // no branch unless forced, and maps he has already seen keep their shape.
    if (data.RouteGenerationStartArea == 0) data.RouteGenerationStartArea = std::max(data.Level, data.OdblokowanyLevel) + 1;
    const std::string prefix = MapRouteNames::AreaPrefix(area);
    bool forced = forceRouteBranch && MyFunction::Shared()->DebugMode;
    // A saved choice in this area forces the branch, so the fork he chose at is there again.
    for (const auto& [key, choice] : data.MapRouteChoices) forced = forced || key.starts_with(prefix);
    if (!forced && area < data.RouteGenerationStartArea) return {};
    return MapRouteGenerator(area).GenerateBranch(stageCount, routeBranchChance, forced);
}

void Gen_Mapy_Swiata::BuildAndRenderRoute(ObszarComp& area) {
    auto typeOf = [](RodzajMiejsca::Rodzaj kind) {
        switch (kind) {
            case RodzajMiejsca::Rodzaj::Asteroida: return MapRouteNodeType::Asteroid;
            case RodzajMiejsca::Rodzaj::Planeta: return MapRouteNodeType::Planet;
            case RodzajMiejsca::Rodzaj::StatekPiratowDestroy:
            case RodzajMiejsca::Rodzaj::StatekPirackiLabirynt:
            case RodzajMiejsca::Rodzaj::StatekPirackiAreny: return MapRouteNodeType::PirateShip;
        }
        return MapRouteNodeType::Unknown;
    };
    std::vector<MapRouteNodeDefinition> stages;
    std::optional<MapRouteNodeDefinition> side;
    for (const Shared<Dane_O_Miejscu>& place : area.ListaObiektow) {
        MapRouteNodeDefinition node{place->RouteNodeId, place->RouteOrder, typeOf(place->Rodzaj)};
        // The first StageCount places are the stages; one after them is the side place.
        if (static_cast<int>(stages.size()) < area.StageCount) stages.push_back(node);
        else side = node;
    }
    area.RouteGraph = MapRouteGenerator(area.ID).GenerateRoute(stages, side);
    RefreshRouteVisuals(area, nullptr);
}

// A null session draws the route with no choice in progress. Places without an icon get no anchor.
void Gen_Mapy_Swiata::RefreshRouteVisuals(const ObszarComp& area, const MapRouteChoiceSession* session) {
    MapRouteRenderer::Anchors anchors;
    for (const Shared<Dane_O_Miejscu>& place : area.ListaObiektow) {
        if (place->ZespIkonkaNaMapie) anchors[place->RouteNodeId] = place->ZespIkonkaNaMapie->object;
    }
    const std::string route = "Area " + std::to_string(area.ID);
    mapRouteRenderer->RenderRoute(route, area.RouteGraph, anchors, session);
    const Shared<Dane_O_Miejscu>& mine = area.MiningPlanet;
    if (!mine || MiningPlanet::IsDestroyed(mine->NamePlanety)) return;
    constexpr int Learnt = 4;   // from that area on he knows it, and maps are full
    mapRouteRenderer->AddSign(route, mine->ZespIkonkaNaMapie->object, mineSign, area.ID < Learnt ? Language::Text("Map/Mine") : "");
}

void Gen_Mapy_Swiata::ArrangeRouteIcons(ObszarComp& area) {
    if (area.Icons.empty()) return;
    std::vector<Ref<Parallaxa>> layers;
    for (const MapIconLayoutItem& item : area.Icons) layers.push_back(item.Plan);
    MapRouteBranchLayout::Settings settings;
    upright = Screen::Upright();
    // Without an upright size the wide box serves both ways of holding the screen. With one of 3
    // by 6, the vertical jitter becomes 6 too, so places may spread over the whole height.
    const bool tall = upright && uprightPlacementHalfSize.x > 0;
    const Vector2 half = tall ? uprightPlacementHalfSize : mapPlacementHalfSize;
    settings.box = {half, tall ? half.y : verticalJitter, horizontalJitter, minimumNodeDistance, branchVerticalSeparation, mapSafePadding};
    settings.travel = expectedMapCameraTravel;
    settings.miningHeaderExclusion = miningPlanetHeaderExclusion;
    settings.miningHeaderPadding = miningPlanetHeaderPadding;
    settings.miningHeaderTweenDuration = miningPlanetHeaderTweenDuration;
    area.Layout = object->Add<MapRouteBranchLayout>();
    // An order of -1 stands for an area without a branch.
    area.Layout->Initialize(CentralnaPozycjaObszaru(area.ID), area.AllPlaces(), layers, area.StageCount, area.Branch ? area.Branch->Order : -1, area.ID, settings);
}

// The old layout goes before a new one is added, and icons return to BaseScale so that the new
// layout starts from the same sizes as the first. The route choice is shown again last, when the
// icons lie in their new places.
void Gen_Mapy_Swiata::ArrangeAnew() {
    for (auto& [number, area] : AreaCompDict) {
        Destroy(area.Layout);
        for (const MapIconLayoutItem& item : area.Icons) item.Icon->SetLocalScale(item.BaseScale);
        ArrangeRouteIcons(area);
    }
    RouteChoice->ShowAnew();
}

void Gen_Mapy_Swiata::Update() {
    // ArrangeRouteIcons stores the new orientation in `upright`, which ends this condition until
    // the screen turns again.
    if (upright != Screen::Upright() && !AreaCompDict.empty()) ArrangeAnew();
}

void Gen_Mapy_Swiata::AddLock(ObszarComp& area) {
    const Ref<Parallaxa>& layer = Plany.at(2);
    area.IkonkaKlodki = Copy(IkoKlodka, layer->object);
    area.IkonkaKlodki->SetLocalPosition(layer->GetAdjustedPosition(CentralnaPozycjaObszaru(area.ID)));
}

// Everything is switched off rather than destroyed, so the same areas can be shown again without
// being made anew.
void Gen_Mapy_Swiata::ShowAreas(bool shown) {
    for (const auto& [number, area] : AreaCompDict) {
        for (const MapIconLayoutItem& item : area.Icons) item.Icon->SetActive(shown);
        if (area.IkonkaKlodki) area.IkonkaKlodki->SetActive(shown);
    }
    mapRouteRenderer->Show(shown);
}

// --- From one area to another

void Gen_Mapy_Swiata::MoveToArea(int n) {
    // The order counts. The route choice closes while its own area is still the current one.
    // GnerujArea precedes UpdateWyswietlacz, which does nothing for an area not yet made.
    // UstawKamereNaObszarze sets WybranyObszar, which ShowChosenPlace compares at the end.
    UI_Space& ui = *UI_Space::instance;
    RouteChoice->Close();
    EnlargeSelectedLocation(nullptr);
    if (DaneZaznaczanego) Panels::Hide(ui.OknoBoczne);
    ui.KtoryLevel = n;
    GnerujArea(n);
    UstawKamereNaObszarze(n);
    ui.Celownik->object->SetActive(true);
    ui.Celownik->object->SetLocalPosition({});
    UpdateWyswietlacz(n);
    if (n == 1) Panels::Hide(ui.BtnLeft);   // nothing lies before it
    else if (!ui.ActsByItself()) Panels::Show(ui.BtnLeft);
    RouteChoice->Open(n);
    RefreshSelectableIcons();
    ShowChosenPlace();
}

// Only its own area shows the place that he chose, and lets him fly there.
void Gen_Mapy_Swiata::ShowChosenPlace() {
    // With nothing chosen, or a place in another area, the frame and the flight button are hidden.
    // DaneZaznaczanego itself is kept, so returning to its area brings the selection back.
    const ObszarComp* its = AreaOf(DaneZaznaczanego);
    if (its && its->ID == WybranyObszar) return OdswiezZaznaczenie();
    HideSelectionFrame();
    Panels::Hide(UI_Space::instance->BtnGotOPlanet);
}

void Gen_Mapy_Swiata::BtnRight() {
    if (RouteChoice->IsChoosing() || UI_Space::instance->ActsByItself()) return;
    // There is no upper end: MoveToArea makes the next area if it does not exist yet.
    MoveToArea(WybranyObszar + 1);
}

void Gen_Mapy_Swiata::BtnLeft() {
    if (RouteChoice->IsChoosing() || UI_Space::instance->ActsByItself()) return;
    if (WybranyObszar > 1) MoveToArea(WybranyObszar - 1);
}

void Gen_Mapy_Swiata::UpdateWyswietlacz(int area) {
    const ObszarComp* shown = Area(area);
    if (!shown) return;
    const PlayerData& data = Saved();
    // With five stages and Level 3, area 2 shows 5 / 5 and area 4 shows 0 / 5. Area 3 at Stage 1
    // shows 2 / 5, since Stage counts from zero here; the minimum keeps a Stage of 5 from showing
    // 6.
    const int done = area < data.Level ? shown->StageCount : area > data.Level ? 0 : std::min(data.Stage + 1, shown->StageCount);
    TextKtoryArea->SetText(Language::Text("Zone") + ": " + std::to_string(area));
    TextKtorySektor->Text->SetText(std::to_string(done) + " / " + std::to_string(shown->StageCount));
    TextKtorySektor->CzyBedeUpdatowalWielkosx();
}
