#pragma once

#include <functional>
#include <memory>

#include "engine/animation/Tween.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Button;
class Label;
class OpacityGroup;
class Picture;
class RectTransform;
class ShipEvent;
class Sprite;

// The card of one event aboard: large at first, unless he shoots at attackers, then an icon that still beats when it is urgent.
// A press makes it large again.
class ShipEventItem : public Component {
public:
    Ref<RectTransform> itemRect;
    Ref<OpacityGroup> itemCanvasGroup, textCanvasGroup;   // the whole card, its texts
    Ref<Button> touchButton;
    Ref<Picture> panelBorder, eventIcon;               // the coloured end, and what lies on it
    Ref<Sprite> endBesideText, endAlone;               // the end's pictures, large and small
    Ref<Object> urgentIndicator;
    Ref<Label> titleText, descriptionText, timerText;
    Vector2 expandedSize{440, 112}, collapsedSize{88, 88};   // canvas units
    float transitionDuration = 0.22f;                        // s, real time

    void Initialize(std::shared_ptr<ShipEvent> event, float delay, bool shouldAutoCollapse, std::function<void()> onClicked, std::function<void()> onLayoutChanged);
    void RefreshPresentation();
    const std::shared_ptr<ShipEvent>& Event() const { return shipEvent; }
    bool IsExpanded() const { return expanded; }
    void SetExpanded(bool on, bool animated);
    void SetAutoCollapse(bool on, float delay);              // s until it is small again, from now
    void MoveToStackPosition(float y, bool animated);
    float CurrentHeight() const { return expanded ? expandedSize.y : collapsedSize.y; }
    float CurrentWidth() const { return expanded ? expandedSize.x : collapsedSize.x; }
    void PlayIn();
    void PlayOut();                                          // and goes
    void HandleClick();

    void OnDisable() { KillAttentionTweens(); }

private:
    void ScheduleAutoCollapse();
    void PlayArrivalAttention();
    void StartStateAttention();
    void KillAttentionTweens();

    std::shared_ptr<ShipEvent> shipEvent;
    std::function<void()> clickCallback, layoutChanged;
    Tween autoCollapseTween, sizeTween, textTween, positionTween, attentionTween;
    bool autoCollapse = true, expanded = false;
    float collapseDelay = 4.5f;                              // s
};
