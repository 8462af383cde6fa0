#include "game/progress/tutorials/PlanetTutorial.h"

#include <algorithm>
#include <utility>

#include "engine/language/Language.h"
#include "engine/object/Object.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/Statek.h"
#include "game/hud/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interface/BeginnersHint.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/AnalyticsManager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/UI_Mision_Menager.h"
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
    if (!std::exchange(goal, {}).empty() && MenedzerMisji && MenedzerMisji->UIMisionMenager) MenedzerMisji->UIMisionMenager->Remove(this);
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

// Marks the two pieces of ore that lie nearest to the lander, and tells which.
static std::vector<Ref<Object>> PointAtNearestOre() {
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

// In the hold, and on the lines behind him and his crew.
static int OreWithThem() {
    const Ref<MenagerMagazynuStatku>& hold = MenagerMagazynuStatku::instance;
    int ore = hold ? hold->magazynStatku->JakieZasobyMam().Get(Zasoby::Ruda) : 0;
    for (const Ref<ToCoCiagnieNaLinie>& lines : FindAll<ToCoCiagnieNaLinie>()) {
        ore += static_cast<int>(std::ranges::count(lines->ListaObiektowKtoreNiose, Zasoby::Ruda, &ToCoCiagnieNaLinie::ComopTegoCoNiose::itemType));
    }
    return ore;
}

static constexpr int Enough = 3;   // pieces of ore from one planet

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
    return OreWithThem() >= Enough || std::ranges::none_of(targets, [](const Ref<Object>& one) { return one && one->Active(); });
}

// What he is here for stands at the edge, and is crossed out once he has it.
void Tut_NaPlaneciePierwszRaz::ShowGoal(bool met) {
    std::string now = Format(Language::Text("mission_ore"), {std::min(OreWithThem(), Enough), Enough});
    if (met) now = "<s>" + now + "</s>";
    if (now == goal) return;
    UI_Mision_Menager& windows = *MenedzerMisji->UIMisionMenager;
    const bool opens = std::exchange(goal, now).empty();
    if (opens) return windows.AddMisionToComplete(this, "", goal);
    windows.Rewrite(this, goal);
    windows.EfektPunchOknaMiji(this);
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
    while (!IsThereEnough()) {
        ShowGoal(false);
        co_await Seconds(0.25f);
    }
    ShowGoal(true);
    ForgetTargets();
    AirWaits(false);
    AnalyticsManager::FirstExpeditionCompleted();
    DataCr::instance->SaveBool(Done, true);   // also if he leaves before the last words
    MojaPlaneta::instance->PointAtLander(true);
    co_await Seconds(1);
    Say("Tut14");
    for (int passed = 0; passed < 6 && !(passed >= 3 && Statek::HoldsCaptain()); ++passed) co_await Seconds(1);   // it would lie over the gate in the sky
    Log::Message("Misja zakończona!");
    std::erase(MenedzerMisji->MissionsToComplete, this);   // he learnt something; the place has its own missions
    CancelMission();
}

Routine RemindOfTheOre() {
    constexpr int Lessons = 3, MarkedFor = 30;   // s
    if (!TellABeginner("WhyDigTold", "WhyDig", Lessons)) co_return;
    const std::vector<Ref<Object>> ore = PointAtNearestOre();   // none may be in sight
    const int wanted = OreWithThem() + Enough;
    for (int passed = 0; passed < MarkedFor && OreWithThem() < wanted; ++passed) co_await Seconds(1);
    for (const Ref<Object>& one : ore) PointerManager::instance->RemovePointer(one);
    while (OreWithThem() < wanted) co_await Seconds(1);
    if (Statek::HoldsCaptain() || !TellABeginner("MayLeaveTold", "Tut14", Lessons)) co_return;
    MojaPlaneta::instance->PointAtLander(true);
}
