/*
 * Lists the theme's fields and enum values by name for the engine and supplies the button styles
 * that a theme falls back on. GetButtonStyle fills an empty list, looks for the exact style, then
 * settles for the first entry that isn't null. The default styles each start from one base colour,
 * from which Make derives the colours of the other states. Looking up a style can therefore write
 * to the theme, as ButtonStyles may be filled or replaced on the way.
 */
#include "game/dialogs/themes/DialogTheme.h"

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundMixer.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"

// These lists are written by hand and repeat the enums in DialogTypes.h and the fields of the
// theme, so a new value or field doesn't turn up here by itself.
DESCRIBE_ENUM(DialogButtonStyle, Primary, Secondary, Positive, Negative, Danger, Warning, Cancel, Custom)
DESCRIBE_ENUM(DialogGroupOpenMode, Together, LeftToRight, RandomDelay)
DESCRIBE_ENUM(DialogGroupCloseMode, Together, SelectedFirst)
DESCRIBE_ENUM(DialogOpenAnimation, None, Fade, ScaleFade, Punch)
DESCRIBE_ENUM(DialogCloseAnimation, None, Fade, Scale, ScaleFade, PunchOut)
DESCRIBE(DialogButtonStyleDefinition, Style, BackgroundSprite, PressedSprite, DisabledSprite, NormalColor,
         HighlightedColor, PressedColor, DisabledColor, UseCanonicalStates, SelectedColor, DisabledLabelColor,
         StrokeColor, StrokeWidth, StrokeRadius, LabelColor, SecondaryLabelColor, IconColor)
DESCRIBE(DialogTheme, ReferenceResolution, MatchWidthOrHeight, SortingOrder, UseSafeArea, SafeAreaExtraPadding,
         MinimumTouchTarget, LockInputDuringAnimations, SingleActionAtATime, DialogWidth, FitContentMinWidth,
         FitContentMaxWidth, CompactMinWidth, DialogMinHeight, CompactMinHeight, DialogMaxHeight, ScreenMargin,
         DialogPadding, CompactPadding, SectionSpacing, HeaderContentSpacing, ButtonSpacing, BackdropColor, PanelColor,
         PanelSprite, CompactPanelSprite, GroupSpacing, GroupOuterPadding, GroupStackBelowWidth, GroupOpenMode,
         GroupOpenCascadeDelay, GroupOpenRandomDelayMin, GroupOpenRandomDelayMax, GroupCloseMode,
         GroupCloseCascadeDelay, Font, TitleFontSize, TitleBold, TitleUpperCase, SubtitleFontSize, BodyFontSize,
         ButtonFontSize, ButtonSecondaryFontSize, TitleColor, SubtitleColor, BodyColor, BodyFont, DisplayMaterial,
         TitleMaterial, TitleAlignment, HeaderMinHeight, HeaderCloseReserve, PanelCornerSprite, PanelCornerColor, DepthSprite,
         DepthColor, SettingsRowSprite, SettingsRowColor, SettingsRowPadding, SettingsRowSpacing, SettingsLabelFontSize,
         SettingsDescriptionRowMinHeight, SettingsDescriptionFontSize, SettingsIconSize, ToggleWidth, ToggleKnobPadding,
         ShowSliderPercentage, SettingsHint, SettingsHintFontSize, OpenAnimation, OpenDuration, StartScale,
         PunchOvershoot, RandomStartRotation, StartRotationRange, CloseAnimation, CloseDuration, CloseEndScale,
         ClosePunchOvershoot, AnimateBackdrop, BackdropFadeDuration, OpenSound, ButtonSound, CloseSound, AudioVolume, AudioGroup,
         CloseButtonPrefab, CloseButtonSprite, CloseButtonSize, CloseButtonMargin, CloseButtonColor,
         CloseButtonTextColor, CloseButtonFontSize, SettingsRowMinHeight, SettingsControlWidth, SliderTrackSprite,
         SliderFillSprite, SliderHandleSprite, SliderTrackHeight, SliderHandleSize, SliderHandleTouchSize,
         SliderMaskPadding, SliderTrackColor, SliderFillColor, SliderHandleColor, ToggleOffSprite, ToggleOnSprite,
         ToggleIndicatorSprite, ToggleSize, ToggleIndicatorScale, ToggleOffColor, ToggleOnColor, ToggleIndicatorColor,
         SelectorBackgroundSprite, SelectorLeftArrowSprite, SelectorRightArrowSprite, SelectorHeight, SelectorArrowSize,
         SelectorArrowVisualSize, SelectorValueFontSize, SelectorHorizontalPadding, SelectorBackgroundColor,
         SelectorValueColor, SelectorArrowColor, SelectorDisabledArrowColor, ButtonMinHeight, ButtonMaxWidth,
         ButtonExtraWidth, FitSingleButtonToContent, SingleButtonHorizontalPadding, ButtonHorizontalPadding,
         ButtonVerticalPadding, ButtonIconSize, ButtonStyles, ButtonDepthEnabled, ButtonDisplayMaterial,
         ComparisonBackground, ComparisonHighlight, ComparisonSpacing, SplitSpacing, SplitColumnPadding,
         SplitColumnSprite, SplitColumnColor)

namespace {

// Adds the same amount to red, green and blue and keeps the alpha. Each channel stops at 0 or 1,
// so the step can't always be undone: 0.95 brightened by 0.08 gives 1, and darkened by 0.08 again
// gives 0.92.
Color Brighten(Color color, float amount) {
    return {Clamp01(color.r + amount), Clamp01(color.g + amount), Clamp01(color.b + amount), color.a};
}
Color Darken(Color color, float amount) { return Brighten(color, -amount); }

}

Ref<DialogTheme> DialogTheme::CreateRuntimeDefault() {
    auto* theme = new DialogTheme;
    theme->name = "Runtime Default Dialog Theme";
    // Fills the button styles and nothing else; the other fields stay as the constructor left
    // them.
    theme->ResetToDefaults();
    return theme;
}

// Replaces the whole list, including definitions that were added or changed by hand. Sizes, fonts,
// sounds and the other colours aren't reset.
void DialogTheme::ResetToDefaults() { ButtonStyles = CreateDefaultStyles(); }

void DialogTheme::EnsureDefaultStyles() {
    // Only an empty list is filled. One that lacks some styles or holds null entries is left
    // alone, and GetButtonStyle deals with it.
    if (ButtonStyles.empty()) ResetToDefaults();
}

// Never returns null. If the list holds a null entry, Secondary and Cancel, then asking for Cancel
// gives Cancel, while asking for Danger gives Secondary, the first usable one. If a style is
// listed twice, the earlier entry wins.
Shared<DialogButtonStyleDefinition> DialogTheme::GetButtonStyle(DialogButtonStyle style) {
    EnsureDefaultStyles();
    Shared<DialogButtonStyleDefinition> first;
    for (const auto& definition : ButtonStyles) {
        if (!definition) continue;
        if (definition->Style == style) return definition;
        // Only remembered, not returned yet, because an exact match may still follow.
        if (!first) first = definition;
    }
    if (first) return first;
    // Reached only when the list has entries but all of them are null, as an empty list was filled
    // at the top. After the reset, front() exists and is the Primary style, whichever one was
    // asked for.
    ResetToDefaults();
    return ButtonStyles.front();
}

// Derives the states from the base colour. For Primary (0.17, 0.45, 0.92), the highlighted colour
// is (0.25, 0.53, 1.00) and the pressed one (0.05, 0.33, 0.80). The disabled colour keeps the hue
// and differs in alpha alone.
Shared<DialogButtonStyleDefinition> DialogTheme::Make(DialogButtonStyle style, Color base) {
    auto definition = Shared<DialogButtonStyleDefinition>::New();
    definition->Style = style;
    definition->NormalColor = base;
    definition->HighlightedColor = Brighten(base, 0.08f);
    definition->PressedColor = Darken(base, 0.12f);
    definition->DisabledColor = base.WithAlpha(0.38f);
    // White at a fixed alpha whatever the base is, so a very light base colour would make the
    // second label hard to read.
    definition->SecondaryLabelColor = {1, 1, 1, 0.76f};
    return definition;
}

std::vector<Shared<DialogButtonStyleDefinition>> DialogTheme::CreateDefaultStyles() {
    using enum DialogButtonStyle;
    // Holds each value of DialogButtonStyle once, so a fresh list has an exact match for all of
    // them. Primary has to stay first, since GetButtonStyle returns the front entry after its last
    // reset.
    return {Make(Primary, {0.17f, 0.45f, 0.92f}),  Make(Secondary, {0.28f, 0.30f, 0.34f}),
            Make(Positive, {0.20f, 0.62f, 0.35f}), Make(Negative, {0.64f, 0.30f, 0.30f}),
            Make(Danger, {0.78f, 0.18f, 0.18f}),   Make(Warning, {0.82f, 0.55f, 0.12f}),
            Make(Cancel, {0.24f, 0.25f, 0.28f}),   Make(Custom, {0.30f, 0.30f, 0.32f})};
}
