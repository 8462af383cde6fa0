/*
 * Fatigue rises while the captain is awake aboard, and sleep sets it back to 0. Update loads the
 * record, counts, and then either watches over the sleep or, when he is sleepy and idle, calls
 * Approach, which reserves a bed or the cockpit seat and pulls him there until FallAsleep takes
 * hold of him. Wake ends the sleep and LeavePlace gives the place back; both may be called at any
 * time. Notices go through the row that the hunger controller keeps, so that component must be on
 * the same object.
 */
#include "game/captain/needs/CaptainSleepController.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/CaptainSleepSeat.h"
#include "game/ship/rooms/Sypialnia.h"

DESCRIBE(CaptainSleepController, fatiguePerSecond, sleepyAt, reminderInterval, idleBeforeSleeping, sleepingDuration, attractionRange, attractionSpeed, sleepyFeedback,
         sleepingFeedback, satisfiedFeedback, satisfiedSound, MakeSleepyForTest)

// --- Its life

void CaptainSleepController::OnCreate() {
    captain.Find(object);
    hunger = object->Get<CaptainHungerController>();
}

CaptainStatusFeedbackQueue& CaptainSleepController::Notices() const { return hunger->StatusFeedback(); }

void CaptainSleepController::OnEnable() {
    captain.ForgetSteering();
    Actions::BeforeSaveZmienne.Add(this, &CaptainSleepController::Save);
    idleTime = 0;
    nextReminder = Time::Now();
}

void CaptainSleepController::OnDisable() {
    Actions::BeforeSaveZmienne.Remove(this, &CaptainSleepController::Save);
    Wake(false);
    // Wake leaves the place only if he slept; this covers a place that he was still heading for.
    LeavePlace();
    if (hunger) {
        Notices().Cancel(sleepyFeedback);
        // This notice's callback points to this component, while the row belongs to another one,
        // so it must not stay behind.
        Notices().Cancel(satisfiedFeedback);
    }
    Save();
}

// Another saved game may have been chosen.
void CaptainSleepController::Load() {
    if (!DataCr::instance || !DataCr::instance->InstDataKlas || loadedSaveData == DataCr::instance->InstDataKlas.get()) return;
    // He is woken and his place freed before the other record's fatigue is taken over.
    Wake(false);
    LeavePlace();
    loadedSaveData = DataCr::instance->InstDataKlas.get();
    const float saved = DataCr::instance->LoadFloat(FatigueSaveKey);
    fatigue = saved >= 0 ? std::min(saved, 100.0f) : 0;   // also for what is no number
}

void CaptainSleepController::Save() {
    if (loadedSaveData && DataCr::instance && DataCr::instance->InstDataKlas.get() == loadedSaveData) DataCr::instance->SaveFloat(FatigueSaveKey, fatigue);
}

void CaptainSleepController::MakeSleepyForTest() {
    // Otherwise the Load in the next Update could replace the 100 with the saved value.
    Load();
    fatigue = 100;
    nextReminder = Time::Now();
}

bool CaptainSleepController::CanRest() const {
    // Only the idle state will do, with empty hands: soup or an empty bowl keeps him from
    // sleeping.
    return ActiveAndEnabled() && captain.AtLeisure() && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::None &&
           captain.playerState->CurrentState() == captain.playerState->IdleState.get() && captain.carried->items.empty() && captain.carried->ZasobyWLocie == 0;
}

void CaptainSleepController::Update() {
    Load();
    if (Time::Scale() <= 0) return;
    // At 0.25 a second he is sleepy, at 80, after 320 s. It stands still while he sleeps.
    if (IsOnShip() && loadedSaveData && !sleeping) fatigue = std::min(100.0f, fatigue + fatiguePerSecond * Time::Delta());
    const bool steered = captain.Steered();
    if (sleeping) {
        // A sleep broken off gives no rest: fatigue keeps its value.
        if (steered || !captain.movement->IsRestMovementHeld() || !CanRest() || !OwnsPlace()) return Wake(false);
        sleepingTime += Time::Delta();
        if (sleepingTime >= sleepingDuration) Wake(true);
        return;
    }
    Remind();
    if (steered || !CanRest() || !IsSleepy() || captain.animation->Stop) {
        idleTime = 0;
        // Also gives up a place that was reserved but not yet reached.
        return LeavePlace();
    }
    idleTime += Time::Delta();
    if (idleTime >= idleBeforeSleeping) Approach();
}

void CaptainSleepController::Remind() {
    auto due = [this] { return CanRest() && IsSleepy() && !sleeping; };
    if (!due()) return Notices().Cancel(sleepyFeedback);
    if (Time::Now() < nextReminder) return;
    Notices().Request(sleepyFeedback, due);
    nextReminder = Time::Now() + reminderInterval;
}

// --- To bed

void CaptainSleepController::FindPlace() {
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    float nearest = attractionRange;
    for (const Ref<Sypialnia>& one : rooms.ListaSypialni) {
        if (one && one->ActiveAndEnabled() && !one->CzyKtosTuSpi() && captain.Reaches(one->PozycjaLozka, nearest)) bedroom = one;
    }
    Ref<CaptainSleepSeat> seat = rooms.Kokpit ? rooms.Kokpit->object->GetBelow<CaptainSleepSeat>() : nullptr;
    // TryReserve comes last, so the seat is not claimed unless he would really take it.
    if (seat && seat->IsAvailable() && captain.Reaches(seat->SleepingPosition(), nearest) && seat->TryReserve(object)) {
        bedroom = nullptr;
        chair = seat;
        anchor = seat->SleepingPosition();
    } else if (bedroom) {
        bedroom->OkupujLozko(object);
        anchor = bedroom->PozycjaLozka;
    }
}

// He has either a bedroom or a chair, and the place itself is asked whether it is still his.
bool CaptainSleepController::OwnsPlace() const {
    if (!anchor) return false;
    if (bedroom) return bedroom->ActiveAndEnabled() && bedroom->KtoTutajSpi == object;
    return chair && chair->IsUsable() && chair->IsOwnedBy(object);
}

void CaptainSleepController::LeavePlace() {
    // Someone else may have the bed by now, and must not be put out of it.
    if (bedroom && bedroom->KtoTutajSpi == object) bedroom->ZwolnijLozko();
    if (chair) chair->Release(object);
    // Runs in each frame in which he is not to sleep, so without an anchor it must leave alone the
    // pull towards a seat at the table.
    if (anchor) captain.movement->CancelInteractionAttraction();
    bedroom = nullptr;
    chair = nullptr;
    anchor = nullptr;
}

void CaptainSleepController::Approach() {
    constexpr float Arrived = 0.2f, Stop = 0.1f, Push = 0.1f;
    // A place that was lost, or that he has been moved too far from, is given up, and a new one is
    // sought in the same frame.
    if (anchor && (!OwnsPlace() || captain.DistanceTo(anchor) > attractionRange)) LeavePlace();
    if (!anchor) FindPlace();
    if (!anchor) return;
    if (captain.DistanceTo(anchor) <= Arrived) return FallAsleep();
    captain.movement->RequestInteractionAttraction(anchor->Position().XY(), attractionRange, attractionSpeed, Stop, Push);
}

// --- Asleep

void CaptainSleepController::FallAsleep() {
    constexpr int InBed = 7;
    constexpr float Fade = 0.1f;   // s
    if (!CanRest() || !OwnsPlace()) return LeavePlace();
    // Nothing is marked as sleep before the hold succeeds, so Wake has something to release.
    if (!captain.Hold()) return;
    sleeping = true;
    sleepingTime = 0;
    captain.HoldAt(anchor, chair ? chair->FacingDirection() : 0, chair ? chair->SortingLayer() : "Props_MyShip", chair ? chair->SortingOrder() : InBed);
    if (bedroom) bedroom->Przykryj();
    captain.animator->CrossFadeSeconds("Idle", Fade, FigureLayer::Work);
    captain.animator->CrossFadeSeconds(chair ? "Siedzi" : "SpiWLozku", Fade, 0);
    skeleton = captain.animator->object->Get<Skeleton>();
    // Closed after each local pose, so that eyes set by the animation do not win.
    if (skeleton) skeleton->afterLocalPose.Add(this, &CaptainSleepController::CloseEyes);
    Notices().Cancel(sleepyFeedback);
    // Played directly, not through the row, because the row is suspended while he sleeps.
    if (sleepingFeedback) sleepingFeedback->Play();
}

void CaptainSleepController::CloseEyes(Skeleton& figure) { figure.SetAttachment("eyes", "closed"); }

void CaptainSleepController::PhysicsStep() {
    if (sleeping && OwnsPlace()) captain.StayAt(anchor);
}

void CaptainSleepController::CancelSleepingForAction() {
    Wake(false);
    LeavePlace();
    idleTime = 0;
}

// Only a full sleep, `rested`, clears the fatigue and brings the satisfied notice. A call while he
// is awake does nothing.
void CaptainSleepController::Wake(bool rested) {
    if (!std::exchange(sleeping, false)) return;
    idleTime = 0;
    captain.Release();
    if (skeleton) {
        // Must go before the eyes are opened, or the next pose would close them again.
        skeleton->afterLocalPose.Remove(this, &CaptainSleepController::CloseEyes);
        skeleton->SetAttachment("eyes", "open");
    }
    skeleton = nullptr;
    captain.ShowIdle();
    if (sleepingFeedback) sleepingFeedback->Stop();
    LeavePlace();
    if (!rested) return;
    fatigue = 0;
    Notices().Cancel(sleepyFeedback);
    // `sleeping` is already false here, so the row can run again and start this notice, ahead of
    // the others.
    Notices().Request(satisfiedFeedback, {}, [this] {
        if (satisfiedSound) satisfiedSound->PlayInPoz(object->Position(), 3, 1);
    }, true);
}
