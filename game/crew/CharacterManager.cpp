/*
 * Keeps a party in which one figure is steered and the others trail it. CharacterManager holds
 * those who wait in pirateQueue and the leader apart from them in currentPlayer. SetNextPlayer
 * takes the front of the queue as leader and then builds the chain of TeamMotionAnimator anew,
 * leader first. On each physics step the animator draws every follower towards the one ahead and
 * notes where the leader is, which the next change of leader may need. Two game events lead to
 * Reset.
 */
#include "game/crew/CharacterManager.h"

#include <algorithm>

#include "engine/animation/Skeleton.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/flow/GameMenager.h"
#include "game/items/loot/ZbieraczLootow.h"

DESCRIBE(TeamMotionAnimator, targetDist, SmothSpeed, maxDistance, smoothSpeedDecreaseRate)
DESCRIBE(CharacterManager, TeamMotionAnimatorSkr, GameMenagerSkr, piratePrefab)

// --- The chain

void TeamMotionAnimator::AddSegment(Ref<Object> t) {
    // The first one added orients the chain, so the leader has to come before his followers.
    if (segmentsPoses.empty()) targetDir = t;
    segmentsPoses.push_back(t);
    // PhysicsStep reads both lists with one index, so their sizes must match; all speeds start
    // from zero again.
    segmentV.assign(segmentsPoses.size(), {});
}

void TeamMotionAnimator::ClearSegments() {
    segmentsPoses.clear();
    segmentV.clear();
}

void TeamMotionAnimator::OczyszczamListe() {
    Log::Message("OczyszczamListe");
    std::erase_if(segmentsPoses, [](const Ref<Object>& one) { return !one; });
    segmentV.assign(segmentsPoses.size(), {});
}

// Whoever hangs behind at a wall or a step passes through it.
static void CatchUp(const Ref<Object>& follower, float behind) {
    // Between the two limits the kind stays as it is, or it would flicker: someone 3.5 behind
    // turns kinematic, is still so at 2, and turns dynamic below 1.2.
    constexpr float Lost = 3, There = 1.2f;   // world units
    const Ref<Body> body = follower->Get<Body>();
    if (!body) return;
    if (behind > Lost) body->SetKind(BodyKind::Kinematic);
    else if (behind < There) body->SetKind(BodyKind::Dynamic);
}

void TeamMotionAnimator::PhysicsStep() {
    if (segmentsPoses.size() < 2 || !targetDir) return;
    if (std::any_of(segmentsPoses.begin(), segmentsPoses.end(), [](const Ref<Object>& one) { return !one; })) return OczyszczamListe();
    float seconds = Time::Delta();
    // Noted only while somebody follows; SetNextPlayer puts a stuck successor here.
    leaderWas = segmentsPoses[0]->Position();
    const Ref<Skeleton> figure = segmentsPoses[0]->GetBelow<Skeleton>(true);
    const bool looksLeft = figure ? figure->flipX : segmentsPoses[0]->WorldScale().x < 0;
    // The offset changes sides with the leader's look. It applies to each link, so at rest the
    // second follower is 0.12 from the leader.
    Vector3 aside = targetDir->Right() * (looksLeft ? -targetDist : targetDist);
    for (size_t i = 1; i < segmentsPoses.size(); ++i) {
        Vector3 own = segmentsPoses[i]->Position(), ahead = segmentsPoses[i - 1]->Position();
        const float behind = Distance(own, ahead);
        CatchUp(segmentsPoses[i], behind);
        // One value serves all links and changes once for each, so a single long link tightens the
        // whole chain, and a longer party does it faster. With 0.02 s a step, a long link takes
        // off 0.002. The floor of 0.01 keeps the time above zero.
        if (behind > maxDistance) SmothTemp = Clamp(SmothTemp - smoothSpeedDecreaseRate * seconds, 0.01f, 1);
        else if (SmothTemp < SmothSpeed) SmothTemp = std::max(SmothTemp + smoothSpeedDecreaseRate * seconds, 0.01f);
        // The one ahead has already moved in this step, as the loop goes from the front to the
        // back.
        segmentsPoses[i]->SetPosition(SmoothDamp(own, ahead + aside, segmentV[i], SmothTemp, seconds));
    }
}

// --- The party

void CharacterManager::OnEnable() {
    Actions::UsunZespamowanychWrogow.Add(this, &CharacterManager::Reset);
    Actions::ResetWhenGameOver.Add(this, &CharacterManager::Reset);   // planets tell only that
}
void CharacterManager::OnDisable() {
    Actions::UsunZespamowanychWrogow.Remove(this, &CharacterManager::Reset);
    Actions::ResetWhenGameOver.Remove(this, &CharacterManager::Reset);
}

// Who sits in the lander does, too.
static bool Lives(const Ref<Object>& figure) {
    // A figure without Life counts as living, a missing one doesn't.
    const Ref<Life> life = figure ? figure->Get<Life>() : nullptr;
    return figure && (!life || life->LifeT > 0);
}

bool CharacterManager::GoesOn() const {
    if (std::ranges::any_of(pirateQueue, Lives)) return true;
    // Without a queue there is no party, whatever currentPlayer holds: Reset leaves that field as
    // it was.
    return !pirateQueue.empty() && Lives(currentPlayer);
}

static void SetInCharge(const Ref<Object>& figure, bool on) {
    if (Ref<UfoControll> control = figure->Get<UfoControll>()) control->SetEnabled(on);
    if (Ref<ZbieraczLootow> collector = figure->GetBelow<ZbieraczLootow>(true)) collector->SetEnabled(on);
}

void CharacterManager::SpawnPirate(Vector3 place) {
    pirateQueue.push_back(Copy(piratePrefab, place));
    // He gets control only when SetNextPlayer picks him.
    SetInCharge(pirateQueue.back(), false);
    Ref<Collider> body = pirateQueue.back()->Get<Collider>();
    // Each newcomer is paired with all who came before, so after five no two of them collide. The
    // template needs a Collider for this.
    for (const Ref<Object>& other : pirateQueue) {   // or they would shove their leader along
        if (other != pirateQueue.back()) Physics::Ignore(*body, *other->Get<Collider>());
    }
}

void CharacterManager::Spamuj(Vector3 StartPoz) {
    constexpr int Members = 5;
    // From x = 10 they stand at 11 to 15; the one at 11 is first in the queue and leads.
    for (int i = 1; i <= Members; ++i) SpawnPirate(StartPoz + Vector3(static_cast<float>(i), 0));
    SetNextPlayer();
}

void CharacterManager::SetNextPlayer() {
    Log::Message("SetNextPlayer");
    // The dead only leave the queue here, they aren't destroyed. If nobody is left, leader and
    // chain stay as they were.
    std::erase_if(pirateQueue, [](const Ref<Object>& one) { return !Lives(one); });
    if (pirateQueue.empty()) return;
    currentPlayer = pirateQueue.front();
    pirateQueue.pop_front();
    GameMenagerSkr->ZespPlayer = currentPlayer;
    // CatchUp handles followers only, so a leader who was passing through a wall would stay
    // kinematic for good.
    if (const Ref<Body> body = currentPlayer->Get<Body>(); body && body->Kind() == BodyKind::Kinematic) {   // he may be inside a wall
        body->SetKind(BodyKind::Dynamic);
        currentPlayer->SetPosition(TeamMotionAnimatorSkr->leaderWas);
    }
    SetInCharge(currentPlayer, true);
    TeamMotionAnimatorSkr->ClearSegments();
    TeamMotionAnimatorSkr->AddSegment(currentPlayer);
    for (const Ref<Object>& follower : pirateQueue) TeamMotionAnimatorSkr->AddSegment(follower);
}

void CharacterManager::RemovePirate() {
    // While the leader lives it was a follower who fell, and the chain just drops the figures that
    // no longer exist.
    if (Lives(currentPlayer)) TeamMotionAnimatorSkr->OczyszczamListe();
    else SetNextPlayer();
}

void CharacterManager::Reset() {
    // The leader isn't in the queue and therefore stays.
    TeamMotionAnimatorSkr->ClearSegments();
    for (const Ref<Object>& one : pirateQueue) {
        if (one) Destroy(one);
    }
    pirateQueue.clear();
}
