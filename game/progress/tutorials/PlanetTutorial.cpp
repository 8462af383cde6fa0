#include "game/progress/tutorials/PlanetTutorial.h"

#include <algorithm>
#include <utility>

#include "engine/object/Object.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/lander/Statek.h"
#include "game/hud/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interface/BeginnersHint.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/AnalyticsManager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"

// Whoever learns to dig is not hurried.
static void AirWaits(bool waits) {
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Pauzuj = waits;
}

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
    AirWaits(false);
    _korutynaMisji.Stop();
}

void Tut_NaPlaneciePierwszRaz::ForgetTargets() {
    for (const Ref<Object>& target : std::exchange(targets, {})) {
        if (target && PointerManager::instance) PointerManager::instance->RemovePointer(target);
    }
    for (const Ref<Object>& mark : std::exchange(marks, {})) {
        if (mark) Destroy(mark);
    }
}

std::vector<Ref<Object>> PointAtNearestOre() {
    constexpr size_t Most = 2;
    std::vector<Ref<Object>> ore = Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespRuda;
    std::erase(ore, nullptr);
    const Vector2 lander = MyFunction::Shared()->StatekPlayer->Position().XY();
    std::ranges::sort(ore, {}, [&](const Ref<Object>& one) { return Distance(one->Position().XY(), lander); });
    ore.resize(std::min(ore.size(), Most));
    PointerManager& pointers = *PointerManager::instance;
    for (const Ref<Object>& one : ore) pointers.AddPointer(one, pointers.Celowniczek, true, true, true, 0.04f, false, false);
    return ore;
}

// Ore, and up to five bombs.
void Tut_NaPlaneciePierwszRaz::PointAtTargets() {
    constexpr size_t Bombs = 5;
    const Place_Manager& planet = *Place_Manager::instance;
    targets = PointAtNearestOre();
    const size_t most = targets.size() + Bombs;
    for (const Ref<Object>& one : planet.ZespObiektyWPlanecie) {
        if (targets.size() >= most || !one || !one->name.starts_with("BombaWSkale")) continue;
        const Ref<Object> bomb = one->ChildCount() > 0 ? one->Child(0) : one;
        targets.push_back(bomb);
        marks.push_back(Copy(Templates::Find("Planets/BombMark"), bomb));   // at the edge of the screen it would warn of the ore beside it
    }
}

bool Tut_NaPlaneciePierwszRaz::IsThereEnough() const {
    constexpr int Ore = 3;
    const Ref<MenagerMagazynuStatku>& hold = MenagerMagazynuStatku::instance;
    return std::ranges::none_of(targets, [](const Ref<Object>& one) { return one && one->Active(); }) || (hold && hold->CzyMamWMagazynieTyleTejRzeczy(Zasoby::Ruda, Ore));
}

Routine Tut_NaPlaneciePierwszRaz::PrzebiegMisji() {
    co_await Seconds(1);
    Say("Tut12");
    co_await Seconds(4);
    Say(ForControls("Tut13").c_str());
    co_await Seconds(1);
    PointAtTargets();
    AirWaits(true);
    co_await Seconds(5);
    SayNothing();   // it would lie over the ground he digs
    while (!IsThereEnough()) co_await Seconds(1);
    ForgetTargets();
    AirWaits(false);
    AnalyticsManager::FirstExpeditionCompleted();
    DataCr::instance->SaveBool(Done, true);   // also if he leaves before the last words
    co_await Seconds(3);
    Say("Tut14");
    auto aboard = [] { return MyFunction::Shared()->StatekPlayer->Get<Statek>()->PlayerIsOnShip; };
    for (int passed = 0; passed < 6 && !(passed >= 3 && aboard()); ++passed) co_await Seconds(1);   // it would lie over the gate in the sky
    Log::Message("Misja zakończona!");
    std::erase(MenedzerMisji->MissionsToComplete, this);   // he learnt something; the place has its own missions
    CancelMission();
}
