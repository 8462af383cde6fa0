/*
 * Small components that answer the pointer and selection events of their object: they scale it,
 * play a sound, show a highlight, scroll a list or move the selection. The last one sets the look
 * of a stage on the progress map and is driven by calls instead. They don't call each other; the
 * EventSystem links them, as some set its selection and others react to it. What they look up at
 * the start is kept for the events, which put up with a missing button or list.
 */
#include "game/interface/ButtonBehaviours.h"

#include "engine/animation/Tween.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include "game/common/AudioEvent_.h"
#include "game/sound/AudioManager.h"

DESCRIBE(ButtonScaleOnPress, pressedScale, duration, UseInicialScale, initialScaleT)
DESCRIBE(ButtonSoundSO, buttonClick, buttonClickNotActive)
DESCRIBE(Button_Sound, buttonSound)
DESCRIBE(On_BtoonSelected, GrafikaDoWlaczeniaGdySelected)
DESCRIBE(ScrollToSelfOnSelect, shown)
DESCRIBE(SelectTargetOnClick, target)
DESCRIBE(SetFirstSelectedButton)
DESCRIBE(Progress_Ikon, Ikonka, Tlo, Tlo2, IkoPlayer, IkoHome, tick, SetZdobyta, SetNotSelected, SetSelected, PlayerIsHere)

// --- The press -------------------------------------------------------------------------------------------------------

void ButtonScaleOnPress::Start() {
    button = object->Get<Button>();
    // Taken before a press has changed the scale, so that the release returns to the size the
    // object was given in its layout.
    if (UseInicialScale) initialScaleT = object->LocalScale();
}

void ButtonScaleOnPress::ScaleTo(Vector3 scale) {
    // No button means no scaling here, whereas Button_Sound takes an object without one as usable.
    if (button && button->Interactable()) Tweens::Scale(object, scale, duration).SetRealTime();
}

void ButtonScaleOnPress::OnPointerDown(PointerEvent&) { ScaleTo(pressedScale); }
void ButtonScaleOnPress::OnPointerUp(PointerEvent&) { ScaleTo(initialScaleT); }

void Button_Sound::OnCreate() { button = object->Get<Button>(); }

void Button_Sound::OnPointerDown(PointerEvent&) {
    if (!buttonSound) return;
    bool usable = !button || button->Interactable();
    Ref<AudioEvent_> sound = usable ? buttonSound->buttonClick : buttonSound->buttonClickNotActive;
    if (!sound) return;
    if (AudioManager::instance) return sound->Play(4, 1);
    // Made at the first press that needs it and then reused, so repeated presses don't pile up
    // sources.
    if (!source) source = object->Add<SoundSource>();
    sound->PlayTest(source, 1);
}

// --- The selection ---------------------------------------------------------------------------------------------------

void On_BtoonSelected::OnEnable() {
    Ref<EventSystem> events = EventSystem::Current();
    // The object may have been selected before it was switched on, so the highlight follows the
    // present selection instead of waiting for OnSelect. Without an EventSystem it is hidden.
    bool selected = events && events->Selected() == object;
    if (selected) Log::Message("OnEnable - aktywuję ręcznie selekcję");
    GrafikaDoWlaczeniaGdySelected->SetActive(selected);
}

void On_BtoonSelected::OnSelect(SelectEvent&) {
    GrafikaDoWlaczeniaGdySelected->SetActive(true);
    Log::Message("OnSelect Tu");
}

void On_BtoonSelected::OnDeselect(SelectEvent&) { GrafikaDoWlaczeniaGdySelected->SetActive(false); }

void ScrollToSelfOnSelect::OnCreate() {
    if (!shown) shown = object->Get<RectTransform>();
    list = object->GetAbove<ScrollView>(true);
    if (list) content = list->content;
}

void ScrollToSelfOnSelect::OnSelect(SelectEvent& event) {
    if (event.byPointer || !shown || !list || !list->horizontal || !content || !list->viewport) return;
    // The centre is measured next, so pending layout must be settled first or the list would
    // scroll to an outdated place.
    Layout::UpdateAll();
    float offset = list->viewport->object->PointToLocal(shown->WorldCenter()).x;
    // Something 120 to the right of the viewport's origin moves the content 120 to the left: from
    // -300 to -420.
    float from = content->LocalPosition().x, to = from - offset;
    // Ends the list's own motion, which would otherwise pull against the tween.
    list->Stop();
    auto place = [content = content](float x) {
        // Reads y and z afresh at each step, so the tween drives x and leaves the others as they
        // are.
        Vector3 now = content->LocalPosition();
        content->object->SetLocalPosition({x, now.y, now.z});
    };
    Tweens::To(content, [from] { return from; }, place, to, 0.3f).SetEase(Ease::OutQuad).SetRealTime();
    Log::Message("[ContentMove] offset: " + std::to_string(offset) + ", from " + std::to_string(from) + " to " + std::to_string(to));
}

void SelectTargetOnClick::OnCreate() {
    if (Ref<Button> button = object->Get<Button>()) button->clicked.Add(this, &SelectTargetOnClick::OnClick);
}

void SelectTargetOnClick::OnClick() {
    Ref<EventSystem> events = EventSystem::Current();
    if (!target || !events) return;
    events->Select(target);
    Log::Message("SelectTargetOnClick - ustawiono selected: " + target->name);
}

void SetFirstSelectedButton::OnEnable() {
    Ref<EventSystem> events = EventSystem::Current();
    if (!events) return;
    // Happens at each enabling, so a panel that is opened again gets its selection back.
    events->Select(object);
    Log::Message("SetFirstSelectedButton - zaznaczony: " + object->name);
}

// --- A stage ---------------------------------------------------------------------------------------------------------

static void Show(const Ref<Picture>& picture, bool on) {
    // The backgrounds may be missing, and so may the tick; Ikonka and IkoPlayer are used unchecked
    // and have to be set.
    if (picture) picture->SetEnabled(on);
}

void Progress_Ikon::SetZdobyta() {
    Show(Tlo, false);
    Show(Tlo2, false);
    Ikonka->SetColor({0, 0, 0, 1});
    if (tick) tick->SetActive(true);
}

void Progress_Ikon::SetNotSelected() {
    Show(Tlo, false);
    object->SetLocalScale(0.5f);
    IkoPlayer->SetActive(false);
}

void Progress_Ikon::SetSelected() {
    Show(Tlo, false);
    Show(Tlo2, true);
    PlayerIsHere();
}

void Progress_Ikon::PlayerIsHere() { IkoPlayer->SetActive(true); }

// Grows the marker from nothing within a second, but doesn't switch it on: PlayerIsHere or
// SetSelected has to do that.
void Progress_Ikon::AimatePlayerIsHere() {
    IkoPlayer->SetLocalScale(0);
    Tweens::Scale(IkoPlayer, 1, 1).SetEase(Ease::OutBounce);
}

void Progress_Ikon::AnimatePlayerIsOut() {
    IkoPlayer->SetActive(true);
    // The callback holds the marker itself and not this component. It is switched off after the
    // 0.2 s, since doing so at once would hide the shrinking.
    Tweens::Scale(IkoPlayer, 0, 0.2f).SetEase(Ease::InQuad).OnComplete([marker = IkoPlayer] { marker->SetActive(false); });
}
