/*
 * Chooses whom a gun aims at and says when it may fire. Weapons with AutoAim get their target from
 * SzukajWroga, which runs five times a second over the lists of enemies; for the others Update
 * looks along the barrel on each frame. Both ways end in Choose, which keeps the target and
 * CzyWidze in step. Update also drops a target that is gone or out of range, and lets the gun fire
 * after a short delay. PointsAtSomebody and IsSomebodyNear just answer questions and leave the
 * target alone.
 */
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"

#include <algorithm>
#include <array>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(CzyWidzeWroga_Ufo, PlayrWeaponClass, MyFunctionSkr, MaskaWrogow, MaskaScian, Lufa, AimObjLookAt, AngleView, SzukajWroga)

void CzyWidzeWroga_Ufo::OnEnable() {
    // Each sight looks at a moment of its own, so that they don't all do it in one frame.
    CallLater("SzukajWroga", 0.1f + static_cast<float>(Id() & 15) * 0.006f, 0.2f);
}

void CzyWidzeWroga_Ufo::OnDisable() {
    // Without this a search that is still due would choose a target again after the sight was
    // switched off.
    CancelCalls();
    Choose(nullptr);
    CzyMogeStrzelac = false;
}

float CzyWidzeWroga_Ufo::Range() const {
    // Without a weapon the range is 0, and as the searches want a distance below it, they find
    // nobody.
    return PlayrWeaponClass && PlayrWeaponClass->WybranaBrom ? PlayrWeaponClass->WybranaBrom->RangeAtackT : 0;
}

void CzyWidzeWroga_Ufo::Choose(Ref<Object> target) {
    WybranyWrogTenDoKtoregoCeluje = target;
    CzyWidze = target.Alive();
}

bool CzyWidzeWroga_Ufo::Sees(Vector2 from, Vector2 to, float distance) const {
    // The ray runs for the given distance, whether `to` is nearer or farther; `to` gives the
    // direction. The first thing hit decides, and a layer that is in both masks counts as a wall.
    // Another enemy in the way is a hit as well.
    RayHit hit = Physics::LineAs(OnLayer::Shots, from, from + (to - from).Normalized() * distance, LayerMask(MaskaWrogow.bits | MaskaScian.bits));
    return hit && MaskaWrogow.Has(hit.collider->object->layer) && !MaskaScian.Has(hit.collider->object->layer);
}

void CzyWidzeWroga_Ufo::SzukajWroga() {
    if (!PlayrWeaponClass || !PlayrWeaponClass->WybranaBrom || !PlayrWeaponClass->WybranaBrom->AutoAim || !MyFunctionSkr) return;
    Ref<Object> enemy = FindFirstVisibleEnemy(MyFunctionSkr->EnemyList);
    // Enemies of the second list get their turn when nobody in the first can be seen, however near
    // they are.
    Choose(enemy ? enemy : FindFirstVisibleEnemy(MyFunctionSkr->EnemyListOutside));
}

Ref<Object> CzyWidzeWroga_Ufo::FindFirstVisibleEnemy(std::span<const Ref<Object>> enemies) {
    Ref<Object> nearest;
    float best = Range();
    EnemyAimQuery query;
    query.origin = (Lufa ? *Lufa : *object).Position().XY();
    query.range = best;
    query.enemies = MaskaWrogow;
    query.walls = MaskaScian;
    query.cameraVisibility = MyFunctionSkr;
    for (const Ref<Object>& enemy : enemies) {
        Ref<EnemyAimPoints> regions;
        // For an enemy with several regions the selector picks one and tests view and camera
        // itself, which is why both tests are skipped below when there are regions.
        Ref<Object> target = EnemyAimPoints::TryGet(enemy, regions) ? aimSelector.Select(regions, query) : enemy;
        if (!EnemyAimPoints::IsTargetUsable(target)) continue;
        Vector2 place = target->Position().XY();
        float distance = Distance(query.origin, place);
        // `best` starts as the range and shrinks with each find: after one at 6, another at 8 is
        // passed over without a ray.
        if (distance >= best || (!regions && (!Sees(query.origin, place, distance) || !MyFunctionSkr->CzyWKamerze(target->Position())))) continue;
        best = distance;
        nearest = target;
    }
    return nearest;
}

Ref<Object> CzyWidzeWroga_Ufo::Ahead() const {
    if (!AimObjLookAt) return nullptr;
    Vector2 eye = AimObjLookAt->Position().XY(), ahead = AimObjLookAt->ToWorld().right.XY();
    std::array<Ref<Collider>, 32> around;
    int count = Physics::OverlapCircle(eye, Range(), MaskaWrogow, around);
    Ref<Object> nearest;
    float best = Range();
    for (int i = 0; i < count; ++i) {
        Ref<Object> enemy = around[static_cast<size_t>(i)]->object;
        Vector2 way = enemy->Position().XY() - eye;
        if (!EnemyAimPoints::IsTargetUsable(enemy)) continue;
        // The cheap tests for distance and angle come before the ray. With AngleView 30 the cone
        // is 60 degrees wide, its edges left out.
        if (way.Length() >= best || AngleBetween(way, ahead) >= AngleView || !Sees(eye, enemy->Position().XY(), Range())) continue;
        best = way.Length();
        nearest = enemy;
    }
    return nearest;
}

bool CzyWidzeWroga_Ufo::PointsAtSomebody(float from) const {
    constexpr float Far = 40, OnTheScreen = 18, Before = 60;   // world units; degrees to each side: whoever bites him from behind isn't meant
    const float beside = ControlSystemManager::UsesPhysicalJoystick() ? 1.2f : 0.4f;   // no stick points exactly
    const Vector2 ahead = AimObjLookAt->Right().XY(), eye = object->Position().XY() + ahead * from;
    const bool onHim = from == 0 && Physics::OverlapPoint(eye, MaskaWrogow).Alive();   // he meets that one whichever way he points
    // The thin ray is skipped when he stands within an enemy, since it would meet that one in any
    // direction. The wide sweep below then has to find somebody who is really ahead.
    if (!onHim && Sees(eye, eye + ahead, OnTheScreen)) return true;   // be it his edge, with his middle behind the ground
    std::array<RayHit, 16> hits;
    const int count = Physics::CircleCast(eye, beside, ahead, Far, MaskaWrogow, hits);
    return std::any_of(hits.begin(), hits.begin() + count, [&](const RayHit& hit) {
        const Ref<Object>& enemy = hit.collider->object;
        const Vector2 way = enemy->Position().XY() - eye;
        // The sweep is wide enough to touch enemies beside him or behind a corner, so the middle
        // of each must lie within 60 degrees of the aim and be in plain view.
        const bool before = AngleBetween(way, ahead) < Before && Sees(eye, eye + way, way.Length());
        return before && EnemyAimPoints::IsTargetUsable(enemy) && MyFunctionSkr->CzyWKamerze(enemy->Position());
    });
}

bool CzyWidzeWroga_Ufo::IsSomebodyNear(bool inSight, float towards) const {
    const Vector2 eye = object->Position().XY(), ahead = AimObjLookAt->Right().XY();
    std::array<Ref<Collider>, 32> around;
    const int count = Physics::OverlapCircle(eye, Range(), MaskaWrogow, around);
    return std::any_of(around.begin(), around.begin() + count, [&](const Ref<Collider>& one) {
        const Vector3 place = one->object->Position();
        // With the default of 180 degrees every direction passes, and the camera and range alone
        // limit the circle.
        const bool there = AngleBetween(place.XY() - eye, ahead) <= towards && MyFunctionSkr->CzyWKamerze(place);
        return there && EnemyAimPoints::IsTargetUsable(one->object) && (!inSight || Sees(eye, place.XY(), Range()));
    });
}

void CzyWidzeWroga_Ufo::Update() {
    const Ref<Object>& target = WybranyWrogTenDoKtoregoCeluje;
    // The search comes every 0.2 s, so a target that dies or leaves in between is let go here.
    if (CzyWidze && (!EnemyAimPoints::IsTargetUsable(target) || Distance(target->Position().XY(), object->Position().XY()) > Range())) Choose(nullptr);
    if (PlayrWeaponClass && PlayrWeaponClass->WybranaBrom && !PlayrWeaponClass->WybranaBrom->AutoAim) CelowanieManualne();
    constexpr float Reacts = 0.15f;   // s
    // The time goes on when the target changes and starts again after a frame without one. At 0.06
    // s a frame he may fire on the third: 0.18 is more than 0.15.
    JakDlugoWidzeNowegoWroga = CzyWidze ? JakDlugoWidzeNowegoWroga + Time::Delta() : 0;
    CzyMogeStrzelac = JakDlugoWidzeNowegoWroga > Reacts;
}
