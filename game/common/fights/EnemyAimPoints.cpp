/*
 * Maps objects to the aim points of the enemy they belong to, so that a gun holding just an object
 * can find a region to shoot at. Configure and OnEnable fill the registry through
 * CacheAndRegister; the static lookups read it and ask IsUsable, which checks the live state at
 * each call. Disabling leaves the entries in place, so the objects of a disabled owner count as
 * unusable instead of as plain targets, until OnDestroy removes them.
 */
#include "game/common/fights/EnemyAimPoints.h"

#include <algorithm>
#include <unordered_map>

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

DESCRIBE(EnemyAimPoints::Point, label, aimCollider, regionColliders, healthSource, priority)
DESCRIBE(EnemyAimPoints, enemy, points)

namespace {

struct Entry {
    Ref<EnemyAimPoints> owner;
    int point;   // -1: the enemy itself
};
std::unordered_map<Ref<Object>, Entry> registry;   // whose object is this?
int activeOwners = 0;

}

// --- For guns

bool EnemyAimPoints::HasActiveProviders() { return activeOwners > 0; }

bool EnemyAimPoints::TryGet(const Ref<Object>& target, Ref<EnemyAimPoints>& owner) {
    auto found = target ? registry.find(target) : registry.end();
    owner = found == registry.end() ? nullptr : found->second.owner;
    return owner.Alive();
}

bool EnemyAimPoints::IsTargetUsable(const Ref<Object>& target) {
    if (!target || !target->Active()) return false;
    auto found = registry.find(target);
    // Nobody registered it or its owner is gone: a plain target, for which being active is enough.
    if (found == registry.end() || !found->second.owner) return true;
    const EnemyAimPoints& owner = *found->second.owner;
    // A region's object answers for that region alone, the enemy's own object for whichever region
    // is usable.
    if (found->second.point >= 0) return owner.IsUsable(found->second.point);
    for (int i = 0; i < owner.Count(); ++i) {
        if (owner.IsUsable(i)) return true;
    }
    return false;
}

// Even for a region's object this is the place of its owner's first usable region. The target must
// not be null, as its own position is the fallback.
Vector3 EnemyAimPoints::PlaceOf(const Ref<Object>& target) {
    Ref<EnemyAimPoints> owner;
    for (int i = 0; TryGet(target, owner) && i < owner->Count(); ++i) {
        if (owner->IsUsable(i)) return owner->points[static_cast<size_t>(i)].aimCollider->object->Position();
    }
    return target->Position();
}

void EnemyAimPoints::AppendTargets(const Ref<Object>& identity, std::vector<Ref<Object>>& destination) {
    Ref<EnemyAimPoints> owner;
    if (!TryGet(identity, owner)) {
        if (identity) destination.push_back(identity);
        return;
    }
    for (int i = 0; i < owner->Count(); ++i) {
        if (owner->IsUsable(i)) destination.emplace_back(owner->points[static_cast<size_t>(i)].aimCollider->object);
    }
}

// --- The regions

bool EnemyAimPoints::IsUsable(int index) const {
    if (!ActiveAndEnabled() || !enemy || !enemy->Active() || index < 0 || index >= Count()) return false;
    // hasOwner remembers that the whole enemy had hit points: if their component has vanished
    // since, the enemy counts as dead, while one that never had any is judged by its regions.
    if (hasOwner && (!ownerHealth || ownerHealth->HitPoints() < 1)) return false;
    const Point& point = points[static_cast<size_t>(index)];
    if (!point.aimCollider || !point.aimCollider->ActiveAndEnabled()) return false;
    Ref<Body> body = point.aimCollider->GetBody();
    const Ref<ITakeDamage>& itsHealth = health[static_cast<size_t>(index)];
    return (!body || body->Simulated()) && itsHealth && itsHealth->HitPoints() > 0;
}

bool EnemyAimPoints::ContainsHit(int index, const Ref<Collider>& hit) const {
    const Point& point = GetPoint(index);
    return hit && (point.aimCollider == hit || std::ranges::find(point.regionColliders, hit) != point.regionColliders.end());
}

void EnemyAimPoints::Configure(Ref<Object> identity, std::vector<Point> regions) {
    // Must come before the points change. Otherwise, going from three regions to one, the object
    // of old region 2 would still lead here with an index that IsUsable rejects.
    Unregister();
    enemy = identity;
    points = std::move(regions);
    CacheAndRegister();
}

// --- Who leads here

void EnemyAimPoints::Register(const Ref<Object>& key, int index) {
    if (std::ranges::find(registered, key) == registered.end()) registered.push_back(key);
    registry[key] = {this, index};
}

void EnemyAimPoints::Unregister() {
    for (const Ref<Object>& key : registered) {
        auto found = registry.find(key);
        if (found != registry.end() && found->second.owner.Id() == Id()) registry.erase(found);   // others may have taken it over
    }
    registered.clear();
}

void EnemyAimPoints::CacheAndRegister() {
    if (!enemy) return;
    ownerHealth = enemy->GetAbove<ITakeDamage>(true);
    hasOwner = ownerHealth.Alive();
    // Goes first, so that a region on the enemy's own object replaces -1 with its index. Of
    // several regions on one object, the last wins.
    Register(enemy, -1);
    health.assign(points.size(), nullptr);
    for (size_t i = 0; i < points.size(); ++i) {
        // Stays null when the source is missing or takes no damage, and IsUsable then refuses the
        // point. The list runs parallel to points.
        health[i] = dynamic_cast<ITakeDamage*>(points[i].healthSource.get());
        if (points[i].aimCollider) Register(points[i].aimCollider->object, static_cast<int>(i));
        for (const Ref<Collider>& collider : points[i].regionColliders) {
            if (collider) Register(collider->object, static_cast<int>(i));
        }
    }
}

void EnemyAimPoints::OnEnable() {
    ++activeOwners;
    CacheAndRegister();
}

void EnemyAimPoints::OnDisable() { --activeOwners; }
void EnemyAimPoints::OnDestroy() { Unregister(); }
