#pragma once

#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/sky/planet/PlanetBackgroundSettings.h"

class CameraStarfield;
class GeneratorPlanety;
class GradientMesh;
class KolorystykaPlanet;
class MyFunction;
class Parallaxa;
class ParticleSystem;
class PlanetAir;
class PlanetBackgroundGenerator;
class PlanetNebula;
class Shader;
class SpriteRenderer;

// A patch of the sky: a soft gradient, or the flat picture that stands in for it.
class KolorPlacka : public Component {
public:
    Ref<GradientMesh> gradientMesh;
    Ref<SpriteRenderer> placek;
};

// Dresses what lies behind a planet in the colours of its scheme: patches of sky with glowing clouds, lights, stars, and,
// once the view rests, far hills with a city. The same planet always has the same sky.
class TloGenerator : public Component {
public:
    static inline Ref<TloGenerator> instance;

    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> ParentDoZespolowania;          // the sky's layer, with a Parallaxa
    Ref<Object> PlackiDoZespmolowania;         // template of a patch, with a KolorPlacka
    Ref<Object> PrefabLightSprite;             // template of a light
    Ref<ParticleSystem> starAppearanceSource;  // how a star looks
    Ref<Object> Far;                           // so far away that it keeps its size on the screen
    Ref<SpriteRenderer> Ridge;                 // the farthest hills, on each planet
    Ref<SpriteRenderer> Foreland;              // low ones before them
    Ref<SpriteRenderer> Glow;                  // of the air around the sun
    Ref<GradientMesh> Evening;                 // from the horizon up, before the clouds
    Ref<PlanetAir> Air;                        // around the planet while he arrives

    std::vector<Ref<KolorPlacka>> ZespoleonePlacki;
    std::vector<Ref<PlanetNebula>> nebulae;    // one a patch, if the planet has any
    std::vector<Ref<Object>> LightSprajtyZesp;
    Ref<KolorystykaPlanet> WybranaKolorystykaPlanet;
    int Seed = 0;

    void Generuj();                            // for the planet that is visited
    void GenerujRandomSeed();                  // for developers: the next one of its skies
    void GenerujTestowy(const Ref<KolorystykaPlanet>& kolorystykaPlanet);
    void GenerujTestowy(const Ref<KolorystykaPlanet>& kolorystykaPlanet, int seed);
    Ref<PlanetBackgroundGenerator> GenerujBackgroundCity(const Ref<GeneratorPlanety>& planet, const PlanetBackgroundSettings& settings,
                                                         const std::vector<PlanetBackgroundBuilding>& buildings, const Ref<Shader>& shader);

    // --- The steps
    void SpamujPlackiWTle(int Ile, int seed);
    void SpamujLightSprajty();
    void Koluruj();
    void HangFarThings();
    void KolorujPlanete();
    void ConfigurePresetStars();
    // Of these places, so many that lie that far apart; fewer when there is no room.
    static std::vector<Vector3> WyolosujPozycje(std::vector<Vector3> Pozycje, int liczbaPozycji, float minimalnaOdleglosc, int seed);

    void OnCreate() { instance = this; }
    void OnDestroy();

private:
    void Dress();
    Routine GeneratePresetCity();
    Ref<Parallaxa> Backdrop() const;
    Ref<CameraStarfield> planetStarfield;
    RoutineHandle presetCityRoutine;
    std::vector<Ref<Object>> farThings;
    std::optional<Color> formerBackground;     // of the camera, before this place
};
