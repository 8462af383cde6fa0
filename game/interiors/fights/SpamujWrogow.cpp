/*
 * Fills a ship with enemies from pool "P" when an action asks for it, inside from a composed list
 * and outside from a fixed set of templates. Both classes first give back what they released
 * before, then choose kinds and places with seeded random numbers, so the same input leads to the
 * same choice. The number is held down by the room left on the ship, and the finished list goes
 * out through OnSpawnedEnemys.
 */
#include "game/interiors/fights/SpamujWrogow.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/save/DataCr.h"

DESCRIBE(SpamujWrogow, bibl_Wrogow, OnSpawnedEnemys)
DESCRIBE(SpamujWrogowOutside, MyFunctionSkr, Wrogowie, OnSpawnedEnemys)

// Seeds of places reach two thousand million.
static int32_t PlaceSeed(int stage, int level) { return static_cast<int32_t>(static_cast<uint32_t>(stage) * 37u + static_cast<uint32_t>(level) * 1000u); }

static void TakeBack(std::vector<Ref<Object>>& enemies) {
    Pool* pool = Pools::Find("P");
    // The list is empty before the first enemy goes back, so nothing that happens during the
    // return meets a half-cleared list. Enemies already destroyed, or not from this pool, are
    // skipped.
    for (const Ref<Object>& enemy : std::exchange(enemies, {})) {
        if (enemy && pool && pool->Gave(enemy)) pool->GiveBack(enemy);
    }
}

static int SavedLevel() { return DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1; }

// How many more may be alive on a ship.
static int RoomOnShip(int level) { return std::max(0, Bibl_Wrogow::PobierzLimitAktywnychWrogowNaStatku(level) - Bibl_Wrogow::PobierzLiczbeAktywnychWrogow()); }

// --- Inside

void SpamujWrogow::OnEnable() {
    Actions::SpamujWrogow.Add(this, &SpamujWrogow::Spamuj);
    Actions::UsunZespamowanychWrogow.Add(this, &SpamujWrogow::UsunZespamowanyWrgoow);
}

void SpamujWrogow::OnDisable() {
    Actions::SpamujWrogow.Remove(this, &SpamujWrogow::Spamuj);
    Actions::UsunZespamowanychWrogow.Remove(this, &SpamujWrogow::UsunZespamowanyWrgoow);
}

void SpamujWrogow::UsunZespamowanyWrgoow() { TakeBack(ZespamowaniWrogowie); }

void SpamujWrogow::Spamuj(std::vector<Ref<Object>>& ListaPoz, int stage, int level) {
    constexpr float ToEachSide = 3;
    UsunZespamowanyWrgoow();
    const int playerLevel = SavedLevel();
    ListaWrogowDoZesp = bibl_Wrogow->WrogowieWyskZDrzwi(PlaceSeed(stage, level), playerLevel, 20 * playerLevel);
    const int composed = static_cast<int>(ListaWrogowDoZesp.size());
    // The smallest of three wins: 12 composed, a starting limit of 8 and room for 5 give 5.
    // Without points it is 0, and the random index below is never drawn from an empty list.
    const int count = ListaPoz.empty() ? 0 : std::min({composed, Bibl_Wrogow::PobierzLimitPoczatkowychWrogowNaStatku(playerLevel), RoomOnShip(playerLevel)});
    for (int i = 0; i < count; ++i) {
        // Each enemy has its own seed, so its place does not depend on how many draws came before
        // it.
        SeededRandom random(stage + i);
        const Ref<Object>& point = ListaPoz[static_cast<size_t>(random.Range(0, static_cast<int>(ListaPoz.size())))];
        // The root spreads the points evenly over the circle; just the x of the point is used, so
        // they stay at the height of the spawn point, up to 3 to either side.
        const float angle = random.Range(0.0f, 2 * Pi), aside = std::cos(angle) * std::sqrt(random.Range(0.0f, 1.0f));   // of a point in a circle
        ZespamowaniWrogowie.push_back(Pools::Get("P").Take(ListaWrogowDoZesp[static_cast<size_t>(i)].Szablon, point->Position() + Vector3(ToEachSide * aside, 0, 0)));
    }
    if (count < composed) Log::Message("Statek piracki: ograniczono poczatkowy spawn z " + std::to_string(composed) + " do " + std::to_string(count) + " wrogow.", this);
    OnSpawnedEnemys.Raise(ZespamowaniWrogowie);
}

// --- Outside

void SpamujWrogowOutside::OnEnable() {
    Actions::SpamujWrogowOutside.Add(this, &SpamujWrogowOutside::SpamujOutside);
    Actions::UsunZespamowanychWrogow.Add(this, &SpamujWrogowOutside::UsunZespamowanyWrgoow);
}

void SpamujWrogowOutside::OnDisable() {
    Actions::SpamujWrogowOutside.Remove(this, &SpamujWrogowOutside::SpamujOutside);
    Actions::UsunZespamowanychWrogow.Remove(this, &SpamujWrogowOutside::UsunZespamowanyWrgoow);
}

void SpamujWrogowOutside::UsunZespamowanyWrgoow() {
    // The shared list is cleared first, so it does not keep enemies that are back in the pool.
    MyFunctionSkr->EnemyListOutside.clear();
    TakeBack(ZespamowaniWrogowie);
}

void SpamujWrogowOutside::SpamujOutside(std::vector<Ref<Object>>& ListaPoz, int stage, int level) {
    UsunZespamowanyWrgoow();
    Log::Message("ListaSpamPozOUTSdie.Count: " + std::to_string(ListaPoz.size()), this);
    // The old enemies are gone by now, but OnSpawnedEnemys is not raised on this way out.
    if (ListaPoz.empty() || Wrogowie.empty()) return;
    const int reached = DataCr::instance ? DataCr::instance->InstDataKlas->Stage : 0;
    auto seed = static_cast<uint32_t>(PlaceSeed(stage, level));
    // Stage 3 with room for 5 gives 3 enemies; stage 0, or no save, gives none.
    for (int left = std::min(reached, RoomOnShip(SavedLevel())); left > 0; --left) {
        // The seed is unsigned, so counting up past the largest value wraps round. Kind is drawn
        // before point, and swapping the two would change what a seed gives.
        SeededRandom random(static_cast<int32_t>(seed++));
        const Ref<Object>& kind = Wrogowie[static_cast<size_t>(random.Range(0, static_cast<int>(Wrogowie.size())))];
        const Ref<Object>& point = ListaPoz[static_cast<size_t>(random.Range(0, static_cast<int>(ListaPoz.size())))];
        Ref<Object> enemy = Pools::Get("P").Take(kind, point->Position());
        std::erase(MyFunctionSkr->EnemyList, enemy);   // nobody inside waits for it
        MyFunctionSkr->EnemyListOutside.push_back(enemy);
        ZespamowaniWrogowie.push_back(enemy);
    }
    OnSpawnedEnemys.Raise(ZespamowaniWrogowie);
}
