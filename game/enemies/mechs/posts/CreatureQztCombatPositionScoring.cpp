// Which place a mech prefers: a quick rank for many, a close look at the best few.
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/enemies/mechs/posts/CreatureQztCombatPosition2D.h"
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"

bool CreatureQztCombatPosition2D::InSearchRange(Vector2 at) const {
    // The threat point holds the clue the search was asked with.
    const float distance = Distance(at, threat);
    return distance >= searchMinimumRange && distance <= searchMaximumRange;
}

bool CreatureQztCombatPosition2D::InPatrolRange(Vector2 at) const {
    // Only the way across counts, measured from where the request was made; height is left to the
    // score.
    const float across = std::abs(at.x - origin.x);
    return across >= patrolMinimumRange && across <= patrolMaximumRange;
}

// --- The quick rank

bool CreatureQztCombatPosition2D::Allowed(Vector2 point) const {
    if (!CreatureMath2D::Finite(point)) return false;
    if (Is(Wish::Recovery)) {
        for (int i = 0; i < rejectedCount; ++i) {
            // Within 0.2 units (0.04 is its square) it counts as the same spot.
            if ((point - rejectedRecovery[static_cast<size_t>(i)]).LengthSquared() < 0.04f) return false;
        }
    }
    // Points lie on the ground, while the ranges are meant for the body, so it is lifted to
    // standing height first.
    const Vector2 way = point - origin, at = point + Vector2(0, core->tuning->standHeight);
    // Landing is exempt, because one of its seeds lies straight below the mech.
    if (!Is(Wish::Landing) && std::abs(way.x) < std::max(MoveMinimum() * core->SizeScale(), core->tuning->bodyLength)) return false;
    // A square, not a circle: with reach 13 a point 12 across and 12 up passes here, and the later
    // checks decide.
    if (std::abs(way.x) > Reach() || std::abs(way.y) > Reach()) return false;
    return (!Is(Wish::Search) || InSearchRange(at)) && (!Is(Wish::Patrol) || InPatrolRange(at));
}

// Less is better.
float CreatureQztCombatPosition2D::ScoreOf(Vector2 point) const {
    const float s = core->SizeScale();
    const Vector2 way = point - origin, at = point + Vector2(0, core->tuning->standHeight);
    // Recovery, search, retreat and landing keep this: the nearest place wins.
    float score = way.LengthSquared();
    if (Is(Wish::Patrol)) {
        // With a preferred range of 6, a shelf 5 across and 2 higher scores 1 + 0.6 = 1.6, or 4.6
        // if it lies against the patrol direction.
        score = std::abs(std::abs(way.x) - patrolPreferredRange) + 0.3f * std::abs(at.y - origin.y) + (way.x * patrolDirection < 0 ? 3.0f : 0.0f);
    } else if (Is(Wish::Combat)) {
        const float distance = Distance(at, threat), preferred = std::min(combat->maximumRange, 0.8f * brain->desiredRange);
        // Prefers a move of 8 across and a good firing distance. A move of 6 that ends 2 off that
        // distance scores 0.5 + 1.2 = 1.7.
        score = 0.25f * std::abs(std::abs(way.x) - 8) + 0.6f * std::abs(distance - s * preferred);
        // Out of range is a heavy penalty, not a refusal, so such a place can still win when there
        // is nothing better.
        if (distance > combat->maximumRange * s) score += 15;
        // Negative when the threat lies between the two. Mech at 0, threat at 5, place at 9: 4 *
        // -5 = -20, the other side.
        const bool otherSide = (at.x - threat.x) * (core->Position().x - threat.x) < 0;
        if (otherSide && std::abs(at.x - threat.x) >= 2 * s) score -= flankPreference;
    }
    const bool minds = Is(Wish::Recovery) || Is(Wish::Patrol) || Is(Wish::Combat);
    if (minds && havePrevious && Distance(point, previousOrigin) < MoveMinimum() * s) score += 8;   // it just came from there
    return score;
}

// Keeps the best few in ascending order. With a limit of 3 and scores 1, 4, 9, a new 2 goes to
// place 1, the 4 moves back and the 9 drops out. On equal scores the earlier point stays ahead.
void CreatureQztCombatPosition2D::Rank(Vector2 point) {
    if (!Allowed(point)) return;
    const float score = ScoreOf(point);
    int place = 0;
    while (place < count && scores[static_cast<size_t>(place)] <= score) ++place;
    if (place >= CandidateLimit()) return;
    count = std::min(count + 1, CandidateLimit());
    // From the back, or each entry would be overwritten before it is copied.
    for (size_t i = static_cast<size_t>(count) - 1; i > static_cast<size_t>(place); --i) {
        candidates[i] = candidates[i - 1];
        scores[i] = scores[i - 1];
    }
    candidates[static_cast<size_t>(place)] = point;
    scores[static_cast<size_t>(place)] = score;
}

// --- The close look

void CreatureQztCombatPosition2D::Evaluate(Vector2 point, float rankScore) {
    Vector2 hint;
    CreatureLandingSite2D site;
    if (!Examine(point, hint, site)) return Reject(point);

    const Vector2 at = site.BodyPoint();
    // The mech may have moved since it asked for a landing, so the distance is taken from where it
    // is now.
    float score = Is(Wish::Landing) ? (at - core->Position()).LengthSquared() : rankScore;
    // Sloping ground costs more: a normal with 0.5 sideways adds 6.
    score += 12 * std::abs(site.Normal().x);
    if (Is(Wish::Combat)) {
        // Where the head would be if the body stood there, with its present pose. A blocked line
        // from it to the threat costs 12 but doesn't rule the place out.
        const Vector2 head = core->Aim ? core->Aim->PhysicsHeadPosition - core->Position() : Vector2();
        if (!queries.LineClear(at + head, threat, combat->occluders, core.get())) score += 12;
    }
    if (score >= bestScore) return;
    best = site;
    bestScore = score;
    bestMarker = point;
    // Kept beside the site because Goal hands out this hint, not the site's body point, for a
    // landing.
    bestLandingHint = hint;
}

bool CreatureQztCombatPosition2D::Examine(Vector2 point, Vector2& hint, CreatureLandingSite2D& site) {
    const float s = core->SizeScale();
    // These wishes can use seeded points that needn't lie near ground, so their ray is longer.
    const bool deep = Is(Wish::Recovery) || Is(Wish::Retreat) || Is(Wish::Landing);
    // A landing looks from just above the height it asked at and ignores the point's own height.
    const Vector2 from = Is(Wish::Landing) ? Vector2(point.x, origin.y + 0.5f * s) : point + Vector2(0, 0.5f);
    RayHit ground;
    if (!queries.GroundRay(from, deep ? Reach() + 4 : 6, core->groundMask, core.get(), ground)) return false;
    hint = ground.point + (Is(Wish::Landing) ? Vector2(0, 1) : ground.normal) * core->tuning->standHeight;
    CreatureLandingIssue2D why;
    // The order matters: the later checks work on the site that the first one fills in.
    return landing->TryEvaluateAt(hint, motor->obstacles, site, why) && FarEnough(site.BodyPoint()) && CanGetTo(site.BodyPoint()) && Stable(site);
}

bool CreatureQztCombatPosition2D::FarEnough(Vector2 at) const {
    const float s = core->SizeScale(), least = Is(Wish::Landing) ? 0.5f : MoveMinimum();
    // The site can differ from the ranked point, so the distances are checked again on the real
    // body point.
    if (Distance(at, origin) < least * s || std::abs(at.x - origin.x) > Reach()) return false;
    switch (wish) {
    case Wish::Landing: return Distance(at, threat) > 0.7f * s;
    case Wish::Combat: return Distance(at, threat) > 2 * s;
    // It shouldn't come down on the player; if he wasn't seen when the retreat was asked for, this
    // check passes.
    case Wish::Retreat: return !haveRetreatPlayer || Distance(at, retreatPlayerPoint) > std::max(2 * s, core->tuning->bodyLength);
    case Wish::Search: return InSearchRange(at);
    case Wish::Patrol: return InPatrolRange(at);
    case Wish::Recovery: break;
    }
    return true;
}

bool CreatureQztCombatPosition2D::CanGetTo(Vector2 at) {
    // A landing is already under way, so it needs a clear corridor from the present position, not
    // a new hop or flight.
    if (Is(Wish::Landing)) return queries.CorridorClear(*core, core->Position(), at, motor->obstacles, 0.06f * core->SizeScale());
    if (Is(Wish::Retreat)) return transit->CanFlyTo(at);
    const bool flies = brain->allowAutomaticFlight;
    return transit->CanReach(at, flies, flies && Is(Wish::Patrol) && std::abs(at.x - core->Position().x) > transit->maximumHopDistance);
}

// Asked again from where it would stand, the ground gives the same answer.
bool CreatureQztCombatPosition2D::Stable(CreatureLandingSite2D site) {
    // Works on its own copy, so the caller keeps the first answer. Each round may shift by up to
    // 0.3, about 0.6 over both.
    for (int i = 0; i < 2; ++i) {
        const Vector2 before = site.BodyPoint();
        CreatureLandingIssue2D why;
        if (!landing->TryEvaluateAt(before, motor->obstacles, site, why) || Distance(site.BodyPoint(), before) > 0.3f) return false;
    }
    return true;
}

void CreatureQztCombatPosition2D::Reject(Vector2 point) {
    ++RejectedCandidates;
    if (!Is(Wish::Recovery)) return;
    const int most = static_cast<int>(rejectedRecovery.size());
    // A ring of 24: once it is full, the next rejected point replaces the oldest.
    rejectedRecovery[static_cast<size_t>(rejectedCursor)] = point;
    rejectedCursor = (rejectedCursor + 1) % most;
    rejectedCount = std::min(rejectedCount + 1, most);
}
