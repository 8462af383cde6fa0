/*
 * Breaks an object by hiding its intact sprite and throwing one ready-made set of shards, then
 * puts it together again on request. Each shard's parent, order and pose are recorded once, before
 * anything moves, and Restore works from those records. Break and ResetDestructible share a
 * transition marker, so that listeners calling back in cannot start one inside the other. Detached
 * shards lie under a scene-wide pool, which also keeps the timers that bring them to rest.
 */
#include "game/scenery/breaking/BCDestructible2D.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

DESCRIBE(BCDestructibleShardEvents, OnRozwalanieEvent, OnResetEvent)
DESCRIBE(BCDestructible2D, intactRenderer, variantsRoot, impulse, randomImpulse, torque, upwardBias, inheritSourceVelocity, detachShardsOnBreak,
         disablePhysicsAfterDelay, physicsLifetime, debrisParticles, ResetDestructible, DisableActiveShardPhysics)
DESCRIBE(BCDestructibleShardPool)

static Vector2 Unit(Vector2 v) {
    // Gives the zero vector for anything too short to divide by. Throw checks for that result and
    // picks another direction.
    float length = v.Length();
    return length < 0.00001f ? Vector2() : v / length;
}

static void Stop(const Ref<Body>& body) {
    if (!body) return;
    body->SetVelocity({});
    body->SetAngularVelocity(0);
    body->SetSimulated(false);
}

// --- What there is to break into

void BCDestructible2D::Initialise() {
    // Break and ResetDestructible call this too, so it works whichever comes first; the records
    // are taken only once.
    if (initialized) return;
    initialized = true;
    transition = Transition::Resetting;
    sourceBody = object->Get<Body>();
    CacheVariants();
    // Hides every set without raising reset events, since nothing has been broken yet.
    for (VariantState& variant : variants) Restore(variant, false);
    if (intactRenderer) intactRenderer->SetEnabled(true);
    transition = Transition::None;
}

void BCDestructible2D::CacheVariants() {
    if (!variantsRoot) variantsRoot = object->FindChild("__DestructionVariants");
    if (!variantsRoot) return;
    for (int i = 0; i < variantsRoot->ChildCount(); ++i) {
        VariantState variant{variantsRoot->Child(i), {}};
        // A shard is whatever carries a Body below the variant's root; pieces without one are not
        // recorded and are never thrown or restored.
        for (const Ref<Body>& body : variant.root->GetAllBelow<Body>(true)) {
            Object& shard = *body->object;
            variant.shards.push_back({&shard, shard.Parent(), shard.SiblingIndex(), shard.ActiveSelf(), body, shard.GetOrAdd<BCDestructibleShardEvents>(),
                                      shard.LocalPosition(), shard.LocalRotation(), shard.LocalScale()});
        }
        // activeVariant later points into this vector, so it must not grow once Initialise is
        // done.
        variants.push_back(std::move(variant));
    }
}

BCDestructible2D::VariantState* BCDestructible2D::ChooseVariant() {
    if (variants.empty()) return nullptr;
    // Starts at a random set and walks on in a circle past empty or lost ones: with three sets and
    // a start of 2, it tries 2, 0, 1.
    auto first = static_cast<size_t>(Random::Range(0, static_cast<int>(variants.size())));
    for (size_t i = 0; i < variants.size(); ++i) {
        VariantState& variant = variants[(first + i) % variants.size()];
        if (variant.root && !variant.shards.empty()) return &variant;
    }
    return nullptr;
}

// A listener that fails must not leave it half broken.
static void Tell(const AuthoredEvent<>& event, Component* self) {
    try {
        event.Raise();
    } catch (const std::exception& failure) {
        Log::Exception(failure, self);
    }
}

// --- Breaking

void BCDestructible2D::Break() { Break(object->Position(), {0, 1}); }

void BCDestructible2D::Break(Vector2 hitPoint, Vector2 hitDirection) {
    // Ignores hits that arrive while it is breaking or being restored, such as those from a
    // listener.
    if (transition != Transition::None) return;
    Initialise();
    VariantState* variant = broken ? nullptr : ChooseVariant();
    // Already broken, or nothing to break into: the intact sprite stays as it is.
    if (!variant) return;
    shardPool = detachShardsOnBreak ? BCDestructibleShardPool::GetOrCreate(object->GetScene()) : nullptr;
    resetRequested = false;
    transition = Transition::Breaking;
    activeVariant = variant;
    broken = true;

    if (intactRenderer) intactRenderer->SetEnabled(false);
    Vector2 base = inheritSourceVelocity && sourceBody ? sourceBody->Velocity() : Vector2();
    // A hit without a usable direction counts as one going straight up.
    Vector2 way = Dot(hitDirection, hitDirection) > 0.001f ? Unit(hitDirection) : Vector2(0, 1);
    variant->root->SetActive(true);
    for (ShardState& shard : variant->shards) {
        if (shard.shard) Throw(shard, base, hitPoint, way);
    }
    if (disablePhysicsAfterDelay) {
        // Either the pool or this component keeps the time, and ResetDestructible cancels both.
        if (shardPool) shardPool->Schedule(this, physicsLifetime);
        else CallLater("DisableActiveShardPhysics", physicsLifetime);
    }
    if (debrisParticles) {
        debrisParticles->object->SetPosition({hitPoint.x, hitPoint.y, 0});
        debrisParticles->Play();
    }
    // A listener may destroy this component. The Ref is empty then, and the members below must not
    // be touched.
    Ref<BCDestructible2D> self(this);
    for (const ShardState& shard : variant->shards) {
        if (shard.participated && shard.events) Tell(shard.events->OnRozwalanieEvent, this);
    }
    if (!self) return;
    transition = Transition::None;
    // A reset asked for by a listener was only noted. It runs now, after the marker is cleared, as
    // it would otherwise be put off again.
    if (std::exchange(resetRequested, false)) ResetDestructible();
}

void BCDestructible2D::Throw(ShardState& shard, Vector2 base, Vector2 hitPoint, Vector2 hitDirection) {
    Stop(shard.body);
    if (shardPool) {
        shard.shard->SetParent(shardPool->object);
        shard.detached = true;
    }
    shard.shard->SetActive(true);
    // Marks the shard for both events, even if its body is gone and it cannot be thrown.
    shard.participated = true;
    if (!shard.body) return;
    shard.body->SetSimulated(true);
    shard.body->SetVelocity(base);
    shard.body->SetAngularVelocity(Random::Range(-torque, torque));
    Vector2 outward = Unit(shard.body->CenterOfMass() - hitPoint);
    // A shard centred on the hit point has no outward direction, so it gets a random one.
    if (Dot(outward, outward) < 0.001f) outward = Unit(Random::InUnitCircle());
    // Mostly outward, about a third along the hit. With outward (1, 0), hit (0, 1) and a bias of
    // 0.2 this gives (0.65, 0.55) before the random part; it is then brought to length 1, so only
    // the impulse sets the strength.
    Vector2 direction = outward + (hitDirection - outward) * 0.35f + Vector2(0, upwardBias) + Random::InUnitCircle() * 0.2f;
    direction = Dot(direction, direction) < 0.001f ? Vector2(0, 1) : Unit(direction);
    shard.body->AddImpulse(direction * (impulse + Random::Range(0.0f, randomImpulse)));
}

void BCDestructible2D::DisableActiveShardPhysics() {
    // Empty after a reset, when there is nothing left to bring to rest.
    if (!activeVariant) return;
    for (const ShardState& shard : activeVariant->shards) Stop(shard.body);
}

// --- Whole again

void BCDestructible2D::ResetDestructible() {
    if (transition == Transition::Resetting) return;
    if (transition == Transition::Breaking) {
        resetRequested = true;
        return;
    }
    Initialise();
    transition = Transition::Resetting;
    // A timer left over from this break would otherwise stop the shards of the next one too early.
    CancelCalls("DisableActiveShardPhysics");
    if (shardPool) shardPool->Cancel(this);
    shardPool = nullptr;
    broken = false;
    if (debrisParticles) debrisParticles->Stop(true, true);
    // activeVariant is cleared first, so a reset listener no longer finds an active set.
    if (VariantState* variant = std::exchange(activeVariant, nullptr)) Restore(*variant, true);
    if (intactRenderer) intactRenderer->SetEnabled(true);
    transition = Transition::None;
}

void BCDestructible2D::Restore(VariantState& variant, bool notify) {
    // All bodies are stopped before the first shard is moved back.
    for (const ShardState& shard : variant.shards) Stop(shard.body);
    for (ShardState& shard : variant.shards) {
        shard.detached = false;
        if (!shard.shard) continue;
        // With its old parent gone the shard has no place to return to, so it is destroyed
        // instead.
        if (!shard.originalParent) {
            shard.shard->SetActive(false);
            Destroy(shard.shard);
            shard.participated = false;
            continue;
        }
        if (shard.shard->Parent() != shard.originalParent) shard.shard->SetParent(shard.originalParent, false);
        shard.shard->SetLocalPosition(shard.localPosition);
        shard.shard->SetLocalRotation(shard.localRotation);
        shard.shard->SetLocalScale(shard.localScale);
    }
    // Only once all are back under their parents, because shards still arriving would shift an
    // order set earlier.
    for (const ShardState& shard : variant.shards) {
        if (shard.shard && shard.originalParent) shard.shard->SetSiblingIndex(shard.originalSiblingIndex);
    }
    for (ShardState& shard : variant.shards) {
        // The mark is cleared even when nobody is told, so each throw is answered by one reset
        // event at most.
        bool tell = std::exchange(shard.participated, false) && notify;
        if (tell && shard.events) Tell(shard.events->OnResetEvent, this);
        if (shard.shard && shard.originalParent) shard.shard->SetActive(shard.originalActiveSelf);
    }
    if (variant.root) variant.root->SetActive(false);
}

void BCDestructible2D::OnDestroy() {
    if (shardPool) shardPool->Cancel(this);
    if (!Engine::Playing()) return;
    for (const VariantState& variant : variants) {
        for (const ShardState& shard : variant.shards) {
            // Shards still below this object are left alone; detached ones lie under the pool and
            // would outlive it.
            if (!shard.detached || !shard.shard) continue;
            shard.shard->SetActive(false);
            Destroy(shard.shard);
        }
    }
}

// --- The scene's shards

Ref<BCDestructibleShardPool> BCDestructibleShardPool::GetOrCreate(Scene* scene) {
    if (!scene || !scene->Loaded()) return nullptr;
    Ref<Object> named;
    for (const Ref<Object>& root : scene->Roots()) {
        // A root that already has the component wins over one that merely has the name; the first
        // of those is kept as second choice.
        if (Ref<BCDestructibleShardPool> pool = root->Get<BCDestructibleShardPool>()) {
            root->SetActive(true);
            return pool;
        }
        if (!named && root->name == RootObjectName) named = root;
    }
    if (!named) {
        named = Object::Create(RootObjectName);
        Scenes::Move(named, *scene);
    }
    named->SetActive(true);
    Ref<BCDestructibleShardPool> pool = named->Add<BCDestructibleShardPool>();
    // Off until Schedule has something to wait for.
    pool->SetEnabled(false);
    return pool;
}

void BCDestructibleShardPool::Schedule(Ref<BCDestructible2D> owner, float delay) {
    // Replaces an earlier timer of the same owner. Cancel may switch the pool off, so it is
    // switched on after the new entry is in.
    Cancel(owner);
    timers.push_back({owner, Time::Now() + std::max(delay, 0.0f)});
    SetEnabled(true);
}

void BCDestructibleShardPool::Cancel(Ref<BCDestructible2D> owner) {
    std::erase_if(timers, [&](const TimerEntry& timer) { return timer.owner.Id() == owner.Id(); });
    if (timers.empty()) SetEnabled(false);
}

void BCDestructibleShardPool::Update() {
    // Due timers are taken out first and called afterwards, so the calls cannot disturb the list
    // while it is walked. Entries whose owner is gone are dropped here as well.
    std::vector<TimerEntry> due;
    std::erase_if(timers, [&](const TimerEntry& timer) {
        bool over = !timer.owner || Time::Now() >= timer.expiresAt;
        if (over) due.push_back(timer);
        return over;
    });
    if (timers.empty()) SetEnabled(false);
    for (const TimerEntry& timer : due) {
        if (timer.owner) timer.owner->DisableActiveShardPhysics();
    }
}
