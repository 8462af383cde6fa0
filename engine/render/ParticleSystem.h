#pragma once

#include <span>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/physics/Layers.h"
#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

class ForceField;
class ParticleSystem;
class Sprite;

struct Particle {
    Vector3 position, velocity;   // in the system's space
    Vector2 size{1, 1};           // world units, of the longer side of its picture
    float lifetime = 1;           // s, what it was born with
    float remaining = 1;          // s; writing 0 kills it
    float rotation = 0, spin = 0; // degrees, degrees/s
    Color32 color;                // before the colour over its life
    uint32_t seed = 0;            // its own for life
};

// A number, or any between two: 3 or [2, 5] in content.
struct Between {
    float low = 0, high = 0;

    constexpr Between() = default;
    constexpr Between(float one) : low(one), high(one) {}                  // NOLINT: meant to convert
    constexpr Between(float low, float high) : low(low), high(high) {}
    float At(float way) const { return low + (high - low) * way; }
    static const ValueType& OwnValue();
};

// A colour, or any between two.
struct ColorBetween {
    Color low, high;

    constexpr ColorBetween() = default;
    constexpr ColorBetween(Color one) : low(one), high(one) {}             // NOLINT: meant to convert
    constexpr ColorBetween(Color low, Color high) : low(low), high(high) {}
    static const ValueType& OwnValue();
};

// Particles that met one object in this frame. Told to the system's object and to the other one.
struct ParticleHit {
    struct Event {
        Vector3 point, velocity, normal;   // in the world; the velocity before the bounce
        int particle;                      // its place in Particles()
    };
    ParticleSystem& system;
    Object& object;                        // what was hit
    std::span<const Event> events;
};

// Many small pictures that are born, fly and fade. They are simulated wherever they are, seen or not.
class ParticleSystem : public Renderer {
public:
    // --- Over time
    float duration = 1;            // s of emission; a looping one begins anew
    bool loop = false;
    bool playWhenActivated = true;
    float delay = 0;               // s before the first particle
    float simulationSpeed = 1;
    bool realTime = false;
    int most = 1000;               // particles alive at once
    enum class Space : uint8_t { World, Local, Custom } space = Space::World;
    Ref<Object> customSpace;

    // --- Birth
    struct Burst {
        float time = 0;
        Between count;
        int rounds = 1;
        float interval = 0.1f;
    };
    struct Emission {
        bool on = true;
        float rate = 0;            // a second
        float ratePerUnit = 0;     // for each world unit its object moves
        std::vector<Burst> bursts;
    } emission;
    struct Shape {
        enum class Kind : uint8_t { Point, Circle, Cone, Box, Edge };
        bool on = true;
        Kind kind = Kind::Cone;    // a cone opens along the object's x axis
        float turn = 0;            // degrees by which the shape is turned against its object
        float radius = 0;
        float angle = 25;          // of a cone, to each side, degrees
        float arc = 360;           // of a circle, degrees from the object's x axis, half to each side
        Vector2 size{1, 1};        // of a box or edge
        bool fromEdge = false;     // only from the circle's line
        float randomDirection = 0; // 0 to 1
    } shape;
    Between startLifetime = 1, startSpeed = 1, startSize = 1, startRotation, startSpin;
    ColorBetween startColor;
    bool flipSpin = false;         // half of them turn the other way

    // --- Life, each over the particle's time from 0 to 1
    Curve sizeOverLife;            // times; none: 1
    Gradient colorOverLife;        // times
    Curve speedOverLife;           // times
    float gravity = 0;             // down, units/s²
    float drag = 0;                // share of the speed lost each second
    Vector2 wind;                  // units/s that the particle drifts besides
    struct Noise {
        enum class Quality : uint8_t { Low, Medium, High };
        bool on = false;
        float strength = 1;        // units/s
        float frequency = 0.5f;    // waves a unit
        float speed = 0.3f;        // how fast the pattern changes
        Quality quality = Quality::Medium;
    } noise;
    struct Forces {
        bool on = false;
        std::vector<Ref<ForceField>> fields;
    } forces;
    struct Collision {
        bool on = false;
        LayerMask mask = LayerMask::All();
        float bounce = 0.4f;       // share of the speed that comes back
        float friction = 0.2f;     // share lost along the surface
        float lifetimeLoss = 0;    // share of its life that a hit costs
        bool notices = false;      // OnParticleHit
        LayerMask triggers = LayerMask(0);   // colliders whose entering is told: OnParticlesEntered
    } collision;

    // --- Look
    bool shown = true;             // off: they fly unseen
    std::vector<Ref<Sprite>> sprites;   // none: a white square
    bool framesOverLife = false;   // off: each particle keeps one of the sprites
    float stretch = 0;             // longer by this share of its speed; turned along its way, its rotation on top
    struct Trails {
        bool on = false;
        float width = 0.5f;        // times the particle's size
        float step = 0.15f;        // world units between its points, of which there are ten
        Gradient gradient{Color(1, 1, 1, 1), Color(1, 1, 1, 0)};
    } trails;

    void TakeLookOf(const ParticleSystem& other);   // material, sorting, pictures, stretch, trails

    // --- Running it. `withChildren`: also the systems below its object, switched-off ones included if asked
    void Play(bool withChildren = true, bool withInactive = false);
    void Pause(bool withChildren = true);
    void Stop(bool withChildren = true, bool clear = false);       // without clearing, what flies goes on
    void Clear(bool withChildren = true);
    bool IsPlaying() const { return state == State::Playing; }
    bool IsPaused() const { return state == State::Paused; }
    bool IsAlive(bool withChildren = true) const;                  // playing, or something still flies

    void Emit(int count);
    void EmitAt(Vector3 position, int count);                      // world; with the shape applied there
    void Emit(const Particle& particle, int count = 1);            // as it stands; a seed of 0 is drawn
    Particle MakeParticle();                                       // as the next one would be born, to be changed and emitted

    // Living ones in order of birth, to be read and written. Dead ones leave at the next frame.
    std::vector<Particle>& Particles() { return particles; }
    const std::vector<Particle>& Particles() const { return particles; }
    void SetParticles(std::span<const Particle> all);
    int Count() const;
    const std::vector<int>& Entered() const { return entered; }    // places in Particles(), during OnParticlesEntered
    const Matrix& SpaceToWorld() const;                            // of the particles' positions

    Bounds LocalBounds() override;
    Bounds WorldBounds() override;
    void Draw(DrawList& list) override;
    void OnEnable();
    void OnDisable();

    static void AdvanceAll(float gameSeconds, float realSeconds);  // the engine's side

private:
    enum class State : uint8_t { Stopped, Playing, Paused };
    struct Trail {
        static constexpr int Most = 10;
        Vector3 points[Most];
        int count = 0;
    };
    template <class Call>
    void EachBelow(bool withChildren, bool withInactive, Call call);
    void Advance(float seconds);
    void EmitOverTime(float seconds);
    void Move(float seconds);
    void Collide(Particle& particle, int index, Vector3 before, float seconds);
    void TellHits();
    void Bake();
    uint32_t BeginRun(const Texture* texture);
    void DrawTrail(const Particle& one, const Trail& track);
    void DrawParticle(const Particle& one, const Sprite* sprite, float way);   // way: of its life, 0 to 1
    float Chance();

    std::vector<Particle> particles;
    std::vector<Trail> tracks;
    std::vector<uint8_t> inside;       // of a trigger, by particle
    std::vector<int> entered;
    struct Hit {
        Ref<Object> object;
        ParticleHit::Event event;
    };
    std::vector<Hit> hits;
    State state = State::Stopped;
    float time = 0, waiting = 0, owed = 0, owedByWay = 0;
    Vector3 lastPosition;
    static constexpr int Baked = 32;
    float bakedSize[Baked + 1], bakedSpeed[Baked + 1];
    Color bakedColor[Baked + 1];
    bool baked = false;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};

// Draws particles of the systems that list it to its middle, from anywhere within its reach.
class ForceField : public Component {
public:
    float radius = 30;        // world units
    float speed = 12;         // units/s towards it
    float grip = 4;           // how fast a particle turns into that direction, 1/s
};
