/*
 * Draws a creature as an ink mesh built anew each frame, and simulates its tail in the physics
 * step. Physics moves the chain, and drawing blends its last two states by the step fraction, so
 * the tail moves smoothly between steps. The head comes from the aim component, the legs from the
 * sampled leg pose, and the body from its two rendered halves. Mechs go to their own renderer.
 * When the rig draws sprites the mesh is hidden, but the tail goes on being simulated.
 */
#include "game/creatures2d/look/CreatureSkin2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/Material.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"
#include "game/creatures2d/look/InkMesh2D.h"
#include "game/creatures2d/look/MechSkinRenderer2D.h"

DESCRIBE(CreatureSkin2D, ResetDynamics)

struct CreatureSkin2D::Pencil {
    // These are references, so a Pencil must not outlive the LateUpdate call that makes it.
    InkMesh2D& ink;
    const CreatureTuning& t;
    float s, alpha;             // size; how far between the last two physics steps
    Vector2 axis, up;
    Color shade;                // of what lies farther away
    float radius, headRadius;
};

CreatureSkin2D::CreatureSkin2D() = default;
CreatureSkin2D::~CreatureSkin2D() = default;

bool CreatureSkin2D::DrawsSprites() const { return visualRig && visualRig->renderMode == CreatureRigRenderMode2D::Sprites; }
// Reads the length from the tuning, so a tail can be switched off without destroying the chain.
// The creature must be set once a tail exists.
bool CreatureSkin2D::HasTail() const { return tail && creature->tuning->tailLength > 0.01f; }

void CreatureSkin2D::Initialize(Ref<ProceduralCreature2D> owner, Ref<Material> material) {
    creature = owner;
    aim = owner->Aim;
    visualRig = object->Get<CreatureVisualRig2D>();
    skinMaterial = material;
    // Skipped in sprite mode; LateUpdate makes the mesh later if the mode changes.
    if (!ink && !DrawsSprites()) ink = std::make_unique<InkMesh2D>(object, skinMaterial, 30);
    ResetDynamics();
}

void CreatureSkin2D::ResetDynamics() {
    if (!creature || !creature->Ready) return;
    // Has to come before the chain is built, because TailRoot and the chain's direction both use
    // the blend.
    facingBlend = creature->Facing;
    if (aim) aim->ResetPose();
    const CreatureTuning& t = *creature->tuning;
    tail = std::make_unique<SoftChain2D>(t.tailSegments, TailRoot(false), -creature->Axis() * facingBlend, t.tailLength);
    tailRender.assign(tail->points.begin(), tail->points.end());
}

Vector2 CreatureSkin2D::TailRoot(bool visual) const {
    const Vector2 axis = visual ? creature->VisualAxis() : creature->Axis();
    const Vector2 center = visual ? creature->VisualPosition() : creature->Position();
    // Half a body length behind the centre. During a turn the blend passes through 0, so the root
    // slides through the body instead of jumping to the other end.
    return center - axis * (facingBlend * creature->tuning->bodyLength * 0.5f) + axis.Perpendicular() * (creature->SizeScale() * 0.04f);
}

// Segment i joins points i and i + 1, so a chain of 8 points has the indices 0 to 6. On failure
// both ends are zero.
bool CreatureSkin2D::TryGetTailSegment(int index, float alpha, Vector2& a, Vector2& b) const {
    a = b = {};
    if (!creature || !creature->Ready || !HasTail() || index < 0 || index >= tail->Count() - 1) return false;
    auto pointAt = [&](int i) { return Lerp(tail->before[static_cast<size_t>(i)], tail->points[static_cast<size_t>(i)], alpha); };
    // DrawTail replaces the first point in the same way, so this segment starts where the drawn
    // tail does.
    a = index == 0 ? TailRoot(true) : pointAt(index);
    b = pointAt(index + 1);
    return true;
}

void CreatureSkin2D::PhysicsStep() {
    if (!creature || !creature->Ready) return;
    // A changed segment count calls for a new chain, because Step keeps the number of points it
    // finds.
    if (!tail || tail->Count() != creature->tuning->tailSegments) ResetDynamics();
    const float dt = Time::FixedStep();
    // Runs even without a tail, because the feelers lean by this value too.
    facingBlend = MoveTowards(facingBlend, creature->Facing, 7 * dt);
    if (!HasTail()) return;
    // Backwards with a little lift. On a level body the tail rises about 19 degrees in flight and
    // about 3 on the ground.
    const Vector2 direction = Vector2(0, creature->Flying ? 0.35f : 0.05f) - creature->Axis() * facingBlend;
    tail->Step(TailRoot(false), direction, creature->tuning->tailLength, dt, creature.get());
}

void CreatureSkin2D::OnDisable() {
    // The mesh is kept, and LateUpdate shows it again.
    if (ink) ink->SetVisible(false);
}

void CreatureSkin2D::LateUpdate() {
    if (!creature || !creature->Ready) return;
    if (DrawsSprites()) {
        if (ink) ink->SetVisible(false);
        return;
    }
    if (!ink) ink = std::make_unique<InkMesh2D>(object, skinMaterial, 30);
    ink->SetVisible(true);
    if (!tail || tail->Count() != creature->tuning->tailSegments) ResetDynamics();

    const CreatureTuning& t = *creature->tuning;
    const Vector2 axis = creature->VisualAxis();
    ink->DetailScale = creature->SizeScale();
    ink->Begin();
    // The legs, the tail and the debug marks share this one step fraction, so they show the same
    // moment.
    const Pencil p{*ink, t, creature->SizeScale(), CreatureMath2D::StepFraction(), axis, axis.Perpendicular(),
                   Lerp(t.bodyColor, outline, 0.34f), t.bodyRadius, t.bodyRadius * t.headScale};
    if (t.IsMech()) MechSkinRenderer2D::Draw(*ink, *creature, aim.get(), p.alpha, outline);
    else DrawOrganic(p);
    // Goes into the same mesh, so it must come before Finish.
    if (creature->debugDraw) DrawDebug(p.alpha);
    ink->Finish();
}

void CreatureSkin2D::DrawOrganic(const Pencil& p) {
    // The order is the layering, from the far side to the near one: the far legs go behind the
    // body, the near legs in front of it. Within a part the wider outline comes first and the fill
    // covers its middle.
    if (HasTail()) DrawTail(p);
    DrawLegs(p, false, p.shade);
    if (p.t.canFly) DrawWings(p);
    DrawBody(p);
    DrawHead(p);
    DrawLegs(p, true, p.t.bodyColor);
    MechSkinRenderer2D::DrawCannons(p.ink, *creature, aim.get(), outline);
}

void CreatureSkin2D::DrawTail(const Pencil& p) {
    for (size_t i = 0; i < tailRender.size(); ++i) tailRender[i] = Lerp(tail->before[i], tail->points[i], p.alpha);
    // The chain's root follows the simulated body; this one follows the rendered body, so the tail
    // doesn't come loose from it.
    tailRender[0] = TailRoot(true);
    p.ink.Ribbon(tailRender, p.radius * 0.68f + p.s * 0.023f, p.s * 0.025f, outline);
    p.ink.Ribbon(tailRender, p.radius * 0.68f, p.s * 0.008f, p.shade);
    // A spot on every third point, leaving out the tip: 10 points give spots at 2, 5 and 8, with
    // radii falling from 0.039 to 0.021 of the size.
    for (size_t i = 2; i + 1 < tailRender.size(); i += 3) {
        const float along = static_cast<float>(i) / static_cast<float>(tailRender.size());
        p.ink.Disc(tailRender[i] + p.up * (p.s * 0.035f), p.s * (0.045f - 0.03f * along), p.t.accentColor, 10);
    }
}

void CreatureSkin2D::DrawLegs(const Pencil& p, bool near, Color fill) const {
    // Far legs are 12 percent thinner, which adds depth to their darker colour.
    const float s = p.s, w = s * 0.036f * p.t.legThickness * (near ? 1 : 0.88f);
    for (const ProceduralLeg2D& leg : creature->Legs) {
        if ((leg.side > 0) != near) continue;
        // The names bind by position, so they must follow the order of the fields in
        // CreatureLegPose2D.
        const auto [hip, knee, ankle, contact, normal] = CreatureLegPose2D::Sample(*creature, leg, p.alpha, true);
        p.ink.Taper(hip, knee, 1.3f * w + s * 0.018f, w + s * 0.018f, outline);
        p.ink.Taper(knee, ankle, w + 0.016f, 0.58f * w + s * 0.016f, outline);
        p.ink.Taper(hip, knee, 1.3f * w, w, fill);
        p.ink.Taper(knee, ankle, w, 0.58f * w, fill);
        p.ink.Disc(knee, 1.3f * w, Lerp(fill, p.t.accentColor, 0.6f), 12);
        const Vector2 toe = ankle + Vector2(creature->Facing * 0.12f, -0.006f) * s;
        p.ink.Line(ankle, toe, 0.72f * w + s * 0.014f, outline);
        p.ink.Line(ankle, toe, 0.62f * w, fill);
    }
}

void CreatureSkin2D::DrawWings(const Pencil& p) const {
    // Folded wings keep 0.12 of the spread: they swing by about 3 degrees instead of 28, and their
    // ribs shrink from 1.06 to about 0.27 of the size.
    const float s = p.s, spread = creature->Flying ? 1 : 0.12f;
    const float angle = AngleOf(p.axis) + std::sin(Time::Now() * 58) * spread * 28;
    const Color accent = p.t.accentColor, membrane = Lerp(accent, Color::White, 0.4f).WithAlpha(0.43f);
    for (Vector2 wing : {Vector2(-0.18f, 45), Vector2(0.12f, 118)}) {   // place along the body, angle
        const Vector2 root = creature->VisualPosition() + p.axis * (wing.x * s) + p.up * (0.6f * p.radius);
        const Vector2 direction = Direction(angle + wing.y);
        p.ink.Ellipse(root + direction * ((0.48f * spread + 0.12f) * s),
                      {(0.6f * spread + 0.12f) * s, (0.12f * spread + 0.035f) * s}, angle + wing.y, membrane, 20);
        p.ink.Line(root, root + direction * ((0.9f * spread + 0.16f) * s), s * 0.012f, accent);
    }
}

void CreatureSkin2D::DrawBody(const Pencil& p) const {
    // Swells and shrinks the body by 1.8 percent about every 2.7 seconds. The outline leaves it
    // out and stays still.
    const float r = p.radius, s = p.s, breath = 1 + 0.018f * std::sin(Time::Now() * 2.3f + static_cast<float>(p.t.seed));
    const Vector2 rear = creature->Rear->RenderedPosition(), front = creature->Front->RenderedPosition(), up = p.up;
    p.ink.Taper(rear, front, r * 1.05f + s * 0.027f, r * 0.92f + s * 0.027f, outline);
    p.ink.Taper(rear, front, breath * r * 1.05f, breath * r * 0.92f, p.t.bodyColor);
    p.ink.Taper(rear - up * (0.3f * r), front - up * (0.3f * r), 0.55f * r, 0.48f * r, p.shade);
    p.ink.Taper(rear + up * (0.54f * r), front + up * (0.48f * r), 0.19f * r, 0.13f * r, p.t.accentColor);
    // The plates below belong to this species alone.
    if (p.t.species != CreatureSpecies::PebbleCrawler) return;
    const float angle = AngleOf(p.axis);
    for (float i : {0.0f, 1.0f, 2.0f, 3.0f}) {   // shell plates
        // The plates sit at 0, 1/3, 2/3 and 1 of the way from rear to front, each with 10 percent
        // more accent colour than the one before.
        const Vector2 center = Lerp(rear, front, i / 3) + up * (0.35f * r);
        p.ink.Ellipse(center, {0.63f * r, 0.92f * r}, angle, outline, 18);
        p.ink.Ellipse(center + up * (s * 0.025f), {0.55f * r, 0.81f * r}, angle, Lerp(p.t.bodyColor, p.t.accentColor, 0.1f * i), 18);
    }
}

void CreatureSkin2D::DrawHead(const Pencil& p) const {
    const float s = p.s, r = p.headRadius;
    // Without an aim component the head takes its place from the tuning and looks straight ahead.
    const Vector2 forward = aim ? aim->HeadForward : p.axis * creature->Facing, up = aim ? aim->HeadUp : p.up;
    const Vector2 neck = aim ? aim->NeckRoot : creature->VisualPosition();
    const Vector2 head = aim ? aim->HeadPosition
                             : CreatureAim2D::OffsetPoint(creature->VisualPosition(), p.axis, creature->Facing, p.t.bodyLength,
                                                          p.t.bodyRadius, p.t.headOffset);
    const float angle = AngleOf(forward);
    if (p.t.showNeck) {
        const float width = p.radius * p.t.neckThickness;
        p.ink.Taper(neck, head, width + s * 0.022f, r * 0.73f + s * 0.022f, outline);
        p.ink.Taper(neck, head, width, r * 0.73f, p.t.bodyColor);
    }
    p.ink.Ellipse(head, {1.05f * r, 0.83f * r}, angle, outline, 20);
    p.ink.Ellipse(head + up * (s * 0.01f), {0.98f * r, 0.77f * r}, angle, p.t.bodyColor, 20);

    // Runs from 0 to 4.7 seconds and starts over; the eye is shut for the last 0.14. A seed of 10
    // shifts the blink by 1.7 seconds.
    const float blink = Repeat(Time::Now() + 0.17f * static_cast<float>(p.t.seed), 4.7f);
    const float open = blink > 4.56f ? s * 0.016f : 0.25f * r;
    const Vector2 eye = head + forward * (0.4f * r) + up * (0.28f * r);
    // The outline keeps a margin around the opening, so a shut eye still shows as a dark line.
    p.ink.Ellipse(eye, {0.24f * r, open + s * 0.016f}, angle, outline, 14);
    p.ink.Ellipse(eye, {0.17f * r, open}, angle, p.t.eyeColor, 14);
    const Vector2 pupil = eye + (aim ? aim->EyeDirection : forward) * (0.085f * r);
    p.ink.Disc(pupil, 0.068f * r, outline, 10);
    // The highlight is offset by the head's own directions, so it stays on the same side of the
    // pupil wherever the eye looks.
    p.ink.Disc(pupil + up * (s * 0.018f) - forward * (s * 0.008f), 0.043f * r, Color::White, 8);
    // Multiplying by Facing undoes the flip of the head. The feelers apply facingBlend themselves,
    // so they swing over gradually in a turn instead of snapping.
    DrawFeelers(p, head, forward * creature->Facing, up);
}

void CreatureSkin2D::DrawFeelers(const Pencil& p, Vector2 head, Vector2 x, Vector2 up) const {
    const float s = p.s;
    const float length = s * (p.t.canFly ? 0.65f : p.t.species == CreatureSpecies::ReedStrider ? 0.45f : 0.23f);
    const int count = p.t.species == CreatureSpecies::PebbleCrawler ? 1 : 2;
    for (int i = 0; i < count; ++i) {
        const float n = static_cast<float>(i), sway = 0.038f * s * std::sin(Time::Now() * 3.2f + n);
        // The second feeler starts 0.13 of the size away from the first, and its sway runs one
        // radian ahead.
        const Vector2 root = head + up * (0.65f * p.headRadius) - x * (0.13f * n * s);
        const Vector2 middle = root + up * (0.5f * length) - x * (facingBlend * 0.25f * length);
        // The tip trails behind the motion: at a speed of 4 along x it is set back by 0.1,
        // whatever the creature's size.
        const Vector2 tip = root + up * length - x * (facingBlend * 0.4f * length) + x * (sway - 0.025f * creature->Velocity().x);
        p.ink.Line(root, middle, s * 0.025f, outline);
        p.ink.Line(middle, tip, s * 0.017f, outline);
        p.ink.Line(root, middle, s * 0.012f, p.t.accentColor);
        p.ink.Line(middle, tip, s * 0.007f, p.t.accentColor);
        if (!p.t.canFly) continue;
        p.ink.Disc(tip, 0.16f * s, p.t.eyeColor.WithAlpha(0.09f), 18);   // a small lantern
        // The three discs get smaller and more opaque, which makes a glow around a solid core.
        p.ink.Disc(tip, 0.1f * s, p.t.eyeColor.WithAlpha(0.19f), 16);
        p.ink.Disc(tip, 0.043f * s, p.t.eyeColor, 14);
    }
}

void CreatureSkin2D::DrawDebug(float alpha) const {
    const float s = creature->SizeScale();
    const Color cyan(0, 1, 1);
    const Vector2 rear = creature->Rear->RenderedPosition(), front = creature->Front->RenderedPosition();
    ink->Line(rear, front, s * 0.011f, cyan);
    for (Vector2 chunk : {rear, front}) ink->Disc(chunk, s * 0.055f, cyan, 14);
    for (const ProceduralLeg2D& leg : creature->Legs) {
        const Vector2 foot = creature->RenderFoot(leg, alpha);
        const bool planted = leg.phase == FootPhase::Planted;
        ink->Disc(foot, 0.06f, planted ? Color::Green : Color::Yellow, 14);
        // Shows the force of a planted foot as a line, 1.4 units long for a force of 100.
        if (planted) ink->Line(foot, foot + leg.force * 0.014f, s * 0.014f, Color::Yellow);
    }
    // The marks below are read from the aim component.
    if (!aim) return;
    ink->Disc(aim->NeckRoot, s * 0.04f, cyan, 14);
    if (aim->HasLookTarget) ink->Line(aim->HeadPosition, aim->LookPoint, 0.007f, Color(0.4f, 1, 0.7f, 0.45f));
}
