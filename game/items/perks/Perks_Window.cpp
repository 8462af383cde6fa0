/*
 * Holds the run, deals perks onto cards and applies the one picked. The trigger starts it on
 * touch, or a second after its event when a saved flag says that a choice is still owed; it blocks
 * the controls, begins the standstill and loads the window. The window draws from the perks found,
 * and a pick is activated, noted as used and followed by closing. Closing calls the trigger back
 * to undo all this before the window is unloaded.
 */
#include "game/items/perks/Perks_Window.h"

#include "engine/animation/Feedback.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/UITweener.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"

DESCRIBE(PerkiTriger, window, WarstwaGracza, Uruchom)
DESCRIBE(Perks_Window, MojaScenaLoader, perkData, perkIcons, effects, OnClickEfekt, OnClickedPerk)

void PerkiTriger::OnEnable() { Actions::WysiadlZeStatku.Add(this, &PerkiTriger::OfferWaiting); }
void PerkiTriger::OnDisable() { Actions::WysiadlZeStatku.Remove(this, &PerkiTriger::OfferWaiting); }

void PerkiTriger::OfferWaiting() {
    constexpr float StandsThere = 1;   // s
    if (DataCr::instance->LoadBool(Waits)) CallLater("Uruchom", StandsThere);
}

void PerkiTriger::Uruchom() {
    MyFunction& board = *MyFunction::Shared();
    // Everything is checked before anything is changed, so a refused start leaves neither a
    // standstill nor blocked controls behind. While a choice is open, choosing keeps a second
    // window from being loaded.
    if (choosing || MiningPlanet::IsActive() || !board.Player || board.PlayerIsDead || !Scenes::CanLoad("Scenes/" + window->ScenName)) return;
    board.ZoomToTarget(board.Player, -4, 0.1f);
    GameMenager::instance->StopSterowanieZajaca();
    standstill.Begin();
    choosing = true;
    window->LoadUI();
}

void PerkiTriger::OnTriggerBegin(const Contact& contact) {
    // The layer is tested first, so a touch by something else does not use up the one start.
    if (WarstwaGracza.Has(contact.Layer()) && !std::exchange(Uruchomiony, true)) Uruchom();
}

void PerkiTriger::UstawieniaNaExit() {
    GameMenager::instance->StartSterowanieZajaca();
    standstill.End();
    choosing = false;
    // The flag is read before it is cleared below: the perk list is saved only if a choice was
    // owed.
    if (DataCr::instance->LoadBool(Waits)) GameMenager::instance->PerkDataSO->SavePerkList();
    DataCr::instance->SaveBool(Waits, false);
    MyFunction::Shared()->KameraBackToPlayer(0.1f);
}

// --- The window

static std::vector<Ref<Perk>> Draw(const PerkData& data, size_t count) {
    // Draws without putting back, so two perks found give two cards even if three are asked for.
    // Used perks stay in the pool unless they are for single use.
    std::vector<Ref<Perk>> left = data.Found(), drawn;
    for (const Ref<Perk>& used : data.Used_perks_List) {
        if (used->singleUse) std::erase(left, used);
    }
    if (!GameMenager::instance->PlanetsAhead()) std::erase_if(left, [](const Ref<Perk>& one) { return one->OnlyOnPlanets; });
    while (drawn.size() < count && !left.empty()) {
        auto one = left.begin() + Random::Range(0, static_cast<int>(left.size()));
        drawn.push_back(*one);
        left.erase(one);
    }
    return drawn;
}

Routine Perks_Window::Deal() {
    co_await RealSeconds(0.3f);
    std::vector<Ref<Perk>> perks = Draw(*perkData, perkIcons.size());
    // With nothing drawn, the loop below does not run and no card is selected; closing is what
    // releases the run.
    if (perks.empty()) Wylacz();   // there are none left: play goes on
    for (size_t i = 0; i < perks.size(); ++i) {
        perkIcons[i]->Show(perks[i]);
        effects[i]->SetText(Language::Text(perks[i]->GetOpisNameForTransl()));
        // Only a perk that may be used repeatedly can match here, as Draw has taken out the used
        // ones for single use.
        if (std::ranges::count(perkData->Used_perks_List, perks[i]) > 0) {
            perkIcons[i]->object->FindChild("Again")->SetActive(true);
            RectTransform& name = *RectTransform::Of(*perkIcons[i]->object->FindChild("Name"));
            name.SetAnchoredPosition(name.AnchoredPosition() + Vector2(0, 13));   // makes room for it
        }
        perkIcons[i]->object->Get<UITweener>()->Show();
        // The index is captured by value, so each card keeps its own.
        perkIcons[i]->button->clicked.Add(Ref<Entity>(this), [this, i] { OnClickedPerk(static_cast<int>(i)); });
        co_await RealSeconds(0.1f);
    }
    if (!perks.empty()) perkIcons.front()->button->Select();   // whoever still holds a key finds it, too
}

void Perks_Window::Update() {
    constexpr float Least = 20, Usual = 26, Large = 38;   // canvas units: upright there is more room
    // Set anew each frame, so that turning the screen takes effect while the window is open.
    for (const Ref<Label>& effect : effects) effect->SetAutoSize(Least, Screen::Upright() ? Large : Usual);
    // Escape takes the first card, so the window is not left without a choice once that card has
    // its perk.
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) OnClickedPerk(0);
}

void Perks_Window::OnClickedPerk(int Index) {
    Ref<Perk> perk = perkIcons.at(static_cast<size_t>(Index))->perk;
    // A card without a perk is turned away before chosen is set, so it does not use up the choice.
    // After a real pick, further clicks or Escape give nothing more.
    if (!perk || std::exchange(chosen, true)) return;
    Log::Message("Index " + std::to_string(Index));
    perk->Activate(*perkData, MyFunction::Shared()->Player);
    // Noted before closing, so that the perk is in the list when the trigger calls SavePerkList on
    // the way out.
    perkData->Used_perks_List.push_back(perk);
    if (OnClickEfekt) OnClickEfekt->Play();
    perkIcons[static_cast<size_t>(Index)]->Tell();
    Wylacz();
}

void Perks_Window::Wylacz() {
    object->Get<UITweener>()->Disable([this] {
        // The trigger is optional: a window opened without one still unloads.
        if (PerkiTriger::instance) PerkiTriger::instance->UstawieniaNaExit();
        MojaScenaLoader->UnloadUI();
    });
}
