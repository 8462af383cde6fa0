#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class DeathEffectManager;
class EfektRozw;
class EnemyAimPoints;
class Pool;
class SegmentedWorm2D;
class SegmentedWormPart2D;
struct DamageInfo;

// All living pieces of one worm. For waves and guns it is the enemy: it is beaten when its last piece dies.
class SegmentedWormFamily2D : public Component {
public:
    // --- What it is made of, each time it comes
    Ref<SegmentedWorm2D> headPrefab;                 // templates
    Ref<SegmentedWormPart2D> linkPrefab, tailPrefab;
    int links = 10;
    Vector2 start{0, 8};                             // of its head: above the ground from which it is called
    float jointFrequency = 1.7f, jointDampingRatio = 0.42f;

    int maxLiveFragments = 3;
    int enemyId = 40600;
    Ref<DeathEffectManager> deathManager;
    Ref<EfektRozw> cutEffect;                        // where one of its pieces is cut or dies
    AuthoredEvent<> onFamilyDefeated;
    bool Defeated = false;

    int LivingCount() const { return static_cast<int>(living.size()); }
    const std::vector<Ref<SegmentedWorm2D>>& Living() const { return living; }

    void Register(Ref<SegmentedWorm2D> piece);
    bool CanAddFragment(bool frontDies) const;
    void FragmentDied(const Ref<SegmentedWorm2D>& piece, const DamageInfo& lastHit);
    void ShowTargets();                              // guns learn where its heads and links are
    void ShowCut(Vector2 place, Vector2 way) const;

    void OnEnable();
    void Update() { CountLife(); }
    void OnGivenBack(Pool& pool);
    void OnDestroy() { living.clear(); }

private:
    void Build();
    void CountLife();
    Ref<SegmentedWormPart2D> AddLink(const Ref<SegmentedWormPart2D>& source, const Ref<Object>& before, Vector2 place, float spacing);

    std::vector<Ref<SegmentedWorm2D>> living;
    Ref<EnemyAimPoints> aimPoints;
};
