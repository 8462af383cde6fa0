/*
 * Runs the spitting as a small state machine of its own within the patrol: nothing, charging,
 * spewing, nothing. TickPlayerVomit moves it on by two clocks, the end of the phase and the
 * earliest next try, and StopPlayerVomit ends it from any phase.
 */
#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"

// What a leech on patrol spits at the captain when it sees him: it gags first, so that he may dodge.

bool PirateLeechBoss2D::MayVomit() const {
    const Ref<Object>& player = playerContext->Player;
    // With no ship about, it spits only at a player whom it was told to follow.
    return player && (InShipContext() || followTarget == player) && Time::Now() >= std::max(escapeUntil, nextVomitAt) &&
           Distance(player->Position().XY(), Position()) <= vomitRange;
}

void PirateLeechBoss2D::TickPlayerVomit() {
    constexpr float LookEvery = 0.3f;
    const float now = Time::Now();
    auto rest = [&] {
        StopPlayerVomit(false);
        // The pause counts from the end of the spitting, also when it was broken off.
        nextVomitAt = now + vomitCooldown;
    };
    if (State != BossState::Patrol || !head || !damageEffects) {
        if (vomitPhase != Vomit::None) rest();
        return;
    }
    if (vomitPhase == Vomit::None) {
        if (!MayVomit()) return;
        // Set before the line is tested, so that a hidden player costs one cast every 0.3 s and
        // not one a frame.
        nextVomitAt = now + LookEvery;
        if (Physics::Line(head->MouthPosition(), playerContext->Player->Position().XY(), ContactFilter(hullMask, false))) return;
        const float charge = Random::Range(1.0f, 1.8f);
        vomitPhase = Vomit::Charging;
        vomitPhaseEnd = now + charge;
        nextVomitSmoke = now;
        head->PlaySwarmCharge(charge);
    }
    if (vomitPhase == Vomit::Charging) {
        if (now >= nextVomitSmoke) {
            damageEffects->PlayVomitCharge(head->MouthPosition() + Random::InUnitCircle() * 0.25f, head->MouthDirection());
            nextVomitSmoke = now + Random::Range(0.08f, 0.25f);
        }
        if (now < vomitPhaseEnd) return;
        head->StopSwarmCharge();
        vomitPhase = Vomit::Spewing;
        // Goes on below without a return, so the spewing begins in this same frame.
        vomitPhaseEnd = now + vomitSeconds;
    }
    if (now >= vomitPhaseEnd) rest();
    else damageEffects->TickVomit(head->MouthPosition(), head->MouthDirection());
}

void PirateLeechBoss2D::StopPlayerVomit(bool clear) {
    if (vomitPhase != Vomit::None && head) head->StopSwarmCharge();
    vomitPhase = Vomit::None;
    if (damageEffects) damageEffects->StopVomit(clear);
}
