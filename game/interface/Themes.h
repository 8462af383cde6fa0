#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class Button;
class Font;
class IleTextAndIcon;
class Label;
class Material;
class Picture;
class Sprite;

// What a button is for; the theme says how that looks.
enum class Style { Primary, Secondary, Tertiary, Quaternary, Disable, Green, Fiolet1, Fiolet2, Danger };

struct ButtonVisualDefinition {
    Style Role = Style::Primary;
    Ref<Sprite> Surface, PressedSurface, DisabledSurface;   // the last two: none keeps the surface
    Color NormalColor, HighlightedColor, PressedColor, SelectedColor, DisabledColor{0.5f, 0.5f, 0.5f};
    Color LabelColor, DisabledLabelColor{0.5f, 0.5f, 0.5f};
    Color StrokeColor{0, 0, 0, 0};            // of an outline around the surface
    float StrokeWidth = 0, StrokeRadius = 18;
};

// The look of all buttons and most texts. Roles without an entry in ButtonVisuals take the older single values.
class ThemeSO : public Asset {
public:
    Ref<Sprite> primary_bg, seceondary_bg, tertiary_bg, quaternary_bg, disable_bg, Fiolet1_bg, Fiolet2_bg;
    Color primary_text_UP, primary_text_Down, seceondary_text_UP, seceondary_text_Down, tertiary_text_UP, tertiary_text_Down;
    Color quaternary_text_UP, quaternary_text_Down, disable, Fiolet1_text_UP, Fiolet1_text_Down, Fiolet2_text_UP, Fiolet2_text_Down;
    Color GreenColor;
    std::vector<ButtonVisualDefinition> ButtonVisuals;
    Ref<Sprite> ButtonBackIcon;      // on buttons that lead back
    Ref<Font> ButtonFont;            // where the language names none
    Ref<Material> ButtonMaterial;    // of labels in that font
    float ButtonLabelSize = 36, ButtonSecondaryLabelSize = 22;
    Vector2 ButtonPadding{26, 12};   // around the label: left and right, top and bottom
    float ButtonLip = 0;             // of the picture, below the face that carries the label
    float ButtonIconHeight = 52;     // of icons before the text
    bool ButtonIconsInLine = false;  // icons and texts begin at the left, in line with those of other buttons

    const ButtonVisualDefinition* TryGetButtonVisual(Style role) const;   // none without an entry
    Ref<Sprite> GetBackground(Style style) const;
    Color GetTextColor_Up(Style style) const;
    Color GetTextColor_Down(Style style) const;
};

class TextSO : public Asset {
public:
    Ref<ThemeSO> theme;
    Ref<Font> font;
    float size = 36;
};

// A control that takes its look from a theme.
class CustomUIComponent : public Component {
public:
    virtual void Stup() = 0;        // finds its parts
    virtual void Configure() = 0;   // applies the theme
    void Init() {
        Stup();
        Configure();
    }
    void OnCreate() { Init(); }
};

// A button with a role, one or two lines of text, or an amount beside the icon of a resource.
class CustomButton : public CustomUIComponent {
public:
    Ref<ThemeSO> theme;
    Style style = Style::Primary;
    AuthoredEvent<> onClick;
    Ref<Button> _button;
    Ref<Picture> TloButton;                         // its background
    Ref<Label> buttonTextUp, buttonTextDown;        // the small line, the main one
    Ref<Object> TextUpKontener, TexDownKontener;    // what holds them
    Ref<::IleTextAndIcon> IleTextAndIcon;
    bool NieKolorujTekstu = false;                  // texts keep their colours
    Ref<Sprite> leadingIcon;                        // left of the main line
    float leadingIconGap = 12;                      // canvas units between them; icons have a margin of their own

    void Stup() override;
    void Configure() override;
    void ChangeStyle(Style styleT);
    void SetLeadingIcon(Ref<Sprite> icon);
    void SetOneLineText(const std::string& text);
    void SetTextUpAndDown(const std::string& textUp, const std::string& textDown);
    void SetTextUpAndIconAndText(const std::string& textUp, Zasoby::ItemType itomTypeIcon, const std::string& ilosc);
    void SetOnlyIconAndText(Zasoby::ItemType itomTypeIcon, const std::string& ilosc);
    void OnClick() { onClick.Raise(); }

    void OnEnable();
    void LateUpdate();
    void OnDisable();

private:
    void ConfigureCanonical(const ButtonVisualDefinition& visual);
    void ConfigureLeadingIcon(const ButtonVisualDefinition& visual);
    void ApplyCanonicalLabel(const Ref<Label>& label, const ButtonVisualDefinition& visual, float size);
    void ApplyUppercaseLabels();
    void ApplyStroke(const ButtonVisualDefinition* visual);   // none: no outline
    void SetBackground(Ref<Sprite> usual, Ref<Sprite> pressed, Ref<Sprite> off);
    void RefreshCanonicalVisuals();
    void ShowParts(bool up, bool down, bool amount);

    // What the leading icon was placed for.
    Vector2 leadingIconButtonSize;
    std::string leadingIconText;
    Ref<Font> leadingIconFont;
    float leadingIconFontSize = 0;
    bool lastInteractable = true;
};

// A text in the theme's colours.
class CustomText : public Component {
public:
    Ref<TextSO> textData;
    Style style = Style::Primary;
    Ref<Label> _textLabel;
    bool AllowChangeFontSize = false;   // the label keeps its own size

    void Setup();
    void Configure();
    void Init();
    void RefreshStyle() { Init(); }
    void OnCreate() { Init(); }
};
