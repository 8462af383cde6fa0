/*
 * Gets one test planet made and waits until it and the captain are there, by steering the place
 * lab's controller on the same object instead of loading scenes itself. Boot waits for the
 * controller to be free and calls Generate, which hands over the preset and its numbers and starts
 * WaitForPlanetAndPlayer. That routine polls the game's shared objects and sets Ready at the end.
 * Status carries the progress to the strip that Draw shows. Both polling loops give up after
 * startupTimeout seconds of real time and go to Fail.
 */
#include "game/devtools/mechs/CreaturePlanetTestScene.h"

#include <cstdio>

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"

DESCRIBE(CreaturePlanetTestScene, planetPreset, seed, level, shape, radius, enableEnemyWaves, disablePlanetTimer, startupTimeout)

Ref<Object> CreaturePlanetTestScene::Player() { return MyFunction::Shared()->Player; }

void CreaturePlanetTestScene::OnCreate() {
    debugger = object->Get<PlaceDebuggerController>();
    if (!debugger || !planetPreset) {
        Log::Error("[DUV Planet Test] Scena wymaga Editora i przypisanego presetu planety.", this);
        if (debugger) debugger->SetEnabled(false);
        return SetEnabled(false);
    }
    std::string id;
    // Each round adds 32 random bits as eight hex digits, padded with zeros, so 0x1f becomes
    // 0000001f and the name has 32 digits. The ninth char of part is for the closing zero.
    for (int i = 0; i < 4; ++i) {
        char part[9];
        std::snprintf(part, sizeof part, "%08x", Random::Bits());
        id += part;
    }
    TestSaveDirectory = Files::Folder() + "/DizavovuDodoraZavTests/session_" + id;
    DataCr::UseIsolatedLocalSaveDirectory(TestSaveDirectory);   // each run begins anew
    debugger->visible = false;
}

void CreaturePlanetTestScene::OnEnable() {
    Panels::drawing.Add(this, &CreaturePlanetTestScene::Draw);
    Scenes::loaded.Add(this, &CreaturePlanetTestScene::OnSceneLoaded);
}

void CreaturePlanetTestScene::OnDisable() {
    Panels::drawing.Remove(this, &CreaturePlanetTestScene::Draw);
    Scenes::loaded.Remove(this, &CreaturePlanetTestScene::OnSceneLoaded);
}

// --- The planet

Routine CreaturePlanetTestScene::Boot() {
    const double latest = Time::RealNow() + startupTimeout;
    while (!debugger->IsReadyForPlanetTest() && Time::RealNow() < latest) co_await NextFrame();
    // Asks for readiness again, not for the time, so a controller that gets ready just at the
    // deadline still counts.
    if (debugger->IsReadyForPlanetTest()) Generate();
    else Fail("Przekroczono czas uruchamiania GamePlay.");
}

void CreaturePlanetTestScene::Generate() {
    // A refusal, for instance while the controller is loading, leaves Ready, Status and a running
    // wait as they were.
    if (!debugger->GeneratePlanetForTest(planetPreset, seed, level, shape, radius)) return;
    Ready = false;
    Status = "Generowanie planety i gracza...";
    // The controller can be free before the other conditions of the wait hold, so F5 may come
    // while an older wait still runs. Left alone, both would write Status and Ready.
    waiting.Stop();
    waiting = StartRoutine(WaitForPlanetAndPlayer());
}

Routine CreaturePlanetTestScene::WaitForPlanetAndPlayer() {
    const double latest = Time::RealNow() + startupTimeout;
    // The order matters: each pointer is tested before it is used. The controller must be free
    // first, because early in a load the old planet may still stand and could pass the other
    // tests.
    auto stands = [this] {
        const Ref<Place_Manager>& place = Place_Manager::instance;
        return debugger->IsReadyForPlanetTest() && place && place->object->GetScene()->name == "Planeta" && place->generatorPlanety &&
               !place->generatorPlanety->GridCellsDictionary.Empty() && Player() && Player()->Active() && MojaPlaneta::instance &&
               MojaPlaneta::instance->WyszedlPierwszyRazZEStatku;
    };
    while (!stands()) {
        if (Time::RealNow() > latest) {
            Fail("Planeta lub aktywny gracz nie uruchomili się w wyznaczonym czasie.");
            co_return;
        }
        co_await NextFrame();
    }
    // Ready comes only after the colliders have taken their tile changes and a physics step has
    // passed, so nobody who waits for it starts before that.
    for (const Ref<TileCollider>& tiles : Place_Manager::instance->object->GetAllBelow<TileCollider>(true)) {
        if (tiles->ActiveAndEnabled()) tiles->TakeTileChanges();
    }
    co_await NextPhysicsStep();
    Status = "Gotowe: planeta + gracz QZT. F1: panel miejsca; F5: regeneracja.";
    Ready = true;
    Log::Message("[DUV Planet Test] " + Status + " Seed=" + std::to_string(seed) + ", save=" + TestSaveDirectory, this);
}

void CreaturePlanetTestScene::OnSceneLoaded(Scene* scene, LoadMode) {
    if (scene->name == "GamePlay" && DataCr::instance) DataCr::instance->SaveBool(SavedKeys::LandingTaught, true);   // nobody is taught here
    if (enableEnemyWaves || (scene->name != "GamePlay" && scene->name != "Planeta")) return;
    for (const Ref<Object>& root : AllRoots()) {
        // Only the scene that has just come is searched: when Planeta loads, the roots of GamePlay
        // are skipped.
        if (root->GetScene() != scene) continue;
        // These are class names as text, so a renamed class would be missed without an error from
        // the compiler.
        for (const char* waves : {"WaveSpamer", "EnemyWaveControler", "SpamowanieWrogowNaPlanecie"}) {
            for (const Ref<Component>& one : root->GetAllBelow(waves, true)) one->SetEnabled(false);
        }
    }
}

void CreaturePlanetTestScene::Fail(const std::string& message) {
    Ready = false;
    Status = "Błąd: " + message;
    Log::Error("[DUV Planet Test] " + message, this);
}

// --- Each frame

void CreaturePlanetTestScene::Update() {
    if (Input::WentDown(Key::F5) && debugger->IsReadyForPlanetTest()) Generate();
}

void CreaturePlanetTestScene::LateUpdate() {
    const Ref<UI_Tlen_Pasek>& air = UI_Tlen_Pasek::Instance;
    // Pauzuj is written again every frame, so a bar that arrives with a new planet is held too.
    // Switching disablePlanetTimer off only ends the writing; Pauzuj keeps its last value.
    if (!disablePlanetTimer || !air) return;
    air->Pauzuj = true;
    if (air->CallPending()) air->Wylacz();
}

void CreaturePlanetTestScene::Draw() {
    if (debugger->IsPanelVisible()) return;
    Panel::Area({80, 12, 650, 54}, [this] {
        Panel::Label("DUV — PLANETA TESTOWA / seed " + std::to_string(seed) + " / level " + std::to_string(level));
        Panel::Label(Status);
    });
}
