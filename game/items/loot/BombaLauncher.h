#pragma once

#include "engine/object/Component.h"
#include "game/controls/Trajektoria.h"

class BombLauncherSO;

// Aims and throws a bomb from where the captain stands: drawn by a finger or the mouse, or by the movement keys or a stick,
// with the trigger to let go. Back, his death or his leaving end it without a throw.
class BombaLauncher : public Component {
public:
    Ref<Object> bombaPrefab;                    // template
    Ref<SterowanieTrajektoria> aim;
    Ref<BombLauncherSO> bombLauncherSo;         // who made it

    void Launch(const LaunchParametr& launchParametr);
    void OnCreate();
    void Update();
    void OnDisable();

private:
    void End();
    bool ended = false, steered = false;        // by keys or a stick
    float angle = 45, velocity = 16;            // degrees, units/s
};
