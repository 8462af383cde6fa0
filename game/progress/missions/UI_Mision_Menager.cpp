/*
 * Keeps one window per mission in OknaMisji, keyed by the mission itself. Missions that count open
 * a window, change its text and let it pulse; the manager closes windows by kind or all at once. A
 * window must have been added before UpdateTextWMisji or EfektPunchOknaMiji is called, as neither
 * checks for it.
 */
#include "game/progress/missions/UI_Mision_Menager.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "game/interface/Rows.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/progress/missions/Mission.h"
#include "game/progress/missions/MissionsManager.h"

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
    // A pulse still running is killed first, so that two quick counts do not scale the window
    // against each other.
    Tweens::Kill(window, true);
    Tweens::Scale(window, 1.1f, 0.1f).OnComplete([window] { Tweens::Scale(window, 1, 0.1f); });
}

void UI_Mision_Menager::SkasujMisje(MissionsManager::MisionType typ) {
    auto& running = MissionsManager->MissionsToComplete;
    // Searches the manager's list and not the windows, so a mission already taken off is not found
    // and its window stays.
    auto first = std::ranges::find_if(running, [&](const Ref<Mission>& mission) { return mission->misionType == typ; });
    if (first != running.end()) Remove(*first);
}

void UI_Mision_Menager::Remove(const Ref<Mission>& mission) {
    Ref<OknoZOpisem>* window = OknaMisji.Find(mission);
    if (!window) return;
    // The window may be gone already; its entry is dropped either way.
    if (*window) Destroy((*window)->object);
    OknaMisji.Remove(mission);
}

void UI_Mision_Menager::UsunWszystkieOkna() {
    for (const auto& [mission, window] : OknaMisji) {
        if (window) Destroy(window->object);
    }
    // Emptied after the loop, since removing entries inside it would change the map while it is
    // being walked.
    OknaMisji.Clear();
}

// Windows grow downwards with their words.
void UI_Mision_Menager::Update() {
    if (!OknaMisji.Empty()) GlownyKontener->ArrangeChildren();
}
