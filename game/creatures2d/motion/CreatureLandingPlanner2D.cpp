/*
 * Finds ground on which the whole creature can stand, keeps checking it and turns the way there
 * into flight input. A search starts from a wished body position and judges one candidate at a
 * time, further and further to both sides, until one passes the footing and room checks and is
 * held. A held site is watched on each tick and probed anew at intervals; losing it starts a pause
 * in which neither searching nor steering goes on. Ticks do nothing until a search was begun and
 * the bound creature is ready. Most lengths in the settings are multiplied by the creature's size
 * before use.
 */
#include "game/creatures2d/motion/CreatureLandingPlanner2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureMoveIntent2D.h"

using Issues = CreatureLandingIssue2D;

DESCRIBE_ENUM(CreatureLandingIssue2D, None, Searching, NoSurface, TooSteep, TooNarrow, UnevenSupport, IndependentMovingSupports,
              BodyBlocked, ApproachBlocked, PlatformLost, SupportMovedTooFar, NoSafeSite, LandingTimeout, InsufficientFootSupport)
DESCRIBE(CreatureLandingSettings2D, searchInterval, revalidateInterval, candidateCount, candidateSpacing, searchDepth,
         searchAboveHint, edgeMargin, bodyMargin, surfaceTolerance, maximumHeightIncrease, approachHeight, approachSpeedFraction,
         alignmentTolerance, maximumTouchdownSpeed, landingTimeout, predictionSeconds, lostPlatformBrakeSeconds)
DESCRIBE(CreatureLandingPlanner2D, settings)

namespace {

constexpr Vector2 Up{0, 1};
// An anchor without a body counts as ground that doesn't move. Two still colliders make one
// support even when they differ, since they can't drift apart under the feet.
bool Still(const SurfaceAnchor2D& anchor) { return !anchor.body || anchor.body->Kind() == BodyKind::Static; }
bool OnSameSupport(const SurfaceAnchor2D& a, const SurfaceAnchor2D& b) {
    return a.collider == b.collider || (a.body && a.body == b.body) || (Still(a) && Still(b));
}

}

// --- Rules ------------------------------------------------------------------------------------------------------------

float CreatureLandingMath2D::CandidateOffset(int index) {
    // Odd indices go to the right, even ones to the left: 3 gives 2, and 4 gives -2.
    return static_cast<float>(index % 2 ? (index + 1) / 2 : -(index / 2));
}

Vector2 CreatureLandingMath2D::DesiredVelocity(Vector2 error, Vector2 surfaceVelocity, float speed, float climb, float size, bool aligned,
                                               float descentLimit) {
    // Larger creatures correct more slowly: the factor is 2.8 at size 1 and 1.4 at size 4. The
    // floor of 0.25 keeps it at 5.6 or less.
    const float response = 2.8f / std::sqrt(std::max(size, 0.25f));
    const float x = Clamp(response * error.x, -speed, speed), y = Clamp(response * error.y, -descentLimit, climb);
    // Sinking waits until the creature is aligned. The surface's velocity is added after the
    // clamps, so the speed limits hold relative to a moving platform. At size 1, an error of (0.5,
    // -1) with a descent limit of 1 gives (1.4, -1) when aligned, else (1.4, 0).
    return surfaceVelocity + Vector2(x, y < 0 && !aligned ? 0 : y);
}

bool CreatureLandingMath2D::UpdateRearm(bool& blocked, bool fly, bool up, bool previousFly, bool previousUp) {
    const bool newFly = fly && !previousFly, newUp = up && !previousUp;
    // Letting go of fly lifts the block too, but only a fresh press is reported as a new wish.
    if (newFly || newUp || !fly) blocked = false;
    return newFly || newUp;
}

bool CreatureLandingMath2D::AutoLandingAllowed(bool keepAirborne, bool airborneLongEnough, float inputY, float gap, float standHeight,
                                               float landingMargin, float vertical, float horizontal, float speedScale) {
    // Input up to 0.08 counts as neutral, so a slight upward lean doesn't prevent landing. A
    // negative gap never lands.
    if (!airborneLongEnough || keepAirborne || inputY > 0.08f || gap < 0 || gap > standHeight + landingMargin) return false;
    if (vertical > 0.6f * speedScale) return false;
    // Steering down lands at whatever sideways speed; with neutral input the creature must have
    // slowed down first.
    return inputY < -0.08f || std::fabs(horizontal) <= 0.85f * speedScale;
}

bool CreatureLandingEscapeRules2D::ShouldCancel(bool directControl, bool approaching, const CreatureMoveIntent2D& request,
                                                Vector2 entryInput, float approachAge, bool failedOrStalled, float threshold) {
    // Only a plain wish to fly, given by direct control during an approach, can cancel it. A
    // request that names a landing point or asks to stay airborne is left alone.
    if (!directControl || !approaching || request.hasLandingPoint || request.keepAirborne || request.mode != CreatureTravelMode2D::Fly ||
        !CreatureMath2D::Finite(request.input)) {
        return false;
    }
    const float least = Clamp(threshold, 0.1f, 0.8f);
    // Steering up cancels at once. Sideways input needs 0.12 s of approach and either a failure or
    // a clear change since the entry, so a direction merely held on doesn't cancel. With a
    // threshold of 0.35 and 0.6 at entry, 0.7 goes on landing and -0.4 cancels.
    if (request.input.y > least) return true;
    return std::fabs(request.input.x) > least && approachAge >= 0.12f &&
           (failedOrStalled || std::fabs(request.input.x - entryInput.x) > least);
}

bool CreatureLandingEscapeRules2D::SameSupport(const SurfaceAnchor2D& a, const SurfaceAnchor2D& b) {
    return a.Valid() && b.Valid() && OnSameSupport(a, b);
}

// Ground without a body stays usable, but a body that is no longer simulated makes the anchor, and
// with it the site, invalid.
bool CreatureLandingSite2D::Active(const SurfaceAnchor2D& anchor) { return anchor.Valid() && (!anchor.body || anchor.body->Simulated()); }

Vector2 CreatureLandingSite2D::Velocity() const {
    return centre.body && Valid() ? centre.body->VelocityAt(BodyPoint()) : Vector2();
}

float CreatureLandingSettings2D::Safe(float value, float fallback, float minimum, float maximum) {
    // A finite value goes to the nearest bound; NaN and infinity have no nearest bound and take
    // the fallback.
    return std::isfinite(value) ? Clamp(value, minimum, maximum) : fallback;
}

void CreatureLandingSettings2D::Sanitize() {
    // The fallbacks are the initial values in the struct, so changing one there changes it here as
    // well.
    const CreatureLandingSettings2D defaults;
    auto keep = [&](float CreatureLandingSettings2D::* field, float minimum, float maximum) {
        this->*field = Safe(this->*field, defaults.*field, minimum, maximum);
    };
    using S = CreatureLandingSettings2D;
    keep(&S::searchInterval, 0.06f, 0.6f);
    keep(&S::revalidateInterval, 0.04f, 0.4f);
    candidateCount = Clamp(candidateCount, 1, 9);
    keep(&S::candidateSpacing, 0.1f, 4);
    keep(&S::searchDepth, 0.3f, 15);
    keep(&S::searchAboveHint, 0.1f, 3);
    keep(&S::edgeMargin, 0.01f, 0.8f);
    keep(&S::bodyMargin, 0.01f, 0.5f);
    keep(&S::surfaceTolerance, 0.05f, 0.6f);
    keep(&S::maximumHeightIncrease, 0, 0.5f);
    keep(&S::approachHeight, 0.1f, 4);
    keep(&S::approachSpeedFraction, 0.1f, 1);
    keep(&S::alignmentTolerance, 0.05f, 0.8f);
    keep(&S::maximumTouchdownSpeed, 0.1f, 3);
    keep(&S::landingTimeout, 0.3f, 60);
    keep(&S::predictionSeconds, 0.05f, 0.6f);
    keep(&S::lostPlatformBrakeSeconds, 0.1f, 2);
}

// --- Searching and watching -------------------------------------------------------------------------------------------

void CreatureLandingPlanner2D::EnsureSettings() {
    if (!settings) settings = Shared<CreatureLandingSettings2D>::New();
    // Runs again on each tick and evaluation, so settings changed in between are brought into
    // range before they are used.
    settings->Sanitize();
}

void CreatureLandingPlanner2D::Bind(Ref<ProceduralCreature2D> creature) {
    owner = creature;
    EnsureSettings();
}

void CreatureLandingPlanner2D::ResetPlanner() {
    // The goal and the running totals of searches and lost sites outlast a reset.
    SearchExhausted = Active = hasSite = false;
    Issue = Issues::None;
    site = {};
    Age = searchCountdown = validateCountdown = abortCooldown = 0;
    candidate = 0;
}

void CreatureLandingPlanner2D::Begin(Vector2 bodyCentreHint) {
    EnsureSettings();
    // Must come before the lines below, as it clears Active and Issue. It also zeroes the
    // countdowns, so the first tick searches without delay.
    ResetPlanner();
    goal = bodyCentreHint;
    Active = true;
    Issue = Issues::Searching;
}

void CreatureLandingPlanner2D::BeginAt(const CreatureLandingSite2D& at) {
    Begin(at.BodyPoint());
    // Begin drops the held site, so this has to follow it. The countdown for validation is still
    // zero, so the next tick probes the given site at once.
    Hold(at);
}

void CreatureLandingPlanner2D::Hold(const CreatureLandingSite2D& found) {
    site = found;
    hasSite = site.Valid();
    // WatchSite measures movement from here; an old point would make a new site look as if it had
    // jumped.
    previousSitePoint = site.BodyPoint();
}

void CreatureLandingPlanner2D::UpdateGoal(Vector2 bodyCentreHint) {
    if (!CreatureMath2D::Finite(bodyCentreHint)) return;
    // With the default spacing of 0.9 at size 1, hints within 1.35 count as the same goal.
    const float near = (owner ? owner->SizeScale() : 1) * std::max(1.5f * settings->candidateSpacing, 0.8f);
    const bool same = Distance(bodyCentreHint, goal) <= near || (HasSite() && Distance(bodyCentreHint, site.BodyPoint()) <= near);
    // A small shift keeps the held site and the progress through the candidates. A large one, or
    // an inactive planner, starts over.
    if (Active && same) goal = bodyCentreHint;
    else Begin(bodyCentreHint);
}

void CreatureLandingPlanner2D::Invalidate(CreatureLandingIssue2D why) {
    // Also called when no site is held; then only the state is reset and nothing is counted as
    // lost.
    if (hasSite) ++InvalidatedSites;
    hasSite = SearchExhausted = false;
    site = {};
    Issue = why;
    candidate = 0;
    searchCountdown = settings->searchInterval;
    // Active and the goal stay, so the search resumes around the same goal after this pause.
    abortCooldown = settings->lostPlatformBrakeSeconds;
}

void CreatureLandingPlanner2D::Tick(float dt, LayerMask mask) {
    if (!Active || !owner || !owner->Ready) return;
    EnsureSettings();
    Age += dt;
    abortCooldown = std::max(abortCooldown - dt, 0.0f);
    if (hasSite) WatchSite(dt, mask);
    else Search(dt, mask);
}

void CreatureLandingPlanner2D::WatchSite(float dt, LayerMask mask) {
    // A platform may have tilted since the site was found, so its slope is checked on each tick,
    // not only when it is probed again.
    if (!site.Valid() || site.Normal().y < std::cos(owner->tuning->maxSlope * DegToRad)) {
        Invalidate(Issues::PlatformLost);
        return;
    }
    const float s = owner->SizeScale();
    const Vector2 point = site.BodyPoint();
    // Tells a jump from plain movement: three times the distance expected in this step plus some
    // slack, but at least one body size. At size 1 and dt 0.02, a platform at 20 units/s may move
    // 1.4, a resting one 1.
    if (Distance(point, previousSitePoint) > std::max(s, site.Velocity().Length() * dt * 3 + 0.2f * s)) {
        Invalidate(Issues::SupportMovedTooFar);
        return;
    }
    previousSitePoint = point;
    Issue = Issues::None;
    validateCountdown -= dt;
    if (validateCountdown > 0) return;
    validateCountdown = settings->revalidateInterval;
    CreatureLandingSite2D now;
    Issues why;
    // The probe may succeed on another support that slid in between. Then there is no issue to
    // report, and the site is given up as a lost platform.
    if (!TryEvaluateAt(point, mask, now, why) || !OnSameSupport(now.centre, site.centre)) {
        Invalidate(why == Issues::None ? Issues::PlatformLost : why);
    }
}

void CreatureLandingPlanner2D::Search(float dt, LayerMask mask) {
    searchCountdown -= dt;
    // The countdown has already run during the pause, so the two waits overlap instead of adding
    // up.
    if (abortCooldown > 0 || searchCountdown > 0) return;
    searchCountdown = settings->searchInterval;
    // After a full round the search rests for at least 0.5 s and then begins again at the goal
    // itself. SearchExhausted stays set meanwhile, until a site is found or the state is reset.
    if (candidate >= settings->candidateCount) {
        SearchExhausted = true;
        Issue = Issues::NoSafeSite;
        candidate = 0;
        searchCountdown = std::max(2 * settings->searchInterval, 0.5f);
        return;
    }
    // With the defaults at size 1 the candidates lie 0, 0.9, -0.9, 1.8 and -1.8 beside the goal.
    const float aside = CreatureLandingMath2D::CandidateOffset(candidate++) * settings->candidateSpacing * owner->SizeScale();
    ++Searches;
    CreatureLandingSite2D found;
    // Issue receives the reason why this candidate failed, or None when it passed.
    if (!TryEvaluateAt(goal + Vector2(aside, 0), mask, found, Issue)) return;
    Hold(found);
    SearchExhausted = false;
    validateCountdown = settings->revalidateInterval;
}

// --- Judging a place --------------------------------------------------------------------------------------------------

float CreatureLandingPlanner2D::RequiredHalfWidth() const {
    const CreatureTuning& t = *owner->tuning;
    const float s = owner->SizeScale(), reach = owner->FootSearchReach();
    float width = 0.2f * s;
    for (const ProceduralLeg2D& leg : owner->Legs) {
        // How far the foot stands from its hip; the hip's own distance from the middle is added
        // below. With body length 1, spread 0.2, side 1, hip fraction 1 and size 1, that is 0.35 +
        // 0.5 = 0.85, and 0.97 with the default margin.
        float aside = leg.side * t.footSpread + (leg.hipFraction - 0.5f) * 0.3f * s;
        if (t.IsMech()) aside = Clamp(aside, -reach, reach);
        width = std::max(width, std::fabs((leg.hipFraction - 0.5f) * t.bodyLength + aside));
    }
    return width + settings->edgeMargin * s;
}

bool CreatureLandingPlanner2D::TryEvaluateAt(Vector2 hint, LayerMask mask, CreatureLandingSite2D& found, CreatureLandingIssue2D& why) {
    found = {};
    // Stands for the early exits below too, including a creature that isn't ready.
    why = Issues::NoSurface;
    if (!owner) owner = object->Get<ProceduralCreature2D>();
    if (!owner || !owner->Ready || !CreatureMath2D::Finite(hint)) return false;
    EnsureSettings();
    const CreatureTuning& t = *owner->tuning;
    const float s = owner->SizeScale();
    RayHit ground;
    // Starts above the hint so that ground slightly higher than expected is found; the added
    // length still lets it reach the full search depth below the hint.
    if (!queries.GroundRay(hint + Up * (settings->searchAboveHint * s), (settings->searchDepth + settings->searchAboveHint) * s, mask,
                           owner.get(), ground)) {
        return false;
    }
    if (ground.normal.y < std::cos(t.maxSlope * DegToRad)) why = Issues::TooSteep;
    else if (ground.point.y > hint.y - t.standHeight + settings->maximumHeightIncrease * s) why = Issues::UnevenSupport;
    else why = ProbeFooting(ground, mask, found);
    // Needs the anchors and the stand height that ProbeFooting has filled in.
    if (why == Issues::None) why = CheckRoom(found, mask);
    return why == Issues::None;
}

// The ground is flat and in one piece, from the outermost foot to the other.
CreatureLandingIssue2D CreatureLandingPlanner2D::ProbeFooting(const RayHit& ground, LayerMask mask, CreatureLandingSite2D& found) {
    // The rays start this far above the expected ground and end as far below it, so a deviation
    // just over the tolerance is still hit and reported as uneven.
    const float s = owner->SizeScale(), width = RequiredHalfWidth(), tolerance = settings->surfaceTolerance * s, above = 0.05f * s + tolerance;
    const float walkable = std::cos(owner->tuning->maxSlope * DegToRad);
    // The normal turned clockwise: on level ground it points right, so part -1 is the left end.
    const Vector2 normal = ground.normal, tangent(normal.y, -normal.x);
    found.centre = found.left = found.right = SurfaceAnchor2D::FromHit(ground);
    found.standHeight = owner->tuning->standHeight;
    found.halfWidth = width;
    found.size = s;
    for (float part : {-1.0f, -0.5f, 0.5f, 1.0f}) {
        const Vector2 probe = ground.point + tangent * (part * width);
        RayHit hit;
        if (!queries.GroundRay(probe + Up * above, 2 * above, mask, owner.get(), hit)) return Issues::TooNarrow;
        // Besides being walkable, the ground may not bend by more than about 28 degrees from that
        // in the middle.
        if (hit.normal.y < walkable || Dot(hit.normal, normal) < 0.88f) return Issues::TooSteep;
        // Measured along the normal, so an even slope shows no deviation.
        if (std::fabs(Dot(hit.point - probe, normal)) > tolerance) return Issues::UnevenSupport;
        const SurfaceAnchor2D anchor = SurfaceAnchor2D::FromHit(hit);
        // Supports that can move independently could pull the feet apart.
        if (!OnSameSupport(anchor, found.centre)) return Issues::IndependentMovingSupports;
        if (part == -1) found.left = anchor;
        if (part == 1) found.right = anchor;
    }
    return Issues::None;
}

CreatureLandingIssue2D CreatureLandingPlanner2D::CheckRoom(const CreatureLandingSite2D& found, LayerMask mask) {
    const float s = owner->SizeScale(), margin = settings->bodyMargin * s;
    const Vector2 normal = found.Normal(), body = found.BodyPoint(), approach = body + Up * (settings->approachHeight * s);
    // The standing body leans with the ground: a normal of (-0.5, 0.87) turns it by 30 degrees. On
    // the way in, below, it is tested level.
    if (!queries.BodyClear(*owner, body, mask, margin, std::atan2(-normal.x, normal.y) * RadToDeg)) return Issues::BodyBlocked;
    const bool wayIn = queries.BodyClear(*owner, approach, mask, margin, 0) && queries.CorridorClear(*owner, approach, body, mask, margin);
    return wayIn ? Issues::None : Issues::ApproachBlocked;
}

// --- The last metres --------------------------------------------------------------------------------------------------

Vector2 CreatureLandingPlanner2D::LandingInput(float, LayerMask, bool& mayTransferSupport, float descentFraction) {
    mayTransferSupport = false;
    if (!HasSite() || abortCooldown > 0) return {};
    const CreatureTuning& t = *owner->tuning;
    const float s = owner->SizeScale(), root = std::sqrt(s);
    const Vector2 at = owner->Position(), body = site.BodyPoint(), normal = site.Normal(), ground = site.Velocity();
    const float aside = std::fabs(body.x - at.x);
    const bool aligned = aside <= settings->alignmentTolerance * s;

    // Above the site first, rising before moving over, then down.
    Vector2 target = body;
    if (!aligned) {
        // Aims above the site, and ahead by the distance that a moving platform covers in the
        // prediction time.
        target += Vector2(ground.x * settings->predictionSeconds, settings->approachHeight * s);
        // Too low and still well aside: keeps its own x and climbs first, so it doesn't run into
        // the side of a ledge.
        if (at.y < target.y - 0.2f * s && aside > t.bodyRadius) target.x = at.x;
    }
    // The lower bound keeps a creature with a small climb speed or fraction sinking noticeably.
    const float descent = std::max(0.25f * root, Clamp(descentFraction, 0.05f, 0.8f) * t.climbSpeed);
    const Vector2 velocity = CreatureLandingMath2D::DesiredVelocity(target - at, ground, t.flightSpeed * settings->approachSpeedFraction,
                                                                    0.55f * t.climbSpeed, s, aligned, descent);

    const float height = Dot(normal, at - site.GroundPoint());
    if (aligned && height > 0 && height <= t.standHeight + t.landingMargin) {
        const Vector2 drift = owner->Velocity() - ground;
        // Positive when leaving the ground, negative when nearing it, relative to the platform.
        const float closing = Dot(drift, normal);
        // At size 1 with the defaults, the feet may take over while sinking at 0.8 but not at 1,
        // nor while rising at 0.3, and only with sideways drift below 1.
        mayTransferSupport = closing <= 0.25f * root && std::fabs(closing) < root * settings->maximumTouchdownSpeed &&
                             std::fabs(Cross(drift, normal)) < root;
    }
    // Turns speeds into shares of the creature's top speeds, as input expects. The floors avoid
    // dividing by zero.
    return ClampLength({velocity.x / std::max(t.flightSpeed, 0.1f), velocity.y / std::max(t.climbSpeed, 0.1f)}, 1);
}
