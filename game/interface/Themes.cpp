/*
 * Turns the values of a theme into the look of buttons and texts. A button finds its parts in
 * Stup; Configure then goes one of two ways: a style with an entry in ButtonVisuals passes through
 * ConfigureCanonical, any other gets the older single values. Later LateUpdate watches for a
 * changed interactable state or a leading icon that no longer fits, and a change of language
 * applies styles with an entry again. The text setters first switch the containers on or off, then
 * write.
 */
#include "game/interface/Themes.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TermLabel.h"
#include "game/dialogs/views/RoundedButtonStroke.h"
#include "game/interface/IleTextAndIcon.h"

DESCRIBE_ENUM(Style, Primary, Secondary, Tertiary, Quaternary, Disable, Green, Fiolet1, Fiolet2, Danger)
DESCRIBE(ButtonVisualDefinition, Role, Surface, PressedSurface, DisabledSurface, NormalColor, HighlightedColor, PressedColor, SelectedColor,
         DisabledColor, LabelColor, DisabledLabelColor, StrokeColor, StrokeWidth, StrokeRadius)
DESCRIBE(ThemeSO, primary_bg, primary_text_UP, primary_text_Down, seceondary_bg, seceondary_text_UP, seceondary_text_Down, tertiary_bg,
         tertiary_text_UP, tertiary_text_Down, quaternary_bg, quaternary_text_UP, quaternary_text_Down, disable_bg, disable, Fiolet1_bg,
         Fiolet1_text_UP, Fiolet1_text_Down, Fiolet2_bg, Fiolet2_text_UP, Fiolet2_text_Down, GreenColor, ButtonVisuals, ButtonBackIcon,
         ButtonFont, ButtonMaterial, ButtonLabelSize, ButtonSecondaryLabelSize, ButtonPadding, ButtonLip, ButtonIconHeight,
         ButtonIconsInLine)
DESCRIBE(TextSO, theme, font, size)
DESCRIBE(CustomButton, theme, style, onClick, _button, TloButton, buttonTextUp, buttonTextDown, TextUpKontener, TexDownKontener,
         IleTextAndIcon, NieKolorujTekstu, leadingIcon, leadingIconGap, OnClick)
DESCRIBE(CustomText, textData, style, _textLabel, AllowChangeFontSize)

// --- The theme -------------------------------------------------------------------------------------------------------

const ButtonVisualDefinition* ThemeSO::TryGetButtonVisual(Style role) const {
    // The first entry with the role wins, so a duplicate further on has no effect. The pointer
    // leads into ButtonVisuals itself and holds only until that vector changes.
    for (const ButtonVisualDefinition& visual : ButtonVisuals) {
        if (visual.Role == role) return &visual;
    }
    return nullptr;
}

Ref<Sprite> ThemeSO::GetBackground(Style style) const {
    switch (style) {
        case Style::Primary: return primary_bg;
        case Style::Secondary: return seceondary_bg;
        case Style::Tertiary: return tertiary_bg;
        case Style::Quaternary: return quaternary_bg;
        case Style::Disable: return disable_bg;
        case Style::Fiolet1: return Fiolet1_bg;
        case Style::Fiolet2: return Fiolet2_bg;
        // Green and Danger have no single picture: without an entry in ButtonVisuals their
        // background gets no sprite.
        default: return nullptr;
    }
}

Color ThemeSO::GetTextColor_Up(Style style) const {
    switch (style) {
        case Style::Primary: return primary_text_UP;
        case Style::Secondary: return seceondary_text_UP;
        case Style::Tertiary: return tertiary_text_UP;
        case Style::Quaternary: return quaternary_text_UP;
        case Style::Green: return GreenColor;
        case Style::Fiolet1: return Fiolet1_text_UP;
        case Style::Fiolet2: return Fiolet2_text_UP;
        default: return disable;
    }
}

Color ThemeSO::GetTextColor_Down(Style style) const {
    switch (style) {
        case Style::Primary: return primary_text_Down;
        case Style::Secondary: return seceondary_text_Down;
        case Style::Tertiary: return tertiary_text_Down;
        case Style::Quaternary: return quaternary_text_Down;
        case Style::Green: return GreenColor;
        case Style::Fiolet1: return Fiolet1_text_Down;
        case Style::Fiolet2: return Fiolet2_text_Down;
        default: return disable;
    }
}

// --- Buttons ---------------------------------------------------------------------------------------------------------

void CustomButton::Stup() {
    _button = object->GetBelow<Button>(true);
    // With both containers known, each label is looked for in its own, which replaces references
    // set before. The order of the two in the tree then plays no part.
    if (TextUpKontener && TexDownKontener) {
        buttonTextUp = TextUpKontener->GetBelow<Label>(true);
        buttonTextDown = TexDownKontener->GetBelow<Label>(true);
        return;
    }
    std::vector<Ref<Label>> labels = object->GetAllBelow<Label>();
    // A single label counts as the main line, since that is where SetOneLineText writes. From two
    // on, the first found is the small line and the second the main one.
    if (labels.size() == 1) buttonTextDown = labels[0];
    if (labels.size() < 2) return;
    buttonTextUp = labels[0];
    buttonTextDown = labels[1];
}

void CustomButton::ApplyUppercaseLabels() {
    for (const Ref<Label>& label : object->GetAllBelow<Label>(true)) label->SetUpperCase(true);
}

void CustomButton::OnEnable() {
    ApplyUppercaseLabels();
    // Listening lasts only while the button is enabled: OnDisable removes the same pair of object
    // and method.
    Language::changed.Add(this, &CustomButton::RefreshCanonicalVisuals);
}

void CustomButton::OnDisable() { Language::changed.Remove(this, &CustomButton::RefreshCanonicalVisuals); }

// Only styles with an entry ask the language for a font, in ApplyCanonicalLabel; the others have
// nothing to apply again.
void CustomButton::RefreshCanonicalVisuals() {
    if (theme && theme->TryGetButtonVisual(style)) Configure();
}

void CustomButton::ChangeStyle(Style styleT) {
    // This may come before OnCreate. Without _button, Configure would set capitals and leave, so
    // the parts are found first.
    if (!_button) Stup();
    style = styleT;
    Configure();
}

void CustomButton::SetLeadingIcon(Ref<Sprite> icon) {
    leadingIcon = icon;
    Configure();
}

// Its control may be showing the picture of a state just now: that ends first.
void CustomButton::SetBackground(Ref<Sprite> usual, Ref<Sprite> pressed, Ref<Sprite> off) {
    if (!TloButton) return;
    _button->pressedPicture = _button->offPicture = nullptr;
    _button->SetTarget(TloButton);
    TloButton->SetSprite(usual);
    _button->pressedPicture = pressed;
    _button->offPicture = off;
}

// No visual, or one with a width of 0, creates no outline but switches off one that an earlier
// style left. An outline is created at first need and then reused.
void CustomButton::ApplyStroke(const ButtonVisualDefinition* visual) {
    if (!TloButton) return;
    Ref<RoundedButtonStroke> stroke = TloButton->object->GetBelow<RoundedButtonStroke>(true);
    bool wanted = visual && visual->StrokeWidth > 0;
    if (!stroke && wanted) stroke = RoundedButtonStroke::Create(TloButton->object);
    if (!stroke) return;
    if (visual) stroke->Configure(visual->StrokeColor, visual->StrokeWidth, visual->StrokeRadius);
    stroke->SetEnabled(wanted && _button->Interactable());
}

void CustomButton::Configure() {
    ApplyUppercaseLabels();
    if (!_button || !theme) return;
    if (const ButtonVisualDefinition* visual = theme->TryGetButtonVisual(style)) return ConfigureCanonical(*visual);

    // Undoes what a style with an entry may have left: pictures of states, the tint of the
    // background and the outline. The tint is reset only in a theme that has entries; in others
    // the authored colour stays.
    SetBackground(theme->GetBackground(style), nullptr, nullptr);
    if (TloButton && !theme->ButtonVisuals.empty()) TloButton->SetColor(Color::White);
    ApplyStroke(nullptr);
    // In this branch the flag spares the colours of the control as well as those of the labels.
    if (NieKolorujTekstu) return;
    ControlColors colors = _button->Colors();
    colors.normal = Color::White;
    colors.highlighted = {1.2f, 1.2f, 1.2f, 1.2f};
    colors.pressed = {1.1f, 1.1f, 1.1f, 1.1f};
    colors.selected = {0.99f, 0.99f, 0.99f, 0.99f};
    colors.disabled = theme->disable;
    _button->SetColors(colors);
    if (buttonTextDown) buttonTextDown->SetColor(theme->GetTextColor_Down(style));
    if (buttonTextUp) buttonTextUp->SetColor(theme->GetTextColor_Up(style));
}

void CustomButton::ConfigureCanonical(const ButtonVisualDefinition& visual) {
    // Noted for LateUpdate, so that one change of state leads to one new call. The background then
    // takes the colour of this state, and the colours of the control are worked out against that
    // same colour.
    lastInteractable = _button->Interactable();
    Color base = lastInteractable ? visual.NormalColor : visual.DisabledColor;
    SetBackground(visual.Surface, visual.PressedSurface, visual.DisabledSurface);
    if (TloButton) {
        TloButton->SetMode(Picture::Mode::Sliced);
        TloButton->SetColor(base);
    }
    ApplyStroke(&visual);
    // A state tints the background: so each is given relative to that.
    auto relative = [&base](const Color& wanted) {
        // A tint multiplies, so it is the wanted colour divided by the base: 0.6 over a base of
        // 0.5 gives 1.2, and 0.5 * 1.2 is 0.6 again. The lower bound avoids a division by zero: 0
        // over 0 gives 0.
        auto part = [](float a, float b) { return a / std::max(b, 0.001f); };
        return Color(part(wanted.r, base.r), part(wanted.g, base.g), part(wanted.b, base.b), part(wanted.a, base.a));
    };
    ControlColors colors = _button->Colors();
    colors.normal = relative(visual.NormalColor);
    colors.highlighted = relative(visual.HighlightedColor);
    colors.pressed = relative(visual.PressedColor);
    colors.selected = relative(visual.SelectedColor);
    colors.disabled = relative(visual.DisabledColor);
    colors.multiplier = 1;
    _button->SetColors(colors);

    Ref<Object> area = TextUpKontener && TexDownKontener && TextUpKontener->Parent() == TexDownKontener->Parent() ? TextUpKontener->Parent() : nullptr;
    Ref<ColumnLayout> column = area ? area->Get<ColumnLayout>() : nullptr;
    if (column) {
        Vector2 inset = theme->ButtonPadding;
        // The lip adds to the bottom inset so that the text centres on the face: padding 26, 12
        // and a lip of 8 give 26 at the sides, 20 below and 12 above. The column's own padding is
        // cleared next, or both would count.
        area->Get<RectTransform>()->Stretch(inset.x, inset.y + theme->ButtonLip, inset.x, inset.y);
        column->SetPadding({});
        column->SetChildAlignment(Alignment::Center);
        column->SetSpacing(2);
    }
    // Surface, outline and layout are set by now; the flag keeps font, size and colour of the
    // labels as they are.
    if (NieKolorujTekstu) return;
    ApplyCanonicalLabel(buttonTextUp, visual, theme->ButtonSecondaryLabelSize);
    ApplyCanonicalLabel(buttonTextDown, visual, theme->ButtonLabelSize);
    ConfigureLeadingIcon(visual);
}

void CustomButton::ApplyCanonicalLabel(const Ref<Label>& label, const ButtonVisualDefinition& visual, float size) {
    if (!label) return;
    // The font of the language goes before that of the theme; with neither, the label keeps its
    // font and material. ButtonMaterial belongs to ButtonFont, so a label in another font gets
    // none.
    Ref<Font> font = Language::FindFont("Lilita_One_UI");
    if (!font) font = theme->ButtonFont;
    if (font) label->SetFont(font);
    if (font) label->SetMaterial(font == theme->ButtonFont ? theme->ButtonMaterial : nullptr);
    label->SetBold(false);
    label->SetUpperCase(true);
    label->SetAlignment(Alignment::Center);
    label->SetColor(_button->Interactable() ? visual.LabelColor : visual.DisabledLabelColor);
    if (!label->SizesItself()) label->SetFontSize(size);
}

// Icon, a gap and the text stand together, in the middle or at the left.
void CustomButton::ConfigureLeadingIcon(const ButtonVisualDefinition& visual) {
    Ref<Object> place = object->FindChild("Ikonka");
    Ref<Picture> icon = place ? place->Get<Picture>() : nullptr;
    Ref<Object> area = TextUpKontener ? TextUpKontener->Parent() : nullptr;
    Ref<RectTransform> text = area ? area->Get<RectTransform>() : nullptr;
    if (!leadingIcon || !TloButton || !buttonTextDown || !icon || !text) return;
    Vector2 size = TloButton->Rectangle().Size(), padding = theme->ButtonPadding;
    // The place of the icon depends on these four values. LateUpdate compares them, so a button
    // that gets its size later, or a label with new text, has its icon placed anew.
    leadingIconButtonSize = size;
    leadingIconText = buttonTextDown->Text();
    leadingIconFont = buttonTextDown->GetFont();
    leadingIconFontSize = buttonTextDown->FontSize();

    // Take a button of 300 by 100, padding 26, 12, a gap of 12, a height limit of 52 and a square
    // icon. Of the 76 between the paddings the icon takes 52, and its width is 52 too, which
    // leaves room for 184 of text. A text of 120 gives left = (300 - 120 - 52 - 12) / 2 = 58. A
    // text of 250 is held to 184 and gives 26, the padding itself. In line, left is 26 for both.
    float height = Clamp(size.y - 2 * padding.y, 0, theme->ButtonIconHeight);
    float width = height * leadingIcon->Size().x / leadingIcon->Size().y;
    float room = std::max(size.x - 2 * padding.x - width - leadingIconGap, 0.0f);
    float written = std::min(room, buttonTextDown->PreferredWidth());
    const bool inLine = theme->ButtonIconsInLine;
    float left = inLine ? padding.x : std::max(padding.x, (size.x - written - width - leadingIconGap) / 2);
    place->SetActive(true);
    icon->SetSprite(leadingIcon);
    icon->SetColor(_button->Interactable() ? visual.LabelColor : visual.DisabledLabelColor);
    icon->SetMode(Picture::Mode::Simple);
    icon->SetKeepsAspect(true);
    icon->pointerTarget = false;
    RectTransform& rect = icon->Rectangle();
    rect.SetAnchors({0, 0.5f});
    rect.SetPivot({0, 0.5f});
    // Half the lip upwards is the middle of the face: a lip of 8 raises the icon by 4.
    rect.SetAnchoredPosition({left, theme->ButtonLip / 2});
    rect.SetSizeDelta({width, height});
    place->SetLocalScale(1);
    place->SetLocalRotation({});
    // Replaces the inset from ConfigureCanonical. The right side uses left as well, so the group
    // stays in the middle: 122 and 58 of 300 leave just the 120 that the text needs.
    text->Stretch(left + width + leadingIconGap, padding.y + theme->ButtonLip, left, padding.y);
    if (inLine) buttonTextDown->SetAlignment(Alignment::Left);
}

void CustomButton::LateUpdate() {
    const ButtonVisualDefinition* visual = _button && theme ? theme->TryGetButtonVisual(style) : nullptr;
    if (!visual) return;
    if (_button->Interactable() != lastInteractable) ConfigureCanonical(*visual);
    if (!leadingIcon || !buttonTextDown || !TloButton) return;
    bool same = TloButton->Rectangle().Size() == leadingIconButtonSize && buttonTextDown->Text() == leadingIconText &&
                buttonTextDown->GetFont() == leadingIconFont && buttonTextDown->FontSize() == leadingIconFontSize;
    if (!same) ConfigureLeadingIcon(*visual);
}

void CustomButton::ShowParts(bool up, bool down, bool amount) {
    if (!_button) Stup();   // it was never on yet
    // A part that isn't there is passed over, so a button with one label and no containers can
    // still use SetOneLineText.
    if (TextUpKontener) TextUpKontener->SetActive(up);
    if (TexDownKontener) TexDownKontener->SetActive(down);
    if (IleTextAndIcon) IleTextAndIcon->object->SetActive(amount);
}

void CustomButton::SetOneLineText(const std::string& text) {
    ShowParts(false, true, false);
    if (buttonTextDown) buttonTextDown->SetText(text);
}

void CustomButton::SetTextUpAndDown(const std::string& textUp, const std::string& textDown) {
    ShowParts(true, true, false);
    buttonTextUp->SetText(textUp);
    buttonTextDown->SetText(textDown);
}

void CustomButton::SetTextUpAndIconAndText(const std::string& textUp, Zasoby::ItemType itomTypeIcon, const std::string& ilosc) {
    ShowParts(true, false, true);
    IleTextAndIcon->UpdateText(itomTypeIcon, ilosc);
    buttonTextUp->SetText(textUp);
}

void CustomButton::SetOnlyIconAndText(Zasoby::ItemType itomTypeIcon, const std::string& ilosc) {
    ShowParts(false, false, true);
    IleTextAndIcon->UpdateText(itomTypeIcon, ilosc);
}

// --- Texts -----------------------------------------------------------------------------------------------------------

void CustomText::Setup() {
    // A label that is already set is kept, unlike in CustomButton::Stup, so Init can run again
    // without a new search.
    if (!_textLabel) _textLabel = object->GetBelow<Label>(true);
}

void CustomText::Init() {
    Setup();
    Configure();
}

void CustomText::Configure() {
    if (!_textLabel || !textData || !textData->theme) return;
    _textLabel->SetColor(textData->theme->GetTextColor_Down(style));
    _textLabel->object->GetOrAdd<TermLabel>();
    // Whoever gives the label another size has to set AllowChangeFontSize too, or the next
    // Configure puts textData->size back.
    if (!AllowChangeFontSize) _textLabel->SetFontSize(textData->size);
}
