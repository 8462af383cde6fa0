#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class EfektRozw;
class Material;

enum class OctoBossEffectKind : int {
    Hit, LegDetached, DebrisCollision, DebrisDisappear, DeathPulse, FinalExplosion, Shot,
    SawStart, SawContact, SawLoop, SawEnd, HeadScrape, Landing, FootPlant
};

// A plain burst of particles, for channels that have no effect of their own yet.
class OctoBossExampleBurst2D : public Component {
public:
    Ref<Material> material;
    Color color{1, 0.62f, 0.18f, 1};
    int particles = 16, sortingOrder = 50;
    float radius = 0.15f, speed = 2.5f, lifetime = 0.45f;
    float Size = 1;                  // of the boss

    void PlayBurst();
};

// One effect of a boss. It goes to where something happens, turns to its direction and plays once.
class OctoBossEffectChannel2D : public Component {
public:
    Ref<EfektRozw> effect;           // none: the one on its own object, or a new one
    Ref<OctoBossExampleBurst2D> example;

    void Play(Vector3 point, Vector2 direction, int ownerId, float size);
    void OnCreate();

private:
    bool warned = false;
};

// All effects of a boss by kind. The set outlives its boss until the last one has faded.
class OctoBossEffects2D : public Component {
public:
    Ref<OctoBossEffectChannel2D> hit, legDetached, debrisCollision, debrisDisappear, deathPulse, finalExplosion, shot,
        sawStart, sawContact, sawLoop, sawEnd, headScrape, landing, footPlant;   // each may be missing
    float effectTailSeconds = 6;     // it stays so long after its last effect
    int PlayedCount = 0;

    void Initialize(int id, float actorSize);
    void Play(OctoBossEffectKind kind, Vector2 point, Vector2 direction);
    void Acquire() { ++leases; }     // somebody still needs it
    void Release() { leases = leases > 0 ? leases - 1 : 0; }
    int ActiveLeases() const { return leases; }
    void Retire();
    void UseContinuousSawAudio();    // the saw's sound comes from elsewhere

    void Update();

private:
    const Ref<OctoBossEffectChannel2D>& ChannelOf(OctoBossEffectKind kind) const;

    int ownerId = 0, leases = 0;
    float size = 1, lastPlayed = 0;
    bool retired = false;
};
