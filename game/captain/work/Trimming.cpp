/*
 * Runs the captain's branch cutting as a player state. Each update looks for the nearest branch,
 * first within cutting distance and then within a wider one, and begins or pauses the work
 * accordingly while the mark and his aim follow what was found. The cut itself falls only in
 * OnHitFromAnim, when the animation reports it. The time lastInReach ties these together: a branch
 * in reach or a successful cut renews it, and once it is too old he goes back to IdleState.
 */
#include "game/captain/work/Trimming.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/object/Object.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/FigureLayer.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/ship/plants/PlantRoomInteractable.h"

namespace {

constexpr Color InReach{0, 1, 0, 1}, TooFar{0.5f, 0.5f, 0.5f, 1};   // the mark on the branch

Animator* AnimatorOf(PlayerStateMenager& character) { return character.object->GetBelow<Animator>().get(); }

// A null place hides the mark, and the color is then ignored.
void Mark(PlayerStateMenager& character, const Vector3* at, Color color) {
    if (!character.DigIkon) return;
    character.DigIkon->object->SetActive(at != nullptr);
    if (!at) return;
    character.DigIkon->object->SetPosition(*at);
    character.DigIkon->color = color;
}

}

void PrzycinanieState::EnterState(PlayerStateMenager& character) {
    constexpr float StopButtonDelay = 0.4f;   // s
    // With aims false, the first AimAt jumps to its branch instead of gliding there from an old
    // point.
    offered = aims = false;
    // Counts as in reach, so he gets the whole exit delay even if there is no branch near him at
    // first.
    lastInReach = character.KiedyByloKopanie = Time::Now();
    offerAt = Time::Now() + StopButtonDelay;
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    PlantRoomInteractable::ReleaseAllTrimActions();
    if (character.DigIkon) {
        // Kept before the mark shrinks, because OnExitState restores it from here.
        markScale = character.DigIkon->object->LocalScale();
        character.DigIkon->object->SetLocalScale(markScale * 0.45f);   // a branch is smaller than a cell of ground
    }
    // He starts before a branch has been looked for; if none is in reach, the first update pauses
    // him again.
    BeginCutting(character);
}

// Counterpart of Pause: the gravity switch and WorksHere set here are undone there, and the flag
// cutting tells which of the two came last.
void PrzycinanieState::BeginCutting(PlayerStateMenager& character) {
    cutting = true;
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(true);
    if (Animator* animator = AnimatorOf(character)) {
        animator->Play("SetNozyce", FigureLayer::Gun);
        animator->CrossFadeSeconds("Cut", 0.1f, FigureLayer::Work);
    }
}

// Only the Work layer returns to Idle. The Gun layer keeps what BeginCutting put there, until
// OnExitState clears it.
void PrzycinanieState::Pause(PlayerStateMenager& character) {
    cutting = false;
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(false);
    if (Animator* animator = AnimatorOf(character)) animator->CrossFadeSeconds("Idle", 0.08f, FigureLayer::Work);
}

void PrzycinanieState::UpdateState(PlayerStateMenager& character) {
    OfferToStop(character);
    const Vector3 here = character.object->Position();
    Ref<PlantRoomInteractable> plant;
    Vector3 at;
    int cell = -1;
    // The short distance is tried first, so a branch found here can be cut now, and the wider
    // search below only serves to show him where to go.
    if (PlantRoomInteractable::TryGetNearestGlobalTarget(here, PlantRoomInteractable::InteractionDistance, plant, cell, at)) {
        character.PlantTrimTarget = plant;
        if (!cutting) BeginCutting(character);
        lastInReach = Time::Now();
        Mark(character, &at, InReach);
        return AimAt(character, at);
    }
    if (cutting) Pause(character);
    // With a delay of 2 s and a branch last in reach at 10 s, he leaves at the first update from
    // 12 s on. The return matters: OnExitState clears the target and the mark, and the lines below
    // would set them again.
    if (Time::Now() - lastInReach >= character.PlantTrimAutoExitDelay) return character.TransitionToState(character.IdleState.get());
    if (!PlantRoomInteractable::TryGetNearestGlobalTarget(here, character.PlantTrimTargetSearchDistance, plant, cell, at)) return Mark(character, nullptr, TooFar);
    character.PlantTrimTarget = plant;
    Mark(character, &at, TooFar);
    AimAt(character, at);
}

void PrzycinanieState::AimAt(PlayerStateMenager& character, Vector3 point) {
    if (!aims) aim = point;
    aims = true;
    // Covers a share of the remaining way that doesn't depend on the frame rate. With a smooth
    // time of 0.1 s, a frame of 0.05 s covers 1 - exp(-1), about 63 %, and two frames of 0.025 s
    // together cover the same. The lower limit of 0.01 prevents a division by zero.
    aim = aim + (point - aim) * (1 - std::exp(-2 * Time::Delta() / std::max(character.PlantTrimAimSmoothTime, 0.01f)));
    character.AimBoneUpdate(aim);
    character.OdwrocWKierunkucelu(aim);
}

void PrzycinanieState::OfferToStop(PlayerStateMenager& character) {
    // While there is no button manager, offered stays false and the next update tries again.
    if (offered || Time::Now() < offerAt || !DropButtonManager::instance) return;
    offered = true;
    constexpr int Priority = 60;
    DropButtonManager::instance->RequestAction(&character, DropButtonManager::ThrowAway, [self = Ref<PlayerStateMenager>(&character)] {
        // The button may be pressed much later, so it is asked anew whether he still exists and
        // still trims; otherwise it would tear him out of another state.
        if (self && self->IsPlantTrimming()) self->TransitionToState(self->IdleState.get());
    }, Priority);
}

void PrzycinanieState::OnHitFromAnim(PlayerStateMenager& character) {
    // A hit that arrives after Pause, while the animation still fades out, cuts nothing. Only a
    // cut with a result above 0 renews the time.
    if (cutting && character.PlantTrimTarget && character.PlantTrimTarget->TrimCurrentTarget(character.object->Position()) > 0) lastInReach = Time::Now();
}

void PrzycinanieState::OnExitState(PlayerStateMenager& character) {
    if (DropButtonManager::instance) DropButtonManager::instance->ReleaseAction(&character);
    Mark(character, nullptr, TooFar);
    if (character.DigIkon) character.DigIkon->object->SetLocalScale(markScale);
    // Only if he was still cutting; otherwise Pause has already given back gravity and WorksHere.
    if (cutting) Pause(character);
    character.PlantTrimTarget = nullptr;
    character.LowerTool();
    if (Animator* animator = AnimatorOf(character)) {
        animator->CrossFadeSeconds("Idle", 0.04f, FigureLayer::Work);
        animator->Play("NoGuns", FigureLayer::Gun);
    }
}
