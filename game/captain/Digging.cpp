/*
 * Lets the hero dig terrain cells by pushing towards them. New_Triger_Mine::Check probes in the
 * direction of the push and moves him between idle and digging. The digging state holds him still
 * and turned to the cell, starts the swing once, and deals its damage when OnHitFromAnim is
 * called. PozObiektu and Kolider, set by OnColision, tell it where and what to strike.
 */
#include "game/captain/Digging.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/combat/PlayerWeapon.h"
#include "game/flow/input/ControlSystemManager.h"
#include "game/flow/values/Values.h"
#include "game/planet/TilemapControl.h"

DESCRIBE(New_Triger_Mine, playerStateMenager, MaskiZasobow, checkInterval, reach, Check)

namespace {

constexpr int GunLayer = 1, WorkLayer = 3;   // of his animator

Animator* AnimatorOf(PlayerStateMenager& character) { return character.object->GetBelow<Animator>().get(); }

// With a thumb on the joystick he digs by himself; others press the trigger.
bool WantsToDig() {
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    // Touch is whatever is neither keyboard and mouse nor a physical joystick; without a manager
    // only the fire button counts.
    bool touch = controls && !ControlSystemManager::UsesKeyboardMouse(controls->ActiveControlType) && !ControlSystemManager::UsesPhysicalJoystick(controls->ActiveControlType);
    return touch || ControlSystemManager::GetFireButton(Controllers::Player(0));
}

}

void Kopanie_State::EnterState(PlayerStateMenager& character) {
    Kop = false;
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
    if (Animator* animator = AnimatorOf(character)) animator->Play("SetMlotek", GunLayer);
}

void Kopanie_State::OnColision(PlayerStateMenager&, Vector3 position, Ref<Collider> other) {
    PozObiektu = position;
    Kolider = other;
}

void Kopanie_State::UpdateState(PlayerStateMenager& character) {
    character.OdwrocWKierunkucelu(PozObiektu.x, PozObiektu.y);
    if (character.Rig) character.Rig->SetVelocity({});
    // Kop latches the swing: without it the cross-fade would begin anew at every update while the
    // trigger is held.
    if (Kop || !WantsToDig()) return;
    Kop = true;
    if (Animator* animator = AnimatorOf(character)) animator->CrossFadeSeconds("Mining", 0.1f, WorkLayer);
}

void Kopanie_State::OnHitFromAnim(PlayerStateMenager& character) {
    Ref<TilemapControl> terrain = Kolider ? Kolider->object->Get<TilemapControl>() : nullptr;
    // A hit counts only once the swing has begun and while the stored collider belongs to a
    // terrain.
    if (!Kop || !terrain) return;
    DamageInfo blow;
    blow.Damage = 1;
    bool destroyed = false;
    terrain->TryMineCellAt(PozObiektu, blow, PozObiektu, destroyed);
    if (destroyed) character.TransitionToState(character.IdleState.get());   // and on into the gap
}

void Kopanie_State::OnExitState(PlayerStateMenager& character) {
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
    if (Animator* animator = AnimatorOf(character)) {
        animator->CrossFadeSeconds("Idle", 0.04f, WorkLayer);
        animator->Play("NoGuns", GunLayer);
    }
    Kop = false;
    Kolider = nullptr;
}

void New_Triger_Mine::Check() {
    PlayerStateMenager& state = *playerStateMenager;
    bool digs = state.CurrentState() == state.Kopanie_State.get();
    // Other states are left alone, so digging can neither interrupt them nor be ended from them.
    if (!digs && state.CurrentState() != state.IdleState.get()) return;
    Vector2 push = ControlSystemManager::GetMovementInput(Controllers::Player(0));
    if (push.Length() > 0.5f) {
        // The stronger axis wins, and a tie goes sideways: a push of (0.6, -0.7) probes straight
        // down, (0, -1).
        Vector2 way = std::fabs(push.x) >= std::fabs(push.y) ? Vector2(push.x < 0 ? -1.0f : 1.0f, 0) : Vector2(0, push.y < 0 ? -1.0f : 1.0f);
        RayHit hit = Physics::Ray(object->Position().XY(), way, reach, ContactFilter(MaskiZasobow, false));
        Ref<TilemapControl> terrain = hit ? hit.collider->object->Get<TilemapControl>() : nullptr;
        // The ray ends on the surface, where two cells meet. Going right, a wall met at x = 4 is
        // looked up at 4.3, inside the cell.
        Vector3 inside = hit.point + way * 0.3f;
        if (terrain && terrain->MogeKopac(inside)) {
            state.TransitionToState(state.Kopanie_State.get());
            // The target is handed over after the transition because OnExitState clears Kolider.
            state.OnColision(terrain->GetPozOfCell(inside), hit.collider);
            return;
        }
    }
    // Reached when the stick is let go, nothing is within reach or the cell can't be dug.
    if (digs) state.TransitionToState(state.IdleState.get());
}
