/*
 * Fills a panel with one button for each enabled language and changes the language when one is
 * pressed. ListaJezykow and BtnZespamowane grow together in Start, so the same index finds a
 * button and its code. OnClick puts the language in force, stores its code and raises ZmianaJezyka
 * last, so listeners find both done.
 */
#include "game/ui/settings/UI_Language.h"

#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/interface/Rows.h"
#include "game/interface/Themes.h"
#include "game/save/GameSettingsService.h"

DESCRIBE(UI_Language, WybranyJezykTekst, ButtonPref, OnClick)

void UI_Language::Start() {
    WybranyJezykTekst->SetText(Language::Current().name);
    for (const LanguageInfo& language : Language::Enabled()) {
        // The size before adding is this button's place in both lists; the third button captures
        // 2.
        int index = static_cast<int>(ListaJezykow.size());
        Ref<Object> copy = Copy(ButtonPref->object, object);
        copy->SetActive(true);
        CustomButton& button = *copy->Get<CustomButton>();
        button.ChangeStyle(Style::Secondary);
        button.SetOneLineText(language.name);
        button.buttonTextDown->SetFontSize(34);
        button._button->clicked.Add([this, index] { OnClick(index); });
        ListaJezykow.push_back(language.code);
        BtnZespamowane.push_back(copy);
    }
    if (Ref<AutoHeightGridLayoutGroup> grid = object->Get<AutoHeightGridLayoutGroup>()) grid->AdjustHeight();
    SelectCurrent();
}

// Does nothing while no buttons exist, which is why Start calls SelectCurrent itself at its end.
void UI_Language::OnEnable() { SelectCurrent(); }

void UI_Language::SelectCurrent() {
    for (size_t i = 0; i < BtnZespamowane.size(); ++i) {
        if (ListaJezykow[i] == Language::Current().code) BtnZespamowane[i]->GetBelow<Button>()->Select();
    }
}

void UI_Language::OnClick(int Index) {
    Log::Message("Index: " + std::to_string(Index));
    // A reference into the list, which OnClick leaves unchanged; an index outside it throws.
    const std::string& code = ListaJezykow.at(static_cast<size_t>(Index));
    Language::Set(code);
    WybranyJezykTekst->SetText(Language::Current().name);
    GameSettingsService::SetLanguageCode(code);   // in the saved game, too: "Jezyk"
    Log::Message("Wybrany jezyk: " + Language::Current().name);
    Actions::ZmianaJezyka.Raise();
}
