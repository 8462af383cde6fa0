/*
 * Brings the player to one place after another and checks what can be heard there. The first test
 * measures the sound that is really put out; the later ones read the state of the AudioManager and
 * RoomAcousticsManager singletons, such as the clip a source has, its volume or the profile of the
 * room. Sound follows the player with some delay, so play.Run comes between a change and its
 * check.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/ship/rooms/RoomAcousticsManager.h"
#include "game/sky/planet/TloGenerator.h"
#include "game/sound/AudioManager.h"
#include "tests/support/Way.h"

// Wherever the player comes, something is heard.
TEST(Music, PlaysOnTheTitleAboardAndOnAPlanet) {
    Play play("MainMenu_Parallax");
    // Three seconds let the sound settle, then two are recorded and the mean of their squares is
    // turned into decibels. A root mean square of 0.01 has the square 1e-4 and gives -40, the
    // limit below. Full silence gives -120, as 1e-12 keeps the logarithm away from zero. If
    // nothing was recorded, 0 / 0 is not a number and the comparison fails.
    auto loudness = [&] {
        play.Run(3);
        std::vector<float> heard;
        Sound::recording = &heard;
        play.Run(2);
        // The vector is a local one, so the pointer to it must be gone before the lambda returns.
        Sound::recording = nullptr;
        double sum = 0;
        for (float value : heard) sum += value * value;
        return 10 * std::log10(sum / static_cast<double>(heard.size()) + 1e-12);   // decibels
    };
    EXPECT_GT(loudness(), -40);
    StartLaterGame();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    EXPECT_GT(loudness(), -40);
    ASSERT_TRUE(WalkOutOfTheShip(play));
    EXPECT_GT(loudness(), -40);
}

TEST(Music, EachPlaceHums) {
    Play play;
    const auto hums = [&] {
        play.Run(3);
        const SoundSource& hum = *AudioManager::instance->AmbientSounds;
        return hum.Playing() && hum.volume > 0.5f;
    };
    ASSERT_TRUE(BeginAboard(play));
    EXPECT_TRUE(hums());
    ASSERT_TRUE(GoToPirates(play));
    EXPECT_TRUE(hums()) << "as his own ship does";
}

TEST(Music, APlanetHasTheAirOfItsColours) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToAPlanet(play));
    play.Run(3);
    const SoundSource& air = *AudioManager::instance->AmbientSounds;
    EXPECT_TRUE(air.Playing() && air.volume > 0.5f);
    EXPECT_EQ(air.clip->name, TloGenerator::instance->WybranaKolorystykaPlanet->Hum->name);
}

TEST(Music, LeavesTheMapForHisPlanet) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(1);
    EXPECT_EQ(AudioManager::instance->MusicSource->clip->name, "Muzyka/planeta");
}

TEST(Music, IsNoQuieterOnTheTitleForAPauseBefore) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToAPlanet(play));
    play.Run(1);
    const MixerGroup& music = *AudioManager::instance->MusicGroup;
    const float usual = music.Decibels();
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_LT(music.Decibels(), usual - 1);
    // The pause is still open here: the level has to come back without anyone closing it.
    Scenes::Load("MainMenu_Parallax");
    play.Run(1);
    EXPECT_FLOAT_EQ(music.Decibels(), usual);
}

TEST(Acoustics, TheHangarAnswersTheCaptainsSteps) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    RoomAcousticsManager& acoustics = *RoomAcousticsManager::Instance;
    EXPECT_EQ(acoustics.CurrentProfile(), RoomAcousticsProfile::SmallRoom);   // the cockpit
    // He is put there instead of walking, and half a second is left for the profile to follow.
    MyFunction::Shared()->Player->SetPosition({-11, -4, 0});
    play.Run(0.5f);
    EXPECT_EQ(acoustics.CurrentProfile(), RoomAcousticsProfile::Hangar);
}
