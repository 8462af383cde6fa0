/*
 * Plays sounds through the audio service copied from its template and reads the sources
 * themselves: clip, volume, pitch, time. Event requests pass through TryPlayEvent or
 * MaintainEventLoop, which choose a source from a numbered pool or refuse, and a refused one
 * leaves its reason in LastPlaybackRejection. Fades are checked by running for part of their time
 * and then past their end. The room tests build on the same fixture and add a ship whose acoustics
 * change the sources that are already sounding.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/LowPassFilter.h"
#include "engine/audio/ReverbZone.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Asset.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/ObjectFile.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/RoomAcousticsManager.h"
#include "game/sound/AudioManager.h"
#include "game/sound/AudioMixerManager.h"
#include "game/sound/RoomAcousticsSettings.h"
#include "game/sound/SimpleAudioEvent.h"
#include "game/sound/SoundComponents.h"
#include "tests/support/Play.h"

namespace {

// The game's own audio service, with a camera that listens.
class GameSound : public testing::Test {
protected:
    // The first member, so it is made before the objects below and goes after them.
    Play play;
    Ref<Object> eye = Object::Create("Camera");
    Ref<AudioManager> audio;
    // One second at 44100 samples a second, at a constant level.
    Ref<SoundClip> second = SoundClip::Make(std::vector<int16_t>(44100, 1000));
    std::vector<Ref<SimpleAudioEvent>> events;

    GameSound() {
        eye->tag = "MainCamera";
        eye->SetPosition({0, 0, -22});
        eye->Add<Camera>();
        eye->Add<SoundListener>();
        audio = Copy(Templates::Find("Services/Audio"))->Get<AudioManager>();
        // Gives the service a frame to start before a test uses it.
        play.Frame();
    }
    ~GameSound() override {
        // The events are made with new and belong to no scene, so they have to be given back by
        // hand.
        for (const auto& event : events) Discard(event);
    }

    // A lower number is more important: 100 pushes out 128.
    Ref<SimpleAudioEvent> Event(int priority = 128) {
        auto* event = new SimpleAudioEvent;
        event->clips = {second};
        event->Priority = priority;
        events.emplace_back(event);
        return event;
    }
    bool PlayAt(Ref<SimpleAudioEvent> event, Vector3 place, int pool = 1, Ref<Entity> emitter = nullptr) {
        // The true makes the sound spatial, so distance counts. Flat sounds pass false.
        return audio->TryPlayEvent(event, pool, place, true, 1, emitter);
    }
};

}

TEST_F(GameSound, EachPoolTakesItsSourcesInTurns) {
    std::vector<int> used;
    for (int i = 0; i < 6; ++i) {
        audio->Audio1S(second, 1, 1);
        used.push_back(audio->a1);
    }
    // The field holds the source that comes next, so after the first call it is 1. With five
    // sources it goes from 4 back to 0.
    EXPECT_EQ(used, (std::vector<int>{1, 2, 3, 4, 0, 1}));
    audio->AudioRandom(second, second, second, 4, 1);
    EXPECT_EQ(audio->a4, 0);
    audio->a2 = 3;
    audio->AudioRandom(second, second, second, 2, 1);
    // Here the turn goes from 3 straight to 0, without the step to 4 that Audio1S takes.
    EXPECT_EQ(audio->a2, 0);
}

TEST_F(GameSound, TheLastMusicAskedForPlaysAlone) {
    audio->LoadMusic("Muzyka/statek", 2);
    play.Run(0.5f);
    EXPECT_TRUE(audio->MusicSource->Playing());
    // A quarter of the two seconds' fade has passed, so the volume must be on its way, neither
    // silent nor full.
    EXPECT_GT(audio->MusicSource->volume, 0.1f);
    EXPECT_LT(audio->MusicSource->volume, 0.8f);
    audio->LoadMusicAction("Muzyka/walka");
    play.Run(1.2f);
    EXPECT_FALSE(audio->MusicSource->Playing());
    EXPECT_TRUE(audio->MusicActionSource->Playing());
    // The calm music isn't only stopped: its whole group is turned down to near silence.
    EXPECT_LT(audio->MusicGroup->Decibels(), -79);

    audio->WylaczMuzeZa(1);
    // Stops within the one second's fade, so the new tune is asked for while the old one is still
    // going out. The end of that fade must not silence it.
    play.Run(0.3f);
    audio->LoadMusic("Muzyka/planeta", 0);   // new music plays on when the old one has faded out
    play.Run(1.5f);
    EXPECT_TRUE(audio->MusicSource->Playing());
    EXPECT_EQ(audio->MusicSource->volume, 1);
    EXPECT_FALSE(audio->MusicActionSource->Playing());

    audio->WlaczMuzykeDoSklepu();
    play.Run(0.2f);
    EXPECT_EQ(audio->MusicSource->clip->name, "Muzyka/poscig");
    audio->WlaczMuzykePoSklepie();
    play.Run(0.2f);
    // The tune from before the shop is remembered and comes back.
    EXPECT_EQ(audio->MusicSource->clip->name, "Muzyka/planeta");

    // A static switch that outlives the test, so it is put back below.
    GameMenager::DebugPlaceBootstrapMode = true;   // developers work in silence
    play.Frame();
    audio->LoadMusic("Muzyka/statek", 0);
    play.Run(0.2f);
    EXPECT_FALSE(audio->MusicSource->Playing());
    GameMenager::DebugPlaceBootstrapMode = false;
    EXPECT_TRUE(play.log.empty());
}

TEST_F(GameSound, ATuneFadesOutWhileTheNextBegins) {
    const auto tunes = [] {
        // Looks through all the sources in the scene, since the tune that fades out no longer
        // plays on MusicSource.
        return std::ranges::count_if(FindAll<SoundSource>(), [](const Ref<SoundSource>& one) { return one->Playing() && one->clip && one->clip->name.starts_with("Muzyka/"); });
    };
    audio->LoadMusic("Muzyka/statek", 0);
    play.Run(1.5f);
    EXPECT_EQ(tunes(), 1);
    audio->LoadMusic("Muzyka/walka", 0);
    play.Run(0.4f);
    EXPECT_EQ(tunes(), 2);
    play.Run(1);
    EXPECT_EQ(tunes(), 1);
    EXPECT_EQ(audio->MusicSource->clip->name, "Muzyka/walka");
}

TEST_F(GameSound, LongTunesGoOnWithTheirNextEighth) {
    audio->LoadMusic("Muzyka/statek", 0);
    play.Run(0.1f);
    // Jumps ahead instead of playing for over a minute.
    audio->MusicSource->SetTime(70);
    audio->WylaczMuzeZa(1);
    play.Run(1.2f);
    audio->LoadMusic("Muzyka/mapa", 0);
    play.Run(2);
    EXPECT_LT(audio->MusicSource->Time(), 3);
    audio->LoadMusicAction("Muzyka/walka");
    play.Run(1.2f);
    audio->LoadMusic("Muzyka/statek", 0);
    play.Run(0.5f);
    // Left at about 71 seconds, the tune comes back at 120, the start of a later eighth, and has
    // played for half a second since.
    EXPECT_NEAR(audio->MusicSource->Time(), 120.5f, 0.5f);
    audio->LoadMusic("Muzyka/mapa", 0);
    play.Run(0.5f);
    // This one was heard before as well, yet it begins anew.
    EXPECT_LT(audio->MusicSource->Time(), 1);
}

TEST_F(GameSound, AmbientSoundsChangeSoftly) {
    Ref<SoundClip> other = SoundClip::Make(std::vector<int16_t>(44100));
    audio->WlaczAmientSound(second, 0.4f);
    play.Run(1.2f);
    EXPECT_NEAR(audio->AmbientSounds->volume, 0.4f, 0.01f);
    audio->WlaczAmientSound(other, 0.6f);
    play.Run(0.5f);
    // Both share one source, so the old clip has to fade out before the new one can be put in. At
    // half a second it is still there.
    EXPECT_EQ(audio->AmbientSounds->clip, second);
    play.Run(1.7f);
    EXPECT_EQ(audio->AmbientSounds->clip, other);
    EXPECT_NEAR(audio->AmbientSounds->volume, 0.6f, 0.01f);
    // Breaks into a fade-out again: what is left of it must neither stop the new sound nor pull
    // its volume down.
    audio->WylaczAmbiensSound();
    play.Run(0.3f);
    audio->PlayNewAmbientSound(second, 0.5f);   // the end of the one before isn't its end
    play.Run(1.2f);
    EXPECT_TRUE(audio->AmbientSounds->Playing());
    EXPECT_NEAR(audio->AmbientSounds->volume, 0.5f, 0.01f);
}

TEST_F(GameSound, FarSoundsAreLeftOutUnlessTheyAreSeen) {
    Ref<SimpleAudioEvent> event = Event();
    EXPECT_FALSE(PlayAt(event, {250, 0}));
    EXPECT_EQ(audio->LastPlaybackRejection, AudioManager::PlaybackRejection::Distance);
    EXPECT_EQ(audio->DistanceRejections, 1);
    eye->SetPosition({0, 0, -900});   // now it is on the screen
    EXPECT_TRUE(PlayAt(event, {250, 0}));
    // A limit of the event's own holds even for what is on the screen: 150 is in view here, as 250
    // was.
    event->CullDistance = 100;
    EXPECT_FALSE(PlayAt(event, {150, 0}));
    EXPECT_TRUE(audio->TryPlayEvent(event, 1, {150, 0}, false, 1, nullptr));   // flat sounds have no distance
}

TEST_F(GameSound, EventsKeepTheirIntervalAndTheirNumberWithinTheirScope) {
    // The 0.55 seconds below are hardly 0.006 of game time, so an interval counted in game time
    // would still refuse the last call.
    Time::SetScale(0.01f);   // real time counts
    Ref<SimpleAudioEvent> event = Event();
    event->MinInterval = 0.5f;
    EXPECT_TRUE(PlayAt(event, {0, 0}));
    EXPECT_FALSE(PlayAt(event, {5, 0}));
    EXPECT_EQ(audio->LastPlaybackRejection, AudioManager::PlaybackRejection::Cooldown);
    // The interval holds for a neighbourhood, not for the whole world: 5 away still counts as the
    // same place, 15 away doesn't.
    EXPECT_TRUE(PlayAt(event, {15, 0}));
    play.Run(0.55f);
    EXPECT_TRUE(PlayAt(event, {0, 0}));
    Time::SetScale(1);

    Ref<SimpleAudioEvent> voice = Event();
    voice->MaxSimultaneous = 2;
    voice->PlaybackLimitScope = AudioEvent_::LimitScope::Emitter;
    EXPECT_TRUE(PlayAt(voice, {}, 2, eye));
    // The limit counts across pools: one voice in pool 2 and one in pool 3 already make two for
    // this emitter.
    EXPECT_TRUE(PlayAt(voice, {}, 3, eye));
    EXPECT_FALSE(PlayAt(voice, {}, 2, eye));
    EXPECT_EQ(audio->LastPlaybackRejection, AudioManager::PlaybackRejection::Concurrency);
    // Another emitter has a count of its own.
    EXPECT_TRUE(PlayAt(voice, {}, 2, audio->object));
}

TEST_F(GameSound, InAFullPoolTheLeastImportantGivesWay) {
    // Fills all five sources with equal priority 128, at distances from 0 to 4, so that distance
    // alone decides among them.
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(PlayAt(Event(), {static_cast<float>(i), 0}, 4));
    EXPECT_FALSE(PlayAt(Event(), {50, 0}, 4));   // farther than all of them
    EXPECT_EQ(audio->LastPlaybackRejection, AudioManager::PlaybackRejection::PoolFull);
    Ref<SimpleAudioEvent> important = Event(100);
    EXPECT_TRUE(PlayAt(important, {50, 0}, 4));
    EXPECT_EQ(audio->Audio4[4]->priority, 100);  // the farthest one was taken
    // The event's own 200 would lose against 128, but as a flat sound it gets in.
    EXPECT_TRUE(audio->TryPlayEvent(Event(200), 4, {}, false, 1, nullptr));   // flat ones count as 64

    struct Bad {
        int pool;
        float volume;
    };
    // Pools run from 1 to 4, and the volume must be finite and above zero. Each case breaks one of
    // these, and is refused before a source is looked for.
    for (Bad bad : {Bad{0, 1}, {5, 1}, {1, 0}, {1, -1}, {1, INFINITY}}) {
        EXPECT_FALSE(audio->TryPlayEvent(important, bad.pool, {}, false, bad.volume, nullptr));
        EXPECT_EQ(audio->LastPlaybackRejection, AudioManager::PlaybackRejection::InvalidRequest);
    }
}

TEST_F(GameSound, LoopsLiveAsLongAsSomebodyAsksForThem) {
    Ref<Object> fire = Object::Create("fire");
    Ref<SimpleAudioEvent> burning = Event();
    auto sounding = [&] {
        int count = 0;
        for (const Ref<SoundSource>& source : audio->Audio2) count += source->Playing();
        return count;
    };
    for (int frame = 0; frame < 120; ++frame) {
        // Asked again in each frame, the loop keeps its source instead of taking another. The
        // pitch of 5 is above the limit and ends up as 3.
        EXPECT_TRUE(audio->MaintainEventLoop(burning, 2, {}, 1, fire, 5));
        play.Frame();
    }
    EXPECT_EQ(sounding(), 1);   // beyond the clip's length, on one source
    EXPECT_EQ(audio->Audio2[0]->pitch, 3);
    // A loop outlasts its last request by a moment, so that a missed frame or two doesn't cut it.
    // After 0.2 seconds it still sounds, after 0.3 it is gone.
    play.Run(0.2f);
    EXPECT_EQ(sounding(), 1);
    play.Run(0.1f);
    EXPECT_EQ(sounding(), 0);
    // A pitch that is not a number must not leave behind a loop that can't be stopped.
    audio->MaintainEventLoop(burning, 2, {}, 1, fire, NAN);
    audio->StopEventsFromEmitter(fire);
    EXPECT_EQ(sounding(), 0);
    audio->MaintainEventLoop(burning, 2, {}, 1, fire, 1);
    DestroyNow(fire);
    // One frame is much shorter than that respite, so it is the emitter's end that stops the loop.
    play.Frame();
    EXPECT_EQ(sounding(), 0);
}

TEST_F(GameSound, CollectingSoundsLikeAScale) {
    Ref<SimpleAudioEvent> event = Event();
    event->PiczujSchodkowo = true;
    // Each call goes up by 0.1. After 1.3 the scale starts over at 0.8, one step below the very
    // first note.
    for (float pitch : {0.9f, 1.0f, 1.1f, 1.2f, 1.3f, 0.8f, 0.9f}) EXPECT_NEAR(event->Next2DPitch(), pitch, 0.001f);
}

TEST_F(GameSound, AnEngineSoundsHigherTheFasterItFlies) {
    Ref<Object> craft = Object::Create("craft");
    // Without gravity the speed stays as it is set, and a fall doesn't add to it.
    craft->Add<Body>()->gravityScale = 0;
    Ref<SoundSource> source = craft->Add<SoundSource>();
    source->clip = second;
    source->loop = true;
    Ref<SoundPitch> engine = craft->Add<SoundPitch>();
    play.Run(0.1f);
    // At rest the pitch is 0.8, at high speed 1.5, and a speed of 3 lies halfway between: 0.8 +
    // 0.35 = 1.15.
    for (auto [speed, pitch] : {std::pair{3.0f, 1.15f}, {9.0f, 1.5f}, {0.0f, 0.8f}}) {
        craft->Get<Body>()->SetVelocity({speed, 0});
        // The pitch glides to its new value, so it gets time to settle.
        play.Run(4);
        EXPECT_NEAR(source->pitch, pitch, 0.02f) << speed;
    }
    engine->CzyWlaczyc(false);
    play.Run(0.7f);
    EXPECT_FALSE(source->Playing());
    engine->CzyWlaczyc(true);
    play.Run(0.7f);
    EXPECT_TRUE(source->Playing());
    EXPECT_NEAR(source->volume, engine->Volume, 0.01f);
}

TEST_F(GameSound, VolumesOfTheSettingsReachTheMixer) {
    // The first value goes to the effects, the second to the music, whatever the method's name
    // suggests.
    audio->object->Get<AudioMixerManager>()->UpdateMusicVolume(0.5f, 0);
    float level = 0;
    Ref<SoundMixer> mixer = Assets::Find<SoundMixer>("Mixer/Game");
    ASSERT_TRUE(mixer->Level("SfxVolume", level));
    // Half the volume is 20 * log10(0.5) = -6.02 decibels. Zero has no logarithm, so silence is
    // set to -60.
    EXPECT_NEAR(level, -6.02f, 0.01f);
    ASSERT_TRUE(mixer->Level("MusicVolume", level));
    EXPECT_NEAR(level, -60, 0.01f);
}

TEST_F(GameSound, EverySoundEventHasItsClips) {
    std::vector<Ref<SimpleAudioEvent>> all = Assets::FindAll<SimpleAudioEvent>("Sounds");
    EXPECT_GT(all.size(), 50u);
    for (const Ref<SimpleAudioEvent>& event : all) {
        EXPECT_FALSE(event->clips.empty()) << event->name;
        for (const Ref<SoundClip>& clip : event->clips) {
            // Has to stop the test here, as the next line reads the clip's length.
            ASSERT_TRUE(clip) << event->name;
            EXPECT_GT(clip->Length(), 0.01f) << clip->name;
        }
    }
    EXPECT_TRUE(play.log.empty());
}

// --- Rooms

class ShipSound : public GameSound {
protected:
    Ref<RoomAcousticsManager> acoustics;
    ShipRooms ship;

    ShipSound() {
        // The manager gets the ship's rooms before the acoustics start, which take their rooms
        // from it.
        Object::Create("ship")->Add<MyShip_Manager>()->SO_ShipRooms = &ship;
        RoomAcousticsManager::Bootstrap();
        acoustics = RoomAcousticsManager::Instance;
        play.Frame();
    }

    // Around the place, one unit a cell.
    Ref<Room> Build(Vector3 place, int width, int height) {
        Ref<Room> room = Object::Create("room")->Add<Room>();
        room->object->SetPosition(place);
        room->object->SetLocalScale({static_cast<float>(width), static_cast<float>(height), 1});
        room->Width = width;
        room->Height = height;
        room->RoomBoundry = room->object->Add<SpriteRenderer>();
        // One pixel at one pixel a unit, with its pivot in the middle: scaled by width and height,
        // it covers exactly the room's cells around its place.
        room->RoomBoundry->sprite = Sprite::Make(Texture::White(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1);
        // Replaces the list, so a room built earlier no longer counts, though its object still
        // stands.
        ship.AllRoomsStatku = {room};
        // Spares the tests the wait until the acoustics look again by themselves.
        acoustics->ForceRefresh();
        return room;
    }
};

TEST_F(ShipSound, RoomsAnswerByTheirSize) {
    struct Case {
        int width, height;
        RoomAcousticsProfile profile;
    };
    // Area decides first: 36 cells are dry, 72 a small room, 110 a large one. The last case has
    // only 32 cells, yet its length of 16 makes it large.
    for (Case one : {Case{6, 6, RoomAcousticsProfile::Dry}, {9, 8, RoomAcousticsProfile::SmallRoom},
                     {11, 10, RoomAcousticsProfile::LargeRoom}, {16, 2, RoomAcousticsProfile::LargeRoom}}) {
        Build({}, one.width, one.height);
        EXPECT_EQ(acoustics->CurrentProfile(), one.profile) << one.width << " x " << one.height;
        EXPECT_EQ(acoustics->object->Get<ReverbZone>()->Enabled(), one.profile != RoomAcousticsProfile::Dry);
    }
    // By its 400 cells this room would be large, but a profile set on the room itself goes first.
    // It is set after Build has refreshed, hence the second refresh.
    Build({}, 20, 20)->AcousticsProfile = RoomAcousticsProfile::Dry;
    acoustics->ForceRefresh();
    EXPECT_EQ(acoustics->CurrentProfile(), RoomAcousticsProfile::Dry);
    Build({100, 0}, 20, 20);   // the captain is elsewhere
    EXPECT_FALSE(acoustics->CurrentRoom());
}

TEST_F(ShipSound, WhatHappensOutsideTheHullIsMuffled) {
    Build({}, 11, 10);
    Ref<SimpleAudioEvent> event = Event();
    Ref<Object> rocks = Object::Create("rocks");
    // The room reaches 5.5 to each side, so a source at 30 is well outside.
    ASSERT_TRUE(audio->MaintainEventLoop(event, 1, {30, 0}, 1, rocks, 1));
    Ref<SoundSource> source = audio->Audio1[0];
    auto cutoff = [&] { return source->object->Get<LowPassFilter>()->cutoff; };
    EXPECT_NEAR(source->volume, 0.38f, 0.001f);
    EXPECT_NEAR(cutoff(), 1100, 1);
    audio->MaintainEventLoop(event, 1, {30, 0}, 0.5f, rocks, 1);   // a quieter loop stays behind its wall
    // The volume asked for is multiplied by the wall's share: 0.5 * 0.38 = 0.19. Set plainly, the
    // loop would jump to 0.5 and sound as if inside.
    EXPECT_NEAR(source->volume, 0.19f, 0.001f);
    // Reaches the loop that is already sounding without another request: its share rises from 0.38
    // to 0.6, which gives 0.3, and the filter lets more through.
    acoustics->SetExteriorOpening(0.5f);
    EXPECT_NEAR(source->volume, 0.3f, 0.001f);
    EXPECT_NEAR(cutoff(), 5050, 1);

    ASSERT_TRUE(PlayAt(event, {2, 0}, 2));   // inside
    EXPECT_EQ(audio->Audio2[0]->volume, 1);
    EXPECT_NEAR(audio->Audio2[0]->reverbMix, 0.52f, 0.001f);
    ASSERT_TRUE(audio->TryPlayEvent(event, 3, {}, false, 1, nullptr));
    // A flat sound has no place in the room, so the room doesn't answer it.
    EXPECT_TRUE(audio->Audio3[0]->bypassReverb);

    acoustics->SetEnabled(false);            // the player prefers it dry
    // Back to the 0.5 that was asked for. The volume before the wall must therefore be kept apart
    // from the muffled one.
    EXPECT_NEAR(source->volume, 0.5f, 0.001f);
    EXPECT_FALSE(source->object->Get<LowPassFilter>()->Enabled());
    EXPECT_EQ(audio->Audio2[0]->reverbMix, 1);
    EXPECT_FALSE(acoustics->object->Get<ReverbZone>()->Enabled());
}
