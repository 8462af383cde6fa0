/*
 * Dresses a dialog according to its id. Apply looks up the preset for the request's id in one
 * shared asset, lets ThemeOf fill a theme for that page, and sets it as the request's
 * ThemeOverride; three alerts get a warning icon as well. A dialog without a preset is left as it
 * was. The themes are copies of Template, kept by page id in runtimeThemes, and the Template
 * itself is not written to.
 */
#include "game/ui/settings/SettingsDialogPresentation.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/window/Screen.h"
#include "game/dialogs/core/DialogBuilder.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/interface/ZorizudozUrarodiProjectSettings.h"

DESCRIBE(SettingsDialogPresentation::PagePreset, Id, Width, AccentToggle, ShowHint, CompactNavigationRows)
DESCRIBE(SettingsDialogPresentation::IconEntry, Id, Sprite)
DESCRIBE(SettingsDialogPresentation, Template, Pages, Icons, AlertIconColor, AlertIconSize, AlertBodyHorizontalPadding)

Ref<SettingsDialogPresentation> SettingsDialogPresentation::Current() {
    return Assets::Find<SettingsDialogPresentation>("SettingsDialogPresentation");
}

// The first of several presets with the same id wins. The pointer leads into Pages and holds only
// as long as that vector isn't changed.
const SettingsDialogPresentation::PagePreset* SettingsDialogPresentation::Find(const std::string& id) const {
    auto found = std::find_if(Pages.begin(), Pages.end(), [&](const PagePreset& page) { return page.Id == id; });
    return found == Pages.end() ? nullptr : &*found;
}

bool SettingsDialogPresentation::HasPage(const std::string& id) {
    Ref<SettingsDialogPresentation> current = Current();
    return current && current->Find(id);
}

Ref<Sprite> SettingsDialogPresentation::Icon(const std::string& id) {
    Ref<SettingsDialogPresentation> current = Current();
    if (!current) return nullptr;
    auto found = std::find_if(current->Icons.begin(), current->Icons.end(), [&](const IconEntry& icon) { return icon.Id == id; });
    return found == current->Icons.end() ? nullptr : found->Sprite;
}

void SettingsDialogPresentation::Apply(const DialogBuilder& builder) {
    Ref<SettingsDialogPresentation> current = Current();
    DialogRequest& request = *builder.Build();
    // A missing asset, a missing Template and an unknown id all end as null here. Template is
    // tested because ThemeOf copies from it without asking.
    const PagePreset* page = current && current->Template ? current->Find(request.Id) : nullptr;
    if (!page) return;
    request.ThemeOverride = current->ThemeOf(*page);
    // These ids still need a preset in Pages to get this far; without one they get neither theme
    // nor icon.
    if (page->Id != "settings_reset_confirm" && page->Id != "settings_save_error" && page->Id != "delete_save_slot") return;
    request.BodyIcon = Icon("warning");
    request.BodyIconColor = current->AlertIconColor;
    request.BodyIconSize = current->AlertIconSize;
    request.BodyIconHorizontalPadding = current->AlertBodyHorizontalPadding;
}

// The same one for each build of a page, filled anew, so that nothing stays of the build before.
Ref<DialogTheme> SettingsDialogPresentation::ThemeOf(const PagePreset& page) {
    // A reference into the map: the first visit creates an empty entry, and the assignment below
    // fills it. Later visits copy the Template's values into the same object, so a dialog that
    // still holds this theme sees the change too.
    Ref<DialogTheme>& theme = runtimeThemes[page.Id];
    if (theme) Assets::CopyValues(*Template, *theme);
    else theme = Assets::Copy(Template);
    theme->name = "SettingsPresentation_" + page.Id;

    theme->DialogWidth = page.Width;
    if (page.AccentToggle) theme->ToggleIndicatorColor = theme->TitleColor;
    Ref<ZorizudozUrarodiProjectSettings> project = ZorizudozUrarodiProjectSettings::Current();
    // Another font from the project also drops the Template's DisplayMaterial; when both fonts are
    // the same, font and material stay as copied.
    if (project && project->theme && project->theme->Font && project->theme->Font != Template->Font) {
        theme->Font = theme->BodyFont = project->theme->Font;
        theme->DisplayMaterial = nullptr;
    }
    ZorizudozUrarodiProjectSettings::ApplyCanonicalButtonVisuals(*theme);

    // Lying screens are low: 1200 units from top to bottom have room for the longest menu. The settings build their pages
    // anew when the screen is turned; other dialogs stay as they are.
    if (!Screen::Upright() && page.Id.starts_with("settings_")) {
        theme->ReferenceResolution.y = 1200;
        theme->MatchWidthOrHeight = 1;
        theme->DialogMaxHeight = 1080;
    }
    // Comes after ApplyCanonicalButtonVisuals, so these sizes have the last word. In a running
    // game the main page has six buttons: 6 * 92 + 5 * 18 = 642 units at the least height, well
    // below the 1080 of a lying screen.
    if (page.CompactNavigationRows) {
        bool main = page.Id == "settings_main";
        theme->ButtonMinHeight = main ? 92 : 64;
        theme->ButtonVerticalPadding = main ? 16 : 8;
        theme->ButtonSpacing = main ? 18 : 12;
    }
    // Three outcomes: a page without a hint gets an empty text, a translated term gets its
    // translation, and a term whose translation is blank is shown as it stands in the Template.
    std::string hint = page.ShowHint && !Template->SettingsHint.empty() ? Language::Text(Template->SettingsHint) : "";
    theme->SettingsHint = page.ShowHint && IsBlank(hint) ? Template->SettingsHint : hint;
    return theme;
}
