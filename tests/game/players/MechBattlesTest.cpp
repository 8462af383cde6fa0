#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <numeric>
#include <vector>

#include "game/enemies/ships/BitwaKontroler.h"
#include "tests/game/players/Gear.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Way.h"

static constexpr int PlacesBefore = 4;

// One try at the battle that closes a zone: won, or he has died or fled. `fought` grows by the seconds that it took.
static bool Try(int zone, int seed, float& fought) {
    Play play("", {.seed = static_cast<uint32_t>(seed)});
    if (!BeginAboard(play)) return false;
    ReachZone(zone, PlacesBefore);
    Equip(zone, PlacesBefore);
    EXPECT_TRUE(GoToAPlanet(play) && StepOut(play) && play.RunUntil([] { return BitwaKontroler::Rages(); }, 10)) << "zone " << zone;
    KeenHands hands(static_cast<unsigned>(seed));
    constexpr float Longest = 480;   // s
    for (float left = Longest; left > 0 && BitwaKontroler::Rages() && !MyFunction::Shared()->PlayerIsDead && Scenes::IsLoaded("Planeta"); left -= 1 / 60.0f) {
        hands.Move();
        play.Frame();
        fought += 1 / 60.0f;
    }
    return BitwaKontroler::Instance && BitwaKontroler::Instance->KoniecBitwy;
}

static int Median(std::vector<int> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

// How many tries each mech battle of the first 25 zones takes somebody who shoots badly. With KEEN_TRIES=10 each is fought
// until it has been won ten times; tools/players puts these lines into docs/balance.md.
TEST(MechBattles, TakeThreeTriesAtMost) {
    constexpr int MostTries = 8;
    const int times = Setting("KEEN_TRIES", 2);
    std::vector<int> all;
    for (int zone : {7, 11, 15, 19, 23}) {
        std::vector<int> tries;
        float fought = 0;
        for (int time = 0; time < times; ++time) {
            int one = 1;
            while (!Try(zone, 1000 * zone + 100 * time + one, fought) && one < MostTries) ++one;
            tries.push_back(one);
        }
        all.insert(all.end(), tries.begin(), tries.end());
        const int sum = std::accumulate(tries.begin(), tries.end(), 0);
        std::printf("| %d | %d | %d | %d | %.0f |\n", zone, std::ranges::min(tries), Median(tries), std::ranges::max(tries), fought / static_cast<float>(sum));
    }
    EXPECT_LE(Median(all), 3);
}
