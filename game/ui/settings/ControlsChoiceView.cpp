/*
 * Shows the control modes as a row of cards that turns like a ring, with the selected one in the
 * middle. Bind supplies the controls and builds the cards; arrows only browse, while pressing a
 * card also activates its mode or asks for pairing. The middle card (selected) and the active mode
 * are therefore separate things and are marked differently. AnimateTo moves the row and
 * RefreshSelection puts it at rest. LateUpdate also lifts the slider of the active mode out of the
 * scrolling list, so that it stays in sight.
 */
#include "game/ui/settings/ControlsChoiceView.h"

#include <algorithm>
#include <cstdlib>

#include "engine/data/Text.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "game/controls/ControlSystemManager.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogView.h"
#include "game/interface/ZorizudozUrarodiProjectSettings.h"
#include "game/ui/settings/SettingsDialogData.h"
#include "game/ui/settings/SettingsDialogPresentation.h"

DESCRIBE(ControlsChoiceView, leftArrow, rightArrow, roundedPanel, cardFace, dragHand, physicalJoystickIcon, virtualJoystickIcon, keyboardMouseIcon)

namespace {

constexpr Color32 Purple{74, 61, 150}, Dark{42, 32, 86}, Yellow{255, 210, 62}, Lilac{216, 204, 255};
constexpr Color32 SideFrame{87, 73, 170}, ActiveSideFrame{138, 92, 240}, OtherDot{106, 90, 200};

struct ModeLook {
    const char *term, *fallback, *glyph;   // the glyph stands in for a missing picture
};
// The default covers dragging as well as modes without a look of their own.
ModeLook LookOf(ControlType mode) {
    switch (mode) {
        case ControlType::KeyboardMouseV2: return {"Keyboard & Mouse", "KEYBOARD & MOUSE", "⌨  ◉"};
        case ControlType::PhysicJoystickV2: return {"PhysicJoystick", "PHYSICAL JOYSTICK", "●\n▂"};
        case ControlType::VirtualJoystickV2: return {"Virual Joystick", "VIRTUAL JOYSTICK", "●\n✦"};
        default: return {"Drag Control", "DRAG TO MOVE", "☞  ➜"};
    }
}

std::string Capitals(const char* term, const char* fallback) {
    std::string text = Language::Text(term);
    // The fallback is returned unchanged, so callers pass it in capitals already.
    return IsBlank(text) ? fallback : UpperCase(text);
}

// On two lines; of an odd number of words the first has one more.
std::string Wrapped(std::string label) {
    auto words = std::count(label.begin(), label.end(), ' ') + 1;
    if (words < 2) return label;
    size_t space = std::string::npos;
    // The first search starts at 0, because adding 1 to npos wraps round. Three words give two
    // searches, so "DRAG TO MOVE" breaks after "TO".
    for (auto i = (words + 1) / 2; i > 0; --i) space = label.find(' ', space + 1);
    label[space] = '\n';
    return label;
}

Ref<Picture> MakePicture(const std::string& name, const Ref<Object>& parent, Ref<Sprite> sprite, Color color) {
    Ref<Picture> picture = DialogView::CreateUIObject<Picture>(name, parent)->Get<Picture>();
    DialogView::ApplyOptionalSprite(picture, sprite);
    picture->SetColor(color);
    // Pictures let the pointer through, so that decoration on a card doesn't catch its presses;
    // frames and arrows switch this on again themselves.
    picture->pointerTarget = false;
    return picture;
}

Ref<Label> MakeText(const char* name, const Ref<Object>& parent, const std::string& text, float size, Color color, Vector2 from, Vector2 to) {
    Ref<ZorizudozUrarodiProjectSettings> project = ZorizudozUrarodiProjectSettings::Current();
    // Without a project or theme the font is left null and passed on like that.
    Ref<Font> font = project && project->theme ? project->theme->Font : nullptr;
    Ref<Label> label = DialogView::CreateText(name, parent, font, size, color, Alignment::Center);
    label->Rectangle().SetAnchors(from, to);
    label->Rectangle().SetOffsets({0, 0}, {0, 0});
    label->SetAutoSize(16, size);
    label->SetText(text);
    label->pointerTarget = false;
    return label;
}

void Place(RectTransform& rect, Vector2 from, Vector2 to) {
    rect.SetAnchors(from, to);
    rect.SetOffsets({0, 0}, {0, 0});
}

// Where a card lies in the row, by its distance from the middle one.
struct CardPlace {
    Vector2 from, to;
    explicit CardPlace(int offset) {
        // In shares of the row's width, the middle card covers 0.30 to 0.70, its right neighbour
        // 0.70 to 0.98, and one two places away 1.04 to 1.32, which is outside the mask. Side
        // cards are also lower, by their larger margin.
        float x = 0.5f + 0.34f * static_cast<float>(offset), half = offset == 0 ? 0.2f : 0.14f, margin = offset == 0 ? 0.04f : 0.1f;
        from = {x - half, margin};
        to = {x + half, 1 - margin};
    }
};

}

void ControlsChoiceView::Bind(std::shared_ptr<ISettingsControls> newControls) {
    // The old controls are left before they are replaced, or they would go on calling this view.
    if (controls) controls->StopListening(listening);
    controls = std::move(newControls);
    if (!controls) return;
    settingsRowPlacementDone = false;
    // The callback holds a reference that it checks, since the controls may outlive the view.
    listening = controls->WhenAvailableControlTypesChange([self = Ref<ControlsChoiceView>(this)] {
        if (self) self->OnAvailabilityChanged();
    });
    Rebuild();
}

void ControlsChoiceView::OnDestroy() {
    if (controls) controls->StopListening(listening);
    // The pinned row was moved out of the list to another parent, so it has to be removed
    // separately. It is hidden first, to vanish at once.
    if (pinnedSettingsRow) {
        pinnedSettingsRow->SetActive(false);
        Destroy(pinnedSettingsRow);
    }
    carouselTween.Kill();
}

// --- Its parts

void ControlsChoiceView::Rebuild() {
    // Comes before the children are cleared, while the cards that the tweens move still exist.
    StopAnimation();
    std::vector<ControlType> modes;
    for (ControlType mode : controls->GetAvailableControlTypes()) {
        // A mode reported twice gets one card; the order of the controls is kept.
        if (std::find(modes.begin(), modes.end(), mode) == modes.end()) modes.push_back(mode);
    }
    auto active = std::find(modes.begin(), modes.end(), controls->ActiveControlType());
    // If the active mode isn't among those offered, the first card takes the middle.
    selected = active == modes.end() ? 0 : static_cast<int>(active - modes.begin());
    DialogView::ClearChildren(object);
    cards.clear();

    Ref<Picture> panel = MakePicture("Choices", object, roundedPanel, Dark);
    panel->Rectangle().SetAnchors({0.06f, 0}, {0.94f, 1});
    panel->Rectangle().SetOffsets({0, 48}, {0, 0});
    carousel = DialogView::CreateUIObject<RectMask>("Carousel", panel->object);
    Place(*RectTransform::Of(*carousel), {0.08f, 0.12f}, {0.92f, 0.96f});
    for (size_t i = 0; i < modes.size(); ++i) {
        cards.push_back(BuildCard(modes[i], static_cast<int>(i)));
    }
    // A loop of its own, because BuildDot centres the dots by the number of cards, which is final
    // only now.
    for (size_t i = 0; i < cards.size(); ++i) cards[i].dot = BuildDot(static_cast<int>(i), panel->object);
    BuildArrow("Previous", -1);
    BuildArrow("Next", 1);
    status = MakeText("Controller status", object, "", 30, Lilac, {0, 0}, {1, 0});
    status->Rectangle().SetOffsets({0, 0}, {0, 42});
    RefreshSelection();
}

ControlsChoiceView::Card ControlsChoiceView::BuildCard(ControlType mode, int index) {
    Card card{mode};
    // The name is built from the mode, so OnAvailabilityChanged can find the same card again after
    // a rebuild.
    card.frame = MakePicture("Mode " + NameOf(mode), carousel, roundedPanel, SideFrame);
    card.frame->pointerTarget = true;
    const Ref<Object>& root = card.frame->object;
    card.rect = RectTransform::Of(*root);
    card.button = root->Add<Button>();
    card.button->SetTarget(card.frame);
    // The index stays right because cards are not added or removed singly; Rebuild replaces the
    // whole row together with its buttons.
    card.button->clicked.Add(this, [this, index] { Choose(index); });
    card.fill = MakePicture("Card fill", root, cardFace, Dark);
    // The 11 units left free on each side let the frame show as a coloured border.
    card.fill->Rectangle().Stretch(11, 11, 11, 11);

    Ref<Sprite> icon = mode == ControlType::KeyboardMouseV2     ? keyboardMouseIcon
                       : mode == ControlType::PhysicJoystickV2  ? physicalJoystickIcon
                       : mode == ControlType::VirtualJoystickV2 ? virtualJoystickIcon
                                                                : dragHand;
    ModeLook look = LookOf(mode);
    if (icon) {
        Ref<Picture> picture = MakePicture("Mode icon", root, icon, Color::White);
        picture->SetKeepsAspect(true);
        Place(picture->Rectangle(), {0.05f, 0.46f}, {0.95f, 0.9f});
    } else {
        MakeText("Icon", root, look.glyph, 72, Lilac, {0, 0.39f}, {1, 0.94f});
    }
    card.caption = MakeText("Label", root, Wrapped(Capitals(look.term, look.fallback)), 34, Lilac, {0.09f, 0.06f}, {0.91f, 0.38f});
    if (mode == ControlType::KeyboardMouseV2) MakeText("PC only", root, Capitals("PC only", "PC ONLY"), 26, Lilac, {0.1f, 0.36f}, {0.9f, 0.46f});
    card.activeMark = MakePicture("Active choice", root, Assets::Find<Sprite>("icons/check"), Color::White);
    card.activeMark->Rectangle().SetAnchors({0.94f, 0.94f});
    card.activeMark->Rectangle().SetSizeDelta({50, 50});
    return card;
}

Ref<Picture> ControlsChoiceView::BuildDot(int index, const Ref<Object>& panel) const {
    Ref<Picture> dot = MakePicture("Page " + std::to_string(index), panel, Assets::Find<Sprite>("interface/dot-on"), Lilac);
    // Three dots stand at -34, 0 and 34; four at -51, -17, 17 and 51.
    float fromTheMiddle = static_cast<float>(index) - static_cast<float>(cards.size() - 1) / 2;
    dot->Rectangle().SetAnchors({0.5f, 0});
    dot->Rectangle().SetAnchoredPosition({fromTheMiddle * 34, 24});
    dot->Rectangle().SetSizeDelta({24, 24});
    return dot;
}

// One card alone has nothing beside it.
void ControlsChoiceView::BuildArrow(const char* name, int direction) {
    Ref<Picture> surface = MakePicture(name, object, roundedPanel, OtherDot);
    surface->pointerTarget = true;
    RectTransform& rect = surface->Rectangle();
    rect.SetAnchors({direction < 0 ? 0.0f : 1.0f, 0.6f});
    // Moves the arrow inwards from its edge: the left one by 48, the right one by -48.
    rect.SetAnchoredPosition({-48.0f * static_cast<float>(direction), 0});
    rect.SetSizeDelta({80, 80});
    Ref<Sprite> sprite = direction < 0 ? leftArrow : rightArrow;
    if (sprite) {
        Ref<Picture> glyph = MakePicture("Arrow", surface->object, sprite, Color::White);
        glyph->SetKeepsAspect(true);
        Place(glyph->Rectangle(), {0.22f, 0.22f}, {0.78f, 0.78f});
    } else {
        MakeText("Arrow", surface->object, direction < 0 ? "‹" : "›", 50, Color::White, {0, 0}, {1, 1});
    }
    Ref<Button> button = surface->object->Add<Button>();
    button->SetTarget(surface);
    button->clicked.Add(this, [this, direction, arrow = surface->object] {
        // The arrow isn't one of the cards, so the StopAnimation inside Move leaves its punch
        // running.
        Punch(arrow, 0.16f);
        Move(direction);
    });
    surface->object->SetActive(cards.size() > 1);
}

// --- What it shows

int ControlsChoiceView::GetOffset(int index, int center) const {
    int count = static_cast<int>(cards.size()), offset = index - center;
    // Takes the shorter way round the ring: of three cards, the last lies at -1 when the first is
    // in the middle, not at 2. Of four, the opposite one keeps 2 or -2 and is hidden.
    return offset > count / 2 ? offset - count : offset < -(count / 2) ? offset + count : offset;
}

void ControlsChoiceView::LayOut(RectTransform& card, int offset) {
    CardPlace place(offset);
    Place(card, place.from, place.to);
}

void ControlsChoiceView::RefreshSelection() {
    for (size_t i = 0; i < cards.size(); ++i) {
        int offset = GetOffset(static_cast<int>(i), selected);
        // At rest only the middle card and its direct neighbours are shown.
        cards[i].rect->object->SetActive(std::abs(offset) < 2);
        if (std::abs(offset) >= 2) continue;
        LayOut(*cards[i].rect, offset);
        StyleCard(cards[i], offset);
    }
    RefreshIndicators();
}

void ControlsChoiceView::StyleCard(const Card& card, int offset) const {
    // The tick follows the active mode and the yellow frame the middle place, so a card that was
    // merely browsed to is yellow without a tick. The offset is passed in because AnimateTo styles
    // cards for the place they are going to.
    bool active = card.mode == controls->ActiveControlType();
    card.activeMark->object->SetActive(active);
    card.frame->SetColor(offset == 0 ? Yellow : active ? ActiveSideFrame : SideFrame);
    card.fill->SetColor(offset == 0 ? Purple : Dark);
    // A controller that isn't there yet is paired by touching its card.
    card.button->SetInteractable(card.mode == ControlType::PhysicJoystickV2 || controls->CanActivateControlTypeNow(card.mode));
}

void ControlsChoiceView::RefreshIndicators() {
    for (size_t i = 0; i < cards.size(); ++i) {
        bool middle = static_cast<int>(i) == selected;
        cards[i].dot->SetColor(middle ? Yellow : OtherDot);
        cards[i].caption->SetColor(middle ? Yellow : Lilac);
    }
    // True while the joystick card is in the middle but no such controller can be used; the line
    // below then invites pairing, unless pairing already runs and has its own prompt.
    bool missing = !cards.empty() && cards.at(static_cast<size_t>(selected)).mode == ControlType::PhysicJoystickV2 &&
                   !controls->CanActivateControlTypeNow(ControlType::PhysicJoystickV2);
    status->SetText(controls->IsPhysicalJoystickV2Pairing() ? Capitals("Controller pairing prompt", "PRESS A BUTTON ON YOUR CONTROLLER")
                    : missing                               ? Capitals("Controller unavailable", "TAP TO PAIR A CONTROLLER")
                                                            : "");
}

// --- What the player does

void ControlsChoiceView::Move(int direction) {
    int count = static_cast<int>(cards.size());
    if (count < 2) return;
    // Adding count keeps the remainder from going negative: of three cards, one step left of 0
    // gives 2.
    AnimateTo((selected + direction + count) % count, direction);
    // AnimateTo has already set selected, so this is the new middle card although it is still
    // sliding.
    const Ref<Button>& middle = cards.at(static_cast<size_t>(selected)).button;
    if (EventSystem::KeysInUse() && middle->Usable()) middle->Select();   // the next press takes it
}

void ControlsChoiceView::Choose(int index) {
    // Switching may report a change of availability at once. OnAvailabilityChanged ignores it
    // while this is set, as a rebuild would replace the cards this method is working with.
    choosing = true;
    ControlType mode = cards.at(static_cast<size_t>(index)).mode;
    bool possible = controls->CanActivateControlTypeNow(mode);
    if (possible) {
        controls->SwitchSterowanie(mode);
        if (cards.size() > 1) SettingsDialogData::Current->SetPreferredControlType(controls->ActiveControlType());   // or it was no choice
    } else if (mode == ControlType::PhysicJoystickV2) {
        controls->RequestPhysicalJoystickV2Selection();
    }
    if (index != selected) {
        // For a neighbour the offset is -1 or 1, which is just the direction in which the row has
        // to move.
        AnimateTo(index, GetOffset(index, selected));
    } else {
        // The middle card has nowhere to slide, so it is restyled on the spot and punched as an
        // answer to the press.
        StopAnimation();
        RefreshSelection();
        Punch(cards[static_cast<size_t>(index)].rect->object, 0.08f);
    }
    choosing = false;
    // Stops here if the mode didn't become active, as when pairing was only requested. Otherwise a
    // refresh still waiting is replaced, so quick choices in a row lead to one.
    if (controls->ActiveControlType() != mode) return;
    pendingRefresh.Stop();
    pendingRefresh = StartRoutine(RefreshSoon());
}

// The page follows when the cards have come to rest; it ends with this view.
Routine ControlsChoiceView::RefreshSoon() {
    // Longer than the 0.34 s of a slide, and in real time like it, so the page isn't changed under
    // moving cards.
    co_await RealSeconds(0.42f);
    pendingRefresh = {};
    if (ModeChanged) ModeChanged();
}

void ControlsChoiceView::OnAvailabilityChanged() {
    if (choosing) return;
    const Ref<EventSystem> events = EventSystem::Current();
    // Rebuild destroys the selected object, so its name is kept and the new card of that name
    // selected. Without an event system the name is "none", which fits no card, so events isn't
    // used then.
    const Ref<Object> before = events ? events->Selected() : nullptr;
    const std::string chosen = before ? before->name : "none";
    Rebuild();
    if (const Ref<Object> card = carousel->FindChild(chosen)) events->Select(card);   // whoever pairs may press twice
    if (ModeChanged) ModeChanged();
}

void ControlsChoiceView::AnimateTo(int target, int direction) {
    // An unfinished move is cut short and the cards put at rest around the old selection, so the
    // new one starts from known places.
    StopAnimation();
    RefreshSelection();
    int old = std::exchange(selected, target);
    TweenSequence sequence;
    sequence.SetRealTime();
    for (size_t i = 0; i < cards.size(); ++i) {
        const Card& card = cards[i];
        const Ref<Object>& shown = card.rect->object;
        int from = GetOffset(static_cast<int>(i), old), to = GetOffset(static_cast<int>(i), target);
        bool wasThere = std::abs(from) < 2, staysThere = std::abs(to) < 2;
        shown->SetActive(wasThere || staysThere);
        if (!wasThere && !staysThere) continue;
        Tweens::Kill(shown);
        shown->SetLocalScale(1);
        // A card that comes into sight starts two places out on the side the row moves from: with
        // direction 1 it starts at 2 and slides to 1. One that leaves slides on to -2.
        LayOut(*card.rect, wasThere ? from : 2 * direction);
        StyleCard(card, to);
        // Of three, one would cross the row: it leaves on one side while a copy comes in on the other.
        if (cards.size() == 3 && from == -direction && to == direction) {
            // Going from card 0 to card 1 of three, card 2 has to change from -1 to 1. The card
            // itself slides out to -2, while this copy comes in from 2 to 1.
            wrappingCard = Copy(shown, carousel);
            wrappingCard->name = shown->name + " entering";
            // The copy is only for show until StopAnimation destroys it; it must not take presses
            // meant for the real cards.
            for (const Ref<Graphic>& part : wrappingCard->GetAllBelow<Graphic>(true)) part->pointerTarget = false;
            wrappingCard->Get<Button>()->SetEnabled(false);
            Ref<RectTransform> copy = RectTransform::Of(*wrappingCard);
            LayOut(*copy, 2 * direction);
            sequence.Insert(0, Slide(copy, direction));
            // Sends the original out of the row; RefreshSelection puts it where the copy ended.
            staysThere = false;
        }
        sequence.Insert(0, Slide(card.rect, staysThere ? to : -2 * direction));
    }
    RefreshIndicators();
    // Removes the copy and lays the real cards out at rest before the punch, which would otherwise
    // be ended by StopAnimation.
    sequence.OnComplete([this] {
        StopAnimation();
        RefreshSelection();
        Punch(cards.at(static_cast<size_t>(selected)).rect->object, 0.08f);
    });
    carouselTween = sequence;
}

Tween ControlsChoiceView::Slide(const Ref<RectTransform>& card, int offset) {
    CardPlace start(0), goal(offset);
    // Starts from the anchors the card has now, so AnimateTo must lay it out first. Place and size
    // change together: from 1 to 0 the card widens from 0.28 to 0.40 of the row.
    start.from = card->AnchorMin();
    start.to = card->AnchorMax();
    return Tweens::Make(card->object, 0.34f, [](bool) {},
                        [card, start, goal](float way) { Place(*card, Lerp(start.from, goal.from, way), Lerp(start.to, goal.to, way)); })
        .SetEase(Ease::OutCubic);
}

void ControlsChoiceView::Punch(const Ref<Object>& object, float amount) {
    // Repeated punches don't add up, because the running one is ended and the scale reset first.
    Tweens::Kill(object);
    object->SetLocalScale(1);
    Tweens::PunchScale(object, {amount, amount, amount}, 0.28f, 8, 0.65f).SetRealTime();
}

void ControlsChoiceView::StopAnimation() {
    carouselTween.Kill();
    // Destroyed at once, so that no copy is left among the cards when a new move starts.
    if (wrappingCard) DestroyNow(wrappingCard);
    for (const Card& card : cards) {
        Tweens::Kill(card.rect->object);
        // A punch that was cut short would leave the card at the scale it had just reached.
        card.rect->object->SetLocalScale(1);
    }
}

// --- The slider of the present way

void ControlsChoiceView::LateUpdate() {
    // Tried again each frame until it succeeds or proves needless, because the rows around this
    // view may be built after it.
    if (!settingsRowPlacementDone) PinSettingsSlider();
    if (pinnedSettingsRow) ResizePinnedSettingsRow();
}

// Where its page has a look of its own, everything is in sight anyway.
void ControlsChoiceView::PinSettingsSlider() {
    const std::string drag = "SliderRow_screen_drag_sensitivity", momentum = "SliderRow_air_momentum";
    ControlType active = controls->ActiveControlType();
    bool hasSlider = active == ControlType::ScreenRelativeDrag || ControlSystemManager::SupportsAirMomentum(active);
    Ref<Object> content = object->Parent() ? object->Parent()->Parent() : nullptr;
    // These conditions end the attempts for good: no slider for this mode, a controls page of its
    // own, or a view that doesn't stand two levels below "Content".
    if (!hasSlider || SettingsDialogPresentation::HasPage("settings_controls") || !content || content->name != "Content") {
        settingsRowPlacementDone = true;
        return;
    }
    Ref<Object> row = content->FindChild(active == ControlType::ScreenRelativeDrag ? drag : momentum);
    Ref<Object> scroll = content->Parent() ? content->Parent()->Parent() : nullptr;
    Ref<Object> home = scroll && scroll->name == "ContentScroll" ? scroll->Parent() : nullptr;
    if (!row || !home || !RectTransform::Of(*home)) return;   // not yet
    settingsRowPlacementDone = true;
    // Removes rows pinned earlier, under either name. It counts down because destroying a child
    // moves up those behind it.
    for (int i = home->ChildCount(); i-- > 0;) {
        if (home->Child(i)->name == drag || home->Child(i)->name == momentum) DestroyNow(home->Child(i));
    }
    row->SetParent(home, false);
    // Directly after the scroll area and outside it, so the row doesn't scroll away with the list.
    row->SetSiblingIndex(scroll->SiblingIndex() + 1);
    pinnedSettingsRow = row;
    // No width comes within 1 of this, so the first ResizePinnedSettingsRow is sure to measure.
    lastPinnedLabelWidth = -1;
    if (Ref<LayoutElement> element = row->Get<LayoutElement>()) {
        pinnedRowBaseHeight = std::max(element->Preferred().y, element->Minimum().y);
        element->SetPreferred(Axis::Y, pinnedRowBaseHeight);
        element->SetMinimum(Axis::Y, pinnedRowBaseHeight);
    }
    RectTransform& list = *RectTransform::Of(*content);
    // The list is measured again without the row, and the scroll area shrinks to fit it: with a
    // minimum of 200 and a preferred 600, a list of 450 gives 450 and one of 150 gives 200. Its
    // parent is laid out last, with the new heights.
    Layout::Rebuild(&list);
    if (Ref<LayoutElement> element = scroll->Get<LayoutElement>()) {
        element->SetPreferred(Axis::Y, std::max(element->Minimum().y, std::min(element->Preferred().y, Layout::Preferred(list, Axis::Y))));
    }
    Layout::Rebuild(RectTransform::Of(*home));
}

// A label that needs more lines makes its row higher.
void ControlsChoiceView::ResizePinnedSettingsRow() {
    Ref<Object> place = pinnedSettingsRow->FindChild("Labels/Label");
    Ref<Label> label = place ? place->Get<Label>() : nullptr;
    Ref<LayoutElement> element = pinnedSettingsRow->Get<LayoutElement>();
    if (!label || !element) return;
    float width = label->Rectangle().Size().x;
    // Runs each frame, so it goes on only when the width has changed by at least 1; otherwise the
    // text would be measured all the time.
    if (std::abs(width - lastPinnedLabelWidth) < 1) return;
    lastPinnedLabelWidth = width;
    // The 12 units are room around the text, and the row doesn't get lower than it was when
    // pinned: from a base of 60, a text of 70 gives 82, while one of 40 leaves 60.
    float height = std::max(pinnedRowBaseHeight, label->PreferredHeight(std::max(width, 1.0f)) + 12);
    if (std::abs(height - element->Preferred().y) < 1) return;
    element->SetPreferred(Axis::Y, height);
    element->SetMinimum(Axis::Y, height);
    // The parent is laid out, not just the row, because what lies beside it has to make room.
    Layout::Rebuild(RectTransform::Of(*pinnedSettingsRow->Parent()));
}
