/*
 * Draws and moves the surroundings of the sample creatures. The ground is built once from its
 * collider's outline, as filled soil, then moss on the upper edges, then a line around it all. The
 * shuttle works out its place from the time passed, flashes live on their own until they have
 * faded, and puffs turn creature signals into such flashes. The camera collects its targets once,
 * at the start.
 */
#include "game/creatures2d/samples/SampleStage.h"

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

DESCRIBE(SampleGround, soil, moss)
DESCRIBE(SampleShuttle, way, seconds)
DESCRIBE(SampleFlash, seconds, growth)
DESCRIBE_FROM(SamplePuff, CreatureFeedbackReceiver2D, sprite, size, aimed)
DESCRIBE(SampleCamera)

// --- Ground -----------------------------------------------------------------------------------------------------------

void SampleGround::Start() {
    std::vector<Vector2> outline = object->Get<PolygonCollider>()->Points();
    float area = 0;
    // The sum is twice the signed area, negative for a clockwise outline. Everything below needs
    // it counter-clockwise, or moss and line would go to the wrong side of the edges.
    for (size_t i = 0; i < outline.size(); ++i) area += Cross(outline[i], outline[(i + 1) % outline.size()]);
    if (area < 0) std::reverse(outline.begin(), outline.end());
    auto at = [&](size_t i) { return object->PointToWorld(outline[i % outline.size()]).XY(); };

    // Drawn once: the mesh moves with the object.
    drawing = std::make_unique<InkMesh2D>(object, nullptr, -10);
    InkMesh2D& ink = *drawing;
    ink.Begin();
    for (const Convex& piece : CutConvex(outline)) {
        // A fan around the first point, 3 triangles for 5 points. It only fills convex pieces
        // properly, hence the cutting.
        for (int i = 2; i < piece.count; ++i) {
            ink.Triangle(object->PointToWorld(piece.points[0]), object->PointToWorld(piece.points[i - 1]),
                         object->PointToWorld(piece.points[i]), soil);
        }
    }
    constexpr float Thick = 0.16f, Line = 0.035f;
    const Color line = Color::Hex(0x241a3d);
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vector2 from = at(i), to = at(i + 1), up = (from - to).Normalized().Perpendicular();   // the ground lies below it
        // The normal's height is the cosine of the slope, so edges steeper than 60 degrees and
        // undersides stay bare.
        if (up.y < 0.5f) continue;
        // The dark band is 0.23 deep and the moss over it 0.16, which leaves a dark rim of 0.07
        // below the moss.
        ink.Quad(from, to, to - up * (Thick + 2 * Line), from - up * (Thick + 2 * Line), line);
        ink.Quad(from, to, to - up * Thick, from - up * Thick, moss);
    }
    for (size_t i = 0; i < outline.size(); ++i) {
        // Moved inwards by 0.035, to the ground's side of the edge.
        const Vector2 from = at(i), to = at(i + 1), in = (to - from).Normalized().Perpendicular() * Line;
        ink.Line(from + in, to + in, Line, line);
    }
    ink.Finish();
}

void SampleShuttle::Start() { start = object->Get<Body>()->Position(); }

void SampleShuttle::PhysicsStep() {
    time += Time::FixedStep();
    // With 4 seconds for one way it is at the far end after 4, halfway back after 6 and home after
    // 8, slowing down towards both ends. The seconds must not be 0.
    const float there = SmoothStep(0, 1, PingPong(time / seconds, 1));
    object->Get<Body>()->MoveTo(start + way * there);
}

// --- Dust and flashes -------------------------------------------------------------------------------------------------

void SampleFlash::Show(const std::string& sprite, Vector2 at, float size, float angle) {
    Ref<Object> flash = Object::Create(sprite);
    flash->SetPose(at, Quaternion::AroundZ(angle));
    flash->SetLocalScale(size);
    Ref<SpriteRenderer> picture = flash->Add<SpriteRenderer>();
    picture->sprite = Sprite::Load(sprite);
    picture->order = 20;
    // Update() scales from this size; the scale set above holds until it first runs.
    flash->Add<SampleFlash>()->size = size;
}

void SampleFlash::Update() {
    age += Time::Delta();
    const float t = age / seconds;
    object->SetLocalScale(size * Lerp(1, growth, t));
    // Fades late: at half its time the picture still has 0.75 of its opacity, at 1.3 times its
    // size.
    object->Get<SpriteRenderer>()->color.a = 1 - t * t;
    if (t >= 1) Destroy(Ref<Object>(object));
}

void SamplePuff::Play(const CreatureSignal2D& signal) {
    // The limits keep weak signals visible and strong ones modest: a size of 0.5 becomes 0.25 to
    // 0.75.
    SampleFlash::Show(sprite, signal.position, size * Clamp(signal.intensity, 0.5f, 1.5f), aimed ? AngleOf(signal.direction) : 0);
}

void SampleCamera::Start() {
    Ref<CameraRig> rig = object->Get<CameraRig>();
    for (const Ref<ProceduralCreature2D>& creature : FindAll<ProceduralCreature2D>()) rig->AddTarget(creature->Rear->object, 1, 0);
    // Has to follow the loop, as it needs the targets added there.
    rig->CentreOnTargets();
}
