/*
 * Builds a body of two chunks on a joint and, once per physics step, turns the stored command into
 * forces on them. Initialize() has to make the chunks first; Ready tells the other methods whether
 * they exist. A step settles size, tuning and timers, decides on flight, updates the feet, and
 * then drives the body by exactly one of flight, support or unsupported drive before it corrects
 * the tilt. The timers in gait link these stages: a jump, a takeoff or a resize sets them, and
 * later steps hold back feet, legs or landing until they run out. With the motor off the step ends
 * early, and only the corpse pose or limp legs go on.
 */
#include "game/creatures2d/body/ProceduralCreature2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureCorpsePose2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureSkin2D.h"
#include "game/creatures2d/motion/CreatureFlightMotion2D.h"

DESCRIBE(ProceduralCreature2D, profile, material, sizeScale, massScaleMode, tuning, groundMask, debugDraw, Respawn, SetSize,
         SetFacing, SetMotorEnabled, SetFlight)
DESCRIBE(CreatureChunk2D, owner)

namespace {

constexpr Vector2 Up{0, 1};
constexpr float LivingFriction = 0.12f, DeadFriction = 1;   // legs carry the living, corpses drag

// A companion that is present but switched off counts as missing here, so callers fall back to
// their neutral value.
template <class T>
bool Works(const Ref<T>& companion) {
    return companion && companion->ActiveAndEnabled();
}

// Chunks within 0.01 of each other give no usable direction, so the axis then falls back to
// pointing right instead of normalizing a vector near zero.
Vector2 AxisBetween(Vector2 rear, Vector2 front) {
    Vector2 way = front - rear;
    return way.LengthSquared() <= 0.0001f ? Vector2(1, 0) : way.Normalized();
}

}

// --- What it is and where ---------------------------------------------------------------------------------------------

Vector2 ProceduralCreature2D::Position() const {
    // The object itself stays put once the body is made, so its own position only serves until the
    // chunks exist.
    return Ready ? (Rear->Position() + Front->Position()) * 0.5f : object->Position().XY();
}

Vector2 ProceduralCreature2D::VisualPosition() const {
    return Ready ? (Rear->RenderedPosition() + Front->RenderedPosition()) * 0.5f : object->Position().XY();
}

// Unlike Position() this has no fallback: the chunks must exist.
Vector2 ProceduralCreature2D::Axis() const { return AxisBetween(Rear->Position(), Front->Position()); }

Vector2 ProceduralCreature2D::VisualAxis() const {
    return AxisBetween(Rear->RenderedPosition(), Front->RenderedPosition());
}

Vector2 ProceduralCreature2D::Velocity() const {
    return Ready ? (Rear->Velocity() + Front->Velocity()) * 0.5f : Vector2();
}

float ProceduralCreature2D::SizeScale() const {
    return Ready ? tuning->UnitScale() : CreatureScaleUtility2D::ValidScale(sizeScale);
}

bool ProceduralCreature2D::NaturalFlight() const { return Works(FlightMotion); }
// 1 leaves forces unchanged, so a creature without a working receiver moves at full strength.
float ProceduralCreature2D::DriveFactor() const { return Works(Impacts) ? Impacts->DriveFactor() : 1; }
float ProceduralCreature2D::StabilityFactor() const { return Works(Impacts) ? Impacts->StabilityFactor() : 1; }

// --- Making it --------------------------------------------------------------------------------------------------------

void ProceduralCreature2D::OnEnable() {
    // Switching the component off and on again keeps the body that was already made.
    if (Ready) return;
    if (profile) Initialize(profile->tuning.get());
    else if (tuning) Initialize(tuning.get());
    else {
        CreatureTuning preset = CreatureTuning::Preset(CreatureSpecies::MossRunner);
        Initialize(&preset);
    }
}

CreatureTuning ProceduralCreature2D::AuthoringTuning() const {
    // Once the body exists the profile no longer counts, because the body's own tuning may have
    // been changed since.
    CreatureTuning source = !Ready && profile ? *profile->tuning
                            : tuning          ? *tuning
                                              : CreatureTuning::Preset(CreatureSpecies::MossRunner);
    return CreatureScaleUtility2D::Rescale(source, sizeScale, massScaleMode);
}

void ProceduralCreature2D::Initialize(const CreatureTuning* source) {
    if (!source) throw std::invalid_argument("source");
    // The source may be this body's own tuning: the rescaled copy is finished before the old one
    // is replaced. Working on a copy also keeps later changes out of a shared profile.
    tuning = CreatureScaleUtility2D::Rescale(*source, sizeScale, massScaleMode).Copy();
    if (Ready) {
        ApplyShape();
        RebuildLegs();
        if (FlightMotion) FlightMotion->ResetState();
        return;
    }
    // Takes back the mode and size that the rescaling settled on, so that SizeIsCurrent() finds no
    // difference in the first step and causes no needless resize.
    massScaleMode = static_cast<CreatureMassScaleMode2D>(tuning->massScalePower);
    sizeScale = tuning->UnitScale();
    RefreshImpactBinding();
    RefreshFlightMotionBinding();
    RefreshCorpseBinding();
    appliedGroundMask = groundMask;
    filter = ContactFilter(groundMask, false);

    // It starts level, the front to the right.
    const float half = tuning->bodyLength / 2;
    // With a bodyLength of 1.2 the chunks start 0.6 to the left and 0.6 to the right of the
    // object.
    Rear = MakeChunk("Body A", -half, rearCollider);
    Front = MakeChunk("Body B", half, frontCollider);
    joint = Front->object->Add<DistanceJoint>();
    joint->connected = Rear;
    // The distance must come from the tuning, not from where the chunks happen to be, since
    // ApplyShape() changes it later.
    joint->automaticDistance = false;
    joint->distance = tuning->bodyLength;
    // The circles may overlap: with a bodyRadius of 0.5 they reach 0.5 and 0.43, so any bodyLength
    // below 0.93 would have the contact push against the joint.
    Physics::Ignore(*rearCollider, *frontCollider);

    // From here on Position() and its kin read the chunks, which the legs, the aim and the skin
    // are then set up on.
    Ready = true;
    ApplyShape();
    RebuildLegs();

    Aim = object->GetOrAdd<CreatureAim2D>();
    Aim->Initialize(this);
    object->GetOrAdd<CreatureSkin2D>()->Initialize(this, material);
}

Ref<Body> ProceduralCreature2D::MakeChunk(const char* name, float x, Ref<CircleCollider>& collider) {
    Ref<Object> chunk = Object::Create(name, object);
    chunk->layer = object->layer;
    chunk->SetPosition(object->Position() + Vector2(x, 0));
    // This mark is what CreatureChunk2D::IsOn() looks for to tell a creature's body from other
    // bodies.
    chunk->Add<CreatureChunk2D>()->owner = this;
    collider = chunk->Add<CircleCollider>();
    collider->SetFriction(LivingFriction);
    collider->SetBounce(0);
    Ref<Body> body = chunk->Add<Body>();
    body->continuous = true;
    // The chunks themselves don't turn. The tilt of the creature is the line between them, which
    // ApplyBodyPose() steers.
    body->freezeRotation = true;
    body->linearDamping = 0.04f;
    body->angularDamping = 0.5f;
    return body;
}

void ProceduralCreature2D::ApplyShape() {
    // Runs in every step, so it touches the physics only where a value differs from the one last
    // applied. The applied values start at -1, which makes the first call set them all.
    if (appliedMass != tuning->mass) {
        appliedMass = tuning->mass;
        Rear->SetMass(appliedMass / 2);
        Front->SetMass(appliedMass / 2);
    }
    if (appliedRadius != tuning->bodyRadius) {
        appliedRadius = tuning->bodyRadius;
        rearCollider->SetRadius(appliedRadius);
        frontCollider->SetRadius(appliedRadius * 0.86f);
    }
    if (appliedLength != tuning->bodyLength) joint->distance = appliedLength = tuning->bodyLength;
}

void ProceduralCreature2D::Respawn(Vector2 center) {
    if (!Ready) return;
    // The corpse pose has to let go before the chunks are placed and the motor is on again.
    ResetCorpsePose();
    const Vector2 half(tuning->bodyLength / 2, 0);
    Rear->SetPosition(center - half);
    Front->SetPosition(center + half);
    for (const Ref<Body>& chunk : {Rear, Front}) {
        chunk->SetVelocity({});
        chunk->SetAngularVelocity(0);
    }
    SupportForce = DynamicSupportForce = 0;
    SupportCount = 0;
    MotionClock = 0;
    Flying = LandingTransitionActive = false;
    gait = {};
    MotorEnabled = true;
    // Reads MotorEnabled, so it must follow the line above to bring back the low friction of the
    // living.
    GripGround();
    command = {};
    Facing = LegExtension = 1;
    GroundNormal = Up;
    RebuildLegs();
    ResetPresentation();
}

// Nothing swings on from where it was before.
void ProceduralCreature2D::ResetPresentation() {
    if (Impacts) Impacts->ResetReactions();
    if (FlightMotion) FlightMotion->ResetState();
    if (Ref<CreatureSkin2D> skin = object->Get<CreatureSkin2D>()) skin->ResetDynamics();
    // Raised last, so that listeners find the companions already reset.
    PresentationReset.Raise();
}

bool ProceduralCreature2D::SizeIsCurrent() const {
    return Approximately(sizeScale, tuning->UnitScale()) && static_cast<int>(massScaleMode) == tuning->massScalePower;
}

void ProceduralCreature2D::SetSize(float absoluteSize) {
    // Before the body exists this is all that is needed, as Initialize() scales by this field.
    sizeScale = CreatureScaleUtility2D::ValidScale(absoluteSize);
    if (!Ready) return;
    // Any mode other than 0 and 3 ends as Area. This is settled before the comparison below, which
    // would otherwise judge a mode that isn't going to be used.
    if (int mode = static_cast<int>(massScaleMode); mode != 0 && mode != 3) massScaleMode = CreatureMassScaleMode2D::Area;
    if (SizeIsCurrent()) return;

    // It grows about its middle; one that stands is lifted by what its legs gained.
    const float oldSize = tuning->UnitScale(), oldHeight = tuning->standHeight;
    // Taken once, before either chunk moves. Asking again inside the loop would give a middle
    // already shifted by the first chunk.
    const Vector2 center = Position();
    tuning = CreatureScaleUtility2D::Rescale(*tuning, sizeScale, massScaleMode).Copy();
    massScaleMode = static_cast<CreatureMassScaleMode2D>(tuning->massScalePower);
    // With standHeight going from 1 to 2 a standing creature rises by 1, so its longer legs have
    // room. One in the air has no footing to keep and isn't lifted.
    const Vector2 lift = Flying || SupportCount < 1 ? Vector2() : Up * (tuning->standHeight - oldHeight);
    for (const Ref<Body>& chunk : {Rear, Front}) {
        // Growing from size 1 to 2 puts a chunk that was 0.6 from the middle at 1.2, along the
        // same axis.
        chunk->SetPosition(center + (chunk->Position() - center) * (sizeScale / oldSize) + lift);
    }
    ApplyShape();
    ReleaseFeet();
    RebuildLegs();
    // Keeps the feet from new contacts for a moment after the old footholds were given up.
    gait.detachTimer = 0.08f;
    ResetPresentation();
}

// --- Commanding it ----------------------------------------------------------------------------------------------------

void ProceduralCreature2D::SetCommand(Vector2 move, bool jump, bool sprint) {
    // A move that isn't finite drops the whole call, with its jump and sprint, and the previous
    // command stays in force.
    if (!CreatureMath2D::Finite(move)) return;
    command = ClampLength(move, 1);
    gait.run = sprint;
    // A call without a jump doesn't cancel an earlier wish; that one lasts until it is used or its
    // buffer runs out. So a press shortly before the feet touch down still counts.
    if (!jump) return;
    gait.jumpQueued = true;
    gait.jumpBuffer = 0.14f;
}

void ProceduralCreature2D::SetFlight(bool enabled, bool playTakeoff) {
    // Landing is possible at any time, but taking off needs a running motor and a tuning that can
    // fly. Asking for the present state changes nothing, so timers aren't restarted by repeated
    // calls.
    if (!Ready || enabled == Flying || (enabled && (!MotorEnabled || !tuning->canFly))) return;
    ClearWalkSupport();
    Flying = enabled;
    if (FlightMotion) {
        if (playTakeoff) FlightMotion->FlightChanged(enabled);
        else FlightMotion->ResetState();
    }
    gait.detachTimer = enabled ? 0.18f : 0;
    // The 0.38 s run down through several thresholds: the legs stay folded while more than 0.15 is
    // left, a minimum climb holds while more than 0.1 is left, and DecideFlight() won't land
    // before 0.
    gait.takeoffTimer = enabled && playTakeoff ? 0.38f : 0;
    if (enabled) ReleaseFeet();
}

void ProceduralCreature2D::SetMotorEnabled(bool value) {
    MotorEnabled = value;
    // Needed both ways, since the friction depends on the value just set.
    GripGround();
    if (value) {
        ResetCorpsePose();
        return;
    }
    if (FlightMotion) FlightMotion->ResetState();
    Flying = LandingTransitionActive = false;
    ClearWalkSupport();
    // Drops queued jumps and running timers too, so nothing wished for in life goes off when the
    // motor comes back.
    gait = {};
    command = {};
    ReleaseFeet();
    SupportCount = 0;
    SupportForce = DynamicSupportForce = 0;
}

void ProceduralCreature2D::GripGround() {
    if (!Ready) return;
    for (const Ref<CircleCollider>& chunk : {rearCollider, frontCollider}) {
        const float friction = MotorEnabled ? LivingFriction : DeadFriction;
        if (chunk->Friction() != friction) chunk->SetFriction(friction);
    }
}

void ProceduralCreature2D::SetWalkSupportHeight(float worldCentreY, bool enabled) {
    // Infinite bounds pass the check of the other overload and leave the height unlimited.
    SetWalkSupportHeight(worldCentreY, -Infinity, Infinity, enabled);
}

void ProceduralCreature2D::SetWalkSupportHeight(float worldCentreY, float minimumY, float maximumY, bool enabled) {
    // A comparison with no number is false, so such bounds are refused as well.
    if (!enabled || !Ready || !MotorEnabled || !tuning->IsMech() || Flying || LandingTransitionActive ||
        !std::isfinite(worldCentreY) || !(minimumY <= maximumY)) {
        // A refused request also ends an earlier one, so an old height can't linger.
        ClearWalkSupport();
        return;
    }
    WalkSupportHeightActive = true;
    WalkSupportHeight = worldCentreY;
    WalkSupportMinimumHeight = minimumY;
    WalkSupportMaximumHeight = maximumY;
}

void ProceduralCreature2D::ClearWalkSupport() {
    WalkSupportHeightActive = WalkSupportPoseHeld = false;
    WalkSupportHeight = WalkSupportMinimumHeight = WalkSupportMaximumHeight = 0;
}

void ProceduralCreature2D::SetFacing(float value) {
    // Values near zero keep the present side, so Facing stays at 1 or -1 and never becomes 0.
    if (std::fabs(value) > 0.01f) Facing = Sign(value);
}

void ProceduralCreature2D::Nudge(Vector2 impulse) {
    if (!Ready) return;
    // Both chunks weigh half the mass, so equal halves speed them up alike and don't tilt the
    // body. An impulse of 8 on a mass of 4 gives each chunk 4 on its 2, a change of 2 for both.
    Rear->AddImpulse(impulse * 0.5f);
    Front->AddImpulse(impulse * 0.5f);
}

bool ProceduralCreature2D::ApplyImpact(CreaturePartKind2D part, int index, Vector2 point, Vector2 impulse, int64_t attackId) {
    return Impacts && Impacts->ApplyImpact(part, index, point, impulse, attackId);
}

void ProceduralCreature2D::SetLookTarget(Ref<Object> target) {
    // A target may be set before the body exists; Initialize() then finds this same companion and
    // keeps it.
    if (!Aim) Aim = object->GetOrAdd<CreatureAim2D>();
    Aim->SetLookTarget(target);
}

void ProceduralCreature2D::SetAimTarget(Ref<Object> target) {
    if (!Aim) Aim = object->GetOrAdd<CreatureAim2D>();
    Aim->SetAimTarget(target);
}

void ProceduralCreature2D::BeginCorpsePose() {
    // Looks again, so that a corpse pose added after Initialize() is found as well.
    RefreshCorpseBinding();
    if (CorpsePose) CorpsePose->Begin(this);
}

void ProceduralCreature2D::ResetCorpsePose() {
    if (CorpsePose) CorpsePose->ResetState();
}

void ProceduralCreature2D::RefreshCorpseBinding() { CorpsePose = object->Get<CreatureCorpsePose2D>(); }
void ProceduralCreature2D::RefreshFlightMotionBinding() { FlightMotion = object->Get<CreatureFlightMotion2D>(); }
void ProceduralCreature2D::RefreshImpactBinding() { Impacts = object->Get<CreatureImpactReceiver2D>(); }

Vector2 ProceduralCreature2D::GetVelocity(const Ref<Body>& body) { return body->Velocity(); }
void ProceduralCreature2D::SetVelocity(const Ref<Body>& body, Vector2 value) { body->SetVelocity(value); }
void ProceduralCreature2D::SetDamping(const Ref<Body>& body, float linear, float angular) {
    body->linearDamping = linear;
    body->angularDamping = angular;
}

// Whom it sees it keeps in sight: it turns to him when it stands, and steps back without turning away.
void ProceduralCreature2D::FaceOnGround(float dt) {
    constexpr float StepBack = 0.8f;   // s
    float way = std::fabs(command.x) > 0.03f ? Sign(command.x) : 0, look = std::fabs(Regard) > 0.2f ? Sign(Regard) : 0;
    // Counts only while it walks straight away from the one it regards; stopping or walking toward
    // him starts again from 0. With him on the right and a walk to the left it looks right for 0.8
    // s, then turns left, and turns back to him once it stops.
    gait.backwards = look != 0 && way == -look ? gait.backwards + dt : 0;
    if (look != 0 && gait.backwards < StepBack) Facing = look;
    else if (way != 0) Facing = way;
}

// --- One physics step -------------------------------------------------------------------------------------------------

void ProceduralCreature2D::PhysicsStep() {
    if (!Ready) return;
    const float dt = Time::FixedStep();
    constexpr float Far = 4;   // half heights of the view
    const Ref<Camera> camera = Camera::Main();
    // With a view 5 high from its middle to its edge, this is anything beyond 20 from the camera.
    // Without a camera nothing is far.
    far = camera && Distance(camera->object->Position().XY(), Position()) > Far * camera->ShownHalfHeight();
    // The authored fields can be written directly, without SetSize(), and such a change is picked
    // up here.
    if (!SizeIsCurrent()) SetSize(sizeScale);
    // Others may write to the tuning between steps, so it is put in order before anything below
    // relies on it, and ApplyShape() then passes the result to the physics.
    tuning->Sanitize();
    ApplyShape();
    // Comes before all drives, which read the drive and stability factors from it.
    if (Works(Impacts)) Impacts->Simulate(dt);
    if (groundMask != appliedGroundMask) filter.layers = appliedGroundMask = groundMask;

    if (!MotorEnabled) {
        SupportForce = DynamicSupportForce = 0;
        SupportCount = 0;
        Flying = false;
        if (Works(CorpsePose) && CorpsePose->Active) CorpsePose->Simulate(dt);
        else RelaxLegs(dt);
        return;
    }
    // Brings it down if the ability to fly was taken away in mid-air; on the ground this does
    // nothing.
    if (!tuning->canFly) SetFlight(false, true);
    if (static_cast<int>(Legs.size()) != tuning->legCount) RebuildLegs();
    if (Flying && NaturalFlight()) {
        Facing = FlightMotion->ResolveFacing(command.x, Velocity().x, Facing, tuning->flightSpeed, SizeScale(), dt);
    } else {
        FaceOnGround(dt);
    }
    AdvanceTimers(dt);

    // The ray starts slightly above the middle, but GroundDistance is measured from the middle
    // itself.
    const RayHit* ground = FindSurface(Position() + Up * (0.08f * SizeScale()), -Up, 2.8f * tuning->legLength);
    // The hit is only good until the next FindSurface(), so what later stages need is taken from
    // it now.
    const bool groundFound = ground != nullptr;
    GroundDistance = ground ? Position().y - ground->point.y : 99;
    if (!ExternalFlightControl) DecideFlight(groundFound);
    ExtendLegs(groundFound, dt);

    UpdateFeet(dt, !Flying && gait.detachTimer <= 0);
    SupportForce = DynamicSupportForce = 0;
    SupportCount = CountPlanted();
    // For a flyer that decides for itself the same wish means taking off, which DecideFlight() has
    // handled already. The feet must be counted first, as a jump needs something to push from.
    if ((!tuning->canFly || ExternalFlightControl) && !Flying && gait.jumpQueued && SupportCount > 0 && gait.detachTimer <= 0) Jump();
    UpdateLandingSignal(dt);

    // The comma puts both resets under the condition: without footing neither a walking height nor
    // a stride dip may carry over to the next landing.
    if (Flying || LandingTransitionActive || SupportCount == 0) ClearWalkSupport(), gait.strideHipDrop = 0;
    if (Flying) ApplyFlight(dt);
    else if (SupportCount > 0) ApplySupport(dt);
    else ApplyUnsupportedDrive(dt);
    ApplyBodyPose();
    if (!Flying) StepFromUnderLifts();
}

// What comes down on it, a lift or a press, would go in between its chunks: it slips out at the nearer side.
void ProceduralCreature2D::StepFromUnderLifts() {
    for (const Ref<Body>& chunk : {Rear, Front}) {
        const int count = Physics::Ray(chunk->Position(), Up, tuning->bodyRadius + 0.25f * SizeScale(), filter, hits);
        const auto end = hits.begin() + count, above = std::find_if(hits.begin(), end, [](const RayHit& hit) {
            // Only a moving body without dynamics that is on its way down counts; a resting or
            // rising one is no danger.
            return hit.body && hit.body->Kind() == BodyKind::Kinematic && hit.body->Velocity().y < 0 && Usable(hit);
        });
        if (above == end) continue;
        const Bounds lift = above->collider->GetBounds();
        // At size 1, with the lift centred at 10 and the creature at 9.5, it leaves to the left at
        // 4. Exactly under the centre it goes right.
        const float aside = Position().x < lift.center.x ? -1 : 1, speed = 4 * SizeScale();
        for (const Ref<Body>& part : {Rear, Front}) {
            const Vector2 velocity = part->Velocity();
            // Raises the sideways speed to the wanted one but never slows a chunk that already
            // leaves faster; the vertical speed is kept.
            if (velocity.x * aside < speed) part->SetVelocity({aside * speed, velocity.y});
        }
        ReleaseFeet();
        return;
    }
}

void ProceduralCreature2D::RelaxLegs(float dt) {
    const float blend = CreatureMath2D::Approach(6, dt);
    for (ProceduralLeg2D& leg : Legs) {
        leg.Release();
        // The old place must be stored before the foot moves on.
        leg.previous = leg.position;
        leg.position = Lerp(leg.position, Hip(leg) - Up * (0.6f * tuning->legLength), blend);
    }
}

void ProceduralCreature2D::AdvanceTimers(float dt) {
    gait.jumpBuffer -= dt;
    if (gait.jumpBuffer <= 0) gait.jumpQueued = false;
    gait.detachTimer = std::max(gait.detachTimer - dt, 0.0f);
    gait.takeoffTimer = std::max(gait.takeoffTimer - dt, 0.0f);
    gait.nextStep -= dt;
    // Runs with the distance covered: at speed 2 a step of 0.02 s adds 0.04. The lower limit keeps
    // it creeping at rest, the upper one keeps a fast fall from racing it.
    MotionClock += dt * Clamp(Velocity().Length(), 0.3f, 9);
    gait.bobImpulse = MoveTowards(gait.bobImpulse, 0, 0.22f * dt);
}

// A creature left to itself takes off when it wants up, and lands when it sinks close to the ground.
void ProceduralCreature2D::DecideFlight(bool groundFound) {
    if (tuning->canFly && !Flying && (command.y > 0.1f || gait.jumpQueued)) {
        SetFlight(true, true);
        // The takeoff has used up the wish; left standing, it could set off another one after a
        // quick landing.
        gait.jumpQueued = false;
    }
    // It must want to stay low, be near the ground and not be rising fast. With a standHeight of 1
    // and a landingMargin of 0.3 it lands below 1.3.
    if (Flying && gait.takeoffTimer <= 0 && command.y <= 0.05f && groundFound &&
        GroundDistance < tuning->standHeight + tuning->landingMargin && Velocity().y < 1.1f) {
        SetFlight(false, true);
        gait.detachTimer = 0;
    }
}

// In flight the legs are folded, and reach out as the ground comes near.
void ProceduralCreature2D::ExtendLegs(bool groundFound, float dt) {
    float wanted = 1;
    if (Flying) {
        // With standHeight 1, size 1 and legLength 1.5 the legs are fully out at 1.2 above the
        // ground, folded at 2.7 and half out at 1.95.
        wanted = groundFound ? 1 - InverseLerp(tuning->standHeight + 0.2f * SizeScale(), 1.8f * tuning->legLength, GroundDistance)
                             : 0;
    }
    if (gait.takeoffTimer > 0.15f) wanted = 0;
    // Limited to 4.8 per second, so folding or reaching out fully takes about 0.21 s.
    LegExtension = MoveTowards(LegExtension, wanted, 4.8f * dt);
}

void ProceduralCreature2D::Jump() {
    // Adds only the speed still missing: with jumpSpeed 6, mass 3 and a rise of 2 already there,
    // the impulse is 12. One already faster gets none.
    const Vector2 impulse = Up * (std::max(tuning->jumpSpeed - Velocity().y, 0.0f) * tuning->mass);
    for (const ProceduralLeg2D& leg : Legs) {
        if (!leg.Holds() || !leg.anchor.Dynamic()) continue;
        // What it stands on is pushed back by that foot's share: an impulse of 12 over four feet
        // gives 3 downward at each foot on a movable body. The caller makes sure SupportCount
        // isn't 0, and the anchors are needed here, so the feet let go only afterwards.
        leg.anchor.body->AddImpulseAt(impulse * (-1.0f / static_cast<float>(SupportCount)), leg.anchor.Point());
    }
    Nudge(impulse);
    ReleaseFeet();
    SupportCount = 0;
    gait.jumpQueued = false;
    // Without this pause the feet would grip the ground again before the body has left it.
    gait.detachTimer = 0.22f;
}

void ProceduralCreature2D::ApplyFlight(float dt) {
    Vector2 wanted = command * Vector2(tuning->flightSpeed, tuning->climbSpeed);
    if (gait.takeoffTimer > 0.1f) wanted.y = std::max(wanted.y, 2.8f);
    Vector2 acceleration;
    // The simple pull toward the wanted velocity is used both when there is no working flight
    // companion and when it finds no solution.
    if (!NaturalFlight() || !FlightMotion->TrySolve(*this, wanted, dt, DriveFactor(), acceleration)) {
        acceleration = ClampLength((wanted - Velocity()) * 6, 25) * DriveFactor();
    }
    for (const Ref<Body>& chunk : {Rear, Front}) {
        // Takes out gravity as well, so that the acceleration is what really results. Hovering
        // with gravity at -10 and a chunk of mass 2 needs a force of 20 upward.
        chunk->AddForce((acceleration - Physics::Gravity() * chunk->gravityScale) * chunk->Mass());
    }
    GroundNormal = Lerp(GroundNormal, Up, 0.1f).Normalized();
}

void ProceduralCreature2D::ApplyUnsupportedDrive(float dt) {
    // A weak push sideways only, so the fall itself is left alone. With speed 4, full command and
    // a velocity of 1 the 7.5 is cut to 5.5.
    const float push = Clamp((command.x * tuning->speed - Velocity().x) * 2.5f, -5.5f, 5.5f) * DriveFactor();
    for (const Ref<Body>& chunk : {Rear, Front}) chunk->AddForce({push * chunk->Mass(), 0});
    GroundNormal = Lerp(GroundNormal, Up, CreatureMath2D::Approach(2, dt)).Normalized();
}

// Turns the pair of chunks along the ground, or a little nose down in flight.
void ProceduralCreature2D::ApplyBodyPose() {
    if (Flying && NaturalFlight() && FlightMotion->TryApplyBodyPose(StabilityFactor())) return;
    // On the ground the wanted axis is the normal turned a quarter clockwise: a normal of (0, 1)
    // gives (1, 0), level with the front to the right.
    const Vector2 wanted = Flying ? Vector2(1, -0.12f * command.x).Normalized() : Vector2(GroundNormal.y, -GroundNormal.x);
    const Vector2 way = Front->Position() - Rear->Position(), drift = Front->Velocity() - Rear->Velocity();
    // A damped spring from the present offset of the chunks to the wanted one; the damping acts on
    // their relative velocity and keeps the tilt from swinging.
    const Vector2 pull = (wanted * tuning->bodyLength - way) * tuning->poseStiffness - drift * tuning->poseDamping;
    const Vector2 axis = Axis();
    const float rearMass = Rear->Mass(), frontMass = Front->Mass();
    // The cross product keeps only the part across the axis, as the joint takes care of the
    // length. The mass term turns a relative acceleration into a force for the pair: masses of 2
    // and 2 give a factor of 1.
    float strength = Clamp(Cross(axis, pull), -35, 35) * rearMass * frontMass / (rearMass + frontMass) * StabilityFactor();
    if (!Flying && SupportCount == 0) strength *= 0.3f;
    const Vector2 force = axis.Perpendicular() * strength;
    // Equal and opposite forces turn the pair without pushing the creature as a whole anywhere.
    Front->AddForce(force);
    Rear->AddForce(-force);
}

bool CreatureChunk2D::IsOn(const Ref<Body>& body) { return body && body->object->Get<CreatureChunk2D>(); }
