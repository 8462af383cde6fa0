#include "game/captain/work/Repairing.h"

#include "engine/animation/Animator.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/carrying/Odkurzacz.h"
#include "game/captain/work/RepairWorkFeedback.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/ship/hazards/ShipHazardView.h"

static constexpr int GunLayer = 1, WorkLayer = 3;   // of his animator

static CharacterFaceController* Face(PlayerStateMenager& character) {
    const Ref<CharacterAnimationController>& looks = character.CharacterAnimationControllerSkr;
    return looks ? looks->FaceController.get() : nullptr;
}

void SpawaState::EnterState(PlayerStateMenager& character) {
    constexpr float PreparationSeconds = 0.7f, SurpriseCooldownSeconds = 6;
    float now = Time::Now();
    bool sighs = now >= nextSurpriseAt;
    IsWorking = completed = false;
    prepareUntil = sighs ? now + PreparationSeconds : now;
    if (sighs) {
        nextSurpriseAt = now + SurpriseCooldownSeconds;
        RepairWorkFeedback::GetOrCreate(*character.object)->BeginPreparation();
    }
    if (CharacterFaceController* face = Face(character)) face->BeginWorkReaction(&character);
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(true);
    UpdateState(character);
}

void SpawaState::UpdateState(PlayerStateMenager& character) {
    if (!character.ObiektKtoryNapawiam) return character.TransitionToState(character.IdleState.get());
    Vector3 target = character.ObiektKtoryNapawiam->Position();
    character.OdwrocWKierunkucelu(target.x, target.y);
    if (character.Rig) character.Rig->SetVelocity({});
    if (!IsWorking && Time::Now() >= prepareUntil) TakeTheTool(character);
}

void SpawaState::TakeTheTool(PlayerStateMenager& character) {
    IsWorking = true;
    if (CharacterFaceController* face = Face(character)) face->FocusWorkReaction();
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    if (!animator) return;
    Ref<ShipHazardView> hazard = character.ObiektKtoryNapawiam->Get<ShipHazardView>();
    bool fire = hazard && hazard->IsFire();
    if (character.odkurzacz && !hazard) character.odkurzacz->StartOdkurzanie(character.ObiektKtoryNapawiam);
    animator->Play(fire ? "SetExtinguisher" : "SetWrench", GunLayer);
    animator->CrossFadeSeconds(fire ? "Spraying" : "Repairing", 0.1f, WorkLayer);
}

void SpawaState::OnExitState(PlayerStateMenager& character) {
    IsWorking = false;
    character.ObiektKtoryNapawiam = nullptr;
    if (character.odkurzacz) character.odkurzacz->StopOdkurzanie();
    RepairWorkFeedback::GetOrCreate(*character.object)->CancelPreparation();
    if (CharacterFaceController* face = Face(character)) face->EndWorkReaction();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(false);
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    if (!animator) return;
    animator->CrossFadeSeconds("Idle", 0.08f, WorkLayer);
    animator->Play("NoGuns", GunLayer);
}

void SpawaState::Complete(PlayerStateMenager& character) {
    if (!IsWorking || std::exchange(completed, true)) return;
    if (CharacterFaceController* face = Face(character)) face->CompleteWorkReaction();
    RepairWorkFeedback::GetOrCreate(*character.object)->WorkCompleted();
}
