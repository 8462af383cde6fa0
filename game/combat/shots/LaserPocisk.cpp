/*
 * Runs a beam from its opening to its return to the pool. Enabling it finds the captain's muzzle,
 * sets the time of closing and starts the opening, whose last tween makes it active and starts the
 * collider's pulse. Each LateUpdate moves it to the muzzle, finds its corners, draws them and,
 * while it is active, shapes the collider after them. Contacts use the same corners to tell which
 * way the hit pushes.
 */
#include "game/combat/shots/LaserPocisk.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/math/Random.h"
#include "engine/math/Spline.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(LaserPocisk, myFunction, wallMask, oscillationFrequency, oscillationAmplitude, LineRend, LineRendWidth, PoJakimCzasieDespawn, EfektNaTrigerze,
         EfektNaPoczatku, EfektNaKoncu, NaStartFedback, NaKoniecFedback, Damage, Usun, KoliderWlaczWylacz)

void LaserPocisk::OnCreate() {
    edgeCollider = object->Get<EdgeCollider>();
    edgeCollider->SetTrigger(true);
}

void LaserPocisk::OnEnable() {
    FindMuzzle();
    // Closing takes the last 0.1 s: with a life of 2 s it begins at 1.9 and the object goes at
    // 2.0.
    CallLater("Usun", PoJakimCzasieDespawn - 0.1f);
    AnimNaStart();
}

void LaserPocisk::OnDisable() {
    CancelCalls();
    // The tweens write to the line's widths, and one of them would set Aktywny when it completes,
    // so none may outlive the disabling.
    openingStart.Kill();
    openingEnd.Kill();
    Aktywny = false;
}

void LaserPocisk::FindMuzzle() {
    Ref<UfoGunControll> gun = OfCaptain<UfoGunControll>();
    Lufa = gun ? gun->Lufa : nullptr;
    AimPoint = gun ? gun->LufaKieruDystans : nullptr;
}

// --- It opens and closes

static Tween Widen(const Ref<LineRenderer>& line, float& width, float goal, float duration) { return Tweens::To(line, width, goal, duration); }

// The end widens from 0.2 to 0.3 s and the start from 0.4 to 0.6 s, so the beam can hurt only
// after 0.6 s. The collider is off until then, so the first call of KoliderWlaczWylacz turns it
// on.
void LaserPocisk::AnimNaStart() {
    Ribbon& look = LineRend->look;
    Aktywny = false;
    edgeCollider->SetEnabled(false);
    look.startWidth = look.endWidth = 0;
    if (NaStartFedback) NaStartFedback->Play();
    openingEnd = Widen(LineRend, look.endWidth, LineRendWidth, 0.1f).SetDelay(0.2f);
    openingStart = Widen(LineRend, look.startWidth, LineRendWidth, 0.2f).SetDelay(0.4f).OnComplete([this] {
        Aktywny = true;
        KoliderWlaczWylacz();
    });
}

void LaserPocisk::Usun() {
    Ribbon& look = LineRend->look;
    openingStart.Kill();
    openingEnd.Kill();
    // Drops the waiting pulse, which would otherwise turn the collider on again while the beam
    // fades.
    CancelCalls();
    Aktywny = false;
    edgeCollider->SetEnabled(false);
    look.startWidth = look.endWidth = LineRendWidth;
    if (NaKoniecFedback) NaKoniecFedback->Play();
    openingStart = Widen(LineRend, look.startWidth, 0, 0.05f);
    openingEnd = Widen(LineRend, look.endWidth, 0, 0.1f);
    // The delay matches the longer of the two closing tweens.
    GiveBackOrDestroy(object, 0.1f);
}

// Each call flips the collider and books the next, so it is on for 0.1 s and off for 0.1 s. Every
// switching on lets contacts begin again, which is what repeats the damage.
void LaserPocisk::KoliderWlaczWylacz() {
    constexpr float Pulse = 0.1f;   // s
    edgeCollider->SetEnabled(!edgeCollider->Enabled());
    if (edgeCollider->Enabled() && EfektNaKoncu && !corners.empty()) EfektNaKoncu->RozwalTo(Vector3(corners.back().XY()));
    CallLater("KoliderWlaczWylacz", Pulse);
}

// --- Its way

void LaserPocisk::LateUpdate() {
    // The position must be set first: FindCorners starts from it, and PointToLocal below turns
    // world corners into the collider's local points by it.
    if (Lufa) object->SetPosition(Lufa->Position());
    if (AimPoint) FindCorners();
    Draw();
    if (!Aktywny || corners.size() < 2) return;
    std::vector<Vector2> points;
    for (Vector3 corner : corners) points.push_back(object->PointToLocal(corner).XY());
    edgeCollider->SetPoints(std::move(points));
}

void LaserPocisk::FindCorners() {
    Vector3 start = object->Position();
    corners = {start, AimPoint->Position()};
    targets.clear();
    for (const Ref<Object>& enemy : myFunction->EnemyList) EnemyAimPoints::AppendTargets(enemy, targets);
    for (const Ref<Object>& target : targets) {
        if (target->Active()) corners.push_back(target->Position());
    }
    // The muzzle and the aim point keep the first two places. The rest are ordered by distance
    // from the muzzle, not from one another: targets 9 and 4 units away are visited as 4, then 9.
    std::sort(corners.begin() + 2, corners.end(), [&](Vector3 a, Vector3 b) { return (a - start).LengthSquared() < (b - start).LengthSquared(); });
    // The muzzle and the aim point are tested too, so the list may end up empty. A place at x 1.05
    // stays, one at 1.2 goes.
    std::erase_if(corners, [&](Vector3 corner) {
        constexpr float Edge = 0.1f;   // of the picture
        Vector2 place = myFunction->PozWKamerze(corner);
        return place.x < -Edge || place.x > 1 + Edge || place.y < -Edge || place.y > 1 + Edge;
    });
    StopAtWall();
    if (corners.empty()) return;
    if (EfektNaPoczatku) EfektNaPoczatku->object->SetPosition(Vector3(corners.front().XY()));
    if (EfektNaKoncu) EfektNaKoncu->object->SetPosition(Vector3(corners.back().XY()));
}

void LaserPocisk::StopAtWall() {
    for (size_t i = 0; i + 1 < corners.size(); ++i) {
        RayHit wall = Physics::LineAs(OnLayer::Shots, corners[i].XY(), corners[i + 1].XY(), ContactFilter(wallMask, false));
        if (!wall) continue;
        // Keeps the corners before the wall and ends at the point of impact: with four corners and
        // a wall between the second and third, two stay and the wall's point becomes the third.
        corners.resize(i + 1);
        corners.emplace_back(wall.point);
        return;
    }
}

// Each piece bends a little, and its bend turns.
void LaserPocisk::Draw() {
    Spline way;
    for (size_t i = 0; i < corners.size(); ++i) {
        way.Add(corners[i]);
        if (i + 1 == corners.size()) break;
        // A piece gets its random phase once and keeps it between frames, so its bend turns
        // smoothly instead of jumping.
        if (bends.size() <= i) bends.push_back(Random::Range(0.0f, 5 * Pi));
        float& bend = bends[i];
        bend += Time::Delta() * oscillationFrequency;
        // The middle of each piece circles at a distance of oscillationAmplitude. This shapes the
        // picture alone, as the collider follows the straight lines between corners.
        way.Add((corners[i] + corners[i + 1]) * 0.5f + Vector3(std::sin(bend), std::cos(bend), 0) * oscillationAmplitude);
    }
    constexpr int PointsForPiece = 8;
    drawn.clear();
    // Three corners make five spline points and 24 samples. With fewer than two corners the line
    // is left empty.
    if (corners.size() > 1) way.Sample(static_cast<int>(corners.size()) * PointsForPiece, drawn);
    LineRend->points = drawn;
}

// --- What it hits

Vector2 LaserPocisk::DirectionAt(Vector2 point) const {
    Vector2 direction;
    float nearest = Infinity;
    for (size_t i = 0; i + 1 < corners.size(); ++i) {
        Vector2 from = corners[i].XY(), way = corners[i + 1].XY() - from;
        if (way.Length() < 0.001f) continue;
        // Projects the point onto the piece and holds it between the ends: for a piece from (0,0)
        // to (10,0), the point (4,1) gives 0.4 and a distance of 1. Pieces of almost no length are
        // skipped above, as their squared length is the divisor. With no usable piece the
        // direction stays as it was made.
        float along = Clamp01(Dot(point - from, way) / way.LengthSquared());
        float distance = Distance(point, from + way * along);
        if (distance >= nearest) continue;
        nearest = distance;
        direction = way.Normalized();
    }
    return direction;
}

void LaserPocisk::OnTriggerBegin(const Contact& contact) {
    int layer = contact.Layer();
    if (!Aktywny || !contact.collider || (layer != OnLayer::Enemies && layer != OnLayer::PirateCore)) return;
    if (EfektNaTrigerze) EfektNaTrigerze->RozwalTo(contact.object->Position());
    Ref<ITakeDamage> receiver = contact.object->Get<ITakeDamage>();
    if (!receiver) return;
    // A core takes a third, but at least 1: 10 becomes 3, and 1 stays 1. Damage below 1 passes
    // unchanged, so the minimum cannot turn a harmless beam into a harmful one.
    int damage = layer == OnLayer::PirateCore && Damage >= 1 ? std::max(1, RoundToInt(static_cast<float>(Damage) / 3)) : Damage;   // cores are hard
    DamageInfo hit(object, damage, 0, DamageType::Pocisk);
    Vector2 point = contact.collider->DistanceTo(*edgeCollider).pointA;
    hit.HitPoint = point;
    hit.Direction = DirectionAt(point);
    receiver->TakeDamage(hit);
}
