/*
 * Shows one event as a card that is either large with texts or a small icon, and animates the
 * change between them. Initialize must come first: it stores the event and the callbacks that
 * nearly all the rest relies on. SetExpanded is the centre: it sets the size, tells the owner to
 * lay out the stack again, restarts the wait for shrinking and picks the beat that fits the new
 * size. Each kind of motion that can be interrupted has its own tween, which is killed before its
 * successor starts. The owner moves the card along y, while PlayIn and PlayOut move it along x.
 */
#include "game/ship/events/ShipEventItem.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/Moment.h"
#include "game/ship/events/ShipEvent.h"

DESCRIBE(ShipEventItem, itemRect, itemCanvasGroup, textCanvasGroup, touchButton, panelBorder, eventIcon, endBesideText, endAlone, urgentIndicator, titleText, descriptionText,
         timerText, expandedSize, collapsedSize, transitionDuration, HandleClick)

struct Accent {
    Color end, title;   // the second one can be read on cream
};
// A category without a case of its own gets the last pair.
static Accent AccentOf(ShipEventCategory category) {
    switch (category) {
        case ShipEventCategory::Warning: return {Color::Hex(0xffb13d), Color::Hex(0xa85a0c)};
        case ShipEventCategory::Opportunity: return {Color::Hex(0x2fb6b0), Color::Hex(0x17716d)};
        case ShipEventCategory::Mystery: return {Color::Hex(0x8a5cf0), Color::Hex(0x5f33c4)};
        default: return {Color::Hex(0xff5a2e), Color::Hex(0xc9301c)};
    }
}

void ShipEventItem::Initialize(std::shared_ptr<ShipEvent> event, float delay, bool shouldAutoCollapse, std::function<void()> onClicked,
                               std::function<void()> onLayoutChanged) {
    shipEvent = std::move(event);
    collapseDelay = delay;
    autoCollapse = shouldAutoCollapse;
    clickCallback = std::move(onClicked);
    layoutChanged = std::move(onLayoutChanged);
    eventIcon->SetSprite(shipEvent->Icon);
    eventIcon->object->SetActive(shipEvent->Icon.Alive());
    urgentIndicator->SetActive(shipEvent->IsUrgent);
    const Accent accent = AccentOf(shipEvent->Category);
    panelBorder->SetColor(accent.end);
    titleText->SetColor(accent.title);
    RefreshPresentation();
    const Moment::Does does = Moment::Captain();
    const bool aims = does == Moment::Does::MansGun || does == Moment::Does::Defends;   // a large card would hide those he shoots at
    // Comes last, since it uses the callback, the delay and the event stored above. For someone at
    // a gun or defending, only the card of the attack itself starts large.
    SetExpanded(!aims || shipEvent->EventType == ShipEventType::ShipAttack, false);
}

// A title that tells how many there are of it.
static bool IsCounted(const ShipEvent& event) {
    return event.EventType == ShipEventType::OxygenLeak || event.EventType == ShipEventType::Fire || event.EventType == ShipEventType::CableDamage;
}

void ShipEventItem::RefreshPresentation() {
    if (!shipEvent) return;
    // Three fires give the title followed by ×3; the number follows the sources at each refresh.
    titleText->SetText(IsCounted(*shipEvent) ? shipEvent->Title + " ×" + std::to_string(shipEvent->SourceCount()) : shipEvent->Title);
    descriptionText->SetText(shipEvent->ShortDescription);
    std::string timer;
    // Seconds win if both are set. 125 s are split into 2 and 5 and read 02:05. It is the presence
    // of a value that counts, so 0 seconds or 0 rewards are still shown.
    if (std::optional<int> seconds = shipEvent->RemainingSeconds()) {
        timer = Format("{0:00}:{1:00}", {*seconds / 60, *seconds % 60});
    } else if (std::optional<int> rewards = shipEvent->RemainingRewards()) {
        timer = Format(Language::Text("ShipEvents/Remaining"), {*rewards});
    }
    timerText->object->SetActive(!timer.empty());
    timerText->SetText(timer);
    constexpr float Short = -10, Long = 56;   // canvas units more than their place: with a timer or an arrow beside them, and without
    for (const Ref<Label>& line : {titleText, descriptionText}) line->Rectangle().SetSizeDelta({timer.empty() && !shipEvent->IsUrgent ? Long : Short, 0});
}

void ShipEventItem::HandleClick() {
    // The callback runs before the size changes. The press then toggles the card whatever the
    // callback did, so a large card becomes small.
    clickCallback();
    SetExpanded(!expanded, true);
}

// --- Size and place ------------------------------------------------------------------------------------------------------------

static Tween Fade(const Ref<OpacityGroup>& group, float to, float seconds) {
    return Tweens::To(group, [group] { return group->Alpha(); }, [group](float now) { group->SetAlpha(now); }, to, seconds).SetRealTime();
}

void ShipEventItem::SetExpanded(bool on, bool animated) {
    // Set before layoutChanged is called, because CurrentHeight and CurrentWidth answer from this
    // flag and the owner stacks by them while the tween still runs.
    expanded = on;
    sizeTween.Kill();
    textTween.Kill();
    panelBorder->SetSprite(on ? endBesideText : endAlone);
    Vector2 size = on ? expandedSize : collapsedSize;
    if (animated) {
        sizeTween = Tweens::To(itemRect, [this] { return itemRect->SizeDelta(); }, [this](Vector2 now) { itemRect->SetSizeDelta(now); }, size, transitionDuration);
        sizeTween.SetEase(Ease::OutCubic).SetRealTime();
        // The texts take 0.7 of the time, 0.154 s of 0.22, so they are gone before the card has
        // finished shrinking.
        textTween = Fade(textCanvasGroup, on ? 1 : 0, 0.7f * transitionDuration);
    } else {
        itemRect->SetSizeDelta(size);
        textCanvasGroup->SetAlpha(on ? 1 : 0);
    }
    // Also called without animation, so it has to be set by the time Initialize gets here.
    layoutChanged();
    ScheduleAutoCollapse();
    StartStateAttention();
}

void ShipEventItem::SetAutoCollapse(bool on, float delay) {
    autoCollapse = on;
    collapseDelay = delay;
    ScheduleAutoCollapse();
}

void ShipEventItem::ScheduleAutoCollapse() {
    // The old wait goes in any case. A card that was just made small, or whose shrinking was
    // switched off, must not be shrunk by a wait from before, and a large one starts from the full
    // delay.
    autoCollapseTween.Kill();
    if (!autoCollapse || !expanded || collapseDelay <= 0) return;
    autoCollapseTween = Tweens::Wait(collapseDelay, [this] { SetExpanded(false, true); });
    autoCollapseTween.SetRealTime().SetTarget(this);
}

void ShipEventItem::MoveToStackPosition(float y, bool animated) {
    positionTween.Kill();
    // Writes y and keeps the present x, so that restacking does not disturb a card that is still
    // sliding in.
    auto move = [this](float to) { itemRect->SetAnchoredPosition({itemRect->AnchoredPosition().x, to}); };
    if (!animated) return move(y);
    positionTween = Tweens::To(itemRect, [this] { return itemRect->AnchoredPosition().y; }, move, y, transitionDuration);
    positionTween.SetEase(Ease::OutCubic).SetRealTime();
}

static Tween Slide(const Ref<RectTransform>& card, float to, float seconds, Ease ease) {
    // The counterpart of MoveToStackPosition: writes x and reads y afresh at each step, so both
    // can run at once.
    return Tweens::To(card, [card] { return card->AnchoredPosition().x; }, [card](float x) { card->SetAnchoredPosition({x, card->AnchoredPosition().y}); }, to, seconds)
        .SetEase(ease)
        .SetRealTime();
}

void ShipEventItem::PlayIn() {
    // Starts 112 units off its place with the default size (88 + 24) and slides to 0. Only x is
    // set; the stack has already chosen y.
    itemRect->SetAnchoredPosition({collapsedSize.x + 24, itemRect->AnchoredPosition().y});
    itemCanvasGroup->SetAlpha(0);
    Slide(itemRect, 0, transitionDuration, Ease::OutCubic);
    Fade(itemCanvasGroup, 1, transitionDuration);
    // Replaces the steady beat that SetExpanded began in Initialize, unless the event's style is
    // None.
    PlayArrivalAttention();
}

void ShipEventItem::PlayOut() {
    // Otherwise the wait could call SetExpanded on a card that is leaving, which would start its
    // beat and a new layout.
    autoCollapseTween.Kill();
    KillAttentionTweens();
    touchButton->SetInteractable(false);
    Fade(itemCanvasGroup, 0, 0.16f);
    // The fade ends at 0.16 s and the slide at 0.18, so the card is already invisible when it is
    // destroyed. The lambda holds the object itself and does not need this component.
    Slide(itemRect, collapsedSize.x * 0.6f, 0.18f, Ease::InCubic).OnComplete([card = Ref<Object>(object)] { Destroy(card); });
}

// --- Attention -----------------------------------------------------------------------------------------------------------------

// There and back, so many times each.
static Tween Beat(const Ref<Object>& part, float size, float seconds, int legs) {
    // Six legs are three beats. An even number ends at the size it began with; -1 goes on until it
    // is killed.
    return Tweens::Scale(part, size, seconds).SetEase(Ease::InOutSine).SetLoops(legs, LoopKind::ThereAndBack).SetRealTime();
}

void ShipEventItem::PlayArrivalAttention() {
    if (shipEvent->AttentionStyle == ShipEventAttentionStyle::None) return;
    KillAttentionTweens();
    // An urgent card goes over to its steady beat when this one completes; any other style beats
    // once and then rests.
    if (shipEvent->AttentionStyle == ShipEventAttentionStyle::Urgent) attentionTween = Beat(urgentIndicator, 1.28f, 0.16f, 6).OnComplete([this] { StartStateAttention(); });
    else attentionTween = Beat(eventIcon->object, 1.12f, 0.22f, 2);
}

void ShipEventItem::StartStateAttention() {
    // Before the check, so that a call which starts nothing still ends the old beat and restores
    // the sizes.
    KillAttentionTweens();
    if (shipEvent->AttentionStyle != ShipEventAttentionStyle::Urgent || !ActiveAndEnabled()) return;
    // The beat sits on the urgent sign while the card is large and on the icon while it is small,
    // so it has to be chosen anew whenever the size changes.
    if (expanded) {
        attentionTween = Beat(urgentIndicator, 1.08f, 0.45f, -1);
    } else {   // a beat every few seconds
        attentionTween = Tweens::Wait(3.5f, [this] { Tweens::PunchScale(eventIcon->object, {0.07f, 0.07f, 0}, 0.32f, 1).SetRealTime(); });
        attentionTween.SetLoops(-1).SetRealTime().SetTarget(this);
    }
}

void ShipEventItem::KillAttentionTweens() {
    attentionTween.Kill();
    // A killed tween leaves its part at whatever scale it had reached, so both go back to 1; else
    // the next beat would start from there. The parts may be unset, as OnDisable comes here too.
    for (const Ref<Object>& one : {urgentIndicator, Ref<Object>(eventIcon ? eventIcon->object : nullptr)}) {
        if (one) one->SetLocalScale(1);
    }
}
