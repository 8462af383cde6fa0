#pragma once

#include "engine/data/Shared.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

enum class CreatureSpecies {
    MossRunner, ReedStrider, PebbleCrawler, LanternSkimmer, ScoutBiped, HoundQuadruped, SpiderQuadruped, TowerWalker
};
enum class CreatureVisualStyle { Organic, Mech };
enum class MechanicalLegStyle { ForwardKnee, Hound, Spider, Tower };

// How mass follows size; the number is the exponent.
enum class CreatureMassScaleMode2D { KeepMass = 0, Area = 2, Volume = 3 };

// All that makes one creature different from another. Lengths in world units, times in seconds, angles in degrees,
// speeds in units a second. Offsets marked "body units" count body lengths in x and body radii in y.
struct CreatureTuning {
    float geometryScale = 1;   // the size this record describes
    int massScalePower = 2;
    CreatureSpecies species = CreatureSpecies::MossRunner;

    int legCount = 4;          // even, 2 to 8
    float mass = 3;
    float bodyLength = 0.9f;   // from the middle of the rear chunk to the middle of the front one
    float bodyRadius = 0.29f;
    float legLength = 1.15f;
    float standHeight = 0.82f;   // of the body's middle
    float upperLegFraction = 0.51f;
    float footSpread = 0.28f;
    float tailLength = 1.9f;
    int tailSegments = 12;

    float speed = 3.5f;
    float stepDistance = 0.38f;   // a planted foot may lag this far
    float stepDuration = 0.19f;
    float stepHeight = 0.26f;
    float maxStepUp = 0.55f;
    float maxSlope = 52;
    float grip = 1.4f;            // largest push along the ground for each unit of push against it
    float bodyBob = 0.025f;
    float bipedStrideHipDrop = 0.06f;   // of the leg length

    float suspensionSpring = 85, suspensionDamping = 15;   // per unit of mass
    float maxSupportAcceleration = 48;
    float driveResponse = 10;
    float poseStiffness = 36, poseDamping = 7;
    float jumpSpeed = 5;

    bool canFly = false;
    float flightSpeed = 4.5f, climbSpeed = 3.6f;
    float landingMargin = 0.28f;   // flight may end this far above the standing height

    Color bodyColor{0.43f, 0.76f, 0.61f};
    Color accentColor{0.82f, 0.95f, 0.61f};
    Color eyeColor{1, 0.9f, 0.51f};
    float legThickness = 1;
    int seed = 179;                // of small differences in looks and motion

    Vector2 neckRootOffset{0.35f, 0};     // body units
    Vector2 headOffset{0.68f, 0.6f};      // body units
    bool showNeck = true;
    float neckThickness = 0.6f, headScale = 1;
    float headSmoothTime = 0.1f;
    float lookWeight = 1;                 // how far the head turns to what it looks at, 0 to 1
    float headLookLimit = 85, headTurnSpeed = 200;
    float headFollowDistance = 0.12f;

    CreatureVisualStyle visualStyle = CreatureVisualStyle::Organic;
    MechanicalLegStyle mechanicalLegStyle = MechanicalLegStyle::ForwardKnee;
    float footPadLength = 0.2f, armorScale = 1;

    int cannonCount = 0;                  // up to 2
    bool cannonOnHead = true;
    Vector2 cannonMountOffset{0.15f, -0.45f};
    float cannonLength = 0.65f, cannonThickness = 0.08f, cannonSeparation = 0.22f;
    float cannonYawLimit = 175, cannonTurnSpeed = 240;
    bool showAimLaser = false;
    float shotInterval = 0.25f;
    float visualRecoil = 0.09f;

    float UnitScale() const { return geometryScale > 0 ? geometryScale : 1; }
    bool IsMech() const { return visualStyle == CreatureVisualStyle::Mech; }
    Shared<CreatureTuning> Copy() const { return Shared<CreatureTuning>::New(*this); }
    void Sanitize();   // brings every value into the bounds that a body of its size can live with

    static CreatureTuning Preset(CreatureSpecies species);
};

// A tuning that people author.
class CreatureProfile2D : public Asset {
public:
    Shared<CreatureTuning> tuning = Shared<CreatureTuning>::New();
};

// Sizes of the same creature. Bigger ones are slower on their feet for their length, as big animals are.
namespace CreatureScaleUtility2D {

inline constexpr float Minimum = 0.25f, Maximum = 10;
float ValidScale(float value);
CreatureTuning Rescale(const CreatureTuning& source, float size, CreatureMassScaleMode2D massMode);
CreatureTuning Normalized(const CreatureTuning& source);   // the same creature at size 1

}
