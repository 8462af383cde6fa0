#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class BCDestructibleShardPool;
class Body;
class ParticleSystem;
class Scene;
class SpriteRenderer;

// On every shard: told when it flies, and when it is put back.
class BCDestructibleShardEvents : public Component {
public:
    static constexpr bool OnlyOne = true;
    AuthoredEvent<> OnRozwalanieEvent, OnResetEvent;
};

// A thing that shatters. Nothing is cut: below its child "__DestructionVariants" lie ready sets of shards, each shard
// with a body. One set is chosen at random and thrown away from the hit; later its pieces come to rest for good.
class BCDestructible2D : public Component {
public:
    static constexpr bool OnlyOne = true;

    Ref<SpriteRenderer> intactRenderer;
    Ref<Object> variantsRoot;              // none: the child "__DestructionVariants"
    float impulse = 2.5f, randomImpulse = 1.25f;
    float torque = 180;                    // degrees/s at most, either way
    float upwardBias = 0.2f;
    bool inheritSourceVelocity = true;     // of its own body
    bool detachShardsOnBreak = true;       // shards lie under the scene's "Pool_Skrawkow"
    bool disablePhysicsAfterDelay = true;
    float physicsLifetime = 4;             // s until the pieces stay as they lie
    Ref<ParticleSystem> debrisParticles;

    bool IsBroken() const { return broken; }
    void Break(Vector2 hitPoint, Vector2 hitDirection);
    void Break();
    void ResetDestructible();
    void DisableActiveShardPhysics();

    void OnCreate() { Initialise(); }
    void OnDestroy();

private:
    enum class Transition : uint8_t { None, Breaking, Resetting };
    struct ShardState {
        Ref<Object> shard, originalParent;
        int originalSiblingIndex;
        bool originalActiveSelf;
        Ref<Body> body;
        Ref<BCDestructibleShardEvents> events;
        Vector3 localPosition;
        Quaternion localRotation;
        Vector3 localScale;
        bool participated = false, detached = false;
    };
    struct VariantState {
        Ref<Object> root;
        std::vector<ShardState> shards;
    };
    void Initialise();
    void CacheVariants();
    VariantState* ChooseVariant();
    void Throw(ShardState& shard, Vector2 base, Vector2 hitPoint, Vector2 hitDirection);
    void Restore(VariantState& variant, bool notify);

    Ref<Body> sourceBody;
    std::vector<VariantState> variants;
    VariantState* activeVariant = nullptr;
    Ref<BCDestructibleShardPool> shardPool;
    bool initialized = false, broken = false, resetRequested = false;
    Transition transition = Transition::None;
};

// Where the shards of a scene lie, and the clock that brings them to rest. It is switched on only while one waits.
class BCDestructibleShardPool : public Component {
public:
    static constexpr bool OnlyOne = true;
    static constexpr const char* RootObjectName = "Pool_Skrawkow";

    static Ref<BCDestructibleShardPool> GetOrCreate(Scene* scene);
    int ScheduledPropCount() const { return static_cast<int>(timers.size()); }
    void Schedule(Ref<BCDestructible2D> owner, float delay);   // s; one for each owner
    void Cancel(Ref<BCDestructible2D> owner);

    void Update();

private:
    struct TimerEntry {
        Ref<BCDestructible2D> owner;
        double expiresAt;
    };
    std::vector<TimerEntry> timers;
};
