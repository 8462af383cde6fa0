/*
 * Gives the dialog library a theme that matches the game. A hook before the first scene applies it
 * once and then listens for changes of language, each of which runs RefreshLocalizedFont again.
 * That puts the language's font into the dialog theme, copies the game's button looks over it and
 * hands the result to Dialogs. The theme asset itself is changed, so other readers of its font see
 * the same one.
 */
#include "game/interface/ZorizudozUrarodiProjectSettings.h"

#include "engine/Engine.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Rendering.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/interface/Themes.h"

DESCRIBE(ZorizudozUrarodiProjectSettings, theme, buttonVisualTheme)

static const EngineHook configure(Engine::Moment::BeforeFirstScene, &ZorizudozUrarodiProjectSettings::ConfigureBeforeFirstScene);

Ref<ZorizudozUrarodiProjectSettings> ZorizudozUrarodiProjectSettings::Current() {
    return Assets::Find<ZorizudozUrarodiProjectSettings>(ResourcePath);
}

void ZorizudozUrarodiProjectSettings::ConfigureBeforeFirstScene() {
    // The tokens outlive the call, so running this again replaces the listeners instead of adding
    // second ones.
    static Event<>::Token listening = 0, opened = 0, closed = 0;
    RefreshLocalizedFont();
    Language::changed.Remove(listening);
    listening = Language::changed.Add(RefreshLocalizedFont);
    // The dark behind dialogs fades with the whole picture: between two pages it stays.
    constexpr float Fades = 0.15f;   // s
    Dialogs::DialogOpened.Remove(opened);
    Dialogs::DialogClosed.Remove(closed);
    opened = Dialogs::DialogOpened.Add([](const std::string&) { Rendering::FadeFromLast(Fades); });
    closed = Dialogs::DialogClosed.Add([](const DialogResult&) { Rendering::FadeFromLast(Fades); });
}

void ZorizudozUrarodiProjectSettings::RefreshLocalizedFont() {
    Ref<ZorizudozUrarodiProjectSettings> settings = Current();
    Ref<DialogTheme> theme = settings ? settings->theme : nullptr;
    if (theme) {
        // Without a font for the term the theme keeps the one it has. The font has to be set
        // before the buttons, because ApplyCanonicalButtonVisuals compares it to choose their
        // material.
        if (Ref<Font> font = Language::FindFont(LocalizedFontTerm)) theme->Font = font;
        ApplyCanonicalButtonVisuals(*theme);
    }
    Dialogs::Configure(theme, nullptr);
}

void ZorizudozUrarodiProjectSettings::ApplyCanonicalButtonVisuals(DialogTheme& target) {
    using enum DialogButtonStyle;
    // Several dialog styles share a look: Primary and Positive both become Secondary of the game,
    // while Warning and Custom become Primary.
    static constexpr std::pair<DialogButtonStyle, Style> Roles[] = {
        {Primary, Style::Secondary}, {Secondary, Style::Tertiary}, {Positive, Style::Secondary}, {Negative, Style::Tertiary},
        {Danger, Style::Danger},     {Warning, Style::Primary},    {Cancel, Style::Tertiary},    {Custom, Style::Primary}};
    Ref<ZorizudozUrarodiProjectSettings> settings = Current();
    Ref<ThemeSO> game = settings ? settings->buttonVisualTheme : nullptr;
    // With no entries to copy, the dialog theme keeps its own buttons, including the sizes and
    // paddings set further down.
    if (!game || game->ButtonVisuals.empty()) return;
    for (auto [style, role] : Roles) {
        const ButtonVisualDefinition* visual = game->TryGetButtonVisual(role);
        // A role without an entry leaves that one dialog style as it was; the others are still
        // copied.
        if (!visual) continue;
        DialogButtonStyleDefinition& look = *target.GetButtonStyle(style);
        look.BackgroundSprite = visual->Surface;
        look.PressedSprite = visual->PressedSurface;
        look.DisabledSprite = visual->DisabledSurface;
        look.NormalColor = visual->NormalColor;
        look.HighlightedColor = visual->HighlightedColor;
        look.PressedColor = visual->PressedColor;
        look.SelectedColor = visual->SelectedColor;
        look.DisabledColor = visual->DisabledColor;
        look.LabelColor = look.SecondaryLabelColor = look.IconColor = visual->LabelColor;
        look.DisabledLabelColor = visual->DisabledLabelColor;
        look.StrokeColor = visual->StrokeColor;
        look.StrokeWidth = visual->StrokeWidth;
        look.StrokeRadius = visual->StrokeRadius;
        look.UseCanonicalStates = true;
    }
    // From here on the values hold for all dialog styles together, also for those passed over in
    // the loop.
    target.ButtonDepthEnabled = false;
    target.ButtonFontSize = game->ButtonLabelSize;
    target.ButtonSecondaryFontSize = game->ButtonSecondaryLabelSize;
    target.ButtonHorizontalPadding = game->ButtonPadding.x;
    target.ButtonVerticalPadding = game->ButtonPadding.y;
    // The material goes with ButtonFont only; once the language has brought another font, the
    // buttons get none.
    target.ButtonDisplayMaterial = target.Font == game->ButtonFont ? game->ButtonMaterial : nullptr;
}
