/*
 * Builds a dialog button from code, fills it from a spec and a theme, and runs its action when
 * clicked. Create calls Build for the child objects and then Bind, which sets colours, texts and
 * icons and connects the click to HandleClick. Binding also records the label and which parts are
 * visible, so that SetBusy can hide them and bring them back. HandleClick switches the button off
 * while an action runs, and LateUpdate notices such switches and recolours buttons with canonical
 * states. FitWidthToContent and KeepHeight adjust the layout afterwards from the bound content.
 */
#include "game/dialogs/views/DialogButtonView.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "game/dialogs/views/DialogView.h"
#include "game/dialogs/views/RoundedButtonStroke.h"

DESCRIBE(DialogButtonView)

namespace {

// Used for the row's spacing and again in FitWidthToContent, so the computed width matches the
// laid out one.
constexpr float PartSpacing = 12;   // between icons and text
constexpr int Lip = 4;              // half of what a button with a pressed picture stands out below

}

// Makes an id usable as part of an object name: "shop/buy" becomes "shop_buy", and an empty id
// becomes "button".
std::string DialogButtonView::SafeName(const std::string& value) {
    if (value.empty()) return "button";
    std::string safe = value;
    std::replace_if(
        safe.begin(), safe.end(), [](char c) { return c == '/' || c == '\\'; }, '_');
    return safe;
}

Ref<DialogButtonView> DialogButtonView::Create(Ref<Object> parent, Ref<DialogTheme> theme,
                                               Shared<DialogButtonSpec> spec, Click onClick) {
    Ref<Object> root = DialogView::CreateUIObject<Button, LayoutElement, DialogButtonView, RowLayout>(
        "Button_" + SafeName(spec->Id), parent);
    Ref<DialogButtonView> view = root->Get<DialogButtonView>();
    // Build has to come first, since Bind writes to the objects it creates.
    view->Build(*theme);
    view->Bind(*theme, std::move(spec), std::move(onClick));
    return view;
}

// --- Its objects

void DialogButtonView::Build(const DialogTheme& theme) {
    button = object->Get<Button>();
    background = DialogView::CreateUIObject<Picture, LayoutElement>("Background", object)->Get<Picture>();
    // Otherwise the background would take a place in the row beside the icons and the text.
    background->object->Get<LayoutElement>()->SetIgnoresLayout(true);
    // Negative insets push the edges outwards: an extra width of 20 gives 10 on either side.
    // Values below 0 count as 0.
    float wider = std::max(0.0f, theme.ButtonExtraWidth) / 2;
    background->Rectangle().Stretch(-wider, 0, -wider, 0);
    if (theme.DepthSprite && theme.ButtonDepthEnabled) {
        DialogView::DecorativeSurface("Depth", object, theme.DepthSprite, theme.DepthColor, -5)
            ->object->SetSiblingIndex(0);
    }
    // The tints set in ColorStates act on this picture.
    button->SetTarget(background);

    layoutElement = object->Get<LayoutElement>();
    layoutElement->SetMinimum(Axis::Y, std::max(theme.ButtonMinHeight, theme.MinimumTouchTarget));
    // With a maximum the button asks for exactly that width and doesn't grow; without one it takes
    // its share of the row.
    if (theme.ButtonMaxWidth > 0) {
        layoutElement->SetPreferred(Axis::X, theme.ButtonMaxWidth);
        layoutElement->SetFlexible(Axis::X, 0);
    } else {
        layoutElement->SetFlexible(Axis::X, 1);
    }
    Ref<RowLayout> row = object->Get<RowLayout>();
    int across = RoundToInt(theme.ButtonHorizontalPadding), along = RoundToInt(theme.ButtonVerticalPadding);
    row->SetPadding({across, across, along, along});
    row->SetSpacing(PartSpacing);
    row->SetChildAlignment(Alignment::Center);

    // Icons aren't pointer targets, so they don't take clicks meant for the button. The size given
    // here is provisional, as ApplyIcon sets it again for an icon that is shown.
    auto icon = [&](const char* name, Ref<Object> parent) {
        Ref<Picture> picture = DialogView::CreateUIObject<Picture, LayoutElement>(name, parent)->Get<Picture>();
        picture->pointerTarget = false;
        ConfigureIconLayout(picture->object, {theme.ButtonIconSize, theme.ButtonIconSize});
        return picture;
    };
    leftIcon = icon("IconLeft", object);
    Ref<Object> text = DialogView::CreateUIObject<ColumnLayout, LayoutElement>("Text", object);
    // The text column takes the width that the icons leave, and with a minimum of 0 it can shrink
    // below its texts' own width.
    text->Get<LayoutElement>()->SetFlexible(Axis::X, 1);
    text->Get<LayoutElement>()->SetMinimum(Axis::X, 0);
    Ref<ColumnLayout> column = text->Get<ColumnLayout>();
    column->SetSpacing(2);
    column->SetChildAlignment(Alignment::Center);
    column->SetExpands(true, false);

    const Ref<Material>& material = theme.ButtonDisplayMaterial ? theme.ButtonDisplayMaterial : theme.DisplayMaterial;
    label = DialogView::CreateText("Label", text, theme.Font, theme.ButtonFontSize, Color::White, Alignment::Center);
    label->SetUpperCase(true);
    if (material) label->SetMaterial(material);
    secondaryRowObject = DialogView::CreateUIObject<RowLayout, LayoutElement>("SecondaryRow", text);
    secondaryRowObject->Get<LayoutElement>()->SetFlexible(Axis::X, 1);
    secondaryRowObject->Get<LayoutElement>()->SetMinimum(Axis::X, 0);
    secondaryRowObject->Get<RowLayout>()->SetSpacing(8);
    secondaryRowObject->Get<RowLayout>()->SetChildAlignment(Alignment::Center);
    secondaryIcon = icon("SecondaryIcon", secondaryRowObject);
    secondaryLabel = DialogView::CreateText("Secondary", secondaryRowObject, theme.Font, theme.ButtonSecondaryFontSize,
                                            Color::White, Alignment::Center);
    if (theme.ButtonDisplayMaterial) secondaryLabel->SetMaterial(theme.ButtonDisplayMaterial);
    rightIcon = icon("IconRight", object);
}

void DialogButtonView::ConfigureIconLayout(const Ref<Object>& icon, Vector2 size) {
    icon->Get<LayoutElement>()->Fix(size);
}

// --- One spec

Color DialogButtonView::RelativeTint(Color value, Color normal) {
    // Gives the tint that turns normal into value when the two are multiplied: for a value of 0.5
    // on a normal of 0.8 it is 0.625. A value brighter than normal gives more than 1, such as 0.6
    // / 0.5 = 1.2. The floor of 0.001 prevents a division by zero for black or fully transparent
    // colours.
    auto part = [](float value, float normal) { return value / std::max(normal, 0.001f); };
    return {part(value.r, normal.r), part(value.g, normal.g), part(value.b, normal.b), part(value.a, normal.a)};
}

// Expects visualStyle to be set and base to be the colour of the state the button is in now. Bind
// and LateUpdate pass NormalColor or DisabledColor.
void DialogButtonView::ColorStates(Color base) {
    const DialogButtonStyleDefinition& style = *visualStyle;
    bool canonical = style.UseCanonicalStates;
    // With canonical states the picture carries base itself, so the tint of the current state
    // comes out as 1: a disabled alpha of 0.4 over a base of 0.4 doesn't fade twice.
    background->SetColor(canonical ? base : Color::White);
    auto tint = [&](Color color) { return canonical ? RelativeTint(color, base) : color; };
    ControlColors colors = button->Colors();
    colors.normal = tint(style.NormalColor);
    colors.highlighted = tint(style.HighlightedColor);
    colors.pressed = tint(style.PressedColor);
    colors.selected = tint(canonical ? style.SelectedColor : style.HighlightedColor);
    colors.disabled = tint(style.DisabledColor);
    colors.multiplier = 1;
    button->SetColors(colors);
}

void DialogButtonView::Bind(DialogTheme& theme, Shared<DialogButtonSpec> spec, Click onClick) {
    clicked = false;
    // Must be set before ColorStates, BindTexts and BindIcons, which all read it.
    visualStyle = theme.GetButtonStyle(spec->Style);
    const DialogButtonStyleDefinition& style = *visualStyle;
    background->SetSprite(style.BackgroundSprite);
    background->SetMode(style.BackgroundSprite ? Picture::Mode::Sliced : Picture::Mode::Simple);
    // Moves the content up by 4 and keeps the total height: paddings of 14 and 14 become 10 and
    // 18. It starts from the padding Build has set, so it counts on one Bind per button.
    if (style.PressedSprite) {
        Padding padding = object->Get<RowLayout>()->GetPadding();
        object->Get<RowLayout>()->SetPadding({padding.left, padding.right, padding.top - Lip, padding.bottom + Lip});
    }
    button->pressedPicture = style.PressedSprite;
    button->offPicture = style.DisabledSprite;
    button->SetInteractable(spec->Interactable);
    ColorStates(spec->Interactable ? style.NormalColor : style.DisabledColor);
    // Read back from the button so that LateUpdate doesn't take the first state for a change.
    lastInteractable = button->Interactable();
    if (style.UseCanonicalStates && style.StrokeWidth > 0) {
        Ref<RoundedButtonStroke> stroke = RoundedButtonStroke::Create(background->object);
        stroke->Configure(style.StrokeColor, style.StrokeWidth, style.StrokeRadius);
        stroke->SetEnabled(spec->Interactable);
    }
    BindTexts(theme, *spec);
    BindIcons(theme, *spec);
    // Clearing the handlers first means one click starts one HandleClick. The new handler holds
    // its own copies of spec and onClick, which therefore outlive this call.
    button->clicked.RemoveAllCode();
    button->clicked.Add(this, [this, spec, onClick] { HandleClick(spec, onClick); });
}

void DialogButtonView::BindTexts(const DialogTheme& theme, const DialogButtonSpec& spec) {
    const DialogButtonStyleDefinition& style = *visualStyle;
    // Without canonical states a disabled button keeps its usual label colours.
    bool off = style.UseCanonicalStates && !spec.Interactable;
    label->SetText(spec.Label);
    label->SetAlignment(spec.AlignLabelLeft ? Alignment::Left : Alignment::Center);
    label->SetColor(off ? style.DisabledLabelColor : style.LabelColor);
    label->SetFontSize(theme.ButtonFontSize);
    if (theme.Font) label->SetFont(theme.Font);

    // Hiding the row also hides the secondary icon inside it, so an empty secondary label leaves
    // no gap.
    secondaryRowObject->SetActive(!spec.SecondaryLabel.empty());
    secondaryLabel->SetText(spec.SecondaryLabel);
    secondaryLabel->SetColor(off ? style.DisabledLabelColor : style.SecondaryLabelColor);
    secondaryLabel->SetFontSize(theme.ButtonSecondaryFontSize);
    if (theme.Font) secondaryLabel->SetFont(theme.Font);
    // The row shares its column with the label, so index 0 puts it above and 1 below.
    secondaryRowObject->SetSiblingIndex(spec.SecondaryLabelPosition == SecondaryLabelPosition::Above ? 0 : 1);
}

void DialogButtonView::BindIcons(const DialogTheme& theme, const DialogButtonSpec& spec) {
    // Stacked content moves the icon into the row of the secondary label, and so needs such a
    // label; without one the icon stays at the side.
    bool stacked = !spec.SecondaryLabel.empty() && spec.ContentLayout == DialogButtonContentLayout::StackedCentered;
    bool onRight = spec.IconPosition == DialogButtonIconPosition::Right;
    Ref<Sprite> none, left = spec.IconPosition == DialogButtonIconPosition::Left ? spec.Icon : none;
    // A trailing icon has priority on the right, even over a main icon placed there. Together with
    // a main icon on the left, both sides are filled. Neither side shows one when the content is
    // stacked.
    Ref<Sprite> right = spec.TrailingIcon ? spec.TrailingIcon : onRight ? spec.Icon : none;
    ApplyIcon(leftIcon, stacked ? none : left, spec, theme);
    ApplyIcon(rightIcon, stacked ? none : right, spec, theme);
    ApplyIcon(secondaryIcon, stacked ? spec.Icon : none, spec, theme);
    if (stacked) secondaryIcon->object->SetSiblingIndex(onRight ? 1 : 0);

    // Recorded after the texts and icons are set, because SetBusy(false) and FitWidthToContent
    // rely on these values. Anything that changes the label or the visible parts later has to
    // update them too, or the next SetBusy(false) undoes it.
    normalLabel = spec.Label;
    normalSecondaryVisible = secondaryRowObject->ActiveSelf();
    normalLeftIconVisible = leftIcon->object->ActiveSelf();
    normalRightIconVisible = rightIcon->object->ActiveSelf();
    normalSecondaryIconVisible = secondaryIcon->object->ActiveSelf();
}

void DialogButtonView::ApplyIcon(const Ref<Picture>& image, Ref<Sprite> sprite, const DialogButtonSpec& spec,
                                 const DialogTheme& theme) {
    image->object->SetActive(static_cast<bool>(sprite));
    if (!sprite) return;
    image->SetSprite(sprite);
    image->SetKeepsAspect(spec.PreserveIconAspect);
    image->SetColor(spec.UseIconTint ? spec.IconTint : visualStyle->IconColor);
    // A size shorter than about 0.1 units counts as not given, and the theme's square size is
    // used.
    ConfigureIconLayout(image->object, spec.IconSize.LengthSquared() > 0.01f
                                           ? spec.IconSize
                                           : Vector2(theme.ButtonIconSize, theme.ButtonIconSize));
}

// --- Its action

Task<> DialogButtonView::HandleClick(Shared<DialogButtonSpec> spec, Click onClick) {
    // With either option a second click is dropped while the first action runs. An async action
    // locks the button as well, through its interactable state.
    if (clicked && (spec->PreventDoubleClick || spec->ShowBusyOnClick)) co_return;
    bool takesTime = static_cast<bool>(spec->OnClickAsync);
    if (spec->PreventDoubleClick || spec->ShowBusyOnClick || takesTime) {
        clicked = true;
        button->SetInteractable(false);
    }
    if (spec->ShowBusyOnClick || takesTime) SetBusy(true, spec->BusyLabel);
    bool completed = true;
    // A failed action is logged and ends here, so the button becomes usable again even if it was
    // meant to close the dialog.
    try {
        if (onClick) co_await onClick();
    } catch (const std::exception& error) {
        Log::Exception(error, this);
        completed = false;
    }
    // One that closes its dialog stays as it is until the dialog is gone.
    if (!button || (completed && spec->CloseDialogOnClick)) co_return;
    SetBusy(false);
    clicked = false;
    // Returns to what the spec says and not simply to on, so a button bound as disabled stays
    // disabled.
    button->SetInteractable(spec->Interactable);
}

// Changes what is displayed and leaves the interactable state to the caller. An empty busy text
// shows "...", and leaving the busy state restores what BindIcons recorded.
void DialogButtonView::SetBusy(bool busy, const std::string& busyText) {
    label->SetText(!busy ? normalLabel : busyText.empty() ? "..." : busyText);
    secondaryRowObject->SetActive(!busy && normalSecondaryVisible);
    leftIcon->object->SetActive(!busy && normalLeftIconVisible);
    rightIcon->object->SetActive(!busy && normalRightIconVisible);
    secondaryIcon->object->SetActive(!busy && normalSecondaryIconVisible);
}

// Takes the wider of the two text lines and adds side icons, gaps and padding. A label of 200 with
// one icon of 42 gives 242, plus a gap of 12 and 2 * 60 + 2 * 26 of padding, so 426.
void DialogButtonView::FitWidthToContent(const DialogTheme& theme) {
    float secondary = normalSecondaryVisible ? secondaryLabel->PreferredWidth() : 0;
    // The 8 is the spacing set on the secondary row in Build.
    if (normalSecondaryVisible && normalSecondaryIconVisible) secondary += theme.ButtonIconSize + 8;
    float content = std::max(label->PreferredWidth(), secondary);
    int parts = 1;
    for (bool visible : {normalLeftIconVisible, normalRightIconVisible}) {
        if (!visible) continue;
        ++parts;
        content += theme.ButtonIconSize;
    }
    float wanted = content + static_cast<float>(parts - 1) * PartSpacing +
                   2 * std::max(0.0f, theme.SingleButtonHorizontalPadding) +
                   2 * std::max(0.0f, theme.ButtonHorizontalPadding);
    wanted = std::max(theme.MinimumTouchTarget, wanted);
    // The maximum is applied last, so it also limits a width that was raised to the touch target.
    if (theme.ButtonMaxWidth > 0) wanted = std::min(wanted, theme.ButtonMaxWidth);
    layoutElement->SetMinimum(Axis::X, theme.MinimumTouchTarget);
    layoutElement->SetPreferred(Axis::X, wanted);
    layoutElement->SetFlexible(Axis::X, 0);
}

void DialogButtonView::KeepHeight(const DialogTheme& theme) {
    float least = std::max(theme.ButtonMinHeight, theme.MinimumTouchTarget);
    // Going back to the base height before measuring keeps an earlier, larger minimum from
    // counting as needed height, so the button can shrink again.
    layoutElement->SetMinimum(Axis::Y, least);
    layoutElement->SetMinimum(Axis::Y, std::max(least, Layout::Preferred(*RectTransform::Of(*object), Axis::Y)));
}

void DialogButtonView::LateUpdate() {
    // Other styles rely on the button's own tints. Comparing with the last state keeps the
    // recolouring to frames in which it has changed.
    if (!visualStyle || !visualStyle->UseCanonicalStates || button->Interactable() == lastInteractable) return;
    lastInteractable = button->Interactable();
    ColorStates(lastInteractable ? visualStyle->NormalColor : visualStyle->DisabledColor);
    // Styles without a stroke width have no outline, hence the check.
    if (Ref<RoundedButtonStroke> stroke = background->object->GetBelow<RoundedButtonStroke>(true))
        stroke->SetEnabled(lastInteractable);
    label->SetColor(lastInteractable ? visualStyle->LabelColor : visualStyle->DisabledLabelColor);
    secondaryLabel->SetColor(lastInteractable ? visualStyle->SecondaryLabelColor : visualStyle->DisabledLabelColor);
}
