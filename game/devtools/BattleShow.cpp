/*
 * Builds a ship from a seed and lets keys step through the seeds, each step tearing down the old
 * ship and making a new one. Clicks damage single blocks, so a seed can be looked at whole and in
 * pieces.
 */
#include "game/devtools/BattleShow.h"

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/common/fights/Contracts.h"
#include "game/common/OnLayer.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/enemies/ships/Statek2D.h"

DESCRIBE(BattleShow, ship, seed)

void BattleShow::Show() {
    if (shown) DestroyNow(shown);
    // Ship pieces that no longer hang below shown would survive its removal, so they are cleared
    // separately.
    for (const Ref<Statek2D>& piece : FindAll<Statek2D>()) DestroyNow(piece->object);
    shown = Copy(ship, object->Position(), {}, Ref<Object>(object));
    GenerujStatek& maker = *shown->GetBelow<GenerujStatek>();
    // Prepare hands over the seed and has to come before the building.
    maker.Prepare(seed, {20, 20}, 25, 15);
    maker.GenerujStatekF();
    constexpr float WholeShip = 24;
    if (Ref<CameraRig> rig = Camera::Main()->object->Get<CameraRig>()) rig->SetHalfHeight(WholeShip);
}

void BattleShow::Update() {
    const int step = Input::WentDown(Key::Space) || Input::WentDown(Key::Right) ? 1 : Input::WentDown(Key::Left) ? -1 : 0;
    if (step != 0) {
        // Stops at 1: stepping back from there builds the same ship afresh, which also undoes the
        // damage.
        seed = std::max(1, seed + step);
        return Show();
    }
    if (!Input::WentDown(MouseButton::Left)) return;
    Ref<Collider> hit = Physics::OverlapPoint(Camera::Main()->ScreenToPlane(Input::Pointer()).XY(), LayerMask::Of({OnLayer::Enemies, OnLayer::PirateCore}));
    // Only the object that was hit is asked, not its parents.
    Ref<ITakeDamage> block = hit ? hit->object->Get<ITakeDamage>() : nullptr;
    if (!block) return;
    DamageInfo shot(object, 4, 0, DamageType::Pocisk);
    block->TakeDamage(shot);
}
