/*
 * Holds the creature presets, the bounds on their values and the rules for changing size. Preset
 * lays a species' values over the defaults, adds what mechs share and ends in Sanitize. Rescale
 * takes a record from the size it states to another, notes the new size and mass exponent in it,
 * and sanitizes too. Both notes matter: the next Rescale needs them to undo this one, and Sanitize
 * takes its bounds from the size.
 */
#include "game/creatures2d/body/CreatureTuning.h"

#include "engine/object/Describe.h"

DESCRIBE_ENUM(CreatureSpecies, MossRunner, ReedStrider, PebbleCrawler, LanternSkimmer, ScoutBiped, HoundQuadruped,
              SpiderQuadruped, TowerWalker)
DESCRIBE_ENUM(CreatureVisualStyle, Organic, Mech)
DESCRIBE_ENUM(MechanicalLegStyle, ForwardKnee, Hound, Spider, Tower)
DESCRIBE_ENUM(CreatureMassScaleMode2D, KeepMass, Area, Volume)
DESCRIBE(CreatureTuning, geometryScale, massScalePower, species, legCount, mass, bodyLength, bodyRadius, legLength,
         standHeight, upperLegFraction, footSpread, tailLength, tailSegments, speed, stepDistance, stepDuration,
         stepHeight, maxStepUp, maxSlope, grip, bodyBob, bipedStrideHipDrop, suspensionSpring, suspensionDamping,
         maxSupportAcceleration, driveResponse, poseStiffness, poseDamping, jumpSpeed, canFly, flightSpeed, climbSpeed,
         landingMargin, bodyColor, accentColor, eyeColor, legThickness, seed, neckRootOffset, headOffset, showNeck,
         neckThickness, headScale, headSmoothTime, lookWeight, headLookLimit, headTurnSpeed, headFollowDistance,
         visualStyle, mechanicalLegStyle, footPadLength, armorScale, cannonCount, cannonOnHead, cannonMountOffset,
         cannonLength, cannonThickness, cannonSeparation, cannonYawLimit, cannonTurnSpeed, showAimLaser, shotInterval,
         visualRecoil)
DESCRIBE(CreatureProfile2D, tuning)

namespace {

// The lower bound wins where the two cross.
void Keep(float& value, float low, float high) { value = std::max(std::min(value, high), low); }

void KeepIn(Vector2& value, Vector2 low, Vector2 high) {
    Keep(value.x, low.x, high.x);
    Keep(value.y, low.y, high.y);
}

}

void CreatureTuning::Sanitize() {
    // Bounds grow as the values do: lengths with s, times with its root, mass with up to its cube.
    // Order counts, since the leg length bounds the body radius and both bound the standing
    // height.
    const float s = UnitScale(), root = std::sqrt(s), cube = s * s * s;
    // Makes the count even by rounding up: 0 to 2 give 2, 3 gives 4, 5 gives 6, and 9 or more ends
    // at 8.
    legCount = legCount < 3 ? 2 : std::min(legCount + legCount % 2, 8);
    // Bounds only widen away from size 1, to leave room for each way that mass can follow size. At
    // size 2 they are 0.2 to 160, at size 0.5 they are 0.025 to 20.
    Keep(mass, 0.2f * std::min(cube, 1.0f), 20 * std::max(cube, 1.0f));
    Keep(bodyLength, 0.3f * s, 2.5f * s);
    Keep(legLength, 0.35f * s, 2.8f * s);
    Keep(bodyRadius, 0.12f * s, 0.8f * s);
    // Leaves room for a standing height: 0.12 * s plus this radius stays at least 0.01 * s below
    // 0.82 of the leg. At size 1 the shortest leg, 0.35, allows a radius of 0.157, and an organic
    // body then stands between 0.277 and 0.287.
    bodyRadius = std::min(bodyRadius, std::max(0.12f * s, 0.82f * legLength - 0.13f * s));
    // Mechs may stand on almost straight legs; organic ones must keep more bend.
    Keep(standHeight, 0.12f * s + bodyRadius, legLength * (IsMech() ? 0.96f : 0.82f));
    Keep(upperLegFraction, 0.35f, 0.65f);
    Keep(tailLength, 0, 3 * s);
    tailSegments = tailSegments < 5 ? 4 : std::min(tailSegments, 20);

    Keep(stepDistance, 0.08f * s, 0.6f * legLength);
    Keep(stepDuration, 0.08f * root, 0.5f * root);
    Keep(bipedStrideHipDrop, 0, 0.1f);

    // These offsets count body lengths and radii, so they grow with the body and their bounds take
    // no s. The same goes for ratios and angles below.
    KeepIn(neckRootOffset, {-2, -3}, {2, 5});
    KeepIn(headOffset, {-2, -3}, {3, 6});
    Keep(neckThickness, 0.1f, 1.5f);
    Keep(headScale, 0.4f, 2);
    Keep(headSmoothTime, 0.02f * root, 0.5f * root);
    Keep(lookWeight, 0, 1);
    Keep(headLookLimit, 0, 175);
    Keep(headTurnSpeed, 15, 720);
    Keep(headFollowDistance, 0, 0.6f * s);
    Keep(footPadLength, 0.06f * s, 0.4f * s);
    Keep(armorScale, 0.4f, 2);

    cannonCount = Clamp(cannonCount, 0, 2);
    Keep(cannonLength, 0.2f * s, 1.5f * s);
    Keep(cannonThickness, 0.035f * s, 0.18f * s);
    Keep(cannonSeparation, 0.08f * s, 0.8f * s);
    Keep(cannonYawLimit, 10, 180);
    Keep(cannonTurnSpeed, 15, 720);
    // Not tied to size, and Rescale leaves it alone too: big and small creatures fire at the same
    // pace.
    Keep(shotInterval, 0.08f, 2);
    Keep(visualRecoil, 0, 0.2f * s);
}

CreatureTuning CreatureTuning::Preset(CreatureSpecies species) {
    // Starts from the defaults, so a case names just what differs. A changed default therefore
    // reaches each species that does not set that value itself.
    CreatureTuning t;
    t.species = species;
    switch (species) {
    case CreatureSpecies::ReedStrider:
        t.legCount = 2, t.mass = 2.4f, t.bodyLength = 0.54f, t.bodyRadius = 0.24f;
        t.legLength = 2.05f, t.standHeight = 1.53f, t.footSpread = 0.38f, t.legThickness = 0.8f;
        t.tailLength = 1.05f;
        t.speed = 2.7f, t.stepDistance = 0.53f, t.stepDuration = 0.25f, t.stepHeight = 0.42f, t.bodyBob = 0.047f;
        t.bodyColor = {0.86f, 0.66f, 0.42f}, t.accentColor = {1, 0.9f, 0.65f};
        t.seed = 237;
        break;
    case CreatureSpecies::PebbleCrawler:
        t.legCount = 6, t.mass = 5.6f, t.bodyLength = 1.35f, t.bodyRadius = 0.39f;
        t.legLength = 1.12f, t.standHeight = 0.78f, t.footSpread = 0.34f, t.legThickness = 1.32f;
        t.tailLength = 0.7f, t.tailSegments = 7;
        t.speed = 2.45f, t.stepDistance = 0.3f, t.stepDuration = 0.2f;
        t.bodyColor = {0.48f, 0.57f, 0.8f}, t.accentColor = {0.77f, 0.84f, 1};
        t.seed = 581;
        break;
    case CreatureSpecies::LanternSkimmer:
        // Keeps the default four legs and is the one preset that can fly.
        t.mass = 1.8f, t.bodyLength = 0.66f, t.bodyRadius = 0.27f;
        t.legLength = 1, t.standHeight = 0.72f, t.legThickness = 0.75f;
        t.tailLength = 1.35f;
        t.speed = 2.8f;
        t.canFly = true;
        t.bodyColor = {0.79f, 0.54f, 0.69f}, t.accentColor = {1, 0.76f, 0.54f}, t.eyeColor = {1, 0.91f, 0.62f};
        t.seed = 971;
        break;
    case CreatureSpecies::ScoutBiped:
        t.legCount = 2, t.mass = 5, t.bodyLength = 0.62f, t.bodyRadius = 0.3f;
        t.legLength = 1.7f, t.standHeight = 1.25f, t.footSpread = 0.24f, t.legThickness = 1.35f;
        t.speed = 2.5f, t.stepDistance = 0.42f, t.stepDuration = 0.24f, t.stepHeight = 0.32f;
        t.bodyColor = {0.52f, 0.65f, 0.68f}, t.accentColor = {0.95f, 0.61f, 0.24f}, t.eyeColor = {0.4f, 0.95f, 1};
        t.seed = 1201;
        t.neckRootOffset = {0.08f, 0.7f}, t.headOffset = {0.22f, 1.75f}, t.headScale = 0.95f;
        t.cannonCount = 1, t.cannonMountOffset = {0.1f, -0.55f}, t.cannonLength = 0.68f;
        break;
    case CreatureSpecies::HoundQuadruped:
        t.mass = 7, t.bodyLength = 1.25f, t.bodyRadius = 0.27f;
        t.legLength = 1.12f, t.standHeight = 0.78f, t.footSpread = 0.23f, t.legThickness = 1.35f;
        t.speed = 3.3f, t.stepDistance = 0.34f, t.stepDuration = 0.18f, t.stepHeight = 0.22f;
        t.bodyColor = {0.42f, 0.53f, 0.43f}, t.accentColor = {0.8f, 0.86f, 0.48f}, t.eyeColor = {1, 0.57f, 0.25f};
        t.seed = 1202;
        t.neckRootOffset = {0.4f, 0.25f}, t.headOffset = {0.83f, 1}, t.headScale = 1.1f;
        t.mechanicalLegStyle = MechanicalLegStyle::Hound;
        // The one preset that carries its cannons off the head.
        t.cannonCount = 2, t.cannonOnHead = false, t.cannonMountOffset = {-0.05f, 1.18f};
        t.cannonLength = 0.75f, t.cannonSeparation = 0.24f;
        break;
    case CreatureSpecies::SpiderQuadruped:
        t.mass = 6, t.bodyLength = 1, t.bodyRadius = 0.32f;
        t.legLength = 1.62f, t.standHeight = 0.73f, t.footSpread = 0.67f, t.legThickness = 1.35f;
        t.speed = 2.2f, t.stepDistance = 0.3f, t.stepDuration = 0.25f, t.stepHeight = 0.31f;
        t.bodyColor = {0.43f, 0.42f, 0.59f}, t.accentColor = {0.71f, 0.62f, 0.91f}, t.eyeColor = {0.53f, 1, 0.87f};
        t.seed = 1203;
        t.neckRootOffset = {0, 0.6f}, t.headOffset = {0.05f, 1.35f}, t.showNeck = false, t.headScale = 0.86f;
        t.headLookLimit = 130;
        t.mechanicalLegStyle = MechanicalLegStyle::Spider, t.footPadLength = 0.11f;
        t.cannonCount = 2, t.cannonMountOffset = {0, -0.2f}, t.cannonLength = 0.85f, t.cannonSeparation = 0.26f;
        break;
    case CreatureSpecies::TowerWalker:
        t.mass = 12, t.bodyLength = 1.65f, t.bodyRadius = 0.42f;
        t.legLength = 2.75f, t.standHeight = 2.04f, t.footSpread = 0.36f, t.legThickness = 1.65f;
        t.speed = 1.65f, t.stepDistance = 0.56f, t.stepDuration = 0.4f, t.stepHeight = 0.4f;
        t.poseStiffness = 44, t.poseDamping = 9, t.jumpSpeed = 2.5f;
        t.bodyColor = {0.56f, 0.57f, 0.55f}, t.accentColor = {0.86f, 0.72f, 0.4f}, t.eyeColor = {1, 0.39f, 0.28f};
        t.seed = 1204;
        t.neckRootOffset = {0.4f, 0.2f}, t.headOffset = {0.96f, 0.75f}, t.neckThickness = 0.24f, t.headScale = 0.95f;
        t.headTurnSpeed = 95;
        t.mechanicalLegStyle = MechanicalLegStyle::Tower, t.footPadLength = 0.33f;
        t.cannonCount = 2, t.cannonMountOffset = {0.1f, -0.45f}, t.cannonLength = 1.03f, t.cannonSeparation = 0.28f;
        t.cannonTurnSpeed = 120;
        break;
    default: break;   // the defaults are the moss runner
    }
    // Relies on the order of the enum: the mechs must stay together from ScoutBiped to
    // TowerWalker, and a species put between them becomes a mech as well.
    if (species >= CreatureSpecies::ScoutBiped && species <= CreatureSpecies::TowerWalker) {
        t.visualStyle = CreatureVisualStyle::Mech;
        t.tailLength = 0, t.bodyBob = 0.012f;
        // The caps keep lower values set above: the tower walker still jumps at 2.5 and turns its
        // head at 95, while the others come down from the defaults 5 and 200 to 3.7 and 140.
        t.jumpSpeed = std::min(t.jumpSpeed, 3.7f);
        t.neckThickness = std::min(t.neckThickness, 0.27f);
        t.headSmoothTime = 0.07f, t.headFollowDistance = 0.035f;
        t.headTurnSpeed = std::min(t.headTurnSpeed, 140.0f);
        // The default 85 becomes 80; the spider's 130 is left as it is.
        if (t.headLookLimit < 130) t.headLookLimit = 80;
    }
    t.Sanitize();
    return t;
}

float CreatureScaleUtility2D::ValidScale(float value) {
    // NaN and infinity become 1, as clamping cannot be relied on to mend a NaN.
    return std::isfinite(value) ? Clamp(value, Minimum, Maximum) : 1;
}

CreatureTuning CreatureScaleUtility2D::Rescale(const CreatureTuning& source, float size,
                                               CreatureMassScaleMode2D massMode) {
    CreatureTuning t = source;
    // Normalized casts a plain number to this enum, so a value outside 0, 2 and 3 can arrive; it
    // counts as 2.
    const int mode = static_cast<int>(massMode), power = mode == 0 || mode == 3 ? mode : 2;
    const float base = t.UnitScale();
    size = ValidScale(size);
    const float ratio = size / base, root = std::sqrt(ratio);
    // Takes out the old size with the old exponent, then puts in the new size with the new one. A
    // mass of 12 at size 2 with exponent 2 is 3 at size 1, and becomes 24 at size 2 by volume.
    t.mass = t.mass / std::pow(base, static_cast<float>(t.massScalePower)) * std::pow(size, static_cast<float>(power));
    t.geometryScale = size;
    t.massScalePower = power;

    // Lengths grow with the ratio. Head and neck offsets are absent because they are in body units
    // and would otherwise grow twice.
    for (float* length : {&t.bodyLength, &t.bodyRadius, &t.legLength, &t.standHeight, &t.footSpread, &t.tailLength,
                          &t.stepDistance, &t.stepHeight, &t.maxStepUp, &t.bodyBob, &t.landingMargin,
                          &t.headFollowDistance, &t.footPadLength, &t.cannonLength, &t.cannonThickness,
                          &t.cannonSeparation, &t.visualRecoil}) {
        *length *= ratio;
    }
    // Speeds and times both take the root, so that speed times time still grows like a length: at
    // ratio 4 each doubles and the way covered is four times as long.
    for (float* value : {&t.speed, &t.stepDuration, &t.jumpSpeed, &t.flightSpeed, &t.climbSpeed, &t.headSmoothTime}) {
        *value *= root;
    }
    // Spring and damper give acceleration per unit of error, so they shrink as errors and speeds
    // grow. At ratio 4 a spring of 85 becomes 21.25 and a damping of 15 becomes 7.5; the
    // accelerations stay the same, which is why maxSupportAcceleration is not scaled.
    for (float* stiffness : {&t.suspensionSpring, &t.poseStiffness}) *stiffness /= ratio;
    for (float* rate : {&t.suspensionDamping, &t.driveResponse, &t.poseDamping}) *rate /= root;
    // Must follow the new geometryScale, or the bounds would be those of the old size. A value cut
    // here stays cut when the creature is scaled back.
    t.Sanitize();
    return t;
}

CreatureTuning CreatureScaleUtility2D::Normalized(const CreatureTuning& source) {
    // Passing the record's own exponent takes out exactly the growth in mass that its size had put
    // in.
    return Rescale(source, 1, static_cast<CreatureMassScaleMode2D>(source.massScalePower));
}
