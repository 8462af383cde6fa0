#pragma once

#include "engine/object/Component.h"

class SimpleAudioEvent;
class SoundSource;

// The voice of somebody who talks, one sentence at a time. Added to whoever says something.
class CrewConversationVoice : public Component {
public:
    static Ref<CrewConversationVoice> GetOrCreate(const Ref<Object>& actor);
    float Speak(const Ref<SimpleAudioEvent>& sentence);   // how long it lasts, s; 0: nothing is heard
    void Stop();
    void OnDisable() { Stop(); }

private:
    Ref<SoundSource> mouth;
};
