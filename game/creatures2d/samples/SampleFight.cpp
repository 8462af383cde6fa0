/*
 * Carries a shot from the gun to the fighter it beats. The gun makes an object with a picture and
 * a bolt that holds the request; each frame the bolt looks along its next stretch of way, and
 * either hits something there or moves on. A hit on a creature's box pushes the body and takes one
 * point from the fighter above it. When none is left the fighter's life component is told to die,
 * and its request to return refills the points and spawns the creature at home.
 */
#include "game/creatures2d/samples/SampleFight.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureHitboxRig2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/samples/SampleStage.h"

DESCRIBE_FROM(SampleGun, CreatureWeaponPort2D, speed, push)
DESCRIBE(SampleBolt, speed, push)
DESCRIBE(SampleFighter, team, health, range, flies, ways)

bool SampleGun::TryFire(const CreatureShotRequest2D& request) {
    Ref<Object> bolt = Object::Create("Bolt");
    bolt->SetPose(request.muzzle, Quaternion::AroundZ(AngleOf(request.direction)));
    Ref<SpriteRenderer> picture = bolt->Add<SpriteRenderer>();
    picture->sprite = Sprite::Load("effects/bullet-enemy");
    picture->order = 15;
    Ref<SampleBolt> flight = bolt->Add<SampleBolt>();
    flight->shot = request;
    flight->speed = speed;
    flight->push = push;
    return true;
}

void SampleBolt::Update() {
    const float step = speed * Time::Delta();
    const Vector2 from = object->Position();
    std::array<RayHit, 16> hits;
    // The ray is just as long as this frame's step, so that a fast bolt can't jump over something
    // thin: speed 14 and a frame of 0.02 s give 0.28.
    const int count = Physics::Ray(from, shot.direction, step, {}, hits);
    for (int i = 0; i < count; ++i) {
        Object& touched = *hits[i].collider->object;
        const Ref<SampleFighter> fighter = touched.GetAbove<SampleFighter>();
        const bool friendly = fighter && fighter->team == shot.team;
        const bool hollow = hits[i].collider->Trigger() || CreatureChunk2D::IsOn(hits[i].body);   // chunks lie inside the boxes
        // A box counts even if it is a trigger. Other triggers and chunks are passed, and so is
        // whatever belongs to a fighter of the shot's team.
        if (friendly || (hollow && !touched.Get<CreatureHitbox2D>())) continue;
        Hit(hits[i]);
        Destroy(Ref<Object>(object));
        // Leaving here keeps one bolt from hitting twice or moving on after its hit.
        return;
    }
    object->SetPosition(from + shot.direction * step);
    travelled += step;
    if (travelled > shot.maximumDistance * 1.5f) Destroy(Ref<Object>(object));
}

void SampleBolt::Hit(const RayHit& hit) const {
    SampleFlash::Show("effects/hit", hit.point, 0.5f, AngleOf(hit.normal));
    Ref<CreatureHitbox2D> box = hit.collider->object->Get<CreatureHitbox2D>();
    // Ground and the like have no box and only get the flash.
    if (!box) return;
    // For a push of 1.1 this is 5.5, enough to change the speed of a mass of 5 by 1.1.
    const Vector2 impulse = shot.direction * (push * 5);
    box->ApplyImpact(hit.point, impulse, shot.attackId);
    if (Ref<SampleFighter> fighter = box->object->GetAbove<SampleFighter>()) fighter->Hurt(impulse);
}

void SampleFighter::Start() {
    const Ref<ProceduralCreature2D> body = object->Get<ProceduralCreature2D>();
    home = body->Position();
    // Others are in nobody's way, or one would stand on another's back and neither could move.
    const LayerMask ground = LayerMask(body->groundMask).Without(object->layer);
    body->groundMask = object->Get<CreatureAgentMotor2D>()->obstacles = object->Get<CreatureCombatDriver2D>()->occluders = ground;
    Ref<CreatureAgent2D> mind = object->Get<CreatureAgent2D>();
    object->Get<CreatureTargetMarker2D>()->team = mind->team = team;
    mind->desiredRange = range;
    mind->patrolHalfWidth = 1.2f;
    mind->allowAutomaticFlight = flies;
    object->Get<CreatureGraphNavigator2D>()->graph = ways;
    Ref<CreatureRegistrySensor2D> eyes = object->Get<CreatureRegistrySensor2D>();
    eyes->viewDistance = 20;
    eyes->fieldOfView = 360;
    eyes->occluders = ground;
    Ref<CreatureAgentLife2D> life = object->Get<CreatureAgentLife2D>();
    // Return() also makes the first spawn, so home has to be known and the parts set up before it
    // runs.
    life->ReturnRequested.Add(this, &SampleFighter::Return);
    Return();
}

void SampleFighter::Return() {
    left = health;
    object->Get<CreatureAgentLife2D>()->Spawn(home);
}

void SampleFighter::Hurt(Vector2 impulse) {
    // Each hit costs one point, however strong. Only the hit that reaches exactly 0 kills, so
    // further ones don't call Die again before Return() refills; health must therefore start at 1
    // or more.
    if (--left == 0) object->Get<CreatureAgentLife2D>()->Die(impulse * 2);
}
