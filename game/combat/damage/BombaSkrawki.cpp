/*
 * Breaks the background in a growing circle. OnCreate lays out a grid of points with their
 * distances once; each OnEnable starts a tween that scales trans, and Check compares that scale
 * with the distances and hits each point it has reached. When the tween completes, End stops the
 * checks and puts the object away.
 */
#include "game/combat/damage/BombaSkrawki.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/common/MyFunction.h"
#include "game/effects/BombCascade.h"

DESCRIBE(BombaSkrawki, MyFunctionskr, trans, StartSize, Kolumny, Wiersze, Odsetp, CzySaomowacSkrawki)

void BombaSkrawki::OnCreate() {
    for (int row = 0; row < Kolumny; ++row) {
        for (int i = 0; i < Wiersze; ++i) {
            // Centers the grid on the blast: with 20 points 0.5 apart, index 0 lies at (0 - 10) *
            // 0.5 = -5 and index 19 at 4.5.
            Vector2 place = (Vector2(static_cast<float>(i), static_cast<float>(row)) - Vector2(static_cast<float>(Wiersze), static_cast<float>(Kolumny)) / 2) * Odsetp;
            points.push_back({place, place.Length()});
        }
    }
}

void BombaSkrawki::OnEnable() {
    EndSize = MyFunctionskr->SizeBomb;
    time = MyFunctionskr->TimeBomb;
    // Taken now, because the checks run in later frames, when another chain or none may be
    // current.
    AchievementCascade = BombCascade::Current;
    // The points outlive one blast, so their marks must be cleared before the object is used
    // again.
    for (Point& point : points) point.hit = false;
    Sprawdzam = true;
    StartRoutine(Check());
    Tweens::Kill(trans);
    trans->SetLocalScale(StartSize);
    Tweens::Scale(trans, EndSize, time).SetEase(Ease::OutSine).OnComplete([this] { End(); });
}

Routine BombaSkrawki::Check() {
    co_await NextFrame();
    while (Sprawdzam) {
        float reach = trans->LocalScale().x;
        Vector3 middle = object->Position();
        {
            // The inner block ends this scope before the wait below; otherwise the chain would
            // stay current while the routine sleeps.
            BombCascade::Scope chain(AchievementCascade);
            for (Point& point : points) {
                if (point.hit || point.distance > reach) continue;
                point.hit = true;
                MyFunctionskr->RozwalTlo(object, middle + Vector3(point.place), CzySaomowacSkrawki);
            }
        }
        co_await Seconds(0.05f);
    }
}

void BombaSkrawki::End() {
    Sprawdzam = false;
    Pool* pool = Pools::Find("P");
    // Only the pool that gave the object gets it back; one that came from elsewhere is just
    // switched off.
    if (pool && pool->Gave(object)) pool->GiveBack(object);
    else object->SetActive(false);
}
