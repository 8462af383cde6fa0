#include "game/progress/tutorials/PlanetTutorial.h"

#include <algorithm>
#include <utility>

#include "engine/language/Language.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/work/PlanetTapRoutePlanner.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/AnalyticsManager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/UI_Mision_Menager.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"

void Tut_NaPlaneciePierwszRaz::StartMission(Ref<MissionsManager> missionsManager) {
    CancelMission();
    MenedzerMisji = missionsManager;
    isMissionActive = true;
    _korutynaMisji = missionsManager->StartRoutine(PrzebiegMisji());
}

void Tut_NaPlaneciePierwszRaz::CancelMission() {
    if (!std::exchange(isMissionActive, false)) return;
    SayNothing();
    ForgetTargets();
    _korutynaMisji.Stop();
}

// An arrow shows him where to dig: rather to ore that no rock hides from him. What is marked already he knows.
static std::vector<Ref<Object>> OreNearestTo(Vector2 place, const std::vector<Ref<Object>>& marked = {}) {
    const Ref<GeneratorPlanety>& planet = Place_Manager::instance->generatorPlanety;
    std::vector<Ref<Object>> ore = planet->TmapContrZiemia->ZespRuda;
    std::erase_if(ore, [](const Ref<Object>& one) { return !one || !one->Active(); });   // no arrow leads to what sleeps far off
    const auto behindRock = [&](const Ref<Object>& one) {
        std::vector<PlanetRouteStep> way;
        return !std::ranges::count(marked, one) && !PlanetTapRoutePlanner::TryBuild(planet, MyFunction::Shared()->PlayerPoz->position, {one->Position()}, false, way);
    };
    if (!std::ranges::all_of(ore, behindRock)) std::erase_if(ore, behindRock);
    std::ranges::sort(ore, {}, [&](const Ref<Object>& one) { return Distance(one->Position().XY(), place); });
    return ore;
}

static constexpr size_t MostOre = 2;   // that is marked at once

// Near the lander and in view; while there is none in view, the one that is nearest to him. What is marked stays so until it is
// far out of view.
static std::vector<Ref<Object>> OreToMark(const std::vector<Ref<Object>>& marked) {
    if (Statek::HoldsCaptain()) return {};   // his way is up, and arrows would point down
    MyFunction& board = *MyFunction::Shared();
    const auto isSeen = [&](const Ref<Object>& one, float beyond) {   // parts of the screen
        return PointerManager::GetViewportRect(false, -beyond).Contains(board.WorldCamera()->WorldToViewport(one->Position()).XY());
    };
    const auto covered = [&](const Ref<Object>& one) { return isSeen(one, 0) && ArrowsKeepOff::Cover(one->Position()); };
    constexpr float Far = 0.4f;
    std::vector<Ref<Object>> all = OreNearestTo(board.PlayerPoz->position.XY(), marked), seen = OreNearestTo(board.StatekPlayer->Position().XY(), marked);
    const auto isMarked = [&](const Ref<Object>& one) { return std::ranges::count(marked, one) > 0; };
    std::erase_if(seen, [&](const Ref<Object>& one) { return !isSeen(one, isMarked(one) ? Far : 0); });
    if (!std::ranges::all_of(seen, covered)) std::erase_if(seen, covered);
    const bool none = seen.empty();
    std::vector<Ref<Object>>& chosen = none ? all : seen;
    std::ranges::stable_partition(chosen, isMarked);
    chosen.resize(std::min(chosen.size(), none ? 1 : MostOre));
    return chosen;
}

// In place of those that were marked before.
static void Mark(std::vector<Ref<Object>> ore, std::vector<Ref<Object>>& marked) {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (!pointers) return;
    for (const Ref<Object>& one : marked) {
        if (one && !std::ranges::count(ore, one)) pointers->RemovePointer(one);
    }
    for (const Ref<Object>& one : ore) {
        if (!pointers->IsThisTargetOnTheList(one)) pointers->AddPointer(one, pointers->Celowniczek, true, true, true, 0.04f, false, false);
    }
    marked = std::move(ore);
}

void Tut_NaPlaneciePierwszRaz::ForgetTargets() {
    targets.clear();
    Mark({}, ore);
    for (const Ref<Object>& mark : std::exchange(marks, {})) {
        if (mark) Destroy(mark);
    }
}

static int OreInTheHold() { return MenagerMagazynuStatku::instance ? MenagerMagazynuStatku::instance->magazynStatku->JakieZasobyMam().Get(Zasoby::Ruda) : 0; }

// Ore, and up to five bombs.
void Tut_NaPlaneciePierwszRaz::PointAtTargets() {
    constexpr size_t Bombs = 5;
    const Place_Manager& planet = *Place_Manager::instance;
    targets = OreNearestTo(MyFunction::Shared()->StatekPlayer->Position().XY());
    targets.resize(std::min(targets.size(), MostOre));
    const size_t most = targets.size() + Bombs;
    for (const Ref<Object>& one : planet.ZespObiektyWPlanecie) {
        if (targets.size() >= most || !one || !one->name.starts_with("BombaWSkale")) continue;
        const Ref<Object> bomb = one->ChildCount() > 0 ? one->Child(0) : one;
        targets.push_back(bomb);
        marks.push_back(Copy(Templates::Find("Planets/BombMark"), bomb));   // at the edge of the screen it would warn of the ore beside it
    }
}

bool Tut_NaPlaneciePierwszRaz::IsThereEnough() const {
    constexpr int Enough = 3;
    const bool breaksUp = UI_Tlen_Pasek::Instance && UI_Tlen_Pasek::Instance->RozwalPlanete;   // and takes the ore with it
    return OreInTheHold() >= Enough || (!breaksUp && std::ranges::none_of(targets, [](const Ref<Object>& one) { return one && one->Active(); }));
}

static void SendBackToTheLander(const char* told) {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(told), 6);
    if (const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer) lander->Get<Statek>()->HasDoneEnough = true;
    if (!Statek::HoldsCaptain()) MojaPlaneta::instance->PointAtLander(true);
}

// Also in a fight: on his first planet enemies are there before he knows how to dig.
static void Teach(const std::string& term, float seconds) {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->Warn(Language::Text(term), seconds);
}

Routine Tut_NaPlaneciePierwszRaz::PrzebiegMisji() {
    co_await Seconds(1);
    Teach("Tut12", 4);
    co_await Seconds(4);
    Teach(ForControls("Tut13"), 5);   // s, then it would lie over the ground he digs
    co_await Seconds(1);
    PointAtTargets();
    Mark(OreToMark(ore), ore);
    constexpr float Each = 0.25f;
    for (; !IsThereEnough(); co_await Seconds(Each)) Mark(OreToMark(ore), ore);
    ForgetTargets();
    AnalyticsManager::FirstExpeditionCompleted();
    DataCr::instance->SaveBool(Done, true);   // also if he leaves before the last words
    SendBackToTheLander("Tut14");
    Hints::Learnt("TowsOre");   // he has seen how it gets into the hold
    for (int passed = 0; passed < 6 && !(passed >= 3 && Statek::HoldsCaptain()); ++passed) co_await Seconds(1);   // it would lie over the gate in the sky
    Log::Message("Misja zakończona!");
    std::erase(MenedzerMisji->MissionsToComplete, this);   // he learnt something; the place has its own missions
    CancelMission();
}

Routine RemindOfTheOre() {
    const Shared<SetMiejsca>& place = Place_Manager::instance->SetMiejscaSkr;
    if (!MojaPlaneta::IsNewcomer() || (place && place->IsMechFinale)) co_return;   // there he has to win
    constexpr int Enough = 6;   // pieces of ore that he brings before he is beaten
    const int before = OreInTheHold();
    const auto digs = [before] { return OreInTheHold() < before + Enough; };
    Hints::Tell("WhyDig", digs);
    std::vector<Ref<Object>> ore;
    for (; digs(); co_await Seconds(1)) Mark(OreToMark(ore), ore);
    Mark({}, ore);
    if (MiningPlanet::IsActive()) co_return;   // he is there for more
    if (UI_Tlen_Pasek::Instance && UI_Tlen_Pasek::Instance->RozwalPlanete) co_return;   // the shuttle fetches him
    SendBackToTheLander("EnoughOre");
}
