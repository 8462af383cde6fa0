/*
 * Draws a creature as a machine, out of plates, strokes and discs put into an ink mesh. Depth
 * comes from the order of drawing alone: far legs, hull, near legs, head, then cannons, and within
 * a shape the dark border goes before its fill. Body measures come straight from the tuning, while
 * borders and small fittings scale with the ink's DetailScale. Positions are read from the
 * creature, its aim and the sampled leg poses, and nothing is written back to them. The caller has
 * to open and close the mesh around Draw.
 */
#include "game/creatures2d/look/MechSkinRenderer2D.h"

#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"
#include "game/creatures2d/look/InkMesh2D.h"

namespace {

constexpr Color White = Color::White;

void Panel(InkMesh2D& ink, Vector2 point, Vector2 forward, Vector2 up, Vector2 half, Color fill, Color line) {
    // The outline is a larger plate underneath, so it stands out by the same border on all four
    // sides. When fill and line are the same colour the result is a plain plate, larger by that
    // border.
    const float border = ink.DetailScale * 0.022f, bevel = 0.3f * std::min(half.x, half.y);
    ink.Plate(point, forward, up, half + Vector2(border, border), bevel, line);
    ink.Plate(point, forward, up, half, bevel, fill);
}

void Joint(InkMesh2D& ink, Vector2 point, float radius, Color fill, Color line) {
    // Four discs from large to small: outline, ring, dark hub and a pale centre. Each covers the
    // middle of the one before, so their order matters.
    ink.Disc(point, radius + ink.DetailScale * 0.02f, line, 14);
    ink.Disc(point, radius, fill, 14);
    ink.Disc(point, radius * 0.48f, line, 12);
    ink.Disc(point, radius * 0.2f, Lerp(fill, White, 0.4f), 8);
}

void Beam(InkMesh2D& ink, Vector2 a, Vector2 b, float width, Color fill, Color line) {
    const Vector2 way = b - a;
    // A beam shorter than about 0.003 has no direction to build on and is left out.
    if (way.LengthSquared() < 1e-5f) return;
    const Vector2 forward = way.Normalized(), side = forward.Perpendicular();
    // The half length is 0.43 of the way, so a beam of length 1 fills 0.07 to 0.93 before its
    // border. The joints drawn afterwards cover the open ends.
    Panel(ink, (a + b) * 0.5f, forward, side, {0.43f * way.Length(), width}, fill, line);
    const Vector2 shine = side * (0.45f * width);
    ink.Line(a + way * 0.18f + shine, a + way * 0.7f + shine, 0.18f * width, Lerp(fill, White, 0.3f));
}

// The hull in the creature's own directions: x forward, y up.
struct Hull {
    InkMesh2D& ink;
    Vector2 center, forward, up;
    Color line;

    Vector2 At(float x, float y) const { return center + forward * x + up * y; }
    // The leading :: is needed, as the member of the same name hides the function above.
    void Panel(float x, float y, Vector2 half, Color fill) const { ::Panel(ink, At(x, y), forward, up, half, fill, line); }
    void Plate(float y, Vector2 half, float bevel, Color fill) const { ink.Plate(At(0, y), forward, up, half, bevel, fill); }
    void Line(float x1, float y1, float x2, float y2, float width, Color fill) const {
        ink.Line(At(x1, y1), At(x2, y2), width, fill);
    }
};

void DrawHull(const Hull& hull, const CreatureTuning& t, Vector2 axis) {
    // Half the hull's length takes in part of the radius: with r 0.5 and l 2 it is 0.225 + 1.1 =
    // 1.325, so the hull reaches past the bodyLength at both ends.
    const float size = hull.ink.DetailScale, r = t.bodyRadius, l = t.bodyLength, half = 0.45f * r + 0.55f * l;
    const Color body = t.bodyColor, dark = Lerp(body, hull.line, 0.53f), light = Lerp(body, White, 0.27f);
    switch (t.mechanicalLegStyle) {
    case MechanicalLegStyle::Spider:
        // Three plates, each higher, shorter and lighter than the last, give a stepped back.
        hull.Panel(0, 0, {half, r}, dark);
        hull.Panel(0, 0.28f * r, {0.82f * half, 0.68f * r}, body);
        hull.Panel(0, 0.62f * r, {0.48f * half, 0.25f * r}, light);
        // One fitting toward each end. The sign of side is used for both its place and its short
        // stroke, so the stroke points outward on either end, and slightly down.
        for (float side : {-1.0f, 1.0f}) {
            const Vector2 lamp = hull.center + axis * (0.4f * side * l) - hull.up * (0.1f * r);
            Joint(hull.ink, lamp, 0.14f * size, t.accentColor, hull.line);
            hull.ink.Line(lamp, lamp + axis * (0.23f * side * size) - hull.up * (0.12f * size), 0.035f * size, light);
        }
        break;
    case MechanicalLegStyle::Hound:
    case MechanicalLegStyle::Tower: {
        hull.Panel(0, 0, {half, r}, body);
        hull.Panel(0, 0.39f * r, {0.88f * half, 0.44f * r}, light);
        hull.Plate(-0.58f * r, {0.85f * half, 0.23f * r}, 0.035f * size, dark);
        const int segments = t.mechanicalLegStyle == MechanicalLegStyle::Tower ? 3 : 2;
        const float count = static_cast<float>(segments);
        for (int i = 0; i < segments; ++i) {
            // Spreads the segments evenly around the centre: with l 3 and three of them x is -1, 0
            // and 1, with l 2 and two of them -0.5 and 0.5. Each panel fills 82 percent of its
            // share, which leaves a seam between neighbours.
            const float x = l * (static_cast<float>(i) - (count - 1) / 2) / count;
            hull.Panel(x, 0, {0.41f * l / count, 0.48f * r}, body);
            hull.Line(x - 0.07f * size, 0.19f * r, x + 0.07f * size, 0.19f * r, 0.024f * size, t.accentColor);
        }
        // Slightly inside the rear edge: with r 0.5 and l 2 it lies at -1.215, against a hull end
        // at -1.325.
        const float back = -(0.35f * r + 0.52f * l);
        hull.Panel(back, 0, {0.12f * size, 0.67f * r}, dark);
        for (float i : {-1.0f, 0.0f, 1.0f}) {
            hull.Line(back - 0.04f * size, 0.09f * i * size, back + 0.05f * size, 0.09f * i * size, 0.018f * size, light);
        }
        break;
    }
    case MechanicalLegStyle::ForwardKnee:
        hull.Panel(0, -0.15f * r, {0.5f * l, 0.53f * r}, dark);
        // The main plate is raised, from -0.45 r to 1.41 r, so the darker one drawn before it
        // shows below as an underside.
        hull.Panel(0, 0.48f * r, {0.55f * l, 0.93f * r}, body);
        hull.Panel(0.05f * size, 0.64f * r, {0.31f * l, 0.48f * r}, light);
        hull.Line(0, -0.45f * r, 0, 0.3f * r, 0.07f * size, dark);
        hull.Plate(0.55f * r, {0.25f * l, 0.048f * size}, 0.016f * size, t.accentColor);
        hull.Panel(-0.49f * l, 0.42f * r, {0.12f * size, 0.78f * r}, dark);
        break;
    }
}

}

void MechSkinRenderer2D::Draw(InkMesh2D& ink, const ProceduralCreature2D& creature, const CreatureAim2D* aim, float alpha,
                              Color line) {
    const CreatureTuning& t = *creature.tuning;
    const Vector2 axis = creature.VisualAxis();
    // Far legs get a fill mixed toward the outline colour and go under the hull, which sets them
    // back.
    DrawLegs(ink, creature, alpha, false, Lerp(t.bodyColor, line, 0.53f), line);
    // Forward follows Facing but up does not, so a creature that turns around is mirrored and not
    // stood on its head.
    DrawHull({ink, creature.VisualPosition(), axis * creature.Facing, axis.Perpendicular(), line}, t, axis);
    DrawLegs(ink, creature, alpha, true, t.bodyColor, line);
    DrawHead(ink, creature, aim, line);
    DrawCannons(ink, creature, aim, line);
}

void MechSkinRenderer2D::DrawLegs(InkMesh2D& ink, const ProceduralCreature2D& creature, float alpha, bool near, Color fill,
                                  Color line) {
    const CreatureTuning& t = *creature.tuning;
    // The base width for the leg's beams, rods and joints. At size, thickness and armour 1 it is
    // 0.061 for a near leg and about 0.052 for a far one.
    const float size = ink.DetailScale, w = size * 0.061f * t.legThickness * t.armorScale * (near ? 1 : 0.86f);
    const Color dim = Lerp(fill, line, 0.5f), bright = Lerp(fill, White, 0.45f);
    for (const ProceduralLeg2D& leg : creature.Legs) {
        if ((leg.side > 0) != near) continue;
        const CreatureLegPose2D pose = CreatureLegPose2D::Sample(creature, leg, alpha, true);
        const Vector2 hip = pose.hip, knee = pose.knee, ankle = pose.ankle;
        Beam(ink, hip, knee, 1.12f * w, fill, line);
        Beam(ink, knee, ankle, 0.82f * w, fill, line);

        // A piston beside the knee: it starts 30 percent down the upper beam, set off sideways by
        // 1.4 w, and ends 42 percent down the lower one. Both ends follow the pose, so it
        // lengthens and shortens as the knee bends.
        const Vector2 rodTop = hip + (knee - hip) * 0.3f + (knee - hip).Normalized().Perpendicular() * (1.4f * w);
        const Vector2 rod = knee + (ankle - knee) * 0.42f - rodTop;
        ink.Line(rodTop, rodTop + rod, 0.36f * w + size * 0.014f, line);
        // The sleeve covers the first 0.61 and the bright rod starts at 0.55, so the overlap hides
        // the seam.
        ink.Line(rodTop, rodTop + rod * 0.61f, 0.36f * w, dim);
        ink.Line(rodTop + rod * 0.55f, rodTop + rod, 0.2f * w, bright);

        // Joints come after beams and piston, because they have to cover where these meet.
        Joint(ink, hip, 1.4f * w, dim, line);
        Joint(ink, knee, 1.45f * w, t.accentColor, line);
        Joint(ink, ankle, 0.83f * w, bright, line);

        // The foot is built along the sampled normal, so it tilts with it. In units of size the
        // sole lies 0.06 below the ankle and the block is 0.105 thick; the plate fills 0.033 to
        // 0.099 of that and the stripe 0.002 to 0.022, so neither overlaps the other.
        const Vector2 normal = pose.normal, tangent(normal.y, -normal.x), base = ankle - normal * (0.06f * size);
        const Vector2 pad = tangent * t.footPadLength, thick = normal * (0.105f * size);
        ink.Quad(base - pad, base + pad, base + pad + thick, base - pad + thick, line);
        ink.Plate(base + normal * (0.066f * size), tangent, normal, {0.82f * t.footPadLength, 0.033f * size}, 0.024f * size, fill);
        const Vector2 stripe = base + normal * (0.012f * size);
        ink.Line(stripe - pad * 0.6f, stripe + pad * 0.6f, 0.01f * size, t.accentColor);
    }
}

void MechSkinRenderer2D::DrawHead(InkMesh2D& ink, const ProceduralCreature2D& creature, const CreatureAim2D* aim, Color line) {
    // Without an aim there is no head position, so neither head nor neck is drawn.
    if (!aim) return;
    const CreatureTuning& t = *creature.tuning;
    const float size = ink.DetailScale, radius = t.bodyRadius * t.headScale;
    const bool hound = t.mechanicalLegStyle == MechanicalLegStyle::Hound;
    const Vector2 head = aim->HeadPosition, forward = aim->HeadForward, up = aim->HeadUp, eye = aim->EyeDirection;
    const Vector2 x = forward * radius, y = up * radius;
    const Color light = Lerp(t.bodyColor, White, 0.3f), neckColor = Lerp(t.bodyColor, line, 0.57f);

    if (t.showNeck) {
        // The neck stops 0.4 of the radius behind the head's centre, where the head panel drawn
        // later hides its end. If it has almost no length, the head's up serves as its side.
        const Vector2 root = aim->NeckRoot, way = head - x * 0.4f - root;
        const Vector2 side = way.LengthSquared() <= 1e-4f ? up : way.Normalized().Perpendicular();
        const Vector2 cable = side * (0.05f * size);
        const float width = t.bodyRadius * t.neckThickness;
        ink.Line(root, root + way, width + 0.025f * size, line);
        ink.Line(root, root + way, width, neckColor);
        ink.Line(root + cable, root + way * 0.6f + cable, 0.035f * size, light);
        ink.Line(root + way * 0.5f - cable, root + way - cable, 0.026f * size, t.accentColor);
        for (float i : {0.2f, 0.4f, 0.6f, 0.8f}) {
            ink.Line(root + way * i - side * width, root + way * i + side * width, 0.013f * size, line);
        }
        Joint(ink, root, width + 0.035f * size, t.bodyColor, line);
    }

    Panel(ink, head, forward, up, {radius * (hound ? 1.15f : 1.04f), radius * 0.71f}, t.bodyColor, line);
    ink.Plate(head + y * 0.4f - x * 0.08f, forward, up, {0.82f * radius, 0.21f * radius}, 0.09f * radius, light);
    // Fill and line are both the dark colour here, which makes a recess for the eye slit.
    Panel(ink, head + x * 0.4f, forward, up, {0.6f * radius, 0.26f * radius}, line, line);
    // The slit rises or sinks with the look by at most 0.1 of the radius for an eye direction of
    // length 1. Its half height is 0.105, so it reaches 0.205 at most and stays within the
    // recess's 0.26.
    const Vector2 slit = head + x * 0.53f + up * (0.1f * radius * Dot(up, eye));
    ink.Plate(slit, forward, up, {0.35f * radius, 0.105f * radius}, 0.022f * size, t.eyeColor);
    ink.Disc(slit + eye * (0.1f * radius), 0.07f * radius, White, 10);
    ink.Line(head - x * 0.4f - y * 0.39f, head + x * 0.55f - y * 0.39f, 0.023f * size, neckColor);

    if (!hound) {
        const Vector2 antenna = head - x * 0.66f + y * 0.6f;
        ink.Line(antenna, antenna + y * 0.65f, 0.014f * size, light);
        ink.Disc(antenna + y * 0.65f, 0.032f * size, t.accentColor, 8);
        return;
    }
    // The roots lie 0.55 and 0.13 of the radius behind the head's centre, and both tips lean back
    // by a further 0.14.
    for (Vector2 ear : {Vector2(0, 0.85f), Vector2(0.42f, 0.67f)}) {   // place along the head, length
        const Vector2 root = head - x * (0.55f - ear.x) + y * 0.57f, tip = root + y * ear.y - x * 0.14f;
        ink.Line(root, tip, 0.055f * size, line);
        ink.Line(root, tip, 0.033f * size, t.bodyColor);
        ink.Disc(tip, 0.028f * size, t.eyeColor, 8);
    }
}

void MechSkinRenderer2D::DrawCannons(InkMesh2D& ink, const ProceduralCreature2D& creature, const CreatureAim2D* aim, Color line) {
    const CreatureTuning& t = *creature.tuning;
    if (!aim || t.cannonCount < 1) return;
    const float size = ink.DetailScale, thick = t.cannonThickness, length = t.cannonLength;
    const Color barrel = Lerp(t.bodyColor, line, 0.45f), light = Lerp(t.bodyColor, White, 0.4f);
    // Counted down so that cannon 0 is drawn last and lies in front.
    for (int i = t.cannonCount - 1; i >= 0; --i) {
        const CannonPose2D& cannon = aim->Cannons()[static_cast<size_t>(i)];
        const Vector2 muzzle = cannon.muzzle, forward = cannon.direction, side = forward.Perpendicular();
        if (t.showAimLaser && aim->HasAimTarget) ink.Line(muzzle, muzzle + forward * 12, 0.006f, t.eyeColor.WithAlpha(0.2f));

        // Recoil moves the breech back, while the pivot joint stays and the muzzle is taken as the
        // aim gives it. The barrel starts at 0.25 of the length, inside the housing that spans
        // -0.06 to 0.5, so no gap opens between them.
        const Vector2 breech = cannon.pivot - forward * (aim->Recoil * t.visualRecoil), root = breech + forward * (0.25f * length);
        Panel(ink, breech + forward * (0.22f * length), forward, side, {0.28f * length, 1.7f * thick}, barrel, line);
        ink.Line(root, muzzle, thick + 0.019f * size, line, false);
        // Set off by 0.3 of the thickness and 0.67 wide to each side, the light strip covers -0.37
        // to 0.97 and leaves the barrel's other side dark.
        ink.Line(root + side * (0.3f * thick), muzzle + side * (0.3f * thick), 0.67f * thick, light, false);
        Panel(ink, muzzle - forward * (0.035f * size), forward, side, {0.07f * size, 1.35f * thick}, barrel, line);
        ink.Line(muzzle - side * (0.76f * thick), muzzle + side * (0.76f * thick), 0.016f * size, t.eyeColor);
        Joint(ink, cannon.pivot, 1.6f * thick, t.bodyColor, line);

        const float flash = aim->Flash;
        // Below this the flash would be next to invisible. Above it, size and opacity shrink
        // together with the value: at 0.5 the flame is 0.215 of the size long and half
        // transparent.
        if (flash <= 0.01f) continue;
        const Vector2 wide = side * (0.13f * flash * size);
        ink.Triangle(muzzle + wide, muzzle + forward * (0.43f * flash * size), muzzle - wide, t.eyeColor.WithAlpha(flash));
        // Drawn with square ends, so no disc lies over the translucent streak a second time.
        ink.Line(aim->ShotStart(i), aim->ShotEnd(i), 0.017f * size * flash, t.eyeColor.WithAlpha(0.6f * flash), false);
    }
}
