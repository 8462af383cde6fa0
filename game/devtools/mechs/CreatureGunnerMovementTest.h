#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

// Walks a mech of the lab by J and L, by a script, or up and down, until its own mind takes over again.
class CreatureGunnerMovementTest : public Component {
public:
    static constexpr int Order = MechOrder::GroundAi;

    bool autoPatrol = false;
    float patrolHalfWidth = 2;           // world units
    Vector2 SpawnCentre;

    bool AutoPatrol() const { return autoPatrol; }
    void SetAutoPatrol(bool value);
    bool Autonomous() const;
    void SetAutonomous(bool value);
    const Ref<ProceduralCreature2D>& Creature() const { return creature; }
    const Ref<CreatureAgentLife2D>& Life() const { return life; }

    void SpawnAt(Vector2 bodyCentre);
    void SetPatrolHome(Vector2 bodyCentre);
    void BeginSceneTest(Vector2 bodyCentre);
    void EndSceneTest();
    void SetTestInput(float input);      // -1 to 1, instead of keys
    void ClearTestInput() { scripted = false; }

    void OnCreate();
    void PhysicsStep();
    void OnDisable() { EndSceneTest(); }

private:
    float Wish();
    Ref<CreatureGameBridge2D> bridge;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureQztGroundAi2D> ai;
    Ref<ProceduralCreature2D> creature;
    float homeX = 0, direction = 1, nextTurn = 0, scriptedInput = 0;
    bool scripted = false, sceneSession = false, originalAutonomous = true;
    uint32_t sceneLifeVersion = 0;
};
