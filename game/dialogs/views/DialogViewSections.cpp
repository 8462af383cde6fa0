/*
 * Turns the sections of a dialog request into a tree of interface objects under the content root.
 * BuildSections walks the list and hands each section to the builder for its type; slider, toggle
 * and selector builders first ask CreateSettingsRow for a row and then fill the control area it
 * hands back. Colours, fonts, sprites and sizes come mainly from the theme. Handlers of those
 * three controls capture the section by value, write the new state into it, bring the display up
 * to date and then call the request's callback. In preview mode the controls still react but these
 * callbacks are left out.
 */
#include "engine/language/Language.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ObjectFile.h"
#include "engine/text/Font.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogButtonView.h"
#include "game/dialogs/views/DialogView.h"

// The body of a dialog: how each kind of section becomes interface objects. Sections are live: what the player changes
// is written back into them.

namespace {

// Children keep what they want; the row or column around them shares nothing out.
template <class Group>
void Arrange(const Ref<Object>& object, float spacing, Alignment alignment, bool expandsWidth = false,
             bool expandsHeight = false) {
    // The object must already carry the Group, since Get is used and its result is dereferenced at
    // once. Callers therefore name the layout type in CreateUIObject first.
    Ref<Group> group = object->Get<Group>();
    group->SetSpacing(spacing);
    group->SetChildAlignment(alignment);
    group->SetExpands(expandsWidth, expandsHeight);
}

// Makes a picture that is pure decoration. It is no pointer target, so a press on an icon, slider
// line or knob is left to the control that holds it. Its size is up to the caller.
Ref<Picture> AddPicture(const std::string& name, const Ref<Object>& parent, Ref<Sprite> sprite, Color color) {
    Ref<Picture> picture = DialogView::CreateUIObject<Picture>(name, parent)->Get<Picture>();
    DialogView::ApplyOptionalSprite(picture, sprite);
    picture->SetColor(color);
    picture->pointerTarget = false;
    return picture;
}

// GetOrAdd lets this serve objects built without a LayoutElement, such as labels and the pictures
// of AddPicture, and repeated calls for one object go on setting the same element.
Ref<LayoutElement> LayoutOf(const Ref<Object>& object) { return object->GetOrAdd<LayoutElement>(); }

}

// An empty value would leave a name that ends in its prefix; a text input without an Id becomes
// "TextInput_content" instead.
std::string DialogView::SafeObjectName(const std::string& value) {
    return value.empty() ? "content" : DialogButtonView::SafeName(value);
}

// A theme without a separate body font uses its general font for body texts too.
Ref<::Font> DialogView::BodyFont() const { return theme->BodyFont ? theme->BodyFont : theme->Font; }

// Looks at direct children of the content root and stops at the first active one. With no children
// any_of gives false.
bool DialogView::HasVisibleContentSections() const {
    const std::vector<Object*>& children = contentRoot->object->Children();
    return std::any_of(children.begin(), children.end(), [](const Object* child) { return child->ActiveSelf(); });
}

// Rebuilds the content from nothing, so it can run again for another request. Objects appear in
// the order of the sections, followed by the theme's hint.
void DialogView::BuildSections(const Shared<DialogRequest>& request) {
    const Ref<Object>& content = contentRoot->object;
    ClearChildren(content);
    bool hasIconText = false, hasSlider = false;
    for (const Section& section : request->Sections) {
        // Empty entries in the list are passed over and leave no gap.
        if (!section) continue;
        switch (section->Type) {
            case DialogSectionType::Text:
                // The body icon goes to the first text section alone. With an icon and two texts,
                // the first becomes an icon row and the second a plain centred text.
                if (request->BodyIcon && !hasIconText) {
                    hasIconText = true;
                    CreateIconBodyText(content, section->Text, *request);
                } else {
                    CreateBodyText(content, section->Text);
                }
                break;
            case DialogSectionType::Image:
                CreateImageSection(content, section->Image, section->Caption, section->ImageHeight);
                break;
            case DialogSectionType::Comparison:
                CreateComparisonSection(content, section);
                break;
            case DialogSectionType::Prefab:
                CreatePrefabSection(content, section->Prefab, section->PrefabHeight, section->OnPrefabInstantiated);
                break;
            case DialogSectionType::Slider:
                hasSlider = true;
                CreateSliderSection(content, section);
                break;
            case DialogSectionType::Toggle:
                CreateToggleSection(content, section);
                break;
            case DialogSectionType::Selector:
                CreateSelectorSection(content, section);
                break;
            case DialogSectionType::Split:
                CreateSplitSection(content, section);
                break;
            case DialogSectionType::TextInput:
                CreateTextInputSection(content, section);
                break;
        }
    }
    // Room for handles, which stand out above and below their line.
    int room = hasSlider ? CeilToInt(std::max(0.0f, theme->SliderMaskPadding)) : 0;
    contentLayout->SetPadding({0, 0, room, room});
    if (!theme->SettingsHint.empty()) {
        Ref<::Label> hint = CreateText("SettingsHint", content, BodyFont(), theme->SettingsHintFontSize,
                                       theme->SubtitleColor, Alignment::Center);
        hint->SetText(theme->SettingsHint);
        hint->SetMargins({0, 14, 0, 10});
    }
    // Has to come last, because it counts the children made above. The hint is one of them, so a
    // theme with a hint can keep the scroll area shown for a request without sections.
    contentScrollRect->object->SetActive(HasVisibleContentSections());
}

// --- Texts and pictures

void DialogView::CreateBodyText(const Ref<Object>& parent, const std::string& text) {
    CreateText("Text", parent, BodyFont(), theme->BodyFontSize, theme->BodyColor, Alignment::Center)->SetText(text);
}

// Puts the icon and the text side by side. The icon keeps a fixed square and the text takes the
// remaining width.
void DialogView::CreateIconBodyText(const Ref<Object>& parent, const std::string& text, const DialogRequest& request) {
    Ref<Object> row = CreateUIObject<RowLayout, LayoutElement>("AlertBody", parent);
    // An icon size below 40 is raised to 40, and the row is at least as high as the icon.
    float size = std::max(40.0f, request.BodyIconSize);
    int padding = RoundToInt(std::max(0.0f, request.BodyIconHorizontalPadding));
    LayoutOf(row)->SetMinimum(Axis::Y, size);
    row->Get<RowLayout>()->SetPadding({padding, padding, 0, 0});
    // The gap is twice the section spacing but no less than 24: a spacing of 16 gives 32, one of
    // 10 gives 24.
    Arrange<RowLayout>(row, std::max(24.0f, 2 * theme->SectionSpacing), Alignment::Left);

    Ref<Picture> icon = AddPicture("AlertIcon", row, request.BodyIcon, request.BodyIconColor);
    icon->SetKeepsAspect(true);
    LayoutOf(icon->object)->Fix({size, size});
    LayoutOf(icon->object)->SetFlexible({0, 0});
    Ref<::Label> label = CreateText("Text", row, BodyFont(), theme->BodyFontSize, theme->BodyColor, Alignment::Left);
    label->SetText(text);
    // A minimum of 0 lets the text become narrower than its longest line, and the flexible share
    // of 1 makes it take what the fixed icon leaves over.
    LayoutOf(label->object)->SetMinimum(Axis::X, 0);
    LayoutOf(label->object)->SetFlexible(Axis::X, 1);
}

// Stacks a picture and an optional caption. Split columns use it as well as whole sections, so the
// parent may be narrow.
void DialogView::CreateImageSection(const Ref<Object>& parent, Ref<Sprite> image, const std::string& caption,
                                    float wantedHeight) {
    Ref<Object> holder = CreateUIObject<ColumnLayout>("ImageSection", parent);
    Arrange<ColumnLayout>(holder, 8, Alignment::Center);
    Ref<Picture> picture = AddPicture("Image", holder, image, Color::White);
    picture->SetKeepsAspect(true);
    float height = std::max(40.0f, wantedHeight);
    LayoutOf(picture->object)->SetPreferred(Axis::Y, height);
    // The width follows from the height and the shape of the sprite: 300 by 150 at a height of 120
    // gives 240. The test keeps a missing image or a height of 0 out of the division; the
    // preferred width then stays unset.
    if (image && image->Size().y > 0)
        LayoutOf(picture->object)->SetPreferred(Axis::X, height * image->Size().x / image->Size().y);
    if (caption.empty()) return;
    CreateText("Caption", holder, theme->Font, theme->SubtitleFontSize, theme->SubtitleColor, Alignment::Center)
        ->SetText(caption);
}

// Copies a template into a holder made for it. The holder carries the layout sizes and the copy is
// stretched over it, so the template's own rectangle does not decide its place. A null template
// adds nothing, and one without a RectTransform at its root adds nothing but a warning.
void DialogView::CreatePrefabSection(const Ref<Object>& parent, Ref<Object> prefab, float height,
                                     const DialogCallback<Ref<Object>>& onInstantiated) {
    // Comes before the null test, so in preview mode reaching this builder throws whatever the
    // template is, and the exception passes up through BuildSections.
    if (previewMode) throw std::logic_error("Prefab lifecycle requires a separately audited isolated preview.");
    if (!prefab) return;
    RectTransform* source = RectTransform::Of(*prefab);
    if (!source) {
        return Log::Warning(
            "[Zorizudoz Urarodi] An object-template section needs an interface template whose root has a rectangle "
            "transform: " +
            prefab->name);
    }
    Ref<LayoutElement> element = prefab->Get<LayoutElement>();
    // Measures the template before it is copied. A preferred size above 0 wins, then a real size
    // above 1, then the absolute size delta: with no LayoutElement, a size of 0 and a delta of
    // -180 the answer is 180.
    auto sizeAlong = [&](Axis axis) {
        auto of = [axis](Vector2 size) { return axis == Axis::X ? size.x : size.y; };
        if (element && of(element->Preferred()) > 0) return of(element->Preferred());
        return of(source->Size()) > 1 ? of(source->Size()) : std::fabs(of(source->SizeDelta()));
    };
    // A height of 0 or less asks for the template's own height. If that is 1 or less, 220 is used
    // so that the section does not collapse.
    if (height <= 0) height = sizeAlong(Axis::Y) > 1 ? sizeAlong(Axis::Y) : 220;
    Ref<Object> holder = CreateUIObject<LayoutElement>("PrefabSection_" + SafeObjectName(prefab->name), parent);
    LayoutOf(holder)->SetPreferred(Axis::Y, std::max(1.0f, height));
    LayoutOf(holder)->SetMinimum(Axis::Y, 1);
    LayoutOf(holder)->SetFlexible(Axis::X, 1);
    // The width is passed on only when the template yields a usable one; otherwise the flexible
    // share set above decides it.
    if (float width = sizeAlong(Axis::X); width > 1) LayoutOf(holder)->SetPreferred(Axis::X, width);

    Ref<Object> instance = Copy(prefab, holder);
    // The copy takes the template's plain name, while the holder has the prefixed one made fit by
    // SafeObjectName.
    instance->name = prefab->name;
    // The template may be kept switched off, so the copy is switched on explicitly.
    instance->SetActive(true);
    SetStretch(instance);
    // Runs last, so the receiver gets a copy that is already named, active and stretched to its
    // holder.
    DialogCallbackUtility::Invoke(onInstantiated, instance);
}

// --- Two columns

void DialogView::CreateColumnButton(const Ref<Object>& column, const Shared<DialogButtonSpec>& spec) {
    // The spacer has to be created before the button to stand above it in the column. It can only
    // push as far as the column is taller than its contents, which is why the rows around such
    // columns expand in height.
    Ref<Object> spacer = CreateUIObject<LayoutElement>("ButtonSpacer", column);   // pushes the button down
    LayoutOf(spacer)->SetFlexible(Axis::Y, 1);
    LayoutOf(spacer)->SetMinimum(Axis::Y, 2);
    // Registering ties the finished button to its spec; the action itself is taken from ActionOf
    // and given to the button when it is created.
    RegisterActionButton(*spec, DialogButtonView::Create(column, theme, spec, ActionOf(spec)));
}

// Builds two columns of equal standing; highlighting changes nothing but the background colour of
// a column.
void DialogView::CreateComparisonSection(const Ref<Object>& parent, const Section& section) {
    Ref<Object> row = CreateUIObject<RowLayout>("Comparison", parent);
    // One button is enough to stretch both columns. The side without a button then stays as tall
    // as its neighbour, and two buttons line up at the bottom even when the texts differ in
    // length.
    bool hasButton = section->LeftButton || section->RightButton;
    Arrange<RowLayout>(row, theme->ComparisonSpacing, Alignment::Top, true, hasButton);
    CreateComparisonColumn(row, section->LeftTitle, section->LeftText, section->LeftIcon, section->HighlightLeft,
                           section->LeftButton, hasButton);
    CreateComparisonColumn(row, section->RightTitle, section->RightText, section->RightIcon, section->HighlightRight,
                           section->RightButton, hasButton);
}

void DialogView::CreateComparisonColumn(const Ref<Object>& parent, const std::string& heading, const std::string& body,
                                        Ref<Sprite> icon, bool highlighted, const Shared<DialogButtonSpec>& buttonSpec,
                                        bool alignButtonToBottom) {
    Ref<Object> column = CreateUIObject<Picture, ColumnLayout, LayoutElement>("Column", parent);
    ApplyOptionalSprite(column->Get<Picture>(),
                        theme->SplitColumnSprite);   // no sharp corners where the theme has a picture
    column->Get<Picture>()->SetColor(highlighted ? theme->ComparisonHighlight : theme->ComparisonBackground);
    // Both columns get the same share of the spare width, but their preferred width is left to
    // their contents, unlike in CreateSplitColumn.
    LayoutOf(column)->SetFlexible(Axis::X, 1);
    if (alignButtonToBottom) LayoutOf(column)->SetFlexible(Axis::Y, 1);
    column->Get<ColumnLayout>()->SetPadding(Padding(18));
    Arrange<ColumnLayout>(column, 10, Alignment::Top, true);
    if (icon) {
        Ref<Picture> picture = AddPicture("Icon", column, icon, Color::White);
        picture->SetKeepsAspect(true);
        LayoutOf(picture->object)->SetPreferred(Axis::Y, 56);
    }
    if (!heading.empty()) {
        Ref<::Label> title =
            CreateText("Heading", column, theme->Font, theme->BodyFontSize, theme->TitleColor, Alignment::Center);
        title->SetBold(true);
        title->SetUpperCase(theme->TitleUpperCase);
        title->SetText(heading);
    }
    CreateText("Body", column, theme->Font, theme->SubtitleFontSize, theme->BodyColor, Alignment::Center)
        ->SetText(body);
    if (buttonSpec) CreateColumnButton(column, buttonSpec);
}

// A negative spacing in the section means the theme's value; 0 is a real choice and puts the
// columns edge to edge.
void DialogView::CreateSplitSection(const Ref<Object>& parent, const Section& section) {
    Ref<Object> row = CreateUIObject<RowLayout, LayoutElement>("Split", parent);
    Arrange<RowLayout>(row, section->SplitSpacing >= 0 ? section->SplitSpacing : theme->SplitSpacing, Alignment::Top,
                       true, true);
    LayoutOf(row)->SetFlexible(Axis::X, 1);
    CreateSplitColumn(row, section->SplitLeft, section->SplitLeftWeight, section->SplitAlignment, "Left");
    CreateSplitColumn(row, section->SplitRight, section->SplitRightWeight, section->SplitAlignment, "Right");
}

// Fills one weighted column with the items of its spec, in order, and puts the button last.
void DialogView::CreateSplitColumn(const Ref<Object>& parent, const Shared<DialogSplitColumnSpec>& spec,
                                   float widthWeight, DialogSplitAlignment alignment, const std::string& name) {
    Ref<Object> column = CreateUIObject<Picture, ColumnLayout, LayoutElement>("Split" + name, parent);
    Ref<Picture> surface = column->Get<Picture>();
    ApplyOptionalSprite(surface, theme->SplitColumnSprite);
    surface->SetColor(theme->SplitColumnColor);
    surface->pointerTarget = false;
    // A weight of 0 or less is raised to 0.01, so the column keeps a sliver of the width. With
    // weights 2 and 1, a row of 630 and a spacing of 30, the remaining 600 split into 400 and 200.
    LayoutOf(column)->SetFlexible({std::max(0.01f, widthWeight), 1});
    LayoutOf(column)->SetMinimum(Axis::X, 0);
    LayoutOf(column)->SetPreferred(Axis::X, 0);   // the weights alone share the width
    column->Get<ColumnLayout>()->SetPadding(Padding(RoundToInt(std::max(0.0f, theme->SplitColumnPadding))));
    Arrange<ColumnLayout>(column, std::max(0.0f, 0.55f * theme->SectionSpacing),
                          alignment == DialogSplitAlignment::Center ? Alignment::Center : Alignment::Top, true);
    // Leaves after the empty column is in place, so the other side keeps its share of the width
    // instead of spreading over the row.
    if (!spec) return;
    for (const Shared<DialogSplitItemSpec>& item : spec->Items) {
        if (!item) continue;
        if (item->Type == DialogSplitItemType::Prefab) {
            CreatePrefabSection(column, item->Prefab, item->PrefabHeight, item->OnPrefabInstantiated);
        } else if (item->Type == DialogSplitItemType::Image) {
            CreateImageSection(column, item->Image, item->Caption, item->ImageHeight);
        } else {
            // Types other than prefab and image are treated as text, and alignments other than
            // left and right as centre.
            Alignment at = item->TextAlignment == DialogSplitTextAlignment::Left    ? Alignment::Left
                           : item->TextAlignment == DialogSplitTextAlignment::Right ? Alignment::Right
                                                                                    : Alignment::Center;
            CreateText("Text", column, theme->Font, theme->BodyFontSize, theme->BodyColor, at)->SetText(item->Text);
        }
    }
    if (spec->Button) CreateColumnButton(column, spec->Button);
}

// --- Rows of settings: a name on the left, its control on the right

Ref<Object> DialogView::CreateSettingsRow(const Ref<Object>& parent, const DialogSectionSpec& section,
                                          const std::string& name, Ref<Object>& controlRoot) {
    // The Id tells rows of one kind apart: a slider with the Id "volume" gets "SliderRow_volume".
    std::string rowName = section.Id.empty() ? name : name + "_" + section.Id;
    if (theme->SettingsRowSprite) return CreateStyledSettingsRow(parent, section, rowName, controlRoot);
    Ref<Object> row = CreateUIObject<RowLayout, LayoutElement>(rowName, parent);
    // The row never gets lower than the touch target, even if the theme asks for less.
    LayoutOf(row)->SetMinimum(Axis::Y, std::max(theme->SettingsRowMinHeight, theme->MinimumTouchTarget));
    Arrange<RowLayout>(row, theme->SectionSpacing, Alignment::Center);

    bool named = !section.Label.empty();
    Ref<::Label> label = CreateText("Label", row, theme->Font, theme->BodyFontSize, theme->BodyColor, Alignment::Left);
    label->SetText(section.Label);
    LayoutOf(label->object)->SetFlexible(Axis::X, 1);
    LayoutOf(label->object)->SetMinimum(Axis::X, named ? 40 : 0);
    // Without a label the text object is switched off, and below the control area becomes flexible
    // and centred, so the control has the row to itself.
    label->object->SetActive(named);

    controlRoot = CreateUIObject<RowLayout, LayoutElement>("Control", row);
    LayoutOf(controlRoot)->SetPreferred(Axis::X, theme->SettingsControlWidth);
    // Taking the smaller number keeps the minimum from exceeding the preferred width: a control
    // width of 90 gives a minimum of 90, one of 300 gives 120.
    LayoutOf(controlRoot)->SetMinimum(Axis::X, std::min(theme->SettingsControlWidth, 120.0f));
    LayoutOf(controlRoot)->SetFlexible(Axis::X, named ? 0 : 1);
    Arrange<RowLayout>(controlRoot, 0, named ? Alignment::Right : Alignment::Center);
    return row;
}

// The variant with a surface picture, an optional icon and a description under the label. The
// caller has already put the Id into the name.
Ref<Object> DialogView::CreateStyledSettingsRow(const Ref<Object>& parent, const DialogSectionSpec& section,
                                                const std::string& name, Ref<Object>& controlRoot) {
    Ref<Object> row = CreateUIObject<Picture, RowLayout, LayoutElement>(name, parent);
    Ref<Picture> surface = row->Get<Picture>();
    ApplyOptionalSprite(surface, theme->SettingsRowSprite);
    surface->SetColor(theme->SettingsRowColor);
    surface->pointerTarget = false;
    // The tallest demand wins. With a row height of 72, a touch target of 48 and 104 for described
    // rows, a row is 104 high with a description and 72 without.
    float height = std::max({theme->SettingsRowMinHeight, theme->MinimumTouchTarget,
                             section.Description.empty() ? 0 : theme->SettingsDescriptionRowMinHeight});
    LayoutOf(row)->SetMinimum(Axis::Y, height);
    int across = RoundToInt(theme->SettingsRowPadding.x), along = RoundToInt(theme->SettingsRowPadding.y);
    row->Get<RowLayout>()->SetPadding({across, across, along, along});
    // A row spacing of 0 or less in the theme means that none was set, and the general section
    // spacing is used.
    Arrange<RowLayout>(row, theme->SettingsRowSpacing > 0 ? theme->SettingsRowSpacing : theme->SectionSpacing,
                       Alignment::Left);

    if (section.RowIcon) {
        Ref<Picture> icon = AddPicture("Icon", row, section.RowIcon, theme->BodyColor);
        LayoutOf(icon->object)->Fix({theme->SettingsIconSize, theme->SettingsIconSize});
    }
    // The two texts share a column that takes the spare width, which holds the control at the far
    // side of the row.
    Ref<Object> labels = CreateUIObject<ColumnLayout, LayoutElement>("Labels", row);
    LayoutOf(labels)->SetFlexible(Axis::X, 1);
    Arrange<ColumnLayout>(labels, 4, Alignment::Left, true);
    Ref<::Label> label =
        CreateText("Label", labels, theme->Font,
                   theme->SettingsLabelFontSize > 0 ? theme->SettingsLabelFontSize : theme->BodyFontSize,
                   theme->BodyColor, Alignment::Left);
    label->SetText(section.Label);
    if (theme->DisplayMaterial) label->SetMaterial(theme->DisplayMaterial);
    if (!section.Description.empty()) {
        CreateText("Description", labels, BodyFont(), theme->SettingsDescriptionFontSize, theme->BodyColor,
                   Alignment::Left)
            ->SetText(section.Description);
    }

    controlRoot = CreateUIObject<RowLayout, LayoutElement>("Control", row);
    LayoutOf(controlRoot)->SetPreferred(Axis::X, theme->SettingsControlWidth);
    LayoutOf(controlRoot)->SetMinimum(Axis::X, std::min(theme->SettingsControlWidth, 120.0f));
    // Holds for a selector with neither label nor description. The labels are then hidden and the
    // control area spreads out. Sliders and toggles without texts keep the empty column, so their
    // controls stay in line with those of other rows.
    bool alone = section.Type == DialogSectionType::Selector && section.Label.empty() && section.Description.empty();
    labels->SetActive(!alone);
    LayoutOf(controlRoot)->SetFlexible(Axis::X, alone ? 1 : 0);
    Arrange<RowLayout>(controlRoot, 0, Alignment::Right);
    return row;
}

// Builds the slider from an invisible root, two lines, and a handle whose touch area is separate
// from its visible picture. The root reacts along its full height, not just on the thin line.
void DialogView::CreateSliderSection(const Ref<Object>& parent, const Section& section) {
    Ref<Object> controlRoot;
    CreateSettingsRow(parent, *section, "SliderRow", controlRoot);
    Ref<Object> root = CreateUIObject<Picture, Slider, LayoutElement>("Slider", controlRoot);
    root->Get<Picture>()->SetAlpha(0);   // a click beside the handle brings it there
    float touch = std::max({theme->SliderHandleSize, theme->SliderHandleTouchSize, theme->MinimumTouchTarget});
    // Plain rows let the slider use three quarters of the row height if that is more than the
    // touch size: 48 and a row of 80 give 60. Styled rows keep to the touch size.
    float height = theme->SettingsRowSprite ? touch : std::max(touch, 0.75f * theme->SettingsRowMinHeight);
    LayoutOf(root)->SetPreferred({theme->SettingsControlWidth, height});
    LayoutOf(root)->SetMinimum(Axis::Y, height);
    LayoutOf(root)->SetFlexible(Axis::X, 1);

    // Lines and slide area are both drawn in by half a handle at the ends. The centre of the
    // handle then runs exactly along the line, and its picture does not stick out at the lowest or
    // highest value.
    float half = theme->SliderHandleSize / 2, track = theme->SliderTrackHeight / 2;
    auto line = [&](const Ref<Object>& part) {
        RectTransform* rect = RectTransform::Of(*part);
        rect->SetAnchors({0, 0.5f}, {1, 0.5f});
        rect->SetOffsets({half, -track}, {-half, track});
    };
    line(AddPicture("Background", root, theme->SliderTrackSprite, theme->SliderTrackColor)->object);
    Ref<Object> fillArea = CreateUIObject<>("Fill Area", root);
    line(fillArea);
    Ref<Picture> fill = AddPicture("Fill", fillArea, theme->SliderFillSprite, theme->SliderFillColor);
    SetStretch(fill->object);
    Ref<Object> slideArea = CreateUIObject<>("Handle Slide Area", root);
    RectTransform::Of(*slideArea)->Stretch(half, 0, half, 0);
    Ref<Picture> handle = CreateUIObject<Picture>("Handle", slideArea)->Get<Picture>();   // an invisible touch area
    handle->SetAlpha(0);
    // The touch area may be larger than the picture: a handle of 30 with a touch target of 48 can
    // be caught within 48, while the picture placed inside stays 30.
    handle->Rectangle().SetSizeDelta({touch, touch});
    Ref<Picture> visual = AddPicture("Visual", handle->object, theme->SliderHandleSprite, theme->SliderHandleColor);
    visual->Rectangle().SetSizeDelta({theme->SliderHandleSize, theme->SliderHandleSize});

    Ref<Slider> slider = root->Get<Slider>();
    slider->SetTarget(handle);
    slider->SetParts(RectTransform::Of(*fill->object), RectTransform::Of(*handle->object));
    // Range and whole numbers are set before the value, so the value meets the limits that belong
    // to it.
    slider->SetRange(section->SliderMin, section->SliderMax);
    slider->SetWholeNumbers(section->SliderWholeNumbers);
    // With an empty or reversed range there is nothing to choose, so the slider is shown but
    // cannot be moved.
    slider->SetInteractable(section->SliderMin < section->SliderMax);
    slider->SetQuietly(section->SliderValue);

    // Without a format of its own the value is read as a fraction: 0.756 becomes "76%". The first
    // text and later changes share this function, so they look alike.
    auto format = [](const DialogSectionSpec& spec, float value) {
        if (!spec.SliderValueFormat.empty()) return FormatNumber(value, spec.SliderValueFormat);
        return std::to_string(RoundToInt(value * 100)) + "%";
    };
    Ref<::Label> percentage;
    if (theme->ShowSliderPercentage) {
        controlRoot->Get<RowLayout>()->SetSpacing(18);
        percentage =
            CreateText("Percentage", controlRoot, theme->Font, theme->BodyFontSize, theme->BodyColor, Alignment::Right);
        // Minimum and preferred width are equal, so the slider does not change its length as the
        // number gains or loses digits. A font size of 30 reserves 84.
        LayoutOf(percentage->object)->SetMinimum(Axis::X, 2.8f * theme->BodyFontSize);
        LayoutOf(percentage->object)->SetPreferred(Axis::X, 2.8f * theme->BodyFontSize);
        percentage->SetWrap(false);
        if (theme->DisplayMaterial) percentage->SetMaterial(theme->DisplayMaterial);
        // Shows what the slider holds after its range and whole number settings, not the raw
        // number of the section.
        percentage->SetText(format(*section, slider->Value()));
    }
    // Added after the starting value is set, so building the row does not reach the callback. The
    // section is written first, so a callback that reads it finds the new value. The label is null
    // when the theme shows no percentage.
    slider->changed.Add(this, [this, section, percentage, format](float value) {
        section->SliderValue = value;
        if (percentage) percentage->SetText(format(*section, value));
        if (!previewMode) DialogCallbackUtility::Invoke(section->OnSliderValueChanged, value);
    });
}

// Builds a switch with a sliding knob or a square box with a mark, depending on the theme's sizes.
// Both use the same indicator picture.
void DialogView::CreateToggleSection(const Ref<Object>& parent, const Section& section) {
    Ref<Object> controlRoot;
    CreateSettingsRow(parent, *section, "ToggleRow", controlRoot);
    float side = std::max(theme->ToggleSize, theme->MinimumTouchTarget), width = std::max(side, theme->ToggleWidth);
    // A switch needs a width beyond its height. Size 40, touch target 48 and width 90 give a side
    // of 48 and a switch; a width of 48 or less gives a box.
    bool isSwitch = side < theme->ToggleWidth;   // else a box with a mark
    Ref<Object> root = CreateUIObject<Toggle, Picture, LayoutElement>("Toggle", controlRoot);
    LayoutOf(root)->Fix({width, side});
    if (isSwitch) {
        // Replaces the widths set by CreateSettingsRow, so the control area shrinks to the switch
        // and the label gains the room.
        LayoutOf(controlRoot)->SetPreferred(Axis::X, width);
        LayoutOf(controlRoot)->SetMinimum(Axis::X, width);
        LayoutOf(controlRoot)->SetFlexible(Axis::X, 0);
    }
    Ref<Picture> background = root->Get<Picture>();
    Ref<Toggle> toggle = root->Get<Toggle>();
    toggle->SetTarget(background);

    Ref<Picture> indicator = AddPicture("Indicator", root, theme->ToggleIndicatorSprite, theme->ToggleIndicatorColor);
    // The indicator scale works in two ways. For a box, 0.6 leaves an inset of 0.2 on each side,
    // so the mark spans 0.2 to 0.8; for a switch it scales the knob from the toggle size.
    float inset = (1 - Clamp01(theme->ToggleIndicatorScale)) / 2,
          knob = theme->ToggleSize * theme->ToggleIndicatorScale;
    if (isSwitch) {
        indicator->Rectangle().SetSizeDelta({knob, knob});
        background->SetBorderScale(0.8f);
    } else {
        indicator->Rectangle().SetAnchors({inset, inset}, {1 - inset, 1 - inset});
        indicator->Rectangle().SetOffsets({0, 0}, {0, 0});
        // Only the box gives its indicator to the toggle as a mark. The knob of a switch is left
        // out of that and is moved by the function below.
        toggle->SetMark(indicator);
    }
    auto look = [this, background, indicator, isSwitch, width, knob](bool on) {
        Ref<Sprite> wanted = on ? theme->ToggleOnSprite : theme->ToggleOffSprite,
                    other = on ? theme->ToggleOffSprite : theme->ToggleOnSprite;
        // If the theme has a picture for just one state, it serves both, and the colour tells them
        // apart.
        ApplyOptionalSprite(background, wanted ? wanted : other);
        background->SetColor(on ? theme->ToggleOnColor : theme->ToggleOffColor);
        if (!isSwitch) return;
        // The knob moves the same distance to either side of the centre. A width of 90, a knob of
        // 32 and a padding of 4 give 25 or -25. A knob or padding too large for the switch gives
        // 0, which leaves it in the middle.
        float x = std::max(0.0f, (width - knob) / 2 - theme->ToggleKnobPadding);
        indicator->Rectangle().SetAnchoredPosition({on ? x : -x, 0});
    };
    toggle->SetQuietly(section->ToggleValue);
    // The handler is not attached yet, so the first appearance has to be set by hand.
    look(section->ToggleValue);
    // State and appearance are settled before the sound and the callback. The sound is heard in
    // preview mode as well; the callback is not made there.
    toggle->changed.Add(this, [this, section, look](bool on) {
        section->ToggleValue = on;
        look(on);
        PlaySound(theme->ButtonSound);
        if (!previewMode) DialogCallbackUtility::Invoke(section->OnToggleValueChanged, on);
    });
}

// Makes one arrow with a sprite or, failing that, a letter. Image is left untouched without a
// sprite, so the caller must test it; text is filled in both cases but switched off when a sprite
// is shown.
Ref<Button> DialogView::CreateSelectorArrowButton(const std::string& name, const Ref<Object>& parent,
                                                  Ref<Sprite> sprite, const std::string& fallbackGlyph,
                                                  Ref<Picture>& image, Ref<::Label>& text) {
    Ref<Object> root = CreateUIObject<Picture, Button, LayoutElement>(name, parent);
    Vector2 size(std::max(theme->SelectorArrowSize, theme->MinimumTouchTarget),
                 std::max(theme->MinimumTouchTarget, theme->SelectorHeight));
    LayoutOf(root)->Fix(size);
    root->Get<Picture>()->SetAlpha(0.001f);   // an invisible touch area
    root->Get<Button>()->SetTarget(root->Get<Picture>());
    if (sprite) {
        // The picture is at least 8 but stays inside the touch area: a wish of 64 in an area of 48
        // by 60 gives 48.
        float side = std::min(std::max(8.0f, theme->SelectorArrowVisualSize), std::min(size.x, size.y));
        image = AddPicture("Icon", root, sprite, theme->SelectorArrowColor);
        image->SetKeepsAspect(true);
        image->Rectangle().SetSizeDelta({side, side});
    }
    text = CreateText("Glyph", root, theme->Font, theme->SelectorValueFontSize, theme->SelectorArrowColor,
                      Alignment::Center);
    text->SetBold(true);
    text->SetRichText(false);
    text->SetText(fallbackGlyph);
    SetStretch(text->object);
    text->object->SetActive(!sprite);
    return root->Get<Button>();
}

// Builds arrow, value and arrow in the order in which they stand in the row. The chosen index
// lives in the section and nowhere else; the functions below read it from there each time.
void DialogView::CreateSelectorSection(const Ref<Object>& parent, const Section& section) {
    Ref<Object> controlRoot;
    CreateSettingsRow(parent, *section, "SelectorRow", controlRoot);
    // Needed for styled rows, which align their control area to the right whether or not there is
    // a label.
    if (section->Label.empty()) controlRoot->Get<RowLayout>()->SetChildAlignment(Alignment::Center);
    Ref<Object> root = CreateUIObject<Picture, RowLayout, LayoutElement>("Selector", controlRoot);
    ApplyOptionalSprite(root->Get<Picture>(), theme->SelectorBackgroundSprite);
    root->Get<Picture>()->SetColor(theme->SelectorBackgroundColor);
    float height = std::max(theme->SelectorHeight, theme->MinimumTouchTarget);
    LayoutOf(root)->SetMinimum({std::min(theme->SettingsControlWidth, 160.0f), height});
    LayoutOf(root)->SetPreferred({theme->SettingsControlWidth, height});
    LayoutOf(root)->SetFlexible(Axis::X, section->Label.empty() ? 1 : 0);
    int padding = RoundToInt(theme->SelectorHorizontalPadding);
    root->Get<RowLayout>()->SetPadding({padding, padding, 0, 0});
    Arrange<RowLayout>(root, 6, Alignment::Center);

    // Groups the parts of one arrow that change together. The icon is null when the theme has no
    // sprite for that side.
    struct Arrow {
        Ref<Button> button;
        Ref<Picture> icon;
        Ref<::Label> glyph;
    };
    Arrow previous, next;
    previous.button =
        CreateSelectorArrowButton("Previous", root, theme->SelectorLeftArrowSprite, "<", previous.icon, previous.glyph);
    Ref<::Label> value = CreateText("Value", root, theme->Font, theme->SelectorValueFontSize, theme->SelectorValueColor,
                                    Alignment::Center);
    LayoutOf(value->object)->SetFlexible(Axis::X, 1);
    LayoutOf(value->object)->SetMinimum({70, height});
    LayoutOf(value->object)->SetPreferred(Axis::X, 70);
    value->SetWrap(false);
    value->SetEllipsis(true);
    // A long option first shrinks, down to 60 percent of the size but not below 12, and is then
    // cut with an ellipsis: 30 may go down to 18, 16 only to 12. The width of the row does not
    // depend on the option shown.
    value->SetAutoSize(std::max(12.0f, 0.6f * theme->SelectorValueFontSize), theme->SelectorValueFontSize);
    next.button = CreateSelectorArrowButton("Next", root, theme->SelectorRightArrowSprite, ">", next.icon, next.glyph);

    int count = static_cast<int>(section->SelectorOptions.size());
    // The corrected index is written back to the section: 7 with three options becomes 2, and an
    // empty list gives -1, the sign for no choice that the functions below test for.
    section->SelectorIndex = count == 0 ? -1 : Clamp(section->SelectorIndex, 0, count - 1);
    auto showArrow = [this](const Arrow& arrow, bool enabled) {
        Color color = enabled ? theme->SelectorArrowColor : theme->SelectorDisabledArrowColor;
        arrow.button->SetInteractable(enabled);
        if (arrow.icon) arrow.icon->SetColor(color);
        arrow.glyph->SetColor(color);
    };
    // Makes text and arrows match the section. With three options and no wrap-around, index 0
    // disables the left arrow and index 2 the right one. With fewer than two options both are
    // disabled, and with none the text is "-".
    auto refresh = [section, value, previous, next, showArrow] {
        int index = section->SelectorIndex, options = static_cast<int>(section->SelectorOptions.size());
        value->SetText(index < 0 || options == 0 ? "-" : section->SelectorOptions[static_cast<size_t>(index)]);
        showArrow(previous, options > 1 && (section->SelectorWrapAround || index > 0));
        showArrow(next, options > 1 && (section->SelectorWrapAround || index < options - 1));
    };
    auto move = [this, section, refresh](int direction) {
        int options = static_cast<int>(section->SelectorOptions.size());
        if (options < 2 || section->SelectorIndex < 0) return;
        int target = section->SelectorIndex + direction;
        // Adding the count keeps the remainder from turning negative: from 0 back among three
        // options is (-1 + 3) % 3 = 2, and from 2 onward (3 + 3) % 3 = 0. Without wrap-around a
        // step past the end is clamped to the present index, and the next line ends it with no
        // sound or callback.
        target = section->SelectorWrapAround ? (target + options) % options : Clamp(target, 0, options - 1);
        if (target == section->SelectorIndex) return;
        // The index is stored before refresh, which reads it from the section. The callback comes
        // last and gets both the index and the text of the option.
        section->SelectorIndex = target;
        refresh();
        PlaySound(theme->ButtonSound);
        if (!previewMode)
            DialogCallbackUtility::Invoke(section->OnSelectorValueChanged, target,
                                          section->SelectorOptions[static_cast<size_t>(target)]);
    };
    previous.button->clicked.Add(this, [move] { move(-1); });
    next.button->clicked.Add(this, [move] { move(1); });
    // Sets the first text and arrow colours; until here the value label is empty.
    refresh();
}

// --- Text input

void DialogView::CreateTextInputSection(const Ref<Object>& parent, const Section& section) {
    // The field gets 168 - 64 = 104 of the height. The hint is 54 high, which leaves a gap of 10
    // to the field.
    constexpr float Height = 168, HintBand = 64;
    Ref<Object> root = CreateUIObject<LayoutElement>("TextInput_" + SafeObjectName(section->Id), parent);
    LayoutOf(root)->SetMinimum(Axis::Y, Height);
    LayoutOf(root)->SetPreferred(Axis::Y, Height);

    Ref<Object> input = CreateUIObject<Picture, TextInput>("InputField", root);
    RectTransform::Of(*input)->Stretch(0, HintBand, 0, 0);
    Ref<Picture> surface = input->Get<Picture>();
    // Picture and colour are chosen by the same test, so the colour of a settings row is not laid
    // over the panel picture or the other way round.
    ApplyOptionalSprite(surface, theme->SettingsRowSprite ? theme->SettingsRowSprite : theme->PanelSprite);
    surface->SetColor(theme->SettingsRowSprite ? theme->SettingsRowColor : theme->PanelColor);
    // Both lines of text lie inside this mask, so a text longer than the field is cut at its edge
    // and does not run over the surface.
    Ref<Object> viewport = CreateUIObject<RectMask>("Viewport", input);
    RectTransform::Of(*viewport)->Stretch(22, 12, 70, 12);
    // Placeholder and typed text are built alike so that they cover the same place. Rich text is
    // off, so markup typed by the player shows as plain characters.
    auto line = [&](const char* name, Color color, const std::string& text) {
        Ref<::Label> label = CreateText(name, viewport, BodyFont(), theme->BodyFontSize, color, Alignment::Left);
        SetStretch(label->object);
        label->SetWrap(false);
        label->SetRichText(false);
        label->SetText(text);
        return label;
    };
    Ref<::Label> placeholder = line("Placeholder", theme->SubtitleColor, section->InputPlaceholder);
    Ref<::Label> text = line("InputText", theme->BodyColor, "");

    Ref<TextInput> field = input->Get<TextInput>();
    field->SetTarget(surface);
    // Each field gets its own copy of the letters, placed under the input object, so two fields in
    // one dialog do not share one.
    field->letters = Copy(Templates::Find("Interface/Letters"), input);
    field->SetParts(text, placeholder);
    field->limit = section->InputCharacterLimit;
    field->caretColor = theme->TitleColor;
    field->selectionColor = theme->TitleColor.WithAlpha(0.3f);
    field->caretWidth = 3;
    // The starting text is set once labels, limit and caret settings are in place, since it has to
    // be shown through them.
    field->SetQuietly(section->InputValue);

    Ref<::Label> hint =
        CreateText("Hint", root, BodyFont(), theme->SubtitleFontSize, theme->SubtitleColor, Alignment::TopRight);
    RectTransform& hintRect = hint->Rectangle();
    hintRect.SetAnchors({0, 0}, {1, 0});
    hintRect.SetPivot({0.5f, 0});
    hintRect.SetSizeDelta({0, 54});
    hintRect.SetAnchoredPosition({0, 0});
    hint->SetRichText(false);
    hint->SetText(section->InputHint);
    // Comes last so that the receiver gets a complete field and may change the hint, for instance
    // to report a wrong entry. It is left out in preview mode and when the request has no such
    // function.
    if (!previewMode && section->OnTextInputCreated) section->OnTextInputCreated(field, hint);
}
