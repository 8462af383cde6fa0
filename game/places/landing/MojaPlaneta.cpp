/*
 * Runs a visit to a planet from the first wide view until the captain boards to leave.
 * StartGenerowanieMiejsca measures the grid and shows the planet; StartSwiat follows half a second
 * later, places the gate, brings him in by lander or alone, and arms the gate. After that the
 * events added in OnEnable lead on: getting out closes the gate and, the first time, brings
 * helpers and hints, and getting in opens it again. PutGate sets PlayerSpamPoz, which both
 * arrivals use, so the gate must have its place before anybody is brought.
 */
#include "game/places/landing/MojaPlaneta.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/combat/waves/EnemyWaveControler.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlHint.h"
#include "game/controls/IStopSterowanie.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/ZbieraczLootow.h"
#include "game/places/DaneWygMiejsca.h"
#include "game/places/MyPathFinder.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/places/view/BoundryControll.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/garden/GroundPlants.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/PlaceMissions.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "game/save/DataCr.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"

DESCRIBE_FROM(MojaPlaneta, Generowanie_Miejsca, MyFunctionSkr, MaskaZiemiIPlanety, EnterExitFromPlanetSkr, GlownyGrid, StartSpamPlayer, miningDepartureRange,
              miningDepartureDelay, miningDepartureLowResourceThreshold, attractPlayerToMiningShip, miningShipAttractionRange, miningShipAttractionSpeed,
              miningShipAttractionStopDistance, miningShipAttractionInputThreshold, StartSwiat, Popchniecie, OnShipIsFullEvent, LecDoTeleportu,
              ZamknijTeleportIBajBaj)

static constexpr float ArmedAfter = 5;   // s until the gate takes him away again

void MojaPlaneta::OnCreate() { instance = this; }

void MojaPlaneta::OnEnable() {
    Actions::WsiadlDoStatku.Add(this, &MojaPlaneta::WsiadlDoStatku);
    Actions::WysiadlZeStatku.Add(this, &MojaPlaneta::WysiadlZeStatku);
    Actions::WszystkieMisjeWykonane.Add(this, &MojaPlaneta::WszystkieMisjeWykonane);
    Actions::OnShipIsFullEvent.Add(this, &MojaPlaneta::OnShipIsFullEvent);
}

// Takes back each handler that OnEnable has added, or the events would still call a planet that is
// switched off.
void MojaPlaneta::OnDisable() {
    Actions::WsiadlDoStatku.Remove(this, &MojaPlaneta::WsiadlDoStatku);
    Actions::WysiadlZeStatku.Remove(this, &MojaPlaneta::WysiadlZeStatku);
    Actions::WszystkieMisjeWykonane.Remove(this, &MojaPlaneta::WszystkieMisjeWykonane);
    Actions::OnShipIsFullEvent.Remove(this, &MojaPlaneta::OnShipIsFullEvent);
    HideMiningDeparture();
}

// --- The start: the whole planet shows

void MojaPlaneta::StartGenerowanieMiejsca(int seed, int LewelT) {
    HideMiningDeparture();
    // WyszedlPierwszyRazZEStatku must be false again for FirstStep to run, and JuzOdlecialem for
    // getting in and out to have any effect.
    JuzOdlecialem = gone = WyszedlPierwszyRazZEStatku = false;
    Seed = seed;
    Level = LewelT;
    // Has to come before ShowWholePlanet, which may place the gate: PutGate compares its height
    // with the CamTopBoundry that is set here.
    UpdateNumericBoundsOnCamera();
    ShowWholePlanet();
    MyFunctionSkr->CurrentGameState = MyFunction::GameState::GamePlay;
    StartMissions();
    // The pause leaves the whole planet in view for a moment before StartSwiat lets the view glide
    // to the gate.
    CallLater("StartSwiat", 0.5f);
}

void MojaPlaneta::StartMissions() {
    const Shared<SetMiejsca>& setup = Place_Manager::instance->SetMiejscaSkr;
    if (!setup || !setup->MisjeNaMiejscu || !MissionsManager::instance) return;
    for (MissionsManager::MisionType kind : setup->MisjeNaMiejscu) MissionsManager::instance->UruchomMisje(kind);
}

static Ref<Object> Airfield() { return Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->GetObiektByPrefabName("Lotnisko"); }

void MojaPlaneta::ShowWholePlanet() {
    Actions::WylaczSledzenieKamery.Raise();
    const Ref<Object>& anchor = GameMenager::instance->KamPoz;
    // Who comes alone steps out of a gate close by: the view waits for him there.
    const bool alone = Place_Manager::instance->CzyJestemSwojaPlaneta && !Airfield();
    // Done before the next line, because PutGate moves StartSpamPlayer, from which the view takes
    // its place.
    if (alone) UstawTeleportNaStartJesliNieMaLotniska();
    CameraStartPozystion = StartSpamPlayer->Position();
    anchor->SetPosition(CameraStartPozystion);
    MyFunctionSkr->WylaczZoomToFitTarget();
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig) return;
    rig->RemoveAllTargets();
    rig->MoveTo(CameraStartPozystion);
    rig->AddTarget(anchor);
    const float around = 8;   // world units of sky
    // Alone, the view is only KamZoomNAStart wider than usual. Else it fits the planet: with a
    // start height of 20 and a radius of 40 it is the greater of 10 + 20 and 40 + 8, so 48 units
    // from the middle to the edge.
    if (alone) rig->SetHalfHeight(rig->StartScreenSize().y / 2 + GameMenager::instance->KamZoomNAStart);
    else rig->SetHalfHeight(std::max(rig->StartScreenSize().y / 2 + 20, static_cast<float>(Place_Manager::instance->generatorPlanety->Radious) + around));
}

void MojaPlaneta::UpdateNumericBoundsOnCamera() {
    const Bounds all = GlownyGrid->GetBounds();
    const Vector3 low = all.Min(), high = all.Max();
    CamLeftBoundry = low.x;
    CamRightBoundry = high.x;
    CamBottomBoundry = low.y;
    // The top only ever rises. Without the max, the call from PutGate would lose the height that
    // PutGate has just set.
    CamTopBoundry = std::max(high.y, CamTopBoundry);   // the gate may hang higher
    Actions::SetBoundry.Raise();
    constexpr float UnderTheBars = 4, BesideThumbs = 2;   // world units from the view's edges, or nobody would see who flies there
    if (BoundryControll::instance) BoundryControll::instance->SetBoundry(all.center, CamTopBoundry - UnderTheBars, low.y, low.x + BesideThumbs, high.x - BesideThumbs);
    Ref<DaneWygMiejsca> size = DaneWygMiejsca::Shared();
    size->Bounds = {low.x, high.x, high.y, low.y};
    size->CenetrPozWorld = all.center;
    size->CellSize = GlownyGrid->tileSize;
    // Nodes are two units wide, and one in the finer graph. They begin at the terrain's depth and reach as high as anybody flies.
    const float columns = all.extents.x, rows = std::trunc((CamTopBoundry - low.y) / 2);
    // Extents are half sizes, so with nodes two units wide their number across equals extents.x.
    // The middle moves up to keep the lower edge in place: a grid from -20 to 20 with the top at
    // 30 gets 25 rows and a middle at 5, and so reaches from -20 to 30.
    const Vector3 middle = all.center + Vector3(0, rows - std::trunc(all.extents.y));
    if (MyPathFinder::instance) MyPathFinder::instance->SetGridToSize(middle, 0, columns, rows, 0);
}

// --- Where he comes in

void MojaPlaneta::PutGate(Vector3 place) {
    // The start point and the gate move together, since the arrivals and the view read one or the
    // other.
    PlayerSpamPoz = place;
    StartSpamPlayer->SetPosition(place);
    EnterExitFromPlanetSkr->object->SetPosition(place);
    constexpr float Room = 8;
    // The gate needs 8 units of sky above it. At a height of 45 under a top of 50 it raises the
    // top to 53, and all that depends on the bounds is worked out anew.
    if (place.y + Room <= CamTopBoundry) return;
    CamTopBoundry = place.y + Room;
    UpdateNumericBoundsOnCamera();
}

void MojaPlaneta::SetPzycjeTeleprtuu(Ref<Object> LotniskoObj) { PutGate(LotniskoObj->Position() + Vector3(0, 18, 0)); }

// The gate gets a place in either case. False tells that no spot with free room was found, and
// that it hangs at the top of the grid over the middle.
bool MojaPlaneta::UstawTeleportNaStartJesliNieMaLotniska() {
    const Bounds all = GlownyGrid->GetBounds();
    float highest = all.Min().y;
    for (const auto& [position, cell] : Place_Manager::instance->generatorPlanety->GridCellsDictionary) {
        // Cells without layers are empty and don't count as ground.
        if (cell->warstwy && !cell->warstwy->empty()) highest = std::max(highest, cell->PozWSwiecie().y);
    }
    Vector3 place;
    if (TryFindPlanetArrivalPosition(all, std::max(highest, all.Max().y), MaskaZiemiIPlanety, place)) {
        PutGate(place);
        return true;
    }
    Log::Error("Nie znaleziono bezpiecznej pozycji teleportu nad powierzchnia planety.");
    PutGate({all.center.x, all.Max().y, 0});
    return false;
}

// Casts a ray down in each of 33 columns and rates the ground that it hits by its worst fault, not
// by the sum. The first rating of at most Even is taken at once; else the lowest one wins. False
// means that no column had ground with free room above it, and position is then left as it was.
bool MojaPlaneta::TryFindPlanetArrivalPosition(const Bounds& bounds, float highestY, LayerMask mask, Vector3& position) {
    constexpr float Radius = 5;      // of the lander, with room about it
    constexpr int Columns = 16;      // on each side of the middle
    // The rays begin 25 units above the highest point and end 5 below the grid: with heights from
    // -20 to 20 they start at 45 and are 70 long.
    const float top = std::max(highestY, bounds.Max().y) + 25, length = top - bounds.Min().y + 5;
    // The outermost columns stay a radius away from the sides. On a planet narrower than the
    // lander's circle the step is 0, and all columns fall on the middle.
    const float step = std::max(0.0f, bounds.extents.x - Radius) / Columns;
    const ContactFilter ground(mask, false);
    // How uneven it is where the lander sets down: off an edge it would bounce into the chasm beside it.
    const auto roughness = [&](Vector2 ledge) {
        float most = 0;
        for (float aside : {-7.0f, -4.5f, -2.0f, 2.0f, 4.5f, 7.0f}) {
            RayHit beside = Physics::Ray({ledge.x + aside, top}, {0, -1}, length, ground);
            const float step = beside ? std::fabs(beside.point.y - ledge.y) : length;
            // Right under the lander, 2 units aside, a difference counts tenfold: 0.6 units give 6
            // and still pass, 0.7 give 7 and don't. Farther out up to 6.5 units pass. Where the
            // ray hits nothing, its whole length counts, as for a chasm.
            most = std::max(most, std::fabs(aside) < 3 ? 10 * step : step);
        }
        return most;
    };
    constexpr float Even = 6.5f;
    // Before the guns of an enemy house it is hardly better than at a chasm, the nearer the worse.
    const auto danger = [](Vector2 ledge) {
        constexpr float Reach = 28;   // world units
        float nearest = Reach;
        for (const Ref<Object>& enemy : MyFunction::Shared()->EnemyList) {
            if (enemy) nearest = std::min(nearest, Distance(enemy->Position().XY(), ledge));
        }
        // An enemy 8 units away gives 6.5 + 2 + 20 / 5 = 12.5. From 28 units on there is no danger
        // at all.
        return nearest < Reach ? Even + 2 + (Reach - nearest) / 5 : 0;
    };
    // Whoever steps out and digs there doesn't begin with rock.
    const auto hard = [](Vector2 ledge) {
        const Ref<Place_Manager>& visit = Place_Manager::instance;
        if (!visit || !visit->generatorPlanety) return 0.0f;   // no planet is loaded
        const TilemapControl& rock = *visit->generatorPlanety->TmapContrKamien;
        for (float aside : {-3.0f, 0.0f, 3.0f}) {
            for (float deep : {1.0f, 3.0f}) {
                // This gives 7, just above Even: rock alone prevents the quick choice, but it
                // still beats a place outside the bounds with 7.5 and one near enemies with more
                // than 8.5.
                if (rock.GetPlanetCellFromWorldPos(ledge + Vector2(aside, -deep))) return Even + 0.5f;
            }
        }
        return 0.0f;
    };
    float best = Infinity;
    for (int i = 0; i < 2 * Columns + 1; ++i) {
        // Goes outward from the middle, by turns to each side: 0, 1, -1, 2, -2. So among equally
        // good places the one nearest to the middle wins.
        const int column = i % 2 ? (i + 1) / 2 : -i / 2;
        const float x = bounds.center.x + step * static_cast<float>(column);
        RayHit hit = Physics::Ray({x, top}, {0, -1}, length, ground);
        if (!hit) continue;
        // Tried in order of preference, 12 units first. The lower 6 helps where 12 is blocked or
        // outside the bounds, the greater ones where something hangs over the ground.
        for (float above : {12.0f, 6.0f, 18.0f, 20.0f}) {
            const Vector3 place{x, hit.point.y + above, bounds.center.z};
            if (Physics::OverlapCircle(place.XY(), Radius, ground)) continue;
            const Vector3 corner(Radius / 2, Radius / 2, 0);
            const bool inside = bounds.Contains(place - corner) && bounds.Contains(place + corner);
            const float rough = std::max({roughness(hit.point), hard(hit.point), inside ? 0 : Even + 1, danger(hit.point)});   // outside is better than uneven or none
            if (rough < best) best = rough, position = place;
            if (rough <= Even) return true;
            // The other faults depend on the ground alone, so no other height in this column could
            // be rated better than one inside the bounds.
            if (inside) break;
        }
    }
    return best < Infinity;
}

// --- Arrival

void MojaPlaneta::StartSwiat() {
    const bool own = Place_Manager::instance->CzyJestemSwojaPlaneta;
    // Whoever brings the waves starts the clock a second later, and knows how long the air lasts.
    if (!own && UI_Tlen_Pasek::Instance && !FindAny<EnemyWaveControler>(true)) UI_Tlen_Pasek::Instance->WlaczOdliczanie();
    // An airfield decides the place of the gate, which then hangs 18 units above it; only without
    // one is a spot searched for.
    Ref<Object> airfield = Airfield();
    if (airfield) SetPzycjeTeleprtuu(airfield);
    else UstawTeleportNaStartJesliNieMaLotniska();
    Tweens::Move(GameMenager::instance->KamPoz, PlayerSpamPoz, 1.2f).SetEase(Ease::InOutSine);   // the view glides there from the whole planet
    if (!own) {
        Actions::ObcaPlanetaWlaczona.Raise();
        const Ref<MissionsManager>& missions = MissionsManager::instance;
        // The first lesson is given on foreign planets only, and again on each visit until it is
        // saved as done.
        const bool taught = DataCr::instance->LoadBool(Tut_NaPlaneciePierwszRaz::Done);
        if (missions && !taught) missions->AddMisionToComplete(missions->Tut_NaPlaneciePierwszRaz_.get());
    }

    // Must be set before the gate is armed: the gate reads it to let the captain leave by himself,
    // even when a lander stands there.
    SamaPostac = (own && !airfield) || GameMenager::instance->WybraneSterowanie == GameMenager::RodzajSterowania::CalaZaloga;
    if (SamaPostac) ArriveAlone();
    else ArriveByLander();
    // The delay is needed because he arrives right at the gate, which would otherwise take him out
    // again at once.
    EnterExitFromPlanetSkr->WlaczWyjsciePo(ArmedAfter, [this] { NaWejscieDoTeleportExit(); });
}

void MojaPlaneta::MakeLander(Vector3 place) {
    ZespamowanyStatek = Copy(MyFunctionSkr->StatekPrefab, place);
    MyFunctionSkr->StatekPlayer = ZespamowanyStatek;
}

void MojaPlaneta::ArriveAlone() {
    GameMenager& flow = *GameMenager::instance;
    MakeLander(PlayerSpamPoz);
    // The lander exists but stays hidden. CloseTheGateSoon still asks it whether he is aboard, and
    // the gate takes only an active lander for one that he could leave with.
    ZespamowanyStatek->SetActive(false);
    CameraStartPozystion = PlayerSpamPoz;
    flow.SpamPlayer(flow.WybraneSterowanie);
    ZespamowanyPlayer = flow.ZespPlayer;
    // He counts as having been outside already, so getting out of a lander later doesn't run
    // FirstStep. That is also why the landing is reported here.
    WyszedlPierwszyRazZEStatku = true;
    GameplayMilestones::Report(MilestoneKind::PlanetLanded);
    EnterExitFromPlanetSkr->Open();
    EnterExitFromPlanetSkr->OnEnterEfekt();
    if (!Place_Manager::instance->CzyJestemSwojaPlaneta) CloseTheGateSoon();
    else Hints::Tell("OwnPlanet/First");
}

// No plant stands before the lander or behind it.
static void ClearTheGround(Vector3 below) {
    constexpr float Beside = 5;
    for (const Ref<SkalaRoslin>& plant : FindAll<SkalaRoslin>()) {
        // Only the distance sideways counts, at whatever height the plant stands.
        if (std::fabs(plant->object->Position().x - below.x) < Beside) plant->object->SetActive(false);
    }
}

// Where the lander sets down below the gate.
static Vector2 GroundBelow(Vector2 gate) {
    constexpr float Away = 26;   // world units; the gate hangs up to 20 above the ground
    const RayHit ground = Physics::Ray(gate, {0, -1}, Away, ContactFilter(OnLayer::Walls, false));
    // With no ground in reach, the gate's own place is used, so the callers need no check.
    return ground ? ground.point : gate;
}

bool MojaPlaneta::IsNewcomer() { return DataCr::instance->InstDataKlas->Level <= 3; }

// To the nearest spot so far aside of the lander where it hides no plant, sign or thing that lies about. False: there is none.
static bool PutAside(Object& thing, Vector2 lander, float beside) {
    constexpr float Apart = 3;   // world units
    // A copy, since the unfit spots are erased from it and the planet's own list must stay whole.
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::erase_if(spots, [&](Vector3 spot) {
        const auto covers = [spot](const auto& other) { return Distance(other->object->Position().XY(), spot.XY()) < Apart; };
        if (std::fabs(spot.x - lander.x) < beside) return true;
        return std::ranges::any_of(FindAll<UsuwajNaDestrukcjieCeli>(), covers) || std::ranges::any_of(FindAll<ItemLoot>(), covers);
    });
    const auto nearest = std::ranges::min_element(spots, {}, [lander](Vector3 spot) { return Distance(spot.XY(), lander); });
    // Nothing has been touched yet, so the thing stays where it was.
    if (nearest == spots.end()) return false;
    thing.SetActive(false);   // it looks anew what it stands on
    thing.SetPosition(*nearest);
    thing.SetActive(true);
    return true;
}

// Signs are for him to read: none stays behind the lander, a plant or another sign.
static void ShowSigns(Vector2 lander) {
    constexpr float Beside = 6;   // world units
    for (const Ref<ControlHint>& hint : FindAll<ControlHint>()) {
        const Ref<UsuwajNaDestrukcjieCeli> sign = hint->object->GetAbove<UsuwajNaDestrukcjieCeli>();
        // The whole sign is moved, not just the hint on it. One that finds no free spot stays
        // where it stands.
        if (sign && std::fabs(sign->object->Position().x - lander.x) < Beside) PutAside(*sign->object, lander, Beside);
    }
}

// Or he would tow her before he has seen her.
static void LeaveSleepersToFind(Vector2 lander) {
    constexpr float Beside = 11;   // world units
    PointerManager& pointers = *PointerManager::instance;
    for (const Ref<ItemLoot>& one : FindAll<ItemLoot>()) {
        const Ref<ObiektZapisywalny> site = one->object->GetAbove<ObiektZapisywalny>();   // with what lies beside her
        const bool near = site && one->CoDaje() == Zasoby::KomoraHiber && Distance(one->object->Position().XY(), lander) < Beside;
        // She gets an arrow only if she was really moved, as she then no longer lies where he
        // lands.
        if (near && PutAside(*site->object, lander, Beside)) pointers.AddPointer(one->object, pointers.SmallArrow, true, true, true, 0.04f, false, false);
    }
}

void MojaPlaneta::ArriveByLander() {
    GameMenager& flow = *GameMenager::instance;
    if (!Place_Manager::instance->CzyJestemSwojaPlaneta) {
        ClearTheGround(PlayerSpamPoz);
        // Only newcomers on an ordinary foreign planet have things moved for them; plants are
        // cleared away for everybody there.
        if (IsNewcomer() && !MiningPlanet::IsActive()) {
            const Vector2 landing = GroundBelow(PlayerSpamPoz.XY());
            ShowSigns(landing);
            LeaveSleepersToFind(landing);
        }
    }
    EnterExitFromPlanet& gate = *EnterExitFromPlanetSkr;
    const Vector3 end = gate.Koniec->Position();
    MakeLander(end);
    Ref<Object> ship = ZespamowanyStatek;
    Ref<Statek> lander = ship->Get<Statek>();
    ZespamowanyPlayer = flow.BringHero(flow.WybraneSterowanie, end);
    lander->SchowajNogiImidiatly();
    lander->NieDodawajDoKamery = true;   // the view is led from here
    lander->WsiadlDoStatku(false);

    MyFunctionSkr->KamNewZoom(10, 4);
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets(2);
        rig->AddTarget(ship, 1, 1, 2);
    }
    PointAtLander(false);

    gate.Open();
    gate.OnEnterEfekt();
    const Vector3 size = ship->LocalScale();
    Ref<Body> body = ship->Get<Body>();
    // The lander hangs without weight for 0.4 s while it grows in the gate. The old gravity is
    // kept in weight and given back just before the push, or it would sink while still tiny.
    const float weight = std::exchange(body->gravityScale, 0);
    ship->SetLocalScale(0.01f);
    Tweens::Scale(ship, size, 1).SetEase(Ease::OutExpo).SetDelay(0.1f);
    Tweens::Wait(0.4f, [this, body, weight] {
        body->gravityScale = weight;
        body->SetVelocity({0, -10});
        Popchniecie();
    }).SetTarget(ship);
    CloseTheGateSoon();
}

// Unless he has been outside and wants to leave already.
void MojaPlaneta::CloseTheGateSoon() {
    Tweens::Wait(1.6f, [this] {
        // With him outside once and aboard again, WsiadlDoStatku has opened the gate for leaving,
        // and this late call would shut it before him. In the other cases it closes.
        if (!WyszedlPierwszyRazZEStatku || !ZespamowanyStatek->Get<Statek>()->PlayerIsOnShip) EnterExitFromPlanetSkr->Close();
    }).SetTarget(this);
}

void MojaPlaneta::Popchniecie() {
    // Called with a delay, so the lander may be gone or empty by now; then it gets no push.
    if (!ZespamowanyStatek || !ZespamowanyStatek->Get<Statek>()->PlayerIsOnShip) return;
    Log::Message("Popchniecie");
    for (const Ref<IStopSterowanie>& control : ZespamowanyStatek->GetAllBelow<IStopSterowanie>()) control->iSterowanie(false);
    ZespamowanyStatek->Get<Body>()->AddImpulse({0, -20});
}

// --- Out and in

void MojaPlaneta::WysiadlZeStatku() {
    // After the departure, getting out must no longer turn the view or close the gate.
    if (JuzOdlecialem) return;
    GameplayMilestones::Report(MilestoneKind::PlanetLanded);
    MyFunctionSkr->WlaczZoomToFitTarget();
    EnterExitFromPlanetSkr->Close();
    Actions::WlaczSledzenieKamery.Raise();
    MyFunctionSkr->KamZoomReset(1);
    ZespamowanyPlayer = MyFunctionSkr->Player;   // a revival has made another one
    if (Ref<PlayerGroundPoint> ground = ZespamowanyPlayer->Get<PlayerGroundPoint>()) ground->DodajDOKamery();
    // The flag is set in the same step as it is read, so FirstStep runs once in a visit, however
    // often he gets out.
    if (!std::exchange(WyszedlPierwszyRazZEStatku, true)) StartRoutine(FirstStep());
}

Routine MojaPlaneta::FirstStep() {
    constexpr float SignShrinks = 0.6f;   // s; the one over the lander's door, before which his life would lie
    if (Ref<Life> life = ZespamowanyPlayer->Get<Life>()) life->CallLater("ShowHealthBar", SignShrinks);
    constexpr float LooksAround = 1.2f;   // s; before he takes what lies there
    for (const Ref<ZbieraczLootow>& reach : ZespamowanyPlayer->GetAllBelow<ZbieraczLootow>()) {
        // The calls that are already waiting are dropped first, or he would gather up things
        // before the 1.2 s are over.
        reach->CancelCalls();
        reach->CallLater("SprawdzajCoJakisCzas", LooksAround, 0.1f);
    }
    co_await NextFrame();
    const bool home = Place_Manager::instance->CzyJestemSwojaPlaneta;
    // At home he is alone, until his shop has shelves that the crew can fill.
    if (home && Assets::Find<AsortymentSklepu>("Shop/Assortment")->Asortyment.empty()) co_return;
    SpamujPomocnika();
    // Guns, the castaway and the ore matter on foreign planets only.
    if (home) co_return;
    WlaczBronNajlepszaJesliMam();
    // Read before the pause: what counts is whether he had been taught when he stepped out, even
    // if it is saved as done meanwhile.
    const bool taught = DataCr::instance->LoadBool(Tut_NaPlaneciePierwszRaz::Done);   // the first planet teaches more
    co_await Seconds(1.5f);
    const Ref<Object> sleeper = PointAtNearestCastaway();
    // Becomes false once the castaway hangs on the tow line or is no longer active, so the hint
    // doesn't outlast its reason.
    const auto liesThere = [sleeper] { return sleeper && sleeper->Active() && sleeper->layer != OnLayer::TowLine; };
    if (sleeper) Hints::Tell("Castaway", liesThere);
    if (taught) StartRoutine(RemindOfTheOre());
}

void MojaPlaneta::SpamujPomocnika() {
    if (MiniStatek_Obsluga::instance) MiniStatek_Obsluga::instance->SpamujPomocnikowNaPozycji(ZespamowanyStatek->Position());
    Actions::PlayerVoice.Raise(PlayerVoiceManager::PlayerVoiceType::OnLevelBegin);
}

void MojaPlaneta::WlaczBronNajlepszaJesliMam() {
    Ref<PlayerWeapon> gun = ZespamowanyPlayer ? ZespamowanyPlayer->Get<PlayerWeapon>() : nullptr;
    // The empty list has to be ruled out here, because the next line reads its first entry.
    if (!gun || !gun->BibliotBroni || gun->BibliotBroni->WeaponsInf.empty() || !gun->BibliotBroni->CzyMamAmmoPozaBroniaPodsawoaa()) return;
    // Changes the gun only while he still holds the first one of the list and Chose() is false, so
    // a choice already made stands.
    if (!gun->Chose() && gun->WybranaBrom == gun->BibliotBroni->WeaponsInf.front().JakaBron) gun->NextWeapon();
}

void MojaPlaneta::PointAtLander(bool inSight) {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (!pointers || !ZespamowanyStatek) return;
    // Removed first, so that the lander never has two arrows and the new inSight takes effect.
    pointers->RemovePointer(ZespamowanyStatek);
    pointers->AddPointer(ZespamowanyStatek, pointers->ShipArrow, true, true, inSight, 0.06f, false, true);
}

void MojaPlaneta::WsiadlDoStatku() {
    PointAtLander(false);
    if (JuzOdlecialem) return;
    MyFunctionSkr->WylaczZoomToFitTarget();
    MyFunctionSkr->KamNewZoom(10, 1);
    constexpr float BelowTheBars = 7, Least = 5, Most = 10;   // world units: the gate over the view's middle; that over the lander
    // The view looks up towards the gate, within limits. With the gate 15 units above the lander
    // it is raised by 8; 20 units would give 13 and are cut to 10; level with the gate it is still
    // 5.
    const float above = std::clamp(EnterExitFromPlanetSkr->object->Position().y - ZespamowanyStatek->Position().y - BelowTheBars, Least, Most);
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets(0.2f);
        rig->AddTarget(ZespamowanyStatek, 1, 1, 0.2f, {0, above});
    }
    EnterExitFromPlanetSkr->Open();   // flying into it leaves the planet
    // Has to follow Open, which switches WlaczOnExit off.
    EnterExitFromPlanetSkr->AktywukExit();
    // Newcomers who haven't done enough yet are told of the ore instead of just being sent into
    // the ring.
    const bool learns = !Place_Manager::instance->CzyJestemSwojaPlaneta && IsNewcomer() && !ZespamowanyStatek->Get<Statek>()->HasDoneEnough;
    Hints::Tell(learns ? "IntoTheRing/Ore" : GameMenager::instance->TripGoesOn() ? "IntoTheRing/On" : "IntoTheRing", Statek::HoldsCaptain);
    const Ref<PointerManager>& pointers = PointerManager::instance;
    const bool inSight = DataCr::instance->InstDataKlas->OdblokowanyLevel <= 2 || MiningPlanet::IsActive();   // also there, where a button called the lander
    const Ref<Object> gate = EnterExitFromPlanetSkr->object;
    // He may board several times in one visit, and the gate must not get a second arrow.
    if (pointers && !pointers->IsThisTargetOnTheList(gate)) pointers->AddPointer(gate, pointers->RegularArrow, true, true, inSight, 0.06f, false, false);
}
