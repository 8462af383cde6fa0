#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Asset.h"

class DialogBuilder;
class DialogTheme;
class Sprite;

// The look of the settings' pages, and of a few other dialogs: one theme, and by the dialog's id what differs.
class SettingsDialogPresentation : public Asset {
public:
    struct PagePreset {
        std::string Id;
        float Width = 1060;                   // canvas units
        bool AccentToggle = false;            // switches in the colour of the title
        bool ShowHint = true;                 // the theme's SettingsHint, a term
        bool CompactNavigationRows = false;   // a menu: many buttons, close together
    };
    struct IconEntry {
        std::string Id;
        Ref<::Sprite> Sprite;
    };

    Ref<DialogTheme> Template;
    std::vector<PagePreset> Pages;
    std::vector<IconEntry> Icons;
    Color AlertIconColor{1, 91 / 255.0f, 91 / 255.0f};   // of the "warning" beside the text of alerts
    float AlertIconSize = 144, AlertBodyHorizontalPadding = 56;

    static Ref<SettingsDialogPresentation> Current();   // none when it isn't authored
    static bool HasPage(const std::string& id);
    static Ref<::Sprite> Icon(const std::string& id);   // none without one
    static void Apply(const DialogBuilder& builder);    // nothing for a dialog without a preset

private:
    const PagePreset* Find(const std::string& id) const;
    Ref<DialogTheme> ThemeOf(const PagePreset& page);

    std::map<std::string, Ref<DialogTheme>> runtimeThemes;   // by page; made once
};
