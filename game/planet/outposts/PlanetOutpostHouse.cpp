/*
 * Runs one enemy house from its placing to its end. Update does nothing until Initialize has
 * handed over the owner and the state; then in each frame it checks the ground, lets Watch start a
 * wave and lets Turret aim and fire. Waves run as a routine beside Update, with the sending flag
 * keeping them to one at a time. Waves started and destruction are written into the shared state,
 * which the planet's record holds too. Damage and lost ground both end in DestroyHouse.
 */
#include "game/planet/outposts/PlanetOutpostHouse.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/combat/shots/FireBullet.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/common/Values.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/fights/EnemyDoor.h"
#include "game/items/loot/Loot.h"
#include "game/planet/outposts/PlanetOutpostSystem.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlanetaData.h"
#include "game/scenery/Lamps.h"

DESCRIBE(PlanetOutpostHouse, Door, Spawner, SpawnPoint, Gun, Aim, Barrel, FireFeedback, GunEmission, Health, HurtEffect, DestroyEffect, ColorFeedback, MyFunction, AimTarget)

void PlanetOutpostHouse::Initialize(Ref<PlanetOutpostSystem> system, Shared<PlanetOutpostState> saved, int seed) {
    owner = system;
    state = std::move(saved);
    // Mixing in the place gives houses of one planet different sequences, while the same house
    // repeats its own for the same seed. Unsigned numbers let the product wrap without undefined
    // overflow. Seed 10 at X 3, Y 5 gives 10 ^ 5 ^ 1191 = 1192.
    random = SeededRandom(static_cast<int32_t>(static_cast<uint32_t>(seed) ^ static_cast<uint32_t>(state->Y) ^ static_cast<uint32_t>(state->X) * 397u));
    nextWave = Time::Now() + 2 + 3 * static_cast<float>(random.Sample());
    // Turret measures each recoil from this place, and OnDisable puts the barrel back there.
    if (Barrel) barrelRest = Barrel->LocalPosition();
    if (!Gun) return;
    Gun->SetDamage = true;
    Gun->DamageT = std::max<int>(1, owner->Settings->BulletDamage);
}

void PlanetOutpostHouse::OnEnable() {
    // The state may still be empty here, since PutUp calls Initialize only after copying the
    // template; such a house counts as standing.
    destroyed = state && state->Destroyed;
    // At least 1, because TakeDamage ignores a house without hit points.
    if (Health) Health->SetLife_(std::max(1, Health->Full()));
    if (destroyed || !Health || !MyFunction) return;
    std::vector<Ref<Object>>& enemies = MyFunction->EnemyList;
    if (std::ranges::find(enemies, Target()) == enemies.end()) enemies.push_back(Target());
}

void PlanetOutpostHouse::OnDisable() {
    Warn(false);
    recoil.Kill();
    if (Barrel) Barrel->SetLocalPosition(barrelRest);
    // A wave that is cut off midway doesn't reach its own reset, and with the flag left on Watch
    // would start no other.
    sending = false;
    if (!MyFunction) return;
    std::erase(MyFunction->EnemyList, Target());
    std::erase(MyFunction->EnemyListOutside, Target());
}

void PlanetOutpostHouse::Update() {
    if (!owner || !state || state->Destroyed) return;
    // The test looks up tiles for every column, so it runs once a second; the first Update does it
    // at once, as the time starts at 0.
    if (Time::Now() >= nextGroundCheck) {
        nextGroundCheck = Time::Now() + 1;
        if (!owner->Supported(*state)) return DestroyHouse({0, 1});
    }
    Watch();
    Turret();
}

// --- Waves

void PlanetOutpostHouse::Watch() {
    const PlanetOutpostSettings& settings = *owner->Settings;
    if (!Spawner || !Spawner->PlayerPoz || Distance(Spawner->PlayerPoz->position.XY(), object->Position().XY()) > settings.ActivationRange) return;
    // The count of waves is kept in the state, so coming back to the planet doesn't renew them.
    // HasCapacity stands last because it also tidies the owner's list.
    if (sending || Time::Now() < nextWave || state->WavesStarted >= std::max(1, settings.WavesPerHouse) || !owner->HasCapacity()) return;
    StartRoutine(Wave());
}

Routine PlanetOutpostHouse::Wave() {
    const PlanetOutpostSettings& settings = *owner->Settings;
    const int level = DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1;
    std::vector<CompWroga> kinds;
    for (const CompWroga& one : Spawner->bibl_Wrogow->WrogowieChodzacyNaStatku) {
        if (one.Szablon && one.FromLevel <= level) kinds.push_back(one);
    }
    // With no kind for this level the wave isn't counted, and Watch tries again after 10 s.
    if (kinds.empty()) {
        nextWave = Time::Now() + 10;
        co_return;
    }
    sending = true;
    // Counted before the first enemy comes, so a wave that is cut short is used up all the same.
    ++state->WavesStarted;
    const CompWroga kind = kinds[static_cast<size_t>(random.Range(0, static_cast<int>(kinds.size())))];
    auto [few, many] = std::minmax(settings.EnemiesPerWave.x, settings.EnemiesPerWave.y);
    // The upper end of Range is left out, hence the 1 added: 2 and 3 become Range(2, 4), which
    // gives 2 or 3.
    const int count = random.Range(std::clamp(few, 1, 10), std::clamp(many, 1, 10) + 1);
    if (Door) Door->SetOpen();
    co_await Seconds(1);
    // Capacity is asked again before each enemy, since other houses may use it up during the
    // waits.
    for (int i = 0; i < count && owner->HasCapacity(); ++i) {
        owner->Track(Spawner->SpawnEnemyAt(kind.Szablon, SpawnPoint->Position()));
        co_await Seconds(std::max(0.5f, kind.OpoznienieSpamowania));
    }
    co_await Seconds(0.8f);
    if (Door) Door->SetClose();
    sending = false;
    auto [soon, late] = std::minmax(settings.WaveInterval.x, settings.WaveInterval.y);
    // The pause counts from the closing of the door. An interval of 12 to 20 with a sample of 0.5
    // gives 12 + 8 * 0.5 = 16 s.
    nextWave = Time::Now() + std::max(2.0f, soon) + (late - soon) * static_cast<float>(random.Sample());
}

// --- The turret

bool PlanetOutpostHouse::ClearShot(Vector2 place) const {
    // Measured from the muzzle, not from the pivot, and only as far as the place itself, so walls
    // behind the target don't matter.
    const Vector2 muzzle = Gun->Lufa->Position(), way = place - muzzle;
    return !Physics::Ray(muzzle, way, way.Length(), ContactFilter(OnLayer::Walls, false));
}

Ref<Object> PlanetOutpostHouse::NearestInSight() const {
    std::array<Ref<Collider>, 32> found;
    const float range = std::max(1.0f, owner->Settings->TurretRange);
    const int count = Physics::OverlapCircle(Aim->Position(), range, LayerMask::Of({OnLayer::Hero, OnLayer::SightTarget}), found);
    Ref<Object> nearest;
    // Starting at the range drops colliders that reach into the circle only with their edge. Later
    // it holds the best distance, so a ray is cast only for nearer ones.
    float least = range;
    for (int i = 0; i < count; ++i) {
        const Vector2 middle = found[static_cast<size_t>(i)]->GetBounds().center;
        const float distance = Distance(middle, Aim->Position().XY());
        if (distance >= least || !ClearShot(middle)) continue;
        least = distance;
        nearest = found[static_cast<size_t>(i)]->object;
    }
    return nearest;
}

void PlanetOutpostHouse::Warn(bool on) {
    if (GunEmission) GunEmission->SetWeaponWarning(0, on);
}

void PlanetOutpostHouse::Turret() {
    constexpr float Turns = 180, Aimed = 8, WarnsFor = 0.18f;   // degrees/s, degrees, s
    if (!Gun || !Aim) return Warn(false);
    if (Time::Now() >= nextScan) {
        nextScan = Time::Now() + 0.25f;
        // Four scans a second; in between the old target is followed, and its line of fire is
        // tested anew before a shot.
        target = NearestInSight();
    }
    if (!target || !target->Active()) return Warn(false);
    const Vector2 place = target->Get<Collider>() ? target->Get<Collider>()->GetBounds().center.XY() : target->Position().XY();
    const float wanted = AngleOf(place - Aim->Position().XY()), off = DeltaAngle(Aim->Angle(), wanted);
    // At most 180 degrees a second: a frame of 0.02 s turns 3.6, so an error of 10 leaves 6.4,
    // which is already within the 8 allowed for firing.
    const float turn = std::clamp(off, -Turns * Time::Delta(), Turns * Time::Delta());
    Aim->SetAngle(Aim->Angle() + turn);
    if (Time::Now() < nextShot - WarnsFor || std::fabs(off - turn) > Aimed || !ClearShot(place)) return Warn(false);
    // Aimed but still waiting: after a shot at 10 s with an interval of 0.9 the lamp burns from
    // 10.72 to 10.9.
    if (Time::Now() < nextShot) return Warn(true);
    Warn(false);
    nextShot = Time::Now() + std::max(0.2f, owner->Settings->ShotInterval);
    Gun->Fire();
    if (FireFeedback) FireFeedback->Play();
    if (!Barrel) return;
    // The movement returns to where it began, so it must begin at rest, or the barrel would stay
    // displaced.
    recoil.Kill();
    Barrel->SetLocalPosition(barrelRest);
    recoil = Tweens::MoveLocal(Barrel, barrelRest - Vector3(0.18f, 0, 0), 0.06f).SetLoops(2, LoopKind::ThereAndBack);
}

// --- Its end

int PlanetOutpostHouse::HitPoints() const { return Health ? Health->LifeT : 0; }

void PlanetOutpostHouse::TakeDamage(DamageInfo& damageInfo) {
    const bool own = damageInfo.Obiekt && damageInfo.Obiekt->IsBelow(*object);
    // Hits from the house's own parts, hits while time stands still and hits after its end change
    // nothing.
    if (destroyed || !Health || HitPoints() <= 0 || damageInfo.Damage < 1 || own || Time::Scale() <= 0) return;
    const int left = std::max(0, HitPoints() - damageInfo.Damage);
    // A hit without a direction throws the pieces upwards, since a vector of no length can't be
    // normalized.
    const Vector3 direction = damageInfo.Direction.LengthSquared() > 0.000001f ? Vector3(damageInfo.Direction.Normalized()) : Vector3(0, 1);
    Health->SetLife_(left);
    if (HurtEffect) HurtEffect->RozwalTo(damageInfo.HitPoint ? Vector3(*damageInfo.HitPoint, object->Position().z) : GetVisualCenter(), direction);
    if (left <= 0) return DestroyHouse(direction);
    if (ColorFeedback) ColorFeedback->ChangeKolorOverlayTween(Color::White, 0.008f, 0.045f, 0.14f);
}

Vector3 PlanetOutpostHouse::GetVisualCenter() const {
    // An inside-out box: the first visible part replaces both corners, and if there is none low
    // stays above high and the object's position is used.
    Vector2 low(Infinity, Infinity), high = -low;
    for (const Ref<SpriteRenderer>& part : object->GetAllBelow<SpriteRenderer>()) {
        if (!part->ActiveAndEnabled() || !part->sprite) continue;
        const Bounds box = part->WorldBounds();
        low = {std::min(low.x, box.Min().x), std::min(low.y, box.Min().y)};
        high = {std::max(high.x, box.Max().x), std::max(high.y, box.Max().y)};
    }
    return low.x > high.x ? object->Position() : Vector3((low + high) / 2, object->Position().z);
}

void PlanetOutpostHouse::DestroyHouse(Vector3 direction) {
    // Only the first call gets through, so the reward falls once.
    if (std::exchange(destroyed, true)) return;
    state->Destroyed = true;
    // Measured while the house is still active, because hidden parts are left out of the middle.
    const Vector3 center = GetVisualCenter();
    if (DestroyEffect) DestroyEffect->RozwalTo(center, direction);
    else owner->PlayDestroyEffect(center);
    if (const Ref<LootSpawner> reward = object->GetBelow<LootSpawner>()) reward->SpawnLoot();
    object->SetActive(false);
}
