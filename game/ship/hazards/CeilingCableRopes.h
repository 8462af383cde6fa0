#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class EfektRozw;
class Rope2D;
class ShipHazardView;

// The cables of a torn place in the ceiling: two sag, one hangs loose and sparks. They sway until the captain is there, and
// are drawn up as he mends them.
class CeilingCableRopes : public Component {
public:
    float RepairRetractionSeconds = 1.5f;      // the view stays so long once they are mended
    float ContactEffectCooldown = 0.35f;       // s
    float SwayStrength = 0.65f;                // units/s²
    float SwayFrequency = 0.35f;               // a second
    float SwayPlayerStopDistance = 3.5f;       // units
    Ref<EfektRozw> CableEndSparkEffect;
    Vector2 CableEndSparkInterval{0.5f, 1};    // s
    Ref<Object> LooseEnd;                      // follows the loose cable's end

    void SetRepairProgress(float repairProgress);   // 0 to 1; they are up at half of it
    float RetractOnRepair();                   // mended; answers for how long it is still seen
    float RepairRetractionProgress() const { return progress; }

    void Start();
    void Update();
    void OnDestroy();

private:
    void FindRopes();
    void OnCableContact(Vector3 place);

    std::vector<Ref<Rope2D>> ropes;
    Ref<Rope2D> hangingRope;
    Ref<ShipHazardView> view;
    Ref<Object> actor;                         // the captain, as they know him
    float nextContactEffect = 0, nextCableEndSpark = 0;   // game time; s
    float progress = 0;
    bool retracting = false;
};
