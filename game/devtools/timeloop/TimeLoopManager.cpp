/*
 * Records the jumps of each run and replays them in later ones. Runs is static and so survives the
 * scene load in NextRun; Start makes a clone for each run in it, and only a frame later KlonZajaca
 * adds the list for the new run, to which Jump events append. PhysicsStep compares the stored
 * times with the time since began, so recording and replay both count from the start of their run.
 */
#include "game/devtools/timeloop/TimeLoopManager.h"

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/captain/HeroComponents.h"
#include "game/devtools/timeloop/Player.h"
#include "game/devtools/timeloop/Sterowanie.h"
#include "game/devtools/timeloop/Trajectory.h"

DESCRIBE(PlayerSkrypt::TimeLoopManager, PozycjaStartowa, ZajacPrefab, NextRun, Reset)
DESCRIBE(PlayerSkrypt::KlonZajaca)

namespace PlayerSkrypt {

static const EngineHook forget(Engine::Moment::ClearState, [] { TimeLoopManager::Runs.clear(); });

void TimeLoopManager::OnCreate() {
    instance = this;
    began = Time::Now();
}

float TimeLoopManager::Seconds() const { return Time::Now() - began; }

void TimeLoopManager::NextRun() { Scenes::Load("TimeLoop"); }

void TimeLoopManager::Reset() {
    Runs.clear();
    NextRun();
}

void TimeLoopManager::Start() {
    for (size_t run = 0; run < Runs.size(); ++run) ZspamowaneZajace.push_back(Spawn());
    Krok.assign(Runs.size(), 0);
}

// A hero whom nobody steers, and who records nothing.
Ref<Player> TimeLoopManager::Spawn() const {
    // Inactive until the steering and recording parts are switched off, or their OnEnable would
    // subscribe the clone to touches and jumps.
    const Ref<Object> clone = CopyInactive(ZajacPrefab);
    clone->SetPosition(PozycjaStartowa->Position());
    Destroy(Ref<Object>(clone->GetBelow<Trajectory>(true)->object));
    for (const Ref<Component>& one : {Ref<Component>(clone->Get<KlonZajaca>()), Ref<Component>(clone->Get<Sterowanie>())}) {
        one->SetEnabled(false);
        Destroy(one);
    }
    const Ref<SkeletonRenderer> look = clone->GetBelow<SkeletonRenderer>(true);
    ShaderValues white = look->Values();
    white.Set("_OverlayColor", Color(1, 1, 1, 1));
    look->SetValues(white);
    --look->order;                                   // he stands before his clones
    const Ref<Player> player = clone->Get<Player>();
    player->PlayerPoz = nullptr;
    clone->SetActive(true);
    return player;
}

void TimeLoopManager::PhysicsStep() {
    for (size_t k = 0; k < Krok.size(); ++k) {
        // The size is tested first: a run without jumps, or with all of them played, ends here.
        // Two jumps due at once are played in successive steps.
        if (Krok[k] < Runs[k].size() && Seconds() >= Runs[k][Krok[k]]._CzasWKtorymBylSkok) SkokZajaca(k);
    }
}

void TimeLoopManager::SkokZajaca(size_t KotryZajac) {
    const Skok& jump = Runs[KotryZajac][Krok[KotryZajac]++];
    const Ref<Player>& clone = ZspamowaneZajace[KotryZajac];
    if (!clone) return;
    // Put where the hero was, so that differences in the physics don't add up from jump to jump.
    clone->object->SetPosition(jump._PozycjaZajaca);
    clone->KierunekWalk = jump.KierunekWalk;
    clone->BedeChwytSufit = jump.BedeChwytSufit;
    // Doesn't itself raise PlayerActions::Jump, by which KlonZajaca would record it again.
    clone->SkokF(jump._PrekodscZajaca);
}

// --- Recording --------------------------------------------------------------------------------------------------------

Routine KlonZajaca::Start() {
    co_await NextFrame();                            // the clones of earlier runs are there
    // The size before adding is the new index: after two earlier runs it is 2.
    KtorymZajacemJestem = static_cast<int>(TimeLoopManager::Runs.size());
    TimeLoopManager::Runs.emplace_back();
}

void KlonZajaca::OnEnable() { PlayerActions::Jump.Add(this, &KlonZajaca::Jump); }
void KlonZajaca::OnDisable() { PlayerActions::Jump.Remove(this, &KlonZajaca::Jump); }

void KlonZajaca::Jump(Vector2 direction) {
    if (KtorymZajacemJestem < 0 || !TimeLoopManager::instance) return;
    const Player& hero = *object->Get<Player>();
    TimeLoopManager::Runs[static_cast<size_t>(KtorymZajacemJestem)].push_back(
        {TimeLoopManager::instance->Seconds(), direction, object->Position(), hero.KierunekWalk, hero.BedeChwytSufit});
}

}
