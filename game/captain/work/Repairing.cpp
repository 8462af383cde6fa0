/*
 * The state in which a character repairs or puts out what ObiektKtoryNapawiam points to.
 * EnterState prepares him and runs the first UpdateState itself; UpdateState then checks the
 * target, turns him to it, and calls TakeTheTool once the preparation is over. Complete counts
 * only while he works, and OnExitState takes back what EnterState switched on. The target is held
 * both here and in the character, and a change there is picked up by the next update.
 */
#include "game/captain/work/Repairing.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/Odkurzacz.h"
#include "game/captain/work/RepairWorkFeedback.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/interaction/IInteractable.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interiors/Room.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

// Null when he has no animation controller or that has no face, so each caller tests it.
static CharacterFaceController* Face(PlayerStateMenager& character) {
    const Ref<CharacterAnimationController>& looks = character.CharacterAnimationControllerSkr;
    return looks ? looks->FaceController.get() : nullptr;
}

void SpawaState::EnterState(PlayerStateMenager& character) {
    constexpr float PreparationSeconds = 0.7f, SurpriseCooldownSeconds = 6;
    float now = Time::Now();
    bool sighs = now >= nextSurpriseAt;
    IsWorking = completed = false;
    // He sighs at most once in 6 s. Entering at 10 s he takes the tool at 10.7; if he leaves and
    // returns at 12, he takes it at once, and the next sigh can come from 16 on.
    prepareUntil = sighs ? now + PreparationSeconds : now;
    if (sighs) {
        nextSurpriseAt = now + SurpriseCooldownSeconds;
        RepairWorkFeedback::GetOrCreate(*character.object)->BeginPreparation();
    }
    if (CharacterFaceController* face = Face(character)) face->BeginWorkReaction(&character);
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(true);
    LookAtTarget(character);
    // Last, because it may take the tool already or send him to IdleState, and both need the setup
    // above.
    UpdateState(character);
}

void SpawaState::LookAtTarget(PlayerStateMenager& character) {
    target = character.ObiektKtoryNapawiam;
    registration = target ? target->Get<OnEnableAddToObiektyInteractable>() : nullptr;
    interactable = target ? target->Get<IInteractable>() : nullptr;
    constexpr float Slack = 0.5f;
    // For targets without a registration: where he stands now is near enough, and half a unit
    // more. Begun 2 away, he may go on up to 2.5.
    fallbackRange = target ? Distance(target->Position(), character.object->Position()) + Slack : 0;
}

// A hazard is judged by its own rules alone, anything else by distance. The place is a parameter
// so that UpdateState can also test one he has not reached yet.
bool SpawaState::CanGoOn(PlayerStateMenager& character, Vector3 here) const {
    if (!target || !target->Active()) return false;
    if (Ref<ShipHazardView> hazard = target->Get<ShipHazardView>()) return character.CanUseShipHazard(hazard) && hazard->CanInteractFrom(here);
    const float distance = Distance(target->Position(), here);
    return distance <= (registration ? registration->Dystans : fallbackRange) && (!interactable || interactable->CanInteract(distance));
}

// The step from here after which he no longer leans into the hull, nor looks through the ceiling.
static Vector3 OffTheWall(Vector3 here) {
    constexpr float Apart = 1.4f, Below = 3.1f;   // world units from the middle of a wall, from the floor above
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Room> room = ship ? ship->SO_ShipRooms->RoomAt(here.XY()) : nullptr;
    if (!room) return {};
    const Bounds inside = room->GetBounds();
    // Sideways he is kept 1.4 from both walls; up and down he is only ever lowered. With the upper
    // edge at 10 and himself at 8, the step is 1.1 down. Without a ship or a room there is no
    // step.
    return {Clamp(here.x, inside.Min().x + Apart, inside.Max().x - Apart) - here.x, std::min(inside.Max().y - Below - here.y, 0.0f), 0};
}

void SpawaState::UpdateState(PlayerStateMenager& character) {
    if (target != character.ObiektKtoryNapawiam) LookAtTarget(character);
    const Ref<UfoControll> hero = character.object->Get<UfoControll>();
    const Vector3 here = character.object->Position(), step = hero && hero->SteersOn() ? Vector3() : OffTheWall(here);
    // Must return here: OnExitState empties the target, which the lines below use.
    if (!CanGoOn(character, here)) return character.TransitionToState(character.IdleState.get());
    const Ref<ShipHazardView> hazard = target->Get<ShipHazardView>();
    const Vector3 place = hazard ? hazard->ToolAimPosition() : target->Position();
    character.OdwrocWKierunkucelu(place);
    character.AimBoneUpdate(place);
    if (character.Rig) character.Rig->SetVelocity({});
    constexpr float Speed = 5;   // 1/s
    // Covers a share of the step in each frame, a tenth of it at 0.02 s, and at most all of it, so
    // a long frame cannot carry him past. The end of the step is tested first, lest he glide out
    // of reach of his own work.
    if (character.Rig && step != Vector3() && CanGoOn(character, here + step)) character.Rig->SetPosition(character.Rig->Position() + step.XY() * std::min(1.0f, Speed * Time::Delta()));
    if (!IsWorking) {
        if (Time::Now() >= prepareUntil) TakeTheTool(character);
        return;
    }
    // Whatever he did with his hands meanwhile, he takes it up again.
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    // Waits for a running fade, or the tool's fade would be begun again in each frame. The prefix
    // matches both animations that HoldTool starts.
    if (animator && !animator->Fading(FigureLayer::Gun) && !animator->Current(FigureLayer::Gun).name.starts_with("Gun6")) HoldTool(character);
}

void SpawaState::TakeTheTool(PlayerStateMenager& character) {
    IsWorking = true;
    if (CharacterFaceController* face = Face(character)) face->FocusWorkReaction();
    RepairWorkFeedback::GetOrCreate(*character.object)->CancelPreparation();
    HoldTool(character);
}

// Needs a target. The odkurzacz is started only for ordinary targets, not for hazards; a fire gets
// the foam animation in place of the plain one.
void SpawaState::HoldTool(PlayerStateMenager& character) const {
    Ref<ShipHazardView> hazard = target->Get<ShipHazardView>();
    if (character.odkurzacz && !hazard) character.odkurzacz->StartOdkurzanie(target);
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    if (!animator) return;
    animator->CrossFadeSeconds("Idle", 0.1f, FigureLayer::Work);
    animator->CrossFadeSeconds(hazard && hazard->IsFire() ? "Gun6Foam" : "Gun6", 0.1f, FigureLayer::Gun);
}

void SpawaState::OnExitState(PlayerStateMenager& character) {
    IsWorking = false;
    // Emptied on both sides, so that neither keeps the old target. nextSurpriseAt is left alone,
    // which lets the pause between sighs outlast a visit.
    character.ObiektKtoryNapawiam = target = nullptr;
    if (character.odkurzacz) character.odkurzacz->StopOdkurzanie();
    // Silences a sigh when he leaves during the preparation; the sound of joy may play on.
    RepairWorkFeedback::GetOrCreate(*character.object)->CancelPreparation();
    if (CharacterFaceController* face = Face(character)) face->EndWorkReaction();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->WorksHere(false);
    character.LowerTool();
    Ref<Animator> animator = character.object->GetBelow<Animator>();
    if (!animator) return;
    animator->CrossFadeSeconds("Idle", 0.08f, FigureLayer::Work);
    animator->Play("NoGuns", FigureLayer::Gun);
}

void SpawaState::Complete(PlayerStateMenager& character) {
    // The order matters: a call before he works returns without setting completed, so the real end
    // still counts. After that it takes effect once until the next EnterState.
    if (!IsWorking || std::exchange(completed, true)) return;
    if (CharacterFaceController* face = Face(character)) face->CompleteWorkReaction();
    RepairWorkFeedback::GetOrCreate(*character.object)->WorkCompleted();
}
