/*
 * Checks against an enemy made of separate trigger circles which part the aim selector picks and
 * which parts a particle damages in flight. The fixture registers the parts in the order of the
 * places given and turns the selected object back into that index, so the tests speak of parts by
 * number. It also keeps one selector for its whole life, so the time run between two choices
 * matters.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "game/combat/guns/EnemyAimSelector.h"
#include "game/combat/shots/OnPartcileCollisionPocisk.h"
#include "tests/support/Play.h"

// A part of a body that can be hit.
class HitCounter : public Component, public ITakeDamage {
public:
    int life = 10, hits = 0;
    int ID() const override { return 2; }
    int HitPoints() const override { return life; }
    // Life isn't held at zero, and a hit is counted even if its damage is nothing.
    void TakeDamage(DamageInfo& hit) override {
        ++hits;
        life -= hit.Damage;
    }
};
DESCRIBE(HitCounter)

namespace {

constexpr int Enemies = 9, Walls = 19;

// An enemy whose parts are triggers of their own.
struct LongBody : Play {
    Ref<Object> enemy = Object::Create("Long one");
    Ref<EnemyAimPoints> regions = enemy->Add<EnemyAimPoints>();
    std::vector<Ref<HitCounter>> parts;
    EnemyAimSelector gun;
    EnemyAimQuery query;

    explicit LongBody(std::vector<Vector2> places) {
        std::vector<EnemyAimPoints::Point> points;
        for (Vector2 place : places) {
            Ref<Object> part = Object::Create("Part", enemy);
            part->layer = Enemies;
            part->SetPosition(Vector3(place));
            Ref<CircleCollider> shape = part->Add<CircleCollider>();
            shape->SetRadius(0.4f);
            shape->SetTrigger(true);
            parts.push_back(part->Add<HitCounter>());
            points.push_back({"Part", shape, {}, parts.back(), 1});
        }
        regions->Configure(enemy, points);
        query.range = 20;
        query.enemies = LayerMask::Of({Enemies});
        query.walls = LayerMask::Of({Walls});
        Frame();
    }
    // The result is -1 when nothing is selected, or something that is none of the parts.
    int Choose() {
        Ref<Object> chosen = gun.Select(regions, query);
        for (size_t i = 0; i < parts.size(); ++i) {
            if (chosen == parts[i]->object) return static_cast<int>(i);
        }
        return -1;
    }
    // The wall is 0.2 wide and 2 high about its centre: at (2, 0) it covers heights from -1 to 1,
    // before a part at (4, 0) but clear of one at (0, 6).
    void Wall(Vector2 place) {
        Ref<Object> wall = Object::Create("Wall");
        wall->layer = Walls;
        wall->SetPosition(Vector3(place));
        wall->Add<BoxCollider>()->SetSize({0.2f, 2});
    }
};

}

TEST(AimRegions, TheGunStaysWithOneForASecondAndThenGoesOn) {
    LongBody play({{4, 0}, {0, 6}});
    EXPECT_EQ(play.Choose(), 0) << "the near one first";
    play.Run(0.5f);
    EXPECT_EQ(play.Choose(), 0);
    std::vector<int> chosen;
    // Choices fall at 1.65, 2.8, 3.95 and 5.1 seconds after the first one. Each step is longer
    // than a hold of one second, so each finds the last hold run out.
    for (int i = 0; i < 4; ++i) {
        play.Run(1.15f);
        chosen.push_back(play.Choose());
    }
    EXPECT_EQ(chosen, (std::vector<int>{0, 1, 1, 0})) << "each for two holds";
    EXPECT_LE(play.gun.LastRaycastCount(), EnemyAimSelector::RayBudget);
}

TEST(AimRegions, WhatIsHiddenDeadOrFarIsNotAimedAt) {
    LongBody play({{4, 0}, {0, 6}, {-3, 0}});
    play.Wall({2, 0});
    // At distance 3 this part is the nearest, so only its lack of life keeps it from being chosen.
    play.parts[2]->life = 0;
    EXPECT_EQ(play.Choose(), 1);
    play.query.range = 6;
    EXPECT_EQ(play.Choose(), -1);
    EXPECT_TRUE(EnemyAimPoints::IsTargetUsable(play.enemy)) << "two parts live";
    EXPECT_FALSE(EnemyAimPoints::IsTargetUsable(play.parts[2]->object));
    std::vector<Ref<Object>> targets;
    EnemyAimPoints::AppendTargets(play.enemy, targets);
    EXPECT_EQ(targets.size(), 2u);

    // The part leaves its parent first, so that it outlives the enemy and can be asked about
    // without an owner.
    Ref<Object> part = play.parts[0]->object;
    part->SetParent(nullptr);
    Destroy(play.enemy);
    play.Frame();
    Ref<EnemyAimPoints> owner;
    EXPECT_FALSE(EnemyAimPoints::TryGet(part, owner));
    EXPECT_TRUE(EnemyAimPoints::IsTargetUsable(part)) << "now it is like anything else";
    EXPECT_FALSE(EnemyAimPoints::HasActiveProviders());
}

TEST(AimRegions, AParticleHitsEachOneItFliesThroughOnce) {
    LongBody play({{3, 0}, {5, 0}, {3, 8}});
    Ref<Object> gun = Object::Create("Gun");
    Ref<ParticleSystem> pellets = gun->Add<ParticleSystem>();
    pellets->playWhenActivated = false;
    pellets->startSpeed = 12;   // several frames within each part
    pellets->shape.angle = 0;
    Ref<OnPartcileCollisionPocisk> bullets = gun->Add<OnPartcileCollisionPocisk>();
    bullets->WarstawWrogow = play.query.enemies;
    bullets->WarstwaScian = play.query.walls;
    bullets->ZaibjajParikleGdyKolidujeZWrogiem = false;
    bullets->SetupDamage(2);
    // In 0.8 seconds at speed 12 it can cover 9.6, past the parts at 3 and 5. One hit of 2 takes
    // each from 10 to 8, however long it is inside.
    pellets->Emit(1);
    play.Run(0.8f);
    EXPECT_EQ(play.parts[0]->life, 8);
    EXPECT_EQ(play.parts[1]->life, 8);
    EXPECT_EQ(play.parts[2]->hits, 0);

    bullets->ZaibjajParikleGdyKolidujeZWrogiem = true;
    pellets->Emit(1);
    play.Run(0.8f);
    EXPECT_EQ(play.parts[0]->life, 6);
    EXPECT_EQ(play.parts[1]->life, 8) << "it ended in the first one";
    pellets->collision.on = true;
    pellets->collision.mask = play.query.walls;
    // The wall stands before the first part, so the particle has to end there and the life stays
    // at 6.
    play.Wall({1.5f, 0});
    pellets->Emit(1);
    play.Run(0.8f);
    EXPECT_EQ(play.parts[0]->life, 6);
}
