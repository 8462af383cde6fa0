/*
 * Drives the radar through one shared countdown and checks its bar, its warning effect and the
 * call that sends the crew to defend the ship. The test sets the countdown by hand: far off,
 * close, far off again without an attack, then close with one under way.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/animation/Feedback.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/ProgressBar.h"
#include "game/common/Actions.h"
#include "game/common/Values.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/rooms/Radar.h"
#include "tests/support/Way.h"

// Whoever is called stays at his post until the attack is there.
TEST(Radar, ShowsTheTimeLeftAndCallsToTheDefenceOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    int& left = Assets::Find<Int_Var>("Values/AttackCountdown")->Value;
    left = 60;   // of 240
    const Ref<Radar> radar = Copy(Templates::Find("Ship/Radar")->FindChild("Radar"))->Get<Radar>();
    // The bar fills as time runs out: (240 - 60) / 240 = 0.75.
    EXPECT_NEAR(radar->progressBar->Shown(), 0.75f, 0.01f);
    int calls = 0;
    const auto listener = Actions::AlarmBroncieStatku.Add([&calls] { ++calls; });
    left = 5;
    play.Run(3.5f);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(radar->FeedbackGdyJestJuzBlisko->IsPlaying());
    EXPECT_GT(radar->progressBar->Shown(), 0.95f);
    auto defends = [](const Ref<ObslugaZachowania>& one) { return dynamic_cast<CrewStates::ObronaStatku*>(one->obecnyStan.get()) != nullptr; };
    EXPECT_TRUE(std::ranges::all_of(ZalogaManager::instance->Zespamowani, defends));
    // The countdown is high again and no attack came, so the warning stops and the crew leave
    // their posts.
    left = 200;
    play.Run(1.1f);
    EXPECT_FALSE(radar->FeedbackGdyJestJuzBlisko->IsPlaying());
    play.Run(2);
    EXPECT_TRUE(std::ranges::none_of(ZalogaManager::instance->Zespamowani, defends)) << "nobody came";
    ManagerEventowyNaStatku::instance->JestAtakNaStatek = true;
    left = 3;
    play.Run(1.5f);
    EXPECT_EQ(calls, 1) << "they defend it for two minutes by now";
    // The listener holds a reference to the local calls, so it is removed before that goes.
    Actions::AlarmBroncieStatku.Remove(listener);
}
