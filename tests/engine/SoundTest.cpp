/*
 * Plays sounds through the real mixer, frame by frame and mostly without a sound card, and
 * measures what comes out. The fixture points the recording at a buffer, tests advance the game
 * with Play, and the helpers turn the recorded stereo samples into amplitudes, loudness and steps
 * that are compared with computed values. Static switches such as the pause, the time scale and
 * background loading outlive a test, so those that change them put them back.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <thread>

#include "engine/audio/LowPassFilter.h"
#include "engine/audio/ReverbZone.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "tests/support/Play.h"

namespace {

constexpr int Rate = 44100;

// At 441 Hz one period is exactly 100 samples, so a clip of one second holds whole periods and can
// repeat without a jump.
std::vector<int16_t> Tone(float hertz, float seconds, float amplitude = 0.5f) {
    std::vector<int16_t> samples(static_cast<size_t>(seconds * Rate));
    for (size_t i = 0; i < samples.size(); ++i) {
        double phase = 2 * std::numbers::pi * hertz * static_cast<double>(i) / Rate;
        samples[i] = static_cast<int16_t>(32767 * amplitude * std::sin(phase));
    }
    return samples;
}

// A scene with a listener, whose sound is written down.
class Sounding : public testing::Test {
protected:
    // Declared first, so it is set up before the listener's object is created and goes after it.
    Play play;
    // Left and right samples take turns here, two floats a frame.
    std::vector<float> heard;
    Ref<Object> ears = Object::Create("ears");

    Sounding() {
        ears->Add<SoundListener>();
        Sound::recording = &heard;
    }
    // The pointer is static and the buffer dies with the fixture, so it has to be taken back.
    ~Sounding() override { Sound::recording = nullptr; }

    Ref<SoundSource> Source(Ref<SoundClip> clip, Vector3 at = {}) {
        Ref<SoundSource> source = Object::Create("source")->Add<SoundSource>();
        source->object->SetPosition(at);
        source->clip = clip;
        return source;
    }

    // What is heard in the next seconds; the first frame, in which changes are smoothed, is left out.
    std::vector<float> Listen(float seconds) {
        play.Frame();
        heard.clear();
        play.Run(seconds);
        // This is a copy; the buffer itself goes on filling until somebody clears it.
        return heard;
    }

    // Amplitude of one frequency, 0 to 1.
    static float Amplitude(const std::vector<float>& stereo, float hertz, int side = 0) {
        // Compares the sound with a cosine and a sine of the wanted frequency; the length of both
        // sums together does not depend on where in its period the tone began. A sine of amplitude
        // 0.5 sums to a quarter of the frames, and the factor 2 brings back 0.5. An empty
        // recording gives NaN, which fails the comparisons.
        double real = 0, imaginary = 0;
        size_t frames = stereo.size() / 2;
        for (size_t i = 0; i < frames; ++i) {
            double phase = 2 * std::numbers::pi * hertz * static_cast<double>(i) / Rate;
            // Fades both ends of the stretch, so that a tone cut off within a period does not
            // spill into other frequencies. Its mean is 1, so amplitudes stay as they are.
            double window = 1 - std::cos(2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(frames));
            real += stereo[2 * i + static_cast<size_t>(side)] * std::cos(phase) * window;
            imaginary += stereo[2 * i + static_cast<size_t>(side)] * std::sin(phase) * window;
        }
        return static_cast<float>(2 * std::hypot(real, imaginary) / static_cast<double>(frames));
    }
    static float Loudness(const std::vector<float>& stereo) {
        // The root of the mean square over both sides: a tone of amplitude 0.5 on both gives about
        // 0.35.
        double sum = 0;
        for (float value : stereo) sum += value * value;
        return static_cast<float>(std::sqrt(sum / static_cast<double>(stereo.size())));
    }
    // Finds clicks: a jump between neighbouring samples of the left side that is steeper than the
    // tone itself can be.
    static float LargestStep(const std::vector<float>& stereo) {
        float largest = 0;
        for (size_t i = 2; i < stereo.size(); i += 2) largest = std::max(largest, std::abs(stereo[i] - stereo[i - 2]));
        return largest;
    }
    // Half the amplitude is about -6, a tenth is -20.
    static float Decibels(float ratio) { return 20 * std::log10(ratio); }
};

}

TEST_F(Sounding, TonesKeepTheirHeightAndVolume) {
    Ref<SoundSource> source = Source(SoundClip::Make(Tone(441, 1)));
    source->loop = true;
    source->volume = 0.5f;
    source->Play();
    std::vector<float> sound = Listen(0.5f);
    // The clip's 0.5 times the volume 0.5. Such a tone moves by at most 0.016 a sample, so the
    // limit on steps below leaves little room for a click.
    EXPECT_NEAR(Amplitude(sound, 441), 0.25f, 0.003f);
    EXPECT_LT(LargestStep(sound), 0.02f);   // no seam where it repeats, nor between two blocks
    source->pitch = 2;
    source->volume = 3;   // ends at 1
    sound = Listen(0.5f);
    EXPECT_NEAR(Amplitude(sound, 882), 0.5f, 0.01f);
    EXPECT_LT(Amplitude(sound, 441), 0.001f);
}

TEST_F(Sounding, EndsWhenTheClipDoesAlsoWhereNobodyListens) {
    Sound::recording = nullptr;
    Ref<SoundSource> source = Source(SoundClip::Make(Tone(441, 0.5f)));
    // At half speed the clip of 0.5 seconds lasts a whole one: after 0.9 it stands at 0.45, and
    // after 1.1 it is over.
    source->pitch = 0.5f;
    source->Play();
    play.Run(0.9f);
    EXPECT_TRUE(source->Playing());
    EXPECT_NEAR(source->Time(), 0.45f, 0.02f);
    play.Run(0.2f);
    EXPECT_FALSE(source->Playing());
}

TEST_F(Sounding, PausingStoppingAndSwitchingOffAreSilentAndSoft) {
    Ref<SoundSource> source = Source(SoundClip::Make(Tone(220, 5)));
    source->Play();
    Listen(0.2f);
    // Cleared just before the pause, so that the fade itself is recorded; Listen would leave out
    // its first frame.
    heard.clear();
    source->Pause();
    play.Run(0.2f);
    EXPECT_FALSE(source->Playing());
    EXPECT_LT(LargestStep(heard), 0.03f);
    EXPECT_LT(Loudness(Listen(0.1f)), 0.0001f);
    float at = source->Time();
    source->Play();   // goes on where it stood
    play.Frame();
    EXPECT_NEAR(source->Time(), at, 0.03f);

    Sound::paused = true;
    EXPECT_LT(Loudness(Listen(0.1f)), 0.0001f);
    source->ignoresPause = true;
    EXPECT_GT(Loudness(Listen(0.1f)), 0.1f);
    Sound::paused = false;
    heard.clear();
    // The sound has to fade out although its object is already switched off.
    source->object->SetActive(false);
    play.Run(0.2f);
    EXPECT_LT(LargestStep(heard), 0.03f);
    EXPECT_LT(Loudness(Listen(0.1f)), 0.0001f);
    EXPECT_FALSE(source->Playing());
    source->object->SetActive(true);   // plays when enabled
    EXPECT_TRUE(source->Playing());
}

TEST_F(Sounding, FiltersCloseAtTheirFrequency) {
    // Three tones of 0.15 add up to at most 0.45, so the sum fits its 16 bits.
    std::vector<int16_t> mixture = Tone(300, 1, 0.15f), middle = Tone(1100, 1, 0.15f), high = Tone(4400, 1, 0.15f);
    for (size_t i = 0; i < mixture.size(); ++i) mixture[i] = static_cast<int16_t>(mixture[i] + middle[i] + high[i]);
    Ref<SoundSource> source = Source(SoundClip::Make(mixture));
    source->loop = true;
    source->Play();
    auto check = [&] {
        std::vector<float> sound = Listen(0.5f);
        EXPECT_NEAR(Decibels(Amplitude(sound, 300) / 0.15f), 0, 0.5f);
        EXPECT_NEAR(Decibels(Amplitude(sound, 1100) / 0.15f), -3, 0.5f);
        // This tells the slope: two octaves above the cutoff a filter falling by 12 dB an octave
        // is at about -24, one falling by 6 at about -12.
        EXPECT_LT(Decibels(Amplitude(sound, 4400) / 0.15f), -22);
    };
    source->object->Add<LowPassFilter>()->cutoff = 1100;
    // Lets the filter settle before anything is measured.
    play.Run(0.2f);
    check();
    source->object->Get<LowPassFilter>()->SetEnabled(false);
    play.Run(0.2f);
    EXPECT_NEAR(Decibels(Amplitude(Listen(0.5f), 4400) / 0.15f), 0, 0.5f);
    // The source's own filter is still off, so the same curve can come from the listener's alone.
    ears->Add<LowPassFilter>()->cutoff = 1100;   // over everything heard
    play.Run(0.2f);
    check();
}

TEST_F(Sounding, DistanceAndSideAreHeard) {
    Ref<SoundSource> source = Source(SoundClip::Make(Tone(441, 1)));
    source->loop = true;
    source->positional = 1;
    source->minDistance = 2;
    source->maxDistance = 8;
    source->Play();
    auto at = [&](Vector3 place) {
        source->object->SetPosition(place);
        // The places tried with this are straight above the listener, where both sides are equal,
        // so measuring the left one is enough.
        return Amplitude(Listen(0.2f), 441);
    };
    EXPECT_NEAR(at({0, 1}), 0.5f, 0.005f);
    // Volume falls as the least distance over the distance: 2/4 of 0.5 here and 2/8 of it at 8.
    // Nearer than 2 it stays full.
    EXPECT_NEAR(at({0, 4}), 0.25f, 0.005f);
    EXPECT_NEAR(at({0, 8}), 0.125f, 0.003f);
    EXPECT_NEAR(at({0, 100}), 0.125f, 0.003f);   // constant from the farthest distance on
    source->object->SetPosition({6, 0});
    std::vector<float> sound = Listen(0.2f);
    EXPECT_GT(Amplitude(sound, 441, 1), 1.5f * Amplitude(sound, 441, 0));
    // The far ear still hears something; a sound at the side is not cut off there.
    EXPECT_GT(Amplitude(sound, 441, 0), 0.03f);
}

TEST_F(Sounding, SnapshotsNeverUndoThePlayersLevels) {
    auto* all = new MixerGroup;
    auto* music = new MixerGroup;
    music->parent = all;
    music->parameter = "MusicVolume";
    SoundMixer mixer;
    mixer.groups = {music};
    MixerSnapshot quiet, normal;
    // Snapshot levels add to those the player chose: -6 and -20 make -26. A snapshot that doesn't
    // name a group, like the normal one, takes its share back to 0.
    quiet.levels = {{music, -20}};

    Ref<SoundSource> source = Source(SoundClip::Make(Tone(441, 1)));
    source->loop = true;
    source->group = music;
    source->Play();
    EXPECT_TRUE(mixer.SetLevel("MusicVolume", -6));
    EXPECT_FALSE(mixer.SetLevel("Nonsense", -6));
    EXPECT_NEAR(Decibels(Amplitude(Listen(0.2f), 441) / 0.5f), -6, 0.1f);

    Time::SetScale(0.001f);   // transitions take real time
    quiet.TransitionTo(0.5f);
    play.Run(0.25f);
    // Halfway through the transition half of the -20 has come, on top of the player's -6.
    EXPECT_NEAR(music->Decibels(), -16, 0.5f);
    play.Run(0.3f);
    EXPECT_NEAR(Decibels(Amplitude(Listen(0.2f), 441) / 0.5f), -26, 0.1f);
    Time::SetScale(1);
    normal.TransitionTo(0);
    play.Frame();
    // A parent's level adds as well: -6 - 10 = -16.
    all->level = -10;
    EXPECT_NEAR(Decibels(Amplitude(Listen(0.2f), 441) / 0.5f), -16, 0.1f);
    Discard(music);
    Discard(all);
}

TEST_F(Sounding, RoomsAnswerAfterTheSoundIsOver) {
    std::vector<int16_t> knock = Tone(700, 0.05f);
    // The knock lasts 0.05 seconds, so after 0.15 it is over and whatever is still recorded comes
    // from the room.
    auto tail = [&](bool bypass) {
        Ref<SoundSource> source = Source(SoundClip::Make(knock));
        source->bypassReverb = bypass;
        source->Play();
        play.Run(0.15f);
        heard.clear();
        play.Run(0.3f);
        return Loudness(heard);
    };
    EXPECT_LT(tail(false), 0.00001f);
    Ref<ReverbZone> zone = ears->Add<ReverbZone>();
    zone->settings.decayTime = 1.8f;
    zone->settings.room = -300;
    play.Frame();
    EXPECT_LT(tail(true), 0.00001f);
    float here = tail(false);
    EXPECT_GT(here, 0.002f);
    // Longer than the decay of 1.8 seconds, so the old echo does not count towards the next
    // measurement.
    play.Run(3);
    zone->settings.decayTime = 0.2f;
    EXPECT_LT(tail(false), 0.3f * here);   // a small room is silent sooner
    play.Run(2);
    zone->object->SetPosition({100, 0});
    Ref<Object> elsewhere = Object::Create("elsewhere");
    // The zone sits on the listener's own object, so moving it takes that listener along. Another
    // one at the origin has to do the hearing from outside.
    ears->Get<SoundListener>()->SetEnabled(false);
    elsewhere->Add<SoundListener>();
    play.Run(0.1f);
    EXPECT_LT(tail(false), 0.00001f);
}

TEST_F(Sounding, TheLeastImportantFallSilentButKeepTheirTime) {
    // The hum has another frequency than the voice and is very faint, so measuring at 1000 Hz
    // shows the voice alone.
    Ref<SoundClip> hum = SoundClip::Make(Tone(441, 10, 0.005f)), voice = SoundClip::Make(Tone(1000, 10, 0.3f));
    Ref<SoundSource> least = Source(voice);
    least->priority = 200;
    least->Play();
    EXPECT_GT(Amplitude(Listen(0.2f), 1000), 0.2f);
    std::vector<Ref<SoundSource>> crowd;
    // As many as can be heard at once, so that one sound too many is playing. A higher priority
    // number gives way first.
    for (int i = 0; i < Mixing::Audible; ++i) crowd.push_back(Source(hum));
    for (const Ref<SoundSource>& one : crowd) one->Play();
    EXPECT_LT(Amplitude(Listen(0.2f), 1000), 0.001f);
    EXPECT_TRUE(least->Playing());
    for (const Ref<SoundSource>& one : crowd) one->Pause();   // what stands still takes nobody's place
    EXPECT_GT(Amplitude(Listen(0.2f), 1000), 0.2f);
    // Three times 0.2 seconds and the frame before each; the silent stretch counts too.
    EXPECT_NEAR(least->Time(), 0.65f, 0.03f);
}

TEST_F(Sounding, ManyLoudSoundsNeverExceedTheCard) {
    Ref<SoundClip> loud = SoundClip::Make(Tone(200, 1, 0.9f));
    for (int i = 0; i < 12; ++i) Source(loud)->Play();
    // Twelve times 0.9 would be 10.8. ASSERT stops at the first bad sample instead of reporting
    // thousands.
    for (float value : Listen(0.5f)) ASSERT_LE(std::abs(value), 1.0f);
}

TEST_F(Sounding, ShortSoundsPlayOverTheRunningOne) {
    Ref<SoundSource> source = Source(SoundClip::Make(Tone(441, 5)));
    source->Play();
    source->PlayOnce(SoundClip::Make(Tone(1000, 0.5f)), 0.5f);
    std::vector<float> sound = Listen(0.3f);
    EXPECT_NEAR(Amplitude(sound, 441), 0.5f, 0.01f);
    // The short clip's 0.5 times the volume given with it.
    EXPECT_NEAR(Amplitude(sound, 1000), 0.25f, 0.01f);
    play.Run(0.3f);
    EXPECT_LT(Amplitude(Listen(0.2f), 1000), 0.001f);
    EXPECT_TRUE(source->Playing());
}

TEST_F(Sounding, LongTunesAreReadPieceByPieceAndRepeat) {
    EXPECT_FALSE(SoundClip::Load("no such tune"));
    Ref<SoundSource> source = Source(SoundClip::Load("Muzyka/statek"));
    ASSERT_TRUE(source->clip);
    EXPECT_EQ(source->clip->GetState(), SoundClip::State::Loading);
    source->loop = true;
    source->Play();
    play.Run(0.1f);
    // It is playing by now, yet its samples are not held in memory as a whole.
    EXPECT_TRUE(source->clip->Data()->samples.empty());
    EXPECT_GT(source->clip->Length(), 60);
    // Half a second before the end, so listening for one second crosses the seam and ends half a
    // second into the repeat.
    source->SetTime(source->clip->Length() - 0.5f);
    EXPECT_GT(Loudness(Listen(1)), 0.005f);
    EXPECT_NEAR(source->Time(), 0.5f, 0.05f);
    EXPECT_LT(LargestStep(heard), 0.1f);
    EXPECT_TRUE(play.log.empty());
}

TEST_F(Sounding, ReleasedClipsPlayToTheirEnd) {
    Ref<SoundClip> clip = SoundClip::LoadNow("ship/door-open-1");
    ASSERT_EQ(clip->GetState(), SoundClip::State::Ready);
    Ref<SoundSource> source = Source(clip);
    source->Play();
    SoundClip::FreeUnused();
    EXPECT_EQ(clip->GetState(), SoundClip::State::Ready);   // somebody plays it
    // Keeping and releasing once drops the last claim and frees the clip at once, unlike
    // FreeUnused, which spares what is playing. The running sound still reaches its end.
    clip->Keep();
    clip->Release();
    EXPECT_EQ(clip->GetState(), SoundClip::State::Freed);
    EXPECT_GT(Loudness(Listen(0.2f)), 0.01f);
    play.Run(0.5f);
    EXPECT_FALSE(source->Playing());
    source->Play();                                          // loads again
    play.Frame();
    EXPECT_GT(Loudness(Listen(0.2f)), 0.01f);
}

TEST_F(Sounding, ClipsLoadOnAThreadOfTheirOwn) {
    SoundClip::inBackground = true;
    Ref<SoundClip> clip = SoundClip::Load("fight/explosion");
    // Frames go on while the loader works. The bound on tries makes a stuck load fail below
    // instead of hanging the test.
    for (int tries = 0; tries < 2000 && clip->GetState() == SoundClip::State::Loading; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        play.Frame();
    }
    SoundClip::inBackground = false;
    EXPECT_EQ(clip->GetState(), SoundClip::State::Ready);
    EXPECT_GT(clip->Length(), 0.5f);
}

TEST_F(Sounding, TheCardDrivesTheTimeOnceThereIsOne) {
    // SDL's dummy driver takes samples at the pace of a real card but plays nothing. It has to be
    // chosen before the device is opened.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sound::Open();
    Ref<SoundSource> source = Source(SoundClip::Make(Tone(441, 0.5f)));
    source->Play();
    play.Run(1);   // takes hardly any real time
    // A second of game time has passed for a clip of half a second, so the card's clock is what
    // counts now.
    EXPECT_TRUE(source->Playing());
    for (int tries = 0; tries < 1000 && source->Playing(); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        play.Frame();
    }
    EXPECT_FALSE(source->Playing());
    Sound::Close();
}
