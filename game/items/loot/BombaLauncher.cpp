#include "game/items/loot/BombaLauncher.h"

#include <utility>

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/progress/GameplayMilestones.h"
#include "game/save/MyFunction.h"

DESCRIBE(BombaLauncher, bombaPrefab, aim)

void BombaLauncher::OnCreate() { aim->LaunchEvent.Add(this, &BombaLauncher::Launch); }

void BombaLauncher::Update() {
    const MyFunction& board = *MyFunction::Shared();
    const InputPlayer* player = Controllers::Player(0);
    if (ended || !player) return;
    if (board.PlayerIsDead || player->WentDown("UICancel")) return End();
    Vector2 way(player->Axis("Move Horizontal"), player->Axis("Move Vertical"));
    if (way.Length() > 0.3f) {
        steered = true;
        aim->trajektoria->object->SetActive(true);
        constexpr float Turn = 3, Stronger = 18;   // per s of real time
        angle += Turn * Clamp(DeltaAngle(angle, AngleOf(way)), -60, 60) * Time::RealDelta();
        velocity = Clamp(velocity + Stronger * Time::RealDelta(), 8, 26);
    }
    if (!steered) return;
    aim->trajektoria->velocity = velocity;
    aim->trajektoria->object->SetAngle(angle);
    if (aim->ObjNaKoncu) aim->ObjNaKoncu->SetPosition(aim->trajektoria->LastPoz);
    if (player->WentDown("Fire") || player->WentDown("Gadget")) Launch({angle, velocity});
}

void BombaLauncher::Launch(const LaunchParametr& launchParametr) {
    constexpr float Weakest = 2;   // it was only tapped
    if (ended || launchParametr.Velocity < Weakest) return;
    Ref<Object> bomb = Pools::Get("P").Take(bombaPrefab, object->Position(), Quaternion::AroundZ(launchParametr.Angle));
    bomb->Get<Body>()->SetVelocity(Direction(launchParametr.Angle) * launchParametr.Velocity);
    GameplayMilestones::Report(MilestoneKind::PlayerDefense);
    End();
}

void BombaLauncher::End() {
    if (std::exchange(ended, true)) return;
    if (bombLauncherSo) bombLauncherSo->Deactivate(MyFunction::Shared()->Player);
    Destroy(Ref<Object>(object));
}

void BombaLauncher::OnDisable() { End(); }
