/*
 * Runs the place laboratory by hotkeys and by a window that is redrawn from the controller's
 * fields. Update turns key presses into a seed change, a campaign finale or a spawn; the window's
 * buttons lead to the same methods. Both sides write shared settings such as seed, stage and
 * category, and then call Generate, so the fields must be set before that call. The middle of the
 * window depends on the category, and the runtime section reads the planet and wreck that now
 * stand.
 */
#include <algorithm>

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/EnumNames.h"
#include "engine/panels/Panels.h"
#include "engine/tiles/Tilemap.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/landing/Fontanna.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"

namespace {

// Seeds run in a circle.
int Next(int seed, int step) { return static_cast<int>(static_cast<uint32_t>(seed) + static_cast<uint32_t>(step)); }

// Steps past either end come round: with four entries, -1 gives 3 and 4 gives 0. It does not take
// a remainder, so it suits single steps; an empty list gives 0, which callers must not use as an
// index.
int Wrap(int index, int count) { return count < 1 ? 0 : index < 0 ? count - 1 : index < count ? index : 0; }

bool Pressed(Key a, Key b) { return Input::WentDown(a) || Input::WentDown(b); }

// Counts from zero, so the enum's values must run 0 to count - 1 without gaps. A name's place in
// the list is then its value, and the chosen index can be cast straight back.
template <class E>
std::vector<std::string> NamesOf(int count) {
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) names.push_back(NameOf(static_cast<E>(i)));
    return names;
}

// The toolbar changes the index in place, so its answer is not needed. Whatever is not Teleport is
// shown as Statek and also comes back as Statek.
RodzajPrzejscia DrawTransition(RodzajPrzejscia way) {
    int chosen = way == RodzajPrzejscia::Teleport ? 1 : 0;
    Panel::Toolbar(chosen, {"Statek", "Teleport"});
    return chosen == 1 ? RodzajPrzejscia::Teleport : RodzajPrzejscia::Statek;
}

}

// The keys work whether the window is shown or not; one a frame.
void PlaceDebuggerController::Update() {
    // Comes before the readiness check, so the window can be opened to read the status even when
    // no test may start.
    if (Input::WentDown(Key::F1)) visible = !visible;
    if (!IsReadyForPlanetTest()) return;
    if (Pressed(Key::Minus, Key::PadMinus)) return SpawnDebugFlyingPickups();
    if (Pressed(Key::Digit0, Key::Pad0)) return SpawnDebugCrewMember();
    if (Input::WentDown(Key::Digit9)) return GenerateNextCampaignFinale();
    const int step = Input::WentDown(Key::PageUp) || Pressed(Key::Equals, Key::PadPlus) ? 1 : Input::WentDown(Key::PageDown) ? -1 : 0;
    if (step == 0 && !Input::WentDown(Key::F5)) return;
    // F5 alone arrives with step 0, keeps the seed and builds the same place again. From seed 7,
    // PageUp gives 8 and PageDown 6; the sum is made unsigned, so the largest int goes on to the
    // smallest without signed overflow.
    seed = Next(seed, step);
    Generate();
}

void PlaceDebuggerController::Draw() {
    if (visible) Panel::Window("LABORATORIUM MIEJSC (F1)", windowRect, [this] { DrawWindow(); });
}

void PlaceDebuggerController::DrawWindow() {
    Panel::Header("Rodzaj testu");
    int chosen = static_cast<int>(category);
    // The index is cast directly to the category, so these labels must stay in the order of the
    // DebugCategory values.
    if (Panel::Toolbar(chosen, {"Planeta", "Statek", "Strefa"})) category = static_cast<DebugCategory>(chosen);
    Panel::Space(8);
    Panel::Field("Seed", seed);
    Panel::Field("Level / strefa", level, 1);
    Panel::Field("Stage (od 0)", stage, 0);
    // Stands between the Level field and the finale button, so that the button's number can follow
    // a Level typed in this same pass.
    SynchronizeCampaignFinaleCursor();
    Panel::Enabled(IsReadyForPlanetTest() && planetLibrary, [this] {
        if (Panel::Button("Kolejny finał z mechami: Zone " + std::to_string(nextCampaignFinaleLevel) + " (klawisz 9)", 0, 34)) GenerateNextCampaignFinale();
    });
    Panel::Label("Zmiana Levelu ustawia początek kolejnych finałów.");
    if (Panel::Toggle("Wycisz zwykłe logi (lepsza płynność)", suppressRoutineLogs)) ApplyLogFilter();
    Panel::Enabled(!busy, [this] {
        Panel::Row([this] {
            const int before = seed;
            bool drawn = false;
            if (Panel::Button("Seed -1", 110)) seed = Next(seed, -1);
            if ((drawn = Panel::Button("Losowy", 110))) seed = Random::Range(0, 100000);
            if (Panel::Button("Seed +1", 110)) seed = Next(seed, 1);
            // A draw may hit the seed already in use: 42 can be drawn while 42 is set. Comparing
            // seeds alone would then ignore the click, so drawn asks for the generation by itself.
            if (drawn || seed != before) Generate();
        });
    });
    Panel::Space(10);
    switch (category) {
    case DebugCategory::Planeta: DrawPlanetPanel(); break;
    case DebugCategory::StatekPiracki: DrawPiratePanel(); break;
    case DebugCategory::StrefaMapy: DrawAreaPanel(); break;
    }
    Panel::Space(12);
    Panel::Enabled(!busy, [this] {
        if (Panel::Button(busy ? "GENEROWANIE..." : "GENERUJ / REGENERUJ", 0, 42)) Generate();
        // The button can be clicked earlier, but nothing is unloaded until foundationReady is set.
        if (Panel::Button("Usuń aktualne miejsce") && foundationReady) StartRoutine(UnloadAlone());
    });
    Panel::Space(12);
    Panel::Header("Status");
    Panel::Label(status);
    DrawRuntimeInfo();
    Panel::Enabled(IsReadyForPlanetTest(), [this] {
        if (Panel::Button("Dodaj członka załogi (klawisz 0)")) SpawnDebugCrewMember();
        if (Panel::Button("Spawnuj latające bronie i power-upy (klawisz -)")) SpawnDebugFlyingPickups();
    });
    Panel::Label("Skróty: -: latające bronie i power-upy; 0: dodaj członka załogi; 9: finały z mechami 7/11/15/19...; = / PageUp: seed +1 i generacja; "
                 "PageDown: seed -1; F5: regeneracja. Działają też po ukryciu panelu F1.");
}

void PlaceDebuggerController::DrawPlanetPanel() {
    Panel::Header("Preset planety");
    if (customPlanetPreset) {
        Panel::Box([this] { Panel::Label("Własny preset: " + customPlanetPreset->name); });
        if (Panel::Button("Wróć do biblioteki presetów")) customPlanetPreset = nullptr;
    } else if (!planetPresets.empty()) {
        const int count = static_cast<int>(planetPresets.size());
        // The stored index may lie outside the present list. The list is not empty here, so count
        // - 1 is a valid upper bound.
        presetIndex = std::clamp(presetIndex, 0, count - 1);
        Panel::Row([&] {
            // Bound before the buttons run, so a click on an arrow changes the index while this
            // pass still shows the former name; the next pass shows the new one.
            const Ref<SO_SetPlanety>& shown = planetPresets[static_cast<size_t>(presetIndex)];
            if (Panel::Button("<", 36)) presetIndex = Wrap(presetIndex - 1, count);
            Panel::Box([&] { Panel::Label(shown ? shown->name : "BRAK"); });
            if (Panel::Button(">", 36)) presetIndex = Wrap(presetIndex + 1, count);
        });
    }
    const Ref<SO_SetPlanety> preset = GetSelectedPlanetPreset();
    // Leaving here also guards the rest of the panel, which reads the preset's FontannaPrefab
    // without another check.
    if (!preset) return Panel::Label("Podepnij własny SO_SetPlanety lub Bibl_SetPlanet w ustawieniach.");
    Panel::Label("Wpisz Seed i kliknij GENERUJ lub kliknij Losowy, aby wylosować seed i wygenerować miejsce.");

    Panel::Toggle("Wymuś kształt (ignoruj losowanie presetu)", forceShape);
    Panel::Enabled(forceShape, [this] {
        int shape = static_cast<int>(forcedShape);
        // Takes LandscapeDolina as the last value of the enum. A shape added after it would be
        // missing from the grid until this bound is moved.
        constexpr int Shapes = static_cast<int>(SO_SetPlanety::TypPlanety::LandscapeDolina) + 1;
        if (Panel::Grid(shape, NamesOf<SO_SetPlanety::TypPlanety>(Shapes), 2)) forcedShape = static_cast<SO_SetPlanety::TypPlanety>(shape);
    });
    if (forceShape && !SO_SetPlanety::CzyTypJestZaimplementowany(forcedShape))
        Panel::Label("Ten typ jest przygotowany w enumie, ale jeszcze nie ma generatora. Zostanie użyta Okragla.");
    Panel::Toggle("Wymuś promień", forceRadius);
    if (forceRadius) Panel::Field("Promień", forcedRadius, 1);
    Panel::Toggle("Dodaj fontannę do generowanej planety", spawnFountain);
    if (spawnFountain && !preset->FontannaPrefab) Panel::Label("Ten preset nie ma przypisanego prefabu fontanny.");
    Panel::Toggle("Dodaj martwy wrak pirackiego dungeonu", spawnPirateWreck);
    if (spawnPirateWreck) DrawWreckSettings();
    DrawBackgroundCityPanel();
}

void PlaceDebuggerController::DrawWreckSettings() {
    Panel::Label("Wrak wymusza LandscapeGory, ma kąt 30–45° zależny od seeda i nie uruchamia misji ani produkcji.");
    Panel::Toggle("Wytnij ziemię we wnętrzach pokoi", carveWreckInteriors);
    Panel::Field("Życie ścian wraku", wreckWallLife, 1);
    Panel::Slider("Promień wyrwy", wreckBreachRadius, 0.5f, 6);
    Panel::Label("Rozbicie segmentu kilofem uruchomi bombę robiącą większą wyrwę. Wybuch nie odpala kolejnych bomb.");
    if (!wreckDungeonPrefab || !wreckRoomSet) Panel::Label("Brak prefabu generatora albo zestawu pokoi wraku.");
}

void PlaceDebuggerController::DrawPiratePanel() {
    Panel::Header("Typ statku");
    constexpr GameStageType Kinds[] = {GameStageType::PirackiStatek_Areny, GameStageType::PirackiStatek_Detonacja, GameStageType::PirackiStatek_Labirynt};
    // A type outside Kinds is found at position 3, and 3 % 3 shows it as Arena; pirateType itself
    // stays as it was until a click. The labels below must keep the order of Kinds.
    int kind = static_cast<int>(std::ranges::find(Kinds, pirateType) - std::begin(Kinds)) % 3;
    if (Panel::Grid(kind, {"Arena", "Detonacja", "Labirynt"}, 3)) pirateType = Kinds[kind];
    Panel::Space(6);
    Panel::Header("Wejście");
    enter = DrawTransition(enter);
    Panel::Header("Wyjście");
    exit = DrawTransition(exit);
}

void PlaceDebuggerController::DrawAreaPanel() {
    Panel::Header("Podgląd produkcyjnej strefy");
    Panel::Label("Finał: Zone 5/9/13 — boss; Zone 7/11/15 — mechy. Stage liczy od 0: piąte miejsce to Stage 4.");
    Panel::Enabled(!busy && planetLibrary, [this] {
        if (Panel::Button("Generuj listę miejsc strefy", 0, 34)) {
            areaPreview = planetLibrary->GetAreaSetup(level);
            status = "Wygenerowano konfigurację strefy " + std::to_string(level) + ".";
        }
        if (Panel::Button("Uruchom finał (ostatnie miejsce)", 0, 34)) {
            areaPreview = planetLibrary->GetAreaSetup(level);
            // Has to come before the next two lines: with no places, size() - 1 would give stage
            // -1 and back() would have nothing to return. With five places the finale is stage 4.
            if (areaPreview->SetyMiejsc.empty()) return;
            stage = static_cast<int>(areaPreview->SetyMiejsc.size()) - 1;
            seed = areaPreview->SetyMiejsc.back()->SeedMiejsca;
            Generate();
        }
    });
    if (!areaPreview) return;
    const std::vector<Shared<SetMiejsca>> places = areaPreview->SetyMiejsc;   // a click may bring another list
    for (size_t i = 0; i < places.size(); ++i) {
        const SetMiejsca& place = *places[i];
        Panel::Row([&] {
            Panel::Enabled(IsReadyForPlanetTest(), [&] {
                // Leaves only this small lambda, so the description beside the button is still
                // drawn for the row.
                if (!Panel::Button("Uruchom", 82, 40)) return;
                stage = static_cast<int>(i);
                seed = place.SeedMiejsca;
                Panels::StopEditing();
                // Starts the very place held in the list, through LoadAreaPlace, where the finale
                // button above sets the stage and seed and goes through Generate.
                StartRoutine(LoadAreaPlace(places[i]));
            });
            Panel::Box([&] {
                Panel::Label(std::to_string(i + 1) + ". " + NameOf(place.rodzajMiejsca) + "\nseed " + std::to_string(place.SeedMiejsca) + " | " +
                             (place.WybranySetPlanety ? place.WybranySetPlanety->name : "-"));
            });
        });
    }
}

void PlaceDebuggerController::DrawRuntimeInfo() const {
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    if (!planet) return;
    Panel::Space(12);
    Panel::Header("Wygenerowana planeta");
    // A layer that is absent, or has no tilemap, counts as 0 tiles instead of stopping the report.
    const auto tiles = [](const Ref<TilemapControl>& layer) { return std::to_string(layer && layer->tilemap ? layer->tilemap->Count() : 0); };
    Panel::Label("Typ: " + NameOf(planet->WygenerowanyTypPlanety));
    Panel::Label("Seed: " + std::to_string(planet->Seed));
    Panel::Label("Promień: " + std::to_string(planet->Radious));
    Panel::Label("Grid: " + std::to_string(planet->SizeGrid_X) + " × " + std::to_string(planet->SizeGrid_Y));
    Panel::Label("Komórki: " + std::to_string(planet->GridCellsDictionary.Size()));
    Panel::Label("Ziemia: " + tiles(planet->TmapContrZiemia));
    Panel::Label("Kamienie: " + tiles(planet->TmapContrKamien));
    Panel::Label(std::string("Fontanna: ") + (FindAny<Fontanna>() ? "zespamowana" : "brak"));
    if (!spawnedDebugWreck) return Panel::Label("Wrak: brak");
    // The angle is taken as the signed turn from zero, so a wreck leaning the other way reads as
    // -35 and not 325.
    Panel::Label("Wrak: " + std::to_string(spawnedDebugWreck->spawnedRooms.size()) + " pokoi, " + FormatNumber(DeltaAngle(0, spawnedDebugWreck->object->Angle()), "F1") +
                 "°, wycięte komórki: " + std::to_string(carvedWreckCells) + ", ściany do kopania: " + std::to_string(mineableWreckWalls) + " (HP " +
                 std::to_string(wreckWallLife) + ")");
}
