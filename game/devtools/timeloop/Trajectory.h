#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class LineRenderer;

namespace PlayerSkrypt {

class Player;
class PlayerPhysics;

// Shows where the jump that is being aimed would lead, and tells the hero what awaits him there. Its object looks along
// the jump and is there only meanwhile.
class Trajectory : public Component {
public:
    Ref<Player> PlayerSkr;
    Ref<PlayerPhysics> PlayerPhysSkr;
    float velocity = 0, ExtraVelocity = 0;       // units/s
    float Drawn = 0;                             // pixels the finger went to the right
    float timeBetweenPoints = 0.01f;             // s
    int maxNumberOfPoints = 100;
    float Mnoznik = 0.5f;                        // of the way that gravity pulls it down
    float zDepth = 0;
    LayerMask layersToHit, LayerOneSidePlat, LayerEnemy;   // walls and ground; floors that let him pass from below; enemies
    LayerMask MetalLayers;                       // he can't climb these
    Ref<Object> textureObject;                   // template of its markers; none: a line
    int textureObjectDivisor = 1;                // every so manyeth point has one
    Ref<Object> crosshair, CelGui;               // where it ends; the same, when that is far from him
    Ref<LineRenderer> lineRendererEnemy;         // to the enemy that it leads through

    bool NieBedzieSkoku = false;                 // too short for a jump: he moves on his wall
    bool NaZiemi = false;                        // it ends at a ceiling that he will grab

    void Start();
    void Update();
    void OnEnable() { NieBedzieSkoku = false; }
    void OnDisable();

    static void RenderLine(const Ref<LineRenderer>& line, Vector3 StartPoz, Vector3 EndPoz);

private:
    struct End {
        Vector2 point, normal;
        bool stopped = false, metal = false;
    };
    End Follow();
    void Show();
    void Tell(const End& end);
    void ShowEnemy(bool seen);

    Ref<LineRenderer> lineRenderer;
    std::vector<Ref<Object>> objectPoints;
    std::vector<Vector3> points;
    Vector2 EnemyDotWektor;                      // where it leads through an enemy
    bool enemySeen = false;
};

}
