#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/places/Bibl_SetPlanet.h"
#include "tests/game/players/Gear.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

// The zone's planets on which enemies live. What closes a zone is another fight.
static std::vector<Shared<SetMiejsca>> PlanetsOf(int zone) {
    std::vector<Shared<SetMiejsca>> planets = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(zone).SetyMiejsc;
    std::erase_if(planets, [](const Shared<SetMiejsca>& one) { return one->IsMiningPlanet || one->OstaniWArea || one->rodzajMiejsca > RodzajMiejsca::Rodzaj::Planeta; });
    return planets;
}

// With gear and a crew as test players have them by then.
static void LandOn(Play& play, int zone, int seed) {
    const std::vector<Shared<SetMiejsca>> planets = PlanetsOf(zone);
    const int before = seed % static_cast<int>(planets.size()), crew = 3 + zone / 2;
    ReachZone(zone, before);
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    saved.Stage = before;
    saved.SeedSwiata = seed;
    while (static_cast<int>(saved.DictMyZaloganci->size()) < crew) ZalogaManager::TrzoeNowegoZaloganta();
    Equip(zone, before);
    auto place = Shared<Dane_O_Miejscu>::New();
    place->setMiejsca = planets[static_cast<size_t>(before)];
    place->Seed = place->setMiejsca->SeedMiejsca;
    place->NamePlanety = "Asteroida" + std::to_string(place->Seed);
    EXPECT_TRUE(Launch(play, place) && StepOut(play)) << "zone " << zone;
}

enum class Player { Keen, Idle };   // the latter gets out and does nothing

// The least life that he had on one visit, in percent. 0: he fell.
static int LeastLife(Player player, const std::string& device, int zone, int seed) {
    const bool phone = device == "upright";
    Engine::Options options = phone ? UprightPhone() : Engine::Options();
    options.seed = static_cast<uint32_t>(seed);
    Play play("", options);
    LegalConsentService::AcceptCurrentTerms();
    EXPECT_TRUE(BeginAboard(play));
    LandOn(play, zone, seed);
    KeenHands hands(static_cast<unsigned>(seed), phone ? With::Finger : With::Mouse);
    int least = 100;
    constexpr int Longest = 240 * 60;   // frames; the air lasts less
    for (int frame = 0; frame < Longest && Scenes::IsLoaded("Planeta"); ++frame) {
        const bool inTheShuttle = Captain() && !Captain()->Active();   // it took him in: he gets out again
        if (player == Player::Keen || inTheShuttle) hands.Move();
        play.Frame();
        if (MyFunction::Shared()->PlayerIsDead) return 0;
        const Ref<Life> life = Captain() ? Captain()->Get<Life>() : nullptr;
        if (life) least = std::min(least, 100 * life->LifeT / life->Full());
    }
    return least;
}

// The median of a few visits. KEEN_ZONE, KEEN_DEVICE (mouse or upright) and KEEN_VISITS choose others: tools/players puts these
// lines into docs/balance.md.
static int Visit(Player player) {
    const char* chosen = std::getenv("KEEN_DEVICE");
    const std::string device = chosen ? chosen : "mouse";
    const int zone = Setting("KEEN_ZONE", 5), visits = Setting("KEEN_VISITS", 3);
    std::vector<int> least;
    for (int seed = 1; seed <= visits; ++seed) least.push_back(LeastLife(player, device, zone, seed));
    std::ranges::sort(least);
    const int median = least[least.size() / 2];
    std::printf("least life %d, fell %d\n", median, static_cast<int>(std::ranges::count(least, 0)));
    return median;
}

TEST(Landings, TakeHalfTheLifeOfWhoDoesNothing) { EXPECT_LE(Visit(Player::Idle), 50); }
TEST(Landings, AreSurvivedByWhoPlays) { EXPECT_GT(Visit(Player::Keen), 0); }
