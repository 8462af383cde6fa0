/*
 * Times single calls of CheckForInteractable, outside a frame, with 300 boards set round the
 * captain. The game is started from an emptied data folder and brought to the ship first.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "game/common/MyFunction.h"
#include "game/devtools/LaterGame.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"

namespace {

void Start() {
    Engine::Options options;
    options.hidden = options.silent = true;
    options.width = 320;   // the software rasteriser is not what is measured
    options.height = 180;
    options.dataFolder = std::filesystem::temp_directory_path() / "interaction-bench";   // a new game each time
    std::filesystem::remove_all(options.dataFolder);
    Engine::Start(options);
}

void Run(float seconds) {
    // Run(2) comes to about 120 frames; time is summed in floats, so rounding can shift the count
    // by one.
    for (float time = 0; time < seconds; time += 1 / 60.0f) Engine::Frame(1 / 60.0f);
}

// The captain looks round among 300 things, four times a second: at most 0.1 ms.
void ALookForSomethingUsable(benchmark::State& state) {
    Start();
    StartLaterGame();
    while (!Scenes::IsLoaded("MyShip")) Engine::Frame(1 / 60.0f);
    Run(2);
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    for (int i = 0; i < 300; ++i) {
        // Twenty columns and fifteen rows, one unit apart: from the captain, i = 0 is at (-10, -7)
        // and i = 299 at (9, 7).
        Copy(Templates::Find("Ship/Board"), captain + Vector3(static_cast<float>(i % 20) - 10, static_cast<float>(i / 20) - 7))->Add<TablicaUpgradeStatku>();
    }
    // Gives the new boards half a second of frames before the first timed call.
    Run(0.5f);
    for (auto _ : state) InteractionController::instance->CheckForInteractable();
    Engine::Stop();
}

}

BENCHMARK(ALookForSomethingUsable)->Unit(benchmark::kMicrosecond)->Iterations(2000);
