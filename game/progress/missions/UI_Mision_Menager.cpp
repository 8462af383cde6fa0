#include "game/progress/missions/UI_Mision_Menager.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "game/captain/lander/Statek.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interface/OknoZOpisem.h"
#include "game/interface/ShortTexts.h"
#include "game/progress/missions/Mission.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "game/ui/pieces/Rows.h"

DESCRIBE(UI_Mision_Menager, OknoMessagePrefab, GlownyKontener, MissionsManager)

void UI_Mision_Menager::AddMisionToComplete(Ref<Mission> mission, const std::string& Tytul, const std::string& Opis) {
    Remove(mission);
    Ref<OknoZOpisem> window = Copy(OknoMessagePrefab, object)->Get<OknoZOpisem>();
    OknaMisji[mission] = window;
    window->SetText(Tytul, Opis);
    GlownyKontener->ArrangeChildren();
}

void UI_Mision_Menager::UpdateTextWMisji(Ref<Mission> mission, const std::string& Tytul, const std::string& Opis) {
    OknaMisji[mission]->UpdateTextBezSkalowania(Tytul, Opis);
}

void UI_Mision_Menager::Rewrite(Ref<Mission> mission, const std::string& line) {
    Ref<OknoZOpisem>* window = OknaMisji.Find(mission);
    if (!window || !*window) return;
    (*window)->SetText("", line);
    GlownyKontener->ArrangeChildren();
}

void UI_Mision_Menager::EfektPunchOknaMiji(Ref<Mission> mission) {
    Ref<Object> window = OknaMisji[mission]->object;
    Tweens::Kill(window, true);
    Tweens::Scale(window, 1.1f, 0.1f).OnComplete([window] { Tweens::Scale(window, 1, 0.1f); });
}

void UI_Mision_Menager::SkasujMisje(MissionsManager::MisionType typ) {
    auto& running = MissionsManager->MissionsToComplete;
    auto first = std::ranges::find_if(running, [&](const Ref<Mission>& mission) { return mission->misionType == typ; });
    if (first != running.end()) Remove(*first);
}

void UI_Mision_Menager::Remove(const Ref<Mission>& mission) {
    Ref<OknoZOpisem>* window = OknaMisji.Find(mission);
    if (!window) return;
    if (*window) Destroy((*window)->object);
    OknaMisji.Remove(mission);
}

void UI_Mision_Menager::UsunWszystkieOkna() {
    for (const auto& [mission, window] : OknaMisji) {
        if (window) Destroy(window->object);
    }
    OknaMisji.Clear();
}

// Windows grow downwards with their words. In a fight the ore he counts is hidden, until he has enough.
void UI_Mision_Menager::Update() {
    constexpr float Fade = 4;   // 1/s
    if (!OknaMisji.Empty()) GlownyKontener->ArrangeChildren();
    const Ref<OknoZOpisem>* window = OknaMisji.Find(MissionsManager->Tut_NaPlaneciePierwszRaz_.get());
    if (!window || !*window) return;
    const bool fights = MagaerKomunikatow::instance && MagaerKomunikatow::instance->HeFights();
    const bool leaves = Statek::HoldsCaptain() || (UI_Tlen_Pasek::Instance && UI_Tlen_Pasek::Instance->LanderComes());   // he is told how
    const float wanted = leaves || (fights && !oreIsDug) ? 0 : 1;
    OpacityGroup& group = *(*window)->object->GetOrAdd<OpacityGroup>();
    group.SetAlpha(MoveTowards(group.Alpha(), wanted, Fade * Time::Delta()));
}
