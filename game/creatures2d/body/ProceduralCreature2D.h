#pragma once

#include <array>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/physics/Physics.h"
#include "game/creatures2d/Creatures2D.h"
#include "game/creatures2d/body/CreatureTuning.h"
#include "game/creatures2d/body/ProceduralLeg2D.h"

class CircleCollider;
class DistanceJoint;
class Material;
enum class CreaturePartKind2D;

// A creature's body: two round chunks on a rigid joint, carried by legs that look for their own footing. Somebody
// commands it (SetCommand, SetFlight); it stands, walks, jumps and flies by forces alone. Its object stays where it was
// put: the creature is at Position(), the middle of the two chunks.
//
// "Up" along the body is its axis (rear to front) turned a quarter turn counter-clockwise. The front chunk is always kept
// to the right of the rear one; which way the creature looks is Facing.
class ProceduralCreature2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Body;
    static constexpr bool OnlyOne = true;

    // --- Authored
    Ref<CreatureProfile2D> profile;           // wins over `tuning` when the body is made
    Ref<Material> material;                   // of the drawn skin
    float sizeScale = 1;                      // 0.25 to 10; a change counts from the next step on
    CreatureMassScaleMode2D massScaleMode = CreatureMassScaleMode2D::Area;
    Shared<CreatureTuning> tuning;            // once made, the body's own copy at its size; whoever steers may write to it
    LayerMask groundMask = LayerMask::All().Without(FlameLayer);
    bool debugDraw = false;

    // --- Companions on the same object; each may be missing
    Ref<CreatureImpactReceiver2D> Impacts;
    Ref<CreatureCorpsePose2D> CorpsePose;
    Ref<CreatureFlightMotion2D> FlightMotion;
    Ref<CreatureAim2D> Aim;

    Event<const CreatureSignal2D&> ContactSignal;   // a foot was planted, the body landed
    Event<> PresentationReset;                      // it was put elsewhere or changed its size

    // --- State
    Ref<Body> Rear, Front;
    std::vector<ProceduralLeg2D> Legs;
    bool Ready = false;
    bool Flying = false;
    bool MotorEnabled = true;                 // off: dead, nothing holds it up
    bool ExternalFlightControl = false;       // somebody else decides when it takes off and lands
    bool LandingTransitionActive = false;     // a jetpack brings it down
    float LegExtension = 1;                   // 0: legs folded under the body
    int SupportCount = 0;                     // feet that carry
    float SupportForce = 0;                   // of all feet in the last step
    float DynamicSupportForce = 0;            // the part of it that rests on moving things
    float Facing = 1;                         // 1 right, -1 left
    float Regard = 0;                         // whom it sees stands on this side; 0: nobody
    float GroundDistance = 99;                // from the body's middle down; 99: no ground near
    Vector2 GroundNormal{0, 1};
    float MotionClock = 0;

    // A height asked for while walking (mechs only).
    bool WalkSupportHeightActive = false, WalkSupportPoseHeld = false;
    float WalkSupportHeight = 0, WalkSupportMinimumHeight = 0, WalkSupportMaximumHeight = 0;

    Vector2 Position() const;
    Vector2 VisualPosition() const;           // as drawn in this frame
    Vector2 Axis() const;                     // unit, rear to front
    Vector2 VisualAxis() const;
    Vector2 Velocity() const;
    float SizeScale() const;
    Vector2 MoveInput() const { return command; }
    bool FarFromView() const { return far; }   // several screens away from what the player sees
    bool Due(int turn) const { return !far || (turn + Id()) % 4 == 0; }   // what only shows it, or lets it be hit, is renewed seldom there
    bool NaturalFlight() const;
    float DriveFactor() const;                // below 1 while staggered by a hit
    float StabilityFactor() const;

    // --- Making it
    void Initialize(const CreatureTuning* source);   // again: takes another tuning and keeps its chunks
    CreatureTuning AuthoringTuning() const;          // at its size, also before the body exists
    void Respawn(Vector2 center);                    // alive, standing, at rest
    void SetSize(float absoluteSize);

    // --- Commanding it
    void SetCommand(Vector2 move, bool jump, bool sprint);   // move: length up to 1
    void SetFlight(bool enabled, bool playTakeoff);
    void SetExternalFlightControl(bool value) { ExternalFlightControl = value; }
    void SetMotorEnabled(bool value);
    void SetWalkSupportHeight(float worldCentreY, bool enabled);
    void SetWalkSupportHeight(float worldCentreY, float minimumY, float maximumY, bool enabled);
    void SetFacing(float value);
    void Nudge(Vector2 impulse);
    bool ApplyImpact(CreaturePartKind2D part, int index, Vector2 point, Vector2 impulse, int64_t attackId);
    void SetLookTarget(Ref<Object> target);
    void SetAimTarget(Ref<Object> target);

    void BeginCorpsePose();
    void ResetCorpsePose();
    void RefreshCorpseBinding();
    void RefreshFlightMotionBinding();
    void RefreshImpactBinding();

    static Vector2 GetVelocity(const Ref<Body>& body);
    static void SetVelocity(const Ref<Body>& body, Vector2 value);
    static void SetDamping(const Ref<Body>& body, float linear, float angular);

    // --- Legs (CreatureLegs.cpp)
    Vector2 Hip(const ProceduralLeg2D& leg, bool visual = false) const;
    Vector2 RenderFoot(const ProceduralLeg2D& leg, float interpolation) const;
    float FootPlacementLimit() const { return 0.965f * tuning->legLength; }   // farthest new foothold from the hip
    float FootRetentionLimit() const { return 0.98f * tuning->legLength; }    // a planted foot farther away lets go
    float FootSearchReach() const;
    float FootSearchX(Vector2 hip, float desiredX, int sample) const;
    bool ProbeFoot(const ProceduralLeg2D& leg, SurfaceAnchor2D& best);
    bool RaySurface(Vector2 origin, Vector2 direction, float distance, SurfaceAnchor2D& anchor);
    static bool Usable(const RayHit& hit);
    int FirstGroundObstruction(int count) const;
    float MeasureSwingArc(Vector2 from, Vector2 to);
    Vector2 AboveGround(Vector2 hip, Vector2 foot);
    void Plant(ProceduralLeg2D& leg, const SurfaceAnchor2D& foothold, float dt);
    int CountPlanted() const;
    bool TryGetSupport(SurfaceAnchor2D& support) const;
    void ReleaseFeet();
    void ReleaseLegForImpact(int index, float seconds);
    void ReleaseSupportForImpact(float seconds);
    void ProjectCosmeticParticle(Vector2& position, Vector2 previous, float radius);   // keeps it out of the ground

    void OnEnable();
    void PhysicsStep();

private:
    void FaceOnGround(float dt);
    bool far = false;
    Vector2 command;
    // What it is about to do with its feet; made anew whenever it is put elsewhere or falls down.
    struct Gait {
        bool jumpQueued = false, run = false;
        float backwards = 0;              // s it has stepped away from whom it sees
        float jumpBuffer = 0;             // s the wish to jump still counts
        float detachTimer = 0;            // s without new contacts
        float takeoffTimer = 0;
        float nextStep = 0;               // s until another foot may lift
        float bobImpulse = 0;             // a dip from planted feet
        int preferredGroup = 0;
        float strideHipDrop = 0;
        float strideSpeed = 0;            // that its feet could follow lately (mechs only)
        bool unevenFooting = false;       // its feet stand at different heights (mechs only)
        bool footholdsTooFar = false;     // apart in height for the legs to carry it on
        float heldFor = 0;                // s for which it wants to walk and they don't let it
        float unsupportedTime = 0;
        float suppressContactsUntil = 0;
        bool supportedSinceReset = false;

        bool HeldTooLong() const { return heldFor > 0.7f; }   // then it creeps on and sets any lagging foot anew
    } gait;

    float appliedMass = -1, appliedRadius = -1, appliedLength = -1;
    LayerMask appliedGroundMask;
    Ref<DistanceJoint> joint;
    Ref<CircleCollider> rearCollider, frontCollider;
    ContactFilter filter;
    std::array<RayHit, 24> hits;
    std::array<Ref<Collider>, 16> overlaps;

    Ref<Body> MakeChunk(const char* name, float x, Ref<CircleCollider>& collider);
    void ApplyShape();
    bool SizeIsCurrent() const;
    void ClearWalkSupport();
    void GripGround();
    void ResetPresentation();

    void AdvanceTimers(float dt);
    void DecideFlight(bool groundFound);
    void ExtendLegs(bool groundFound, float dt);
    void Jump();
    void ApplyFlight(float dt);
    void ApplyUnsupportedDrive(float dt);
    void ApplyBodyPose();
    void StepFromUnderLifts();
    void RelaxLegs(float dt);

    bool Buried(int hit) const;
    const RayHit* FindSurface(Vector2 origin, Vector2 direction, float distance);   // until the next question
    void RebuildLegs();
    void UpdateFeet(float dt, bool allowContact);
    void SwingFoot(ProceduralLeg2D& leg, Vector2 hip, float dt, float steepest, int& swinging);
    void ChooseStep();
    void UpdateLandingSignal(float dt);

    // --- Support (CreatureSupport.cpp)
    float BipedSupportHeight(float dt);
    Vector2 FootingNormal() const;
    void ApplySupport(float dt);
    struct HeightPlan {
        bool managed = false, held = false;
        float target = 0;
    };
    HeightPlan PlanHeight(Vector2 normal) const;
    float LimitStride(float speed, float dt);
    float FastestStride(float speed) const;
};

// On each chunk: whose it is. The ground rays of all creatures pass through chunks, so that nobody stands on a creature.
class CreatureChunk2D : public Component {
public:
    Ref<ProceduralCreature2D> owner;

    static bool IsOn(const Ref<Body>& body);   // the body may be none
};
