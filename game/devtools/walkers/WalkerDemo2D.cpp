/*
 * Shows a small text panel about the walkers of a scene. OnEnable and OnDisable hook Draw to the
 * panel event and unhook it, Update rebuilds the text at intervals, and Draw only prints the
 * strings it finds, so the figures on screen can lag about 0.15 s behind the walkers.
 */
#include "game/devtools/walkers/WalkerDemo2D.h"

#include <cstdio>

#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/devtools/walkers/FacingFlip2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/SurfaceWalker3602D.h"

DESCRIBE(WalkerDemo2D, title, instruction, ground, crawler, facing, showPanel)

void WalkerDemo2D::OnEnable() { Panels::drawing.Add(this, &WalkerDemo2D::Draw); }
void WalkerDemo2D::OnDisable() { Panels::drawing.Remove(this, &WalkerDemo2D::Draw); }

void WalkerDemo2D::Update() {
    if (Time::RealNow() < nextRefresh) return;
    nextRefresh = Time::RealNow() + 0.15;
    // An empty line means that no walker is ready, and then the last good text stays. The facing
    // part goes into diagnostics, never into walkerLine, so it can't pile up from one refresh to
    // the next.
    if (std::string line = WalkerLine(); !line.empty()) walkerLine = line;
    diagnostics = walkerLine;
    if (facing) diagnostics += "   FACING: " + std::to_string(facing->Facing()) + "   Flipy: " + std::to_string(facing->FlipCount());
}

std::string WalkerDemo2D::WalkerLine() const {
    char text[160] = "";
    // A ready crawler wins over a ground walker; with neither, the text stays empty.
    if (crawler && crawler->IsReady()) {
        const Vector2 up = crawler->SurfaceUp();
        std::snprintf(text, sizeof text, "%s   Droga: %.1f   Up: (%.2f, %.2f)   Zapytania/tick: %d", crawler->Attached ? "PRZYCZEPIONY" : "LOT",
                      crawler->Travelled, up.x, up.y, crawler->QueryCountLastTick);
    } else if (ground && ground->IsReady()) {
        std::snprintf(text, sizeof text, "Podpory: %d/%d   Tilt: %.1f deg   Kroki: %d   Rescue: %d", ground->PinnedCount(), ground->LegCount(),
                      ground->DesiredBodyTilt(), ground->StepCount(), ground->RecoveryCount());
    }
    return text;
}

void WalkerDemo2D::Draw() {
    if (!showPanel) return;
    const auto width = static_cast<float>(Screen::width);
    Panel::Area({10, 10, std::min(width - 20, 900.0f), 84}, [&] {
        for (const std::string* line : {&title, &instruction, &diagnostics}) Panel::Label(*line);
    });
}
