/*
 * Adds targets to the camera rig besides the hero, and takes them out again. One routine checks
 * distances to enemies each second; another ranks the registered bosses each half second and shows
 * at most two. Enemies put on the rig are remembered in ListaDodanych, bosses in their leases, and
 * the enemy pass skips whatever is under lease, so the two do not handle the same target. Actions
 * switch both routines on and off, and touches change how smoothly the rig follows. A point on the
 * ground below the hero joins the same rig when the camera is back.
 */
#include "game/flow/camera/CameraControll.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/flow/GameMenager.h"

DESCRIBE(CameraControll, myFunction, detectionRange, FallowSmothWhenTouch, FallowSmothWhenNotTouch)
DESCRIBE(PlayerGroundPoint, myFunction, GroundLayer)
DESCRIBE(OnDisableWylaczZKamery, myFunction)
DESCRIBE(OnEnableAddRoomToList, myFunction)

// For whoever goes and leaves the picture: none when the camera went before him, with its scene.
static Ref<CameraRig> RemainingRig(const Ref<MyFunction>& board) { return Engine::Playing() && board && Camera::Main() ? board->CameraRig() : nullptr; }

// Subscribed once, outside any component, so both components are looked up at the moment of the
// call and either may be absent.
static const auto joins = Actions::CameraIsBack.Add([] {
    if (const Ref<PlayerGroundPoint> ground = OfCaptain<PlayerGroundPoint>()) ground->DodajDOKamery();
    if (CameraControll::instance) CameraControll::instance->ResumeBossTracking();
});

static bool Paused() { return GameMenager::instance && GameMenager::instance->Pauza; }

// --- Its life

void CameraControll::OnEnable() {
    Actions::WylaczSledzenieKamery.Add(this, &CameraControll::ZatrzymajSprawdzanie);
    Actions::WlaczSledzenieKamery.Add(this, &CameraControll::Sprawdzaj);
    Gestures::touchStarted.Add(this, &CameraControll::OnTouchStarted);
    Gestures::touchEnded.Add(this, &CameraControll::OnTouchEnded);
}

void CameraControll::OnDisable() {
    // Comes first so that the routines stop and the rig gives up its added targets before the
    // component leaves the actions.
    ZatrzymajSprawdzanie();
    Actions::WylaczSledzenieKamery.Remove(this, &CameraControll::ZatrzymajSprawdzanie);
    Actions::WlaczSledzenieKamery.Remove(this, &CameraControll::Sprawdzaj);
    Gestures::touchStarted.Remove(this, &CameraControll::OnTouchStarted);
    Gestures::touchEnded.Remove(this, &CameraControll::OnTouchEnded);
}

void CameraControll::Sprawdzaj() {
    // Must be cleared before the routine starts, since WatchEnemies loops only while it is false.
    Wylazcone = false;
    ResumeBossTracking();
    Log::Message("Sprawdzaj", this);
    // A repeated call replaces the earlier watcher, so two do not run side by side.
    CoJakisCzasKont.Stop();
    CoJakisCzasKont = StartRoutine(WatchEnemies());
}

void CameraControll::ZatrzymajSprawdzanie() {
    Wylazcone = true;
    Log::Message("ZatrzymajSprawdzanie", this);
    CoJakisCzasKont.Stop();
    bossRoutine.Stop();
    // Leases stay in the list with Tracking off, which lets ResumeBossTracking bring them back
    // without a new registration.
    for (const Lease& lease : bossTargets) {
        lease->Tracking = false;
        TakeOut(*lease);
    }
    // Without a rig the list is still emptied below; there is just nothing to take the enemies out
    // of.
    Ref<CameraRig> rig = ListaDodanych.empty() ? nullptr : RemainingRig(myFunction);
    for (const Ref<Object>& enemy : ListaDodanych) {
        if (enemy && rig) rig->RemoveTarget(enemy, 0.1f);
    }
    ListaDodanych.clear();
}

// The view is calm under a resting finger. A mouse that fires is none.
void CameraControll::OnTouchStarted(const Gesture&) {
    if (!Input::Touches().empty()) Smooth(FallowSmothWhenTouch);
}

void CameraControll::OnTouchEnded(const Gesture& gesture) {
    if (gesture.touchCount == 1) Smooth(FallowSmothWhenNotTouch);
}

// The argument is the smoothness to reach, not the length of the change, which is 0.1 s. Both
// older tweens are killed first, or they would go on pulling the same fields towards the previous
// value.
void CameraControll::Smooth(float seconds) {
    Ref<CameraRig> rig = myFunction ? myFunction->CameraRig() : nullptr;
    if (!rig) return;
    tween1.Kill();
    tween2.Kill();
    tween1 = Tweens::To(rig, rig->smoothnessX, seconds, 0.1f);
    tween2 = Tweens::To(rig, rig->smoothnessY, seconds, 0.1f);
}

// --- Bosses

CameraControll::Lease CameraControll::RegisterBossTarget(Ref<Object> target, Ref<Object> owner) {
    if (!target || !owner) return nullptr;
    // Registering a target again replaces its lease. The loop runs backwards because
    // ReleaseBossTarget erases from this list.
    for (size_t i = bossTargets.size(); i-- > 0;) {
        if (bossTargets[i]->Target == target) ReleaseBossTarget(bossTargets[i]);
    }
    // Checked after the release above, so a known target can be renewed when the list is full:
    // five become four, then five again.
    if (bossTargets.size() >= MostBosses) return nullptr;
    auto lease = std::make_shared<BossTargetLease>();
    lease->Target = target;
    lease->Owner = owner;
    bossTargets.push_back(lease);
    // The enemy pass may have shown it already. It has to leave the rig, since RefreshBosses skips
    // a target that the rig holds by another route.
    if (std::erase(ListaDodanych, target) > 0) myFunction->CameraRig()->RemoveTarget(target);
    return lease;
}

void CameraControll::ReleaseBossTarget(const Lease& lease) {
    Lease kept = lease;   // it may lie in the list
    // A lease that was replaced or released before is no longer in the list, so releasing it twice
    // does nothing.
    if (!kept || std::erase(bossTargets, kept) == 0) return;
    TakeOut(*kept);
    if (bossTargets.empty()) bossRoutine.Stop();
}

// Erases the very entry this lease added, not whatever entry has the same object. An empty Added
// marks the lease as not shown, so both fields are cleared together.
void CameraControll::TakeOut(BossTargetLease& lease) {
    if (lease.Camera && lease.Added) std::erase(lease.Camera->targets, lease.Added);
    lease.Camera = nullptr;
    lease.Added = nullptr;
}

bool CameraControll::IsBossTarget(const Ref<Object>& target) const {
    return std::any_of(bossTargets.begin(), bossTargets.end(), [&](const Lease& lease) { return lease->Target == target; });
}

void CameraControll::BeginBossTracking(const Ref<Object>& owner) {
    if (owner) Track(owner, false);
}

void CameraControll::ResumeBossTracking() { Track(nullptr, true); }

// Marks one owner's leases or all of them, then refreshes at once instead of waiting for the
// routine's first half second. The list is tested after the refresh, which may have released the
// last lease.
void CameraControll::Track(const Ref<Object>& owner, bool all) {
    if (!object->Active() || !Enabled() || !myFunction || myFunction->PlayerIsDead) return;
    for (const Lease& lease : bossTargets) {
        if (all || lease->Owner == owner) lease->Tracking = true;
    }
    RefreshBosses();
    if (!bossTargets.empty() && !bossRoutine.Running()) bossRoutine = StartRoutine(WatchBosses());
}

Routine CameraControll::WatchBosses() {
    while (!bossTargets.empty()) {
        co_await Seconds(0.5f);
        RefreshBosses();
    }
}

// While paused, both watchers keep running but leave the rig as it is.
bool CameraControll::Ready() const { return myFunction && !Paused() && myFunction->CameraRig(); }

// The two nearest are shown. One that is shown already holds on: it may be farther off, and counts as nearer.
void CameraControll::RefreshBosses() {
    if (!Ready() || !myFunction->Player || myFunction->PlayerIsDead) return;
    Ref<CameraRig> rig = myFunction->CameraRig();
    Vector2 hero = myFunction->Player->Position();
    struct Candidate {
        Lease lease;
        float score = Infinity;
    } best, second;
    // Backwards, because leases whose owner or target is gone, or whose target is inactive, are
    // released on the way.
    for (size_t i = bossTargets.size(); i-- > 0;) {
        Lease lease = bossTargets[i];
        if (!lease->Owner || !lease->Target || !lease->Target->Active()) {
            ReleaseBossTarget(lease);
            continue;
        }
        float distance = (lease->Target->Position().XY() - hero).LengthSquared();
        // Distances are squared. A boss comes in within 50 units and goes out beyond 65, so one at
        // 60 stays if shown but is not newly added; this stops flicker at the edge.
        if (!lease->Tracking || distance > (lease->Added ? 65 * 65 : 50 * 50)) continue;
        // A shown boss at 50 units scores 2500 * 0.8 = 2000, so a new one must be nearer than
        // about 44.7 to rank before it.
        float score = lease->Added ? distance * 0.8f : distance;
        if (score < best.score) {
            // The former best moves down to second place, so one pass finds both.
            second = best;
            best = {lease, score};
        } else if (score < second.score) {
            second = {lease, score};
        }
    }
    for (const Lease& lease : bossTargets) {
        bool shown = lease == best.lease || lease == second.lease;
        bool listed = std::find(rig->targets.begin(), rig->targets.end(), lease->Added) != rig->targets.end();
        // Also clears a lease whose rig was replaced or whose entry was removed by others; with
        // Added empty, the lines below can add it afresh.
        if (!shown || lease->Camera != rig || !listed) TakeOut(*lease);
        if (!shown || lease->Added || rig->HasTarget(lease->Target)) continue;
        lease->Added = rig->AddTarget(lease->Target, 0.175f, 0.175f, 0.6f);
        lease->Camera = rig;
    }
}

// --- Enemies

Routine CameraControll::WatchEnemies() {
    while (!Wylazcone) {
        co_await Seconds(1);
        // Asked again after the wait, as watching may have been switched off during that second.
        if (!Wylazcone && Ready()) CheckEnemies(*myFunction->CameraRig());
    }
}

void CameraControll::CheckEnemies(CameraRig& rig) {
    // Finds only the first enemy that is gone or switched off; others follow in later passes, one
    // each second.
    auto gone = std::find_if(ListaDodanych.begin(), ListaDodanych.end(), [](const Ref<Object>& one) { return !one || !one->ActiveSelf(); });
    if (gone != ListaDodanych.end()) {
        rig.RemoveTarget(*gone, 1);
        ListaDodanych.erase(gone);
    }
    if (!myFunction->Player) return;
    Vector3 hero = myFunction->Player->Position();
    // The same range decides who comes in and who goes out, its edge included: at 20, an enemy
    // exactly 20 away is still near.
    auto near = [&](const Ref<Object>& enemy) { return Distance(enemy->Position(), hero) <= detectionRange; };
    std::erase_if(ListaDodanych, [&](const Ref<Object>& one) {   // listed as an enemy or not, he has left it behind
        const bool left = one && !near(one);
        if (left) rig.RemoveTarget(one, 1);
        return left;
    });
    for (const Ref<Object>& enemy : myFunction->EnemyList) {
        // A target that someone else put on the rig does not enter ListaDodanych, so this class
        // won't remove it later.
        if (!enemy || IsBossTarget(enemy) || !near(enemy) || rig.HasTarget(enemy)) continue;
        if (std::find(ListaDodanych.begin(), ListaDodanych.end(), enemy) != ListaDodanych.end()) continue;
        rig.AddTarget(enemy, 0.2f, 0.2f, 1);
        ListaDodanych.push_back(enemy);
    }
}

// --- The ground below the hero

void PlayerGroundPoint::OnEnable() {
    if (!GroundPoint) GroundPoint = Object::Create("GroundPoint");
}

void PlayerGroundPoint::OnDisable() {
    if (!Engine::Playing() || !GroundPoint) return;
    // The point leaves the rig before it is destroyed, so the rig isn't left holding a destroyed
    // target.
    if (Ref<CameraRig> rig = RemainingRig(myFunction)) rig->RemoveTarget(GroundPoint);
    Destroy(GroundPoint);
    GroundPoint = nullptr;
}

void PlayerGroundPoint::Update() {
    if (!GroundPoint) return;
    Vector3 here = object->Position();
    RayHit ground = Physics::Ray(here, {0, -1}, 100, GroundLayer);
    // With no ground within 100 units the point hangs 30 below the hero: at height 5 it goes to
    // -25.
    GroundPoint->SetPosition(ground ? Vector3(ground.point) : here - Vector3(0, 30, 0));
}

void PlayerGroundPoint::DodajDOKamery() {
    Ref<CameraRig> rig = myFunction ? myFunction->CameraRig() : nullptr;
    // The camera may come back several times; the HasTarget test keeps the point listed once.
    if (rig && GroundPoint && !rig->HasTarget(GroundPoint)) rig->AddTarget(GroundPoint, 0, 0);
}

// --- Lists

void OnDisableWylaczZKamery::OnDisable() {
    Ref<CameraRig> rig = RemainingRig(myFunction);
    if (rig && rig->HasTarget(object)) rig->RemoveTarget(object, 1);
}

void OnEnableAddRoomToList::OnEnable() {
    std::vector<Ref<Object>>& rooms = myFunction->ListaPokojow;
    if (std::find(rooms.begin(), rooms.end(), object) == rooms.end()) rooms.push_back(object);
}

void OnEnableAddRoomToList::OnDisable() { std::erase(myFunction->ListaPokojow, Ref<Object>(object)); }
