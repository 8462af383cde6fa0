/*
 * Leads the game from place to place: it loads a scene, begins the run there, and goes on to the
 * next stage, the map or the ship. Places load through LoadPlace, whose callback sets
 * GenerowanieMiejscaSkr before StartGry builds the place and saves where the run stands.
 * TriggerLevelComplete ends a place on the route through PlaceWon and other stages through
 * CompleteLevel. The ways home and to the map go through ZamknijGamePlay first, because it stops
 * routines and unloads the place. The saved flag RunUnfinished tells a fresh run from one that
 * goes on.
 */
#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "game/captain/Player_Data.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/ExtRandom.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/crew/CharacterManager.h"
#include "game/effects/MyPartikle.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Window.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/map/ProgressUIManager.h"
#include "game/places/Generowanie_Miejsca.h"
#include "game/places/view/BoundryControll.h"
#include "game/places/ScenaMiejsceLoader.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/LeaderboardManager.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/sound/AudioManager.h"
#include "game/ui/windows/ReviveAdRecovery.h"

// --- Going to a place

void GameMenager::CloseLeftWindows() {
    // Called once the new scene is in, so windows still open from before don't lie over it.
    Pauza = false;
    for (const char* window : {"Pause", "UI_Equipment", "UI_Inventory", "Team_UI"}) Scenes::Unload(window);
}

void GameMenager::LoadPlace(const std::string& scene, std::function<void(Ref<Generowanie_Miejsca>)> begin) {
    Actions::UIScenPrzejscie.Raise(true);
    // The callback holds begin by copy, as it may run after LoadPlace has returned.
    // GenerowanieMiejscaSkr is set before begin, because StartGry reads it, and UIScenPrzejscie
    // goes back to false only when begin is through.
    ScenaMiejsceLoaderSkr->LoadScene(scene, [this, begin](Ref<Generowanie_Miejsca> place) {
        CloseLeftWindows();
        GenerowanieMiejscaSkr = place;
        begin(place);
        Actions::UIScenPrzejscie.Raise(false);
    });
}

void GameMenager::LoadPlaneta(Shared<Dane_O_Miejscu> place) {
    // A missing place or a destroyed mining planet is turned away before any state changes.
    if (!place || (place->IsMiningPlanet() && MiningPlanet::IsDestroyed(place->NamePlanety))) return;
    WybraneMiejsceNaMapie = place;
    JestemNaInnejPlnecie = true;
    // StartGry raises RunUnfinished later, so the event comes for the first place of a trip and
    // not while the trip goes on.
    if (!place->IsMiningPlanet() && !DataCr::instance->LoadBool(SavedKeys::RunUnfinished)) Actions::OnNewGamePlayIsStart.Raise();   // a trip begins
    // Must be asked before the state changes below. Coming from the map between two stages, the
    // music plays on.
    if (CurrentGameStateT != GameState::MapaLeveliPrzejscieDoNextStaga && AudioManager::instance) {
        bool calm = place->IsMiningPlanet() || ExtRandom<bool>::SplitChance();
        AudioManager::instance->LoadMusic(calm ? MuzkaPlaneta : MuzykaWalkaSlow, 0);
    }
    SetCurrentGameState(GameState::GamePlay);
    // A place without a setMiejsca counts as Asteroida and so gets the planet scene.
    RodzajMiejsca::Rodzaj kind = place->setMiejsca ? place->setMiejsca->rodzajMiejsca : RodzajMiejsca::Rodzaj::Asteroida;
    if (kind == RodzajMiejsca::Rodzaj::Asteroida || kind == RodzajMiejsca::Rodzaj::Planeta) {
        return LoadPlanetScene(place->NamePlanety, place->Seed, false, place->setMiejsca);
    }
    // The kind becomes a stage type by its distance from StatekPiratowDestroy: that kind itself
    // gives 0, the next one 1. Both enums must keep the same order from there on; a value put into
    // only one of them would shift the stages behind it.
    auto stage = static_cast<GameStageType>(static_cast<int>(kind) - static_cast<int>(RodzajMiejsca::Rodzaj::StatekPiratowDestroy));
    // The name is copied into the callback, which runs once the scene is in and
    // GenerowanieMiejscaSkr points at the new place.
    LoadStatekPiracjki({RodzajPrzejscia::Statek, stage, RodzajPrzejscia::Statek}, place->Seed, [this, name = place->NamePlanety] {
        if (Ref<Kosmos_ObcyStatekPiracki> ship = GenerowanieMiejscaSkr->object->Get<Kosmos_ObcyStatekPiracki>()) ship->NameMiejsca = name;
    });
}

void GameMenager::LoadPlanetScene(const std::string& name, int Seed, bool own, Shared<SetMiejsca> setMiejsca) {
    // The capture copies the string behind name, not the reference. StartPlanet passes a
    // temporary, which may be gone by the time the scene is loaded.
    LoadPlace("Planeta", [=, this](Ref<Generowanie_Miejsca> place) {
        place->Seed = Seed;
        // Comes before StartGry, which starts building the place within the same call.
        place->object->GetBelow<Place_Manager>(true)->StartPlanety(DataCr::instance->InstDataKlas->Level, own, name, Seed, setMiejsca);
        StartGry(RodzajSterowania::LataJakUfo);
    });
}

void GameMenager::LoadStatekPiracjki(SetupStage setupStage, int Seed, std::function<void()> OnComplete) {
    LoadGameStateType(setupStage, Seed, std::move(OnComplete));
}

// The stage number doubles as the seed, so a stage gets the same seed each time it is loaded this
// way.
void GameMenager::LoadGameStage(SetupStage setupStage) { LoadGameStateType(setupStage, DataCr::instance->InstDataKlas->Stage, nullptr); }

void GameMenager::LoadGameStateType(SetupStage setup, int Seed, std::function<void()> OnLoaded) {
    Log::Message("LoadGameStateType" + std::to_string(static_cast<int>(setup.StageType)));
    // OnLoaded isn't called on this way out. StartMapeProgressu skips stages by the same test, so
    // the two must change together.
    if (setup.StageType > GameStageType::PirackiStatek_Areny) return Home();   // no place is made of the others yet
    WczytajSceneZ_Generowanie_Miejsca(setup, "Kosmos_ObcyStatek", Seed, std::move(OnLoaded));
}

void GameMenager::WczytajSceneZ_Generowanie_Miejsca(SetupStage setup, const std::string& NazwaSceny, int Seed, std::function<void()> OnLoaded) {
    LoadPlace(NazwaSceny, [=, this](Ref<Generowanie_Miejsca> place) {
        // Setup and seed have to be in the place before StartGry, which generates it.
        place->SetupStageData = setup;
        place->Seed = Seed;
        if (OnLoaded) OnLoaded();   // names the place before it is built
        StartGry(RodzajSterowania::LataJakUfo);
    });
}

void GameMenager::StartMojHub() {
    WybraneMiejsceNaMapie = nullptr;
    JestemNaInnejPlnecie = false;   // also when a trip led him to the map: whoever goes home from here hasn't given it up
    if (AudioManager::instance) AudioManager::instance->LoadMusic(MuzkaPlaneta, 0);
    LoadPlanetScene("MojaPlaneta", 16, true, nullptr);
}

void GameMenager::GoToMyPlanet() {
    // First, because it would otherwise unload the scene that StartMojHub asks for.
    ZamknijGamePlay();
    SetCurrentGameState(GameState::GamePlay);
    StartMojHub();
}

void GameMenager::StartPlanet(int Ktora) {
    Log::Message("StartPlanet" + std::to_string(Ktora));
    if (GenerowanieMiejscaSkr) ZamknijGamePlay();
    SetCurrentGameState(GameState::GamePlay);
    // The planet loads only when the ship's scene has been unloaded. The seed is one above the
    // number: planet 0 loads ObcaPlaneta0 with seed 1.
    MyShipScenLoader->UnloadUI([this, Ktora] { LoadPlanetScene("ObcaPlaneta" + std::to_string(Ktora), Ktora + 1, false, nullptr); });
}

// The arena lies on no route. Whoever beats it flies on to the ships of its list; behind the last one the area is won.
void GameMenager::StartGryLataJakUfo() {
    WybraneMiejsceNaMapie = nullptr;
    JestemNaInnejPlnecie = false;
    PlayerData& data = *DataCr::instance->InstDataKlas;
    data.Stage = 0;
    // The arena is stage 0 and stage n is entry n - 1 of the list, so a list of 4 gives 5 stages,
    // numbered 0 to 4.
    data.IleStageow = 1 + static_cast<int>(GameStageManager->GetGameStageList(data.Level).size());
    SetCurrentGameState(GameState::GamePlay);
    LoadPlace("Arena_Na_Planecie", [this](Ref<Generowanie_Miejsca>) { StartGry(RodzajSterowania::LataJakUfo); });
}

void GameMenager::StartAtakWKosmosie() {
    const auto& stages = GameStageManager->GetGameStageList(DataCr::instance->InstDataKlas->Level);
    // Stage 3 takes entry 2. Stage 0 would give -1, which max lifts to the first entry.
    LoadGameStage(stages.at(static_cast<size_t>(std::max(DataCr::instance->InstDataKlas->Stage - 1, 0))));
}

void GameMenager::Wczytaj_UI_Space() {
    Log::Message("LoadMapa");
    Wczytuje_UI_Space = true;
    // The map uses the same loader as a place but never calls StartGry, so opening it begins no
    // run and saves no starting point.
    LoadPlace("UI_Space", [this](Ref<Generowanie_Miejsca> map) {
        Log::Message("MapaWczytana");
        Wczytuje_UI_Space = false;
        map->StartGenerowanieMiejsca(DataCr::instance->InstDataKlas->Stage, DataCr::instance->InstDataKlas->Level);
    });
}

void GameMenager::WyjscieZUI_Space(std::function<void()> NaKoniec) {
    // The place is cleared while its scene is still loaded. NextLewel uses this for the stage just
    // won too, not only for the map.
    if (GenerowanieMiejscaSkr) GenerowanieMiejscaSkr->UsuwanieMiejsca();
    ScenaMiejsceLoaderSkr->UnloadScene(std::move(NaKoniec));
}

// --- The run begins

void GameMenager::StartGry(RodzajSterowania kind) {
    DataCr& store = *DataCr::instance;
    Shared<PlayerData> data = store.InstDataKlas;
    bool onMiningPlanet = MiningPlanet::IsActive();
    // Read before the next line raises the flag. With DebugPlaceMode the run is never fresh and
    // the flag stays untouched.
    bool fresh = !DebugPlaceMode && !store.LoadBool(SavedKeys::RunUnfinished);
    if (fresh) store.SaveBool(SavedKeys::RunUnfinished, true);
    if (BoundryControll::instance) BoundryControll::instance->WylaczBoundry();
    WybraneSterowanie = kind;
    Lewel = data->Level;
    // Stage 0 resets life, revives and the death flags even when RunUnfinished is already set.
    if (fresh || data->Stage == 0) {
        if (Pool* pool = Pools::Find("P")) pool->ReturnAll();
        IleByloReviveWTymGamePlay = 0;
        Player_DataSO->ResetLife();
        PlayerIsDeadB = MyFunctionSkr->PlayerIsDead = false;
    }
    // Both are needed: the resume was asked for, and the save holds a confirmed revive.
    bool revivePaid = ReviveAdRecovery::ResumeRequested && ReviveAdRecovery::HasConfirmed(data.get());
    if (revivePaid) {   // before the program was closed
        Player_DataSO->ResetLife();
        PlayerIsDeadB = MyFunctionSkr->PlayerIsDead = false;
        // The recovered revive counts as at least one: a counter of 0 becomes 1, while a counter
        // of 3 stays 3.
        IleByloReviveWTymGamePlay = std::max(IleByloReviveWTymGamePlay, 1);
        AdLifecycleDiagnostics::Log("revive_recovered_entering_battle");
    }
    if (!DebugPlaceMode) SO_ShipRooms->SetBylNaMisji(true);
    if (LeaderboardManager::Instance && !DebugPlaceMode) {
        LeaderboardManager::Instance->BeginExpedition(fresh, Lewel, data->Stage, WybraneMiejsceNaMapie ? WybraneMiejsceNaMapie->NamePlanety : "");
    }
    for (const Ref<Object>& panel : {Canvas_Game, Canvas_UIPool_Raycast}) {
        if (panel) panel->SetActive(true);
    }
    // These end what is left of the last place: its words, its air, its missions. Then this one may begin its own.
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->ForgetPlace();
    Actions::OnGameIsBegin.Raise();
    Actions::NowyLewelRozpoczety.Raise(Lewel);
    PerkDataSO->BroughtHere = 0;
    // With a lifeMax of 100 and an increase of 20 he starts at 120. A stage that is neither fresh
    // nor revived keeps the Life it has here.
    if (fresh || revivePaid) Player_DataSO->Life = Player_DataSO->lifeMax + PerkDataSO->MaxHealthIncrease;   // he sets out in full health
    // The level, the controls and Life are settled before the place is built.
    GenerowanieMiejscaSkr->StartGenerowanieMiejsca(data->Stage, Lewel);
    if (UI_Menu) UI_Menu->SetActive(false);

    if (DebugPlaceMode) return;
    if (fresh && !onMiningPlanet) PerkDataSO->TellOfFound();
    // What a resumed run starts from
    if (onMiningPlanet) {
        // Lowers the flag raised above, so that a visit to a mining planet doesn't later pass for
        // an unfinished expedition.
        store.SaveBool(SavedKeys::RunUnfinished, false);
    } else if (WybraneMiejsceNaMapie) {
        store.SaveInt(SavedKeys::LastZone, data->Level);
        store.SaveInt(SavedKeys::LastSector, data->Stage);
    }
    // From here on the state at the start of the place is kept: goods and equipment go under
    // AtStart, and MidwayInRun stays true until the place is won, lost or closed.
    if (MojeZasoby::instance) MojeZasoby::instance->myResources->Save(AtStart);
    Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Save(AtStart);
    store.SaveBool(MidwayInRun, true);
    store.SaveBool(OffTheRoute, !WybraneMiejsceNaMapie);
    store.SaveInt(SavedKeys::CaptainsLife, Player_DataSO->Life);
    MagazynStatkuOB->SaveToCoMam();
    if (!onMiningPlanet) PerkDataSO->SavePerkList();
    store.SaveZmienne(true);
    // The confirmation goes only after a successful local save; if writing fails, it stays for
    // another try.
    if (revivePaid && store.LastLocalSaveSucceeded()) ReviveAdRecovery::Clear();
}

void GameMenager::SpamPlayer(RodzajSterowania kind) {
    WybraneSterowanie = kind;
    Actions::WylaczSledzenieKamery.Raise();   // or the enemies pull the view away before the hero does
    if (Ref<::CameraRig> rig = MyFunctionSkr->CameraRig()) rig->RemoveAllTargets();
    // The hero must exist before ComeToTheHero starts, as the routine reads his position at once.
    BringHero(kind, GenerowanieMiejscaSkr->PlayerSpamPoz);
    // Stops an entrance that may still be running, or two routines would steer one camera. The
    // kept handle also lets PlayerIsDeadE break the entrance off.
    EfektyNaStartGryKontner.Stop();
    EfektyNaStartGryKontner = StartRoutine(ComeToTheHero());
}

Ref<Object> GameMenager::BringHero(RodzajSterowania kind, Vector3 place) {
    // A hero who is already there is moved, not made anew. For CalaZaloga the code counts on
    // Spamuj to fill ZespPlayer, which is used right below. Otherwise JakWQuorvanel takes the
    // second of Players if there is one, and the rest take the first.
    if (ZespPlayer) ZespPlayer->SetPosition(place);
    else if (kind == RodzajSterowania::CalaZaloga) CharacterManagerSkr->Spamuj(place);
    else ZespPlayer = Copy(Players.at(kind == RodzajSterowania::JakWQuorvanel && Players.size() > 1 ? 1 : 0), place);
    if (Ref<DeathEffectManager> intake = ZespPlayer->Get<DeathEffectManager>()) intake->Niesmiertelny = false;
    MyFunctionSkr->Player = ZespPlayer;
    StartSterowanieZajaca();   // what held him in the last place is over, and nothing there may have let him go
    // He stays inactive until ComeToTheHero has placed the camera; whoever calls this without that
    // routine has to activate him.
    ZespPlayer->SetActive(false);
    return ZespPlayer;
}

Routine GameMenager::ComeToTheHero() {
    MyFunction& board = *MyFunctionSkr;
    Ref<::CameraRig> rig = board.CameraRig();
    board.WylaczZoomToFitTarget();
    board.CurrentGameState = MyFunction::GameState::GamePlay;
    if (rig) {
        const Vector2 start = GenerowanieMiejscaSkr->CameraStartPozystion.XY(), hero = ZespPlayer->Position().XY();
        // With a start screen 20 wide the limit is 10: a start point 8 away from the hero is used,
        // one 12 away gives way to his own position.
        const bool near = Distance(start, hero) < rig->StartScreenSize().x / 2;   // from farther off it would tear across the place
        rig->MoveTo((near ? start : hero) + Vector2(rig->offsetX, rig->offsetY));
    }
    board.KamNewZoom(KamZoomNAStart, 0);
    co_await NextFrame();
    // The zoom before had a duration of 0, so it sets the value from which this one moves.
    board.KamNewZoom(KamZoomNAStart2, KamZoomNAStart2_Time);
    ZespPlayer->SetActive(true);
    constexpr float Lowest = 0.3f;   // part of the height below the middle: he doesn't fall out of the picture
    // On a screen 10 high the limit lies 3 below the middle. Without a rig this is always true and
    // the wait runs its full time.
    const auto seen = [&] { return !rig || ZespPlayer->Position().y > rig->object->Position().y - Lowest * rig->ScreenSize().y; };
    // Ends early when he falls below that limit, so the camera takes him as a target sooner.
    for (float waited = 0; waited < KamZoomNAStart2_Time && seen(); waited += Time::Delta()) co_await NextFrame();
    if (rig) rig->AddTarget(ZespPlayer, 1, 1, PlayerAddToKameraDuration);
    board.KamZoomReset(ZoomResetTime);
    if (Ref<Life> life = ZespPlayer->Get<Life>()) life->ShowHealthBar();
    // As long as the duration given to AddTarget, so fitting and tracking begin only when that
    // time is over.
    co_await Seconds(PlayerAddToKameraDuration);
    if (WlaczZoomToFitTarget) board.WlaczZoomToFitTarget();
    if (Ref<PlayerGroundPoint> ground = ZespPlayer->Get<PlayerGroundPoint>()) ground->DodajDOKamery();
    Actions::WlaczSledzenieKamery.Raise();
}

void GameMenager::NowaGra() {
    // Mining planets don't count towards the places of the area; with no place chosen, as in the
    // arena, the count still rises.
    if (WybraneMiejsceNaMapie && WybraneMiejsceNaMapie->IsMiningPlanet()) return;
    DataCr::instance->SaveInt(SavedKeys::PlacesInThisArea, DataCr::instance->LoadInt(SavedKeys::PlacesInThisArea) + 1);
}

// --- A stage is done

void GameMenager::TriggerLevelComplete(Vector3) {
    if (DebugPlaceMode || MiningPlanet::IsActive()) return;
    if (WybraneMiejsceNaMapie && WybraneMiejsceNaMapie->IsOnRoute()) return PlaceWon();
    StartRoutine(CompleteLevel());
}

Routine GameMenager::CompleteLevel() {
    MyFunctionSkr->CurrentGameState = MyFunction::GameState::WynikGry;
    // Raised before the progress map loads: StartMapeProgressu takes Stage - 1 as the stage just
    // won.
    ++DataCr::instance->InstDataKlas->Stage;
    NextLewel();
    StartMapeProgressu();
    co_await NextFrame();
}

void GameMenager::NextLewel() {
    MyFunctionSkr->ResetNaKazdymLewelu();
    // After a revive this is the same object that ZespPlayer holds. A hero who was never revived
    // isn't destroyed here, and BringHero moves him to the next place.
    Destroy(std::exchange(ZespanowanyPlayerZRevive, nullptr));   // the next place brings its own captain
    if (Pool* pool = Pools::Find("P")) pool->ReturnAll();
    WyjscieZUI_Space(nullptr);
}

// The map shows the way from the stage that was won to the next, then the next one loads.
void GameMenager::StartMapeProgressu() {
    for (const Ref<Object>& panel : {UI_Menu, Canvas_Game}) {
        if (panel) panel->SetActive(false);
    }
    ScenLoaderSkr->LoadScene("UI_Progress", [this](bool) {
        Shared<PlayerData> data = DataCr::instance->InstDataKlas;
        const auto& stages = GameStageManager->GetGameStageList(data->Level);
        ProgressUIManager& map = *ProgressUIManager::instance;
        const int count = static_cast<int>(stages.size()), from = data->Stage - 1;
        // Goes past stages that LoadGameStateType would answer with a trip home. With 3 entries
        // and Stage 2, the search begins at entry 1; if entries 1 and 2 are both skipped, next
        // becomes 4, more than count, and the area is won.
        int next = data->Stage;
        while (next <= count && stages[static_cast<size_t>(next - 1)].StageType > GameStageType::PirackiStatek_Areny) ++next;   // no place is made of these
        map.UpdateProgressUI(data->Level, from);
        if (count < next) {
            // The win is saved before the animation starts, so it doesn't depend on the animation
            // reaching its end.
            data->Stage = 0;
            DataCr::instance->SaveBool(AreaWon, true);   // the map opens the next one
            DataCr::instance->SaveZmienne(true);
            EfektPrzejsciaDoNowegoZone = true;           // a card aboard says so
            map.AnimPrzejsciaDoNowegoStagu(data->Level, from, 0, [this] { Home(); });
            return;
        }
        // Takes in the skipped stages as well, since LoadGameStage reads Stage for its seed.
        data->Stage = next;
        // The setup is copied into the callback, because stages is local to this one and the
        // animation ends later.
        map.AnimPrzejsciaDoNowegoStagu(data->Level, from, next,
                                       [this, setup = stages[static_cast<size_t>(next - 1)]] { LoadGameStage(setup); });
    });
}

void GameMenager::UnloadMapProgress() { ScenLoaderSkr->UnloadScene(); }

void GameMenager::NewLewelOdblkowany() {
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    // Level is raised inside the comparison. Level 3 with 3 unlocked gives 4 for both; Level 2
    // with 5 unlocked becomes 3 and leaves the 5 alone.
    saved.OdblokowanyLevel = std::max(saved.OdblokowanyLevel, ++saved.Level);
    DataCr::instance->SaveInt("IleNaTymLewelu", 0);
}

void GameMenager::NextPlanetOrStage() {
    // Asked before ZamknijGamePlay unloads the place that the answer is about.
    bool home = MiningPlanet::IsActive();
    ZamknijGamePlay();
    if (home) LoadMyShip();
    else SetCurrentGameState(GameState::MapaLeveliPrzejscieDoNextStaga);
}

// --- And home

void GameMenager::Home() {
    // Set without conditions on this way home, while FinishCurrentGameplay lets TakesFoundShots
    // decide.
    ResetAmmo = true;
    ZamknijGamePlay();
    LoadMyShip();
}

void GameMenager::GotToMyShipPoWalce() { Home(); }

void GameMenager::BackToMapaLeveli() {
    ZamknijGamePlay();
    SetCurrentGameState(GameState::MapaLeveli);
}

void GameMenager::BackToStronaGlowna() {
    ZamknijGamePlay();
    SetCurrentGameState(GameState::StronaGlowna);
}

void GameMenager::ZamknijGamePlay() {
    DataCr::instance->SaveBool(MidwayInRun, false);
    if (MiningPlanet::IsActive()) DataCr::instance->SaveZmienne(true);
    // Raised while the hero and the place still exist, so listeners can work with them.
    Actions::WyjscieZGamePlajuGry.Raise();
    Pauza = false;   // or the next death would wait for a pause that never ends
    pauseHold.End();
    MyFunctionSkr->EndSlowMotion();
    // StopRoutines below may cut PlayerIsDeadE off in its slow moment; without the reset, time
    // would stay at 0.3.
    TimeScale::Reset();
    for (const Ref<PostProcesingVolumeOnOff>& look : {PostProcessVolume, PostProcessVolume2, PostProcessVolume3}) {
        if (look) look->Off();
    }
    // Before the hero and the place go, since ComeToTheHero and PlayerIsDeadE go on using them
    // after their waits.
    StopRoutines();
    // A late callback from LoadPlace would begin a run in a place that has already been left.
    ScenaMiejsceLoaderSkr->CancelSceneLoading();
    UnloadMapProgress();   // it would go on to the next stage
    MyFunctionSkr->CurrentGameState = MyFunction::GameState::Menu;
    Actions::ResetWhenGameOver.Raise();
    Destroy(ZespPlayer);
    // An empty ZespPlayer makes BringHero create a new hero at the next start.
    ZespPlayer = nullptr;
    if (Pool* pool = Pools::Find("P")) pool->ReturnAll();
    if (GenerowanieMiejscaSkr) GenerowanieMiejscaSkr->UsuwanieMiejsca();
    ScenaMiejsceLoaderSkr->UnloadScene();
    if (Canvas_Game) Canvas_Game->SetActive(false);
    MyFunctionSkr->Reset();
}

void GameMenager::FinishCurrentGameplay(bool resetExpedition) {
    bool onMiningPlanet = MiningPlanet::IsActive();
    // Has to come before LoadMyShip, which lowers JestemNaInnejPlnecie, and before
    // ZamknijGamePlay. TakesFoundShots on the next line needs the place still loaded as well.
    if (resetExpedition && !onMiningPlanet && JestemNaInnejPlnecie) ResetExpeditionAfterDeathOrAbort();
    ResetAmmo = TakesFoundShots();
    ZamknijGamePlay();
    if (MyPartikle::instance) {
        MyPartikle::instance->UsunMyPartiklePoole();
        MyPartikle::instance->UsunPoolePIUtworzNaNowo();
    }
    // Before LoadMyShip, which would otherwise find RunUnfinished still set, take this for turning
    // back and overrule the ResetAmmo chosen above.
    if (!onMiningPlanet) EndExpedition();
    LoadMyShip();
}

void GameMenager::EndExpedition() { DataCr::instance->SaveBool(SavedKeys::RunUnfinished, false); }

void GameMenager::LoadMyShip() {
    GameplayMilestones::Report(MilestoneKind::LeaveExpedition);
    // The exchange lowers JestemNaInnejPlnecie in any case and hands back its old value. Only a
    // trip left with RunUnfinished still set counts as turning back.
    const bool turnedBack = std::exchange(JestemNaInnejPlnecie, false) && DataCr::instance->LoadBool(SavedKeys::RunUnfinished);
    if (turnedBack) ResetAmmo = true;   // on the map, between two places
    PerkDataSO->EndTrip();
    MagazynStatkuOB->SentAhead.clear();
    DataCr::instance->SaveBool(PerkiTriger::Waits, false);
    SetCurrentGameState(GameState::ShowOnlyKasa);
    if (TextResources_Manager_InMiniShip) TextResources_Manager_InMiniShip->UsunWszysktie();   // the next trip begins without these
    Actions::UIScenPrzejscie.Raise(true);
    MyShipScenLoader->LoadUI();
}

void GameMenager::UsunSceneMyShip() { MyShipScenLoader->UnloadUI(); }
