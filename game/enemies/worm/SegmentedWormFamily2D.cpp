/*
 * Builds a worm from templates and stands for all its pieces as one enemy. Pieces enter the list
 * living through Register and leave it through FragmentDied; health, aim points, the limit on new
 * heads and defeat are all worked out from that list. When it runs empty the family is defeated
 * and passes one last blow to its death manager. Going back to the pool clears the list, and that
 * is what lets OnEnable build a new worm.
 */
#include "game/enemies/worm/SegmentedWormFamily2D.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/GameplayMilestones.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/worm/SegmentedWorm2D.h"

DESCRIBE(SegmentedWormFamily2D, headPrefab, linkPrefab, tailPrefab, links, start, jointFrequency, jointDampingRatio, maxLiveFragments,
         enemyId, deathManager, cutEffect, onFamilyDefeated)

// --- Making it --------------------------------------------------------------------------------------------------------

// Out of a pool it comes whole again.
void SegmentedWormFamily2D::OnEnable() {
    // A family that was merely switched off and on still has its pieces and must not get a second
    // worm.
    if (living.empty() && headPrefab) Build();
}

void SegmentedWormFamily2D::OnGivenBack(Pool&) {
    for (const Ref<SegmentedWorm2D>& piece : std::exchange(living, {})) {
        if (!piece) continue;
        // Links are not below their head in the tree, so each is destroyed by itself.
        for (const Ref<SegmentedWormPart2D>& part : piece->Parts()) {
            if (part) Destroy(Ref<Object>(part->object));
        }
        Destroy(Ref<Object>(piece->object));
    }
    Defeated = false;
}

void SegmentedWormFamily2D::Build() {
    Defeated = false;
    // The head stays inactive while its links are made, because its OnCreate takes over
    // authoredParts and must find them all there.
    const Ref<Object> head = CopyInactive(headPrefab->object, object);
    head->SetLocalPosition(start);
    const Ref<SegmentedWorm2D> worm = head->Get<SegmentedWorm2D>();
    Ref<Object> before = head;
    worm->authoredParts.clear();
    for (int i = 1; i <= links; ++i) {
        // Links lie in a row to the left of the head: at a spacing of 1.8 the tenth is 18 away.
        const Vector2 place = head->Position().XY() - Vector2(worm->linkSpacing * static_cast<float>(i), 0);
        const Ref<SegmentedWormPart2D> part = AddLink(i == links && tailPrefab ? tailPrefab : linkPrefab, before, place, worm->linkSpacing);
        worm->authoredParts.push_back(part);
        before = part->object;
    }
    head->SetActive(true);
    // Drops the maximum of an earlier worm; CountLife raises it again. It counts registered pieces
    // only, so it follows the head's activation.
    if (const Ref<Life> life = object->Get<Life>()) life->LifeMax = 1;
    CountLife();
}

Ref<SegmentedWormPart2D> SegmentedWormFamily2D::AddLink(const Ref<SegmentedWormPart2D>& source, const Ref<Object>& before, Vector2 place, float spacing) {
    const Ref<Object> link = Copy(source->object, place, {}, object);
    const Ref<FixedJoint> joint = link->GetOrAdd<FixedJoint>();
    joint->connected = before->Get<Body>();
    // With automatic values on, the anchors set below would not hold. Each lies half a spacing
    // from its own link, so the two meet midway and keep the centres one spacing apart.
    joint->automaticAnchor = joint->automaticAngle = false;
    joint->anchor = {spacing / 2, 0};
    joint->connectedAnchor = {-spacing / 2, 0};
    joint->frequency = jointFrequency;
    joint->damping = jointDampingRatio;
    return link->Get<SegmentedWormPart2D>();
}

// --- Its pieces -------------------------------------------------------------------------------------------------------

void SegmentedWormFamily2D::Register(Ref<SegmentedWorm2D> piece) {
    // Refusing duplicates keeps a head from being counted twice in health and in the limit; after
    // defeat nothing joins any more.
    if (Defeated || !piece || std::ranges::find(living, piece) != living.end()) return;
    living.push_back(piece);
    ShowTargets();
}

// What its heads have left together; each that grows at a cut adds to it.
void SegmentedWormFamily2D::CountLife() {
    const Ref<Life> life = object->Get<Life>();
    if (!life || Defeated) return;
    int left = 0;
    for (const Ref<SegmentedWorm2D>& piece : living) left += piece ? piece->HeadHealth : 0;
    // Kept at 1 or more, so that the family's Life doesn't run out before FragmentDied deals the
    // last blow. It is written anew on every update, so a change made to LifeT elsewhere doesn't
    // last.
    life->LifeT = std::max(left, 1);
    // The maximum only grows: a head with 40 of 100 left and a new one with 65 make 105 of 105.
    life->LifeMax = std::max(life->LifeMax, left);
}

bool SegmentedWormFamily2D::CanAddFragment(bool frontDies) const {
    // A dying front is still in the list when this is asked, so its place is counted as free. With
    // a limit of 3 and 3 alive, a cut grows a head only if the front dies.
    return !Defeated && LivingCount() < maxLiveFragments + (frontDies ? 1 : 0);
}

void SegmentedWormFamily2D::FragmentDied(const Ref<SegmentedWorm2D>& piece, const DamageInfo& lastHit) {
    std::erase(living, piece);
    ShowTargets();
    if (Defeated || !living.empty()) return;
    Defeated = true;
    // Read before the family moves, since the head lies below it and would move along. Die has
    // already let the links go, so they stay where they are.
    const Vector2 place = piece->object->Position().XY();
    object->SetPosition(place);                      // its last moment is there, and so is what it leaves
    onFamilyDefeated.Raise();
    constexpr int AsLongAsAShip = 10;                // links; young ones come on any planet
    if (links >= AsLongAsAShip) GameplayMilestones::Report(MilestoneKind::MegaBossDefeated);
    const Ref<Life> life = object->Get<Life>();
    if (!deathManager || !life || life->LifeT < 1) return object->SetActive(false);
    // Deals exactly the health that is left, in the name of whoever struck last; if that one is
    // gone, the family itself stands as the source.
    DamageInfo last(lastHit.Obiekt ? lastHit.Obiekt : Ref<Object>(object), std::max(life->LifeT, 1), lastHit.ID, lastHit.Direction, 0, lastHit.DamageTypeT, place);
    deathManager->TakeDamage(last);
}

void SegmentedWormFamily2D::ShowCut(Vector2 place, Vector2 way) const {
    if (cutEffect) cutEffect->RozwalTo(place, way);
}

// The family's own object stays where it came; guns aim at what is really there.
void SegmentedWormFamily2D::ShowTargets() {
    std::vector<EnemyAimPoints::Point> regions;
    auto add = [&](const Ref<Object>& part, const Ref<Component>& health) {
        EnemyAimPoints::Point region;
        region.label = "Worm";
        region.aimCollider = part->Get<Collider>();
        region.healthSource = health;
        if (region.aimCollider) regions.push_back(region);
    };
    for (const Ref<SegmentedWorm2D>& piece : living) {
        if (!piece) continue;
        add(piece->object, piece);
        for (const Ref<SegmentedWormPart2D>& part : piece->Parts()) {
            if (part) add(part->object, part);
        }
    }
    if (!aimPoints) aimPoints = object->GetOrAdd<EnemyAimPoints>();
    aimPoints->Configure(object, regions);
}
