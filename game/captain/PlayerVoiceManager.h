#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/captain/PlayerVoiceType.h"

class Body;
class FeedbackPlayer;
class SoundClip;
class SoundSource;

// The captain's remarks, one at a time. Those of an occasion come in a shuffled order, each once before any comes again.
class PlayerVoiceManager : public Component {
public:
    using PlayerVoiceType = ::PlayerVoiceType;
    using Clips = std::vector<Ref<SoundClip>>;

    static inline Ref<PlayerVoiceManager> instance;

    Ref<SoundSource> PlayerVoiceSource;
    Clips GoToTheShip, OnLevelBegin, AtakNaStatek, BrakSpania, LowFood, NewBuilding, NewZalogant, PochwalaPoWalce, NoFuelInMiniStatek,
        MiniStatekReady, ShipHasHoles, NoMoreHoles;
    // The order in which they are played.
    Clips goToTheShipList, onLevelBeginList, atakNaStatekList, brakSpaniaList, lowFoodList, newBuildingList, newZalogantList,
        pochwalaPoWalceList, noFuelInMiniStatekList, miniStatekReadyList, shipHasHolesList, noMoreHolesList;
    Clips excelentList, Intro;   // these in their authored order

    bool IsPlaying() const;
    void Play(Clips& clips);                            // at once, over what he says; the setting may forbid it
    void PlayZOpoznieniem(Clips& clips, float delay);   // after s, once he is silent

    // Often reported, so he says it only now and then.
    void PlayBrakSpaniaOnce(float delay) { StartRoutine(PlayNowAndThen(&brakSpaniaList, delay, 120, &canPlayBrakSpania)); }
    void PlayLowFoodOnce(float delay) { StartRoutine(PlayNowAndThen(&lowFoodList, delay, 120, &canPlayLowFood)); }
    void PlayExcelentOnce(float delay) { StartRoutine(PlayNowAndThen(&excelentList, delay, 6, &canPlayEcxelent)); }
    void PlayerVoice(PlayerVoiceType type);

    static Clips ShuffleClips(Clips clips);

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();

private:
    Routine PlayZOpoznieniemCoroutine(Clips* clips, float delay);
    Routine PlayNowAndThen(Clips* clips, float delay, float pause, bool* free);

    bool canPlayBrakSpania = true, canPlayLowFood = true, canPlayEcxelent = true;
};

// Called by clips in which he laughs.
class PlaySmiechFromAnim : public Component {
public:
    Ref<FeedbackPlayer> SmiechFF;
    void Smiech();
};

// An engine that sounds higher the faster its body is.
class SoundPitchFromRigidbody : public Component {
public:
    float minPitch = 0.5f, maxPitch = 2;
    float minSpeedForPitchChange = 1, maxSpeedForMaxPitch = 10;   // units/s
    Ref<Body> rb;
    Ref<SoundSource> audioSource;
    void Update();
};
