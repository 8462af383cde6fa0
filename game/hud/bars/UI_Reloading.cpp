/*
 * Fills a picture evenly over the time of a reload and hides it at the end, or sooner when the
 * reload is broken off. The captain's listens to the events; others are started by a direct call.
 */
#include "game/hud/bars/UI_Reloading.h"

#include "engine/animation/Feedback.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/ui/Picture.h"
#include "game/common/Actions.h"

DESCRIBE(UI_Reloading, Kontener, IconReload, ForPlayer, EfektNaLadowanie, StartReload)

void UI_Reloading::OnEnable() {
    if (!ForPlayer) return;
    Actions::StartReload.Add(this, &UI_Reloading::StartReload);
    Actions::EndReload.Add(this, &UI_Reloading::Hide);
}

void UI_Reloading::OnDisable() {
    Actions::StartReload.Remove(this, &UI_Reloading::StartReload);
    Actions::EndReload.Remove(this, &UI_Reloading::Hide);
    Hide();
}

// Another weapon, or a full magazine.
void UI_Reloading::Hide() {
    filling.Kill();
    if (Kontener) Kontener->SetActive(false);
}

void UI_Reloading::StartReload(float seconds) {
    if (!Kontener) return Log::Error("Kontener is null", this);
    Kontener->SetActive(true);
    if (EfektNaLadowanie) EfektNaLadowanie->Play();
    // A reload may begin during another: the older tween would go on writing the same fill, and
    // its end would hide the container too early.
    filling.Kill();
    IconReload->SetFillAmount(0);
    filling = Tweens::To(IconReload, [this] { return IconReload->FillAmount(); }, [this](float part) { IconReload->SetFillAmount(part); }, 1, seconds);
    filling.SetEase(Ease::Linear).OnComplete([this] { Hide(); });
}
