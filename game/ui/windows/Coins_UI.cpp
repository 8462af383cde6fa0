/*
 * Runs the sideways-scrolling store page and keeps its tabs in step with it. A tab or a requested
 * category goes through ScrollTo, which lights the tab and glides the page; a drag goes the other
 * way, through CheckScrollPosition, which finds the tab for the position. previousScrollPosition
 * and the running tween keep the two from answering each other. Opening begins a time hold and a
 * joystick block, which closing has to release.
 */
#include "game/ui/windows/Coins_UI.h"

#include <cmath>
#include <utility>

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/MenuFocus.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/ComercialBreak_UI.h"

DESCRIBE_ENUM(KategorieSklepu, Oferty, Currency, Free)
DESCRIBE(Coins_UI, MyLoader, myFunction, scrollRect, buttons, categories, WybranaKategoria, DzwiekPrzwijania, CheckScrollPosition, BtnExit)
DESCRIBE(Btn_OpenCurrencyStore, category, OnClick)

void Btn_OpenCurrencyStore::OnClick() {
    // Stored before the page is loaded, because OnCreate and Start read it to choose the first
    // tab.
    MyFunction::Shared()->KategoriaSklepu = category;
    if (Coins_UI::instance) return Coins_UI::instance->ScroolToKateogria(category);   // he lacked something there
    if (GameMenager::instance && GameMenager::instance->Coins_Page) GameMenager::instance->Coins_Page->LoadUI();
}

void Coins_UI::OnCreate() {
    instance = this;
    const Ref<Control> tab = buttons.at(static_cast<size_t>(myFunction->KategoriaSklepu))->object->Get<Control>();
    object->Get<Canvas>()->firstSelected = object->GetBelow<MenuFocusBootstrap>(true)->ExplicitDefault = tab;
    // Paired with the pop in OnDestroy.
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PushVirtualJoystickBlock();
}

void Coins_UI::Start() {
    hold.Begin(0.001f);
    if (Ref<ZasobyNaStatku> ship = ZasobyNaStatku::instance) {   // tells the counters
        ship->UpdateZasobText(Zasoby::Coins);
        ship->UpdateZasobText(Zasoby::Gems);
    }
    constexpr const char* Terms[] = {"Oferty", "Currency", "Free"};
    for (size_t i = 0; i < buttons.size(); ++i) {
        // Buttons beyond the known terms keep their own text but still scroll.
        if (i < std::size(Terms)) buttons[i]->buttonTextDown->SetText(Language::Text(Terms[i]));
        buttons[i]->_button->clicked.Add(this, [this, i] { ScrollTo(static_cast<int>(i)); });
    }
    previousScrollPosition = scrollRect->HorizontalPosition();
    StartRoutine(ShowOnceArranged(myFunction->KategoriaSklepu));
}

Routine Coins_UI::ShowOnceArranged(KategorieSklepu category) {
    co_await Frames(3);   // the cards are in their places by then
    ScroolToKateogria(category);
}

void Coins_UI::UstawNaOferty() {
    // KategoriaSklepu is set as well, so a page that hasn't reached Start yet also opens on this
    // category.
    WybranaKategoria = myFunction->KategoriaSklepu = KategorieSklepu::Oferty;
    ScroolToKateogria(KategorieSklepu::Oferty);
}

void Coins_UI::ScrollTo(int index) {
    WybranyPrzycisk(index);
    const RectTransform& category = *categories.at(static_cast<size_t>(index));
    Ref<RowLayout> row = scrollRect->content->object->Get<RowLayout>();
    // The category's left edge, without the row's padding: at position 1200 with pivot 0.5 and
    // width 800 it is 800.
    float left = category.AnchoredPosition().x - category.Pivot().x * category.Size().x - static_cast<float>(row ? row->GetPadding().left : 0);
    float hidden = scrollRect->content->Size().x - scrollRect->viewport->Size().x;
    // Scroll positions run from 0 to 1 over the hidden part. Three pages of 800 in a view of 800
    // hide 1600, so a left edge of 800 gives 0.5. With nothing hidden there is no division.
    const float target = hidden > 0 ? Clamp01(left / hidden) : 0;
    // Noted in advance, so that CheckScrollPosition sees no movement when the glide ends.
    previousScrollPosition = target;
    scrollRect->Stop();
    scrolling.Kill();
    scrolling = Tweens::To(
        scrollRect, [view = scrollRect] { return view->HorizontalPosition(); }, [view = scrollRect](float at) { view->SetHorizontalPosition(at); }, target, 0.2f);
    // Real time, so the hold begun in Start doesn't slow the glide.
    scrolling.SetEase(Ease::InOutQuad).SetRealTime();
}

void Coins_UI::WybranyPrzycisk(int index) {
    // Stops here for the tab already chosen, so the sound plays only on a change.
    if (index == static_cast<int>(WybranaKategoria)) return;
    WybranaKategoria = static_cast<KategorieSklepu>(index);
    for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->ChangeStyle(static_cast<int>(i) == index ? Style::Fiolet2 : Style::Fiolet1);
    if (DzwiekPrzwijania) DzwiekPrzwijania->Play(1, 0.5f);
}

void Coins_UI::CheckScrollPosition() {
    float position = scrollRect->HorizontalPosition();
    // Ignores the page's own glide and tiny movements. The comparison is with the last accepted
    // position, so a slow drag still adds up.
    if (scrolling || std::abs(position - previousScrollPosition) <= 0.01f) return;
    previousScrollPosition = position;
    // With three tabs, 0.3 becomes 0.6 and rounds to tab 1, while 0.2 becomes 0.4 and stays at tab
    // 0.
    WybranyPrzycisk(static_cast<int>(std::nearbyint(Clamp01(position) * static_cast<float>(buttons.size() - 1))));   // a turned phone's lies beyond the end for a moment
}

void Coins_UI::Update() {
    const float width = scrollRect->viewport->Size().x;
    for (const Ref<RectTransform>& category : categories) category->object->GetOrAdd<LayoutElement>()->SetPreferred(Axis::X, width);   // each fills the page
    const float before = std::exchange(pageWidth, width);
    // The first width measured starts nothing, as Start already shows the page. A later change
    // moves the categories, so the chosen one is scrolled to again.
    if (before > 0 && before != width) StartRoutine(ShowOnceArranged(WybranaKategoria));   // a turned phone
    if (Input::WentDown(Key::Escape) && MyLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void Coins_UI::BtnExit() {
    // BtnWlaczOferte stopped the countdown when it opened this store; here it starts over and runs
    // on.
    if (ComercialBreak_UI::instance) {   // it counts anew
        ComercialBreak_UI::instance->ResetTime();
        ComercialBreak_UI::instance->StopOdliczanie = false;
    }
    hold.End();
    MyLoader->UnloadUI();
}

void Coins_UI::OnDestroy() {
    // Covers a page destroyed without BtnExit, where the hold would otherwise last.
    hold.End();
    if (GameMenager::instance) GameMenager::instance->OtwieramOknoBrakujeKasu = false;
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
}
