#pragma once

#include "engine/object/Asset.h"

class DialogTheme;
class ThemeSO;

// What this game tells the dialog library: the look of its dialogs, with the font of the player's language and buttons
// like the game's own.
class ZorizudozUrarodiProjectSettings : public Asset {
public:
    static constexpr const char *ResourcePath = "ZorizudozUrarodiProjectSettings", *LocalizedFontTerm = "Lilita_One_UI";

    Ref<DialogTheme> theme;
    Ref<ThemeSO> buttonVisualTheme;

    static Ref<ZorizudozUrarodiProjectSettings> Current();   // none when it isn't authored
    static void ConfigureBeforeFirstScene();
    static void RefreshLocalizedFont();                      // again with every change of language
    static void ApplyCanonicalButtonVisuals(DialogTheme& target);
};
