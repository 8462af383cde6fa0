/*
 * Builds a pirate ship for one stage and brings the captain into it. StartGenerowanieMiejsca
 * settles the setup, has Build arrange and create the chain of rooms, then sets the view's edges
 * and announces the places where enemies may stand. SetSpamPoz learns where he enters and starts
 * SpamowaniePlayeraF, which makes the lander and takes one of two paths: the flight that ends in
 * StepOut, or WyjscieZTeleortu. Both finish in BeginVisit. SetupStageData steers nearly every
 * choice, so it has to be filled before the ship is built; UsuwanieMiejsca clears the visit away.
 */
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Gestures.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/captain/lander/LanderDoor.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/IStopSterowanie.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DodatkowyPokoj.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/interiors/fights/SpamPoz.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/MyPathFinder.h"
#include "game/places/SpamPlayerPoz.h"
#include "game/places/stages/Teleport.h"
#include "game/places/view/BoundryControll.h"
#include "game/places/view/DeckView.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/save/DataCr.h"
#include "game/sound/AudioManager.h"

DESCRIBE_ENUM(RodzajPrzejscia, None, Statek, Teleport)
DESCRIBE_ENUM(GameStageType, PirackiStatek_Detonacja, PirackiStatek_Labirynt, PirackiStatek_Areny, PlanetaKopalnia, UcieczkaWKosmosie, PirackiStatek_BossFight,
              KosmicznySklep, MojaBaza)
DESCRIBE_FROM(Kosmos_ObcyStatekPiracki, Generowanie_Miejsca, Ladowisko, Teleport, GarazPref, SetesOfLabs, SetOfShipsDetonator, SetsOfArena, CreateDungeonSkr,
              MyFunctionSkr, Testuj, StageTesting, LewelTesting, EnterTesting, ExitTesting, GameStageTypeTesting, SetSpamPoz, ShipZabieraPlayera, LecDoTeleportu,
              StatekOdlatuje, TakeOff, WatchSteering, LevelSkonczony)

using Kind = CoBedzieWRoomie::Rodzaj;

// Every Add here has its Remove in OnDisable, with the same event and method; a new listener
// belongs in both lists.
void Kosmos_ObcyStatekPiracki::OnEnable() {
    Actions::StatekLecNaLotnisko.Add(this, &Kosmos_ObcyStatekPiracki::StatekLecNaLotnisko);
    Actions::NiechStatejOdleci.Add(this, &Kosmos_ObcyStatekPiracki::StatekOdlatuje);
    Actions::NiechStatekPodleciPodPlayera.Add(this, &Kosmos_ObcyStatekPiracki::NiechStatekPodleciPodPlayera);
    Actions::WsiadlDoStatku.Add(this, &Kosmos_ObcyStatekPiracki::BoardedOnThePad);
    Actions::WysiadlZeStatku.Add(this, &Kosmos_ObcyStatekPiracki::LeftOnThePad);
    Gestures::swiped.Add(this, &Kosmos_ObcyStatekPiracki::OnSwiped);
    CreateDungeonSkr->DungenIsCreared.Add(this, &Kosmos_ObcyStatekPiracki::DungeonIsCreared);
}

void Kosmos_ObcyStatekPiracki::OnDisable() {
    Actions::StatekLecNaLotnisko.Remove(this, &Kosmos_ObcyStatekPiracki::StatekLecNaLotnisko);
    Actions::NiechStatejOdleci.Remove(this, &Kosmos_ObcyStatekPiracki::StatekOdlatuje);
    Actions::NiechStatekPodleciPodPlayera.Remove(this, &Kosmos_ObcyStatekPiracki::NiechStatekPodleciPodPlayera);
    Actions::WsiadlDoStatku.Remove(this, &Kosmos_ObcyStatekPiracki::BoardedOnThePad);
    Actions::WysiadlZeStatku.Remove(this, &Kosmos_ObcyStatekPiracki::LeftOnThePad);
    Gestures::swiped.Remove(this, &Kosmos_ObcyStatekPiracki::OnSwiped);
    // A chain that is null by now is passed over, while OnEnable needs one.
    if (CreateDungeonSkr) CreateDungeonSkr->DungenIsCreared.Remove(this, &Kosmos_ObcyStatekPiracki::DungeonIsCreared);
}

void Kosmos_ObcyStatekPiracki::Start() {
    // The two zeros don't count: with Testuj set, StartGenerowanieMiejsca replaces them by
    // StageTesting and LewelTesting.
    if (Testuj) StartGenerowanieMiejsca(0, 0);
}

// --- The ship

void Kosmos_ObcyStatekPiracki::StartGenerowanieMiejsca(int stage, int LewelT) {
    if (AudioManager::instance && GameMenager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzkaStatekPiracki, 0);
    if (Testuj) {
        stage = StageTesting;
        LewelT = LewelTesting;
        // In the order of SetupStage's fields: Enter, StageType, Exit.
        SetupStageData = {EnterTesting, GameStageTypeTesting, ExitTesting};
    }
    // Leave and LevelSkonczony let only the first caller through, so a place that is started again
    // needs these flags cleared before anything can end it.
    StatekOdlecial = ended = onThePad = false;
    // Unsigned arithmetic lets a large Seed wrap round instead of overflowing. Seed 5 and stage 2
    // give 5000 + 74 = 5074. Neighbouring stages lie 37 apart, more than the 20 seeds that Build
    // may try, so one stage's retries don't run into the seeds of the next.
    Build(static_cast<int32_t>(static_cast<uint32_t>(Seed) * 1000u + static_cast<uint32_t>(stage) * 37u));
    if (SetupStageData.Exit == RodzajPrzejscia::Teleport) {
        // For this exit Build made the teleport the first room of the chain, so the way out is
        // looked for in the front room and not at the entrance.
        TeleportEnd = CreateDungeonSkr->spawnedRooms.front()->object->GetBelow<::Teleport>();
        if (TeleportEnd) {
            TeleportEnd->TeleportDoWychodzenia = true;
            TeleportEnd->WszedlDoTeleportuE.Add(this, &Kosmos_ObcyStatekPiracki::LeaveByTeleport);
        }
    }
    if (GameMenager::instance && SpamPlayerPoz::instance) GameMenager::instance->KamPoz->SetPosition(SpamPlayerPoz::instance->object->Position());
    UstalamWielkoscSceny();
    if (SetupStageData.StageType != GameStageType::PirackiStatek_Labirynt) {   // its dangers are traps and doors
        // Has to come before both events: it returns the places inside, and also refills
        // ListaPozOutside, which the second event hands on.
        std::vector<Ref<Object>> inside = UstalamPozycjeWrogow();
        Actions::SpamujWrogow.Raise(inside, stage, Seed);
        Actions::SpamujWrogowOutside.Raise(ListaPozOutside, stage, Seed);
    }
    Actions::NowyLewelRozpoczety.Raise(LewelT);
    if (MissionsManager::instance && SetupStageData.StageType == GameStageType::PirackiStatek_Detonacja) {
        MissionsManager::instance->UruchomMisje(MissionsManager::MisionType::DestroyTheShip);
    }
}

const std::vector<Ref<RoomListContener>>* Kosmos_ObcyStatekPiracki::Plans() const {
    // Gives a pointer to the member list, not a copy. Types without a chain of rooms here, such as
    // the shop or the captain's base, give null, and Build then stops with an error.
    switch (SetupStageData.StageType) {
        case GameStageType::PirackiStatek_Detonacja: return &SetOfShipsDetonator;
        case GameStageType::PirackiStatek_Labirynt: return &SetesOfLabs;
        case GameStageType::PirackiStatek_Areny: return &SetsOfArena;
        default: return nullptr;
    }
}

// As the map says of this place.
static int PromisedTokens() {
    // Adds up the BuildingTokens entries and counts other resources as 0: entries of 3 tokens, 50
    // of something else and 2 tokens make 5. Without a chosen place, or one without a setup, it is
    // 0.
    const Shared<Dane_O_Miejscu> chosen = GameMenager::instance ? GameMenager::instance->WybraneMiejsceNaMapie : nullptr;
    int tokens = 0;
    if (!chosen || !chosen->setMiejsca) return tokens;
    for (const IleResourcow& one : chosen->setMiejsca->ZasobyDoZespamowania) tokens += one.Typ == Zasoby::BuildingTokens ? one.Ilosc : 0;
    return tokens;
}

// A ship that nobody could enter is built again, with the next seed.
void Kosmos_ObcyStatekPiracki::Build(int32_t seed) {
    constexpr int Tries = 20;
    DungeonCrator& chain = *CreateDungeonSkr;
    const auto* plans = Plans();
    // Checked before the chain is touched, so a stage without plans changes nothing in it.
    if (!plans || plans->empty()) return Log::Error("Brak SetOfRoomsListDoLosowania", this);
    const GameStageType type = SetupStageData.StageType;
    // Optional: a chain without this component is built without these settings.
    if (Ref<DodatkowyPokoj> reward = chain.object->Get<DodatkowyPokoj>()) {
        reward->IlePokokoiZKomoraHibernacyjna = 1;
        reward->IlePokoiZPaliwem = type == GameStageType::PirackiStatek_Areny ? 2 : 1;
        reward->tokens = PromisedTokens();
    }
    Ref<DorrSpawner> entrance = chain.object->Get<DorrSpawner>();
    const bool byTeleport = SetupStageData.Enter == RodzajPrzejscia::Teleport;
    // This room is at the captain's end of the chain. With Enter None there is no template, and
    // the test after CreateDungeon then asks for the door alone.
    entrance->ExtraRoom = byTeleport ? Teleport : SetupStageData.Enter == RodzajPrzejscia::Statek ? GarazPref : nullptr;
    entrance->RodzajExtraRoom = byTeleport ? Kind::Teleport : Kind::Garaz;

    // A ship that blows up gets no pad even if its Exit is Statek, because there the lander
    // fetches him through NiechStatekPodleciPodPlayera. With neither pad nor teleport the flag
    // below is false, and the start room named after it isn't asked for.
    const bool leavesByTeleport = SetupStageData.Exit == RodzajPrzejscia::Teleport, pad = SetupStageData.Exit == RodzajPrzejscia::Statek && type != GameStageType::PirackiStatek_Detonacja;
    chain.UzyjWybranegoPokojuNaStart = leavesByTeleport || pad;
    chain.WybranyPokojStartowy = leavesByTeleport ? Teleport : Ladowisko;
    chain.rodzajPokojuStartowego = leavesByTeleport ? Kind::Teleport : Kind::None;
    // Drawn once from the first seed, outside the loop: the retries change the seed of the rooms
    // but keep the plan.
    chain.RoomListContener = (*plans)[static_cast<size_t>(SeededRandom(seed).Range(0, static_cast<int>(plans->size())))];
    for (int attempt = 0; attempt < Tries; ++attempt) {
        // Seed 5074 is followed by 5075 and so on, up to 5093 at the twentieth try. The chain and
        // MyFunctionSkr must hold the same seed, so both are set together before the rooms are
        // made.
        chain.Seed = MyFunctionSkr->SeedDungeona = static_cast<int32_t>(static_cast<uint32_t>(seed) + static_cast<uint32_t>(attempt));
        if (SpamPlayerPoz::instance) SpamPlayerPoz::instance->object->SetParent(Ref<Object>(object));   // or it would go with the old rooms
        chain.CreateDungeon();
        // Good enough when there is a door to come in by and, if a garage or teleport was asked
        // for, that room was really placed.
        if (entrance->DrzwiT && (entrance->ZespExtraRoom || !entrance->ExtraRoom)) return;
    }
    // After the last try the ship of that try stays as it is; only the log tells of it.
    Log::Warning("Nobody can enter the pirate ship of seed " + std::to_string(seed), this);
}

void Kosmos_ObcyStatekPiracki::Apply(Vector3 low, Vector3 high) {
    // All four edges are written before the event, so whoever answers SetBoundry reads a complete
    // set and not a mixture of old and new.
    CamLeftBoundry = low.x;
    CamRightBoundry = high.x;
    CamBottomBoundry = low.y;
    CamTopBoundry = high.y;
    Actions::SetBoundry.Raise();
}

void Kosmos_ObcyStatekPiracki::UstalamWielkoscSceny() {
    const Bounds all = CreateDungeonSkr->GetShipBoundaries(30);
    // Only the left edge moves out by 20: a lowest x of -40 becomes -60. The camera's start below
    // is taken from the unwidened bounds, so it stays in the middle of the ship.
    Apply(all.Min() - Vector3(20, 0, 0), all.Max());
    CameraStartPozystion = Vector3(all.center.x, all.center.y, 0);
}

// The walls of the place follow a frame later, when the garage is known, too.
void Kosmos_ObcyStatekPiracki::DungeonIsCreared() {
    const Bounds all = CreateDungeonSkr->GetShipBoundaries(20);
    const Vector3 low = all.Min(), high = all.Max();
    Apply(low, high);
    // The two calls take the edges in different orders: top, bottom, left, right here, but left,
    // right, top, bottom for the path finder. They are plain numbers, so a mix-up would compile.
    if (BoundryControll::instance) BoundryControll::instance->SetBoundry(all.center, high.y, low.y, low.x, high.x);
    if (MyPathFinder::instance) MyPathFinder::instance->SetGridToSize(all.center, low.x, high.x, high.y, low.y);
    // The view is added to the rig at the first ship; later ones find it there and replace its
    // list, so no old chain stays in it.
    if (const Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) rig->object->GetOrAdd<DeckView>()->ships = {CreateDungeonSkr};
}

std::vector<Ref<Object>> Kosmos_ObcyStatekPiracki::UstalamPozycjeWrogow() {
    std::vector<Ref<Object>> inside;
    // The list is a member and outlives one ship, so it is emptied before it is filled again. The
    // places inside are collected in a local list and returned.
    ListaPozOutside.clear();
    for (const auto* rooms : {&CreateDungeonSkr->spawnedDodatkoweRoomy, &CreateDungeonSkr->spawnedRoomKotytarze}) {
        for (const Ref<Room>& room : *rooms) {
            Ref<SpamPoz> points = room->object->Get<SpamPoz>();
            if (!points) continue;
            // Must run before the two copies below, which take the points as this check leaves
            // them.
            points->SprawdzamCzyJakiesSpamPozNieSaZablokowane();
            inside.insert(inside.end(), points->SpamPozystion.begin(), points->SpamPozystion.end());
            ListaPozOutside.insert(ListaPozOutside.end(), points->SpamPozOutside.begin(), points->SpamPozOutside.end());
        }
    }
    return inside;
}

// --- He comes in

void Kosmos_ObcyStatekPiracki::SetSpamPoz(Vector3, Vector2 Kierunek, Ref<DorrSpawner> DorrSpawnerSkT) {
    DorrSpawnerSkr = DorrSpawnerSkT;
    DorrsGarazu = DorrSpawnerSkT->DrzwiWejscioweDoGarazu;
    KierunekT = Kierunek;
    // The place comes from SpamPlayerPoz; the first argument isn't read.
    PlayerSpamPoz = SpamPlayerPoz::instance->object->Position();
    // A second call replaces the first: otherwise two routines would wait side by side and each
    // would make a lander and a captain.
    SpamowaniePlayeraCor.Stop();
    SpamowaniePlayeraCor = StartRoutine(SpamowaniePlayeraF());
}

Routine Kosmos_ObcyStatekPiracki::SpamowaniePlayeraF() {
    if (!GameMenager::instance) co_return;   // the ship alone, to be looked at
    GameMenager& flow = *GameMenager::instance;
    MyFunction& board = *MyFunctionSkr;
    board.CurrentGameState = MyFunction::GameState::GamePlay;
    // The short way in: the flow puts the captain down by itself. There is no lander, no flight
    // and no BeginVisit.
    if (board.SzybkiStart) {
        co_await NextFrame();
        CameraStartPozystion = PlayerSpamPoz;
        flow.SpamPlayer(flow.WybraneSterowanie);
        ZespamowanyPlayer = flow.ZespPlayer;
        GameplayMilestones::Report(MilestoneKind::PirateShipEntered, this, NameMiejsca);
        co_return;
    }
    // Following is switched off before the view jumps to the entrance, so that nothing pulls it
    // away while the lander is still far off. It comes back in BeginVisit, or already in
    // WyjscieZTeleortu.
    Actions::WylaczBoundryImidiatly.Raise();
    Actions::WylaczSledzenieKamery.Raise();
    flow.KamPoz->SetPosition({PlayerSpamPoz.x, PlayerSpamPoz.y, 0});
    if (Ref<CameraRig> rig = board.CameraRig()) {
        rig->RemoveAllTargets();
        rig->MoveTo(PlayerSpamPoz.XY());
        rig->AddTarget(flow.KamPoz);
    }
    board.WylaczZoomToFitTarget();
    board.KamNewZoom(10, 0);
    co_await Seconds(0.5f);
    Actions::UIScenPrzejscie.Raise(false);
    // Made for a teleport, too: WyjscieZTeleortu only hides it, and the ways out by lander need it
    // later.
    MakeLander();
    if (SetupStageData.Enter == RodzajPrzejscia::Teleport) StartRoutine(WyjscieZTeleortu());
    else AnimacjaStatkuNaStart();
}

void Kosmos_ObcyStatekPiracki::StopControls() {
    for (const Ref<IStopSterowanie>& control : ZespamowanyStatek->GetAllBelow<IStopSterowanie>()) control->iSterowanie(true);
}

// It carries the captain, and flies by itself.
void Kosmos_ObcyStatekPiracki::MakeLander() {
    GameMenager& flow = *GameMenager::instance;
    // Far out on the side he comes from: an entrance at (40, 5) with direction (1, 0) gives (190,
    // 5). Lander and captain are both made there, out of the close view on the entrance.
    const Vector3 far = PlayerSpamPoz + Vector3(KierunekT * 150, 0);
    ZespamowanyStatek = MyFunctionSkr->StatekPlayer = Copy(MyFunctionSkr->StatekPrefab, far);
    ZespamowanyPlayer = flow.BringHero(flow.WybraneSterowanie, far);
    Ref<Statek> lander = ZespamowanyStatek->Get<Statek>();
    lander->SchowajNogiImidiatly();
    lander->AnimujNogiGdyZblizamSieDoZiemi = false;
    lander->NiePokazujBtnWysiadaniaiWsiadania = true;
    // Set just around the boarding, so that taking him aboard doesn't bring the distant lander
    // into the camera; afterwards the flag is cleared for later boardings.
    lander->NieDodawajDoKamery = true;
    lander->WsiadlDoStatku(false);
    lander->NieDodawajDoKamery = false;
    StopControls();
    // Physics stays off so that only the tween moves the lander. StepOut switches it on again if
    // there is a room to stand in.
    if (Ref<Body> body = ZespamowanyStatek->Get<Body>()) body->SetSimulated(false);
}

// Around whatever lies above or below, then straight through the gate.
void Kosmos_ObcyStatekPiracki::AnimacjaStatkuNaStart() {
    const ContactFilter walls(LayerMask::Of({OnLayer::Platforms}), false);
    const Vector3 way(KierunekT, 0), goal = SpamPlayerPoz::instance->object->Position(), before = goal + way * 30;
    const bool above = static_cast<bool>(Physics::Ray(before.XY(), {0, 1}, 100, walls)), below = static_cast<bool>(Physics::Ray(before.XY(), {0, -1}, 100, walls));
    // Above is preferred, then below, and if both are walled in he comes straight from further
    // out. With the goal at (0, 0) and direction (1, 0) the rays start at (30, 0), and the flight
    // begins at (30, 30), (30, -30) or (60, 0).
    const Vector3 from = before + (!above ? Vector3(0, 30, 0) : !below ? Vector3(0, -30, 0) : way * 30);
    ZespamowanyStatek->SetPosition(from);
    Ref<Statek> lander = ZespamowanyStatek->Get<Statek>();
    if (lander->DzwiekPrzylatywanie) lander->DzwiekPrzylatywanie->PlayInPoz(from, 3, 1);
    TellTheGoal();
    // The last three points lie on one line, 15, 10 and 0 units from the goal, which straightens
    // the path before the gate. StepOut starts only when the tween is complete.
    Tweens::Path(ZespamowanyStatek, {from, goal + way * 15, goal + way * 10, goal}, 2).SetEase(Ease::OutQuad).OnComplete([this] { StartRoutine(StepOut()); });
}

// While he flies in: behind the first door a fight begins.
void Kosmos_ObcyStatekPiracki::TellTheGoal() const {
    // Blowing up comes first: such a ship tells of the detonator even if its Exit is Statek. Other
    // types tell of the pad only when they have one; with a teleport at the end no hint is given.
    const bool blowsUp = SetupStageData.StageType == GameStageType::PirackiStatek_Detonacja;
    if (blowsUp || SetupStageData.Exit == RodzajPrzejscia::Statek) Hints::Tell(blowsUp ? "FindTheDetonator" : "FindThePad");
}

Routine Kosmos_ObcyStatekPiracki::StepOut() {
    co_await Seconds(0.1f);
    // The gate shuts behind him and its trigger is switched off, or it could open again while he
    // stands next to it. There may be no gate at all.
    if (DorrsGarazu) {
        DorrsGarazu->SetClose();
        if (const Ref<Dorr_AutoOpenTriger> zone = DorrsGarazu->Opener()) zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::WylaczOtwieranie);
    }
    if (Ref<Body> body = ZespamowanyStatek->Get<Body>(); body && DorrSpawnerSkr->ZespExtraRoom) body->SetSimulated(true);   // outside it hovers
    Ref<Statek> lander = ZespamowanyStatek->Get<Statek>();
    lander->WysunNogi();
    lander->OnOnExitClicked();
    for (const Ref<WykrywaczWsiadania>& touch : ZespamowanyStatek->GetAllBelow<WykrywaczWsiadania>(true)) touch->object->SetActive(false);   // behind a closed gate there is nowhere to fly
    GameplayMilestones::Report(MilestoneKind::PirateShipEntered, this, NameMiejsca);
    // Takes back the fixed zoom of 10 that SpamowaniePlayeraF set for the flight.
    MyFunctionSkr->WlaczZoomToFitTarget();
    MyFunctionSkr->KamZoomReset(1);
    co_await BeginVisit(ZespamowanyStatek->Position());
}

// The crew comes out where he did.
Routine Kosmos_ObcyStatekPiracki::BeginVisit(Vector3 entrance) {
    if (MiniStatek_Obsluga::instance) MiniStatek_Obsluga::instance->SpamujPomocnikowNaPozycji(entrance);
    Actions::PlayerVoice.Raise(PlayerVoiceManager::PlayerVoiceType::OnLevelBegin);
    co_await Seconds(1);
    // The place may have been cleared during that second, and UsuwanieMiejsca destroys the
    // captain.
    if (!ZespamowanyPlayer) co_return;
    if (Ref<Life> life = ZespamowanyPlayer->Get<Life>()) life->ShowHealthBar();
    if (Ref<PlayerGroundPoint> ground = ZespamowanyPlayer->Get<PlayerGroundPoint>()) ground->DodajDOKamery();
    Actions::WlaczSledzenieKamery.Raise();
}

Routine Kosmos_ObcyStatekPiracki::WyjscieZTeleortu() {
    MyFunctionSkr->WlaczZoomToFitTarget();
    MyFunctionSkr->KamZoomReset(1);
    // Hidden, not destroyed: StatekLecNaLotnisko and NiechStatekPodleciPodPlayera show it again
    // when it has to fetch him.
    ZespamowanyStatek->SetActive(false);
    ZespamowanyPlayer->SetPosition(PlayerSpamPoz);
    // MakeLander had seated him, so the lander has to learn that he is out, though he never
    // climbed from it here.
    ZespamowanyStatek->Get<Statek>()->SetPlayerIsOut();
    GameplayMilestones::Report(MilestoneKind::PirateShipEntered, this, NameMiejsca);
    TeleportStart = DorrSpawnerSkr->ZespExtraRoom ? DorrSpawnerSkr->ZespExtraRoom->GetBelow<::Teleport>() : nullptr;
    if (TeleportStart) TeleportStart->EfektNaWyjscie(ZespamowanyPlayer);
    Actions::WlaczSledzenieKamery.Raise();
    constexpr float Appears = 0.7f;   // s
    co_await Seconds(Appears);
    // Takes the entrance itself, not the lander's position as StepOut does: the hidden lander is
    // still 150 units away.
    co_await BeginVisit(PlayerSpamPoz);
}

void Kosmos_ObcyStatekPiracki::UsuwanieMiejsca() {
    Actions::UsunZespamowanychWrogow.Raise();
    if (Pool* pool = Pools::Find("P")) pool->ReturnAll();
    if (MiniStatek_Obsluga::instance) MiniStatek_Obsluga::instance->Reset();
    if (BoundryControll::instance) BoundryControll::instance->WylaczBoundry();
    // Stopped before the two are destroyed: a routine still in its half second of waiting would
    // otherwise go on and make a new lander in a place that is being cleared.
    SpamowaniePlayeraCor.Stop();
    Destroy(ZespamowanyStatek);
    Destroy(ZespamowanyPlayer);
}
