#pragma once

#include "engine/camera/CameraRig.h"
#include "game/controls/Trajektoria.h"

class BombLauncherSO;

// On the camera: keeps in view where a throw ends, then follows what was thrown and glides back. Real time, since the game
// nearly stands still meanwhile.
class ThrowCamera : public Component, public CameraOverrider {
public:
    Ref<Object> thrower, end;
    bool released = false;
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;
    float OverrideHalfHeight(float wanted, float seconds) override;

private:
    float share = 0;                            // of its wish
    Vector2 ahead;                              // from the thrower to the end, softened
};

// Aims and throws a bomb from where the captain stands: to where one taps or clicks, drawn by a finger or the mouse, or by the
// movement keys or a stick, with the trigger to let go. Back, his death or his leaving end it without a throw.
class BombaLauncher : public Component {
public:
    static inline Ref<BombaLauncher> instance;  // none: he doesn't aim
    Ref<Object> bombaPrefab;                    // template
    Ref<SterowanieTrajektoria> aim;
    Ref<BombLauncherSO> bombLauncherSo;         // who made it

    void Launch(const LaunchParametr& launchParametr);
    void OnCreate();
    void Update();
    void OnDisable();

private:
    LaunchParametr Towards(Vector2 pixel) const;
    void End();
    Ref<ThrowCamera> view;
    bool ended = false, steered = false;        // by keys or a stick
    float angle = 45, velocity = 16;            // degrees, units/s
};
