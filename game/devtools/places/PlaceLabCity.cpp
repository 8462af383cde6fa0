/*
 * Makes the city behind a planet and draws the controls that tune it. After a load,
 * GenerateBackgroundWhenReady waits for the planet and a resting camera, takes over the preset's
 * settings and calls GenerateBackgroundCity, which the panel's buttons call directly. The controls
 * write straight into backgroundSettings. ApplyPresentation passes those to the standing city at
 * each draw, while a change of shape only leaves a notice in status until the city is made again.
 */
#include <array>

#include "engine/camera/CameraRig.h"
#include "engine/language/Language.h"
#include "engine/panels/Panels.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/sky/planet/PlanetBackgroundCity.h"
#include "game/sky/planet/PlanetBackgroundGenerator.h"
#include "game/sky/planet/TloGenerator.h"

// --- Making it

bool PlaceDebuggerController::TryGetBackgroundPlanet(Ref<GeneratorPlanety>& planet) const {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    // planet is filled in even when the answer is false, so callers have to go by the answer and
    // not by the pointer. An empty grid means that the planet isn't made yet.
    planet = visit ? visit->generatorPlanety : nullptr;
    return planet && planet->object->GetScene()->name == "Planeta" && !planet->GridCellsDictionary.Empty() && TloGenerator::instance &&
           TloGenerator::instance->WybranaKolorystykaPlanet;
}

void PlaceDebuggerController::GenerateBackgroundCity() {
    Ref<GeneratorPlanety> planet;
    if (!TryGetBackgroundPlanet(planet)) return;
    try {
        // Missing references are thrown so that they end in the same place as errors from the
        // making itself: in the log and in Fail.
        if (backgroundBuildings.empty() || !backgroundShader)
            throw std::runtime_error("Brak sprite'ów/shadera tła. Przypisz referencje w ustawieniach dla builda laboratorium.");
        backgroundCity = TloGenerator::instance->GenerujBackgroundCity(planet, backgroundSettings, backgroundBuildings, backgroundShader);
        status = "Background City: seed " + std::to_string(planet->Seed) + ", hash " + backgroundCity->Fingerprint + ".";
    } catch (const std::exception& error) {
        Log::Exception(error, this);
        Fail("Background City: " + std::string(error.what()));
    }
}

// Once the planet stands and the view rests, with the settings that its preset has for it.
Routine PlaceDebuggerController::GenerateBackgroundWhenReady() {
    constexpr double Longest = 20, Soonest = 1, Latest = 3;   // s of real time
    constexpr float Rest = 0.2f;
    Ref<GeneratorPlanety> planet;
    // The continue below still runs the loop's last part, so each pass waits for one frame.
    for (const double since = Time::RealNow(); !TryGetBackgroundPlanet(planet); co_await NextFrame()) {
        if (Time::RealNow() - since < Longest) continue;
        Log::Warning("Background City: planeta nie zakończyła generowania w ciągu 20 s.");
        co_return;
    }
    const Ref<Object> camera = MyFunction::Shared()->CameraRig()->object;
    float settled = 0;
    Vector3 last = camera->Position();
    // Goes on for at least one second, then until the camera has rested for 0.2 s, but never
    // begins another pass after three. A camera that is still from the start ends it at about 1 s,
    // one that stops at 1.5 s at about 1.7 s.
    for (const double since = Time::RealNow(); Time::RealNow() - since < Latest && (Time::RealNow() - since < Soonest || settled < Rest);) {
        co_await NextFrame();
        // The camera may go while the routine waits, for instance with its scene; then no city is
        // made.
        if (!camera) co_return;
        const Vector3 now = camera->Position();
        // The length is squared, so the limit means less than 0.01 units between two frames. One
        // larger step sets the count back to 0.
        settled = (now - last).LengthSquared() < 0.0001f ? settled + Time::RealDelta() : 0;
        last = now;
    }
    // Asked again because the planet may have been unloaded while the camera came to rest.
    const Ref<SO_SetPlanety> preset = TryGetBackgroundPlanet(planet) ? planet->UstawieniePlanety : nullptr;
    if (preset && preset->GenerujMiastoWTle && preset->UstawieniaMiasta) {
        const PlanetBackgroundCityPreset& city = *preset->UstawieniaMiasta;
        // Replaces all the settings, also those tuned in the panel. Enabled must therefore be set
        // after it.
        backgroundSettings = city.CreateSettings(planet->WygenerowanyTypPlanety, planet->Seed);
        backgroundSettings.Enabled = preset->CzyGenerowacMiastoWTle(planet->Seed);
        backgroundBuildings = city.Buildings;
        backgroundShader = city.BackgroundShader;
    }
    // Called whatever Enabled says; the flag travels along in backgroundSettings.
    GenerateBackgroundCity();
}

// --- Tuning it. What changes the shape of the hills shows after a new start; everything else at once.

namespace {

constexpr std::array<const char*, 3> LayerNames{"Near", "Mid", "Far"};

// A choice of numbers from `first` on.
bool Choose(int& value, int first, const std::vector<std::string>& texts) {
    // The toolbar counts from 0 and the value from first. With first 1, a value of 2 shows as
    // button 1; a click on button 2 makes it 3 and returns true, while a click on the button
    // already chosen returns false.
    int chosen = value - first;
    const bool used = Panel::Toolbar(chosen, texts) && chosen + first != value;
    value = chosen + first;
    return used;
}

// Gives a reference, so that a slider can write straight into one part of the vector. Any index
// above 1 means z.
float& Part(Vector3& v, size_t i) { return i == 0 ? v.x : i == 1 ? v.y : v.z; }

}

void PlaceDebuggerController::DrawBackgroundCityPanel() {
    Panel::Space(12);
    Panel::Header("BACKGROUND CITY / KOSMICZNE MIASTO");
    Panel::Enabled(!busy, [this] {
        // A city is made only if none stands yet. One that does gets the new flag from
        // ApplyPresentation below.
        if (Panel::Toggle("Kosmiczne tło ON/OFF", backgroundSettings.Enabled) && backgroundSettings.Enabled && (!backgroundCity || !backgroundCity->HasGenerated()))
            GenerateBackgroundCity();
        bool reshaped = DrawCityShape();
        DrawCityLook();
        // With || instead of |=, a changed shape would skip the call and the layer controls would
        // be missing from that draw. The same holds for the chains of |= in the methods below.
        reshaped |= DrawCityLayers();
        if (reshaped) status = "Zmieniono geometrię tła — kliknij Generuj Background City.";
        if (backgroundCity) backgroundCity->ApplyPresentation(backgroundSettings);
    });
    DrawCityButtons();
}

bool PlaceDebuggerController::DrawCityShape() {
    PlanetBackgroundSettings& s = backgroundSettings;
    bool changed = Choose(s.LayerCount, 1, {"1 plan", "2 plany", "3 plany"});
    changed |= Panel::Slider("Density", s.Density, 0, 1);
    changed |= Panel::Slider("Zapas boków", s.SideExtension, 30, 300);
    changed |= Panel::Toggle("Miasto w dolinie — wysokie boki", s.ValleyEnabled);
    // Hidden sliders keep their values, so switching the valley on again brings back the old
    // hills.
    if (s.ValleyEnabled) {
        changed |= Panel::Slider("Wysokość boków", s.ValleyRise, 0, 60);
        changed |= Panel::Slider("Szerokość dna", s.ValleyFloorWidth, 0.05f, 0.8f);
    }
    changed |= Panel::Slider("Skala budynków ×", s.BuildingSizeMultiplier, 0.5f, 4);
    changed |= Panel::Toggle("Dalekie góry", s.DistantMountains);
    changed |= Panel::Slider("Wysokość dalekich gór", s.MountainHeight, 0, 50);
    changed |= Panel::Slider("Położenie gór Y", s.MountainVerticalOffset, -140, 40);
    changed |= Panel::Slider("Gęstość szczytów", s.MountainDensity, 1, 6);
    return changed;
}

void PlaceDebuggerController::DrawCityLook() {
    PlanetBackgroundSettings& s = backgroundSettings;
    Panel::Slider("Fog Strength", s.FogStrength, 0, 2);
    Panel::Label("Solo Layer");
    Choose(s.SoloLayer, 0, {"All", "Near", "Mid", "Far"});
    Panel::Toggle("Parallax względem dalekiego tła", s.MatchBackdropParallax);
    Panel::Slider("Jasność budynków", s.BuildingBrightness, 0.5f, 2);
    Panel::Slider("Kolor planety", s.BuildingPlanetTint, 0, 1);
    Panel::Slider("Ciepłe okna", s.WindowBrightness, 0, 2);
    for (size_t i = 0; i < LayerNames.size(); ++i) Panel::Slider("Miękkość " + std::string(LayerNames[i]), Part(s.BuildingSoftness, i), 0, 3);
}

bool PlaceDebuggerController::DrawCityLayers() {
    PlanetBackgroundSettings& s = backgroundSettings;
    bool changed = false;
    if (!s.Layers.empty()) {
        Panel::Label("Warstwy skały (w każdym planie)");
        // The first layer's number stands for all of them, and a new choice is written to each.
        int bands = s.Layers[0].TerrainBands;
        if (Choose(bands, 1, {"1", "2", "3"})) {
            changed = true;
            for (PlanetBackgroundLayerSettings& layer : s.Layers) layer.TerrainBands = bands;
        }
    }
    constexpr float Apart = 0.01f;   // nearer layers always move more
    Vector3& motion = s.MotionTowardsGameplay;
    // Keeps each layer between its neighbours. With motions of 0.6, 0.4 and 0.2, Near may go from
    // 0.41 to 0.99, Mid from 0.21 to 0.59 and Far from 0.01 to 0.39. The ranges are worked out
    // before the loop, so a slider moved now limits its neighbours from the next draw on.
    const std::array<Vector2, 3> ranges{Vector2(motion.y + Apart, 1 - Apart), Vector2(motion.z + Apart, motion.x - Apart), Vector2(Apart, motion.y - Apart)};
    for (size_t i = 0; i < std::min(s.Layers.size(), LayerNames.size()); ++i) {
        const std::string name = LayerNames[i];
        changed |= Panel::Toggle("Buildings " + name, s.Layers[i].Buildings);
        // Without the match each layer has a free value of its own, and the shared motion with its
        // limits isn't shown.
        if (!s.MatchBackdropParallax) {
            Panel::Slider("Parallax " + name, s.Layers[i].Parallax, 0, 1);
            continue;
        }
        Panel::Slider("Ruch " + name, Part(motion, i), ranges[i].x, ranges[i].y);
        if (!backgroundCity) continue;
        const Vector2 follow = backgroundCity->GetLayerCameraFollow(s, static_cast<int>(i));
        Panel::Label("Parallaxa X/Y: " + FormatNumber(follow.x, "F3") + " / " + FormatNumber(follow.y, "F3"));
    }
    return changed;
}

void PlaceDebuggerController::DrawCityButtons() {
    Ref<GeneratorPlanety> planet;
    const bool ready = TryGetBackgroundPlanet(planet);
    Panel::Enabled(!busy && ready, [&] {
        if (Panel::Button("Generuj Background City")) GenerateBackgroundCity();
        if (Panel::Button("Regeneruj ten sam seed")) GenerateBackgroundCity();
        if (!Panel::Button("Następny Seed")) return;
        // Counts from the seed of the standing planet, not from the typed one. The sum is
        // unsigned, so 2147483647 wraps to -2147483648 instead of overflowing. Generate then makes
        // a whole new planet, not just a city.
        seed = static_cast<int>(static_cast<uint32_t>(planet->Seed) + 1);
        Generate();
    });
    if (!ready) Panel::Label("Najpierw wygeneruj planetę.");
    // SoloLayer 0 means all layers, so it never exceeds the count. Far is 3 and brings up this
    // notice when only two layers are in use.
    if (backgroundSettings.SoloLayer > backgroundSettings.LayerCount) Panel::Label("Wybrany Solo Layer nie należy do aktywnych planów.");
    if (!backgroundCity || !backgroundCity->HasGenerated()) return;
    Panel::Label("Tło: seed " + std::to_string(backgroundCity->GeneratedSeed) + " | budynki " + std::to_string(backgroundCity->BuildingCount) + " | hash " +
                 backgroundCity->Fingerprint);
}
