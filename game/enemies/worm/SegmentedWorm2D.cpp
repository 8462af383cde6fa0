/*
 * Moves one piece of a worm, a head with its links, and settles what blows do to it. Every physics
 * step drives the head alone through MoveHead; the links are bodies that joints drag along. A blow
 * to a link goes to its Owner's HitPart, which either passes some of it on to the head or has
 * SplitAt cut the chain there. A cut can end in two living pieces, in one, or in none, and the
 * list parts, front first, decides speed, cuts and debris alike. Pieces report to their Family
 * when they begin and when they die, so Family has to be set before either.
 */
#include "game/enemies/worm/SegmentedWorm2D.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(SegmentedWorm2D, authoredParts, cutMouthPrefab, headRenderer, linkSpacing, minLivingLinks, maxHeadHealth, newHeadHealthFraction,
         baseSpeed, shortSpeedBonus, turnSpeed, waveAmount, waveFrequency, targetScanSeconds, aggroRange, obstacleMask, headRadius, biteMask,
         biteRange, biteDamage, biteCooldown, biteKnockback, spasmSeconds, splitImpulse, debrisSeconds, onBite)
DESCRIBE(SegmentedWormPart2D, maxHealth, armor, maxHitImpulse)
DESCRIBE(SegmentedWormMouth2D, upperJaw, lowerJaw, openAngle, openingSeconds)

namespace {
constexpr Color CutHead{0.35f, 0.78f, 0.66f, 1}, HurtHead{1, 0.55f, 0.3f, 1}, HurtLink{1, 0.56f, 0.32f, 1};
// Flash is in seconds and serves head and links alike; FastestRecoil caps the head's recoil
// however many blows add up.
constexpr float Flash = 0.16f, FastestRecoil = 4;

// Which way a blow pushes. A blow without a usable direction, such as a blast, pushes from its
// source towards what it hit; with no source either, the short direction is all there is.
Vector2 WayOf(const DamageInfo& info, const Object& hit) {
    if (info.Direction.Length() > 0.01f || !info.Obiekt) return info.Direction.Normalized();
    return (const_cast<Object&>(hit).Position().XY() - info.Obiekt->Position().XY()).Normalized();
}
}

// --- Life -------------------------------------------------------------------------------------------------------------

void SegmentedWorm2D::OnCreate() {
    leadBody = object->Get<Body>();
    if (!Family) Family = object->GetAbove<SegmentedWormFamily2D>(true);
    // A head made by GrowHead has no authoredParts and stops here with just its body fetched; its
    // links and health are set there.
    if (initialized || authoredParts.empty() || !Family) return;
    initialized = true;
    HeadHealth = maxHeadHealth;
    // It belongs to the design, so pieces cut off later inherit it and measure their shortness
    // against the whole worm, not against their own first length.
    originalLinkCount = static_cast<int>(authoredParts.size());
    patrolCenter = object->Position().XY();
    for (const Ref<SegmentedWormPart2D>& part : authoredParts) {
        if (!part) continue;
        // Links lie beside the head under the family, not below the head, so a cut can hand them
        // to another head without moving them in the tree.
        part->object->SetParent(Family->object);
        part->Bind(this, true);
        parts.push_back(part);
    }
    Family->Register(this);
}

// With 4 of 10 links left this gives 1 - 0.4 = 0.6, and the default speed rises from 5.2 to 5.2 *
// (1 + 0.6 * 0.38), about 6.4. Without a known original length it counts as whole, which also
// avoids dividing by zero.
float SegmentedWorm2D::Shortness() const {
    if (originalLinkCount <= 0) return 0;
    return 1 - std::min(1.0f, static_cast<float>(parts.size()) / static_cast<float>(originalLinkCount));
}

void SegmentedWorm2D::Update() {
    if (!initialized || !IsAlive) return;
    if (headRenderer) headRenderer->color = Time::Now() < flashUntil ? HurtHead : IsCutHead ? CutHead : Color();
    if (Time::Now() < nextTargetScan) return;
    nextTargetScan = Time::Now() + targetScanSeconds;
    // A target that is still active is kept, so one given through SetTarget holds until it is
    // switched off or gone; only then is the player looked for again.
    if (!target || !target->Active()) target = FindObjectWithTag("Player");
}

// --- Swimming ---------------------------------------------------------------------------------------------------------

void SegmentedWorm2D::PhysicsStep() {
    constexpr float RecoilFades = 7;
    if (!initialized || !IsAlive || !leadBody) return;
    const float dt = Time::FixedStep();
    // In a spasm recoil alone moves the head: it neither steers nor bites. Hunt is set at the end
    // just to leave Spasm, as the next Swim chooses between Hunt and Patrol afresh.
    if (spasmRemaining > 0) {
        spasmRemaining -= dt;
        MoveHead(recoilVelocity * dt);
        leadBody->TurnTo(leadBody->Angle() + 2.3f * std::sin(29 * Time::Now()));
        if (spasmRemaining <= 0) State = MotionState::Hunt;
    } else {
        Swim(dt);
    }
    // Recoil fades while swimming too. At its cap of 4 it takes 4 / 7, about 0.57 s, to die away.
    recoilVelocity = MoveTowards(recoilVelocity, Vector2(), RecoilFades * dt);
}

void SegmentedWorm2D::Swim(float dt) {
    constexpr float Circle = 5;
    const Vector2 here = leadBody->Position(), way = target && target->Active() ? target->Position().XY() - here : Vector2();
    // A target at the very same spot gives no direction, so it counts as none and the worm patrols
    // for that step.
    State = way.LengthSquared() > 0.01f && way.Length() < aggroRange ? MotionState::Hunt : MotionState::Patrol;
    Vector2 wanted = way;
    if (State == MotionState::Patrol) {
        patrolPhase += dt * (1 + 0.5f * Shortness());
        // The point it swims after runs on a looped curve around patrolCenter, not a circle,
        // because y turns at 0.8 of the pace of x. The curve closes after a phase of 10 pi, about
        // 31 s for a whole worm.
        wanted = patrolCenter + Vector2(std::cos(patrolPhase), std::sin(0.8f * patrolPhase)) * Circle - here;
    }
    wanted = wanted.Normalized();
    const float wave = std::sin(Time::Now() * waveFrequency * (1 + 0.45f * Shortness()));
    // The wave bends the course sideways, and normalizing afterwards keeps the speed even. By
    // default a whole worm swings up to about 10 degrees to each side; a bare head, with twice the
    // amount, up to about 20.
    const Vector2 heading = (wanted + wanted.Perpendicular() * (waveAmount * wave * (1 + Shortness()))).Normalized();
    MoveHead((recoilVelocity + heading * (baseSpeed * (1 + Shortness() * shortSpeedBonus))) * dt);
    // The turn limit holds for the body's angle only; the head already moves along heading in this
    // step. A zero heading has no angle, so the body then keeps the one it has.
    if (heading != Vector2()) leadBody->TurnTo(leadBody->Angle() + Clamp(DeltaAngle(leadBody->Angle(), AngleOf(heading)), -turnSpeed * dt, turnSpeed * dt));
    if (State == MotionState::Hunt && way.Length() <= biteRange && Time::Now() >= nextBite) Bite(way.Normalized());
}

// Far from him it slips through earth and rock, and leaves them whole. Near him they bar it, and give way only where they hide him.
void SegmentedWorm2D::MoveHead(Vector2 step) {
    // Away is the gap kept to a wall, Near the distance to the player within which terrain bars
    // the head. Both work on the player himself, even while target is something else.
    constexpr float Away = 0.025f, Near = 8;
    if (step.Length() < 0.001f) return;
    const Vector2 here = leadBody->Position();
    const ContactFilter walls(obstacleMask, false);
    // The probe is a little smaller than the head, so that the head can slide through gaps and
    // along walls that its full radius would brush.
    const RayHit hit = Physics::CircleCast(here, 0.82f * headRadius, step.Normalized(), step.Length(), walls);
    // Only terrain under a TilemapControl can be passed through or gnawed. Any other obstacle has
    // no ground here and bars the head at every distance.
    const Ref<TilemapControl> ground = hit ? hit.collider->object->GetAbove<TilemapControl>() : nullptr;
    if (ground) {
        const Ref<Object> him = FindObjectWithTag("Player");
        if (!him || Distance(him->Position().XY(), here) > Near) return leadBody->MoveTo(here + step);
        if (Physics::Line(here, him->Position().XY(), walls)) Gnaw(*ground, hit);
    }
    if (hit && hit.distance <= 2 * Away) {           // it is in touch with something, as in a tunnel or at an edge: away or along it
        // Takes out the part of the step that goes into the wall and adds a slight push off it.
        // With normal (0, 1) and headRadius 0.48, a step of (0.1, -0.04) becomes (0.1, 0.024).
        // Without the push the head would stay pressed to the wall and every later probe would
        // begin in contact.
        const float inwards = Dot(step, hit.normal);
        if (inwards < 0) step -= hit.normal * inwards;
        step += hit.normal * (headRadius * 0.05f);
    } else if (hit) {
        // Stops short of a wall still ahead: at a hit distance of 0.08 it moves 0.055, and the
        // next steps slide along it.
        step = step.Normalized() * std::max(hit.distance - Away, 0.0f);
    }
    leadBody->MoveTo(here + step);
}

void SegmentedWorm2D::Gnaw(TilemapControl& ground, const RayHit& wall) {
    constexpr float Pause = 0.25f;   // s
    constexpr int Damage = 5;
    // MoveHead may call this every step; the pause holds it to four blows a second, 20 damage at
    // most.
    if (Time::Now() < nextGnaw) return;
    nextGnaw = Time::Now() + Pause;
    DamageInfo blow(Ref<Object>(object), Damage, ID(), -wall.normal, 0, DamageType::Pocisk, wall.point);
    ground.TakeDamage(blow);
}

void SegmentedWorm2D::Bite(Vector2 way) {
    // The wait starts before the checks, so a target that can't be bitten is also tried just once
    // per cooldown. Shorter pieces bite sooner: at shortness 0.6, after 1.1 * 0.85 = 0.935 s.
    nextBite = Time::Now() + biteCooldown * (1 - 0.25f * Shortness());
    if (!target || !biteMask.Has(target->layer)) return;
    const Ref<ITakeDamage> prey = target->GetAbove<ITakeDamage>();
    if (!prey || prey->ID() == ID() || prey->HitPoints() < 1) return;
    DamageInfo bite(Ref<Object>(object), biteDamage, ID(), way, biteKnockback, DamageType::Pocisk, target->Position().XY());
    prey->TakeDamage(bite);
    onBite.Raise();
}

// --- Hits -------------------------------------------------------------------------------------------------------------

void SegmentedWorm2D::TakeDamage(DamageInfo& info) {
    // All pieces of a family share one ID, so none of them can hurt another or itself.
    if (!IsAlive || info.Damage < 1 || info.ID == ID()) return;
    flashUntil = Time::Now() + Flash;
    // Knockback adds to the recoil still under way. A strength of 20 gives 7.6, cut down to 4.
    if (info.KnockbackStrenght > 0) recoilVelocity = ClampLength(recoilVelocity + info.Direction.Normalized() * (info.KnockbackStrenght * 0.38f), FastestRecoil);
    LoseLife(info.Damage, info);
}

void SegmentedWorm2D::LoseLife(int damage, const DamageInfo& hit) {
    HeadHealth = std::max(HeadHealth - damage, 0);
    if (HeadHealth == 0) Die(hit);
}

void SegmentedWorm2D::HitPart(const Ref<SegmentedWormPart2D>& part, const DamageInfo& info) {
    // A link that is no longer in this piece, because it was cut away, has no more say in its
    // health.
    if (!IsAlive || std::ranges::find(parts, part) == parts.end()) return;
    // Must be read before Suffer changes it, since the overflow below is counted from it.
    const int before = part->Health;
    if (part->Suffer(info)) return SplitAt(part, info);
    if (info.DamageTypeT == DamageType::Rozerwanie || info.Damage < before) return;
    // A link with 10 left that takes 30 passes on (30 - 10 + 1) / 4 = 5. A blow that just equals
    // its health would give 0, so at least 1 always gets through.
    LoseLife(std::max(1, (info.Damage - before + 1) / 4), info);   // what a link can't bear hurts the whole
}

// --- Cuts -------------------------------------------------------------------------------------------------------------

void SegmentedWorm2D::SplitAt(const Ref<SegmentedWormPart2D>& part, const DamageInfo& info) {
    const auto cut = std::ranges::find(parts, part);
    // The struck link itself is lost to both sides. If the third of ten is cut, front keeps 2 and
    // rear gets 7; if the first is cut, front is empty and dies while rear may live on.
    Links front(parts.begin(), cut), rear(cut + 1, parts.end());
    const int least = minLivingLinks;
    const bool frontDies = static_cast<int>(front.size()) < least;
    const bool rearLives = static_cast<int>(rear.size()) >= least && Family->CanAddFragment(frontDies);
    const Vector2 way = info.Direction.Length() > 0.01f ? info.Direction.Normalized() : object->Up().XY();
    parts = front;
    Family->ShowCut(part->object->Position().XY(), way);
    if (const Ref<Collider> solid = part->object->Get<Collider>()) solid->SetEnabled(false);
    // The rear has to register before the front dies below. Otherwise the family could stand empty
    // for a moment, count as defeated and refuse the new piece.
    if (rearLives) GrowHead(*part, rear, way * splitImpulse);
    else DetachDebris(rear, way * splitImpulse);
    Destroy(Ref<Object>(part->object));
    if (frontDies) {
        // Emptying parts here throws the links against the cut; Die then finds none left to throw
        // a second time.
        DetachDebris(std::exchange(parts, {}), way * -splitImpulse);
        return Die(info);
    }
    // The mouth sits behind the middle of the last link, 0.756 at the default spacing, and is
    // turned round to face the cut.
    PlaceMouth(parts.back()->object, {-0.42f * linkSpacing, 0}, 180);
    Family->ShowTargets();
    BeginSpasm(way * -splitImpulse);
}

// What was cut off lives on behind a new mouth.
void SegmentedWorm2D::GrowHead(const SegmentedWormPart2D& cut, Links rear, Vector2 impulse) {
    const Ref<Object> head = Object::Create("Split Worm - new cut mouth", Family->object);
    // Kept inactive until it is fully put together, so it doesn't start with half its fields set.
    head->SetActive(false);
    head->layer = object->layer;
    head->SetPose(cut.object->Position(), rear.front()->object->Rotation());
    const Ref<SpriteRenderer> look = head->Add<SpriteRenderer>();
    if (headRenderer) {
        look->sprite = headRenderer->sprite;
        look->material = headRenderer->material;
        look->sortingLayer = headRenderer->sortingLayer;
        look->order = headRenderer->order;
    }
    look->color = CutHead;
    const Ref<Body> body = head->Add<Body>();
    body->SetKind(BodyKind::Kinematic);
    body->gravityScale = 0;
    body->fullKinematicContacts = true;
    const Ref<CircleCollider> shape = head->Add<CircleCollider>();
    shape->SetRadius(headRadius);
    if (const Ref<Collider> before = object->Get<Collider>()) shape->SetMeets(before->Meets());   // it pushes nobody whom the first one doesn't

    const Ref<SegmentedWorm2D> worm = head->Add<SegmentedWorm2D>();
    // Copies the design part alone: tuning and original length, but not health, links, timers or
    // recoil, which each piece has for itself.
    static_cast<SegmentedWormDesign&>(*worm) = *this;
    worm->initialized = worm->IsCutHead = true;
    worm->headRenderer = look;
    worm->Family = Family;
    worm->target = target;
    // Counted from the full health of a head, not from what the old one has left: 65 by default.
    worm->HeadHealth = std::max(1, CeilToInt(newHeadHealthFraction * static_cast<float>(maxHeadHealth)));
    worm->patrolCenter = head->Position().XY();
    worm->parts = rear;
    // Links keep their wounds, and from here on their hits go to the new head.
    for (const Ref<SegmentedWormPart2D>& part : rear) part->Bind(worm, false);
    // This joint held on to the link that is about to be destroyed; now it hangs on the new head,
    // with its anchors as they were.
    if (const Ref<FixedJoint> joint = rear.front()->object->Get<FixedJoint>()) joint->connected = body;
    head->SetActive(true);
    PlaceMouth(head, {0.6f * headRadius, 0}, 0);
    // Registering shows the links to guns and makes the health count, so both must be set by now.
    Family->Register(worm);
    worm->BeginSpasm(impulse);
}

void SegmentedWorm2D::PlaceMouth(const Ref<Object>& end, Vector2 place, float angle) const {
    if (!cutMouthPrefab) return;
    const Ref<Object> mouth = Copy(cutMouthPrefab->object, end);
    mouth->SetLocalPosition(place);
    mouth->SetLocalRotation(Quaternion::AroundZ(angle));
    mouth->Get<SegmentedWormMouth2D>()->OpenFromCut();
}

void SegmentedWorm2D::BeginSpasm(Vector2 impulse) {
    State = MotionState::Spasm;
    spasmRemaining = spasmSeconds;
    recoilVelocity = ClampLength(recoilVelocity + impulse * 0.22f, FastestRecoil);
    for (size_t k = 0; k < parts.size(); ++k) {
        const Ref<Body> body = parts[k]->object->Get<Body>();
        const Vector2 aside = parts[k]->object->Up().XY() * (splitImpulse * (k % 2 ? -0.45f : 0.45f));
        // The push weakens down the chain and the sideways part alternates, which makes it writhe.
        // With an impulse of 3.5 the first link gets 3.5 along and 1.575 aside, the third a third
        // of both.
        if (body) body->AddImpulse((impulse + aside) / static_cast<float>(k + 1));
    }
}

void SegmentedWorm2D::DetachDebris(const Links& links, Vector2 impulse) const {
    for (size_t k = 0; k < links.size(); ++k) {
        const Ref<Object> link = links[k]->object;
        // Only the front link is unhooked; the rest stay jointed and fall as one chain.
        if (const Ref<FixedJoint> joint = k == 0 ? link->Get<FixedJoint>() : nullptr) {
            joint->SetEnabled(false);
            Destroy(Ref<Component>(joint));
        }
        links[k]->Die();
        // Out of the family, so that debris neither moves nor vanishes with it when the last piece
        // dies.
        link->SetParent(nullptr);
        if (const Ref<Body> body = link->Get<Body>()) body->AddImpulse(impulse / static_cast<float>(k + 1));
        // With three links and 2.2 s they begin to shrink at 0, 0.55 and 1.1 s, yet all finish at
        // 2.2 s, when they are destroyed.
        const float waits = debrisSeconds * static_cast<float>(k) / static_cast<float>(links.size() + 1);   // it crumbles from its front
        Tweens::Scale(link, 0.05f, debrisSeconds - waits).SetDelay(waits).SetEase(Ease::InQuad);
        Destroy(link, debrisSeconds);
    }
}

void SegmentedWorm2D::Die(const DamageInfo& hit) {
    // A second call does nothing, so a piece is reported dead once. FragmentDied still reads where
    // the head is, so Destroy comes last.
    if (!std::exchange(IsAlive, false)) return;
    State = MotionState::Dead;
    Family->ShowCut(object->Position().XY(), hit.Direction);
    DetachDebris(std::exchange(parts, {}), recoilVelocity + Vector2(0, splitImpulse));
    Family->FragmentDied(this, hit);
    Destroy(Ref<Object>(object));
}

// --- A link -----------------------------------------------------------------------------------------------------------

void SegmentedWormPart2D::OnCreate() {
    Health = maxHealth;
    if (armor) baseColor = armor->color;
}

void SegmentedWormPart2D::Bind(Ref<SegmentedWorm2D> owner, bool restoreHealth) {
    Owner = owner;
    // A link whose health was never set, or is used up, gets it in full even when wounds are to be
    // kept.
    if (restoreHealth || Health < 1) Health = maxHealth;
}

void SegmentedWormPart2D::TakeDamage(DamageInfo& info) {
    if (Owner && info.Damage > 0 && info.ID != Owner->ID()) Owner->HitPart(this, info);
}

void SegmentedWormPart2D::Die() {
    constexpr Color Pale{0.55f, 0.5f, 0.62f, 1};
    constexpr int BehindAllWhoLive = -15;
    Owner = nullptr;
    // Update paints it, so a link that was just hit flashes out before it turns pale.
    baseColor = Pale;
    if (armor) armor->order = BehindAllWhoLive;
}

bool SegmentedWormPart2D::Suffer(const DamageInfo& info) {
    flashUntil = Time::Now() + Flash;
    const Ref<Body> body = object->Get<Body>();
    if (body && info.KnockbackStrenght > 0) {
        // Pushing at the point of the hit lets a blow off the middle spin the link as well.
        body->AddImpulseAt(WayOf(info, *object) * std::min(maxHitImpulse, info.KnockbackStrenght), info.HitPoint.value_or(object->Position().XY()));
    }
    const bool tears = info.DamageTypeT == DamageType::Rozerwanie;
    // Only tearing can bring a link to 0. From 55, a blow of 60 leaves 0 and cuts if it tears, and
    // leaves 1 if it doesn't.
    Health = std::max(Health - info.Damage, tears ? 0 : 1);
    return Health < 1;
}

void SegmentedWormPart2D::Update() {
    if (armor) armor->color = Time::Now() < flashUntil ? HurtLink : baseColor;
}

// --- A mouth ----------------------------------------------------------------------------------------------------------

void SegmentedWormMouth2D::OpenFromCut() {
    Opening = 0;
    // Poses the jaws at once, so the mouth isn't seen for a frame as its template left it.
    Update();
}

void SegmentedWormMouth2D::Update() {
    // Grows evenly and stops at 1. Each jaw turns by openAngle its own way, so at 30 they end 60
    // degrees further apart.
    Opening = MoveTowards(Opening, 1, Time::Delta() / openingSeconds);
    if (upperJaw) upperJaw->SetLocalRotation(Quaternion::AroundZ(openAngle * Opening));
    if (lowerJaw) lowerJaw->SetLocalRotation(Quaternion::AroundZ(-openAngle * Opening));
}
