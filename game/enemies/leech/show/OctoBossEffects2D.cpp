/*
 * Plays the boss's effects where something happens. OctoBossEffects2D picks a channel by kind and
 * passes on owner and size; the channel moves its object there and sets off its EfektRozw, to
 * which the example burst may be tied as a listener. The set also sees to its own end: after
 * Retire, Update destroys the object once no lease is held and the last effect is
 * effectTailSeconds past.
 */
#include "game/enemies/leech/show/OctoBossEffects2D.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(OctoBossExampleBurst2D, material, color, particles, radius, speed, lifetime, sortingOrder, PlayBurst)
DESCRIBE(OctoBossEffectChannel2D, effect, example)
DESCRIBE(OctoBossEffects2D, hit, legDetached, debrisCollision, debrisDisappear, deathPulse, finalExplosion, shot, sawStart, sawContact,
         sawLoop, sawEnd, headScrape, effectTailSeconds, landing, footPlant)

void OctoBossExampleBurst2D::PlayBurst() {
    // The burst gets an object of its own, so it stays where it began when the channel moves to
    // the next spot.
    const Ref<Object> burst = Object::Create("OctoBoss example burst (EfektRozw)");
    burst->SetPosition(object->Position());
    const Ref<ParticleSystem> system = burst->Add<ParticleSystem>();
    system->Stop(false, true);
    system->duration = 0.1f;
    system->startLifetime = lifetime;
    system->startSpeed = {0.35f * speed * Size, speed * Size};
    system->startSize = {0.4f * radius * Size, radius * Size};
    system->startColor = color;
    system->gravity = 2;
    system->most = particles;
    // With emission off, the particles come in one go from Emit below, and most leaves room for
    // just that many.
    system->emission.on = false;
    system->shape.kind = ParticleSystem::Shape::Kind::Circle;
    system->shape.radius = 0.2f * radius * Size;
    system->colorOverLife = Gradient(Color(1, 1, 1, 1), Color(color.r, color.g, color.b, 0));
    if (material) system->material = material;
    system->order = sortingOrder;
    system->Play(false);
    system->Emit(particles);
    Destroy(burst, lifetime + 0.5f);
}

// An effect that was assigned or is found on the object is used as it is; only a newly added one
// gets PlayBurst as a listener.
void OctoBossEffectChannel2D::OnCreate() {
    if (effect || (effect = object->Get<EfektRozw>())) return;
    effect = object->Add<EfektRozw>();
    effect->NaRozwalEventB = example.Alive();
    if (example) effect->NaRozwalEvent.Add(example, &OctoBossExampleBurst2D::PlayBurst);
}

void OctoBossEffectChannel2D::Play(Vector3 point, Vector2 direction, int ownerId, float size) {
    if (!effect || !object->Active()) return;
    if (direction.LengthSquared() < 0.0001f) direction = {0, 1};
    object->SetPosition(point);
    object->SetAngle(AngleOf(direction));
    // Set before RozwalTo, because PlayBurst scales its speeds and sizes by it.
    if (example) example->Size = size;
    effect->MyId = ownerId;
    // The exchange is reached only when the settings differ, so the warning comes once per
    // channel. The effect is played anyway.
    if ((effect->TrigerEvent_ != EfektRozw::TrigerEvent::FromScript || effect->DeleyTime != 0) && !std::exchange(warned, true)) {
        Log::Warning("[OctoBoss] Use FromScript / DeleyTime=0 on this effect channel. The boss owns its timing.", this);
    }
    effect->RozwalTo(point, direction.Normalized());
}

void OctoBossEffects2D::Initialize(int id, float actorSize) {
    ownerId = id;
    size = actorSize;
    lastPlayed = Time::Now();
}

const Ref<OctoBossEffectChannel2D>& OctoBossEffects2D::ChannelOf(OctoBossEffectKind kind) const {
    switch (kind) {
    case OctoBossEffectKind::Hit: return hit;
    case OctoBossEffectKind::LegDetached: return legDetached;
    case OctoBossEffectKind::DebrisCollision: return debrisCollision;
    case OctoBossEffectKind::DebrisDisappear: return debrisDisappear;
    case OctoBossEffectKind::DeathPulse: return deathPulse;
    case OctoBossEffectKind::FinalExplosion: return finalExplosion;
    case OctoBossEffectKind::Shot: return shot;
    case OctoBossEffectKind::SawStart: return sawStart;
    case OctoBossEffectKind::SawContact: return sawContact;
    case OctoBossEffectKind::SawLoop: return sawLoop;
    case OctoBossEffectKind::SawEnd: return sawEnd;
    case OctoBossEffectKind::Landing: return landing;
    case OctoBossEffectKind::FootPlant: return footPlant;
    default: return headScrape;
    }
}

void OctoBossEffects2D::Play(OctoBossEffectKind kind, Vector2 point, Vector2 direction) {
    const Ref<OctoBossEffectChannel2D>& channel = ChannelOf(kind);
    if (!channel) return;
    // A missing channel leaves time and count alone, while one that is there but inactive still
    // changes both.
    lastPlayed = Time::Now();
    ++PlayedCount;
    channel->Play({point.x, point.y, object->Position().z}, direction, ownerId, size);
}

// Starts the tail anew. Later effects still play and push the end back: with a tail of 6 seconds,
// retiring at 10 and a last effect at 12 keep the object until 18.
void OctoBossEffects2D::Retire() {
    retired = true;
    lastPlayed = Time::Now();
}

void OctoBossEffects2D::UseContinuousSawAudio() {
    // A channel without an assigned effect gets one in its OnCreate, so this call has to come
    // after that to reach it.
    if (sawLoop && sawLoop->effect) sawLoop->effect->SoundPlay = false;
}

void OctoBossEffects2D::Update() {
    if (retired && leases == 0 && Time::Now() - lastPlayed >= effectTailSeconds) Destroy(Ref<Object>(object));
}
