/*
 * Plays the captain's remarks from one sound source. On enabling, the clips of most occasions are
 * copied into shuffled play lists; each remark takes the front clip of its list and moves it to
 * the back. Delayed remarks are routines that wait until he is silent, and a flag for each
 * frequent occasion keeps a second routine from starting before a pause is over. Two small
 * companions play a laugh and tie the pitch of a sound to the speed of a body.
 */
#include "game/captain/PlayerVoiceManager.h"

#include "engine/animation/Feedback.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/common/Actions.h"
#include "game/save/GameSettingsService.h"

DESCRIBE(PlayerVoiceManager, PlayerVoiceSource, GoToTheShip, OnLevelBegin, AtakNaStatek, BrakSpania, LowFood, NewBuilding, NewZalogant,
         PochwalaPoWalce, NoFuelInMiniStatek, MiniStatekReady, ShipHasHoles, NoMoreHoles, excelentList, Intro)
DESCRIBE(PlaySmiechFromAnim, SmiechFF, Smiech)
DESCRIBE(SoundPitchFromRigidbody, minPitch, maxPitch, minSpeedForPitchChange, maxSpeedForMaxPitch, rb, audioSource)

void PlayerVoiceManager::OnEnable() {
    Actions::PlayerVoice.Add(this, &PlayerVoiceManager::PlayerVoice);
    const std::pair<Clips*, const Clips*> occasions[] = {
        {&goToTheShipList, &GoToTheShip},         {&onLevelBeginList, &OnLevelBegin},       {&atakNaStatekList, &AtakNaStatek},
        {&brakSpaniaList, &BrakSpania},           {&lowFoodList, &LowFood},                 {&newBuildingList, &NewBuilding},
        {&newZalogantList, &NewZalogant},         {&pochwalaPoWalceList, &PochwalaPoWalce}, {&noFuelInMiniStatekList, &NoFuelInMiniStatek},
        {&miniStatekReadyList, &MiniStatekReady}, {&shipHasHolesList, &ShipHasHoles},       {&noMoreHolesList, &NoMoreHoles}};
    // The authored clips are copied, not reordered, so each enabling shuffles from the full set.
    for (auto [order, clips] : occasions) *order = ShuffleClips(*clips);
}

void PlayerVoiceManager::OnDisable() {
    Actions::PlayerVoice.Remove(this, &PlayerVoiceManager::PlayerVoice);
    // Left false by a routine that was cut off, a flag would silence its remark for good.
    canPlayBrakSpania = canPlayLowFood = canPlayEcxelent = true;   // their routines have ended
}

PlayerVoiceManager::Clips PlayerVoiceManager::ShuffleClips(Clips clips) {
    // Swaps the last open place with a random one up to and including itself, then closes it: with
    // 3 clips, place 2 trades with one of 0 to 2, then place 1 with 0 or 1. Empty and single lists
    // skip the loop.
    for (size_t left = clips.size(); left > 1; --left) std::swap(clips[static_cast<size_t>(Random::Range(0, static_cast<int>(left)))], clips[left - 1]);
    return clips;
}

// Without a source he counts as silent, so a waiting routine ends instead of waiting on.
bool PlayerVoiceManager::IsPlaying() const { return PlayerVoiceSource && PlayerVoiceSource->Playing(); }

void PlayerVoiceManager::Play(Clips& clips) {
    // A remark that can't be played leaves the order alone, so its clip is still the next one.
    if (clips.empty() || !PlayerVoiceSource || !GameSettingsService::VoiceReactionsEnabled()) return;
    PlayerVoiceSource->clip = clips.front();
    PlayerVoiceSource->Play();
    // From a, b, c, clip a is played and the list becomes b, c, a.
    std::rotate(clips.begin(), clips.begin() + 1, clips.end());
}

// The routine keeps a pointer to the list and outlives this call, so pass a list that lives as
// long as the manager, not a local one.
void PlayerVoiceManager::PlayZOpoznieniem(Clips& clips, float delay) { StartRoutine(PlayZOpoznieniemCoroutine(&clips, delay)); }

Routine PlayerVoiceManager::PlayZOpoznieniemCoroutine(Clips* clips, float delay) {
    co_await Seconds(delay);
    while (IsPlaying()) co_await NextFrame();
    Play(*clips);
}

Routine PlayerVoiceManager::PlayNowAndThen(Clips* clips, float delay, float pause, bool* free) {
    // Takes the flag and looks at its old value in one step: the first caller goes on, later ones
    // leave at once. With a delay of 2 s and a pause of 120 s the occasion is free again after 122
    // s at the earliest.
    if (!std::exchange(*free, false)) co_return;
    co_await PlayZOpoznieniemCoroutine(clips, delay);
    co_await Seconds(pause);
    *free = true;
}

void PlayerVoiceManager::PlayerVoice(PlayerVoiceType type) {
    if (type == PlayerVoiceType::OnLevelBegin) Play(onLevelBeginList);
    if (type == PlayerVoiceType::GoToTheShip) Play(goToTheShipList);
}

// --- Companions

void PlaySmiechFromAnim::Smiech() {
    if (SmiechFF) SmiechFF->Play();
}

void SoundPitchFromRigidbody::Update() {
    if (!rb || !audioSource) return;
    // With the default values a speed of 5.5 lies halfway between 1 and 10, which gives 0.5 + 0.5
    // * 1.5 = 1.25.
    audioSource->pitch = Lerp(minPitch, maxPitch, InverseLerp(minSpeedForPitchChange, maxSpeedForMaxPitch, rb->Velocity().Length()));
}
