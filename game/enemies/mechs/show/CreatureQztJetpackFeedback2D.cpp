/*
 * Drives flames and an engine loop from one weight that follows the jetpack's thrust smoothly.
 * LateUpdate passes its gates first, alive, not paused and in view, and only then moves
 * ExhaustWeight and EnginePitch. ShowExhaust must run before KeepSound, because it sets the
 * emitting flag that decides whether the loop may sound. Spawn, death, despawn and disabling all
 * lead to Clear, which cuts both off at once.
 */
#include "game/enemies/mechs/show/CreatureQztJetpackFeedback2D.h"

#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/show/CreatureQztMechFeedback2D.h"
#include "game/sound/AudioManager.h"

DESCRIBE(CreatureQztJetpackFeedback2D, exhaust, nozzles, engineLoopEffect, fadeIn, fadeOut, minimumPitch, maximumPitch, pitchResponse, visibilityMargin)

namespace {

constexpr float Nothing = 0.005f;

}

void CreatureQztJetpackFeedback2D::OnCreate() {
    core = object->Get<ProceduralCreature2D>();
    jetpack = object->Get<CreatureJetpack2D>();
    life = object->Get<CreatureAgentLife2D>();
    // A missing system gets an entry too, so that rates and exhaust share their indexes. Read
    // here, before ShowExhaust starts to overwrite the rates.
    for (const Ref<ParticleSystem>& system : exhaust) rates.push_back(system ? system->emission.rate : 0);
    life->onSpawned.Add(this, &CreatureQztJetpackFeedback2D::Clear);
    life->onDied.Add(this, &CreatureQztJetpackFeedback2D::Clear);
    life->onDespawned.Add(this, &CreatureQztJetpackFeedback2D::Clear);
    Clear();
}

void CreatureQztJetpackFeedback2D::Clear() {
    StopPlayback();
    visible = false;
    // At zero the next Seen tests at once instead of trusting the old answer.
    visibilityTimer = 0;
    EnginePitch = minimumPitch;
}

void CreatureQztJetpackFeedback2D::StopPlayback() {
    StopLoop();
    ExhaustWeight = 0;
    pausedParticles = emitting = false;
    for (const Ref<ParticleSystem>& system : exhaust) {
        if (system) system->Stop(true, true);
    }
}

void CreatureQztJetpackFeedback2D::StopLoop() {
    if (std::exchange(LoopPlaying, false) && AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(this);
    audioTimer = 0;
}

// --- After each frame

void CreatureQztJetpackFeedback2D::LateUpdate() {
    if (!core->Ready || !life->Alive) return;
    if (CreatureQztPlayerSensor2D::Paused()) return PauseExhaust();
    if (pausedParticles) ResumeExhaust();
    if (!Seen()) return;

    const bool runs = jetpack && jetpack->EngineRunning && jetpack->Deployment > 0.8f;
    const float thrust = runs ? jetpack->Thrust : 0, dt = Time::Delta();
    // Nothing burns and nothing is left to fade, so the rest of the frame is skipped.
    if (thrust <= Nothing && ExhaustWeight <= Nothing && !emitting && !LoopPlaying) return;
    // A full swing takes fadeIn or fadeOut seconds: at 0.14 s a frame of 0.02 s moves the weight
    // by about 0.14. The floor keeps a zero setting from dividing by zero.
    ExhaustWeight = MoveTowards(ExhaustWeight, thrust, dt / std::max(thrust > ExhaustWeight ? fadeIn : fadeOut, 0.05f));
    const float speed = Clamp01(core->Velocity().Length() / std::max(core->tuning->flightSpeed, 1.0f));
    EnginePitch = MoveTowards(EnginePitch, Lerp(minimumPitch, maximumPitch, speed), pitchResponse * dt);
    ShowExhaust();
    KeepSound();
}

void CreatureQztJetpackFeedback2D::PauseExhaust() {
    // Acts once for each pause. Only systems that play are paused, and only paused ones resume, so
    // those that had stopped stay stopped.
    if (std::exchange(pausedParticles, true)) return;
    for (const Ref<ParticleSystem>& system : exhaust) {
        if (system && system->IsPlaying()) system->Pause();
    }
    StopLoop();
}

void CreatureQztJetpackFeedback2D::ResumeExhaust() {
    pausedParticles = false;
    for (const Ref<ParticleSystem>& system : exhaust) {
        if (system && system->IsPaused()) system->Play();
    }
    visibilityTimer = audioTimer = 0;
}

// Tests the view every 0.2 s and repeats its last answer in between. Going out of view drops the
// weight to 0, so flames fade in afresh on return.
bool CreatureQztJetpackFeedback2D::Seen() {
    visibilityTimer -= Time::Delta();
    if (visibilityTimer > 0) return visible;
    visibilityTimer = 0.2f;
    visible = CreatureQztMechFeedback2D::Visible(core->VisualPosition(), visibilityMargin);
    if (!visible && (emitting || ExhaustWeight > 0 || LoopPlaying)) StopPlayback();
    return visible;
}

void CreatureQztJetpackFeedback2D::ShowExhaust() {
    const bool emits = ExhaustWeight > Nothing;
    for (size_t i = 0; i < std::min(exhaust.size(), nozzles.size()); ++i) {
        if (!exhaust[i] || !nozzles[i]) continue;
        const Vector2 down = -nozzles[i]->Up().XY();
        exhaust[i]->object->SetPose(nozzles[i]->Position(), Quaternion::AroundZ(AngleOf(down)));   // cones open along x
        // Scales the authored rate, not the current one, which would shrink further each frame: 40
        // at half weight would go to 20, then 10.
        exhaust[i]->emission.rate = rates[i] * ExhaustWeight;
        // Play and Stop are called only on the change, so emitting may be updated only after the
        // loop.
        if (emits && !emitting) exhaust[i]->Play();
        else if (!emits && emitting) exhaust[i]->Stop();
    }
    emitting = emits;
}

void CreatureQztJetpackFeedback2D::KeepSound() {
    audioTimer -= Time::Delta();
    if (!emitting) {
        if (LoopPlaying) StopLoop();
        return;
    }
    if (audioTimer > 0 || !engineLoopEffect) return;
    engineLoopEffect->object->SetPosition(core->VisualPosition());
    LoopPlaying = engineLoopEffect->MaintainSoundLoop(this, ExhaustWeight, EnginePitch);
    // Keeps a running loop fed every 0.08 s; when it didn't start, the next try waits 0.4 s.
    audioTimer = LoopPlaying ? 0.08f : 0.4f;
}
