/*
 * Draws debug lines over one walker, afresh in each frame while they are switched on. LateUpdate
 * handles the key, makes the line mesh on first use and calls the Draw overload for each kind of
 * walker it finds on the object. Both overloads and Circle add to that one mesh, so they are
 * called between Begin and Finish.
 */
#include "game/devtools/walkers/WalkerGizmos.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/SurfaceWalker3602D.h"

DESCRIBE(WalkerGizmos, walker, drawGizmos)

namespace {
constexpr float Thin = 0.025f;
const Color Planted = Color::Hex(0x5be08a), Stepping = Color::Hex(0xffd84d), Free = Color::Hex(0x57d6f2), Climb = Color::Hex(0xff5bd0), Look = Color::Hex(0x9ec8ff);
}

void WalkerGizmos::LateUpdate() {
    if (Input::WentDown(Key::G)) drawGizmos = !drawGizmos;
    if (!ink) ink = std::make_unique<InkMesh2D>(object, nullptr, 100);
    // Visibility is set before the early return, so that switching off or losing the walker also
    // hides the lines drawn last.
    ink->SetVisible(drawGizmos && walker);
    if (!drawGizmos || !walker) return;
    ink->Begin();
    if (Ref<GroundWalker2D> ground = walker->Get<GroundWalker2D>()) Draw(*ground);
    if (Ref<SurfaceWalker3602D> crawler = walker->Get<SurfaceWalker3602D>()) Draw(*crawler);
    ink->Finish();
}

void WalkerGizmos::Circle(Vector2 center, float radius, Color32 color) {
    constexpr int Corners = 16;
    for (int i = 0; i < Corners; ++i) {
        // With 16 corners each side spans 22.5 degrees, and the last one ends at 360, where the
        // first began.
        const float from = 360.0f * static_cast<float>(i) / Corners, to = 360.0f * static_cast<float>(i + 1) / Corners;
        ink->Line(center + Direction(from) * radius, center + Direction(to) * radius, Thin, color);
    }
}

void WalkerGizmos::Draw(const GroundWalker2D& ground) {
    if (!ground.IsReady()) return;
    if (Vector2 climbed; ground.ClimbedLately(climbed)) Circle(climbed, 0.14f, Climb);

    // Without any intent the box is drawn on the right.
    const float side = ground.MoveIntent() < 0 ? -1.0f : 1.0f;
    const Vector2 half(ground.obstacleLookAhead / 2, (ground.maxStepUp + ground.bodyHeight) / 2);
    const Vector2 middle = ground.Body()->Position() + Vector2(side * (0.8f * ground.rigGeometryScale + half.x), 0);
    Vector2 corner = middle + half;
    // From the upper right corner to the lower right, lower left, upper left and back: four lines.
    for (Vector2 next : {Vector2(half.x, -half.y), -half, Vector2(-half.x, half.y), half}) {
        ink->Line(corner, middle + next, Thin, Look);
        corner = middle + next;
    }
    for (int i = 0; i < ground.LegCount(); ++i) {
        const GroundWalker2D::Leg& leg = ground.legs[static_cast<size_t>(i)];
        // A planted foot shows as planted even if its stepping flag is set.
        ink->Line(ground.GetHipWorld(i), leg.foot->Body()->Position(), Thin, leg.planted ? Planted : leg.stepping ? Stepping : Free);
        if (leg.stepping) Circle(leg.stepTarget, 0.08f, Stepping);
    }
}

void WalkerGizmos::Draw(const SurfaceWalker3602D& crawler) {
    if (!crawler.IsReady()) return;
    const Vector2 at = crawler.Body()->Position();
    ink->Line(at, at - crawler.SurfaceUp() * crawler.SurfaceHeight(), Thin, Free);
    Circle(at, crawler.SurfaceHeight(), Free);
}
