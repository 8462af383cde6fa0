/*
 * Runs one gun, from its upgrade level to its shots. Start keeps the values without upgrades and
 * derives the current ones from them; after that Update either follows the captain's mark or looks
 * for a target itself, turns the barrel, reloads an empty magazine and fires. FindEnemy and
 * PointsTo decide what is in reach, also for the code that steers the gun. The upgrade level is
 * read in Start and written back when BeforeSaveZmienne is raised.
 */
#include "game/ship/guns/Dzialko.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Feedback.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/ArcLine.h"
#include "engine/time/Time.h"
#include "game/combat/shots/FireBullet.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/hud/bars/UI_Reloading.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"

using ShipGuns::Dzialko;

DESCRIBE(ShipGuns::Dzialko, Stop, WarstwyWrogowKtoreWidze, WarstwaScian, Dystans, ViewAngle, Range, myFunction, SprawdzajCoIle, CenaUpgradu, AimAxe,
         AngleSmothSpeed, fireBulletSkr, Damage, MagazineMaxSet, SetFireRate, ReloadTime, FireFeedback, UI_Reloading)

// --- Life

void Dzialko::Start() {
    // The base values have to be kept before PrzeliczNaPodstawieUpgradeu overwrites the fields
    // they come from.
    DamageOnStart = Damage;
    SetFireRateNaStart = SetFireRate;
    ReloadingTimeOnStart = ReloadTime;
    Magazine = MagazineMaxSet;
    barrel = fireBulletSkr->object->LocalPosition().x;
    AimAxe->SetRotation(Quaternion::Euler({0, 0, angle}));
    Range->SetRadius(Dystans);
    Range->SetAngle(ViewAngle);
    Range->SetVisible(false);
    if (const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance) UpgradeLevel = std::clamp(place->LoadInt(Key()), 0, 1000);
    PrzeliczNaPodstawieUpgradeu();
}

void Dzialko::OnEnable() {
    Listed::OnEnable();
    Actions::BeforeSaveZmienne.Add(this, &Dzialko::SaveDane);
}

void Dzialko::OnDisable() {
    Listed::OnDisable();
    Actions::BeforeSaveZmienne.Remove(this, &Dzialko::SaveDane);
}

std::string Dzialko::Key() const {
    Ref<ObiektZapisywalny> room = object->GetAbove<ObiektZapisywalny>();
    return (room ? room->Nazwa : object->name) + "DzialkoUpgradeLevel";
}

void Dzialko::SaveDane() {
    if (UpgradeLevel > 0 && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->SaveInt(Key(), UpgradeLevel);
}

void Dzialko::OnSelected() { Range->SetVisible(true); }
void Dzialko::OnDeselected() { Range->SetVisible(false); }

// --- Upgrades

int Dzialko::DamageZaleaznyOdUpgradeu(int level) const { return std::clamp(DamageOnStart + level / 2, 0, 100); }
// Seconds between shots, so lower is faster. From 0.1 it falls to 0.09, then 0.08, and stays
// there; a gun that starts below 0.08 keeps its own value.
float Dzialko::FireRateBasedOnUpgrade(int level) const { return std::max(SetFireRateNaStart - 0.01f * static_cast<float>(level), std::min(0.08f, SetFireRateNaStart)); }
// From 3 s, level 5 gives 2 s, and from level 15 on it stays at 0.1 s.
float Dzialko::ReloadingTimeBaseOnUpgrade(int level) const { return std::max(ReloadingTimeOnStart - 0.2f * static_cast<float>(level), 0.1f); }
// The price of the step from this level to the next: with CenaUpgradu 10 it is 10 at level 0, 40
// at level 1 and 80 at level 2.
int Dzialko::GetCenaUpgradu(int level) const { return CenaUpgradu + (level < 1 ? 0 : 10 * level * (level + 1) + 10); }

// Works from the kept base values, not the current ones, so repeating it never adds an upgrade
// twice. The bullet source has its own damage field and has to be told of each change.
void Dzialko::PrzeliczNaPodstawieUpgradeu() {
    Damage = DamageZaleaznyOdUpgradeu(UpgradeLevel);
    SetFireRate = FireRateBasedOnUpgrade(UpgradeLevel);
    ReloadTime = ReloadingTimeBaseOnUpgrade(UpgradeLevel);
    fireBulletSkr->SetDamage = true;
    fireBulletSkr->DamageT = Damage;
}

std::vector<DaneOUpgradzie> Dzialko::GetUpgradeData() {
    const int now = UpgradeLevel, price = GetCenaUpgradu(now);
    // One upgrade covers all three lines, hence the same price; a value at its limit shows a
    // difference of 0.
    auto line = [&](const char* term, float value, float next) { return DaneOUpgradzie{Language::Text(term), now, value, next - value, price, Zasoby::Coins}; };
    return {line("FIRE RATE", SetFireRate, FireRateBasedOnUpgrade(now + 1)), line("DAMAGE", static_cast<float>(Damage), static_cast<float>(DamageZaleaznyOdUpgradeu(now + 1))),
            line("Reloading", ReloadTime, ReloadingTimeBaseOnUpgrade(now + 1))};
}

void Dzialko::OnUpgrade() {
    ++UpgradeLevel;
    PrzeliczNaPodstawieUpgradeu();
}

// --- Aiming

bool Dzialko::PointsTo(Vector2 place) const {
    if (AngleBetween(object->ToWorld().right.XY(), place - object->Position().XY()) > ViewAngle / 2) return false;
    return !Physics::Line(AimAxe->Position().XY(), place, LayerMask::Of({OnLayer::ShipWalls}));
}

// Without near it searches Dystans around the gun; with near, less than distance around that
// place, yet still within the gun's own reach. Infinity together with near drops the reach and
// wall checks and finds whoever is nearest to that place.
Ref<Object> Dzialko::FindEnemy(const Vector2* near, float distance) {
    const Vector2 here = object->Position().XY(), from = near ? *near : here;
    Ref<Object> best;
    float least = near ? distance : Dystans;
    for (const Ref<Object>& enemy : myFunction->EnemyList) {
        Ref<EnemyAimPoints> regions;
        Ref<Object> target = enemy;
        if (distance < Infinity && EnemyAimPoints::TryGet(enemy, regions)) {
            EnemyAimQuery query{here, object->ToWorld().right.XY(), Dystans, ViewAngle / 2, WarstwyWrogowKtoreWidze, WarstwaScian};
            query.limitFocus = near;
            query.focus = from;
            query.focusRadius = distance;
            target = aimSelector.Select(regions, query);
        }
        if (!EnemyAimPoints::IsTargetUsable(target)) continue;
        const Vector2 way = target->Position().XY() - here;
        float away = Distance(target->Position().XY(), from);
        // Distance comes first, so the wall test is spent only on somebody nearer than the best so
        // far.
        if (away >= least || (distance < Infinity && (!PointsTo(target->Position().XY()) || way.Length() > Dystans))) continue;
        least = away;
        best = target;
    }
    return best;
}

bool Dzialko::ReachesSomebody() {
    constexpr float FlyBy = 3;   // s
    if (FindEnemy()) reachesUntil = Time::Now() + FlyBy;
    return Time::Now() < reachesUntil;
}

// The barrel, not the foot it stands on, points there. Who stands beside it is nearer than its muzzle: the shot starts before him.
void Dzialko::TurnTo(Vector2 place, float time) {
    constexpr float Before = 0.7f;   // world units
    const Vector2 way = place - AimAxe->Position().XY();
    angle = SmoothDampAngle(angle, AngleOf(way), AngleTempVelocity, time, Time::Delta());
    AimAxe->SetRotation(Quaternion::Euler({0, 0, angle}));
    const float shown = AimAxe->ToWorld().right.Length();
    // Turns world units into the barrel's own: a target 2.7 units away at a scale of 0.5 gives
    // (2.7 - 0.7) / 0.5 = 4, at most barrel; nearer than 0.7 gives 0.
    fireBulletSkr->object->SetLocalPosition({Clamp((way.Length() - Before) / shown, 0, barrel), 0, 0});
}

// TurnOn outlasts the captain: KoniecSterujPlayerem leaves Stop false, so the gun then goes on by
// itself.
void Dzialko::SterujPlaerem(Ref<Object> mark) {
    Celownik = mark;
    PlayerSteruje = true;
    TurnOn();
}

void Dzialko::Update() {
    constexpr float ByHand = 1.5f;   // times as fast
    const Vector2 here = object->Position().XY();
    if (PlayerSteruje && Celownik) {
        Vector2 way = Celownik->Position().XY() - here;
        if (PointsTo(Celownik->Position().XY())) {
            const float turns = AngleSmothSpeed / ByHand, flies = way.Length() / (fireBulletSkr->SpeedT * fireBulletSkr->Pocisk->LocalScale().x);   // s
            // Aims where the target will be after the turn and the flight: 0.1 / 1.5 + 5 / 20 is
            // about 0.32 s, so at 3 units/s nearly one unit ahead.
            TurnTo(Celownik->Position().XY() + targetMoves * (turns + flies), turns);
            if (way.Length() > Dystans) Celownik->SetPosition(Vector3(here + way.Normalized() * Dystans, Celownik->Position().z));
        }
        if (Magazine < 1) LadowanieMagazynka();
        if (PlayerWidziWroga) Fire();
        return;
    }
    if (Stop) return;
    constexpr float LongBody = 0.25f;   // s: its parts come and go
    Ref<EnemyAimPoints> regions;
    const bool partLost = EnemyAimPoints::TryGet(NajblizszyWrog, regions) && !EnemyAimPoints::IsTargetUsable(NajblizszyWrog);
    if (partLost || Time::Now() > nextLook) {
        NajblizszyWrog = FindEnemy();
        // The interval follows the new target: 1.5 s by default, but 0.25 s for one with regions.
        nextLook = Time::Now() + (EnemyAimPoints::TryGet(NajblizszyWrog, regions) ? std::min(SprawdzajCoIle, LongBody) : SprawdzajCoIle);
    }
    if (!NajblizszyWrog || !NajblizszyWrog->Active()) return;
    if (PointsTo(NajblizszyWrog->Position().XY())) TurnTo(NajblizszyWrog->Position().XY(), AngleSmothSpeed);
    if (Magazine < 1) LadowanieMagazynka();
    Fire();
}

// --- Shots

void Dzialko::Fire() {
    if (Magazine < 1 || Time::Now() <= nextShot) return;
    if (PlayerSteruje) GameplayMilestones::Report(MilestoneKind::PlayerDefense);
    fireBulletSkr->Fire();
    if (FireFeedback) FireFeedback->Restart();
    --Magazine;
    nextShot = Time::Now() + SetFireRate;
}

// Has to be called again until the magazine is full. Only the first call sets the deadline, or it
// would keep moving away: begun at 20 s with a ReloadTime of 3, it fills on the first call after
// 23 s.
void Dzialko::LadowanieMagazynka() {
    if (!std::exchange(Reloading, true)) {
        loaded = Time::Now() + ReloadTime;
        if (UI_Reloading) UI_Reloading->StartReload(ReloadTime);
    }
    if (Time::Now() <= loaded) return;
    Reloading = false;
    Magazine = MagazineMaxSet;
}
