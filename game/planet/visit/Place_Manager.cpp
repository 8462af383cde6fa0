/*
 * Builds the planet of a visit and keeps its record. StartPlanety names the planet, then either
 * generates ground and deposits or unpacks the saved ground of a mining planet, and afterwards
 * puts the recorded objects back. From then on gridData, the record and the generator share the
 * same cells, so digging changes what SaveDane writes. The registry shares its list of objects
 * with the record in the same way. The order in StartPlanety matters, because most steps rely on
 * the name, registry, grid or ground that earlier ones have set.
 */
#include "game/planet/visit/Place_Manager.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"
#include "engine/tiles/Grid.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/enemies/mechs/finale/CreatureMechPlanetTrial.h"
#include "game/planet/building/I_OnOsadzony.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/planet/outposts/PlanetOutpostSystem.h"
#include "game/planet/making/GenResourcWSkalach.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/Kratery.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/MiningPlanetGridCodec.h"
#include "game/items/store/MyResources.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/records/ComposeObiekt.h"
#include "game/save/records/PlanetCell.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/planet/water/PlanetWater.h"
#include "game/progress/PlanetResourceAchievements.h"
#include "game/sky/planet/TloGenerator.h"

DESCRIBE(Place_Manager, SetMojejPlanety, generatorPlanety, soBazaPrefabow, RzeczyZMojejPlanety, RzeczyNieMojaPlaneta)

// The buildings on the captain's own planet: its ground is made anew at each visit, they are paid for.
struct OwnBuildings {
    List<Shared<ComposeObiekt>> objects = New;
};
DESCRIBE(OwnBuildings, objects)

static constexpr const char* OwnBuildingsKey = "ObiektyZespamowane";   // in the planet's place record

void Place_Manager::OnCreate() {
    instance = this;
    dane_miejsca_manager = Dane_Miejsca_Manager::instance;
}

void Place_Manager::OnEnable() {
    Actions::ResetAllDataPlanety.Add(this, &Place_Manager::UsunWszystkieDaneZTejPlanety);
    Actions::WszystkieMisjeWykonane.Add(this, &Place_Manager::WszystkieMisjeWykonane);
}

void Place_Manager::OnDisable() {
    Actions::ResetAllDataPlanety.Remove(this, &Place_Manager::UsunWszystkieDaneZTejPlanety);
    Actions::WszystkieMisjeWykonane.Remove(this, &Place_Manager::WszystkieMisjeWykonane);
    // StartPlanety added this one, not OnEnable. It has to go here as well, or a later save would
    // still call this object.
    Actions::BeforeSaveZmienne.Remove(this, &Place_Manager::SaveDane);
    CreatureMechPlanetTrial::ClearFor(this);
    StopMining();
}

// --- The start

void Place_Manager::StartPlanety(int, bool CzyMojaPlaneta, const std::string& PlanetNameT, int SeedTemp, Shared<SetMiejsca> setMiejsca) {
    SetMiejscaSkr = std::move(setMiejsca);
    // Without a preset of its own the place gets that of the captain's planet.
    WybrSetPlanety = SetMiejscaSkr && SetMiejscaSkr->WybranySetPlanety ? SetMiejscaSkr->WybranySetPlanety : SetMojejPlanety;
    SeedPlanety = SeedTemp;
    GridManager::instance->SetSizeOFGrud(WybrSetPlanety->GridSize);
    generatorPlanety->UstawieniePlanety = WybrSetPlanety;
    // Comes before the record is looked up, as it sets the name, the registry and the appearance
    // seed that the following steps use.
    NameThePlanet(CzyMojaPlaneta, PlanetNameT);
    generatorPlanety->UsunWszystko();

    // Just a mining planet is taken up from its record. Any other one is made anew at each visit,
    // even if a record exists.
    Shared<PlanetaData> stored = IsMining() ? DataCr::instance->LoadPlanetData(PlanetaNanme) : nullptr;
    const bool fresh = !stored;
    LoadedPlanetData = fresh ? Shared<PlanetaData>(New) : stored;
    LoadedPlanetData->IsMiningPlanet = IsMining();
    if (!LoadedPlanetData->obiektyZespamowane) LoadedPlanetData->obiektyZespamowane = New;
    // Afterwards registry and record hold the same list, whichever had it before. On the own
    // planet the registry already carries the buildings that NameThePlanet has read.
    if (stored) registry->ComposeObiekty = stored->obiektyZespamowane;
    else LoadedPlanetData->obiektyZespamowane = registry->ComposeObiekty;
    obiektyZespamowane = LoadedPlanetData->obiektyZespamowane;

    // Asked now, because the steps below fill the registry and the answer would then be yes for a
    // new planet, too.
    const bool overgrown = !registry->ComposeObiekty->empty();   // the own planet keeps its plants, too
    // If the saved ground can't be unpacked, it is generated again, but `fresh` stays false: the
    // recorded objects come back, and plants, objects and finds are not added a second time.
    if (fresh || !Unpack()) {
        GenerujPlanete();
        // The shafts are opened before the deposits are placed, so that no ore is put into ground
        // that is about to be removed.
        if (CzyJestemSwojaPlaneta) OpenPits();
        PlaceDeposits();
        if (const Ref<Kratery> buried = FindAny<Kratery>()) buried->GiveWayToOre();
        // Taken after pits, deposits and craters, so that the record starts with the finished
        // ground.
        SaveAktualnyStanDoPlanetaNaSTart();
    } else {
        // Must come before the drawing, which relies on the grid size and the cell positions put
        // right here.
        DropImpossible();
        WczytajPlanete();
    }
    SapmujeObiektyZespNaTejPlanecie();
    if (fresh) {
        if (!overgrown) WybrSetPlanety->GenerujRoslinyNaPlanecieF(this, SeedTemp, registry);
        WybrSetPlanety->GenerujObiektyWPlanecieF(this, SeedTemp, registry);
        PlanFinds();
    }

    if (!IsMining()) PlanetOutpostSystem::Generate(*this);
    PlanetWater::Generate(*this);
    if (TloGenerator::instance) TloGenerator::instance->Generuj();

    // Added when the planet is complete, so that no save in between can store a half-made one.
    Actions::BeforeSaveZmienne.Add(this, &Place_Manager::SaveDane);
    SaveDane();   // a mining planet is known from its first minute on
    if (IsMining()) StartMining();
    CreatureMechPlanetTrial::StartTrialFor(this);
    GameplayMilestones::Report(MilestoneKind::PlanetReady, this, PlanetaNanme);
    if (fresh) PlanetResourceAchievements::Register(*this);
}

void Place_Manager::NameThePlanet(bool own, const std::string& name) {
    CzyJestemSwojaPlaneta = own;
    PlanetaNanme = own ? "MojaPlaneta" : name;
    SeedWygladuPlanety = DataCr::instance->InstDataKlas->GetPlanetAppearanceSeed(SeedPlanety, PlanetaNanme);
    // Both sets of things are in the scene, and the one that belongs to the other kind of planet
    // is removed.
    Destroy(own ? RzeczyNieMojaPlaneta : RzeczyZMojejPlanety);

    Dane_Miejsca_Manager& store = *dane_miejsca_manager;
    store.NameMiejsca = PlanetaNanme;
    // Loads the place record under the name just set. The buildings are read from it further down.
    store.LoadDane();
    if (own && !store.OB_MojejPlanety) store.OB_MojejPlanety = new OB_ObiektyZespamowane;
    // The own planet uses the registry kept in the store, any other gets a new one. It is emptied
    // in both cases, so nothing from an earlier visit is restored here.
    registry = own ? store.OB_MojejPlanety : Ref<OB_ObiektyZespamowane>(new OB_ObiektyZespamowane);
    registry->ClearAllSO();
    store.OB_ObiektyZaspamowanyScrOBj = registry;
    if (!own) return;
    std::string known = store.LoadString(OwnBuildingsKey);
    // No text means that nothing was built yet, and the registry stays empty.
    if (known.empty()) return;
    try {
        Shared<OwnBuildings> buildings = FromJson<OwnBuildings>(known, PlanetaNanme);
        if (buildings && buildings->objects) registry->ComposeObiekty = buildings->objects;
    } catch (const std::exception& error) {
        Log::Error("The buildings of the own planet can't be read, and are begun anew: " + std::string(error.what()));
        // The unreadable text is kept under another key, because the next SaveDane writes the new
        // list over the old one.
        store.SaveString(std::string(OwnBuildingsKey) + "_Damaged", known);
    }
}

// --- New ground

void Place_Manager::GenerujPlanete() {
    // Shape and drawing take the appearance seed. WczytajPlanete uses the same one, so that a
    // restored planet fits its saved cells.
    generatorPlanety->InicujujUstawieniePlanety(SeedWygladuPlanety);
    generatorPlanety->RysujZSeedem(SeedWygladuPlanety);
}

// He has built in pits, too, and the new ground has none: each buried building gets a shaft up to the open air.
void Place_Manager::OpenPits() {
    const Ref<TilemapControl> layers[] = {generatorPlanety->TmapContrZiemia, generatorPlanety->TmapContrKamien};
    const Cell up(0, 1);
    // A set, so that several buildings in one cell lead to one shaft.
    std::unordered_set<Cell> built;
    for (const Shared<ComposeObiekt>& one : registry->ComposeObiekty) {
        if (one) built.insert(generatorPlanety->Grid->WorldToCell(one->Position()));
    }
    for (const Cell place : built) {
        for (Cell at = place; std::ranges::any_of(layers, [at](const auto& layer) { return layer->GridCellsDict.Contains(at); }); at = at + up) {
            // With buildings in rows 3 and 5, the lower shaft clears row 3 and stops at row 4,
            // which stays as the floor of the upper one. The upper shaft then clears from row 5 to
            // the open air.
            if (at != place && built.contains(at + up)) break;   // another one stands on it
            for (const Ref<TilemapControl>& layer : layers) layer->UsunKomorke(at, false);
        }
    }
}

void Place_Manager::PlaceDeposits() {
    GenResourcWSkalach& deposits = *generatorPlanety->object->Get<GenResourcWSkalach>();
    const GridManager& grid = *GridManager::instance;
    auto place = [&](Zasoby::ItemType type, int amount) { deposits.DodajResourcesDoPlanety(type, amount, grid.width, grid.height, SeedPlanety); };
    // The own planet has ore and no other deposit. Elsewhere the ore is a fixed amount, and the
    // rest is what the place asks for.
    if (CzyJestemSwojaPlaneta) return place(Zasoby::Ruda, 10000);
    // Takes the first entry of the type, and 0 if there is no list or no such entry.
    auto asked = [this](Zasoby::ItemType type) {
        if (!SetMiejscaSkr || !SetMiejscaSkr->ZasobyDoZespamowania) return 0;
        for (const IleResourcow& one : SetMiejscaSkr->ZasobyDoZespamowania) {
            if (one.Typ == type) return one.Ilosc;
        }
        return 0;
    };
    place(Zasoby::Uranium, asked(Zasoby::Uranium));
    place(Zasoby::Ruda, 500);
    place(Zasoby::Gems, asked(Zasoby::Gems));
    place(Zasoby::NasionaRosliny1, asked(Zasoby::NasionaRosliny1));
    place(Zasoby::Water, asked(Zasoby::Water));
}

// From here on the record shares its cells with the terrain.
void Place_Manager::SaveAktualnyStanDoPlanetaNaSTart() {
    // The record and gridData become the same list, so neither has to be copied to the other
    // later.
    gridData = LoadedPlanetData->gridData = New;
    gridData->reserve(generatorPlanety->GridCellsDictionary.Size());
    for (const auto& [position, cell] : generatorPlanety->GridCellsDictionary) {
        // Only cells with a layer enter the list. Those dug out later stay in it with empty
        // layers, so whoever walks through it has to test for that.
        if (cell->warstwy && !cell->warstwy->empty()) gridData->push_back({position, PlacmentData({position}, 0, 0, cell)});
    }
    LoadedPlanetData->GridX = generatorPlanety->SizeGrid_X;
    LoadedPlanetData->GridY = generatorPlanety->SizeGrid_Y;
}

List<IleResourcow> Place_Manager::JakieResSaWKomorkachPlanety(const List<GridPlacement>& gridPlacements) {
    List<IleResourcow> totals = New;
    for (const GridPlacement& placement : gridPlacements) {
        const PlanetCell& cell = *placement.Data.ObiektKomorki;
        // Dug out cells are passed over, though they are still in the list and may still name a
        // resource.
        if (!cell.warstwy || cell.warstwy->empty() || !cell.Resource || cell.Resource->Typ == Zasoby::Empty) continue;
        auto known = std::ranges::find(*totals, cell.Resource->Typ, &IleResourcow::Typ);
        if (known != totals->end()) known->Ilosc += cell.Resource->Ilosc;
        else totals->push_back(*cell.Resource);
    }
    return totals;
}

void Place_Manager::PlanFinds() {
    const Shared<PlayerData>& data = DataCr::instance->InstDataKlas;
    LoadedPlanetData->IleWrogowZMieskiem = SetMiejscaSkr ? SetMiejscaSkr->LiczbaRobali : 0;
    // Neither the own planet nor a mining planet counts as campaign, and both steps below are told
    // so.
    const bool campaign = !CzyJestemSwojaPlaneta && !IsMining();
    List<IleResourcow> finds = PrepareSurfaceResources(SetMiejscaSkr ? SetMiejscaSkr->ZasobyDoZespamowania : nullptr, data->Level, campaign);
    // Without the ship's stores in the scene the number comes from the saved game, as the sum of
    // its two counts.
    int lifeShots = ZasobyNaStatku::instance ? ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::LifeShot)
                                             : DataCr::instance->LoadInt("LifeShotMyShip") + DataCr::instance->LoadInt("LifeShotSkrzynia");
    TryAddRareLifeShot(finds, data, data->Level, data->Stage, data->IleStageow, lifeShots, campaign);
    LoadedPlanetData->ZasobyDoZespamowania = finds;
}

// --- As it was left

bool Place_Manager::Unpack() {
    PlanetaData& record = *LoadedPlanetData;
    // No packed ground: the caller generates it.
    if (!record.PackedGrid || record.PackedGrid->empty()) return false;
    try {
        // Both are assigned after Decode has returned. If it throws, they keep what they had, and
        // the caller makes new ground.
        gridData = record.gridData = MiningPlanetGridCodec::Decode(*record.PackedGrid);
        return true;
    } catch (const std::exception& error) {
        Log::Error("The ground of " + PlanetaNanme + " can't be unpacked (" + error.what() + "). It is made anew; the damaged text is kept beside it");
        // Kept under a key of its own, because Pack may later write over PackedGrid.
        dane_miejsca_manager->SaveString("PackedGrid_Damaged", *record.PackedGrid);
        return false;
    }
}

// A damaged saved game may hold anything. What can't be is left out, or it would cost memory and time without end.
void Place_Manager::DropImpossible() {
    PlanetaData& record = *LoadedPlanetData;
    constexpr int MostInACell = 100, MostOnTheSurface = 100;
    const GridManager& grid = *GridManager::instance;
    // A differing size is reported, but the preset's size is the one used from here on, and cells
    // beyond it are dropped below.
    if (record.GridX != grid.width || record.GridY != grid.height) {
        Log::Warning(PlanetaNanme + " was " + std::to_string(record.GridX) + " by " + std::to_string(record.GridY) + " cells, its preset says " +
                     std::to_string(grid.width) + " by " + std::to_string(grid.height));
    }
    record.GridX = grid.width;
    record.GridY = grid.height;
    auto unknown = [](const IleResourcow& one) { return one.Typ < 0 || one.Typ >= Zasoby::ItemTypeCount || one.Ilosc < 0; };
    const size_t before = gridData->size();
    // This pass also repairs the cells that stay. An unknown or negative resource is removed, an
    // amount of 5000 becomes 100, and a life of 0 becomes 1 and one of 50 becomes 10.
    std::erase_if(*gridData, [&](GridPlacement& placement) {
        PlanetCell& cell = *placement.Data.ObiektKomorki;
        if (cell.Resource && unknown(*cell.Resource)) cell.Resource = nullptr;
        if (cell.Resource) cell.Resource->Ilosc = std::min(cell.Resource->Ilosc, MostInACell);
        cell.Life = std::clamp(cell.Life, 1, 10);
        // Worked out anew from the grid, so the saved world position has no say in where a cell is
        // drawn.
        cell.SetPozWSwiecie(generatorPlanety->Grid->CellToWorld(placement.Position()));
        return placement.PosX < 0 || placement.PosY < 0 || placement.PosZ != 0 || placement.PosX >= record.GridX || placement.PosY >= record.GridY;
    });
    if (before != gridData->size()) Log::Warning(PlanetaNanme + " had " + std::to_string(before - gridData->size()) + " cells outside its grid");
    // An older or damaged record may lack the list, and the two steps below need one.
    if (!record.ZasobyDoZespamowania) record.ZasobyDoZespamowania = New;
    std::erase_if(*record.ZasobyDoZespamowania, unknown);
    for (IleResourcow& one : record.ZasobyDoZespamowania) one.Ilosc = std::min(one.Ilosc, MostOnTheSurface);
}

void Place_Manager::WczytajPlanete() {
    GeneratorPlanety& ground = *generatorPlanety;
    // The generator gets its settings, shape, seed and size first, since the drawing of the cells
    // below builds on them.
    ground.InicujujUstawieniePlanety(SeedWygladuPlanety);
    ground.RestoreGeneratedShape(WybrSetPlanety->GetTypPlanety(SeedWygladuPlanety));
    ground.Seed = SeedWygladuPlanety;
    ground.SizeGrid_X = LoadedPlanetData->GridX;
    ground.SizeGrid_Y = LoadedPlanetData->GridY;
    GenResourcWSkalach& deposits = *ground.object->Get<GenResourcWSkalach>();
    for (const GridPlacement& placement : gridData) {
        const Shared<PlanetCell>& cell = placement.Data.ObiektKomorki;
        if (!cell->warstwy || cell->warstwy->empty()) continue;
        // The generator gets the same cell object that the record holds, so later digging shows up
        // in the next save.
        ground.GridCellsDictionary[placement.Position()] = cell;
        auto has = [&](PlanetCell::Rodzaj layer) { return std::ranges::count(*cell->warstwy, layer) > 0; };
        using enum PlanetCell::Rodzaj;
        // A cell is drawn once for each layer it still has, so the ones already dug away stay
        // open.
        if (has(DrugiPlanZiemia)) ground.RysujDrugiPlan(cell);
        if (has(Ziemia)) ground.RysujZiemie(cell);
        if (has(Kamien)) ground.RysujKamienie(cell);
        if (has(KamienNieRozwalalny)) ground.RysujKamienNieRozwalalny(cell);
        // The last layer in the list is the outermost, and the deposit is drawn on its tilemap.
        // For a cell with nothing but background in front this is null, and no deposit is drawn.
        Ref<TilemapControl> outermost = cell->warstwy->back() == Ziemia                ? ground.TmapContrZiemia
                                        : cell->warstwy->back() == Kamien              ? ground.TmapContrKamien
                                        : cell->warstwy->back() == KamienNieRozwalalny ? ground.TmapContrKamienNieRozw
                                                                                       : nullptr;
        // An amount of 0 gives no picture: such a deposit was used up on an earlier visit.
        Ref<SO_Resource_Planet> look = cell->Resource && cell->Resource->Ilosc > 0 ? deposits.AllResources->GetResourceData(cell->Resource->Typ) : nullptr;
        if (outermost && look) deposits.SpamujZasoby(look, outermost, *cell);
        // Shows the deposit and extra object of an open cell again. For a hidden cell it returns
        // at once, so the secret is kept across visits.
        ground.TmapContrZiemia->OdslonEwentualneResourcy(*cell);
    }
    // Raised once, after the last cell, because listeners and the light's collider need the whole
    // ground.
    ground.NaKoniecRysowania.Raise();
    ground.UpdateLightsCollider();
}

void Place_Manager::SapmujeObiektyZespNaTejPlanecie() {
    // Walks through a copy of the list, as restoring an object or telling its parts may change the
    // registry's own one.
    for (const Shared<ComposeObiekt>& record : std::vector(*registry->ComposeObiekty)) {
        if (!record) continue;
        Ref<Object> prefab = WybrSetPlanety->GetSavedObjectPrefab(record->PrefabName);
        // The planet's preset is asked first, and the common store of prefabs if it knows none by
        // that name.
        if (!prefab && soBazaPrefabow) soBazaPrefabow->TryGetPrefab(record->PrefabName, prefab);
        if (!prefab) {
            Log::Warning("Nie można odtworzyć obiektu '" + record->PrefabName + "' na planecie '" + PlanetaNanme + "'. Zachowano jego zapis.");
            // The record stays in the registry and is saved again, so the object can come back
            // once its prefab is known.
            continue;
        }
        Ref<Object> made = registry->Restore(*record, prefab, generatorPlanety->object);
        // Parts that wait to be set down are told here, as nobody places a restored object by
        // hand.
        for (const Ref<I_OnOsadzony>& part : made->GetAllBelow<I_OnOsadzony>()) part->OnOsadzony();
    }
}

// --- Saving

void Place_Manager::SaveDane() {
    // Before StartPlanety has made a record there is nothing to save.
    if (!LoadedPlanetData) return;
    LoadedPlanetData->obiektyZespamowane = registry->ComposeObiekty;
    LoadedPlanetData->ResourceMineraly = JakieResSaWKomorkachPlanety(gridData);
    if (CzyJestemSwojaPlaneta) KeepOwnBuildings();
    // Packing has to come before the record is handed over below, or the saved text would lag
    // behind the digging.
    if (IsMining()) Pack();
    DataCr::instance->SavePlanetData(PlanetaNanme, LoadedPlanetData);
}

void Place_Manager::KeepOwnBuildings() {
    OwnBuildings buildings;
    buildings.objects = registry->ComposeObiekty;
    dane_miejsca_manager->SaveString(OwnBuildingsKey, ToJson(buildings));
}

// Packing takes longer than a frame, so it waits until something was dug.
void Place_Manager::Pack() {
    // A running number over life, hidden mark, layer count and resource amount of each cell tells
    // whether anything changed. A change in anything else of a cell doesn't bring a new packing.
    uint64_t state = 1469598103934665603ull;
    auto add = [&state](int value) { state = (state ^ static_cast<uint32_t>(value)) * 1099511628211ull; };
    for (const GridPlacement& placement : gridData) {
        const PlanetCell& cell = *placement.Data.ObiektKomorki;
        add(cell.Life);
        add(cell.Ukryty);
        add(cell.warstwy ? static_cast<int>(cell.warstwy->size()) : 0);
        // -1 keeps a cell without a resource apart from one whose resource is down to 0.
        add(cell.Resource ? cell.Resource->Ilosc : -1);
    }
    // The old text is reused only if there is one and the number is the same as at the last
    // packing.
    if (LoadedPlanetData->PackedGrid && packedState == state) return;
    packedState = state;
    LoadedPlanetData->PackedGrid = MiningPlanetGridCodec::Encode(gridData);
    // Counted together with the packing, so the number shown on the map belongs to the saved
    // ground.
    LoadedPlanetData->RemainingMineableCells =
        static_cast<int>(std::ranges::count_if(*gridData, [](const GridPlacement& one) { return MiningPlanet::CanMine(one.Data.ObiektKomorki.get()); }));
    // When no cell is left that CanMine accepts, the planet counts as destroyed, but not before
    // miningReady is set. The mark is only set here, not taken back.
    if (miningReady && LoadedPlanetData->RemainingMineableCells == 0) LoadedPlanetData->Destroyed = true;
}

void Place_Manager::UsunWszystkieDaneZTejPlanety() {
    // Removes the objects, the saved data and the ground, then generates new ground from the same
    // appearance seed. Taking the record's cells anew afterwards is needed, since gridData would
    // otherwise still hold those of the removed ground.
    registry->UsunWszystkieZespamowaneObiekty();
    registry->ClearAllSO();
    dane_miejsca_manager->KasujDane();
    DataCr::instance->UsunPlanetData(PlanetaNanme);
    generatorPlanety->UsunWszystko();
    GenerujPlanete();
    SaveAktualnyStanDoPlanetaNaSTart();
    DataCr::instance->Delete();
    if (MojeZasoby::instance) MojeZasoby::instance->myResources->UsunWszystkieZasobyKtoreMam();
}
