/*
 * Simulates hanging ropes as chains of points in the object's own space and dresses them as
 * cables. ResetRope lays the points out; each frame LateUpdate follows the anchors, rests or
 * rebuilds if needed, lets free points lag behind a moving object and runs whole steps of
 * Simulate, after which Show copies the points to the line. A point's speed isn't stored: it is
 * the gap between positions and previous, so whatever moves one without the other changes the
 * speed. ConfigurableHangingCable writes its settings into the rope and line, and
 * MechCableAppearance fits width and pattern to the scale.
 */
#include "game/scenery/hanging/Rope2D.h"

#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Sight.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(Rope2D, StartPoint, EndPoint, PinEnd, StartAnchor, EndAnchor, AnchorMotionInfluence, AnchorTeleportDistance, Length, PointCount,
         ConstraintIterations, Damping, Gravity, ContactRadius, SimulationCamera, SimulationEnabled, SwayAcceleration, SwayFrequency, SwayPhase,
         TransformMotionInfluence, MaxTransformMotionPerFrame, ResetRope, BeginRetraction)
DESCRIBE_ENUM(ConfigurableHangingCable::AttachmentMode, OneEndFree, TwoEndsPinned)
DESCRIBE(ConfigurableHangingCable, Mode, StartPoint, EndPoint, Length, PointCount, ConstraintIterations, Damping, Gravity, CableMaterial, StartColor,
         EndColor, Width, CapVertices, CornerVertices, ObjectLayer, SortingLayerName, SortingOrder, SwayStrength, SwayFrequency, RandomizeSwayPhase,
         MountMotionInfluence, MaxMountMotionPerFrame, PlayEndEffect, EndEffect, EndEffectInterval, SimulationCamera, ApplySettingsAndReset)
DESCRIBE(MechCableAppearance, Width, TileLength)

static float LargerScale(const Object& object) {
    Vector3 scale = object.WorldScale();
    return std::max(std::fabs(scale.x), std::fabs(scale.y));
}

static Vector3 Unit(Vector3 v) {
    float length = v.Length();
    return length <= 1e-5f ? Vector3() : v / length;
}

// --- Building

void Rope2D::FollowAnchors() {
    if (StartAnchor) StartPoint = object->PointToLocal(StartAnchor->Position());
    if (EndAnchor) EndPoint = object->PointToLocal(EndAnchor->Position());
}

void Rope2D::ResetRope() {
    line = object->Get<LineRenderer>();
    PointCount = Clamp(PointCount, 4, 48);
    FollowAnchors();
    auto count = static_cast<size_t>(PointCount);
    positions.resize(count);
    previous.resize(count);
    Vector3 down(0, -1, 0);
    // With anchors the bow sags along world gravity turned into local space, so a tilted object
    // doesn't tilt it.
    if (HasAnchor() && Dot(Gravity, Gravity) > 1e-5f) down = Unit(object->ToLocal().Vector(Gravity));
    float total = std::max(PinEnd ? std::max(Length, Distance(StartPoint, EndPoint)) : Length, 0.01f);
    // With anchors Length stays as set, because their distance changes and would otherwise stretch
    // the rope for good.
    if (!HasAnchor()) Length = total;

    // Between two ends it hangs in a bow that is as long as the rope.
    auto place = [&](float sag) {
        float length = 0;
        for (size_t i = 0; i < count; ++i) {
            float way = static_cast<float>(i) / static_cast<float>(count - 1);
            positions[i] = Lerp(StartPoint, EndPoint, way) + down * (sag * std::sin(Pi * way));
            if (i > 0) length += Distance(positions[i], positions[i - 1]);
        }
        return length;
    };
    if (PinEnd) {
        // Halving finds the sag whose bow is as long as the rope. With ends 1 apart and a length
        // of 2, a sag of 1 gives about 2.3, too long, then 0.5 gives about 1.5, too short, and so
        // on; 16 rounds leave total / 65536 of doubt.
        float low = 0, high = total;
        for (int step = 0; step < 16; ++step) {
            float middle = (low + high) / 2;
            (place(middle) > total ? high : low) = middle;
        }
        place((low + high) / 2);
    } else {
        for (size_t i = 0; i < count; ++i) positions[i] = StartPoint - Vector3(0, Length * static_cast<float>(i) / static_cast<float>(count - 1), 0);
    }
    for (Vector3& point : positions) point.z = StartPoint.z;
    // Equal to positions means no speed.
    previous = positions;
    accumulator = 0;
    spacing = total / static_cast<float>(count - 1);
    lastPlace = object->ToWorld();
    hasTransformSample = true;
    Show();
    SampleAnchors();
    resetOnResume = false;
}

void Rope2D::Show() {
    if (!line) line = object->Get<LineRenderer>();
    line->worldSpace = false;
    line->points = positions;
}

Vector3 Rope2D::CurrentEndWorldPosition() const {
    if (!positions.empty()) return object->PointToWorld(positions.back());
    return object->PointToWorld(PinEnd ? EndPoint : StartPoint - Vector3(0, Length, 0));
}

void Rope2D::Start() {
    if (positions.empty()) ResetRope();
}

void Rope2D::Rest() {
    previous = positions;
    accumulator = 0;
    simulating = false;
}

void Rope2D::OnEnable() {
    // What the object did while disabled mustn't count as movement in CarryAlong.
    lastPlace = object->ToWorld();
    hasTransformSample = true;
    Rest();
    if (HasAnchor()) ResetRope();
}

void Rope2D::OnDisable() {
    Rest();
    hasTransformSample = false;
}

// --- Anchors and whatever carries it

void Rope2D::SampleAnchors() {
    lastStartWorld = object->PointToWorld(StartPoint);
    lastEndWorld = object->PointToWorld(EndPoint);
    lastScale = object->WorldScale();
    anchorSample = true;
}

bool Rope2D::AnchorsJumped() {
    if (!anchorSample) return true;
    Vector3 grown = object->WorldScale() - lastScale;
    // Another scale changes what the local lengths mean in the world, so a change beyond about
    // 0.001 builds the rope anew even where AnchorTeleportDistance is 0.
    if (Dot(grown, grown) > 1e-6f) return true;
    return AnchorTeleportDistance > 0 && (Distance(object->PointToWorld(StartPoint), lastStartWorld) > AnchorTeleportDistance ||
                                          Distance(object->PointToWorld(EndPoint), lastEndWorld) > AnchorTeleportDistance);
}

void Rope2D::PinEnds() {
    positions.front() = StartPoint;
    if (PinEnd) positions.back() = EndPoint;
}

static bool SamePlace(const Matrix& a, const Matrix& b) {
    auto same = [](Vector3 one, Vector3 other) {
        Vector3 d = one - other;
        return std::fabs(d.x) <= 1e-6f && std::fabs(d.y) <= 1e-6f && std::fabs(d.z) <= 1e-6f;
    };
    return same(a.right, b.right) && same(a.up, b.up) && same(a.forward, b.forward) && same(a.origin, b.origin);
}

// When its object moves, the free points stay behind by their share. Whether any did.
bool Rope2D::CarryAlong() {
    const Matrix now = object->ToWorld(), before = std::exchange(lastPlace, now);
    float share = Clamp01(HasAnchor() ? AnchorMotionInfluence : TransformMotionInfluence);
    if (!std::exchange(hasTransformSample, true) || share == 0 || SamePlace(now, before)) return false;
    Matrix toLocal = now.Inverse();
    float most = std::max(MaxTransformMotionPerFrame, 0.0f);
    bool moved = false;
    for (size_t i = 1; i < positions.size(); ++i) {
        if (Pinned(i)) continue;
        // Both get the shift, so that lagging behind adds hardly any speed of its own.
        for (Vector3* point : {&positions[i], &previous[i]}) {
            // Local points ride along with the object, so behind leads back to where the point was
            // in the world. If the object moves 1 to the right at a share of 0.85, the point ends
            // 0.15 to the right; for a move of 3 with a limit of 1, it ends 2.15 to the right.
            Vector3 place = now.Point(*point), behind = before.Point(*point) - place;
            float length = behind.Length();
            if (most > 0 && length > most) behind = behind * (most / length);
            if (Dot(behind, behind) <= 1e-8f) continue;
            *point = toLocal.Point(place + behind * share);
            point->z = StartPoint.z;
            moved = true;
        }
    }
    return moved;
}

// --- Seen or not

bool Rope2D::Seen() {
    Camera* camera = SimulationCamera ? SimulationCamera.get() : Camera::Main().get();
    if (!camera || !camera->ActiveAndEnabled() || !camera->layers.Has(object->layer) || !line || !line->Enabled()) return false;
    Bounds box = line->WorldBounds();
    // A resting rope's line may be far from where its anchors are now, so the anchors and a margin
    // from Length decide instead.
    if (HasAnchor()) {
        box = Bounds(object->PointToWorld(StartPoint), {});
        box.Include(object->PointToWorld(EndPoint));
        box.Grow(2 * Length * LargerScale(*object));
    }
    return Sight(*camera).Sees(box);
}

void Rope2D::LateUpdate() {
    if (positions.empty()) return;
    if (LargerScale(*object) < 1e-4f) {   // squashed to nothing, it would stay a knot
        if (simulating) Rest();
        resetOnResume = true;
        return;
    }
    if (HasAnchor()) FollowAnchors();
    float seconds = Time::Delta();
    if (!SimulationEnabled || seconds <= 0 || !Seen()) {
        if (simulating) Rest();
        if (HasAnchor()) resetOnResume = true;
        // Kept up to date while resting, so the rope isn't flung when it is seen again.
        lastPlace = object->ToWorld();
        hasTransformSample = true;
        return;
    }
    if (resetOnResume || (HasAnchor() && AnchorsJumped())) ResetRope();
    simulating = true;
    bool changed = CarryAlong();
    if (HasAnchor()) {
        PinEnds();
        // Moving ends can stretch the rope: when they are 3 apart with a Length of 2 and 18
        // points, spacing becomes 3 / 17 = 0.176.
        float length = PinEnd ? std::max(Length, Distance(StartPoint, EndPoint)) : std::max(Length, 0.0f);
        spacing = length / static_cast<float>(positions.size() - 1);
        SampleAnchors();
        changed = true;
    }
    // At most two steps a frame. A frame of 0.2 s keeps only 0.067 s, so the rope slows down for a
    // moment instead of piling up work.
    accumulator = std::min(accumulator + seconds, 2 * Step);
    for (; accumulator >= Step; accumulator -= Step) {
        Simulate();
        changed = true;
    }
    if (changed) Show();
}

// --- One step

void Rope2D::Simulate() {
    ++steps;
    constexpr float Squared = Step * Step;
    // Turned into local space, gravity keeps its world direction however the object is rotated;
    // times Step squared it is a distance per step.
    Vector3 push = object->ToLocal().Vector(Gravity) * Squared;
    if (SwayAcceleration > 0 && SwayFrequency > 0) {
        SwayPhase = Repeat(SwayPhase + 2 * Pi * SwayFrequency * Step, 2 * Pi);
        push.x += SwayAcceleration * std::sin(SwayPhase) * Squared;
    }
    for (size_t i = 1; i < positions.size(); ++i) {
        if (Pinned(i)) continue;
        // At 0.97 about 40% of the speed is left after the 30 steps of a second.
        Vector3 speed = (positions[i] - previous[i]) * Damping;
        float length = speed.Length();
        // What a jerk leaves behind carries a point on by two spacings a step at most.
        if (length > 2 * spacing) speed = speed * (2 * spacing / length);
        previous[i] = positions[i];
        positions[i] += speed + push;
        positions[i].z = StartPoint.z;
    }
    for (int pass = Clamp(ConstraintIterations, 2, 20); pass > 0; --pass) {
        PinEnds();
        for (size_t i = 0; i + 1 < positions.size(); ++i) {
            Vector3 way = positions[i + 1] - positions[i];
            float length = way.Length();
            if (length < 1e-5f) continue;
            // With a spacing of 0.1 a link of 0.12 is 0.02 too long: two free ends move 0.01 each,
            // while beside a pinned point the free one takes all 0.02. Mending one link disturbs
            // its neighbours, hence the passes.
            Vector3 wrong = way * ((length - spacing) / length);
            bool first = Pinned(i), second = Pinned(i + 1);
            if (first && !second) positions[i + 1] -= wrong;
            else if (second && !first) positions[i] += wrong;
            else if (!first) {
                positions[i] += wrong * 0.5f;
                positions[i + 1] -= wrong * 0.5f;
            }
        }
    }
    // Comes last, so that the links can't pull a point back into a collider within the same step.
    Touch();
}

void Rope2D::Touch() {
    if (interactors.empty()) return;
    float radius = ContactRadius * LargerScale(*object);
    const Matrix& toWorld = object->ToWorld();
    Matrix toLocal = toWorld.Inverse();
    bool told = false;
    for (const Ref<Collider>& collider : interactors) {
        if (!collider || !collider->ActiveAndEnabled() || collider->Trigger()) continue;
        Bounds around = collider->GetBounds();
        around.Grow(2 * radius);
        Vector3 low = around.Min(), high = around.Max();
        for (size_t i = 1; i < positions.size(); ++i) {
            if (Pinned(i)) continue;
            Vector3 world = toWorld.Point(positions[i]);
            if (world.x < low.x || world.x > high.x || world.y < low.y || world.y > high.y) continue;
            Vector2 nearest = collider->ClosestPoint(world), away = Vector2(world) - nearest;
            float distance = away.Length();
            if (distance >= radius) continue;
            // A point inside is its own nearest point and gives no direction, so it leaves through
            // the nearer side of the box, left or right.
            if (distance < 1e-5f) {
                world.x = world.x - low.x < high.x - world.x ? low.x : high.x;
            } else {
                // Out to radius from the nearest point: a gap of 0.02 with a radius of 0.035 is
                // stretched 1.75 times.
                Vector2 pushed = nearest + away * (radius / distance);
                world = {pushed.x, pushed.y, world.z};
            }
            positions[i] = toLocal.Point(world);
            positions[i].z = StartPoint.z;
            if (!std::exchange(told, true)) Contacted.RaiseGuarded(world);
        }
    }
}

void Rope2D::AddImpulse(Vector3 worldPoint, Vector2 velocity, float radius) {
    // A resting rope keeps previous equal to positions, so kicks are dropped.
    if (radius <= 0 || !simulating) return;
    Vector3 local = object->ToLocal().Vector(velocity) * Step;
    for (size_t i = 1; i < positions.size(); ++i) {
        // Pulling previous back is what adds speed: a velocity of 3 at scale 1 shifts it by 0.1,
        // the way of one step.
        if (!Pinned(i) && Distance(object->PointToWorld(positions[i]), worldPoint) < radius) previous[i] -= local;
    }
}

// --- Drawing it in

void Rope2D::BeginRetraction() {
    if (positions.empty()) ResetRope();
    // Stays off until it is set again, as ApplySettingsAndReset does; otherwise LateUpdate would
    // move the points between two calls of SetRetractionProgress.
    SimulationEnabled = false;
    Rest();
    retractionStart = positions;
}

void Rope2D::SetRetractionProgress(float progress) {
    // Does nothing without BeginRetraction, or if a reset has since changed the number of points.
    if (positions.empty() || retractionStart.size() != positions.size()) return;
    float way = SmoothStep(0, 1, progress);
    // Measured from retractionStart and not from the last call, so progress may also run
    // backwards.
    for (size_t i = 0; i < positions.size(); ++i) previous[i] = positions[i] = retractionStart[i] + (StartPoint - retractionStart[i]) * way;
    Show();
}

// --- Cables

void ConfigurableHangingCable::OnCreate() {
    rope = object->Get<Rope2D>();
    line = object->Get<LineRenderer>();
}

Vector3 ConfigurableHangingCable::CurrentFreeEndWorldPosition() const {
    return rope ? rope->CurrentEndWorldPosition() : object->PointToWorld(StartPoint - Vector3(0, Length, 0));
}

void ConfigurableHangingCable::Normalise() {
    Length = std::max(Length, 0.05f);
    Width = std::max(Width, 0.001f);
    ObjectLayer = Clamp(ObjectLayer, 0, 31);
    PointCount = Clamp(PointCount, 4, 32);
    ConstraintIterations = Clamp(ConstraintIterations, 2, 12);
    MountMotionInfluence = Clamp01(MountMotionInfluence);
    for (float* value : {&MaxMountMotionPerFrame, &SwayStrength, &SwayFrequency}) *value = std::max(*value, 0.0f);
    // An interval given the wrong way round is put in order: {1.2, 0.6} becomes {0.6, 1.2}, and
    // {0, 0} becomes {0.05, 0.05}.
    float least = std::max(std::min(EndEffectInterval.x, EndEffectInterval.y), 0.05f);
    EndEffectInterval = {least, std::max({least, EndEffectInterval.x, EndEffectInterval.y})};
}

void ConfigurableHangingCable::ApplySettingsAndReset() {
    if (!rope || !line) OnCreate();
    Normalise();
    object->layer = ObjectLayer;
    line->worldSpace = false;
    if (CableMaterial) line->material = CableMaterial;
    line->SetColors(StartColor, EndColor);
    line->look.startWidth = line->look.endWidth = 1;
    line->look.widthMultiplier = Width;
    line->look.capVertices = CapVertices;
    line->look.cornerVertices = CornerVertices;
    line->sortingLayer = SortingLayerName.empty() ? SortingLayer() : SortingLayer(SortingLayerName);
    line->order = SortingOrder;

    // ResetRope builds from these, so they come first. It may raise the rope's own Length, while
    // the cable's stays as set.
    rope->StartPoint = StartPoint;
    rope->EndPoint = EndPoint;
    rope->PinEnd = Mode == AttachmentMode::TwoEndsPinned;
    rope->Length = Length;
    rope->PointCount = PointCount;
    rope->ConstraintIterations = ConstraintIterations;
    rope->Damping = Damping;
    rope->Gravity = Gravity;
    rope->SimulationCamera = SimulationCamera;
    rope->TransformMotionInfluence = MountMotionInfluence;
    rope->MaxTransformMotionPerFrame = MaxMountMotionPerFrame;
    rope->ResetRope();
    rope->SwayAcceleration = SwayStrength;
    rope->SwayFrequency = SwayFrequency;
    rope->SimulationEnabled = true;
    // So that cables side by side don't swing in step.
    rope->SwayPhase = RandomizeSwayPhase ? Random::Range(0.0f, 2 * Pi) : 0;
    RollNextEffect();
    if (EndEffect) EndEffect->Reset();
}

void ConfigurableHangingCable::RollNextEffect() { nextEffect = Random::Range(EndEffectInterval.x, EndEffectInterval.y); }

void ConfigurableHangingCable::Update() {
    // The countdown stands still while the rope rests, so no effect plays at an unseen cable.
    if (!PlayEndEffect || Mode != AttachmentMode::OneEndFree || !EndEffect || !rope || !rope->IsSimulating()) return;
    nextEffect -= Time::Delta();
    if (nextEffect > 0) return;
    EndEffect->RozwalTo(rope->CurrentEndWorldPosition());
    RollNextEffect();
}

void ConfigurableHangingCable::OnDisable() {
    RollNextEffect();
    if (EndEffect) EndEffect->Reset();
}

void MechCableAppearance::OnEnable() {
    if (!line) line = object->Get<LineRenderer>();
    // The floor keeps textureScale finite. At scale 2 the default values give a width of 0.13 and
    // 1 / 0.52 = 1.92 for the pattern.
    float scale = std::max(LargerScale(*object), 0.0001f);
    line->look.widthMultiplier = scale * Width;
    line->look.textureMode = Ribbon::TextureMode::Repeated;
    line->look.textureScale = 1 / (scale * TileLength);
}
