/*
 * Runs a character's hands as a state machine: the current state gets the frame updates,
 * collisions and tool strikes, and a transition calls the old state's exit before the new one's
 * entry. Just under five times a second a look around may put the gun in his hands or, while the
 * captain's ship is attacked, end a job that has to wait. Repairing and trimming store their
 * target first and then ask for the state. A request can be refused without notice, so whoever
 * depends on it has to look at the current state afterwards.
 */
#include "game/captain/PlayerStateMenager.h"

#include <stdexcept>

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/PlayerStates.h"
#include "game/captain/carrying/NiesieState.h"
#include "game/captain/carrying/Odkurzacz.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/captain/work/Digging.h"
#include "game/captain/work/Repairing.h"
#include "game/captain/work/Trimming.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/plants/PlantRoomInteractable.h"

DESCRIBE(PlayerStateMenager, isPlayer, CzyWidzeWrogaSkr, PlayerWeaponSkr, CzyWylaczycGrawitacjeSkr, CharacterAnimationControllerSkr, Rig, RotLufa,
         AimObjLookAt, MineTrgiger, odkurzacz, DigIkon, myFunction, MaskaCoWidzi, MaskaResourcow, RotationOffset, PlantTrimAutoExitDelay, PlantTrimTargetSearchDistance, PlantTrimAimSmoothTime, MogeSpawac, MogeZbieracSmieci, HitFromAnim, WlaczTrybWalki)
DESCRIBE(AnimPrzekazHitFromAnim, PlayerStateMenagerr, OnHitFromAnimEvent, HitFromAnim)

PlayerStateMenager::PlayerStateMenager()
    : IdleState(new ::IdleState), ComatState(new CombatState), KopanieState(new Kopanie_State), Hakowanie_State(new HakowanieState), NiesieState(new ::NiesieState), SpawaState(new ::SpawaState), PrzycinanieState(new ::PrzycinanieState),
      currentState(IdleState.get()) {}

void PlayerStateMenager::OnCreate() {
    if (!Rig) Rig = object->Get<Body>();
    _iCzyWidze = object->Get<I_CzyWidze>();
    if (myFunction) {
        // References to destroyed enemies test as empty; they are dropped here from both shared
        // lists.
        auto gone = [](const Ref<Object>& enemy) { return !enemy; };
        std::erase_if(myFunction->EnemyList, gone);
        std::erase_if(myFunction->EnemyListOutside, gone);
    }
    // Entered directly, because TransitionToState returns at once for the state that is already
    // current.
    currentState->EnterState(*this);
}

void PlayerStateMenager::OnEnable() {
    // Crew members don't listen to the shared action, or one call would arm them along with the
    // captain. OnDisable removes the listener under the same condition.
    if (!isPlayer) return;
    Actions::WlaczStateWalki.Add(this, &PlayerStateMenager::WlaczTrybWalki);
}

void PlayerStateMenager::OnDisable() {
    CancelMiningStep();
    // Repairing and trimming end here; another state, such as carrying, stays current and goes on
    // when he is enabled again.
    if (currentState == SpawaState.get() || IsPlantTrimming()) TransitionToState(IdleState.get());
    if (isPlayer) Actions::WlaczStateWalki.Remove(this, &PlayerStateMenager::WlaczTrybWalki);
    // CombatState reads this flag to decide whether he aims, so an old sighting must not outlive
    // the time he was on.
    if (_iCzyWidze) _iCzyWidze->CzyWidze = false;
}

void PlayerStateMenager::Update() {
    // The state runs before the look around, so a state chosen there gets its first update in the
    // next frame.
    currentState->UpdateState(*this);
    constexpr float Every = 0.2f;
    // The timer starts again from zero and drops the excess: with frames of 0.03 s the sum passes
    // 0.2 at the seventh (0.21), so he looks every 0.21 s.
    if ((LastTimeCheckHasEnemyNearby += Time::Delta()) <= Every) return;
    LastTimeCheckHasEnemyNearby = 0;
    CheckEnvironment();
}

// An enemy in sight calls for the gun. Only who digs, trims or carries something goes on, and who has just begun to dig waits.
void PlayerStateMenager::CheckEnvironment() {
    if (!CzyWidzeWrogaSkr) return;
    bool enemy = HasAttackTargetInRange();
    // Cleared as soon as the finder's choice is no longer usable, so that nobody goes on aiming at
    // it.
    TargetDoKtoregoCeluje = enemy ? CzyWidzeWrogaSkr->WybranyWrogTenDoKtoregoCeluje : nullptr;
    if (IsShipUnderAttack()) {
        // During an attack an enemy in range overrides digging, carrying and trimming too; the
        // exceptions below count in quieter times.
        if (enemy) TransitionToState(ComatState.get());
        else if (!CanEnterStateDuringShipAttack(currentState)) TransitionToState(IdleState.get());
    } else if (enemy && currentState != KopanieState.get() && currentState != NiesieState.get() && !IsPlantTrimming() && !GunWaits()) {
        TransitionToState(ComatState.get());
    }
}

// As long as he digs, and a moment after he began; never for rock.
bool PlayerStateMenager::GunWaits() const {
    constexpr float AfterDigging = 4;   // s
    // The field starts at -1000, so before his first digging about a thousand seconds seem to have
    // passed and the gun doesn't wait. If he began at 10 s and has stopped since, it waits at 12 s
    // (2 < 4) and no longer at 14 s.
    const float since = Time::Now() - KiedyByloKopanie;
    return since < (currentState == KopanieState.get() ? Infinity : AfterDigging);
}

// --- States

void PlayerStateMenager::TransitionToState(IPlayerState* newState) {
    if (!newState) throw std::invalid_argument("newState");
    if (newState == currentState) return;
    // Refused before anything is touched: sleep, meal and current state stay as they were.
    if (IsShipUnderAttack() && !CanEnterStateDuringShipAttack(newState)) return;
    // Any state but idle ends the captain's sleep. Carrying spares his meal, so he can hold
    // something while he eats.
    const bool endsRest = isPlayer && newState != IdleState.get(), endsMeal = endsRest && newState != NiesieState.get();
    if (Ref<CaptainSleepController> sleep = endsRest ? object->Get<CaptainSleepController>() : nullptr) sleep->CancelSleepingForAction();
    if (Ref<CaptainHungerController> meal = endsMeal ? object->Get<CaptainHungerController>() : nullptr) meal->CancelEatingForAction();
    // During the exit call currentState is still the old state, so questions such as IsRepairing
    // answer for the job that ends; during the entry call they answer for the new one.
    currentState->OnExitState(*this);
    currentState = newState;
    newState->EnterState(*this);
}

void PlayerStateMenager::WlaczTrybWalki() {
    if (currentState == NiesieState.get()) return;
    // Does nothing when he fights already, so CombatState::EnterState doesn't run again and can't
    // bring back a hidden gun; the next line does that.
    TransitionToState(ComatState.get());
    if (PlayerWeaponSkr && PlayerWeaponSkr->HideGunB) PlayerWeaponSkr->HideGunOff();   // others may have put it away meanwhile
}

bool PlayerStateMenager::IsShipUnderAttack() const {
    // False for the crew and where there is no ship manager, so none of the attack rules bind them
    // there.
    return isPlayer && MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek;
}

// Fires don't wait until the attack is over, but they wait while there is somebody to shoot at.
bool PlayerStateMenager::CanEnterStateDuringShipAttack(const IPlayerState* state) const {
    if (state == IdleState.get() || state == ComatState.get()) return true;
    // Judges the repair by ObiektKtoryNapawiam, which therefore has to be set before the
    // transition is asked for.
    return state == SpawaState.get() && ObiektKtoryNapawiam && ObiektKtoryNapawiam->Get<ShipHazardView>() && !HasAttackTargetInRange();
}

bool PlayerStateMenager::HasAttackTargetInRange() const {
    return CzyWidzeWrogaSkr && EnemyAimPoints::IsTargetUsable(CzyWidzeWrogaSkr->WybranyWrogTenDoKtoregoCeluje);
}

// --- Repairing

bool PlayerStateMenager::CanUseRepairTool() const { return Works() && MogeSpawac && !IsShipUnderAttack(); }

bool PlayerStateMenager::CanUseShipHazard(const Ref<ShipHazardView>& hazard) const {
    // Unlike CanUseRepairTool, which says no for the whole attack, this allows a hazard during one
    // as long as no usable enemy is in range.
    return Works() && MogeSpawac && hazard && !(IsShipUnderAttack() && HasAttackTargetInRange());
}

bool PlayerStateMenager::ZaczynamSpawanie(Ref<Object> target) {
    if (!target || (IsShipUnderAttack() && !CanUseShipHazard(target->Get<ShipHazardView>()))) return false;
    // For another target he has to leave the state first: a transition from repairing to repairing
    // is ignored, and the tool would not be chosen anew. It also has to come before the assignment
    // below, since SpawaState clears the target on its way out.
    if (IsRepairing() && ObiektKtoryNapawiam != target) TransitionToState(IdleState.get());
    ObiektKtoryNapawiam = target;
    TransitionToState(SpawaState.get());
    // The transition reports no refusal, so the answer is read from the state itself.
    return IsRepairing();
}

bool PlayerStateMenager::IsRepairToolWorking() const { return IsRepairing() && static_cast<const ::SpawaState&>(*SpawaState).IsWorking; }

void PlayerStateMenager::CompleteRepairWork() {
    if (IsRepairing()) static_cast<::SpawaState&>(*SpawaState).Complete(*this);
}

// --- Trimming

void PlayerStateMenager::StartPlantTrimming(const Ref<PlantRoomInteractable>& target) {
    if (!target || IsShipUnderAttack()) return;
    // Stored before the transition, so that the state has its plant when it is entered. If he
    // trims already, the transition does nothing and he just gets another plant.
    PlantTrimTarget = target;
    TransitionToState(PrzycinanieState.get());
}

// --- Digging

bool PlayerStateMenager::TryApplyMiningStep() {
    // The cast relies on the constructor, which puts a Kopanie_State into this member; nothing
    // else may be stored there.
    return Works() && currentState == KopanieState.get() && static_cast<Kopanie_State&>(*KopanieState).TryApplyStep(*this);
}

bool PlayerStateMenager::IsMiningMovementHeld() const {
    return currentState == KopanieState.get() && static_cast<const Kopanie_State&>(*KopanieState).IsStepping();
}

// Asks for no particular state, so OnDisable can call it whatever he is doing.
void PlayerStateMenager::CancelMiningStep() { static_cast<Kopanie_State&>(*KopanieState).CancelStep(); }

void AnimPrzekazHitFromAnim::HitFromAnim() {
    if (PlayerStateMenagerr) PlayerStateMenagerr->HitFromAnim();
    // Trimming keeps its strikes to itself: the event is not raised for them. The state is asked
    // after the strike was handled, so a change that the strike caused counts already.
    if (!PlayerStateMenagerr || !PlayerStateMenagerr->IsPlantTrimming()) OnHitFromAnimEvent.Raise();
}

// --- Where he looks

void PlayerStateMenager::AimBoneUpdate(Vector3 position) { UpdateAimBoneBaseDir((position - object->Position()).XY()); }

void PlayerStateMenager::UpdateAimBoneBaseDir(Vector2 direction) {
    if (!RotLufa || !CharacterAnimationControllerSkr) return;
    const float angle = AngleOf(direction);
    const bool left = CharacterAnimationControllerSkr->Kierunek() == -1;   // the figure is mirrored
    RotLufa->SetActive(true);
    // The mirrored figure flips the bone as well, so the angle is mirrored beforehand. With no
    // offset, a target at 150 degrees on his left gives 180 - 150 = 30, which the flip shows as
    // 150.
    RotLufa->SetLocalEulerAngles({0, 0, RotationOffset + (left ? 180 - angle : angle)});
}

void PlayerStateMenager::LookDetermined(bool on) {
    using Expression = CharacterFaceController::Expression;
    const Ref<CharacterAnimationController>& figure = CharacterAnimationControllerSkr;
    if (isPlayer && figure && figure->FaceController) figure->FaceController->SetMood(on ? Expression::Angry : Expression::Neutral);
}

void PlayerStateMenager::LowerTool() {
    if (RotLufa) RotLufa->SetActive(false);
}

void PlayerStateMenager::OdwrocWKierunkucelu(Vector2 place) {
    // Straight above or below him the difference is 0 and side would come out as -1; the test for
    // 0 further down keeps him from turning left for no reason.
    const float way = place.x - object->Position().x;
    const int side = way > 0 ? 1 : -1;
    if (CharacterAnimationControllerSkr && way != 0 && side != CharacterAnimationControllerSkr->Kierunek()) CharacterAnimationControllerSkr->Turn(side);
}

Ref<Object> PlayerStateMenager::ZwrcamNajblizszyObietkZListy(std::span<const Ref<Object>> list, float range, LayerMask mask) const {
    Ref<Object> nearest;
    Vector2 eye = object->Position().XY();
    for (const Ref<Object>& one : list) {
        if (!one) continue;
        Vector2 way = one->Position().XY() - eye;
        float distance = way.Length();
        if (distance > range) continue;
        // The ray ends at the candidate's position and has to hit something in MaskaCoWidzi. A
        // candidate with no collider on those layers, and nothing before it, counts as unseen. The
        // layer of the hit is what is compared, not whether it is the candidate itself.
        RayHit hit = Physics::Ray(eye, way, distance, MaskaCoWidzi);
        if (!hit || !mask.Has(hit.collider->object->layer)) continue;
        nearest = one;
        // The reach shrinks to the best find: with a range of 8 and one seen at 5, another at 6 is
        // skipped without a ray. Of two at the same distance the later one wins.
        range = distance;
    }
    return nearest;
}
