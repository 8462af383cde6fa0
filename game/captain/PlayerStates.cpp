/*
 * Holds the states of a character who is idle, fights or opens a lock. Each works on the character
 * it is handed and leaves by asking him for a transition. What a state switches on its way in or
 * during updates, such as his angry face, the steering of his direction or his gravity, it has to
 * give back in OnExitState, because the next state doesn't know of it.
 */
#include "game/captain/PlayerStates.h"

#include <cmath>

#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/fights/Contracts.h"
#include "game/ship/hub/MyShip_Manager.h"

void IdleState::EnterState(PlayerStateMenager& character) {
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    // Turns the aim object back to its rest position, or it would keep the angle of the last
    // fight.
    if (character.AimObjLookAt) character.AimObjLookAt->SetLocalEulerAngles({});
}

// --- Combat

static bool AtPeaceAboard(const PlayerStateMenager& character) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    // False for the crew, so a crew member's CombatState doesn't end by this clock.
    return character.isPlayer && ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::None && !character.HasAttackTargetInRange();
}

void CombatState::EnterState(PlayerStateMenager& character) {
    // Starts the countdown afresh. The state object is kept between visits, so an old time would
    // make him put the gun away in the first update.
    busyAt = Time::Now();
    character.LookDetermined(true);
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGunOff();
}

void CombatState::UpdateState(PlayerStateMenager& character) {
    constexpr float Steady = 0.6f;   // s that he keeps facing the enemy when it is out of sight for a moment
    constexpr float PutsAway = 3;    // s; with the gun in his hands he could neither eat nor sleep
    // While there is something to fight for, the clock is pushed along. If that ends at 20 s, he
    // goes idle just after 23 s.
    if (!AtPeaceAboard(character)) busyAt = Time::Now();
    else if (Time::Now() - busyAt > PutsAway) return character.TransitionToState(character.IdleState.get());
    const I_CzyWidze* sight = character.Sight();
    if (sight && sight->CzyWidze && sight->CzyMogeStrzelac) aimedAt = Time::Now();
    // Last aimed at 10 s, he still faces the enemy at 10.5 and lets go by 10.7. The start value of
    // -1000 means that he has not aimed yet.
    bool aims = Time::Now() - aimedAt < Steady;
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->UpdateDirectionB = !aims;
    if (!aims) return;
    if (character.AimObjLookAt) {   // he faces where the gun points
        const Vector3 ahead = character.AimObjLookAt->Right();
        // With the gun pointing almost straight up or down he keeps his side; otherwise small
        // swings across the middle would flip him to and fro.
        if (std::fabs(ahead.x) > 0.2f) character.OdwrocWKierunkucelu(character.object->Position() + ahead);
    }
    if (character.PlayerWeaponSkr && character.PlayerWeaponSkr->HideGunB) character.PlayerWeaponSkr->HideGunOff();
}

void CombatState::OnExitState(PlayerStateMenager& character) {
    character.LookDetermined(false);
    // The last update may have left this off while he aimed, and then he would no longer turn to
    // where he walks.
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->UpdateDirectionB = true;
}

// --- Door locks

void HakowanieState::EnterState(PlayerStateMenager& character) {
    if (character.PlayerWeaponSkr && !character.PlayerWeaponSkr->HideGunB) character.PlayerWeaponSkr->HideGunOff();
    // Paired with the call in OnExitState; a way out of this state that skipped it would leave him
    // hanging.
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
}

void HakowanieState::UpdateState(PlayerStateMenager& character) {
    // Brakes him by a tenth in each update: 10 becomes 9, then 8.1, and after ten updates about
    // 3.5.
    if (character.Rig) character.Rig->SetVelocity(character.Rig->Velocity() * 0.9f);
}

void HakowanieState::OnExitState(PlayerStateMenager& character) {
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
}
