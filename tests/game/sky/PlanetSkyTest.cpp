/*
 * Lands on planets of a chosen shape and seed, or feeds hand-made ground to the hill and city
 * makers, and checks what then lies behind the captain. The landing tests go the game's whole way:
 * aboard, launch, step out. The profile tests need no Play, as they work on plain lists of
 * heights. Shape and seed together decide what a planet gets, so a test that depends on a feature
 * has to pass both on unchanged.
 */
#include <gtest/gtest.h>

#include <set>
#include <span>

#include "engine/physics/Body.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/water/PlanetWater.h"
#include "game/scenery/Parallaxa.h"
#include "game/sky/planet/PlanetBackgroundCity.h"
#include "game/sky/planet/PlanetBackgroundGenerator.h"
#include "game/sky/planet/TloGenerator.h"
#include "game/sky/space/PlanetNebula.h"
#include "tests/support/Way.h"

using Shape = SO_SetPlanety::TypPlanety;

static bool LandOn(Play& play, Shape shape, int seed) {
    // These overrides are static and outlive the Play, so they are set only for the launch.
    PlanetGenerationDebugOverrides::ForceShape = true;
    PlanetGenerationDebugOverrides::ForcedShape = shape;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Sky";
    place->Seed = seed;
    // The holder must exist before the set is written through it.
    place->setMiejsca = New;
    place->setMiejsca->WybranySetPlanety = Assets::Find<SO_SetPlanety>("Planets/Lands");
    // The launch is tried only if the game began. A failure is kept in the variable instead of
    // returning at once, so that the override below is still taken back.
    bool landed = BeginAboard(play) && Launch(play, place);
    if (landed) play.Find("Planet enemies")->SetActive(false);
    PlanetGenerationDebugOverrides::ForceShape = false;
    return landed && StepOut(play);
}

// Air and clouds lie over a planet that is seen whole. None of it may stay before his eyes.
TEST(PlanetSky, AirIsGoneOnceHeHasLanded) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    // Counts what is really drawn: a renderer that is forced off or not visible is no veil.
    auto veils = [&] {
        return std::ranges::count_if(play.Find("Sky/Air")->GetAllBelow<Renderer>(), [](const Ref<Renderer>& one) { return !one->forceOff && one->Visible(); });
    };
    // First proves that there is air to lose. Without this, the zero after landing would also hold
    // for a sky that never had any.
    EXPECT_TRUE(play.RunUntil([&] { return veils() > 3; }, 3));
    ASSERT_TRUE(StepOut(play));
    play.Run(2);
    EXPECT_EQ(veils(), 0);
    // The automatic zoom is switched off first, so that it doesn't compete with the wide view
    // asked for next.
    MyFunction::Shared()->WylaczZoomToFitTarget();
    MyFunction::Shared()->KamNewZoom(30, 0.1f);
    play.Run(1);
    EXPECT_EQ(veils(), 0) << "nor does it come back over the holes that he has dug";
    // A Ref turns false once its target is gone, so it can tell whether the mesh went together
    // with its object.
    const Ref<Mesh> drawn = play.Find("Sky/Air")->Get<MeshRenderer>()->mesh;
    EXPECT_TRUE(drawn);
    DestroyNow(play.Find("Sky/Air"));
    EXPECT_FALSE(drawn) << "it takes half a megabyte";
}

// One picture for each colour scheme, over all families of shapes.
TEST(PlanetSky, EveryPlanetHasItsOwn) {
    const std::vector<std::pair<const char*, Shape>> planets = {
        {"Dusk", Shape::Okragla}, {"Ember", Shape::Landscape}, {"Ice", Shape::LandscapeGory}, {"Clay", Shape::LandscapeDolina},
        {"Lagoon", Shape::Pierscien}, {"Rose", Shape::AsteroidaNieregularna}, {"Amber", Shape::Landscape}, {"Deep", Shape::Polksiezyc}};
    std::set<std::string> looks;
    int seed = 11;
    for (const auto& [colors, shape] : planets) {
        SCOPED_TRACE(colors);
        // A new game for each planet, so that nothing of the one before is left in the scene.
        Play play;
        ASSERT_TRUE(LandOn(play, shape, ++seed));
        TloGenerator& sky = *TloGenerator::instance;
        auto scheme = Assets::Find<KolorystykaPlanet>(std::string("Planets/Colors/") + colors);
        ASSERT_TRUE(scheme);
        sky.GenerujTestowy(scheme, seed);
        // One nebula for each gradient colour of the scheme that was just put in.
        EXPECT_EQ(sky.nebulae.size(), scheme->KoloryGradientowWTle.size());
        GeneratorPlanety& planet = *GeneratorPlanety::instance;
        const Ref<PlanetBackgroundCityPreset>& city = planet.UstawieniePlanety->UstawieniaMiasta;
        const PlanetBackgroundSettings settings = city->CreateSettings(planet.WygenerowanyTypPlanety, planet.Seed);
        Ref<PlanetBackgroundGenerator> hills = planet.object->GetOrAdd<PlanetBackgroundGenerator>();
        // May be called again on the same generator: the second call with the same seed must come
        // to the same fingerprint.
        auto generate = [&](int with) {
            hills->Generate(&planet, scheme, with, settings, city->Buildings, city->BackgroundShader, MyFunction::Shared(), sky.ParentDoZespolowania->Get<Parallaxa>());
            return hills->Fingerprint;
        };
        const std::string look = generate(planet.Seed);
        EXPECT_EQ(generate(planet.Seed), look);
        // Two planets with equal fingerprints would leave the set smaller than the list, which the
        // last check notices.
        looks.insert(look);
        EXPECT_GT(hills->BuildingCount, 5);
        EXPECT_FALSE(planet.TileDrugiPlan->object->Get<Renderer>()->Enabled()) << "the wall gives way to the view";
        EXPECT_TRUE(planet.TileDrugiPlanMaska->object->Get<Renderer>()->Enabled()) << "but not in holes";
        play.Run(2.5f);
        play.Picture(std::string("sky-") + colors);
    }
    EXPECT_EQ(looks.size(), planets.size());
}

// From the floor of a deep valley as from a peak.
TEST(PlanetSky, HillsLeaveTheSkyInView) {
    GroundProfile surface;
    surface.step = 0.25f;
    // One degree for each step of 0.25, so 360 samples make 90 units. The valley floors lie at 45
    // and 135 with height -30, the peak between them at 90 with height 30.
    for (int i = 0; i < 720; ++i) surface.heights.push_back(30 * std::cos(static_cast<float>(i) * Pi / 180));   // 90 from peak to peak
    constexpr float Above = 3.5f, HalfView = 7;
    for (int seed = 1; seed < 20; ++seed) {
        PlanetBackgroundLayerSettings layer;
        layer.HeightOffset = Above;
        GroundProfile hills = surface.Variant(seed, layer);
        hills.LeaveSky(surface, Above);
        // From the floor at -30 the hills must stay below -23, and from the peak at 30 below 37.
        for (float x : {45.0f, 90.0f, 135.0f}) EXPECT_LT(hills.At(x), surface.At(x) + HalfView) << "at " << x << " with seed " << seed;
        // Samples 100 to 219, that is 25 to 54.75 units, lie around the first valley floor. Hills
        // cut down to a flat line would fail here.
        const auto [low, high] = std::ranges::minmax(std::span(hills.heights).subspan(100, 120));
        EXPECT_GT(high - low, 2) << "and they are still hills";
    }
}

// Buildings stand apart, on level ground, and never where the land is too steep.
TEST(PlanetSky, CitiesStandOnLevelGround) {
    GroundProfile ground;
    ground.step = 0.25f;
    // Gentle waves up to 75 units, then a slope that climbs 0.8 for each 0.25, or 3.2 for each
    // unit.
    for (int i = 0; i < 600; ++i) ground.heights.push_back(i < 300 ? std::sin(static_cast<float>(i) * 0.02f) : static_cast<float>(i - 300) * 0.8f);
    PlanetBackgroundBuilding house;
    house.Sprite = Sprite::Load("places/far-building-1");
    house.BaseLeft = house.VisualLeft = -1;
    house.BaseRight = house.VisualRight = 1;
    PlanetBackgroundLayerSettings settings;
    // The empty second building stands for an unfilled entry in the list and must not upset the
    // placing.
    const auto city = PlanetBackgroundCityGenerator::Place(ground, {house, {}}, settings, 1, 5, 1, {});
    ASSERT_GT(city.size(), 3u);
    for (const auto& one : city) {
        EXPECT_LT(one.X, 80);
        for (const auto& other : city) {
            // Which of the two stands on the left isn't known, so a gap on either side will do.
            if (&one != &other) EXPECT_TRUE(one.Left >= other.Right + 1.69f || other.Left >= one.Right + 1.69f);
        }
        // Placing also levels the ground it was given: across a house 2 wide the wave alone could
        // rise by up to 0.16, far more than the 0.001 allowed.
        for (float x = one.X - 1; x <= one.X + 1; x += 0.25f) EXPECT_NEAR(ground.heights[static_cast<size_t>(x / 0.25f)], one.GroundY, 0.001f);
    }
    // With 0 instead of 1 after the settings, not a single building is placed.
    EXPECT_TRUE(PlanetBackgroundCityGenerator::Place(ground, {house}, settings, 0, 5, 1, {}).empty());
}

// He falls in, splashes, comes up again and floats.
TEST(PlanetWater, CarriesTheCaptain) {
    Play play;
    // Not every seed need give a valley its water, so the first that does is looked for. The
    // landing must then use that same seed.
    int seed = 1;
    float level;
    const PlanetWaterSettings& settings = Assets::Find<SO_SetPlanety>("Planets/Lands")->UstawieniaWody;
    while (!settings.TryChoose(static_cast<int>(Shape::LandscapeDolina), seed, level)) ++seed;
    ASSERT_TRUE(LandOn(play, Shape::LandscapeDolina, seed));
    Ref<PlanetWater> water = play.FindA<PlanetWater>();
    ASSERT_TRUE(water);
    EXPECT_FALSE(settings.TryChoose(static_cast<int>(Shape::Okragla), seed, level));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->Get<CzyWylaczycGrawitacje>()->SetEnabled(false);   // over a deep lake his jets would hold him in the air
    captain->Get<Body>()->gravityScale = 1;
    water->object->SetPosition(water->object->Position() + Vector3(0, 8, 0));   // lakes fill caves and pits; here it has the whole valley
    // He starts 6 above the surface, higher than the limit of 4 below.
    captain->SetPosition({water->object->Position().x, water->SurfaceY() + 6, 0});
    float highest = -100;
    // The fall and the first plunge are left out of the measuring, or the height he started from
    // would count as a leap. The three seconds after it are what counts.
    play.Run(2);
    for (int i = 0; i < 30; ++i) {
        play.Run(0.1f);
        highest = std::max(highest, captain->Position().y - water->SurfaceY());
    }
    play.Picture("planet-water");
    EXPECT_LT(highest, 4) << "it doesn't throw him out";
}
