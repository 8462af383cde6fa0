/*
 * Knocks the captain out on a planet and follows what comes of it: a free revival, one for gems,
 * or the GameOver window if he cannot pay. The fixture starts a game for each test and sets him
 * down away from the shuttle; KnockOut brings up Revive_UI, and GetReviveZaDiamnetyy accepts the
 * offer. Several tests depend on the exact order of boarding, getting out and falling. The last
 * one needs no blow and takes a token through ReviveAdRecovery and the save.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/combat/damage/Life.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "game/ui/windows/ReviveAdRecovery.h"
#include "game/ui/windows/Revive_UI.h"
#include "tests/support/Way.h"

// The play member is built from this before SetUp runs, so the options have to be complete here.
static Engine::Options Phone() {
    Engine::Options options;
    options.phone = true;
    return options;
}

struct Revive : testing::Test {
    Play play{"", Phone()};

    void SetUp() override {
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnAPlanet(play));
        Board().Player->SetPosition(Board().Player->Position() + Vector3(8, 4, 0));   // away from the lander, which takes him in
    }
    static MyFunction& Board() { return *MyFunction::Shared(); }
    // Returns with the window open. A failed assertion leaves only this helper, and the calling
    // test goes on with its next line.
    void KnockOut() {
        DamageInfo hit;
        hit.Damage = 1000;
        Board().Player->Get<ITakeDamage>()->TakeDamage(hit);
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Revive_UI"); }, 4));
        play.Run(0.4f);
    }
};

TEST_F(Revive, TheFirstOneIsFree) {
    Assets::Find<Perk>("Perks/Health")->Activate(*Assets::Find<PerkData>("Captain/Perks"), Board().Player);   // that part of his life comes back, too
    KnockOut();
    play.Picture("revive");
    Revive_UI::instance->GetReviveZaDiamnetyy();
    play.Run(2.5f);
    EXPECT_FALSE(play.IsOpen("Revive_UI"));
    ASSERT_TRUE(Board().Player);
    // Compared with Full() rather than a fixed number, so that what the Health perk adds is
    // counted in.
    EXPECT_EQ(Board().Player->Get<Life>()->LifeT, Board().Player->Get<Life>()->Full());
    EXPECT_EQ(GameMenager::instance->IleByloReviveWTymGamePlay, 1);
    play.Run(3);   // he can be hurt again
    EXPECT_FALSE(GameMenager::instance->IsPlayerInputStopped()) << "he could throw no bomb, nor build";

    KnockOut();    // nobody has gems for a second one
    play.Run(2);
    play.Picture("revive-again");
    Revive_UI::instance->GetReviveZaDiamnetyy();
    play.Run(7);   // the clock waits for the window that says so
    ASSERT_TRUE(NeedMoney_UI::instance && play.IsOpen("Revive_UI"));
    play.Picture("revive-shortage");
    // Nothing was paid, so once this window is closed the clock goes on, runs out and ends the
    // game.
    NeedMoney_UI::instance->BtnExit();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 12));
}

// His ore is dug, and he falls right beside the shuttle.
TEST_F(Revive, TheShuttleStillTakesHimIn) {
    Statek& lander = *Board().StatekPlayer->Get<Statek>();
    CalmThePlanet(play);
    // Brings him back from where SetUp had put him, to 2.5 beside the lander.
    Board().Player->SetPosition(lander.object->Position() + Vector3(2.5f, 0.5f));
    play.Run(0.1f);
    lander.HasDoneEnough = true;
    KnockOut();
    Revive_UI::instance->GetReviveZaDiamnetyy();
    // Nobody calls OnOnEnterClicked here: the lander has to take him in by itself once he is
    // revived.
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 7));
}

// The blow meets him in the very frame in which he reaches his seat: he would be in the shuttle and outside, and never get home.
TEST_F(Revive, NobodySitsInTheShuttleWhoFellAtItsDoor) {
    Statek& lander = *Board().StatekPlayer->Get<Statek>();
    CalmThePlanet(play);
    // Both rounds must start from the same spot, or the frames counted in the first would say
    // nothing about the second.
    const auto board = [&] {
        Board().Player->SetPosition(lander.object->Position() + Vector3(-4, 1));
        lander.OnOnEnterClicked();
    };
    board();
    int frames = 0;
    // Counts the frames from the click to the seat; the limit of 200 ends the loop if he never
    // gets there.
    for (; !lander.PlayerIsOnShip && frames < 200; ++frames) play.Frame();
    play.Run(1);
    lander.OnOnExitClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.MozeAutoWchodzic; }, 3));
    board();
    // Begins at 1 and so stops one frame short. If the first round took 40 frames, 39 pass here
    // and the blow meets him in the 40th.
    for (int i = 1; i < frames; ++i) play.Frame();
    KnockOut();
    EXPECT_FALSE(lander.PlayerIsOnShip);
}

TEST_F(Revive, TheViewFollowsWhoFellAsHeGotOut) {
    Statek& lander = *Board().StatekPlayer->Get<Statek>();
    CalmThePlanet(play);
    Board().Player->SetPosition(lander.object->Position() + Vector3(2.5f, 0.5f));
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 2));
    play.Run(1);
    lander.OnOnExitClicked();
    ASSERT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 1));
    // He has only just got out when the blow falls, while the view may still be on its way from
    // the shuttle to him.
    play.Run(0.05f);
    KnockOut();
    Revive_UI::instance->GetReviveZaDiamnetyy();
    ASSERT_TRUE(play.RunUntil([] { return Board().Player.Alive(); }, 3));
    // That is about 31 away, so a camera that had stayed behind would miss the limit of 15 below.
    Board().Player->SetPosition(Board().Player->Position() + Vector3(-30, 8));
    play.Run(2);
    EXPECT_LT(Distance(Camera::Main()->object->Position().XY(), Board().Player->Position().XY()), 15);
}

// They lie aboard, and count all the same.
TEST_F(Revive, TheNextOneCostsGems) {
    KnockOut();
    Revive_UI::instance->GetReviveZaDiamnetyy();
    // Long enough for the free revival and for the time after it in which he cannot be hurt; a
    // blow dealt earlier would not bring the window back.
    play.Run(5.5f);
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::Gems, 500);
    KnockOut();
    Revive_UI::instance->GetReviveZaDiamnetyy();
    play.Run(2.5f);
    EXPECT_FALSE(play.IsOpen("Revive_UI"));
    EXPECT_GT(Board().Player->Get<Life>()->LifeT, 0);
    // The price itself is left open: it is enough that some of the 500 gems are gone.
    EXPECT_LT(stock.IleTegoMamWZasobach(Zasoby::Gems), 500);
}

TEST_F(Revive, APaidOneOutlivesTheProgram) {
    DataCr& store = *DataCr::instance;
    PlayerData* data = store.InstDataKlas.get();
    // Only the token handed out here confirms the revival, and only once: another one is refused,
    // and so is the same one again.
    std::string token = ReviveAdRecovery::Begin(data);
    ASSERT_FALSE(token.empty());
    EXPECT_FALSE(ReviveAdRecovery::HasConfirmed(data));
    EXPECT_FALSE(ReviveAdRecovery::Confirm(data, "another"));
    EXPECT_TRUE(ReviveAdRecovery::Confirm(data, token));
    EXPECT_FALSE(ReviveAdRecovery::Confirm(data, token));
    store.LoadZmienne();
    // Loading may put other data in place of the old, so the pointer is fetched anew.
    data = store.InstDataKlas.get();
    EXPECT_TRUE(ReviveAdRecovery::HasConfirmed(data));
    // The confirmed revival holds only for the sector it was begun in; one sector on, it counts no
    // more, and InspectStartup clears the pending mark.
    store.SaveInt(SavedKeys::LastSector, store.LoadInt(SavedKeys::LastSector) + 1);
    EXPECT_FALSE(ReviveAdRecovery::HasConfirmed(data));
    ReviveAdRecovery::InspectStartup();
    EXPECT_FALSE(store.LoadBool("ReviveAdPending"));
}
