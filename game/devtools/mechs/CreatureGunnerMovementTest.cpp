/*
 * Turns one wish from -1 to 1 into a sideways move in each physics step, as long as the mech
 * lives, its body is ready and its own mind is off. A script comes before the keys, and the keys
 * before the patrol. BeginSceneTest opens a session that borrows the mech; despawning, disabling
 * or a changed life version ends it, and EndSceneTest then puts the former autonomy back.
 */
#include "game/devtools/mechs/CreatureGunnerMovementTest.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureGameBridge2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"

DESCRIBE(CreatureGunnerMovementTest, autoPatrol, patrolHalfWidth, SpawnCentre)

void CreatureGunnerMovementTest::OnCreate() {
    bridge = object->GetOrAdd<CreatureGameBridge2D>();
    life = object->Get<CreatureAgentLife2D>();
    ai = object->Get<CreatureQztGroundAi2D>();
    creature = object->Get<ProceduralCreature2D>();
}

bool CreatureGunnerMovementTest::Autonomous() const { return ai && ai->Autonomous(); }

void CreatureGunnerMovementTest::SetAutonomous(bool value) {
    autoPatrol = scripted = false;
    if (ai) ai->SetAutonomous(value);
}

void CreatureGunnerMovementTest::SetAutoPatrol(bool value) {
    // Goes first, because SetAutonomous clears autoPatrol whichever value it gets.
    if (value) SetAutonomous(false);
    autoPatrol = value;
}

void CreatureGunnerMovementTest::SetTestInput(float input) {
    // Asks the mind directly and not through SetAutonomous, so a patrol stays set and goes on
    // after ClearTestInput.
    if (ai) ai->SetAutonomous(false);
    scripted = true;
    scriptedInput = Clamp(input, -1, 1);
}

void CreatureGunnerMovementTest::SetPatrolHome(Vector2 bodyCentre) {
    SpawnCentre = bodyCentre;
    homeX = bodyCentre.x;
    direction = 1;
    scripted = false;
    nextTurn = Time::Now() + 0.5f;
}

void CreatureGunnerMovementTest::SpawnAt(Vector2 bodyCentre) {
    SetPatrolHome(bodyCentre);
    if (Ref<CreatureQztEnemyBridge> enemy = object->Get<CreatureQztEnemyBridge>()) {
        enemy->SpawnAt(bodyCentre);
    } else {
        life->Spawn(bodyCentre);
        bridge->UseExternalBrain();
    }
    if (sceneSession) sceneLifeVersion = life->LifeVersion;
}

void CreatureGunnerMovementTest::BeginSceneTest(Vector2 bodyCentre) {
    // A second call keeps the autonomy noted by the first and adds no second handler.
    if (!std::exchange(sceneSession, true)) {
        originalAutonomous = Autonomous();
        life->onDespawned.Add(this, &CreatureGunnerMovementTest::EndSceneTest);
    }
    sceneLifeVersion = life->LifeVersion;
    SetEnabled(true);
    SetPatrolHome(bodyCentre);
}

void CreatureGunnerMovementTest::EndSceneTest() {
    // The flag falls first: SetEnabled(false) below can come back here through OnDisable, and that
    // second call must end at once.
    if (!std::exchange(sceneSession, false)) return;
    life->onDespawned.Remove(this, &CreatureGunnerMovementTest::EndSceneTest);
    SetAutonomous(originalAutonomous);
    SetEnabled(false);
}

float CreatureGunnerMovementTest::Wish() {
    if (scripted) return scriptedInput;
    const int keys = Input::Held(Key::L) - Input::Held(Key::J);
    if (keys != 0 || !autoPatrol) return static_cast<float>(keys);
    const Ref<CreatureAgentMotor2D> motor = object->Get<CreatureAgentMotor2D>();
    // With home at 5 and a half width of 2 it turns at 7 or at 3, or when blocked. The half second
    // until nextTurn keeps it from turning again in each step while it is still outside.
    if (Time::Now() >= nextTurn && (std::abs(creature->Position().x - homeX) >= patrolHalfWidth || (motor && motor->Blocked))) {
        direction = -direction;
        nextTurn = Time::Now() + 0.5f;
    }
    return direction;
}

void CreatureGunnerMovementTest::PhysicsStep() {
    if (sceneSession && life->LifeVersion != sceneLifeVersion) EndSceneTest();
    if (Autonomous() || !life->Alive || !creature->Ready) return;
    bridge->Move({CreatureQztPlayerSensor2D::Paused() ? 0 : Wish(), 0}, false, false, false, false);
}
