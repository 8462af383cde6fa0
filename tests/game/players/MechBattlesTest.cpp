/*
 * Plays the battle that closes a zone with a simulated captain and measures how hard it is. Fight
 * starts a fresh game, prepares progress and gear, and drives frames until the battle is decided,
 * left or out of time. One test repeats fights until a win and limits the median of the tries, the
 * other counts how often an idle captain falls. Seeds come from zone and try, so each run uses the
 * same ones.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <numeric>
#include <vector>

#include "game/enemies/ships/BitwaKontroler.h"
#include "game/flow/startup/TermsOfUse.h"
#include "tests/game/players/Gear.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

struct Battle {
    bool won = false, fell = false;   // neither: he has fled, or it goes on
    float seconds = 0;
};

// One try at the battle that closes a zone.
static Battle Fight(Player player, int zone, int seed) {
    auto [with, options] = HardwareCalled(ChosenDevice());
    options.seed = static_cast<uint32_t>(seed);
    Play play("", options);
    LegalConsentService::AcceptCurrentTerms();
    EXPECT_TRUE(BeginAboard(play));
    constexpr int PlacesBefore = 4;
    ReachZone(zone, PlacesBefore);
    Equip(zone, PlacesBefore);
    // Each step needs the one before it. If one fails, the test goes on, and without a raging
    // battle the loop below ends at once, neither won nor fell.
    EXPECT_TRUE(GoToAPlanet(play) && StepOut(play) && play.RunUntil([] { return BitwaKontroler::Rages(); }, 10)) << "zone " << zone;
    KeenHands hands(static_cast<unsigned>(seed), with);
    Battle battle;
    constexpr float Longest = 480;
    for (; battle.seconds < Longest && BitwaKontroler::Rages() && !battle.fell && Scenes::IsLoaded("Planeta"); battle.seconds += 1 / 60.0f) {
        hands.Move(player);
        play.Frame();
        battle.fell = MyFunction::Shared()->PlayerIsDead;
    }
    battle.won = BitwaKontroler::Instance && BitwaKontroler::Instance->KoniecBitwy;
    return battle;
}

// Takes a copy, so the caller's order stays. An even count gives the upper middle: 2, 3, 5, 8
// gives 5. The list must not be empty.
static int Median(std::vector<int> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

static std::vector<int> ChosenZones() {
    const int zone = Setting("KEEN_ZONE", 0);
    return zone ? std::vector<int>{zone} : std::vector<int>{7, 11, 15, 19, 23};
}

// How many tries each mech battle of the first 25 zones takes somebody who shoots badly. With KEEN_TRIES=10 each is fought
// until it has been won ten times. KEEN_ZONE and KEEN_DEVICE choose others; tools/players puts these lines into docs/balance.md.
TEST(MechBattles, TakeThreeTriesAtMost) {
    constexpr int MostTries = 8;
    std::vector<int> all;
    for (int zone : ChosenZones()) {
        std::vector<int> tries;
        float seconds = 0;
        for (int time = 0; time < Setting("KEEN_TRIES", 2); ++time) {
            Battle last;
            int one = 0;
            while (!last.won && one < MostTries) {
                // Zone 7, second round, first try: 7000 + 100 + 1 = 7101. Eight tries fit between
                // two rounds, so no seed comes twice.
                last = Fight(Player::Keen, zone, 1000 * zone + 100 * time + ++one);
                seconds += last.seconds;
            }
            tries.push_back(one);
        }
        all.insert(all.end(), tries.begin(), tries.end());
        const int sum = std::accumulate(tries.begin(), tries.end(), 0);
        std::printf("zone %d: tries %d, %d, %d, %.0f s each\n", zone, std::ranges::min(tries), Median(tries), std::ranges::max(tries), seconds / static_cast<float>(sum));
    }
    EXPECT_LE(Median(all), 3);
}

TEST(MechBattles, AreLostByWhoDoesNothing) {
    int fell = 0, fights = 0;
    for (int zone : ChosenZones()) {
        for (int time = 0; time < Setting("KEEN_TRIES", 1); ++time, ++fights) fell += Fight(Player::Idle, zone, 1000 * zone + time).fell;
    }
    std::printf("fell %d of %d\n", fell, fights);
    // Whole division: of five fights, three must be lost.
    EXPECT_GT(fell, fights / 2);
}
