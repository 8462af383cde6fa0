/*
 * Drives the captain's voice in a running game and compares the clip on its one sound source
 * before and after each request. A second line has to wait until he is silent, and a switched-off
 * voice has to leave the clip alone.
 */
#include <gtest/gtest.h>

#include "engine/audio/SoundSource.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/common/Actions.h"
#include "game/save/GameSettingsService.h"
#include "tests/support/Play.h"

TEST(CaptainVoice, SaysOneThingAtATimeAndDoesNotNag) {
    Play play;
    Copy(Templates::Find("Services/CaptainVoice"));
    PlayerVoiceManager& voice = *PlayerVoiceManager::instance;
    SoundSource& source = *voice.PlayerVoiceSource;

    Actions::PlayerVoice.Raise(PlayerVoiceManager::PlayerVoiceType::OnLevelBegin);
    ASSERT_TRUE(play.RunUntil([&] { return source.Playing(); }));
    Ref<SoundClip> first = source.clip;
    voice.PlayZOpoznieniem(voice.onLevelBeginList, 0);
    play.Frame();
    EXPECT_EQ(source.clip, first);
    EXPECT_TRUE(play.RunUntil([&] { return source.clip != first; }, 3)) << "the next one, once he is silent";
    play.Run(2);

    Ref<SoundClip> last = source.clip;
    voice.PlayLowFoodOnce(0);
    play.Run(30);
    Ref<SoundClip> complaint = source.clip;
    EXPECT_NE(complaint, last);
    voice.PlayLowFoodOnce(0);
    // At most 90 s after the first request the repeat must still have changed nothing. The next 40
    // s make it 130, and then the same call has to bring another clip.
    play.Run(60);
    EXPECT_EQ(source.clip, complaint);
    play.Run(40);
    voice.PlayLowFoodOnce(0);
    play.Run(1);
    EXPECT_NE(source.clip, complaint);

    GameSettingsService::SetVoiceReactionsEnabled(false);
    last = source.clip;
    voice.Play(voice.Intro);
    EXPECT_EQ(source.clip, last);
    EXPECT_TRUE(play.log.empty());
}
