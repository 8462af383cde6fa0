/*
 * Builds the backdrop of a planet from one colour scheme and one seed. Generuj takes both by way
 * of Place_Manager, while the developers' entries use the Seed or the scheme at hand; then Dress
 * runs the same steps for them all. The steps share WybranaKolorystykaPlanet and Seed, and they
 * replace or reuse what an earlier run left, so dressing can be repeated. Patches have to exist
 * before Koluruj, which pairs them by index with the scheme's gradients. The city alone comes
 * later, from a routine that Generuj starts and that waits for the camera to rest.
 */
#include "game/sky/planet/TloGenerator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/camera/CameraRig.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/FindRandomPozOnGrid.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/scenery/GradientMesh.h"
#include "game/scenery/Parallaxa.h"
#include "game/sky/planet/PlanetAir.h"
#include "game/sky/planet/PlanetBackgroundCity.h"
#include "game/sky/planet/PlanetBackgroundGenerator.h"
#include "game/sky/space/CameraStarfield.h"
#include "game/sky/space/DrawnTogether.h"
#include "game/sky/space/PlanetAtmosphere.h"
#include "game/sky/space/PlanetNebula.h"
#include "game/sky/space/SkyHash.h"
#include "game/sound/PlaceHum.h"

DESCRIBE(KolorPlacka, gradientMesh, placek)
DESCRIBE(TloGenerator, MyFunctionSkr, ParentDoZespolowania, PlackiDoZespmolowania, PrefabLightSprite, starAppearanceSource, Far, Evening, Ridge, Foreland, Glow, Air, GenerujRandomSeed)

static Ref<SO_SetPlanety> Preset() { return Place_Manager::instance ? Place_Manager::instance->WybrSetPlanety : nullptr; }

Ref<Parallaxa> TloGenerator::Backdrop() const { return ParentDoZespolowania ? ParentDoZespolowania->Get<Parallaxa>() : nullptr; }

// --- All of it

void TloGenerator::Generuj() {
    Seed = Place_Manager::instance->SeedWygladuPlanety;
    WybranaKolorystykaPlanet = Preset()->GetKolorystykaPlanet(Seed);
    Dress();
    // A city still waiting from an earlier call is dropped first, also in DebugPlaceMode, where no
    // new one is started.
    presetCityRoutine.Stop();
    if (!GameMenager::instance || !GameMenager::instance->DebugPlaceMode) presetCityRoutine = StartRoutine(GeneratePresetCity());
}

// One patch is asked for per gradient, which Koluruj relies on when it reads the gradients by
// patch index. A scheme without a Hum leaves the one that plays as it is.
void TloGenerator::Dress() {
    SpamujPlackiWTle(static_cast<int>(WybranaKolorystykaPlanet->KoloryGradientowWTle.size()), Seed);
    SpamujLightSprajty();
    Koluruj();
    HangFarThings();
    ConfigurePresetStars();
    if (WybranaKolorystykaPlanet->Hum) PlaceHum::Become(WybranaKolorystykaPlanet->Hum);
}

// Seed moves on after the dressing, so afterwards it names the next sky and not the one in view:
// with 7 it shows sky 7 and leaves 8.
void TloGenerator::GenerujRandomSeed() {
    WybranaKolorystykaPlanet = Preset()->GetKolorystykaPlanet(Seed);
    Dress();
    ++Seed;
}

void TloGenerator::GenerujTestowy(const Ref<KolorystykaPlanet>& kolorystykaPlanet) {
    GenerujTestowy(kolorystykaPlanet, Seed);
    ++Seed;
}

// Unlike the overload above, this one leaves Seed at the value that was shown, so the same call
// gives the same sky again.
void TloGenerator::GenerujTestowy(const Ref<KolorystykaPlanet>& kolorystykaPlanet, int seed) {
    WybranaKolorystykaPlanet = kolorystykaPlanet;
    Seed = seed;
    Dress();
}

// --- Patches and clouds

template <class T>
static void RemoveAll(std::vector<Ref<T>>& list) {
    // The member is emptied before the loop starts, so whatever runs during the removal finds an
    // empty list and no half-removed entries.
    for (const Ref<T>& one : std::exchange(list, {})) {
        if (!one) continue;
        one->object->SetActive(false);
        Destroy(one->object);
    }
}

// Makes one patch for each place it is given and, if the preset wants clouds and their material is
// found, one cloud for each patch. The same seed is passed on to the choice of places and to the
// clouds' gradients.
void TloGenerator::SpamujPlackiWTle(int Ile, int seed) {
    constexpr int Columns = 3, Rows = 4;
    RemoveAll(ZespoleonePlacki);
    RemoveAll(nebulae);
    const Ref<SO_SetPlanety> preset = Preset();
    // Doubles as the switch for the loop below: while it is null, the patches keep their flat
    // picture and nebulae stays empty, which Koluruj in turn reads as the sign for the plain
    // drawing order.
    Ref<Material> clouds;
    if (preset && preset->GenerujMglawiceWTle) {
        clouds = Assets::Find<Material>("PlanetNebula/PlanetNebula");
        if (!clouds) Log::Warning("Brak materiału PlanetNebula: używam GradientPlama.");
    }
    const Ref<Parallaxa> backdrop = Backdrop();
    for (Vector3 place : FindRandomPozOnGrid::GetRandomCellsCenters(GridManager::instance->GetBounds(), Columns, Rows, Ile, seed)) {
        Ref<Object> made = Copy(PlackiDoZespmolowania, ParentDoZespolowania);
        made->SetLocalPosition(backdrop->GetAdjustedPosition(place));
        Ref<KolorPlacka> patch = made->Get<KolorPlacka>();
        // Taken before the patch is added, so it is the patch's own index. Patch and cloud share
        // it, and Koluruj counts on that when it gives cloud i its palette.
        const int index = static_cast<int>(ZespoleonePlacki.size());
        ZespoleonePlacki.push_back(patch);
        if (!clouds) continue;
        patch->placek->SetEnabled(false);
        const Ref<Object> gradient = patch->gradientMesh->object;
        Ref<PlanetNebula> cloud = PlanetNebula::Create(gradient, gradient->Position(), 1, clouds, preset->JasnoscMglawicy, index);
        cloud->ConfigureAtmosphere(preset->MiekkoscMglawicy, preset->NasycenieAtmosfery);
        cloud->ConfigureGradient(*patch->gradientMesh, preset->SkalaMglawicy, seed, index);
        // Koluruj puts patch i at 2 * i - 20, so each cloud lies right over its own patch and
        // under the next one: patch 0 at -20, cloud 0 at -19, patch 1 at -18. Change both formulas
        // together.
        cloud->Look()->order = 2 * index - 19;
        cloud->SetHaloRenderer(gradient->Get<MeshRenderer>());
        nebulae.push_back(cloud);
    }
}

// --- Lights over the ground

std::vector<Vector3> TloGenerator::WyolosujPozycje(std::vector<Vector3> Pozycje, int liczbaPozycji, float minimalnaOdleglosc, int seed) {
    // Draws places at random and keeps those that are no nearer than the minimum to one already
    // chosen; exactly the minimum is allowed. The cap counts refused draws too, so a crowded list
    // ends the search instead of hanging it. The same list in the same order with the same seed
    // gives the same choice.
    constexpr int Attempts = 1000;
    SeededRandom random(seed);
    std::vector<Vector3> chosen;
    auto free = [&](Vector3 place) { return std::ranges::none_of(chosen, [&](Vector3 other) { return Distance(place, other) < minimalnaOdleglosc; }); };
    for (int i = 0; i < Attempts && static_cast<int>(chosen.size()) < liczbaPozycji; ++i) {
        // Reached with an empty list, but also once the places have all been used up: the rest
        // then come from a square of 100 by 100 units that starts at the origin.
        if (Pozycje.empty()) {
            const float x = static_cast<float>(random.Sample()) * 100, y = static_cast<float>(random.Sample()) * 100;
            if (free({x, y})) chosen.push_back({x, y});
            continue;
        }
        const int index = random.Range(0, static_cast<int>(Pozycje.size()));
        // A refused place stays in the list and may be drawn again, at the cost of one more
        // attempt.
        if (!free(Pozycje[static_cast<size_t>(index)])) continue;
        chosen.push_back(Pozycje[static_cast<size_t>(index)]);
        // Without this a minimum of 0 would let the same entry be chosen twice, since no distance
        // is below 0.
        Pozycje.erase(Pozycje.begin() + index);
    }
    if (static_cast<int>(chosen.size()) < liczbaPozycji) Log::Warning("Nie udało się znaleźć wystarczającej liczby pozycji w podanych próbach.");
    return chosen;
}

// The standard sRGB curve, straight near black and a power above it; linear 0.5 becomes about
// 0.735. Alpha is not a light value and passes unchanged.
static Color LinearToSrgb(Color linear) {
    auto convert = [](float part) { return part <= 0.0031308f ? part * 12.92f : 1.055f * std::pow(part, 1 / 2.4f) - 0.055f; };
    return {convert(linear.r), convert(linear.g), convert(linear.b), linear.a};
}

void TloGenerator::SpamujLightSprajty() {
    constexpr float Apart = 20, Strength = 1.5f;   // world units
    for (const Ref<Object>& light : std::exchange(LightSprajtyZesp, {})) Destroy(light);
    std::vector<Vector3> cells;
    // WyolosujPozycje draws by index, so the order in which the cells are collected here is part
    // of what decides where the lights stand.
    for (const auto& [place, cell] : Place_Manager::instance->generatorPlanety->TmapContrZiemia->GridCellsDict) cells.push_back(cell->PozWSwiecie());
    const std::vector<Color>& colors = WybranaKolorystykaPlanet->KoloroweSwiatla;
    // One light is wanted per colour, but fewer places may come back. The loop below therefore
    // runs over the places, and colours left over go unused.
    const std::vector<Vector3> places = WyolosujPozycje(std::move(cells), static_cast<int>(colors.size()), Apart, Seed);
    // A generator of its own, begun anew from the seed, so that the sizes do not depend on how
    // many attempts the search for places took.
    SeededRandom random(Seed);
    for (size_t i = 0; i < places.size(); ++i) {
        Ref<Object> light = Copy(PrefabLightSprite, places[i], {}, ParentDoZespolowania);
        light->Get<LightSprite>()->color = LinearToSrgb(colors[i]) * Strength;
        // Whole sizes of 3, 4 or 5: the upper bound is left out, as it is where Range draws an
        // index.
        light->SetLocalScale(static_cast<float>(random.Range(3, 6)));
        LightSprajtyZesp.push_back(light);
    }
}

// --- Colours

// Into the evening's own mesh, so that they cost nothing while one plays.
static void HangVeils(const GradientMesh& evening, const KolorystykaPlanet& scheme) {
    // Rows 43 and 44 are only coarse steps for the lower part, at heights 0 and 0.34; from row 45
    // on each row is one percent higher, up to 1. That makes 58 rows of 49 corners.
    constexpr int Columns = 48, Lowest = 45, Highest = 100;   // % of its height: rows, between which it has all its steps
    constexpr float Widest = 0.3f, HalfView = 122;            // of the mesh to each side; world units
    const Vector3 size = evening.object->LocalScale(), place = evening.object->LocalPosition();
    Mesh& mesh = *evening.GetMesh();
    mesh.Clear();
    for (int row = Lowest - 2; row <= Highest; ++row) {
        const float height = row < Lowest ? 0.34f * static_cast<float>(row - Lowest + 2) : static_cast<float>(row) / 100;
        const Color sky = evening.gradient.At(height);
        for (int column = 0; column <= Columns; ++column) {
            // The first and last columns reach out to the edges of the mesh, and those between
            // crowd into the middle: column 1 lies at -0.2875, column 24 at 0, column 47 at
            // 0.2875.
            const float side = column == 0 ? -0.5f : column == Columns ? 0.5f : Widest * (2 * static_cast<float>(column) / Columns - 1);
            const Vector2 at(side, height - 0.5f);
            // The corner is turned from a share of the mesh into world units and then into shares
            // of HalfView, so a point 122 units from the origin is at 1.
            const Color light = PlanetAtmosphere::Veils(scheme, (at * size.XY() + place.XY()) / HalfView);
            const auto corner = static_cast<uint32_t>(mesh.vertices.size());
            mesh.vertices.push_back({at, {}, Color32(sky + light), {}});
            // The first row has no row below it and the first column no neighbour to its left, so
            // no quad can end there.
            if (row < Lowest - 1 || column == 0) continue;
            // The same column one row down, 49 corners earlier. The two triangles of the quad go
            // round in the same direction, so they face the same way.
            const uint32_t below = corner - Columns - 1;
            mesh.triangles.insert(mesh.triangles.end(), {below - 1, corner - 1, corner, corner, below, below - 1});
        }
    }
    mesh.Changed();
}

void TloGenerator::Koluruj() {
    const KolorystykaPlanet& scheme = *WybranaKolorystykaPlanet;
    if (Ref<Camera> camera = MyFunctionSkr->WorldCamera()) {
        // Kept only the first time. A second dressing would otherwise take the colour set here for
        // the camera's own, and OnDestroy would give back the wrong one.
        if (!formerBackground) formerBackground = camera->background;
        camera->background = PlanetAtmosphere::BackgroundColor(scheme);
    }
    // Needs a gradient for each patch, which Dress provides by asking for as many patches as there
    // are gradients. The list of flat colours may be shorter; patches beyond its end keep the
    // colour of their template.
    for (size_t i = 0; i < ZespoleonePlacki.size(); ++i) {
        GradientMesh& patch = *ZespoleonePlacki[i]->gradientMesh;
        patch.gradient = scheme.KoloryGradientowWTle[i];
        patch.orderInLayer = nebulae.empty() ? static_cast<int>(i) : 2 * static_cast<int>(i) - 20;
        patch.BuildMesh();
        patch.UpdateMeshColors();
        if (i < scheme.KoloryPlackowWtle.size()) ZespoleonePlacki[i]->placek->color = scheme.KoloryPlackowWtle[i];
    }
    for (size_t i = 0; i < nebulae.size(); ++i) nebulae[i]->ApplyPalette(WybranaKolorystykaPlanet, static_cast<int>(i));
    if (Evening) {
        // HangVeils reads this gradient and then refills the mesh with its own corners, so it has
        // to come after both the gradient and BuildMesh.
        Evening->gradient = PlanetAtmosphere::Evening(scheme);
        Evening->BuildMesh();
        HangVeils(*Evening, scheme);
    }
    if (Ridge) {
        Ridge->color = PlanetAtmosphere::HorizonColor(scheme);
        // A scheme that names no ridge leaves the sprite as it is, which after an earlier dressing
        // may be that of another scheme.
        if (!scheme.FarRidge.empty()) Ridge->sprite = Sprite::Load(scheme.FarRidge);
    }
    if (Foreland) Foreland->color = PlanetAtmosphere::ForelandColor(scheme);
    if (Glow) Glow->color = PlanetAtmosphere::SunGlow(scheme);
    if (Air) Air->Build(scheme);
    LightingManager::SetDarkness(scheme.DarknesKolor);
    KolorujPlanete();
    Log::Message("Koloruje " + std::to_string(Seed));
}

// Writes straight into the materials it finds by name, and OnDestroy does not undo that: the
// values stay until the next dressing sets them. A material that is not found is passed over.
void TloGenerator::KolorujPlanete() {
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    planet.TmapContrZiemia->tilemap->color = WybranaKolorystykaPlanet->KolorPlanety;
    for (const Ref<TilemapControl>& rock : {planet.TmapContrKamien, planet.TmapContrKamienNieRozw}) {
        if (rock) rock->tilemap->color = Color::White;
    }
    if (const Ref<Material> leaves = Assets::Find<Material>("Materials/Foliage")) leaves->values.Set("_LeafColor", WybranaKolorystykaPlanet->LeafColor);
    if (const Ref<Material> cave = Assets::Find<Material>("Materials/Cave")) cave->values.Set("_EveningColor", PlanetAtmosphere::HorizonColor(*WybranaKolorystykaPlanet));
    if (const Ref<Material> soil = Assets::Find<Material>("Materials/Ground")) {
        soil->values.Set("_SoilColor", WybranaKolorystykaPlanet->SoilColor);
        soil->values.Set("_DeepSoilColor", WybranaKolorystykaPlanet->DeepSoilColor);
    }
    if (const Ref<Material> rock = Assets::Find<Material>("Materials/Rock")) {
        constexpr float Shared = 0.6f;   // it belongs to the deep soil around it
        Color deep = WybranaKolorystykaPlanet->DeepSoilColor;
        // Only the alpha is lowered, from 1 to 0.6 for instance, and both tones get the same
        // colour, so the rock takes no gradient from them.
        deep.a *= Shared;
        for (const char* tone : {"_SoilColor", "_DeepSoilColor"}) rock->values.Set(tone, deep);
    }
    planet.TileDrugiPlan->color = WybranaKolorystykaPlanet->KolorPlanetyZtylu;
    if (planet.TileDrugiPlanMaska) planet.TileDrugiPlanMaska->color = WybranaKolorystykaPlanet->KolorPlanetyZtylu;
    // Raised last, so that listeners find the tilemaps and materials already in their new colours.
    Actions::ZmianaKoloruZiemi.Raise(WybranaKolorystykaPlanet->KolorPlanety);
}

// If Koluruj never met a camera there is no former colour, and the background is left alone.
void TloGenerator::OnDestroy() {
    const Ref<Camera> camera = Camera::Main();
    if (formerBackground && camera) camera->background = *formerBackground;
}

// --- Sun, planets, and what else tells one world from another

static uint32_t OwnSky(int seed, const KolorystykaPlanet& scheme) {
    // Mixing after each letter makes their order count, and the name keeps two schemes with the
    // same seed apart. HangFarThings and the stars both start from this value.
    uint32_t own = SkyHash::Mix(static_cast<uint32_t>(seed));
    for (char letter : scheme.name) own = SkyHash::Mix(own ^ static_cast<uint32_t>(letter));
    return own;
}

// Turns two hash values from 0 to 1 into a shift from -1 to 1 times the limit: 0.75 becomes 0.5,
// or 7 units at a limit of 14. It adds to the present position, so it belongs on a fresh copy,
// once.
static void Shift(const Ref<Object>& thing, Vector2 atMost, uint32_t own) {
    const Vector2 by(2 * SkyHash::Random01(own) - 1, 2 * SkyHash::Random01(SkyHash::Mix(own)) - 1);
    thing->SetLocalPosition(thing->LocalPosition() + Vector3(by.x * atMost.x, by.y * atMost.y));
}

void TloGenerator::HangFarThings() {
    constexpr float Pale = 0.55f;   // how little of the light what is far away takes
    constexpr float Wide = 20;      // what is larger spans the sky and stays where it is
    const uint32_t own = OwnSky(Seed, *WybranaKolorystykaPlanet);   // no two worlds have them at the same places
    for (const Ref<Object>& one : std::exchange(farThings, {})) Destroy(one);
    if (!Far) return;
    SeededRandom random(Seed);
    float aside = 0;   // what comes after the planet keeps clear of it
    // Copies one of the choices below Far, or gives null without drawing a number if there are
    // none. Calls share the generator and aside, so their order decides both the picks and the
    // places.
    auto hang = [&](const std::vector<Ref<Object>>& choice) -> Ref<Object> {
        if (choice.empty()) return nullptr;
        const Ref<Object> made = Copy(choice[static_cast<size_t>(random.Range(0, static_cast<int>(choice.size())))], Far);
        if (const Ref<Object> planet = made->FindChild("Planet")) {
            Shift(planet, {14, 5}, own);
            // A planet that ended up left of the middle sends the next small thing 70 units to the
            // right. On the right side it leaves aside at 0.
            if (planet->LocalPosition().x < 0) aside = 70;
        } else if (made->LocalScale().x < Wide) {
            made->SetLocalPosition(made->LocalPosition() + Vector3(aside, 0));
            Shift(made, {24, 9}, SkyHash::Mix(own));
        }
        for (const Ref<SpriteRenderer>& picture : made->GetAllBelow<SpriteRenderer>()) picture->object->GetOrAdd<DrawnTogether>();
        farThings.push_back(made);
        return made;
    };
    // Has to be hung before the sights, as only a planet hung earlier can push them aside.
    const Ref<Object> sky = hang(WybranaKolorystykaPlanet->FarSkies);
    const Ref<SpriteRenderer> sun = sky ? sky->GetBelow<SpriteRenderer>() : nullptr;   // comes first
    // Without a sun the glow stays where it was.
    if (Glow && sun) Glow->object->GetOrAdd<DrawnTogether>()->MoveTo(sun->object->LocalPosition());
    const Ref<SO_SetPlanety> preset = Preset();
    const Ref<Object> sight = preset ? hang(preset->FarSights) : nullptr;
    if (Ridge) {   // each planet has another part of it in view
        const Vector3 place = Ridge->object->LocalPosition();
        // Replaces x instead of adding to it, so repeated dressing does not let the hills drift. A
        // sample of 0.75 puts them at 225, within 450 to either side.
        Ridge->object->SetLocalPosition({(static_cast<float>(random.Sample()) - 0.5f) * 900, place.y, place.z});
    }
    if (!sight) return;
    // A channel of 0.2 on the horizon becomes 0.64, so distant things are tinted only lightly. The
    // pictures are fresh copies, so the tint does not build up from one dressing to the next.
    const Color light = Lerp(PlanetAtmosphere::HorizonColor(*WybranaKolorystykaPlanet), Color(1, 1, 1), Pale);
    for (const Ref<SpriteRenderer>& picture : sight->GetAllBelow<SpriteRenderer>()) picture->color = picture->color * light;
}

// --- Stars

void TloGenerator::ConfigurePresetStars() {
    // The field is made once, then hidden or set up anew; a planet without stars only switches it
    // off.
    const Ref<SO_SetPlanety> preset = Preset();
    if (!preset || !preset->GenerujGwiazdyWTle) {
        if (planetStarfield) planetStarfield->object->SetActive(false);
        return;
    }
    if (!starAppearanceSource || !ParentDoZespolowania) return Log::Warning("Gwiazdy w tle: brak źródła wyglądu lub warstwy paralaksy.");
    if (!planetStarfield) {
        Ref<Object> field = Object::Create("Planet Starfield", object);
        // Switched off while it is being set up, so that it does not start before Configure has
        // given it a source, a camera and a layer.
        field->SetActive(false);
        planetStarfield = field->Add<CameraStarfield>();
        planetStarfield->starCount = 512;            // while he arrives; in play the nearer half of them is seen
        planetStarfield->sizeRange = {1.3f, 4.8f};     // world units
        planetStarfield->dimColor = {0.85f, 0.86f, 1, 0.95f};
        // Shares of half the view, measured from its middle: a star is invisible at -0.1, at half
        // strength at 0.1 and in full from 0.3 up.
        planetStarfield->haze = {-0.1f, 0.3f};         // none before the evening's glow
    }
    planetStarfield->pattern = OwnSky(Seed, *WybranaKolorystykaPlanet);
    planetStarfield->Configure(starAppearanceSource, MyFunctionSkr->WorldCamera(), ParentDoZespolowania);
    planetStarfield->object->SetActive(true);
}

// --- The far city waits until the view rests, for it costs a frame

Routine TloGenerator::GeneratePresetCity() {
    constexpr double Soonest = 1, Latest = 3;   // s of real time
    constexpr float Rest = 0.2f;
    // Held here because the wait lasts many frames, during which the planet or the camera may go;
    // both are checked again after each frame.
    const Ref<GeneratorPlanety> planet = Place_Manager::instance->generatorPlanety;
    const Ref<SO_SetPlanety> preset = planet->UstawieniePlanety;
    if (!preset || !preset->CzyGenerowacMiastoWTle(planet->Seed) || !preset->UstawieniaMiasta) co_return;
    const Ref<PlanetBackgroundCityPreset> city = preset->UstawieniaMiasta;
    if (!city->BackgroundShader || city->Buildings.empty()) {
        Log::Error("Miasto w tle: preset wymaga sprite'ów i shadera.", city.get());
        co_return;
    }
    const Ref<Camera> camera = MyFunctionSkr->WorldCamera();
    const double begin = Time::RealNow();
    float settled = 0;
    // Goes on for at least 1 s and until the camera has been still for 0.2 s, but never starts
    // another frame after 3 s. A camera that stops at 0.5 s still waits for the full second. Real
    // time keeps this independent of the game's clock.
    for (Vector3 last = camera->object->Position(); Time::RealNow() - begin < Latest && (Time::RealNow() - begin < Soonest || settled < Rest);) {
        co_await NextFrame();
        if (!planet || !camera) co_return;
        const Vector3 now = camera->object->Position();
        // The square of 0.01 units: a larger step within one frame starts the count of rest again
        // from zero.
        settled = (now - last).LengthSquared() < 0.0001f ? settled + Time::RealDelta() : 0;
        last = now;
    }
    GenerujBackgroundCity(planet, city->CreateSettings(planet->WygenerowanyTypPlanety, planet->Seed), city->Buildings, city->BackgroundShader);
}

Ref<PlanetBackgroundGenerator> TloGenerator::GenerujBackgroundCity(const Ref<GeneratorPlanety>& planet, const PlanetBackgroundSettings& settings,
                                                                   const std::vector<PlanetBackgroundBuilding>& buildings, const Ref<Shader>& shader) {
    // One generator per planet object, reused by later calls. Its scheme and seed come from the
    // planet itself, so a test scheme in WybranaKolorystykaPlanet does not reach the city.
    Ref<PlanetBackgroundGenerator> scenery = planet->object->GetOrAdd<PlanetBackgroundGenerator>();
    scenery->Generate(planet, planet->UstawieniePlanety->GetKolorystykaPlanet(planet->Seed), planet->Seed, settings, buildings, shader, MyFunctionSkr, Backdrop());
    return scenery;
}
