#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "game/flow/startup/GameLaunchFlow.h"
#include "tests/game/players/KeenHands.h"
#include "tests/game/players/PlayDiary.h"
#include "tests/support/Way.h"

// A new game, from its first picture to a planet and on, without help. KEEN_MINUTES plays longer, KEEN_SEED otherwise,
// KEEN_DIARY names a file for what happened (tools/players does all of that), KEEN_STEPS tells each of his wishes.
TEST(Players, GetOnWithoutHelp) {
    const int seed = Setting("KEEN_SEED", 1), minutes = Setting("KEEN_MINUTES", 5);
    Play play;
    Time::SetUtcMicroseconds(1'800'000'000'000'000);   // the calendar goes with the game
    if (std::getenv("KEEN_LATER")) StartLaterGame();
    else GameLaunchFlow::StartSelectedSlot("GamePlay");
    KeenHands hands(static_cast<unsigned>(seed));
    PlayDiary diary;
    std::string last;
    for (int frame = 0; frame < minutes * 3600; ++frame) {
        hands.Move();
        play.Frame();
        const size_t stuck = diary.stuck.size();
        diary.Watch(hands);
        if (diary.stuck.size() > stuck) play.Picture("stuck-" + std::to_string(seed) + "-" + std::to_string(stuck));
        if (std::getenv("KEEN_PICTURES") && frame % 600 == 599) play.Picture("keen-" + std::to_string(100 + frame / 600));
        if (!std::getenv("KEEN_STEPS") || hands.Wish() == last) continue;
        last = hands.Wish();
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        fprintf(stderr, "%7.1f %s at %.0f, %.0f\n", frame / 60.0, last.c_str(), captain ? captain->Position().x : 0, captain ? captain->Position().y : 0);
    }
    if (const char* file = std::getenv("KEEN_DIARY")) {
        if (std::FILE* out = std::fopen(file, "a")) {
            std::fprintf(out, "%s\n", diary.Line(seed).c_str());
            std::fclose(out);
        }
    }
    for (const std::string& line : play.log) ADD_FAILURE() << line;
    EXPECT_TRUE(diary.stuck.empty()) << diary.stuck.front();
    EXPECT_TRUE(diary.first.contains("planets"));
}
