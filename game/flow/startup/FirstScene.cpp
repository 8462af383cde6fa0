/*
 * Hands the loading scene over to the launch flow as soon as it starts, and keeps a version label
 * in the chosen language.
 */
#include "game/flow/startup/FirstScene.h"

#include "engine/Engine.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/interface/Themes.h"

DESCRIBE(InicjacjaGry)
DESCRIBE(KtoraWersja, Text)

void InicjacjaGry::Start() { GameLaunchFlow::ContinueFromLoading(); }

void KtoraWersja::OnEnable() {
    Language::changed.Add(this, &KtoraWersja::Show);
    // The event tells only of later changes, so the first text is set here.
    Show();
}

void KtoraWersja::OnDisable() { Language::changed.Remove(this, &KtoraWersja::Show); }
void KtoraWersja::Show() { Text->_textLabel->SetText(Format(Language::Text("Version"), {Engine::Version})); }
