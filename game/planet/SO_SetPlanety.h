#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "game/planet/water/PlanetWaterSettings.h"

class KolorystykaPlanet;
class OB_ObiektyZespamowane;
class Object;
class Place_Manager;
class PlanetBackgroundCityPreset;
class PlanetOutpostSettings;
class SO_TilesNoise;

// A family of planets. Every choice comes from a seed: the same seed gives the same planet.
class SO_SetPlanety : public Asset {
public:
    // Saved nowhere, but planets are made anew from preset and seed: numbers and order of lists stay.
    enum class TypPlanety {
        Kwadratowa,             // square
        Okragla,                // disc
        KilkaOkregow,           // several discs
        Landscape,              // flat land
        Pierscien,              // ring
        Polksiezyc,             // crescent
        AsteroidaNieregularna,  // irregular asteroid
        LandscapeGory,          // mountains
        PlanetaZKraterami,      // craters; comes out as a disc
        LandscapeDolina,        // a valley
    };
    struct ComposePref {
        Ref<Object> Prefab;             // template
        Cell IleNaPlanecieMinMa{2, 5};  // from x up to, but without, y of them
    };

    // --- Shape
    Cell GridSize{60, 60};              // cells of the place
    Cell RadiousMinMax{36, 56};         // world units; the larger one never comes out
    std::vector<TypPlanety> JakieMogaSieWylosowac;
    TypPlanety JakiTypPlanety = TypPlanety::Okragla;   // when the list is empty

    // --- Ground
    Ref<SO_TilesNoise> SO_TilesNoiseZiemi, SO_TilesNoiseKamienie, So_TileDrugiePlan;   // earth, rock, what is behind
    std::vector<Ref<::KolorystykaPlanet>> JakieMogaBycKolorystkiPlanety;
    Ref<::KolorystykaPlanet> KolorystykaPlanet;        // when the list is empty

    // --- In and on it
    std::vector<ComposePref> Rosliny;           // plants
    std::vector<ComposePref> ObiektyWPlanecie;  // in the ground
    bool WygenFontanne = false;                 // a fuel fountain, from the second area on
    Ref<Object> FontannaPrefab;
    bool GenerujDomki = false;                  // enemy outposts
    float SzansaDomkow = 1;                     // 0 to 1
    Ref<PlanetOutpostSettings> UstawieniaDomkow;

    // --- On the map and in the sky
    Ref<Object> IkonkaNaMapie;                  // template; without one no mining planet is made from it
    Ref<Object> crescentOnMap;                  // template; its icon if it is a crescent. None: as the others
    bool GenerujGwiazdyWTle = false, GenerujMglawiceWTle = false;              // stars, a nebula
    float SkalaMglawicy = 1, JasnoscMglawicy = 1, MiekkoscMglawicy = 3;        // the nebula's scale, brightness, softness
    bool GenerujMiastoWTle = false;                                            // a far city
    float SzansaMiastaWTle = 1;                                                // 0 to 1
    Ref<PlanetBackgroundCityPreset> UstawieniaMiasta;                          // how it is made
    float WplywAtmosferyNaMiasto = 0.8f, NasycenieAtmosfery = 0.8f;            // how much air tints it; how colourful air is

    std::vector<Ref<Object>> FarSights;                                        // templates: what hangs in the sky of this family; the seed chooses one

    // --- Water
    bool GenerujWode = false;
    PlanetWaterSettings UstawieniaWody;

    // --- What a seed chooses
    TypPlanety GetTypPlanety(int Seed) const;   // a disc in a game's first area
    Ref<Object> IconOnMap(int Seed) const;
    Ref<::KolorystykaPlanet> GetKolorystykaPlanet(int Seed) const;
    int GetSizePlanety(int Seed) const;         // radius in world units
    bool CzyGenerowacMiastoWTle(int seed) const;
    bool CzyGenerowacDomki(int seed) const;
    static bool CzyTypJestZaimplementowany(TypPlanety typ);
    static bool WylosujWystapienie(float chance, int seed, int salt);   // so many of a hundred seeds say yes

    // --- What grows on a new planet and lies in it; the registry keeps what shall come back
    Ref<Object> GetSavedObjectPrefab(const std::string& savedName) const;   // the template that saved games call so
    void GenerujRoslinyNaPlanecieF(Ref<Place_Manager> placeManager, int Seed, Ref<OB_ObiektyZespamowane> obiektyZapisywalne);
    void GenerujObiektyWPlanecieF(Ref<Place_Manager> placeManager, int Seed, Ref<OB_ObiektyZespamowane> obiektyZapisywalne);

    void AfterRead();                           // puts authored values into their ranges
};

// Planets without a preset.
class GeneratorPlanetClass {
public:
    static int WielkoscPlanetyNaPodstawieSeeda(int Seed);   // how large, 12 to 29
};
