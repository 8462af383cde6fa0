/*
 * Fills the records that describe a dialog. Each factory returns a new shared spec with the fields
 * of one kind set and the rest at the header's defaults. Sections start in the local Section
 * helper, and several factories bring limits, indices, weights and heights into range before
 * storing them. The button setters return the button itself, so they chain. The rules at the end
 * change an existing request in place, switching off the ways out that aren't buttons.
 */
#include "game/dialogs/data/DialogRequest.h"

#include "engine/data/Text.h"
#include "engine/render/Sprite.h"

// Two requests made without an id both end up as "dialog", so give them ids of their own where the
// id has to tell them apart, as in RefreshCurrent or the events.
DialogRequest::DialogRequest(const std::string& id) : Id(IsBlank(id) ? "dialog" : id) {}
DialogGroupRequest::DialogGroupRequest(const std::string& id) : Id(IsBlank(id) ? "dialog_group" : id) {}

// --- Buttons

Shared<DialogButtonSpec> DialogButtonSpec::Create(const std::string& id, const std::string& label) {
    // Until a setter or the caller changes it, the button has the Primary style, can be pressed
    // and closes its dialog on a click.
    auto button = Shared<DialogButtonSpec>::New();
    button->Id = id;
    button->Label = label;
    return button;
}

DialogButtonSpec& DialogButtonSpec::WithStyle(DialogButtonStyle style) {
    Style = style;
    return *this;
}
DialogButtonSpec& DialogButtonSpec::WhenClicked(DialogCallback<> onClick) {
    // A second call replaces the earlier callback instead of adding to it. OnClickAsync is a
    // separate field and stays as it was.
    OnClick = std::move(onClick);
    return *this;
}
DialogButtonSpec& DialogButtonSpec::WithSecondaryLabel(const std::string& label, ::SecondaryLabelPosition position) {
    SecondaryLabel = label;
    SecondaryLabelPosition = position;
    return *this;
}
DialogButtonSpec& DialogButtonSpec::WithIcon(Ref<Sprite> icon, DialogButtonIconPosition position) {
    Icon = icon;
    // The position parameter defaults to Left, so without this check a button with no icon would
    // still claim a side for one. Passing a null icon also undoes an earlier WithIcon.
    IconPosition = icon ? position : DialogButtonIconPosition::None;
    return *this;
}
DialogButtonSpec& DialogButtonSpec::WithContentLayout(DialogButtonContentLayout layout) {
    ContentLayout = layout;
    return *this;
}

// --- Items of a column

Shared<DialogSplitItemSpec> DialogSplitItemSpec::TextItem(const std::string& text, DialogSplitTextAlignment alignment) {
    // Type isn't set because a new item is already a Text one; changing that default in the header
    // would break this factory.
    auto item = Shared<DialogSplitItemSpec>::New();
    item->Text = text;
    item->TextAlignment = alignment;
    return item;
}
Shared<DialogSplitItemSpec> DialogSplitItemSpec::ImageItem(Ref<Sprite> image, const std::string& caption,
                                                           float height) {
    auto item = Shared<DialogSplitItemSpec>::New();
    item->Type = DialogSplitItemType::Image;
    item->Image = image;
    item->Caption = caption;
    // Stored as given, without the lower bound that PrefabItem puts on its height.
    item->ImageHeight = height;
    return item;
}
Shared<DialogSplitItemSpec> DialogSplitItemSpec::PrefabItem(Ref<Object> prefab, float height,
                                                            DialogCallback<Ref<Object>> onInstantiated) {
    auto item = Shared<DialogSplitItemSpec>::New();
    item->Type = DialogSplitItemType::Prefab;
    item->Prefab = prefab;
    // Negative heights end as 0, which is also the default: -5 becomes 0, while 80 stays 80.
    item->PrefabHeight = std::max(height, 0.0f);
    item->OnPrefabInstantiated = std::move(onInstantiated);
    return item;
}

// --- Sections

namespace {

// Common start of the sections below. Kinds without a control, such as text, images and prefabs,
// pass neither id nor label, so both stay empty and can't be used to find the section.
Shared<DialogSectionSpec> Section(DialogSectionType type, const std::string& id = "", const std::string& label = "") {
    auto section = Shared<DialogSectionSpec>::New();
    section->Type = type;
    section->Id = id;
    section->Label = label;
    return section;
}

}

Shared<DialogSectionSpec> DialogSectionSpec::TextSection(const std::string& text) {
    auto section = Section(DialogSectionType::Text);
    section->Text = text;
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::ImageSection(Ref<Sprite> image, const std::string& caption, float height) {
    auto section = Section(DialogSectionType::Image);
    section->Image = image;
    section->Caption = caption;
    section->ImageHeight = height;
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::PrefabSection(Ref<Object> prefab, float height,
                                                           DialogCallback<Ref<Object>> onInstantiated) {
    auto section = Section(DialogSectionType::Prefab);
    section->Prefab = prefab;
    // The same lower bound as for a prefab in a split column: nothing below 0 is stored.
    section->PrefabHeight = std::max(height, 0.0f);
    section->OnPrefabInstantiated = std::move(onInstantiated);
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::ComparisonSection(const std::string& leftTitle,
                                                               const std::string& leftText,
                                                               const std::string& rightTitle,
                                                               const std::string& rightText, Ref<Sprite> leftIcon,
                                                               Ref<Sprite> rightIcon) {
    // A plain comparison is a choice with no highlight and no buttons, so both share one section
    // type and one place that copies the columns. The braces follow the field order of
    // DialogComparisonColumnData: title, text, icon, highlight, button. A field inserted in
    // between there has to be inserted here too.
    return ComparisonChoiceSection({leftTitle, leftText, leftIcon, false, {}},
                                   {rightTitle, rightText, rightIcon, false, {}});
}

Shared<DialogSectionSpec> DialogSectionSpec::ComparisonChoiceSection(const DialogComparisonColumnData& left,
                                                                     const DialogComparisonColumnData& right) {
    auto section = Section(DialogSectionType::Comparison);
    section->LeftTitle = left.Title;
    section->LeftText = left.Text;
    section->LeftIcon = left.Icon;
    section->HighlightLeft = left.Highlighted;
    section->LeftButton = left.Button;
    section->RightTitle = right.Title;
    section->RightText = right.Text;
    section->RightIcon = right.Icon;
    section->HighlightRight = right.Highlighted;
    section->RightButton = right.Button;
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::SliderSection(const std::string& id, const std::string& label, float value,
                                                           DialogCallback<float> onChanged, float min, float max,
                                                           bool wholeNumbers) {
    auto section = Section(DialogSectionType::Slider, id, label);
    // The limits may come in either order. They are sorted before the value is clamped, since
    // clamping needs a lower bound that isn't above the upper one. With min 10, max 0 and value
    // 12, the range becomes 0 to 10 and the value 10.
    section->SliderMin = std::min(min, max);
    section->SliderMax = std::max(min, max);
    section->SliderValue = Clamp(value, section->SliderMin, section->SliderMax);
    // Only noted here; the starting value isn't rounded, so 2.5 is stored as 2.5 even with whole
    // numbers on.
    section->SliderWholeNumbers = wholeNumbers;
    section->OnSliderValueChanged = std::move(onChanged);
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::ToggleSection(const std::string& id, const std::string& label, bool value,
                                                           DialogCallback<bool> onChanged) {
    auto section = Section(DialogSectionType::Toggle, id, label);
    section->ToggleValue = value;
    section->OnToggleValueChanged = std::move(onChanged);
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::SelectorSection(const std::string& id, const std::string& label,
                                                             std::vector<std::string> options, int selectedIndex,
                                                             DialogCallback<int, const std::string&> onChanged,
                                                             bool wrapAround) {
    auto section = Section(DialogSectionType::Selector, id, label);
    section->SelectorOptions = std::move(options);
    // Reads the section's own list, because options has just been moved from. With three options
    // the valid indices are 0 to 2, so 7 becomes 2 and -4 becomes 0. An empty list is handled
    // apart: its last index would be -1, below the lower bound of 0, so -1 is stored to say that
    // nothing is selected. The size is cast to int before 1 is subtracted, which keeps the
    // arithmetic signed.
    section->SelectorIndex = section->SelectorOptions.empty()
                                 ? -1
                                 : Clamp(selectedIndex, 0, static_cast<int>(section->SelectorOptions.size()) - 1);
    section->SelectorWrapAround = wrapAround;
    section->OnSelectorValueChanged = std::move(onChanged);
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::SplitSection(Shared<DialogSplitColumnSpec> left,
                                                          Shared<DialogSplitColumnSpec> right, float leftWeight,
                                                          float rightWeight, float spacing,
                                                          DialogSplitAlignment alignment) {
    auto section = Section(DialogSectionType::Split);
    // A missing column becomes an empty one, so a section made here has two columns to read, even
    // when the caller gave one or none.
    section->SplitLeft = left ? left : Shared<DialogSplitColumnSpec>::New();
    section->SplitRight = right ? right : Shared<DialogSplitColumnSpec>::New();
    // The floor keeps each weight above zero, so neither column's share vanishes and the sum can
    // be divided by. Weights 0 and 1 become 0.01 and 1, which is a share of about 1% for the left
    // column.
    section->SplitLeftWeight = std::max(leftWeight, 0.01f);
    section->SplitRightWeight = std::max(rightWeight, 0.01f);
    // Not clamped like the weights, because a negative spacing has a meaning: the theme's own is
    // used.
    section->SplitSpacing = spacing;
    section->SplitAlignment = alignment;
    return section;
}

Shared<DialogSectionSpec> DialogSectionSpec::TextInputSection(
    const std::string& id, const std::string& value, const std::string& placeholder, int characterLimit,
    const std::string& hint, std::function<void(Ref<TextInput>, Ref<::Label>)> onCreated) {
    // Only the id is passed on, so the label stays empty; the placeholder and the hint carry the
    // text for the player.
    auto section = Section(DialogSectionType::TextInput, id);
    section->InputValue = value;
    section->InputPlaceholder = placeholder;
    // 0 means no limit, so a negative limit gives an unlimited field and not one that takes no
    // characters.
    section->InputCharacterLimit = std::max(characterLimit, 0);
    section->InputHint = hint;
    section->OnTextInputCreated = std::move(onCreated);
    return section;
}

// --- Required choices

void DialogRules::NoOtherWayOut(DialogBehavior& behavior) {
    // Queuing and replacing aren't touched, so a dialog with a required choice can still be closed
    // as Replaced or by code.
    behavior.CloseOnEscape = behavior.CloseOnBackdrop = false;
    // 0 means never, so the dialog can't close by itself while the player is still deciding.
    behavior.AutoCloseDelay = 0;
}

void DialogRules::RequireChoice(DialogRequest& request) {
    request.ShowCloseButton = false;
    NoOtherWayOut(*request.Behavior);
    // With this off, a request without buttons gets an "OK" button. Otherwise it could be left
    // with no way out at all, now that the others are closed.
    request.Behavior->AllowNoButtons = false;
}

void DialogRules::RequireChoiceOfCard(DialogRequest& request) {
    request.ShowCloseButton = false;
    // The card itself is marked too, which RequireChoice above doesn't do.
    request.RequireChoice = true;
    // Needed before the next line, which dereferences Behavior. A new one still allows Escape by
    // default, so the rule has to be applied to it as well.
    if (!request.Behavior) request.Behavior = Shared<DialogBehavior>::New();
    NoOtherWayOut(*request.Behavior);
}
