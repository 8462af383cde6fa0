/*
 * Plays a random clip of a sentence from a sound source made at first need, and tells how long it
 * lasts, so that the caller can time the talk. A new sentence cuts off the last.
 */
#include "game/crew/talk/CrewConversationVoice.h"

#include <algorithm>

#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/save/GameSettingsService.h"
#include "game/sound/SimpleAudioEvent.h"

DESCRIBE(CrewConversationVoice)

Ref<CrewConversationVoice> CrewConversationVoice::GetOrCreate(const Ref<Object>& actor) {
    Ref<CrewConversationVoice> voice = actor->Get<CrewConversationVoice>();
    return voice ? voice : actor->Add<CrewConversationVoice>();
}

float CrewConversationVoice::Speak(const Ref<SimpleAudioEvent>& sentence) {
    Stop();
    if (!sentence || sentence->clips.empty()) return 0;
    Ref<SoundClip> clip = Random::Of(sentence->clips);
    if (!clip) return 0;
    if (!mouth) {
        Ref<Object> place = Object::Create("Voice", object);
        // Inactive while it is set up, so that the source isn't enabled before `playOnEnable` is
        // off.
        place->SetActive(false);
        mouth = place->Add<SoundSource>();
        mouth->playOnEnable = false;
        mouth->group = Assets::Find<MixerGroup>("Mixer/Fx");
        place->SetActive(true);
    }
    const Vector3 here = object->Position();
    if (GameSettingsService::VoiceReactionsEnabled()) sentence->PlayAccepted(*mouth, clip, here, true, 1, here.z);   // a silent talk takes as long
    // A higher pitch shortens the clip: 3 s at 1.5 last 2 s. The lower limit prevents division by
    // zero.
    return clip->Length() / std::max(mouth->pitch, 0.1f);
}

void CrewConversationVoice::Stop() {
    if (mouth) mouth->Stop();
}
