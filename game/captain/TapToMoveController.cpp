/*
 * Leads the captain along a route to a point touched on the screen. A drag asks for live routes
 * under the finger and lifting it asks for the final one; under other control types a tap on
 * certain things sends him there. BuildRoute plans through the ground on a planet and over the
 * path graph elsewhere, and ApplyBuiltRoute takes the result if its version is still the newest.
 * PhysicsStep then walks or digs from step to step, and LateUpdate keeps the line up to date.
 * CancelRoute resets all of it, so a new gesture starts there.
 */
#include "game/captain/TapToMoveController.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/Paths.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/work/PlanetTapRoutePlanner.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/Btn_Ship.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interiors/Room.h"
#include "game/items/loot/LootBox_Launcher.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"

DESCRIBE(TapToMoveController, dragThresholdPixels, previewSampleDistance, liveRouteUpdateInterval, liveRouteUpdateDistance,
         movementSpeedMultiplier, waypointArrivalDistance, stuckTimeout, maximumShipAnchorSnap, drawingColor, validRouteColor,
         invalidRouteColor, previewWidth, invalidPreviewDuration)

// --- Life

void TapToMoveController::OnCreate() {
    ufoControl = object->Get<UfoControll>();
    body = object->Get<Body>();
    hands = object->Get<PlayerStateMenager>();
    Ref<Object> line = Object::Create("TapToMove Route Preview", object);
    previewLine = line->Add<LineRenderer>();
    previewLine->look.startWidth = previewLine->look.endWidth = previewWidth;
    previewLine->look.capVertices = 4;
    previewLine->look.cornerVertices = 3;
    previewLine->order = 5000;
    // The line stays hidden until there is a gesture or a route to show.
    HideLine();
}

void TapToMoveController::OnEnable() {
    Gestures::touchStarted.Add(this, &TapToMoveController::OnTouchStart);
    Gestures::touchHeld.Add(this, &TapToMoveController::OnTouchDown);
    Gestures::touchEnded.Add(this, &TapToMoveController::OnTouchUp);
    Gestures::touchCancelled.Add(this, &TapToMoveController::OnTouchCancelled);
    Gestures::simpleTapped.Add(this, &TapToMoveController::OnTapped);
}

void TapToMoveController::Start() {
    // Added once and kept until OnDestroy, so a change of the control type is noticed even while
    // this component is disabled.
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Add(this, &TapToMoveController::OnControlTypeChanged);
}

void TapToMoveController::OnDisable() {
    Gestures::touchStarted.Remove(this, &TapToMoveController::OnTouchStart);
    Gestures::touchHeld.Remove(this, &TapToMoveController::OnTouchDown);
    Gestures::touchEnded.Remove(this, &TapToMoveController::OnTouchUp);
    Gestures::touchCancelled.Remove(this, &TapToMoveController::OnTouchCancelled);
    Gestures::simpleTapped.Remove(this, &TapToMoveController::OnTapped);
    // Also makes path searches under way worthless, so none of them sets him moving after he was
    // disabled.
    CancelRoute(false);
}

void TapToMoveController::OnDestroy() {
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Remove(this, &TapToMoveController::OnControlTypeChanged);
}

bool TapToMoveController::IsSelected() const { return ControlSystemManager::ActiveType() == ControlType::TapToMove; }

bool TapToMoveController::HasMovementIntent() const {
    // True from the first touch over the search to the last step, so there is no gap while a path
    // is still being looked for.
    return Leads() && (gestureActive || routeIsBeingCalculated || routeIndex < route.size());
}

void TapToMoveController::OnControlTypeChanged() {
    if (!IsSelected()) CancelRoute(false);
}

// --- The finger

Vector2 TapToMoveController::WorldPoint(const Gesture& gesture) {
    Ref<Camera> camera = Camera::Main();
    // Without a camera the finger counts as being where he stands, which gives a route without any
    // way to go.
    return camera ? camera->ScreenToPlane(gesture.position, object->Position().z).XY() : body->Position();
}

// A finger trembles over more pixels on a dense screen: at 400 dots per inch the threshold is at
// least 32 pixels, whatever smaller value is set.
float TapToMoveController::DragThreshold() const { return std::max(dragThresholdPixels, Screen::dotsPerInch * 0.08f); }

void TapToMoveController::OnTouchStart(const Gesture& gesture) {
    // Taken before the checks below, because OnTapped uses it under the other control types, where
    // this method returns early. It keeps the goal that was shown when the finger came down.
    guided = PointerManager::instance && body ? PointerManager::instance->GuidesTo(WorldPoint(gesture), gesture.position) : std::nullopt;
    if (!IsSelected() || !ufoControl || !body || ufoControl->WylaczSterowanie || gesture.touchCount != 1 || gesture.overInterface) return;
    ufoControl->NotifyManualMovementInput();
    // Has to come before the fields below are set, since it clears gestureActive, the finger and
    // the gesture point.
    CancelRoute(false);
    gestureActive = true;
    gestureInvalid = hasLiveRouteRequest = false;
    activeFinger = gesture.finger;
    furthestGestureDistance = 0;
    gestureStartScreen = gesture.position;
    gesturePoint = WorldPoint(gesture);
    hasGesturePoint = true;
    ShowGesture(drawingColor);
}

void TapToMoveController::OnTouchDown(const Gesture& gesture) {
    if (!gestureActive || gesture.finger != activeFinger || !IsSelected()) return;
    // Keeps the greatest distance, so a drag that returns to its start remains a drag.
    furthestGestureDistance = std::max(furthestGestureDistance, Distance(gesture.position, gestureStartScreen));
    if (Gestures::OverInterface(gesture.position)) {
        // Stays set until the next touch: a finger that once crossed the interface gets no more
        // live routes, and lifting it fails the route even over open ground.
        gestureInvalid = true;
        return ShowGesture(invalidRouteColor);
    }
    Vector2 point = WorldPoint(gesture);
    // Smaller movements are left to add up, because gesturePoint moves along only when a sample is
    // taken.
    if (Distance(point, gesturePoint) <= previewSampleDistance) return;
    gesturePoint = point;
    ShowGesture(drawingColor);
    RequestLiveRoute(point);
}

void TapToMoveController::OnTouchUp(const Gesture& gesture) {
    if (!gestureActive || gesture.finger != activeFinger) return;
    if (Gestures::OverInterface(gesture.position)) gestureInvalid = true;
    else gesturePoint = WorldPoint(gesture);
    // Drops a waiting live point, or it could start a search after the final one. A live search
    // still running is outdated by the version that BuildRoute raises.
    gestureActive = hasPendingLiveRoute = false;
    activeFinger = -1;
    if (gestureInvalid) FailRoute();
    else BuildRoute(gesturePoint, false);
}

void TapToMoveController::OnTouchCancelled(const Gesture& gesture) {
    if (gestureActive && gesture.finger == activeFinger) CancelRoute(false);
}

static bool IsUnder(Vector2 finger, const Object& thing) {
    constexpr float Rim = 0.4f;   // world units
    return std::ranges::any_of(thing.GetAllBelow<SpriteRenderer>(), [finger](const Ref<SpriteRenderer>& part) {
        const Bounds area = part->WorldBounds();
        // Half the size plus the rim: a picture 1 unit wide at x = 3 takes fingers between 2.1 and
        // 3.9. The test is against the upright box, so empty corners count too.
        return std::fabs(finger.x - area.center.x) < area.extents.x + Rim && std::fabs(finger.y - area.center.y) < area.extents.y + Rim;
    });
}

// Fuel that the lander lacks: he may fetch it before an arrow leads there.
static std::optional<Vector2> WantedFuel(Vector2 near) {
    constexpr float Finger = 2;   // world units
    if (!StatekPaliwo::instance || StatekPaliwo::instance->CzyZatankowany()) return std::nullopt;
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        // Passes over shelves for other goods and those that have nothing on them.
        if (!shelf || shelf->PulkaSkrypt->CoPrzyjmujeNaPulke != Zasoby::Fuel || !shelf->PulkaSkrypt->CzyMamTowar()) continue;
        const Vector2 place = shelf->object->Position().XY();
        if (Distance(place, near) < Finger || IsUnder(near, *shelf->object)) return place;
    }
    return std::nullopt;
}

static Ref<LootBox_Launcher> BoxUnder(Vector2 finger) {
    for (const Ref<OnEnableAddToObiektyInteractable>& thing : MyFunction::Shared()->ObiektyInteractable) {
        const Ref<LootBox_Launcher> box = thing ? thing->object->Get<LootBox_Launcher>() : nullptr;
        if (box && IsUnder(finger, *box->object)) return box;
    }
    return nullptr;
}

// A machine takes what he carries under its whole picture, and the lander as well as its tank.
static std::optional<Vector2> TakesHisLoad(const ToCoNiose& hands, Vector2 tapped) {
    const Ref<StatekPaliwo>& tank = StatekPaliwo::instance;
    for (const Ref<OnEnableAddIshelf>& shelf : MyFunction::Shared()->ObiektyShelf) {
        if (!shelf || !shelf->MyIShelf || std::ranges::none_of(hands.items, [&](const auto& item) { return shelf->MyIShelf->CzyMogePrzyjacZasob(item.typ); })) continue;
        // Climbs from the shelf to the object right below the room, or to the top if there is no
        // room, so that the whole machine is searched for pictures.
        Ref<Object> machine = shelf->object;
        while (machine->Parent() && !machine->Parent()->Get<Room>()) machine = machine->Parent();
        const bool fills = tank && tank->InputPulki->object == shelf->object;
        // Whatever part was tapped, he is sent to the shelf, where the load is handed over.
        if (IsUnder(tapped, *machine) || (fills && IsUnder(tapped, *tank->StatekCzyMaPaliwoSkr->object))) return shelf->object->Position().XY();
    }
    return std::nullopt;
}

// As boards and the lander do.
static bool AnswersByItself(Vector2 tapped) {
    const Ref<Collider> thing = Physics::FrontAt(tapped, LayerMask::Of({OnLayer::Sensors}));
    return thing && (thing->object->Get<BoardUnderFinger>() || thing->object->Get<LanderUnderFinger>());
}

// Reads the ship manager unchecked, so ask only where there is one; OnTapped makes sure of it
// first.
static bool IsAboard(const Body& body) { return MyShip_Manager::instance->SO_ShipRooms->RoomAt(body.Position()).Alive(); }

void TapToMoveController::OnTapped(const Gesture& gesture) {
    // Under tap-to-move itself the touch methods lead him already, and a second route from the
    // same tap would replace theirs.
    if (IsSelected() || !MyShip_Manager::instance || !ufoControl || ufoControl->WylaczSterowanie || !BoardUnderFinger::IsInWorld(gesture)) return;
    const Vector2 tapped = WorldPoint(gesture);
    std::optional<Vector2> place;
    if (const Ref<LootBox_Launcher> box = BoxUnder(tapped)) {
        const bool attack = MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek;
        // A chest can't be fetched during an attack, and the tap ends here instead of falling
        // through to another goal.
        if (attack) return Hints::Tell("ChestWaits");
        place = box->object->Position().XY();   // it opens by itself
    }
    // From here on the first goal found wins: the arrow's, then missing fuel, then a taker for his
    // load, then a room of the ship seen from outside. Things that answer a tap themselves rule
    // out the arrow's goal only.
    if (!place && !AnswersByItself(tapped)) place = guided;
    if (!place && IsAboard(*body)) place = WantedFuel(tapped);
    const Ref<ToCoNiose> load = object->Get<ToCoNiose>();
    if (!place && load && IsAboard(*body)) place = TakesHisLoad(*load, tapped);
    const bool calm = MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::None;
    // The way back in: he is outside, no trouble is on, and the tap hit one of the ship's rooms.
    if (!place && calm && !IsAboard(*body) && MyShip_Manager::instance->SO_ShipRooms->RoomAt(tapped)) place = tapped;
    if (place) GoTo(*place);
}

void TapToMoveController::GoTo(Vector2 place) {
    // Set before the route is built, because BuildRoute reads it to tell whether he may go
    // straight and where the last step ends.
    sent = true;
    BuildRoute(place, false);
}

void TapToMoveController::FindWayAnew() {
    // He keeps following the old route until the new one is applied, since building doesn't clear
    // it.
    if (routeIndex < route.size()) BuildRoute(route.back().worldPosition, false);
}

// --- Routes

// Ways keep off the ship's walls by half his width, but he is taller: above a dome and below a deck he needs more, as in a
// hole beside a lined wall.
static Vector2 WhereHeFits(Vector2 place) {
    constexpr Vector2 Body{0.9f, 2.2f};   // world units
    constexpr float Off = 0.75f;
    const ContactFilter hull(Layers::Mask({"ShipWalls", "RoundHull", "Furniture"}), false);
    // Tries the place itself, then 0.75 above, then 0.75 below: for y = 4 that is 4, 4.75 and
    // 3.25. If he fits nowhere the place is kept as it is, so a step is moved but not lost.
    for (Vector2 one : {place, place + Vector2(0, Off), place - Vector2(0, Off)}) {
        if (!Physics::OverlapCapsule(one, Body, 0, hull)) return one;
    }
    return place;
}

// On a planet he goes straight, and digs what is in his way.
static Ref<GeneratorPlanety> Planet() { return Place_Manager::instance ? Place_Manager::instance->generatorPlanety : nullptr; }

void TapToMoveController::RequestLiveRoute(Vector2 point) {
    if (gestureInvalid || furthestGestureDistance < DragThreshold()) return;
    // Skipped only if the finger is near the last point and the last request is recent; a long
    // move or enough time lets it through. Real time keeps this working when game time is slowed.
    if (hasLiveRouteRequest && Distance(point, lastLiveRoutePoint) < liveRouteUpdateDistance &&
        Time::RealNow() - lastLiveRouteUpdateTime < liveRouteUpdateInterval)
        return;
    hasLiveRouteRequest = true;
    lastLiveRouteUpdateTime = Time::RealNow();
    lastLiveRoutePoint = point;
    // Just the newest point is kept. While a search runs it waits here, and the end of that search
    // picks it up, so a quick finger doesn't pile up searches.
    hasPendingLiveRoute = true;
    pendingLiveRoutePoint = point;
    BuildPendingRoute();
}

void TapToMoveController::BuildPendingRoute() {
    // The flag is taken last, after both other tests have passed; taken earlier, a point that came
    // during a search would be lost.
    if (gestureActive && !routeIsBeingCalculated && std::exchange(hasPendingLiveRoute, false)) BuildRoute(pendingLiveRoutePoint, true);
}

void TapToMoveController::BuildRoute(Vector2 target, bool isLiveUpdate) {
    // Each request gets a higher number. A path can arrive after a newer request or a cancel, and
    // by its lower number it is then recognised and dropped.
    int version = ++requestVersion;
    routeIsBeingCalculated = true;
    if (Ref<GeneratorPlanety> planet = Planet()) {
        std::vector<PlanetRouteStep> steps;
        if (!PlanetTapRoutePlanner::TryBuild(planet, body->Position(), {target}, false, steps)) return RejectRouteBuild(version, isLiveUpdate);
        std::vector<RouteStep> way;
        for (const PlanetRouteStep& step : steps) way.push_back({step.worldPosition.XY(), true, step.cell});
        return ApplyBuiltRoute(std::move(way), version, isLiveUpdate);
    }
    Ref<Paths> paths = Paths::Active();
    const bool outside = sent && !IsAboard(*body);
    // Without a path graph, or for a goal in open space when he was sent from outside, the route
    // is a single straight step.
    if (!paths || (outside && !MyShip_Manager::instance->SO_ShipRooms->RoomAt(target))) return ApplyBuiltRoute({{target}}, version, isLiveUpdate);
    PathNode node = paths->Nearest(target);
    // Too far from the nearest node, the goal counts as out of reach instead of leading him
    // somewhere else.
    if (!node || Distance(node.position, target) > maximumShipAnchorSnap) return RejectRouteBuild(version, isLiveUpdate);
    // The answer may come after this component is gone, so the callback holds a reference that it
    // can test.
    Ref<TapToMoveController> self = this;
    Paths::Find(body->Position(), node.position, [self, target, version, isLiveUpdate](const std::shared_ptr<Path>& path) {
        if (!self) return;
        if (path->error || path->points.empty()) return self->RejectRouteBuild(version, isLiveUpdate);
        std::vector<RouteStep> way;
        // Starts at 1 for longer paths and at 0 for a single point, so there is at least one step
        // and back() below is valid.
        for (size_t i = path->points.size() > 1; i < path->points.size(); ++i) way.push_back({WhereHeFits(path->points[i])});   // he stands in the first node already
        // Adds a level step to the goal's x: from a last step at (4, 1) and a goal at (4.6, 2) he
        // goes on to (4.6, 1), on the height where he fits.
        if (self->sent) way.push_back({{target.x, way.back().worldPosition.y}});   // right before them
        self->ApplyBuiltRoute(std::move(way), version, isLiveUpdate);
    });
}

void TapToMoveController::RejectRouteBuild(int version, bool isLiveUpdate) {
    if (version != requestVersion) return;
    routeIsBeingCalculated = false;
    // A failed live route doesn't end the drag: the line changes colour, the earlier route stays
    // in use, and a waiting point gets its turn.
    if (!isLiveUpdate || !gestureActive) return FailRoute();
    ShowGesture(invalidRouteColor);
    BuildPendingRoute();
}

void TapToMoveController::ApplyBuiltRoute(std::vector<RouteStep> steps, int version, bool isLiveUpdate) {
    if (version != requestVersion || !Leads()) return;
    routeIsBeingCalculated = false;
    // Digging belonged to the old route; if the new one leads through the same cell, Follow begins
    // it again.
    FinishMining();
    route = std::move(steps);
    routeIndex = 0;
    // The best distance was measured to an old step and would make the new one look like no
    // progress. Steps within arrival distance are then skipped, so he doesn't turn back for them.
    ForgetProgress();
    while (routeIndex < route.size() && Distance(route[routeIndex].worldPosition, body->Position()) <= waypointArrivalDistance) ++routeIndex;
    if (routeIndex >= route.size()) sent = false;
    if (gestureActive && isLiveUpdate) ShowGesture(drawingColor);
    else ShowRoute();
    BuildPendingRoute();
}

void TapToMoveController::CancelRoute(bool showInvalid) {
    // Asked before the route is cleared; it decides below whether there is a movement to stop.
    bool moved = routeIndex < route.size();
    gestureActive = routeIsBeingCalculated = hasPendingLiveRoute = false;
    ++requestVersion;
    activeFinger = -1;
    route.clear();
    routeIndex = 0;
    sent = false;
    ForgetProgress();
    FinishMining();
    // Without a route of its own this leaves the body alone, so a cancel doesn't brake a movement
    // that comes from elsewhere.
    if (moved && body && ufoControl) {
        if (!ufoControl->UseForceToMove) body->SetVelocity({});
        ufoControl->SetTapToMoveVelocity({});
    }
    // Comes before the gesture point is given up, since the red line leads there.
    if (showInvalid && hasGesturePoint) ShowInvalidPreview();
    else HideLine();
    hasGesturePoint = false;
}

// --- On the way

void TapToMoveController::PhysicsStep() {
    // During a step into a dug cell the digging state moves him, and a second mover would pull
    // against it.
    if (!ufoControl || !body || (hands && hands->IsMiningMovementHeld())) return;
    if (sent && (ufoControl->WylaczSterowanie || ControlSystemManager::GetMovementInput(Controllers::Player(0)) != Vector2())) CancelRoute(false);   // he steers himself
    if (Leads() && !ufoControl->WylaczSterowanie && !ufoControl->IsDiningMovementHeld()) {
        if (routeIndex < route.size()) return Follow(route[routeIndex]);
        // At rest he may be drawn to something he can use. If that moved him, the velocity must
        // not be reset below.
        if (!ufoControl->HasManualMovementInput() && ufoControl->TryApplyInteractionAttraction({}, true)) return;
    }
    ufoControl->SetTapToMoveVelocity({});
}

void TapToMoveController::Follow(const RouteStep& step) {
    Ref<GeneratorPlanety> planet = step.hasPlanetCell ? Planet() : nullptr;
    // Asked anew in each physics step, so he walks on as soon as the cell is open. A blocked one
    // out of reach is approached first, and one that can't be dug ends the route.
    if (planet && PlanetTapRoutePlanner::IsBlocked(planet, step.planetCell)) {
        if (!PlanetTapRoutePlanner::IsDiggable(planet, step.planetCell)) return FailRoute();
        if (IsMiningTargetInReach(*planet, step)) return MaintainMining(planet, step);
    }
    FinishMining();
    MoveTo(step.worldPosition);
}

void TapToMoveController::MoveTo(Vector2 target) {
    Vector2 way = target - body->Position();
    float distance = way.Length();
    if (distance <= waypointArrivalDistance) return HandleRouteCompleted();
    // False means that the route has just failed, so nothing more may be done for this step.
    if (!TrackProgress(distance)) return;
    float speed = std::max(ufoControl->Speed * movementSpeedMultiplier, 0.5f);
    Vector2 direction = way / distance;
    if (ufoControl->UseForceToMove) {
        // Pushes in proportion to the missing velocity, at 8 times the difference whatever his
        // mass: from rest towards a speed of 3 he gets an acceleration of 24, which fades as he
        // nears it.
        body->AddForce((direction * speed - body->Velocity()) * (body->Mass() * 8));
    } else {
        // Limited to what is left, so he doesn't overshoot: at speed 5 and 0.02 s he moves 0.1,
        // but only 0.06 if that is the distance.
        body->MoveTo(body->Position() + direction * std::min(distance, speed * Time::Delta()));
        // The position was set by hand; a remaining velocity would carry him further on top of it.
        body->SetVelocity({});
    }
    ufoControl->SetTapToMoveVelocity(direction * speed);
}

void TapToMoveController::HandleRouteCompleted() {
    ++routeIndex;
    ForgetProgress();
    // Goes on to the next step within the same physics step, so he doesn't halt at each corner.
    // The index grew before, so this ends with the route.
    if (routeIndex < route.size()) return Follow(route[routeIndex]);
    ufoControl->SetTapToMoveVelocity({});
    // Not during a drag or a search, because a cancel would end the gesture and outdate the route
    // that is on its way.
    if (!gestureActive && !routeIsBeingCalculated) CancelRoute(false);
}

bool TapToMoveController::TrackProgress(float distance) {
    // Counts real gains only: from a best of 2.00, reaching 1.98 is no progress and 1.96 is.
    // Jitter in front of a wall therefore can't reset the timer. A distance of Infinity, as
    // MaintainMining passes it, just lets the timer run.
    if (distance < bestWaypointDistance - 0.03f) {
        bestWaypointDistance = distance;
        stuckTimer = 0;
        return true;
    }
    if (hands && hands->CurrentState() == hands->KopanieState.get()) return true;   // he makes his way
    stuckTimer += Time::Delta();
    if (stuckTimer < stuckTimeout) return true;
    FailRoute();
    return false;
}

void TapToMoveController::ForgetProgress() {
    stuckTimer = 0;
    bestWaypointDistance = Infinity;
}

// --- Through the ground

bool TapToMoveController::IsMiningTargetInReach(const GeneratorPlanety& planet, const RouteStep& step) const {
    return Distance(body->Position(), step.worldPosition) <= planet.GridCellSize;
}

void TapToMoveController::MaintainMining(const Ref<GeneratorPlanety>& planet, const RouteStep& step) {
    ufoControl->SetTapToMoveVelocity({});
    body->SetVelocity({});
    IPlayerState* digging = hands ? hands->KopanieState.get() : nullptr;
    const bool shoots = hands && hands->PlayerWeaponSkr && hands->PlayerWeaponSkr->WasTouched();
    // While he shoots or digs already there is nothing to start, and the time spent on it must not
    // count as being stuck.
    if (shoots || (waitingForMining && hands->CurrentState() == digging)) return ForgetProgress();
    Ref<Collider> ground;
    Vector3 place;
    if (!digging || !PlanetTapRoutePlanner::TryGetMiningTarget(planet, step.planetCell, ground, place)) return FailRoute();
    hands->TransitionToState(digging);
    // The transition can be refused, for instance while the ship is attacked, so the state is
    // looked at. If refused, he tries again in the next step until the stuck timer ends the route.
    waitingForMining = hands->CurrentState() == digging;
    if (waitingForMining) hands->OnColision(place, ground);
    else TrackProgress(Infinity);   // his hands are busy
}

void TapToMoveController::FinishMining() {
    // Ends the digging only if this route began it and he is still at it; digging started
    // otherwise, or a fight that came between, is left alone. The flag is set only where hands
    // exist, so they need no test here.
    if (std::exchange(waitingForMining, false) && hands->CurrentState() == hands->KopanieState.get()) hands->TransitionToState(hands->IdleState.get());
}

// --- The line that shows it

void TapToMoveController::ShowLine(Color color, std::span<const Vector2> points) {
    if (!previewLine) return;
    // Any new line ends the red one's time, which is why ShowInvalidPreview sets that time after
    // drawing.
    invalidPreviewUntil = 0;
    float z = object->Position().z;
    previewLine->points = {object->Position()};
    for (Vector2 point : points) previewLine->points.emplace_back(point.x, point.y, z);
    previewLine->SetColors(color, Color(color.r, color.g, color.b, color.a * 0.45f));
    previewLine->object->SetActive(true);
}

void TapToMoveController::ShowRoute() {
    if (routeIndex >= route.size()) return HideLine();
    std::vector<Vector2> ahead;
    // Starts at the present step, so the part behind him vanishes as he goes.
    for (const RouteStep& step : std::span(route).subspan(routeIndex)) ahead.push_back(step.worldPosition);
    ShowLine(validRouteColor, ahead);
}

void TapToMoveController::ShowInvalidPreview() {
    ShowGesture(invalidRouteColor);
    invalidPreviewUntil = Time::RealNow() + invalidPreviewDuration;
}

void TapToMoveController::HideLine() {
    invalidPreviewUntil = 0;
    if (previewLine) previewLine->object->SetActive(false);
}

void TapToMoveController::LateUpdate() {
    // The red line comes first and stays its full time, or the route drawing below would hide it
    // in the same frame. During a search after the finger is lifted the line is left as it was, so
    // it doesn't flicker.
    if (invalidPreviewUntil > 0) {
        if (Time::RealNow() >= invalidPreviewUntil) HideLine();
    } else if (gestureActive) {
        ShowGesture(gestureColor);
    } else if (!routeIsBeingCalculated) {
        ShowRoute();
    }
}
