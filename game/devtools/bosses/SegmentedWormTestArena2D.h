#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class OctoBossShipTestPlayer2D;
class SegmentedWormFamily2D;
class TrigerPocisk;

// The sample scene "Worm": worms of three lengths, and two kinds of shot. One of them cuts.
class SegmentedWormTestArena2D : public Component {
public:
    std::vector<Ref<SegmentedWormFamily2D>> versions;   // templates: short, medium, long
    Ref<SegmentedWormFamily2D> activeFamily;
    Ref<OctoBossShipTestPlayer2D> player;
    Ref<TrigerPocisk> normalProjectile, cutterProjectile;   // templates
    Vector2 spawnPoint{9, 0};
    int selectedVersion = 1;
    bool cutterMode = false;

    void SetCutterMode(bool enabled);
    void ResetArena();
    void SelectVersion(int index);

    void Start() { ResetArena(); }
    void Update();
    void OnEnable();
    void OnDisable();

private:
    void Draw();
};
