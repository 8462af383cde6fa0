/*
 * Lets WildHands make one move before each frame, in eight places, first without and then with the
 * phone option, and turns what the play's log gathers into test failures. Begin takes the game on
 * to the places reached from aboard the ship. The hands start only once it has returned, and a run
 * ends early at its first log line.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/data/Content.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/Growth.h"
#include "tests/support/Way.h"
#include "tests/support/WildHands.h"

// The other four names return at once and leave the play where its constructor put it.
static void Begin(Play& play, const std::string& where, bool phone) {
    if (where != "Aboard" && where != "Outside" && where != "Arena" && where != "Pirates") return;
    StartLaterGame();
    play.Run(3);
    if (phone) play.Tap(play.Find("WindowTwoBtn_UI/Panel/Buttons/Right")->Get<RectTransform>()->WorldCenter());   // the terms
    play.RunUntil([] { return Scenes::IsLoaded("MyShip"); });
    play.Run(1);
    if (where == "Outside") WalkOutOfTheShip(play);
    if (where != "Arena" && where != "Pirates") return;
    if (where == "Pirates") GoToPirates(play);
    else if (OpenMap(play)) UI_Space::instance->BtnArena();
    play.Run(3);
}

// WILD_SECONDS=600 plays longer in each place, WILD_SEED does other things.
TEST(WildHandsTest, NothingTheyDoBreaksTheGame) {
    const char* seconds = std::getenv("WILD_SECONDS");
    const char* seed = std::getenv("WILD_SEED");
    for (const char* scene : {"Loading", "Captain", "Controls", "WindowTwoBtn_UI", "Aboard", "Outside", "Arena", "Pirates"}) {
        for (bool phone : {false, true}) {
            SCOPED_TRACE(std::string(scene) + (phone ? " on a phone" : ""));
            Engine::Options options;
            options.phone = phone;
            Play play(Content::Exists("scenes/" + std::string(scene) + ".json") ? scene : "", options);
            Begin(play, scene, phone);
            WildHands hands(seed ? static_cast<unsigned>(std::atoi(seed)) : 1);
            // A second counts as 60 frames, so WILD_SECONDS=20 gives 1200 frames, and without it
            // there are 600.
            for (int frame = seconds ? std::atoi(seconds) * 60 : 600; frame > 0 && play.log.empty(); --frame) {
                hands.Move();
                play.Frame();
                TellGrowth(frame);
            }
            for (const std::string& line : play.log) ADD_FAILURE() << line;
        }
    }
}
