#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class Collider;

// An enemy with several places to aim at, each with hit points of its own: the parts of a long body. Guns hold an enemy's
// object, or a collider they hit, and find its regions here. Enemies without it are one target: their own place.
class EnemyAimPoints : public Component {
public:
    struct Point {
        std::string label;                            // for authors
        Ref<Collider> aimCollider;                    // guns aim at its object
        std::vector<Ref<Collider>> regionColliders;   // hits on these count for it, too
        Ref<Component> healthSource;                  // its hit points: an ITakeDamage; without one it is never aimed at
        float priority = 1;                           // more: preferred at the same distance
    };

    // For enemies that are put together by code. It may be called again at any time.
    void Configure(Ref<Object> identity, std::vector<Point> regions);

    const Ref<Object>& Enemy() const { return enemy; }   // as it stands in the list of enemies
    int Count() const { return static_cast<int>(points.size()); }
    const Point& GetPoint(int index) const { return points.at(static_cast<size_t>(index)); }
    bool IsUsable(int index) const;                      // it can be hit at this moment
    bool ContainsHit(int index, const Ref<Collider>& hit) const;

    // --- For guns, which know nothing but an object: an enemy, one of its regions, or anything else
    static bool HasActiveProviders();
    static bool TryGet(const Ref<Object>& target, Ref<EnemyAimPoints>& owner);
    static bool IsTargetUsable(const Ref<Object>& target);   // worth a shot
    static Vector3 PlaceOf(const Ref<Object>& target);       // of its first usable region: where a long body's head is
    static void AppendTargets(const Ref<Object>& identity, std::vector<Ref<Object>>& destination);   // its usable regions, or itself

    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    void Register(const Ref<Object>& key, int index);
    void Unregister();
    void CacheAndRegister();

    Ref<Object> enemy;
    std::vector<Point> points;
    std::vector<Ref<ITakeDamage>> health;   // of each point; may be none
    std::vector<Ref<Object>> registered;    // the objects that lead here
    Ref<ITakeDamage> ownerHealth;           // of the whole enemy
    bool hasOwner = false;                  // it had one
};
