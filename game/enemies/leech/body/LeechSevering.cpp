/*
 * Takes the leech apart when its parts are destroyed and plays out its death. PartDestroyed splits
 * the chain at the lost part and hands what was behind it to LoseRear, which either lets it drift
 * off as wreckage or has CreateLivingRear turn it into a leech of its own. The new one takes over
 * the design, the known hull and the parts, so it can be cut again the same way. TickDeath runs
 * the last seconds of a dying leech and then removes it with its chain.
 */
#include <algorithm>
#include <utility>

#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechDetached2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/enemies/leech/show/PirateLeechDamageEffects2D.h"

// What becomes of a leech that is shot to pieces.

void PirateLeechBoss2D::PartHit(const Ref<PirateLeechPart2D>& part, Vector2 point) {
    if (damageEffects) damageEffects->PlayHit(point, point - part->object->Position().XY());
}

void PirateLeechBoss2D::PartArmorBroken(const Ref<PirateLeechPart2D>& part, Vector2 point) {
    if (damageEffects) damageEffects->PlayArmorBreak(point, point - part->object->Position().XY());
}

void PirateLeechBoss2D::PartDestroyed(const Ref<PirateLeechPart2D>& part, Vector2 point) {
    if (damageEffects) damageEffects->PlayPartDeath(point);
    if (part->isHead) {
        if (!UsesFixedJoints()) return SetState(BossState::Death);
        // The chain is emptied before the state changes, so the dying head no longer owns parts
        // that are going to live on. On a trail the body can't go on without its head and dies
        // with it.
        Parts rear = std::exchange(chain, {});
        std::erase_if(rear, [](const Ref<PirateLeechPart2D>& one) { return !one || one->Destroyed; });
        LoseRear(std::move(rear));
        SetState(BossState::Death);
        return Destroy(Ref<Object>(object));   // its body went on without it
    }
    const auto place = std::ranges::find(chain, part);
    // A part that is no longer in this chain has nothing behind it to cut off.
    if (place == chain.end()) return;
    // The rear is copied before the chain is shortened. If the third of seven parts is lost, two
    // stay with the head and four go to the rear; the lost one belongs to neither.
    Parts rear(place + 1, chain.end());
    chain.erase(place, chain.end());
    std::erase_if(rear, [](const Ref<PirateLeechPart2D>& one) { return !one; });
    LoseRear(std::move(rear));
    Destroy(Ref<Object>(part->object));
    SetState(BossState::Severed);
}

static void CutJoint(const Ref<PirateLeechPart2D>& part) {
    if (const Ref<FixedJoint> joint = part->object->Get<FixedJoint>()) {
        // Switched off as well as destroyed, so the joint lets go now, whenever Destroy takes
        // effect.
        joint->SetEnabled(false);
        Destroy(Ref<Component>(joint));
    }
}

// Two or more segments on joints live on.
void PirateLeechBoss2D::LoseRear(Parts rear) {
    if (rear.empty()) return;
    if (UsesFixedJoints() && rear.size() > 1) return CreateLivingRear(rear);
    if (UsesFixedJoints()) CutJoint(rear.front());
    PirateLeechDetached2D::Create(rear, damageEffects, velocity, UsesFixedJoints());
}

void PirateLeechBoss2D::CreateLivingRear(const Parts& rear) {
    const Ref<PirateLeechPart2D>& first = rear.front();
    const Ref<Object> mouth = first->object;
    // Switched off while it is being put together, so that the new leech starts with its design,
    // hull and parts in place.
    mouth->SetActive(false);
    mouth->name = "PIRATE LEECH - living severed rear";
    first->PromoteToHead();
    CutJoint(first);
    const Ref<Body> body = mouth->GetOrAdd<Body>();
    body->SetKind(BodyKind::Kinematic);
    body->gravityScale = 0;

    const Ref<PirateLeechBoss2D> fresh = mouth->Add<PirateLeechBoss2D>();
    // Copies only the design, not state, chain or speed. The changes below must come after it or
    // they would be overwritten. They build up with every further cut: a speed of 5 becomes 5.7,
    // then about 6.5.
    static_cast<PirateLeechDesign&>(*fresh) = *this;
    fresh->authoredParts.assign(rear.begin() + 1, rear.end());
    fresh->segmentCount = static_cast<int>(rear.size()) - 1;
    fresh->speed *= 1.14f;                           // it is lighter, and angry
    fresh->turnSpeed *= 1.15f;
    fresh->approachSpeed *= 1.1f;
    // The copied design still points at objects of the old leech; the new one drops them or gets
    // its own under its mouth.
    fresh->dockingMouth = nullptr;
    fresh->tendrils.clear();
    fresh->hullBounds = hullBounds;
    fresh->hullReady = hullReady;
    fresh->roomFootprints = roomFootprints;
    fresh->inheritedParts = fresh->detachedFragment = true;
    if (holeSprite) {
        const Ref<Object> hole = Copy(holeSprite->object, mouth);
        hole->SetActive(false);
        fresh->holeSprite = hole->Get<SpriteRenderer>();
    }
    fresh->swarmSpawnPoint = Object::Create("Future robotic swarm SpawnPoint", mouth);
    fresh->swarmSpawnPoint->SetLocalPosition({2.1f, 0, 0});
    mouth->SetActive(true);

    // The second segment has to hang on the new head's body, as BuildChain expects. LoseRear calls
    // this only with two parts or more, so rear[1] exists.
    if (const Ref<FixedJoint> joint = rear[1]->object->Get<FixedJoint>()) joint->connected = body;
    PirateLeechDetached2D::MarkLiving(fresh);
    fresh->SetState(BossState::Severed);
    fresh->headKnockbackVelocity = velocity * -0.35f;
    first->PlayHeadFormation();
    for (const Ref<PirateLeechPart2D>& part : rear) part->ShakeHeadFormation();
    // Raised only once the new leech is active and has its state, so listeners get a finished one.
    FragmentCreated.RaiseGuarded(fresh);
    for (size_t i = 1; i < rear.size(); ++i) {       // it writhes
        const Ref<Body> piece = rear[i]->object->Get<Body>();
        // Neighbours are thrown to opposite sides. Times the mass, the impulse changes each
        // piece's speed by the same amount, whatever it weighs.
        if (piece) piece->AddImpulse((rear[i]->object->Up().XY() * (i % 2 ? -1.0f : 1.0f) - velocity * 0.1f) * piece->Mass());
    }
}

void PirateLeechBoss2D::TickDeath(float dt) {
    constexpr float Lasts = 2.5f, PulsesUntil = 2.2f, PulsesASecond = 4;
    stateTime += dt;
    velocity *= std::exp(-2 * dt);
    // On joints PhysicsStep moves the dying head, so moving it here too would count the knockback
    // twice.
    if (!UsesFixedJoints()) {
        object->SetPosition(KeepHeadOutside(Position() + (velocity + headKnockbackVelocity) * dt, Position()));
        headKnockbackVelocity = MoveTowards(headKnockbackVelocity, Vector2(), 7 * dt);
    }
    if (stateTime >= Lasts) {
        if (damageEffects) damageEffects->PlayPartDeath(Position());
        for (const Ref<PirateLeechPart2D>& part : chain) {
            if (!part) continue;
            if (damageEffects) damageEffects->PlayPartDeath(part->object->Position().XY());
            Destroy(Ref<Object>(part->object));
        }
        // The list still holds its entries after the loop, so this tells whether the leech had a
        // body when it died.
        if (chain.empty()) Destroy(Ref<Object>(object));
        else object->SetActive(false);
        return;
    }
    // Without a body the head dies alone: bursts at random moments, each replacing the last kick
    // with one of 3 units/s in a new direction.
    if (chain.empty()) {
        if (Time::Now() >= nextSoloDeathPulseTime) {
            nextSoloDeathPulseTime = Time::Now() + Random::Range(0.02f, 0.5f);
            const Vector2 place = headHitbox ? headHitbox->Offset() + Random::InUnitCircle() * headHitbox->Radius() : Random::InUnitCircle();
            if (damageEffects) damageEffects->PlayLongDeath(object->PointToWorld(place).XY());
            headKnockbackVelocity = Direction(Random::Range(0.0f, 360.0f)) * 3;
        }
    } else if (stateTime < PulsesUntil && FloorToInt((stateTime - dt) * PulsesASecond) != FloorToInt(stateTime * PulsesASecond)) {
        // Reached once whenever the time passes a quarter of a second: from 0.24 to 0.26 s the
        // count goes from 0 to 1. The last pulse falls at 2 s, as 2.25 lies beyond the limit.
        const Ref<PirateLeechPart2D>& part = Random::Of(chain);
        if (part && damageEffects) damageEffects->PlayDeathPulse(part->object->Position().XY());
    }
    MoveChain(dt);
}
