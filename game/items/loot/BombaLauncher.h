#pragma once

#include <optional>

#include "engine/camera/CameraRig.h"
#include "game/controls/Trajektoria.h"

class BombLauncherSO;

// On the camera: keeps in view where a throw ends, then follows what was thrown and glides back. Real time, since the game
// nearly stands still meanwhile.
class ThrowCamera : public Component, public CameraOverrider {
public:
    Ref<Object> thrower, end;                   // no end: the view stays as it is
    bool released = false;
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;
    float OverrideHalfHeight(float wanted, float seconds) override;

private:
    float share = 0;                            // of its wish
    Vector2 ahead;                              // from the thrower to the end, softened
};

// Aims and throws a bomb from where the captain stands: with mouse and keyboard at the pointer, else at first at the enemy
// before his gun, or ahead. On a phone a tap on its button throws it there, elsewhere the second click or key, or the trigger.
// It is also aimed by a finger or the mouse, drawn from that button or anywhere, by a click on a place, or by a stick.
// Back, a window, his death, his leaving or too long a wait end it without a throw.
class BombaLauncher : public Component {
public:
    static inline Ref<BombaLauncher> instance;  // none: he doesn't aim
    Ref<Object> bombaPrefab;                    // template
    Ref<SterowanieTrajektoria> aim;
    Ref<BombLauncherSO> bombLauncherSo;         // who made it
    std::optional<LaunchParametr> byStick;      // where a stick aims it, once it does

    void Launch(const LaunchParametr& launchParametr);
    void PressedOnButton(const Gesture& gesture);   // its own; it may be drawn from there
    void OnCreate();
    void Update();
    void OnDisable();

private:
    LaunchParametr Towards(Vector2 place) const;
    LaunchParametr ByItself() const;
    Vector2 PlaceAt(Vector2 pixel) const;
    void Show(const LaunchParametr& aimed);
    void Steer(Vector2 way);
    void End();
    Ref<ThrowCamera> view;
    bool ended = false;
    bool onButton = false, tapThrows = false;   // a finger is on its button; a tap there is enough
    float waited = 0;                           // s of real time
};
