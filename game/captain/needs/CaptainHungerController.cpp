/*
 * Hunger rises while the captain is aboard, and soup in his hands becomes a meal once he is left
 * standing. Update leads: it loads the record, counts hunger, then either carries on the meal or
 * looks for a seat and starts one. A meal ends through StopEating, which lets the captain go,
 * frees the seat and settles what becomes of soup and hunger. LateUpdate places the carried bowl
 * and runs the row of notices, which the sleep controller shares.
 */
#include "game/captain/needs/CaptainHungerController.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Jadalnia.h"

DESCRIBE(CaptainHungerController, hungerPerSecond, hungryAt, hungerReminderInterval, idleBeforeEating, eatingDuration, seatAttractionRange, seatAttractionSpeed,
         hungerFeedback, satisfiedFeedback, satisfiedSound, emptyBowlSprite, emptyBowlRimSprite, emptyBowlScale, bowlCarryOffset)

static constexpr float Fade = 0.1f;   // s

// --- Its life

void CaptainHungerController::OnCreate() {
    captain.Find(object);
    sleep = object->Get<CaptainSleepController>();
}

void CaptainHungerController::OnEnable() {
    captain.ForgetSteering();
    Actions::BeforeSaveZmienne.Add(this, &CaptainHungerController::Save);
    idleTime = 0;
    nextHungerReminder = Time::Now();
}

void CaptainHungerController::OnDisable() {
    Actions::BeforeSaveZmienne.Remove(this, &CaptainHungerController::Save);
    // StopEating does nothing when no meal is on, so FreeSeat must follow for a seat that he was
    // still on his way to.
    StopEating(false, false);
    FreeSeat();
    statusFeedback.Clear();
    // With the flag cleared, OfferToThrowAway asks for the button again after the next enabling,
    // if he still has a bowl.
    if (DropButtonManager::instance && std::exchange(dropRequested, false)) DropButtonManager::instance->ReleaseAction(this);
    Save();
}

bool CaptainHungerController::HungerUnlocked() const { return DataCr::instance && DataCr::instance->InstDataKlas && DataCr::instance->InstDataKlas->OdblokowanyLevel > 2; }

// Another saved game may have been chosen.
void CaptainHungerController::Load() {
    // Runs in each Update; the address of the record tells whether the game has changed.
    if (!DataCr::instance || !DataCr::instance->InstDataKlas || loadedSaveData == DataCr::instance->InstDataKlas.get()) return;
    // A bowl from the previous game must not come along. At the first load there is no previous
    // game, and his hands stay as they are.
    if (loadedSaveData) DropBowl();
    loadedSaveData = DataCr::instance->InstDataKlas.get();
    const float saved = DataCr::instance->LoadFloat(HungerSaveKey);
    hunger = HungerUnlocked() && saved >= 0 ? std::min(saved, 100.0f) : 0;   // also for what is no number
}

void CaptainHungerController::Save() {
    // Without this check the hunger of one game could be written into the record of another,
    // chosen since the last Load.
    const bool sameGame = loadedSaveData && DataCr::instance && DataCr::instance->InstDataKlas.get() == loadedSaveData;
    if (sameGame) DataCr::instance->SaveFloat(HungerSaveKey, HungerUnlocked() ? hunger : 0);
}

bool CaptainHungerController::HasFood() const { return captain.carried && captain.carried->CzyMamZasob(Zasoby::Zupa); }

bool CaptainHungerController::CanActOnShip() const {
    const IPlayerState* state = captain.playerState->CurrentState();
    return ActiveAndEnabled() && HungerUnlocked() && captain.AtLeisure() && !(sleep && sleep->IsSleeping()) &&
           (state == captain.playerState->IdleState.get() || state == captain.playerState->NiesieState.get());
}

bool CaptainHungerController::CanTakeFood() const { return IsHungry() && CanActOnShip() && captain.carried->items.empty() && captain.carried->ZasobyWLocie == 0 && !emptyBowl; }

void CaptainHungerController::Update() {
    Load();
    if (!HungerUnlocked()) {
        hunger = 0;
        statusFeedback.Cancel(hungerFeedback);
    }
    // Stands before the check for stopped time, so the button follows the bowl in a pause too.
    OfferToThrowAway();
    if (Time::Scale() <= 0) return;
    // The empty bowl is not among the carried items, so the carrying state is restored here
    // whenever he has fallen back to idle with it.
    if (emptyBowl && CanActOnShip() && captain.playerState->CurrentState() == captain.playerState->IdleState.get()) captain.playerState->TransitionToState(captain.playerState->NiesieState.get());
    // At 0.5 a second he goes from 0 to 80, where he counts as hungry, in 160 s, and reaches the
    // limit after 200 s.
    if (HungerUnlocked() && captain.IsOnShip() && loadedSaveData) hunger = std::min(100.0f, hunger + hungerPerSecond * Time::Delta());
    // Asked once, before the branches, because the answer covers the time since the last frame; a
    // second call could miss the steering.
    const bool steered = captain.Steered();
    if (eating) {
        // Broken off from outside: the meal does not count, and soup and hunger stay.
        if (!CanActOnShip() || !HasFood() || (seated && !OwnsSeat())) return StopEating(false, false);
        // Getting up from the table counts as eaten and leaves an empty bowl; walking off from a
        // meal taken standing changes neither soup nor hunger.
        if (steered || !captain.movement->IsDiningMovementHeld()) return StopEating(seated, false);
        eatingTime += Time::Delta();
        if (eatingTime >= eatingDuration) StopEating(true, true);
        return;
    }
    Remind();
    if (steered || !CanActOnShip() || !HasFood() || captain.animation->Stop) {
        idleTime = 0;
        return FreeSeat();
    }
    idleTime += Time::Delta();
    // The table is tried from the first idle frame; the wait of idleBeforeEating holds only for
    // eating where he stands. Hunger is not asked for: whoever holds soup eats it.
    if (!ApproachSeat() && idleTime >= idleBeforeEating) StartEating(false);
}

void CaptainHungerController::LateUpdate() {
    LiftBowl();
    if (!captain.IsOnShip()) return statusFeedback.Clear();
    if (Time::Scale() > 0) statusFeedback.Tick(Time::Now(), eating || (sleep && sleep->IsSleeping()));
}

void CaptainHungerController::Remind() {
    // The queue gets the same condition, so a waiting or showing notice goes away once he holds a
    // bowl or is busy.
    auto due = [this] { return CanActOnShip() && IsHungry() && !HasBowl(); };
    if (!due()) return statusFeedback.Cancel(hungerFeedback);
    if (Time::Now() < nextHungerReminder) return;
    statusFeedback.Request(hungerFeedback, due);
    nextHungerReminder = Time::Now() + hungerReminderInterval;
}

// --- To the table

bool CaptainHungerController::OwnsSeat() const {
    // The room decides who sits where; `seat` alone only says which one he chose.
    if (!seat || !diningRoom || !diningRoom->ActiveAndEnabled()) return false;
    const bool first = seat == diningRoom->Siedzisko1 && diningRoom->OkupantSiedziska1 == object;
    const bool second = seat == diningRoom->Siedzisko2 && diningRoom->OkupantSiedziska2 == object;
    return first || second;
}

void CaptainHungerController::FreeSeat() {
    if (diningRoom) diningRoom->ZwolnijSiedzisko(object);
    // FreeSeat runs in every frame in which he may not eat. Without this condition it would also
    // cancel the pull towards a bed, which the sleep controller asks of the same movement.
    if (seat) captain.movement->CancelInteractionAttraction();
    diningRoom = nullptr;
    seat = nullptr;
}

bool CaptainHungerController::ApproachSeat() {
    constexpr float Arrived = 0.2f, Stop = 0.1f, Push = 0.1f;
    if (seat && (!OwnsSeat() || captain.DistanceTo(seat) > seatAttractionRange)) FreeSeat();
    if (!seat) {
        float nearest = seatAttractionRange;
        for (const Ref<Jadalnia>& room : MyShip_Manager::instance->SO_ShipRooms->ListaJadalni) {
            if (!room || !room->ActiveAndEnabled()) continue;
            for (const Ref<Object>& one : {room->Siedzisko1, room->Siedzisko2}) {
                // Reaches lowers `nearest` with each hit: of seats 3 and 2 units away both pass
                // and the second stays, while after one at 2 units the one at 3 fails.
                if (!room->CzyDaneSieziskoJestWolne(one) || !captain.Reaches(one, nearest)) continue;
                diningRoom = room;
                seat = one;
            }
        }
        if (!seat) return false;
        // Taken only after the search, so that no seat passed over on the way stays occupied.
        diningRoom->OkupujWybraneSiedzisko(object, seat);
    }
    if (captain.DistanceTo(seat) <= Arrived) StartEating(true);
    else captain.movement->RequestInteractionAttraction(seat->Position().XY(), seatAttractionRange, seatAttractionSpeed, Stop, Push);
    return true;
}

// --- The meal

void CaptainHungerController::StartEating(bool atTable) {
    const Ref<Object> plate = atTable ? diningRoom->Plate(seat) : nullptr, held = plate ? plate : captain.animation->PozCzegos;
    constexpr int BehindTheTable = -1;
    // Neither a plate nor a place in his hands: no meal can start, and the seat goes back.
    if (!held) return FreeSeat();
    // Before any change of state, so that `eating` is set only when there is a hold for StopEating
    // to release.
    if (!captain.Hold()) return;
    eating = true;
    seated = atTable;
    eatingTime = 0;
    captain.carried->HoldAt(held);
    if (atTable) captain.HoldAt(seat, diningRoom->Kierunek(seat), "Props_MyShip", BehindTheTable);
    captain.animator->CrossFadeSeconds(atTable ? "Idle" : "JedzNaStojaco", Fade, FigureLayer::Work);
    if (atTable) captain.animator->CrossFadeSeconds("JedzNaSiedzaco", Fade, 0);
}

void CaptainHungerController::PhysicsStep() {
    // Ownership is asked again, as the seat may be lost between two Updates.
    if (eating && seated && OwnsSeat()) captain.StayAt(seat);
}

// `eaten` sets hunger to 0 and uses up the soup; `completed` then decides between no bowl with a
// satisfied notice and an empty bowl in his hands. With both false he keeps soup and hunger.
void CaptainHungerController::StopEating(bool eaten, bool completed) {
    // Clearing the flag first also lets DropBowl, called below, come back here without ending the
    // meal twice.
    if (!std::exchange(eating, false)) return;
    seated = false;
    idleTime = 0;
    captain.Release();
    captain.carried->HoldAbove();
    captain.animator->CrossFadeSeconds(captain.IdlePose(), Fade, 0);
    captain.animator->CrossFadeSeconds("Idle", Fade, FigureLayer::Work);
    FreeSeat();
    if (eaten && HasFood()) {
        if (completed) {
            DropBowl();
            Satisfied();
        } else {
            LeaveEmptyBowl();
        }
        hunger = 0;
        statusFeedback.Cancel(hungerFeedback);
    }
    // Soup that he did not finish, or the empty bowl, is carried on.
    if (HasBowl() && CanActOnShip()) captain.playerState->TransitionToState(captain.playerState->NiesieState.get());
}

void CaptainHungerController::Satisfied() {
    // No condition, so it stays relevant, and it goes ahead of the others. The sound waits until
    // the notice really starts.
    statusFeedback.Request(satisfiedFeedback, {}, [this] {
        if (satisfiedSound) satisfiedSound->PlayInPoz(object->Position(), 3, 1);
    }, true);
}

void CaptainHungerController::CancelEatingForAction() {
    StopEating(false, false);
    FreeSeat();
    idleTime = 0;
}

// --- The bowl

void CaptainHungerController::RemoveSoup() {
    // Walks a copy, last item first, so that removing from the list cannot upset the loop.
    for (const ToCoNiose::itemsData& item : std::vector(captain.carried->items.rbegin(), captain.carried->items.rend())) {
        if (item.typ == Zasoby::Zupa) captain.carried->RemoveCarriedItem(item.typ, item.ZespamowanaIkonka, false);
    }
}

Ref<Object> CaptainHungerController::FullBowl() const {
    const auto& items = captain.carried->items;
    const auto soup = std::ranges::find(items, Zasoby::Zupa, &ToCoNiose::itemsData::typ);
    return soup == items.end() ? nullptr : soup->ZespamowanaIkonka;
}

// The offset is added to the remembered position, not to the present one: a bowl at height 1 with
// an offset of 0.5 stays at 1.5 in every frame. When the bowl changes or a meal begins, the former
// one gets its own position back.
void CaptainHungerController::LiftBowl() {
    const Ref<Object> bowl = eating ? nullptr : emptyBowl ? emptyBowl : FullBowl();
    if (bowl != offsetBowl) {
        if (offsetBowl) offsetBowl->SetLocalPosition(bowlPositionBeforeOffset);
        if (bowl) bowlPositionBeforeOffset = bowl->LocalPosition();
        offsetBowl = bowl;
    }
    if (bowl) bowl->SetLocalPosition(bowlPositionBeforeOffset + Vector3(bowlCarryOffset));
}

void CaptainHungerController::LeaveEmptyBowl() {
    // Looked up before RemoveSoup below, because the empty bowl takes over the size of the full
    // one.
    const Ref<Object> full = FullBowl();
    emptyBowl = Copy(captain.carried->PrefabSprajt, captain.carried->Kontener);
    emptyBowl->SetLocalPosition({});
    emptyBowl->SetLocalScale(full ? full->LocalScale().x : emptyBowlScale);
    const Ref<SpriteRenderer> bowl = emptyBowl->Get<SpriteRenderer>();
    bowl->sprite = emptyBowlSprite;
    if (emptyBowlRimSprite) {
        constexpr float Height = 0.14f;   // world units over its middle
        Ref<Object> front = Object::Create("Empty bowl rim", emptyBowl);
        front->SetLocalPosition({0, Height});
        Ref<SpriteRenderer> rim = front->Add<SpriteRenderer>();
        rim->sprite = emptyBowlRimSprite;
        rim->material = bowl->material;
        rim->sortingLayer = bowl->sortingLayer;
        rim->order = bowl->order + 1;
        rim->lit = bowl->lit;
    }
    RemoveSoup();
}

void CaptainHungerController::DropBowl() {
    StopEating(false, false);
    FreeSeat();
    Destroy(std::exchange(emptyBowl, nullptr));
    RemoveSoup();
    // He goes idle only if nothing else is left in his hands.
    if (captain.carried->items.empty() && captain.playerState->CurrentState() == captain.playerState->NiesieState.get()) captain.playerState->TransitionToState(captain.playerState->IdleState.get());
    OfferToThrowAway();
}

void CaptainHungerController::OfferToThrowAway() {
    constexpr int BeforeGoods = DropButtonManager::DropsGoods + 10;
    const Ref<DropButtonManager>& button = DropButtonManager::instance;
    // Only a change is passed on. Without a button manager the flag stays as it was, so the
    // request follows once there is one.
    if (!button || dropRequested == HasBowl()) return;
    dropRequested = HasBowl();
    if (dropRequested) button->RequestAction(this, DropButtonManager::ThrowAway, [self = Ref<CaptainHungerController>(this)] { self->DropBowl(); }, BeforeGoods);
    else button->ReleaseAction(this);
}
