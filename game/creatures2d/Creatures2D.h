#pragma once

// Creatures that walk, fly and fight, made of physics: a body of two chunks on legs that look for their own footing.
// The library knows the engine alone. A game plugs in through three extension points: CreatureTargetProvider2D (whom it
// sees), CreatureNavigationProvider2D (which way it takes) and CreatureWeaponPort2D (what it fires).

constexpr int FlameLayer = 2;   // flames carry nobody, and hide nobody

class ProceduralCreature2D;
class CreatureChunk2D;
class CreatureProfile2D;
class CreatureFeedbackBridge2D;
class CreatureFeedbackReceiver2D;
class CreatureWorldQueries2D;
class CreatureCorpsePose2D;
class CreatureImpactReceiver2D;
class CreatureHitboxRig2D;
class CreatureHitbox2D;
class CreatureAim2D;
class CreatureSkin2D;
class CreatureVisualRig2D;
class CreatureRigPart2D;
class CreatureFlightMotion2D;
class CreatureJetpack2D;
class CreatureJetpackView2D;
class CreatureAgentMotor2D;
class CreatureLandingPlanner2D;
class CreatureAgent2D;
class CreatureAgentLife2D;
class CreatureCombatDriver2D;
class CreatureFlightBudget2D;
class CreatureTargetMarker2D;
class CreatureRouteRecovery2D;
class CreatureTargetProvider2D;
class CreatureNavigationProvider2D;
class CreatureWeaponPort2D;
class CreatureGameBridge2D;
struct CreatureMoveIntent2D;
struct CreatureObservation2D;
struct CreatureTuning;
struct CreatureSignal2D;
struct CreatureImpact2D;
struct CreatureLegPose2D;
struct ProceduralLeg2D;
struct SurfaceAnchor2D;

// Who runs before whom, in each physics step and late in each frame. Whoever steers comes first, the body acts on it,
// and what is hit or drawn follows the body.
namespace CreatureOrder {
inline constexpr int Brain = -400, Motor = -300, Body = -200;
inline constexpr int Aim = 100, Hitboxes = 150, Gate = 200, Rig = 300, Sizing = 350, Skin = 400, Feedback = 500;
}
