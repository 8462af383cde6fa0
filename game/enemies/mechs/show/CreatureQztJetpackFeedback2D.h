#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

class EfektRozw;
class ParticleSystem;

// A mech's engines: flames and their noise, as strong as the thrust. Out of the picture they are silent.
class CreatureQztJetpackFeedback2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    std::vector<Ref<ParticleSystem>> exhaust;
    std::vector<Ref<Object>> nozzles;            // the one of each exhaust; its up side is closed
    Ref<EfektRozw> engineLoopEffect;             // its sound
    float fadeIn = 0.14f, fadeOut = 0.24f;       // s
    float minimumPitch = 0.8f, maximumPitch = 1.35f, pitchResponse = 3;   // the last one: change a second
    float visibilityMargin = 8;                  // world units

    float ExhaustWeight = 0, EnginePitch = 0.8f;
    bool LoopPlaying = false;
    void Clear();

    void OnCreate();
    void LateUpdate();
    void OnDisable() { Clear(); }

private:
    void PauseExhaust();
    void ResumeExhaust();
    bool Seen();
    void ShowExhaust();
    void KeepSound();
    void StopLoop();
    void StopPlayback();

    Ref<ProceduralCreature2D> core;
    Ref<CreatureJetpack2D> jetpack;
    Ref<CreatureAgentLife2D> life;
    std::vector<float> rates;                    // as authored
    float visibilityTimer = 0, audioTimer = 0;   // s
    bool visible = false, pausedParticles = false, emitting = false;
};
