/*
 * Finds what something adds to a frame by averaging 300 frames with it and 300 without it, and
 * reports the difference in ms. The ship benchmark adds rooms, waters the plants while they grow,
 * measures, then cuts them and measures again. The shop benchmark goes the other way, from the
 * empty shop to one with customers. The time that the library prints includes the settling frames
 * and both measurements, so the counter is the number to read.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/OwnFrame.h"
#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/scene/Scene.h"
#include "game/common/MyFunction.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/devtools/LaterGame.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/stores/ZasobyNaStatku.h"

// What grows and who buys, on top of all else in a frame: a ship overgrown in 30 rooms may take 0.8 ms, twenty customers
// 0.5 ms. "adds" is that, drawing included, without the graphics driver.
namespace {

void Begin() {
    Engine::Options options;
    options.hidden = options.silent = true;
    options.width = 320;   // the software rasteriser is not what is measured
    options.height = 180;
    options.seed = 5;
    options.dataFolder = std::filesystem::temp_directory_path() / "velmor-garden-bench";   // a new game each time
    std::filesystem::remove_all(options.dataFolder);
    Engine::Start(options);
}

double Frames(int count) {   // ms for each
    double own = 0;
    for (int frame = 0; frame < count; ++frame) own += OwnFrame();
    // Turns a sum of seconds into a mean in ms: 300 frames of 0.004 s make 1.2 s, which gives 4.
    return own * 1000 / count;
}

void AnOvergrownShip(benchmark::State& state) {
    Begin();
    StartLaterGame();
    while (!Scenes::IsLoaded("MyShip")) Engine::Frame(1 / 60.0f);
    Frames(60);
    Ref<MyShip_Spamer> builder = FindAny<MyShip_Spamer>();
    // A round without a button to press adds no room, so the tries are limited to 200 and the ship
    // can end up smaller than 30 rooms.
    for (size_t i = 0; builder->ListaZespRooms.size() < 30 && i < 200; ++i) {
        builder->EdytorMyShipSkr->WlaczEdytorDoklejaniaDanegoPokoju(builder->EdytorMyShipSkr->GetIndexFromName(i % 2 ? "KorytarzPoziomy" : "KorytarzPionowy"));
        if (!builder->Buttons().empty()) builder->Buttons()[i % builder->Buttons().size()]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    }
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Water, 1000);
    ZalogaManager::instance->UsunCalaZespZaloge();   // their walks cost more than what is measured
    // Fetched after the building is done, so that the list takes in the plants of the new rooms as
    // well.
    const std::vector<Ref<RoomPlantGrowth>> plants = FindAll<RoomPlantGrowth>();
    for (int minute = 0; minute < 120; ++minute) {
        for (const Ref<RoomPlantGrowth>& plant : plants) {
            // Goes on until the plant wants no more water or a watering fails. The second test
            // matters, since a thirsty plant that cannot be watered would keep the loop going for
            // ever.
            while (plant->NeedsWater() && plant->TryWaterFromShip(MyFunction::Shared()->Player)) {}
        }
        // 240 frames of 0.25 s make one minute of game time, so the outer loop passes two hours
        // with a watering at the start of each minute.
        for (int frame = 0; frame < 240; ++frame) Engine::Frame(0.25f);
    }
    size_t cells = 0;
    for (const Ref<RoomPlantGrowth>& plant : plants) cells += plant->State().OccupiedCells.size();
    for (auto _ : state) {
        const double overgrown = Frames(300);
        for (const Ref<RoomPlantGrowth>& plant : plants) {
            // front() needs a cell to be there, so HasPlant is asked first.
            if (plant->HasPlant()) plant->CutBranchFromCell(plant->State().OccupiedCells.front());
        }
        Frames(120);
        state.counters["adds"] = overgrown - Frames(300);
    }
    state.counters["cells"] = static_cast<double>(cells);
    Engine::Stop();
}

void TwentyCustomers(benchmark::State& state) {
    Begin();
    Scenes::Load("Shop");
    Frames(60);
    AsortymentSklepu& shop = *Assets::Find<AsortymentSklepu>("Shop/Assortment");
    for (auto _ : state) {
        const double empty = Frames(300);
        std::vector<Ref<Object>> customers;
        // The customers arrive 4 apart in a row, from x = -40 for the first to x = 36 for the
        // twentieth.
        for (int i = 0; i < 20; ++i) customers.push_back(Pools::Get("P").Take(shop.KlientPrefab, Vector3(static_cast<float>(i * 4 - 40), 12)));
        Frames(60);
        state.counters["adds"] = Frames(300) - empty;
        // The next iteration measures the empty shop again, so the customers have to go before it
        // begins.
        for (const Ref<Object>& customer : customers) GiveBackOrDestroy(customer);
    }
    Engine::Stop();
}

}

// A second iteration would start with plants that have already been cut, so there is just one.
BENCHMARK(AnOvergrownShip)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(TwentyCustomers)->Unit(benchmark::kMillisecond)->Iterations(3);
