#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Body;
class GeneratorPlanety;
class LineRenderer;
class PlayerStateMenager;
class UfoControll;
struct Gesture;

// Takes the hero where the player taps or drags, and draws the way there. Whoever steers otherwise gets so to what an arrow
// shows him at his ship, to fuel that the lander lacks, to what takes his load, to a box of rewards, and from outside
// into any room. He walks along the place's paths; where there are none he goes straight, and digs through the ground.
class TapToMoveController : public Component {
public:
    float dragThresholdPixels = 24;            // a finger that moves farther leads him while it is down
    float previewSampleDistance = 0.2f;        // world units
    float liveRouteUpdateInterval = 0.1f;      // s of real time between routes while the finger moves
    float liveRouteUpdateDistance = 0.35f;     // unless it moved this far
    float movementSpeedMultiplier = 7;         // of the hero's `Speed`
    float waypointArrivalDistance = 0.25f;
    float stuckTimeout = 3;                    // s without getting nearer
    float maximumShipAnchorSnap = 7;           // how far from a walkable place a tap may be
    Color drawingColor{0.15f, 0.9f, 1, 0.9f}, validRouteColor{0.2f, 1, 0.45f, 0.9f}, invalidRouteColor{1, 0.2f, 0.2f, 0.95f};
    float previewWidth = 0.12f;
    float invalidPreviewDuration = 0.8f;       // s of real time

    bool IsSelected() const;
    bool Leads() const { return IsSelected() || sent; }
    bool HasMovementIntent() const;            // he is on his way, or will be
    bool IsMining() const { return waitingForMining; }   // he digs the next cell of his way
    void GoTo(Vector2 place);                  // by himself, until he steers otherwise; from outside his ship through its door
    void FindWayAnew();                        // to the same place: the hole that he has just closed may lie on his way
    void CancelRoute(bool showInvalid);
    void FailRoute() { CancelRoute(true); }    // and shows in red that he can't get there

    void OnCreate();
    void OnEnable();
    void Start();
    void PhysicsStep();
    void LateUpdate();
    void OnDisable();
    void OnDestroy();

private:
    struct RouteStep {
        Vector2 worldPosition;
        bool hasPlanetCell = false;
        Cell planetCell;                       // dug when it isn't open
    };

    void OnTouchStart(const Gesture& gesture);
    void OnTouchDown(const Gesture& gesture);
    void OnTouchUp(const Gesture& gesture);
    void OnTouchCancelled(const Gesture& gesture);
    void OnControlTypeChanged();
    void OnTapped(const Gesture& gesture);
    Vector2 WorldPoint(const Gesture& gesture);
    float DragThreshold() const;

    void RequestLiveRoute(Vector2 point);
    void BuildPendingRoute();
    void BuildRoute(Vector2 target, bool isLiveUpdate);
    void RejectRouteBuild(int version, bool isLiveUpdate);
    void ApplyBuiltRoute(std::vector<RouteStep> steps, int version, bool isLiveUpdate);
    void Follow(const RouteStep& step);
    void MoveTo(Vector2 target);
    bool IsMiningTargetInReach(const GeneratorPlanety& planet, const RouteStep& step) const;
    void MaintainMining(const Ref<GeneratorPlanety>& planet, const RouteStep& step);
    void FinishMining();
    bool TrackProgress(float distance);        // false: he is stuck, the route is given up
    void HandleRouteCompleted();
    void ForgetProgress();

    void ShowLine(Color color, std::span<const Vector2> points);
    void ShowGesture(Color color) { ShowLine(gestureColor = color, {&gesturePoint, 1}); }
    void ShowRoute();
    void ShowInvalidPreview();
    void HideLine();

    Ref<UfoControll> ufoControl;
    Ref<Body> body;
    Ref<PlayerStateMenager> hands;
    Ref<LineRenderer> previewLine;

    Vector2 gesturePoint, gestureStartScreen;
    Color gestureColor;
    bool sent = false;                         // to what he has tapped
    std::optional<Vector2> guided;             // by the arrow on which the finger came down: then the stick comes there, and arrows make way for it
    bool hasGesturePoint = false, gestureActive = false, gestureInvalid = false;
    int activeFinger = -1;
    float furthestGestureDistance = 0;         // pixels

    std::vector<RouteStep> route;
    size_t routeIndex = 0;
    int requestVersion = 0;                    // older builds come too late
    bool routeIsBeingCalculated = false, waitingForMining = false;
    float stuckTimer = 0, bestWaypointDistance = Infinity;

    double lastLiveRouteUpdateTime = 0, invalidPreviewUntil = 0;
    Vector2 lastLiveRoutePoint, pendingLiveRoutePoint;
    bool hasLiveRouteRequest = false, hasPendingLiveRoute = false;
};
