/*
 * Ties a creature's body and life cycle to the game's hit points, enemy list, health bars and
 * pool. SpawnAt starts a life, and the life cycle's spawn event runs ResetForSpawn, which
 * registers the mech and binds a damage proxy to its parts. Proxies pass hits to ReceiveDamage,
 * which works out knockback and sets the hit points; at zero OnHealthChanged lets the life cycle
 * die. The return to the pool waits for a pause or a running death show to end, while LateUpdate
 * also watches for mechs that left the planet.
 */
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/creatures2d/body/CreatureHitboxRig2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureGameBridge2D.h"
#include "game/enemies/mechs/body/MechAttachments.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"
#include "game/enemies/mechs/show/CreatureQztDamagePresentation2D.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/grid/GridManager.h"
#include "game/scenery/hanging/MobileFlag2D.h"

DESCRIBE(CreatureQztEnemyBridge, enemyId, incomingKnockbackMultiplier, minimumHitDeltaSpeed, maximumHitDeltaSpeed, upwardProjectileMultiplier,
         maximumUpwardProjectileSpeed, isolatedHitGap, sustainedHitDeltaSpeed, defeatOutsidePlanet, playAreaCheckInterval,
         outsidePlanetConfirmation, belowPlanetMargin, besidePlanetMargin)
DESCRIBE(CreatureQztDamageProxy)

bool CreatureQztEnemyBridge::Paused() { return CreatureQztPlayerSensor2D::Paused(); }

int CreatureQztEnemyBridge::HitPoints() const { return health ? health->LifeT : 0; }

// The pool pointer stays set after the mech is given back, so the pool itself is asked whether the
// object is out at the moment.
bool CreatureQztEnemyBridge::IsPooled() const { return pool && pool->Gave(object); }

// --- A life

void CreatureQztEnemyBridge::OnCreate() {
    health = object->Get<Life>();
    lifecycle = object->Get<CreatureAgentLife2D>();
    creature = object->Get<ProceduralCreature2D>();
    hitboxes = object->Get<CreatureHitboxRig2D>();
    groundAi = object->Get<CreatureQztGroundAi2D>();
    tactics = object->Get<CreatureQztTactics2D>();
    damagePresentation = object->Get<CreatureQztDamagePresentation2D>();
    flags = object->GetAllBelow<MobileFlagMotion>(true);
    flagMounts = object->GetAllBelow<CreatureFlagMount2D>(true);
    // These subscriptions drive most of the class: spawning, dying and leaving come back here as
    // events, so a death started elsewhere takes the same path as one by damage.
    lifecycle->onSpawned.Add(this, &CreatureQztEnemyBridge::ResetForSpawn);
    lifecycle->onDied.Add(this, &CreatureQztEnemyBridge::OnCreatureDied);
    lifecycle->ReturnRequested.Add(this, &CreatureQztEnemyBridge::OnReturnRequested);
    health->HelthChange.Add(this, &CreatureQztEnemyBridge::OnHealthChanged);
}

void CreatureQztEnemyBridge::Start() {
    if (!pool) SpawnAt(object->Position());   // it was put into the scene
}

void CreatureQztEnemyBridge::OnTaken(Pool& owner) {
    pool = &owner;
    SpawnAt(object->Position());
}

void CreatureQztEnemyBridge::OnGivenBack(Pool&) {
    ReleaseHealthBar();
    // Set before Despawn: hits are ignored from here on, and a return requested meanwhile stops at
    // the first check in ReturnToPool.
    returning = true;
    Unregister();
    lifecycle->Despawn();
}

void CreatureQztEnemyBridge::OnDisable() {
    ReleaseHealthBar();
    Unregister();
}

void CreatureQztEnemyBridge::SpawnAt(Vector2 bodyCentre) {
    lifecycle->Spawn(bodyCentre);
    // The mech's own AI takes over if it is there and enabled. Otherwise the library's bridge is
    // told that a brain from outside steers.
    if (groundAi && groundAi->ActiveAndEnabled()) groundAi->ApplyForSpawn();
    else if (Ref<CreatureGameBridge2D> bridge = object->Get<CreatureGameBridge2D>()) bridge->UseExternalBrain();
}

void CreatureQztEnemyBridge::ResetForSpawn() {
    nextContactImpact = 0;
    // The old bar and list entry have to go first: both are found through PozBar and
    // registryTarget, which are replaced below.
    ReleaseHealthBar();
    Unregister();
    if (Ref<CreatureAgent2D> brain = object->Get<CreatureAgent2D>()) brain->team = enemyId;
    if (Ref<CreatureCombatDriver2D> gate = object->Get<CreatureCombatDriver2D>()) gate->team = enemyId;
    returning = deathReported = returnAfterPause = false;
    damageStep = -1;
    // Far enough back that the first hit of a life counts as an isolated one and pushes with full
    // strength.
    lastPhysicalHit = -999;
    queuedKnockback = deathImpulse = {};
    sourcesThisStep.clear();
    ResetPlayArea();
    BindProxies();
    registryTarget = health->PozBar = hitboxes && hitboxes->proxyBody ? hitboxes->proxyBody->object : creature->Rear->object;
    registry = MyFunction::Shared();
    registry->EnemyList.push_back(registryTarget);
    // At least 1, because a life of 0 would make OnHealthChanged kill the mech while it spawns.
    health->SetLife_(std::max(1, health->Full()));
    for (const Ref<CreatureFlagMount2D>& mount : flagMounts) mount->ResetSway();
    // The flags are reset in the next LateUpdate, not during the spawn itself.
    resetFlags = true;
}

void CreatureQztEnemyBridge::BindProxies() {
    std::vector<Ref<Object>> parts = {creature->Rear->object, creature->Front->object};
    if (hitboxes) {
        if (hitboxes->proxyBody) parts.emplace_back(hitboxes->proxyBody->object);
        for (const Ref<CreatureHitbox2D>& hitbox : hitboxes->hitboxes) {
            hitbox->object->layer = object->layer;   // creatures don't feel each other's
            parts.emplace_back(hitbox->object);
        }
    }
    // GetOrAdd makes this repeatable: a mech that comes out of the pool again keeps its proxies
    // and just binds them anew.
    for (const Ref<Object>& part : parts) part->GetOrAdd<CreatureQztDamageProxy>()->Bind(this);
}

void CreatureQztEnemyBridge::Unregister() {
    // A null registry means "not in the list", so the many callers on the way out may overlap.
    // registryTarget is kept on purpose: OnCreatureDied still tests it after this call.
    if (!registry) return;
    std::erase(registry->EnemyList, registryTarget);
    std::erase(registry->EnemyListOutside, registryTarget);
    registry = nullptr;
}

// Bars come out of a pool: one that follows somebody else by now stays.
void CreatureQztEnemyBridge::ReleaseHealthBar() {
    // The mech lets go of the bar in any case; whether the bar also goes back to its pool is
    // decided by whom it follows now.
    Ref<IHealthObserver> bar = std::exchange(health->HealthBarSkr, nullptr);
    if (!bar || !health->PozBar || bar->Target_() != health->PozBar) return;
    Pool* gui = Pools::Find("GUI");
    Ref<Object> shown = bar->ZespamowanyHealthBar();
    if (gui && shown && gui->Gave(shown)) gui->GiveBack(shown);
}

// --- Hits

float CreatureQztEnemyBridge::Mass() const { return creature->Rear->Mass() + creature->Front->Mass(); }

void CreatureQztEnemyBridge::Push(const Ref<CreatureHitbox2D>& hitbox, Vector2 point, Vector2 impulse) {
    // Each push gets a fresh number, so no two pushes from this mech share one.
    creature->ApplyImpact(hitbox ? hitbox->part : CreaturePartKind2D::Body, hitbox ? hitbox->index : 0, point, impulse, ++attackSequence);
}

// Whoever touches it only pushes it, and not all the time.
void CreatureQztEnemyBridge::ReceivePush(const DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, Vector2 point) {
    if (Time::NowExact() < nextContactImpact || !creature->Impacts || damage.KnockbackStrenght <= 0) return;
    nextContactImpact = Time::NowExact() + 0.3;
    const Vector2 way = damage.Direction.Normalized();
    if (!CreatureMath2D::Finite(way)) return;
    // Touching can bring the mech up to a slow walking speed and no further. With mass 10 and size
    // 1 a standing mech takes at most 3.5; one already moving that way at 0.2 takes 1.5, and from
    // 0.35 on it takes nothing.
    const float most = Mass() * std::max(0.0f, 0.35f * std::sqrt(creature->SizeScale()) - Dot(way, creature->Velocity()));
    const float push = std::min(damage.KnockbackStrenght * incomingKnockbackMultiplier, most);
    if (push > 0) Push(hitbox, point, way * push);
}

bool CreatureQztEnemyBridge::SourceIsNew(const Ref<Object>& source) {
    // The first hit of a physics step clears what the step before left behind, queuedKnockback
    // included. Knockback reads that sum, so this method has to run before it.
    if (damageStep != Time::LastStep()) {
        damageStep = Time::LastStep();
        queuedKnockback = {};
        sourcesThisStep.clear();
    }
    // Hits without a source can't be told apart, so all of them count.
    if (!source) return true;
    if (std::find(sourcesThisStep.begin(), sourcesThisStep.end(), source) != sourcesThisStep.end()) return false;
    sourcesThisStep.push_back(source);
    return true;
}

// A single hit pushes well; sustained fire doesn't carry it away.
Vector2 CreatureQztEnemyBridge::Knockback(const DamageInfo& damage) {
    const float mass = Mass(), scale = std::sqrt(creature->SizeScale());
    const Vector2 way = damage.Direction.Normalized();
    float push = std::max(damage.KnockbackStrenght, 0.0f) * incomingKnockbackMultiplier;
    if (push <= 0 || !CreatureMath2D::Finite(way)) return {};
    // Weak hits are raised to the minimum and strong ones cut. With mass 10, size 1 and the
    // default values, a strength of 5 becomes 20, which lies between 15 and 40 and stays.
    push = Clamp(push, mass * minimumHitDeltaSpeed * scale, mass * maximumHitDeltaSpeed * scale);
    // Leaves only the room up to the top speed along the hit. Pushes queued in this step are added
    // because the velocity may not show them yet. A mech of mass 10 already moving that way at 3
    // has room for 10, not 20.
    push = std::min(push, mass * std::max(0.0f, maximumHitDeltaSpeed * scale - Dot(way, creature->Velocity() + queuedKnockback / mass)));
    if (push <= 0) return {};
    // Under sustained fire the same push of 20 shrinks to 6. The time is renewed by each hit that
    // pushes, so full strength comes back only after a gap of isolatedHitGap.
    if (Time::NowExact() - lastPhysicalHit < isolatedHitGap) push = std::min(push, mass * sustainedHitDeltaSpeed * scale);
    lastPhysicalHit = Time::NowExact();

    Vector2 impulse = way * push;
    // Only projectiles that push upwards are treated specially. The limit counts the rise the mech
    // already has, so a row of shots can't add up beyond it. The default values change nothing
    // here.
    if (damage.DamageTypeT == DamageType::Pocisk && impulse.y > 0) {
        impulse.y *= upwardProjectileMultiplier;
        const float most = mass * std::max(0.0f, maximumUpwardProjectileSpeed * scale - (creature->Velocity().y + queuedKnockback.y / mass));
        if (maximumUpwardProjectileSpeed > 0) impulse.y = std::min(impulse.y, most);
    }
    return CreatureMath2D::Finite(impulse) ? impulse : Vector2();
}

void CreatureQztEnemyBridge::ReceiveDamage(DamageInfo& damage, const Ref<CreatureHitbox2D>& hitbox, const Ref<Collider>& shape) {
    // Hits below 1 point end here, contact included, so a touch that does no damage doesn't push
    // either.
    if (!ActiveAndEnabled() || returning || !lifecycle->Alive || Paused() || damage.Damage < 1) return;
    if (damage.Obiekt && damage.Obiekt->IsBelow(*object)) return;   // its own shot
    // Best place first: the point the hit brings along, else the spot on the collider nearest to
    // the source, else the creature's centre.
    Vector2 point = damage.HitPoint           ? *damage.HitPoint
                    : shape && damage.Obiekt  ? shape->ClosestPoint(damage.Obiekt->Position())
                                              : creature->Position();
    if (!CreatureMath2D::Finite(point)) point = creature->Position();
    // Contact leaves before SourceIsNew, so touching a mech doesn't use up the one hit its source
    // has in this step.
    if (damage.IsContactDamage) return ReceivePush(damage, hitbox, point);
    if (!SourceIsNew(damage.Obiekt)) return;

    const Vector2 impulse = Knockback(damage);
    Vector2 way = damage.Direction.Normalized();
    if (!CreatureMath2D::Finite(way)) way = {};
    // Hits from its own side still hurt, but the tactics don't change their amount and neither
    // tactics nor AI react to them.
    const bool byOthers = damage.ID != enemyId;
    const int amount = tactics && byOthers ? tactics->AdjustDamage(damage.Damage, point, way) : damage.Damage;
    const int left = std::max(health->LifeT - amount, 0);
    // Setting the life can end this life and even lead to the next one. The number tells
    // afterwards whether the mech is still in the life that was hit.
    const uint32_t version = lifecycle->LifeVersion;
    // A survivor is pushed at once. For a deadly hit the impulse goes through deathImpulse to Die
    // instead, so it isn't applied twice.
    if (left > 0 && creature->Impacts && impulse.LengthSquared() > 0.000001f) {
        queuedKnockback += impulse;
        Push(hitbox, point, impulse);
    }
    // Told before the life changes, so the show already knows how many hit points will be left
    // when death follows.
    if (damagePresentation) damagePresentation->NotifyDamage(left, health->Full(), point, way);
    if (left < 1) ReleaseHealthBar();
    deathImpulse = impulse;
    health->SetLife_(left);
    // Cleared again, or a later death from another cause would throw the body with this old
    // impulse.
    deathImpulse = {};

    if (left > 0 && byOthers) {
        if (tactics) tactics->NotifyDamage(amount, way);
        if (groundAi) groundAi->NotifyIncomingHit(way, point);
    }
    if (damagePresentation && lifecycle->LifeVersion == version) damagePresentation->NotifyEveryHurt(point, way);
}

// --- Its end

void CreatureQztEnemyBridge::OnHealthChanged() {
    if (health->LifeT <= 0 && lifecycle->Alive) lifecycle->Die(deathImpulse);
}

void CreatureQztEnemyBridge::OnCreatureDied() {
    // Reports a death once per life; ResetForSpawn clears the mark.
    if (std::exchange(deathReported, true)) return;
    ReleaseHealthBar();
    // Death may come without damage, as in CheckPlayArea. The hit points then follow here, and
    // Alive keeps OnHealthChanged from starting a second death.
    if (health->LifeT > 0) health->SetLife_(0);
    Unregister();
    if (registryTarget) Actions::WrogZabity.Raise(object);   // who sent it out knows this object
}

void CreatureQztEnemyBridge::OnReturnRequested(CreatureAgentLife2D&) {
    // Only noted here; LateUpdate asks again in each frame until neither the pause nor the death
    // show holds it back.
    if (Paused() || (damagePresentation && damagePresentation->DeathPlaying())) returnAfterPause = true;
    else ReturnToPool();
}

void CreatureQztEnemyBridge::LateUpdate() {
    if (returnAfterPause && !Paused() && !(damagePresentation && damagePresentation->DeathPlaying())) {
        returnAfterPause = false;
        ReturnToPool();
    }
    CheckPlayArea();
    if (!std::exchange(resetFlags, false)) return;
    for (const Ref<MobileFlagMotion>& flag : flags) flag->ResetMotion();
}

void CreatureQztEnemyBridge::ReturnToPool() {
    if (returning) return;
    // Both are read before the object is given back, since that changes the life cycle. A mech
    // returned alive raises no DefeatCompleted.
    const bool defeated = deathReported && !lifecycle->Alive;
    const uint32_t life = lifecycle->LifeVersion;
    returning = true;
    Unregister();
    if (IsPooled()) pool->GiveBack(object);
    else lifecycle->Despawn();
    // Raised last, so listeners find the mech already out of the list and handed back.
    if (defeated) DefeatCompleted.Raise(*this, life);
}

// --- Off the planet

void CreatureQztEnemyBridge::ResetPlayArea() {
    playAreaPlanet = nullptr;
    playAreaGrid = nullptr;
    playAreaBound = false;
    // TryPlayArea compares this place with the planet's bounds to decide whether the mech belongs
    // there.
    spawnBodyPosition = creature->Position();
    playAreaElapsed = outsidePlanetTime = 0;
    // Those that come together look in different frames.
    playAreaDelay = std::max(playAreaCheckInterval, 0.5f) * (0.5f + static_cast<float>(static_cast<uint32_t>(object->Id()) % 101) / 202);
}

bool CreatureQztEnemyBridge::TryPlayArea(Bounds& area) {
    Ref<MojaPlaneta> planet = MojaPlaneta::instance;
    Ref<GridManager> grid = planet ? planet->GlownyGrid : nullptr;
    if (!planet || !planet->ActiveAndEnabled() || !grid || !grid->ActiveAndEnabled()) return false;
    area = grid->BoundsOfWorld;
    if (!CreatureMath2D::Finite(area.Min()) || !CreatureMath2D::Finite(area.Max()) || area.extents.x <= 0 || area.extents.y <= 0) return false;
    // Once bound, only the same planet and grid count. After a change of planet the mech is no
    // longer judged by bounds it never belonged to.
    if (playAreaBound) return planet == playAreaPlanet && grid == playAreaGrid;

    const float beside = std::max(besidePlanetMargin, 12 * creature->SizeScale());
    const Vector2 way = spawnBodyPosition - area.center.XY();
    // Written as a negated "inside" so that a position that is not a number fails too and binds
    // nothing.
    if (!(std::abs(way.x) <= area.extents.x + beside && std::abs(way.y) <= area.extents.y + beside)) return false;
    playAreaPlanet = planet;
    playAreaGrid = grid;
    return playAreaBound = true;
}

void CreatureQztEnemyBridge::CheckPlayArea() {
    if (!defeatOutsidePlanet || returning || Paused() || !creature->Ready) return;
    playAreaElapsed += Time::Delta();
    playAreaDelay -= Time::Delta();
    if (playAreaDelay > 0) return;
    // The whole time since the last look, as a single frame's delta would make the confirmation
    // far too slow.
    const float since = std::exchange(playAreaElapsed, 0);
    playAreaDelay = std::max(playAreaCheckInterval, 0.5f);

    const float s = creature->SizeScale();
    const Vector2 at = creature->Position();
    Bounds area;
    // There is no limit upwards, only below and to the sides. Margins grow with size: at size 4
    // the defaults give 32 below, from 8 * 4, but still 60 beside.
    const bool outside = TryPlayArea(area) && CreatureMath2D::Finite(at) &&
                         (at.y < area.Min().y - std::max(belowPlanetMargin, 8 * s) || std::abs(at.x - area.center.x) > area.extents.x + std::max(besidePlanetMargin, 12 * s));
    // The first look outside merely starts the clock with a tiny value. With an interval of 1 s
    // and a confirmation of 2 s the third look in a row ends it; one look inside starts over.
    outsidePlanetTime = !outside ? 0 : outsidePlanetTime <= 0 ? 0.0001f : outsidePlanetTime + since;
    if (outsidePlanetTime < std::max(outsidePlanetConfirmation, 1.0f)) return;
    const uint32_t version = lifecycle->LifeVersion;
    if (lifecycle->Alive) lifecycle->Die({});
    // Dying may already have sent the mech back or into a new life, hence the checks. This way out
    // doesn't wait for the death show.
    if (!lifecycle->Alive && lifecycle->LifeVersion == version && ActiveAndEnabled() && !returning) ReturnToPool();
}

// --- What is hit

void CreatureQztDamageProxy::Bind(Ref<CreatureQztEnemyBridge> target) {
    owner = target;
    hitbox = object->Get<CreatureHitbox2D>();
    shape = object->Get<Collider>();
}

void CreatureQztDamageProxy::TakeDamage(DamageInfo& damageInfo) {
    // Parts without a hitbox pass on every hit while they have an owner. A hitbox that is not
    // active swallows its hits.
    if (owner && (!hitbox || hitbox->IsActive())) owner->ReceiveDamage(damageInfo, hitbox, shape);
}
