// How a creature places its feet.
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureCorpsePose2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

namespace {

constexpr Vector2 Up{0, 1};
// The normal turned clockwise: (0, 1) gives (1, 0), so on level ground a positive command.x leads
// along the tangent.
Vector2 TangentOf(Vector2 normal) { return {normal.y, -normal.x}; }

}

// The hip lies on the line between the chunks and a little below it. The visual form uses rendered
// positions for drawing; placing feet needs the physics ones, which match the rays.
Vector2 ProceduralCreature2D::Hip(const ProceduralLeg2D& leg, bool visual) const {
    const Vector2 axis = visual ? VisualAxis() : Axis();
    const Vector2 rear = visual ? Rear->RenderedPosition() : Rear->Position();
    const Vector2 front = visual ? Front->RenderedPosition() : Front->Position();
    return Lerp(rear, front, leg.hipFraction) - axis.Perpendicular() * (0.18f * tuning->bodyRadius);
}

Vector2 ProceduralCreature2D::RenderFoot(const ProceduralLeg2D& leg, float interpolation) const {
    // A holding foot is drawn at its anchor, so it stays fixed to the ground as rendered. A loose
    // one is blended from previous, which UpdateFeet therefore sets before it moves the foot.
    return leg.Holds() ? leg.anchor.VisualPoint() : Lerp(leg.previous, leg.position, interpolation);
}

// How far a foot gets to the side of its hip when the body is at standing height.
float ProceduralCreature2D::FootSearchReach() const {
    // The leg is the long side of a right triangle whose upright side is the hip's height. An
    // organic creature with leg length 1, stand height 0.6 and body radius 0.2 has 0.94 and 0.564,
    // so 0.75 to the side, of which 0.85 leaves about 0.64. A leg too short for the height gives
    // 0.
    const bool mech = tuning->IsMech();
    const float longest = (mech ? 0.965f : 0.94f) * tuning->legLength;
    const float height = mech ? tuning->standHeight + SurfaceAnchor2D::ContactOffset
                              : std::max(tuning->standHeight - 0.18f * tuning->bodyRadius, 0.0f);
    return 0.85f * std::sqrt(std::max(longest * longest - height * height, 0.0f));
}

float ProceduralCreature2D::FootSearchX(Vector2 hip, float desiredX, int sample) const {
    // The wanted place comes first, then half a reach and a whole reach to either side. Near the
    // edge the clamp makes some samples coincide, which does no harm: an equal score doesn't
    // replace the earlier one.
    constexpr float Offsets[] = {0, 1, -1, 2, -2};
    const float reach = FootSearchReach();
    return Clamp(desiredX + 0.5f * reach * Offsets[sample], hip.x - reach, hip.x + reach);
}

bool ProceduralCreature2D::Usable(const RayHit& hit) {
    // A fraction near 0 means the ray began inside the collider, so there is no real surface at
    // that point.
    return hit.collider && !hit.collider->Trigger() && hit.fraction > 0.00001f && !CreatureChunk2D::IsOn(hit.body);
}

int ProceduralCreature2D::FirstGroundObstruction(int count) const {
    // A full buffer may have lost hits, so the nearest can't be relied on and the ray counts as
    // finding nothing.
    if (count >= static_cast<int>(hits.size())) return -1;
    for (int i = 0; i < count; ++i) {   // nearest first
        // Unlike Usable, this doesn't test the fraction. A ray that starts inside something solid
        // is thus blocked by it, and callers then refuse that hit instead of looking behind it.
        if (hits[i].collider && !hits[i].collider->Trigger() && !CreatureChunk2D::IsOn(hits[i].body)) return i;
    }
    return -1;
}

// Ground inside something solid that the ray met before: where bodies of ground overlap.
bool ProceduralCreature2D::Buried(int hit) const {
    // Lifted off its own surface, the point tests the room where the foot would stand. This reads
    // the earlier entries of hits, so it must run before another ray refills them.
    const Vector2 above = hits[hit].point + hits[hit].normal * SurfaceAnchor2D::ContactOffset;
    for (int i = 0; i < hit; ++i) {
        if (hits[i].collider && hits[i].collider != hits[hit].collider && !CreatureChunk2D::IsOn(hits[i].body) &&
            hits[i].collider->Contains(above)) {
            return true;
        }
    }
    return false;
}

// Organic creatures find ground behind the first thing in the way; mechs don't look through anything.
const RayHit* ProceduralCreature2D::FindSurface(Vector2 origin, Vector2 direction, float distance) {
    // The returned pointer leads into the shared hits, which the next query overwrites: use or
    // copy it first. The normal may lean up to about 78 degrees from upright, so callers that want
    // a foothold test the slope themselves.
    int count = Physics::Ray(origin, direction, distance, filter, hits), from = 0;
    if (tuning->IsMech()) {
        from = FirstGroundObstruction(count);
        // Leaves exactly the obstruction to look at, or nothing when from is -1.
        count = from + 1;
    }
    for (int i = std::max(from, 0); i < count; ++i) {
        if (hits[i].normal.y >= 0.2f && Usable(hits[i]) && !Buried(i)) return &hits[i];
    }
    return nullptr;
}

bool ProceduralCreature2D::RaySurface(Vector2 origin, Vector2 direction, float distance, SurfaceAnchor2D& anchor) {
    const RayHit* hit = FindSurface(origin, direction, distance);
    anchor = hit ? SurfaceAnchor2D::FromHit(*hit) : SurfaceAnchor2D();
    return hit;
}

void ProceduralCreature2D::RebuildLegs() {
    // Noted before the reset, so that the pose can begin again on the new legs at the end.
    const bool corpse = !MotorEnabled && CorpsePose && CorpsePose->Active;
    ResetCorpsePose();
    gait.strideHipDrop = 0;
    ClearWalkSupport();
    tuning->Sanitize();

    const int count = tuning->legCount;
    Legs.assign(static_cast<size_t>(count), {});
    for (int i = 0; i < count; ++i) {
        ProceduralLeg2D& leg = Legs[static_cast<size_t>(i)];
        leg.index = i;
        // For four legs this gives the groups 0, 1, 1, 0.
        leg.group = (i + i / 2) % 2;   // diagonal pairs
        leg.side = i % 2 ? 1 : -1;
        // Two legs get 0.4 and 0.6, four get 0.1 and 0.9 by pairs, and six 0.1, 0.5 and 0.9. Two
        // need their own case, since count / 2 - 1 would divide by 0.
        leg.hipFraction = count == 2 ? 0.5f + 0.1f * leg.side
                                     : 0.1f + 0.8f * static_cast<float>(i / 2) / static_cast<float>(count / 2 - 1);
        // A leg that finds no ground still needs a sensible place, so it starts out hanging at
        // standing height.
        leg.position = leg.previous = Hip(leg) - Up * tuning->standHeight;
        SurfaceAnchor2D foothold;
        if (!ProbeFoot(leg, foothold)) continue;
        leg.phase = FootPhase::Planted;
        leg.anchor = foothold;
        leg.position = leg.previous = foothold.Point();
    }
    gait.nextStep = gait.unsupportedTime = 0;
    // Together with the quiet quarter second below, this keeps a fresh or rebuilt creature from
    // reporting its first touch as a landing.
    gait.supportedSinceReset = false;
    gait.suppressContactsUntil = Time::Now() + 0.25f;
    if (corpse) BeginCorpsePose();
}

// Looks for the best place near where the foot ought to stand: below its hip, to its side, and ahead when walking.
bool ProceduralCreature2D::ProbeFoot(const ProceduralLeg2D& leg, SurfaceAnchor2D& best) {
    const CreatureTuning& t = *tuning;
    const float s = SizeScale(), reach = FootSearchReach();
    const bool mech = t.IsMech();
    const Vector2 hip = Hip(leg), tangent = TangentOf(GroundNormal);
    const bool planted = leg.Holds();

    float aside = leg.side * t.footSpread + s * (leg.hipFraction - 0.5f) * 0.3f;
    if (mech) aside = Clamp(aside, -reach, reach);
    // A walking foot aims ahead by part of what the body covers during a step: at speed 3, step
    // duration 0.2 and full command, 0.372.
    const float lead = command.x * t.speed * t.stepDuration * 0.62f;
    const Vector2 desired = hip - GroundNormal * t.standHeight + tangent * (lead + aside);
    float desiredX = desired.x;

    // A mech on two legs brings its trailing foot past the leading one.
    if (mech && Legs.size() == 2 && planted && std::fabs(command.x) > 0.03f) {
        // Flipping the lowest bit finds the other leg of a pair: 0 and 1, or 2 and 3.
        const ProceduralLeg2D& other = Legs[static_cast<size_t>(leg.index ^ 1)];
        const float direction = Sign(command.x);
        if (other.Holds()) {
            const Vector2 otherFoot = other.anchor.Point();
            if (direction * Dot(tangent, otherFoot - leg.anchor.Point()) > 0.03f * s) {
                // With size 1, a lead of 0.372 and a reach of 0.6, past is 0.186. A wanted place
                // just 0.05 ahead of the other foot then moves on by 0.136 on level ground.
                const float past = std::min(std::max(0.08f * s, 0.5f * std::fabs(lead)), 0.5f * reach);
                const float ahead = direction * Dot(tangent, desired - otherFoot);
                if (ahead < past) desiredX += tangent.x * direction * (past - ahead);
                desiredX = Clamp(desiredX, hip.x - reach, hip.x + reach);
            }
        }
    }

    // The smallest upward part of a normal that still counts as ground: 45 degrees give 0.707.
    // Rays start above the hip so that they meet steps higher than the body's own footing.
    const float flattest = std::cos(t.maxSlope * DegToRad), top = hip.y + t.maxStepUp + 0.15f * s;
    // A planted foot climbs at most one step from where it stands now; a loose one has no such
    // starting point.
    const float highest = planted ? leg.anchor.Point().y + t.maxStepUp : Infinity;
    constexpr float Around[] = {0, -1, 1, -2, 2};
    float bestScore = Infinity;
    RayHit winner;
    for (int sample = 0; sample < 5; ++sample) {
        const float x = mech ? FootSearchX(hip, desiredX, sample) : desiredX + Around[sample] * 0.105f * t.legLength;
        // From its start above the hip the ray ends 0.1 of the size beyond a leg's length below
        // it.
        int count = Physics::Ray({x, top}, -Up, t.legLength + t.maxStepUp + 0.25f * s, filter, hits), from = 0;
        if (mech) {
            from = FirstGroundObstruction(count);
            count = from + 1;
        }
        for (int i = std::max(from, 0); i < count; ++i) {
            const RayHit& hit = hits[i];
            if (hit.normal.y < flattest || hit.point.y > hip.y - 0.08f * s || hit.point.y > highest) continue;
            if (Distance(hit.point, hip) > FootPlacementLimit()) continue;
            // A miss to the side weighs fully, one in height just 0.18: a place right below the
            // aim but 0.5 off in height scores 0.09 and beats a level one 0.1 aside.
            const float score = std::fabs(hit.point.x - desiredX) + 0.18f * std::fabs(hip.y - hit.point.y - t.standHeight);
            if (score >= bestScore || !Usable(hit) || Buried(i)) continue;
            bestScore = score;
            // Copied, because the next sample's ray refills hits.
            winner = hit;
        }
    }
    if (!winner) return false;
    best = SurfaceAnchor2D::FromHit(winner);
    return true;
}

// High enough to clear what lies between the two places.
float ProceduralCreature2D::MeasureSwingArc(Vector2 from, Vector2 to) {
    const float s = SizeScale(), lowest = tuning->stepHeight;
    float arc = lowest;
    for (float t : {0.25f, 0.5f, 0.75f}) {
        const Vector2 on = Lerp(from, to, t);
        const RayHit* ground = FindSurface(on + Up * (tuning->maxStepUp + 0.25f * s), -Up, tuning->maxStepUp + 0.4f * s);
        // Dividing by the sine turns the height needed at this point into the peak of a sine arc.
        // Ground 0.1 above the line at a quarter of the way asks for 0.17 / 0.707, about 0.24.
        if (ground) arc = std::max(arc, (ground->point.y - on.y + 0.07f * s) / std::sin(t * Pi));
    }
    return Clamp(arc, lowest, lowest + tuning->maxStepUp);
}

// A loose foot doesn't sink into the ground on which its body drops.
Vector2 ProceduralCreature2D::AboveGround(Vector2 hip, Vector2 foot) {
    const RayHit* ground = FindSurface(hip, (foot - hip).Normalized(), Distance(hip, foot));
    return ground ? ground->point : foot;
}

// Each leg goes through the cases in order, and the first that fits ends its turn: locked by a
// hit, contact forbidden, planted, swinging, and last hanging loose. A foot that loses its hold
// drops through to hanging in the same step.
void ProceduralCreature2D::UpdateFeet(float dt, bool allowContact) {
    const CreatureTuning& t = *tuning;
    const float s = SizeScale(), flattest = std::cos(t.maxSlope * DegToRad);
    const float loose = CreatureMath2D::Approach(18, dt), tucking = CreatureMath2D::Approach(16, dt),
                hanging = CreatureMath2D::Approach(9, dt);
    const Vector2 axis = Axis();
    const bool drops = Velocity().y < -1;   // onto its feet: they take hold where they touch down
    int swinging = 0;
    for (ProceduralLeg2D& leg : Legs) {
        // Kept before any case moves the foot, as RenderFoot and the touchdown speed in Plant both
        // compare with it.
        leg.previous = leg.position;
        leg.force = {};
        const Vector2 hip = Hip(leg);

        // Comes before the contact cases, so that the foot can't take hold again until its lock
        // has run out.
        if (leg.impactLockTime > 0) {   // thrown loose by a hit
            leg.impactLockTime = std::max(leg.impactLockTime - dt, 0.0f);
            leg.phase = FootPhase::Free;
            leg.anchor = {};
            const Vector2 kick = Impacts ? Impacts->LegKick(leg.index) : Vector2();
            leg.position = AboveGround(hip, Lerp(leg.position, hip - Up * (0.52f * t.legLength) + kick, loose));
            continue;
        }
        if (!allowContact) {            // folded under the body, or reaching for the ground
            leg.phase = FootPhase::Free;
            leg.anchor = {};
            Vector2 target = hip + axis * (s * ((leg.hipFraction - 0.5f) * 0.35f + leg.side * 0.09f)) -
                             axis.Perpendicular() * (0.8f * t.bodyRadius);
            // As LegExtension goes from 0 to 1 the target moves from the folded place to the
            // foothold, or to a point below the hip if none is found.
            if (LegExtension > 0) {
                SurfaceAnchor2D foothold;
                const bool found = LegExtension > 0.05f && ProbeFoot(leg, foothold);
                target = Lerp(target, found ? foothold.Point() : hip - Up * (0.72f * t.legLength), LegExtension);
            }
            leg.position = AboveGround(hip, Lerp(leg.position, target, tucking));
            continue;
        }
        if (leg.phase == FootPhase::Planted) {
            const Vector2 point = leg.anchor.Point();
            // Asked anew in each step, since the anchor can move or tilt with its body and the hip
            // moves away from it.
            if (leg.anchor.Valid() && leg.anchor.Normal().y >= flattest && Distance(point, hip) <= FootRetentionLimit()) {
                leg.position = point;
                continue;
            }
            leg.phase = FootPhase::Free;
            leg.anchor = {};
        }
        if (leg.phase == FootPhase::Swing) {
            SwingFoot(leg, hip, dt, flattest, swinging);
            // A foot whose landing has vanished rests where it is for this step. One whose landing
            // is there but too far or too steep goes on to hang.
            if (leg.phase != FootPhase::Free || !leg.landing.Valid()) continue;
        }
        const float height = t.IsMech() && !Flying ? std::max(t.standHeight - gait.strideHipDrop, 0.0f) : 0.65f * t.legLength;
        const Vector2 down = t.IsMech() && !Flying ? -GroundNormal : -Up;
        if (drops) leg.position += Velocity() * dt;   // reaches ahead for the ground
        leg.position = Lerp(leg.position, hip + down * height + axis * (leg.side * 0.13f * s), hanging);
        // Even a foot that isn't to be planted stops at the ground instead of passing through it.
        const RayHit* ground = FindSurface(hip, (leg.position - hip).Normalized(), Distance(hip, leg.position));
        if (!ground) continue;
        leg.position = ground->point;
        if (drops && ground->normal.y >= flattest) Plant(leg, SurfaceAnchor2D::FromHit(*ground), dt);
    }
    // The next step waits for the timer, and fewer than half of the legs may be in the air: with
    // four legs, a second foot can join the first but a third can't. In a fall without support the
    // feet plant by touch, so none is sent stepping.
    if (allowContact && (!drops || SupportCount > 0) && gait.nextStep <= 0 && swinging < t.legCount / 2) ChooseStep();
}

void ProceduralCreature2D::SwingFoot(ProceduralLeg2D& leg, Vector2 hip, float dt, float flattest, int& swinging) {
    if (!leg.landing.Valid()) {
        leg.phase = FootPhase::Free;
        return;
    }
    const Vector2 target = leg.landing.Point();
    leg.progress += dt / tuning->stepDuration;
    leg.position = CreatureMath2D::Swing(leg.swingStart, target, leg.progress, leg.arc);
    if (leg.progress < 1) {
        ++swinging;
        return;
    }
    const Vector2 normal = leg.landing.Normal();
    // The place was chosen when the swing began; body and ground may have moved since, so reach
    // and slope are tested again.
    if (Distance(target, hip) >= 0.99f * tuning->legLength || normal.y < flattest) {
        leg.phase = FootPhase::Free;
        return;
    }
    Plant(leg, leg.landing, dt);
}

void ProceduralCreature2D::Plant(ProceduralLeg2D& leg, const SurfaceAnchor2D& foothold, float dt) {
    leg.anchor = foothold;
    leg.phase = FootPhase::Planted;
    leg.position = foothold.Point();
    // Feet that land together add up, but five of them already reach the cap.
    gait.bobImpulse = std::min(gait.bobImpulse + 0.008f, 0.035f);
    if (Time::Now() < gait.suppressContactsUntil || ContactSignal.Empty()) return;
    // The foot's speed over this step relative to the ground it meets, so riding a moving platform
    // is no impact. With still ground, 0.04 straight down in 0.02 s gives 2; a parting foot gives
    // 0.
    const Vector2 speed = (leg.position - leg.previous) / std::max(dt, 0.0001f) - leg.anchor.Velocity();
    ContactSignal.Raise(CreatureSignal2D::Contact(this, CreatureSignalKind2D::FootPlanted, leg.index, leg.anchor,
                                                  std::max(-Dot(leg.anchor.Normal(), speed), 0.0f)));
}

// Lifts the foot that lags most. Half of the feet always carry.
void ProceduralCreature2D::ChooseStep() {
    const CreatureTuning& t = *tuning;
    const int planted = CountPlanted();
    // On uneven ground a walker gathers feet that stand too far apart in height, and one at rest leaves them where they are.
    const bool rests = std::fabs(command.x) <= 0.03f;
    const float patience = !gait.unevenFooting ? 1 : rests ? 1.6f : gait.HeldTooLong() ? 0.1f : gait.footholdsTooFar ? 0.25f : 1;
    // With a step distance of 0.3 and leg length 1, a foot may normally lag 0.3; a patience of
    // 0.25 cuts that to 0.075 and one of 1.6 stretches it to 0.48.
    const float limit = std::min(t.stepDistance, 0.38f * t.legLength) * patience;
    ProceduralLeg2D* chosen = nullptr;
    SurfaceAnchor2D chosenFoothold;
    float bestScore = 0;
    for (ProceduralLeg2D& leg : Legs) {
        if (leg.phase == FootPhase::Swing || leg.impactLockTime > 0) continue;
        const bool holds = leg.phase == FootPhase::Planted;
        // Of four legs, three must stand before one may lift. Loose feet are exempt, since placing
        // them adds support.
        if (holds && planted <= t.legCount / 2) continue;
        // On a mech with four or more legs, a foot lifts just while the other of its pair holds.
        if (holds && t.IsMech() && t.legCount >= 4 && !Legs[static_cast<size_t>(leg.index ^ 1)].Holds()) continue;
        SurfaceAnchor2D foothold;
        if (!ProbeFoot(leg, foothold)) continue;
        const float lag = Distance(leg.position, foothold.Point());
        if (holds && lag < limit) continue;
        // A loose foot scores as much as a planted one that lags ten limits. The bonus lets the
        // preferred group win close calls: a lag of 1.1 limits counts 1.265 and beats 1.2 from the
        // other group.
        const float score = (holds ? lag / limit : 10) * (leg.group == gait.preferredGroup ? 1.15f : 1);
        if (score <= bestScore) continue;
        bestScore = score;
        chosen = &leg;
        chosenFoothold = foothold;
    }
    if (!chosen) return;
    chosen->phase = FootPhase::Swing;
    chosen->landing = chosenFoothold;
    chosen->progress = 0;
    chosen->swingStart = chosen->position;
    chosen->arc = MeasureSwingArc(chosen->swingStart, chosenFoothold.Point());
    // The next choice favours the other group, which makes the two alternate. The short wait keeps
    // feet from lifting in the same step: at step duration 0.2 it is 0.07 for two legs and 0.04
    // for more.
    gait.preferredGroup = 1 - chosen->group;
    gait.nextStep = t.stepDuration * (t.legCount == 2 ? 0.35f : 0.2f);
}

int ProceduralCreature2D::CountPlanted() const {
    int count = 0;
    for (const ProceduralLeg2D& leg : Legs) count += leg.Holds();
    return count;
}

void ProceduralCreature2D::UpdateLandingSignal(float dt) {
    if (SupportCount < 1 || Flying) {
        gait.unsupportedTime += dt;
        return;
    }
    // Gaps in support under 0.1 s are part of walking and stay silent. The time is read here
    // before it is cleared below.
    if (gait.supportedSinceReset && gait.unsupportedTime >= 0.1f && Time::Now() >= gait.suppressContactsUntil && !ContactSignal.Empty()) {
        const ProceduralLeg2D* hardest = nullptr;
        // Starts below 0, so that a foot with no closing speed can still be chosen.
        float speed = -1;
        for (const ProceduralLeg2D& leg : Legs) {
            if (!leg.Holds()) continue;
            const float closing = std::max(-Dot(leg.anchor.Normal(), Velocity() - leg.anchor.Velocity()), 0.0f);
            if (closing > speed) speed = closing, hardest = &leg;
        }
        if (hardest) ContactSignal.Raise(CreatureSignal2D::Contact(this, CreatureSignalKind2D::Landed, -1, hardest->anchor, speed));
    }
    gait.unsupportedTime = 0;
    gait.supportedSinceReset = true;
}

bool ProceduralCreature2D::TryGetSupport(SurfaceAnchor2D& support) const {
    support = {};
    if (Flying) return false;
    // The first holding leg in index order gives the support, not the nearest or the most loaded
    // one.
    for (const ProceduralLeg2D& leg : Legs) {
        if (!leg.Holds()) continue;
        support = leg.anchor;
        return true;
    }
    return false;
}

void ProceduralCreature2D::ReleaseFeet() {
    for (ProceduralLeg2D& leg : Legs) leg.Release();
}

void ProceduralCreature2D::ReleaseLegForImpact(int index, float seconds) {
    if (index < 0 || index >= static_cast<int>(Legs.size())) return;
    ProceduralLeg2D& leg = Legs[static_cast<size_t>(index)];
    leg.Release();
    // A weaker hit can't shorten a lock that is already running. UpdateFeet counts it down.
    leg.impactLockTime = std::max(leg.impactLockTime, seconds);
}

void ProceduralCreature2D::ReleaseSupportForImpact(float seconds) {
    for (const ProceduralLeg2D& leg : Legs) ReleaseLegForImpact(leg.index, seconds);
}

// Works in two passes: the cast stops a fast particle at the first surface on its way, then the
// overlap test pushes it out of what it still touches. The second also covers a start inside
// ground, which Usable refuses in the first.
void ProceduralCreature2D::ProjectCosmeticParticle(Vector2& position, Vector2 previous, float radius) {
    const Vector2 way = position - previous;
    if (const float length = way.Length(); length > 0.001f) {
        const int count = Physics::CircleCast(previous, radius, way, length, filter, hits);
        for (int i = 0; i < count; ++i) {
            if (!Usable(hits[i])) continue;
            position = hits[i].center + hits[i].normal * 0.004f;
            break;
        }
    }
    const int count = Physics::OverlapCircle(position, radius, filter, overlaps);
    for (int i = 0; i < count; ++i) {
        const Collider& ground = *overlaps[i];
        if (ground.Trigger() || CreatureChunk2D::IsOn(ground.GetBody())) continue;
        const Vector2 closest = ground.ClosestPoint(position), out = position - closest;
        // A centre inside the ground is its own closest point and gives no way out, so the
        // particle goes back to where it was, raised by its radius. Otherwise it moves out to
        // touch: with radius 0.1, a distance of 0.06 becomes 0.1. Later overlaps work from the
        // corrected place.
        if (out.LengthSquared() <= 0.000001f) position = previous + Up * radius;
        else if (out.LengthSquared() < radius * radius) position = closest + out.Normalized() * radius;
    }
}
