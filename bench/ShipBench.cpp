/*
 * Times work on a large ship: a fire in its hangar, loading it, adding and removing a room,
 * opening the build menu, and renewing its floors. Each benchmark calls BigShip, which starts the
 * engine on an empty data folder and plays until the ship stands, and each ends with Engine::Stop,
 * so the next begins anew. That set-up is outside the measured loop. Two of them also clock their
 * frames one by one, to find the slowest.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "bench/BigShip.h"
#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/devtools/LaterGame.h"
#include "game/interiors/Room.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/windows/BudowanieUI.h"

// A ship of 30 rooms with 8 crew: building it may take 1 s, a change of it 33 ms.
namespace {

void Run(float seconds) {
    // Game time and not real time: Run(2) steps about 120 frames as fast as they go.
    for (float time = 0; time < seconds; time += 1 / 60.0f) Engine::Frame(1 / 60.0f);
}

// Aboard, with rooms put wherever one fits.
Ref<MyShip_Spamer> BigShip() {
    Engine::Options options;
    options.hidden = options.silent = true;
    options.width = 320;   // the software rasteriser is not what is measured
    options.height = 180;
    options.dataFolder = std::filesystem::temp_directory_path() / "ship-bench";   // a ship that nothing has hurt yet
    // The benchmarks here share this folder, so what one leaves must go before the engine starts
    // on it.
    std::filesystem::remove_all(options.dataFolder);
    Engine::Start(options);
    StartLaterGame();
    while (!Scenes::IsLoaded("MyShip")) Engine::Frame(1 / 60.0f);
    Run(1);
    Ref<MyShip_Spamer> builder = BuildABigShip();
    Run(2);
    return builder;
}

// All the fuel that fits into the hangar blows up. "longest": the longest frame of the three seconds after it, in ms, which
// may be 33.
void TheBlastOfAFullHangar(benchmark::State& state) {
    BigShip();
    double longest = 0;
    for (auto _ : state) {
        const Ref<RoomHazards> hangar = Hangar::instance->object->GetAbove<RoomHazards>();
        for (const Ref<Pulki>& shelf : hangar->object->GetAllBelow<Pulki>()) {
            // Tops the shelf up to its limit: one that holds 5 of 20 gets 15.
            if (shelf->CoPrzyjmujeNaPulke == Zasoby::Fuel) shelf->ZaladujTowarNaPulke(shelf->MaxLiczbaPrzedmiotowKtoreMogePrzyjac() - shelf->IleMamTowaru());
        }
        hangar->Ignite(0);
        for (int frame = 0; frame < 180; ++frame) {
            const auto start = std::chrono::steady_clock::now();
            Engine::Frame(1 / 60.0f);
            longest = std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        // Goes over a copy, since a room may leave the active list while its fire is put out.
        for (const Ref<RoomHazards>& room : std::vector(RoomHazards::ActiveRooms())) room->ExtinguishAllFires();
    }
    state.counters["longest"] = longest * 1000;
    Engine::Stop();
}

void BuildingALargeShip(benchmark::State& state) {
    Ref<MyShip_Spamer> builder = BigShip();
    for (auto _ : state) {
        state.PauseTiming();
        // A copy again, as destroying a room may change the list. The clearing is not timed, just
        // the loading and one frame after it.
        for (const Ref<Room>& room : std::vector(builder->ListaZespRooms)) DestroyNow(room->object);
        builder->ListaZespRooms.clear();
        builder->Clean();
        state.ResumeTiming();
        builder->EdytorMyShipSkr->LoadAllZRzeczZ_OB_ObiektyZesp(false);
        Engine::Frame(1 / 60.0f);
    }
    Engine::Stop();
}

// The longest frame of each change.
void ChangingALargeShip(benchmark::State& state) {
    Ref<MyShip_Spamer> builder = BigShip();
    EdytorMyShip& layout = *builder->EdytorMyShipSkr;
    for (auto _ : state) {
        layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("Bateria"));
        Engine::Frame(1 / 60.0f);
        builder->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        Engine::Frame(1 / 60.0f);
        // Takes the room at the end of the list, where an added one is expected, so that the ship
        // does not grow from one iteration to the next.
        builder->UsunPokoj(builder->ListaZespRooms.back(), true);
        Engine::Frame(1 / 60.0f);
    }
    Engine::Stop();
}

// With a live picture of each room. "longest": its longest frame, in ms.
void OpeningTheBuildMenu(benchmark::State& state) {
    BigShip();
    double longest = 0;
    for (auto _ : state) {
        MyShip_Manager::instance->BtnClick_BudujUI();
        // 1.5 s of frames. Opening the menu and the half second after closing it count in the
        // benchmark's time but not in longest.
        for (int frame = 0; frame < 90; ++frame) {
            auto start = std::chrono::steady_clock::now();
            Engine::Frame(1 / 60.0f);
            longest = std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        BudowanieUI::instance->BtnExit();
        Run(0.5f);
    }
    state.counters["longest"] = longest * 1000;
    Engine::Stop();
}

void RebuildingAllFloors(benchmark::State& state) {
    Ref<MyShip_Spamer> builder = BigShip();
    for (auto _ : state) builder->OdswiezKolizjeWspolnejPodlogi();
    Engine::Stop();
}

// At most a tenth of RebuildingAllFloors.
void BreakingAWall(benchmark::State& state) {
    Ref<MyShip_Spamer> builder = BigShip();
    const std::vector<Ref<BoxLife>>& walls = builder->ListaZespRooms[3]->object->Get<RoomInfo>()->Sciany;
    Ref<BoxLife> wall = *std::ranges::find_if(walls, [](const Ref<BoxLife>& one) { return one->object->Active(); });
    for (auto _ : state) {
        // Breaks and mends the wall by turns, so that 200 iterations are 100 of each.
        wall->IsDestroyed() ? wall->Napraw() : wall->WylaczTakJakbyBylZabity();
        builder->OdswiezKolizjeWspolnejPodlogi(wall);
        // Called directly, so that just the builder's share of a frame is measured.
        builder->LateUpdate();
    }
    Engine::Stop();
}

}

// With a fixed count the library runs the function once; left to itself it would call it again
// with growing counts, and build the ship anew each time.
BENCHMARK(TheBlastOfAFullHangar)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(BuildingALargeShip)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(ChangingALargeShip)->Unit(benchmark::kMillisecond)->Iterations(10);
BENCHMARK(OpeningTheBuildMenu)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(RebuildingAllFloors)->Unit(benchmark::kMicrosecond)->Iterations(200);
BENCHMARK(BreakingAWall)->Unit(benchmark::kMicrosecond)->Iterations(200);
