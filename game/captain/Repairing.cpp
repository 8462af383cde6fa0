/*
 * Shows a character at his repair: entering puts the gun away and starts the animation with the
 * fitting tool, and leaving undoes that and forgets the target. The state watches its target in
 * each update and goes idle when it is gone.
 */
#include "game/captain/Repairing.h"

#include "engine/animation/Animator.h"
#include "engine/object/Object.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/combat/PlayerWeapon.h"
#include "game/ship/hazards/ShipHazardView.h"

static constexpr int GunLayer = 1, WorkLayer = 3;   // of his animator

void SpawaState::EnterState(PlayerStateMenager& character) {
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    if (!animator) return;
    // Reads the target unchecked, so it has to be set before the transition, as ZaczynamSpawanie
    // does. A target that is no ship hazard gets the wrench.
    Ref<ShipHazardView> hazard = character.ObiektKtoryNapawiam->Get<ShipHazardView>();
    animator->Play(hazard && hazard->IsFire() ? "SetExtinguisher" : "SetWrench", GunLayer);
    animator->CrossFadeSeconds("Repairing", 0.1f, WorkLayer);
}

void SpawaState::UpdateState(PlayerStateMenager& character) {
    // A destroyed target tests as empty, and that is how the work ends.
    if (!character.ObiektKtoryNapawiam) return character.TransitionToState(character.IdleState.get());
    Vector3 target = character.ObiektKtoryNapawiam->Position();
    character.OdwrocWKierunkucelu(target.x, target.y);
}

void SpawaState::OnExitState(PlayerStateMenager& character) {
    // Comes before the look for the animator, so that the target is forgotten even for a character
    // without one; IsRepairing depends on it.
    character.ObiektKtoryNapawiam = nullptr;
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    if (!animator) return;
    animator->CrossFadeSeconds("Idle", 0.08f, WorkLayer);
    animator->Play("NoGuns", GunLayer);
}

// Doesn't leave the state; that is left to UpdateState, once the target is gone.
void SpawaState::Complete(PlayerStateMenager& character) {
    Ref<CharacterAnimationController> looks = character.CharacterAnimationControllerSkr;
    if (looks && looks->FaceController) looks->FaceController->BeHappy();
}
