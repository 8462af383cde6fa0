/*
 * Lets WildHands loose on four scenes, each once as a desktop and once as a phone, and turns every
 * line the game logs into a failure.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/support/Play.h"
#include "tests/support/WildHands.h"

// WILD_SECONDS=600 plays longer, WILD_SEED does other things.
TEST(WildHandsTest, NothingTheyDoBreaksTheGame) {
    const char* seconds = std::getenv("WILD_SECONDS");
    const char* seed = std::getenv("WILD_SEED");
    for (const char* scene : {"Loading", "Captain", "Controls", "WindowTwoBtn_UI"}) {
        for (bool phone : {false, true}) {
            SCOPED_TRACE(std::string(scene) + (phone ? " on a phone" : ""));
            Engine::Options options;
            options.phone = phone;
            Play play(scene, options);
            // The fixed default seed makes ordinary runs repeatable.
            WildHands hands(seed ? static_cast<unsigned>(std::atoi(seed)) : 1);
            // Counts 60 frames to a second: WILD_SECONDS=600 gives 36000 frames, no setting gives
            // 600. It stops at the first logged trouble.
            for (int frame = seconds ? std::atoi(seconds) * 60 : 600; frame > 0 && play.log.empty(); --frame) {
                hands.Move();
                play.Frame();
            }
            for (const std::string& line : play.log) ADD_FAILURE() << line;
        }
    }
}
