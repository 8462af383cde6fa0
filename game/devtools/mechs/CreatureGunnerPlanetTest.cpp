/*
 * Keeps one mech at a time in the current place: Update takes it from the pool once the scene is
 * ready and retryAt has passed, then reads the keys. The mech counts as this lab's own only while
 * its LifeVersion equals the one noted at the spawn, since a pooled object can get another life.
 * The captain's gun and the camera are only borrowed, so their former state is noted before a
 * change and put back on a change of model or on disabling.
 */
#include "game/devtools/mechs/CreatureGunnerPlanetTest.h"

#include <limits>

#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/common/MyFunction.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/devtools/mechs/CreatureGunnerMovementTest.h"
#include "game/devtools/mechs/CreaturePlanetTestScene.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(CreatureGunnerPlanetTest, testPrefab, alternatePrefabs, selectedVariant, placePlayerBesideCreature, observeCreature, enablePlayerCombat)

namespace {

// As a retry time it is later than any clock reading, so Update spawns nothing until a key, a
// click or a new place sets another time.
constexpr double Never = std::numeric_limits<double>::infinity();

template <class T>
void Switch(const Ref<T>& part, bool on) {
    // ApplyPlayerCombat comes here from Update again and again, so SetEnabled is called only on a
    // real change; a missing part is passed over.
    if (part && part->Enabled() != on) part->SetEnabled(on);
}

}

void CreatureGunnerPlanetTest::OnCreate() { sceneTest = object->Get<CreaturePlanetTestScene>(); }

void CreatureGunnerPlanetTest::OnEnable() { Panels::drawing.Add(this, &CreatureGunnerPlanetTest::Draw); }

void CreatureGunnerPlanetTest::OnDisable() {
    Panels::drawing.Remove(this, &CreatureGunnerPlanetTest::Draw);
    DetachCamera();
    RestorePlayerCombat();
}

void CreatureGunnerPlanetTest::Fail(const std::string& message) {
    Status = message;
    Log::Error("[DUV Gunner Test] " + message, this);
}

// --- Which mech

Ref<Object> CreatureGunnerPlanetTest::GetVariantPrefab(int index) const {
    return index == 0 ? testPrefab : alternatePrefabs.at(static_cast<size_t>(index) - 1);
}

void CreatureGunnerPlanetTest::SelectVariant(int index) {
    if (index < 0 || index >= VariantCount()) return;
    // Choosing the same model again does nothing while its mech lives; if it is dead or was never
    // placed, the choice asks for a new one in the next Update.
    if (index == selectedVariant && UnitIsOurs() && unit->Life()->Alive) return;
    ReturnUnit();
    RestorePlayerCombat();
    selectedVariant = index;
    ForgetUnit(Time::RealNow());
}

bool CreatureGunnerPlanetTest::UnitIsOurs() const { return unit && unit->object->Active() && unit->Life()->LifeVersion == unitLifeVersion; }

void CreatureGunnerPlanetTest::ForgetUnit(double retry) {
    DetachCamera();
    unit = nullptr;
    retryAt = retry;
}

// Gives the mech back only if it is still this lab's own, and ends the session first so that its
// autonomy is restored before it enters the pool. unit stays set; the callers go on to ForgetUnit.
void CreatureGunnerPlanetTest::ReturnUnit() {
    DetachCamera();
    if (!UnitIsOurs()) return;
    unit->EndSceneTest();
    unit->object->Get<CreatureQztEnemyBridge>()->ReturnToPool();
}

// --- Each frame

void CreatureGunnerPlanetTest::Update() {
    const Ref<Place_Manager>& place = Place_Manager::instance;
    if (!place || !sceneTest->Ready || !CreaturePlanetTestScene::Player()) {
        // A scene or captain that is not ready in the same place leaves the mech alone.
        if (unit && (!place || place->Id() != lastPlanet)) {   // the ground below it is gone
            ReturnUnit();
            ForgetUnit(Never);
        }
        return;
    }
    // Stores the new id and compares the old one in a single step. After a change the spawn waits
    // one second of real time.
    if (std::exchange(lastPlanet, place->Id()) != place->Id()) {
        ReturnUnit();
        ForgetUnit(Time::RealNow() + 1);
    }
    if (!unit && Time::RealNow() >= retryAt) {
        // Set before the attempt, so a failed search is not repeated in each frame.
        retryAt = Never;
        SpawnUnit(place);
    }
    if (unit && unit->Life()->LifeVersion != unitLifeVersion) ForgetUnit(Never);   // somebody else has it
    Keys();
}

void CreatureGunnerPlanetTest::Keys() {
    if (Input::WentDown(Key::F10)) SelectVariant((selectedVariant + 1) % VariantCount());
    if (Input::WentDown(Key::F8)) enablePlayerCombat = !enablePlayerCombat;
    ApplyPlayerCombat();
    // Comes before the check for a mech, because without one ResetUnit asks for a new spawn.
    if (Input::WentDown(Key::F3)) ResetUnit();
    if (!unit || !unit->object->Active()) return;
    if (Input::WentDown(Key::F9)) unit->SetAutonomous(!unit->Autonomous());
    if (Input::WentDown(Key::J) || Input::WentDown(Key::L)) unit->SetAutonomous(false);
    if (Input::WentDown(Key::F6)) TestDamage(20);
    if (Input::WentDown(Key::F7)) TestDamage(std::numeric_limits<int>::max());
    if (Input::WentDown(Key::F2)) unit->SetAutoPatrol(!unit->AutoPatrol());
    if (!Input::WentDown(Key::F4)) return;
    observeCreature = !observeCreature;
    UpdateCamera();
}

// --- The mech

void CreatureGunnerPlanetTest::SpawnUnit(const Ref<Place_Manager>& place) {
    Ref<Object> prefab = CurrentPrefab();
    if (!prefab) return Fail("Brak testowego prefabu mecha.");
    Ref<ProceduralCreature2D> body = prefab->Get<ProceduralCreature2D>();
    if (!body || !body->profile) return Fail("Brak core/profilu DUV.");
    const CreatureTuning tuning = CreatureScaleUtility2D::Rescale(*body->profile->tuning, body->sizeScale, body->massScaleMode);
    Vector2 centre;
    if (!FindSpawn(*place, tuning, body->sizeScale, centre)) {
        return Fail("Nie znaleziono miejsca z podparciem wszystkich nóg i wolnym korpusem. Kliknij model, aby ponowić próbę, lub zmień seed planety.");
    }
    // Must come before the states are read: parts still switched off since the last spawn would
    // otherwise be noted as off, and would stay off for good.
    RestorePlayerCombat();
    Ref<Object> player = CreaturePlanetTestScene::Player();
    playerVision = player->GetBelow<CzyWidzeWroga_Ufo>(true);
    playerGun = player->GetBelow<UfoGunControll>(true);
    originalVisionEnabled = playerVision && playerVision->Enabled();
    originalGunEnabled = playerGun && playerGun->Enabled();
    ApplyPlayerCombat();

    unit = Pools::Get("P").Take(prefab, centre)->GetOrAdd<CreatureGunnerMovementTest>();
    unit->BeginSceneTest(centre);
    unitLifeVersion = unit->Life()->LifeVersion;
    Ref<Body> captain = player->Get<Body>();
    if (placePlayerBesideCreature && captain) {
        // With a body 2 long and a radius of 0.5 the captain lands 1 + 0.5 + 2 = 3.5 to the left
        // of the mech's centre and 1 above it.
        captain->SetPosition(centre + Vector2(-(tuning.bodyLength / 2 + tuning.bodyRadius + 2), 1));
        captain->SetVelocity({});
    }
    Status = prefab->name + ": J/L — chód; F2 — patrol; F3 — reset; F4 — kamera; F6 — trafienie; F7 — śmierć; F8 — ostrzał gracza; F9 — AI/ręczny; F10 — model.";
    UpdateCamera();
}

void CreatureGunnerPlanetTest::ResetUnit() {
    if (!UnitIsOurs()) return ForgetUnit(Time::RealNow());
    const ProceduralCreature2D& body = *unit->Creature();
    Vector2 centre;
    if (!FindSpawn(*Place_Manager::instance, *body.tuning, body.SizeScale(), centre)) return Fail("Brak wolnego punktu resetu na obecnym terenie.");
    unit->SpawnAt(centre);
    // Noted again, because Update drops a mech whose version differs from this one.
    unitLifeVersion = unit->Life()->LifeVersion;
}

void CreatureGunnerPlanetTest::TestDamage(int amount) {
    DamageInfo hit(CreaturePlanetTestScene::Player(), amount, 0, {1, 0}, 1, DamageType::Pocisk, unit->Creature()->Position());
    unit->object->Get<CreatureQztEnemyBridge>()->TakeDamage(hit);
}

// --- The captain's gun

void CreatureGunnerPlanetTest::ApplyPlayerCombat() {
    // Each part runs only if combat is wanted and the part was on before the spawn, so one that
    // was already off is not switched on here.
    Switch(playerVision, enablePlayerCombat && originalVisionEnabled);
    Switch(playerGun, enablePlayerCombat && originalGunEnabled);
    if (playerGun && !enablePlayerCombat) playerGun->StopRoutines();   // a burst would go on
}

void CreatureGunnerPlanetTest::RestorePlayerCombat() {
    Switch(playerVision, originalVisionEnabled);
    Switch(playerGun, originalGunEnabled);
    // Without these, later calls change nothing until SpawnUnit finds the parts again.
    playerVision = nullptr;
    playerGun = nullptr;
}

// --- The camera

void CreatureGunnerPlanetTest::UpdateCamera() {
    // Letting go first keeps previousCameraSize and previousZoomEnabled at the rig's own values
    // when the camera is already attached.
    DetachCamera();
    Ref<CameraRig> rig = MyFunction::Shared()->CameraRig();
    if (!observeCreature || !unit || !rig) return;
    if (!cameraAnchor) cameraAnchor = Object::Create("DUV observation point", object);
    cameraAnchor->SetPosition(unit->Creature()->VisualPosition());
    observedCamera = rig;
    previousCameraSize = rig->HalfHeight();
    if (Ref<CameraZoomToFit> zoom = rig->object->Get<CameraZoomToFit>()) {
        previousZoomEnabled = zoom->Enabled();
        zoom->SetEnabled(false);
    }
    // A scale of 3 gives 8.4 and so the least of 10; a scale of 5 gives 14.
    rig->SetHalfHeight(std::max(10.0f, 2.8f * unit->Creature()->SizeScale()));
    rig->AddTarget(cameraAnchor, 100, 100);
}

void CreatureGunnerPlanetTest::LateUpdate() {
    if (observedCamera && unit && unit->Creature()->Ready) cameraAnchor->SetPosition(unit->Creature()->VisualPosition() + Vector2(0, 0.7f));
}

void CreatureGunnerPlanetTest::DetachCamera() {
    // Empties observedCamera at once, so a repeated call changes nothing and LateUpdate stops
    // moving the anchor.
    Ref<CameraRig> rig = std::exchange(observedCamera, nullptr);
    if (!rig) return;
    rig->RemoveTarget(cameraAnchor);
    rig->SetHalfHeight(previousCameraSize);
    if (Ref<CameraZoomToFit> zoom = rig->object->Get<CameraZoomToFit>()) zoom->SetEnabled(previousZoomEnabled);
}

// --- What it shows

void CreatureGunnerPlanetTest::Draw() {
    if (object->Get<PlaceDebuggerController>()->IsPanelVisible()) return;
    Panel::Area({80, 70, 1040, 96}, [this] {
        Panel::Label(Status);
        if (unit && unit->Creature()->Ready) {
            const ProceduralCreature2D& body = *unit->Creature();
            Ref<CreatureQztGroundAi2D> mind = unit->object->Get<CreatureQztGroundAi2D>();
            // mind is read only when Autonomous() is true, which needs a mind on the mech.
            const std::string mode = unit->Autonomous() ? "AI: " + mind->Reaction : unit->AutoPatrol() ? "patrol" : "ręczny";
            Panel::Label("Podpory: " + std::to_string(body.SupportCount) + "/" + std::to_string(body.Legs.size()) + "; tryb: " + mode + "; HP: " +
                         std::to_string(unit->object->Get<CreatureQztEnemyBridge>()->HitPoints()) + (unit->Life()->Alive ? "" : "; wrak — F3 odrodzenie") +
                         "; ostrzał: " + (enablePlayerCombat ? "włączony" : "wyłączony"));
        }
        Panel::Row([this] {
            for (int i = 0; i < VariantCount(); ++i) {
                Ref<Object> prefab = GetVariantPrefab(i);
                if (Panel::Button((i == selectedVariant ? "● " : "") + (prefab ? prefab->name : "Brak prefabu"), 200, 24)) SelectVariant(i);
            }
        });
    });
}
