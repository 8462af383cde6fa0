/*
 * Small screen parts that work independently: a countdown ring, sizing to a parent, a text or the
 * screen's free part, button selection, the cover between scenes, and light and camera while an
 * object is enabled. The light and camera parts change something in OnEnable and put it back in
 * OnDisable. The cover follows Actions::UIScenPrzejscie.
 */
#include "game/interface/ScreenPieces.h"

#include "engine/animation/Animator.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/Rendering.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"

DESCRIBE(CirclePrel, Prel, Goes, TakesOff)
DESCRIBE(MatchParentSize, BadzKWadratem, SetSize)
DESCRIBE(Safe_Area_UI)
DESCRIBE(SetSizeToText, _rectTransform, Text, MinWidth, MaxWidth, MinHeight, MaxHeight)
DESCRIBE(SelectOnCanel)
DESCRIBE(SetBtnSelectedOnEnable, targetToSelect)
DESCRIBE(UI_ScenLoadPrzejscie, ObjDoWylaczeniaNaKoniecAnim, Anim, WylaczObj)
DESCRIBE(OnEnableChangeGlobalLight, ZmienNaKolor)
DESCRIBE(OnEnableWylaczMainCamera, myFunction)

void CirclePrel::Odliczaj(float TimeT, std::function<void()> OnComplete) {
    AkacjaNaKoniec = std::move(OnComplete);
    MaxTime = TimeToPrel = TimeT;
    Prel->SetFillAmount(1);
    // The former countdown would otherwise go on writing the same fill.
    Tween.Kill();
    Tween = Tweens::To(Prel, [this] { return Prel->FillAmount(); }, [this](float now) { Prel->SetFillAmount(now); }, 0, TimeT);
    Tween.SetEase(Ease::OutQuad).OnComplete([this] {
        // Calls a copy, since the callback may call Odliczaj, which replaces AkacjaNaKoniec while
        // it is running.
        if (std::function<void()> then = AkacjaNaKoniec) then();   // it may start the next one
        Log::Message("Koniec odliczania", this);
    });
    Show(Goes);
}

void CirclePrel::Show(const Ref<Object>& sign) {
    for (const Ref<Object>& one : {Goes, TakesOff}) {
        if (one) one->SetActive(one == sign);
    }
}

void MatchParentSize::SetSize() {
    RectTransform& own = *object->Get<RectTransform>();
    RectTransform* parent = own.ParentRect();
    if (!parent) return;
    Vector2 size = parent->Size();
    // As a square it follows the parent's height: 300 by 100 gives 100 by 100.
    own.SetSize({BadzKWadratem ? size.y : size.x, size.y});
}

void Safe_Area_UI::Refresh() {
    if (lastSafeArea == Screen::safeArea) return;
    lastSafeArea = Screen::safeArea;
    const Rect free = Screen::SafePart();
    object->Get<RectTransform>()->SetAnchors(free.Min(), free.Max());
}

void SetSizeToText::UpdateText(const std::string& text) {
    Text->SetText(text);
    SetSizeOfImageToText();
}

void SetSizeToText::SetSizeOfImageToText() {
    constexpr float Around = 50;
    float width = Clamp(Text->PreferredWidth() + Around, MinWidth, MaxWidth);
    // The height is measured at the clamped width, because a narrower text wraps: a text of 400
    // with MaxWidth 300 is measured at 250.
    _rectTransform->SetSize({width, Clamp(Text->PreferredHeight(width - Around) + Around, MinHeight, MaxHeight)});
}

void SelectOnCanel::Update() {
    const InputPlayer* player = Controllers::Player(0);
    const Ref<Button> button = object->Get<Button>();
    // Escape in the same frame is left out, and so is a button that EventSystem can't reach.
    if (!button || !player || !player->WentDown("UICancel") || Input::WentDown(Key::Escape) || !EventSystem::Reachable(*button)) return;
    // The first press selects the button, the next one clicks it.
    button->IsSelected() ? button->clicked.Raise() : button->Select();
}

void SetBtnSelectedOnEnable::OnEnable() {
    if (!targetToSelect) targetToSelect = object;
    Tweens::Wait(0, [this] {
        // Checked when the wait is over, as the target or the event system may be gone by then.
        if (targetToSelect && EventSystem::Current()) EventSystem::Current()->Select(targetToSelect);
    }).SetTarget(this);
}

// --- The cover between scenes

void UI_ScenLoadPrzejscie::OnEnable() { Actions::UIScenPrzejscie.Add(this, &UI_ScenLoadPrzejscie::UIScenPrzejscie); }
void UI_ScenLoadPrzejscie::OnDisable() { Actions::UIScenPrzejscie.Remove(this, &UI_ScenLoadPrzejscie::UIScenPrzejscie); }

void UI_ScenLoadPrzejscie::UIScenPrzejscie(bool wlacz) {
    // A hiding still due from an earlier switch-off would take away a cover that has just come
    // back.
    CancelCalls("WylaczObj");
    if (wlacz) {
        Rendering::FadeFromLast();
        ObjDoWylaczeniaNaKoniecAnim->SetActive(true);
    }
    Anim->SetBool("Wlacz", wlacz);
    Log::Message(std::string("UIScenPrzejscie ") + (wlacz ? "True" : "False"), this);
    // Leaves the animation 1 s before the object goes.
    if (!wlacz) CallLater("WylaczObj", 1);
}

void UI_ScenLoadPrzejscie::WylaczObj() { ObjDoWylaczeniaNaKoniecAnim->SetActive(false); }

// --- What the world looks like

void OnEnableChangeGlobalLight::ZmianaKoloruNaStart() { LightingManager::SetDarkness(ZmienNaKolor); }

void OnEnableChangeGlobalLight::OnEnable() {
    // Read before this component's own colour is set, as OnDisable gives it back.
    CashedColor = LightingManager::Darkness();
    ZmianaKoloruNaStart();
    Actions::ZmieniamKolorSwiataNaWyjscie.Add(this, &OnEnableChangeGlobalLight::ZmianaKoloruNaStart);
}

void OnEnableChangeGlobalLight::OnDisable() {
    // Removed first, or the Raise below would bring this component's own colour back.
    Actions::ZmieniamKolorSwiataNaWyjscie.Remove(this, &OnEnableChangeGlobalLight::ZmianaKoloruNaStart);
    LightingManager::SetDarkness(CashedColor);
    Actions::ZmieniamKolorSwiataNaWyjscie.Raise();   // those that are still active want theirs
}

void OnEnableWylaczMainCamera::OnEnable() {
    hidden = Camera::Main() ? myFunction->WorldCamera() : nullptr;
    if (hidden) hidden->SetEnabled(false);
}

void OnEnableWylaczMainCamera::OnDisable() {
    // The camera remembered in OnEnable; if none was hidden, there is nothing to turn on.
    if (hidden) hidden->SetEnabled(true);
}
