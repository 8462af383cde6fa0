/*
 * Rolls the places of an area from nothing but its number, so the same number yields the same
 * list. Totals of goods are shared out first, then the asteroids are built one by one, then even
 * areas get a pirate ship at the end. Random streams are seeded from the area or the place, and
 * the order of draws within a stream is part of the result. Callers get a copy of `AreaSetupT`,
 * which the next roll overwrites.
 */
#include "game/places/Bibl_SetPlanet.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/planet/SO_SetPlanety.h"

DESCRIBE_ENUM(RodzajMiejsca::Rodzaj, Asteroida, Planeta, StatekPiratowDestroy, StatekPirackiLabirynt, StatekPirackiAreny)
DESCRIBE(Bibl_SetPlanet, SetMojejPlanety, SetPierwszegoObszaru, ZestawPlanet, ZestawPlanetNiezamieszkanych, SetPlanetyZBosem, SetPlanetyZMechami,
         IkoStatkuKosmicznego, LiczbaZlozWodyNaPlanete)

// Seeds wrap, so that every area has its places.
static int32_t Wrapped(uint32_t seed) { return static_cast<int32_t>(seed); }

std::vector<int> Bibl_SetPlanet::Rozdziel(int Ilosc, int Grupy, int seed) {
    SeededRandom random(seed);
    std::vector<int> parts;
    int sum = 0;
    for (int i = 0; i < Grupy - 1; ++i) {
        // The upper bound is exclusive and holds back one for each group still to come. For 30 in
        // 3 groups the first draws from 0 to 28; if it takes 10, the second draws from 0 to 19.
        // With a total of 0 the bound stays at 1, so the draw gives 0.
        parts.push_back(random.Range(0, std::max(1, Ilosc - sum - (Grupy - 1 - i) + 1)));
        sum += parts.back();
    }
    // The last group takes the rest, so the parts add up to the total.
    parts.push_back(Ilosc - sum);
    return parts;
}

int Bibl_SetPlanet::LosujLiczbeZlozWody(int seedAreny, int indexPlanety) const {
    // The two bounds may be given in either order. Negative ones count as 0, and equal ones return
    // without a draw.
    auto [low, high] = std::minmax(LiczbaZlozWodyNaPlanete.x, LiczbaZlozWodyNaPlanete.y);
    int least = std::max(0, low);
    if (least >= high) return least;
    // It has a stream of its own, so asking for water doesn't move the draws of the area. The
    // product is unsigned because it may overflow, which would be undefined for a signed one.
    uint32_t seed = static_cast<uint32_t>(indexPlanety) * 16777619u + static_cast<uint32_t>(seedAreny) * 486187739u + 104729u;
    return SeededRandom(Wrapped(seed)).Range(least, high + 1);
}

// How many asteroids an area has. Odd ones from 5 on end with one that a boss or mechs hold.
static int CountAsteroids(int area) {
    // Areas 1 to 7 have 2, 1, 2, 3, 5, 4 and 5 asteroids.
    if (area == 1) return 2;
    if (area <= 4) return std::clamp(area - 1, 1, 3);
    return 4 + area % 2;
}

// Every draw counts, also those whose value nobody uses: the ones after them would move.
void Bibl_SetPlanet::LoasujZSeedenLiczbePlanetNaLewel(int Seed) {
    const int area = Seed, count = CountAsteroids(area);
    const bool odd = area % 2 != 0;
    SeededRandom random(Wrapped(static_cast<uint32_t>(area) - 1));
    random.Range(5, 5);
    const int seedlings = random.Range(10, 20);
    random.Range(0, 1);

    const std::vector<int> uranium = Rozdziel(30, count, area), fuel = Rozdziel(0, count, area);
    const std::vector<int> gems = Rozdziel(Engine::IsPhone() ? 40 : 0, count, area), seeds = Rozdziel(area > 5 ? seedlings : 0, count, area);

    AreaSetup& setup = AreaSetupT = {};
    for (int i = 0; i < count; ++i) {
        auto place = Shared<SetMiejsca>::New();
        const size_t at = static_cast<size_t>(i);
        const int presets = static_cast<int>(ZestawPlanet.size());
        // With five presets the pick is 0 to 7: 0, 1, 2 and 4 lead to index 1, and 3 leads to
        // index 0.
        int pick = random.Range(0, presets + 3);   // the second preset comes four times as often as the others
        place->WybranySetPlanety = ZestawPlanet.at(pick < 3 ? 1 : static_cast<size_t>(pick - 3));
        if (odd && area >= 5 && i == count - 1) {
            // Areas 7, 11, 15 and so on close with mechs; without such a preset the boss takes
            // over.
            place->IsMechFinale = IsMechFinaleArea(area) && SetPlanetyZMechami;
            place->WybranySetPlanety = place->IsMechFinale ? SetPlanetyZMechami : SetPlanetyZBosem;
        } else if (area == 1) {
            place->WybranySetPlanety = SetPierwszegoObszaru;
        }
        place->IndexIDWArea = i;
        // From here on the stream belongs to this place. What is left of it after the draws below
        // makes the next place's pick.
        random = SeededRandom(Wrapped(static_cast<uint32_t>(area) + static_cast<uint32_t>(i)));
        int meat = random.Range(10, 15);
        place->LiczbaRobali = place->IsMechFinale ? 0 : meat;

        std::vector<IleResourcow>& finds = *place->ZasobyDoZespamowania;
        if (int water = LosujLiczbeZlozWody(area, i)) finds.push_back({Zasoby::Water, water});
        if (seeds[at] >= 1) finds.push_back({Zasoby::NasionaRosliny1, seeds[at]});
        finds.push_back({Zasoby::Uranium, area >= 5 ? uranium[at] : 0});
        finds.push_back({Zasoby::Gems, gems[at]});
        finds.push_back({Zasoby::Fuel, fuel[at]});
        random.Range(0, 2);
        if (area >= 4) random.Range(0, 2);
        setup.SetyMiejsc.push_back(place);
    }
    if (!odd) {
        SeededRandom ship(area);
        ship.Range(1, 2);
        auto place = Shared<SetMiejsca>::New();
        place->rodzajMiejsca = ship.Range(1, 3) == 2 ? RodzajMiejsca::Rodzaj::StatekPiratowDestroy : RodzajMiejsca::Rodzaj::StatekPirackiAreny;
        setup.SetyMiejsc.push_back(place);
    }
    // Area 7 gives 700, 701 and so on. The map builds a place's name from this number and looks up
    // by it whether the place is taken.
    for (size_t i = 0; i < setup.SetyMiejsc.size(); ++i) setup.SetyMiejsc[i]->SeedMiejsca = Wrapped(100u * static_cast<uint32_t>(area) + static_cast<uint32_t>(i));
    setup.SetyMiejsc.back()->ZasobyDoZespamowania->push_back({Zasoby::BuildingTokens, 1});
    setup.SetyMiejsc.back()->OstaniWArea = true;
}

AreaSetup Bibl_SetPlanet::GetAreaSetup(int Ktory) {
    LoasujZSeedenLiczbePlanetNaLewel(Ktory);
    return AreaSetupT;
}
