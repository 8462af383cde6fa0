/*
 * Has Bibl_Wrogow choose enemies for ships, planets and bosses, and has doors let them out over
 * time. Library holds three sleeping objects as templates, Kind wraps one in an entry with its
 * limits and cost, and Count tallies a finished wave by template name. The wave tests fill a list,
 * generate and look at the result at once. The door tests need the clock, since there the player's
 * distance and the death of earlier enemies decide what comes next.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/fights/EnemyDoor.h"
#include "tests/support/Play.h"

namespace {

struct Library : Play {
    Bibl_Wrogow waves;
    std::vector<Ref<Object>> sources;
    Library() {
        for (const char* name : {"Crawler", "Runner", "Tower"}) {
            sources.push_back(Object::Create(name));
            sources.back()->SetActive(false);
        }
    }
    // A short form for entries: the template, how many at most, the level it starts from and its
    // cost, with the last value the same for whatever is made here.
    CompWroga Kind(size_t which, int most, int from, int cost) const { return {sources[which], most, from, cost, 0.1f}; }
    template <class List>
    std::map<std::string, int> Count(const List& wave) const {
        std::map<std::string, int> count;
        for (const auto& one : wave) ++count[one.Szablon->name];
        return count;
    }
};

}

TEST(EnemyWaves, RoomAboardGrowsWithTheLevel) {
    struct Case {
        int level, first, active;
    };
    // Both limits grow by 3 a level, from 25 and 35: level 5 gives 25 + 15 = 40 and 35 + 15 = 50.
    // Levels below 0 count as 0. At level 20 the sums would be 85 and 95, but the limits stop at
    // 60 and 80.
    for (Case c : {Case{-3, 25, 35}, Case{0, 25, 35}, Case{5, 40, 50}, Case{20, 60, 80}}) {
        EXPECT_EQ(Bibl_Wrogow::PobierzLimitPoczatkowychWrogowNaStatku(c.level), c.first);
        EXPECT_EQ(Bibl_Wrogow::PobierzLimitAktywnychWrogowNaStatku(c.level), c.active);
    }
}

TEST(EnemyWaves, KeepToBudgetLevelAndLimit) {
    Library play;
    Bibl_Wrogow& library = play.waves;
    library.WrogowieChodzacyNaStatku = {play.Kind(0, 9, 0, 3)};
    EXPECT_EQ(library.WrogowieWyskZDrzwi(7, 1, 5).size(), 1u);
    // Minus one lies below the 0 this kind starts from, so nobody is chosen and the list is empty.
    EXPECT_TRUE(library.WrogowieWyskZDrzwi(7, -1, 5).empty());

    library.ListaNaPlaneecieLatajace = {play.Kind(0, 20, 0, 1)};
    library.ListaNaPlanecieChodzaca = {play.Kind(1, 20, 0, 2), play.Kind(2, 20, 9, 1)};
    library.GenerujFale(2, 1, 1, 3);
    EXPECT_LE(library.FalaDoSpamowania.size(), 3u);
    // A last argument of 0 does not ask for an empty wave, as more than one enemy must come, while
    // the 3 above was a cap. The Tower starts from 9 and has to stay out.
    library.GenerujFale(2, 1, 1, 0);
    std::map<std::string, int> wave = play.Count(library.FalaDoSpamowania);
    EXPECT_EQ(wave.count("Tower"), 0u);
    EXPECT_GT(wave["Crawler"] + wave["Runner"], 1);
    // The same arguments again must give the same tally, so a new wave has to replace the old one
    // instead of being added to it.
    library.GenerujFale(2, 1, 1, 0);
    EXPECT_EQ(play.Count(library.FalaDoSpamowania), wave);

    library.ListaWrogowAtakujacychStatek = {play.Kind(0, 4, 0, 1), play.Kind(1, 4, 0, 1), play.Kind(2, 4, 1, 1)};
    library.GenerujFaleAtakujacaStatek(0);
    EXPECT_EQ(play.Count(library.FalaDoSpamowania).count("Tower"), 0u);
    library.ListaAllBosowNaPlanete = {play.Kind(2, 1, 0, 5)};
    // No boss comes at 0 even though this one's own starting level is 0; at 3 there is exactly
    // one.
    library.GenerujBossa(0);
    EXPECT_TRUE(library.FalaBossow.empty());
    library.GenerujBossa(3);
    EXPECT_EQ(library.FalaBossow.size(), 1u);
}

TEST(EnemyDoors, LetOneKindOutAfterTheOther) {
    Library play;
    Ref<Object> door = Copy(Templates::Find("Props/Door"), Vector3());
    // The door sleeps until the library, the light and the player's place are set, because
    // StartOnEnable sets it going on waking.
    door->SetActive(false);
    Ref<DorrSpamujaceWrogow> spawner = door->Add<DorrSpamujaceWrogow>();
    Ref<Bibl_Wrogow> library = new Bibl_Wrogow();
    library->WrogowieChodzacyNaStatku = {play.Kind(0, 1, 0, 1)};
    spawner->bibl_Wrogow = library;
    spawner->DorrsSkr = door->Get<Doors>();
    spawner->Swiatelko = spawner->DorrsSkr->LightsSprite[0];
    spawner->PlayerPoz = MyFunction::Shared()->PlayerPoz;
    // At 40 away nobody may come out in five seconds. From 5 away the first one comes within four.
    spawner->PlayerPoz->position = {40, 0, 0};
    spawner->StartOnEnable = true;
    door->SetActive(true);
    for (Ref<Object>& source : play.sources) source->SetActive(true);
    // The Runner stands last and comes out first, and the two Crawlers form the next group.
    spawner->ListaWrogowDoZesp = {play.Kind(0, 1, 0, 1), play.Kind(0, 1, 0, 1), play.Kind(1, 1, 0, 1)};
    play.Run(5);
    EXPECT_TRUE(spawner->ListaZespamowanychWrogow.empty());

    spawner->PlayerPoz->position = {5, 0, 0};
    play.Run(4);
    ASSERT_EQ(spawner->ListaZespamowanychWrogow.size(), 1u);
    EXPECT_EQ(spawner->ListaZespamowanychWrogow[0]->name.substr(0, 6), "Runner");
    play.Run(4);
    EXPECT_EQ(spawner->ListaZespamowanychWrogow.size(), 1u);   // it is still alive
    EXPECT_FALSE(spawner->DorrsSkr->Anim->GetBool("Open"));
    EXPECT_EQ(spawner->Swiatelko->color, Color(1, 0, 0, 1));

    // The report of a death is what lets the next group out. Both Crawlers then leave the queue,
    // which ends empty, and the light goes from red to black.
    Actions::WrogZabity.Raise(spawner->ListaZespamowanychWrogow[0]);
    play.Run(5);
    EXPECT_EQ(spawner->ListaZespamowanychWrogow.size(), 2u);
    EXPECT_TRUE(spawner->ListaWrogowDoZesp.empty());
    EXPECT_EQ(spawner->Swiatelko->color, Color(0, 0, 0, 1));
}

// Else it would stand there, and so would whoever is made of it later.
TEST(EnemyDoors, WhoJustCameOutOutlivesTheHouse) {
    Library play;
    const Ref<Object> house = Object::Create("House"), crawler = play.sources[0];
    crawler->Add<BehaviourTree>();
    const Ref<Object> enemy = house->Add<DorrSpamujaceWrogow>()->SpawnEnemyAt(crawler, {});
    play.Run(0.05f);
    // The spawner goes down with the house 0.05 s after the spawn. The enemy's behaviour must be
    // running 0.3 s later, so that may not hang on anything the spawner would still have to do.
    Destroy(house);
    play.Run(0.3f);
    EXPECT_TRUE(enemy->Get<BehaviourTree>()->ActiveAndEnabled());
}
