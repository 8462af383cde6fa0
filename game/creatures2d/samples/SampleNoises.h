#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

class MixerGroup;
class SoundSource;

// Lets all creatures of the scene be heard: steps, landings, shots, hits and jets. Heavy ones sound deeper.
class SampleNoises : public Component {
public:
    Ref<MixerGroup> group;
    float volume = 1;
    void Start();
    void LateUpdate();

private:
    struct Jet {
        Ref<CreatureJetpack2D> pack;
        Ref<SoundSource> roar;
    };
    std::vector<Jet> jets;
    std::array<Ref<SoundSource>, 12> voices;   // in turn, so that each noise has a place and a pitch of its own
    size_t next = 0;

    Ref<SoundSource> MakeSource() const;
    void Hear(const CreatureSignal2D& signal);
    void Play(const std::string& clip, Vector2 at, float loudness, float pitch);
};
