#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/flow/startup/TermsOfUse.h"
#include "game/places/Bibl_SetPlanet.h"
#include "tests/game/players/Gear.h"
#include "tests/game/players/KeenHands.h"
#include "tests/game/players/PlayDiary.h"
#include "tests/support/Way.h"

// The zone's planets on which enemies live. What closes a zone is another fight.
static std::vector<Shared<SetMiejsca>> PlanetsOf(int zone) {
    std::vector<Shared<SetMiejsca>> planets = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(zone).SetyMiejsc;
    std::erase_if(planets, [](const Shared<SetMiejsca>& one) { return one->IsMiningPlanet || one->OstaniWArea || one->rodzajMiejsca > RodzajMiejsca::Rodzaj::Planeta; });
    return planets;
}

static void LandOn(Play& play, int zone, int seed, bool equipped) {
    const std::vector<Shared<SetMiejsca>> planets = PlanetsOf(zone);
    const int before = seed % static_cast<int>(planets.size());
    ReachZone(zone, before);
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    saved.Stage = before;
    saved.SeedSwiata = seed;
    equipped ? WinPerks(before) : Equip(zone, before);
    auto place = Shared<Dane_O_Miejscu>::New();
    place->setMiejsca = planets[static_cast<size_t>(before)];
    place->Seed = place->setMiejsca->SeedMiejsca;
    place->NamePlanety = "Asteroida" + std::to_string(place->Seed);
    EXPECT_TRUE(Launch(play, place) && StepOut(play)) << "zone " << zone;
}

// The least life that he had on one visit, in percent. 0: he fell. `lost` is what each kind of enemy took.
static int LeastLife(Player player, int zone, int seed, std::map<std::string, float>& lost) {
    auto [with, options] = HardwareCalled(ChosenDevice());
    options.seed = static_cast<uint32_t>(seed);
    Play play("", options);
    LegalConsentService::AcceptCurrentTerms();
    const bool later = TakeLaterGame(zone);
    EXPECT_TRUE(BeginAboard(play));
    LandOn(play, zone, seed, later);
    KeenHands hands(static_cast<unsigned>(seed), with, Setting("KEEN_CLUMSY", 0) != 0);
    PlayDiary diary;
    int least = 100;
    constexpr int Longest = 240 * 60;   // frames; the air lasts less
    for (int frame = 0; frame < Longest && least > 0 && Scenes::IsLoaded("Planeta"); ++frame) {
        hands.Move(player);
        play.Frame();
        diary.Watch(hands);
        const Ref<Life> life = Captain() ? Captain()->Get<Life>() : nullptr;
        if (life) least = std::min(least, 100 * life->LifeT / life->Full());
        if (MyFunction::Shared()->PlayerIsDead) least = 0;
    }
    constexpr std::string_view Lost = "lost to ";
    for (const auto& [what, much] : diary.sum) {
        if (what.starts_with(Lost)) lost[what.substr(Lost.size())] += much;
    }
    return least;
}

// The median of a few visits. KEEN_ZONE, KEEN_DEVICE (mouse or upright), KEEN_VISITS, KEEN_SEED, the first one's, and KEEN_CLUMSY choose others:
// tools/players puts these lines into docs/balance.md, tools/visits shows them at once, and who took his life.
static int Visit(Player player) {
    const int zone = Setting("KEEN_ZONE", 5), visits = Setting("KEEN_VISITS", 3), first = Setting("KEEN_SEED", 1);
    std::vector<int> least;
    std::map<std::string, float> lost;
    for (int seed = first; seed < first + visits; ++seed) least.push_back(LeastLife(player, zone, seed, lost));
    std::ranges::sort(least);
    const int median = least[least.size() / 2];
    std::printf("least life %d, fell %d, lost to:", median, static_cast<int>(std::ranges::count(least, 0)));
    for (const auto& [enemy, much] : lost) std::printf(" %s %.0f,", enemy.c_str(), much);
    std::printf("\n");
    return median;
}

TEST(Landings, TakeHalfTheLifeOfWhoDoesNothing) { EXPECT_LE(Visit(Player::Idle), 50); }
TEST(Landings, AreSurvivedByWhoPlays) { EXPECT_GT(Visit(Player::Keen), 0); }
