/*
 * Bears, moves and draws short-lived particles. AdvanceAll walks the enabled systems, and each one
 * ages its particles, drops the dead, moves the rest, bears new ones and lastly sends notices of
 * hits and entered triggers. Bake samples the curves over life into tables, which moving and
 * drawing then look up. Particles are kept in the system's chosen space, so physics and bounds go
 * through SpaceToWorld. Trails and trigger marks lie in lists parallel to the particles and have
 * to be moved and cut along with them. Draw builds all vertices first, then adds one item per run
 * of equal texture.
 */
#include "engine/render/ParticleSystem.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Sight.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"

DESCRIBE_ENUM(ParticleSystem::Space, World, Local, Custom)
DESCRIBE_ENUM(ParticleSystem::Shape::Kind, Point, Circle, Cone, Box, Edge)
DESCRIBE_ENUM(ParticleSystem::Noise::Quality, Low, Medium, High)
DESCRIBE(ParticleSystem::Burst, time, count, rounds, interval)
DESCRIBE(ParticleSystem::Emission, on, rate, ratePerUnit, bursts)
DESCRIBE(ParticleSystem::Shape, on, kind, turn, radius, angle, arc, size, fromEdge, randomDirection)
DESCRIBE(ParticleSystem::Noise, on, strength, frequency, speed, quality)
DESCRIBE(ParticleSystem::Forces, on, fields)
DESCRIBE(ParticleSystem::Collision, on, mask, bounce, friction, lifetimeLoss, notices, triggers)
DESCRIBE(ParticleSystem::Trails, on, width, step, gradient)
DESCRIBE_FROM(ParticleSystem, Renderer, duration, loop, playWhenActivated, delay, simulationSpeed, realTime, most, space, customSpace, emission, shape,
              startLifetime, startSpeed, startSize, startRotation, startSpin, startColor, flipSpin, sizeOverLife, colorOverLife, speedOverLife, gravity,
              drag, wind, noise, forces, collision, shown, sprites, framesOverLife, stretch, trails)
DESCRIBE(ForceField, radius, speed, grip)

namespace {

// Chance for looks alone: the game's own random numbers run on as if no spark had flown.
uint32_t chance = 2463534242;
// Back to the first seed whenever the state is cleared, so that the same calls afterwards give the
// same numbers again.
const EngineHook clear(Engine::Moment::ClearState, [] { chance = 2463534242; });
// A xorshift generator: from a seed other than 0 it never reaches 0, and from 0 it would never
// leave it. Emit relies on this, as it takes a particle's seed of 0 for "none given".
uint32_t NextBits() {
    chance ^= chance << 13;
    chance ^= chance >> 17;
    chance ^= chance << 5;
    return chance;
}

// The systems between OnEnable and OnDisable, in the order they were enabled; AdvanceAll advances
// these alone.
std::vector<ParticleSystem*> live;

// Written as an array of low and high; a lone number can be read as well.
class BetweenValue : public ValueType {
public:
    BetweenValue() : ValueType(typeid(Between), sizeof(Between), true) {}
    void Copy(void* to, const void* from) const override { *static_cast<Between*>(to) = *static_cast<const Between*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        const auto& between = *static_cast<const Between*>(value);
        to.StartArray();
        to.Value(between.low);
        to.Value(between.high);
        to.EndArray();
    }
    void Read(const Json& from, void* value, Reading&) const override {
        *static_cast<Between*>(value) = from.IsArray() ? Between(from.At(0).AsFloat(), from.At(1).AsFloat()) : Between(from.AsFloat());
    }
};

class ColorBetweenValue : public ValueType {
public:
    ColorBetweenValue() : ValueType(typeid(ColorBetween), sizeof(ColorBetween), true) {}
    void Copy(void* to, const void* from) const override { *static_cast<ColorBetween*>(to) = *static_cast<const ColorBetween*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        const auto& between = *static_cast<const ColorBetween*>(value);
        to.StartArray();
        for (const Color* color : {&between.low, &between.high}) ValueTypeOf<Color>().Write(to, color);
        to.EndArray();
    }
    // Only an array of exactly two is taken as low and high. Anything else, an array of four
    // numbers for instance, is handed whole to the colour's own reader, once for each end, so both
    // become the same.
    void Read(const Json& from, void* value, Reading& reading) const override {
        auto& between = *static_cast<ColorBetween*>(value);
        bool two = from.IsArray() && from.Size() == 2;
        ValueTypeOf<Color>().Read(two ? from.At(0) : from, &between.low, reading);
        ValueTypeOf<Color>().Read(two ? from.At(1) : from, &between.high, reading);
    }
};

// The nearest entry of a table with steps + 1 entries. With 32 steps a way of 0.5 gives 16.5, cut
// to 16, and a way of 1 gives 32, the last entry; the clamp keeps other ways within the table.
template <class T>
const T& Lookup(const T* table, int steps, float way) {
    return table[static_cast<int>(Clamp01(way) * static_cast<float>(steps) + 0.5f)];
}

}

// The type is made at the first call, so other static objects can ask for it while the program
// starts, whatever their order.
const ValueType& Between::OwnValue() {
    static const BetweenValue type;
    return type;
}
const ValueType& ColorBetween::OwnValue() {
    static const ColorBetweenValue type;
    return type;
}

// From 0 to just below 1: the upper 24 bits over 2 to the 24th. A float holds 24 bits exactly, so
// the result is never rounded up to 1.
float ParticleSystem::Chance() { return static_cast<float>(NextBits() >> 8) / 16777216.0f; }

// Takes over what concerns drawing and leaves particles, emission and the curves over life alone.
// As those curves stay, the baked tables still fit and need no new Bake.
void ParticleSystem::TakeLookOf(const ParticleSystem& other) {
    material = other.material;
    SetValues(other.Values());
    sortingLayer = other.sortingLayer;
    order = other.order;
    lit = other.lit;
    masking = other.masking;
    sprites = other.sprites;
    framesOverLife = other.framesOverLife;
    stretch = other.stretch;
    trails = other.trails;
}

// --- Running

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    live.push_back(this);
    // Otherwise the way the object went while switched off would count for ratePerUnit.
    lastPosition = object->Position();
    if (playWhenActivated) Play(false);
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    std::erase(live, this);
    // Without children the call goes straight to this system, so its particles are cleared even if
    // the object is no longer active.
    Stop(false, true);
}

// Calls this system alone or all at and below its object. The last line still reaches this system
// when its own object is inactive and inactive ones were not asked for.
template <class Call>
void ParticleSystem::EachBelow(bool withChildren, bool withInactive, Call call) {
    if (!withChildren) return call(*this);
    for (const Ref<ParticleSystem>& system : object->GetAllBelow<ParticleSystem>(withInactive)) {
        if (system) call(*system);
    }
    if (!object->Active() && !withInactive) call(*this);
}

// Bakes in any case, so changed curves take effect even while playing. A paused system goes on
// where it was; one still within its duration is left alone; any other starts over with its delay,
// while particles still in flight stay.
void ParticleSystem::Play(bool withChildren, bool withInactive) {
    EachBelow(withChildren, withInactive, [](ParticleSystem& system) {
        system.Bake();
        if (system.state == State::Paused) {
            system.state = State::Playing;
            return;
        }
        if (system.state == State::Playing && system.time < system.duration) return;
        system.state = State::Playing;
        system.time = system.owed = system.owedByWay = 0;
        system.waiting = system.delay;
        system.lastPosition = system.object->Position();
    });
}

// Freezes the particles too, since Advance returns at once in this state.
void ParticleSystem::Pause(bool withChildren) {
    EachBelow(withChildren, false, [](ParticleSystem& system) { system.state = State::Paused; });
}

// Without `clear` only the births end: Advance goes on moving the particles until their time is
// up.
void ParticleSystem::Stop(bool withChildren, bool clear) {
    EachBelow(withChildren, false, [clear](ParticleSystem& system) {
        system.state = State::Stopped;
        if (clear) system.Clear(false);
    });
}

void ParticleSystem::Clear(bool withChildren) {
    EachBelow(withChildren, false, [](ParticleSystem& system) {
        system.particles.clear();
        system.tracks.clear();
        system.inside.clear();
    });
}

// A collision can use up a particle's time after the dead were removed. Such a one stays in the
// list until the next Advance, so the size of the list may be too large.
int ParticleSystem::Count() const {
    return static_cast<int>(std::count_if(particles.begin(), particles.end(), [](const Particle& one) { return one.remaining > 0; }));
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    if (IsPlaying() || Count() > 0) return true;
    if (!withChildren) return false;
    for (const Ref<ParticleSystem>& system : object->GetAllBelow<ParticleSystem>()) {
        // Asked without children, because the list already holds the systems of all levels below.
        if (system.get() != this && system->IsAlive(false)) return true;
    }
    return false;
}

void ParticleSystem::SetParticles(std::span<const Particle> all) {
    // The caller may have changed this system's own list in place; a vector must not be assigned
    // from its own elements.
    if (all.data() != particles.data()) particles.assign(all.begin(), all.end());
    // Entries belong to particles by index, and the same index may now mean another particle.
    tracks.clear();
    inside.clear();
}

// A custom space without an object to follow falls back to the world.
const Matrix& ParticleSystem::SpaceToWorld() const {
    static const Matrix World;
    if (space == Space::Local) return object->ToWorld();
    if (space == Space::Custom && customSpace) return customSpace->ToWorld();
    return World;
}

// --- Birth

Particle ParticleSystem::MakeParticle() {
    // Everything is still unscaled, and the speed merely waits in velocity.x: EmitAt reads it
    // there and puts the real direction in its place.
    Particle born;
    born.lifetime = born.remaining = startLifetime.At(Chance());
    float size = startSize.At(Chance());
    born.size = {size, size};
    born.rotation = startRotation.At(Chance());
    born.spin = startSpin.At(Chance()) * (flipSpin && NextBits() & 256 ? -1.0f : 1.0f);
    born.color = Lerp(startColor.low, startColor.high, Chance());
    born.seed = NextBits();
    born.velocity = {startSpeed.At(Chance()), 0, 0};
    return born;
}

// Adds plain copies: position and velocity must already be in the system's space, and neither
// shape nor scale is applied. Copies without a seed get one each, so they can show different
// sprites. Beyond `most` the rest is dropped silently.
void ParticleSystem::Emit(const Particle& particle, int count) {
    for (; count > 0 && static_cast<int>(particles.size()) < most; --count) {
        particles.push_back(particle);
        if (particles.back().seed == 0) particles.back().seed = NextBits();
    }
}

void ParticleSystem::Emit(int count) { EmitAt(object->Position(), count); }

// `position` is in the world, whatever the system's space. Place and velocity are worked out in
// the world and converted at the end.
void ParticleSystem::EmitAt(Vector3 position, int count) {
    if (!baked) Bake();
    const Matrix& toWorld = object->ToWorld();
    Vector3 scale = object->WorldScale();
    float grown = (std::fabs(scale.x) + std::fabs(scale.y)) / 2;
    bool ownSpace = space != Space::World;
    Matrix toSpace = ownSpace ? SpaceToWorld().Inverse() : Matrix();
    // Takes out of the size what the space's matrix will add again when drawing. An object scaled
    // by 2 in its local space gives 2 * (0.5 + 0.5) / 2 = 1, so the size is stored unscaled; in
    // world space it is stored doubled.
    float grownThere = ownSpace ? grown * (toSpace.right.Length() + toSpace.up.Length()) / 2 : grown;
    for (; count > 0 && static_cast<int>(particles.size()) < most; --count) {
        Particle born = MakeParticle();
        float speed = born.velocity.x;
        Vector2 from, way(1, 0);
        if (shape.on) {
            switch (shape.kind) {
                case Shape::Kind::Point: way = Direction(Chance() * 360); break;
                case Shape::Kind::Circle:
                    way = Direction((Chance() - 0.5f) * shape.arc);
                    // The root spreads births evenly over the area: a chance of 0.25 gives half
                    // the radius, and the disc within that is a quarter of the whole. Without it
                    // they would crowd at the centre.
                    from = way * shape.radius * (shape.fromEdge ? 1.0f : std::sqrt(Chance()));
                    break;
                case Shape::Kind::Cone:
                    // The angle counts to either side of the local x axis: an angle of 25 with an
                    // arc of 360 gives min(25, 180), so -25 to 25 degrees. The starting points lie
                    // on a line across it.
                    way = Direction((Chance() * 2 - 1) * std::min(shape.angle, shape.arc / 2));
                    from = {0, (Chance() * 2 - 1) * shape.radius};
                    break;
                case Shape::Kind::Box: from = {(Chance() - 0.5f) * shape.size.x, (Chance() - 0.5f) * shape.size.y}; break;
                case Shape::Kind::Edge:
                    from = {(Chance() - 0.5f) * shape.size.x, 0};
                    way = {0, 1};
                    break;
            }
            if (shape.turn != 0) {
                from = Rotate(from, shape.turn);
                way = Rotate(way, shape.turn);
            }
            // The mixed direction is no longer of length 1; the division by its length below makes
            // up for that.
            if (shape.randomDirection > 0) way = Lerp(way, Direction(Chance() * 360), shape.randomDirection);
        }
        born.position = position + toWorld.Vector(from);
        Vector3 out = toWorld.Vector(way);
        float length = out.Length();
        // Only the direction of `out` counts, so an unevenly scaled object bends the way but the
        // speed grows by the mean scale. If the direction shrinks to nothing, the particle starts
        // at rest.
        born.velocity = length > 0 ? out * (speed * grown / length) : Vector3();
        born.size = born.size * grownThere;
        if (ownSpace) {
            born.position = toSpace.Point(born.position);
            born.velocity = toSpace.Vector(born.velocity);
        }
        particles.push_back(born);
    }
}

void ParticleSystem::EmitOverTime(float seconds) {
    if (waiting > 0) {
        waiting -= seconds;
        if (waiting > 0) return;
        // What the delay leaves of this step is used: with 0.01 to wait and a step of 0.016, the
        // system runs for 0.006.
        seconds = -waiting;
        waiting = 0;
    }
    float before = time;
    time += seconds;
    if (emission.on) {
        // Without a loop only time within the duration counts: from 4.9 to 5.1 with a duration of
        // 5 makes 0.1 seconds.
        owed += emission.rate * (loop ? seconds : std::min(time, duration) - std::min(before, duration));
        Vector3 position = object->Position();
        owedByWay += emission.ratePerUnit * Distance(position, lastPosition);
        // What is born within one frame is spread over the way the object went.
        int count = static_cast<int>(owed) + static_cast<int>(owedByWay);
        // The fraction is carried on, or low rates would bear nothing: 10 a second in steps of
        // 0.016 owes 0.16 each time, so the seventh step reaches 1.12, bears one and keeps 0.12.
        owed -= std::floor(owed);
        owedByWay -= std::floor(owedByWay);
        for (int i = 0; i < count; ++i) EmitAt(Lerp(lastPosition, position, static_cast<float>(i + 1) / static_cast<float>(count)), 1);
        lastPosition = position;
        for (const Burst& burst : emission.bursts) {
            for (int round = 0; round < burst.rounds; ++round) {
                float at = burst.time + static_cast<float>(round) * burst.interval;
                // The start of the step counts and its end does not, so neighbouring steps don't
                // fire a burst twice. In a loop, `time` is not yet wound back here, so the next
                // round's bursts are sought one duration later: with duration 5 and a step from
                // 4.99 to 5.01, a burst at 0 fires as 5. The next step starts at 0.01 and passes
                // it by.
                if (at < duration + 1e-4f && ((at >= before && at < time) || (loop && at + duration >= before && at + duration < time))) {
                    Emit(static_cast<int>(burst.count.At(Chance()) + 0.5f));
                }
            }
        }
    }
    if (time < duration) return;
    // Keeps the overshoot, so rounds don't drift. Without a loop the system counts as playing
    // until its last particle is gone.
    if (loop) time -= duration;
    else if (particles.empty()) state = State::Stopped;
}

// --- Life

void ParticleSystem::Bake() {
    baked = true;
    for (int i = 0; i <= Baked; ++i) {
        float way = static_cast<float>(i) / Baked;
        bakedSize[i] = sizeOverLife.keys.empty() ? 1 : sizeOverLife.At(way);
        bakedSpeed[i] = speedOverLife.keys.empty() ? 1 : speedOverLife.At(way);
        bakedColor[i] = colorOverLife.At(way);
    }
}

void ParticleSystem::AdvanceAll(float gameSeconds, float realSeconds) {
    // What a notice switches off or makes on the way must not upset the walk.
    static std::vector<Ref<ParticleSystem>> all;
    // Each reference is tested again at its turn, as an earlier system's notice may have destroyed
    // or disabled it. Systems enabled on the way wait for the next call.
    all.assign(live.begin(), live.end());
    for (const Ref<ParticleSystem>& system : all) {
        if (system && system->ActiveAndEnabled()) system->Advance(system->realTime ? realSeconds : gameSeconds);
    }
}

// The order matters: new particles come after the move, so they are first drawn where they were
// born, and as they are only appended, the indices noted during the move still fit. Notices come
// last, when the lists are no longer being walked.
void ParticleSystem::Advance(float seconds) {
    seconds *= simulationSpeed;
    // Also keeps a step of 0 from Move, which divides by it.
    if (state == State::Paused || seconds <= 0) return;
    // The dead leave; the others keep their order and what belongs to them.
    size_t kept = 0;
    bool withTracks = trails.on, withInside = collision.triggers.bits != 0;
    // Particles born since the last step get an empty entry here, before the lists are moved up
    // together.
    if (withTracks) tracks.resize(particles.size());
    else if (!tracks.empty()) tracks.clear();
    if (withInside) inside.resize(particles.size());
    for (size_t i = 0; i < particles.size(); ++i) {
        particles[i].remaining -= seconds;
        if (particles[i].remaining <= 0) continue;
        // Closes the gaps in place: if the second of three has died, the third moves to index 1,
        // its trail and trigger mark with it.
        if (kept != i) {
            particles[kept] = particles[i];
            if (withTracks) tracks[kept] = tracks[i];
            if (withInside) inside[kept] = inside[i];
        }
        ++kept;
    }
    particles.resize(kept);
    if (!particles.empty()) Move(seconds);
    if (state == State::Playing) EmitOverTime(seconds);
    if (!hits.empty()) TellHits();
    if (!entered.empty()) {
        object->Notify(Callback::OnParticlesEntered, this);
        entered.clear();
    }
}

void ParticleSystem::Move(float seconds) {
    // The exponential makes drag independent of the frame rate: with a drag of 1, two steps of 0.5
    // seconds leave about 0.37 of the velocity, just like one step of a whole second.
    float kept = std::exp(-drag * seconds);
    // The remainder is taken while the time is still a double; a large float would move the noise
    // in visible jerks.
    float shift = static_cast<float>(std::fmod(Time::Now(), 1000.0)) * noise.speed;
    bool inWorld = space == Space::World;
    const Matrix& toWorld = SpaceToWorld();
    struct Pull {
        Vector3 center;
        float radius, speed, turn;
    };
    static std::vector<Pull> pulls;
    pulls.clear();
    if (forces.on) {
        Matrix toSpace = inWorld ? Matrix() : toWorld.Inverse();
        for (const Ref<ForceField>& field : forces.fields) {
            // The centre is brought into the particles' space. The last value is the share of the
            // velocity's gap closed in this step: 0 without grip, close to 1 with a strong one,
            // and again independent of the frame rate.
            if (field && field->ActiveAndEnabled()) pulls.push_back({toSpace.Point(field->object->Position()), field->radius, field->speed, 1 - std::exp(-field->grip * seconds)});
        }
    }
    // Cuts off what the dead left at the end, or particles born later would inherit their trails.
    if (trails.on) tracks.resize(particles.size());
    if (collision.triggers.bits) inside.resize(particles.size());
    for (size_t i = 0; i < particles.size(); ++i) {
        Particle& one = particles[i];
        one.velocity.y -= gravity * seconds;
        one.velocity = one.velocity * kept;
        for (const Pull& pull : pulls) {
            Vector3 way = pull.center - one.position;
            float distance = way.Length();
            if (distance > pull.radius || distance < 1e-4f) continue;
            // The last stretch is never overshot.
            Vector3 wanted = way * (std::min(pull.speed, distance / seconds) / distance);
            one.velocity += (wanted - one.velocity) * pull.turn;
        }
        // Wind, noise and the speed curve change only this step's way, not the stored velocity.
        // Put into the velocity they would add up from step to step, as gravity and the fields are
        // meant to.
        Vector3 flow = one.velocity;
        if (!speedOverLife.keys.empty()) flow = flow * Lookup(bakedSpeed, Baked, 1 - one.remaining / one.lifetime);
        flow.x += wind.x;
        flow.y += wind.y;
        if (noise.on) {
            float frequency = noise.frequency, strength = noise.strength;
            // Each further octave is twice as fine and half as strong: strength 1 goes on with 0.5
            // and 0.25. The differing offsets keep x and y from reading the same noise and
            // drifting along a diagonal.
            for (int octave = 0; octave <= static_cast<int>(noise.quality); ++octave) {
                float x = one.position.x * frequency, y = one.position.y * frequency;
                flow.x += (PerlinNoise(x + 31.7f, y + shift) - 0.5f) * 2 * strength;
                flow.y += (PerlinNoise(x - shift, y + 91.3f) - 0.5f) * 2 * strength;
                frequency *= 2;
                strength /= 2;
            }
        }
        Vector3 before = one.position;
        one.position += flow * seconds;
        one.rotation += one.spin * seconds;
        // Before the triggers, so that their line ends where the collision left the particle and
        // not behind the wall.
        if (collision.on) Collide(one, static_cast<int>(i), before, seconds);
        if (collision.triggers.bits) {
            // Along the whole way, or fast ones would jump over thin panes.
            RayHit hit = Physics::Line(toWorld.Point(before), toWorld.Point(one.position), ContactFilter(collision.triggers));
            bool now = hit && hit.collider->Trigger();
            // Only the change from outside to inside is noted; staying within a trigger adds
            // nothing more.
            if (now && !inside[i]) entered.push_back(static_cast<int>(i));
            inside[i] = now;
        }
        if (trails.on) {
            Trail& track = tracks[i];
            // The first point is set at once, later ones only after a full step of distance, so a
            // slow particle doesn't fill its trail with points on one spot. When it is full, the
            // oldest point falls out.
            if (track.count == 0 || Distance(track.points[track.count - 1], one.position) >= trails.step) {
                if (track.count == Trail::Most) std::move(track.points + 1, track.points + Trail::Most, track.points);
                else ++track.count;
                track.points[track.count - 1] = one.position;
            }
        }
    }
}

// Works in the world, where the colliders are, and converts place and velocity back if the
// particles live in another space.
void ParticleSystem::Collide(Particle& particle, int index, Vector3 before, float seconds) {
    const Matrix& toWorld = SpaceToWorld();
    Vector3 from = toWorld.Point(before), to = toWorld.Point(particle.position);
    RayHit hit = Physics::LineAs(object->layer, from, to, ContactFilter(collision.mask, false));
    if (!hit) return;
    Vector3 velocity = toWorld.Vector(particle.velocity);
    // The velocity told is the one before the bounce.
    if (collision.notices) hits.push_back({hit.collider->object, {hit.point, velocity, hit.normal, index}});
    Vector2 into = hit.normal * Dot(Vector2(velocity), hit.normal), along = Vector2(velocity) - into;
    // Friction slows the part along the surface, bounce turns the part into it around. A velocity
    // of (3, -4) on a floor with normal (0, 1), both at 0.5, becomes (1.5, 2).
    Vector2 after = along * (1 - collision.friction) - into * collision.bounce;
    // A little off the surface, so that the next step's line doesn't begin in it. The depth is
    // kept from the start of the way.
    Vector3 place = hit.point + hit.normal * 0.01f;
    place.z = from.z;
    if (space == Space::World) {
        particle.position = place;
        particle.velocity = after;
    } else {
        Matrix toSpace = toWorld.Inverse();
        particle.position = toSpace.Point(place);
        particle.velocity = toSpace.Vector(after);
    }
    // A share of the whole lifetime: at 0.5 a particle survives two hits at no time. One that ends
    // here stays in the list until the next Advance, but Count and Draw pass over it.
    particle.remaining -= particle.lifetime * collision.lifetimeLoss;
    if (collision.friction > 0) particle.spin *= 1 - collision.friction;
}

void ParticleSystem::TellHits() {
    static std::vector<ParticleHit::Event> events;
    // Brings the hits of one object together for a single notice; the stable sort keeps them in
    // the order they happened.
    std::stable_sort(hits.begin(), hits.end(), [](const Hit& a, const Hit& b) { return a.object.Id() < b.object.Id(); });
    std::vector<Hit> told;
    // The notices run on a list of their own, so that hits added by a handler don't disturb the
    // walk.
    told.swap(hits);
    for (size_t i = 0; i < told.size();) {
        Ref<Object> other = told[i].object;
        events.clear();
        for (; i < told.size() && told[i].object.Id() == other.Id(); ++i) events.push_back(told[i].event);
        // Gone since the hit. Its events were already passed over above, so the walk still moves
        // on.
        if (!other) continue;
        ParticleHit hit{*this, *other, events};
        object->Notify(Callback::OnParticleHit, &hit);
        // Tested again, because the first notice may have destroyed the other object. A system
        // that hit its own object tells it only once.
        if (other && other.get() != object) other->Notify(Callback::OnParticleHit, &hit);
    }
    told.clear();
    if (hits.empty()) hits.swap(told);   // keeps the room
}

// --- Look

Bounds ParticleSystem::WorldBounds() {
    if (particles.empty()) return {object->Position(), {}};
    Vector3 low = particles[0].position, high = low;
    float largest = 0;
    for (const Particle& one : particles) {
        low = {std::min(low.x, one.position.x), std::min(low.y, one.position.y), std::min(low.z, one.position.z)};
        high = {std::max(high.x, one.position.x), std::max(high.y, one.position.y), std::max(high.z, one.position.z)};
        largest = std::max({largest, one.size.x, one.size.y});
    }
    Bounds bounds = Bounds::FromCorners(low, high);
    float reach = largest * 2 * (1 + stretch) + (trails.on ? trails.step * Trail::Most * 2 : 0);
    for (float size : bakedSize) reach = std::max(reach, largest * 2 * size);
    bounds.Grow(reach);
    return space == Space::World ? bounds : ToWorld(SpaceToWorld(), bounds);
}

Bounds ParticleSystem::LocalBounds() { return ToWorld(object->ToLocal(), WorldBounds()); }

// Vertices in a row that share a texture.
struct Run {
    const Texture* texture;
    // Where the run begins in the shared lists; it ends where the next one begins.
    size_t vertex, triangle;
};
// Shared by all systems and emptied at each Draw, so it holds nothing between two of them.
static std::vector<Run> runs;

// Answers the number of the next vertex in it.
uint32_t ParticleSystem::BeginRun(const Texture* texture) {
    // A texture that returns after another opens a new run, which keeps the drawing order. Corner
    // numbers count from the run's start: if it began at vertex 8 and there are 12, the answer is
    // 4.
    if (runs.empty() || runs.back().texture != texture) runs.push_back({texture, vertices.size(), triangles.size()});
    return static_cast<uint32_t>(vertices.size() - runs.back().vertex);
}

// Builds a band of count + 1 pairs of vertices, the particle's own place being the first. Needs at
// least one point in the track, as it divides by the count and reads the last point.
void ParticleSystem::DrawTrail(const Particle& one, const Trail& track) {
    uint32_t first = BeginRun(nullptr);
    Color tint = Color(one.color) * Lookup(bakedColor, Baked, 1 - one.remaining / one.lifetime);
    float width = std::min(one.size.x, one.size.y) * trails.width * Lookup(bakedSize, Baked, 1 - one.remaining / one.lifetime) / 2;
    Vector3 next = one.position;
    for (int point = track.count; point >= 0; --point) {   // from the particle back
        Vector3 at = point == track.count ? one.position : track.points[point];
        Vector2 way = next - at;
        // The head has no next point and would get no direction, so it takes the one from the
        // newest point of the track.
        if (point == track.count) way = one.position - track.points[track.count - 1];
        // Runs from 0 at the particle to 1 at the oldest point; four points give 0, 0.25, 0.5,
        // 0.75 and 1. The width shrinks by it to nothing.
        float length = way.Length(), back = static_cast<float>(track.count - point) / static_cast<float>(track.count);
        Vector2 side = length > 1e-5f ? Vector2(-way.y, way.x) * (width * (1 - back) / length) : Vector2();
        Color32 color = tint * trails.gradient.At(back);
        vertices.push_back({at + side, {0, 0}, color, {back, 0}});
        vertices.push_back({at - side, {0, 0}, color, {back, 1}});
        next = at;
    }
    for (int part = 0; part < track.count; ++part, first += 2) {
        // Each part joins two neighbouring pairs, 0 and 1 with 2 and 3, by two triangles; hence
        // `first` moves on by two.
        for (uint32_t corner : {0u, 1u, 3u, 0u, 3u, 2u}) triangles.push_back(first + corner);
    }
}

void ParticleSystem::DrawParticle(const Particle& one, const Sprite* sprite, float way) {
    uint32_t first = BeginRun(sprite ? sprite->texture.get() : nullptr);
    Vector2 half = one.size * (Lookup(bakedSize, Baked, way) / 2);
    size_t place = vertices.size();
    vertices.resize(place + 4);
    Vertex* corners = &vertices[place];
    if (sprite) {
        float longer = std::max(sprite->rect.width, sprite->rect.height);
        // The sprite's longer side gets the particle's size and the other keeps the proportion: 64
        // by 32 at size 1 gives halves of 0.5 and 0.25.
        half = {half.x * sprite->rect.width / longer, half.y * sprite->rect.height / longer};
        SpriteShape::Simple(*sprite, {-half.x, -half.y, half.x * 2, half.y * 2}, corners);
    } else {
        for (int i = 0; i < 4; ++i) corners[i].position = {i == 1 || i == 2 ? half.x : -half.x, i >= 2 ? half.y : -half.y, 0};
    }
    Vector2 right(1, 0);
    if (stretch > 0) {
        float speed = Vector2(one.velocity).Length();
        if (speed > 1e-4f) right = Vector2(one.velocity) / speed;
        for (int i = 0; i < 4; ++i) {
            // First the particle's own rotation, then the stretch along x, then below the turn
            // into the flight direction. In another order the stretch would not lie along the
            // flight. A stretch of 0.1 at speed 10 doubles the length.
            if (one.rotation != 0) corners[i].position = Rotate(corners[i].position, one.rotation);
            corners[i].position.x *= 1 + stretch * speed;
        }
    } else if (one.rotation != 0) {
        right = Direction(one.rotation);
    }
    Color32 color = Color(one.color) * Lookup(bakedColor, Baked, way);
    for (int i = 0; i < 4; ++i) {
        Vector3 p = corners[i].position;
        // `right` holds cosine and sine of the turn, so this rotates the corner and moves it to
        // the particle.
        corners[i].position = {one.position.x + right.x * p.x - right.y * p.y, one.position.y + right.y * p.x + right.x * p.y, one.position.z};
        corners[i].color = color;
    }
    for (uint32_t corner : SpriteShape::QuadTriangles) triangles.push_back(first + corner);
}

void ParticleSystem::Draw(DrawList& list) {
    if (!shown || particles.empty()) return;
    if (!baked) Bake();
    vertices.clear();
    triangles.clear();
    runs.clear();
    if (trails.on) {
        // The two lists may differ in length: particles born after the last move have no track
        // yet.
        for (size_t i = 0; i < std::min(tracks.size(), particles.size()); ++i) {
            if (tracks[i].count > 0) DrawTrail(particles[i], tracks[i]);
        }
    }

    static std::vector<const Sprite*> frames;
    frames.clear();
    for (const Ref<Sprite>& sprite : sprites) {
        if (sprite) frames.push_back(sprite.get());
    }
    for (const Particle& one : particles) {
        if (one.remaining <= 0) continue;
        const float way = one.lifetime > 0 ? 1 - one.remaining / one.lifetime : 0;
        const Sprite* sprite = nullptr;
        if (!frames.empty()) {
            // Over life, four frames at a way of 0.5 show frame 2, and the limit catches a way of
            // 1. Otherwise the seed picks one, which stays the same for the particle's whole life.
            size_t frame = framesOverLife ? std::min(static_cast<size_t>(way * static_cast<float>(frames.size())), frames.size() - 1) : one.seed % frames.size();
            sprite = frames[frame];
        }
        DrawParticle(one, sprite, way);
    }

    // Only now, with the lists complete: the items point into them, and further growth could move
    // the memory. Trails were built first and so come before the particles.
    for (size_t i = 0; i < runs.size(); ++i) {
        bool last = i + 1 == runs.size();
        DrawItem& item = AddItem(list);
        item.Show(vertices, triangles);
        item.vertices += runs[i].vertex;
        item.vertexCount = static_cast<uint32_t>((last ? vertices.size() : runs[i + 1].vertex) - runs[i].vertex);
        item.triangles += runs[i].triangle;
        item.triangleCount = static_cast<uint32_t>((last ? triangles.size() : runs[i + 1].triangle) - runs[i].triangle);
        item.texture = runs[i].texture;
        item.matrix = space == Space::World ? nullptr : &SpaceToWorld();
    }
}
