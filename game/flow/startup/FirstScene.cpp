#include "game/flow/startup/FirstScene.h"

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/interface/Themes.h"

DESCRIBE(InicjacjaGry)
DESCRIBE(KtoraWersja, Text)

void InicjacjaGry::Start() { GameLaunchFlow::ContinueFromLoading(); }

void KtoraWersja::Start() { Text->_textLabel->SetText("version " + std::string(Engine::Version)); }
