/*
 * Arranges two scenes of the running game to be looked at: a ship with its crew at work and a
 * fire, and a planet whose land is drawn as text. Both begin as a game does, then put people and
 * things in place through the game's own managers and let frames pass until the poses are right.
 * Near the end they hide the interface and fix the camera. Later steps build on earlier ones:
 * places on the planet count from one middle cell, and the crew's order is that of their roles.
 */
#include "tests/tour/Staged.h"

#include <array>
#include <map>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/ui/Canvas.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/damage/Life.h"
#include "game/crew/looks/OthersStepBack.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/making/GenResourcWSkalach.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/planet/making/SurfaceSights.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/rooms/WorkSpot.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/sky/space/MyShipSpaceBackdrop.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

// Reaches only the canvases that exist at this moment, so it belongs near the end of a staging.
static void HideTheInterface() {
    for (Canvas* canvas : Canvas::All()) canvas->SetEnabled(false);
}

// The automatic zoom and the targets go first, so that neither pulls the view away from the place
// and height set here.
static void Show(Vector2 middle, float halfHeight) {
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    view->object->Get<CameraZoomToFit>()->SetEnabled(false);
    view->RemoveAllTargets();
    view->MoveTo(middle);
    view->SetHalfHeight(halfHeight);
}

// --- The ship

static RoomHazards& RoomAboard(std::string_view name) {
    // One star for the iterator, one for the Ref. A room of this name has to be active, as the end
    // of the list isn't checked.
    return **std::ranges::find_if(RoomHazards::ActiveRooms(), [&](const Ref<RoomHazards>& room) { return room->object->name == name; });
}

// One of the crew, who talks to nobody.
static Ref<ObslugaZachowania> Hire(const char* hair, const char* room, const char* does, Vector3 place) {
    // The member's data is filled in completely before the figure is spawned from it.
    const Shared<ZalogantData> member = ZalogaManager::TrzoeNowegoZaloganta();
    member->WybraneWlosy = hair;
    member->WybranyHelm = WygladPostaci::WylosujJedenHelm(hair);
    member->GdziePracuje = room;
    member->BhKtoryWykonuje = does;
    // Compared as a string_view, because two char pointers would compare addresses and not the
    // text.
    if (does == std::string_view("StanIdeSpac_")) member->Energia = 5;
    member->SetPozycja(place);
    ZalogaManager::instance->SpamujZaloganta(member);
    // The newcomer is taken from the end of the list, so nothing else may be spawned in between.
    const Ref<ObslugaZachowania> one = ZalogaManager::instance->Zespamowani.back();
    one->object->Get<CrewConversationApproach>()->SetEnabled(false);
    one->object->Get<CrewConversation>()->SetEnabled(false);
    return one;
}

static void FillTheShelves() {
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        Pulki& rack = *shelf->PulkaSkrypt;
        // Only what is still missing: a rack that takes 10 and holds 4 gets 6.
        if (rack.MagazynNaStatku) rack.ZaladujTowarNaPulke(rack.MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - rack.IleMamTowaru());
    }
}

// The plant comes first, because it needs minutes of play; the crew is hired afterwards, so that
// their poses have to last for seconds only. The fire is lit when they have had time to settle,
// and the captain comes to it last.
void StageTheShip(Hands& play) {
    struct Role {
        const char *hair, *room, *place, *does;   // `place`: an object in the room
    };
    // The order counts: allStay takes the crew member with number i to have the role with number
    // i.
    constexpr Role Roles[] = {
        {"GlowaWlosy14", "Jadalnia", "Left seat", "StanChceJesc_"},  {"GlowaWlosy10", "Jadalnia", "Right seat", "StanChceJesc_"}, {"GlowaWlosy4", "KomoraRozkwitu", "Work", "StanPracuje_"},
        {"GlowaWlosy9", "Sypialnia", "Pillow", "StanIdeSpac_"},      {"GlowaWlosy6", "Kokpit", "Work", "StanPracuje_"},           {"GlowaWlosy7", "Hangar", "Work", "StanPracuje_"}};
    StartLaterGame("Ship/Dinner");
    play.Run(3);
    MyShip_Spamer& builder = *FindAny<MyShip_Spamer>();
    builder.BezWyjscia = true;   // an airlock is nothing to look at
    builder.OsadzWszsytkieZespamowanePokoje();
    const Ref<Object>& captain = Captain();
    // Kept in a variable, since find_if on a temporary vector would give no iterator that can be
    // used. One plant at least must have a root seed.
    const std::vector<Ref<RoomPlantGrowth>> plants = FindAll<RoomPlantGrowth>();
    const Ref<RoomPlantGrowth> vine = *std::ranges::find_if(plants, [](const Ref<RoomPlantGrowth>& one) { return one->HasRootSeed(); });
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, 99);
    captain->SetPosition(vine->GetNodePosition(vine->GetSeedCellIndex()) + Vector3(1, 0.5f));
    play.Run(320);   // he waters it, and it grows
    captain->Get<Body>()->SetPosition(RoomAboard("KorytarzPionowy").object->Position().XY() + Vector2(2, 1.2f));   // out of everybody's way
    ZalogaManager& crew = *ZalogaManager::instance;
    // With the list empty, those hired below get the same numbers as their roles.
    crew.UsuwamZEspamowaneZalogantowIKasuje();
    FillTheShelves();
    for (const auto& [hair, workplace, place, does] : Roles) {
        const Ref<Object> room = RoomAboard(workplace).object, spot = room->FindChild(place);
        // The room itself serves as the worker of the other spots: any object that isn't null
        // marks them as taken.
        for (const Ref<WorkSpot>& other : room->GetAllBelow<WorkSpot>()) other->worker = other->object == spot ? nullptr : room;   // all others are taken
        const Ref<ObslugaZachowania> one = Hire(hair, workplace, does, {spot->Position().x, room->Position().y + 1.15f, 0});
        if (does == std::string_view("StanChceJesc_")) one->object->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Zupa);
    }
    // Used as a condition that never comes true, so RunUntil plays its full time and calls this
    // before every frame. As soon as a figure shows the animation wanted, its behaviour tree is
    // switched off, and it stays in that pose. ReactToFire is cancelled each time, as it may be
    // called for again while the fire burns.
    const auto allStay = [&] {   // whoever has begun goes on, also when it burns next door
        for (size_t i = 0; i < crew.Zespamowani.size(); ++i) {
            const ObslugaZachowania& one = *crew.Zespamowani[i];
            const Ref<Animator> figure = one.object->GetBelow<Animator>();
            // Null where the place has no WorkSpot; then the eating animation on layer 0 is what
            // counts.
            const Ref<WorkSpot> spot = RoomAboard(Roles[i].room).object->FindChild(Roles[i].place)->Get<WorkSpot>();
            if (spot ? figure->Current(FigureLayer::Work).Is(spot->hands) : figure->Current(0).Is("JedzNaSiedzaco")) one.BehaviorTreeSkr->SetEnabled(false);
            crew.Zespamowani[i]->CancelCalls("ReactToFire");
        }
        return false;
    };
    play.RunUntil(allStay, 14);
    RoomHazards& room = RoomAboard("Generator");
    // The left part of the columns by number: of 9, cells 0 to 3 burn.
    for (int cell = 0; cell < room.Columns() / 2; ++cell) room.Ignite(cell);
    play.RunUntil(allStay, 1.8f);
    // He comes only after the fire has burned for 1.8 s.
    captain->Get<Body>()->SetPosition(room.object->Position().XY() + Vector2(7.4f, 1.2f));
    play.RunUntil(allStay, 1.4f);   // he holds the extinguisher, and foam flies
    HideTheInterface();
    Show({18.2f, 2.2f}, 13.6f);
}

// --- The planet

// '.' is the sky, '#' earth, 'o' a cave, and what lies in the earth: 'r' ore, 'w' water, 'g' gems. Both ends run on, and so does
// the ground below. Places count in cells from the middle of the fourth row.
constexpr std::array<std::string_view, 7> Land = {
    ".............",
    ".............",
    ".............",
    "...###o###...",
    "..w##oooorr#.",
    ".##r##g#r##w#",
    "#############"};
// These must fit Land: 2 * 6 + 1 = 13 letters a row, and 2 * 3 + 1 = 7 rows.
constexpr int Aside = 6, Highest = 3;   // of these cells

// Row 0 is the highest, so y is turned round: (0, 0) is row 3, letter 6, an 'o'. Places beyond the
// sides take the letter at the edge: x = 9 reads letter 12.
static char LandAt(Cell from) {
    return from.y < -Highest ? '#' : Land[static_cast<size_t>(std::clamp(Highest - from.y, 0, 2 * Highest))][static_cast<size_t>(std::clamp(from.x + Aside, 0, 2 * Aside))];
}

// Makes one cell plain earth that can be dug, whatever it was. The reference points into the
// dictionary, so a cell made here is stored there at once; one that exists keeps its position and
// only gets new contents.
static void FillWithEarth(GeneratorPlanety& ground, Cell at) {
    Shared<PlanetCell>& cell = ground.GridCellsDictionary[at];
    if (!cell) {
        cell = New;
        cell->SetPozycjaNaGridzie(at);
        cell->SetPozycjaNaGridzie2D(at);
        cell->SetPozWSwiecie(ground.Grid->CellToWorld(at));
    }
    cell->warstwy = New;
    cell->warstwy->push_back(PlanetCell::Rodzaj::Ziemia);
    cell->Jakirodzaj = PlanetCell::Rodzaj::Ziemia;
    cell->Life = 2;
    cell->NieMoznaKopac = false;
    // Drawn last, when the cell's kind is settled.
    ground.RysujZiemie(cell);
}

// Replaces the generated ground by Land, with two more cells on each side and above and two below:
// x from -8 to 8 and y from 5 down to -5, 187 cells. Each place is first cleared in all three
// layers, so that no old rock stays in it.
static void ShapeTheLand(GeneratorPlanety& ground, Cell middle) {
    constexpr int Beyond = 2, Lowest = -5;   // cells
    std::vector<Cell> earth, dug;
    for (int x = -Aside - Beyond; x <= Aside + Beyond; ++x) {
        for (int y = Highest + Beyond; y >= Lowest; --y) {
            const Cell at = middle + Cell(x, y);
            const char kind = LandAt({x, y});
            for (const Ref<TilemapControl>& layer : {ground.TmapContrKamienNieRozw, ground.TmapContrKamien, ground.TmapContrZiemia}) {
                if (const Shared<PlanetCell> cell = layer->GridCellsDict.Get(at)) cell->Resource = nullptr;   // or it would lie about
                layer->UsunKomorke(at, false);
            }
            // Only the sky loses its back wall; a cave keeps it and shows it behind the hole.
            for (const Ref<Tilemap>& wall : {ground.TileDrugiPlan, ground.TileDrugiPlanMaska}) wall->SetTile(at, kind == '.' ? nullptr : ground.So_TileDrugiePlan->TilesZiemi);
            if (kind == '.') continue;
            FillWithEarth(ground, at);
            earth.push_back(at);
            // Caves are filled like the rest and dug after GroundLook has had the whole list, so
            // they are opened in finished ground.
            if (kind == 'o') dug.push_back(at);
        }
    }
    ground.object->Get<GroundLook>()->Filled(earth);
    for (Cell at : dug) ground.TmapContrZiemia->UsunKomorke(at, false);
    // The surface is dressed last, when its shape no longer changes.
    ground.object->Get<SurfaceSights>()->Dress();
}

static void BuryOres(TilemapControl& earth, Cell middle) {
    constexpr std::pair<char, Zasoby::ItemType> Kinds[] = {{'r', Zasoby::Ruda}, {'w', Zasoby::Water}, {'g', Zasoby::Gems}};
    const Ref<GenResourcWSkalach> deposits = FindAny<GenResourcWSkalach>();
    for (int x = -Aside; x <= Aside; ++x) {
        for (int y = -Highest; y <= Highest; ++y) {
            // Compares the letter with the first half of each pair. Sky, plain earth and caves
            // aren't among them and give the end.
            const auto kind = std::ranges::find(Kinds, LandAt({x, y}), &std::pair<char, Zasoby::ItemType>::first);
            const Shared<PlanetCell> cell = earth.GridCellsDict.Get(middle + Cell(x, y));
            if (kind == std::end(Kinds) || !cell) continue;
            // The cell must hold its resource before SpamujZasoby gets it.
            cell->Resource = Shared<IleResourcow>::New(kind->second, 1);
            cell->Ukryty = false;
            deposits->SpamujZasoby(deposits->AllResources->GetResourceData(kind->second), &earth, *cell);
        }
    }
}

// A level land in the evening, where nobody lives and no city stands.
static Shared<Dane_O_Miejscu> EveningLand() {
    // Each list from which the game may draw is cut down to one entry, so chance has nothing left
    // to choose.
    const Ref<SO_SetPlanety> preset = Assets::Find<SO_SetPlanety>("Planets/Lands");
    preset->JakieMogaSieWylosowac = {SO_SetPlanety::TypPlanety::Landscape};
    preset->JakieMogaBycKolorystkiPlanety = {Assets::Find<KolorystykaPlanet>("Planets/Colors/Dusk")};
    preset->FarSights = {Templates::Find("Skies/Comet")};
    preset->SzansaMiastaWTle = 0;
    preset->GenerujDomki = false;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Dusk";
    place->Seed = 2;   // no hill hides the sun
    place->setMiejsca = New;
    place->setMiejsca->WybranySetPlanety = preset;
    return place;
}

void StageAPlanet(Hands& play) {
    BeginAboard(play);
    DataCr::instance->InstDataKlas->SeedSwiata = 0;   // each time the same land
    Launch(play, EveningLand());
    // Done before he steps out, so that nobody is there to meet him.
    CalmThePlanet(play);
    play.FindA<OthersStepBack>()->SetEnabled(false);   // everybody in his own colours
    StepOut(play);
    for (const Ref<PomocnikPlayera>& companion : FindAll<PomocnikPlayera>()) companion->object->SetActive(false);
    GeneratorPlanety& ground = *Place_Manager::instance->generatorPlanety;
    TilemapControl& earth = *ground.TmapContrZiemia;
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    // Read before the lander is moved further down: all places below count from where it landed.
    const Cell middle = earth.tilemap->WorldToCell(lander->Position());
    // From cells to the world: whole numbers are the centres of cells, and a half lies on the
    // border between two.
    const auto at = [&](Vector2 from) { return earth.tilemap->CellCenter(middle) + Vector3(from) * ground.GridCellSize; };
    ShapeTheLand(ground, middle);
    BuryOres(earth, middle);
    // Both stand by the letters of Land: the lander above the ground on the left, the captain in
    // the cave at (2, -1), beside the ore at (3, -1).
    lander->SetPosition(at({-2.3f, 1}));
    Captain()->Get<Body>()->SetPosition(at({2, -1}).XY());
    // The first entry names the tuple and so gives the second, in bare braces, its type. Half a
    // turn about the y axis mirrors a figure seen from the side.
    for (auto [kind, from, turned] : {std::tuple{"Enemies/Kaktus_Enemy", Vector2(2.5f, 1), 0.0f}, {"Enemies/Robal", Vector2(-1, -1), 180.0f}}) {
        const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find(kind), at(from));
        // Without its behaviour tree an enemy doesn't walk off or attack while the scene is set.
        enemy->Get<BehaviourTree>()->SetEnabled(false);
        enemy->FindChild("Side")->SetLocalEulerAngles({0, turned, 0});
    }
    play.Run(3);   // until the dust has settled
    HideTheInterface();
    Show(at({0, 0.2f}).XY(), 9.2f);
    play.Hold(Key::LeftCtrl);
    play.Steer({1, 0});
    // Waits for the ore at (3, -1) to lose life, 8 s at most. A cell without an entry, or with an
    // empty one, ends the wait as well. Key and stick are still held when the function returns, so
    // frames played afterwards go on with the same input.
    play.RunUntil([&] {
        const auto life = earth.LifeDict.find(middle + Cell(3, -1));
        return life == earth.LifeDict.end() || !life->second || life->second->LifeT < life->second->LifeMax;
    }, 8);
    play.Run(0.1f);   // after the first blow
}
