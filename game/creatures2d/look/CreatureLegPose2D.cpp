/*
 * Builds one leg's pose from hip to ground, in simulated or rendered space. A corpse pose, if it
 * can supply the leg, replaces the whole calculation. Otherwise the hip and foot come from the
 * creature, and a two-bone solver places the knee on the chosen side.
 */
#include "game/creatures2d/look/CreatureLegPose2D.h"

#include "game/creatures2d/body/CreatureCorpsePose2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

namespace {

// To which side the knee points.
float KneeBend(const ProceduralCreature2D& creature, const ProceduralLeg2D& leg) {
    const CreatureTuning& t = *creature.tuning;
    const bool rear = leg.hipFraction < 0.5f;
    if (t.IsMech()) {
        if (t.mechanicalLegStyle == MechanicalLegStyle::Spider) return leg.side;   // away from the body: never into the ground
        // Depends on the heading: a hip at 0.2 is a hind leg at facing 1 but a front leg at -1.
        const bool hindLeg = creature.Facing * (leg.hipFraction - 0.5f) < 0;
        return t.mechanicalLegStyle == MechanicalLegStyle::Hound && hindLeg ? -creature.Facing : creature.Facing;
    }
    if (t.species == CreatureSpecies::ReedStrider) return creature.Facing;
    // Rear knees take -1 and front ones 1, and LanternSkimmer swaps the two.
    return (t.species == CreatureSpecies::LanternSkimmer) != rear ? -1 : 1;
}

}

CreatureLegPose2D CreatureLegPose2D::Sample(const ProceduralCreature2D& creature, const ProceduralLeg2D& leg, float alpha,
                                            bool visual) {
    CreatureLegPose2D pose;
    if (creature.CorpsePose && creature.CorpsePose->TrySample(leg, alpha, visual, pose)) return pose;
    pose.normal = {0, 1};
    const CreatureTuning& t = *creature.tuning;
    pose.hip = creature.Hip(leg, visual);
    pose.contact = visual ? creature.RenderFoot(leg, alpha) : leg.position;
    if (leg.Holds()) pose.normal = visual ? leg.anchor.VisualNormal() : leg.anchor.Normal();
    // Mech ankles stop short of the contact, leaving room along the ground's normal.
    const Vector2 target = pose.contact + pose.normal * (t.IsMech() ? creature.SizeScale() * 0.085f : 0);
    const float upper = t.legLength * t.upperLegFraction;
    CreatureMath2D::SolveTwoBone(pose.hip, target, upper, t.legLength - upper, KneeBend(creature, leg), pose.knee, pose.ankle);
    return pose;
}
