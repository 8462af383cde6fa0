/*
 * Lets a crew member talk with the captain when he stands still close by, or just stays around for
 * a while. Update watches for both, and TryBeginInternal checks every condition, picks a topic and
 * hands a StanRozmowa to the crew member. EnterPresentation then freezes him and sets faces and
 * voices, Tick leads through the phases, and Release puts things back. One conversation runs at a
 * time, held by the shared activeConversation, so it has to be cleared however a talk ends.
 */
#include "game/crew/talk/CrewConversation.h"

#include <algorithm>
#include <utility>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/crew/talk/CrewConversationVoice.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/sound/SimpleAudioEvent.h"

DESCRIBE(CrewConversation, conversationRange, crewCooldown, captainCooldown, stationarySeconds, voiceHappy, voiceSad, voiceCaptain, fireIcon)

using Expression = CharacterFaceController::Expression;
using Meeting = CrewConversationMeetingPoint;

// Leaving takes a longer distance than starting: a captain at 4 can't begin such a talk but
// doesn't break one off, so a step at the edge won't end it.
static constexpr float PresenceRange = 3.5f, PresenceLeaveRange = 4.25f;

// These belong to the class and outlast the crew they speak of; a leftover activeConversation
// would keep the new crew silent.
void CrewConversation::ResetStatics() {
    activeConversation = nullptr;
    nextCaptainConversation = 0;
    CrewConversationApproach::ResetStatics();
}

// Measures how long the captain has been around, forgiving short absences. Being away returns
// false but leaves since alone, and lastSeen moves on while he is near. Near from 10.0, gone at
// 10.4 and back at 10.6 still counts from 10.0, provided the gap is within GapSeconds; a longer
// one starts over.
bool CrewConversationPresence::Observe(bool nearby, float now) {
    if (now - lastSeen > GapSeconds) tracking = false;
    if (!nearby) return false;
    if (!std::exchange(tracking, true)) since = now;
    lastSeen = now;
    return now - since >= RequiredSeconds;
}

// --- May they talk?

bool CrewConversation::ShipIsQuiet() const {
    Ref<MyShip_Manager> ship = MyShip_Manager::instance;
    // Paused time, trouble on the ship and building all forbid talk. A member waiting for the fire
    // to be dealt with may speak while the alarm lasts, as that is then his topic.
    return Time::Scale() > 0 && ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::None &&
           ship->ObecnyStanInterfacu() != MyShip_Manager::StanInterfacu::WtrakcieBudowania && (!crew->WaitingForFireSafety || CrewConversationNeeds::HasFireAlarm());
}

bool CrewConversation::CaptainCanTalk(bool stationary) const {
    if (!captain || !captain->ActiveAndEnabled() || captain->CurrentState() != captain->IdleState.get() || captain->IsShipUnderAttack()) return false;
    Ref<Body> body = captain->object->Get<Body>();
    // Speed matters for the talk begun by standing still. The other kind passes false, though the
    // captain must be in his idle state either way.
    if (stationary && body && body->Velocity().Length() >= 0.2f) return false;
    return !GameMenager::instance->IsPlayerInputStopped() && !MyFunction::Shared()->PlayerIsDead;
}

bool CrewConversation::WithinRange(float range, float height) const {
    const Vector3 here = object->Position(), there = captain->object->Position();
    // Height has its own limit, so somebody on another deck doesn't count as near merely because
    // the straight distance is short.
    return std::fabs(there.y - here.y) <= height && Distance(here.XY(), there.XY()) <= range && !Meeting::WallBetween(here, there);
}

bool CrewConversation::Nearby() const { return presenceConversation ? WithinRange(PresenceLeaveRange, 2.5f) : WithinRange(conversationRange, 1.5f); }

bool CrewConversation::NearFlames() const { return Meeting::NearFlames(object->Position()) || (captain && Meeting::NearFlames(captain->object->Position())); }

bool CrewConversation::CanAttemptApproach() const {
    return !state && !activeConversation && Time::Now() >= std::max(nextCrewConversation, nextCaptainConversation) &&
           (!CrewConversationNeeds::HasUrgentEvent() || CrewConversationNeeds::HasFireAlarm());
}

// --- Waiting for the captain

void CrewConversation::OnEnable() { crew = object->Get<ObslugaZachowania>(); }

// Looks five times a second at most. Mere presence is tried first, then standing still; when talk
// is out of the question both clocks are reset, so waiting done during an alarm or a cooldown
// doesn't count.
void CrewConversation::Update() {
    const float now = Time::Now();
    if (state || now < nextAttempt) return;
    nextAttempt = now + 0.2f;
    Ref<Object> player = MyFunction::Shared()->Player;
    captain = player ? player->Get<PlayerStateMenager>() : nullptr;
    // The later of the two times decides: with 12 and 10, nothing begins before 12.
    const bool time = !activeConversation && now >= std::max(nextCrewConversation, nextCaptainConversation);
    if (!captain || !time || CrewConversationApproach::HasActiveApproach() || !crew->CanStartConversation() || !ShipIsQuiet()) {
        wasNearby = false;
        return presence.Reset();
    }
    if (ObservePresence()) return;
    if (!CaptainCanTalk(true) || !Nearby()) {
        wasNearby = false;
        return;
    }
    const Vector3 place = player->Position();
    // Compared with the last look, not with where he first stopped: a move of 0.2 between looks
    // restarts the clock, a drift of 0.05 doesn't.
    if (!wasNearby || Distance(place, lastCaptainPosition) > 0.1f) nearbySince = now;
    wasNearby = true;
    lastCaptainPosition = place;
    if (now - nearbySince >= stationarySeconds) TryBeginInternal(captain, false, true);
}

bool CrewConversation::ObservePresence() {
    const bool nearby = !CrewConversationNeeds::HasUrgentEvent() && CaptainCanTalk(false) && WithinRange(PresenceRange, 2.5f);
    // True when a talk or an approach has begun, and Update stops there; otherwise the way by
    // standing still gets its chance.
    return presence.Observe(nearby, Time::Now()) && TryBeginInternal(captain, true, true);
}

// Makes no commitment until all checks are passed. With allowPositioning false, two who stand too
// close are refused instead of being sent into an approach.
bool CrewConversation::TryBeginInternal(Ref<PlayerStateMenager> player, bool fromPresence, bool allowPositioning) {
    const float now = Time::Now();
    if (state || activeConversation || CrewConversationApproach::HasActiveApproach() || !player) return false;
    if (now < std::max(nextCrewConversation, nextCaptainConversation) || !crew->CanStartConversation() || !ShipIsQuiet()) return false;
    captain = player;
    actor = object->Get<PlayerStateMenager>();
    if (object->Get<PathAgent>()->stopped) return false;   // he greets him, and will go on
    if (NearFlames() || !actor || actor->CurrentState() != actor->IdleState.get() || !object->Get<ToCoNiose>()->items.empty()) return false;
    if (!CaptainCanTalk(!fromPresence) || !(fromPresence ? WithinRange(PresenceRange, 2.5f) : WithinRange(conversationRange, 1.5f))) return false;
    crewAnimation = object->Get<CharacterAnimationController>();
    captainAnimation = captain->object->Get<CharacterAnimationController>();
    for (const Ref<CharacterAnimationController>& one : {crewAnimation, captainAnimation}) {
        // Both faces must be free, or one of them would be taken from whatever is using it.
        if (!one || one->Stop || !one->FaceController || !one->FaceController->CanConverse()) return false;
    }
    Topic = CrewConversationNeeds::Select(*crew->ZalogantDataLoaded, object);
    const bool fire = Topic == CrewConversationTopic::Fire;
    if (!fire && CrewConversationNeeds::HasUrgentEvent()) return false;
    if (Topic == CrewConversationTopic::None) {
        if (!fromPresence) return false;
        // With nothing to complain of he is simply content, but says so to a captain who has
        // stayed around. Standing still beside him gives no talk then.
        Topic = CrewConversationTopic::Content;
    }
    if (!Meeting::Separated(object->Position(), captain->object->Position())) {
        Ref<CrewConversationApproach> approach = object->Get<CrewConversationApproach>();
        // The result says whether the approach began. No conversation is held yet and no cooldown
        // has been set.
        return allowPositioning && approach && approach->Begin(captain, true, fromPresence);
    }
    presenceConversation = fromPresence;
    activeConversation = this;
    state = std::make_shared<StanRozmowa>(this);
    if (!crew->TryStartConversation(state)) {
        // Refused: the claim made just above is taken back, or no one could talk again.
        state = nullptr;
        activeConversation = nullptr;
        return presenceConversation = false;
    }
    constexpr float AgainOfFire = 8, NextOfFire = 1.5f;   // s
    // Fire uses short waits, so the warning can be repeated: begun at 100, this member is free
    // again at 108 and the captain at 101.5.
    nextCrewConversation = now + (fire ? AgainOfFire : crewCooldown);
    nextCaptainConversation = now + (fire ? NextOfFire : captainCooldown);
    return true;
}

// --- The talk

Ref<FeedbackPlayer> CrewConversation::SelectIcon() const {
    switch (Topic) {
        case CrewConversationTopic::Hungry: return crew->KomunikatGlodu;
        case CrewConversationTopic::Tired: return crew->KomunikatSpiacy;
        case CrewConversationTopic::NoBed: return crew->KomunikatPoduszka;
        case CrewConversationTopic::LowMorale: return crew->KomunikatSmutek;
        case CrewConversationTopic::Content: return crew->KomunikatUsmiech;
        case CrewConversationTopic::Fire: return fireIcon;
        default: return nullptr;
    }
}

// His face while he listens, and while he talks.
static std::pair<Expression, Expression> FacesFor(CrewConversationTopic topic) {
    if (topic == CrewConversationTopic::Fire) return {Expression::Scared, Expression::TalkingScared};
    if (topic == CrewConversationTopic::Content) return {Expression::Happy, Expression::TalkingHappy};
    return {Expression::Sad, Expression::TalkingSad};
}

// Holds the crew member still and sets the scene. Whatever is stopped here (tree, path agent,
// turning, faces) is started again in Release, so an addition here needs its counterpart there.
void CrewConversation::EnterPresentation() {
    crew->BehaviorTreeSkr->PauseTree();
    crew->HandsDown();
    object->Get<PathAgent>()->stopped = true;
    crewAnimation->UpdateDirectionB = false;
    // In a talk by presence the captain may move about, so his direction goes on being updated.
    captainAnimation->UpdateDirectionB = presenceConversation;
    startCaptainPosition = captain->object->Position();
    crewAnimation->SetKierunek(startCaptainPosition.x < object->Position().x ? -1 : 1);
    captain->OdwrocWKierunkucelu(object->Position());
    crewVoice = CrewConversationVoice::GetOrCreate(object);
    crewVoice->Stop();   // he chatted
    captainVoice = CrewConversationVoice::GetOrCreate(captain->object);
    crewAnimation->FaceController->BeginConversation(this, captainAnimation->FaceController, FacesFor(Topic).first);
    captainAnimation->FaceController->BeginConversation(this, crewAnimation->FaceController, Expression::Neutral);
    crew->WlaczKomunikat(SelectIcon());
    if (Topic == CrewConversationTopic::LowMorale) Hints::Tell("CrewSad");
    phase = 0;
    // Zero lets the first Tick turn him at once if the captain can walk.
    nextFacing = 0;
    phaseUntil = Time::Now() + 0.25f;
}

bool CrewConversation::CanContinue() const {
    // The fire topic ends with the alarm, while the others end as soon as something urgent
    // happens.
    if (Topic == CrewConversationTopic::Fire ? !CrewConversationNeeds::HasFireAlarm() : CrewConversationNeeds::HasUrgentEvent()) return false;
    return !NearFlames() && ShipIsQuiet() && crew->ZalogantDataLoaded->Zdrowie > 0 && CaptainCanTalk(!presenceConversation) && Nearby() &&
           (presenceConversation || Distance(captain->object->Position(), startCaptainPosition) < 0.15f);
}

// Checks on each call that the talk may go on, then moves to the next phase when the time is up.
// With voices of 1.2 s and 0.9 s it lasts about 0.25 + 1.2 + 0.3 + 0.9 + 0.5 = 3.15 s, a little
// more as phases are timed from the tick that starts them.
void CrewConversation::Tick() {
    if (!CanContinue()) return Cancel();
    const float now = Time::Now();
    if (presenceConversation && now >= nextFacing) {
        nextFacing = now + 0.2f;
        crewAnimation->SetKierunek(captain->object->Position().x < object->Position().x ? -1 : 1);
    }
    if (now < phaseUntil) return;
    const auto [listens, talks] = FacesFor(Topic);
    CharacterFaceController &crewFace = *crewAnimation->FaceController, &captainFace = *captainAnimation->FaceController;
    constexpr float AtLeast = 0.1f;   // s
    float wait = 0;
    switch (phase++) {
        case 0:
            crewFace.SetConversationExpression(this, talks);
            // The voice's length sets the wait; the lower limit keeps the talking face visible
            // even if that is 0.
            wait = std::max(crewVoice->Speak(Topic == CrewConversationTopic::Content ? voiceHappy : voiceSad), AtLeast);
            break;
        case 1:
            crewVoice->Stop();
            crewFace.SetConversationExpression(this, listens);
            wait = 0.3f;
            break;
        case 2:
            captainFace.SetConversationExpression(this, Expression::Talking);
            wait = std::max(captainVoice->Speak(voiceCaptain), AtLeast);
            break;
        case 3:
            captainVoice->Stop();
            captainFace.SetConversationExpression(this, Expression::Neutral);
            wait = 0.5f;
            break;
        default: return Cancel();
    }
    phaseUntil = now + wait;
}

void CrewConversation::Cancel() {
    // Goes through the crew member, who holds the same state, instead of calling Release directly.
    // Without a talk nothing happens.
    if (state) crew->FinishConversation(state);
}

// Emptying state first makes a second call return at once, so a talk is wound up once.
void CrewConversation::Release() {
    if (!std::exchange(state, nullptr)) return;
    activeConversation = nullptr;
    wasNearby = presenceConversation = false;
    // He has to stay near for the full time again before the next such talk.
    presence.Reset();
    for (const Ref<CrewConversationVoice>& voice : {crewVoice, captainVoice}) {
        // May be null, as EnterPresentation fetches the voices after the talk has been claimed.
        if (voice) voice->Stop();
    }
    for (const Ref<CharacterAnimationController>& one : {crewAnimation, captainAnimation}) {
        if (!one) continue;
        one->UpdateDirectionB = true;
        if (one->FaceController) one->FaceController->EndConversation(this);
    }
    crew->WylaczAllKomunikaty();
    if (Ref<PathAgent> agent = object->Get<PathAgent>()) agent->stopped = false;
    if (crew->BehaviorTreeSkr) crew->BehaviorTreeSkr->ResumeTree();
}

// Switched off in mid-talk he would get no more ticks to end it, and activeConversation bars
// everybody else.
void CrewConversation::OnDisable() { Cancel(); }
