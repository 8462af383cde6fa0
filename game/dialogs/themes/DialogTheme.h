/*
 * Holds the values that decide how dialogs look, sound and move, along with a list of shared
 * colour definitions for their buttons. Views read the fields directly while they build and
 * animate. DialogButtonView asks GetButtonStyle for the definition its spec names and keeps it,
 * because later colour changes read it again. For several fields an empty reference or a zero
 * means that a part is left out or that another field takes over.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/object/Asset.h"
#include "engine/text/TextLayout.h"
#include "game/dialogs/data/DialogTypes.h"

class Font;
class Material;
class MixerGroup;
class Object;
class SoundClip;
class Sprite;

// The colours of one kind of button.
struct DialogButtonStyleDefinition {
    DialogButtonStyle Style = DialogButtonStyle::Primary;
    Ref<Sprite> BackgroundSprite;
    Ref<Sprite> PressedSprite, DisabledSprite;   // take its place; none: it is only tinted
    Color NormalColor, HighlightedColor, PressedColor, DisabledColor{1, 1, 1, 0.4f};
    // When set, the background is painted in the colour of its state and the button's tints are
    // worked out relative to it. When not set, the background is white and the state colours serve
    // directly as tints.
    bool UseCanonicalStates = false;   // states have these very colours, outline and label colours included
    // Both are read for canonical states alone; without them HighlightedColor also serves as the
    // selected colour and a disabled label keeps LabelColor.
    Color SelectedColor, DisabledLabelColor{0.5f, 0.5f, 0.5f, 1};
    Color StrokeColor{0, 0, 0, 0};
    // An outline needs canonical states and a width above 0, so the default of 0 gives none.
    float StrokeWidth = 0, StrokeRadius = 18;
    Color LabelColor, SecondaryLabelColor{1, 1, 1, 0.75f}, IconColor;
};

// How dialogs look and move. Sizes are canvas units at the reference resolution, times are seconds of real time.
class DialogTheme : public Asset {
public:
    // Screen
    Vector2 ReferenceResolution{1080, 1920};
    float MatchWidthOrHeight = 0.5f;
    int SortingOrder = 30000;
    bool UseSafeArea = true;
    float SafeAreaExtraPadding = 0;
    // A floor under the height of buttons and the width of a fitted one: with a ButtonMinHeight of
    // 92 and 48 here, the height is at least 92.
    float MinimumTouchTarget = 48;
    // A group of cards takes no input from the start of its opening until the end, unless nothing
    // is animated.
    bool LockInputDuringAnimations = true;
    bool SingleActionAtATime = true;

    // Panel
    float DialogWidth = 820, FitContentMinWidth = 440, FitContentMaxWidth = 1000, CompactMinWidth = 320;
    float DialogMinHeight = 240, CompactMinHeight = 80, DialogMaxHeight = 1180;
    float ScreenMargin = 44, DialogPadding = 42, CompactPadding = 16;
    float SectionSpacing = 22, HeaderContentSpacing = 22, ButtonSpacing = 16;
    Color BackdropColor{0, 0, 0, 0.7f}, PanelColor{0.12f, 0.13f, 0.16f, 1};
    Ref<Sprite> PanelSprite, CompactPanelSprite;

    // Groups of cards
    float GroupSpacing = 24, GroupOuterPadding = 24, GroupStackBelowWidth = 900;
    DialogGroupOpenMode GroupOpenMode = DialogGroupOpenMode::Together;
    // Seconds between card starts from left to right: three cards begin at 0, 0.07 and 0.14. The
    // random pair is used in the mode that is neither that nor Together, and a maximum below the
    // minimum is raised to it. A request can override all three.
    float GroupOpenCascadeDelay = 0.07f, GroupOpenRandomDelayMin = 0, GroupOpenRandomDelayMax = 0.12f;
    DialogGroupCloseMode GroupCloseMode = DialogGroupCloseMode::Together;
    // The chosen card leaves at 0, the others at 0.06, 0.12 and so on.
    float GroupCloseCascadeDelay = 0.06f;

    // Texts
    Ref<::Font> Font;
    float TitleFontSize = 46;
    bool TitleBold = true, TitleUpperCase = false;
    float SubtitleFontSize = 27, BodyFontSize = 30, ButtonFontSize = 30, ButtonSecondaryFontSize = 22;
    Color TitleColor, SubtitleColor{1, 1, 1, 0.72f}, BodyColor{1, 1, 1, 0.9f};
    Ref<::Font> BodyFont;            // none: Font
    Ref<Material> DisplayMaterial;   // of titles, labels and numbers
    Ref<Material> TitleMaterial;     // of titles alone; none: the one above
    Alignment TitleAlignment = Alignment::Center;
    float HeaderMinHeight = 0, HeaderCloseReserve = 0;

    // Decoration
    Ref<Sprite> PanelCornerSprite;
    Color PanelCornerColor;
    Ref<Sprite> DepthSprite;
    Color DepthColor{0, 0, 0, 0.6f};

    // Rows of settings
    Ref<Sprite> SettingsRowSprite;   // none: plain rows without description and picture
    Color SettingsRowColor;
    Vector2 SettingsRowPadding;
    float SettingsRowSpacing = 0, SettingsLabelFontSize = 0, SettingsDescriptionRowMinHeight = 0,
          SettingsDescriptionFontSize = 24;
    float SettingsIconSize = 48, ToggleWidth = 0, ToggleKnobPadding = 6;
    bool ShowSliderPercentage = false;
    std::string SettingsHint;
    float SettingsHintFontSize = 26;

    // Movement
    DialogOpenAnimation OpenAnimation = DialogOpenAnimation::Punch;
    // An OpenDuration of 0 or less switches the panel's movement off; a positive one below 0.01 is
    // played as 0.01 in groups.
    float OpenDuration = 0.26f, StartScale = 0.84f, PunchOvershoot = 1.055f;
    bool RandomStartRotation = true;
    float StartRotationRange = 2.5f;   // degrees
    DialogCloseAnimation CloseAnimation = DialogCloseAnimation::ScaleFade;
    float CloseDuration = 0.12f, CloseEndScale = 0, ClosePunchOvershoot = 1.04f;
    bool AnimateBackdrop = true;
    // Applies to opening and closing alike; 0 or less has the same effect as AnimateBackdrop being
    // false.
    float BackdropFadeDuration = 0.15f;

    // Sounds
    Ref<SoundClip> OpenSound, ButtonSound, CloseSound;
    float AudioVolume = 1;
    Ref<MixerGroup> AudioGroup;   // whose level counts; none: they are as loud as they are

    // Close button
    Ref<Object> CloseButtonPrefab;
    Ref<Sprite> CloseButtonSprite;
    float CloseButtonSize = 52, CloseButtonMargin = 14;
    Color CloseButtonColor, CloseButtonTextColor;
    float CloseButtonFontSize = 34;

    // Controls
    float SettingsRowMinHeight = 64, SettingsControlWidth = 300;
    Ref<Sprite> SliderTrackSprite, SliderFillSprite, SliderHandleSprite;
    float SliderTrackHeight = 14, SliderHandleSize = 34, SliderHandleTouchSize = 72, SliderMaskPadding = 0;
    Color SliderTrackColor{1, 1, 1, 0.18f}, SliderFillColor{0.25f, 0.58f, 1, 1}, SliderHandleColor;
    Ref<Sprite> ToggleOffSprite, ToggleOnSprite, ToggleIndicatorSprite;
    float ToggleSize = 46, ToggleIndicatorScale = 0.56f;
    Color ToggleOffColor{1, 1, 1, 0.18f}, ToggleOnColor{0.25f, 0.58f, 1, 1}, ToggleIndicatorColor;
    Ref<Sprite> SelectorBackgroundSprite, SelectorLeftArrowSprite, SelectorRightArrowSprite;
    float SelectorHeight = 58, SelectorArrowSize = 44, SelectorArrowVisualSize = 28, SelectorValueFontSize = 28,
          SelectorHorizontalPadding = 10;
    Color SelectorBackgroundColor{1, 1, 1, 0.1f}, SelectorValueColor, SelectorArrowColor,
        SelectorDisabledArrowColor{1, 1, 1, 0.28f};

    // Buttons
    float ButtonMinHeight = 92, ButtonMaxWidth = 0, ButtonExtraWidth = 0;
    bool FitSingleButtonToContent = false;
    // For a fitted button the first two add up on both sides: 2 * 60 + 2 * 26 = 172 units around
    // the content.
    float SingleButtonHorizontalPadding = 60, ButtonHorizontalPadding = 26, ButtonVerticalPadding = 14,
          ButtonIconSize = 42;
    std::vector<Shared<DialogButtonStyleDefinition>> ButtonStyles;
    bool ButtonDepthEnabled = true;
    // The main label falls back to DisplayMaterial when this is empty; the secondary label
    // doesn't.
    Ref<Material> ButtonDisplayMaterial;

    // Two columns
    Color ComparisonBackground{1, 1, 1, 0.055f}, ComparisonHighlight{1, 1, 1, 0.12f};
    float ComparisonSpacing = 14, SplitSpacing = 30, SplitColumnPadding = 8;
    Ref<Sprite> SplitColumnSprite;
    Color SplitColumnColor{1, 1, 1, 0};

    static Ref<DialogTheme> CreateRuntimeDefault();   // free it with Discard
    Shared<DialogButtonStyleDefinition> GetButtonStyle(DialogButtonStyle style);
    void ResetToDefaults();   // of the button styles
    void AfterRead() { EnsureDefaultStyles(); }

private:
    void EnsureDefaultStyles();
    static std::vector<Shared<DialogButtonStyleDefinition>> CreateDefaultStyles();
    static Shared<DialogButtonStyleDefinition> Make(DialogButtonStyle style, Color base);
};
