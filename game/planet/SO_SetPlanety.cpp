/*
 * Turns a planet preset and a seed into concrete choices: shape, radius, colours, and whether a
 * far city or outposts appear. Each choice makes a fresh generator from the seed, so the getters
 * share no random state and can be called in any order. AfterRead first brings the authored
 * numbers into range.
 */
#include "game/planet/SO_SetPlanety.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/outposts/PlanetOutpostSystem.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlayerData.h"
#include "game/sky/planet/PlanetBackgroundCity.h"

DESCRIBE_ENUM(SO_SetPlanety::TypPlanety, Kwadratowa, Okragla, KilkaOkregow, Landscape, Pierscien, Polksiezyc, AsteroidaNieregularna,
              LandscapeGory, PlanetaZKraterami, LandscapeDolina)
DESCRIBE(SO_SetPlanety::ComposePref, Prefab, IleNaPlanecieMinMa)
DESCRIBE(SO_SetPlanety, GridSize, RadiousMinMax, JakieMogaSieWylosowac, JakiTypPlanety, SO_TilesNoiseZiemi, SO_TilesNoiseKamienie,
         So_TileDrugiePlan, JakieMogaBycKolorystkiPlanety, KolorystykaPlanet, Rosliny, ObiektyWPlanecie, WygenFontanne, FontannaPrefab,
         GenerujDomki, SzansaDomkow, UstawieniaDomkow, IkonkaNaMapie, crescentOnMap, GenerujGwiazdyWTle, GenerujMglawiceWTle, SkalaMglawicy, JasnoscMglawicy,
         MiekkoscMglawicy, GenerujMiastoWTle, GenerujWode, UstawieniaWody, SzansaMiastaWTle, UstawieniaMiasta, WplywAtmosferyNaMiasto, NasycenieAtmosfery, FarSights)

void SO_SetPlanety::AfterRead() {
    SzansaMiastaWTle = Clamp01(SzansaMiastaWTle);
    SzansaDomkow = Clamp01(SzansaDomkow);
    GridSize = {std::max(8, GridSize.x), std::max(8, GridSize.y)};
    auto [low, high] = std::minmax({RadiousMinMax.x, RadiousMinMax.y});
    // The pair may be authored in either order: {56, 36} becomes {36, 56}, and {1, 2} becomes {3,
    // 3}.
    RadiousMinMax = {std::max(3, low), std::max(3, high)};
}

// Picks by index, so adding, removing or reordering entries changes what an existing seed gives.
// IconOnMap calls this directly and so passes by the first-area rule in GetTypPlanety.
static SO_SetPlanety::TypPlanety Drawn(const SO_SetPlanety& preset, int seed) {
    const int n = static_cast<int>(preset.JakieMogaSieWylosowac.size());
    return n < 1 ? preset.JakiTypPlanety : preset.JakieMogaSieWylosowac[static_cast<size_t>(SeededRandom(seed).Range(0, n))];
}

SO_SetPlanety::TypPlanety SO_SetPlanety::GetTypPlanety(int Seed) const {
    // The player's current level decides, not the seed; without loaded player data the draw below
    // applies.
    if (DataCr::instance && DataCr::instance->InstDataKlas && DataCr::instance->InstDataKlas->Level == 1) return TypPlanety::Okragla;
    Log::Message("GetTypPlanety " + std::to_string(JakieMogaSieWylosowac.size()) + " Seed " + std::to_string(Seed));
    return Drawn(*this, Seed);
}

// The map also shows the next area, while he is still in the first one.
Ref<Object> SO_SetPlanety::IconOnMap(int Seed) const { return crescentOnMap && Drawn(*this, Seed) == TypPlanety::Polksiezyc ? crescentOnMap : IkonkaNaMapie; }

Ref<KolorystykaPlanet> SO_SetPlanety::GetKolorystykaPlanet(int Seed) const {
    int n = static_cast<int>(JakieMogaBycKolorystkiPlanety.size());
    if (n < 1) return KolorystykaPlanet;
    Log::Message("GetKolorystykaPlanet " + std::to_string(n) + " Seed " + std::to_string(Seed));
    return JakieMogaBycKolorystkiPlanety[static_cast<size_t>(SeededRandom(Seed).Range(0, n))];
}

int SO_SetPlanety::GetSizePlanety(int Seed) const {
    auto [low, high] = std::minmax({std::max(3, RadiousMinMax.x), std::max(3, RadiousMinMax.y)});
    // Equal bounds skip the draw, since a range without its upper end would be empty; {36, 56}
    // gives 36 to 55.
    return low < high ? SeededRandom(Seed).Range(low, high) : low;
}

bool SO_SetPlanety::CzyTypJestZaimplementowany(TypPlanety typ) {
    // The two bounds also turn away numbers cast to the enum from outside its list.
    return typ >= TypPlanety::Kwadratowa && typ <= TypPlanety::LandscapeDolina && typ != TypPlanety::PlanetaZKraterami;
}

bool SO_SetPlanety::WylosujWystapienie(float chance, int seed, int salt) {
    // Both ends are settled without a draw, so 0 never happens and 1 always does.
    if (chance <= 0) return false;
    if (chance >= 1) return true;
    // The salt gives each question its own draw from the same seed, so city and outposts don't
    // simply come together. Unsigned arithmetic lets large seeds wrap. Seed 2 with the city's
    // salt: 794 xor 269367 is 270125.
    uint32_t mixed = static_cast<uint32_t>(seed) * 397u ^ static_cast<uint32_t>(salt);
    return SeededRandom(static_cast<int32_t>(mixed)).Sample() < chance;
}

bool SO_SetPlanety::CzyGenerowacMiastoWTle(int seed) const { return GenerujMiastoWTle && WylosujWystapienie(SzansaMiastaWTle, seed, 269367); }
bool SO_SetPlanety::CzyGenerowacDomki(int seed) const { return GenerujDomki && WylosujWystapienie(SzansaDomkow, seed, 448553); }

int GeneratorPlanetClass::WielkoscPlanetyNaPodstawieSeeda(int Seed) { return SeededRandom(Seed).Range(12, 30); }
