/*
 * Checks which messages the missions send, and in what order. The fixture begins on a calm planet,
 * clears its missions and writes what the listeners hear into told. The tests start missions,
 * bring about or wait for their end and compare told as a whole, so one message too many fails as
 * well.
 */
#include <gtest/gtest.h>

#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/ObronaStatku.h"
#include "game/progress/missions/PlaceMissions.h"
#include "game/progress/missions/UI_Mision_Menager.h"
#include "tests/support/Way.h"

using Kind = MissionsManager::MisionType;

// In the training place, with all that the missions tell.
struct Missions : testing::Test {
    Play play;
    std::vector<std::string> told;
    Ref<Object> ear;

    void SetUp() override {
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        // Done before the listeners are added, so whatever this raises doesn't end up in told.
        Manager().CancelAllMisions();   // those of the planet
        ear = Object::Create("Ear");
        Actions::MisjaWykonana.Add(ear, [this](Kind kind) { told.push_back("done " + std::to_string(static_cast<int>(kind))); });
        Actions::WszystkieMisjeWykonane.Add(ear, [this] { told.push_back("all"); });
        Actions::FinishObronaStatku.Add(ear, [this] { told.push_back("defended"); });
        GameplayMilestones::Raised.Add(ear, [this](const GameplayMilestone& one) {
            // Milestones of other kinds would spoil the exact comparisons.
            if (one.Kind == MilestoneKind::MissionCompleted) told.push_back("milestone");
        });
    }
    static MissionsManager& Manager() { return *MissionsManager::instance; }
    using Told = std::vector<std::string>;
};

TEST_F(Missions, TheLastOneDoneEndsThemAll) {
    Manager().UruchomMisje(Kind::ObronaStatku);
    Manager().UruchomMisje(Kind::DestroyTheShip);
    EXPECT_TRUE(Manager().CzyTakaMisjaJestWTrakcie(Kind::ObronaStatku));
    Actions::WysadzStatek.Raise();
    // The number is that of the mission's kind. "all" is missing, as the defence still runs.
    EXPECT_EQ(told, (Told{"milestone", "done 2"}));
    told.clear();
    Manager().ObronaStatku->NaUkonczenieMisji();
    EXPECT_EQ(told, (Told{"milestone", "done 5", "all", "defended"}));
    told.clear();
    Manager().ObronaStatku->NaUkonczenieMisji();
    EXPECT_EQ(told, (Told{"done 5", "all"})) << "told twice, achieved once";
    EXPECT_THROW(Manager().UruchomMisje(static_cast<Kind>(-1)), std::out_of_range);
}

TEST_F(Missions, ClearedOrTakenOffTheyAreSilent) {
    Manager().UruchomMisje(Kind::ObronaStatku);
    Manager().CancelMissionWithoutCompletion(Manager().ObronaStatku.get());
    Manager().UruchomMisje(Kind::HuntDownTheBugsMision);
    // The one window is the hunt's: the cancelled defence took its own away.
    EXPECT_EQ(Manager().UIMisionMenager->OknaMisji.Size(), 1u);
    play.Run(1);   // with nobody to hunt it would be done after 3 s
    Actions::ResetWhenGameOver.Raise();
    EXPECT_TRUE(Manager().MissionsToComplete.empty());
    EXPECT_EQ(Manager().UIMisionMenager->OknaMisji.Size(), 0u);
    // Longer than the 3 s after which the hunt would have reported itself.
    play.Run(4);
    EXPECT_EQ(told, Told{});
}

TEST_F(Missions, NobodyIsSeenForFourSeconds) {
    auto& enemies = MyFunction::Shared()->EnemyList;
    // ear serves as the one enemy, so there is somebody about for the first 6 s; the four seconds
    // begin to count when the list is emptied.
    std::vector<Ref<Object>> others = std::exchange(enemies, {ear});
    Manager().UruchomMisje(Kind::KillAllEnemy);
    play.Run(6);
    EXPECT_EQ(told, Told{});
    enemies.clear();
    EXPECT_TRUE(play.RunUntil([&] { return !told.empty(); }, 8.5f));
    EXPECT_EQ(told, (Told{"milestone", "done 1", "all"}));
}

TEST_F(Missions, ACountStandsInAWindow) {
    Manager().UruchomMisje(Kind::WydobadzCaleZloto);
    Ref<OknoZOpisem> window = *Manager().UIMisionMenager->OknaMisji.Find(Manager().WydobadzCaleZloto.get());
    play.Run(1);
    play.Picture("missions");
    EXPECT_GT(window->Okno->Size().x, window->TextDown->_textLabel->PreferredWidth() + 50) << "as wide as its line";
    EXPECT_NE(window->TextDown->_textLabel->Text().find("<s>"), std::string::npos) << "there is none here";
    // With nothing to dig here the mission completes by itself, within these 4 s in all.
    play.Run(3);
    EXPECT_EQ(told, (Told{"milestone", "done 4", "all"}));
}
