/*
 * Moves a mech through a looping course and sweeps its gun, so that the hanging cable can be
 * watched, and breaks a prop where it is pressed. The pose is computed from the elapsed time
 * rather than added up, so Reset needs only to set the time to zero. The panel can pause, scale,
 * hide or reset the mech.
 */
#include "game/devtools/MechCablePreview.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/scenery/breaking/BCDestructible2D.h"
#include "game/scenery/hanging/Rope2D.h"

DESCRIBE(MechCablePreview, Weapon, Cable, Animate)
DESCRIBE(BCBreakOnClickExample, destructible)

void MechCablePreview::OnCreate() {
    origin = object->Position();
    if (Weapon) weaponRotation = Weapon->LocalRotation();
}

void MechCablePreview::OnEnable() { Panels::drawing.Add(this, &MechCablePreview::Draw); }
void MechCablePreview::OnDisable() { Panels::drawing.Remove(this, &MechCablePreview::Draw); }

void MechCablePreview::Update() {
    // While paused the elapsed time stands still too, so the motion resumes where it stopped.
    if (!Animate) return;
    elapsed += Time::Delta();
    Place();
    // Turns from the rotation kept at creation, so the swing does not add up over the frames.
    if (Weapon) Weapon->SetLocalRotation(weaponRotation * Quaternion::AroundZ(32 * std::sin(1.3f * elapsed)));
}

// Two seconds there, two of rest, a hop on the way back, and two of rest.
void MechCablePreview::Place() {
    constexpr float Round = 8, Speed = 0.22f, Far = 0.44f, OutOfView = 100;
    const float at = Repeat(elapsed, Round);
    // Within the round of 8 s, x is 0.22 at 1 s, 0.44 from 2 to 4 s, 0.22 again at 5 s, and 0 from
    // 6 s on.
    const float x = at < 2 ? Speed * at : at < 4 ? Far : at < 6 ? Far - Speed * (at - 4) : 0;
    // Half a sine wave during the fifth second, highest at 4.5 s with 0.22.
    const float hop = at > 4 && at < 5 ? Speed * std::sin(Pi * (at - 4)) : 0;
    object->SetPosition(origin + Vector3(x + (hidden ? OutOfView : 0), hop));
}

// The mech is put back before the cable is switched off and on, so the cable starts again at the
// right place. Scale and pause stay as they are.
void MechCablePreview::Reset() {
    elapsed = 0;
    hidden = false;
    Place();
    if (!Cable) return;
    Cable->object->SetActive(false);
    Cable->object->SetActive(true);
}

void MechCablePreview::Draw() {
    Panel::Area({12, 12, 490, 94}, [this] {
        Panel::Label("Gunner — cable / 12 Verlet points / 30 Hz");
        Panel::Label("Gun sweep, travel + stop, hop. Simulation steps: " + std::to_string(Cable ? Cable->SimulationSteps() : 0));
        Panel::Row([this] {
            if (Panel::Button(Animate ? "Pause motion" : "Resume", 105, 27)) Animate = !Animate;
            if (Panel::Button(scale == 1 ? "Scale x1.5" : "Scale x1", 105, 27)) {
                scale = scale == 1 ? 1.5f : 1;
                object->SetLocalScale(scale);
                if (Cable) Cable->ResetRope();
            }
            if (Panel::Button(hidden ? "Show" : "Off camera", 105, 27)) {
                hidden = !hidden;
                // Update does not place the mech while paused, so the button does it itself.
                Place();
            }
            if (Panel::Button("Respawn / reset", 125, 27)) Reset();
        });
    });
}

void BCBreakOnClickExample::OnCreate() {
    if (!destructible) destructible = object->Get<BCDestructible2D>();
}

void BCBreakOnClickExample::OnPress() {
    if (!destructible) return;
    const Ref<Camera> camera = Camera::Main();
    // Without a camera the pointer has no place in the world, so the prop breaks at its own
    // position.
    destructible->Break(camera ? camera->ScreenToWorld(Input::Pointer()).XY() : object->Position().XY(), {0, 1});
}
