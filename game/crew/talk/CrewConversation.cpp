#include "game/crew/talk/CrewConversation.h"

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/crew/tasks/CrewWalk.h"
#include "game/flow/GameMenager.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Sypialnia.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(CrewConversation, conversationRange, crewCooldown, captainCooldown, stationarySeconds, voiceHappy, voiceSad, voiceCaptain)

using Expression = CharacterFaceController::Expression;

static constexpr float PresenceRange = 3.5f, PresenceLeaveRange = 4.25f;
static constexpr float MinimumSeparation = 1.7f;   // their heads are wide

void CrewConversation::ResetStatics() {
    activeConversation = nullptr;
    nextCaptainConversation = 0;
}

CrewConversationTopic CrewConversation::Select(const ZalogantData& data, const Ref<Object>& crew) {
    using enum CrewConversationTopic;
    if (data.Energia > 15) return data.Glod >= 80 ? Hungry : data.Morale < 30 ? LowMorale : data.Morale >= 60 ? Content : None;
    for (const Ref<Sypialnia>& bed : FindAll<Sypialnia>()) {
        if (!bed->KtoTutajSpi || bed->KtoTutajSpi == crew) return Tired;
    }
    return NoBed;
}

// --- May they talk?

bool CrewConversation::ShipIsQuiet() const {
    Ref<MyShip_Manager> ship = MyShip_Manager::instance;
    return Time::Scale() > 0 && ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::None &&
           ship->ObecnyStanInterfacu() != MyShip_Manager::StanInterfacu::WtrakcieBudowania;
}

bool CrewConversation::CaptainCanTalk(bool stationary) const {
    if (!captain || !captain->ActiveAndEnabled() || captain->CurrentState() != captain->IdleState.get() || captain->IsShipUnderAttack()) return false;
    Ref<Body> body = captain->object->Get<Body>();
    if (stationary && body && body->Velocity().Length() >= 0.2f) return false;
    return !GameMenager::instance->IsPlayerInputStopped() && !MyFunction::Shared()->PlayerIsDead;
}

bool CrewConversation::WithinRange(float range, float height) const {
    constexpr int ShipWalls = 23, ShipDoors = 20;
    Vector2 from = object->Position().XY() + Vector2(0, 0.6f), way = captain->object->Position().XY() + Vector2(0, 0.6f) - from;
    float distance = way.Length();
    return std::fabs(way.y) <= height && distance <= range &&
           (distance < 0.01f || !Physics::Ray(from, way / distance, distance, LayerMask::Of({ShipWalls, ShipDoors})));
}

bool CrewConversation::Nearby() const { return presenceConversation ? WithinRange(PresenceLeaveRange, 2.5f) : WithinRange(conversationRange, 1.5f); }

// --- Waiting for the captain

void CrewConversation::OnEnable() { crew = object->Get<ObslugaZachowania>(); }

void CrewConversation::Update() {
    float now = Time::Now();
    if (state || now < nextAttempt) return;
    nextAttempt = now + 0.2f;
    Ref<Object> player = MyFunction::Shared()->Player;
    captain = player ? player->Get<PlayerStateMenager>() : nullptr;
    if (!captain || activeConversation || now < std::max(nextCrewConversation, nextCaptainConversation) || !crew->CanStartConversation() || !ShipIsQuiet()) {
        wasNearby = false;
        presentSince = -1;
        return;
    }
    if (ObservePresence()) return;
    if (!CaptainCanTalk(true) || !Nearby()) {
        wasNearby = false;
        return;
    }
    Vector3 place = player->Position();
    if (!wasNearby || Distance(place, lastCaptainPosition) > 0.1f) nearbySince = now;
    wasNearby = true;
    lastCaptainPosition = place;
    if (now - nearbySince >= stationarySeconds) TryBegin(captain, false);
}

bool CrewConversation::ObservePresence() {
    constexpr float Required = 3, Gap = 0.6f;   // s
    float now = Time::Now();
    if (now - lastSeen > Gap) presentSince = -1;
    if (!CaptainCanTalk(false) || !WithinRange(PresenceRange, 2.5f)) return false;
    if (presentSince < 0) presentSince = now;
    lastSeen = now;
    return now - presentSince >= Required && TryBegin(captain, true);
}

bool CrewConversation::TryBegin(Ref<PlayerStateMenager> player, bool fromPresence) {
    float now = Time::Now();
    if (state || activeConversation || now < std::max(nextCrewConversation, nextCaptainConversation) || !crew->CanStartConversation() || !ShipIsQuiet()) return false;
    captain = player;
    if (!CaptainCanTalk(!fromPresence) || !(fromPresence ? WithinRange(PresenceRange, 2.5f) : WithinRange(conversationRange, 1.5f))) return false;
    crewAnimation = object->Get<CharacterAnimationController>();
    captainAnimation = captain->object->Get<CharacterAnimationController>();
    for (const Ref<CharacterAnimationController>& one : {crewAnimation, captainAnimation}) {
        if (!one || one->Stop || !one->FaceController || !one->FaceController->CanConverse()) return false;
    }
    Topic = Select(*crew->ZalogantDataLoaded, object);
    if (Topic == CrewConversationTopic::None) {
        if (!fromPresence) return false;
        Topic = CrewConversationTopic::Content;
    }
    Vector3 there = captain->object->Position();
    float aside = object->Position().x - there.x;
    if (std::fabs(aside) < MinimumSeparation) {   // he makes room first
        object->Get<CrewWalk>()->GoTo({there.x + std::copysign(MinimumSeparation + 0.2f, aside), object->Position().y - CrewWalk::FeetBelow});
        return false;
    }
    presenceConversation = fromPresence;
    activeConversation = this;
    state = std::make_shared<StanRozmowa>(this);
    nextCrewConversation = now + crewCooldown;
    nextCaptainConversation = now + captainCooldown;
    crew->TryStartConversation(state);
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
        default: return nullptr;
    }
}

void CrewConversation::EnterPresentation() {
    crew->BehaviorTreeSkr->PauseTree();
    object->Get<CrewWalk>()->SetEnabled(false);
    crewAnimation->UpdateDirectionB = false;
    captainAnimation->UpdateDirectionB = presenceConversation;
    startCaptainPosition = captain->object->Position();
    crewAnimation->SetKierunek(startCaptainPosition.x < object->Position().x ? -1 : 1);
    captain->OdwrocWKierunkucelu(object->Position().x, object->Position().y);
    bool content = Topic == CrewConversationTopic::Content;
    crewAnimation->FaceController->BeginConversation(this, captainAnimation->FaceController, content ? Expression::Happy : Expression::Sad);
    captainAnimation->FaceController->BeginConversation(this, crewAnimation->FaceController, Expression::Neutral);
    crew->WlaczKomunikat(SelectIcon());
    phase = 0;
    phaseUntil = Time::Now() + 0.25f;
}

bool CrewConversation::CanContinue() const {
    return ShipIsQuiet() && crew->ZalogantDataLoaded->Zdrowie > 0 && CaptainCanTalk(!presenceConversation) && Nearby() &&
           (presenceConversation || Distance(captain->object->Position(), startCaptainPosition) < 0.15f);
}

void CrewConversation::Tick() {
    if (!CanContinue()) return Cancel();
    if (Time::Now() < phaseUntil) return;
    constexpr float Spoken = 1.2f;   // s, about as long as the voices last
    bool content = Topic == CrewConversationTopic::Content;
    CharacterFaceController &crewFace = *crewAnimation->FaceController, &captainFace = *captainAnimation->FaceController;
    float wait = 0;
    switch (phase++) {
        case 0:
            crewFace.SetConversationExpression(this, content ? Expression::TalkingHappy : Expression::TalkingSad);
            crew->Say(content ? voiceHappy : voiceSad);
            wait = Spoken;
            break;
        case 1:
            crewFace.SetConversationExpression(this, content ? Expression::Happy : Expression::Sad);
            wait = 0.3f;
            break;
        case 2:
            captainFace.SetConversationExpression(this, Expression::Talking);
            crew->Say(voiceCaptain);
            wait = Spoken;
            break;
        case 3:
            captainFace.SetConversationExpression(this, Expression::Neutral);
            wait = 0.5f;
            break;
        default: return Cancel();
    }
    phaseUntil = Time::Now() + wait;
}

void CrewConversation::Cancel() {
    if (state) crew->FinishConversation(state);
}

void CrewConversation::Release() {
    if (!std::exchange(state, nullptr)) return;
    activeConversation = nullptr;
    wasNearby = presenceConversation = false;
    presentSince = -1;
    for (const Ref<CharacterAnimationController>& one : {crewAnimation, captainAnimation}) {
        if (!one) continue;
        one->UpdateDirectionB = true;
        if (one->FaceController) one->FaceController->EndConversation(this);
    }
    crew->WylaczAllKomunikaty();
    object->Get<CrewWalk>()->SetEnabled(true);
    crew->BehaviorTreeSkr->ResumeTree();
}

void CrewConversation::OnDisable() { Cancel(); }
