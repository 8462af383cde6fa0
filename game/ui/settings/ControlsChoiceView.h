#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "game/common/ControlType.h"

class Button;
class ISettingsControls;
class Label;
class Picture;
class RectTransform;
class Sprite;

// The ways to steer as a row of cards, the chosen one in the middle, its neighbours beside it. Touching a card takes that
// way, the arrows only look around.
class ControlsChoiceView : public Component {
public:
    Ref<Sprite> leftArrow, rightArrow, roundedPanel, cardFace;
    Ref<Sprite> dragHand, physicalJoystickIcon, virtualJoystickIcon, keyboardMouseIcon;

    std::function<void()> ModeChanged;      // another way counts now, or others can be chosen
    void Bind(std::shared_ptr<ISettingsControls> newControls);   // none: it is let go

    void LateUpdate();
    void OnDestroy();

private:
    struct Card {
        ControlType mode;
        Ref<RectTransform> rect;
        Ref<Button> button;
        Ref<Picture> frame, fill, activeMark;
        Ref<Label> caption;
        Ref<Picture> dot;                   // its page below the row
    };

    // --- Its parts
    void Rebuild();
    Card BuildCard(ControlType mode, int index);
    Ref<Picture> BuildDot(int index, const Ref<Object>& panel) const;
    void BuildArrow(const char* name, int direction);

    // --- What it shows
    void RefreshSelection();
    void StyleCard(const Card& card, int offset) const;
    void RefreshIndicators();
    int GetOffset(int index, int center) const;   // in cards from the middle one, the shorter way round
    static void LayOut(RectTransform& card, int offset);

    // --- What the player does
    void Move(int direction);
    void Choose(int index);
    void AnimateTo(int target, int direction);
    static Tween Slide(const Ref<RectTransform>& card, int offset);
    static void Punch(const Ref<Object>& object, float amount);
    void StopAnimation();
    Routine RefreshSoon();
    void OnAvailabilityChanged();

    // --- The slider of the present way, kept in sight below the scrolling part of its dialog
    void PinSettingsSlider();
    void ResizePinnedSettingsRow();

    std::shared_ptr<ISettingsControls> controls;
    uint64_t listening = 0;
    std::vector<Card> cards;
    Ref<Object> carousel;                   // cuts off what leaves it
    Ref<Object> wrappingCard;               // a copy that comes in while the card itself still leaves
    Ref<Label> status;                      // of pairing a controller
    Tween carouselTween;
    RoutineHandle pendingRefresh;
    int selected = 0;                       // the card in the middle
    bool choosing = false;                  // a touch is being handled
    bool settingsRowPlacementDone = true;
    Ref<Object> pinnedSettingsRow;
    float pinnedRowBaseHeight = 0, lastPinnedLabelWidth = -1;
};
