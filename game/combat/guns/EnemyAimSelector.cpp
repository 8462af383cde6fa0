/*
 * Picks which region of an enemy to aim at. Select first tries to stay with the region it has;
 * when that one's time is up or it is hidden, it ranks the others with Eligible, which needs no
 * ray, and tests them with Visible, which does. Rays are limited for each call, and `cursor`
 * carries the place to begin over to the next. The current owner, region and hold time last
 * between calls, so a selector should serve one gun.
 */
#include "game/combat/guns/EnemyAimSelector.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"

static Vector2 PlaceOf(const EnemyAimPoints& owner, int index) { return owner.GetPoint(index).aimCollider->object->Position().XY(); }

bool EnemyAimSelector::Eligible(const EnemyAimPoints& owner, int index, const EnemyAimQuery& query) {
    if (!owner.IsUsable(index) || !query.enemies.Has(owner.GetPoint(index).aimCollider->object->layer)) return false;
    Vector2 place = PlaceOf(owner, index), way = place - query.origin;
    // Squares spare a root. A region exactly at the range is already out, and a half angle of 180
    // turns the cone off.
    if (way.LengthSquared() >= query.range * query.range) return false;
    if (query.halfAngle < 180 && AngleBetween(query.forward, way) > query.halfAngle) return false;
    if (query.limitFocus && Distance(query.focus, place) >= query.focusRadius) return false;
    return !query.cameraVisibility || query.cameraVisibility->CzyWKamerze(Vector3(place));
}

bool EnemyAimSelector::Visible(const EnemyAimPoints& owner, int index, const EnemyAimQuery& query) {
    if (lastRaycasts >= RayBudget) return false;
    ++lastRaycasts;
    Vector2 way = PlaceOf(owner, index) - query.origin;
    // The ray goes 0.02 beyond the place, so that rounding doesn't end it just short of the
    // collider.
    int count = Physics::Ray(query.origin, way, way.Length() + 0.02f, LayerMask(query.enemies.bits | query.walls.bits), hits);
    if (count == 0 || count == static_cast<int>(hits.size())) return false;   // none, or too crowded to tell
    return owner.ContainsHit(index, hits[0].collider);
}

Ref<Object> EnemyAimSelector::Select(const Ref<EnemyAimPoints>& owner, const EnemyAimQuery& query) {
    lastRaycasts = 0;
    if (!owner || !owner->ActiveAndEnabled()) return nullptr;
    auto at = [&](int index) -> Ref<Object> { return owner->GetPoint(index).aimCollider->object; };
    bool same = owner == currentOwner;
    // Staying put keeps the aim from jumping between regions. This test already spends one ray of
    // the call's budget.
    if (same && Time::Now() < holdUntil && Eligible(*owner, currentIndex, query) && Visible(*owner, currentIndex, query)) return at(currentIndex);

    // The near ones first, weighed by priority; the one aimed at until now last.
    struct Candidate {
        int index;
        float score;
    };
    std::array<Candidate, MaxPoints> candidates;
    int found = 0, looked = std::min(owner->Count(), MaxPoints), round = std::max(looked, 1);
    for (int j = 0; j < looked; ++j) {
        int index = (cursor + j) % looked;
        if (!Eligible(*owner, index, query)) continue;
        float priority = owner->GetPoint(index).priority;
        // Distance is divided by priority, both squared: a region at 6 with priority 2 scores 9,
        // just like one at 3 with priority 1. The floor of 0.01 prevents a division by zero.
        float score = (PlaceOf(*owner, index) - query.origin).LengthSquared() / std::max(priority * priority, 0.01f);
        candidates[static_cast<size_t>(found++)] = {index, same && index == currentIndex ? Infinity : score};
    }
    // The sort is stable, so equal scores keep the order in which `cursor` met them.
    std::stable_sort(candidates.begin(), candidates.begin() + found, [](const Candidate& a, const Candidate& b) { return a.score < b.score; });

    // Where the look begins moves on, so that the shots spread over all that can be seen.
    for (int j = 0; j < found && lastRaycasts < RayBudget; ++j) {
        int index = candidates[static_cast<size_t>((cursor % found + j) % found)].index;
        if (!Visible(*owner, index, query)) continue;
        // The hold lasts 0.9, 1.0 or 1.1 s, by index. It is renewed on a change or once it has run
        // out, not on each call.
        if (!same || index != currentIndex || Time::Now() >= holdUntil) holdUntil = Time::Now() + 0.9f + static_cast<float>(index % 3) * 0.1f;
        currentOwner = owner;
        currentIndex = index;
        cursor = (cursor + 1) % round;
        return at(index);
    }
    // Nothing was seen, so the next call begins as many places further on as rays were allowed.
    // `round` is at least 1, which keeps the remainder valid for an owner without points.
    cursor = (cursor + RayBudget) % round;
    return nullptr;
}
