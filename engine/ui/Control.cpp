/*
 * Turns pointer and selection events into a state and shows that state by tint, picture, a sinking
 * face and a focus frame. The handlers only change flags and then call ShowState, which asks Now
 * for the state, so whatever changes a flag has to call it too. Button and Toggle add what a click
 * or submit does, and both ask Usable first. Toggles of one group keep each other off through the
 * group's member list.
 */
#include "engine/ui/Control.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/As.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"

DESCRIBE(ControlColors, normal, highlighted, pressed, selected, disabled, multiplier, fade)
DESCRIBE_ENUM(Control::Transition, None, Tint)
DESCRIBE(Control, target, colors, transition, interactable, takesKeys, pressedPicture, offPicture, face, sink, focus)
DESCRIBE_FROM(Button, Control, clicked)
DESCRIBE_FROM(Toggle, Control, changed, on, mark, group)
DESCRIBE(ToggleGroup, allowsNone)

namespace {

std::vector<Control*> live;

}

const std::vector<Control*>& Control::All() { return live; }

void Control::OnEnable() {
    live.push_back(this);
    if (!target) target = object->Get<Graphic>();
    ShowState(true);
}

void Control::OnDisable() {
    std::erase(live, this);
    // No ShowState here: OnEnable shows the state anew, and that also raises a face that was down.
    hovered = pressed = selectedByKeys = false;
}

void Control::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    ShowState();
}

// One enabled OpacityGroup that is not interactable, on this object or one above, is enough to
// shut the control off.
bool Control::Usable() const {
    if (!interactable || !ActiveAndEnabled()) return false;
    for (Ref<Object> at = object; at; at = at->Parent()) {
        for (Component* component : at->Components()) {
            const OpacityGroup* group = As<OpacityGroup>(component);
            if (group && group->Enabled() && !group->Interactable()) return false;
        }
    }
    return true;
}

void Control::SetTarget(Ref<Graphic> graphic) {
    target = graphic;
    ShowState(true);
}

void Control::SetColors(const ControlColors& value) {
    colors = value;
    ShowState(true);
}

void Control::SetTransition(Transition value) {
    // ShowState leaves the tint alone under None, so the last one has to be taken off here.
    if (transition == Transition::Tint && value == Transition::None && target) target->SetTint(Color::White);
    transition = value;
    ShowState(true);
}

// The first that holds wins: a control switched off under a finger looks disabled, not pressed,
// and a selection by keys shows only while keys are in use.
Control::State Control::Now() const {
    if (!Usable()) return State::Disabled;
    if (pressed) return State::Pressed;
    if (selectedByKeys && EventSystem::KeysInUse()) return State::Selected;
    return hovered ? State::Highlighted : State::Normal;
}

void Control::ShowParts(State now) {
    bool framed = selectedByKeys && EventSystem::KeysInUse();
    if (framed && !focus) MakeFocus();
    if (focus) focus->SetActive(framed);
    // The face is moved by a difference, so sunk makes sure that each way is gone once; ShowState
    // may run many times during one press.
    if (bool down = now == State::Pressed; face && down != sunk) {
        sunk = down;
        face->SetAnchoredPosition(face->AnchoredPosition() + Vector2(0, down ? -sink : sink));
    }
    Picture* picture = dynamic_cast<Picture*>(target.get());
    Ref<Sprite> wanted = now == State::Pressed ? pressedPicture : now == State::Disabled ? offPicture : nullptr;
    if (!picture || (!wanted && !pictureChanged)) return;
    // Kept only on the way out of the usual picture: from pressed straight to disabled
    // pictureChanged is still set, and the pressed picture is not taken for the usual one.
    if (wanted && !pictureChanged) usualPicture = picture->GetSprite();
    picture->SetSprite(wanted ? wanted : usualPicture);
    pictureChanged = static_cast<bool>(wanted);
}

void Control::MakeFocus() {
    static const char* const Frame = "interface/focus";
    if (!Sprite::Exists(Frame)) return;
    Ref<RectTransform> rect = RectTransform::Create("Focus", object);
    constexpr float Around = 10;
    rect->Stretch(-Around, -Around, -Around, -Around);
    if (Ref<ScrollView> list = object->GetAbove<ScrollView>(); list && list->content) {   // beyond it nothing is seen
        const RectTransform& own = *RectTransform::Of(*object);
        Rect here = own.WorldRect(), all = list->content->WorldRect();
        float unit = std::max(here.width / std::max(own.Size().x, 1.0f), 1e-6f);
        // World lengths become canvas units: at 2 world units each, 6 to the edge of the content
        // let the frame reach out 3, and 30 let it reach out the full 10.
        auto room = [unit](float length) { return -Clamp(length / unit, 0, Around); };
        rect->Stretch(room(here.x - all.x), room(here.y - all.y), room(all.Max().x - here.Max().x), room(all.Max().y - here.Max().y));
    }
    focus = rect->object;
    focus->SetSiblingIndex(0);   // signs at its edge lie over it
    focus->Add<LayoutElement>()->SetIgnoresLayout(true);
    Ref<Picture> frame = focus->Add<Picture>();
    frame->SetSprite(Sprite::Load(Frame));
    frame->SetMode(Picture::Mode::Sliced);
    // Otherwise the frame, which can be larger than the control, would catch presses around it.
    frame->pointerTarget = false;
}

void Control::ShowState(bool atOnce) {
    State now = Now();
    ShowParts(now);
    if (transition == Transition::None || !target) return;
    Color tint = now == State::Disabled      ? colors.disabled
                 : now == State::Pressed     ? colors.pressed
                 : now == State::Selected    ? colors.selected
                 : now == State::Highlighted ? colors.highlighted
                                             : colors.normal;
    float alpha = tint.a;
    // Alpha is set apart, so that it takes the factor exactly once: 0.7 with multiplier 0.5 gives
    // 0.35.
    tint = (tint * colors.multiplier).WithAlpha(alpha * colors.multiplier);
    if (atOnce || colors.fade <= 0)
        target->SetTint(tint);
    else
        target->FadeTint(tint, colors.fade);
}

void Control::Select() {
    if (Ref<EventSystem> events = EventSystem::Current()) events->Select(object);
}

bool Control::IsSelected() const {
    Ref<EventSystem> events = EventSystem::Current();
    return events && events->Selected() == object;
}

void Control::OnPointerEnter(PointerEvent& event) {
    // Pointers below 0 are the mouse; a finger does not hover.
    hovered = event.pointer < 0;
    ShowState();
}
void Control::OnPointerExit(PointerEvent&) {
    hovered = false;
    ShowState();
}
void Control::OnPointerDown(PointerEvent& event) {
    if (!event.Left() || !Usable()) return;
    pressed = true;
    // Selecting by pointer makes OnSelect clear selectedByKeys and spares the scrolling that a
    // selection by keys brings.
    if (takesKeys && !IsSelected()) {
        if (Ref<EventSystem> events = EventSystem::Current()) events->Select(object, true);
    }
    ShowState();
}
void Control::OnPointerUp(PointerEvent&) { Press(false); }

void Control::Press(bool down) {
    pressed = down;
    ShowState();
}

void Control::OnSelect(SelectEvent& event) {
    selectedByKeys = !event.byPointer;
    if (selectedByKeys) {
        if (Ref<ScrollView> list = object->GetAbove<ScrollView>()) list->Reveal(*RectTransform::Of(*object));
    }
    ShowState();
}
void Control::OnDeselect(SelectEvent&) {
    selectedByKeys = false;
    ShowState();
}

// --- Button

void Button::OnPointerClick(PointerEvent& event) {
    if (event.Left() && Usable()) clicked.Raise();
}
void Button::OnSubmit(SelectEvent&) {
    if (!Usable()) return;
    // It goes down and comes up again, as under a finger.
    Press(true);
    Tweens::Wait(0.1f, [this] { Press(false); }).SetTarget(this).SetRealTime();
    // Raised last, as a listener may close what the button is on; nothing here touches the button
    // afterwards.
    clicked.Raise();
}

// --- Toggle

void Toggle::OnEnable() {
    Control::OnEnable();
    // An authored group does not know this toggle yet; SetGroup enters it, and only once however
    // often it is enabled.
    if (group) SetGroup(group);
    ShowMark();
}

void Toggle::SetMark(Ref<Graphic> graphic) {
    mark = graphic;
    ShowMark();
}

void Toggle::ShowMark() {
    if (mark) mark->object->SetActive(on);
}

void Toggle::SetGroup(Ref<ToggleGroup> value) {
    if (group && group != value) std::erase(group->members, Ref<Toggle>(this));
    group = value;
    if (group && std::find(group->members.begin(), group->members.end(), Ref<Toggle>(this)) == group->members.end()) {
        group->members.emplace_back(this);
    }
}

// Turning one on turns the others off, but no event is raised and allowsNone is not asked, so
// false can leave the group with none on.
void Toggle::SetQuietly(bool value) {
    on = value;
    ShowMark();
    if (!on || !group) return;
    for (const Ref<Toggle>& other : group->members) {
        if (other && other != this && other->on) {
            other->on = false;
            other->ShowMark();
        }
    }
}

// With A on, Set(true) on B first notes A, then switches both, then raises changed(false) on A and
// changed(true) on B, so listeners already find B as Chosen. A has to be noted before SetQuietly,
// which turns it off.
void Toggle::Set(bool value) {
    if (on == value || (!value && group && !group->allowsNone)) return;
    std::vector<Ref<Toggle>> ended;
    if (value && group) {
        for (const Ref<Toggle>& other : group->members) {
            if (other && other != this && other->on) ended.push_back(other);
        }
    }
    SetQuietly(value);
    for (const Ref<Toggle>& other : ended) {
        if (other) other->changed.Raise(false);
    }
    changed.Raise(value);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.Left() && Usable()) Set(!on);
}
void Toggle::OnSubmit(SelectEvent&) {
    if (Usable()) Set(!on);
}

Ref<Toggle> ToggleGroup::Chosen() const {
    for (const Ref<Toggle>& one : members) {
        if (one && one->IsOn()) return one;
    }
    return nullptr;
}
