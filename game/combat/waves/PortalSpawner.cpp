/*
 * Gives spawners the steps for bringing an enemy in through a portal. PlacesOnTheGround offers
 * points, ClearPlace shifts a chosen one to suit the camera, and OpenPortal starts a routine that
 * shows the effect for a second and then calls back, so that the caller creates the enemy. The
 * list of open portals links them: the routine fills it, ClearPlace keeps new portals off those in
 * it, and ClosePortals empties it.
 */
#include "game/combat/waves/PortalSpawner.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/steering/KeepsApart.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

DESCRIBE(PortalSpawner, PortalPartikle, Audio_TelporeMniStart, Audio_TelporeMniEnd, places)

static constexpr float Loud = 3;

std::vector<Vector3> PortalSpawner::PlacesOnTheGround() const {
    std::vector<Vector3> points;
    if (const Ref<SpamPozNaPlanecie>& finder = SpamPozNaPlanecie::instance) {
        points = *finder->PozycjeNaPowierzchni();
        // Where the ground reaches the place's upper end, they would stand outside for ever.
        const Bounds place = GridManager::instance->GetBounds();
        // Works on this function's own vector, so the finder keeps its full list for others.
        std::erase_if(points, [&](Vector3 point) { return point.y > place.Max().y; });
        return points;
    }
    // Reached when there is no finder: the points set by hand take its place, and the upper bound
    // isn't applied to them.
    for (const Ref<Object>& place : places) {
        if (place) points.push_back(place->Position());
    }
    return points;
}

bool PortalSpawner::HoldsUp(const Ref<Object>& enemy, Vector3 place) {
    constexpr float Drop = 4;   // world units
    const Ref<KeepsApart> body = enemy ? enemy->Get<KeepsApart>() : nullptr;
    // Ground matters just to an enemy that has a KeepsApart, doesn't fly and has no PathAgent. For
    // the others, and for no enemy at all, any place will do.
    if (!body || body->flies || enemy->Get<PathAgent>()) return true;
    // Looks straight down: an enemy placed at a height of 10 needs a platform somewhere between 10
    // and 6.
    return static_cast<bool>(Physics::Line(place.XY(), place.XY() - Vector2(0, Drop), ContactFilter(LayerMask::Of({OnLayer::Platforms}), false)));
}

Vector3 PortalSpawner::ClearPlace(Vector3 place, const Ref<Object>& enemy) const {
    constexpr Vector2 Reach(2.4f, 2);   // units from its middle to its edges
    constexpr float Body = 0.9f, FromHim = 9;
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    if (!camera) return place;
    const Vector2 low = camera->ShownRect().Min(), high = camera->ShownRect().Max();
    const auto unseen = [&](Vector2 at) { return at.x < low.x - Reach.x || at.x > high.x + Reach.x || at.y < low.y - Reach.y || at.y > high.y + Reach.y; };
    // A portal wholly out of the picture stays where it was asked for. With the left edge at 0, a
    // middle at -3 is unseen, while one at -2 would show in part and has to be moved.
    if (unseen(place.XY())) return place;
    const Vector2 inside(Clamp(place.x, low.x + Reach.x, high.x - Reach.x), Clamp(place.y, low.y + Reach.y, high.y - Reach.y));
    const auto covers = [&](Vector2 at, const Ref<Object>& other) {
        // Both are taken to be of the same size, so they overlap when their middles are less than
        // 4.8 apart sideways and less than 4 in height.
        return other && other->Active() && std::fabs(other->Position().x - at.x) < 2 * Reach.x && std::fabs(other->Position().y - at.y) < 2 * Reach.y;
    };
    const MyFunction& board = *MyFunction::Shared();
    const auto free = [&](Vector2 at) {
        // Height needs no test here: the search starts inside the vertical limits and its outer
        // loop stops at the upper one.
        const bool inView = at.x >= low.x + Reach.x && at.x <= high.x - Reach.x;
        const bool onHim = board.Player && Distance(board.Player->Position().XY(), at) < FromHim;
        if (!inView || onHim || covers(at, board.StatekPlayer)) return false;
        if (std::ranges::any_of(ZespPartikleList, [&](const Ref<Object>& other) { return covers(at, other); })) return false;
        return !Physics::OverlapCircle(at, Body, LayerMask::Of({OnLayer::Platforms})) && HoldsUp(enemy, at);
    };
    // Each row is searched outwards in steps of 1.2, left before right, before the next row 2
    // units higher is tried. A free spot 12 units aside in the same row therefore wins over one
    // straight above. Nothing below the starting row is tried.
    for (float higher = 0; inside.y + higher <= high.y - Reach.y; higher += Reach.y) {   // an upright phone shows little to the sides
        for (float aside = 0; aside <= 6 * Reach.x; aside += Reach.x / 2) {
            for (float side : {-1.0f, 1.0f}) {
                const Vector2 at = inside + Vector2(side * aside, higher);
                if (free(at)) return Vector3(at, place.z);
            }
        }
    }
    // No spot was free, so the place comes back as it was given and not as it was clamped.
    return place;
}

void PortalSpawner::OpenPortal(Vector3 place, std::function<void()> arrives) { StartRoutine(Portal(place, std::move(arrives))); }

// The parameters are taken by value because the routine goes on after OpenPortal has returned; a
// reference could be dead by the time the wait is over.
Routine PortalSpawner::Portal(Vector3 place, std::function<void()> arrives) {
    if (Audio_TelporeMniStart) Audio_TelporeMniStart->PlayInPoz(place, 1, Loud);
    Ref<Object> portal = PortalPartikle ? Pools::Get("P").Take(PortalPartikle, place) : nullptr;
    // Listed before the wait, so that portals chosen during this second keep clear of it and
    // ClosePortals can find it.
    if (portal) ZespPartikleList.push_back(portal);
    co_await Seconds(1);
    if (Audio_TelporeMniEnd) Audio_TelporeMniEnd->PlayInPoz(place, 1, Loud);
    if (portal) GiveBackOrDestroy(portal);
    // Off the list before the callback, so a portal that has been given back no longer blocks a
    // place for whatever the callback opens.
    std::erase(ZespPartikleList, portal);
    arrives();
}

void PortalSpawner::ClosePortals() {
    for (const Ref<Object>& portal : std::exchange(ZespPartikleList, {})) {
        if (portal) GiveBackOrDestroy(portal);
    }
}

void PortalSpawner::FlashAfterTeleport(const Ref<Object>& enemy) {
    Ref<MySetColor> colors = enemy->Get<MySetColor>();
    if (!colors) return;
    if (!colors->Inicjalized) colors->Inicjalizacja();
    colors->ChangeKolorOverlayTween(Color::White, 0.1f, 0.1f, 0.2f);
}
