/*
 * Chooses which walker listens to the keyboard. The Tab key and the toolbar both go through Drive,
 * which also points the camera, gizmos and panel at the chosen walker, so these cannot disagree.
 * Drive needs at least one walker in the list.
 */
#include "game/devtools/walkers/WalkerChoice.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "game/devtools/walkers/FacingFlip2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/SurfaceWalker3602D.h"
#include "game/devtools/walkers/WalkerCamera2D.h"
#include "game/devtools/walkers/WalkerDemo2D.h"
#include "game/devtools/walkers/WalkerGizmos.h"

DESCRIBE(WalkerChoice, walkers, camera, panel, gizmos)

void WalkerChoice::OnEnable() { Panels::drawing.Add(this, &WalkerChoice::Draw); }
void WalkerChoice::OnDisable() { Panels::drawing.Remove(this, &WalkerChoice::Draw); }

void WalkerChoice::Drive(int number) {
    driven = number;
    const Ref<Object>& chosen = walkers.at(static_cast<size_t>(number));
    for (const Ref<Object>& walker : walkers) {
        const bool on = walker == chosen;
        // Each walker is switched, not just the old and the new one, so whatever was on before,
        // only the chosen one listens.
        if (Ref<GroundWalker2D> ground = walker->Get<GroundWalker2D>()) ground->SetKeyboardControl(on);
        if (Ref<SurfaceWalker3602D> crawler = walker->Get<SurfaceWalker3602D>()) crawler->SetKeyboardControl(on);
    }
    camera->target = gizmos->walker = chosen;
    // Set even when the walker lacks the component, so nothing of the previous walker stays on the
    // panel.
    panel->ground = chosen->Get<GroundWalker2D>();
    panel->crawler = chosen->Get<SurfaceWalker3602D>();
    panel->facing = chosen->Get<FacingFlip2D>();
}

void WalkerChoice::Update() {
    // Wraps round: with three walkers, 2 is followed by 0.
    if (Input::WentDown(Key::Tab)) Drive((driven + 1) % static_cast<int>(walkers.size()));
}

void WalkerChoice::Draw() {
    std::vector<std::string> names;
    for (const Ref<Object>& walker : walkers) names.push_back(walker->Parent()->name);
    // The toolbar gets a copy, which leaves changing driven to Drive.
    int chosen = driven;
    Panel::Area({10, 100, 300, 40}, [&] {
        if (Panel::Toolbar(chosen, names)) Drive(chosen);
    });
}
