// How planted feet carry a creature and drive it along the ground.
#include "engine/physics/Body.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

// A mech on two legs dips its hips so that the trailing foot keeps its hold.
float ProceduralCreature2D::BipedSupportHeight(float dt) {
    // Finds the largest dip that any holding foot asks for, then eases gait.strideHipDrop towards
    // it. It changes that state, so it should run once per step.
    const CreatureTuning& t = *tuning;
    float wanted = 0;
    if (t.IsMech() && t.legCount == 2 && std::fabs(command.x) > 0.03f && !LandingTransitionActive) {
        const float reach = 0.965f * t.legLength;
        for (const ProceduralLeg2D& leg : Legs) {
            if (!leg.Holds()) continue;
            const Vector2 normal = leg.anchor.Normal();
            const float aside = Dot(Vector2(normal.y, -normal.x), Hip(leg) - leg.anchor.Point());
            // Reach and the offset along the ground are two sides of a right triangle; the third
            // is the greatest hip height that keeps the foot. With leg length 1.7, standing height
            // 1.25 and aside 1.2, the hip may be 1.119 high, so the dip is 0.131, which a hip drop
            // of 0.06 then cuts to 0.102.
            wanted = std::max(wanted, t.standHeight - std::sqrt(std::max(reach * reach - aside * aside, 0.0f)));
        }
        wanted = std::min(wanted, t.bipedStrideHipDrop * t.legLength);
    }
    // Sinks at 1.4 leg lengths a second but rises at only 0.45, so the hips give way quickly and
    // do not bounce back up at each step.
    gait.strideHipDrop = MoveTowards(gait.strideHipDrop, wanted, t.legLength * (wanted > gait.strideHipDrop ? 1.4f : 0.45f) * dt);
    return t.standHeight - gait.strideHipDrop;
}

// Mechs keep their body at one height over uneven footholds, or at the height asked for while walking.
ProceduralCreature2D::HeightPlan ProceduralCreature2D::PlanHeight(Vector2 normal) const {
    // Works in world y. With managed set, ApplySupport steers the body to target instead of
    // measuring each hip against its foot; held means that no height suits the footholds, and
    // target is then the present height.
    const CreatureTuning& t = *tuning;
    const float s = SizeScale(), bodyY = Position().y;
    const bool walking = WalkSupportHeightActive && std::fabs(command.x) > 0.03f;
    HeightPlan plan;
    plan.target = walking ? WalkSupportHeight : bodyY;
    plan.managed = walking;
    if (!t.IsMech()) return plan;

    // A swinging leg counts by where it is going to land, so the plan knows of a step before the
    // foot is on it.
    auto footholdOf = [](const ProceduralLeg2D& leg) -> const SurfaceAnchor2D* {
        const SurfaceAnchor2D* foothold = leg.phase == FootPhase::Planted ? &leg.anchor
                                          : leg.phase == FootPhase::Swing ? &leg.landing
                                                                          : nullptr;
        return foothold && foothold->Valid() ? foothold : nullptr;
    };
    if (!LandingTransitionActive) {
        // Without footholds the difference stays at minus infinity, and a single one gives 0, so
        // neither counts as uneven.
        float lowest = Infinity, highest = -Infinity;
        for (const ProceduralLeg2D& leg : Legs) {
            const SurfaceAnchor2D* foothold = footholdOf(leg);
            if (!foothold) continue;
            const float height = Dot(normal, foothold->Point() - foothold->Normal() * SurfaceAnchor2D::ContactOffset - Position());
            lowest = std::min(lowest, height);
            highest = std::max(highest, height);
        }
        if (highest - lowest > 0.03f * s) plan.managed = true;
    }
    if (!plan.managed) return plan;

    // At rest it settles, gently, at its plain standing height over its feet.
    if (std::fabs(command.x) <= 0.03f && SupportCount > 0) {
        float feet = 0;
        for (const ProceduralLeg2D& leg : Legs) feet += leg.Holds() ? leg.anchor.Point().y : 0;
        // standHeight is measured along the normal; dividing by normal.y turns it into a vertical
        // distance. The bound of 0.5 keeps steep ground from asking for a huge height.
        const float plain = feet / static_cast<float>(SupportCount) + t.standHeight / std::max(normal.y, 0.5f) + 0.18f * t.bodyRadius;
        // The target stays within 0.08 * s of the present height, which keeps the spring's error
        // small however far the body has to go.
        plan.target = MoveTowards(bodyY, plain, 0.08f * s);
    }
    // Each foothold below narrows this range: lower keeps the hip clear of the foot, upper keeps
    // the foot within reach.
    float lower = walking ? WalkSupportMinimumHeight : -Infinity, upper = walking ? WalkSupportMaximumHeight : Infinity;
    const float clearance = std::max(0.08f * s, std::min(t.standHeight, 0.55f * t.legLength) * normal.y);
    for (const ProceduralLeg2D& leg : Legs) {
        const SurfaceAnchor2D* foothold = footholdOf(leg);
        const bool planted = leg.phase == FootPhase::Planted;
        // While walking only planted feet bind the height; at rest the landing spots of swinging
        // feet do too.
        if (!foothold || (!planted && walking)) continue;
        Vector2 point = foothold->Point();
        if (!planted) point -= foothold->Normal() * SurfaceAnchor2D::ContactOffset;
        const Vector2 hip = Hip(leg);
        const float reach = planted ? FootRetentionLimit() : FootPlacementLimit();
        // The square of the height left once the sideways distance is spent: reach 1.5 and 0.9
        // sideways leave 1.44, so the hip may be 1.2 above the foot. offset turns hip heights into
        // body heights.
        const float room = reach * reach - (hip.x - point.x) * (hip.x - point.x), offset = bodyY - hip.y;
        // Too far sideways for any height to help, so the other legs need no look.
        if (room <= 0) {
            plan.held = true;
            break;
        }
        lower = std::max(lower, clearance + point.y + offset);
        upper = std::min(upper, point.y + std::sqrt(room) + offset - 0.005f * s);
    }
    plan.held = plan.held || lower > upper;
    plan.target = plan.held ? bodyY : std::max(std::min(plan.target, upper), lower);
    return plan;
}

// A trailing foot is never overstretched before the swinging ones land.
// No faster than its feet can follow. The limit jumps with every foot that lifts; the body goes by its mean, or it would
// surge in each stride.
float ProceduralCreature2D::LimitStride(float speed, float dt) {
    const CreatureTuning& t = *tuning;
    if (!t.IsMech() || std::fabs(speed) <= 0.01f) {
        // Zero marks that no stride is under way, so the next one starts at its own limit instead
        // of easing up from nothing.
        gait.strideSpeed = 0;
        return speed;
    }
    const float now = FastestStride(speed);
    if (gait.strideSpeed == 0) gait.strideSpeed = now;
    gait.strideSpeed += (now - gait.strideSpeed) * CreatureMath2D::Approach(2.5f, dt);
    // The smoothed limit is unsigned and can only slow the body, never push it past the speed
    // asked for.
    return Sign(speed) * std::min(gait.strideSpeed, std::fabs(speed));
}

float ProceduralCreature2D::FastestStride(float speed) const {
    // Returns a speed without sign. The longest swing still to finish sets the time for which the
    // trailing feet must last; with no foot in the air there is no limit.
    const CreatureTuning& t = *tuning;
    float swingTime = 0;
    for (const ProceduralLeg2D& leg : Legs) {
        if (leg.phase == FootPhase::Swing) swingTime = std::max(swingTime, (1 - leg.progress) * t.stepDuration);
    }
    float fastest = std::fabs(speed);
    if (swingTime <= 0) return fastest;
    for (const ProceduralLeg2D& leg : Legs) {
        if (!leg.Holds()) continue;
        const Vector2 way = Hip(leg) - leg.anchor.Point();
        // Only a foot behind the hip, seen along the motion, is being stretched; one ahead is
        // coming closer.
        if (speed * way.x <= 0) continue;
        // The sideways travel left before the foot passes its retention limit, less a margin. With
        // room 0.35 and 0.2 s of swing left, the extra 0.15 s makes the limit 0.35 / 0.35 = 1 unit
        // a second.
        const float room = std::sqrt(std::max(FootRetentionLimit() * FootRetentionLimit() - way.y * way.y, 0.0f)) -
                           std::fabs(way.x) - std::min(0.1f * SizeScale(), 0.2f * FootSearchReach());
        fastest = std::min(fastest, std::max(room, 0.0f) / (swingTime + 0.15f));
    }
    return fastest;
}

// Of the ground below all planted feet. A long mech leans with what lies between its rear and its front feet: it takes
// stairs as it does a slope.
Vector2 ProceduralCreature2D::FootingNormal() const {
    Vector2 normals, rear, front;
    float rears = 0, fronts = 0;
    for (const ProceduralLeg2D& leg : Legs) {
        if (leg.phase != FootPhase::Planted) continue;
        const bool ahead = leg.hipFraction > 0.5f;
        normals += leg.anchor.Normal();
        (ahead ? front : rear) += leg.anchor.Point();
        ++(ahead ? fronts : rears);
    }
    if (tuning->IsMech() && tuning->legCount >= 4 && rears > 0 && fronts > 0) {
        const Vector2 between = front / fronts - rear / rears;
        // Feet closer together than this along x would make a small difference in height look like
        // a steep slope, so the mean of the normals serves instead.
        if (between.x > 0.4f * tuning->bodyLength) return between.Normalized().Perpendicular();
    }
    // With no planted feet, or normals that cancel out, the last smoothed ground normal stays in
    // use.
    return normals.LengthSquared() > 0.01f ? normals.Normalized() : GroundNormal;
}

void ProceduralCreature2D::ApplySupport(float dt) {
    // Settles the ground, the height and the speed first, as every leg's force depends on them.
    // Each holding leg then acts as a damped spring along its normal and a drive along its
    // tangent.
    const CreatureTuning& t = *tuning;
    const Vector2 ground = FootingNormal();
    GroundNormal = Lerp(GroundNormal, ground, CreatureMath2D::Approach(10, dt)).Normalized();
    const HeightPlan height = PlanHeight(ground);
    gait.unevenFooting = height.managed;
    WalkSupportPoseHeld = gait.footholdsTooFar = height.managed && height.held;
    // Counts only while the creature is asked to walk but held; it starts again at 0 as soon as
    // either ends.
    gait.heldFor = gait.footholdsTooFar && std::fabs(command.x) > 0.03f ? gait.heldFor + dt : 0;
    float speed = command.x * t.speed * (gait.run ? 1.3f : 1);
    if (height.held && height.managed) {
        // A held body stops at first, and creeps at a quarter of its speed once it has been held
        // too long.
        speed *= gait.HeldTooLong() ? 0.25f : 0;
    } else if (height.managed) {
        // Goes from 0.55 at the planned height down to 0.2 when off by a fifth of the leg length
        // or more, so the body gets its height before it gets far.
        speed *= 0.55f - 0.35f * Clamp01(std::fabs(height.target - Position().y) / (0.2f * t.legLength));
    }
    speed = LimitStride(speed, dt);

    const float standing = BipedSupportHeight(dt) +
                           t.bodyBob * std::sin(7 * MotionClock) * std::min(std::fabs(command.x), 1.0f) - gait.bobImpulse;
    const Vector2 gravity = Physics::Gravity() * Rear->gravityScale;
    const Vector2 rearVelocity = Rear->Velocity(), frontVelocity = Front->Velocity();
    const float steadiness = 0.55f + 0.45f * Clamp01(StabilityFactor()), drive = DriveFactor();
    // SupportCount must already match the legs that hold, or their shares would not add up to the
    // whole mass.
    const float share = t.mass / static_cast<float>(SupportCount);
    for (ProceduralLeg2D& leg : Legs) {
        leg.force = {};
        if (!leg.Holds()) continue;
        const Vector2 normal = leg.anchor.Normal(), tangent(normal.y, -normal.x), hip = Hip(leg), foot = leg.anchor.Point();
        // Speeds are taken relative to the ground underfoot, so a creature on a moving body is
        // carried along and not braked.
        const Vector2 surface = leg.anchor.body ? leg.anchor.body->VelocityAt(hip) : Vector2();
        const Vector2 velocity = Lerp(rearVelocity, frontVelocity, leg.hipFraction) - surface;

        // Positive when the body is too low. A managed height gives all legs one common error,
        // turned from vertical to along the normal; otherwise each leg measures its own.
        const float sunk = height.managed ? normal.y * (height.target - Position().y) : standing - Dot(normal, hip - foot);
        // The first part bears the weight and stays whole; only the spring and damper weaken with
        // poor stability. On level ground at the right height and at rest, push is just gravity.
        const float push = std::max(-Dot(normal, gravity), 0.0f) +
                           (sunk * t.suspensionSpring - Dot(normal, velocity) * t.suspensionDamping) * steadiness;
        // Taking off gravity along the tangent lets a foot hold its place on a slope even when the
        // wanted speed is 0.
        const float pull = Clamp((speed - Dot(tangent, velocity)) * t.driveResponse - Dot(tangent, gravity), -26, 26);
        // The lower bound of 0 means that a foot can press on the ground but not pull the body
        // down to it.
        leg.force = CreatureMath2D::ClampSupportForce(share, Clamp(push, 0, t.maxSupportAcceleration), pull * drive, t.grip, normal);

        // A hip at fraction 0.25 gives three quarters of its force to the rear chunk and one
        // quarter to the front.
        Rear->AddForce(leg.force * (1 - leg.hipFraction));
        Front->AddForce(leg.force * leg.hipFraction);
        leg.anchor.ApplyReaction(leg.force);
        const float strength = leg.force.Length();
        // These totals are added to, not set, so they go on from the values they had on entry.
        SupportForce += strength;
        if (leg.anchor.Dynamic()) DynamicSupportForce += strength;
    }
}
