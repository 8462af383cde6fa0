/*
 * Runs a captain back and forth, digs holes under him, and puts the ground back once he has fallen
 * through. PhysicsStep decides whether he stands, steers him and calls DigUnderHim or StartOver;
 * Update only turns that state into clips, squash and facing. Each change to the ground is
 * followed by a path refresh for that cell, since the swarm finds its way by it.
 */
#include "game/devtools/MotionShow.h"

#include "engine/ai/PathAgent.h"
#include "engine/animation/Skeleton.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "engine/ui/ProgressBar.h"
#include "game/common/OnLayer.h"

DESCRIBE(MotionShow, captain, figure, ground, flier, fliers, camera, speed, digEvery, blast, countdown, landings, digs)

void MotionShow::Start() {
    start = captain->Position();
    nextDig = Time::Now() + digEvery;
    camera->AddTarget(captain->object, 1, 1, 0, {0, 1});
    for (int i = 0; i < fliers; ++i) {
        // The template is the first of the swarm; copies fill rows of four, 1.2 apart. Index 5
        // stands 1.2 to the right and 1.2 up.
        Ref<Object> one = i == 0 ? flier : Copy(flier, flier->Position() + Vector3(static_cast<float>(i % 4) * 1.2f, static_cast<float>(i / 4) * 1.2f));
        one->Get<PathAgent>()->maxSpeed = 4 + static_cast<float>(i % 5) * 0.5f;
        swarm.emplace_back(one->Get<PathAgent>());
        // Every fourth flier pulls lightly at the camera: of nine, those with index 0, 4 and 8.
        if (i % 4 == 0) camera->AddTarget(one, 0.15f, 0.15f);
    }
    camera->CentreOnTargets();
    camera->FadeFromBlack();
    countdown->SetRange(digEvery, 0);
}

void MotionShow::PhysicsStep() {
    bool stood = grounded;
    const LayerMask terrain = LayerMask::Of({OnLayer::Platforms});
    Vector2 middle = captain->Position();
    // Someone moving up at 0.5 or faster does not count as standing, even with ground still in
    // reach.
    grounded = captain->Velocity().y < 0.5f && Physics::CircleCast(middle, 0.4f, {0, -1}, 0.82f, terrain);
    if (grounded && !stood) {
        ++landings;
        // Uses the speed kept from the step before, as the impact has already stopped him by now.
        // A fall at 10 gives -5, one at 20 is held to -7.
        squashSpeed = -Clamp(fallSpeed * 0.5f, 1.0f, 7.0f);
    }
    fallSpeed = -captain->Velocity().y;
    if (Physics::Ray(middle, {direction, 0}, 0.7f, terrain)) direction = -direction;
    // In the air he is not steered, but loses 3 percent of his sideways speed at each step.
    float wanted = grounded ? direction * speed : captain->Velocity().x * 0.97f;
    captain->SetVelocity({MoveTowards(captain->Velocity().x, wanted, 40 * Time::Delta()), captain->Velocity().y});
    if (grounded && Time::Now() >= nextDig) DigUnderHim();
    if (captain->Position().y < ground->CellToWorld(ground->Bounds().low).y + 1) StartOver();
}

void MotionShow::DigUnderHim() {
    Cell below = ground->WorldToCell(captain->Position() + Vector2(0, -1.4f));
    // Only from the middle of a cell does he fall into the hole.
    if (!ground->Solid(below) || std::fabs(ground->CellCenter(below).x - captain->Position().x) > 0.4f) return;
    ++digs;
    nextDig = Time::Now() + digEvery;
    // The tile is noted before it is cleared; StartOver puts it back from this list.
    taken.push_back({below, ground->GetTile(below)});
    ground->SetTile(below, nullptr);
    Vector3 corner = ground->CellToWorld(below), pitch = ground->Pitch();
    Paths::Refresh({corner.x, corner.y, pitch.x, pitch.y});
    captain->SetVelocity({0, captain->Velocity().y});   // startled
    if (Ref<Object> effect = Templates::Find(blast)) {
        Ref<Object> shown = Copy(effect, ground->CellCenter(below));
        if (Ref<ParticleSystem> particles = shown->Get<ParticleSystem>()) particles->Play();
        Destroy(shown, 3);
    }
}

void MotionShow::StartOver() {
    captain->SetPosition(start);
    captain->SetVelocity({});
    for (const Taken& one : taken) {
        ground->SetTile(one.cell, one.tile);
        Vector3 corner = ground->CellToWorld(one.cell), pitch = ground->Pitch();
        Paths::Refresh({corner.x, corner.y, pitch.x, pitch.y});
    }
    taken.clear();
}

void MotionShow::Update() {
    countdown->Set(nextDig - Time::Now());
    const char* clip = !grounded ? "Fall" : std::fabs(captain->Velocity().x) > 0.5f ? "Run" : "Idle";
    // Play is called only when the clip changes, not again in each frame.
    if (figure->animation != clip) {
        figure->animation = clip;
        figure->Play(clip);
    }
    // He gives in his knees when he lands.
    squashSpeed += (-squash * 420 - squashSpeed * 26) * Time::Delta();
    // A damped spring around 0. Its damping is below the critical value of about 41 for a
    // stiffness of 420, so he swings a little past his height before he settles.
    squash += squashSpeed * Time::Delta();
    // A squash of -0.1 makes him 0.9 tall and 1.05 wide.
    figure->object->SetLocalScale(Vector3(1 - squash * 0.5f, 1 + squash, 1));
    for (const Ref<PathAgent>& one : swarm) {
        // Slow fliers keep their facing, so they don't flicker from side to side around zero.
        if (std::fabs(one->Velocity().x) > 0.3f) one->object->SetLocalScale(Vector3(one->Velocity().x < 0 ? -1.0f : 1.0f, 1, 1));
    }
    float turned = direction < 0 ? 180.0f : 0.0f;
    // Half a turn at 900 degrees per second takes 0.2 s.
    figure->object->SetLocalEulerAngles({0, MoveTowardsAngle(figure->object->LocalEulerAngles().y, turned, 900 * Time::Delta()), 0});
}
