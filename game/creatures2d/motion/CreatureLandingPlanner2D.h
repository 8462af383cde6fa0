#pragma once

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "game/creatures2d/body/SurfaceAnchor2D.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"

// What keeps a creature from landing.
enum class CreatureLandingIssue2D {
    None, Searching, NoSurface, TooSteep, TooNarrow, UnevenSupport, IndependentMovingSupports, BodyBlocked, ApproachBlocked,
    PlatformLost, SupportMovedTooFar, NoSafeSite, LandingTimeout, InsufficientFootSupport
};

// A place that carries all feet, bound to its ground.
struct CreatureLandingSite2D {
    SurfaceAnchor2D centre, left, right;
    float standHeight = 0, halfWidth = 0, size = 1;

    static bool Active(const SurfaceAnchor2D& anchor);
    bool Valid() const { return Active(centre) && Active(left) && Active(right); }
    Vector2 GroundPoint() const { return centre.Point(); }
    Vector2 Normal() const { return centre.Normal(); }
    Vector2 BodyPoint() const { return centre.Point() + centre.Normal() * standHeight; }
    Vector2 Velocity() const;
};

// Lengths for a creature of size 1, times in seconds.
struct CreatureLandingSettings2D {
    float searchInterval = 0.14f, revalidateInterval = 0.1f;
    int candidateCount = 5;
    float candidateSpacing = 0.9f;
    float searchDepth = 5, searchAboveHint = 0.7f;
    float edgeMargin = 0.12f, bodyMargin = 0.06f;
    float surfaceTolerance = 0.18f, maximumHeightIncrease = 0.35f;
    float approachHeight = 1.2f, approachSpeedFraction = 0.55f;
    float alignmentTolerance = 0.18f, maximumTouchdownSpeed = 0.9f;
    float landingTimeout = 14, predictionSeconds = 0.12f, lostPlatformBrakeSeconds = 0.3f;

    static float Safe(float value, float fallback, float minimum, float maximum);
    void Sanitize();
};

// Finds a safe place to land near where the creature wants to be, watches over it, and steers the last metres down.
class CreatureLandingPlanner2D : public Component {
public:
    Shared<CreatureLandingSettings2D> settings = Shared<CreatureLandingSettings2D>::New();

    CreatureLandingIssue2D Issue = CreatureLandingIssue2D::None;
    int InvalidatedSites = 0, Searches = 0;
    bool SearchExhausted = false;   // every candidate failed
    float Age = 0;                  // s since the search began
    bool Active = false;

    bool HasSite() const { return hasSite && site.Valid(); }
    const CreatureLandingSite2D& Site() const { return site; }
    Vector2 Goal() const { return goal; }
    int QueryCount() const { return queries.Queries; }

    void Bind(Ref<ProceduralCreature2D> creature);
    void Begin(Vector2 bodyCentreHint);
    void BeginAt(const CreatureLandingSite2D& at);
    void UpdateGoal(Vector2 bodyCentreHint);
    void ResetPlanner();
    void Invalidate(CreatureLandingIssue2D why);
    void Tick(float dt, LayerMask mask);
    bool TryEvaluateAt(Vector2 bodyCentreHint, LayerMask mask, CreatureLandingSite2D& found, CreatureLandingIssue2D& why);
    // Steering towards the site. `mayTransferSupport`: the feet can take over now.
    Vector2 LandingInput(float dt, LayerMask mask, bool& mayTransferSupport, float descentFraction);
    float RequiredHalfWidth() const;

private:
    Ref<ProceduralCreature2D> owner;
    CreatureWorldQueries2D queries;
    CreatureLandingSite2D site;
    Vector2 goal, previousSitePoint;
    float searchCountdown = 0, validateCountdown = 0, abortCooldown = 0;
    int candidate = 0;
    bool hasSite = false;

    void EnsureSettings();
    void Hold(const CreatureLandingSite2D& found);
    void WatchSite(float dt, LayerMask mask);
    void Search(float dt, LayerMask mask);
    CreatureLandingIssue2D ProbeFooting(const RayHit& ground, LayerMask mask, CreatureLandingSite2D& found);
    CreatureLandingIssue2D CheckRoom(const CreatureLandingSite2D& found, LayerMask mask);
};

namespace CreatureLandingMath2D {

float CandidateOffset(int index);   // 0, 1, -1, 2, -2, ...
Vector2 DesiredVelocity(Vector2 error, Vector2 surfaceVelocity, float speed, float climb, float size, bool aligned, float descentLimit);
// A wish to fly that was held through a landing counts again only once it is renewed. True: it is a new one.
bool UpdateRearm(bool& blocked, bool fly, bool up, bool previousFly, bool previousUp);
bool AutoLandingAllowed(bool keepAirborne, bool airborneLongEnough, float inputY, float gap, float standHeight, float landingMargin,
                        float vertical, float horizontal, float speedScale);

}

struct CreatureMoveIntent2D;
namespace CreatureLandingEscapeRules2D {

bool ShouldCancel(bool directControl, bool approaching, const CreatureMoveIntent2D& request, Vector2 entryInput, float approachAge,
                  bool failedOrStalled, float threshold);
bool SameSupport(const SurfaceAnchor2D& a, const SurfaceAnchor2D& b);

}
